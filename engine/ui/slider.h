#pragma once
#include "engine/ui/control.h"

enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
ENUM_NAMES(Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

inline int AxisOf(Direction direction) { return direction <= Direction::RightToLeft ? 0 : 1; }
inline bool IsBackwards(Direction direction) { return direction == Direction::RightToLeft || direction == Direction::TopToBottom; }

// A number between two others. The handle and the fill hang on the share of the way.
class Slider : public Control, public IPotentialDrag, public IDrag, public IMove {
public:
    Ref<RectTransform> fill, handle;
    Direction direction = Direction::LeftToRight;
    Event<float> onChange;  // by the user or by code, on a real change only

    float Value() const { return value_; }
    float Min() const { return min_; }
    float Max() const { return max_; }
    bool WholeNumbers() const { return whole_; }
    void SetValue(float value) { Set(value, true); }
    void SetValueSilently(float value) { Set(value, false); }
    void SetMin(float min);  // a value that no longer fits moves, with its event
    void SetMax(float max);
    void SetWholeNumbers(bool whole);
    float NormalizedValue() const { return max_ > min_ ? (value_ - min_) / (max_ - min_) : 0; }
    void SetNormalizedValue(float share) { SetValue(min_ + (max_ - min_) * Clamp01(share)); }

    void OnEnable() override;
    void OnFieldsChanged() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.useThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    bool OnMove(Int2 step) override;

    static void Register(ClassInfo& info);

private:
    void Set(float value, bool tell);
    float Fitting(float value) const;
    void Show();
    std::optional<float> ShareAt(Vec2 screenPoint) const;

    float min_ = 0, max_ = 1, value_ = 0;
    bool whole_ = false;
    float grip_ = 0;  // from the handle's middle to where it was taken
};
