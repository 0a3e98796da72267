/*
 * Loads a small scene and checks the table, its elements and their groups through real clicks and
 * simulated time. The fixture builds the scene afresh for each test: lithium is at home at x = 1,
 * oxygen at x = 2, and the slot is at x = 5. Most waits are 0.6 s, because a trip with the default
 * times lasts 0.1 + 0.2 + 0.1 = 0.4 s.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "simulations/science/chemistry/element_group.h"
#include "simulations/science/chemistry/periodic_table.h"

// Three elements, a slot, and groups that lead to each other.
struct SmallTable : testing::Test {
    Stage stage;
    PeriodicTable* table = nullptr;

    SmallTable() {
        stage.AddResource("plain.xml", R"(<Material shader="Diffuse" _Color="#FF0000"/>)");
        stage.Load(R"(<scene>
            <object name="Slot" position="5 0 0"/><object name="Display"/>
            <object name="Table"><PeriodicTable slotPosition="/Slot" cubeCode="Cube" display="/Display" electroPool="/Panel/Pool"/></object>
            <object name="T_003Li" position="1 0 0">
                <PeriodicToken table="/Table"/><object name="A_Cube_1"><MeshRenderer material="plain"/></object>
            </object>
            <object name="T_008O" position="2 0 0"><PeriodicToken table="/Table"/></object>
            <object name="T_x"><PeriodicToken table="/Table"/></object>
            <object name="Lost_001H"><PeriodicToken/></object>
            <object name="Panel">
                <object name="Sample" active="false"><MeshRenderer/></object>
                <object name="Pool"><ElectroPool sampleElec="../Sample" startPool="0"/></object>
            </object>
            <object name="One"><TokenGroup tokens="/T_003Li" selectColor="#0000FF" LinkGroups="/Two"/></object>
            <object name="Two"><TokenGroup tokens="/T_008O" LinkGroups="/One"/></object>
        </scene>)");
        table = FindObject("Table")->Get<PeriodicTable>();
        stage.Frame(2);
    }
    // Each element is moved under a holder of the same name, so the component is looked for below
    // whichever object the name finds.
    static PeriodicToken& Token(const char* name) { return *FindObject(name)->GetBelow<PeriodicToken>(); }
    static float PlaceOf(const char* name) { return Token(name).transform->Position().x; }
};

TEST_F(SmallTable, ReadsItsElementsFromTheirNames) {
    EXPECT_EQ(Token("T_003Li").atomicNumber, 3);
    // The colour comes from the part "A_Cube_1", whose last word but one equals the table's
    // cubeCode; its material is #FF0000.
    EXPECT_EQ(Token("T_003Li").defaultColor, Color(1, 0, 0));
    EXPECT_EQ(Token("T_008O").atomicNumber, 8);
    EXPECT_FALSE(Token("T_008O").cube);
    // "x" is too short to hold a number, so the field keeps its zero.
    EXPECT_EQ(Token("T_x").atomicNumber, 0);
    EXPECT_FALSE(FindObject("Lost_001H")->Get<PeriodicToken>()) << "it has no table";
}

TEST_F(SmallTable, EachKeywordSaysWhatAClickDoes) {
    struct Keyword {
        const char* name;
        PeriodicTable::SelectMode mode;
        bool takesClicks, showsDisplay, showsExercise;
    };
    using enum PeriodicTable::SelectMode;
    // The spellings mix upper and lower case because ResetMode ignores case. One table serves all
    // rounds, since ResetMode undoes the previous round first.
    for (const Keyword& keyword : {Keyword{"autoelecline", ElectroLine, false, false, true},
                                   {"ExercElecLine", ElectroLine, false, false, true},
                                   {"livre", Raise, true, false, false},
                                   {"TRAVADO", Raise, false, false, false},
                                   {"Details", PutOnPlace, true, true, false}}) {
        table->ResetMode(keyword.name);
        EXPECT_EQ(table->currentMode, keyword.mode) << keyword.name;
        EXPECT_EQ(table->interfaceEnabled, keyword.takesClicks) << keyword.name;
        // Being found stands for being active here: the table switches these objects off and does
        // not destroy them.
        EXPECT_EQ(FindObject("Display") != nullptr, keyword.showsDisplay) << keyword.name;
        EXPECT_EQ(FindObject("Panel") != nullptr, keyword.showsExercise) << keyword.name;
        Token("T_003Li").SingleClick();
        stage.Run(0.6f);
        // "travado" is also Raise mode, but its click is ignored, so "livre" is the one round that
        // leaves the element raised.
        EXPECT_EQ(Token("T_003Li").raised, keyword.mode == Raise && keyword.takesClicks) << keyword.name;
        EXPECT_EQ(table->currentToken != nullptr, keyword.mode == PutOnPlace) << keyword.name;
        // Put skips the interface check that stopped the click. In the ElectroLine rounds it
        // therefore reaches the pool with atomic number 3; in the "Details" round it takes the
        // element off the slot again.
        Token("T_003Li").Put();  // a scene may do that at any time
        EXPECT_EQ(table->electroPool->setUpId, keyword.mode == ElectroLine ? 3 : 0) << keyword.name;
    }
    table->ResetMode("unknown");
    EXPECT_EQ(table->currentMode, PutOnPlace);
    EXPECT_EQ(table->electroPool->setUpId, 0);
}

TEST_F(SmallTable, TheSecondElementSendsTheFirstOneHome) {
    Token("T_003Li").SingleClick();
    stage.Run(0.6f);
    EXPECT_NEAR(PlaceOf("T_003Li"), 5, 0.001f);
    // Oxygen is put while lithium holds the slot, so a single click has to start both trips.
    Token("T_008O").SingleClick();
    stage.Run(0.6f);
    EXPECT_NEAR(PlaceOf("T_003Li"), 1, 0.001f);
    EXPECT_NEAR(PlaceOf("T_008O"), 5, 0.001f);
    // A second click on the occupant takes the RemoveToken path, which leaves the slot empty.
    Token("T_008O").SingleClick();
    stage.Run(0.6f);
    EXPECT_NEAR(PlaceOf("T_008O"), 2, 0.001f);
    EXPECT_FALSE(table->currentToken);
}

TEST_F(SmallTable, GroupsThatLeadToEachOtherLightUpOnce) {
    auto &one = *FindObject("One")->Get<TokenGroup>(), &two = *FindObject("Two")->Get<TokenGroup>();
    // One links to Two and Two back to One, so the switch has to stop after going round once;
    // toggling a group twice would leave it dark.
    one.Switch();
    EXPECT_TRUE(one.highlight && two.highlight);
    EXPECT_EQ(Token("T_003Li").cube->Get<Renderer>()->OwnMaterial()->GetColor(), Color(0, 0, 1));
    // Switching off from the other group shows that the link works both ways, and the cube gets
    // back the red stored as defaultColor.
    two.Switch();
    EXPECT_FALSE(one.highlight || two.highlight);
    EXPECT_EQ(Token("T_003Li").cube->Get<Renderer>()->OwnMaterial()->GetColor(), Color(1, 0, 0));
}
