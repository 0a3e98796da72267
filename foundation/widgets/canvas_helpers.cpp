/*
 * Fits a canvas over a scene object, gives a canvas to the main camera, and shows or hides a
 * canvas group by the screen's shape. The fitting runs at the start and in each late update, but
 * skips its work while the compared values stay the same. The other two act once, at the start.
 */
#include "foundation/widgets/canvas_helpers.h"

#include <cmath>

#include "engine/platform/input.h"
#include "engine/render/camera.h"

REGISTER_COMPONENT(CanvasOnObject, FIELD(targetTransform), FIELD(targetCanvas), FIELD(resolution), FIELD(constantUpdate),
                   METHOD(CalculateSizes), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CanvasMainCamera, FIELD(targetCanvas), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ShowCanvasOnlyInVertical, FIELD(onlyInVertical), FIELD(myCanvasGroup), OPEN_TO_CONTENT);

void CanvasOnObject::OnStart() {
    Initialize();
    CalculateSizes();
}

void CanvasOnObject::Initialize() {
    if (!targetTransform && object->Parent()) targetTransform = object->Parent()->transform;
    if (!targetCanvas) targetCanvas = static_cast<RectTransform*>(transform);
}

void CanvasOnObject::CalculateSizes() {
    if (!targetTransform || !targetCanvas) return;
    const Vec3 size = targetTransform->object->IsActive() ? targetTransform->LocalScale() : Vec3(0);
    const Vec3 position = targetTransform->Position();
    // Rotation isn't compared, so a target that only turns is followed only with constantUpdate.
    // The initial lastSize of -1 lets the first call through for ordinary scales.
    const bool isSame = Near(size, lastSize) && Near(position, lastPosition) && std::abs(resolution - lastResolution) < 1e-5f;
    if (isSame && !constantUpdate) return;
    lastSize = size;
    lastPosition = position;
    lastResolution = resolution;

    // A canvas directly below its target inherits place and scale, so the factor stays 1.
    // Elsewhere the scale of its own parent is divided out: a target scale of 6 under a parent
    // scale of 2 gives 3.
    Vec2 factor(1);
    const SceneObject* parent = targetCanvas->object->Parent();
    if (parent != targetTransform->object) {
        targetCanvas->SetPosition(position);
        targetCanvas->SetRotation(targetTransform->Rotation());
        const Vec3 own = targetTransform->Scale(), outer = parent ? parent->transform->Scale() : Vec3(1);
        for (int axis : {0, 1}) {
            if (outer[axis] != 0) factor[axis] = own[axis] / outer[axis];
        }
    }
    const bool isSeen = size.x > 0 && size.y > 0 && resolution != 0;
    // A scale of 2 at resolution 100 gives 200 units, each shrunk by 1/200 before the factor. A
    // size or resolution of 0 would divide by zero, so the canvas collapses instead.
    targetCanvas->SetLocalScale(isSeen ? Vec3(factor / (Vec2(size) * resolution), 1) : Vec3(0));
    targetCanvas->SetSize(Vec2(size) * resolution);
}

void CanvasMainCamera::OnStart() {
    if (!targetCanvas) targetCanvas = Get<Canvas>();
    if (!targetCanvas) return;
    targetCanvas->camera = Camera::Main();
    targetCanvas->SetMode(CanvasMode::Camera);
}

void ShowCanvasOnlyInVertical::OnStart() {
    if (!myCanvasGroup) return;
    const Int2 screen = Input().screenSize;
    // Both comparisons are strict, so a square screen hides the group in either setting.
    const bool isShown = onlyInVertical ? screen.x < screen.y : screen.y < screen.x;
    myCanvasGroup->SetAlpha(isShown ? 1 : 0);
    myCanvasGroup->SetInteractable(isShown);
    myCanvasGroup->SetBlocksPointer(isShown);
}
