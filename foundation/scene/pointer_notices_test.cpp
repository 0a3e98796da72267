/*
 * Drives a simulated pointer over a box in front of a camera and compares the notices the box
 * writes down, in their order. Take empties the record, so each expectation sees just what came
 * since the one before. The last two tests put panels and walls in the way.
 */
#include "foundation/scene/pointer_notices.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/events.h"

// Writes down what it hears.
class Listener : public Component, public IHearsPointer {
public:
    std::string heard;
    int overs = 0;

    void PointerEntered(const ScenePointer&) override { heard += "enter "; }
    void PointerOver(const ScenePointer&) override { ++overs; }
    void PointerLeft(const ScenePointer&) override { heard += "leave "; }
    // The mouse has a negative number, so the record tells its presses from those of a finger.
    void PointerPressed(const ScenePointer& pointer) override { heard += pointer.pointer < 0 ? "press " : "touch "; }
    void PointerReleased(const ScenePointer&) override { heard += "release "; }
    std::string Take() { return std::exchange(heard, {}); }
};
REGISTER_COMPONENT(Listener);

// The first is the centre of the 800 by 600 screen, where the box appears; the second misses it.
static constexpr Vec2 kMiddle(400, 300), kBeside(40, 40);

struct PointerNotices : testing::Test {
    Stage stage;
    Listener* box;

    PointerNotices() {
        stage.SetScreen({800, 600});
        stage.Load(R"(<object name="Eye" tag="MainCamera" position="0 0 -5"><Camera/></object>)");
        box = stage.Load<Listener>("<object name=\"Box\"><BoxCollider/><Listener/></object>");
        stage.MovePointer(kBeside);
    }
};

TEST_F(PointerNotices, AThingHearsTheMouse) {
    stage.MovePointer(kMiddle);
    EXPECT_EQ(box->Take(), "enter ");
    // Calls to PointerOver are counted instead of written down, and compared with a starting value
    // because moving the pointer may already have caused some.
    const int overs = box->overs;
    stage.Frame(3);
    EXPECT_EQ(box->overs, overs + 3);
    stage.Click(kMiddle);
    EXPECT_EQ(box->Take(), "press release ");
    stage.Press(kMiddle);
    stage.MovePointer(kBeside);
    EXPECT_EQ(box->Take(), "press leave ");
    stage.Release();
    EXPECT_EQ(box->Take(), "release ");
    // This press starts off the box, so entering with the button held must bring neither a press
    // nor a release.
    stage.Press(kBeside);
    stage.MovePointer(kMiddle);
    stage.Release();
    EXPECT_EQ(box->Take(), "enter ") << "a press begun elsewhere is none of its own";
}

TEST_F(PointerNotices, AThingHearsAFinger) {
    const int finger = stage.StartTouch(kMiddle);
    EXPECT_EQ(box->Take(), "enter touch ");
    stage.EndTouch(finger);
    // The release comes first because the finger counts as gone only after it.
    EXPECT_EQ(box->Take(), "release leave ");
}

TEST_F(PointerNotices, NothingHearsThroughWhatStandsBeforeIt) {
    auto* panel = stage.Load(R"(<object rect="fill"><Canvas/><object name="Panel" rect="center" size="200 200"><Image/></object></object>)");
    stage.Frame();
    stage.Click(kMiddle);
    EXPECT_EQ(box->Take(), "");
    // The pointer does not move from here on. The changed interface, and later the wall coming and
    // going, must be enough to cause a new ray.
    panel->SetActive(false);
    stage.Frame();
    EXPECT_EQ(box->Take(), "enter ") << "although the pointer rests";
    // At z -2 the wall stands between the camera at -5 and the box at 0.
    auto* wall = stage.Load("<object position=\"0 0 -2\"><BoxCollider/></object>");
    stage.Frame();
    EXPECT_EQ(box->Take(), "leave ");
    wall->DestroyNow();
    stage.Frame();
    EXPECT_EQ(box->Take(), "enter ");
    box->object->DestroyNow();
    // With the box destroyed its record cannot be read any more; the click only has to get through
    // with a trace that pointed at it.
    stage.Click(kMiddle);
}

TEST_F(PointerNotices, AWallCoversThePanelsBehindIt) {
    // The box stands where the sign will be and would cover it.
    box->object->DestroyNow();
    stage.Load(R"(<object name="Sign" rect="center" size="2 2"><Canvas mode="World"/><object rect="fill"><Image/></object></object>)");
    stage.Frame();
    EXPECT_EQ(HitInterface(kMiddle).size(), 1u);
    stage.Load("<object position=\"0 0 -2\"><BoxCollider/></object>");
    stage.Frame();
    EXPECT_TRUE(HitInterface(kMiddle).empty());
}
