/*
 * Tests package records on their own, and the catalogue against a server on the stage. A Catalogue
 * test starts with volcano, rock and lava published and the catalogue opened; Sync then takes over
 * the server's list, and Load brings a package to the device. Between such calls the tests change
 * the server's files, answers and faults, and RunUntil drives the waiting. A restart is played by
 * ResetWorld and Open, with the device's files left in place.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "catalogue/packages/catalogue_stage.h"
#include "catalogue/packages/package_progress.h"
#include "engine/content/json.h"
#include "engine/platform/preferences.h"
#include "engine/platform/picture.h"
#include "engine/render/sprite.h"
#include "foundation/core/package_resources.h"
#include "foundation/core/update_scheduler.h"

using Config = RemoteObjectSetupConfig;

// ---- the record ----

TEST(PackageRecord, ReadsWhatItWrites) {
    Stage stage;
    Config record("Heart", "heart", Config::Asset, 3, "");
    // Empty entries are left out on writing: tags become body;blood, and the list of dependencies
    // that holds only "" gets no line at all.
    record.tags = {"body", "", "blood"};
    record.dependencies = {""};
    record.ChangeCreator("7", "a@b.c");
    record.isBookmarked = true;
    record.order = -2;
    const std::string text = record.CreateFileDescription();
    EXPECT_EQ(text, "packageName:heart\nprefabName:Heart\ntype:Asset\nversion:3\norder:-2\ncreatorID:7\ncreatorEmail:a@b.c\n"
                    "bookmarked:True\ntags:body;blood\npreviewImgVersion:-1\ntermsVersion:-1\nlocalFileVersion:-1\n");
    Config read(text);
    EXPECT_EQ(read.CreateFileDescription(), text);
    EXPECT_TRUE(read.dependencies.empty());

    // Each line tries one rule: a type in lower case falls back to Experience, x as a number gives
    // 0, spaces around a number are ignored but kept in a tag, versionX isn't taken for version,
    // and ownerApps keeps its empty entry.
    const Config odd("type:asset\r\nversion:x\r\ntermsVersion: 4 \ntags: one \nversionX:9\nownerApps:a;;b");
    EXPECT_EQ(odd.type, Config::Experience);
    EXPECT_EQ(odd.version, 0);
    EXPECT_EQ(odd.termsVersion, 4);
    EXPECT_EQ(odd.tags, std::vector<std::string>{" one "});
    EXPECT_EQ(odd.ownerApps, (std::vector<std::string>{"a", "", "b"}));

    record.ChangeCreator("7\nlocalFileVersion:9", "");
    EXPECT_EQ(Config(record.CreateFileDescription()).localFileVersion, -1) << "a value can't bring lines of its own";
}

TEST(PackageRecord, DescribesItselfAsJsonWhateverItsTextsHold) {
    Stage stage;
    Config record("Heart", "heart", Config::Model, 3, "");
    // Pasted in unescaped, this tag would close its string and bring a second version of 9.
    record.tags = {R"(a", "version": "9)"};
    record.ownerInstitution = "north";
    const Json json = Json::Parse(record.GetJSONDescription());
    EXPECT_EQ(json["tags"].Text(), record.tags[0]);
    EXPECT_EQ(json["institution"].Text(), "north");
    EXPECT_EQ(json["version"].Int(), 3);
    EXPECT_EQ(json.Members().back().first, "version");
    record.tags.clear();
    record.ownerInstitution.clear();
    EXPECT_EQ(record.GetJSONDescription(),
              "{\n\t\"package-id\": \"heart\",\n\t\"asset-name\": \"Heart\",\n\t\"type\": \"Model\",\n\t\"creator-id\": \"\",\n"
              "\t\"creator-email\": \"\",\n\t\"order\": \"0\",\n\t\"version\": 3\n}");
}

TEST(PackageRecord, KeepsItsFilesInItsFolders) {
    Stage stage;
    const std::string root = stage.Folder();
    Config model("", "m", Config::Model, 1, "");
    EXPECT_EQ(model.GetFilesFolder(), root + "/ModelsCatalogue/m/");
    EXPECT_EQ(model.GetZipFilePath(), root + "/ModelsCatalogue/Zips/m.zip");
    // The text of an experience goes to ExperienceCatalogue even for a Model, whose other files
    // and zip lie under ModelsCatalogue.
    EXPECT_EQ(model.GetExperienceFilePath("pt"), root + "/ExperienceCatalogue/m/m_Main_pt.txt");
    EXPECT_EQ(model.GetImagePathForExperienceImageSrc("a/b"), root + "/ModelsCatalogue/m/Images/a/b.png");
    EXPECT_EQ(model.GetAudioPathForExperienceImageSrc("../../secret"), "");
    // An id becomes part of paths, of lists split at semicolons and of records with one value a
    // line, so it may hold none of their separators. Zips would collide with the folder that holds
    // the archives.
    for (const char* id : {"", "..", "a/b", "a:b", "a;b", "a\nb", "Zips"}) EXPECT_FALSE(IsUsablePackageName(id)) << id;

    Config own("", "m", Config::Experience, 1, "/Creator/");
    EXPECT_EQ(own.GetTermsFilePath(), root + "/Creator/m_Terms.xml");
    own.ChangeObjectPackageName("n", "");
    EXPECT_TRUE(own.hasOverrideConfigFolder);
    EXPECT_EQ(own.GetDescriptionFilePath(), root + "/RemoteObjectConfigs/n_Description.txt");
}

// ---- the catalogue ----

class Catalogue : public testing::Test, protected CatalogueStage {
protected:
    Catalogue() {
        Publish("volcano", 1, "type:Experience\norder:3\ndependencies:lava;gone\n");
        WriteText(PackageFolder("volcano", 1) + "content/volcano_Main_en.txt", "old");
        PublishTerms("volcano", 1, {{"title", "Volcano"}});
        WriteBytes(PackageFolder("volcano", 1) + "ObjPrev.png", EncodePng(Picture(4, 2)));
        Publish("lava", 1, "type:Asset\nprefabName:Lava\norder:3\n");
        WriteText(PackageFolder("lava", 1) + "content/Lava.xml", R"(<object name="Lava"/>)");
        Publish("rock", 1, "type:Experience\norder:9\ndependencies:lava\n");
        WriteText(PackageFolder("rock", 1) + "content/rock_Main_en.txt", "rock");
        Open();
    }

    // "" when it was loaded, else the error.
    std::string Load(const std::string& id, std::vector<float>* progress = nullptr) {
        // The text "waiting" lets RunUntil tell when one of the first two callbacks has run. They
        // write to locals of this call, so the wait has to happen before the return.
        std::string result = "waiting";
        Package(id).LoadObject({stage.Owner(), [&] { result = ""; }},
                               {stage.Owner(), [&](const std::string& error) { result = error; }},
                               {stage.Owner(), [&](float share) { if (progress) progress->push_back(share); }});
        EXPECT_TRUE(stage.RunUntil([&] { return result != "waiting"; }));
        return result;
    }
    void Sync() { EXPECT_TRUE(CatalogueStage::Sync()); }
    std::string Ids() {
        std::string ids;
        for (const Config* each : RemoteObjectsManager::GetAllRemoteObjects()) ids += each->packageName + " ";
        return ids;
    }
};

TEST_F(Catalogue, FollowsTheServersList) {
    Sync();
    // The higher order comes first: rock with 9, then lava and volcano with 3 each, which aren't
    // in the order they were published in.
    EXPECT_EQ(Ids(), "rock lava volcano ");
    Package("volcano").SetBookmarked(true);
    const Ref<Config> volcano = &Package("volcano");
    EXPECT_EQ(volcano->GetTerm("title"), "Volcano");
    EXPECT_FALSE(volcano->GetTerm("title", "pt") == "Volcano");
    EXPECT_EQ(volcano->GetPreviewImage()->Size(), Vec2(4, 2));

    // rock leaves the server, and version 2 of volcano comes without terms and picture, so the
    // older terms have to stay in use.
    DeleteFolder(stage.Folder() + "/server/packages/rock");
    Publish("volcano", 2, "type:Experience\norder:1\n");
    Sync();
    EXPECT_EQ(Ids(), "lava volcano ");
    EXPECT_EQ(volcano->version, 2) << "whoever held the record still does";
    EXPECT_TRUE(volcano->IsBookmarked());
    EXPECT_EQ(volcano->GetTerm("title"), "Volcano") << "the newer terms are missing";
    EXPECT_EQ(ReadText(stage.Folder() + "/AllRemoteAssets.txt"), "lava:1\nvolcano:2\n");

    // ResetWorld drops the records in memory, so what follows must come from the device. The Ref
    // from above isn't used past this point; Package looks the record up anew.
    server = nullptr;  // the next start, offline
    ResetWorld();
    Open();
    EXPECT_EQ(Ids(), "lava volcano ");
    EXPECT_TRUE(Package("volcano").IsBookmarked());
    EXPECT_EQ(Package("volcano").GetTerm("title"), "Volcano");
}

TEST_F(Catalogue, KeepsWhatItHasWhenTheAnswerIsNoList) {
    Sync();
    const std::string lastTime = QelUpdatesHandler::PreferenceOf("RemoteObjectsVersion");
    for (const HttpAnswer& answer : {HttpAnswer{.body = "<html>Sign in to the school's network</html>"}, HttpAnswer{.status = 500}}) {
        server->SetAnswer("/catalogue", answer);
        // A value is put there first so that its removal can be seen; both a page sent as a
        // success and a status of 500 have to clear it.
        SetPreference(lastTime, "now");
        RemoteObjectsManager::RefreshVersionsImmediatly();
        EXPECT_TRUE(stage.RunUntil([&] { return !HasPreference(lastTime); })) << "it is tried again soon";
        EXPECT_EQ(Ids(), "rock lava volcano ");
    }
    // The first two entries have names that are refused, the line nonsense is skipped and rock
    // after it still counts. As this passes for a list, it also removes lava and volcano.
    server->SetAnswer("/catalogue", {.body = "packageName:../../x\nversion:1\n\npackageName:\n\nnonsense\npackageName:rock\nversion:1\n"});
    Sync();
    EXPECT_EQ(Ids(), "rock ");
    EXPECT_TRUE(FolderExists(stage.Folder() + "/RemoteObjectConfigs"));
}

TEST_F(Catalogue, FetchesAPackageWithWhatItNeeds) {
    Sync();
    std::vector<float> progress;
    EXPECT_EQ(Load("volcano", &progress), "");
    EXPECT_TRUE(stage.Logged("Unexpected null dependency config in dependency list, ignoring it, could lead to errors: gone"));
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_NE(std::ranges::find(progress, 2 / 3.f), progress.end());
    EXPECT_EQ(ReadText(Package("volcano").GetExperienceFilePath("en")), "old");
    EXPECT_TRUE(Package("lava").HasLatestLocalBundle());
    EXPECT_FALSE(Package("lava").loadedInMemory) << "nobody holds it any more";

    // A newer version: cut off, then continued; what is there stays whole all the time.
    Publish("volcano", 2, "type:Experience\n");
    WriteText(PackageFolder("volcano", 2) + "content/volcano_Main_en.txt", "new");
    WriteText(PackageFolder("volcano", 2) + "content/Audios/roar.wav", std::string(3'000'000, 'r'));
    Sync();
    EXPECT_FALSE(Package("volcano").HasLatestLocalBundle());
    // The fault hits the first download only: the second Load gets through without the fault being
    // taken back. Between the two the old text must still be readable, so new files may replace it
    // only after the whole archive has come.
    server->SetFault("/packages/volcano/2/volcano.zip", {HttpFault::Kind::Half, 0.6f, 1});
    EXPECT_NE(Load("volcano"), "");
    EXPECT_EQ(ReadText(Package("volcano").GetExperienceFilePath("en")), "old");
    EXPECT_EQ(Load("volcano"), "");
    EXPECT_EQ(ReadText(Package("volcano").GetExperienceFilePath("en")), "new");
    EXPECT_TRUE(Package("volcano").HasLatestLocalBundle());
}

TEST_F(Catalogue, FindsWhatIsOnTheDeviceWhenItsListIsDamaged) {
    Sync();
    const std::string lastTime = QelUpdatesHandler::PreferenceOf("RemoteObjectsVersion"), list = stage.Folder() + "/AllRemoteAssets.txt";
    const std::string whole = ReadText(list).value();
    // Restarts with the given list on the device and tells whether the preference was cleared, so
    // that the server is asked. The records are found in each case, so they can't depend on the
    // list alone.
    const auto restart = [&](const std::string& text) {
        WriteText(list, text);
        SetPreference(lastTime, "now");
        ResetWorld();
        Open();
        EXPECT_EQ(Ids(), "rock lava volcano ");
        return !HasPreference(lastTime);
    };
    EXPECT_FALSE(restart(whole));
    EXPECT_TRUE(restart("")) << "the server is asked at once";
    EXPECT_TRUE(restart("volcano:1\nro"));
}

TEST_F(Catalogue, StoresNoPageOfTheNetworkAsPictureOrTerms) {
    const HttpAnswer page{.body = "<html><body>Sign in to the school's network</body></html>"};
    server->SetAnswer("/packages/volcano/1/ObjPrev.png", page);
    server->SetAnswer("/packages/volcano/1/Terms.xml", page);
    Sync();
    EXPECT_FALSE(Package("volcano").HasPreviewImage());
    EXPECT_FALSE(Package("volcano").HasTerms());
    // The version on the server is still 1. The second Sync asks again because a refused answer
    // leaves previewImgVersion and termsVersion as they were.
    server->SetAnswer("/packages/volcano/1/ObjPrev.png", {.file = PackageFolder("volcano") + "ObjPrev.png"});
    server->SetAnswer("/packages/volcano/1/Terms.xml", {.file = PackageFolder("volcano") + "Terms.xml"});
    Sync();
    EXPECT_TRUE(Package("volcano").GetPreviewImage());
    EXPECT_EQ(Package("volcano").GetTerm("title"), "Volcano");
}

TEST_F(Catalogue, UpdatesToWhatWasAnnouncedDuringTheDownload) {
    Sync();
    EXPECT_EQ(Load("lava"), "");  // what it needs would come first
    // The delay holds only for addresses of version 1, which leaves time to publish version 2 and
    // refresh while the archive of rock is on its way.
    server->SetFault("/packages/rock/1", {HttpFault::Kind::Late, 0.3f});
    bool isDone = false;
    Package("rock").LoadObject({stage.Owner(), [&] { isDone = true; }});
    Publish("rock", 2, "type:Experience\n");
    WriteText(PackageFolder("rock", 2) + "content/rock_Main_en.txt", "newer rock");
    RemoteObjectsManager::RefreshVersionsImmediatly();
    EXPECT_TRUE(stage.RunUntil([&] { return Package("rock").version == 2; }));
    EXPECT_FALSE(isDone);
    EXPECT_TRUE(stage.RunUntil([&] { return isDone; }));
    // The load that was under way ends with version 1, which is no longer the latest, so a second
    // Load is needed for the newer text.
    EXPECT_FALSE(Package("rock").HasLatestLocalBundle());
    EXPECT_EQ(Load("rock"), "");
    EXPECT_EQ(ReadText(Package("rock").GetExperienceFilePath("en")), "newer rock");
}

TEST_F(Catalogue, RefusesABadArchiveAndTriesAgain) {
    Sync();
    server->SetAnswer("/packages/rock/1/rock.zip", {.body = "no archive"});
    EXPECT_NE(Load("rock").find("Not a zip archive"), std::string::npos);
    // A failed load gives back its claim, or the package would still count as held.
    EXPECT_EQ(Package("rock").requesters, 0);
    server->SetAnswer("/packages/rock/1/rock.zip", {.status = 404});
    EXPECT_NE(Load("rock"), "");
    EXPECT_FALSE(Package("rock").HasLocalBundle());
}

TEST_F(Catalogue, PackagesThatNeedEachOtherArriveBoth) {
    Publish("egg", 1, "type:Experience\ndependencies:hen\n");
    Publish("hen", 1, "type:Experience\ndependencies:egg\n");
    for (const char* id : {"egg", "hen"}) WriteText(PackageFolder(id, 1) + "content/a.txt", "a");
    Sync();
    EXPECT_EQ(Load("egg"), "");
    EXPECT_TRUE(Package("hen").HasLocalBundle());
}

TEST_F(Catalogue, LendsWhatItLoadsUntilTheLastHolderLetsGo) {
    Sync();
    Config& lava = Package("lava");
    int done = 0;
    for (int i = 0; i < 3; ++i) lava.LoadObject({stage.Owner(), [&] { ++done; }});
    EXPECT_TRUE(stage.RunUntil([&] { return done == 3; }));
    EXPECT_EQ(lava.requesters, 3);

    SceneObject* prefab = nullptr;
    float progress = 0;
    lava.GetPrefab({stage.Owner(), [&](SceneObject* found) { prefab = found; }}, {stage.Owner(), [&](float p) { progress = p; }});
    EXPECT_TRUE(stage.RunUntil([&] { return prefab; }));
    EXPECT_EQ(prefab->Name(), "Lava");
    EXPECT_EQ(progress, 1);
    // The path ends in the prefab's name, and the very object of the bundle comes back, not a
    // copy.
    EXPECT_EQ(ZorResources::Load<SceneObject>("Rocks/Lava"), prefab);
    EXPECT_FALSE(lava.GetResourceFromLoadedBundle<TextAsset>("Ash"));
    EXPECT_TRUE(stage.Logged("Trying to load Ash from bundle lava. It is null."));
    EXPECT_FALSE(Package("rock").GetResourceFromLoadedBundle("Rock"));

    // Three loads need three unloads: the package stays in memory after two and leaves it with the
    // third. GetPrefab took no claim of its own, so the fourth unload finds nothing and only logs.
    lava.UnloadObject();
    lava.UnloadObject();
    EXPECT_TRUE(lava.loadedInMemory);
    lava.UnloadObject();
    EXPECT_FALSE(lava.loadedInMemory);
    lava.UnloadObject();
    EXPECT_TRUE(stage.Logged("Requesting to unload an object that is not on memory"));
    bool none = false;
    lava.GetPrefab({stage.Owner(), [&](SceneObject* found) { none = !found; }});
    EXPECT_TRUE(none);
    server = nullptr;
    EXPECT_EQ(Load("lava"), "") << "it stays on the device";
}

TEST_F(Catalogue, UninstallsWhatNobodyElseNeeds) {
    Publish("ash", 1, "type:Asset\n");
    WriteText(PackageFolder("ash", 1) + "content/Ash.xml", "<object/>");
    Publish("volcano", 1, "type:Experience\ndependencies:lava;ash\n");
    Sync();
    EXPECT_EQ(Load("volcano"), "");
    EXPECT_EQ(Load("rock"), "");
    // lava stays because rock needs it too, ash goes because only volcano named it, and the
    // English text of volcano outlives its bundle.
    Package("volcano").UninstallExperience();
    EXPECT_NE(stage.Log().find("--------------- SKIP: lava"), std::string::npos);
    EXPECT_TRUE(Package("lava").HasLocalBundle());
    EXPECT_FALSE(Package("ash").HasLocalBundle());
    EXPECT_FALSE(Package("volcano").HasLocalBundle());
    EXPECT_TRUE(Package("volcano").IsExperienceTranslationAvailable("en"));

    std::string error;
    // No RunUntil follows: the uninstall itself has to report the error to the load under way.
    Package("volcano").LoadObject({}, {stage.Owner(), [&](const std::string& text) { error = text; }});
    Package("volcano").UninstallExperience();
    EXPECT_NE(error, "") << "whoever waits is told";
    EXPECT_EQ(Load("volcano"), "");
}

TEST_F(Catalogue, TellsTheServerWhoAsks) {
    const auto asked = [&] {
        RemoteObjectsManager::RefreshVersionsImmediatly();
        const std::string log = stage.Log();
        // 10 is the length of /catalogue, so this is what follows the last such address in the
        // log: the query, if there is one, and the line's end.
        return log.substr(log.rfind("/catalogue") + 10);
    };
    RemoteObjectsManager::SetInstitutionSource([]() -> std::string { return "north"; });
    // An institution alone sends nothing; it goes along only once the app has a name. CreatorApp
    // below sends nothing either, even with both other values set.
    EXPECT_EQ(asked(), "\n");
    ConfigurationHandler::appName = "Rocks & Sand";
    EXPECT_EQ(asked(), "?appName=Rocks%20%26%20Sand&institution=north\n");
    ConfigurationHandler::instance->isPreviewApp = true;
    EXPECT_EQ(asked(), "?appName=Rocks%20%26%20Sand&isPreview=true&institution=north\n");
    ConfigurationHandler::appName = "CreatorApp";
    EXPECT_EQ(asked(), "\n");
    RemoteObjectsManager::SetInstitutionSource(nullptr);
}

// ---- texts and progress ----

TEST_F(Catalogue, AddsTermsToAPackagesFile) {
    Sync();
    Config& volcano = Package("volcano");
    EXPECT_EQ(volcano.GetTerm("title"), "Volcano");
    // The title has en and gets pt, so both must be in the text. The second term tries the
    // escaping: a quote in the id, and a line break that is written as a backslash and an n.
    const std::string text = volcano.AddTranslationTermsGetFileContent({{"title", {{"pt", "Vulcão & lava"}}}, {"a\"b", {{"en", "x\ny"}}}});
    EXPECT_EQ(text, "<terms>\n  <term id=\"a&quot;b\">\n    <language type=\"en\">x\\ny</language>\n  </term>\n"
                    "  <term id=\"title\">\n    <language type=\"en\">Volcano</language>\n"
                    "    <language type=\"pt\">Vulcão &amp; lava</language>\n  </term>\n</terms>");
    EXPECT_EQ(volcano.GetTerm("title", "pt"), "Vulcão & lava");

    EXPECT_FALSE(Package("lava").GetTerm("title")) << "it never had terms";
    DeleteFile(volcano.GetTermsFilePath());
    // Makes GetTerm look at the file again. The first call then reports the loss with an empty
    // text, and a later one has no value, as termsVersion has gone back to -1.
    volcano.ReloadTranslationFiles();
    EXPECT_EQ(volcano.GetTerm("title"), "");
    EXPECT_TRUE(stage.Logged("Missing file with terms for volcano"));
    EXPECT_FALSE(volcano.GetTerm("title"));
}

TEST_F(Catalogue, AveragesTheCompletionOfAGuidedTrack) {
    Publish("volcano", 2, "type:Experience\ntags:GuidedLearning\n");
    Publish("rock", 2, "type:Experience\ntags:GuidedLearning\n");
    const auto terms = [](const std::string& ids) {
        return Concat(R"(<terms><term id="guidedExtraTrack"><language type="en">)", ids, "</language></term></terms>");
    };
    // The two tracks lead to each other, and unknown is a package nobody published. volcano must
    // be counted once, which gives (0.5 + 1 + 0) / 3 = 0.5.
    WriteText(PackageFolder("volcano", 2) + "Terms.xml", terms("rock;unknown;lava"));
    WriteText(PackageFolder("rock", 2) + "Terms.xml", terms("volcano"));
    Sync();
    struct : PackageProgress {
        float Completion(const std::string& id) override { return id == "volcano" ? 0.5f : id == "rock" ? 1 : 0; }
        void MarkAddressVisited(const std::string&) override {}
    } progress;
    SetPackageProgress(&progress);
    EXPECT_EQ(Package("volcano").GetExtraTrackRecomendations(), (std::vector<std::string>{"rock", "lava"}));
    EXPECT_FLOAT_EQ(Package("volcano").GetCompletionPercentageIfApplicable(), 0.5f);
    // SetPackageProgress keeps a plain pointer, so it has to be cleared before progress goes out
    // of scope.
    SetPackageProgress(nullptr);
}

TEST(PackagePictures, CutTheCentreToASquare) {
    Stage stage;
    Picture wide(300, 200);
    // Only columns 50 to 249 are painted, the very part the cut should keep. A cut further left or
    // right would bring unpainted columns to one of the corners checked below.
    for (int y = 0; y < 200; ++y) {
        for (int x = 50; x < 250; ++x) wide.At(x, y)[0] = 255;
    }
    const auto square = Config::LoadSquareSpriteFromFile(EncodePng(wide));
    ASSERT_TRUE(square);
    EXPECT_EQ(square->texture->Size(), Int2(512));
    EXPECT_EQ(square->pivot, Vec2(0));
    EXPECT_EQ(square->texture->Pixels().At(0, 0)[0], 255);
    EXPECT_EQ(square->texture->Pixels().At(511, 511)[0], 255);
    EXPECT_FALSE(Config::LoadSpriteFromFile({1, 2, 3}));
    EXPECT_TRUE(stage.Logged(""));
}
