/*
 * Checks rectangles, groups and fitters against positions worked out by hand. Tests build small
 * trees with Make, then let RunFrame or RebuildLayout settle them and compare world rectangles.
 * World y points up, while rows and columns fill from the top, so places further down have smaller
 * y. A root without a parent has its pivot at the origin: {0, 0} puts its lower left corner there,
 * {0, 1} its upper left, and the default its center.
 */
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_group.h"

class LayoutTest : public testing::Test {
protected:
    // Objects made by SceneObject::Create live in the shared world, and the tests leave them
    // behind, so it is emptied before the next test.
    void TearDown() override { ResetWorld(); }

    static RectTransform* Make(const char* name, RectTransform* parent, Vec2 size) {
        auto* object = SceneObject::Create(name, parent ? parent->object : nullptr);
        auto* rect = object->GetOrAdd<RectTransform>();
        rect->SetSizeDelta(size);
        return rect;
    }
    static void ExpectRect(const RectTransform* rect, float left, float bottom, float width, float height) {
        const Rect world = rect->WorldRect();
        EXPECT_NEAR(world.min.x, left, 0.01f) << rect->object->Name();
        EXPECT_NEAR(world.min.y, bottom, 0.01f) << rect->object->Name();
        EXPECT_NEAR(world.Size().x, width, 0.01f) << rect->object->Name();
        EXPECT_NEAR(world.Size().y, height, 0.01f) << rect->object->Name();
    }
    static void Write(RectTransform* rect, const char* field, const char* text) {
        const Field* found = rect->Info().FindField(field);
        // ASSERT_TRUE leaves only this helper; the calling test goes on.
        ASSERT_TRUE(found) << field;
        EXPECT_TRUE(found->Reach(rect, true, [&](void* value) { return found->type->FromText(value, text, rect->object); }));
        // The value went in by way of the field's description, past the setters, so the rectangle
        // has to be told.
        rect->OnFieldsChanged();
    }
};

TEST_F(LayoutTest, AnchorsTakePlacesFromTheParent) {
    auto* page = Make("page", nullptr, {800, 600});
    page->SetPivot({0, 0});
    struct Case {
        const char *rect, *field, *value;
        float left, bottom, width, height;
    };
    // Margins are left, top, right, bottom: "8 16 0 32" in a height of 600 leaves 600 - 16 - 32 =
    // 552, starting at 32. For "right-bottom" the left edge is 800 - 24 - 100 = 676.
    for (const Case& c : std::initializer_list<Case>{
             {"right-bottom", "position", "-24 24", 676, 24, 100, 100},
             {"center", "size", "200 50", 300, 275, 200, 50},
             {"fill", "margin", "10", 10, 10, 780, 580},
             {"top-fill", "size", "0 80", 0, 520, 800, 80},
             {"left-fill", "margin", "8 16 0 32", 8, 32, 100, 552},
             {"0.5 0 1 0.5", "margin", "0", 400, 0, 400, 300},
         }) {
        auto* rect = Make(c.rect, page, {100, 100});
        // Anchors first, as the position or margin written next is measured from them.
        Write(rect, "rect", c.rect);
        Write(rect, c.field, c.value);
        ExpectRect(rect, c.left, c.bottom, c.width, c.height);
    }
}

TEST_F(LayoutTest, SettingThePositionMovesTheRectangleAndSizesFollowAtOnce) {
    auto* page = Make("page", nullptr, {800, 600});
    auto* panel = Make("panel", page, {0, 0});
    panel->Fill(20);
    auto* mark = Make("mark", panel, {10, 10});
    mark->SetAnchors({1, 1}, {1, 1});
    // The filled panel reaches to 400 - 20 = 380 and 300 - 20 = 280. The mark is centered on that
    // corner, so it starts 5 before it.
    ExpectRect(mark, 375, 275, 10, 10);

    mark->SetPosition({0, 0, 0});
    EXPECT_EQ(mark->AnchoredPosition(), Vec2(-380, -280));
    // No frame runs in between. The panel's corner moves to 480, 280, and the mark keeps its
    // distance of -380, -280, so its center lands on 100, 0.
    page->SetSizeDelta({1000, 600});
    EXPECT_EQ(panel->Size(), Vec2(960, 560));
    ExpectRect(mark, 95, -5, 10, 10);

    panel->SetSize({300, 200});
    // The anchors span the whole page, so the difference is 300 - 1000 and 200 - 600.
    EXPECT_EQ(panel->SizeDelta(), Vec2(-700, -400));
    // One value that is not finite rejects the whole vector: the height of 0 is not taken over
    // either.
    mark->SetAnchoredPosition({NAN, 0});
    mark->SetSizeDelta({INFINITY, 0});
    EXPECT_EQ(mark->Size(), Vec2(10, 10));
}

TEST_F(LayoutTest, RowsGiveWhatIsLeftToTheFlexibleAndShrinkTowardsTheLeast) {
    auto* row = Make("row", nullptr, {400, 60});
    row->SetPivot({0, 0});
    auto* group = row->object->Add<HorizontalGroup>();
    group->padding = {10, 0, 10, 0};
    group->spacing = 10;
    auto* icon = Make("icon", row, {40, 40});
    auto* text = Make("text", row, {0, 0});
    auto* wish = text->object->Add<LayoutElement>();
    wish->preferredWidth = 100;
    wish->flexibleWidth = 1;
    wish->flexibleHeight = 1;
    auto* hidden = Make("hidden", row, {100, 100});
    hidden->object->SetActive(false);
    RunFrame(0.01f);
    ExpectRect(icon, 10, 10, 40, 40);
    // Padding and spacing leave 400 - 20 - 10 = 370. Icon and text like 40 + 100, and the 230 left
    // over goes to the only flexible child: 100 + 230 = 330.
    ExpectRect(text, 60, 0, 330, 60);

    row->SetSizeDelta({120, 60});
    row->RebuildLayout();
    ExpectRect(icon, 10, 10, 40, 40);
    // Now 120 - 20 - 10 = 90 is too little. The icon keeps its given 40, so the text shrinks to
    // 50.
    ExpectRect(text, 60, 0, 50, 60);

    hidden->object->SetActive(true);
    icon->object->SetActive(false);
    row->SetSizeDelta({400, 60});
    RunFrame(0.01f);
    // The text takes 370 - 100 = 270 from 10 on, so the next child starts at 290. It is higher
    // than the row and hangs out by 20 above and below.
    ExpectRect(hidden, 290, -20, 100, 100);
}

