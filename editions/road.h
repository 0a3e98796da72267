/*
 * Fixture that plays the app's own scenes against content published into a temporary server
 * folder. The constructor writes two packages, the feeds and a configuration, then points the
 * app's settings at the test server through environment variables. A test calls StartApp() and
 * moves on by object paths: Find() looks at once, Sees() waits, and Click() presses by mouse,
 * touch or keyboard. The destructor takes back the variables and static state that would reach the
 * next test.
 */
#pragma once
#include <gtest/gtest.h>

#include <cstdlib>

#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/home_screen.h"
#include "engine/core/world.h"
#include "engine/data/scene_library.h"
#include "engine/platform/picture.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"

// The whole road as a learner goes it, with the app's own scenes and settings and a real content server.
class Road : public testing::Test {
protected:
    Road() {
        Publish("Steam", "type:Asset\nprefabName:Steam\n");
        WriteText(Folder("Steam") + "content/Steam.xml", R"(<object name="Steam"/>)");
        // The kettle depends on "Steam", so opening it involves a second package.
        Publish("Kettle", "type:Experience\ntags:space\norder:5\nownerApps:Vossara\ndependencies:Steam\n");
        WriteText(Folder("Kettle") + "content/Kettle_Main_en.txt",
                  "[Lesson | id = Kettle]\n[Step | id = one]\n[Text]\nIt gets warm.\n[End]\n[Step | id = two]\n[Text]\nIt boils.\n[End]\n[End]\n");
        // Filler of 400,000 bytes, not a real recording.
        WriteText(Folder("Kettle") + "content/Audios/whistle.wav", std::string(400'000, 'w'));
        WriteText(Folder("Kettle") + "Terms.xml", R"(<terms><term id="title"><language type="en">The kettle</language></term></terms>)");
        for (const char* id : {"Steam", "Kettle"}) WriteBytes(Folder(id) + "ObjPrev.png", EncodePng(Picture(16, 10)));
        WriteText(stage.Folder() + "/server/configuration.txt", "version:1\n");
        CopyPath(DataFolder() + "/feeds", stage.Folder() + "/server/feeds", true);
        WriteText(stage.Folder() + "/server/feeds/weekly.txt", "");
        // Dereferenced without a test: the settings file has to exist in the data folder.
        const std::string settings = *ReadText(DataFolder() + "/BaseFallbackConfigFile.txt");
        for (const std::string_view line : Split(settings, '\n')) {
            // The first colon ends the key; the one within the address comes later. Lines without
            // the local address, and those commented out, are passed over.
            const size_t colon = line.find(':'), address = line.find("http://localhost:8390");
            if (address == line.npos || line.starts_with("//")) continue;
            const std::string key = "VOSSARA_" + std::string(line.substr(0, colon));
            // 21 is the length of the address searched for above, so only the path behind it is
            // kept and put after the server's own address.
            setenv(key.c_str(), (server->Address() + std::string(line.substr(address + 21))).c_str(), 1);
            settingsMade.push_back(key);
        }
        ReadBuildScenes();
    }
    ~Road() override {
        // The environment belongs to the process, so a variable left here would send later tests
        // to a server that is gone.
        for (const std::string& key : settingsMade) unsetenv(key.c_str());
        QelTranslator::ForgetForTests();
        EditionMenuManager::lastTagShown.clear();
    }

    // The path ends in a slash, so callers append file names directly. "Kettle" leads to
    // "/server/packages/Kettle/1/" within the stage's folder.
    std::string Folder(const std::string& id) { return Concat(stage.Folder(), "/server/packages/", id, "/1/"); }
    void Publish(const std::string& id, const std::string& description) { WriteText(Folder(id) + "description.txt", description); }

    void StartApp() {
        // These values are static and would survive from an earlier start, so a second StartApp()
        // in one test begins like the first.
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
            // Only the first name is sought everywhere; each further one is sought beneath the
            // object found before it.
            found = found ? found->Find(name) : FindObject(name);
            if (!found) return nullptr;
        }
        return found;
    }
    bool Sees(const std::string& path) {
        // An object may already exist behind the loading screen, so that has to be gone as well.
        return stage.RunUntil([&] { return Find(path) && !FindObject("LoadingScreen"); });
    }
    void Click(const std::string& path) {
        if (way == Way::Keyboard) return Enter(path);
        // A failed ASSERT leaves only this function, not the test that called it.
        ASSERT_TRUE(Sees(path)) << path << "\n" << stage.Log();
        // Gives an object that has just appeared a few frames before its centre is measured.
        stage.Frame(3);
        const Vec2 place = Find(path)->transform->As<RectTransform>()->WorldRect().Center();
        way == Way::Touch ? stage.EndTouch(stage.StartTouch(place)) : stage.Click(place);
        stage.Frame(3);
    }

    // By keyboard: moves the focus on until it is there.
    void TabTo(const std::string& path) {
        ASSERT_TRUE(Sees(path)) << path << "\n" << stage.Log();
        // The slash in front makes whole names match: "Panel/Name" doesn't accept
        // "OtherPanel/Name".
        const auto hasFocus = [&] { return FocusedObject() && FocusedObject()->Path().ends_with("/" + path); };
        // The limit of 60 presses ends the search when the focus goes round without reaching the
        // object; the check below then fails.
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

    enum class Way { Mouse, Touch, Keyboard } way = Way::Mouse;  // how Click() presses things

    // The order matters: the server is given the stage's folder when it is made, and members are
    // destroyed in reverse, so it goes before the stage.
    Stage stage;
    std::unique_ptr<ContentServer> server = std::make_unique<ContentServer>(stage.Folder() + "/server");
    std::vector<std::string> settingsMade;
};
