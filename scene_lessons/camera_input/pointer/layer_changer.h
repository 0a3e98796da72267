#pragma once
#include <map>
#include <string>

#include "engine/core/component.h"

// Puts things on a layer of their own and back. Those whose names end with "_NOLC" stay on theirs.
class Exp_LayerChanger {
public:
    int targetLayer = -1;  // none yet

    static Exp_LayerChanger& ChangeLayers(SceneObject* object, int targetLayer);  // all share the first one's layer
    static void RestoreAll();
    void AddAll(SceneObject* object);
    bool AddItem(SceneObject* object);  // false where it is on the layer already
    void Restore();

private:
    std::map<Ref<SceneObject>, int> objects;  // and their former layers
};
