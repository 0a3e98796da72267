/*
 * Tests the content server over real HTTP: a fixture fills a temporary folder and starts a server
 * on it, and the tests ask it for lists, sign-ins, uploads, packages and bundles. Questions go
 * through Ask, which runs frames of the Stage until the answer is in. Some tests write files or
 * set faults between questions, so the order of their steps matters.
 */
#include "engine/testing/content_server.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/content/bundle_file.h"
#include "engine/content/json.h"
#include "engine/testing/stage.h"
#include "engine/web/request.h"

// A small server folder with two versions of an experience, a bundle and packages for some apps only.
class Server : public testing::Test {
protected:
    // The body runs after the members are set up, so the server is already up when these files
    // appear and has to find them when asked.
    Server() {
        const auto write = [&](const std::string& name, const std::string& text) {
            WriteText(folder + "/" + name, text);
        };
        write("configuration.txt", "version:4\nremoteObjectListURL:{server}/catalogue\n");
        write("packages/volcano/9/description.txt", "type:Experience\norder:2\n");
        write("packages/volcano/9/content/volcano_Main_en.txt", "old");
        write("packages/volcano/10/description.txt", "type:Experience\norder:5\ntags:earth;fire\n");
        write("packages/volcano/10/Terms.xml", "<terms></terms>");
        write("packages/volcano/10/content/volcano_Main_en.txt", "new");
        write("packages/volcano/10/content/Audios/roar.wav", std::string(2'000'000, 'r'));
        write("packages/heart/1/description.txt", "type:Asset\nprefabName:Heart\nownerApps:Body;Life\n");
        write("packages/heart/1/content/Heart.xml", "<object/>");
        write("packages/school/1/description.txt", "type:Experience\ninstitution:north\npreview:true\n");
        write("feeds/tags.txt", "earth\n");
    }

    // Taken by value, since the address is completed in place: callers pass a bare path.
    WebRequest Ask(WebCall call) {
        call.address = server->Address() + call.address;
        WebRequest request(std::move(call));
        EXPECT_TRUE(stage.RunUntil([&] { return request.IsDone(); }));
        return request;
    }
    std::string Get(const std::string& path) { return Ask(WebCall::Get(path)).Text(); }

    Stage stage;
    // The order of the members counts: folder needs the stage, and the server needs folder. Taken
    // apart in reverse, the server stops before the stage deletes the files under it.
    const std::string folder = stage.Folder() + "/server", local = stage.Folder();
    std::unique_ptr<ContentServer> server = std::make_unique<ContentServer>(folder);
};

TEST_F(Server, ListsTheNewestVersionsForWhoAsks) {
    // Version 10 has to win over 9, which a comparison as text would get wrong, since "1" sorts
    // before "9".
    const std::string volcano =
        "packageName:volcano\nprefabName:volcano\nversion:10\ntype:Experience\norder:5\ntags:earth;fire\n\n";
    const std::string heart = "packageName:heart\nversion:1\ntype:Asset\nprefabName:Heart\nownerApps:Body;Life\n\n";
    // school is a preview, so it is missing here and also below, where its institution is named
    // without isPreview.
    EXPECT_EQ(Get("/catalogue"), heart + volcano);
    EXPECT_EQ(Get("/catalogue?appName=Rocks"), volcano);
    EXPECT_EQ(Get("/catalogue?appName=Life&institution=north"), heart + volcano);
    EXPECT_NE(Get("/catalogue?appName=Rocks&isPreview=true&institution=north").find("packageName:school"),
              std::string::npos);

    EXPECT_EQ(Get("/configuration.txt"), Concat("version:4\nremoteObjectListURL:", server->Address(), "/catalogue\n"));
    EXPECT_EQ(Get("/feeds/tags.txt"), "earth\n");
    // Milliseconds since 1970 are above this bound; seconds would be a thousand times too small.
    EXPECT_GT(std::stoll(Get("/time")), 1'600'000'000'000);
    // "%2E%2E" is an escaped "..", which ParseHead turns back before the handler sees the path, so
    // the handler has to refuse it.
    EXPECT_EQ(Ask(WebCall::Get("/packages/%2E%2E/%2E%2E/%2E%2E/etc/hostname")).Status(), 404);
}

