/*
 * Turns touches and mouse input into three things on an orbit rig: the input of its axes, the
 * scale of its orbits and the place of its centre. The update clears the axis input, stops if the
 * interface holds the pointer or another rig drives, and then reads touches in preference to the
 * mouse. The original orbits, angles and centre are kept apart from the rig's present ones;
 * setters change the originals and the reset copies them back. Initialisation records these
 * originals, so it has to come before any of that, and the setters call for it themselves.
 */
#include "lesson_scene/camera/orbit_input.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "lesson_scene/camera/main_camera.h"

// After the camera manager, whose lock it heeds.
REGISTER_COMPONENT(FreelookCameraZoomPanAndInputMap, FIELD(myFreelook), FIELD(xSpeedMultiplier), FIELD(ySpeedMultiplier), FIELD(minScale),
                   FIELD(maxScale), FIELD(wheelSensibility), FIELD(pinchSensibility), FIELD(mobileExtraSensibility), FIELD(dragSensibility),
                   FIELD(dragLimits), FIELD(minYRot), FIELD(maxYRot), FIELD(blockRefresh), FIELD(onClickEvent), ORDER(10), OPEN_TO_CONTENT);

void FreelookCameraZoomPanAndInputMap::Initialize() {
    if (initialized) return;
    // Set before the rig is looked for, so a view without one logs its error once and later calls
    // return at once.
    initialized = true;
    if (!myFreelook) myFreelook = object->GetBelowWithInactive<OrbitRig>();
    if (!myFreelook) return LogError("Badly setup View controller for FreelookCamera");
    // Keeps the unscaled view, 1, strictly between the two limits.
    minScale = Clamp(minScale, 0.05f, 0.99f);
    maxScale = Clamp(maxScale, 1.01f, 5);
    // The axes get their input from Turn, so their own input names are emptied.
    myFreelook->horizontal.inputName.clear();
    myFreelook->vertical.inputName.clear();
    origXRot = myFreelook->horizontal.value;
    origYRot = myFreelook->vertical.value;
    originalOrbits = myFreelook->orbits;
    volumeDragBox = dragLimits ? dragLimits->Get<BoxCollider>() : nullptr;
    if (volumeDragBox) ComputeDragZone(*volumeDragBox);
    if (!myFreelook->follow) {
        // The new centre is created under the rig's parent and not under the rig, which is itself
        // going to follow it.
        SceneObject* center = SceneObject::Create("Center", myFreelook->object->Parent());
        myFreelook->follow = myFreelook->lookAt = center->transform;
    }
    origDragPos = myFreelook->follow->LocalPosition();
}

bool FreelookCameraZoomPanAndInputMap::IsReady() {
    // Setters may come before OnStart, so they initialise through here.
    Initialize();
    return myFreelook && myFreelook->follow;
}

// How many of its sides count decides whether the centre moves along a line, on a plane or in a box.
void FreelookCameraZoomPanAndInputMap::ComputeDragZone(const BoxCollider& box) {
    const Vec3 size = box.Size();
    const float longest = std::max({size.x, size.y, size.z});
    // A side counts if it exceeds 11% of the longest. For 10 x 1 x 1 the bar is 1.1 and one side
    // counts: a line. 10 x 5 x 1 gives a plane, a cube a box.
    const int longSides = (size.x > longest * 0.11f) + (size.y > longest * 0.11f) + (size.z > longest * 0.11f);
    dragType = longSides == 2 ? PLANE : BOX;
    if (longSides != 1) return;
    const Transform& place = *box.transform;
    // The exact comparison works because longest is a copy of one of the sides. The axis comes
    // from the transform, so the line turns with the box.
    const Vec3 along = size.x == longest ? place.Right() : size.y == longest ? place.Up() : place.Forward();
    dragType = LINE;
    lineDragA = place.Position() + along * (longest * 0.5f);
    lineDragB = place.Position() - along * (longest * 0.5f);
    lineDragSize = Distance(lineDragA, lineDragB);
}

// ---- how it is set up ----

void FreelookCameraZoomPanAndInputMap::ResetViewToDefault() {
    // The first test must precede IsReady, which would initialise the view; before that there are
    // no recorded originals to restore.
    if (!initialized || blockRefresh || !IsReady()) return;
    myFreelook->follow->SetLocalPosition(origDragPos);
    myFreelook->orbits = originalOrbits;
    myFreelook->horizontal.value = origXRot;
    myFreelook->vertical.value = origYRot;
    // Goes with the restored orbits, or the next zoom would start from the old scale.
    currScale = 1;
    TakeMainCamera();
}

