/*
 * Runs the older bundle list, and at the end the bundle registry, against a content server that
 * reads from the test's own folder. Publish puts bundles there, Open starts a manager as the app
 * would, and the tests then wait until a flag, a queue or a result shows that the work is done.
 * The device's files stay between two calls of Open within a test, so a second call acts as a
 * restart that finds the stored list and the downloads. Some tests depend on this, as the download
 * queue is made at the start.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "catalogue/bundles/asset_bundle_registry.h"
#include "catalogue/bundles/bundle_manager.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"

namespace {

// The server is declared after the stage because it needs the stage's folder, and so it also goes
// before it.
struct OlderBundles : testing::Test {
    Stage stage;
    std::unique_ptr<ContentServer> server = std::make_unique<ContentServer>(stage.Folder() + "/server");
    std::vector<std::string> told;

    // Terms loaded from a bundle would otherwise be found by the next test.
    ~OlderBundles() override { QelTranslator::ForgetForTests(); }

    // Publishing the same id and version twice writes the description anew and adds a second file
    // beside the first. Without a text the file holds an object named after both, for instance
    // "Heart4".
    void Publish(const std::string& id, int version, const std::string& description, const std::string& file = "Thing.xml",
                 const std::string& text = "") {
        const std::string folder = Concat(stage.Folder(), "/server/bundles/", id, "/", version);
        WriteText(folder + "/bundle.xml", description);
        WriteText(folder + "/content/" + file, text.empty() ? Concat("<object name=\"", id, version, "\"/>") : text);
    }

    // As at the start of the app.
    QelMCBundleManager* Open(const std::string& shippedList = "<bundles v='0'><remoteFileURL>list.xml</remoteFileURL></bundles>") {
        // The former manager has to be gone at once, because a new one destroys its own object as
        // long as an instance is set.
        if (QelMCBundleManager::instance) QelMCBundleManager::instance->object->DestroyNow();
        // The default list has version 0, so a server list of version 1 or more counts as newer.
        stage.AddResource("QelMCBundles.xml", shippedList);
        // A static, which would keep its value from an earlier Open or test.
        ConfigurationHandler::currConfigVersion = -1;
        stage.AddResource("Config.txt", Concat("version:1\nTargetFPS:60\nminutesBetweenServerChecks:60\nbundlesURL:", server->Address(), "/bundles/\nbundleVersionsURL:",
                                               server->Address(), "\n"));
        stage.Load(R"(<object name="App"><ConfigurationHandler configFile="Config"/><QelSceneManager loadingScreenWarmup="0"/></object>)");
        return stage.Load<QelMCBundleManager>("<object name='Bundles'><QelMCBundleManager/></object>");
    }
    // The id must be in the list, since an unknown one gives a null pointer here.
    QelMCBundle& Bundle(const std::string& id) { return *QelMCBundleManager::GetAssetBundleDescription(id); }
    bool WaitFor(const std::function<bool()>& done) { return stage.RunUntil(done); }
    // The flag stays true once set, so a test that waits for a second list has to clear it first.
    bool ListArrives() {
        return WaitFor([] { return QelMCBundleManager::instance->updateIsLoaded; });
    }
    // Waits for either outcome and gives "done" or the reason of the failure.
    std::string Load(const std::string& id, std::vector<float>* progress = nullptr) {
        std::string result;
        QelMCBundleManager::LoadBundle(
            id, {stage.Owner(), [&](const std::string& reason) { result = reason; }}, {stage.Owner(), [&] { result = "done"; }},
            {stage.Owner(), [&](float share) { if (progress) progress->push_back(share); }});
        EXPECT_TRUE(WaitFor([&] { return !result.empty(); }));
        return result;
    }
    std::vector<std::string> Queue() {
        std::vector<std::string> ids;
        for (const QelMCBundle* bundle : QelMCBundleManager::instance->downloadQueue) ids.push_back(bundle->id);
        return ids;
    }
};

using Names = std::vector<std::string>;

TEST_F(OlderBundles, AListSaysWhatEachBundleIsAndWhatIsInstalled) {
    // Just the first line counts: "Stranger" isn't in the list, "nonsense" has no colon and "x" is
    // no number.
    WriteText(stage.Folder() + "/InstalledQelMCBundles.txt", "Kept:7\r\n\nStranger:2\nnonsense\nShipped:x\n");
    // Five bundles are given and four remain, as the last id can't serve as a file name.
    Open(R"(<bundles v="5"><remoteFileURL>nowhere?a=1&amp;b=2</remoteFileURL>
        <bundle id="Kept"><bundleType>ASSET</bundleType><remoteURL>PLATFORM/a&amp;b</remoteURL><remoteVersion>7</remoteVersion>
            <localVersion>2</localVersion><downloadPriority/><autoDownloadPreview/><dependency>Shipped</dependency></bundle>
        <bundle id="Shipped"><localVersion>3</localVersion><remoteVersion>3</remoteVersion><localURL>StreamingAssets</localURL></bundle>
        <bundle id="BuiltIn"><localVersion>3</localVersion><remoteVersion>3</remoteVersion><localURL>Parts/</localURL></bundle>
        <bundle id="Odd"><remoteVersion>new</remoteVersion><autoLoad>maybe</autoLoad></bundle>
        <bundle id="../away"/></bundles>)");
    EXPECT_TRUE(stage.Logged("Bad format on remoteVersion of bundle Odd"));
    EXPECT_TRUE(stage.Logged("Bad format on autoLoad of bundle Odd"));
    EXPECT_TRUE(stage.Logged("unusable id"));
    EXPECT_EQ(QelMCBundleManager::instance->remoteBundleURL, "nowhere?a=1&b=2");
    EXPECT_EQ(QelMCBundleManager::GetAllBundleDescriptions().size(), 4u);

    const QelMCBundle& kept = Bundle("Kept");
    EXPECT_EQ(kept.bundleType, QelMCBundle::ASSET);
    // Fields keep their markup, while the address above had its "&amp;" turned into "&".
    EXPECT_EQ(kept.remoteURL, "PLATFORM/a&amp;b");
    // The empty element gives 10; Odd, which has no such element, keeps 0.
    EXPECT_EQ(kept.downloadPriority, 10);
    EXPECT_TRUE(kept.autoDownloadPreview && kept.isUpToDate && !kept.isLoadedInMemory);
    // The 7 of the installed file replaces the shipped 2, and it meets the remoteVersion of 7, so
    // the bundle is up to date.
    EXPECT_EQ(kept.installedVersion, 7);
    EXPECT_EQ(Bundle("Shipped").installedVersion, 3);
    EXPECT_FALSE(Bundle("Shipped").isLoadedInMemory);
    EXPECT_TRUE(Bundle("BuiltIn").isLoadedInMemory);
    EXPECT_EQ(Bundle("Odd").downloadPriority, 0);

    // The text breaks off inside a tag, so the list before it must stay.
    QelMCBundleManager::instance->ReadBundleList("<bundles v='6'><bundle");
    EXPECT_EQ(kept.remoteVersion, 7);
    QelMCBundleManager::instance->SaveInstalledBundleFile();
    EXPECT_EQ(ReadText(stage.Folder() + "/InstalledQelMCBundles.txt"), "Kept:7\n") << "not what ships with the app";
}

TEST_F(OlderBundles, TheQueueTakesWhatIsWantedByItsPriority) {
    // The remote version is 9 throughout, so a local version below 9 means an update is due. The
    // local one also serves as the installed version, because ReadBundleList raises that to it.
    const auto bundle = [](const char* id, const char* download, int priority, int local, const char* more = "") {
        return Concat("<bundle id='", id, "'><autoDownload>", download, "</autoDownload><downloadPriority>", priority,
                      "</downloadPriority><remoteVersion>9</remoteVersion><localVersion>", local, "</localVersion>", more, "</bundle>");
    };
    // The empty address equals the manager's initial one, so no list is fetched that could change
    // the queue.
    Open("<bundles><remoteFileURL/>" + bundle("Late", "ALL", 12, -1) + bundle("Later", "ALL", 7, -1) +
         bundle("Early", "ALL", 2, -1, "<dependency>Shared</dependency><dependency>Missing</dependency>") + bundle("Shared", "NONE", 10, 9) +
         bundle("Update", "UPDATE_ONLY", 0, 1) + bundle("NotHere", "UPDATE_ONLY", 0, 0) + bundle("Never", "ALL", -1, -1) + "</bundles>");
    EXPECT_TRUE(stage.Logged("Could not find bundle to fulfil dependency Missing of Early. Ignoring it."));
    // Shared is NONE and already at 9, yet it follows Early, which depends on it. Update has local
    // version 1 and is taken, NotHere has 0 and isn't, and the priority of -1 keeps Never out.
    // Late with 12 stands before Later with 7, so the order isn't simply by rising number.
    EXPECT_EQ(Queue(), (Names{"Update", "Early", "Shared", "Late", "Later"}));
}

TEST_F(OlderBundles, DownloadsGoOnAfterABreakAndServeWithoutTheServer) {
    Publish("Common", 3, "<bundleType>ASSET</bundleType>", "CommonTranslations.xml",
            R"(<terms><term id="hello"><language type="en">Hello</language></term></terms>)");
    // Adds the valve to the same version of Common. The scene in Heart uses it, so that scene is
    // complete only if the dependency is loaded too.
    Publish("Common", 3, "<bundleType>ASSET</bundleType>", "Valve.xml", "<object name='CommonValve'/>");
    Publish("Heart", 1, "<autoDownload>ALL</autoDownload><dependency>Common</dependency>", "scenes/Inside.xml",
            "<scene><object use='Valve'/></scene>");
    Open();
    // This first start fetches and stores the list; the queue under test comes from the second
    // one.
    ASSERT_TRUE(ListArrives());

    server->SetFault("/bundles/Heart", {HttpFault::Kind::Half, 0.5f, 1});
    Open();  // the queue is made at the start
    EXPECT_EQ(Queue(), (Names{"Heart", "Common"}));
    // The failed Heart goes behind Common. Common may be finished before the queue is looked at,
    // hence the second accepted state.
    ASSERT_TRUE(WaitFor([&] { return Queue() == Names{"Common", "Heart"} || Queue() == Names{"Heart"}; })) << "behind those not tried";
    stage.Run(12);
    ASSERT_TRUE(WaitFor([&] { return Queue().empty(); }));
    EXPECT_EQ(Bundle("Heart").installedVersion, 1);
    // Downloading from the queue installs a bundle without keeping it in memory.
    EXPECT_FALSE(Bundle("Heart").isLoadedInMemory);

    // From here on the server answers with an error, so the load has to come from the device.
    server->SetFault("/", {HttpFault::Kind::Wrong, 503});
    Open();
    std::vector<float> progress;
    EXPECT_EQ(Load("Heart", &progress), "done");
    EXPECT_EQ(progress.back(), 1);
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    // The term is in Common, which was loaded only as a dependency of Heart.
    EXPECT_EQ(QelTranslator::GetTerm("CommonTranslations", "hello"), "Hello");
    EXPECT_EQ(Load("Nobody"), "NON-EXISTENT-BUNDLE");

    QelMCBundleManager::LoadSceneFromBundle("Heart", "");
    EXPECT_TRUE(WaitFor([] { return FindObject("CommonValve"); }));
    QelMCBundleManager::UnloadBundle("Heart");
    // After unloading, the request ends in a log entry instead of a scene.
    QelMCBundleManager::LoadSceneFromBundle("Heart", "");
    EXPECT_TRUE(stage.Logged("Requesting unloaded/unexistent scene from bundle Heart"));
}

TEST_F(OlderBundles, ANewerListReplacesWhatIsLoadedOnceItsLessonIsLeft) {
    stage.AddResource("scenes/Selector.xml", "<scene><object name='Menu'/></scene>");
    // The object carries the version in its name, so finding "Heart1" proves which content is
    // shown.
    const auto publish = [&](int version) {
        Publish("Heart", version, "", "scenes/Inside.xml", Concat("<scene><object name='Heart", version, "'/></scene>"));
    };
    publish(1);
    Open();
    ASSERT_TRUE(ListArrives());
    ASSERT_EQ(Load("Heart"), "done");
    QelMCBundleManager::LoadSceneFromBundle("Heart", "Inside");
    ASSERT_TRUE(WaitFor([] { return FindObject("Heart1"); }));

    publish(2);
    auto* manager = QelMCBundleManager::instance.Get();
    // Still true from the first list; without this the check below would fail at once.
    manager->updateIsLoaded = false;
    manager->StartRoutine(manager->DownloadRemoteBundleList(true));
    // The new version is on the device, but the one in memory stays at 1 while its scene is open,
    // and the update isn't reported as loaded.
    ASSERT_TRUE(WaitFor([&] { return Bundle("Heart").installedVersion == 2; }));
    stage.Run(1);
    EXPECT_EQ(manager->loadedBundleVersions["Heart"], 1) << "its scene is open";
    EXPECT_FALSE(manager->updateIsLoaded);

    // Leaving the lesson lets the waiting reload finish, and after it the flag is set.
    QelSceneManager::OpenScene("Selector");
    ASSERT_TRUE(ListArrives());
    EXPECT_EQ(manager->loadedBundleVersions["Heart"], 2);

    manager->OnPause(false);  // shows the selector anew
    // Returning from a pause uses up the flag, so one update shows the selector anew once.
    ASSERT_TRUE(WaitFor([&] { return !manager->updateIsLoaded && !IsSceneComing(); }));
    // Goes past the 60 seconds of minTimeBetweenUpdateCheck, so the next return may ask again.
    stage.Run(61);
    int lists = 0;
    // Drops the requests made so far, so that the count starts at zero.
    server->TakeQuestions();
    manager->OnPause(false);
    stage.Run(1);
    // A second return one second after the first, which must not ask again.
    manager->OnPause(false);
    ASSERT_TRUE(WaitFor([&] { return (lists += int(server->TakeQuestions().size())) > 0; }));
    stage.Run(1);
    // Each taking empties the server's record, so the counts are added up; the extra second would
    // show a late second request.
    EXPECT_EQ(lists + int(server->TakeQuestions().size()), 1) << "once a minute at most";
}

TEST_F(OlderBundles, TheRegistryKeepsAContextAndTheServersVersions) {
    Publish("Heart", 4, "");
    Open();
    ASSERT_TRUE(ListArrives());
    ASSERT_EQ(Load("Heart"), "done");
    const auto heart = QelMCBundleManager::instance->loadedBundles["Heart"];
    ZorAssetBundleManager::RegisterLoadedAssetBundle("Heart", heart);
    // A null for a known id must not push out the bundle registered before.
    ZorAssetBundleManager::RegisterLoadedAssetBundle("Heart", nullptr);
    EXPECT_EQ(ZorAssetBundleManager::GetLoadedAssetBundle("Heart"), heart);

    // A mark that shows whether the context was replaced: it survives loading the same bundle
    // again and is emptied when another takes its place.
    GlobalSettings::myRawName = "Former";
    ZorAssetBundleManager::LoadContextAsset("Heart", heart);
    // The object is named by the last part of the path; the bundle holds it as "Thing".
    EXPECT_TRUE(ZorAssetBundleManager::LoadFromContext<SceneObject>("Any/Thing"));
    ZorAssetBundleManager::LoadContextAsset("Heart", heart);
    EXPECT_TRUE(heart->IsLoaded());
    EXPECT_EQ(GlobalSettings::myRawName, "Former");
    ZorAssetBundleManager::LoadContextAsset("Other", nullptr);
    // Replacing the context unloads the former bundle, even though the manager had loaded it.
    EXPECT_FALSE(heart->IsLoaded());
    EXPECT_EQ(GlobalSettings::myRawName, "");
    EXPECT_FALSE(ZorAssetBundleManager::LoadFromContext<SceneObject>("Thing"));

    // The middle entry has no version; it is logged, and the one after it is still read.
    server->SetAnswer("/zorauthenticator", {.body = "Heart:4|strange|Lung:2\n"});
    ZorAssetBundleManager::GetAndCacheVersions({"Heart"});
    // Asked before the answer is in, when the version still reads as 1.
    EXPECT_EQ(ZorAssetBundleManager::GetBundleVersion("Heart"), 1);
    // Lung wasn't asked for, but its version is taken from the answer as well.
    ASSERT_TRUE(WaitFor([] { return ZorAssetBundleManager::GetBundleVersion("Lung") == 2; }));
    EXPECT_TRUE(stage.Logged("Got strange version bundle: strange"));
    // The version is also kept in the preferences, under the id followed by "Version".
    EXPECT_EQ(GetIntPreference("HeartVersion"), 4);
}

}  // namespace
