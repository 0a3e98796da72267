/*
 * Checks on a staged page that changes come with an upright screen and go with a wide one, and
 * that faulty texts are reported. The tests load an object from markup, put it under the page's
 * canvas, turn the screen and compare the fields. SetScreen is followed directly by expectations,
 * so they count on it to bring the layout up to date.
 */
#include "engine/ui/when_portrait.h"

#include <gtest/gtest.h>

#include "engine/data/problem.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"

class WhenPortraitTest : public testing::Test {
protected:
    WhenPortraitTest() { page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)"); }

    Stage stage;
    SceneObject* page;
};

TEST_F(WhenPortraitTest, FieldsChangeWhileTheScreenIsUprightAndComeBack) {
    SceneObject* panel = stage.Load(R"(<object rect="left-fill" size="600 0"><Image color="#FF0000"/><VerticalGroup spacing="4"/>
        <WhenPortrait changes="RectTransform.rect: bottom-fill; RectTransform.size: 0 900; VerticalGroup.spacing: 8;
                               Image.color: #0000FF; Image.enabled: false"/></object>)");
    panel->SetParent(page);
    const auto& box = *static_cast<RectTransform*>(panel->transform);
    const auto expectWide = [&] {
        // The size 600 0 with left-fill gives 600 units of width and the full height of 1080;
        // upright, 0 900 with bottom-fill gives the full width of 1080 and 900 of height.
        EXPECT_EQ(box.WorldRect(), (Rect{{0, 0}, {600, 1080}}));
        EXPECT_EQ(panel->Get<VerticalGroup>()->spacing, 4);
        EXPECT_EQ(panel->Get<Image>()->GetColor(), (Color{1, 0, 0, 1}));
        EXPECT_TRUE(panel->Get<Image>()->IsEnabled());
    };
    stage.Frame();
    expectWide();
    stage.SetScreen({1080, 2160});
    EXPECT_EQ(box.WorldRect(), (Rect{{0, 0}, {1080, 900}}));
    EXPECT_EQ(panel->Get<VerticalGroup>()->spacing, 8);
    EXPECT_EQ(panel->Get<Image>()->GetColor(), (Color{0, 0, 1, 1}));
    EXPECT_FALSE(panel->Get<Image>()->IsEnabled());

    // Copied while the changes hold: the copy's own fields are blue and bottom-fill, so red and
    // left-fill can come only from the former values taken along by OnCopied.
    SceneObject* copy = panel->Copy(page);  // knows what the original was
    panel->DestroyNow();
    stage.SetScreen({1920, 1080});
    panel = copy;
    EXPECT_EQ(static_cast<RectTransform*>(copy->transform)->WorldRect(), (Rect{{0, 0}, {600, 1080}}));
    EXPECT_EQ(copy->Get<Image>()->GetColor(), (Color{1, 0, 0, 1}));
}

TEST_F(WhenPortraitTest, ObjectsComeAndGoWithTheShape) {
    stage.SetScreen({1080, 2160});
    SceneObject* wide = stage.Load(R"(<object rect="fill"><WhenPortrait changes="active: false"/></object>)");
    // The reverse case: this one loads as inactive and has to be found and switched on all the
    // same.
    SceneObject* tall = stage.Load(R"(<object rect="fill" active="false"><WhenPortrait changes="active: true"/></object>)");
    for (SceneObject* object : {wide, tall}) object->SetParent(page);
    stage.Frame();
    EXPECT_FALSE(wide->IsActive());
    EXPECT_TRUE(tall->IsActive());
    stage.SetScreen({1920, 1080});
    EXPECT_TRUE(wide->IsActive());
    EXPECT_FALSE(tall->IsActive());
    // A destroyed object must leave the list, or the next change of shape would run into it.
    wide->DestroyNow();
    stage.SetScreen({1080, 2160});
    EXPECT_TRUE(tall->IsActive());
}

TEST_F(WhenPortraitTest, AStyleGivesBackEverySizeItSets) {
    SceneObject* title = stage.Load(R"(<object rect="top"><Label text="Title" style="h1"/>
        <WhenPortrait changes="Label.style: small"/></object>)");
    title->SetParent(page);
    stage.Frame();
    auto* label = title->Get<Label>();
    // Writing the style alters more than the style field; the comparison of all fields before and
    // after is what brings size, spacing and boldness back.
    const float size = label->FontSize(), spacing = label->LineSpacing();
    stage.SetScreen({1080, 2160});
    EXPECT_LT(label->FontSize(), size);
    label->SetText("Another");  // isn't undone
    stage.SetScreen({1920, 1080});
    EXPECT_EQ(label->FontSize(), size);
    EXPECT_EQ(label->LineSpacing(), spacing);
    EXPECT_TRUE(label->IsBold());
    EXPECT_EQ(label->Text(), "Another");
}

TEST_F(WhenPortraitTest, CaptionsAndIconsChangeToo) {
    SceneObject* object = stage.Load(R"(<object use="Controls/PrimaryButton"><Button text="Open the list" icon="list"/>
        <WhenPortrait changes="Button.text: Open; Button.icon: menu"/></object>)");
    object->SetParent(page);
    stage.SetScreen({1080, 2160});
    // Caption and icon are compared in one go: "Open" and "menu" make "Openmenu".
    EXPECT_EQ(object->Get<Button>()->CaptionText() + object->Get<Button>()->Icon(), "Openmenu");
    stage.SetScreen({1920, 1080});
    EXPECT_EQ(object->Get<Button>()->CaptionText() + object->Get<Button>()->Icon(), "Open the listlist");
}

TEST_F(WhenPortraitTest, FaultsAreNamed) {
    for (const auto& [changes, complaint] : std::vector<std::pair<const char*, const char*>>{
             {"Imag.color: red", "there is no class Imag"},
             {"Image.colour: red", "Image has no field colour"},
             {"Image.color: reddish", "\"reddish\" is no value for Image.color"},
             {"VerticalGroup.spacing: 2", "has no VerticalGroup"},
             {"active", "should read \"Class.field: value\""}}) {
        // A new list for each text, so one round's fault doesn't count in the next.
        ProblemList list;
        stage.Load(Concat("<object rect=\"fill\"><Image/><WhenPortrait changes=\"", changes, "\"/></object>"));
        // ASSERT and not EXPECT, since the next line reads the first entry.
        ASSERT_EQ(list.problems.size(), 1u) << changes;
        EXPECT_NE(list.problems[0].text.find(complaint), std::string::npos) << list.problems[0].text;
    }
}
