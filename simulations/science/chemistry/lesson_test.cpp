/*
 * Plays the shipped scene from outside, through pointer, fingers and steps, and checks what the
 * learner would see. Each test runs twice, with a mouse on a wide screen and with a finger on a
 * tall one. The fixture loads the scene; Show changes the step, and Choose, Click and Drag act on
 * pixels computed from where things stand at that moment. They also let time pass, because
 * elements glide: checks made right after a bare click would meet them on their way.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "engine/ui/toggle.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "simulations/science/chemistry/element_comparison.h"
#include "simulations/science/chemistry/element_facts.h"
#include "simulations/science/chemistry/element_search.h"
#include "simulations/science/chemistry/shell_exercise.h"

// The lesson as it ships, on a wide screen and on a phone, by mouse and by finger.
struct PeriodicTableLesson : testing::TestWithParam<bool> {
    Stage stage;
    PeriodicTable* table = nullptr;

    PeriodicTableLesson() {
        // The screen is set before loading, so the scene is laid out for it from the start.
        stage.SetScreen(GetParam() ? Int2(390, 844) : Int2(1280, 720));
        QelTranslator::Initialize();
        const auto load = LoadScene("PeriodicTable");
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(2.5f);
        table = FindObject("Table")->Get<PeriodicTable>();
    }
    // The translator outlives the stage, and the next test shall begin without its texts.
    ~PeriodicTableLesson() override { QelTranslator::ForgetForTests(); }

    void Show(const char* step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.5f);
    }
    PeriodicToken& Element(int number) {
        for (const auto& token : table->tokens) {
            if (token && token->atomicNumber == number) return *token;
        }
        // Ends the test with a message, as there is no element to return a reference to.
        throw std::runtime_error("no such element");
    }
    // The result holds only until the view moves, so it is asked for again after scrolling or
    // turning.
    static Vec2 Pixel(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
    static Vec2 Pixel(const Component& thing) { return Pixel(thing.transform->Position()); }
    static Vec2 Board() { return Pixel(FindObject("Board")->transform->Position()); }
    void Drag(Vec2 from, Vec2 to) {
        stage.Run(0.2f);
        if (!GetParam()) return stage.Drag(from, to);
        const int finger = stage.StartTouch(from);
        // A finger needs moves in between: six equal ones, the last of which is exactly the end.
        for (int i = 1; i <= 6; ++i) stage.MoveTouch(finger, from + (to - from) * (float(i) / 6));
        stage.EndTouch(finger);
    }
    void Click(Vec2 at) {
        if (!GetParam()) return stage.Click(at);
        stage.EndTouch(stage.StartTouch(at));
    }
    void Choose(int number) {
        stage.Run(0.2f);
        Click(Pixel(Element(number)));
        // Longer than the glide and than the 0.7 seconds for which a wrong answer stays coloured.
        stage.Run(0.8f);
    }
    // The place of what is drawn and not of the token, as the two differ during a drag and the
    // glide after it.
    static Vec3 Seen(const PeriodicToken& element) { return element.cube->object->Parent()->transform->Position(); }
    static bool IsHome(const PeriodicToken& element) { return Near(Seen(element), element.startPosition) && !element.isAway; }
    static std::string TextBelow(const char* object) {
        std::string all;
        // Each text ends with a line break, so a search for "Sodium\n" finds it only at the end of
        // a text.
        for (const auto* text : FindObject(object)->GetAllBelow<TextGraphic>()) all += text->Text() + "\n";
        return all;
    }
};
INSTANTIATE_TEST_SUITE_P(WideAndPhone, PeriodicTableLesson, testing::Bool());

TEST_P(PeriodicTableLesson, HasAllElementsWithTheirFacts) {
    struct Known {
        int number;
        const char *symbol, *name, *family;
        float mass;
    };
    // A mass of 0 is expected for plutonium and oganesson, which have no lasting form.
    const Known known[] = {{1, "H", "Hydrogen", "Nonmetals", 1.008f},    {2, "He", "Helium", "NobleGases", 4.003f},
                           {26, "Fe", "Iron", "Transition", 55.845f},    {53, "I", "Iodine", "Halogens", 126.904f},
                           {80, "Hg", "Mercury", "Transition", 200.59f}, {60, "Nd", "Neodymium", "Lanthanides", 144.242f},
                           {94, "Pu", "Plutonium", "Actinides", 0},      {118, "Og", "Oganesson", "NobleGases", 0}};
    EXPECT_EQ(table->tokens.size(), 118u);
    for (const Known& element : known) {
        const auto& facts = *Element(element.number).Get<ElementFacts>();
        EXPECT_EQ(facts.Symbol(), element.symbol);
        EXPECT_EQ(facts.Name(), element.name);
        EXPECT_EQ(facts.family, element.family);
        EXPECT_NEAR(facts.mass, element.mass, 0.02f);
    }
    // Iron stands in group 8 of period 4, between manganese and cobalt, above ruthenium.
    EXPECT_TRUE(Near(Element(26).startPosition - Element(25).startPosition, {1, 0, 0}));
    // Neighbours are one unit apart, and y points upwards: iron minus ruthenium, which stands
    // below it, gives +1.
    EXPECT_TRUE(Near(Element(26).startPosition - Element(44).startPosition, {0, 1, 0}));
}

TEST_P(PeriodicTableLesson, ShowsTheElementThatIsTouchedOrDraggedToTheBoard) {
    Choose(11);
    EXPECT_TRUE(Element(11).isAway);
    EXPECT_NE(TextBelow("Card").find("Sodium\n"), std::string::npos);
    EXPECT_NE(TextBelow("Card").find("table salt"), std::string::npos);
    Drag(Pixel(Element(12)), Board());
    stage.Run(0.8f);
    // The newcomer must send the element that lay there home, though nobody clicked on that one.
    EXPECT_TRUE(IsHome(Element(11)));
    EXPECT_EQ(table->currentToken, &Element(12));
    EXPECT_NEAR(Distance(Seen(Element(12)), table->slotPosition->Position()), 0, 0.01f);

    // Rubidium's place serves as a spot on the table that is off the board.
    const Vec2 below = Pixel(Element(37));
    Drag(Pixel(Element(12)), below);  // off the board
    stage.Run(0.8f);
    EXPECT_TRUE(IsHome(Element(12)));
    EXPECT_EQ(TextBelow("Card").find("Magnesium"), std::string::npos);
    Choose(20);
    Click(Pixel(table->board->WorldBounds().min + Vec3(0.3f, 0.3f, 0)));  // a corner of the board, whatever it covers
    stage.Run(0.8f);
    EXPECT_FALSE(table->currentToken);
    // Start and end are both off the board, so the drag must not count as a click, and the element
    // only glides back.
    Drag(Pixel(Element(20)), below);  // never on it
    stage.Run(0.8f);
    EXPECT_TRUE(IsHome(Element(20)));
    EXPECT_FALSE(table->currentToken);
}

// Or the whole table would be drawn again and again, and never finely.
TEST_P(PeriodicTableLesson, AnElementUnderTheMouseKeepsItsColourHoweverSlowTheFramesAre) {
    const auto& renderer = Element(19).highlight->toFade->render;
    // From 50 frames a second down to about three. The colour must be there in the first frame
    // already and stay, with no fading in between.
    for (const float seconds : {0.02f, 0.07f, 0.3f}) {
        stage.MovePointer(Pixel(Element(19)));
        for (int i = 0; i < 5; ++i) {
            RunFrame(seconds);
            EXPECT_TRUE(renderer->IsEnabled());
            EXPECT_EQ(renderer->OwnMaterial()->GetColor(), table->highlightColor) << seconds;
        }
    }
}

TEST_P(PeriodicTableLesson, AllElementsCanBeReached) {
    for (int i = 0; i < 4; ++i) {  // on a phone that goes along the table, elsewhere it drags an element
        const Vec2 from = Camera::Main()->PixelRect().Center();
        // Far more sideways than upwards, so that it counts as moving the table where the table
        // can move.
        Drag(from, from - Vec2(150, 10));
        stage.Run(0.5f);
    }
    for (const auto& token : table->tokens) EXPECT_TRUE(IsHome(*token));
    for (int number : {2, 86, 103}) {
        Choose(number);
        EXPECT_EQ(table->currentToken, &Element(number));
        // The second choice clicks on the board, where the element lies by now, and sends it back.
        Choose(number);
        EXPECT_FALSE(table->currentToken);
    }
}

TEST_P(PeriodicTableLesson, TheDeviceIsTurnedWhileAnElementLiesOnTheBoard) {
    const Int2 screens[] = {{1280, 720}, {390, 844}};
    const Vec3 place = FindObject("Board")->transform->Position();
    Choose(4);
    for (int turn = 1; turn <= 2; ++turn) {
        // Turns to the other screen and back again: on the wide one, the first turn gives index 1,
        // the phone, and the second gives 0. The board must end up where it was at first.
        stage.SetScreen(screens[(GetParam() + turn) % 2]);
        stage.Run(1);
        // The board may move with the shape of the screen, but it has to stay visible and take its
        // element along.
        EXPECT_TRUE(Camera::Main()->PixelRect().Contains(Board()));
        EXPECT_NEAR(Distance(Seen(Element(4)), table->slotPosition->Position()), 0, 0.01f);
    }
    Choose(4);
    stage.Run(1);
    EXPECT_TRUE(IsHome(Element(4)));
    EXPECT_TRUE(Near(FindObject("Board")->transform->Position(), place));
}

TEST_P(PeriodicTableLesson, QuickClicksLeaveOneElementOnTheBoardAndAllOthersAtHome) {
    for (int i = 0; i < 40; ++i) {
        // Odd clicks go to 3, even ones to 4, 20 and 12 by turns. With pauses of none to five
        // frames, many of them hit elements on their way.
        Click(Pixel(Element(i % 2 ? 3 : 4 + i % 3 * 8)));
        stage.Frame(i % 6);
    }
    stage.Run(1);
    int away = 0;
    for (const auto& token : table->tokens) {
        away += token->isAway;
        // Each token is either away or seen at its place. One that is stuck between them, or back
        // but drawn elsewhere, fails.
        EXPECT_NE(token->isAway, IsHome(*token)) << token->object->Name();
    }
    EXPECT_EQ(away, table->currentToken ? 1 : 0);
}

TEST_P(PeriodicTableLesson, AStepThatIsLeftInTheMiddleOfADragIsAsItWasWhenTheLearnerComesBack) {
    for (const char* other : {"FamiliesAndPeriods", "FillTheShells"}) {
        const Vec2 from = Pixel(Element(19));
        stage.Press(from);
        // Stops after four fifths of the way, with the button still down.
        for (int i = 1; i < 5; ++i) stage.MovePointer(from + (Board() - from) * (float(i) / 5));
        EXPECT_FALSE(Near(Seen(Element(19)), Element(19).startPosition));
        TrackManager::SelectStepById(other);
        stage.Frame(2);
        stage.MovePointer(Board());
        // The button comes up over the board while another step is shown, and this must not count
        // as putting the element there.
        stage.Release();
        Show("MeetTheElements");
        for (const auto& token : table->tokens) EXPECT_TRUE(IsHome(*token)) << token->object->Name();
        // It must also take clicks again, and not be left as held or refused.
        Choose(19);
        EXPECT_EQ(table->currentToken, &Element(19));
        Show("MeetTheElements");
    }
}

TEST_P(PeriodicTableLesson, FamiliesAndPeriodsStandOut) {
    const auto color = [&](int number) { return Element(number).cube->Get<Renderer>()->OwnMaterial()->GetColor(); };
    const Color dark = FindObject("All")->Get<TokenGroup>()->selectColor;
    // The second visit finds out whether the first one left colours or switches behind.
    for (int visit = 0; visit < 2; ++visit) {
        Show("FamiliesAndPeriods");
        const auto families = FindObject("Families")->GetAllBelow<Toggle>(), headings = FindObject("Headings")->GetAllBelow<Toggle>();
        for (int number : {9, 10, 18}) EXPECT_EQ(color(number), Element(number).defaultColor);
        for (const Toggle* toggle : families) EXPECT_FALSE(toggle->IsOn());
        // By a real click once and by the switch itself the next time.
        visit == 0 ? Click(Pixel(*families[6])) : families[6]->SetOn(true);  // halogens
        stage.Run(0.6f);
        EXPECT_EQ(color(9), Element(9).defaultColor);
        EXPECT_EQ(color(10), dark);
        EXPECT_TRUE(Element(9).raised);
        const Vec2 place = Pixel(Element(9));
        EXPECT_TRUE(Camera::Main()->PixelRect().Contains(place)) << "on phones, too";
        // The headings of the 18 groups come first, at 0 to 17, so period n is at 17 + n.
        headings[17 + 2]->SetOn(true);  // the second period
        stage.Run(0.3f);
        EXPECT_FALSE(families[6]->IsOn());
        // Neon is in the second period and gets its colour back, while chlorine, a halogen of the
        // third, goes dark: the new choice replaces the old one.
        EXPECT_EQ(color(10), Element(10).defaultColor);
        EXPECT_EQ(color(17), dark);
        Show("MeetTheElements");
        EXPECT_EQ(color(17), Element(17).defaultColor);
        EXPECT_TRUE(IsHome(Element(10)));
    }
}

TEST_P(PeriodicTableLesson, RiddlesAreSolvedWithAndWithoutHints) {
    Show("FindTheElement");
    auto& search = *FindObject("Search")->Get<ElementSearch>();
    for (int round = 0; round < search.rounds; ++round) {
        // Hydrogen serves as the wrong answer, unless it is the right one.
        const int wanted = search.Wanted()->atomicNumber, wrong = wanted == 1 ? 3 : 1;
        if (round == 2) {
            Show("CompareTwo");
            Show("FindTheElement");
            // The riddles aren't shuffled again on the way back, or this would mostly be another
            // element.
            ASSERT_EQ(search.Wanted()->atomicNumber, wanted) << "the game goes on";
        }
        Choose(wrong);
        EXPECT_FALSE(table->currentToken) << wrong;
        // By turns no hint, the period alone, and the period followed by the family, so an answer
        // is tried in each of these states.
        for (int hint = 0; hint < round % 3; ++hint) search.Hint();
        Choose(wanted);
        EXPECT_EQ(table->currentToken, &Element(wanted));
        search.Next();
        stage.Run(0.8f);
        EXPECT_TRUE(IsHome(Element(wanted)));
    }
    EXPECT_FALSE(search.Wanted());
    EXPECT_NE(TextBelow("SearchBar").find("all"), std::string::npos);
}

TEST_P(PeriodicTableLesson, ComparesTwoElements) {
    Show("CompareTwo");
    Choose(8);
    Choose(16);
    // Sulfur was chosen second but is named first, as the heavier one: about 32 to 16. The other
    // name is written small within the sentence.
    EXPECT_NE(TextBelow("Comparison").find("Sulfur: each atom is 2.0 times as heavy as one of oxygen"), std::string::npos) << TextBelow("Comparison");
    EXPECT_NE(TextBelow("Comparison").find("2 · 8 · 6"), std::string::npos);
    // Both places are taken, so the first one gives way, and oxygen goes home. Sulfur stays and is
    // sent back by the next click on it.
    Choose(34);  // takes the place of the first one
    EXPECT_TRUE(IsHome(Element(8)));
    Choose(16);
    EXPECT_TRUE(IsHome(Element(16)));
    Show("MeetTheElements");
    EXPECT_TRUE(IsHome(Element(34)));
}

TEST_P(PeriodicTableLesson, ShellsAreFilledByHand) {
    Show("FillTheShells");
    auto& exercise = *FindObject("Exercise")->Get<ShellExercise>();
    auto& pool = *table->electroPool;
    EXPECT_EQ(pool.setUpId, 1);
    // Clicks on the button that the learner sees, so this also fails if something covers it.
    const auto press = [&](const char* row, const char* button) {
        stage.Run(0.2f);
        Click(Pixel(FindObject("Atom")->Find("Rows")->Child(row)->Child(button)->transform->Position()));
        stage.Frame(2);
    };
    press("1", "More");
    EXPECT_TRUE(pool.CheckElec(false));
    exercise.Next();
    exercise.Next();
    stage.Run(1.5f);
    // From hydrogen past helium to lithium.
    EXPECT_EQ(pool.setUpId, 3);
    // All three electrons are used, but with one in the first shell and two in the second, so the
    // number is right and the places are wrong.
    for (const char* row : {"1", "2", "2"}) press(row, "More");
    EXPECT_FALSE(pool.CheckElec(false));
    exercise.Hint();
    EXPECT_NE(TextBelow("ExerciseBar").find("Shell 1 still has room"), std::string::npos);
    // The electron must be freed first, as the pool is empty.
    press("2", "Fewer");
    press("1", "More");
    EXPECT_TRUE(pool.CheckElec(false));
    EXPECT_NE(TextBelow("ExerciseBar").find("Lithium: 2 · 1"), std::string::npos);

    exercise.ChooseAnother();
    stage.Run(1.5f);
    Choose(29);
    stage.Run(1);
    EXPECT_EQ(pool.setUpId, 29);
    // Shells count from 0 here. The learner fills by the rule, 2, 8, 17 and 2, which makes 29;
    // what lies beyond a row passes on to the next row of its shell. The text then tells how
    // copper is found in nature.
    for (const auto& [shell, electrons] : {std::pair(0, 2), {1, 8}, {2, 17}, {3, 2}}) {
        for (int i = 0; i < electrons; ++i) pool.lines[size_t(shell)]->AddElec();
    }
    EXPECT_NE(TextBelow("ExerciseBar").find("2 · 8 · 18 · 1"), std::string::npos) << "copper is an exception";
    Show("MeetTheElements");
    EXPECT_TRUE(IsHome(Element(29)));
    Show("FillTheShells");
    EXPECT_EQ(pool.setUpId, 29) << "the learner goes on with it";
}

// An error in the log would make it fail.
TEST_P(PeriodicTableLesson, SurvivesAMinuteOfWildClicksAndDrags) {
    const char* steps[] = {"MeetTheElements", "FamiliesAndPeriods", "FindTheElement", "CompareTwo", "FillTheShells"};
    const Vec2 screen = GetParam() ? Vec2(390, 844) : Vec2(1280, 720);
    // The same clicks in each run, so a failure can be repeated.
    SeedRandom(7);
    // Leaves out the edges and, on the wide screen, the left third; on the phone, only a band of
    // the height is used.
    const auto anywhere = [&] { return screen * Vec2(RandomFloat(GetParam() ? 0 : 0.36f, 1), RandomFloat(GetParam() ? 0.5f : 0.15f, 0.85f)); };
    for (const double end = TheClock().time + 60; TheClock().time < end;) {
        // The upper limit is excluded: one turn in twelve changes the step, and the index stays
        // below 5.
        if (RandomInt(0, 12) == 0) TrackManager::SelectStepById(steps[RandomInt(0, 5)]);
        // Two of three are clicks, the others drags by mouse of 2 to 11 steps, on the phone as
        // well.
        RandomInt(0, 3) ? Click(anywhere()) : stage.Drag(anywhere(), anywhere(), RandomInt(2, 12));
        stage.Frame(RandomInt(0, 12));
    }
    // Another step comes first, so that the last one is entered anew even if the minute ended
    // there.
    Show("FamiliesAndPeriods");
    Show("MeetTheElements");
    for (const auto& token : table->tokens) EXPECT_TRUE(IsHome(*token)) << token->object->Name();
}
