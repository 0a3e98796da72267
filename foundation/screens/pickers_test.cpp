/*
 * Drives the list picker and the colour picker through real clicks, drags and keys on a stage. The
 * fixture loads a root with a canvas and a QelMCManager, which gives the pickers their place when
 * no parent is named. ShowList opens a list and waits until it is laid out, and chosen then holds
 * what the callback was told. The colour picker has one test of its own that shows the same object
 * twice.
 */
#include <gtest/gtest.h>

#include "engine/data/template.h"
#include "engine/testing/stage.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/color_picker.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/list_picker.h"
#include "foundation/text/translator.h"

// The pickers as they ship, used by pointer and keyboard.
class PickersTest : public testing::Test {
protected:
    PickersTest() {
        stage.SetScreen({1920, 1080});
        root = stage.Load("<object name=\"Root\" rect=\"fill\"><Canvas/><QelMCManager/></object>");
    }
    static Vec2 MiddleOf(const Component* component) { return component->Get<RectTransform>()->WorldRect().Center(); }
    void Click(const Component* component) { stage.Click(MiddleOf(component)); }

    QelListItemPickerManager* ShowList(const std::vector<std::string>& items, const std::string& current,
                                       const std::vector<std::string>& labels = {}) {
        // Set anew for each list, so an answer from an earlier one can't pass for this one's.
        chosen = "nothing";
        const auto choose = [this](const std::string& item) { chosen = item; };
        QelListItemPickerManager::CreateSelectionGO({stage.Owner(), choose}, items, current, "Things", nullptr, labels);
        // The popup fits its height and sets the focus only after a frame, so clicks and keys have
        // to wait for that.
        stage.Frame(3);
        return root->GetBelow<QelListItemPickerManager>();
    }
    static SceneObject* Entry(QelListItemPickerManager* picker, const std::string& item) {
        // Relies on the names that AddItem gives: item "a" is found as "Selector_a".
        return picker->object->Find("Selector_" + item);
    }
    Stage stage;
    SceneObject* root;
    std::string chosen;
};

TEST_F(PickersTest, TheListShowsItsItemsAndTellsTheOneThatIsTaken) {
    auto* picker = ShowList({"a", "b"}, "b", {"First", "Second"});
    ASSERT_TRUE(picker);
    EXPECT_EQ(picker->topLabel->Text(), "Things");
    EXPECT_EQ(Entry(picker, "a")->Child("ItemText")->Get<RichLabel>()->Text(), "First");
    EXPECT_FALSE(Entry(picker, "a")->Child("ToggleIcon")->IsActive());
    EXPECT_TRUE(Entry(picker, "b")->Child("ToggleIcon")->IsActive());
    Click(Entry(picker, "a")->transform);
    EXPECT_EQ(chosen, "a");
    EXPECT_FALSE(root->GetBelow<QelListItemPickerManager>());

    // The current selection is not in the list, so no entry is marked, yet closing must still hand
    // it back.
    picker = ShowList({"a", "b"}, "elsewhere");
    Click(picker->object->Find("Close")->transform);
    EXPECT_EQ(chosen, "elsewhere");

    // One label for two items: the mismatch is logged, and the items' own texts are shown.
    picker = ShowList({"a", "b"}, "a", {"one label"});
    EXPECT_TRUE(stage.Logged("itemLabels must be same size as items list"));
    EXPECT_EQ(Entry(picker, "b")->Child("ItemText")->Get<RichLabel>()->Text(), "b");
    // Tabs until "b" has the focus, with a limit of 3 so that a broken tab order fails the test
    // and doesn't hang it.
    for (int i = 0; i < 3 && FocusedObject() != Entry(picker, "b"); ++i) stage.PressKey(Key::Tab);
    stage.PressKey(Key::Enter);
    EXPECT_EQ(chosen, "b");
}

TEST_F(PickersTest, AMessageAboveTheListKeepsTheKeyboard) {
    QelListItemPickerManager::CreateSelectionGO({}, {"a", "b"}, "a", "Things");
    // Opened before a frame has passed, so the list's waiting fit finds the focus outside the list
    // and must not take it.
    QelUIMessageHandler::ShowSimpleAlert("Choose one", "Ok", "", -1, true);
    stage.Frame(3);
    // Has to reach the message alone; if the list had taken the focus back, Escape could close the
    // list.
    stage.PressKey(Key::Escape);
    stage.Frame(2);
    EXPECT_FALSE(root->GetBelow<QelUIMessageHandler>());
    EXPECT_TRUE(root->GetBelow<QelListItemPickerManager>());
}

