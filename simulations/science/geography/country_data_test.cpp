/*
 * Checks how a country table is read, how each column's figures become the stops of a slider, and
 * how the map is coloured from them. The table tests call Make, which loads a small scene from a
 * table given as text, then act on the component that Data finds and compare the map's colours as
 * words. Later tests cover doubled mesh names, short number formats and the text file written for
 * a panel. The stage is new for each test, but language settings outlive it, so the test that
 * changes them forgets them again.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "simulations/science/geography/country_data_colour.h"
#include "simulations/science/geography/information_toggler.h"
#include "simulations/science/geography/paint_map_by_range.h"
#include "simulations/science/geography/unit_formater.h"

// The static helpers look objects up by name and use them unchecked, so a scene holding those
// names must be loaded before they are called.
struct CountryData : testing::Test {
    Stage stage;

    // A map of four countries, painted from a table.
    void Make(const std::string& table, const std::string& more = "") {
        // The table has to be a resource before the scene loads, because CountryDataColour reads
        // it in OnCreate.
        stage.AddResource("table.txt", table);
        std::string countries;
        for (const char* id : {"BRA", "ARG", "CHL", "PER"}) {
            countries += Concat("<object name=\"", id, R"("><object name="Mesh"><MeshRenderer mesh="shapes/box" material="materials/stone"/></object></object>)");
        }
        // The two ranges overlap from 5 to 10, which lets a test see which of them wins.
        stage.Load(Concat(R"(<scene><object name="Map"><MeshsColorControl parentObjects="."/>)", countries, R"(</object><object name="Data">
            <CountryDataColour colourControl="/Map" dataFile="table"/><PaintMapByRange colourControl="/Map" dataFile="table"><thresholds>
            <item min="0" max="10" paintColor="#FF0000"/><item min="5" max="20" paintColor="#0000FF"/></thresholds></PaintMapByRange>)",
                          more, "</object></scene>"));
    }
    static CountryDataColour& Data() { return *FindObject("Data")->Get<CountryDataColour>(); }
    // Compares exactly, so a colour that a new test paints with must be added to this list or it
    // reads as "another colour".
    static std::string ColourOf(const std::string& id) {
        const Color colour = FindObject("Map")->Find(id)->GetBelow<MeshRenderer>()->SharedMaterial()->GetColor();
        for (const auto& [name, known] : std::initializer_list<std::pair<const char*, Color>>{
                 {"white", {1, 1, 1, 1}}, {"grey", {0.5f, 0.5f, 0.5f, 1}}, {"orange", Color::FromBytes(255, 111, 0)}, {"red", {1, 0, 0, 1}}, {"blue", {0, 0, 1, 1}}}) {
            if (colour == known) return name;
        }
        return "another colour";
    }
    static std::string Colours() { return Concat(ColourOf("BRA"), ' ', ColourOf("ARG"), ' ', ColourOf("CHL"), ' ', ColourOf("PER")); }
    static constexpr Color kRed{1, 0, 0, 1};
};

TEST_F(CountryData, KeepsTheExtremesOfEachColumnApart) {
    // AREA takes 8515, 2780 and 756.5 in turn, so 2780 ends up as both the second smallest and the
    // second largest. In POP, -1 and the empty field aren't counted, which leaves one figure and a
    // minProp of 1 / 1.
    Make("ID;POP;AREA;WEALTH\nBRA;211;8515;4000000000\nARG;-1;2780;3000000000\nCHL;;756.5;9000000000");
    const auto& headers = Data().headers;
    EXPECT_EQ(headers[1].outlierMin, 211);
    EXPECT_EQ(headers[1].minProp, 1) << "one figure: the one below 0 doesn't count";
    EXPECT_EQ(headers[2].outlierMin, 756.5f);
    EXPECT_EQ(headers[2].min, 2780);
    EXPECT_EQ(headers[2].max, 2780);
    EXPECT_EQ(headers[2].outlierMax, 8515);
    EXPECT_EQ(headers[3].outlierMin, 3e9f) << "however large the figures are";
    EXPECT_EQ(headers[3].min, 4e9f);
    EXPECT_EQ(Data().GetValue("ARG", "POP"), -1);
    EXPECT_EQ(Data().GetString("CHL", "POP"), "");
}

TEST_F(CountryData, ASliderCrossesTheGapToEachExtremeInItsFirstAndLastPart) {
    // Four figures give minProp 0.25 and maxProp 0.75. A share of 0.125 is halfway from 1 to 10,
    // so 5.5; 0.875 is halfway from 20 to 100, so 60.
    Make("ID;A\nBRA;1\nARG;10\nCHL;20\nPER;100");  // a quarter of the way each
    const CountryDataHeader& header = Data().headers[1];
    for (const auto& [share, value] : {std::pair{-1.f, 1.f}, {0.f, 1.f}, {0.125f, 5.5f}, {0.25f, 10.f}, {0.5f, 15.f}, {0.875f, 60.f}, {1.f, 100.f}, {7.f, 100.f}}) {
        EXPECT_FLOAT_EQ(header.PropToValue(share), value) << share;
    }
}

TEST_F(CountryData, PaintsWhoReachesAValue) {
    Make("ID;A;EMPTY\nBRA;99.9995;-1\nARG;99.998;\nCHL;-1;-1\nPER;many;0");
    // 99.9995 still counts as reaching 100 while 99.998 doesn't, so the comparison allows a small
    // rounding error. Grey stands for countries without a figure, here -1 and "many".
    Data().SetColourFloat("A", 100, kRed);
    EXPECT_EQ(Colours(), "red white grey grey");
    // No figure of this column is above 0, so outlierMin keeps its starting 10000001 and that is
    // the value to reach. PER's written 0 is a figure and stays white, unlike an empty field.
    Data().SetColourFloatProp("EMPTY", 0, kRed);
    EXPECT_EQ(Colours(), "grey grey grey white") << "nobody reaches anything there";
    Data().ResetColors();
    EXPECT_EQ(Colours(), "white white white white");

    EXPECT_EQ(Data().SetColourFloatProp("B", 0.5f, kRed), 0);
    EXPECT_EQ(Data().GetValue("XXX", "A"), 0);
    EXPECT_EQ(Data().GetValue("BRA", "B"), 0);
    for (const char* warning : {"Header not found", "Id not found! [XXX]", "Header not found! [B]"}) EXPECT_TRUE(stage.Logged(warning));
}

TEST_F(CountryData, PaintsRangesAndTheSelectedCountryAlwaysOrange) {
    Make("ID;A\nBRA;7\nARG;3\nCHL;25\nPER;10", "<object name=\"Eye\"><MCam/></object>");
    auto* ranges = FindObject("Data")->Get<PaintMapByRange>();
    ranges->PaintByRanges("A");
    // BRA's 7 lies in both ranges and gets the blue of the later one; CHL's 25 lies in neither and
    // stays white.
    EXPECT_EQ(Colours(), "blue red white blue");
    MCam::GetInstance()->Select(FindObject("Map")->Find("ARG"));
    ranges->PaintByRanges("A");
    EXPECT_EQ(Colours(), "blue orange white blue");
    Data().SetColourFloat("A", 1, kRed);
    EXPECT_EQ(Colours(), "red orange red red");
}

TEST_F(CountryData, ReadsBrokenTablesAsFarAsTheyGo) {
    // Blank lines, and the empty piece after the last line break, still make rows with an empty
    // id. BRA's surplus fields are dropped, "8,5" reads as 8.5 and "nan" as 0.
    Make("ID;A;B;A\r\nBRA; 5 ;6;7;8\r\n\r\nARG\r\n;;;\r\nCHL;8,5;1e99\r\nPER;nan;x\r\n");
    EXPECT_TRUE(stage.Logged("two columns \"A\""));
    EXPECT_EQ(Data().headersIds, (std::vector<std::string>{"ID", "A", "B"}));
    EXPECT_EQ(Data().ids, (std::vector<std::string>{"BRA", "", "ARG", "", "CHL", "PER", ""}));
    EXPECT_EQ(Data().GetValue("BRA", "A"), 5);
    EXPECT_EQ(Data().GetValue("CHL", "A"), 8.5f);
    EXPECT_EQ(Data().GetValue("PER", "A"), 0);
    EXPECT_EQ(Data().GetString("ARG", "B"), "");
    // A table needs a line after its header; reading one without it must also clear the rows of
    // the table before.
    for (const char* text : {"", "ID;A"}) {
        auto table = std::make_shared<TextAsset>();
        table->text = text;
        Data().dataFile = table;
        Data().ReadFile();
        EXPECT_TRUE(Data().ids.empty());
    }
}

TEST_F(CountryData, TheFirstOfTwoCountriesOfOneNameIsPainted) {
    // Both meshes lie under BRA, and ColourOf looks at the first renderer, "mesh 1", so red there
    // shows that the second didn't replace it.
    stage.Load(R"(<object name="Map"><MeshsColorControl parentObjects="."/><object name="BRA"><object name="mesh 1"><MeshRenderer mesh="shapes/box" material="materials/stone"/></object>
        <object name="Mesh"><MeshRenderer mesh="shapes/box" material="materials/stone"/></object></object></object>)");
    EXPECT_TRUE(stage.Logged("Repeted mesh name! BRA"));
    FindObject("Map")->Get<MeshsColorControl>()->SetColour("BRA", kRed);
    FindObject("Map")->Get<MeshsColorControl>()->SetColour("nobody", kRed);
    EXPECT_EQ(ColourOf("BRA"), "red");
}

TEST_F(CountryData, FiguresAreWrittenShortAndInTheLessonsLanguage) {
    stage.AddResource("Translation/UnitiesDescription.xml", R"(<messages v="1"><message id="SCALE_03"><language type="PT">T</language></message>
        <message id="SCALE_06"><language type="PT">M</language></message></messages>)");
    LanguageManager::ForgetForTests();
    QelTranslator::Initialize();
    QelTranslator::language = "pt-BR";
    LanguageManager::UpdateCulture();
    // Scaling starts between 950 and 2000, at most two decimals are kept (12345678 gives 12,35 M),
    // and the sign stays in front.
    for (const auto& [figure, text] : {std::pair{2500.f, "2,5 T"}, {2000.f, "2 T"}, {12345678.f, "12,35 M"}, {950.f, "950"}, {0.05f, "0,05"}, {0.f, "0"}, {-2500.f, "-2,5 T"}}) {
        EXPECT_EQ(UnitFormater::FormatData(figure), text);
    }
    EXPECT_EQ(CountryDataFormater::FormatData(2000, "GEO_AREA"), "2 T km²");
    QelTranslator::ForgetForTests();
    LanguageManager::ForgetForTests();
}

TEST_F(CountryData, AuthorsGetTheLinesOfAPanelInTheDataFolderOnly) {
    stage.Load(R"(<scene><object name="Borders"/><object name="Panel"><SpecificInformationToggler overlays="/Borders"/></object></scene>)");
    auto* panel = FindObject("Panel")->Get<SpecificInformationToggler>();
    // Seen from the Aulas folder this name would lead one level up, to the very path checked
    // below.
    panel->outputFileName = "../Panel";
    panel->PanelText();
    EXPECT_TRUE(stage.Logged("part of no path"));
    EXPECT_FALSE(FileExists(stage.Folder() + "/Panel.txt"));
    panel->outputFileName = "Panel";
    panel->PanelText();
    EXPECT_EQ(ReadText(stage.Folder() + "/Aulas/Panel.txt"), "[Checkbox:Borders][Title:Borders][Init:True]\n");
}
