// The layout's side of a rectangle: wishes are asked for once and kept until something below them changes; only what
// is marked as stale runs again.
#include <algorithm>

#include "engine/core/component.h"
#include "engine/core/world.h"
#include "engine/ui/interface_changes.h"
#include "engine/ui/rect_transform.h"

template <class Visit>
static void EachPart(const SceneObject& object, Visit visit) {
    for (Component* component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* part = component->As<LayoutPart>()) visit(*part);
    }
}

// Marks climb from a child to its parent only where this is true.
static bool AsksChildren(const RectTransform& rect) {
    bool asks = false;
    EachPart(*rect.object, [&](LayoutPart& part) { asks |= part.AsksChildren(); });
    return asks;
}

bool RectTransform::HasParts() const {
    bool has = false;
    if (object) EachPart(*object, [&](LayoutPart&) { has = true; });
    return has;
}

bool RectTransform::IgnoresLayout() const {
    if (!ignoresLayout_) {
        // The optional has to hold a value before the parts are added to it; it is kept until
        // MarkLayout resets it.
        ignoresLayout_ = false;
        EachPart(*object, [&](LayoutPart& part) { *ignoresLayout_ |= part.IgnoresLayout(); });
    }
    return *ignoresLayout_;
}

// ---- wishes ----

float RectTransform::Wish(SizeKind kind, int axis) const {
    // Answers are kept per kind and axis until ForgetWishes. Preferred is capped by each part's
    // Most and then raised to Min, so Min wins: a wish of 200 with a Most of 150 and a Min of 180
    // gives 180. That also keeps the limits of the clamp for Words in order.
    bool& known = wishKnown_[int(kind)][axis];
    float& wish = wishes_[int(kind)][axis];
    if (!known) {
        wish = std::max(AskParts(kind, axis), 0.0f);
        if (kind == SizeKind::Preferred) {
            EachPart(*object, [&](LayoutPart& part) { wish = part.Most(axis) >= 0 ? std::min(wish, part.Most(axis)) : wish; });
            wish = std::max(wish, Wish(SizeKind::Min, axis));
        }
        if (kind == SizeKind::Words) wish = std::clamp(wish, Wish(SizeKind::Min, axis), Wish(SizeKind::Preferred, axis));
        known = true;
    }
    return wish;
}

// A layout element comes first, then the size that the object was given, then what its content needs: so texts
// whose size is settled are never measured.
float RectTransform::AskParts(SizeKind kind, int axis) const {
    // A negative wish means no answer. Among parts of rank 1 and up the highest rank that answers
    // wins, and equal ranks give the larger wish: 40 and 60 at rank 1 give 60, but 20 at rank 2
    // beats both.
    float wish = -1;
    int rank = 1;
    EachPart(*object, [&](LayoutPart& part) {
        if (part.WishRank() < rank) return;
        const float asked = part.Wish(kind, axis);
        if (asked < 0) return;
        wish = part.WishRank() > rank ? asked : std::max(wish, asked);
        rank = part.WishRank();
    });
    if (wish >= 0) return wish;
    bool grows = false;
    EachPart(*object, [&](LayoutPart& part) { grows |= part.Grows(axis); });
    if (ownSize_[axis] > 0 && !grows) return kind == SizeKind::Flexible ? 0 : ownSize_[axis];
    EachPart(*object, [&](LayoutPart& part) {
        // Rank 0 is what the content needs, asked only when nothing above has settled the size.
        if (part.WishRank() == 0) wish = std::max(wish, part.Wish(kind, axis));
    });
    return kind == SizeKind::Flexible ? wish : std::max(wish, ownSize_[axis]);
}

bool RectTransform::HasFixedSize(int axis) const {
    if (fixed_[axis]) return *fixed_[axis];
    bool isFixed = ownSize_[axis] > 0;
    EachPart(*object, [&](LayoutPart& part) {
        if (part.Most(axis) >= 0 || (part.WishRank() > 0 && part.Wish(SizeKind::Preferred, axis) >= 0)) isFixed = true;
    });
    // A size that would take a share of free space is not fixed, whatever else was given.
    fixed_[axis] = isFixed && Wish(SizeKind::Flexible, axis) <= 0;
    return *fixed_[axis];
}

// ---- marks ----

// False where nobody had asked for one.
bool RectTransform::ForgetWishes(int axis) {
    bool any = false;
    for (auto& kind : wishKnown_) any |= std::exchange(kind[axis], false);
    fixed_[axis].reset();
    return any;
}

void RectTransform::MarkLayout() {
    ignoresLayout_.reset();
    for (RectTransform* rect = this; rect && rect->object; rect = rect->ParentRect()) {
        // A single | so that both axes are forgotten; || would skip the second once the first had
        // known something.
        const bool knew = rect->ForgetWishes(0) | rect->ForgetWishes(1);
        // Nothing was known and all is marked already, so the ancestors were told before. The
        // first rectangle goes on regardless.
        if (!knew && rect->stale_ == 3 && rect != this) return;
        rect->stale_ = 3;
        rect->MarkAbove(3);
        RectTransform* parent = rect->ParentRect();
        // A parent that does not ask its children keeps its wishes when they change, so the climb
        // ends here.
        if (!parent || !AsksChildren(*parent)) return;
    }
}

