/*
 * Holds a rectangle's anchors, pivot, position and size relative to its parent, and works out the
 * results from them. Setters store a value and mark what depends on it; Size and WorkOutPlace
 * calculate later, on demand. A changed size passes its mark down to children with spread anchors,
 * while MarkLayout sends marks upwards for the layout passes. Two sizes are kept: size_ is what
 * counts now and may be written by the layout, and ownSize_ is what was given through SetSizeDelta
 * or a file.
 */
#include "engine/ui/rect_transform.h"

#include <algorithm>

#include "engine/core/component.h"
#include "engine/ui/interface_changes.h"

// The constructor of this static object registers the class while the program starts.
static const struct RectTransformRegistration {
    RectTransformRegistration() {
        PublishClass(ClassOf<RectTransform>(), "RectTransform");
        RectTransform::Register(ClassOf<RectTransform>());
    }
} rectTransformRegistration;

void RectTransform::Register(ClassInfo& info) {
    using Self = RectTransform;
    using registration::OffsetOf;
    info.openToContent = true;
    info.base = &ClassOf<Transform>();
    SHORTHAND(rect, RectText, SetRectText)(info);
    info.AddField({"anchorMin", &TypeOf<Vec2>(), OffsetOf<Self>(&Self::anchorMin_)});
    info.AddField({"anchorMax", &TypeOf<Vec2>(), OffsetOf<Self>(&Self::anchorMax_)});
    info.AddField({"pivot", &TypeOf<Vec2>(), OffsetOf<Self>(&Self::pivot_)});
    PROPERTY(size, SizeDelta, SetSizeDelta)(info);
    info.AddField({"ownSize", &TypeOf<Vec2>(), OffsetOf<Self>(&Self::ownSize_)});
    info.AddField({"position", &TypeOf<Vec2>(), OffsetOf<Self>(&Self::position_)});
    info.AddField({"depth", &TypeOf<float>(), OffsetOf<Self>(&Self::depth_)});
    SHORTHAND(margin, Margin, SetMargin)(info);
    SHORTHAND(sizeDelta, SizeDelta, SetSizeDelta)(info);
    SHORTHAND(anchoredPosition, AnchoredPosition, SetAnchoredPosition)(info);
    SHORTHAND(offsetMin, OffsetMin, SetOffsetMin)(info);
    SHORTHAND(offsetMax, OffsetMax, SetOffsetMax)(info);
}

// ---- settings ----

void RectTransform::Changed() {
    // MarkResized returns early when both axes are marked already.
    sizeStale_ = 0;  // whatever it was: the mark has to go through
    MarkResized(3);
    MarkLayout();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    // Values that are not finite are ignored, since one would spread through sizes and places to
    // everything below.
    if (!IsFinite(min) || !IsFinite(max) || (min == anchorMin_ && max == anchorMax_)) return;
    anchorMin_ = min;
    anchorMax_ = max;
    Changed();
}

void RectTransform::SetAnchorMin(Vec2 anchor) { SetAnchors(anchor, anchorMax_); }
void RectTransform::SetAnchorMax(Vec2 anchor) { SetAnchors(anchorMin_, anchor); }

void RectTransform::SetPivot(Vec2 pivot) {
    if (!IsFinite(pivot) || pivot == pivot_) return;
    pivot_ = pivot;
    Changed();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    if (!IsFinite(position) || position == position_) return;
    position_ = position;
    MarkPlaceStale();
}

void RectTransform::SetSizeDelta(Vec2 size) {
    if (!IsFinite(size)) return;
    // Stored even if the current size is the same: the layout may have set size_ to this value,
    // and the object's own wish still has to be remembered.
    ownSize_ = size;
    if (size == size_) return;
    size_ = size;
    Changed();
}

void RectTransform::SetOffsetMin(Vec2 offset) {
    const Vec2 max = OffsetMax();
    SetSizeDelta(max - offset);
    // The edge depends on size and position together. The size is set first, so that size_ is
    // already the new one here and the opposite edge stays put.
    SetAnchoredPosition(offset + size_ * pivot_);
}

