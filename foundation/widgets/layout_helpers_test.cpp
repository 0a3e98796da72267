/*
 * Loads small scenes from markup, lets frames pass on a simulated screen and compares rectangles,
 * grid cells, log lines and scales with numbers that can be worked out by hand. The fixture's
 * screen size goes into many of them, so a change there shifts results in several tests. Where
 * components do the work, a change needs a frame before its result is read; the static rectangle
 * helpers act at once.
 */
#include <gtest/gtest.h>

#include "engine/render/camera.h"
#include "engine/testing/stage.h"
#include "foundation/widgets/canvas_helpers.h"
#include "foundation/widgets/grid_helpers.h"
#include "foundation/widgets/rect_followers.h"
#include "foundation/widgets/rect_utils.h"
#include "foundation/widgets/screen_sizes.h"

class LayoutHelpers : public testing::Test {
protected:
    LayoutHelpers() { stage.SetScreen({1000, 2000}); }
    static RectTransform* Box(SceneObject* root, const char* name) { return root->FindWithInactive(name)->Get<RectTransform>(); }
    Stage stage;
};

TEST_F(LayoutHelpers, RectanglesAreMovedByTheirCorners) {
    auto* root = stage.Load(R"(<object rect="left-bottom" size="800 600"><object name="Box" rect="left-bottom" size="200 100"/></object>)");
    auto* box = Box(root, "Box");
    box->SetPivot({0.5f, 0.5f});
    box->SetAnchoredPosition({400, 300});
    // The size grows around the pivot at (400, 300): half of 300 and 200 to each side gives 250 to
    // 550 and 200 to 400.
    RectTransformUtils::SetSize(box, {300, 200});
    EXPECT_EQ(box->WorldRect(), (Rect{{250, 200}, {550, 400}}));
    // Only the anchors change: 250 / 800 = 0.3125 and 550 / 800 = 0.6875 across, a third and two
    // thirds upwards. That leaves no offsets, hence the size delta of 0.
    RectTransformUtils::AnchorToCorners(box);
    EXPECT_EQ(box->WorldRect(), (Rect{{250, 200}, {550, 400}}));
    EXPECT_EQ(box->SizeDelta(), Vec2(0));

    const struct { void (*place)(RectTransform*, Vec2); Vec2 corner; } cases[] = {
        {&RectTransformUtils::SetBottomLeftPosition, {0, 0}}, {&RectTransformUtils::SetTopLeftPosition, {0, 1}},
        {&RectTransformUtils::SetBottomRightPosition, {1, 0}}, {&RectTransformUtils::SetRightTopPosition, {1, 1}}};
    for (const auto& c : cases) {
        c.place(box, {40, 50});
        const Rect now = box->WorldRect();
        // A corner is a share of the size: {1, 0} means min plus the whole width. The parent's
        // space matches the world here, so the asked point can be compared with the world
        // rectangle.
        EXPECT_LT(Distance(now.min + now.Size() * c.corner, Vec2(40, 50)), 0.01f) << c.corner.x << c.corner.y;
    }
    RectTransformUtils::BlowUpSize(box);
    EXPECT_EQ(box->WorldRect(), root->Get<RectTransform>()->WorldRect());
}

TEST_F(LayoutHelpers, ARectangleSpansBetweenOthers) {
    auto* root = stage.Load(R"(<object rect="fill"><Canvas/>
        <object name="Left" rect="left-bottom" position="100 900" size="0 0"/><object name="Right" rect="left-bottom" position="700 100" size="0 0"/>
        <object name="Bar" rect="center" size="50 50" position="0 40"><ExternalAnchors leftAnchor="../Left" rightAnchor="../Right"/></object>
        <object name="Other" rect="center" size="50 50" position="0 40"><ExternalAnchors leftAnchor="../Left"/></object></object>)");
    stage.Frame(2);
    // Only x comes from the left and right pair: 700 - 100 = 600 wide around 400, though the two
    // lie at different heights. Upwards Bar keeps its own 1000 + 40, with 25 to each side.
    EXPECT_EQ(Box(root, "Bar")->WorldRect(), (Rect{{100, 1015}, {700, 1065}}));
    // Half a pair has no effect, so x stays at 500 with 25 to each side.
    EXPECT_EQ(Box(root, "Other")->WorldRect(), (Rect{{475, 1015}, {525, 1065}}));
}

