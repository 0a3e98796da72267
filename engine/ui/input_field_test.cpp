/*
 * Drives text fields as a person would, with letters, keys, clicks and touches, and compares what
 * stands in them with what they report. Put loads a control onto the page, runs a frame and
 * connects listeners that write into one shared log. Written() hands out that log and empties it,
 * so a comparison covers what happened since the one before. A field needs the focus before typed
 * letters reach it, be it through a click, Focus() or a popup that opens.
 */
#include "engine/ui/input_field.h"

#include <gtest/gtest.h>

#include "engine/platform/window.h"
#include "engine/testing/stage.h"
#include "engine/ui/popup_keys.h"
#include "engine/ui/scroll_view.h"

class InputFieldTest : public testing::Test {
protected:
    InputFieldTest() { page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)"); }

    // The field member points to the control made last. Earlier ones stay on the page and go on
    // writing into the same log until they are destroyed.
    InputField* Put(std::string_view settings, const char* control = "InputField") {
        SceneObject* object = stage.Load(Concat("<object use=\"Controls/", control, "\"><InputField ", settings, "/></object>"));
        object->SetParent(page);
        stage.Frame();
        field = object->Get<InputField>();
        // Connected after the settings were loaded, so the initial text never shows up in the log.
        field->onChange.Add(stage.Owner(), [this](const std::string& text) { written += "[" + text + "]"; });
        field->onSubmit.Add(stage.Owner(), [this](const std::string&) { written += "submit "; });
        field->onEndEdit.Add(stage.Owner(), [this](const std::string&) { written += "end "; });
        return field;
    }
    std::string Written() { return std::exchange(written, {}); }

    // Members are destroyed in reverse order, so a listener that runs while the stage is taken
    // down still finds this string.
    std::string written;  // outlives the stage
    Stage stage;
    SceneObject* page;
    InputField* field = nullptr;
};

// No frame runs between loading and focusing. The expected result is "Mars" and not "newMars", so
// the first letter has to replace the old text.
TEST_F(InputFieldTest, AFieldTakesLettersThatWasFocusedWhenItWasMade) {
    stage.Load(R"(<object use="Controls/InputField"><InputField text="new"/></object>)")->SetParent(page);
    field = page->GetBelow<InputField>();
    SetFocus(field->object, true);
    stage.Frame();
    stage.Type("Mars");
    EXPECT_EQ(field->Text(), "Mars") << "in place of what stood there";
}

// Backspace takes the whole é, which is two bytes in UTF-8. Enter reports the submit before the
// end.
TEST_F(InputFieldTest, TypingTellsEachChangeAndTheEndOnce) {
    Put("text=\"Mars\"");
    EXPECT_FALSE(IsTypingText());
    stage.Click({960, 540});  // behind the last letter
    EXPECT_TRUE(IsTypingText());
    stage.Type("é");
    stage.PressKey(Key::Backspace);
    stage.PressKey(Key::Backspace);
    EXPECT_EQ(Written(), "[Marsé][Mars][Mar]");
    stage.PressKey(Key::Enter);
    EXPECT_EQ(Written(), "submit end ");
    EXPECT_FALSE(IsTypingText());

    // Equal text is no change, and the silent setter reports nothing, so of these four calls two
    // reach the log: "Earth" and the empty text.
    field->SetText("Mar");
    field->SetTextSilently("Venus");
    field->SetText("Earth");
    field->Clear();
    EXPECT_EQ(Written(), "[Earth][]");

    // The field is empty when this edit starts, so Escape goes back to empty. That is a change of
    // its own, and the edit ends without a submit.
    stage.Click({960, 540});
    stage.Type("x");
    stage.PressKey(Key::Escape);  // as it was before
    EXPECT_EQ(Written(), "[x][]end ");
}

