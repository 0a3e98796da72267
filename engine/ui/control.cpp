/*
 * Works out the state of a control from its own flags, the groups above it and the pointer, and
 * has the StateColor components below show it. Pointer events, enabling and changed groups end in
 * ShowState(), which walks down as far as the next control; each StateColor then asks the control
 * for State() and IsOn(). The state isn't stored, so whoever changes something it depends on has
 * to call ShowState() afterwards.
 */
#include "engine/ui/control.h"

#include "engine/ui/canvas.h"

REGISTER_COMPONENT(Control, FIELD(caption), FIELD(iconLabel), FIELD(ringImage), FIELD(ringColor), FIELD(keyboard),
                   FIELD(shownAs), SHORTHAND(iconLast, IsIconLast, SetIconLast),
                   PROPERTY(interactable, Interactable, SetInteractable), SHORTHAND(text, CaptionText, SetCaptionText),
                   SHORTHAND(icon, Icon, SetIcon), METHOD(SetInteractable), METHOD(SetCaptionText), METHOD(SetIcon));
REGISTER_COMPONENT(StateColor, FIELD(normal), FIELD(hover), FIELD(pressed), FIELD(disabled), FIELD(onNormal), FIELD(onHover),
                   FIELD(onPressed), FIELD(onDisabled), FIELD(part), FIELD(width), FIELD(hoverWidth), FIELD(pressedWidth),
                   FIELD(onWidth), OPEN_TO_CONTENT);

// Passed to FadeTo() for fills alone; outlines and shadows get no fade time here.
static constexpr float kStateFade = 0.1f;

// ---- what it allows ----

bool Control::IsUsable() const {
    if (!interactable_ || !IsEnabled()) return false;
    // Starts at the control's own object, so a group beside it counts too. A group that forbids
    // wins even if it ignores those above, because that is asked first. An allowing group that
    // ignores the rest ends the search: a button in it stays usable on a page whose group forbids.
    for (const SceneObject* above = object; above; above = above->Parent()) {
        const auto* group = above->Get<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        if (!group->interactable) return false;
        if (group->ignoresGroupsAbove) return true;
    }
    return true;
}

void Control::SetInteractable(bool interactable) {
    if (interactable_ == interactable) return;
    interactable_ = interactable;
    ShowState();
}

void GroupsChanged(SceneObject& object) {
    for (Control* control : object.GetAllBelow<Control>()) control->ShowState();
}

// ---- captions ----

void Control::SetCaptionText(const std::string& text) {
    if (!caption) return;
    caption->SetText(text);
    caption->object->SetActive(!text.empty());
}

void Control::SetIcon(const std::string& name) {
    if (!iconLabel) return;
    iconLabel->SetIcon(name);
    iconLabel->object->SetActive(!name.empty());
}

// Compares places among siblings, which means something only when both labels have the same
// parent.
bool Control::IsIconLast() const { return iconLabel && caption && iconLabel->object->SiblingIndex() > caption->object->SiblingIndex(); }

void Control::SetIconLast(bool last) {
    if (!iconLabel || last == IsIconLast()) return;
    last ? iconLabel->object->MoveToLast() : iconLabel->object->MoveToFirst();
}

// ---- states ----

ControlState Control::State() const {
    // Comes before shownAs, so a control shown as hovered still looks disabled when it can't be
    // used.
    if (!IsUsable()) return ControlState::Disabled;
    if (shownAs != ShownAs::Live) {
        return shownAs == ShownAs::Hover ? ControlState::Hover : shownAs == ShownAs::Pressed ? ControlState::Pressed : ControlState::Normal;
    }
    return isPressed_ ? ControlState::Pressed : isHovered_ ? ControlState::Hover : ControlState::Normal;
}