TEST_F(LayoutHelpers, ARectangleFollowsItsReferenceWithinLimits) {
    auto* root = stage.Load(R"(<object rect="fill"><Canvas/>
        <object name="Place" rect="top" size="300 80"/>
        <object name="Options" rect="top" size="10 10"><CopyReferenceRectTransform reference="../Place" limitYPos="true" minYPos="-260" maxYPos="-220"/></object>
        <object name="Size" rect="center"><UICopySize copyFrom="../Place"/></object>
        <object name="Wrong" rect="top"><CopyReferenceRectTransform reference="../Place" limitYPos="true" minYPos="-220" maxYPos="-260"/></object></object>)");
    auto *place = Box(root, "Place"), *options = Box(root, "Options");
    // Places above, within and below the limits: -100 is cut to -220, -240 passes, -500 is raised
    // to -260. The x of 30 has no limits.
    const struct { float at, y; } cases[] = {{-100, -220}, {-240, -240}, {-500, -260}};
    for (const auto& c : cases) {
        place->SetAnchoredPosition({30, c.at});
        stage.Frame();
        EXPECT_EQ(options->AnchoredPosition(), Vec2(30, c.y));
    }
    EXPECT_TRUE(stage.Logged("Asked to limit y position on CopyReferenceRectTransform, but min and max are inconsistent."));
    // Limits in the wrong order are dropped after the message, so this one follows the last case
    // down to -500.
    EXPECT_EQ(Box(root, "Wrong")->AnchoredPosition().y, -500);
    EXPECT_EQ(Box(root, "Size")->Size(), Vec2(300, 80));
}

TEST_F(LayoutHelpers, SizesAreSharesOfTheScreen) {
    auto* root = stage.Load(R"(<object rect="fill"><Canvas/><CanvasScaler scaleFactor="2"/>
        <object name="Scaled"><LayoutElement/><MCLayoutHandler heightInScreenPercentage="0.1"/></object>
        <object name="Plain"><LayoutElement/><SetPreferredSize preferredWidthInScreenPercentage="0.2"/></object>
        <object name="Bad"><MCLayoutHandler/></object>
        <object name="Upright" rect="center"><UIChangeRectTransformWhenVertical minAnchor="0 0" maxAnchor="1 0.5" minOffset="10 0" maxOffset="-10 0"/></object>
        <object name="Wide"><CanvasGroup/><ShowCanvasOnlyInVertical onlyInVertical="false" myCanvasGroup="."/></object></object>)");
    stage.Frame();
    const auto* scaled = Box(root, "Scaled")->Get<LayoutElement>();
    // 0.1 of 2000 pixels is 200, which the scale factor of 2 turns into 100 canvas units.
    EXPECT_FLOAT_EQ(scaled->preferredHeight, 100);
    EXPECT_FLOAT_EQ(scaled->preferredWidth, -1);
    // SetPreferredSize doesn't divide by the canvas scale: 0.2 of 1000 stays 200.
    EXPECT_FLOAT_EQ(Box(root, "Plain")->Get<LayoutElement>()->preferredWidth, 200);
    EXPECT_TRUE(stage.Logged("Improper setup of MCLayoutHandler, no layout on element or no canvasScaler on parent and compensate == true."));
    // The canvas measures 500 by 1000 units at this scale; its full width less 10 on each side and
    // half its height give 480 by 500.
    EXPECT_EQ(Box(root, "Upright")->Size(), Vec2(480, 500));
    EXPECT_FLOAT_EQ(Box(root, "Wide")->Get<CanvasGroup>()->alpha, 0);
}

TEST_F(LayoutHelpers, GridsTakeTheirCellsFromWhatIsAround) {
    auto* root = stage.Load(R"(<object rect="left-bottom" size="1000 800">
        <object name="Filled" rect="fill"><GridGroup padding="20 0 20 0" spacing="10 0" columns="3"/><GridCellSizeController/></object>
        <object name="Like" rect="fill"><GridGroup columns="4"/>
          <UIGridCellSizeController gridElementRef="../Wide" secondaryGridElementRefForVerticalLayout="../Tall" constraintForGridOnVertical="2"
                                    spacingPercentageOfHeight="0.1" spacingPercentageOfTopPadding="0.25"/></object>
        <object name="Wide" size="300 90"/><object name="Tall" size="100 200"/><object name="None"><UIGridCellSizeController/></object></object>)");
    stage.Frame();
    const auto* filled = Box(root, "Filled")->Get<GridGroup>();
    // Padding of 20 on both sides and two gaps of 10 leave 940 of the 1000 for three columns. The
    // height expected below is 1.5 times the width.
    EXPECT_NEAR(filled->cellSize.x, 313.333f, 0.01f);
    EXPECT_NEAR(filled->cellSize.y, 470, 0.01f);
    const auto* like = Box(root, "Like")->Get<GridGroup>();
    // The screen is upright, so the vertical settings win: 2 columns in place of 4, and cells like
    // Tall. Spacing and top padding still go by Wide's height of 90: 0.1 gives 9, and 0.25 gives
    // 22.5, which ends up as 22.
    EXPECT_EQ(like->columns, 2);
    EXPECT_EQ(like->cellSize, Vec2(100, 200));
    EXPECT_EQ(like->spacing, Vec2(0, 9));
    EXPECT_EQ(like->padding, Vec4(0, 22, 0, 0));
    EXPECT_TRUE(stage.Logged("No reference element set to grid cell size controller. Disabling self."));
    EXPECT_TRUE(stage.Logged("No grid on grid cell size controller game object. Disabling self."));
}