// Else neither its keys would work afterwards, nor those of a message about what was written.
TEST_F(InputFieldTest, HandsTheFocusToItsPopupOrToWhatAnswers) {
    page->Add<PopupKeys>();
    Put("")->Focus();
    stage.Frame();
    stage.PressKey(Key::Escape);
    EXPECT_EQ(FocusedObject(), page);
    // The second half has a listener that moves the focus during the submit. The end of the edit
    // that follows must not pull it back to the page.
    field->Focus();
    SceneObject* message = stage.Load(R"(<object rect="center"/>)");
    field->onSubmit.Add(stage.Owner(), [&](const std::string&) { SetFocus(message); });
    stage.PressKey(Key::Enter);
    EXPECT_EQ(FocusedObject(), message);
}

TEST_F(InputFieldTest, EnterLeadsThroughAFormFieldByField) {
    // Both fields share the log. A single "submit end " therefore shows that the same Enter does
    // not submit the password field too, and that the first field ends once although it loses the
    // focus in the middle of its submit.
    const Ref<InputField> email = Put(""), password = Put("");
    email->onSubmit.Add(stage.Owner(), [&](const std::string&) { password->Focus(); });
    email->Focus();
    stage.Frame();
    stage.PressKey(Key::Enter);
    EXPECT_EQ(Written(), "submit end ");
    stage.Type("secret");
    EXPECT_EQ(password->Text(), "secret");
}

// The page is switched off while PopupKeys is added, so that its first field is known by the time
// the page becomes active.
TEST_F(InputFieldTest, AFormCanBeWrittenInAsSoonAsItOpens) {
    Put("");
    page->SetActive(false);
    page->Add<PopupKeys>()->first = field->object;
    page->SetActive(true);
    stage.Frame(2);
    stage.Type("Ana");
    EXPECT_EQ(field->Text(), "Ana");
}

TEST_F(InputFieldTest, AMessageGoesOutWithEnter) {
    Put("multiLine=\"true\" enterSubmits=\"true\" escapeRestores=\"false\"", "TextArea");
    field->Focus();
    stage.Type("a");
    // With the flag set, Enter writes a line break even though enterSubmits is on. The plain Enter
    // after it submits and leaves the field in editing.
    stage.PressKey(Key::Enter, true);
    stage.PressKey(Key::Enter);
    EXPECT_EQ(Written(), "[a][a\n]submit ");
    EXPECT_TRUE(IsTypingText());
    // With escapeRestores off, Escape ends the edit but keeps "a\n".
    stage.PressKey(Key::Escape);
    EXPECT_EQ(field->Text() + Written(), "a\nend ");
}

TEST_F(InputFieldTest, WhatDoesNotBelongInItIsRefused) {
    struct Case {
        const char *settings, *typed, *text;
    };
    // "-1a2.5-" as an integer loses the letter, the point and the minus that is not in front,
    // which leaves "-125". A number keeps its first point and drops the comma after it. The limit
    // counts characters and not bytes: "áéí" is six bytes long. A field of one line turns the
    // break into a space and drops the control character.
    for (const Case& c : std::initializer_list<Case>{{"kind=\"Integer\"", "-1a2.5-", "-125"},
                                                     {"kind=\"Number\"", "-1a2.5,0", "-12.50"},
                                                     {"characterLimit=\"3\"", "áéíóú", "áéí"},
                                                     {"", "two\nlines\x01", "two lines"},
                                                     {"readOnly=\"true\"", "a", ""}}) {
        Put(c.settings)->Focus();
        stage.Type(c.typed);
        EXPECT_EQ(field->Text(), c.text) << c.settings;
        field->object->DestroyNow();
    }
    // Returning 0 refuses a letter, any other value is written in its place. For "axb", a at the
    // end of the empty text becomes 97 - 32 = 65, an A; x is refused; b at position 1 of "A"
    // becomes B.
    Put("")->validator = [](const std::string& text, size_t at, char32_t typed) -> char32_t {
        return typed == 'x' ? 0 : at == text.size() && typed >= 'a' && typed <= 'z' ? typed - 32 : typed;
    };
    field->Focus();
    stage.Type("axb");
    EXPECT_EQ(field->Text(), "AB");
}

