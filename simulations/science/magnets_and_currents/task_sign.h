#pragma once
#include <vector>

#include "engine/core/component.h"

// Something to play with that knows when learners have got out of it what the lesson asks for.
class IToy {
public:
    virtual ~IToy() = default;
    virtual bool HasSucceeded() const = 0;
};

// Shows a sign from the moment on when the task is done, until all begins anew.
class TaskSign : public Component {
public:
    std::vector<Ref<Component>> toys;
    bool needsAll = true;  // else one of them is enough
    Ref<SceneObject> sign;

    void Reset();

    void OnEnable() override { Reset(); }
    void OnUpdate() override;
};