// The same climb as MarkLayout, for heights alone: widths that are already known stay.
void RectTransform::ForgetHeights() {
    for (RectTransform* rect = this; rect; rect = rect->ParentRect()) {
        const bool knew = rect->ForgetWishes(1);
        if (!knew && (rect->stale_ & 2) && rect != this) return;
        rect->stale_ |= 2;
        rect->MarkAbove(2);
        RectTransform* parent = rect->ParentRect();
        if (!parent || !AsksChildren(*parent)) return;
    }
}

static std::vector<Ref<RectTransform>>& Due() {
    static std::vector<Ref<RectTransform>> due;
    return due;
}

// Tells each ancestor that something below is stale, then queues the topmost rectangle once. An
// ancestor that already has the marks ends the climb. Under an inactive top nothing is queued;
// OnEnable marks again.
void RectTransform::MarkAbove(unsigned char axes) {
    RectTransform* top = this;
    while (RectTransform* parent = top->ParentRect()) {
        if ((parent->staleBelow_ & axes) == axes) return;
        parent->staleBelow_ |= axes;
        top = parent;
    }
    if (top->isQueued_ || !top->object || !top->object->IsActive()) return;
    top->isQueued_ = true;
    Due().push_back(top);
}

// ---- what layout parts do ----

void RectTransform::HangInLayout(int axis, float anchorMin, float anchorMax, float position) {
    if (anchorMin_[axis] != anchorMin || anchorMax_[axis] != anchorMax) {
        anchorMin_[axis] = anchorMin;
        anchorMax_[axis] = anchorMax;
        MarkResizedInLayout(axis);
    }
    if (position_[axis] == position) return;
    position_[axis] = position;
    MarkPlaceStale();
}

void RectTransform::PlaceInLayout(int axis, float start, float size) {
    const float anchor = axis == 0 ? 0.0f : 1.0f;
    // Start counts from the left for widths and from the top for heights, where positions fall:
    // start 10, size 20 and pivot 0.5 give 20 across and -20 down.
    HangInLayout(axis, anchor, anchor, axis == 0 ? start + size * pivot_.x : -start - size * (1 - pivot_.y));
    ResizeInLayout(axis, size);
}

// Anchored to both sides, so that it is asked again when the parent grows.
void RectTransform::CenterInLayout(int axis, float size) {
    const RectTransform* parent = ParentRect();
    if (!parent) return;
    // The anchor point lies at the pivot's share of the parent, and this shifts it to the middle:
    // size 40 in 100 with pivot 0 gives 30, so 30 is left on both sides.
    HangInLayout(axis, 0, 1, (size - parent->Size()[axis]) * (pivot_[axis] - 0.5f));
    ResizeInLayout(axis, size);
}

void RectTransform::ResizeInLayout(int axis, float size) {
    const RectTransform* parent = ParentRect();
    const float span = anchorMax_[axis] - anchorMin_[axis];
    // Between spread anchors the stored size is only the difference from the parent's span: 40 in
    // a parent of 100 is kept as -60.
    if (parent && span != 0) size -= span * parent->Size()[axis];
    if (!IsFinite(size) || size_[axis] == size) return;
    size_[axis] = size;
    MarkResizedInLayout(axis);
}

void RectTransform::MarkResizedInLayout(int axis) {
    // Cleared so that MarkResized does not stop early and skip the children.
    sizeStale_ = 0;
    MarkResized(axis == 0 ? 3 : 2);
    if (axis == 0) ForgetHeights();  // texts wrap anew
}

// ---- the passes ----

void RectTransform::LayOutAxis(int axis) {
    const unsigned char bit = 1 << axis;
    const bool isDue = stale_ & bit;
    stale_ &= ~bit;
    if (isDue) {
        // Settles the size first, so that a later change in this pass is marked anew.
        Size();
        EachPart(*object, [&](LayoutPart& part) { part.FitSelf(axis); });
        EachPart(*object, [&](LayoutPart& part) { part.PlaceChildren(axis); });
        // The object's own parts may have marked it again while they worked; without this it would
        // stay stale forever.
        stale_ &= ~bit;
    }
    const auto eachStaleChild = [&](auto visit) {
        for (int i = 0; i < object->ChildCount(); ++i) {
            SceneObject* child = object->Child(i);
            if (!child->IsActiveSelf()) continue;
            auto* rect = child->transform->As<RectTransform>();
            if (rect && ((rect->stale_ | rect->staleBelow_) & bit)) visit(*rect);
        }
    };
    // Parents come before children, since a child's size can depend on what its parent has just
    // placed.
    eachStaleChild([&](RectTransform& child) { child.LayOutAxis(axis); });
    staleBelow_ &= ~bit;
    // A child that is still stale keeps the mark here, so that the next round finds it.
    eachStaleChild([&](RectTransform&) { staleBelow_ |= bit; });
}

// A height can ask for a width, as where an aspect is kept: then it takes a second round.
void RectTransform::LayOut() {
    // At most four rounds, so parts that keep changing each other cannot hang the frame.
    for (int round = 0; round < 4 && (stale_ | staleBelow_); ++round) {
        LayOutAxis(0);
        LayOutAxis(1);
    }
}

void RectTransform::RebuildLayout() {
    if (object) LayOut();
}

void LayOutInterface() {
    for (int round = 0; round < 3 && !Due().empty(); ++round) {
        // The list is taken out before the loop, as laying out can queue more; those wait for the
        // next of three rounds.
        for (const auto& top : std::exchange(Due(), {})) {
            if (!top) continue;
            // Cleared before the work, so that the top can be queued again by it.
            top->isQueued_ = false;
            top->LayOut();
        }
    }
}

static const FrameTask layout(FrameStep::Layout, &LayOutInterface);
