/*
 * Keeps the one object that has the keyboard focus and leads key strokes to it. UpdateKeyboard
 * first delivers news of the focus that had to wait, then notes where the focus is or gives up one
 * that was hidden, and only then takes the strokes. Tab and the arrows choose among places that a
 * hit test can reach and end in SetFocus; the other keys become calls to the components of the
 * focused object, of its parents or of a scroll view. The state is static, so there is one focus
 * for the whole program.
 */
#include "engine/ui/focus.h"

#include <algorithm>
#include <optional>

#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "engine/ui/press_focuses.h"
#include "engine/ui/scroll_view.h"

static Ref<SceneObject>& Focused() {
    static Ref<SceneObject> focused;
    return focused;
}

SceneObject* FocusedObject() {
    // A hidden object still stands in Focused() but counts as no focus here. UpdateKeyboard tells
    // by this difference that the focus has been hidden.
    SceneObject* object = Focused();
    return object && object->IsActive() ? object : nullptr;
}

// Where the focus is, and stays when its object vanishes: a button that has done its work is often replaced by another.
static std::optional<Vec2>& LastPlace() {
    static std::optional<Vec2> place;
    return place;
}
// The bool is there so that its initialiser runs at the start of the program and adds the
// callback; the comma makes its value true.
[[maybe_unused]] static const bool forgets = (OnSceneCleared().Add(App(), [] { SetFocus(nullptr); }), true);

// Calls each running and started component of the object that is a Handler, and returns whether
// one of them said true. A null object gives false.
template <class Handler, class Call>
static bool Tell(SceneObject* object, Call call) {
    // Collected before the first call, since a call may destroy components or add some. Those that
    // are gone by their turn are skipped.
    std::vector<Ref<Component>> takers;
    for (Component* component : object ? object->Components() : std::vector<Component*>()) {
        if (component->IsRunning() && component->HasStarted() && component->As<Handler>()) takers.push_back(component);
    }
    bool taken = false;
    for (const auto& component : takers) {
        // With |= the later ones are called even when an earlier one has taken it.
        if (component) taken |= call(*component->As<Handler>());
    }
    return taken;
}

// What gets the focus in the frame it is made hears of it once it has started.
static bool isUntold = false, isUntoldByKeyboard = false;

static bool HasYetToStart(const SceneObject* object) {
    const auto waits = [](Component* component) { return component->IsRunning() && !component->HasStarted() && component->As<IFocus>(); };
    return std::ranges::any_of(object->Components(), waits);
}

static void TellAtLast() {
    SceneObject* object = FocusedObject();
    // Waits while a part that wants to hear of the focus hasn't started. If the focus is gone by
    // then, the flag is cleared and nobody is told.
    if (!isUntold || (object && HasYetToStart(object))) return;
    isUntold = false;
    Tell<IFocus>(object, [](IFocus& part) { part.OnFocusGained(isUntoldByKeyboard); return true; });
}

// Given by code, such as to the button that leads on in a screen that opened: no ring shows yet who has it.
static bool isUnseen = false;

void SetFocus(SceneObject* object, bool byKeyboard) {
    // Giving the focus to its holder again tells nobody. Null goes on even if nothing has the
    // focus, because LastPlace must be forgotten as well.
    if (Focused().Get() == object && object) return;
    isUnseen = object && !byKeyboard;
    LastPlace().reset();
    // Exchanged before anyone is told, so that OnFocusLost already sees the new holder.
    SceneObject* before = std::exchange(Focused(), object);
    Tell<IFocus>(before, [](IFocus& part) { part.OnFocusLost(); return true; });
    // OnFocusLost may have set another focus. That inner call has done all the telling, so this
    // one stops.
    if (Focused().Get() != object || !object) return;
    isUntold = HasYetToStart(object);
    isUntoldByKeyboard = byKeyboard;
    Tell<IFocus>(object, [&](IFocus& part) { part.OnFocusGained(byKeyboard); return true; });
    if (!byKeyboard) return;
    // Goes through all the parents, as scroll views can lie within each other and each has to
    // bring the object into sight. Without the keyboard nothing is scrolled.
    for (const SceneObject* above = object->Parent(); above; above = above->Parent()) {
        if (auto* view = above->Get<ScrollView>()) view->Reveal(*static_cast<RectTransform*>(object->transform));
    }
}

bool IsTypingText() {
    return Tell<ITyping>(FocusedObject(), [](ITyping& part) { return part.IsTyping(); });
}

void FocusByPress(SceneObject* over) {
    const auto* elsewhere = over ? over->GetNearest<PressFocuses>() : nullptr;
    // From here the press climbs to the nearest object with a started part that knows the focus.
    // If there is none, the focus is dropped.
    SceneObject* object = elsewhere ? elsewhere->target.Get() : over;
    while (object && !Tell<IFocus>(object, [](IFocus&) { return true; })) object = object->Parent();
    SetFocus(object);
    // SetFocus has just marked it as unseen, but the user knows where he pressed. So the next Tab
    // moves on at once.
    isUnseen = false;
}

