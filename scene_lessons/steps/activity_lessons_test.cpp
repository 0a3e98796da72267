/*
 * Plays whole lessons through simulated input and checks how they respond. Each test runs twice,
 * once with the mouse and once with a finger, and the fixture's Drag and Click hide the
 * difference. World positions are turned into screen pixels by the main camera just before they
 * are used, because things and camera move. Several rounds in one test show that a lesson really
 * starts over.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "engine/ui/label.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/kit/activities/questions.h"
#include "scene_lessons/kit/activities/slot_tokens.h"
#include "scene_lessons/kit/activities/sorting_bins.h"

// Lessons that are played, with the mouse and with a finger.
struct ActivityLesson : testing::TestWithParam<bool> {
    Stage stage;

    void Open(const char* scene) {
        stage.SetScreen({1280, 720});
        // The translator is set up through static calls and would outlive the fixture, so the
        // destructor makes it forget.
        QelTranslator::Initialize();
        const auto load = LoadScene(scene);
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(2.5f);  // the panel has opened, and the camera has arrived
    }
    ~ActivityLesson() override { QelTranslator::ForgetForTests(); }

    static SceneObject* Thing(const std::string& name) {
        SceneObject* found = FindObject(name);
        if (!found) ADD_FAILURE() << name << " isn't there";
        return found;
    }
    static Vec2 Pixel(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    static Vec2 Pixel(const std::string& thing) { return Pixel(Thing(thing)->transform->Position()); }
    // The finger goes in four equal steps: from 600 to 800 it passes 650, 700 and 750.
    void Drag(Vec2 from, Vec2 to) {
        stage.Run(0.2f);
        if (!GetParam()) return stage.Drag(from, to);
        const int finger = stage.StartTouch(from);
        for (int i = 1; i <= 4; ++i) stage.MoveTouch(finger, from + (to - from) * (float(i) / 4));
        stage.EndTouch(finger);
    }
    void Click(Vec2 at) {
        stage.Run(0.2f);
        if (GetParam()) return stage.EndTouch(stage.StartTouch(at));
        stage.Click(at);
    }
    void ClickButton(const std::string& name) {
        // The rectangle of an interface element is already in screen pixels, so the camera isn't
        // asked.
        Click(Vec2(static_cast<RectTransform*>(Thing(name)->transform)->WorldRect().Center()));
        stage.Frame(4);
    }
    // By the button, then by a look at another step.
    void BeginAnew(int round, const char* otherStep, const char* step) {
        if (round == 0) return ClickButton("Again");
        TrackManager::SelectStepById(otherStep);
        stage.Run(1);
        TrackManager::SelectStepById(step);
        stage.Run(1);
    }
};
INSTANTIATE_TEST_SUITE_P(MouseAndTouch, ActivityLesson, testing::Bool());

TEST_P(ActivityLesson, SortsWhatFloats) {
    Open("FloatOrSink");
    auto* lamp = Thing("Lamp")->Get<MarcadorSeparador>();
    const auto color = [&] { return lamp->targetRenderer->OwnMaterial()->GetColor(); };
    const auto sort = [&](SeparadorToken* thing, const char* tray, int number) {
        // Four places side by side, 0.65 apart from -1 to 0.95, so that things don't land on each
        // other.
        const Vec3 place = Thing(tray)->transform->Position() + Vec3(-1 + 0.65f * float(number % 4), 0.3f, 0);
        Drag(Pixel(thing->transform->Position()), Pixel(place));
        stage.Frame(2);
    };
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(color(), lamp->noneColor);
        int number = 0;
        // The first token goes left whatever its type, the one mistake in an otherwise right
        // sorting.
        for (const auto& thing : lamp->tokens) sort(thing, thing->type == "Floats" || number == 0 ? "Left" : "Right", number), ++number;
        EXPECT_EQ(color(), lamp->wrongColor) << "the stone doesn't float";
        EXPECT_FALSE(FindObject("LeftFloats"));

        // Putting that token right has to be enough to change the lamp.
        sort(lamp->tokens[0], "Right", 3);
        EXPECT_EQ(color(), lamp->okColor);
        EXPECT_TRUE(FindObject("LeftFloats") && FindObject("RightSinks"));
        // Looking at another step keeps the sorting; only the button clears it, which the next
        // round checks at its start.
        TrackManager::SelectStepById("WhyItFloats");
        stage.Run(2);
        EXPECT_FALSE(FindObject("Lamp"));
        TrackManager::SelectStepById("WhatFloats");
        stage.Run(2);
        EXPECT_EQ(color(), lamp->okColor) << "it is as it was left";
        ClickButton("Again");
    }
}

TEST_P(ActivityLesson, BringsPlanetsToTheirPlaces) {
    Open("PlanetsInLine");
    auto* manager = Thing("Game")->Get<SlotTokenManager>();
    const auto place = [](const SlotToken& planet) { return Pixel(Thing("Slots")->Child(planet.target)->transform->Position()); };
    const auto where = [](const SlotToken& planet) { return Pixel(planet.transform->Position()); };
    for (int round = 0; round < 3; ++round) {
        SlotToken& first = *manager->tokens[0];
        for (int wrong = 0; wrong < 3; ++wrong) {
            // Looked at before each wrong move, so after none, one and two of them: in the first
            // round the lamp can't be touched yet, later it can from the start.
            EXPECT_EQ(Thing("Lamp")->Get<Collider>()->IsEnabled(), round > 0);
            Drag(where(first), place(*manager->tokens[1]));
            stage.Run(0.5f);
        }
        Click(Pixel("Lamp"));
        stage.Frame(3);
        EXPECT_TRUE(FindObject("Hints"));
        bool byClicks = false;
        for (const auto& planet : manager->tokens) {
            // Checked before each planet, so that the end can't show before the last one is in
            // place.
            EXPECT_FALSE(FindObject("Done"));
            // The assignment is meant: it switches between the two ways, clicks for the first
            // planet, dragging for the second.
            if ((byClicks = !byClicks)) {
                Click(where(*planet));
                Click(place(*planet));
            } else {
                Drag(where(*planet), place(*planet));
            }
            stage.Run(0.5f);
            EXPECT_EQ(planet->object->Parent()->Name(), planet->target);
        }
        EXPECT_TRUE(FindObject("Done"));
        BeginAnew(round, "TrueSizes", "PlanetsToTheirPlaces");
        EXPECT_FALSE(FindObject("Done") || FindObject("Hints"));
    }
}

TEST_P(ActivityLesson, AsksForPlacesOnTheGlobe) {
    Open("RecordsOfTheEarth");
    auto* manager = Thing("Game")->Get<QuestionManager>();
    // Turns the globe until the pin is in sight, and touches it.
    const auto choose = [&](const std::string& place) {
        SceneObject* pin = Thing("Places")->Child(place)->Child("Pin");
        for (int turns = 0; turns < 20; ++turns) {
            // The direction from the world's origin to the camera. A pin counts as in sight when
            // it points within about 53 degrees of it, as the cosine is above 0.6. After 20 turns
            // the click comes anyway.
            const Vec3 towards = Normalized(Camera::Main()->transform->Position());
            if (Dot(pin->transform->Forward(), towards) > 0.6f) break;
            Drag({600, 360}, {800, 360});
            stage.Run(1);
        }
        Click(Pixel(pin->Child("Head")->transform->Position()));
        stage.Run(0.5f);
    };
    for (int round = 0; round < 3; ++round) {
        for (int wrong = 0; wrong < 3; ++wrong) {
            EXPECT_EQ(Thing("Lamp")->Get<Collider>()->IsEnabled(), round > 0);
            // Amazon is wrong unless it is what is asked for; then Sahara is.
            choose(manager->current->correctAnswer == "Amazon" ? "Sahara" : "Amazon");
        }
        // Eight questions, one of them being asked: wrong answers use none up.
        EXPECT_EQ(manager->toAnswer.size(), 7u);
        for (int question = 0; question < 8; ++question) {
            ASSERT_TRUE(manager->current) << question;
            const std::string place = manager->current->correctAnswer;
            const auto texts = Thing("Bar")->Find("Words")->GetAllBelow<TextGraphic>();
            // One text at a time is shown large, the others being scaled to half or less.
            EXPECT_EQ(std::ranges::count_if(texts, [](const auto* text) { return text->transform->LocalScale().x > 0.5f; }), 1);
            choose(place);
            // After the last question current is null, which counts as an empty answer here.
            EXPECT_NE(manager->current ? manager->current->correctAnswer : "", place);
            if (question == 3) Click(Pixel("Lamp")), stage.Run(1);
        }
        EXPECT_TRUE(FindObject("Done"));
        BeginAnew(round, "TheRecords", "FindTheRecords");
        EXPECT_FALSE(FindObject("Done"));
    }
}

TEST_P(ActivityLesson, SurvivesStepsThatChangeInTheMiddle) {
    Open("PlanetsInLine");
    auto* manager = Thing("Game")->Get<SlotTokenManager>();
    // Each planet is interrupted twice: first while it is still held, with the pointer let go in
    // the other step, then right after it was dropped. Both times it must be back at its start.
    for (const auto& planet : manager->tokens) {
        const Vec2 from = Pixel(planet->transform->Position());
        const Vec2 place = Pixel(Thing("Slots")->Child(planet->target)->transform->Position());
        stage.Run(0.2f);
        stage.Press(from);
        stage.MovePointer((from + place) * 0.5f);
        stage.MovePointer(place);
        TrackManager::SelectStepById("TrueSizes");
        stage.Frame(2);
        stage.Release();
        TrackManager::SelectStepById("PlanetsToTheirPlaces");
        stage.Frame(3);
        EXPECT_TRUE(Near(planet->transform->Position(), planet->startPosition->Position()));
        Drag(Pixel(planet->transform->Position()), place);  // and on its way there:
        // No frame passes between the two changes, so the lesson can't count on one to notice that
        // it was left.
        TrackManager::SelectStepById("TrueSizes");
        TrackManager::SelectStepById("PlanetsToTheirPlaces");
        stage.Run(0.5f);
        EXPECT_TRUE(Near(planet->transform->Position(), planet->startPosition->Position()));
        // The slot must not keep an answer from a planet that never arrived.
        EXPECT_FALSE(Thing("Slots")->Child(planet->target)->Get<SlotDock>()->HasAnswer());
    }
    EXPECT_EQ(manager->tries, 3) << "none of that was a wrong move";
}
