/*
 * Translates mouse, wheel and fingers into commands for one camera rig. At their start the
 * controls register handlers with ScreenInput; these handlers and the touch code in OnUpdate scale
 * what they read and call the rig's methods for turning, moving, zooming or unselecting. One
 * finger turns and two fingers go forth and back, so the two touch paths do not compete for the
 * same touches.
 */
#include "scene_lessons/camera_input/rig/self_input.h"

#include "engine/ui/events.h"
#include "lesson_scene/camera/main_camera.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"

REGISTER_COMPONENT(MCSelfInput, FIELD(targetCamera), FIELD(scale), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCSMouseDragRotate, BASE(MCSelfInput), FIELD(targetButton), FIELD(invertX), FIELD(invertY), FIELD(ignoreStatic),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCSMouseDragMove, BASE(MCSelfInput), FIELD(targetButton), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCSMouseWheelMove, BASE(MCSelfInput), FIELD(invertAxis), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCSMouseWheelZoom, BASE(MCSelfInput), FIELD(invertAxis), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MCSMouseDragUnselect, BASE(MCSelfInput), FIELD(targetButton), OPEN_TO_CONTENT);

static constexpr float kDegreesAPixel = 0.5f;
static constexpr float kUnitsAPixel = 0.5f;
static constexpr float kUnitsANotch = 0.5f;
static constexpr float kOfOneFinger = 0.01f;  // it already drags; this comes on top
static constexpr float kPinchSensibility = 0.01f;

void MCSelfInput::OnCreate() {
    if (!targetCamera) targetCamera = Get<MCam>();
    // Without a rig there is nobody to command, so the control removes itself.
    if (!targetCamera) Destroy();
}

// Fingers on the scene. Those that began on the interface belong to it.
static std::vector<Touch> FreeTouches() {
    std::vector<Touch> free;
    for (const Touch& touch : Input().touches) {
        if (!touch.released && HitInterface(touch.start).empty()) free.push_back(touch);
    }
    return free;
}

// ---- turning ----

void MCSMouseDragRotate::OnStart() { ScreenInput::Drag({this, &MCSMouseDragRotate::OnDrag}, nullptr, targetButton); }

void MCSMouseDragRotate::OnDrag() {
    if (!targetCamera || QelMainCameraManager::IsCameraLocked()) return;
    // With one drag a frame the count swings between 2 and 3, as OnUpdate takes one off and the
    // drag adds one. When the drags stop it runs down to 0, and the next one counts as a first
    // movement again.
    if (timeout == 0) {  // the first movement only says that it is a drag
        timeout = 3;
        return;
    }
    ++timeout;
    const Vec2 way = ScreenInput::DeltaPos();
    if (ignoreStatic && way == Vec2(0)) return;
    targetCamera->Interrupt();
    // Ten pixels to the right become 5 degrees; with invertY set, ten along y become -5.
    targetCamera->RotateBy(Vec2(invertX ? -way.x : way.x, invertY ? -way.y : way.y) * kDegreesAPixel);
}

void MCSMouseDragRotate::OnUpdate() {
    if (!targetCamera || QelMainCameraManager::IsCameraLocked()) return;
    if (timeout > 0) --timeout;
    const std::vector<Touch> touches = FreeTouches();
    if (touches.size() != 1) return;
    targetCamera->Interrupt();
    // One unit of movement is worth 0.005 degrees here, and y is flipped whatever invertY says.
    targetCamera->RotateBy(touches[0].movement * Vec2(1, -1) * (kDegreesAPixel * kOfOneFinger));
}

// ---- moving ----

void MCSMouseDragMove::OnStart() { ScreenInput::Drag({this, &MCSMouseDragMove::OnDrag}, nullptr, targetButton); }

void MCSMouseDragMove::OnDrag() {
    if (!targetCamera) return;
    targetCamera->Interrupt();
    targetCamera->MoveBy(targetCamera->transform->VectorToWorld(Vec3(ScreenInput::DeltaPos() * kUnitsAPixel, 0)));
}

void MCSMouseWheelMove::OnStart() { ScreenInput::Wheel({this, &MCSMouseWheelMove::OnSlider}); }

void MCSMouseWheelMove::MoveForward(float share) {
    targetCamera->MoveBy(targetCamera->transform->Forward() * (share * kUnitsANotch));
}

void MCSMouseWheelMove::OnSlider() {
    if (!targetCamera || QelMainCameraManager::IsCameraLocked()) return;
    // A fast wheel that reports 3 still counts as one notch, which moves the camera half a unit.
    const float notches = Clamp(Input().mouse.wheel.y, -1, 1);
    targetCamera->Interrupt();
    MoveForward(invertAxis ? -notches : notches);
}

// Measured along the line between the fingers where they began.
void MCSMouseWheelMove::OnUpdate() {
    if (!targetCamera || QelMainCameraManager::IsCameraLocked()) return;
    const std::vector<Touch> touches = FreeTouches();
    if (touches.size() != 2) return;
    // Fingers that began 100 apart and now spread by 10 give 100 - 90 = 10, so a share of 0.1 and
    // a step of 0.05 units forward. Drawn together by 10 they give 100 - 110 = -10, a step back.
    const Vec2 apart = touches[0].start - touches[1].start, change = touches[0].movement - touches[1].movement;
    MoveForward(Clamp((Length(apart) - Length(apart - change)) * kPinchSensibility, -1, 1));
}

// ---- field of view ----

void MCSMouseWheelZoom::OnStart() { ScreenInput::Wheel({this, &MCSMouseWheelZoom::OnWheel}); }

void MCSMouseWheelZoom::OnWheel() {
    const float wheel = ScreenInput::MouseWheel();
    // A positive wheel hands ZoomBy a negative value unless invertAxis is set, for a positive
    // scale. At 0 no command is sent.
    if (targetCamera && wheel != 0) targetCamera->ZoomBy(scale * (invertAxis ? wheel : -wheel));
}

// ---- selection ----

void MCSMouseDragUnselect::OnStart() { ScreenInput::DragStart({this, &MCSMouseDragUnselect::OnDrag}, nullptr, targetButton); }

void MCSMouseDragUnselect::OnDrag() {
    if (targetCamera) targetCamera->UnSelect();
}
