/*
 * Packs small folders into bundles, opens them and checks what is found through them, what the app
 * sees and what the packer refuses. The last two tests load from a content server, which they stop
 * or let fail, to lead a BundleLoad through the cache, the server and older versions. The Stage
 * gives each test its folder and log and runs the frames in which a load moves on.
 */
#include "engine/assets/asset_bundle.h"

#include <gtest/gtest.h>

#include <atomic>
#include <map>
#include <thread>

#include "engine/assets/bundle_packer.h"
#include "engine/content/bundle_file.h"
#include "engine/core/paths.h"
#include "engine/data/template.h"
#include "engine/platform/address.h"
#include "engine/platform/picture.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"

// The templates here carry it, because the text in its note tells which root a name was found in.
struct Valve : Component {
    std::shared_ptr<TextAsset> note;
};
REGISTER_COMPONENT(Valve, FIELD(note), OPEN_TO_CONTENT);
// Registered without OPEN_TO_CONTENT, so that a bundle's template which asks for it must go
// without.
struct Secret : Component {};
REGISTER_COMPONENT(Secret);

class Bundles : public testing::Test {
protected:
    std::string Pack(const std::string& name, const std::vector<std::pair<std::string, std::string>>& files,
                     std::vector<std::string> needs = {}) {
        // The files go to made/name and the bundle beside that folder, so that it doesn't become
        // part of itself.
        const std::string folder = stage.Folder() + "/made/" + name, path = folder + ".bundle";
        for (const auto& [file, text] : files) WriteText(folder + "/" + file, text);
        EXPECT_TRUE(WriteBundle(folder, path, IndexOfFolder(folder, std::move(needs))));
        return path;
    }
    // Takes and returns the load by value, so that one made in the call can be finished and asked
    // in a single expression. The first IsDone() falls into the frame that made it and must say
    // no; after that, each check by RunUntil() moves the load on.
    BundleLoad Finish(BundleLoad load) {
        EXPECT_FALSE(load.IsDone()) << "never within the frame that began it";
        EXPECT_TRUE(stage.RunUntil([&] { return load.IsDone(); }));
        return load;
    }

    Stage stage;
};

TEST_F(Bundles, FilesFindEachOtherAndTheAppFindsThemThroughTheBundleOnly) {
    // The app, heart and other each have a Notes/valve of their own, so the text shows whose was
    // taken. Notes/own is the app's alone: heart's files may use it, but heart itself doesn't find
    // it.
    stage.AddResource("Notes/valve.txt", "the app's");
    stage.AddResource("Notes/own.txt", "the app's own");
    const auto heart = AssetBundle::Open(Pack("heart", {{"Heart.xml", R"(<object name="Heart"><object use="Parts/Valve"/><Valve note="Notes/own"/></object>)"},
                                                        {"Parts/Valve.xml", R"(<object name="Valve"><Valve note="Notes/valve"/></object>)"},
                                                        {"Notes/valve.txt", "the heart's"}}));
    const auto other = AssetBundle::Open(Pack("other", {{"Notes/valve.txt", "another's"}}));
    ASSERT_TRUE(heart && other);
    EXPECT_FALSE(FindTemplate("Heart"));
    EXPECT_EQ(FindAsset<TextAsset>("Notes/valve")->text, "the app's");
    EXPECT_EQ(heart->Find<TextAsset>("valve")->text, "the heart's");
    // Both names lead to the same full name and so to one shared asset, not to two with equal
    // text.
    EXPECT_EQ(heart->Find<TextAsset>("valve"), heart->Find<TextAsset>("Notes/valve"));
    EXPECT_EQ(other->Find<TextAsset>("valve")->text, "another's");
    EXPECT_FALSE(heart->Find<TextAsset>("own")) << "only what it holds itself";
    EXPECT_FALSE(heart->FindTemplate("../Heart"));

    // The copy has two notes. Heart itself uses Notes/own, which only the app has; its child comes
    // from Parts/Valve.xml and uses Notes/valve, where the bundle's file goes before the app's.
    SceneObject* copy = heart->FindTemplate("Heart")->Copy();
    EXPECT_EQ(copy->Get<Valve>()->note->text, "the app's own");
    const auto note = copy->Child("Valve")->Get<Valve>()->note;
    EXPECT_EQ(note->text, "the heart's");

    // The copy stays in the scene. The pointer in note keeps the asset's object, so it can still
    // be asked whether it is loaded, and the app's own note must not be touched.
    heart->Unload();
    EXPECT_FALSE(note->IsLoaded()) << "also for what is in the scene";
    EXPECT_FALSE(heart->FindTemplate("Heart"));
    EXPECT_TRUE(copy->Get<Valve>()->note->IsLoaded());
}