TEST_F(InputFieldTest, KeysMoveSelectCopyAndUndo) {
    Put("text=\"one two three\"")->Focus();
    // Position 13 is the end of the text, from where the selection grows backwards over one word.
    field->Select(13, 13);
    stage.PressKey(Key::Left, true, true);
    EXPECT_EQ(field->SelectedText(), "three");
    stage.PressKey(Key::X, false, true);
    EXPECT_EQ(field->Text(), "one two ");
    stage.PressKey(Key::Home);
    stage.PressKey(Key::V, false, true);
    EXPECT_EQ(field->Text(), "threeone two ");
    // The first undo takes back the paste, the second one the cut.
    stage.PressKey(Key::Z, false, true);
    stage.PressKey(Key::Z, false, true);
    EXPECT_EQ(field->Text(), "one two three");
    stage.PressKey(Key::A, false, true);
    stage.Type("1");
    EXPECT_EQ(field->Text(), "1");
}

TEST_F(InputFieldTest, PasswordsShowDotsAndStayInTheField) {
    SetClipboardText("before");
    Put("kind=\"Password\" text=\"sécret\"")->Focus();
    // Six dots for seven bytes: there is one for each character.
    EXPECT_EQ(field->label->Text(), "••••••");
    field->SelectAll();
    stage.PressKey(Key::C, false, true);
    EXPECT_EQ(ClipboardText(), "before");
    // The caret ends up between e and t, so Backspace removes the e. The é before it must not
    // shift the position.
    stage.PressKey(Key::End);
    stage.PressKey(Key::Left);
    stage.PressKey(Key::Backspace);
    EXPECT_EQ(field->Text(), "sécrt");
}

TEST_F(InputFieldTest, TheTextMovesSoThatTheCaretIsSeen) {
    Put("text=\"A very long text that doesn't fit into the field at all\"")->Focus();
    const auto& window = *field->label->Box().ParentRect();
    // Reads the field member at each call, so after the second Put it follows the caret of the
    // text area.
    const auto caret = [&] {
        const Rect place = field->label->Layout().Caret(field->Caret());
        return field->label->Box().ToWorld(Vec3(field->label->UpperLeft() + place.Center(), 0));
    };
    for (const Key key : {Key::End, Key::Home}) {
        stage.PressKey(key);
        EXPECT_TRUE(window.WorldRect().Contains(Vec2(caret()))) << int(key);
    }

    Put("", "TextArea")->Focus();
    for (int i = 0; i < 20; ++i) {
        stage.Type("line");
        stage.PressKey(Key::Enter);
    }
    const auto& area = *field->label->Box().ParentRect();
    EXPECT_TRUE(area.WorldRect().Contains(Vec2(caret())));
    stage.PressKey(Key::Up);
    stage.PressKey(Key::Home);
    stage.Type("last ");
    EXPECT_TRUE(field->Text().ends_with("line\nlast line\n")) << field->Text();
}

TEST_F(InputFieldTest, AFingerPullsTheListAndATapWrites) {
    SceneObject* list = stage.Load(R"(<object rect="center" size="400 400"><Image/><ScrollView content="Content"/>
        <object name="Content" rect="top-fill" size="0 2000"><object use="Controls/InputField" rect="top"/></object></object>)");
    list->SetParent(page);
    stage.Frame();
    field = list->GetBelow<InputField>();
    // This touch travels 20 units before it ends, so it has to scroll the list instead of starting
    // to write. The next one ends where it began and counts as a tap.
    int finger = stage.StartTouch({960, 715});
    stage.MoveTouch(finger, {960, 735});
    stage.EndTouch(finger);
    EXPECT_FALSE(IsTypingText());
    EXPECT_GT(static_cast<RectTransform*>(list->Child("Content")->transform)->AnchoredPosition().y, 5);
    finger = stage.StartTouch({960, 720});
    stage.EndTouch(finger);
    EXPECT_TRUE(IsTypingText());
}