TEST_F(LayoutTest, ColumnsGrowWithWhatTheyHold) {
    auto* column = Make("column", nullptr, {200, 0});
    column->SetPivot({0, 1});
    column->object->Add<VerticalGroup>()->padding = {0, 5, 0, -15};
    column->object->Add<SizeFitter>()->height = true;
    auto* first = Make("first", column, {0, 30});
    auto* inner = Make("inner", column, {0, 0});
    inner->object->Add<VerticalGroup>()->spacing = 4;
    auto* second = Make("second", inner, {50, 20});
    auto* third = Make("third", inner, {0, 20});
    RunFrame(0.01f);
    // The inner column asks for 20 + 4 + 20 = 44; with 30 above it and padding of 5 - 15 = -10
    // that makes 64.
    EXPECT_EQ(column->Size(), Vec2(200, 64));
    ExpectRect(first, 0, -35, 200, 30);
    // A width that was given is kept, while the third child has none and fills the 200.
    ExpectRect(second, 0, -55, 50, 20);
    ExpectRect(third, 0, -79, 200, 20);

    third->SetHeight(50);
    third->object->MoveToFirst();
    RunFrame(0.01f);
    // The inner column now needs 50 + 4 + 20 = 74, so 30 + 74 - 10 = 94.
    EXPECT_EQ(column->Height(), 94);
    ExpectRect(third, 0, -85, 200, 50);

    first->object->Destroy();
    RunFrame(0.01f);
    EXPECT_EQ(column->Height(), 64);
    inner->object->SetParent(nullptr);
    RunFrame(0.01f);
    // Only the padding of -10 is left, and a group never asks for less than 0.
    EXPECT_EQ(column->Height(), 0);
}

TEST_F(LayoutTest, EvenRowsStackWhenOneNeedsMoreThanItsShare) {
    auto* row = Make("row", nullptr, {410, 100});
    row->SetPivot({0, 0});
    auto* group = row->object->Add<EvenGroup>();
    group->spacing = 10;
    auto *a = Make("a", row, {0, 0}), *b = Make("b", row, {0, 0});
    for (auto* child : {a, b}) child->object->Add<LayoutElement>()->SetPreferredHeight(40);
    b->Get<LayoutElement>()->SetPreferredWidth(200);
    row->RebuildLayout();
    ExpectRect(a, 0, 0, 200, 100);
    ExpectRect(b, 210, 0, 200, 100);
    EXPECT_EQ(group->Wish(SizeKind::Preferred, 1), 40);
    // One unit more than the share of (410 - 10) / 2 = 200 tips the row into a stack, which asks
    // for 40 + 10 + 40 = 90 instead of the highest child's 40.
    b->Get<LayoutElement>()->SetPreferredWidth(201);
    row->RebuildLayout();
    ExpectRect(a, 0, 60, 410, 40);
    ExpectRect(b, 0, 10, 410, 40);
    EXPECT_EQ(group->Wish(SizeKind::Preferred, 1), 90);
}

TEST_F(LayoutTest, GridsFillRowByRow) {
    auto* grid = Make("grid", nullptr, {350, 300});
    grid->SetPivot({0, 1});
    auto* group = grid->object->Add<GridGroup>();
    group->cellSize = {100, 50};
    group->spacing = {10, 10};
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(Make("cell", grid, {1, 1}));
    RunFrame(0.01f);
    // Three columns fit into 350, so the fourth cell opens a second row, which ends at 50 + 10 +
    // 50 = 110 below the top.
    ExpectRect(cells[2], 220, -50, 100, 50);
    ExpectRect(cells[3], 0, -110, 100, 50);
    EXPECT_EQ(grid->PreferredSize().y, 300);  // as it was given

    group->fillWidth = true;
    group->columns = 2;
    // The fields were changed directly, so nothing has marked the layout yet.
    group->MarkLayout();
    RunFrame(0.01f);
    // Two columns share 350 - 10, which makes 170 each; the fourth cell is now the second in its
    // row and starts at 180.
    ExpectRect(cells[3], 180, -110, 170, 50);
}

TEST_F(LayoutTest, AspectIsKeptWhenTheParentGrows) {
    auto* frame = Make("frame", nullptr, {200, 100});
    auto* inside = Make("inside", frame, {0, 0});
    inside->object->Add<AspectFitter>()->ratio = 1;
    auto* cover = Make("cover", frame, {0, 0});
    cover->object->Add<AspectFitter>()->SetMode(AspectMode::EnvelopeParent);
    RunFrame(0.01f);
    ExpectRect(inside, -50, -50, 100, 100);
    ExpectRect(cover, -100, -100, 200, 200);
    // Only the parent changes, and both children must follow: the smaller side, 300, now limits
    // the one inside, and the larger, 400, sets the cover.
    frame->SetSizeDelta({300, 400});
    RunFrame(0.01f);
    ExpectRect(inside, -150, -150, 300, 300);
    ExpectRect(cover, -200, -200, 400, 400);
}