// Where a step's objects have several views at once, the one chosen last has the camera.
void FreelookCameraZoomPanAndInputMap::TakeMainCamera() {
    if (!myFreelook->IsRunning() || OrbitRig::Driving() == myFreelook) return;
    // Switching the rig off and on makes it the one enabled last.
    myFreelook->SetEnabled(false);
    myFreelook->SetEnabled(true);
}

SceneObject* FreelookCameraZoomPanAndInputMap::GetFocusPointGO() { return IsReady() ? myFreelook->follow->object : nullptr; }

void FreelookCameraZoomPanAndInputMap::SetViewFocusPosition(Vec3 focusPosition) {
    if (!IsReady()) return;
    myFreelook->follow->SetLocalPosition(focusPosition);
    origDragPos = myFreelook->follow->LocalPosition();  // the framing that steps return to
}

// Gives the radius at which a ring of this height lies at the given distance from the centre:
// distance 5 and height 3 give 4. A height beyond the distance gives 0 and not the root of a
// negative number.
static float RadiusAt(float distance, float height) { return std::sqrt(std::max(distance * distance - height * height, 0.f)); }

void FreelookCameraZoomPanAndInputMap::SetViewIdealDistance(float dist) {
    if (!IsReady()) return;
    // The heights stay and the originals change, so that later zooming and resets start from the
    // new distance. SetScale(1) then hands them to the rig without zoom.
    originalOrbits.top.radius = RadiusAt(dist, originalOrbits.top.height);
    originalOrbits.middle.radius = dist;
    originalOrbits.bottom.radius = RadiusAt(dist, originalOrbits.bottom.height);
    SetScale(1);
}

void FreelookCameraZoomPanAndInputMap::SetVerticalSpread(float spread) {
    if (!IsReady()) return;
    const float radius = RadiusAt(originalOrbits.middle.radius, spread / 2);
    // With a spread of 6 and a middle radius of 5 the rings are {3, 4}, {0, 5} and {-3, 4}. The
    // present zoom is kept.
    originalOrbits = {{spread / 2, radius}, {0, originalOrbits.middle.radius}, {-spread / 2, radius}};
    SetScale(currScale);
}

void FreelookCameraZoomPanAndInputMap::SetViewMinZoomMultiplier(float mult) {
    if (!IsReady()) return;
    minScale = mult;
    SetScale(mult);
}

void FreelookCameraZoomPanAndInputMap::SetViewMaxZoomMultiplier(float mult) {
    if (!IsReady()) return;
    maxScale = mult;
    SetScale(mult);
}

void FreelookCameraZoomPanAndInputMap::SetScale(float scale) {
    currScale = scale;
    // Scales from the originals and not from the rig's orbits, so steps do not multiply: 1.5
    // followed by 1.2 gives 1.2, not 1.8. Limits are the caller's task.
    myFreelook->orbits = originalOrbits * scale;
}

void FreelookCameraZoomPanAndInputMap::SetInitialAngleX(float initAngleX) {
    if (!IsReady()) return;
    // The width of the range is read first, because SetAngleLimitX lays it anew around the new
    // angle.
    const float range = myFreelook->horizontal.max - myFreelook->horizontal.min;
    origXRot = myFreelook->horizontal.value = initAngleX;
    SetAngleLimitX(range);
}

void FreelookCameraZoomPanAndInputMap::SetAngleLimitX(float angleLimitX) {
    if (!IsReady()) return;
    RigAxis& axis = myFreelook->horizontal;
    axis.wrap = angleLimitX > 359;
    // The limits lie evenly about the present angle: 30 with a limit of 90 gives -15 to 75. Above
    // 359 the axis goes round freely.
    axis.min = axis.wrap ? -180 : axis.value - angleLimitX / 2;
    axis.max = axis.wrap ? 180 : axis.value + angleLimitX / 2;
}

void FreelookCameraZoomPanAndInputMap::SetInitialAngleY(float initAngleY) {
    if (IsReady()) origYRot = myFreelook->vertical.value = initAngleY;
}

void FreelookCameraZoomPanAndInputMap::SetAngleMinY(float angleMinY) {
    Initialize();
    // Just stored; the clamp at the end of OnUpdate applies it.
    minYRot = angleMinY;
}

void FreelookCameraZoomPanAndInputMap::SetAngleMaxY(float angleMaxY) {
    Initialize();
    maxYRot = angleMaxY;
}

