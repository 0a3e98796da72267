/*
 * Runs the real scene on a stage without a user: clicks, touches, wheel turns and steps go in, and
 * selection, map colours and panel text are checked. The fixture loads the scene anew for each
 * test, after clearing the tracks that are kept in static state. Most effects need time, so the
 * tests let the stage run before they look; where they don't, the effect must be there at once.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "engine/testing/stage.h"
#include "engine/ui/events.h"
#include "engine/ui/slider.h"
#include "foundation/text/translator.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "simulations/science/geography/country_data_colour.h"
#include "simulations/science/geography/find_the_country.h"
#include "simulations/science/geography/information_shower.h"

// The lesson as it ships.
class CountriesOfTheWorld : public testing::Test {
protected:
    CountriesOfTheWorld() {
        stage.SetScreen({1280, 720});
        QelTranslator::Initialize();
        TrackManager::ClearLoadedTracks();
        TrackManager::trackToUse.clear();
        Open();
    }
    ~CountriesOfTheWorld() override { QelTranslator::ForgetForTests(); }

    void Open(const char* scene = "CountriesOfTheWorld") {
        const auto load = LoadScene(scene);
        // A failed load is a fatal failure; coming from the constructor, it keeps the test's body
        // from running at all.
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Run(2);
    }
    // Runs on for 1.5 seconds, so that the step has settled before a test looks at it.
    void Show(const std::string& step) {
        TrackManager::SelectStepById(step);
        stage.Run(1.5f);
    }
    static MapCountries& Map() { return *FindObject("Map")->Get<MapCountries>(); }
    // Depends on the camera at the moment of the call, so it must be asked again after each zoom,
    // drag or change of the screen.
    static Vec2 PixelOf(const char* country) {
        return Vec2(Camera::Main()->WorldToScreen(Map().countries->meshList.at(country)->object->Parent()->transform->Position()));
    }
    static std::string Selected() { return MCam::GetInstance()->GetSelectedTargetObject()->Name(); }
    static Color ColourOf(const char* country) { return Map().countries->meshList.at(country)->SharedMaterial()->GetColor(); }
    // All that the side panel says.
    static std::string Panel() {
        std::string text;
        // Takes active labels only, so a text that is hidden at the moment counts as not said.
        for (const TextGraphic* label : ContentMenu::Instance()->object->GetAllBelow<TextGraphic>()) text += label->Text() + "\n";
        return text;
    }

    const std::vector<std::string> steps{"TouchACountry", "PeopleAndLand", "WhoReachesIt", "WhatLiesOnIt", "FindTheCountry"};
    Stage stage;
};

// Figures as the sources have them.
TEST_F(CountriesOfTheWorld, TellsWhatItsSourcesSay) {
    const auto& figures = *FindObject("Figures")->Get<CountryDataColour>();
    // The -1 of MC stands for a missing figure. The last two columns follow from the others and
    // are rounded in the data: 211049527 people on 8547403 km² make 24.69, and 1839758e6 shared
    // among them makes 8717.
    for (const auto& [country, column, figure] : std::initializer_list<std::tuple<const char*, const char*, float>>{
             {"BR", "GEO_POP", 211049527.f}, {"BR", "GEO_AREA", 8547403.f}, {"BR", "GEO_PIB", 1839758e6f}, {"TZ", "GEO_POP", 58005463.f},
             {"FJ", "GEO_PIB", 5496e6f},     {"CA", "GEO_PIB", 1736425e6f}, {"PT", "GEO_AREA", 91982.f},   {"TV", "GEO_POP", 11508.f},
             {"MC", "GEO_PIB", -1.f},        {"BR", "GEO_DENS", 24.69f},    {"BR", "GEO_PIB_PC", 8717.f}}) {
        EXPECT_FLOAT_EQ(figures.GetValue(country, column), figure) << country << ' ' << column;
    }
    EXPECT_EQ(figures.ids.size(), Map().countries->meshList.size()) << "each country has its line";
}

TEST_F(CountriesOfTheWorld, ATouchedCountryIsMarkedAndToldAbout) {
    stage.Click(PixelOf("BR"));
    stage.Run(0.5f);
    EXPECT_EQ(Selected(), "BR");
    EXPECT_EQ(ColourOf("BR"), Color::FromBytes(255, 111, 0));
    for (const char* part : {"Brazil", "1.84 trillion", "8.55 million km²", "211.05 million"}) EXPECT_NE(Panel().find(part), std::string::npos) << part;

    // Selected directly, without a click that would have to hit so small a country. Its missing
    // figure must appear in words, not as -1.
    Map().Select("MC");
    stage.Run(1.5f);
    EXPECT_EQ(Panel().find("Brazil"), std::string::npos);
    EXPECT_NE(Panel().find("no figure"), std::string::npos);
    // White is the colour of an unmarked country, so the former mark must be gone.
    EXPECT_EQ(ColourOf("BR"), (Color{1, 1, 1, 1}));

    stage.SetScreen({1080, 2160});  // turned: the same stands above the text
    stage.Run(1);
    EXPECT_NE(Panel().find("Monaco"), std::string::npos);
    EXPECT_NE(Panel().find("Two hundred countries"), std::string::npos);
}

TEST_F(CountriesOfTheWorld, AFingerFindsSmallCountries) {
    // A touch that ends where it began, then a second for whatever it sets off; the result is what
    // is selected afterwards.
    const auto touch = [&](Vec2 at) {
        stage.EndTouch(stage.StartTouch(at));
        stage.Run(1);
        return Selected();
    };
    // Each touch misses the country's place by 6 and 5 pixels and must still select it, while 45
    // pixels beside BB is too far.
    for (const char* country : {"MT", "SG", "MU"}) EXPECT_EQ(touch(PixelOf(country) + Vec2(6, -5)), country);
    EXPECT_EQ(touch(PixelOf("BB") + Vec2(45, 0)), "Sea");
    const float far = Map().view->UnitsAPixel();
    EXPECT_EQ(touch(PixelOf("LC")), "Sea") << "there are too many islands below the finger";
    // The undecided touch brings the map nearer instead: a pixel now covers less than half as
    // much. The second touch can then tell the islands apart, at a pixel computed anew.
    EXPECT_LT(Map().view->UnitsAPixel(), far / 2);
    EXPECT_EQ(touch(PixelOf("LC")), "LC");
}

TEST_F(CountriesOfTheWorld, LandAndSeaLieWhereTheyAre) {
    for (const auto& [name, place, country] : std::initializer_list<std::tuple<const char*, Vec2, const char*>>{
             {"the Gulf of Mexico", {-5.32f, 2.07f}, ""},
             {"Louisiana", {-5.36f, 2.26f}, "US"},
             {"the coast of the East Siberian Sea", {6.09f, 4.43f}, "RU"},
             {"Chukotka, west of the date line", {6.44f, 4.36f}, "RU"},
             {"Chukotka, east of it", {6.75f, 4.34f}, "RU"},
             {"Fiji", {9.03f, -1.32f}, "FJ"},
             {"a glacier that many claim", {3.31f, 2.56f}, ""},
         }) {
        const SceneObject* found = Map().CountryAt(place, 0);
        // Nothing found becomes an empty name, which is what the sea and the disputed glacier
        // expect. Chukotka is asked for on both sides of the date line, as its land must belong to
        // RU on each.
        EXPECT_EQ(found ? found->Name() : "", country) << name;
    }
}

TEST_F(CountriesOfTheWorld, TheWholeMapKeepsClearOfBarsAndPanels) {
    const auto pixel = [](float x, float y) { return Vec2(Camera::Main()->WorldToScreen({x, y, 0})); };
    for (const Int2 size : {Int2(1920, 1080), Int2(1280, 720), Int2(1024, 768)}) {
        stage.SetScreen(size);
        for (const std::string& step : steps) {
            Show(step);
            // The middles of the map's four edges, and two countries far to the right. Each must
            // lie within the screen with no part of the interface over it, in each step and size.
            for (const Vec2 edge : {pixel(-9.7f, 0), pixel(9.7f, 0), pixel(0, 4.86f), pixel(0, -4.86f), PixelOf("FJ"), PixelOf("NZ")}) {
                EXPECT_TRUE(Rect({0, 0}, size).Contains(edge) && HitInterface(edge).empty()) << step << ' ' << size.x << ": " << edge.x << ' ' << edge.y;
            }
        }
    }
}

TEST_F(CountriesOfTheWorld, TheMapFollowsThePointerAndComesNearerAtIt) {
    const auto& view = *Map().view;
    const Vec2 grip(800, 400), there(700, 300);
    for (int i = 0; i < 5; ++i) stage.Wheel(grip, 1);  // until the map is larger than the picture
    stage.Run(0.2f);
    const Vec2 place = *view.PlaceAt(grip);
    for (int i = 0; i < 8; ++i) stage.Wheel(grip, 1);
    stage.Run(0.2f);
    // Zooming must keep the place below the pointer where it is, and dragging must carry it along
    // to the new pixel.
    EXPECT_LT(Distance(*view.PlaceAt(grip), place), 0.02f);
    stage.Drag(grip, there, 10);
    stage.Run(0.2f);
    EXPECT_LT(Distance(*view.PlaceAt(there), place), 0.02f);

    const float before = view.UnitsAPixel();
    const Vec2 left(-50, 0), right(50, 0);
    const int one = stage.StartTouch(there + left), other = stage.StartTouch(there + right);
    // Each finger moves from 50 to 25 pixels from the middle, so their distance halves from 100 to
    // 50 and a pixel covers twice as much. The place between them must stay.
    for (int i = 1; i <= 5; ++i) {
        stage.MoveTouch(one, there + left * (1 - 0.1f * float(i)));
        stage.MoveTouch(other, there + right * (1 - 0.1f * float(i)));
    }
    EXPECT_NEAR(view.UnitsAPixel() / before, 2, 0.01f) << "half as far apart";
    EXPECT_LT(Distance(*view.PlaceAt(there), place), 0.02f);
}

TEST_F(CountriesOfTheWorld, TheLastOfQuickChangesIsShown) {
    Show("PeopleAndLand");
    const auto chip = [](const char* column) { return FindObject("Choice")->FindWithInactive(column)->Get<Toggle>(); };
    // A fixed seed gives the same order of changes in each run.
    SeedRandom(3);
    const char* columns[] = {"GEO_POP", "GEO_AREA", "GEO_PIB", "GEO_DENS", "GEO_PIB_PC"};
    for (int i = 0; i < 40; ++i) {
        chip(columns[RandomInt(0, 5)])->SetOn(true);
        // Zero, one or two frames between changes, so that some come before the former one has
        // been drawn.
        stage.Frame(i % 3);
    }
    // Two changes without a frame between them: only the second may be seen afterwards.
    chip("GEO_POP")->SetOn(true);
    chip("GEO_DENS")->SetOn(true);
    stage.Frame(2);
    EXPECT_EQ(ColourOf("AU"), *ParseColor("#4B4F8F")) << "few people on each km²";
    EXPECT_EQ(ColourOf("BD"), *ParseColor("#FFE93B"));
    chip("GEO_PIB")->SetOn(true);
    // Read without running a frame, so the new colours must be set within the change itself.
    EXPECT_EQ(ColourOf("TV"), *ParseColor("#7C8B93")) << "without a figure";
}

TEST_F(CountriesOfTheWorld, TheSliderMarksWhoReachesItsValue) {
    Show("WhoReachesIt");
    auto* slider = ContentMenu::GetSliderFromKnowMoreTab("INFO_SLIDER");
    ASSERT_TRUE(slider);
    slider->SetValue(1);
    stage.Run(0.2f);
    EXPECT_NE(ColourOf("CN"), (Color{1, 1, 1, 1}));
    EXPECT_EQ(ColourOf("IN"), (Color{1, 1, 1, 1}));
    // Leaving the step must take its marks off the map, while the slider's value outlasts the way
    // there and back.
    Show("TouchACountry");
    EXPECT_EQ(ColourOf("CN"), (Color{1, 1, 1, 1}));
    Show("WhoReachesIt");
    EXPECT_EQ(ContentMenu::GetSliderFromKnowMoreTab("INFO_SLIDER")->Value(), 1) << "where it was left";
}

TEST_F(CountriesOfTheWorld, AskedForACountryTheMapShowsItAfterThreeWrongOnes) {
    Show("FindTheCountry");
    auto* game = FindObject("Views")->GetBelow<FindTheCountry>();
    bool isSolved = false;
    game->onSolved.Add(stage.Owner(), [&] { isSolved = true; });
    // With a single answer the game can only ask for VA.
    game->answers = {"VA"};
    game->Begin();
    // The repeated BR doesn't count, so the three tries are BR, AR, BR. The check before each
    // selection proves that VA isn't shown too early.
    for (const char* country : {"BR", "BR", "AR", "BR"}) {  // a second click on the same one isn't another try
        EXPECT_NE(Selected(), "VA");
        Map().Select(country);
    }
    EXPECT_EQ(Selected(), "VA");
    stage.Run(4);
    // Being shown the country doesn't solve the task; the learner has to select it as well.
    EXPECT_FALSE(isSolved);
    Map().Select("VA");
    stage.Run(4);
    EXPECT_TRUE(isSolved);
    EXPECT_EQ(ColourOf("VA"), game->foundColour);
    Show("TouchACountry");
    EXPECT_EQ(ColourOf("VA"), (Color{1, 1, 1, 1}));
}

TEST_F(CountriesOfTheWorld, ComesBackToItsStepAfterItWasLeftInTheMiddle) {
    Show("PeopleAndLand");
    Map().Select("BR");
    // Only a few frames, so the scene is left while the selection may still be under way.
    stage.Frame(5);
    Open("SceneLessons");
    Open();
    EXPECT_TRUE(FindObject("Choice"));
    EXPECT_EQ(ColourOf("CN"), *ParseColor("#FFE93B"));
}

// The stage fails for each error in the log.
TEST_F(CountriesOfTheWorld, AMinuteOfClicksAndDragsAnywhereOnTheMap) {
    SeedRandom(11);
    const auto anywhere = [] { return Vec2(RandomInt(420, 1180), RandomInt(100, 640)); };
    for (int second = 0; second < 60; ++second) {
        // Twelve rounds for each of the five steps: 0, 12, 24, 36 and 48 begin them. No time
        // passes before the next click, so input also arrives during the change.
        if (second % 12 == 0) TrackManager::SelectStepById(steps[size_t(second / 12)]);
        stage.Click(anywhere());
        stage.Drag(anywhere(), anywhere(), 6);
        stage.Wheel(anywhere(), second % 2 ? -1.f : 1.f);
        stage.Run(0.7f);
    }
    Show("TouchACountry");
    // After all that, a plain click must still find its country.
    stage.Click(PixelOf("BR"));
    stage.Run(0.5f);
    EXPECT_EQ(Selected(), "BR");
}