void RectTransform::SetOffsetMax(Vec2 offset) {
    const Vec2 min = OffsetMin();
    SetSizeDelta(offset - min);
    SetAnchoredPosition(min + size_ * pivot_);
}

void RectTransform::Fill(float margin) {
    SetAnchors(Vec2(0), Vec2(1));
    SetSizeDelta(Vec2(-2 * margin));
    // Keeps the margin equal for any pivot: with margin 10 the size is -20, and pivot 0 gives
    // position 10, pivot 0.5 gives 0, pivot 1 gives -10.
    SetAnchoredPosition((pivot_ * 2.0f - 1.0f) * -margin);
}

void RectTransform::SetSize(Vec2 size) {
    const RectTransform* parent = ParentRect();
    // Takes off what the anchors already span: 150 wide over half of a parent of 400 is stored as
    // -50.
    SetSizeDelta(size - (anchorMax_ - anchorMin_) * (parent ? parent->Size() : Vec2(0)));
}

void RectTransform::SetLength(int axis, float length) {
    const float other = ownSize_[1 - axis];
    Vec2 size = Size();
    size[axis] = length;
    SetSize(size);
    // SetSize has made both lengths the object's own; the other axis gets its former wish back, or
    // the layout would treat it as given.
    ownSize_[1 - axis] = other;
}

// ---- short forms for files ----

static bool ReadSide(std::string_view word, Vec2& min, Vec2& max, bool& fills) {
    if (word == "left") min.x = max.x = 0;
    else if (word == "right") min.x = max.x = 1;
    else if (word == "bottom") min.y = max.y = 0;
    else if (word == "top") min.y = max.y = 1;
    else if (word == "fill") fills = true;
    else return word == "center";
    return true;
}

void RectTransform::SetRectText(const std::string& text) {
    Vec4 numbers;
    // Four numbers with spaces are anchors; other texts are read as words joined by hyphens.
    if (ReadFloats(text, &numbers.x, 4) && text.find(' ') != std::string::npos) {
        return SetAnchors({numbers.x, numbers.y}, {numbers.z, numbers.w});
    }
    Vec2 min(0.5f), max(0.5f);
    bool fills = false;
    for (std::string_view word : Split(text, '-')) {
        // Only local values have changed so far, so an unknown word leaves the rectangle as it
        // was.
        if (!ReadSide(word, min, max, fills)) return LogWarning("RectTransform: unknown place \"", text, "\"");
    }
    const Vec2 pivot = min;
    if (fills) {  // along what no side is named for
        for (int axis : {0, 1}) {
            // An axis still at 0.5 has no side named. "left-fill" gives anchors from (0, 0) to (0,
            // 1) with pivot (0, 0.5): at the left, over the full height.
            if (min[axis] != 0.5f) continue;
            min[axis] = 0;
            max[axis] = 1;
            size_[axis] = 0;
        }
    }
    pivot_ = pivot;
    anchorMin_ = min;
    anchorMax_ = max;
    Changed();
}

std::string RectTransform::RectText() const {
    const float numbers[] = {anchorMin_.x, anchorMin_.y, anchorMax_.x, anchorMax_.y};
    return WriteFloats(numbers, 4);
}

Vec4 RectTransform::Margin() const { return {OffsetMin().x, -OffsetMax().y, -OffsetMax().x, OffsetMin().y}; }

// Only along what grows with the parent; the other sizes stay.
void RectTransform::SetMargin(Vec4 margin) {
    const Vec2 min(margin.x, margin.w), max(-margin.z, -margin.y);
    for (int axis : {0, 1}) {
        if (anchorMin_[axis] == anchorMax_[axis]) {
            const float pivot = pivot_[axis];
            // With a fixed size the margins only choose the place, weighted by the pivot: pivot 0
            // uses the left or lower margin alone, pivot 1 the other.
            position_[axis] = min[axis] * (1 - pivot) + max[axis] * pivot;
        } else {
            size_[axis] = max[axis] - min[axis];
            position_[axis] = min[axis] + size_[axis] * pivot_[axis];
        }
    }
    Changed();
}

