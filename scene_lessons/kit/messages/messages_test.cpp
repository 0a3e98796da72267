/*
 * Runs the message components on a small stage and checks what reaches a KitLog, a component that
 * writes down each message it hears. The fixture sets up a camera, the log and a pointer that
 * rests beside everything. A test loads its objects, lets time pass with Run or Frame, and
 * compares what Take returns. The times in the tests lie close to the limits they check, so
 * changing a delay in a component usually means working them out again.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/messages/activation_switches.h"
#include "scene_lessons/kit/messages/clicked_messages.h"
#include "scene_lessons/kit/messages/contact_messages.h"
#include "scene_lessons/kit/messages/switch_groups.h"
#include "scene_lessons/kit/messages/timed_messages.h"

class KitLog : public Component {
public:
    std::string heard;

    void A() { heard += "A "; }
    void B() { heard += "B "; }
    void Whole(int number) { heard += Concat("int", number, " "); }
    void Part(float number) { heard += Concat("float", number, " "); }
    void DoUpdate() { heard += "update "; }
    // Empties the log as it reads it, so each expectation sees only what came since the one
    // before.
    std::string Take() { return std::exchange(heard, {}); }
};
REGISTER_COMPONENT(KitLog, METHOD(A), METHOD(B), METHOD(Whole), METHOD(Part), METHOD(DoUpdate));

// The middle of the 800 by 600 screen, where an object without a position lies before the camera,
// and a spot near the corner that misses it.
static constexpr Vec2 kMiddle(400, 300), kBeside(40, 40);

struct KitMessages : testing::Test {
    Stage stage;
    KitLog* log;

    KitMessages() {
        stage.SetScreen({800, 600});
        stage.Load(R"(<object name="Eye" tag="MainCamera" position="0 0 -5"><Camera/></object>)");
        log = stage.Load<KitLog>("<object name=\"Log\"><KitLog/></object>");
        stage.MovePointer(kBeside);
    }
    void Click() {
        stage.Click(kMiddle);
        stage.Frame();
    }
};

TEST_F(KitMessages, FollowTheirTimetable) {
    auto* table = stage.Load(R"(<object><DelayedMessageArray target="/Log" speed="2" baseTime="1">
        <messages><MessageTime message="A" time="0.5"/><MessageTime message="B" time="0.5"/></messages></DelayedMessageArray></object>)");
    // Both entries are due at 0.5 / 2 + 1 = 1.25 seconds, so 1.2 is still too early and 1.3 is
    // enough.
    stage.Run(1.2f);
    EXPECT_EQ(log->Take(), "");
    stage.Run(0.1f);
    EXPECT_EQ(log->Take(), "A B ");
    // The update that sends the last message doesn't end the timetable; a later one finds nothing
    // left to send and destroys the component.
    stage.Frame(2);
    EXPECT_EQ(table->Get<DelayedMessageArray>(), nullptr);
}

TEST_F(KitMessages, TellOfEnablingAndOfTheEndOfEachFrame) {
    auto* sender = stage.Load(R"(<object><SendMessageOnED targetObjects="/Log" enableMessage="A" disableMessage="B"/></object>)");
    // The A comes from the enabling during the load, the B from this line.
    sender->SetActive(false);
    EXPECT_EQ(log->Take(), "A B ");
    stage.Load(R"(<object><LateUpdater objects="/Log"/></object>)");
    stage.Frame(2);
    EXPECT_EQ(log->Take(), "update update ");
}

TEST_F(KitMessages, ButtonsSendTypedValuesOnceForEachClick) {
    auto* button = stage.Load<Message3DButton>(
        R"(<object><BoxCollider/><Message3DButton messageType="Float" messageMethod="Part" message="0.5" messageTarget="/Log"/></object>)");
    stage.Frame();
    Click();
    EXPECT_EQ(log->Take(), "float0.5 ");
    Click();
    EXPECT_EQ(log->Take(), "float0.5 ") << "alive after the first";
    // From here on a single click is held back, and only a second one soon after it sends the
    // value.
    button->doubleTap = true;
    Click();
    EXPECT_EQ(log->Take(), "") << "one tap isn't two";
    Click();
    EXPECT_EQ(log->Take(), "float0.5 ");
    // The pause parts this click from the pair before it. The next one comes half a second later,
    // too late to make a pair.
    stage.Run(0.5f);
    Click();
    stage.Run(0.5f);
    Click();
    EXPECT_EQ(log->Take(), "");
    // This text can't be read as a Float, so nothing may go out.
    button->message = "half";
    button->ManualSendMessage();
    EXPECT_EQ(log->Take(), "");
    // Now the value is good but no component has the method, which has to show in the log.
    button->messageMethod = "Nobody";
    button->message = "1";
    button->ManualSendMessage();
    EXPECT_TRUE(stage.Logged("nothing answers"));
}

TEST_F(KitMessages, APushButtonSendsShortlyAfterItsLastClick) {
    auto* button = stage.Load<ButtonPress>(R"(<object><BoxCollider/><ButtonPress clickMessage="A" clickTarget="/Log"/></object>)");
    stage.Frame(2);
    Click();
    stage.Run(0.1f);
    // The second click begins the wait anew: 0.15 seconds after it nothing has been sent, though
    // the first is about 0.25 seconds old. Both together give a single A.
    Click();
    stage.Run(0.15f);
    EXPECT_EQ(log->Take(), "");
    stage.Run(0.1f);
    EXPECT_EQ(log->Take(), "A ");
    button->DisableClick();
    Click();
    stage.Run(0.5f);
    EXPECT_EQ(log->Take(), "");
    // Enabling the object again lifts DisableClick, as the last click shows, but must not send
    // anything by itself.
    button->object->SetActive(false);
    button->object->SetActive(true);
    stage.Run(0.5f);
    EXPECT_EQ(log->Take(), "") << "showing it is no click";
    Click();
    stage.Run(0.5f);
    EXPECT_EQ(log->Take(), "A ");
}

TEST_F(KitMessages, ContactsSendForEachNameThatFits) {
    // The name stands twice in namesToCheck, so one contact sends the value twice.
    stage.Load(R"(<object name="Zone" position="20 0 0"><BoxCollider isTrigger="true"/>
        <CollisionSendSignal isTrigger="true" namesToCheck="Ball; Ball" messageTarget="/Log" commandName="Whole" commandValue="3" type="Int"/>
        <StaySendSignal isTrigger="true" namesToCheck="Ball" messageTarget="/Log" commandName="A" exitCommandName="B"/></object>)");
    auto* ball = stage.Load(R"(<object name="Ball" position="30 0 0"><SphereCollider/></object>)");
    stage.Run(0.1f);
    EXPECT_EQ(log->Take(), "");
    ball->transform->SetPosition({20, 0, 0});
    stage.Run(0.1f);
    // Only the beginning is compared, because StaySendSignal adds an A again and again while the
    // ball stays inside.
    EXPECT_TRUE(log->Take().starts_with("int3 int3 "));
    ball->transform->SetPosition({30, 0, 0});
    stage.Run(0.1f);
    EXPECT_TRUE(log->Take().ends_with("B "));
}

TEST_F(KitMessages, SwitchesShowOneGroupOrTheOther) {
    // C belongs to both lists, so it has to stay visible whichever group is shown.
    auto* both = stage.Load<ObjectSwitch>(R"(<object><object name="A"/><object name="B"/><object name="C"/>
        <ObjectSwitch listA="A; C" listB="B; C" unsetOnDisable="true" resetOnEnable="true"/></object>)");
    const auto shown = [&] {
        std::string names;
        for (SceneObject* child : both->object->Children()) names += child->IsActiveSelf() ? child->Name() : "";
        return names;
    };
    stage.Frame();
    EXPECT_EQ(shown(), "AC");
    // Two switches before the next frame cancel each other out.
    both->Switch();
    both->Switch();
    stage.Frame();
    EXPECT_EQ(shown(), "AC");
    both->SetB();
    stage.Frame();
    EXPECT_EQ(shown(), "BC");
    both->SetEnabled(false);
    EXPECT_EQ(shown(), "BC");
    // resetOnEnable brings the first group back at once, without a frame in between.
    both->SetEnabled(true);
    EXPECT_EQ(shown(), "AC");
    both->SetAllDeactive();
    both->SetA();
    stage.Frame();
    EXPECT_EQ(shown(), "A");
}

TEST_F(KitMessages, SwitchersShareTheirTokens) {
    stage.Load(R"(<object name="Token"><SwitcherToken/></object>)");
    auto* first = stage.Load<Switcher>(R"(<object><BoxCollider/><Switcher activateList="/Token"/></object>)");
    auto* token = first->activateList[0]->object;
    stage.Frame(2);
    EXPECT_FALSE(token->IsActive());
    stage.MovePointer(kMiddle);
    stage.Frame();
    EXPECT_TRUE(token->IsActive());
    // A new switcher resets itself on enabling, and that must not hide a token whose count is
    // already 1.
    auto* second = stage.Load<Switcher>(R"(<object position="9 0 0"><BoxCollider/><Switcher activateList="/Token"/></object>)");
    EXPECT_TRUE(token->IsActive()) << "the other one holds it";
    stage.MovePointer(kBeside);
    // Longer than the 0.2 seconds that a switcher holds on after the pointer has left.
    stage.Run(0.3f);
    EXPECT_FALSE(token->IsActive());
    Click();
    stage.MovePointer(kBeside);
    stage.Run(0.5f);
    EXPECT_TRUE(token->IsActive());
    // The count goes to 2 with this click and back to 1 with the next, so the token stays until
    // the second switcher lets go as well.
    second->SingleClick();
    first->SingleClick();
    EXPECT_TRUE(token->IsActive());
    second->SingleClick();
    EXPECT_FALSE(token->IsActive());
}
