#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

// A knob in a round holder: the farther it is pulled, the faster the camera turns, or moves. The arrow keys pull it, too.
class NavigationControlKnob : public Control, public IPotentialDrag, public IDrag, public IMove {
public:
    float limit = 0.45f;  // of the holder's width that it may go from the middle
    Ref<SceneObject> buttonsParent;  // the buttons for both modes: there while the selected object allows both
    Ref<Toggle> dragBtnIcon, rotateBtnIcon;
    Ref<CanvasGroup> canvasGroup;
    float moveScale = 0.1f, rotateScale = 1;  // units and degrees in a sixtieth of a second
    bool allowRotate = true, allowDrag = true;  // until the first selection says what its object allows
    bool locked = false;
    bool invertX = false, invertY = false;

    void SetRotating() { SetMode(true); }
    void SetDragging() { SetMode(false); }
    void UpdateDragAndRotatePermission();

    void OnStart() override;
    void OnUpdate() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.useThreshold = false; }
    void OnDrag(PointerEvent& event) override { pointer = event.position; }
    bool OnMove(Int2) override { return true; }  // OnUpdate follows the keys as long as they are held

private:
    void SetMode(bool rotate);
    void ShowModes();
    void Show(bool visible);
    Vec2 Pull() const;
    void Steer(Vec2 pull);

    bool rotating = true, pressed = false;
    Vec2 pointer{0};
    Ref<MCam> mcam;
};