// ---- results ----

RectTransform* RectTransform::ParentRect() const {
    const SceneObject* parent = object ? object->Parent() : nullptr;
    return parent ? parent->transform->As<RectTransform>() : nullptr;
}

Vec2 RectTransform::Size() const {
    if (!sizeStale_) return result_;
    const Vec2 span = anchorMax_ - anchorMin_;
    // Without a span the parent's size does not matter, so it is not asked for. Otherwise the call
    // climbs until a size is known or no parent is needed.
    const RectTransform* parent = span == Vec2(0) ? nullptr : ParentRect();
    result_ = parent ? size_ + span * parent->Size() : size_;
    sizeStale_ = 0;
    return result_;
}

Rect RectTransform::LocalRect() const { return Rect::FromSize(-pivot_ * Size(), Size()); }

Rect RectTransform::WorldRect() const {
    const Rect local = LocalRect();
    const Mat4& matrix = Matrix();
    // Starts inside out, so that the first corner sets all four sides.
    Rect box{Vec2(INFINITY), Vec2(-INFINITY)};
    for (const Vec2 corner : {local.min, local.max, Vec2(local.min.x, local.max.y), Vec2(local.max.x, local.min.y)}) {
        const Vec2 point(TransformPoint(matrix, Vec3(corner, 0)));
        box = {glm::min(box.min, point), glm::max(box.max, point)};
    }
    return box;
}

Vec2 RectTransform::AnchorPoint() const {
    const RectTransform* parent = ParentRect();
    if (!parent) return Vec2(0);
    const Vec2 share = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
    // Measured from the parent's pivot, where its local zero lies: anchor 1 in a parent 200 wide
    // with pivot 0.5 gives 100.
    return (share - parent->pivot_) * parent->Size();
}

void RectTransform::WorkOutPlace() { SetPlace(Vec3(AnchorPoint() + position_, depth_)); }

// The reverse of WorkOutPlace: a place set from outside is turned back into an offset from the
// anchors.
void RectTransform::OnPositionSet() {
    position_ = Vec2(LocalPosition()) - AnchorPoint();
    depth_ = LocalPosition().z;
}

// ---- changes ----

// Sizes are worked out when somebody asks. What is stale has only stale ones below that follow it.
void RectTransform::MarkResized(unsigned char axes) {
    MarkPlaceStale();
    if ((sizeStale_ & axes) == axes) return;
    sizeStale_ |= axes;
    InterfaceChanged();
    if (HasParts()) stale_ |= axes;
    // Older marks go up as well, not just the new axes.
    if (stale_) MarkAbove(stale_);
    if (!object) return;
    for (int i = 0; i < object->ChildCount(); ++i) {
        auto* child = object->Child(i)->transform->As<RectTransform>();
        if (!child) continue;
        // With both anchors in one point the child's size does not follow the parent, but its
        // place can.
        if (child->anchorMin_ != child->anchorMax_) {
            child->MarkResized(axes);
        } else {
            child->MarkPlaceStale();
        }
    }
}

void RectTransform::OnMoved() { InterfaceChanged(); }

void RectTransform::OnCopied(const Component&) { Changed(); }

void RectTransform::OnFieldsChanged() {
    Transform::OnFieldsChanged();
    // Fields can bring in values that the setters would have refused, so they are tested here,
    // before Changed passes them on.
    for (Vec2* value : {&anchorMin_, &anchorMax_, &pivot_, &position_, &size_}) {
        if (!IsFinite(*value)) *value = Vec2(0);
    }
    Changed();
}

void RectTransform::OnParentChanged() {
    Changed();
    MarkAbove(3);
}

void RectTransform::OnChildrenChanged() {
    InterfaceChanged();
    MarkLayout();
}

// What was marked while it was inactive has not reached the top.
void RectTransform::OnEnable() {
    InterfaceChanged();
    // MarkAbove queues only under an active top, so marks set before are sent up again now.
    if (stale_ | staleBelow_) MarkAbove(stale_ | staleBelow_);
}
