/*
 * Keeps a second camera and its mask at a pixel offset from the middle of the view. Clicks and
 * drags are turned into such an offset, and SetTarget clamps it, places the mask and turns the
 * camera. Every late update scales the mask and, if the view has moved, sets the same offset
 * again.
 */
#include "foundation/scene/camera_mask.h"

#include "engine/platform/input.h"

REGISTER_RECORD(PosDelta, FIELD(pos), FIELD(delta));
REGISTER_COMPONENT(CameraMask, FIELD(autoUpdate), FIELD(mask), FIELD(maskEnabled), FIELD(startEnabled), FIELD(depth), FIELD(size),
                   FIELD(compensation), FIELD(activateChilds), METHOD(SetTarget), METHOD(Switch), METHOD(SetState), METHOD(Reset),
                   METHOD(ResetDrag), METHOD(PutAtRelative), METHOD(WasClicked), METHOD(WasDraggedAbs), OPEN_TO_CONTENT);

void CameraMask::OnStart() {
    lens = Get<Camera>();
    if (!lens) LogWarning("CameraMask: targetCamera not found");
    if (!mask) LogWarning("CameraMask: mask not defined");
    if (!lens || !mask) return Destroy();
    // Collected once, so children added later aren't switched with the lens.
    for (SceneObject* child : object->Children()) children.push_back(child);
    // The pixel rectangle comes first, since SetTarget measures the middle and the limits from it.
    SetPixelSize();
    SetTarget(Vec2(0));
    lastCamPos = transform->Position();
    initialized = true;
    SetState(startEnabled);
}

void CameraMask::OnEnable() {
    // Enabling before OnStart has run is ignored; OnStart sets the state itself at its end.
    if (initialized) SetState(startEnabled);
}

void CameraMask::SetState(bool state) {
    maskEnabled = state;
    Adjust();
}

void CameraMask::Reset() {
    SetState(startEnabled);
    delta = Vec2(0);
    SetTarget(Vec2(0));
}

// The camera is off with the lens, yet its place goes on.
void CameraMask::Adjust() {
    if (lens) lens->SetEnabled(maskEnabled);
    if (!activateChilds) return;
    for (const auto& child : children) {
        if (child) child->SetActive(maskEnabled);
    }
}

// ---- where the lens is ----

void CameraMask::SetTarget(Vec2 pos) {
    const Camera* view = Camera::Main();
    if (!lens || !mask || !view) return;
    const Rect area = lens->PixelRect();
    const Vec2 middle = area.Center(), at = PutInRange(area.min, middle + pos, area.max);
    // In a view of 800 by 600 an offset of (500, 0) is clamped from x 900 to 800, so (400, 0) is
    // stored.
    targetPos = at - middle;
    const Vec3 maskPoint = ScreenToWorld(at, *lens, depth);
    // Compensation 0 looks at the middle of the view, 0.5 at half the offset, and 1 or more at the
    // full offset.
    const Vec3 lookPoint = ScreenToWorld(middle + targetPos * (compensation < 1 ? Clamp01(compensation) : 1), *view, depth);
    const Vec3 up = view->transform->Up();
    mask->transform->SetPosition(maskPoint);
    transform->LookAt(lookPoint, up);
    mask->transform->LookAt(transform->Position(), up);
}

void CameraMask::ResetDrag(Vec2 newPos) {
    // Keeps the distance between grip and lens. With the lens at (100, 0) and a click at (120, 0)
    // it is (-20, 0), so a drag to (150, 0) sets (130, 0) and the lens doesn't jump to the
    // pointer.
    delta = targetPos - newPos;
    targetPos = newPos;
}

void CameraMask::PutAtRelative(Vec2 pos) {
    if (lens) lens->viewport = Rect::FromSize(pos, lens->viewport.Size());
}

void CameraMask::SetPixelSize() {
    if (lens && Camera::Main()) lens->SetPixelRect(Camera::Main()->PixelRect());
}

void CameraMask::SetSizes() {
    const Camera* view = Camera::Main();
    // Equal fields of view give `size` itself; a lens of 30 degrees in a view of 60 gives half of
    // it.
    if (lens && mask && view) mask->transform->SetLocalScale(Vec3(size * lens->fieldOfView / view->fieldOfView));
}

// ---- by the pointer ----

void CameraMask::WasClicked(Vec2 pos) {
    if (lens) ResetDrag(pos - lens->PixelRect().Center());
}

void CameraMask::WasDraggedAbs(const PosDelta& posDelta) {
    if (lens) SetTarget(delta + posDelta.pos - lens->PixelRect().Center());
}

// ---- with the view ----

bool CameraMask::HasMoved() const {
    const Camera* view = Camera::Main();
    return Distance(transform->Position(), lastCamPos) >= 1e-5f ||
           (view && Distance(lens->viewport.Center(), view->viewport.Center()) >= 1e-5f);
}

void CameraMask::OnLateUpdate() {
    if (!initialized || !lens) return;
    if (Input().keyboard.present && Input().keyboard.Released(Key::Z)) Switch();
    if (autoUpdate && HasMoved()) {
        SetPixelSize();
        SetTarget(targetPos);
    }
    SetSizes();
    // Stored last, because HasMoved compares with the place of the frame before.
    lastCamPos = transform->Position();
}