TEST_F(Server, SignsInWhoeverHasAPassword) {
    const auto signIn = [&](const std::string& body) {
        return Ask(WebCall::Post("/v1/accounts:signInWithPassword?key=k", body));
    };
    const Json user = Json::Parse(signIn(R"({"email":"a@b.c", "password":"secret"})").Text());
    EXPECT_EQ(user["email"].Text(), "a@b.c");
    EXPECT_NE(user["idToken"].Text(), "");
    EXPECT_EQ(signIn(R"({"email":"a@b.c", "password":"?"})").Status(), 400);
    const std::string refresh = "grant_type=refresh_token&refresh_token=" + user["refreshToken"].Text();
    // Renewing takes a form instead of JSON, and its answer spells the field id_token, not
    // idToken.
    const WebRequest renewed = Ask(WebCall::Post("/v1/token?key=k", refresh, WebCall::kForm));
    EXPECT_NE(Json::Parse(renewed.Text())["id_token"].Text(), user["idToken"].Text());
}

TEST_F(Server, PublishesWhatAuthorsSend) {
    const auto send = [&](WebCall call, const std::string& name) {
        return Ask(call.Header("token", "T").Header("name", name).Header("package", "moon"));
    };
    const std::string description = R"({"package-id":"moon","type":"Experience","tags":"sky","version":2})";
    EXPECT_EQ(Ask(WebCall::Post("/register", description)).Status(), 401);
    EXPECT_TRUE(Ask(WebCall::Post("/register", description).Header("token", "T")).Succeeded());
    WriteText(folder + "/small", "<terms/>");
    EXPECT_EQ(send(WebCall::PostFile("/upload", "file", folder + "/small"), "moon/2/Terms.xml").Text(), "[Success]");

    const std::string place = send(WebCall::PostForm("/upload-address", {}), "moon/2/moon.zip").Text();
    ASSERT_TRUE(place.starts_with("url:" + server->Address()));
    // The answer is "url:" and a full address. Ask puts the server's address in front again, so
    // the four characters of "url:" and the address are cut off.
    EXPECT_TRUE(Ask(WebCall::Put(place.substr(4 + server->Address().size()), {'z', 'i', 'p'})).Succeeded());
    EXPECT_EQ(send(WebCall::PostForm("/upload", {}).Header("fileAlreadyUploaded", "true"), "moon/2/moon.zip").Text(),
              "[Success]");

    EXPECT_NE(Get("/catalogue").find("packageName:moon\nprefabName:moon\nversion:2\ntype:Experience\ntags:sky"),
              std::string::npos);
    EXPECT_EQ(Get("/packages/moon/2/Terms.xml"), "<terms/>");
    EXPECT_EQ(Get("/packages/moon/2/moon.zip"), "zip");
    EXPECT_EQ(send(WebCall::PostFile("/upload", "file", folder + "/small"), "../../feeds/tags.txt").Status(), 400);
    EXPECT_EQ(Get("/feeds/tags.txt"), "earth\n");

    const auto sign = [&](const char* author) {
        return Ask(WebCall::Post("/register", Concat(R"({"package-id":"moon","version":3,"creator-id":")", author, "\"}")).Header("token", "T")).Status();
    };
    EXPECT_EQ(sign("ana"), 200);
    EXPECT_NE(Get("/catalogue").find("packageName:moon\nprefabName:moon\nversion:2"), std::string::npos) << "the new one has no files yet";
    // Gives version 3 a file. ben is refused while ana's package stands, and gets the name once it
    // is withdrawn.
    send(WebCall::PostFile("/upload", "file", folder + "/small"), "moon/3/moon.zip");
    EXPECT_EQ(sign("ben"), 409) << "it is hers";
    EXPECT_TRUE(send(WebCall::PostForm("/withdraw", {}), "").Succeeded());
    EXPECT_EQ(Get("/catalogue").find("packageName:moon"), std::string::npos);
    EXPECT_EQ(sign("ben"), 200);
}

