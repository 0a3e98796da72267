#pragma once
#include "scene_lessons/camera_input/rig/default_target.h"

// Several ways to look at one object. They are chosen by title, by number, or one after the other with the key S.
class MCTToggleConfig : public Component {
public:
    struct CamConfig {
        std::string title;
        float minDist = 0, maxDist = 0, minY = 0, maxY = 0, minX = 0, maxX = 0;
        Ref<Transform> cameraPosition, center;
        Ref<Collider> targetCollider;
        Ref<SceneObject> parentSelectable;
    };

    std::vector<CamConfig> camConfigs;
    int currentConfigIndex = -1;
    Ref<MCTGDefault> mctgDefault;  // none: the one beside it

    void ApplyCamConfig(int index);
    void ApplyCamConfigWithTitle(std::string title);
    void ToggleCamConfig();

    void OnStart() override;
    void OnUpdate() override;
};
