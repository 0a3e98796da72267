/*
 * Lets single objects influence the layout: by fixed wishes, by taking the size of their content,
 * or by keeping a ratio of width to height. Setters and enabling only mark the layout as outdated;
 * the layout itself later calls Wish to ask for sizes and FitSelf to apply them, widths before
 * heights. Where an enabled group already sizes the object, the fitters that would compete with it
 * step back.
 */
#include "engine/ui/layout_element.h"

#include <algorithm>

#include "engine/ui/layout_group.h"

REGISTER_COMPONENT(LayoutElement, FIELD(ignoreLayout), FIELD(minWidth), FIELD(minHeight), FIELD(preferredWidth),
                   FIELD(preferredHeight), FIELD(flexibleWidth), FIELD(flexibleHeight), FIELD(maxWidth), FIELD(maxHeight), METHOD(SetIgnoreLayout),
                   METHOD(SetPreferredWidth), METHOD(SetPreferredHeight), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SizeFitter, FIELD(width), FIELD(height), FIELD(grow), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ContentSize, FIELD(content), FIELD(most));
REGISTER_COMPONENT(AspectFitter, FIELD(mode), FIELD(ratio), METHOD(SetRatio), OPEN_TO_CONTENT);

static RectTransform* RectOf(const Component& component) { return component.transform->As<RectTransform>(); }

// A layout group above decides about the size of its children.
static bool IsPlacedByGroup(const RectTransform& rect) {
    const auto places = [](const Component* part) {
        const auto* group = part->As<LayoutGroup>();
        return group && group->IsEnabled();
    };
    const RectTransform* parent = rect.ParentRect();
    // A disabled group places nothing, and a child that ignores the layout is left out by its
    // group, so in both cases a fitter may still set the size.
    return parent && std::ranges::any_of(parent->object->Components(), places) && !rect.IgnoresLayout();
}

// ---- element ----

void LayoutElement::Set(float& wish, float value) {
    // Without the finite check a NaN would be stored and, as it equals nothing, would mark the
    // layout on each call. Negative values pass, as they take the wish back.
    if (wish == value || !IsFinite(value)) return;
    wish = value;
    MarkLayout();
}

void LayoutElement::SetIgnoreLayout(bool ignore) {
    if (ignoreLayout == ignore) return;
    ignoreLayout = ignore;
    MarkLayout();
}

void LayoutElement::MarkLayout() {
    RectOf(*this)->MarkLayout();
    // The parent's group shares out its room by these values, so a change here can move the
    // siblings too.
    if (RectTransform* parent = RectOf(*this)->ParentRect()) parent->MarkLayout();
}

float LayoutElement::Wish(SizeKind kind, int axis) {
    switch (kind) {
        case SizeKind::Min: return axis == 0 ? minWidth : minHeight;
        case SizeKind::Preferred: return axis == 0 ? preferredWidth : preferredHeight;
        case SizeKind::Flexible: return axis == 0 ? flexibleWidth : flexibleHeight;
        // Words ends up here: there is no field for it, so this part has no wish of that kind.
        default: return -1;
    }
}

// ---- size ----

void SizeFitter::OnEnable() { RectOf(*this)->MarkLayout(); }

void SizeFitter::FitSelf(int axis) {
    RectTransform& rect = *RectOf(*this);
    // With separate anchors the size follows the parent, and a fitted size would work against
    // that.
    const bool growsWithParent = rect.AnchorMin()[axis] != rect.AnchorMax()[axis];
    if (!(axis == 0 ? width : height) || growsWithParent || IsPlacedByGroup(rect)) return;
    rect.ResizeInLayout(axis, rect.Wish(SizeKind::Preferred, axis));
}

void ContentSize::OnEnable() { RectOf(*this)->MarkLayout(); }

float ContentSize::Wish(SizeKind kind, int axis) {
    if (kind != SizeKind::Preferred || !content) return -1;
    // Under separate anchors SizeDelta is the content's size minus the parent's. With a margin of
    // 10 on both sides it is -20, so content that wants 100 asks for 100 + 20 = 120 here.
    const bool hasMargin = content->AnchorMin()[axis] != content->AnchorMax()[axis];
    const float wish = content->Wish(kind, axis) - (hasMargin ? content->SizeDelta()[axis] : 0);
    return most[axis] > 0 ? std::min(wish, most[axis]) : wish;
}

// ---- aspect ----

void AspectFitter::OnEnable() { RectOf(*this)->MarkLayout(); }

void AspectFitter::SetRatio(float to) {
    if (ratio == to || !IsFinite(to) || to <= 0) return;
    ratio = to;
    OnEnable();
}

void AspectFitter::SetMode(AspectMode to) {
    if (mode == to) return;
    mode = to;
    OnEnable();
}

float AspectFitter::Wish(SizeKind kind, int axis) {
    // Widths are settled first, so the height can be derived from the width: 300 wide at ratio 1.5
    // asks for 200. Min, Words and Preferred get the same answer, which leaves a group nothing to
    // shrink.
    if (kind == SizeKind::Flexible || axis == 0 || mode != AspectMode::WidthSetsHeight || ratio <= 0) return -1;
    return RectOf(*this)->Width() / ratio;
}

void AspectFitter::FitSelf(int axis) {
    RectTransform& rect = *RectOf(*this);
    const RectTransform* parent = rect.ParentRect();
    // Fields can be set without SetRatio, so the ratio is checked again before dividing. In a
    // group the height arrives through Wish instead.
    if (ratio <= 0 || (mode == AspectMode::WidthSetsHeight && IsPlacedByGroup(rect))) return;
    if (mode == AspectMode::WidthSetsHeight) {
        if (axis == 1) rect.ResizeInLayout(1, rect.Width() / ratio);
    } else if (mode == AspectMode::HeightSetsWidth) {
        // The width has to wait for the height pass, as the height is not final before it.
        if (axis == 1) rect.ResizeInLayout(0, rect.Height() * ratio);
    } else if (parent) {
        const Vec2 room = parent->Size();
        // True where the parent's width decides. In a parent of 200 by 100 with ratio 1,
        // FitInParent takes the height and gives 100 by 100, EnvelopeParent takes the width and
        // gives 200 by 200.
        const bool wide = (room.x > room.y * ratio) == (mode == AspectMode::EnvelopeParent);
        const Vec2 size = wide ? Vec2(room.x, room.x / ratio) : Vec2(room.y * ratio, room.y);
        rect.CenterInLayout(0, size.x);  // again with the heights: only then is the parent's height known
        if (axis == 1) rect.CenterInLayout(1, size.y);
    }
}