TEST_F(Bundles, ReachOnlyWhatIsOpenToContent) {
    const auto bundle = AssetBundle::Open(Pack("bad", {{"Bad.xml", R"(<object name="Bad"><Secret/><Valve/></object>)"}}));
    // A component that is refused costs only itself: the template is still made, with its Valve.
    SceneObject* bad = bundle->FindTemplate("Bad");
    ASSERT_TRUE(bad);
    EXPECT_TRUE(stage.Logged("bad.bundle/Bad.xml:1: Secret isn't open to content"));
    EXPECT_FALSE(bad->Get<Secret>());
    EXPECT_TRUE(bad->Get<Valve>());
}

TEST_F(Bundles, HaveScenesThatNeverHideTheApps) {
    stage.AddResource("scenes/Home.xml", R"(<scene><object name="AppHome"/></scene>)");
    const auto bundle = AssetBundle::Open(Pack("trip", {{"scenes/Home.xml", R"(<scene><object name="OtherHome"/></scene>)"},
                                                        {"scenes/Trip.xml", R"(<scene><object name="Boat" use="Boat"/></scene>)"},
                                                        {"Boat.xml", "<object><Valve/></object>"}}));
    // The bundle lists its Home although the app has one too. LoadScene("Home") must still give
    // the app's, which the name of the object in it tells.
    EXPECT_EQ(bundle->SceneNames(), (std::vector<std::string>{"Home", "Trip"}));
    LoadScene("Trip");
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Trip"; }));
    // The scene uses Boat by name, and only the bundle has such a template, so its scenes find
    // their files as its templates do.
    EXPECT_TRUE(FindObject("Boat")->Get<Valve>());
    LoadScene("Home");
    EXPECT_TRUE(stage.RunUntil([] { return FindObject("AppHome"); }));
}

TEST_F(Bundles, SayWhatIsWrongWithAFile) {
    WriteText(stage.Folder() + "/text", "no archive");
    const std::string plain = stage.Folder() + "/plain.zip";
    WriteText(stage.Folder() + "/plain/a.txt", "a");
    WriteZip(stage.Folder() + "/plain", plain);
    // One file that is no archive, one archive that WriteZip() made without an index, and one path
    // with nothing there. Only a piece of each message is compared, so its other words may change.
    for (const auto& [path, reason] : {std::pair{stage.Folder() + "/text", "Not a zip archive"}, {plain, "without index"},
                                       {stage.Folder() + "/none", "No such file"}}) {
        std::string error;
        EXPECT_FALSE(AssetBundle::Open(path, &error));
        EXPECT_NE(error.find(reason), error.npos) << error;
    }
}

// Files that tell which thread read them.
class WatchedRoot final : public ResourceRoot {
public:
    std::map<std::string, std::string> files;
    // Atomic, because Read() may run in several threads at once, and mutable, because it is const.
    mutable std::atomic<int> readByMain = 0;

    bool Has(const std::string& path) const override { return files.contains(path); }
    std::optional<std::string> Read(const std::string& path) const override {
        // Adds 1 if the thread that made this root is reading, otherwise 0.
        readByMain += std::this_thread::get_id() == main_;
        // Throws for a path that isn't there, so Has() must be asked first.
        return files.at(path);
    }
    std::vector<std::string> List(const std::string&) const override { return {}; }

private:
    const std::thread::id main_ = std::this_thread::get_id();
};

