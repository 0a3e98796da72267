/*
 * Plays presses, touches and clicks on a stage and compares the messages that arrive. The fixture
 * sets up a camera, a box with a DragByCollider and a second object named as its target, both with
 * a MessageLog. Each test moves the pointer, then reads a log with Take, which also empties it for
 * the next step. The last test needs no pointer and checks ColliderAux on a sphere.
 */
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/collider_aux.h"
#include "scene_lessons/camera_input/pointer/cursor_over.h"

// Writes down what it is told.
class MessageLog : public Component {
public:
    std::string heard;
    Vec2 way{0};

    void WasClicked(Vec2) { heard += "clicked "; }
    // Adds up the motion instead of writing a word, so heard shows a drag step once, by
    // WasDragged.
    void WasDraggedAbs(const PosDelta& d) { way += d.delta; }
    void WasDragged(Vec2) { heard += "dragged "; }
    void Holding() { heard += "holding "; }
    void MouseUp(Vec2) { heard += "up "; }
    void DragEnd(Vec2) { heard += "end "; }
    void SingleClick(Vec2) { heard += "single "; }
    void OnCursorOver() { heard += "over "; }
    std::string Take() { return std::exchange(heard, {}); }
};
REGISTER_COMPONENT(MessageLog, METHOD(WasClicked), METHOD(WasDraggedAbs), METHOD(WasDragged), METHOD(Holding), METHOD(MouseUp),
                   METHOD(DragEnd), METHOD(SingleClick), METHOD(OnCursorOver));

static constexpr Vec2 kMiddle(400, 300), kBeside(40, 40), kHigher(400, 340);

struct PointerMessages : testing::Test {
    Stage stage;
    MessageLog *box, *other;
    DragByCollider* drag;

    PointerMessages() {
        stage.SetScreen({800, 600});
        stage.Load(R"(<object name="Eye" tag="MainCamera" position="0 0 -5"><Camera/></object>)");
        other = stage.Load<MessageLog>("<object name=\"Other\"><MessageLog/></object>");
        box = stage.Load<MessageLog>(R"(<object name="Box"><BoxCollider/><MessageLog/><DragByCollider messageTargets="/Other"/></object>)");
        drag = box->Get<DragByCollider>();
        // The pointer starts off the box, and one frame lets the components start before a test
        // begins.
        stage.MovePointer(kBeside);
        stage.Frame();
    }
    // The flag is static and would otherwise stay on for later tests.
    ~PointerMessages() override { AnnotationEditing::editing = false; }
};

TEST_F(PointerMessages, TellHowAPressGoes) {
    stage.Press(kMiddle);
    stage.Frame();
    stage.Release();
    // Each step of the stage is a frame: the press gives "clicked holding", the frame "holding",
    // and the release "holding up single".
    EXPECT_EQ(box->Take(), "clicked holding holding holding up single ");
    stage.Press(kMiddle);
    stage.MovePointer(kHigher);
    stage.MovePointer(kMiddle);
    stage.Release();
    // The way up is 40 pixels, more than the 15 of minToDrag, so it is a drag and ends with "end"
    // instead of "single", although the pointer came back.
    EXPECT_EQ(box->Take(), "clicked holding dragged holding dragged holding holding up end ");
    EXPECT_EQ(box->way, Vec2(0));
    stage.Press(kBeside);
    stage.MovePointer(kMiddle);
    stage.Release();
    // The press began beside the box, so nothing but its end on the box is told.
    EXPECT_EQ(box->Take(), "up ");
    // This log wasn't emptied in between and holds all three presses.
    EXPECT_EQ(other->Take(), "clicked holding holding holding up single clicked holding dragged holding dragged holding holding up end up ");
    // A distance of 0 now reaches the limit, so the press itself is already a drag.
    drag->minToDrag = 0;
    stage.Press(kMiddle);
    EXPECT_EQ(box->Take(), "clicked dragged holding ");
}

TEST_F(PointerMessages, AFingerStaysWithWhatItDrags) {
    const int finger = stage.StartTouch(kMiddle);
    const int second = stage.StartTouch(kBeside);
    stage.MoveTouch(finger, kHigher);
    stage.MoveTouch(second, kMiddle);
    // Only the first finger counts, with its 40 pixels upwards, though the second one has moved
    // onto the box.
    EXPECT_EQ(box->way, kHigher - kMiddle);
    stage.EndTouch(finger);
    EXPECT_TRUE(box->Take().ends_with("up end "));
    stage.EndTouch(second);
    stage.Click(kMiddle);
    EXPECT_TRUE(box->Take().ends_with("clicked holding holding up single ")) << "a mouse beside the touch screen works";
}