TEST_F(Server, ServesPackagesThatAreCutOffContinuedInstalledAndReplaced) {
    const std::string place = local + "/ExperienceCatalogue/volcano/", archive = local + "/Zips/volcano.zip";
    const auto fetch = [&](const std::string& version) {
        return Ask(WebCall::Get(Concat("/packages/volcano/", version, "/volcano.zip")).IntoFile(archive)).Succeeded();
    };
    ASSERT_TRUE(fetch("9"));
    ASSERT_TRUE(ExtractZip(archive, place));
    EXPECT_EQ(ReadText(place + "volcano_Main_en.txt"), "old");

    // One answer stops after 60 percent of its body. That uses the fault up, so the next fetch
    // gets through.
    server->SetFault("/packages/volcano/10/", {HttpFault::Kind::Half, 0.6f, 1});
    EXPECT_FALSE(fetch("10"));
    ASSERT_TRUE(ExtractZip(archive, place));  // the former one is still whole
    EXPECT_EQ(ReadText(place + "volcano_Main_en.txt"), "old");

    server->TakeQuestions();
    ASSERT_TRUE(fetch("10"));
    // The second try has to ask for the rest instead of starting over, so the part that arrived
    // was kept apart from archive, which still held version 9.
    EXPECT_TRUE(server->TakeQuestions().back().Header("Range").starts_with("bytes="));
    // With the server gone, the package has to unpack from the disk alone. The full size of
    // roar.wav shows that the parts were joined without a gap.
    server.reset();
    ASSERT_TRUE(ExtractZip(archive, place));
    EXPECT_EQ(ReadText(place + "volcano_Main_en.txt"), "new");
    EXPECT_EQ(FileSize(place + "Audios/roar.wav"), 2'000'000);
}

TEST_F(Server, PacksBundlesForEachPlatform) {
    for (const char* path : {"/packages/heart/1/Windows/heart", "/packages/legacy-bundles/iOS/heart"}) {
        ASSERT_TRUE(Ask(WebCall::Get(path).IntoFile(local + "/heart")).Succeeded()) << path;
        const auto bundle = ZipArchive::Open(local + "/heart");
        std::string error;
        const auto index = ReadBundleIndex(*bundle, error);
        ASSERT_TRUE(index) << error;
        EXPECT_EQ(index->assets, std::vector<std::string>{"Heart.xml"});
    }
    // Written after heart was packed above, so a package kept from then would lack it.
    WriteText(folder + "/packages/heart/1/content/new.txt", "new");
    ASSERT_TRUE(Ask(WebCall::Get("/packages/heart/1/heart.zip").IntoFile(local + "/heart")).Succeeded());
    EXPECT_TRUE(ZipArchive::Open(local + "/heart")->Has("new.txt"));
}

TEST_F(Server, FailsAsItIsTold) {
    server->SetFault("/feeds/", {HttpFault::Kind::Late, 0.3f, 1});
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(Get("/feeds/tags.txt"), "earth\n");
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(300));
    // Goes in front of the late fault, which is used up. The first and third question take one of
    // its two answers each; the configuration lies outside /feeds/ and costs none, so the fourth
    // succeeds.
    server->SetFault("/feeds/", {HttpFault::Kind::Wrong, 503, 2});
    EXPECT_EQ(Ask(WebCall::Get("/feeds/tags.txt")).Status(), 503);
    EXPECT_EQ(Ask(WebCall::Get("/configuration.txt")).Status(), 200);
    EXPECT_EQ(Ask(WebCall::Get("/feeds/tags.txt")).Status(), 503);
    EXPECT_EQ(Ask(WebCall::Get("/feeds/tags.txt")).Status(), 200);
}
