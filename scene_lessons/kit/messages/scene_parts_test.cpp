/*
 * Checks help markers, the accumulator's dial and the components that prepare a scene, each on a
 * stage of its own. Most objects come from short scene texts; some values are read right after
 * loading, others only after frames have passed, since several components act on creation and
 * others in their updates.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/scene/reference_manager.h"
#include "scene_lessons/kit/messages/accumulator_parts.h"
#include "scene_lessons/kit/messages/help_markers.h"
#include "scene_lessons/kit/messages/scene_set_up.h"

TEST(HelpMarkers, FollowTheHelpSwitch) {
    Stage stage;
    // One marker is loaded before the manager and one after it, as both orders have to end in the
    // same state.
    auto* on = stage.Load("<object><DidaticHelpMarker/></object>");  // before there is a manager
    auto* manager = stage.Load<DidaticHelpManager>("<object name=\"DidaticHelpManager\"><DidaticHelpManager/></object>");
    auto* off = stage.Load("<object><DidaticHelpMarker type=\"InverseActive\"/></object>");
    const auto shown = [&] { return Concat(on->IsActive(), off->IsActive()); };
    stage.Frame(2);
    const std::string first = shown();
    EXPECT_EQ(first, Concat(false, true));
    manager->ToggleState();
    EXPECT_EQ(shown(), Concat(true, false));
    manager->ToggleState();
    EXPECT_EQ(shown(), first);
}

TEST(AccumulatorHeat, TurnsItsDialAsFastAsItsAccumulatorChanges) {
    Stage stage;
    auto* heat = stage.Load<AccumulatorHeat>(R"(<object name="Burner"><Accumulator/><AccumulatorTrigger ac="/Burner" amount="60"/>
        <AccumulatorHeat acc="/Burner" rotationTarget="Dial"/><object name="Dial"/></object>)");
    stage.Frame();
    auto* accumulator = heat->acc.Get();
    // At a speed of -5 one update turns the dial back by 60 degrees, which is read as 300.
    accumulator->AddSpeed(-5);
    heat->OnUpdate();
    EXPECT_NEAR(heat->rotationTarget->Euler().z, 300, 0.01f);
    stage.Frame(2);
    EXPECT_NEAR(AngleBetween(heat->rotationTarget->Rotation(), kNoRotation), 0, 0.01f) << "nobody feeds it";
    // One such message makes the trigger feed its accumulator: with an amount of 60 the speed
    // becomes 1.
    heat->object->SendMessage("Holding");
    EXPECT_NEAR(accumulator->speed, 1, 0.01f);
}

TEST(SceneSetUp, MakesHiddenThingsKnown) {
    Stage stage;
    // The inner object is inactive and can't register itself, so the door does it while it is
    // created. The door has no ID and goes by its name.
    stage.Load(R"(<object name="Door"><RegisterReference inactiveDependents="Inner"/>
        <object name="Inner" active="false"><RegisterReference ID="Room"/></object></object>)");
    ASSERT_TRUE(ReferenceManager::Has("Door") && ReferenceManager::Has("Room"));
    EXPECT_EQ(ReferenceManager::GetReference("Room")->Name(), "Inner");
    stage.Frame();
    EXPECT_EQ(FindObject("Door")->Get<RegisterReference>(), nullptr);
}

TEST(SceneSetUp, FindsSectionsOfATextAndMovesSiblings) {
    Stage stage;
    // The line before the first heading belongs to no section, spaces and the carriage return are
    // trimmed, and the lines of a section are joined without a break. An unknown id gives an empty
    // text.
    stage.AddResource("words.txt", "before\n#a\n x \r\ny\n#b\nz");
    auto* text = stage.Load<TextTokenHandler>(R"(<object><TextTokenHandler contentHtml="words"/></object>)");
    EXPECT_EQ(text->GetInfo("a") + "," + text->GetInfo("b") + "," + text->GetInfo("c"), "xy,z,");

    for (const auto& [position, index] : {std::pair(0, 0), std::pair(-1, 3), std::pair(2, 2)}) {
        auto* row = stage.Load(Concat("<object><object/><object><MoveSiblingOnEnable position=\"", position, "\"/></object><object/><object/></object>"));
        EXPECT_EQ(row->GetBelow<MoveSiblingOnEnable>()->object->SiblingIndex(), index);
    }
}

TEST(SceneSetUp, BlinksAsOftenAsAsked) {
    Stage stage;
    auto* light = stage.Load<BlinkerScript>("<object><BlinkerScript period=\"0.5\" numberOfBlinks=\"3\"/></object>");
    // Blinks end at 0.5 and 1.0 seconds, so 2 are counted by now; the third, at 1.5, is the last.
    // Enabling the object again starts the count from 0.
    stage.Run(1.2f);
    EXPECT_EQ(light->blinks, 2);
    stage.Run(2);
    EXPECT_EQ(light->blinks, 3);
    light->object->SetActive(false);
    light->object->SetActive(true);
    stage.Run(0.6f);
    EXPECT_EQ(light->blinks, 1);
}
