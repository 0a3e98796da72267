/*
 * Keeps rectangles in line with other rectangles, objects or a point in the scene. Missing targets
 * are filled in at the start or at first use, and the late update then writes the result anew, so
 * what others set on the same properties doesn't last. ExternalAnchors can also calculate on
 * demand.
 */
#include "foundation/widgets/rect_followers.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(UICopySize, FIELD(copyFrom), FIELD(copyTo), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CopyReferenceRectTransform, FIELD(reference), FIELD(limitYPos), FIELD(maxYPos), FIELD(minYPos), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ExternalAnchors, FIELD(isZ), FIELD(targetTransform), FIELD(leftAnchor), FIELD(rightAnchor), FIELD(topAnchor),
                   FIELD(bottomAnchor), FIELD(autoUpdate), METHOD(CalculatePosition), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AnchorWorldScreen, FIELD(targetAnchor), FIELD(targetUI), FIELD(targetCamera), OPEN_TO_CONTENT);

// ---- size of another one ----

void UICopySize::OnStart() {
    if (!copyTo) copyTo = static_cast<RectTransform*>(transform);
    if (!copyFrom) Destroy();
}

void UICopySize::OnLateUpdate() {
    if (copyFrom && copyTo) copyTo->SetSize(copyFrom->Size());
}

// ---- all of another one ----

void CopyReferenceRectTransform::Init() {
    myRect = static_cast<RectTransform*>(transform);
    if (!reference) SetEnabled(false);
    if (limitYPos && maxYPos < minYPos) {
        LogError("Asked to limit y position on CopyReferenceRectTransform, but min and max are inconsistent.");
        limitYPos = false;
    }
}

void CopyReferenceRectTransform::OnLateUpdate() {
    if (!myRect) Init();
    if (!reference) return;
    // The pivot goes first: the position says where it lies, and the size spreads around it.
    myRect->SetPivot(reference->Pivot());
    myRect->SetPosition(reference->Position());
    myRect->SetSize(reference->Size());
    if (!limitYPos) return;
    const Vec2 at = myRect->AnchoredPosition();
    // The limits are for the anchored y, which is known only after the world position has been
    // copied. With -260 to -220, -100 becomes -220.
    myRect->SetAnchoredPosition({at.x, std::max(std::min(at.y, maxYPos), minYPos)});
}

// ---- between others ----

void ExternalAnchors::Initialize() {
    // CalculatePosition can be called before OnStart; both come through here, and the first one
    // does the work.
    if (std::exchange(initialized, true)) return;
    if (!targetTransform) targetTransform = static_cast<RectTransform*>(transform);
    parentReference = targetTransform->ParentRect();
    if (!parentReference) Destroy();
}

void ExternalAnchors::OnLateUpdate() {
    if (autoUpdate) CalculatePosition();
}

void ExternalAnchors::CalculatePosition() {
    Initialize();
    if (!parentReference || !targetTransform) return;
    const Vec3 at = targetTransform->Position();
    const float depth = parentReference->ToLocal(at + targetTransform->ToWorld(Vec3(targetTransform->LocalRect().Center(), 0))).z;
    Vec3 place = parentReference->ToLocal(at);
    if (leftAnchor && rightAnchor) {
        const Vec3 left = leftAnchor->transform->Position(), right = rightAnchor->transform->Position();
        place.x = parentReference->ToLocal((left + right) * 0.5f).x;
        // ToLocal takes a point, not a distance. Adding the target's own position makes that
        // position cancel out, which leaves the distance in the target's units: 600 for anchors at
        // 100 and 700 without scale or rotation.
        targetTransform->SetWidth(targetTransform->ToLocal(right - left + at).x);
    }
    if (topAnchor && bottomAnchor) {
        const Vec3 top = topAnchor->transform->Position(), bottom = bottomAnchor->transform->Position();
        place.y = parentReference->ToLocal((top + bottom) * 0.5f).y;
        targetTransform->SetHeight(targetTransform->ToLocal(top - bottom + at).y);
    }
    // Without isZ the rectangle is laid flat at depth 0 of its parent.
    targetTransform->SetLocalPosition({place.x, place.y, isZ ? depth : 0});
}

// ---- over the scene ----

void AnchorWorldScreen::OnStart() {
    if (!targetUI) targetUI = static_cast<RectTransform*>(transform);
    if (!targetCamera) targetCamera = Camera::Main();
}

void AnchorWorldScreen::OnLateUpdate() {
    if (targetAnchor && targetUI && targetCamera) {
        targetUI->SetPosition(targetCamera->WorldToScreen(targetAnchor->transform->Position()));
    }
}
