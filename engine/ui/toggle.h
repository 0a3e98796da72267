#pragma once
#include "engine/ui/control.h"

class Toggle;

// At most one of its toggles is on. Unless all may be off, the last one stays on.
class ToggleGroup : public Component {
public:
    bool allowAllOff = false;

    const std::vector<Ref<Toggle>>& Members() const { return members_; }
    std::vector<Toggle*> AllOn() const;
    Toggle* FirstOn() const;
    void SetAllOff();  // with their events, whatever may be

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> members_;
};

// On or off: switches, check boxes, radio buttons, tabs, chips.
class Toggle : public Control, public IPointerClick, public ISubmit {
public:
    Ref<ToggleGroup> group;
    Ref<Graphic> mark;           // seen while it is on
    Ref<RectTransform> knob;     // goes from the left to the right end
    Event<bool> onChange;        // by the user or by code, on a real change only

    bool IsOn() const override { return isOn_; }
    // Others of the group go off first, with their events.
    void SetOn(bool on) { Set(on, true); }
    void SetOnSilently(bool on) { Set(on, false); }
    void SetGroup(ToggleGroup* to);
    void Switch() { SetOn(!isOn_); }

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

private:
    void Set(bool on, bool tell);
    void SetFromData(bool on) { isOn_ = on; }
    void Join();
    void Leave();
    void ShowMark(bool atOnce);
    Routine MoveKnob(float to);

    bool isOn_ = false;
    Ref<ToggleGroup> joined_;

public:
    static void Register(ClassInfo& info);
};