// ---- what the learner does ----

void FreelookCameraZoomPanAndInputMap::OnUpdate() {
    if (!IsReady()) return;
    // Input stays on the axes until it is overwritten, so it is cleared before the early return
    // below; otherwise a locked view would keep its last turn.
    Turn(Vec2(0));
    if (QelMainCameraManager::IsCameraLocked() || OrbitRig::Driving() != myFreelook) return;
    if (!Input().touches.empty()) {
        ReadTouches();
    } else if (Input().mouse.present) {
        ReadMouse();
    }
    // std::clamp must not get a lower limit above the upper one. If they cross, the lower wins:
    // 0.6 and 0.4 give 0.6.
    myFreelook->vertical.value = std::clamp(myFreelook->vertical.value, minYRot, std::max(minYRot, maxYRot));
}

void FreelookCameraZoomPanAndInputMap::OnDisable() {
    // No update will clear the input once this is disabled.
    if (myFreelook) Turn(Vec2(0));
}

// The same share of the screen turns it equally on every screen.
static Vec2 OnScreenOf1000(Vec2 pixels) {
    const Int2 screen = ScreenSize();
    // On 1920 x 1080, 54 pixels become 54 * 1000 / 1080 = 50; times a speed of 0.02 that is an
    // input of 1. The inner max prevents a division by zero.
    return pixels * (1000.f / float(std::max(1, std::min(screen.x, screen.y))));
}

void FreelookCameraZoomPanAndInputMap::Turn(Vec2 pixels) {
    const Vec2 input = OnScreenOf1000(pixels) * Vec2(xSpeedMultiplier, ySpeedMultiplier);
    myFreelook->horizontal.input = input.x;
    myFreelook->vertical.input = input.y;
}

void FreelookCameraZoomPanAndInputMap::ReadTouches() {
    const std::vector<Touch>& touches = Input().touches;
    if (touches.size() == 1) return Turn(touches[0].movement * mobileExtraSensibility);
    if (touches.size() != 2) return;
    const Touch &a = touches[0], &b = touches[1];
    // Positions less movements are where the fingers were a frame ago. If they go from 200 to 220
    // apart, the change is 20; at 0.1 and a frame of 0.02 s the scale drops by 0.04, which brings
    // the view nearer.
    const float change = Distance(a.position, b.position) - Distance(a.position - a.movement, b.position - b.movement);
    SetScale(Clamp(currScale - change * pinchSensibility * FrameTime(), minScale, maxScale));
    // The mean of both movements: a pure pinch cancels out and moves nothing.
    Pan((a.movement + b.movement) * 0.5f, mobileExtraSensibility);
}

void FreelookCameraZoomPanAndInputMap::ReadMouse() {
    const MouseInput& mouse = Input().mouse;
    // However far the wheel turned, a frame counts as one notch at most: at 0.1 the scale goes
    // from 1 to 0.9.
    SetScale(Clamp(currScale - wheelSensibility * Clamp(mouse.wheel.y, -1, 1), minScale, maxScale));
    if (mouse.left.held) return Turn(mouse.movement);
    if (mouse.right.held) Pan(mouse.movement, 1);
}

// The scene follows the finger.
void FreelookCameraZoomPanAndInputMap::Pan(Vec2 pixels, float sensibility) {
    const Camera* camera = Camera::Main();
    if (!volumeDragBox || !camera) return;
    ComputeDragZone(*volumeDragBox);  // it may have moved
    const Vec2 way = OnScreenOf1000(pixels) * Vec2(xSpeedMultiplier, ySpeedMultiplier) * (sensibility * dragSensibility * 0.03f);
    Transform& center = *myFreelook->follow;
    // Moves along the camera's own axes, parallel to the picture, and against the drag; the result
    // is then brought back into the domain.
    center.SetPosition(InDragDomain(center.Position() - camera->transform->Up() * way.y - camera->transform->Right() * way.x));
}

Vec3 FreelookCameraZoomPanAndInputMap::InDragDomain(Vec3 position) {
    if (dragType != LINE) return volumeDragBox->ClosestPoint(position);
    const Vec3 along = Normalized(lineDragB - lineDragA);
    // Projects onto the line and cuts at its ends. From A = (5, 0, 0) to B = (-5, 0, 0), the point
    // (2, 3, 0) is 3 along and lands on (2, 0, 0).
    const float way = Dot(position - lineDragA, along);
    return lineDragA + along * Clamp(way, 0, lineDragSize);
}
