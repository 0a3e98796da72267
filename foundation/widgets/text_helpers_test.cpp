/*
 * Loads labels, sliders and input fields with their helper components and checks the resulting
 * sizes, styles and colours. Frames are run between the steps because several helpers do their
 * work in updates or over a few frames. The tests for one common size share a fixture with three
 * labels, one of them inactive.
 */
#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "foundation/widgets/text_sizes.h"
#include "foundation/widgets/text_styles.h"

TEST(TextHelpers, LettersFollowAHeight) {
    Stage stage;
    stage.SetScreen({1080, 1920});
    auto* root = stage.Load(R"(<object rect="fill"><Canvas/><object name="Ref" rect="center" size="10 37"/>
        <object name="half"><Label/><CopyFontSize referenceHeight="../Ref" multiply="0.5"/></object>
        <object name="capped"><Label/><CopyFontSize maxSize="20" multiply="0.02"/></object>
        <object name="share"><Label/><MCFontSize/></object>
        <object name="bare"><MCFontSize/></object></object>)");
    stage.Frame();
    const auto size = [&](const char* name) { return root->Child(name)->Get<Label>()->FontSize(); };
    // Fractions are cut off, not rounded: half of 37 is 18.5 and gives 18. The next label has no
    // reference and takes 0.02 of the screen's 1920, which is 38 before the cap of 20.
    EXPECT_EQ(size("half"), 18);
    EXPECT_EQ(size("capped"), 20);
    EXPECT_EQ(size("share"), 57);
    EXPECT_TRUE(stage.Logged("No text component for MCFontSize."));
    stage.SetScreen({1920, 1080});
    // The component watches its share and not the screen, so the share has to change a little for
    // the new height to count: 1080 times 0.0301 is 32.5, cut to 32.
    root->Child("share")->Get<MCFontSize>()->screenPerc = 0.0301f;
    stage.Frame();
    EXPECT_EQ(size("share"), 32);
}

TEST(TextHelpers, ASliderSetsTheSizeOfLetters) {
    Stage stage;
    auto* setter = stage.Load<TextSizeSetter>(R"(<object rect="center"><Slider max="10" onChange=".:TextSizeSetter.SetSize"/>
        <TextSizeSetter toChangeSize="Text" toPrintSize="Number" targetSlider="."/>
        <object name="Text"><Label/></object><object name="Number"><Label/></object></object>)");
    // This just moves the slider; the labels change because its onChange is wired to SetSize.
    setter->SetStartSize(2.7f);
    EXPECT_EQ(setter->toChangeSize[0]->FontSize(), 15);
    EXPECT_EQ(setter->toPrintSize[0]->Text(), "15");
    EXPECT_FLOAT_EQ(setter->currentSize(), 2.7f);
}

TEST(TextHelpers, StylesAndColoursOfLabels) {
    Stage stage;
    auto* label = stage.Load<Label>(R"(<object rect="center"><Label/><UITextStyleControl/><RichTextControl/>
        <ChangeUITextColor colours="#F00; #0F0; #00F" setOnStart="1"/></object>)");
    stage.Frame();
    auto* style = label->Get<UITextStyleControl>();
    style->SwitchBold();
    style->SetItalic(true);
    EXPECT_TRUE(label->IsBold() && label->IsItalic());
    style->SwitchBold();
    EXPECT_FALSE(label->IsBold());
    label->Get<RichTextControl>()->UnsetRich(true);
    EXPECT_FALSE(label->HasTags());

    auto* colour = label->Get<ChangeUITextColor>();
    // Colours are counted from 0, so setOnStart 1 picks green. Two steps on lead over blue and
    // round to red.
    EXPECT_EQ(label->GetColor(), (Color{0, 1, 0, 1}));
    colour->SetNextColour();
    colour->SetNextColour();
    EXPECT_EQ(label->GetColor(), (Color{1, 0, 0, 1}));
    // 7 is past the end of the three colours, and the current one has to read 0 afterwards.
    colour->SetColour(7);
    EXPECT_EQ(colour->currentColour, 0);
}

class SameSize : public testing::Test {
protected:
    // B has the longest text in a narrow box, so best fit makes it the smallest of the visible
    // labels. C would need even smaller letters in its tiny box but is inactive and must not
    // count.
    SameSize() {
        group = stage.Load<EnsureSameSizeOnText>(R"(<object rect="fill"><Canvas/><EnsureSameSizeOnText texts="A; B; C"/>
            <object name="A" rect="center" size="400 60"><Label text="Yes" bestFit="true" size="40" color="#123456"/></object>
            <object name="B" rect="center" size="90 60"><Label text="Certainly not" bestFit="true" size="40" color="#123456"/></object>
            <object name="C" active="false" rect="center" size="5 5"><Label text="hidden" bestFit="true" size="40"/></object></object>)");
    }
    Stage stage;
    EnsureSameSizeOnText* group;
};

TEST_F(SameSize, AllTakeTheSmallest) {
    // The texts are transparent while they are measured. Six frames cover the three that the
    // measuring waits, plus updates that hand the size on.
    EXPECT_EQ(group->texts[0]->GetColor().a, 0);
    stage.Frame(6);
    EXPECT_EQ(group->texts[0]->GetColor(), Color::FromBytes(0x12, 0x34, 0x56));
    EXPECT_LT(group->texts[1]->SizeInUse(), 30);
    EXPECT_EQ(group->texts[0]->SizeInUse(), group->texts[1]->SizeInUse());
    group->object->SetActive(false);
    EXPECT_EQ(group->texts[0]->FontSize(), 40);
}

TEST_F(SameSize, HiddenWhileMeasuringTheTextsKeepTheirColour) {
    stage.Frame();
    // One frame in, the measuring still waits. If the colours were not given back here, switching
    // on again would save the transparent ones as the originals.
    group->object->SetActive(false);
    group->object->SetActive(true);
    stage.Frame(6);
    EXPECT_EQ(group->texts[0]->GetColor(), Color::FromBytes(0x12, 0x34, 0x56));
}

TEST(TextHelpers, AFieldGrowsWithItsText) {
    Stage stage;
    stage.SetScreen({1000, 800});
    auto* field = stage.Load<InputField>(R"(<object rect="fill"><Canvas/><object name="Field" rect="center" size="10 10"><Image/>
        <InputField label="Area/Text"/><ResizeTextInputToTextArea/>
        <object name="Area" rect="fill"><object name="Text" rect="fill"><Label wrap="false"/></object></object></object></object>)");
    stage.Frame(3);
    auto* box = field->Get<RectTransform>();
    EXPECT_EQ(box->Size(), Vec2(120, 30));
    field->SetText("A rather long line that needs more than the smallest box");
    // The field adapts one axis per frame, so a change of both needs more than one.
    stage.Frame(3);
    EXPECT_GT(box->Width(), 300);
    field->SetText("");
    stage.Frame(3);
    EXPECT_EQ(box->Size(), Vec2(120, 30));
}
