/*
 * Holds a number and shows it on another rectangle, again after enabling and changed fields.
 */
#pragma once
#include "engine/core/component.h"
#include "engine/ui/rect_transform.h"

// How much of something is done, from 0 to 1.
class ProgressBar : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> fill;

    // Not clamped: after SetValue(1.5) it returns 1.5.
    float Value() const { return value_; }
    void SetValue(float value);

    void OnEnable() override { Show(); }
    void OnFieldsChanged() override { Show(); }

    static void Register(ClassInfo& info);

private:
    void Show();

    float value_ = 0;
};
