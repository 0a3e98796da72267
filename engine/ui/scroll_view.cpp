/*
 * Places the content against the viewport by changing its anchored position; no scroll offset is
 * stored apart from that. ContentArea() brings the content into the viewport's coordinates, the
 * other methods work out a distance there, and MoveBy() applies it. Input moves the content at
 * once, OnLateUpdate() adds flings and the pull back to the ends, and Settle() runs after the
 * layout to repeat held positions, update the bars and report a new position. A drag or a wheel
 * turn that is used here ends a hold, so the two don't fight over the content.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"

REGISTER_COMPONENT(ScrollView, FIELD(content), FIELD(viewport), FIELD(horizontalBar), FIELD(verticalBar), FIELD(horizontal),
                   FIELD(vertical), FIELD(inertia), FIELD(elastic), FIELD(bounded), FIELD(deceleration), FIELD(wheelStep),
                   FIELD(wheelTurns), FIELD(keysReveal), FIELD(smallContent), FIELD(handsOn), FIELD(onChange), METHOD(SetPosition),
                   METHOD(SetHorizontalPosition), METHOD(SetVerticalPosition), METHOD(StopMovement),
                   OPEN_TO_CONTENT);

static constexpr int kHoldFrames = 4;

static std::vector<ScrollView*>& Running() {
    static std::vector<ScrollView*> running;
    return running;
}

static void SettleAll() {
    // A copy, because listeners called from Settle() may enable or disable views and so change the
    // list; the search skips views that have left it meanwhile.
    const std::vector<ScrollView*> views = Running();
    for (ScrollView* view : views) {
        if (std::ranges::find(Running(), view) != Running().end()) view->Settle();
    }
}
static const FrameTask settle(FrameStep::Layout, &SettleAll, 1);

void ScrollView::OnEnable() { Running().push_back(this); }

void ScrollView::OnDisable() {
    std::erase(Running(), this);
    isDragged_ = false;
    velocity_ = Vec2(0);
    if (IsEnabled()) return;
    for (Scrollbar* bar : {horizontalBar.Get(), verticalBar.Get()}) {
        if (bar) bar->object->SetActive(false);  // there is nothing to scroll with them
    }
}

// ---- where it stands ----

Rect ScrollView::ContentArea() const {
    const Rect own = content->LocalRect();
    const Mat4 toView = View().InverseMatrix() * content->Matrix();
    // The two corners are sorted afterwards, since a mirrored content would swap them.
    const Vec2 a(TransformPoint(toView, Vec3(own.min, 0))), b(TransformPoint(toView, Vec3(own.max, 0)));
    return {glm::min(a, b), glm::max(a, b)};
}

Vec2 ScrollView::Hidden() const { return content ? ContentArea().Size() - View().Size() : Vec2(0); }

// An axis with nothing to scroll reports 0 across and 1 upwards, which also keeps the division
// away from zero. Content 2000 high in a view of 400 has a way of 1600; with its lower edge 800
// below the view's, the position is 0.5.
Vec2 ScrollView::Position() const {
    Vec2 position(0, 1);
    if (!content) return position;
    const Rect area = ContentArea(), view = View().LocalRect();
    for (int axis : {0, 1}) {
        const float hidden = area.Size()[axis] - view.Size()[axis];
        if (hidden > 0.01f) position[axis] = (view.min[axis] - area.min[axis]) / hidden;
    }
    return position;
}

void ScrollView::MoveBy(Vec2 by) {
    if (by == Vec2(0) || !content) return;
    // The distance is in viewport coordinates, the anchored position in those of the content's
    // parent. Converting it as a direction applies scale and rotation but no offset.
    const Mat4 toParent = (content->ParentRect() ? content->ParentRect()->InverseMatrix() : Mat4(1)) * View().Matrix();
    content->SetAnchoredPosition(content->AnchoredPosition() + Vec2(TransformDirection(toParent, Vec3(by, 0))));
}

// The position isn't clamped, so -0.5 puts the content half a way beyond its end. Content that
// fits ignores the position and rests by smallContent: 200 high in a view of 400, hidden is -200,
// and a share of 1 lifts its lower edge 200 above the view's, to the top.
void ScrollView::MoveTo(int axis, float position) {
    const Rect area = ContentArea(), view = View().LocalRect();
    const float hidden = area.Size()[axis] - view.Size()[axis];
    Vec2 by(0);
    if (hidden > 0.01f) {
        by[axis] = view.min[axis] - position * hidden - area.min[axis];
    } else {
        by[axis] = view.min[axis] - area.min[axis] - hidden * smallContent[axis];
    }
    if (std::abs(by[axis]) > 0.001f) MoveBy(by);
}

// Moves at once by the present sizes and again in the next Settle() calls, when a layout may have
// changed them. A position that isn't finite is ignored.
void ScrollView::Hold(int axis, float position) {
    if (!IsFinite(position) || !content) return;
    held_[axis] = position;
    heldFrames_[axis] = kHoldFrames;
    velocity_[axis] = 0;
    MoveTo(axis, position);
}

void ScrollView::SetPosition(Vec2 position) {
    Hold(0, position.x);
    Hold(1, position.y);
}

void ScrollView::Reveal(const RectTransform& target, Rect part) {
    if (!content || !target.object->IsBelow(content->object)) return;
    const Mat4 toView = View().InverseMatrix() * target.Matrix();
    const Rect view = View().LocalRect();
    const Vec2 low(TransformPoint(toView, Vec3(part.min, 0))), high(TransformPoint(toView, Vec3(part.max, 0)));
    constexpr float kMargin = 12;
    Vec2 by(0);
    for (int axis : {0, 1}) {
        if (!Scrolls(axis)) continue;
        // If the part is larger than the view both tests can hold; the second wins and shows its
        // right or upper end.
        if (low[axis] - kMargin < view.min[axis]) by[axis] = view.min[axis] - low[axis] + kMargin;
        if (high[axis] + kMargin > view.max[axis]) by[axis] = view.max[axis] - high[axis] - kMargin;
    }
    MoveBy(by + Beyond(by));
}

// ---- movement ----

Vec2 ScrollView::Beyond(Vec2 by) const {
    // The way back after a move by `by`, 0 where none is needed. For content larger than the view,
    // at most one end can have come inside: with 2000 in 400 and the lower edge 50 above the
    // view's, low is 50, high is 1650 and the result is -50.
    const Rect area = ContentArea(), view = View().LocalRect();
    Vec2 back(0);
    for (int axis : {0, 1}) {
        if (!Scrolls(axis)) continue;
        const float low = area.min[axis] + by[axis] - view.min[axis], high = area.max[axis] + by[axis] - view.max[axis];
        const float spare = view.Size()[axis] - area.Size()[axis];
        if (spare >= 0) {
            back[axis] = spare * smallContent[axis] - low;
        } else if (low > 0) {
            back[axis] = -low;
        } else if (high < 0) {
            back[axis] = -high;
        }
    }
    return back;
}

void ScrollView::OnLateUpdate() {
    const float time = TheClock().realFrameTime;
    if (!content || time <= 0) return;
    const Vec2 at = content->AnchoredPosition();
    if (isDragged_) {
        const Vec2 speed = (at - lastContent_) / time;
        // Blends the speed over several frames, so that one uneven frame doesn't decide the throw.
        // At a sixtieth of a second each frame counts for a fifth.
        velocity_ = inertia ? glm::mix(velocity_, speed, std::min(1.0f, time * 12)) : Vec2(0);
        lastContent_ = at;
        return;
    }
    for (int axis : {0, 1}) {
        if (!Scrolls(axis)) velocity_[axis] = 0;  // a fling goes in any direction
    }
    const bool isHeld = heldFrames_[0] > 0 || heldFrames_[1] > 0;
    // Without speed, only an elastic and bounded view with no hold has anything left to do here.
    if (velocity_ == Vec2(0) && (isHeld || !elastic || !bounded)) return;
    const Vec2 back = bounded ? Beyond() : Vec2(0);
    for (int axis : {0, 1}) {
        if (std::abs(back[axis]) > 0.1f && !heldFrames_[axis]) {  // pulled back to the end
            // The exponential makes the return equally fast at any frame rate, about a fifth of
            // the distance in a sixtieth of a second. The last half unit is done in one step, as
            // the curve itself would never arrive.
            const float step = back[axis] * (1 - std::exp(-time * 14));
            Vec2 by(0);
            by[axis] = std::abs(back[axis]) < 0.5f ? back[axis] : step;
            MoveBy(by);
            velocity_[axis] = 0;
        } else if (velocity_[axis] != 0) {
            // With a deceleration of 0.1, a speed of 1000 is 100 after a second; below 10 it
            // stops.
            velocity_[axis] *= std::pow(deceleration, time);
            if (std::abs(velocity_[axis]) < 10) velocity_[axis] = 0;
            Vec2 by(0);
            by[axis] = velocity_[axis] * time;
            if (!elastic) by += Beyond(by);
            MoveBy(by);
        }
    }
}

// After the layout: a held position is set anew, content that shrank comes back, the bars follow.
void ScrollView::Settle() {
    if (!content) return;
    for (int axis : {0, 1}) {
        if (heldFrames_[axis] > 0) {
            --heldFrames_[axis];
            MoveTo(axis, held_[axis]);
        }
    }
    // An elastic view is left to OnLateUpdate(), which brings it back smoothly.
    if (!elastic && bounded && !isDragged_) {
        const Vec2 back = Beyond();
        if (std::abs(back.x) + std::abs(back.y) > 0.01f && !heldFrames_[0] && !heldFrames_[1]) MoveBy(back);
    }
    ShowBars();
    const Vec2 position = Position();
    if (position == told_) return;
    // The first position is just noted, so a view doesn't report a change merely because it has
    // appeared.
    const bool isFirst = told_ == Vec2(-1);
    told_ = position;
    if (!isFirst) onChange(position);
}

void ScrollView::ShowBars() {
    const Vec2 hidden = Hidden(), all = ContentArea().Size(), position = Position();
    for (int axis : {0, 1}) {
        Scrollbar* bar = axis == 0 ? horizontalBar : verticalBar;
        if (!bar) continue;
        const bool isNeeded = Scrolls(axis) && hidden[axis] > 0.5f;
        bar->object->SetActive(isNeeded);
        if (!isNeeded) continue;
        // The handle shrinks while the content is pulled beyond an end: 400 of 2000 gives 0.2, and
        // 0.15 when pulled 100 too far. Show() doesn't raise the bar's onChange, so this doesn't
        // start a new hold.
        const Vec2 over = glm::abs(Beyond());
        bar->Show(position[axis], std::max(0.0f, View().Size()[axis] - over[axis]) / all[axis]);
        const auto follow = axis == 0 ? &ScrollView::SetHorizontalPosition : &ScrollView::SetVerticalPosition;
        // Runs after each layout, so the check keeps the callback from being added again.
        if (!bar->onChange.Has(Callback<float>(this, follow))) bar->onChange.Add(this, follow);
    }
}

// ---- use ----

SceneObject* ScrollView::ViewAround() const {
    // The search starts at the parent, so that the view doesn't find itself.
    return object->Parent() ? events::Nearest<IDrag>(object->Parent()) : nullptr;
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
    velocity_ = Vec2(0);
    handedTo_ = nullptr;
    // Passed on already at the press, as it isn't known yet who will get the drag; a view around
    // it stops its fling too.
    if (SceneObject* around = ViewAround()) SendEvent(around, &IPotentialDrag::OnPotentialDrag, event);
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    const Vec2 way = event.position - event.pressPosition;
    // The longer part of the way decides, and a tie counts as vertical.
    const int axis = std::abs(way.x) > std::abs(way.y) ? 0 : 1;
    handedTo_ = Scrolls(axis) || !handsOn ? nullptr : ViewAround();
    if (handedTo_) {
        SendEvent(handedTo_.Get(), &IBeginDrag::OnBeginDrag, event);
        return;
    }
    // All but the first little way counts, however far the finger got within a frame.
    const Vec2 start = event.pressPosition + way * std::min(1.0f, DragThreshold() / std::max(glm::length(way), 1.0f));
    const auto local = ScreenToLocal(View(), start);
    if (!content || !local || event.button != PointerButton::Left) return;
    isDragged_ = true;
    // Otherwise Settle() would move the content back to the held position under the finger.
    heldFrames_[0] = heldFrames_[1] = 0;
    grip_ = *local;
    contentStart_ = ContentArea().min;
    lastContent_ = content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (handedTo_) {
        SendEvent(handedTo_.Get(), &IDrag::OnDrag, event);
        return;
    }
    const auto local = ScreenToLocal(View(), event.position);
    if (!isDragged_ || !content || !local) return;
    // Measured from where the drag began, not from the last event, so errors don't add up and
    // pulling beyond an end is undone exactly on the way back.
    Vec2 by = contentStart_ + *local - grip_ - ContentArea().min;
    for (int axis : {0, 1}) {
        if (!Scrolls(axis)) by[axis] = 0;
    }
    const Vec2 back = Beyond(by);
    by += back;
    for (int axis : {0, 1}) {  // beyond its ends it follows the finger less and less
        const float room = std::max(View().Size()[axis], 1.0f);
        // The excess grows towards the view's size without reaching it: in a view of 400, a finger
        // 200 beyond the end pulls the content about 86.
        if (elastic && back[axis] != 0) by[axis] -= std::copysign((1 - 1 / (std::abs(back[axis]) * 0.55f / room + 1)) * room, back[axis]);
    }
    MoveBy(by);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (handedTo_) SendEvent(handedTo_.Get(), &IEndDrag::OnEndDrag, event);
    handedTo_ = nullptr;
    // The velocity stays, and OnLateUpdate() goes on with it as a fling.
    isDragged_ = false;
}

void ScrollView::OnScroll(PointerEvent& event) {
    Vec2 by = Vec2(-event.wheel.x, -event.wheel.y) * wheelStep;
    if (!vertical && by.x == 0 && wheelTurns) by = {-by.y, 0};  // one wheel moves what there is to move
    by.x = horizontal ? by.x : 0;
    by.y = vertical ? by.y : 0;
    // Cut to what is left before the end, so a wheel never pulls beyond it. With less than 0.1
    // left, the event goes outwards.
    const Vec2 allowed = content ? by + Beyond(by) : Vec2(0);
    if (std::abs(allowed.x) + std::abs(allowed.y) < 0.1f) {
        SceneObject* around = object->Parent() ? events::Nearest<IScroll>(object->Parent()) : nullptr;
        SendEvent(around, &IScroll::OnScroll, event);
        return;
    }
    heldFrames_[0] = heldFrames_[1] = 0;
    velocity_ = Vec2(0);
    MoveBy(allowed);
}
