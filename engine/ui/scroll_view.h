#pragma once
#include "engine/ui/events.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scrollbar.h"

// Moves content that is larger than its viewport: by drag, wheel, bars or code. Positions are shares of the way, 0 0 at
// the lower left: a vertical position of 1 shows the top. A drag or a wheel that it has no use for goes to the scroll
// view around it.
class ScrollView : public Component, public IPotentialDrag, public IBeginDrag, public IDrag, public IEndDrag, public IScroll {
public:
    using Place = RectTransform;

    Ref<RectTransform> content, viewport;  // no viewport: its own rectangle
    Ref<Scrollbar> horizontalBar, verticalBar;  // seen only when needed
    bool horizontal = false, vertical = true;
    bool inertia = true;
    bool elastic = true;          // can be pulled beyond its ends, and comes back
    bool bounded = true;          // off: code may leave it beyond them
    float deceleration = 0.1f;    // the share of the speed that is left after a second
    float wheelStep = 80;         // canvas units for a notch
    bool wheelTurns = true;       // off: a wheel turned up or down passes on what only goes sideways, and moves the page
    bool keysReveal = true;      // Tab also reaches what is scrolled out of sight; not where buttons turn whole pages
    Vec2 smallContent{0, 1};      // where content rests that has no need to scroll, as a share of the room left over
    bool handsOn = true;          // drags along an axis that it doesn't scroll go to the view around it
    Event<Vec2> onChange;

    Vec2 Position() const;
    float HorizontalPosition() const { return Position().x; }
    float VerticalPosition() const { return Position().y; }
    // Holds through the next layouts, so it can be set right after the content was changed.
    void SetPosition(Vec2 position);
    void SetHorizontalPosition(float position) { Hold(0, position); }
    void SetVerticalPosition(float position) { Hold(1, position); }
    void Reveal(const RectTransform& target) { Reveal(target, target.LocalRect()); }  // scrolls as little as shows it
    void Reveal(const RectTransform& target, Rect part);  // in its own coordinates

    Vec2 Velocity() const { return velocity_; }  // canvas units a second
    void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
    void StopMovement() { velocity_ = Vec2(0); }
    bool IsDragged() const { return isDragged_; }

    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    void Settle();  // after each layout

private:
    RectTransform& View() const { return viewport ? *viewport : *static_cast<RectTransform*>(transform); }
    Rect ContentArea() const;  // in the viewport's coordinates
    Vec2 Hidden() const;       // how much larger the content is
    Vec2 Beyond(Vec2 by = Vec2(0)) const;  // how far the content would have to go back
    void Hold(int axis, float position);
    void MoveTo(int axis, float position);
    void MoveBy(Vec2 by);
    bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }
    SceneObject* ViewAround() const;
    void ShowBars();

    Vec2 velocity_{0};
    bool isDragged_ = false;
    Ref<SceneObject> handedTo_;  // who gets the present drag instead
    Vec2 grip_{0}, contentStart_{0}, lastContent_{0};
    Vec2 held_{0};
    int heldFrames_[2] = {};
    Vec2 told_{-1};
};
