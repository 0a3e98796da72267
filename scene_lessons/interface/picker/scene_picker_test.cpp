/*
 * Plays the scene page through on a test stage: opening an index by mouse and keyboard, starting a
 * scene at a step, scrolling back and failing to load. The fixture supplies one small scene,
 * Picked, with its track, names and step texts, and loads a page that offers it.
 */
#include "scene_lessons/interface/picker/scene_picker.h"

#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/events.h"
#include "engine/ui/scroll_view.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

class ScenePicker : public testing::Test {
protected:
    ScenePicker() {
        stage.SetScreen({1920, 1080});
        // The id must be default_ plus the scene's name, as the page looks the track up that way.
        // Tabs give the depth: Ice and Fire are the steps under Part.
        stage.AddResource("Tracks/Picked.txt", "#default_Picked\nOne\n\tPart\n\t\tIce\n\t\tFire\n");
        std::string names;
        for (const char* id : {"One", "Part", "Ice", "Fire", "Picked"}) names += Concat("<message id=\"", id, "\"><language>", id, "</language></message>");
        for (const char* file : {"TrackNamesPicked", "SceneNames"}) stage.AddResource(Concat("Translation/", file, ".xml"), Concat("<messages>", names, "</messages>"));
        // The same texts for three languages, so the test doesn't depend on which of them is
        // current.
        for (const char* language : {"EN", "PT", "ES"}) stage.AddResource(Concat("htmls/steps/Picked_", language, ".txt"), "#Ice\nCold\n#Fire\nHot\n");
        stage.AddResource("scenes/Picked.xml", "<scene><object name=\"Lesson\" use=\"SceneLesson\"/></scene>");
        TrackManager::AddTracks("Tracks/Picked");
        TrackManager::ClearLoadedTracks();
        picker = stage.Load<MainSceneSelectorGUI>("<object><MainSceneSelectorGUI scenes=\"Picked\"/></object>");
        stage.Frame(8);
        stage.Logged("Picked is returning null");
    }
    Stage stage;
    MainSceneSelectorGUI* picker;
};

TEST_F(ScenePicker, ALineOfTheIndexOpensItsSceneAtThatStep) {
    SceneObject* card = FindObject("PickedPanel");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->Find("Title")->Get<TextGraphic>()->Text(), "Picked");
    card->Find("Steps")->Get<Button>()->Click();
    // Fire is the second step, so a scene that merely started at its beginning would fail the
    // check below.
    FindObject("IndexPrefab")->Find("ContentIndexStep:Fire")->Get<Button>()->Click();
    card->GetBelow<Button>()->Click();  // too late: the first click counts
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Picked"; }));
    stage.Run(0.6f);
    EXPECT_EQ(SideHtmlContentManager::Instance()->GetStepShowingID(), "Fire");
}

TEST_F(ScenePicker, TheIndexOpensAndClosesByKeyboard) {
    SetFocus(FindObject("PickedPanel")->Find("Steps"), true);
    stage.PressKey(Key::Enter);
    stage.Frame(3);
    ASSERT_TRUE(FindObject("IndexPrefab"));
    stage.PressKey(Key::Tab);
    // The focus must move within the open index.
    EXPECT_TRUE(FocusedObject()->IsBelow(FindObject("IndexPrefab"))) << "the page behind it can't be reached";
    stage.PressKey(Key::Escape);
    stage.Frame(2);
    EXPECT_FALSE(FindObject("IndexPrefab"));
    ASSERT_TRUE(FocusedObject());
    EXPECT_EQ(FocusedObject()->Name(), "Steps");
}

TEST_F(ScenePicker, ThePageComesBackWhereTheLearnerLeftIt) {
    const auto open = [&] {
        // The old page goes at once, so that the lookups by name below find the new one. A narrow,
        // tall screen and many cards give the page something to scroll.
        FindObject("MainSceneSelector")->DestroyNow();
        stage.SetScreen({1080, 2160});
        picker = stage.Load<MainSceneSelectorGUI>(R"(<object><MainSceneSelectorGUI scenes="Picked; Picked; Picked; Picked; Picked; Picked;
                                                     Picked; Picked; Picked; Picked; Picked; Picked; Picked; Picked"/></object>)");
        stage.Frame(10);
        // Each match uses up one message, which lets the loop end when the cards' messages are
        // gone.
        while (stage.Logged("Picked is returning null")) {}
        return FindObject("SectionsHolder")->Get<ScrollView>();
    };
    open()->SetVerticalPosition(0.25f);
    stage.Frame(2);
    picker->storeSliderPosition();
    // The second page is a new component; the position reaches it through the static fields.
    EXPECT_NEAR(open()->VerticalPosition(), 0.25f, 0.01f);
}

TEST_F(ScenePicker, ASceneThatDoesNotExistLeavesThePageUsable) {
    picker->LoadSceneThroughIndex("Nowhere", "selectStep:Ice");
    stage.Run(0.5f);
    EXPECT_TRUE(stage.Logged("no scene Nowhere"));
    EXPECT_FALSE(FindObject("LoadingScreen"));
    EXPECT_FALSE(FindObject("StepSetter"));
    // A second request has to get through, which shows that the failed load released the lock.
    picker->LoadSceneRequested("Picked");
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Picked"; }));
}
