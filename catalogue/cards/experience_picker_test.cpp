/*
 * Tests the picker and its cards against a content server that runs for the test. The fixture
 * publishes an asset and two experiences, syncs the catalogue and then loads the picker. One test
 * follows the order of the cards through an update, the other takes one card from download through
 * failure and success to opening.
 */
#include "catalogue/cards/experience_picker.h"

#include <gtest/gtest.h>

#include "catalogue/cards/plain_card.h"
#include "catalogue/packages/catalogue_stage.h"

class Pickers : public testing::Test, protected CatalogueStage {
protected:
    // The packages are published before the first look at the server, and the catalogue is synced
    // before the picker starts, so its first pass finds all three.
    Pickers() {
        Publish("ball", 1, "type:Asset\nprefabName:Ball\norder:9\n");
        PublishTerms("ball", 1, {{"title", "A ball"}});
        WriteText(PackageFolder("ball") + "content/Ball.xml", "<object name='Ball'/>");
        Publish("heart", 1, "type:Experience\norder:8\ntags:experience\n");
        Publish("moon", 1, "type:Experience\norder:7\ntags:experience\n");
        Open();
        EXPECT_TRUE(Sync());
        stage.Load(R"(<object name="Root" rect="fill"><Canvas/><QelMCManager/></object>)");
        picker = stage.Load<ExperiencePickerInitializer>("<object><ExperiencePickerInitializer/></object>");
        stage.Frame(2);
    }
    // Names the packages in the order in which their cards stand below the panel, each followed by
    // a space.
    std::string Ids() {
        std::string ids;
        for (auto* card : picker->picker->object->GetAllBelow<ExperienceCardGUIHandler>()) ids += card->myConfig->packageName + " ";
        return ids;
    }

    ExperiencePickerInitializer* picker;
};

TEST_F(Pickers, ShowTheWholeCatalogueWithExperiencesFirstAndFollowIt) {
    // Heart went to the front first and moon then went before it; ball has no experience tag and
    // stays last.
    EXPECT_EQ(Ids(), "moon heart ball ");
    const auto former = picker->cardsByID.at("ball");
    Publish("sea", 1, "type:Asset\n");
    EXPECT_TRUE(Sync());
    EXPECT_EQ(Ids(), "moon heart ball sea ");
    EXPECT_EQ(picker->cardsByID.at("ball"), former);
    // The terms are fetched apart from the card, so the title may come some frames later.
    EXPECT_TRUE(stage.RunUntil([&] { return former->titleText->Text() == "A ball"; }));
}

TEST_F(Pickers, ACardFetchesItsPackageThenPlacesItOrLeavesThatToOthers) {
    const auto card = picker->cardsByID.at("ball");
    // Joins the names of the visible parts, so two seen at once, such as "downloadopen", fail the
    // comparison too.
    const auto seen = [&] {
        return std::string(card->downloadBtn->IsActive() ? "download" : "") + (card->openBtn->IsActive() ? "open" : "") +
               (card->progressSlider->object->IsActive() ? "progress" : "");
    };
    EXPECT_EQ(seen(), "download");
    // With this fault the click still shows the progress at once, and the failure brings the
    // download button back.
    server->SetFault("/packages/", {HttpFault::Kind::Wrong, 500});
    card->downloadBtn->Get<Button>()->Click();
    EXPECT_EQ(seen(), "progress");
    EXPECT_TRUE(stage.RunUntil([&] { return seen() != "progress"; }));
    EXPECT_EQ(seen(), "download") << "after a failure";
    server->ClearFaults();
    card->downloadBtn->Get<Button>()->Click();
    EXPECT_TRUE(stage.RunUntil([&] { return seen() == "open"; }));

    bool wasTaken = false;
    card->RegisterOpenActionOverride({stage.Owner(), [&] { wasTaken = true; }});
    card->openBtn->Get<Button>()->Click();
    // A few frames give a wrongly started opening time to place the ball, which the check below
    // would then find.
    stage.Frame(3);
    EXPECT_TRUE(wasTaken);
    EXPECT_FALSE(FindObject("Ball"));
    // An empty action counts as no override, so Open places the object again.
    card->RegisterOpenActionOverride({});
    card->openBtn->Get<Button>()->Click();
    EXPECT_TRUE(stage.RunUntil([] { return FindObject("Ball"); }));
    EXPECT_EQ(seen(), "open");
}
