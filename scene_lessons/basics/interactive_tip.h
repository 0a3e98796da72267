#pragma once

enum class TipType { PULSE = 0, TOGGLE = 1, SELECTABLE = 2 };

// Something in the scene that a tips button can point out.
class IInteractiveTip {
public:
    virtual ~IInteractiveTip() = default;
    virtual TipType GetTipType() const = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual bool IsShowable() const = 0;
};
