#pragma once
#include "engine/ui/slider.h"

// Shows which part of something is seen, and moves it. A value of 0 is the left or lower end.
class Scrollbar : public Control, public IPotentialDrag, public IDrag {
public:
    Ref<RectTransform> handle;
    Direction direction = Direction::BottomToTop;
    Event<float> onChange;

    float Value() const { return value_; }
    float Size() const { return size_; }  // the share that is seen
    void SetValue(float value) { Set(value, size_, true); }
    void Show(float value, float size) { Set(value, size, false); }

    void OnEnable() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.useThreshold = false; }
    void OnDrag(PointerEvent& event) override;

private:
    void Set(float value, float size, bool tell);
    void Place();
    std::optional<float> ShareAt(Vec2 screenPoint) const;

    float value_ = 0, size_ = 0.2f;
    float grip_ = 0;
};
