#pragma once
#include <optional>

#include "engine/core/transform.h"
#include "engine/ui/layout_part.h"

class CanvasGroup;
class Graphic;
class Mask;

// The place of an interface object: a rectangle that hangs on its parent's. Anchors are shares of the parent (0 0 is the
// lower left corner); where the two differ, the rectangle grows with the parent. y grows upwards.
//
// In files: <object rect="right-bottom" size="160 56" position="-24 24">. `rect` is one or two of left, right, top,
// bottom, center, fill ("fill", "top-fill": along the top edge), or four anchor numbers; it also sets the pivot, so it
// comes first. `margin` is the distance to the anchors: left top right bottom, or one number for all.
class RectTransform : public Transform {
public:
    // What runs on its object: set by these components, for walks over the whole interface.
    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;

    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    Vec2 Pivot() const { return pivot_; }
    Vec2 AnchoredPosition() const { return position_; }  // of the pivot, from the anchors
    Vec2 SizeDelta() const { return size_; }             // what is added to the anchors' distance
    Vec2 OffsetMin() const { return position_ - size_ * pivot_; }
    Vec2 OffsetMax() const { return OffsetMin() + size_; }
    void SetAnchorMin(Vec2 anchor);
    void SetAnchorMax(Vec2 anchor);
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    void SetOffsetMin(Vec2 offset);
    void SetOffsetMax(Vec2 offset);
    void Fill(float margin = 0);  // the whole parent

    // ---- results; what a layout places is up to date after the frame's layout or RebuildLayout() ----
    Vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    Rect LocalRect() const;  // in own coordinates, which start at the pivot
    Rect WorldRect() const;  // the box around it in the world; screen pixels on the overlay canvas
    RectTransform* ParentRect() const;

    void SetSize(Vec2 size);  // whatever the anchors are
    void SetWidth(float width) { SetLength(0, width); }
    void SetHeight(float height) { SetLength(1, height); }
    void SetLength(int axis, float length);  // a layout goes on deciding about the other axis

    // ---- layout ----
    float Wish(SizeKind kind, int axis) const;  // what it asks of a layout; measured without a canvas, too
    Vec2 PreferredSize() const { return {Wish(SizeKind::Preferred, 0), Wish(SizeKind::Preferred, 1)}; }
    bool HasFixedSize(int axis) const;          // it asks for one size, whatever its content
    bool IgnoresLayout() const;
    void MarkLayout();     // something that its wishes or its children's places follow has changed
    void RebuildLayout();  // it and all below, at once

    // For layout parts: size and place along one axis, `start` counted from the parent's left or upper edge.
    void PlaceInLayout(int axis, float start, float size);
    void ResizeInLayout(int axis, float size);
    void CenterInLayout(int axis, float size);

    static void Register(ClassInfo& info);
    void OnEnable() override;
    void OnCopied(const Component& original) override;
    void OnFieldsChanged() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;
    void OnPositionSet() override;
    void OnMoved() override;

protected:
    void WorkOutPlace() override;

private:
    friend void LayOutInterface();

    std::string RectText() const;
    void SetRectText(const std::string& text);
    Vec4 Margin() const;
    void SetMargin(Vec4 margin);

    void Changed();
    void MarkResized(unsigned char axes);
    void MarkAbove(unsigned char axes);
    void ForgetHeights();
    void HangInLayout(int axis, float anchorMin, float anchorMax, float position);
    void MarkResizedInLayout(int axis);
    bool HasParts() const;
    void LayOutAxis(int axis);
    void LayOut();
    Vec2 AnchorPoint() const;  // from the parent's pivot
    float AskParts(SizeKind kind, int axis) const;
    bool ForgetWishes(int axis);

    Vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f};
    Vec2 position_{0}, size_{100};
    Vec2 ownSize_{0};  // as data or code has set it: its wish to a layout, where it isn't 0
    float depth_ = 0;  // local z

    mutable Vec2 result_{0};
    mutable unsigned char sizeStale_ = 3;  // axes
    mutable bool wishKnown_[kSizeKinds][2] = {};
    mutable float wishes_[kSizeKinds][2] = {};
    mutable std::optional<bool> fixed_[2], ignoresLayout_;  // none: to be asked
    unsigned char stale_ = 3;       // axes along which its parts have to run
    unsigned char staleBelow_ = 0;  // the same for something below
    bool isQueued_ = false;         // at the top: for the next layout
};

// Runs what is due, for all interface objects of the scene.
void LayOutInterface();
