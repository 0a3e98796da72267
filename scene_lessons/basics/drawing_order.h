#pragma once
#include "engine/core/component.h"

// Has what its object shows drawn earlier than its materials say, or at a fixed place in the order.
class AlterMaterialRenderQueue : public Component {
public:
    int pushBackInQueueBy = 0;  // 0 or below
    bool alterAllMaterial = false;  // else only the first of each renderer
    bool applyToHierarchy = false;  // also what is below, except where another one of these decides
    int hardSet = 0;                // the place in the order; 0: counts from where each material stands

    void Refresh() { Apply(); }  // each time counts from where the materials stand now
    void Apply();
    void ApplyToObject(SceneObject* to);
    void ApplyToAll(SceneObject* to);

    void OnStart() override;
    void OnLateUpdate() override;  // clips change hardSet

private:
    int lastHardSet = 0;
};
