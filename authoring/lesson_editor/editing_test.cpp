/*
 * Drives the real lesson editor with clicks and keys and compares the text it saves with the text
 * expected. Each test calls Open, which writes a lesson to disk and loads the editor's scene, and
 * then reaches the current lesson, step and elements through small helpers. Most expectations are
 * about the written text, because that is what must survive reading and saving. Some tests call
 * the editor's methods directly where the way to the button doesn't matter.
 */
#include <gtest/gtest.h>

#include "authoring/lesson_editor/experience_editor.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/link_editor.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/table_editor.h"
#include "authoring/lesson_editor/text_editor.h"
#include "authoring/lesson_editor/tooltip_editor.h"
#include "authoring/library/creator_manager.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "engine/ui/scroll_view.h"
#include "foundation/screens/window_closing.h"
#include "foundation/text/translator.h"
#include "lesson_player/elements/text.h"

namespace {

// The editor's own scene with one lesson of the author's.
class Editing : public testing::Test {
protected:
    // The names of the edited experience are static and outlive the scene, so they are emptied for
    // the next test. The answer of Logged isn't used here: the message may have come or not.
    ~Editing() override {
        stage.Logged("registered before the scheduler was there");
        ExperienceEditorManager::experienceToEdit = ExperienceEditorManager::experienceToEditLang = "";
    }
    // Can be called repeatedly in a test; each call overwrites the lesson and loads the scene
    // anew. References from before are then no longer valid and have to be fetched again. An
    // ASSERT that fails in here leaves only this method, not the test.
    void Open(const std::string& text) {
        stage.SetScreen({1920, 1080});
        WriteText(Path(), text);
        WriteText(CreatorManager::GetDescriptionFilePath("moon"), "type:Experience\npackageName:moon\n");
        QelMCText::h1FontSize = 0;
        QelTranslator::Initialize();
        QelTranslator::language = "en";
        ExperienceEditorManager::experienceToEdit = "moon";
        ExperienceEditorManager::experienceToEditLang = "en";
        // The editor's scene is loaded into a stage that already has a scene manager and a
        // translator with the core terms.
        stage.Load(R"(<scene><object name="Scenes"><QelSceneManager/></object><object name="Terms"><QelTranslator preloadTranslationFiles="Terms/core"/></object></scene>)");
        const auto load = LoadScene("ExperienceEditor");
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        // A few more frames let the lesson be read and laid out before a test looks at it.
        stage.Frame(3);
    }
    static std::string Path() { return CreatorManager::GetMainTextFilePath("moon", "en"); }
    // "none" stands for a file that can't be read, so a comparison fails with a clear text.
    static std::string Saved() { return ReadText(Path()).value_or("none"); }
    static QelMCLessonEditor& Lesson() { return *QelMCLessonEditor::instance; }
    static QelMCStepEditor& Step() { return *Lesson().GetSteps()[size_t(Lesson().GetCurrentStep())]; }
    // Looks only below the current step and takes the first element of the type. The step must
    // have one, since the result is used without a test.
    template <class T>
    T& The() { return *Lesson().currStepHolder->object->GetBelow<T>(); }

    void Click(SceneObject* object) {
        ASSERT_TRUE(object);
        const auto* rectangle = object->Get<RectTransform>();
        // A click goes to a point on the screen, so an element outside the visible part of its
        // list has to be scrolled in first. The frame after it lets the new position take effect.
        if (auto* list = object->Parent()->GetNearest<ScrollView>()) list->Reveal(*rectangle);
        stage.Frame();
        stage.Click(rectangle->WorldRect().Center());
        stage.Run(0.4f);  // no second press follows
    }
    void Click(Button* button) { Click(button->object); }

