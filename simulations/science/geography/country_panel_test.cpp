/*
 * Runs the information panels inside the info window and reads back what a learner would see
 * there. The fixture loads a map of two countries, their figures, one panel for figures and an
 * inactive one with a check box. Tests then select countries, switch columns or move controls, and
 * compare the window's title and words with the map's colours and the overlay's state.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "scene_lessons/interface/object_menus/info_window.h"
#include "simulations/science/geography/information_shower.h"
#include "simulations/science/geography/information_toggler.h"

// The panels in the info window, where a scene wants them there.
struct CountryPanel : testing::Test {
    Stage stage;

    CountryPanel() {
        stage.SetScreen({1920, 1080});
        // AR has -1 where a figure is missing, in GEO_PIB and TEMP. The year 0 of GEO_AREA_ANO is
        // one that must not be printed.
        stage.AddResource("table.txt", "ID;GEO_POP;GEO_POP_ANO;GEO_AREA;GEO_AREA_ANO;GEO_PIB;GEO_PIB_ANO;TEMP;TEMP_FONTE\nBR;211;2019;8.5;0;1840;2019;25;Almanac\nAR;45;2019;2.8;-1;-1;-1;-1;Almanac");
        std::string texts;
        // Each text is its own id with "=" behind it, so an expected string shows which message
        // was used at which place.
        for (const char* id : {"DEFAULT_TITLE", "DEFAULT_INFO", "TEMP_TITLE", "PIB", "AREA", "POP", "TEMP", "NOT_AVAILABLE", "CountrySelect", "CurrentValue", "DEFAULT_INFORMATION_SRC"}) {
            texts += Concat("<message id=\"", id, "\"><language>", id, "=</language></message>");
        }
        texts += "<message id=\"TEMP_INFO\"><language>[Slider:INFO_SLIDER][Init:0.5]</language></message>";
        texts += "<message id=\"Lines_TITLE\"><language>Lines</language></message><message id=\"Lines_INFO\"><language>[Checkbox:Equator][Title:E][Init:True]</language></message>";
        stage.AddResource("Translation/MOObjectInfo.xml", Concat("<messages>", texts, "</messages>"));
        stage.Load(R"(<scene>
            <object name="Map"><MeshsColorControl parentObjects="."/>
                <object name="BR"><object name="Mesh"><MeshRenderer mesh="shapes/box" material="materials/stone"/></object></object>
                <object name="AR"><object name="Mesh"><MeshRenderer mesh="shapes/box" material="materials/stone"/></object></object>
            </object>
            <object name="Figures"><CountryDataColour colourControl="/Map" dataFile="table"/></object>
            <object name="Panel"><MOInfoPanel objectID="DEFAULT"/><SpecificInformationShower columnID="DEFAULT" dataDriver="/Figures"/></object>
            <object name="Equator"/>
            <object name="Lines" active="false"><MOInfoPanel objectID="Lines"/><SpecificInformationToggler outputFileName="Lines" overlays="/Equator"/></object></scene>)");
        // Gives the panel's routine, which waits two frames before it applies the slider's value,
        // time to finish.
        stage.Run(0.2f);
    }
    static SpecificInformationShower& Panel() { return *FindObject("Panel")->Get<SpecificInformationShower>(); }
    // None while the window is closed, which the tests use to tell whether it is open.
    static SceneObject* Window() { return FindObject("MOInfoWindow"); }
    static std::string Title() { return MOInfoWindowManager::Instance()->titleText->Text(); }
    // Lets frames pass before reading, and puts a line break after each label, so labels that end
    // in one themselves show an empty line.
    std::string Words() {
        stage.Run(0.2f);
        std::string words;
        for (const TextGraphic* label : Window()->Find("ContentHolder")->GetAllBelow<TextGraphic>()) words += label->Text() + "\n";
        return words;
    }
    static Color ColourOf(const char* country) { return FindObject("Map")->Find(country)->GetBelow<MeshRenderer>()->SharedMaterial()->GetColor(); }
};

TEST_F(CountryPanel, TellsWhatEachCountryHasAndWhatIsMissing) {
    EXPECT_EQ(Words(), "DEFAULT_INFO=\n\nCountrySelect=\n");
    Panel().CountryWasSelected("AR");
    EXPECT_EQ(Title(), "Argentina");
    EXPECT_EQ(Words(), "DEFAULT_INFO=\n\nPIB=NOT_AVAILABLE=\nAREA=2.8 km²\nPOP=45 people (2019)\n(DEFAULT_INFORMATION_SRC=)\n");
    // The learner closes the window by hand; selecting another country has to bring it back.
    Window()->Find("CloseBtn")->Get<Button>()->Click();
    Panel().CountryWasSelected("BR");
    ASSERT_TRUE(Window()) << "opened again";
    EXPECT_EQ(Title(), "Brazil");
}

TEST_F(CountryPanel, AColumnBringsItsSliderFigureAndSource) {
    Panel().CountryWasSelected("BR");
    // Changing the column rebuilds the panel, which forgets the country for a moment and then
    // selects it again.
    Panel().SetDataTable("TEMP");
    EXPECT_EQ(Title(), "Brazil") << "it goes on telling about the same country";
    EXPECT_NE(Words().find("TEMP=25 \n(Almanac)\n"), std::string::npos) << Words();
    // TEMP has a single figure above 0, BR's 25. Its maxProp is 1 - 1 / 1 = 0, so at the slider's
    // end the last stretch is run through fully and arrives at outlierMax, 25.
    Window()->GetBelow<Slider>()->SetValue(1);
    EXPECT_NE(Words().find("CurrentValue=25"), std::string::npos);
    EXPECT_NE(ColourOf("BR"), (Color{1, 1, 1, 1}));
    EXPECT_EQ(ColourOf("AR"), (Color{0.5f, 0.5f, 0.5f, 1}));
    Panel().CountryWasSelected("AR");
    // The source is written along with a figure, and AR's -1 has none to go with it.
    EXPECT_EQ(Words().find("Almanac"), std::string::npos);

    // Disabling the panel must close the window and also take the marks off the map.
    FindObject("Panel")->SetActive(false);
    EXPECT_FALSE(Window());
    EXPECT_EQ(ColourOf("BR"), (Color{1, 1, 1, 1}));
    EXPECT_EQ(ColourOf("AR"), (Color{1, 1, 1, 1}));
}

TEST_F(CountryPanel, CheckBoxesHideOverlaysUntilThePanelGoes) {
    SceneObject *equator = FindObject("Equator"), *lines = nullptr;
    // The inactive panel is picked from the root objects by name.
    for (SceneObject* root : RootObjects()) lines = root->Name() == "Lines" ? root : lines;
    lines->SetActive(true);
    Window()->GetBelow<Toggle>()->SetOn(false);
    EXPECT_FALSE(equator->IsActive());
    // Disabling the panel has to restore the overlay, though its check box was left off.
    lines->SetActive(false);
    EXPECT_TRUE(equator->IsActive());
}
