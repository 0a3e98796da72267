#pragma once
#include <vector>

#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "simulations/science/magnets_and_currents/task_sign.h"

// A comb that is charged by rubbing it with wool, and loses its charge by and by.
class PenteEstaticaControlador : public Component, public IToy {
public:
    Ref<Transform> woolMovingPart;
    Vec3 lastWoolPos{0};
    float potencial = 0;                 // the charge, 0 to 100
    float decreaser = 10;                // a second
    float increaser = 30;                // for each unit that the wool moves
    std::vector<Ref<Renderer>> symbols;  // the clearer the higher the charge
    Ref<Animator> myAnimator;            // hears the charge as "Potencial"; none: the one beside it

    bool HasSucceeded() const override { return potencial > 80; }

    void OnEnable() override;
    void OnUpdate() override;
};
