/*
 * Plays small lesson scenes from end to end: each test loads its objects from markup onto a Stage,
 * acts on them by clicks, drags or messages, lets frames or seconds pass, and checks what came of
 * it. The two fixtures hold the scenes for questions and for slots, while the sorting and
 * stopwatch tests load their own. Within a test the steps build on each other, as later checks
 * count on the tries, places and answers left by earlier ones. Several tests switch the root
 * object off and on to check that the game begins anew.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "scene_lessons/kit/activities/questions.h"
#include "scene_lessons/kit/activities/slot_tokens.h"
#include "scene_lessons/kit/activities/sorting_bins.h"
#include "scene_lessons/kit/activities/stopwatch.h"

// ---- questions ----

struct QuestionRound : testing::Test {
    // The order of these members matters: the stage loads the round, and the manager is taken from
    // the round.
    Stage stage;
    SceneObject* round = stage.Load(R"(<object name="Round">
        <QuestionManager questions="Big; Small" review="Hint"/>
        <object name="Big"><OstikQuestion toActivate="Text"/><object name="Text"/></object>
        <object name="Small"><OstikQuestion correctAnswer="Mouse" toActivate="Text"/><object name="Text"/></object>
        <object name="Elephant"><BoxCollider/><OstikpAnswer answer="Big"/></object>
        <object name="Mouse"><BoxCollider/><OstikpAnswer answer="Mouse"/></object>
        <object name="Hint"><BoxCollider enabled="false"/></object></object>)");
    QuestionManager* manager = round->Get<QuestionManager>();

    // Works for whichever question is current, since the order is left open. For "Big" the right
    // answer is the Elephant and the wrong one the Mouse; for "Small", whose correctAnswer is
    // "Mouse", it is the other way round. There must be a current question.
    OstikpAnswer* Answer(bool right) {
        return round->Child((manager->current->correctAnswer == "Big") == right ? "Elephant" : "Mouse")->Get<OstikpAnswer>();
    }
    bool IsShown(const char* question) { return round->Child(question)->Child("Text")->IsActive(); }
};

TEST_F(QuestionRound, AsksUntilAllAreAnswered) {
    int solved = 0;
    manager->onSolved.Add(stage.Owner(), [&] { ++solved; });
    round->Child("Mouse")->Get<OstikpAnswer>()->WasClicked();  // nothing is asked yet
    manager->StartQuestions();                                 // again, at once
    stage.Frame(4);
    // Two booleans that differ mean that exactly one text is showing, whichever question came
    // first.
    EXPECT_NE(IsShown("Big"), IsShown("Small")) << "one question at a time";

    auto* hint = round->Child("Hint")->Get<Collider>();
    Answer(false)->WasClicked();
    EXPECT_TRUE(hint->IsEnabled());
    EXPECT_NE(IsShown("Big"), IsShown("Small"));
    // Switched off by hand, so that a second showing after the next wrong answer would be noticed.
    hint->SetEnabled(false);
    Answer(false)->WasClicked();
    EXPECT_FALSE(hint->IsEnabled()) << "it is shown once";

    // Kept in a variable because a right answer moves the manager on: the same call to Answer then
    // gives the object for the other question.
    auto* first = Answer(true);
    first->WasClicked();
    EXPECT_FALSE(first->Get<Collider>()->IsEnabled());
    EXPECT_EQ(solved, 0);
    Answer(true)->WasClicked();
    EXPECT_EQ(solved, 1);
    EXPECT_FALSE(manager->current);
    // Clicked once more after the end, to see that an old answer does not bring its question back.
    first->WasClicked();
    EXPECT_TRUE(manager->toAnswer.empty()) << "what is answered stays answered";

    // Switching the round off and on starts it afresh: a question is asked again and the used
    // answer can be clicked again.
    round->SetActive(false);
    round->SetActive(true);
    stage.Frame(3);
    EXPECT_TRUE(manager->current);
    EXPECT_TRUE(first->Get<Collider>()->IsEnabled());
}

// ---- tokens and slots ----

struct SlotTable : testing::Test {
    Stage stage;
    SceneObject* table = nullptr;
    SlotTokenManager* manager = nullptr;

    // Each test calls this first, as table and manager are null until then. The settings are put
    // into the manager's tag as attributes. A and B share index 0 and C has 3, so that opening in
    // sequence meets both a tie and a gap.
    void Lay(const std::string& settings) {
        // Pixel turns places into screen points through the main camera, so clicks and drags need
        // one in the scene.
        stage.Load(R"(<object name="Camera" tag="MainCamera" position="0 0 -10"><Camera/></object>)");
        table = stage.Load("<object name=\"Table\"><SlotTokenManager " + settings + R"(/>
            <object name="A" position="-2 2 1"><BoxCollider/><SlotDock manager=".." index="0"/></object>
            <object name="B" position="0 2 1"><BoxCollider/><SlotDock manager=".." index="0"/></object>
            <object name="C" position="2 2 1"><BoxCollider/><SlotDock manager=".." index="3"/></object>
            <object name="a" position="-2 -2 0"><BoxCollider/><Mover endTime="0.2"/><SlotToken target="A" manager=".."/></object>
            <object name="b" position="0 -2 0"><BoxCollider/><Mover endTime="0.2"/><SlotToken target="B" manager=".."/></object>
            <object name="c" position="2 -2 0"><BoxCollider/><Mover endTime="0.2"/><SlotToken target="C" manager=".."/></object></object>)");
        manager = table->Get<SlotTokenManager>();
        stage.Frame(2);
    }
    SceneObject* Thing(const char* name) { return table->FindWithInactive(name); }
    Vec2 Pixel(const char* name) { return Vec2(Camera::Main()->WorldToScreen(Thing(name)->transform->Position())); }
    void Click(const char* name) {
        stage.Run(0.2f);
        stage.Click(Pixel(name));
    }
    // The 0.4 seconds are twice the movers' end time of 0.2, so a token on its way to a slot or
    // back home has arrived before anything is checked.
    void Bring(const char* token, const char* slot) {
        stage.Drag(Pixel(token), Pixel(slot));
        stage.Run(0.4f);
    }
    // Asks for both the parent and the place: a token that merely lies over the slot, or belongs
    // to it but is still moving, does not count.
    bool IsIn(const char* token, const char* slot) {
        return Thing(token)->Parent() == Thing(slot) && Near(Thing(token)->transform->Position(), Thing(slot)->transform->Position());
    }
};

TEST_F(SlotTable, TokensAreDraggedOrClickedToTheirSlots) {
    Lay("shuffle=\"false\" tries=\"2\"");
    int solved = 0;
    manager->onSolved.Add(stage.Owner(), [&] { ++solved; });
    // A wrong slot costs one of the two tries and sends the token back to where it was laid out.
    Bring("a", "B");
    EXPECT_TRUE(Near(Thing("a")->transform->Position(), Vec3(-2, -2, 0))) << "it goes home";
    EXPECT_EQ(manager->tries, 1);
    Bring("a", "A");
    EXPECT_TRUE(IsIn("a", "A"));

    // The second click moves the selection from "b" to "c", so the click on the slot brings "c"
    // and leaves "b" on the table.
    Click("b");
    Click("c");
    EXPECT_EQ(manager->selected.Get(), Thing("c")->Get<SlotToken>());
    Click("C");
    stage.Run(0.4f);
    EXPECT_TRUE(IsIn("c", "C"));
    EXPECT_EQ(solved, 0);
    Bring("b", "B");
    EXPECT_EQ(solved, 1);

    table->SetActive(false);  // and the whole game again
    table->SetActive(true);
    stage.Frame(3);
    EXPECT_TRUE(Near(Thing("b")->transform->Position(), Vec3(0, -2, 0)));
    EXPECT_EQ(Thing("b")->Parent(), table);
    Bring("b", "B");
    EXPECT_TRUE(IsIn("b", "B"));
    // The same 1 as after the wrong move in the first game: neither the return of the tokens nor
    // the right moves took a try.
    EXPECT_EQ(manager->tries, 1) << "coming home by itself is no wrong move";
}

TEST_F(SlotTable, ShufflesTheFirstGameToo) {
    // A fixed seed makes the shuffle repeatable. Three tokens have six orders and one of them is
    // the unshuffled one, so a free shuffle could fail the check below by chance.
    SeedRandom(3);
    Lay("");
    std::vector<float> places;
    for (const char* name : {"a", "b", "c"}) places.push_back(Thing(name)->transform->Position().x);
    EXPECT_NE(places, std::vector<float>({-2, 0, 2}));
    // Sorted, the places must be the original three again: the tokens trade places, and none is
    // lost or used twice.
    std::ranges::sort(places);
    EXPECT_EQ(places, std::vector<float>({-2, 0, 2}));
    EXPECT_EQ(manager->tries, 1);
}

TEST_F(SlotTable, OpensOneSlotAfterTheOther) {
    Lay("shuffle=\"false\" sequential=\"true\"");
    // Strings together the names of all slots whose collider is on, so a result of "A" also proves
    // that B and C are closed.
    const auto open = [&] {
        std::string names;
        for (const char* name : {"A", "B", "C"}) names += Thing(name)->Get<Collider>()->IsEnabled() ? name : "";
        return names;
    };
    // The restart falls into the middle of the first wait. That 1.1 seconds later A alone is open
    // shows that the broken-off wait opened nothing of its own.
    stage.Run(0.5f);
    table->SetActive(false);  // the waiting begins anew
    table->SetActive(true);
    stage.Run(1.1f);
    EXPECT_EQ(open(), "A");
    Bring("a", "A");
    // Filling a slot does not open the next at once: after the 0.4 seconds in Bring it is still A,
    // and B follows within the next second.
    EXPECT_EQ(open(), "A");
    stage.Run(1);
    EXPECT_EQ(open(), "B");
    Bring("b", "B");
    stage.Run(1);
    EXPECT_EQ(open(), "C") << "over the free places between them";
}

TEST_F(SlotTable, JudgesAllAtOnceWhereWanted) {
    Lay("shuffle=\"false\" waitForConfirmation=\"true\"");
    int solved = 0;
    manager->onSolved.Add(stage.Owner(), [&] { ++solved; });
    // Two tokens are swapped and one is right. They stay where they were put until CheckAnswers,
    // which keeps "c" and returns "a" to the table.
    Bring("a", "B");
    Bring("b", "A");
    Bring("c", "C");
    manager->CheckAnswers();
    stage.Run(0.4f);
    EXPECT_TRUE(IsIn("c", "C"));
    EXPECT_EQ(Thing("a")->Parent(), table);
    Bring("a", "A");
    Bring("b", "B");
    // Even with every token in its slot, the game is not solved before the answers are confirmed.
    EXPECT_EQ(solved, 0);
    manager->CheckAnswers();
    EXPECT_EQ(solved, 1);
}

// ---- sorting ----

TEST(SortingBins, ShowWhatTheyHoldWhenAllIsSorted) {
    Stage stage;
    // The bins are 4 wide around -5 and 5, so they take x from -7 to -3 and from 3 to 7; a drop at
    // 0 is in neither. The board shows blue while nothing is sorted, red for a wrong or unfinished
    // state and green when all is right.
    auto* board = stage.Load(R"(<object name="Board">
        <MarcadorSeparador separadores="Left; Right" tokens="Cat; Dog; Oak" okColor="#00FF00" wrongColor="#FF0000" noneColor="#0000FF"/>
        <MeshRenderer mesh="shapes/box" material="materials/stone"/>
        <object name="Left" position="-5 0 0"><BoxCollider size="4 4 4" enabled="false"/><Separador marcador="..">
          <nomes><item name="Animal" go="Animals"/><item name="Plant" go="Plants"/></nomes></Separador>
          <object name="Animals"/><object name="Plants"/></object>
        <object name="Right" position="5 0 0"><BoxCollider size="4 4 4" enabled="false"/><Separador marcador=".."/></object>
        <object name="Cat"><SeparadorToken type="Animal" separadores="../Left; ../Right"/></object>
        <object name="Dog"><SeparadorToken type="Animal" separadores="../Left; ../Right"/></object>
        <object name="Oak"><SeparadorToken type="Plant" separadores="../Left; ../Right"/></object></object>)");
    // Imitates a drag by its messages: the token is told of the press, moved by hand and told of
    // the end. The frame afterwards lets the board take its new colour.
    const auto drop = [&](const char* name, float x) {
        SceneObject* token = board->Child(name);
        token->SendMessage("WasClicked", Vec2(0));
        token->transform->SetPosition({x, 0, 0});
        token->SendMessage("DragEnd", Vec2(0));
        stage.Frame();
    };
    const auto color = [&] { return board->Get<Renderer>()->OwnMaterial()->GetColor(); };
    stage.Frame();
    EXPECT_EQ(color(), Color(0, 0, 1));
    drop("Cat", -5);
    EXPECT_EQ(color(), Color(1, 0, 0));
    drop("Dog", 0);
    EXPECT_EQ(board->Child("Dog")->transform->Position(), Vec3(0)) << "it fell beside the bins";
    drop("Dog", -4);
    drop("Oak", -6);
    EXPECT_EQ(color(), Color(1, 0, 0)) << "two kinds in one bin";
    // Left now holds just animals and Right just the plant, which is what turns the board green.
    // Left also shows the name that fits its content and hides the other.
    drop("Oak", 6);
    EXPECT_EQ(color(), Color(0, 1, 0));
    EXPECT_TRUE(board->Find("Animals"));
    EXPECT_FALSE(board->Find("Plants"));

    // A press that ends as a click, without a DragEnd, must leave the token in its bin and the
    // board green.
    board->Child("Cat")->SendMessage("WasClicked", Vec2(0));  // touched only
    board->Child("Cat")->SendMessage("SingleClick", Vec2(0));
    stage.Frame();
    EXPECT_EQ(color(), Color(0, 1, 0));
    board->Get<MarcadorSeparador>()->Reset();
    stage.Frame();
    EXPECT_EQ(color(), Color(0, 0, 1));
    EXPECT_EQ(board->Child("Cat")->transform->Position(), Vec3(0));
}

// ---- stopwatch ----

TEST(Stopwatch, ShowsSecondsAndHundredths) {
    Stage stage;
    auto* clock = stage.Load<UICronometro>("<object rect=\"fill\"><Label/><UICronometro myText=\".\"/></object>");
    // Minutes are dropped, so 75.5 shows 15 seconds. Rounding comes before the split: 59.9996
    // becomes 60.00 and shows "00:00", where splitting first would leave 100 hundredths. NAN has
    // to follow 1.2345, as it is expected to leave the former text standing.
    const std::pair<float, const char*> cases[] = {{59.9996f, "00:00"}, {59.994f, "59:99"}, {75.5f, "15:50"}, {1.2345f, "01:23"}, {NAN, "01:23"}};
    for (const auto& [seconds, text] : cases) {
        clock->SetTimeOnClock(seconds);
        EXPECT_EQ(clock->myText->Text(), text);
    }
}

TEST(Stopwatch, HoldsAnimators) {
    Stage stage;
    auto* clock = stage.Load<UICronometro>(R"(<object name="Clock" rect="fill"><Label/><Button/><object name="Pause"/><object name="Play"/>
        <UICronometro myText="." myPlayPauseBtn="." pauseIcon="Pause" playIcon="Play"/><AutoControleCronometro animators="Fast; Still"/>
        <object name="Fast"><Animator speed="2"/></object><object name="Still"><Animator speed="0"/></object></object>)");
    auto* fast = clock->object->Child("Fast")->Get<Animator>();
    auto* still = clock->object->Child("Still")->Get<Animator>();
    stage.Frame();
    EXPECT_TRUE(clock->pauseIcon->IsActive());
    clock->myPlayPauseBtn->Click();
    EXPECT_EQ(fast->speed, 0);
    EXPECT_TRUE(clock->playIcon->IsActive());
    // A second pause while already paused must not replace the remembered speed of 2 with the
    // present 0; the next click is expected to bring back 2. The animator that stood at 0 from the
    // start runs at 1 after it.
    clock->object->Get<AutoControleCronometro>()->DoPause();
    clock->myPlayPauseBtn->Click();
    EXPECT_EQ(fast->speed, 2);
    EXPECT_EQ(still->speed, 1);
    // This listener pauses the clock again as soon as it starts to play, so the last click must
    // end in a pause.
    clock->RegisterPlayListener({clock, &UICronometro::SetPaused});  // it can't play now
    clock->SetPaused();
    // Set by hand while paused, so that the 0 at the end proves the animators were stopped anew
    // and is no leftover.
    fast->speed = 3;
    clock->myPlayPauseBtn->Click();
    EXPECT_FALSE(clock->playing);
    EXPECT_EQ(fast->speed, 0);
}
