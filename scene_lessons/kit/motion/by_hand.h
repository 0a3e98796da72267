#pragma once
#include "engine/ui/slider.h"
#include "foundation/scene/pointer_notices.h"

// A double click on its collider turns a thing to a fixed angle.
class ClickToRotate : public Component, public IHearsPointer {
public:
    enum class DesiredAxis { up, front, side };

    Ref<SceneObject> Rolette;  // what is turned
    DesiredAxis axis = DesiredAxis::up;
    float targetDegree = 0;    // from how it stood at the beginning
    float resetDelay = 0.4f;   // seconds within which the second click follows
    int clickCount = 0;

    void Config();
    void Rotate();
    void ResetCounter() { clickCount = 0; }

    void OnCreate() override { Config(); }
    void PointerPressed(const ScenePointer&) override;

private:
    Quat initRotation = kNoRotation;
};
ENUM_NAMES(ClickToRotate::DesiredAxis, up, front, side)

// Moves a thing along an axis by what a slider says.
class MoveBySlider : public Component {
public:
    enum class AxisType { X, Y, Z };

    Ref<Slider> slider;
    Ref<Transform> toMove;
    AxisType axis = AxisType::X;
    bool isLocal = false;

    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 initPosition{0};
};
ENUM_NAMES(MoveBySlider::AxisType, X, Y, Z)