    Stage stage;
};

// Spaced as the editor itself writes a lesson. A test can therefore replace one part and compare
// the whole file.
const std::string kOneText = "[Lesson | id = moon]\n\n[Step | id = step3]\n[Config | type = step-title]\nOne\n[Text]\nHello\n[End]\n\n[End]";

TEST_F(Editing, ALongLessonGetsItsEditorsStepByStep) {
    std::string text = "// Mine\n[Lesson | id = moon]\n\n";
    // Every step has a remark before it and one within, a text, a table and an object, so that a
    // loss in any of them shows in the comparison.
    for (int i = 0; i < 20; ++i) {
        text += Concat("// before ", i, "\n[Step | id = s", i, "]\n[Config | type = step-title]\nStep ", i, "\n// within\n[Text]\nText ", i,
                       "\n[Table]\n[tr]\n[td]\nA\n[End]\n[End]\n[3DObject | id = Globe_", i, " | src = Globe]\n[End]\n\n");
    }
    text += "[End]";
    Open(text);
    ASSERT_EQ(Lesson().GetStepCount(), 20);
    // Only the opened step has been turned into editors. The others keep their text unread, but
    // their titles are already known.
    EXPECT_TRUE(Lesson().GetSteps()[0]->unreadText.empty());
    EXPECT_FALSE(Lesson().GetSteps()[7]->unreadText.empty());
    EXPECT_EQ(Lesson().GetSteps()[7]->GetTitle(), "Step 7");
    EXPECT_FALSE(Lesson().HasUnsavedChanges());
    Lesson().UserRequestedSave();
    // Saving steps that were never read must give back the same text, remarks included.
    EXPECT_EQ(Saved(), text);

    // Choosing step 7 makes its editors, which must not count as a change by the author.
    Lesson().SelectStepToEdit(7);
    stage.Frame(3);
    EXPECT_FALSE(Lesson().HasUnsavedChanges());
    EXPECT_EQ(The<QelMCTextEditor>().input->Text(), "Text 7");
    // Swapped there and back, a step that was read and one that wasn't both have to come through
    // unchanged.
    Lesson().SwapStepIndexes(7, 8);
    Lesson().SwapStepIndexes(8, 7);
    Lesson().UserRequestedSave();
    EXPECT_EQ(Saved(), text) << "read or not, a step says the same";

    The<QelMCTextEditor>().input->SetText("New");
    Lesson().UserRequestedDeleteStep(19);
    Lesson().UserRequestedSave();
    // The line break keeps the replacement to step 7: "Text 17" doesn't contain "Text 7".
    text = ReplaceAll(text, "Text 7\n", "New\n");
    // The remark before the last step goes together with it, so the expected text is cut at that
    // remark.
    EXPECT_EQ(Saved(), text.substr(0, text.find("// before 19")) + "[End]");
}

// Only the first step says where the object comes from; the others just use its id. When that step
// is deleted, src has to turn up in one of the steps that remain.
TEST_F(Editing, ObjectsKeepTheirSourceWhenTheStepThatNamedItGoes) {
    std::string text = "[Lesson]\n\n[Step | id = first]\n[3DObject | id = earth | src = Globe]\n[End]\n\n";
    for (int i = 0; i < 20; ++i) text += Concat("[Step | id = s", i, "]\n[3DObject | id = earth]\n[End]\n\n");
    Open(text + "[End]");
    Lesson().UserRequestedDeleteStep(0);
    Lesson().UserRequestedSave();
    EXPECT_NE(Saved().find("[3DObject | id = earth | src = Globe]"), std::string::npos);
}

TEST_F(Editing, WhatIsTypedIsSavedAndReadAgain) {
    Open(kOneText);
    EXPECT_FALSE(Lesson().HasUnsavedChanges());
    // The space at the end of the title is dropped on saving, as the expected text below shows.
    Step().stepTitleInput->SetText("One ");
    Click(The<QelMCTextEditor>().input->object);
    EXPECT_TRUE(The<QelMCTextEditor>().optionsPanel->IsActive());
    // Adds an empty line above the text, which is expected to be gone after saving.
    stage.PressKey(Key::Home, false, true);
    stage.PressKey(Key::Enter);
    stage.PressKey(Key::End, false, true);
    stage.PressKey(Key::Enter);
    // This line looks like a tag and the next one like a remark. They must stay words of the text.
    stage.Type("[Moon] = 1|2");
    stage.PressKey(Key::Enter);
    stage.Type("// not a remark");
    EXPECT_TRUE(Lesson().HasUnsavedChanges());
    // Typing alone doesn't touch the file.
    EXPECT_EQ(Saved(), kOneText);

    Click(Lesson().saveButton);
    EXPECT_FALSE(Lesson().HasUnsavedChanges());
    // Each of the two lines is written with a space in front, which keeps it from being read as a
    // tag or a remark.
    const std::string typed = ReplaceAll(kOneText, "Hello\n", "Hello\n [Moon] = 1|2\n // not a remark\n");
    EXPECT_EQ(Saved(), typed);
    Open(Saved());
    // Reading takes that space away again, and the second save below must not add another one.
    EXPECT_EQ(The<QelMCTextEditor>().input->Text(), "Hello\n[Moon] = 1|2\n// not a remark");
    EXPECT_TRUE(ExperienceEditorManager::SaveLesson());
    EXPECT_EQ(Saved(), typed);
}

TEST_F(Editing, AClosedWindowAsksForWhatIsUnsaved) {
    Open(kOneText);
    // While nothing is unsaved there is no callback, and the window may simply close.
    EXPECT_FALSE(InsteadOfClosing());
    Step().StepTitleChanged("Two");
    // Calling it opens the question and doesn't quit by itself, which is what the app's loop
    // relies on.
    InsteadOfClosing()();
    stage.Frame();
    EXPECT_TRUE(FindObject("ShortYesNoDialogue"));
    EXPECT_FALSE(IsQuitAsked());
    Lesson().UserRequestedSave();
    EXPECT_FALSE(InsteadOfClosing());
}

TEST_F(Editing, ALessonThatCannotBeWrittenStaysOpenAndUnsaved) {
    Open(kOneText);
    Step().StepTitleChanged("Two");
    DeleteFolder(ParentFolder(Path()));
    // A file now has the name of the folder, so nothing can be written into it.
    WriteText(ParentFolder(Path()), "a file in the folder's place");
    Click(Lesson().saveButton);
    // A failed save must leave the changes marked as unsaved, or they could be lost on closing
    // without a question.
    EXPECT_TRUE(Lesson().HasUnsavedChanges());
    EXPECT_TRUE(FindObject("ShortSimpleAlertMessage"));
}

TEST_F(Editing, ATextWithoutLessonIsLeftAlone) {
    Open("[Text]\nHello");
    // Text outside of a lesson can't be edited, so saving refuses and the file keeps its content.
    EXPECT_FALSE(ExperienceEditorManager::SaveLesson());
    EXPECT_EQ(Saved(), "[Text]\nHello");
    EXPECT_TRUE(stage.Logged("The initial tag must be a display"));
    EXPECT_TRUE(stage.Logged("The lesson can't be edited"));
}

TEST_F(Editing, StepsComeGoAndChangePlaces) {
    Open("[Lesson]\n[Step]\n[End]\n[Step | id = step2]\n[End]\n[End]");
    // The ids in their order, followed by the index of the current step: "step0 step2 0" means two
    // steps, with the first one open.
    const auto order = [] {
        std::string ids;
        for (QelMCStepEditor* step : Lesson().GetSteps()) ids += step->GetProperties().Get("id") + " ";
        return ids + std::to_string(Lesson().GetCurrentStep());
    };
    // The step without an id was given step0 on reading.
    EXPECT_EQ(order(), "step0 step2 0");
    Click(Lesson().addStepButton);
    // The new step goes to the end and becomes the current one. Its id is step1, the lowest number
    // not used so far.
    EXPECT_EQ(order(), "step0 step2 step1 2");
    Lesson().UserRequestedToMoveStepBack(2);
    // The current index follows the moved step from 2 to 1.
    EXPECT_EQ(order(), "step0 step1 step2 1");
    Lesson().UserRequestedDeleteStep(1);
    EXPECT_EQ(order(), "step0 step2 0");
    Lesson().UserRequestedNewStep();
    EXPECT_EQ(order(), "step0 step2 step3 2") << "a deleted step's id may still be known to somebody";
    for (int i = 0; i < 3; ++i) {
        Lesson().UserRequestedDeleteStep(0);
        stage.Frame();
    }
    // A lesson is never left without a step: the last deletion makes a new one. It is step4,
    // because step0 to step3 have all been used.
    EXPECT_EQ(order(), "step4 0");
    // With a single step there is no place to go in either direction, which is logged.
    Lesson().UserRequestedToMoveStepBack(0);
    EXPECT_TRUE(stage.Logged("Cannot move step back, index cannot be zero or negative: 0"));
    Lesson().UserRequestedToMoveStepForward(0);
    EXPECT_TRUE(stage.Logged("Cannot move step forward, index cannot be above the last: 0 of 1"));
}

TEST_F(Editing, TextsWriteOnlyWhatIsUnusual) {
    Open(kOneText);
    // The left side is read, the right side is what saving makes of it. Values equal to the
    // default are left out, spelling is made uniform, a size of 7 is brought down to 0.2500, and a
    // property the editor has no tool for, such as height, is kept.
    const struct { const char* tag; const char* written; } cases[] = {
        {"[Text]", "[Text]"},
        {"[Text | font-size = H2 | bold = TRUE]", "[Text | font-size = h2 | bold = true]"},
        {"[Text | font-size = 0.05 | italic = false]", "[Text | font-size = 0.0500]"},
        {"[Text | font-size = 7 | h-align = justify]", "[Text | font-size = 0.2500]"},
        {"[Text | color = red | height = 0.3]", "[Text | color = #FF0000FF | height = 0.3]"},
        {"[Text | h-align = middle | color = #fafafaff]", "[Text | h-align = middle]"},
    };
    for (const auto& [tag, written] : cases) {
        Open(ReplaceAll(kOneText, "[Text]", tag));
        EXPECT_TRUE(ExperienceEditorManager::SaveLesson());
        EXPECT_EQ(Saved(), ReplaceAll(kOneText, "[Text]", written));
    }
    Open(kOneText);
    auto& text = The<QelMCTextEditor>();
    const Vec2 word = text.input->Get<RectTransform>()->WorldRect().min + Vec2(20, 20);
    for (int i = 0; i < 2; ++i) {
        // Pressed through the stage directly, since Click waits so long that the second press
        // wouldn't count as a double one.
        stage.Click(word);
        stage.Frame(5);
    }
    EXPECT_EQ(text.input->SelectedText(), "Hello") << "no tools came between the two presses";
    // Position 5 is behind the last letter of "Hello", with nothing selected.
    text.input->Select(5, 5);
    Click(text.input->object);
    Click(text.boldToggle->object);
    // Typed without another click into the field, so it arrives only if the field kept the focus.
    stage.Type("!");
    EXPECT_EQ(text.input->Text(), "Hello!") << "its tools don't end the typing";
    Click(text.centerAlignBtn);
    Click(text.presetSizeToggles[1]->object);
    text.SetTextColor({1, 0, 0, 1});
    EXPECT_TRUE(text.input->label->IsBold());
    EXPECT_EQ(text.GetTextRepresentation(), "[Text | font-size = h2 | h-align = center | bold = true | color = #FF0000FF]\nHello!\n");
}

TEST_F(Editing, NewElementsCanBeArrangedAndWritten) {
    Open("[Lesson]\n[Step | id = a]\n[Link | url = https://a.example/?q=1]\nThere\n[End]\n[End]");
    // The bar separates properties in a tag, so within the address it has to be written as %7C.
    The<QelMCLinkEditor>().linkInput->SetText("https://a.example/?q=1|2");
    Step().AddFootnoteButtonClicked();
    Step().AddTooltipButtonClicked();
    stage.Frame(2);
    The<QelMCTooltipEditor>().titleInput->SetText("Crater");
    The<QelMCTooltipEditor>().textInput->SetText("A hole\n[round]");
    // The tooltip was added last, behind the link and the footnote. Two moves bring it to the top,
    // where its upper arrow is switched off.
    Click(The<QelMCTooltipEditor>().moveUpBtn);
    Click(The<QelMCTooltipEditor>().moveUpBtn);
    EXPECT_FALSE(The<QelMCTooltipEditor>().moveUpBtn->Interactable());
    // Opening the tools of the link has to close those of the tooltip.
    Click(The<QelMCLinkEditor>().optionsPanelBtn);
    EXPECT_FALSE(The<QelMCTooltipEditor>().optionsPanel->IsActive());
    // The order written is the order after the moves. The footnote carries the properties a new
    // one starts with, and the second line of the tooltip's text gets its protecting space.
    EXPECT_EQ(Step().GetTextRepresentation(),
              "[Step | id = a]\n[Config | type = step-title]\n\n"
              "[Tooltip]\n[Config | type = title]\nCrater\n[Config | type = text]\nA hole\n [round]\n"
              "[Link | url = https://a.example/?q=1%7C2]\nThere\n"
              "[Footnote | h-align = right | italic = true | font-size = tiny]\n\n[End]\n");
    Click(The<QelMCLinkEditor>().deleteBtn);
    EXPECT_EQ(Step().GetTextRepresentation().find("[Link"), std::string::npos);
}

TEST_F(Editing, TablesGrowAndShrinkAtTheirEnds) {
    Open(kOneText);
    Step().AddTableButtonClicked();
    stage.Frame(2);
    auto& table = The<QelMCTableEditor>();
    // Each cell ends with a semicolon and each row with a slash, so empty cells and rows can be
    // told apart too.
    const auto cells = [&] {
        std::string text;
        for (const auto& row : table.myRows) {
            for (const auto& cell : row->myCells) text += cell->input->Text() + ";";
            text += "/";
        }
        return text;
    };
    EXPECT_EQ(cells(), "0 x 0;0 x 1;/1 x 0;1 x 1;/");
    // The focus is put into the last cell, where Tab has no next cell to go to.
    SetFocus(table.myRows[1]->myCells[1]->input->object, true);
    stage.Frame();
    stage.PressKey(Key::Tab);
    stage.Type("next");
    EXPECT_EQ(cells(), "0 x 0;0 x 1;/1 x 0;1 x 1;/next;;/") << "Tab goes on in a new row";
    Click(table.removeLineBtn);
    Click(table.addColumnBtn);
    Click(table.addLineBtn);
    // Lines and columns come and go at the end, so the first cells keep their words.
    EXPECT_EQ(cells(), "0 x 0;0 x 1;;/1 x 0;1 x 1;;/;;;/");
    // Three rounds on a table of three by three: two of them lead to a single cell, and the third
    // must change nothing.
    for (int i = 0; i < 3; ++i) {
        Click(table.removeColumnBtn);
        Click(table.removeLineBtn);
    }
    EXPECT_EQ(cells(), "0 x 0;/");
    EXPECT_FALSE(table.removeLineBtn->Interactable());
    Click(table.addLineBtn);
    // With a second line there is again one that can be removed.
    EXPECT_TRUE(table.removeLineBtn->Interactable());
    EXPECT_EQ(table.GetTextRepresentation(), "[Table]\n[tr]\n[td]\n0 x 0\n[End]\n[tr]\n[td]\n\n[End]\n[End]\n");
}

}  // namespace
