#include <gtest/gtest.h>

#include "accounts/progress/achievements.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"
#include "engine/core/world.h"
#include "engine/data/scene_library.h"
#include "engine/platform/picture.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/dialogs.h"
#include "lesson_scene/notebook/drawing_panel.h"
#include "lesson_scene/notebook/step_notes.h"

// The whole road as a learner goes it, with the app's own scenes and settings and a real content server.
class Road : public testing::Test {
protected:
    Road() {
        Publish("Steam", "type:Asset\nprefabName:Steam\n");
        WriteText(Folder("Steam") + "content/Steam.xml", R"(<object name="Steam"/>)");
        Publish("Kettle", "type:Experience\ntags:space\norder:5\nownerApps:Vossara\ndependencies:Steam\n");
        WriteText(Folder("Kettle") + "content/Kettle_Main_en.txt",
                  "[Lesson | id = Kettle]\n[Step | id = one]\n[Text]\nIt gets warm.\n[End]\n[Step | id = two]\n[Text]\nIt boils.\n[End]\n[End]\n");
        WriteText(Folder("Kettle") + "content/Audios/whistle.wav", std::string(400'000, 'w'));
        WriteText(Folder("Kettle") + "Terms.xml", R"(<terms><term id="title"><language type="en">The kettle</language></term></terms>)");
        for (const char* id : {"Steam", "Kettle"}) WriteBytes(Folder(id) + "ObjPrev.png", EncodePng(Picture(16, 10)));
        WriteText(stage.Folder() + "/server/configuration.txt", "version:1\n");
        CopyPath(DataFolder() + "/feeds", stage.Folder() + "/server/feeds", true);
        WriteText(stage.Folder() + "/server/feeds/weekly.txt", "");
        const std::string settings = *ReadText(DataFolder() + "/BaseFallbackConfigFile.txt");
        for (const std::string_view line : Split(settings, '\n')) {
            const size_t colon = line.find(':'), address = line.find("http://localhost:8390");
            if (address == line.npos || line.starts_with("//")) continue;
            const std::string key = "VOSSARA_" + std::string(line.substr(0, colon));
            setenv(key.c_str(), (server->Address() + std::string(line.substr(address + 21))).c_str(), 1);
            settingsMade.push_back(key);
        }
        ReadBuildScenes();
    }
    ~Road() override {
        for (const std::string& key : settingsMade) unsetenv(key.c_str());
        QelTranslator::ForgetForTests();
        EditionMenuManager::lastTagShown.clear();
    }

    std::string Folder(const std::string& id) { return Concat(stage.Folder(), "/server/packages/", id, "/1/"); }
    void Publish(const std::string& id, const std::string& description) { WriteText(Folder(id) + "description.txt", description); }

    void StartApp() {
        ConfigurationHandler::currConfigVersion = -1;
        ConfigurationHandler::hasRemote = false;
        QelTranslator::ForgetForTests();
        QelTranslator::Initialize();
        QelTranslator::language = "en";
        LoadScene(0);
    }
    // Names on the way to an object that is seen, from anywhere: "Shelf/Card/Open".
    static SceneObject* Find(const std::string& path) {
        SceneObject* found = nullptr;
        for (const std::string_view name : Split(path, '/')) {
            found = found ? found->Find(name) : FindObject(name);
            if (!found) return nullptr;
        }
        return found;
    }
    bool Sees(const std::string& path) {
        return stage.RunUntil([&] { return Find(path) && !FindObject("LoadingScreen"); });
    }
    void Click(const std::string& path) {
        if (way == Way::Keyboard) return Enter(path);
        ASSERT_TRUE(Sees(path)) << path << "\n" << stage.Log();
        stage.Frame(3);
        const Vec2 place = Find(path)->transform->As<RectTransform>()->WorldRect().Center();
        way == Way::Touch ? stage.EndTouch(stage.StartTouch(place)) : stage.Click(place);
        stage.Frame(3);
    }

    // By keyboard: moves the focus on until it is there.
    void TabTo(const std::string& path) {
        ASSERT_TRUE(Sees(path)) << path << "\n" << stage.Log();
        const auto hasFocus = [&] { return FocusedObject() && FocusedObject()->Path().ends_with("/" + path); };
        for (int i = 0; i < 60 && !hasFocus(); ++i) stage.PressKey(Key::Tab);
        ASSERT_TRUE(hasFocus()) << path;
    }
    void Enter(const std::string& path) {
        TabTo(path);
        stage.PressKey(Key::Enter);
        stage.Run(0.5f);
    }

    // Said when the first scene lasts two seconds.
    void ForgetAttribution() { stage.Logged("NOT IMPLEMENTED, NEED TO RESTORE AppleSearchAttributionCaller"); }

    void WalkByKeyboard(Int2 screen);

    enum class Way { Mouse, Touch, Keyboard } way = Way::Mouse;  // how Click() presses things

    Stage stage;
    std::unique_ptr<ContentServer> server = std::make_unique<ContentServer>(stage.Folder() + "/server");
    std::vector<std::string> settingsMade;
};

TEST_F(Road, LeadsFromTheFirstStartIntoALessonAndBackAlsoOffline) {
    StartApp();
    Click("Tour/Skip");
    Click("Shelf/Card/Download");
    auto& kettle = *RemoteObjectsManager::GetRemoteObjectConfig("Kettle");
    EXPECT_TRUE(stage.RunUntil([&] { return kettle.loadedInMemory; }));
    EXPECT_TRUE(RemoteObjectsManager::GetRemoteObjectConfig("Steam")->HasLatestLocalBundle());

    Click("Shelf/Card/Open");
    Click("InitialLessonPanel/Buttons/Start");
    Click("QelLesson/Head/Home");
    Click("ShortYesNoDialogue/Buttons/Yes");
    ASSERT_TRUE(Sees("Shelf/Card/Progress"));
    EXPECT_EQ(Find("Shelf/Card/Progress/Percent")->Get<Label>()->Text(), "50%");
    EXPECT_EQ(Find("Shelf/Card/Open/Caption")->Get<Label>()->Text(), "Continue");

    ForgetAttribution();
    EXPECT_FALSE(stage.Logged("")) << stage.Log();

    ResetWorld();  // the next start, without a server
    server = nullptr;
    StartApp();
    ASSERT_TRUE(Sees("Shelf/Card/Progress")) << "the tour comes once only";
    EXPECT_EQ(Find("Shelf/Card/Texts/Title")->Get<RichLabel>()->Text(), "The kettle");
    Click("Shelf/Card/Open");
    EXPECT_TRUE(Sees("InitialLessonPanel/Buttons/Start"));
    while (stage.Logged("")) {}  // that nobody answers
}

// Through the tour, a download, a drawing, a note and the last step.
void Road::WalkByKeyboard(Int2 screen) {
    stage.SetScreen(screen);
    StartApp();
    for (const char* button : {"Next", "Next", "Next", "Start"}) Enter(Concat("Tour/", button));
    Enter("Shelf/Card/Download");
    Enter("Shelf/Card/Open");
    Enter("InitialLessonPanel/Card/Buttons/Start");

    Enter("Tools/Draw");
    TabTo("QelMCAnnotationPanel/Pen");
    for (const Key key : {Key::Enter, Key::Right, Key::Up, Key::Enter}) stage.PressKey(key);
    EXPECT_EQ(FindComponent<QelAnnotationHandler>()->drawnObjects.size(), 1u);
    Enter("Keep/Close");

    Enter("StepNavigation/Notes");
    TabTo("Foot/New");
    stage.Type("It whistles");
    Enter("Add/AddText");
    EXPECT_EQ(FindComponent<QelStepNotesTextHandler>()->text->Text(), "It whistles");
    Enter("Head/Close");

    Enter("Buttons/Next");
    Enter("Buttons/Done");
    Enter("ShortYesNoDialogue/Panel/Buttons/Yes");
    ASSERT_TRUE(Sees("Shelf/Card/Progress"));
    EXPECT_EQ(Find("Shelf/Card/Progress/Percent")->Get<Label>()->Text(), "100%");
    ForgetAttribution();
}
TEST_F(Road, IsWalkedByKeyboardAlone) { WalkByKeyboard({1280, 720}); }
TEST_F(Road, IsWalkedByKeyboardAloneOnAPhone) { WalkByKeyboard({1080, 2160}); }

TEST_F(Road, LeadsIntoASceneLessonAndBackToTheEditionsHome) {
    const std::pair<std::string, Way> visits[] = {{"Quenarim", Way::Mouse}, {"TalveroVossara", Way::Touch}, {"Quenarim", Way::Keyboard}};
    for (const auto& [edition, by] : visits) {
        SCOPED_TRACE(int(by));
        ResetWorld();
        way = by;
        setenv("VOSSARA_edition", edition.c_str(), 1);
        StartApp();
        if (by == Way::Mouse) Click("Tour/Skip");  // the tour comes once only
        ASSERT_TRUE(Sees("Actions/Scenes")) << edition;
        const std::string home = ActiveSceneName();
        Click("Actions/Scenes");
        Click(by == Way::Keyboard ? "InsideTheEarthPanel/Card" : "InsideTheEarthPanel/Play");
        Click("NavigationBar/NextButton");
        EXPECT_TRUE(Sees("NavigationBar/PrevButton"));
        Click("TopLogo");
        Click("SectionMainIndex");
        EXPECT_TRUE(Sees("Actions/Scenes"));
        EXPECT_EQ(ActiveSceneName(), home);
    }
    unsetenv("VOSSARA_edition");
    while (stage.Logged("")) {}
}

// Whatever the server does: what was there stays, the learner is told, and the next try works.
TEST_F(Road, GoesOnAfterEveryFaultOfTheServer) {
    StartApp();
    Click("Tour/Skip");
    ASSERT_TRUE(Sees("Shelf/Card/Download"));
    const struct {
        HttpFault fault;
        bool fails;
    } faults[] = {
        {{HttpFault::Kind::Wrong, 500, 1}, true},
        {{HttpFault::Kind::Half, 0.5f, 1}, true},
        {{HttpFault::Kind::Half, 0, 1}, true},
        {{HttpFault::Kind::Late, 0.3f, 1}, false},
    };
    auto& kettle = *RemoteObjectsManager::GetRemoteObjectConfig("Kettle");
    for (const auto& [fault, fails] : faults) {
        server->SetFault("/packages/Kettle/1/Kettle.zip", fault);
        Click("Shelf/Card/Download");
        if (fails) {
            ASSERT_TRUE(Sees("ShortSimpleErrorMessage"));
            EXPECT_EQ(FindComponent<QelUIMessageHandler>()->title->Text(), "Could not finish download");
            FindComponent<QelUIMessageHandler>()->mainButton->Click();
            EXPECT_TRUE(Sees("Shelf/Card/Download"));
            Click("Shelf/Card/Download");
        }
        EXPECT_TRUE(Sees("Shelf/Card/Open")) << int(fault.kind);
        if (&fault != &faults[3].fault) kettle.UninstallExperience();
        PackageCardsChanged()(nullptr);
    }
    server->SetAnswer("/catalogue", {.body = "<html>Sign in first</html>"});
    RemoteObjectsManager::RefreshVersionsImmediatly();
    EXPECT_TRUE(stage.RunUntil([&] { return stage.Logged("the answer is no list of packages"); }));
    EXPECT_TRUE(Sees("Shelf/Card/Open"));
    while (stage.Logged("")) {}
}
