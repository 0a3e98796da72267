#pragma once
#include "engine/core/component.h"

// Moves a thing towards another one without standing below it.
class Follower : public Component {
public:
    enum class restrictAxis { none, x, y, z };

    Ref<Transform> target;      // without one the component goes
    Ref<Transform> targetSelf;  // what is moved; none: its own object
    float speed = 0.8f;         // share of the way, each second
    bool instant = false;       // at once
    bool rotation = false;      // turns as the target does, too
    bool linkActivation = false;  // its object is switched off and on together with the target
    restrictAxis restrictToAxis = restrictAxis::none;  // moves along this one only

    void Lock(float time) { lockdown = time; }  // stays for so many seconds
    void DoUpdate();
    void Atualizar() { DoUpdate(); }
    void ReturnWithTarget();

    void OnEnable() override;
    void OnStart() override;
    void OnLateUpdate() override { DoUpdate(); }

private:
    bool TakeActivation();
    Vec3 Goal() const;

    float lockdown = 0;
};
ENUM_NAMES(Follower::restrictAxis, none, x, y, z)