TEST_F(PointerMessages, APressThatIsBrokenOffEnds) {
    const std::pair<const char*, std::function<void()>> breaks[] = {
        {"object off", [&] { box->object->SetActive(false); }},
        {"component off", [&] { drag->SetEnabled(false); }},
        {"destroyed", [&] { box->object->DestroyNow(); }},
    };
    for (const auto& [name, breakOff] : breaks) {
        stage.Press(kMiddle);
        stage.MovePointer(kHigher);
        other->Take();
        breakOff();
        EXPECT_EQ(other->Take(), "up end ") << name;
        // The box, its log and drag are gone now, which is why this case has to be the last.
        if (std::string(name) == "destroyed") break;
        // Even the object that was switched off hears the end, as BreakOff calls its components
        // directly.
        EXPECT_TRUE(box->Take().ends_with("holding up end ")) << name;
        box->object->SetActive(true);
        drag->SetEnabled(true);
        // The button is still down from the broken press and has to be up before the next round.
        stage.Release();
        stage.Frame();
        other->Take();
    }
    stage.Release();
    EXPECT_EQ(other->Take(), "");
}

TEST_F(PointerMessages, RestWhileTheLearnerDrawsAndUnderPanels) {
    AnnotationEditing::editing = true;
    stage.Click(kMiddle);
    EXPECT_EQ(box->Take(), "");
    stage.Press(kMiddle);
    // The frame in which the button went down has passed unread. Later frames find it merely held,
    // which begins nothing.
    AnnotationEditing::editing = false;
    stage.Frame();
    stage.Release();
    EXPECT_EQ(box->Take(), "") << "the press was part of the drawing";
    auto* panel = stage.Load(R"(<object rect="fill"><Canvas/><object rect="center" size="200 200"><Image/></object></object>)");
    stage.Frame();
    stage.Click(kMiddle);
    // The panel spans 300 to 500 by 200 to 400 and covers the press. The end of a press doesn't
    // ask for covers, so "up" remains.
    EXPECT_EQ(box->Take(), "up ");
    panel->DestroyNow();
    stage.Load("<object position=\"0 0 -2\"><BoxCollider/></object>");
    stage.Click(kMiddle);
    EXPECT_EQ(box->Take(), "") << "something stands before it";
    drag->globalRayCasting = false;
    stage.Click(kMiddle);
    EXPECT_NE(box->Take(), "");
}

TEST_F(PointerMessages, AQuickHandGoesOnToWhatIsFartherAway) {
    auto* near = stage.Load<MessageLog>("<object position=\"-1 0 -2\"><BoxCollider/><MessageLog/><DragByCollider/></object>");
    stage.Click({200, 300});
    EXPECT_TRUE(near->Take().ends_with("up single "));
    // The nearer object was hit last, within _epsilon. The box is heard only because IsHit also
    // compares the place.
    stage.Click(kMiddle);  // a few hundredths of a second later
    EXPECT_TRUE(box->Take().ends_with("up single "));
}

TEST_F(PointerMessages, TellWhatLiesUnderTheMouse) {
    auto* manager = OnCursorOverManager::GetInstance();
    EXPECT_EQ(OnCursorOverManager::GetInstance(), manager);
    stage.MovePointer(kMiddle);
    EXPECT_EQ(box->Take(), "over ");
    stage.MovePointer(kBeside);
    EXPECT_EQ(box->Take(), "");
}

TEST(ColliderAux, KnowsWhatIsInside) {
    Stage stage;
    auto* ball = stage.Load<Collider>("<object position=\"1 2 3\"><SphereCollider radius=\"1\"/></object>");
    auto* point = stage.Load("<object position=\"1.5 2 3\"/>");
    // The point lies 0.5 from the centre of a ball with radius 1, and 1.5 from it after the move.
    EXPECT_TRUE(ColliderAux::IsInside(*ball, *point));
    point->transform->SetPosition({2.5f, 2, 3});
    EXPECT_FALSE(ColliderAux::IsInside(*ball, *point));
    // The line runs along x through the centre at 1, so it enters at 0 and leaves at 2.
    const auto through = ColliderAux::ColisionPoints(*ball, {-1, 2, 3}, {3, 2, 3});
    EXPECT_TRUE(Near(through.FirstHit(), Vec3(0, 2, 3)) && Near(through.SecondHit(), Vec3(2, 2, 3)));
}