TEST_F(Bundles, WhatATemplateUsesIsReadBesideTheFrames) {
    const auto root = std::make_shared<WatchedRoot>();
    root->isContent = true;
    // A chain of needs: Room uses Wall and the material paper, Wall a note and the material
    // broken, and each material a picture. All of it has to come in with the one request for Room,
    // without a read by the main thread.
    root->files = {{"Room.xml", R"(<object><object use="Wall"/><MeshRenderer mesh="shapes/box" material="paper"/></object>)"},
                   {"Wall.xml", R"(<object name="Wall"><Valve note="note"/><MeshRenderer material="broken"/></object>)"},
                   {"note.txt", "note"},
                   {"paper.xml", R"(<Material shader="Diffuse" _Color="#FF0000" _MainTex="pattern"/>)"},
                   {"broken.xml", R"(<Material shader="Diffuse" _MainTex="damaged"/>)"},
                   {"pattern.png", AsText(EncodePng(Picture(2, 2)))},
                   {"damaged.png", "no picture"}};
    AddResourceRoot(root);
    // Room and the names in it are looked up in this root only while the scope lasts, so it has to
    // stay until the template is copied.
    const PackageScope scope(root);
    const auto request = RequestAsset(typeid(Template), "Room");
    EXPECT_TRUE(stage.RunUntil([&] { return IsFinished(*request); }));
    TakeAsset(*request);
    SceneObject* room = FindTemplate("Room")->Copy();
    EXPECT_TRUE(room->Get<MeshRenderer>()->SharedMaterial()->GetTexture());
    EXPECT_EQ(room->Child("Wall")->Get<Valve>()->note->text, "note");
    EXPECT_EQ(root->readByMain, 0);
    // A picture that can't be read mustn't hold up the request; it finishes all the same and
    // leaves a message.
    EXPECT_TRUE(stage.Logged("damaged.png"));
    // Logged() takes the message it finds out of the log, or this would never end. So the rest of
    // the expected messages about the picture are cleared away.
    while (stage.Logged("damaged")) {}
    RemoveResourceRoot(root);
}

TEST_F(Bundles, ArePackedOnlyWhenAllIsWell) {
    const std::string folder = stage.Folder() + "/work", file = stage.Folder() + "/work.bundle";
    // Gives all problems as one text, a line for each. An empty text means that there was nothing
    // to object to.
    const auto pack = [&](const std::vector<std::string>& needs = {}) {
        std::string all;
        for (const DataProblem& problem : PackBundle(folder, file, needs)) all += problem.ToText() + "\n";
        return all;
    };
    EXPECT_EQ(pack(), folder + ": there is no such folder\n");
    WriteText(folder + "/Notes/a.txt", "a");
    // The line break puts the Valve on the second line, so that the messages further down can be
    // checked for the right line number.
    WriteText(folder + "/Good.xml", "<object>\n<Valve note=\"Notes/a\"/></object>");
    EXPECT_EQ(pack(), "");
    EXPECT_TRUE(AssetBundle::Open(file)->FindTemplate("Good"));

    // Nothing in the folder is called Shared/b and no needed bundle is given, so this is a problem
    // now. The same file passes at the end, when pack() gets a bundle that holds it.
    WriteText(folder + "/Good.xml", "<object>\n<Valve note=\"Shared/b\"/></object>");
    WriteText(folder + "/Bad.xml", "<object>\n<Secret/>\n<object use=\"Nothing\"/></object>");
    WriteText(folder + "/photo.png", "no picture");
    WriteText(folder + "/plan.blend", "");
    // One run has to report the faults of all four files, not just the first that it meets.
    const std::string problems = pack();
    for (const char* text : {"Good.xml:2: note is \"Shared/b\"", "Bad.xml:2: Secret isn't open to content", "Bad.xml:3: there is no template",
                             "photo.png", "plan.blend: nothing in the app reads"}) {
        EXPECT_NE(problems.find(text), problems.npos) << text << "\n" << problems;
    }
    for (const char* name : {"/Bad.xml", "/photo.png", "/plan.blend"}) DeleteFile(folder + name);
    EXPECT_EQ(pack({Pack("shared", {{"Shared/b.txt", "b"}})}), "");
}

TEST_F(Bundles, ComeFromAServerOnceAndThenWithoutIt) {
    const std::string folder = stage.Folder() + "/server";
    WriteText(folder + "/packages/body/4/content/Skin.txt", "skin");
    // Version 1 of heart depends on body, whose Skin its template uses; heart has no such file
    // itself.
    WriteText(folder + "/packages/heart/1/description.txt", "dependencies:body\n");
    WriteText(folder + "/packages/heart/1/content/Heart.xml", R"(<object><Valve note="Skin"/></object>)");
    WriteText(folder + "/packages/heart/2/content/Heart.xml", R"(<object name="New"/>)");
    auto server = std::make_unique<ContentServer>(folder);
    // Keeps the first server's address as text, so the same addresses can be asked for after that
    // server is gone.
    const auto address = [start = server->Address() + "/packages/"](const std::string& name, int version) {
        return Concat(start, name, "/", version, "/Windows/", name);
    };

    server->SetFault("/packages/heart/", {HttpFault::Kind::Wrong, 503, 1});
    // No heart is in the cache yet, so there is no older one to turn to and the refusal ends the
    // load with an error.
    const BundleLoad refused = Finish({address("heart", 1), 1});
    EXPECT_FALSE(refused.Bundle());
    EXPECT_NE(refused.Error(), "");

    // body has to come first: a bundle's needs are looked for in the cache alone, and one that is
    // missing there is left out with a warning.
    EXPECT_TRUE(Finish({address("body", 4), 4}).Bundle());
    EXPECT_TRUE(Finish({address("heart", 1), 1}).Bundle());
    // It ends in "heart" and has version 1 as well, so it lands in the same cache folder. The hash
    // of the address in the file's name keeps the two apart.
    const std::string other = server->Address() + "/elsewhere/heart";
    server->SetAnswer("/elsewhere/heart", {.file = Pack("elsewhere", {{"Else.xml", "<object/>"}})});
    EXPECT_TRUE(Finish({other, 1}).Bundle()->FindTemplate("Else")) << "the same name and version from another place";
    server = nullptr;

    const auto heart = Finish({address("heart", 1), 1}).Bundle();
    ASSERT_TRUE(heart);
    EXPECT_EQ(heart->FindTemplate("Heart")->Get<Valve>()->note->text, "skin") << "from the bundle that it needs";
    EXPECT_TRUE(IsBundleCached(address("heart", 1), 1));
    EXPECT_FALSE(IsBundleCached(address("heart", 2), 2));

    server = std::make_unique<ContentServer>(folder);
    // Built from the new server's address, which needn't be the one that address() remembers.
    const std::string newer = Concat(server->Address(), "/packages/heart/2/Windows/heart");
    EXPECT_EQ(Finish({newer, 2}).Bundle()->FindTemplate("Heart")->Name(), "New");
    // Takes the whole folder of that name, whatever addresses its files came from; body has a
    // folder of its own.
    RemoveCachedBundles("heart");
    EXPECT_FALSE(IsBundleCached(newer, 2));
    EXPECT_TRUE(IsBundleCached(address("body", 4), 4));
    ClearBundleCache();
    EXPECT_FALSE(IsBundleCached(address("body", 4), 4));
}

TEST_F(Bundles, OlderOrDamagedOnesServeUntilTheServerGivesBetter) {
    // Accents and a blank can't stand in an address as they are, so this shows that the cache goes
    // back from the escaped name to the plain one.
    const std::string folder = stage.Folder() + "/server", name = "Coração azul";
    for (const char* version : {"1", "2"}) {
        WriteText(Concat(folder, "/packages/", name, "/", version, "/content/Heart.xml"), Concat("<object name=\"", version, "\"/>"));
    }
    ContentServer server(folder);
    const auto load = [&](int version) {
        const std::string id = EscapeUrl(name);
        return Finish({Concat(server.Address(), "/packages/", id, "/", version, "/Windows/", id), version});
    };
    // Gives the error where there is no bundle, so that a failed comparison shows the reason.
    const auto shown = [](const BundleLoad& load) { return load.Bundle() ? load.Bundle()->FindTemplate("Heart")->Name() : load.Error(); };
    EXPECT_EQ(shown(load(1)), "1");

    server.SetFault("/packages", {HttpFault::Kind::Wrong, 503});
    // Version 2 was never fetched and the server refuses it. Version 1 lies beside its path with
    // the same source, so NewestVersionBeside() finds it.
    const BundleLoad older = load(2);
    EXPECT_EQ(shown(older), "1") << "the newest one on the device";
    EXPECT_EQ(older.Version(), 1);

    const std::string cache = stage.Folder() + "/BundleCache/" + name;
    ASSERT_EQ(ListFiles(cache).size(), 1u) << "under the plain name, where those look who need it";
    const std::string file = cache + "/" + ListFiles(cache)[0];
    std::string bytes = *ReadText(file);
    // XOR with a value other than 0 changes the byte whatever it was.
    bytes[bytes.find("Heart.xml") + 12] ^= 0x55;  // its content; the list of entries at the end stays good
    WriteText(file, bytes);
    // The damaged file is deleted, the fetch that follows is refused, and no older version is
    // left, so this load must fail.
    EXPECT_FALSE(load(1).Bundle());
    server.ClearFaults();
    // The load before deleted the file, so the damaged bytes are put back. Now the server answers,
    // and the same path through GoOn() ends with a good copy.
    WriteText(file, bytes);
    EXPECT_EQ(shown(load(1)), "1");
    EXPECT_EQ(shown(load(2)), "2");
}
