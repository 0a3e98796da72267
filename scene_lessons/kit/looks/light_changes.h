#pragma once
#include <vector>

#include "engine/render/light.h"

// While a clip moves a light away from its first brightness, the light shows the result of an operation on that instead.
class LightTransition : public Component {
public:
    enum class Operation { SetTo, Multiply, Add, Subtract, Divide, OneMinus };

    Operation operation = Operation::Add;
    float factor = 1;
    std::vector<Ref<Light>> lights;

    void SetTo(float value) { Use(Operation::SetTo, value); }
    void Multiply(float value) { Use(Operation::Multiply, value); }
    void Add(float value) { Use(Operation::Add, value); }
    void Subtract(float value) { Use(Operation::Subtract, value); }
    void Divide(float value) { Use(Operation::Divide, value); }
    void OneMinus(float value) { Use(Operation::OneMinus, value); }
    float Calculate(float original) const;

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void Use(Operation newOperation, float value);

    std::vector<float> originalValues;
};
ENUM_NAMES(LightTransition::Operation, SetTo, Multiply, Add, Subtract, Divide, OneMinus)

// Flickers.
class LightInstability : public Component {
public:
    float ocilation = 0.6f;   // brighter and darker by so much
    float interval = 0.1f;    // seconds

    void OnStart() override;
    void OnUpdate() override;

private:
    float middle = 0;
    double next = 0;
};

// Rises from darkness whenever it is switched on.
class LightFade : public Component {
public:
    float finalIntensity = 1;
    float speed = 1;  // each second
    Ref<Light> targetLight;  // none: the one beside it

    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;
};