static void ShowBelow(const Control& control, const SceneObject& object, bool atOnce) {
    for (Component* component : object.Components()) {
        if (auto* color = component->As<StateColor>(); color && color->IsRunning()) color->Show(control, atOnce);
    }
    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = *object.Child(i);
        // A child with a control of its own is left out with all below it, as its colours follow
        // that control.
        if (child.IsActive() && !child.Get<Control>()) ShowBelow(control, child, atOnce);
    }
}

void Control::ShowState(bool atOnce) {
    if (object && object->IsActive()) ShowBelow(*this, *object, atOnce);
}

void Control::OnEnable() {
    ShowState(true);
    if (shownAs == ShownAs::Focused) ShowRing(true);
}

void Control::OnDisable() {
    // The release or exit may not reach it while it is off, and it would come back looking
    // pressed.
    isHovered_ = isPressed_ = false;
    if (FocusedObject() == object) SetFocus(nullptr);
    ShowRing(false);
}

void Control::OnPointerEnter(PointerEvent& event) {
    if (event.IsTouch()) return;  // fingers don't hover
    isHovered_ = true;
    ShowState();
}

void Control::OnPointerExit(PointerEvent&) {
    isHovered_ = false;
    ShowState();
}

void Control::OnPointerDown(PointerEvent& event) {
    if (event.button != PointerButton::Left) return;
    isPressed_ = true;
    ShowState();
}

void Control::OnPointerUp(PointerEvent&) {
    isPressed_ = false;
    ShowState();
}

void Control::OnFocusGained(bool byKeyboard) {
    ShowRing(byKeyboard);
}

void Control::OnFocusLost() { ShowRing(false); }

void Control::ShowRing(bool visible) {
    if (Image* image = RingImage()) image->SetRing(visible ? std::optional(ringColor) : std::nullopt);
}

// ---- colours ----

Color StateColor::ColorFor(ControlState state, bool isOn) const {
    // Both lists are indexed by ControlState and have to keep its order.
    const Color off[] = {normal, hover, pressed, disabled}, on[] = {onNormal, onHover, onPressed, onDisabled};
    if (isOn && on[int(state)] != kNone) return on[int(state)];
    // While on, onNormal beats a given hover or pressed colour. A disabled toggle that is on tries
    // onDisabled, then disabled, then onNormal: with just normal #111111 and onNormal #AAAAAA it
    // stays #AAAAAA.
    if (isOn && state != ControlState::Disabled && onNormal != kNone) return onNormal;
    return off[int(state)] != kNone ? off[int(state)] : isOn && onNormal != kNone ? onNormal : normal;
}

float StateColor::WidthFor(ControlState state, bool isOn) const {
    // Negative means not given. onWidth goes before the state, even a disabled one; pressed falls
    // back to hoverWidth and then width, and the result may still be negative, in which case
    // Show() keeps the image's own value.
    if (isOn && onWidth >= 0) return onWidth;
    if (state == ControlState::Pressed && pressedWidth >= 0) return pressedWidth;
    const bool isUsed = state == ControlState::Hover || state == ControlState::Pressed;
    return isUsed && hoverWidth >= 0 ? hoverWidth : width;
}

void StateColor::Show(const Control& control, bool atOnce) {
    auto* graphic = Get<Graphic>();
    const Color color = ColorFor(control.State(), control.IsOn());
    if (!graphic || color == kNone) return;
    if (part == ColoredPart::Fill) return graphic->FadeTo(color, atOnce ? 0 : kStateFade);
    auto* image = graphic->As<Image>();
    if (!image) return;
    const float wanted = WidthFor(control.State(), control.IsOn());
    if (part == ColoredPart::Shadow) return image->SetShadow(wanted >= 0 ? wanted : image->shadow.z, color);
    image->SetOutline(wanted >= 0 ? wanted : image->outline, color);
}

void StateColor::OnEnable() {
    // A part that is switched on later has missed the changes meanwhile, since ShowBelow() passes
    // over what isn't running.
    if (const auto* control = object->GetNearest<Control>()) Show(*control, true);
}
