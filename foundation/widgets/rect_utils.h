#pragma once
#include "engine/ui/rect_transform.h"

// Places and sizes rectangles whatever their anchors are.
struct RectTransformUtils {
    static void AnchorToCorners(RectTransform* r);  // the anchors move to its corners, it stays where it is
    static void SetPivotAndAnchors(RectTransform* r, Vec2 point);
    static void BlowUpSize(RectTransform* r) { r->Fill(); }

    static Vec2 GetSize(const RectTransform* r) { return r->Size(); }
    static float GetWidth(const RectTransform* r) { return r->Width(); }
    static float GetHeight(const RectTransform* r) { return r->Height(); }
    static void SetSize(RectTransform* r, Vec2 size) { r->SetSize(size); }  // around its pivot
    static void SetWidth(RectTransform* r, float width) { r->SetWidth(width); }
    static void SetHeight(RectTransform* r, float height) { r->SetHeight(height); }

    // One of its corners comes to a point of the parent's space.
    static void SetBottomLeftPosition(RectTransform* r, Vec2 p) { PlaceCorner(r, {0, 0}, p); }
    static void SetTopLeftPosition(RectTransform* r, Vec2 p) { PlaceCorner(r, {0, 1}, p); }
    static void SetBottomRightPosition(RectTransform* r, Vec2 p) { PlaceCorner(r, {1, 0}, p); }
    static void SetRightTopPosition(RectTransform* r, Vec2 p) { PlaceCorner(r, {1, 1}, p); }

private:
    static void PlaceCorner(RectTransform* r, Vec2 corner, Vec2 p);
};
