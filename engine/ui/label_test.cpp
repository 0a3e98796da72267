/*
 * Checks how text labels measure, wrap, shrink and paint, alone and inside layouts. The fixture
 * loads a page with a canvas for each test; Put hangs XML below it and runs a frame, so the layout
 * has settled before sizes are read. Later changes to a label's text or box are often read back
 * without another frame, so its measurements must follow on demand. Many expectations are bounds
 * rather than exact values, since text sizes depend on the font.
 */
#include "engine/ui/label.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/interface_mesh.h"

// The counters are static: all rows add to the same two, and nothing resets them. A second test
// using this class in the same process would start from the old counts.
class WatchedLabel : public TextGraphic {
public:
    static inline int measured = 0, painted = 0;

    // The comma operator counts first and then returns the base's answer. Only a question for the
    // preferred size adds 1; the other kinds add 0.
    float Wish(SizeKind kind, int axis) override { return measured += kind == SizeKind::Preferred, TextGraphic::Wish(kind, axis); }
    void Paint(Painter& painter) override { ++painted, TextGraphic::Paint(painter); }
};
REGISTER_COMPONENT(WatchedLabel, BASE(TextGraphic));

class LabelTest : public testing::Test {
protected:
    LabelTest() { page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/></object>)"); }

    SceneObject* Put(std::string_view xml) {
        SceneObject* object = stage.Load(xml);
        object->SetParent(page);
        stage.Frame();
        return object;
    }
    static void PaintAll() {
        Painter painter;
        for (const Canvas* canvas : RunningCanvases()) PaintCanvas(*canvas, painter);
    }

    Stage stage;
    SceneObject* page;
};

TEST_F(LabelTest, SizesAreKnownWithoutACanvas) {
    SceneObject* cell = SceneObject::CreateOutside("Cell", nullptr, ClassOf<RectTransform>());
    auto* label = cell->Add<RichLabel>();
    label->SetText("transformação <b>dia</b>");
    const float plain = label->PreferredWidth();
    EXPECT_GT(plain, 100);
    label->SetBold(true);
    EXPECT_GT(label->PreferredWidth(), plain);
    EXPECT_GT(label->PreferredHeight(40), label->PreferredHeight(400));
    label->SetText("trans\u00ADformação <b>dia</b>");  // a soft hyphen takes no room
    // Bold goes off again so that the soft hyphen is the only difference from the text measured
    // first.
    label->SetBold(false);
    EXPECT_EQ(label->PreferredWidth(), plain);
    cell->DestroyNow();
}

TEST_F(LabelTest, BestFitTakesTheLargestSizeThatKeepsWordsWhole) {
    auto* label = Put(R"(<object rect="center" size="200 60"><Label text="Energy of the Sun" size="40" bestFit="true" smallestSize="12"/></object>)")->Get<Label>();
    const float size = label->SizeInUse();
    EXPECT_GT(size, 18);
    EXPECT_LT(size, 40);
    EXPECT_LE(label->Layout().Size().y, 60.1f);
    // With 600 of width the full size fits again. SizeInUse is the fitted size, FontSize the one
    // asked for.
    label->Box().SetSizeDelta({600, 60});
    EXPECT_EQ(label->SizeInUse(), 40);
    EXPECT_EQ(label->FontSize(), 40);
    label->SetText("Energy of the Sun and of all the other stars that we see");
    EXPECT_LT(label->SizeInUse(), 40);
    // Far too small for the text, so the fitted size stops at smallestSize and the text may
    // overflow.
    label->Box().SetSizeDelta({10, 10});
    EXPECT_EQ(label->SizeInUse(), 12);
}

