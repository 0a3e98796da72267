/*
 * Tests name overrides, styles, external files, colours, addresses and week names, each on a fresh
 * Stage. The override tables and the current style are static and outlive a Stage, so the steps of
 * a test build on one another and the style test clears its state before and after.
 */
#include "foundation/core/resource_manager.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "foundation/core/file_helpers.h"
#include "foundation/core/server_day.h"
#include "foundation/core/style_manager.h"

TEST(ResourceManager, OverridesAreFollowedOnceAndObjectsComeFirst) {
    Stage stage;
    for (const char* name : {"A", "B", "C"}) stage.AddResource(std::string("Test/") + name + ".txt", name);
    stage.AddResource("Test/List.txt", "//Test/C:Test/A\r\nTest/A:Test/B\nTest/B:Test/C\nnonsense\na:b:c");
    stage.Load(R"(<object><QelResourceOverrideSetter overrideList="Test/List"/></object>)");
    EXPECT_TRUE(stage.Logged("a : is not allowed in the obj prefabs name. Line: a:b:c"));
    // A leads to B, and B's own entry for C isn't followed. The line for C is commented out, so C
    // stays itself.
    EXPECT_EQ(QelResourceManager::GetResource<TextAsset>("Test/A")->text, "B");
    EXPECT_EQ(QelResourceManager::GetResource<TextAsset>("Test/C")->text, "C");

    // The tables still hold the first scene's entries; this one replaces B's target, C, with A.
    stage.Load(R"(<object><QelResourceOverrideSetter><objectOverrides>
        <QelResourceOverrideObjDefinition overrideID="Test/B" overrideAsset="Test/A"/></objectOverrides></QelResourceOverrideSetter></object>)");
    EXPECT_EQ(QelResourceManager::GetResource<TextAsset>("Test/B")->text, "A");

    const auto ready = std::make_shared<TextAsset>();
    // A ready object goes before the name entry from A to B, and an empty one hides C although its
    // text exists.
    QelResourceManager::RegisterOverrideObject("Test/A", {nullptr, ready});
    QelResourceManager::RegisterOverrideObject("Test/C", {});
    EXPECT_EQ(QelResourceManager::GetResource<TextAsset>("Test/A"), ready);
    EXPECT_EQ(QelResourceManager::GetResource<TextAsset>("Test/C"), nullptr);
    // The entry holds only an asset, so the search goes on by name and finds no template.
    EXPECT_EQ(QelResourceManager::GetResource("Test/A"), nullptr) << "of another kind";
}

TEST(StyleManager, FallsBackToTheDefaultStyle) {
    Stage stage;
    // Makes the next request read the preference set below.
    StyleManager::ForgetForTests();
    SetPreference("UsrStyle", "DarkStyle");
    stage.AddResource("Style-Default/Note.txt", "default");
    stage.AddResource("Style-Default/Both.txt", "default");
    stage.AddResource("Style-DarkStyle/Both.txt", "dark");
    EXPECT_EQ(StyleManager::GetResource<TextAsset>("Both")->text, "dark");
    EXPECT_EQ(StyleManager::GetResource<TextAsset>("Note")->text, "default");
    // The dark folder is tried first through Load, which logs the miss before the default folder
    // answers.
    EXPECT_TRUE(stage.Logged("Path Note is returning null on ZorResources..."));
    StyleManager::ForgetForTests();
}

TEST(FileHelpers, ExternalFilesStayInTheirFolder) {
    Stage stage;
    WriteText(stage.Folder() + "/secret.txt", "secret");
    WriteText(stage.Folder() + "/ext/Sub/own.txt", "own");
    EXPECT_EQ(FileHandler::ReadExtFile("Sub/own.txt"), "own");
    EXPECT_EQ(FileHandler::ReadExtFile("../secret.txt"), "");
    // The link's own path lies within the folder; only resolving it shows that it leads out.
    std::filesystem::create_symlink(stage.Folder() + "/secret.txt", stage.Folder() + "/ext/link.txt");
    EXPECT_EQ(FileHandler::ReadExtFile("link.txt"), "");
    EXPECT_EQ(FileHandler::ReadExtFile("none.txt"), "");
}

TEST(FileHelpers, ColoursAndAddresses) {
    Stage stage;
    EXPECT_EQ(eXtendsString::ToColor("#FF8000"), Color::FromBytes(255, 128, 0));
    EXPECT_EQ(eXtendsString::ToColor("ff800080"), Color::FromBytes(255, 128, 0, 128));
    // Ten digits are neither six nor eight: the first six are read and AABB is ignored.
    EXPECT_EQ(eXtendsString::ToColor("FF8000AABB"), Color::FromBytes(255, 128, 0));
    // Four digits give FF and 80 but no third pair, so the whole text is refused.
    EXPECT_EQ(eXtendsString::ToColor("#FF80"), (Color{0, 0, 0, 1}));
    EXPECT_TRUE(stage.Logged("not a colour: #FF80"));

    // Accented letters pass on both sides of the @. The endings "c" and "museum" fail for having
    // one and six letters where two to four are allowed.
    const struct { const char* address; bool valid; } cases[] = {
        {"ana.silva@escola.com.br", true}, {"joão@câmara.pt", true}, {"a@b", false}, {"a@b.c", false},
        {"a b@c.de", false},               {"@c.de", false},         {"a@b..de", false}, {"a@b.museum", false},
    };
    for (const auto& c : cases) EXPECT_EQ(eXtendsString::IsValidEmailAddress(c.address), c.valid) << c.address;
}

TEST(ServerDay, WeeksRunFromMondayToMonday) {
    // 19675 / 7 * 7 is 19670, and 4 more give Monday 19674, the day before.
    EXPECT_EQ(UpdateDayWithServer::GetWeekName(19675), "Nov 13 to Nov 20");
    // Day 4 is itself a Monday and begins its own week.
    EXPECT_EQ(UpdateDayWithServer::GetWeekName(4), "Jan 5 to Jan 12");
}