// ---- moving on ----

struct FocusPlace {
    SceneObject* object;
    Rect area;
};

// What a dialog covers can't be reached. What is scrolled out of sight can, when its scroll view is seen.
static bool CanBeReached(const SceneObject* object) {
    const auto center = [](const SceneObject* of) { return static_cast<RectTransform*>(of->transform)->WorldRect().Center(); };
    // Only the center counts: an object whose edge alone sticks out from under a dialog is not
    // reached.
    const auto hits = HitInterface(center(object));
    if (!hits.empty() && hits.front().object->IsBelow(object)) return true;
    const auto* view = object->Parent() ? object->Parent()->GetNearest<ScrollView>() : nullptr;
    if (!view || !view->keysReveal) return false;
    const auto above = HitInterface(center(view->object));
    return !above.empty() && above.front().object->IsBelow(view->object);
}

// What could take the focus, canvas by canvas in the order of the objects, which is also the order
// of Tab. Whether a place can be reached is left to the callers, who test one after the other and
// stop at the first that can.
static std::vector<FocusPlace> Places() {
    std::vector<FocusPlace> places;
    for (const Canvas* canvas : RunningCanvases()) {
        for (SceneObject* object : canvas->object->Below()) {
            const bool takes = Tell<IFocus>(object, [](IFocus& part) { return part.CanBeFocused(); });
            if (takes) places.push_back({object, static_cast<RectTransform*>(object->transform)->WorldRect()});
        }
    }
    return places;
}

static void MoveToNearest(std::vector<FocusPlace> places, Vec2 from) {
    std::ranges::stable_sort(places, {}, [&](const FocusPlace& place) { return Length(place.area.Center() - from); });
    const auto nearest = std::ranges::find_if(places, [](const FocusPlace& place) { return CanBeReached(place.object); });
    if (nearest != places.end()) SetFocus(nearest->object, true);
}

// The first Tab only tells where the keyboard is.
static bool ShowWhereItIs() {
    SceneObject* focused = FocusedObject();
    // The exchange clears the flag even if a later condition fails, so this happens once for each
    // focus that was given by code. On false the Tab moves on as usual.
    if (!focused || !std::exchange(isUnseen, false) || IsTypingText() || !CanBeReached(focused)) return false;
    return Tell<IFocus>(focused, [](IFocus& part) { return part.CanBeFocused() && (part.OnFocusGained(true), true); });
}

static void MoveToNext(int step) {
    if (ShowWhereItIs()) return;
    auto places = Places();
    if (places.empty()) return;
    // The focused object has vanished, so Tab goes on from where it was and not from the first
    // place.
    if (!FocusedObject() && LastPlace()) return MoveToNearest(std::move(places), *LastPlace());
    const auto at = std::ranges::find(places, FocusedObject(), &FocusPlace::object);
    const int count = int(places.size());
    // Without a place to start from, the index begins just outside the list. With 3 places, a step
    // forward gives (-1 + 1 + 3) % 3 = 0 and one back gives (3 - 1 + 3) % 3 = 2.
    int index = at == places.end() ? (step > 0 ? -1 : count) : int(at - places.begin());
    // As many tries as places: a whole round that ends at the start, so it stops even if nothing
    // can be reached.
    for (int tries = 0; tries < count; ++tries) {
        index = (index + step + count) % count;
        if (CanBeReached(places[index].object)) return SetFocus(places[index].object, true);
    }
}

// To the nearest one in that direction; being off the straight line counts double.
static void MoveTowards(Vec2 direction) {
    SceneObject* focused = FocusedObject();
    if (!focused) return;
    const Vec2 from = static_cast<RectTransform*>(focused->transform)->WorldRect().Center();
    auto places = Places();
    const auto distance = [&](const FocusPlace& place) {
        const Vec2 way = place.area.Center() - from;
        // To the right, a place 100 along and 20 aside costs 140, and one 50 along and 60 aside
        // costs 170, so the first wins though it is farther away. One 10 along and 40 aside is
        // out, as 10 is less than 40 * 0.3. The focused object itself is out with 0 along.
        const float along = glm::dot(way, direction), aside = std::abs(way.x * direction.y - way.y * direction.x);
        return along > 1 && along > aside * 0.3f ? along + 2 * aside : INFINITY;
    };
    std::ranges::sort(places, {}, distance);
    for (const FocusPlace& place : places) {
        // They are sorted, so all that follow lie outside the direction too.
        if (distance(place) == INFINITY) return;
        if (CanBeReached(place.object)) return SetFocus(place.object, true);
    }
}

// ---- scrolling ----

