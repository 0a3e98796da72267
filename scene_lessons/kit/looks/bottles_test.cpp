/*
 * Plays whole pours between three bottles on a shelf and reads from their timelines which one
 * looks full. The fixture builds the shelf, and the tests click, let time pass and compare one
 * letter for each bottle.
 */
#include "scene_lessons/kit/looks/bottles.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

class Bottles : public testing::Test {
protected:
    Bottles() {
        shelf = SceneObject::Create("Shelf");
        // Off while it is built: the manager sets up its bottles on being enabled, and by then the
        // list and the first full bottle must be there.
        shelf->SetActive(false);
        manager = shelf->Add<BottleManager>();
        for (int i = 0; i < 3; ++i) {
            SceneObject* object = SceneObject::Create("Bottle", shelf);
            auto* animation = object->Add<Animation>();
            // Pouring takes 2 of 3 seconds, so it ends at two thirds, which matches the default
            // emptyTime.
            for (const auto& [name, seconds] : {std::pair{"Pour", 2.f}, {"Fill", 1.f}}) {
                auto clip = std::make_shared<AnimationClip>();
                clip->name = name;
                clip->length = seconds;
                animation->AddClip(clip);
            }
            object->Add<AnimatorControl>();
            manager->bottles.push_back(object->Add<Bottle>());
            manager->bottles.back()->manager = manager;
        }
        manager->startFilledBottle = manager->bottles[0];
        shelf->SetActive(true);
        stage.Run(0.2f);
    }
    // "f": its timeline stands at the end, "e": where it looks empty, "-": elsewhere.
    std::string Looks() {
        std::string looks;
        for (const auto& bottle : manager->bottles) {
            const float share = bottle->Timeline()->GetNormalizedTime();
            looks += share > 0.95f ? 'f' : std::abs(share - 2 / 3.f) < 0.03f ? 'e' : '-';
        }
        return looks;
    }
    void Click(int bottle) { manager->bottles[size_t(bottle)]->object->SendMessage("WasClicked", Vec2(0)); }

    Stage stage;
    SceneObject* shelf;
    BottleManager* manager;
};

TEST_F(Bottles, TheLiquidGoesWhereTheLearnerClicks) {
    EXPECT_EQ(Looks(), "fee");
    Click(0);  // it is full already
    stage.Run(4);
    EXPECT_EQ(Looks(), "fee");
    Click(1);
    stage.Run(0.2f);
    // The second bottle is still the target, so this click is dropped and the third stays empty.
    Click(2);  // nothing while it pours
    stage.Run(4);
    EXPECT_EQ(Looks(), "efe");
    Click(2);
    stage.Run(4);
    EXPECT_EQ(Looks(), "eef");
}

TEST_F(Bottles, StandAsAtFirstWhenTheyAreShownAgain) {
    Click(1);
    // One second is past the arrival of the liquid, so both timelines are under way when the shelf
    // goes off.
    stage.Run(1);
    shelf->SetActive(false);
    stage.Run(0.2f);
    shelf->SetActive(true);
    stage.Run(1);
    EXPECT_EQ(Looks(), "fee");
}