TEST_F(LabelTest, LongCaptionsWrapAndTheirButtonsGrow) {
    SceneObject* column = Put(R"(<object rect="center" size="240 0"><VerticalGroup/><SizeFitter height="true"/>
        <object use="Controls/PrimaryButton" name="Short"><Button text="Next"/></object>
        <object use="Controls/PrimaryButton" name="Long"><Button text="Zusammenfassung der Unterrichtseinheit anzeigen"/></object></object>)");
    stage.Frame();
    const auto height = [&](const char* name) { return static_cast<RectTransform*>(column->Child(name)->transform)->Height(); };
    EXPECT_EQ(height("Short"), 56);
    // The one-line button is 56 high, so more than 70 shows that this one grew with its wrapped
    // caption.
    EXPECT_GT(height("Long"), 70);
    auto* caption = column->Child("Long")->Get<Button>()->caption.Get();
    EXPECT_LE(caption->Layout().Size().y, caption->Box().Height() + 0.1f);
    EXPECT_GE(caption->SizeInUse(), 15);
}

TEST_F(LabelTest, ARowShrinksWhereItCutsNoWord) {
    SceneObject* row = Put(R"(<object rect="center" size="300 40"><HorizontalGroup/>
        <object><Label text="Donaudampfschifffahrt" size="20"/></object>
        <object><Label text="the very many small words of this one" size="20"/></object></object>)");
    const auto* first = row->Child(0)->Get<Label>();
    EXPECT_GE(first->PreferredWidth(), 200);
    // A single word cannot get narrower without being cut, so the second label, which can wrap,
    // has to give up the missing width.
    EXPECT_GE(static_cast<RectTransform*>(row->Child(0)->transform)->Width(), first->PreferredWidth() - 1);
    // The row is 300 wide around x = 960, which puts its right edge at 960 + 150 = 1110. The
    // shrunk labels together must end there.
    EXPECT_NEAR(static_cast<RectTransform*>(row->Child(1)->transform)->WorldRect().max.x, 1110, 1);
}

TEST_F(LabelTest, WhateverIsWrittenIsShownAsWellAsItCanBe) {
    const std::string long1 = std::string(1'000'000, 'a'), words = [] {
        std::string text;
        while (text.size() < 1'000'000) text += "word ";
        return text;
    }();
    // Passing means that layout and painting get through each text; the looks are not compared. In
    // the byte string, FF never occurs in UTF-8, C3 lacks its second byte and E2 82 its third.
    for (const std::string& text : {std::string("<b>open <i>tags"), std::string("</b> closed"), std::string("<size=99999>x"),
                                    std::string("<icon=no_such_icon>"), std::string("\xFF\xC3 \xE2\x82"), std::string("<<<<>>>>"),
                                    std::string(5000, '<'), long1, words, std::string(), std::string("\n\n\n")}) {
        for (const Vec2 size : {Vec2(200, 50), Vec2(0), Vec2(-20, -5)}) {
            if (text.size() > 10'000 && size.x <= 0) continue;  // slow enough as it is
            SceneObject* object = Put("<object rect=\"center\"><RichLabel/></object>");
            auto* label = object->Get<RichLabel>();
            label->Box().SetSizeDelta(size);
            label->SetFont("No such font");
            label->SetBestFit(text.size() < 10'000);
            label->SetText(text);
            stage.Frame();
            PaintAll();
            object->DestroyNow();
        }
    }
    EXPECT_TRUE(stage.Logged("No such font"));
    EXPECT_TRUE(stage.Logged("no_such_icon"));
    EXPECT_TRUE(stage.Logged("is not closed"));
    EXPECT_TRUE(stage.Logged("is not UTF-8"));
}

TEST_F(LabelTest, UnseenLabelsAreNotMeasured) {
    SceneObject* list = Put(R"(<object use="Controls/ScrollList" size="400 400"/>)");
    SceneObject* content = list->Find("Content");
    for (int i = 0; i < 200; ++i) {
        auto* row = SceneObject::Create("Row", content);
        static_cast<RectTransform*>(row->transform)->SetSizeDelta({0, 50});
        row->Add<WatchedLabel>()->SetText(Concat("Row ", i));
    }
    stage.Frame(2);
    PaintAll();
    EXPECT_EQ(WatchedLabel::measured, 0);
    // A view 400 high shows 400 / 50 = 8 rows, and a ninth may touch its edge. PaintAll ran once,
    // so a visible row counts once.
    EXPECT_GE(WatchedLabel::painted, 8);
    EXPECT_LE(WatchedLabel::painted, 9);
}