TEST_F(PickersTest, TheListIsAsHighAsItsItemsAndScrollsWhenTheyAreMany) {
    // An empty list, one that fits, and one long enough to reach the maximum height.
    const struct { int items; bool scrolls; } cases[] = {{0, false}, {3, false}, {40, true}};
    for (const auto& c : cases) {
        std::vector<std::string> items;
        for (int i = 0; i < c.items; ++i) items.push_back(Concat("Item ", i));
        auto* picker = ShowList(items, "");
        const float content = picker->panelGrower->Height();
        // Worked out from the popup's own fields, so other sizes in the template don't break the
        // test.
        const int height = std::clamp(picker->extraTopHeight + int(content), picker->minPopupHeight, picker->maxPopupHeight);
        EXPECT_EQ(picker->popupPanel->Height(), float(height)) << c.items;
        EXPECT_EQ(picker->scrollerToDisable->IsEnabled(), c.scrolls) << c.items;
        // Closed before the next round, as ShowList returns the first picker it finds below the
        // root.
        picker->DestroyWithoutSelecting();
        stage.Frame();
    }
}

TEST_F(PickersTest, WithoutATitleTheUsualOneIsShown) {
    QelTranslator::ForgetForTests();
    QelListItemPickerManager::CreateSelectionGO({}, {"a"}, "a");
    stage.Frame(3);
    auto* picker = root->GetBelow<QelListItemPickerManager>();
    // Compared with the translator's own answer, so the test holds for whichever wording it gives.
    EXPECT_EQ(picker->topLabel->Text(), QelTranslator::GetTerm("listItemSelectorTopLabel"));
    Click(Entry(picker, "a")->transform);  // nobody listens: it only closes
    EXPECT_FALSE(root->GetBelow<QelListItemPickerManager>());
}

TEST_F(PickersTest, TheColourPickerTellsEachChangeAndTheEnd) {
    auto* picker = QelResourceManager::GetResource("ColorPicker")->Copy(root)->Get<QelColorPicker>();
    std::vector<Color> changes;
    std::string end;
    // Both records are emptied before Show, so a change told while opening would still be seen by
    // the check after it.
    const auto show = [&](Color color) {
        changes.clear();
        end.clear();
        picker->Show(color, {stage.Owner(), [&](Color changed) { changes.push_back(changed); }},
                     {stage.Owner(), [&](bool accepted) { end = accepted ? "accepted" : "closed"; }});
        stage.Frame(3);
    };
    show({0.2f, 0.4f, 0.6f, 0.5f});
    EXPECT_TRUE(changes.empty());
    EXPECT_EQ(picker->previewImg->GetColor(), (Color{0.2f, 0.4f, 0.6f, 0.5f}));
    EXPECT_FLOAT_EQ(picker->greenSlider->Value(), 0.4f);

    // Red already stands at 0.2, so this is no change and must not be told as one.
    picker->redSlider->SetValue(0.2f);
    EXPECT_TRUE(changes.empty());
    stage.Press(MiddleOf(picker->redSlider->handle.Get()));
    // Drags the handle 60 to the right of where it was pressed, as a user would.
    stage.MovePointer(MiddleOf(picker->redSlider->handle.Get()) + Vec2(60, 0));
    stage.Release();
    ASSERT_FALSE(changes.empty());
    EXPECT_GT(changes.back().r, 0.3f);
    // Giving both sides the alpha 9 takes alpha out of the comparison: only red may have moved,
    // green and blue stay at 0.4 and 0.6.
    EXPECT_EQ(changes.back().WithAlpha(9), (Color{changes.back().r, 0.4f, 0.6f, 9}));
    // The picker was opened with alpha 0.5, but the colour it tells is opaque.
    EXPECT_EQ(changes.back().a, 1);

    const size_t before = changes.size();
    Click(picker->presetButtons[2]);
    // One click on a preset is one change, not one for each slider that it moves.
    ASSERT_EQ(changes.size(), before + 1);
    EXPECT_EQ(changes.back(), picker->presetButtons[2]->object->Child("Color")->Get<Image>()->GetColor());
    Click(picker->acceptBtn);
    EXPECT_EQ(end, "accepted");
    // The picker is only hidden, which is why it can be shown again below.
    EXPECT_FALSE(picker->object->IsActive());

    show({1, 0, 0, 1});
    Click(picker->closeBtn);
    EXPECT_EQ(end, "closed");
}