static bool CanScroll(const ScrollView* view) {
    // ScrollBy divides by wheelStep, so a view without one must not get through.
    if (!view || !view->IsRunning() || !view->vertical || !view->content || view->wheelStep <= 0) return false;
    const auto* window = view->viewport ? view->viewport.Get() : static_cast<const RectTransform*>(view->transform);
    return view->content->Height() > window->Height() + 1;
}

// The one around what has the focus, else the largest that isn't covered.
static ScrollView* ViewForKeys() {
    for (SceneObject* object = FocusedObject(); object; object = object->Parent()) {
        // A view whose content fits is passed over, and the keys go to a larger one around it.
        if (auto* view = object->Get<ScrollView>(); CanScroll(view)) return view;
    }
    ScrollView* largest = nullptr;
    float most = 0;
    for (const Canvas* canvas : RunningCanvases()) {
        for (ScrollView* view : canvas->object->GetAllBelow<ScrollView>()) {
            const Rect area = static_cast<RectTransform*>(view->transform)->WorldRect();
            const float size = area.Size().x * area.Size().y;
            if (size <= most || !CanScroll(view)) continue;
            const auto hits = HitInterface(area.Center());
            if (hits.empty() || !hits.front().object->IsBelow(view->object)) continue;
            largest = view;
            most = size;
        }
    }
    return largest;
}

static void ScrollBy(Key key) {
    ScrollView* view = ViewForKeys();
    if (!view) return;
    // Position 1 is the top and 0 the bottom.
    if (key == Key::Home || key == Key::End) return view->SetVerticalPosition(key == Key::Home ? 1 : 0);
    const bool isPage = key == Key::PageUp || key == Key::PageDown;
    // A page is nine tenths of the view's height, counted in wheel steps: a height of 500 with
    // steps of 50 gives 9 notches. An arrow key gives one.
    const float notches = isPage ? 0.9f * static_cast<RectTransform*>(view->transform)->Height() / view->wheelStep : 1;
    PointerEvent event;
    event.wheel.y = key == Key::Up || key == Key::PageUp ? notches : -notches;
    view->OnScroll(event);
}

// ---- keys ----

// A button that is hidden by what it does still stands in its popup.
static Ref<SceneObject> hiddenFocus;

static void Cancel() {
    // The nearest object that takes it ends the search, so an inner popup closes before the one
    // around it. If nobody does, the focus is dropped.
    for (SceneObject* object = FocusedObject() ? FocusedObject() : hiddenFocus.Get(); object; object = object->Parent()) {
        if (Tell<ICancel>(object, [](ICancel& part) { part.OnCancel(); return true; })) return;
    }
    SetFocus(nullptr);
}

static void TakeStroke(const KeyStroke& stroke) {
    // Tab comes before the question about typing, or a text field could not be left with it. Every
    // other key, Escape too, stays with the field.
    if (stroke.key == Key::Tab) return MoveToNext(stroke.shift ? -1 : 1);
    if (IsTypingText()) return;
    if (stroke.key == Key::Escape) return Cancel();
    SceneObject* focused = FocusedObject();
    const bool isAlongText = stroke.key == Key::Up || stroke.key == Key::Down;
    const bool isFarther = stroke.key == Key::PageUp || stroke.key == Key::PageDown || stroke.key == Key::Home || stroke.key == Key::End;
    // Paging scrolls even when something has the focus; Up and Down do so only when nothing has
    // it, since otherwise they move the focus.
    if (isFarther || (!focused && isAlongText)) return ScrollBy(stroke.key);
    if (!focused) return;
    Int2 direction{0};
    switch (stroke.key) {
        case Key::Enter:
        case Key::Space: Tell<ISubmit>(focused, [](ISubmit& part) { part.OnSubmit(); return true; }); return;
        case Key::Left: direction = {-1, 0}; break;
        case Key::Right: direction = {1, 0}; break;
        case Key::Up: direction = {0, 1}; break;
        case Key::Down: direction = {0, -1}; break;
        default: return;
    }
    // The focused part comes first, and only if it doesn't use the direction does the focus move
    // to a neighbour.
    if (!Tell<IMove>(focused, [&](IMove& part) { return part.OnMove(direction); })) MoveTowards(Vec2(direction));
}

void UpdateKeyboard() {
    TellAtLast();
    if (const SceneObject* focused = FocusedObject()) {
        // Noted at every update while the object is there, since it can't be asked once it is
        // gone.
        LastPlace() = static_cast<RectTransform*>(focused->transform)->WorldRect().Center();
    } else if (Focused()) {
        // SetFocus forgets the place, so it is kept here and put back for the next Tab.
        const auto place = LastPlace();
        hiddenFocus = Focused();
        SetFocus(nullptr);
        LastPlace() = place;
    }
    for (const KeyStroke& stroke : Input().keyboard.strokes) TakeStroke(stroke);
}
