#pragma once
#include "engine/core/component.h"
#include "engine/ui/events.h"
#include "engine/ui/graphic.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

enum class ControlState { Normal, Hover, Pressed, Disabled };

// For pictures of a control in a state that nobody brings about.
enum class ShownAs { Live, Normal, Hover, Pressed, Focused };
ENUM_NAMES(ShownAs, Live, Normal, Hover, Pressed, Focused)

// What everything that can be pressed has in common. How it looks in each state is said by StateColor components on
// its graphics. `text` and `icon` in files reach the labels that its template names.
class Control : public Component, public IPointerEnter, public IPointerExit, public IPointerDown, public IPointerUp, public IFocus {
public:
    using Place = RectTransform;

    Ref<TextGraphic> caption, iconLabel;
    Ref<Image> ringImage;       // where the focus is shown; none: the image beside it
    Color ringColor = Color::FromBytes(31, 95, 214);
    bool keyboard = true;       // can be reached by keyboard
    ShownAs shownAs = ShownAs::Live;

    bool Interactable() const { return interactable_; }
    void SetInteractable(bool interactable);
    bool IsUsable() const;      // and no group above says otherwise
    ControlState State() const;
    virtual bool IsOn() const { return false; }  // toggles; text fields that are written in

    std::string CaptionText() const { return caption ? caption->Text() : std::string(); }
    void SetCaptionText(const std::string& text);
    std::string Icon() const { return iconLabel ? iconLabel->Icon() : std::string(); }
    void SetIcon(const std::string& name);
    bool IsIconLast() const;
    void SetIconLast(bool last);  // after the caption

    void ShowState(bool atOnce = false);

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override { ShowState(true); }
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnFocusGained(bool byKeyboard) override;
    void OnFocusLost() override;
    bool CanBeFocused() const override { return keyboard && IsUsable(); }

protected:
    Image* RingImage() const { return ringImage ? ringImage.Get() : Get<Image>(); }

private:
    void ShowRing(bool visible);

    bool interactable_ = true;
    bool isHovered_ = false, isPressed_ = false;
};

// Tells all controls below that a group may have changed what they allow.
void GroupsChanged(SceneObject& object);

enum class ColoredPart { Fill, Outline, Shadow };
ENUM_NAMES(ColoredPart, Fill, Outline, Shadow)

// Colours the graphic beside it by the state of the nearest control above. What isn't given stays as in the normal
// state; the colours for "on" are those of a toggle that is on.
class StateColor : public Component {
public:
    using Place = RectTransform;
    static constexpr Color kNone{-1, -1, -1, -1};

    Color normal = kNone, hover = kNone, pressed = kNone, disabled = kNone;
    Color onNormal = kNone, onHover = kNone, onPressed = kNone, onDisabled = kNone;
    ColoredPart part = ColoredPart::Fill;
    // Of the outline, or how far the shadow is blurred. A clear outline that gets thinner makes the shape grow.
    float width = -1, hoverWidth = -1, pressedWidth = -1, onWidth = -1;

    void Show(const Control& control, bool atOnce);
    void OnEnable() override;
    void OnFieldsChanged() override { OnEnable(); }

private:
    Color ColorFor(ControlState state, bool isOn) const;
    float WidthFor(ControlState state, bool isOn) const;
};
