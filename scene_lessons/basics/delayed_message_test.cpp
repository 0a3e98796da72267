/*
 * Runs senders through simulated time and compares what a listener has gathered with what should
 * have arrived. The first test takes a transcript at four moments for various fields, and the
 * second arms a sender anew and stops it. The last passes texts through SendTyped as text, float
 * or int and checks the result it returns.
 */
#include "scene_lessons/basics/delayed_message.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "scene_lessons/basics/typed_value.h"

// Each method takes a different argument and leaves its own mark, so the text shows what was
// called, with which value and in which order.
struct Listener : Component {
    std::string heard;
    void Ring() { heard += "ring "; }
    void Say(std::string word) { heard += word + " "; }
    void Count(int number) { heard += Concat("#", number, " "); }
    void Weigh(float weight) { heard += Concat(weight, "kg "); }
};
REGISTER_COMPONENT(Listener, METHOD(Ring), METHOD(Say), METHOD(Count), METHOD(Weigh));

TEST(DelayedMessage, SendsOnceAfterItsTime) {
    struct Case {
        const char* fields;
        const char* after;  // what is heard: at once, after 0.9 s, after 1.2 s, after being switched off and on and 1.2 s
    };
    // Bars part the four moments. With the default time of 1, the first row is silent at once and
    // after 0.9 s, has one ring by 1.2 s, and gains none after the new enabling, because the
    // sender has destroyed itself.
    const Case cases[] = {
        {"", "||ring |ring "},
        {"time='0'", "|ring |ring |ring "},
        {"time='-1' target='.'", "ring |ring |ring |ring "},
        {"time='-1'", "|||"},  // the target is known from the first frame on
        {"autoDestroy='false'", "||ring |ring ring "},
        {"autoRun='false' autoDestroy='false'", "|||"},
        {"message='Say' useParameter='true' parameter='hello'", "||hello |hello "},
    };
    for (const Case& each : cases) {
        Stage stage;
        SceneObject* object = stage.Load(Concat("<object><Listener/><DelayedMessage message='Ring' ", each.fields, "/></object>"));
        auto* listener = object->Get<Listener>();
        // Taken before any frame has run, so it holds only what was sent within the enabling.
        std::string after = listener->heard;
        stage.Run(0.9f);
        after += "|" + listener->heard;
        stage.Run(0.3f);
        after += "|" + listener->heard;
        // A sender that isn't destroyed is armed again by this and rings a second time, unless
        // autoRun is off.
        object->SetActive(false);
        object->SetActive(true);
        stage.Run(1.2f);
        EXPECT_EQ(after + "|" + listener->heard, each.after) << each.fields;
    }
}

TEST(DelayedMessage, CanBeArmedAnewAndStopped) {
    Stage stage;
    auto* sender = stage.Load<DelayedMessage>("<object><Listener/><DelayedMessage message='Ring' autoDestroy='false'/></object>");
    auto* listener = sender->Get<Listener>();
    stage.Run(0.8f);
    sender->object->SendMessage("Reset");
    stage.Run(0.8f);
    // 1.6 s have passed in all, but only 0.8 s since "Reset", less than the default time of 1.
    EXPECT_EQ(listener->heard, "");
    stage.Run(0.4f);
    EXPECT_EQ(listener->heard, "ring ");

    sender->Stop();
    sender->object->SetActive(false);
    sender->object->SetActive(true);  // in the same frame: stays idle
    stage.Run(2);
    EXPECT_EQ(listener->heard, "ring ");
}

TEST(TypedValue, ReadsNumbersTheSameOnEveryDevice) {
    Stage stage;
    SceneObject* target = stage.Load("<object><Listener/></object>");
    EXPECT_EQ(SendTyped(target, "Say", "0.5", MessageType::String), TypedSend::Sent);
    EXPECT_EQ(SendTyped(target, "Weigh", "0.5", MessageType::Float), TypedSend::Sent);
    EXPECT_EQ(SendTyped(target, "Count", "12", MessageType::Int), TypedSend::Sent);
    // Text that isn't a number must not reach Count: the transcript below holds nothing from this
    // call.
    EXPECT_EQ(SendTyped(target, "Count", "a few", MessageType::Int), TypedSend::Unreadable);
    EXPECT_EQ(target->Get<Listener>()->heard, "0.5 0.5kg #12 ");
    // No component here has such a method, which gives a result of its own and a log entry with
    // the name.
    EXPECT_EQ(SendTyped(target, "Sing", "la", MessageType::String), TypedSend::NoAnswer);
    EXPECT_TRUE(stage.Logged("\"Sing\""));
}
