#pragma once
#include <map>
#include <string>

#include "engine/render/camera.h"

// Tells each frame everything that lies under the mouse "OnCursorOver", nearest first. There is one for each id, which the
// message then carries.
class OnCursorOverManager : public Component {
public:
    std::string id;
    Ref<Camera> targetCamera;  // none: the main camera
    unsigned targetLayer = ~0u;  // like nullLayer: those that the camera sees
    unsigned nullLayer = 0;
    bool initialized = false;

    static OnCursorOverManager* GetInstance(const std::string& id = {});  // makes it where there is none
    static OnCursorOverManager* Instance(const std::string& id);
    void Initialize(const std::string& id);

    void OnEnable() override;
    void OnStart() override { Initialize(id); }
    void OnUpdate() override;

private:
    inline static std::map<std::string, Ref<OnCursorOverManager>> instances;
};
