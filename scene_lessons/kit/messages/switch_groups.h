#pragma once
#include <vector>

#include "foundation/scene/pointer_notices.h"

// Shown as long as at least one switcher holds it.
class SwitcherToken : public Component {
public:
    int count = 0;

    void ActivateToken();
    void DeactivateToken();
    void SetState(bool activate) { activate ? ActivateToken() : DeactivateToken(); }
};

// Shows its tokens while the pointer is on it; after a click until the next one.
class Switcher : public Component, public IHearsPointer {
public:
    std::vector<Ref<SwitcherToken>> activateList;
    bool activated = false;
    float deltaTime = 0.2f;  // seconds that they stay after the pointer has left

    void SetActivation(bool active);
    void Reset();
    void SingleClick();

    void PointerOver(const ScenePointer&) override { tempActivate = deltaTime; }
    void OnEnable() override { Reset(); }
    void OnStart() override;
    void OnUpdate() override;

private:
    bool _activated = false;  // it holds its tokens
    float tempActivate = 0;
};
