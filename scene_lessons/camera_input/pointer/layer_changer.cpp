/*
 * One shared instance moves objects to a common layer and remembers their former layers until
 * RestoreAll.
 */
#include "scene_lessons/camera_input/pointer/layer_changer.h"

static Exp_LayerChanger shared;

Exp_LayerChanger& Exp_LayerChanger::ChangeLayers(SceneObject* object, int targetLayer) {
    // Later calls keep the first one's layer, even after a restore: 8 and then 9 gives 8 for both.
    if (shared.targetLayer < 0) shared.targetLayer = targetLayer;
    shared.AddAll(object);
    return shared;
}

void Exp_LayerChanger::RestoreAll() { shared.Restore(); }

void Exp_LayerChanger::AddAll(SceneObject* object) {
    for (SceneObject* each : object->Below()) {
        // AddItem saves the former layer before it is overwritten. It refuses an object already
        // saved, whose target layer would otherwise be taken for its former one. The suffix
        // doesn't exempt the object that was passed in.
        if ((each == object || !each->Name().ends_with("_NOLC")) && AddItem(each)) each->layer = targetLayer;
    }
}

bool Exp_LayerChanger::AddItem(SceneObject* object) { return objects.emplace(object, object->layer).second; }

void Exp_LayerChanger::Restore() {
    // The map is emptied first, so a later change saves layers afresh.
    for (const auto& [object, layer] : std::exchange(objects, {})) {
        if (object) object->layer = layer;
    }
}
