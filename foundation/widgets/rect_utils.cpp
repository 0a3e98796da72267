/*
 * Does the arithmetic that turns a rectangle's corners into anchors or into a position for its
 * pivot.
 */
#include "foundation/widgets/rect_utils.h"

void RectTransformUtils::AnchorToCorners(RectTransform* r) {
    const RectTransform* parent = r ? r->ParentRect() : nullptr;
    if (!parent || parent->Width() <= 0 || parent->Height() <= 0) return;
    r->SetAnchors(r->AnchorMin() + r->OffsetMin() / parent->Size(), r->AnchorMax() + r->OffsetMax() / parent->Size());
    r->SetOffsetMin(Vec2(0));
    r->SetOffsetMax(Vec2(0));
}

void RectTransformUtils::SetPivotAndAnchors(RectTransform* r, Vec2 point) {
    r->SetPivot(point);
    r->SetAnchors(point, point);
}

void RectTransformUtils::PlaceCorner(RectTransform* r, Vec2 corner, Vec2 p) {
    // With its pivot in the middle, a 200 by 100 box whose bottom left goes to (40, 50) gets (140,
    // 100).
    r->SetLocalPosition(Vec3(p + (r->Pivot() - corner) * r->Size(), r->LocalPosition().z));
}
