/*
 * Checks the numbers first and then the electrons that a learner moves. The first test compares
 * the filling rule with the shells found in nature, without any scene. The others load a small
 * panel with a pool and two shells, move electrons between pool and rows as the buttons would, and
 * ask the pool whether the atom is right. What a row gives back must be in the pool before another
 * row can take it, so the order of the calls matters.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "simulations/science/chemistry/electron_pool.h"
#include "simulations/science/chemistry/electron_shells.h"

TEST(ElectronShells, FillByTheRuleAndAreToldAsInNature) {
    struct Atom {
        int number;
        std::vector<int> rule, nature;  // no nature: as the rule says
    };
    // Where both lists are given, they must differ in the way the exceptions do: copper, 29, is 2,
    // 8, 17, 2 by the rule and 2, 8, 18, 1 in nature. An empty second list stands for the first
    // one.
    const Atom atoms[] = {{1, {1}, {}},
                          {3, {2, 1}, {}},
                          {8, {2, 6}, {}},
                          {10, {2, 8}, {}},
                          {19, {2, 8, 8, 1}, {}},
                          {24, {2, 8, 12, 2}, {2, 8, 13, 1}},
                          {26, {2, 8, 14, 2}, {}},
                          {29, {2, 8, 17, 2}, {2, 8, 18, 1}},
                          {46, {2, 8, 18, 16, 2}, {2, 8, 18, 18}},
                          {57, {2, 8, 18, 19, 8, 2}, {2, 8, 18, 18, 9, 2}},
                          {79, {2, 8, 18, 32, 17, 2}, {2, 8, 18, 32, 18, 1}},
                          {118, {2, 8, 18, 32, 32, 18, 8}, {}}};
    for (const Atom& atom : atoms) {
        EXPECT_EQ(ElectroPool::CorrectLines(atom.number), atom.rule) << atom.number;
        EXPECT_EQ(ShellsInNature(atom.number), atom.nature.empty() ? atom.rule : atom.nature) << atom.number;
    }
    EXPECT_TRUE(ElectroPool::CorrectLines(0).empty());
    for (int number = 1; number <= 118; ++number) {
        int electrons = 0;
        // A slip in the table of exceptions shows up here even for atoms that aren't listed above:
        // a neutral atom has as many electrons as its atomic number says.
        for (const int shell : ShellsInNature(number)) electrons += shell;
        EXPECT_EQ(electrons, number);
    }
}

// Two shells; the second one has two rows.
struct Shells : testing::Test {
    Stage stage;
    ElectroPool* pool = nullptr;
    ElectroLine *first = nullptr, *second = nullptr, *more = nullptr;

    Shells() {
        const auto cells = [&](const char* name, const char* scale) {
            // The scale of the texture is the number of cells in a row, so "3 1" makes one row of
            // three. The materials must be known before the panel that names them is loaded.
            stage.AddResource(std::string(name) + ".xml", std::string(R"(<Material shader="Diffuse" _MainTex.scale=")") + scale + "\"/>");
        };
        cells("two", "2 1");
        cells("three", "3 1");
        pool = stage.Load<ElectroPool>(R"(<object name="Panel">
            <object name="Sample" active="false"><MeshRenderer mesh="shapes/sphere" material="two"/></object>
            <object name="Pool"><ElectroPool sampleElec="../Sample" startPool="0" lines="../First; ../Second" endListener="../Listener"/></object>
            <object name="First"><MeshRenderer material="two"/><ElectroLine/></object>
            <object name="Second"><MeshRenderer material="three"/><ElectroLine nextLine="../More"/></object>
            <object name="More"><MeshRenderer material="three"/><ElectroLine/></object>
            <object name="Listener"/>
        </object>)");
        const auto row = [](const char* name) { return FindObject(name)->Get<ElectroLine>(); };
        first = row("First");
        second = row("Second");
        more = row("More");
        stage.Frame();
    }
    static void Press(ElectroLine* line, int times) {
        for (int i = 0; i < times; ++i) line->AddElec();
    }
};

TEST_F(Shells, AreRightOnlyWhenEveryElectronIsInItsPlace) {
    pool->SetUp(1);
    second->AddElec();
    EXPECT_FALSE(pool->CheckElec(false)) << "hydrogen has no second shell";
    // The only electron has to go back to the pool, or the first shell would get none in the next
    // line.
    second->RemoveElec();
    first->AddElec();
    EXPECT_TRUE(pool->CheckElec(false));
    pool->SetUp(1);
    EXPECT_EQ(first->ElecCount(), 1) << "the same atom keeps its work";
    pool->SetUp(0);
    EXPECT_EQ(pool->setUpId, 1);

    pool->SetUp(6);
    EXPECT_TRUE(first->Empty());
    EXPECT_EQ(pool->elecs.size(), 6u);
    // Six electrons for carbon: three fill the second row, the fourth goes on to the row after it,
    // and the last two fill the first shell. The other three presses on that shell change nothing.
    Press(second, 4);
    Press(first, 5);
    EXPECT_EQ(first->ElecCount(), 2) << "it is full";
    EXPECT_EQ(more->ElecCount(), 1) << "what the first row had no room for";
    EXPECT_TRUE(pool->CheckElec(false));
    EXPECT_TRUE(pool->Empty());
    Press(second, 1);  // nothing is left
    // The shell gives back from its last row first: that one held a single electron and is empty
    // now, while the three before it stay.
    second->RemoveElec();
    EXPECT_TRUE(more->Empty());
    EXPECT_EQ(second->ElecCount(), 3);
    EXPECT_FALSE(pool->CheckElec(true));

    pool->Reset();
    stage.Frame();
    // Taking from a row that the reset has emptied must not bring an electron back into the pool;
    // the next line would find it there.
    first->RemoveElec();
    EXPECT_EQ(pool->GetElec(), nullptr);
    // The panel was loaded with six children, so a higher number means that electrons outlived the
    // reset.
    EXPECT_EQ(FindObject("Panel")->ChildCount(), 6) << "electrons are left over";
}

TEST_F(Shells, ElectronsFillTheCellsFromTheUpperRightCorner) {
    pool->SetUp(5);
    Press(second, 4);
    const auto place = [](const ElectroLine* line, int n) { return line->elecs[size_t(n)]->transform->Position(); };
    // Three cells share a row that is one unit wide, so their centres lie a third apart, at 1/3, 0
    // and -1/3, and are filled from the right.
    EXPECT_TRUE(Near(place(second, 0), {1 / 3.f, 0, 0}));
    EXPECT_TRUE(Near(place(second, 2), {-1 / 3.f, 0, 0}));
    // Counted from 0 in rows of ten, 11 is the second cell of the second row, hence the same
    // distance from the corner in x and y.
    EXPECT_TRUE(Near(pool->GetElecPos(11), {0.35f, 0.35f, 0}));
}
