/*
 * Follows an institution from its choice to the changed page, with a local HTTP server in the
 * place of the branding host. The server answers by folder name and keeps the paths it was asked
 * for, so a test can tell a download from a file already on the device. The institution state is
 * static and would outlast a stage, so the fixture forgets it both before and after a test.
 */
#include <gtest/gtest.h>

#include "editions/branding/institution.h"
#include "editions/branding/replacers.h"
#include "engine/platform/files.h"
#include "engine/platform/picture.h"
#include "engine/testing/http_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"

namespace {

// The replacers keep their default tags, title, MainColor and mainLogo, which are the term ids and
// the picture name that the server answers with.
constexpr const char* kPage = R"(<object rect="fill">
    <object name="Name"><RichLabel text="Vossara"/><WhitelabelTextReplacer/></object>
    <object name="Frame"><Image color="#112233"/><WhitelabelColorReplacer/></object>
    <object name="Logo"><Image/><WhitelabelImageReplacer/></object>
  </object>)";

// The width tells whose picture arrived: 4 for north, 8 for south, under either picture name.
std::string Png(int width) {
    const Bytes bytes = EncodePng(Picture({width, 2}));
    return {bytes.begin(), bytes.end()};
}

struct Branding : testing::Test {
    Stage stage;
    std::vector<std::string> asked;
    std::string missing;
    HttpServer server{[this](const HttpQuestion& question) {
        asked.push_back(question.path);
        // An empty ending has to be ruled out first, because every path ends with "" and would get
        // a 404.
        if (!missing.empty() && question.path.ends_with(missing)) return HttpAnswer{404};
        if (question.path.ends_with(".png")) return HttpAnswer{200, Png(question.path.starts_with("/north") ? 4 : 8)};
        const bool isNorth = question.path.starts_with("/north");
        return HttpAnswer{200, Concat("<terms v=\"1\"><term id=\"title\"><language type=\"en\">", isNorth ? "North School" : "South School",
                                      "</language></term><term id=\"MainColor\"><language type=\"en\">", isNorth ? "#FF0000" : "reddish",
                                      "</language></term></terms>")};
    }};

    Branding() {
        WhitelabelSupportManager::ForgetForTests();
        ConfigurationHandler::currConfigVersion = 0;
        stage.Load("<object><ConfigurationHandler/></object>");
        // The download puts the id directly behind this address, so the slash has to be part of
        // it.
        ConfigurationHandler::instance->configs["whiteLabelBaseURL"] = server.Address() + "/";
    }
    ~Branding() override { WhitelabelSupportManager::ForgetForTests(); }

    // The banner is the last file a download writes, and a failure before it ends the download.
    // Once it is there, the terms and the logo are too.
    bool Arrives(const std::string& id) {
        return stage.RunUntil([&] { return FileExists(WhitelabelSupportManager::AssetsFolder(id) + "topBanner.png"); });
    }
};

}  // namespace

TEST_F(Branding, AnInstitutionTakesOverAPageAndGivesItBack) {
    SceneObject* page = stage.Load(kPage);
    auto* name = page->Child("Name")->Get<RichLabel>();
    auto* frame = page->Child("Frame")->Get<Image>();
    auto* logo = page->Child("Logo")->Get<Image>();

    WhitelabelSupportManager::SetNewInstitution("north");
    EXPECT_EQ(ReadText(PersistentFolder() + "/wlabel/inst.txt"), "north");
    ASSERT_TRUE(Arrives("north"));
    // A replacer looks again after half a second at the latest, so one second is enough for it to
    // find the files.
    stage.Run(1);
    EXPECT_EQ(name->Text(), "North School");
    EXPECT_EQ(frame->GetColor(), (Color{1, 0, 0, 1}));
    ASSERT_TRUE(logo->GetSprite());
    EXPECT_EQ(logo->GetSprite()->Size().x, 4);

    WhitelabelSupportManager::SetNewInstitution("south");
    ASSERT_TRUE(Arrives("south"));
    stage.Run(1);
    EXPECT_EQ(name->Text(), "South School");
    EXPECT_EQ(logo->GetSprite()->Size().x, 8);
    // An unreadable colour is reported and still counts as an answer, so the look-up ends there.
    EXPECT_TRUE(stage.Logged("Could not interpret whitelabel color, string was: reddish"));

    // No waiting is needed here: without an institution the listeners restore the page within this
    // very call.
    WhitelabelSupportManager::SetNewInstitution("");
    EXPECT_EQ(name->Text(), "Vossara");
    EXPECT_EQ(frame->GetColor(), Color::FromBytes(0x11, 0x22, 0x33));
    EXPECT_FALSE(logo->GetSprite()) << "what stood there before the first institution, not the first one's logo";
}

TEST_F(Branding, WhatIsMissingIsFetchedAtTheNextStart) {
    // The line break at the end checks that the saved id is trimmed.
    WriteText(PersistentFolder() + "/wlabel/inst.txt", "north\n");
    missing = "mainLogo.png";
    EXPECT_EQ(WhitelabelSupportManager::GetInstitution(), "north");
    ASSERT_TRUE(stage.RunUntil([&] { return stage.Logged("Got an error downloading new image (mainLogo.png) : "); }));
    // The terms come first, and the first failed picture ends the download, so the banner isn't
    // asked for.
    EXPECT_EQ(asked, (std::vector<std::string>{"/north/north_Terms.xml", "/north/mainLogo.png"}));

    missing.clear();
    // Forgetting clears the memory but leaves the files, which is what a new start of the app
    // finds.
    WhitelabelSupportManager::ForgetForTests();
    WhitelabelSupportManager::GetInstitution();
    ASSERT_TRUE(Arrives("north"));
    asked.clear();
    WhitelabelSupportManager::ForgetForTests();
    WhitelabelSupportManager::GetInstitution();
    stage.Run(1);
    EXPECT_TRUE(asked.empty()) << "all is there";
}

TEST_F(Branding, ALateAnswerNeverBelongsToAnotherInstitution) {
    server.SetFault("/north", {HttpFault::Kind::Late, 0.3f});
    WhitelabelSupportManager::SetNewInstitution("north");
    WhitelabelSupportManager::SetNewInstitution("south");
    ASSERT_TRUE(Arrives("south"));
    // Four questions are north's terms and south's three files. North's pictures aren't among
    // them, as its download stops after the late terms.
    stage.RunUntil([&] { return asked.size() >= 4; });
    stage.Run(1);
    EXPECT_FALSE(FolderExists(WhitelabelSupportManager::AssetsFolder("north")));

    // Two of these are more than a single path component, and a__b holds the mark that ends a
    // terms file's id. The institution from before has to stay.
    for (const char* name : {"../south", "a__b", "a/b"}) {
        WhitelabelSupportManager::SetNewInstitution(name);
        EXPECT_TRUE(stage.Logged("no institution can be called ")) << name;
        EXPECT_EQ(WhitelabelSupportManager::GetInstitution(), "south");
    }
}
