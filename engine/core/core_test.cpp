/*
 * Checks the engine core by what its hooks say. Test components write short words into one shared
 * list, the tests drive the world with Run, and Notes() joins the words so that both the events
 * and their order are compared in one string. Reading empties the list, so an expectation covers
 * just what happened since the last Notes() call, and a bare call throws away what a test doesn't
 * care about. The later tests turn to scenes, transforms and the text form of rotations.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/core/world.h"

static std::vector<std::string> notes;
static void Note(const std::string& text) { notes.push_back(text); }
static std::string Notes() {
    std::string all;
    for (const std::string& note : std::exchange(notes, {})) all += (all.empty() ? "" : " ") + note;
    return all;
}

// Each test begins and ends with an empty world.
class Core : public testing::Test {
protected:
    // The reset may itself set off hooks that write notes, so the list is emptied after it.
    Core() { ResetWorld(); Notes(); }
    ~Core() override { ResetWorld(); }
    static void Run(int frames = 1) {
        // A length of 0.1 is just what kLongestFrame allows, so each frame moves game time by its
        // full length.
        for (int i = 0; i < frames; ++i) RunFrame(0.1f);
    }
};

struct Speaker : Component {
    std::string word;
    Ref<Speaker> friendOfIt;
    std::vector<Ref<SceneObject>> others;
    Event<int> onSpeak;
    int number = 0;

    void Tell(const char* what) { Note(word + what); }
    void OnCreate() override { Tell("+create"); }
    void OnEnable() override { Tell("+enable"); }
    void OnStart() override { Tell("+start"); }
    void OnDisable() override { Tell("+disable"); }
    void OnDestroy() override { Tell("+destroy"); }
    void Say() { Tell("+say"); }
    void Say(int count) { Note(word + Concat("+say", count)); }
    void Say(std::string text) { Note(word + "+say:" + text); }
    void Count() { ++number; }
    // Asks twice, since a second Destroy on a doomed object must change nothing.
    void Vanish() { object->Destroy(); object->Destroy(); }
    // Calls Note and not Tell, because Tell would read word from a component that has just been
    // destroyed.
    void VanishNow() { object->DestroyNow(); Note("after"); }
    Routine Walk() {
        for (int step = 1; step < 4; ++step) {
            Note(Concat("step", step));
            co_await NextFrame();
        }
    }
};
REGISTER_COMPONENT(Speaker, FIELD(word), FIELD(friendOfIt), FIELD(others), FIELD(onSpeak), FIELD(number), OVERLOAD(Say),
                   OVERLOAD(Say, int), OVERLOAD(Say, std::string), METHOD(Count), METHOD(Vanish), METHOD(VanishNow),
                   METHOD(Walk));

struct Loud : Speaker {};
// The order of -5 puts its hooks before those of a plain Speaker in the same scene, even if it was
// added later.
REGISTER_COMPONENT(Loud, BASE(Speaker), ORDER(-5));

static Speaker* Make(const char* name, SceneObject* parent = nullptr) {
    // Creation and enabling run inside Add, before word is set. That is why the tests see "+create
    // +enable" without a name, but "a+start" with one.
    auto* speaker = SceneObject::Create(name, parent)->Add<Speaker>();
    speaker->word = name;
    return speaker;
}

TEST_F(Core, CreationAndEnablingRunAtOnceAndTheStartBeforeTheFirstFrame) {
    Speaker* a = Make("a");
    EXPECT_EQ(Notes(), "+create +enable");
    Run(2);
    EXPECT_EQ(Notes(), "a+start");
    a->object->SetActive(false);
    a->object->SetActive(true);
    EXPECT_EQ(Notes(), "a+disable a+enable");
    a->object->Destroy();
    EXPECT_TRUE(a->IsDoomed());
    // Destroy only marks the object; its hooks follow in the next frame.
    EXPECT_EQ(Notes(), "");
    Run();
    EXPECT_EQ(Notes(), "a+disable a+destroy");
}

TEST_F(Core, WhatIsBelowAnInactiveObjectWaitsForItsCreation) {
    SceneObject* holder = SceneObject::Create("holder");
    holder->SetActive(false);
    Speaker* a = Make("a", holder);
    Run();
    EXPECT_EQ(Notes(), "");
    holder->SetActive(true);
    EXPECT_EQ(Notes(), "a+create a+enable");
    SceneObject* gone = Make("b", holder)->object;
    // The holder was active only between two frames, so the component was created and enabled but
    // never reached the frame in which it would start.
    holder->SetActive(false);
    gone->Destroy();
    Run();
    EXPECT_FALSE(a->HasStarted());
    Notes();
}

TEST_F(Core, CopiesPointIntoThemselvesAndLeaveListenersBehind) {
    SceneObject* root = SceneObject::Create("root");
    Speaker* inner = Make("inner", root);
    Speaker* outer = Make("outer");
    auto* speaker = root->Add<Speaker>();
    speaker->friendOfIt = inner;
    speaker->others = {inner->object, outer->object};
    // A listener added in code stays with the original. Had the copy taken it along, its event
    // would raise inner->number, which is expected to stay 0.
    speaker->onSpeak.Add(inner, &Speaker::Count);
    EXPECT_TRUE(TypeOf<Event<int>>().FromText(&speaker->onSpeak, "inner:Speaker.Say; /outer:Speaker.Say(7)", root));
    Notes();

    auto* copy = root->Copy()->Get<Speaker>();
    EXPECT_EQ(copy->friendOfIt->object->Parent(), copy->object);
    EXPECT_EQ(copy->others[0]->Parent(), copy->object);
    EXPECT_EQ(copy->others[1], outer->object);
    Notes();
    // The listener written without an argument gets the 3 of this call, while the one written as
    // Say(7) keeps its own 7. The first path leads into the copy, the second to the outer object.
    copy->onSpeak(3);
    EXPECT_EQ(Notes(), "inner+say3 outer+say7");
    EXPECT_EQ(inner->number, 0);
    // With the original gone, the reference in the copy still holds only if it points at the
    // copy's own child.
    root->DestroyNow();
    EXPECT_NE(copy->friendOfIt, nullptr);
}

TEST_F(Core, AMethodIsChosenByWhatTheMessageCarries) {
    Speaker* a = Make("a");
    Notes();
    a->object->SendMessage("Say");
    a->object->SendMessage("Say", 4);
    a->object->SendMessage("Say", "hello");
    // No Count takes a Vec2, so the one without parameters is called and the argument is dropped.
    a->object->SendMessage("Count", Vec2(1, 2));
    EXPECT_EQ(Notes(), "a+say a+say4 a+say:hello");
    EXPECT_EQ(a->number, 1);
    EXPECT_FALSE(a->object->SendMessage("Sing"));
    a->SetEnabled(false);
    // A disabled component still takes messages, but an inactive object takes none. The result
    // tells whether a method was found.
    EXPECT_TRUE(a->object->SendMessage("Count"));
    a->object->SetActive(false);
    EXPECT_FALSE(a->object->SendMessage("Count"));
}

TEST_F(Core, AnObjectMayGoFromInsideItsOwnCalls) {
    for (const char* method : {"Vanish", "VanishNow"}) {
        Speaker* a = Make("a");
        a->object->SendMessage(method);
        a = Make("b");
        Event<> event;
        event.Add(a, [a] { a->VanishNow(); });
        // Shares its owner with the listener before it. Once that one has destroyed the owner,
        // this one must be skipped within the same call, and both stay silent in the next.
        event.Add(a, [] { Note("never"); });
        Notes();
        event();
        EXPECT_EQ(Notes(), "b+disable b+destroy after");
        event();
        EXPECT_EQ(Notes(), "");
        Run();
        Notes();
    }
}

struct Suicidal : Component {
    Routine End(bool atOnce) {
        // Gives the coroutine frame something to release when the routine is dropped at its wait.
        const auto local = std::make_shared<int>(1);
        if (atOnce) object->DestroyNow(); else object->Destroy();
        Note("still");
        co_await NextFrame();
        Note("never");
    }
};

// The code after the destruction still runs up to the next co_await, hence "still". Three frames
// would be enough to reach "never" if the routine were resumed.
TEST_F(Core, ARoutineThatDestroysItsObjectEndsAtItsNextWait) {
    for (bool atOnce : {true, false}) {
        auto* host = SceneObject::Create("host")->Add<Suicidal>();
        const RoutineHandle handle = host->StartRoutine(host->End(atOnce));
        Run(3);
        EXPECT_EQ(Notes(), "still");
        EXPECT_FALSE(handle.IsRunning());
    }
}

struct Waiter : Component {
    Routine Child() {
        Note("child");
        co_await Frames(2);
        Note("grown");
    }
    Routine Parent() {
        // Starts the child at once and goes on in the same frame in which the child ends, so
        // "grown" and "proud" come together.
        co_await Child();
        Note("proud");
        const int answer = co_await InBackground<int>([] { return 42; });
        Note(Concat(answer));
        // An exception ends the routine and reaches the log as an error, which the test catches
        // with its own sink.
        throw std::runtime_error("tired");
    }
    Routine Later(float seconds, std::string word) {
        co_await Seconds(seconds);
        Note(word);
    }
    Routine AtEnd() {
        co_await EndOfFrame();
        Note("end");
    }
    void OnUpdate() override { if (loud) Note("update"); }
    bool loud = false;
};

TEST_F(Core, RoutinesWaitForEachOtherAndForWorkElsewhere) {
    auto* waiter = SceneObject::Create("w")->Add<Waiter>();
    std::string error;
    // The sink refers to the local error, so it has to be taken out before the test returns.
    SetLogSink([&](LogLevel, const std::string& text) { error = text; });
    const RoutineHandle handle = waiter->StartRoutine(waiter->Parent());
    EXPECT_EQ(Notes(), "child");
    Run(2);
    EXPECT_EQ(Notes(), "grown proud");
    // The background work finishes at its own pace, so the test runs frames with short sleeps
    // until the routine ends, and gives up after a thousand.
    for (int i = 0; i < 1000 && handle.IsRunning(); ++i) {
        Run();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    SetLogSink({});
    EXPECT_EQ(Notes(), "42");
    EXPECT_NE(error.find("tired"), error.npos);
}

TEST_F(Core, RoutinesKeepTheirOrderAndStopWithTheirObjectOnly) {
    auto* waiter = SceneObject::Create("w")->Add<Waiter>();
    // Game time is 0.1 after the first frame and 0.2 after the second, so 0.15 seconds end in the
    // second, although this routine was started first.
    waiter->StartRoutine(waiter->Later(0.15f, "long"));
    waiter->StartRoutine(waiter->Later(0, "short"));
    waiter->StartRoutine(waiter->AtEnd());
    waiter->loud = true;
    Run();
    EXPECT_EQ(Notes(), "update short end");
    // Disabling silences OnUpdate but leaves routines going, so "long" still comes. Making the
    // object inactive, as below, ends them, and "lost" is never heard.
    waiter->SetEnabled(false);
    Run();
    EXPECT_EQ(Notes(), "long");
    waiter->StartRoutine(waiter->Later(0, "lost"));
    waiter->object->SetActive(false);
    Run();
    EXPECT_EQ(Notes(), "");
}

TEST_F(Core, CallsByNameKeepTheirRateAndGoOnWhileInactive) {
    Speaker* a = Make("a");
    // Due at 0, 0.03, 0.06 and so on up to 0.30, which makes 4, 3 and 4 calls in the three frames,
    // 11 in all. One call a frame would give just 3.
    a->CallRepeatedly("Count", 0, 0.03f);
    a->CallLater("Say", 0.25f);
    a->object->SetActive(false);
    Notes();
    Run(3);
    EXPECT_EQ(a->number, 11);
    EXPECT_EQ(Notes(), "a+say");
    a->CancelCalls("Count");
    Run(3);
    EXPECT_EQ(a->number, 11);
    a->object->SetActive(true);
    Notes();
    // Runs to its first wait inside the call, so "step1" comes even before the start. The object
    // was made inactive before its first frame, so the start is still to come. The stop after one
    // frame leaves out "step3".
    a->StartRoutine("Walk");
    Run();
    a->StopRoutine("Walk");
    Run(3);
    EXPECT_EQ(Notes(), "step1 a+start step2");
}

TEST_F(Core, ListenersMayComeAndGoDuringTheCall) {
    Speaker* a = Make("a");
    Event<> event;
    ListenerId second = 0;
    // Captures second by reference, because its id is known only after the next Add.
    event.Add(App(), [&] {
        Note("first");
        event.Remove(second);
        event.Add(a, &Speaker::Count);
    });
    second = event.Add(App(), [] { Note("second"); });
    Notes();
    // The listener removed on the way is skipped, and the one added on the way has to wait for the
    // next call.
    event();
    EXPECT_EQ(Notes(), "first");
    EXPECT_EQ(a->number, 0);
    // Reaches the Count added by the first call and adds another, which again waits. So number
    // becomes 1 and not 2.
    event();
    EXPECT_EQ(a->number, 1);
    event.Remove(a, &Speaker::Count);
    event.RemoveAll();
    event();
    EXPECT_EQ(a->number, 1);

    // The listener frees the event that is calling it. There is nothing to compare: the call just
    // has to return without touching the freed event.
    auto dying = std::make_unique<Event<>>();
    dying->Add(App(), [&] { dying.reset(); });
    (*dying)();
}

// A dead Ref compares equal to nullptr, yet must keep its order and hash. If these followed the
// target's state, the ten dead keys would fall together or no longer be found in their maps.
TEST_F(Core, AMapKeyedByRefsSurvivesADeath) {
    std::map<Ref<SceneObject>, int> ordered;
    std::unordered_map<Ref<SceneObject>, int> hashed;
    std::vector<Ref<SceneObject>> keys;
    for (int i = 0; i < 20; ++i) {
        keys.push_back(SceneObject::Create("x"));
        ordered[keys.back()] = hashed[keys.back()] = i;
    }
    for (int i = 0; i < 20; i += 2) keys[i]->DestroyNow();
    Run();
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(ordered.at(keys[i]), i);
        EXPECT_EQ(hashed.at(keys[i]), i);
        EXPECT_EQ(keys[i] == nullptr, i % 2 == 0);
    }
}

// ---- scenes ----

struct TestScene : SceneContent {
    std::string name;
    explicit TestScene(std::string name) : name(std::move(name)) {}
    bool IsReady() override { return true; }
    std::vector<SceneObject*> Make() override {
        std::vector<SceneObject*> roots;
        for (const char* part : {"1", "2"}) {
            SceneObject* object = SceneObject::CreateOutside(name + part);
            // The object is still outside the world, so no hook has run yet. Unlike in Make, the
            // word is set in time for "A1+create".
            object->Add<Speaker>()->word = object->Name();
            roots.push_back(object);
        }
        roots.back()->Add<Loud>()->word = "loud";
        return roots;
    }
};

struct Traveller : Component {
    void Go() { LoadScene("B"); }
    Routine GoLater() {
        co_await NextFrame();
        LoadScene("B");
        co_await NextFrame();
        Note("never");
    }
    // The request has to outlive its maker, which is gone before the scene changes.
    void Leave() { object->SendMessage("Go"); object->DestroyNow(); }
};
REGISTER_COMPONENT(Traveller, METHOD(Go), METHOD(Leave));

TEST_F(Core, ASceneIsReplacedFromAnywhereAndInOrder) {
    // Knows only names of one letter. For a longer one it returns nothing, which makes the load of
    // "unknown" fail at once.
    SetSceneLibrary([](const std::string& name) { return name.size() == 1 ? std::make_unique<TestScene>(name) : nullptr; });
    const auto load = LoadScene("A");
    load->onDone.Add(App(), [] { Note("done"); });
    OnSceneLoaded().Add(App(), [](const std::string& name) { Note("loaded:" + name + ActiveSceneName()); });
    Run(2);
    // Loud leads in creation and in starting although it was added last. OnSceneLoaded comes
    // before onDone, and both come before the first start. The doubled A is the name passed on,
    // followed by the active scene's name.
    EXPECT_EQ(Notes(), "loud+create loud+enable A1+create A1+enable A2+create A2+enable loaded:AA done loud+start A1+start A2+start");

    Ref<SceneObject> old = FindObject("A1");
    SceneObject* kept = SceneObject::Create("kept");
    kept->KeepAcrossScenes();
    // Asks for the change from a message, a routine, a delayed call, a listener that destroys
    // itself, and plain code that reloads the current scene. From the second round on B replaces
    // B, so the vanished "t" is what shows that the scene was really exchanged.
    for (int way = 0; way < 5; ++way) {
        auto* traveller = SceneObject::Create("t")->Add<Traveller>();
        if (way == 0) traveller->object->SendMessage("Go");
        if (way == 1) traveller->StartRoutine(traveller->GoLater());
        if (way == 2) traveller->CallLater("Go", 0);
        if (way == 3) {
            Event<> event;
            event.Add(traveller, &Traveller::Leave);
            event();
        }
        if (way == 4) LoadScene(ActiveSceneName());
        // Leaves room for the routine and the delayed call, which both ask for the scene only in a
        // later frame.
        Run(3);
        EXPECT_EQ(ActiveSceneName(), "B") << way;
        EXPECT_EQ(FindObject("t"), nullptr);
        EXPECT_EQ(old, nullptr);
        EXPECT_EQ(FindObject("kept"), kept);
        Notes();
    }
    OnSceneLoaded().RemoveAll();
    // Swallows the message that the failing load may log.
    SetLogSink([](LogLevel, const std::string&) {});
    EXPECT_TRUE(LoadScene("unknown")->HasFailed());
    SetLogSink({});
    SetSceneLibrary({});
}

struct Haunting : Component {
    // Runs while the old scene is taken down and tries to leave a new object behind.
    void OnDisable() override {
        SceneObject* ghost = SceneObject::Create("ghost", nullptr);
        ghost->Add<Speaker>();
    }
};

TEST_F(Core, NothingComesToLifeWhileASceneUnloads) {
    SetSceneLibrary([](const std::string& name) { return std::make_unique<TestScene>(name); });
    SceneObject::Create("h")->Add<Haunting>();
    LoadScene("C");
    Run(2);
    EXPECT_EQ(FindObject("ghost"), nullptr);
    // The two roots of the new scene are all that remains, so neither the haunting object nor its
    // ghost has slipped through.
    EXPECT_EQ(RootObjects().size(), 2u);
    SetSceneLibrary({});
}

// ---- places ----

TEST_F(Core, PlacesFollowTheirParentsAndRefuseNonsense) {
    SceneObject* parent = SceneObject::Create("p");
    SceneObject* child = SceneObject::Create("c", parent);
    parent->transform->SetPosition({1, 2, 3});
    parent->transform->SetEuler({0, 90, 0});
    parent->transform->SetLocalScale({2, 2, 2});
    child->transform->SetLocalPosition({0, 0, 1});
    // The local (0, 0, 1) is doubled by the scale, turned by 90 degrees about y to (2, 0, 0) and
    // moved by (1, 2, 3), which gives (3, 2, 3).
    EXPECT_TRUE(Near(child->transform->Position(), {3, 2, 3}));
    // Values that aren't finite are refused and the old ones stay, so one bad number can't spread
    // to the children.
    child->transform->SetPosition({NAN, 0, 0});
    child->transform->SetLocalScale({INFINITY, 1, 1});
    EXPECT_TRUE(Near(child->transform->Position(), {3, 2, 3}));
    child->SetParent(nullptr, Placement::KeepWorld);
    EXPECT_TRUE(Near(child->transform->Position(), {3, 2, 3}));
    EXPECT_TRUE(Near(child->transform->Scale(), {2, 2, 2}));
    // Without KeepWorld the local values stay. As a root the child had (3, 2, 3) as its local
    // position, and it keeps these numbers under the parent.
    child->SetParent(parent);
    EXPECT_TRUE(Near(child->transform->LocalPosition(), {3, 2, 3}));
}

// Needs no world, so it does without the fixture. Angles have to come back as 330 and not as -30,
// and 33.3 without a tail of rounding digits, though a quaternion lies in between.
TEST(Values, ATurnIsWrittenAsPeopleWriteIt) {
    const value_types::Rotation type;
    Quat turn;
    for (const char* text : {"10 330 350", "0 90 0", "33.3 12.5 0.1"}) {
        ASSERT_TRUE(type.FromText(&turn, text, nullptr));
        EXPECT_EQ(type.ToText(&turn), text);
    }
}