TEST_F(LayoutHelpers, ItemsBreakIntoRows) {
    auto* root = stage.Load(R"(<object rect="left-bottom" size="500 400">
        <object name="Menu" rect="fill"><VerticalGroup spacing="8" controlHeight="false"/><DynamicCellGridController mainHolderMenu="." singleLineHolder="Row" dependentPanelBelow="../Below" cover="../Cover"/>
          <object name="Row" size="0 50"><HorizontalGroup padding="10 0 10 0" spacing="5" controlWidth="false"/>
            <object name="a" size="200 40"/><object name="b" size="200 40"/><object name="c" size="100 40"/><object name="d" size="300 40"/>
            <object name="off" size="900 40" active="false"/>
          </object></object>
        <object name="Below" rect="fill"/><object name="Cover"/></object>)");
    stage.Frame(3);
    SceneObject* menu = root->Child("Menu");
    ASSERT_EQ(menu->ChildCount(), 2);
    const auto names = [](SceneObject* row) {
        std::string text;
        for (SceneObject* item : row->Children()) text += item->IsActive() ? item->Name() : "";
        return text;
    };
    // The padding leaves 480 of 500. a and b take 200 + 5 + 200 = 405; c would make it 510 and
    // opens a second row, where d still fits. The inactive item of 900 mustn't take part.
    EXPECT_EQ(names(menu->Child(0)), "ab");
    EXPECT_EQ(names(menu->Child(1)), "cd");
    // The second row adds its 50 and the menu's spacing of 8, and the panel's top edge goes down
    // by as much.
    EXPECT_EQ(Box(root, "Below")->OffsetMax(), Vec2(0, -58));
    EXPECT_FALSE(root->Child("Cover")->IsActive());
}

TEST_F(LayoutHelpers, ACanvasCoversTheThingItLiesOn) {
    auto* board = stage.Load(R"(<object name="Board" position="1 2 3" scale="4 2 1"><object name="Canvas" rect="center"><Canvas mode="World"/><CanvasOnObject/></object></object>)");
    auto* canvas = Box(board, "Canvas");
    stage.Frame();
    // The canvas has 100 units for each unit of the world, so a board scaled 4 by 2 needs 400 by
    // 200.
    EXPECT_EQ(canvas->Size(), Vec2(400, 200));
    EXPECT_LT(Distance(canvas->ToWorld({200, 100, 0}), {3, 3, 3}), 1e-3f);  // its corner
    board->transform->SetLocalScale({1, 1, 1});
    stage.Frame();
    EXPECT_EQ(canvas->Size(), Vec2(100, 100));

    auto* loose = stage.Load<CanvasOnObject>(R"(<object rect="center"><Canvas mode="World"/><CanvasOnObject targetTransform="/Board"/></object>)");
    stage.Frame();
    EXPECT_LT(Distance(loose->transform->Position(), {1, 2, 3}), 1e-3f);
    board->SetActive(false);
    stage.Frame();
    // This canvas isn't a child of the board and stays active without it, so a scale of 0 has to
    // hide it.
    EXPECT_EQ(loose->transform->LocalScale(), Vec3(0));
    board->SetActive(true);
    stage.Frame();
    EXPECT_EQ(loose->transform->LocalScale(), Vec3(0.01f, 0.01f, 1));
}

TEST_F(LayoutHelpers, AMarkStaysOverAThingOfTheScene) {
    stage.Load(R"(<scene><object name="Eye" tag="MainCamera"><Camera/></object><object name="Thing" position="0 0 5"/></scene>)");
    auto* mark = stage.Load<RectTransform>(R"(<object rect="fill"><Canvas/><object name="Mark" rect="center"><AnchorWorldScreen targetAnchor="/Thing"/></object></object>)");
    stage.Frame(2);
    // Straight ahead of the camera is the middle of the 1000 by 2000 screen; z is the distance of
    // 5.
    EXPECT_LT(Distance(Box(mark->object, "Mark")->Position(), {500, 1000, 5}), 0.01f);
}
