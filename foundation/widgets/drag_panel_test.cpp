/*
 * Drives a grip with a simulated pointer and checks the panel's place, the messages to its targets
 * and the state of two buttons. The grip's own button shows whether a press counted as a tap; the
 * other one is switched by the listener and so shows which messages arrived. Positions are screen
 * pixels with y upwards.
 */
#include "foundation/widgets/drag_panel.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

// On the 800 by 600 screen the centred panel spans (300, 250) to (500, 350) and its grip the top
// 40 pixels, so (400, 330) is the middle of the grip.
class DragPanelTest : public testing::Test {
protected:
    DragPanelTest() {
        stage.SetScreen({800, 600});
        root = stage.Load(R"(<object rect="fill"><Canvas/>
            <object name="Panel" rect="center" size="200 100"><Image/>
              <object name="Grip" rect="top-fill" size="0 40"><Image/><Button/><DragPanel messageTargets="../../Listener"/></object>
            </object>
            <object name="Listener"><OnDragDeactivateButton targetButton="../Other"/></object>
            <object name="Other"><Button/></object></object>)");
        panel = root->Child("Panel")->Get<RectTransform>();
        grip = panel->object->Child("Grip");
        other = root->Child("Other")->Get<Button>();
        grip->Get<Button>()->onClick.Add(stage.Owner(), [this] { ++clicks; });
        stage.Frame();
    }
    Stage stage;
    SceneObject *root, *grip;
    RectTransform* panel;
    Button* other;
    int clicks = 0;
};

TEST_F(DragPanelTest, MovesThePanelInsideItsParentAndTellsItsTargets) {
    stage.Press({400, 330});
    EXPECT_TRUE(other->IsEnabled());
    // Ten pixels are a movement, which sends the message, but stay below the 15 that lock the
    // button.
    stage.MovePointer({390, 330});
    EXPECT_FALSE(other->IsEnabled());
    EXPECT_TRUE(grip->Get<Button>()->Interactable());
    // Adds 50 pixels of path, 60 in all. The panel moves by (-50, -30) from the press, which
    // brings its centre from (400, 300) to (350, 270).
    stage.MovePointer({350, 300});
    EXPECT_FALSE(grip->Get<Button>()->Interactable());
    EXPECT_EQ(panel->WorldRect().Center(), Vec2(350, 270));
    stage.MovePointer({-900, 5000});
    EXPECT_EQ(panel->WorldRect(), (Rect{{0, 500}, {200, 600}}));
    stage.Release();
    // The end is told a frame after the release.
    stage.Frame(2);
    EXPECT_TRUE(other->IsEnabled());
    EXPECT_TRUE(grip->Get<Button>()->Interactable());
    EXPECT_EQ(clicks, 0);
}

TEST_F(DragPanelTest, ATapOnTheGripIsAClick) {
    stage.Click({400, 330});
    // Ten pixels of movement still count as the second tap.
    stage.Drag({400, 330}, {410, 330}, 2);
    stage.Frame();
    EXPECT_EQ(clicks, 2);
    EXPECT_TRUE(other->IsEnabled());
}

TEST_F(DragPanelTest, NothingStaysLockedByAGripThatVanishes) {
    const struct { const char* when; bool released; } cases[] = {{"held", false}, {"just released", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.when);
        stage.Press({400, 330});
        stage.MovePointer({440, 330});
        if (c.released) stage.Release();
        // No frame runs before the checks, so the hiding itself has to free both buttons, even
        // when a release is already waiting.
        panel->object->SetActive(false);
        EXPECT_TRUE(other->IsEnabled());
        EXPECT_TRUE(grip->Get<Button>()->Interactable());
        if (!c.released) stage.Release();
        panel->object->SetActive(true);
        // Back to the centre, so that the next case finds the grip at (400, 330) again.
        panel->SetAnchoredPosition({0, 0});
        stage.Frame();
    }
}

TEST_F(DragPanelTest, APanelWiderThanItsParentHangsOnTheLeft) {
    panel->SetWidth(1000);
    stage.Drag({400, 330}, {430, 300});
    // The left edge starts at -100 and is held at 0, while the height follows the pointer: 250 -
    // 30 = 220.
    EXPECT_EQ(panel->WorldRect().min, Vec2(0, 220));
}

TEST_F(DragPanelTest, OnlyItsLimitsHaveToStayInside) {
    auto* dragger = grip->Get<DragPanel>();
    dragger->panelLimits = grip->Get<RectTransform>();
    const Rect before = panel->WorldRect();
    stage.Frame();
    EXPECT_EQ(panel->WorldRect(), before);
    stage.Drag({400, 330}, {400, -500});
    // The grip stops at the bottom edge, which leaves the 60 pixels of panel under it outside.
    EXPECT_EQ(grip->Get<RectTransform>()->WorldRect().min.y, 0);
    auto* gone = SceneObject::Create("Limits", root)->GetOrAdd<RectTransform>();
    dragger->panelLimits = gone;
    // Destroyed limits count as none, so the whole panel has to fit again. Moving up by 40 would
    // leave its lower edge at -20; the clamp lifts it to 0.
    gone->object->DestroyNow();
    stage.Drag({400, 20}, {400, 60});
    EXPECT_GE(panel->WorldRect().min.y, 0);
}
