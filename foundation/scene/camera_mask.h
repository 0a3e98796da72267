#pragma once
#include <vector>

#include "engine/render/camera.h"
#include "foundation/scene/pointer_messages.h"

// A lens over the main camera's view: the camera beside it shows its own picture inside a mask that can be dragged.
class CameraMask : public Component {
public:
    bool autoUpdate = true;     // the lens stays in place when the view changes
    Ref<SceneObject> mask;
    bool maskEnabled = false;
    bool startEnabled = false;
    float depth = 2;            // of the mask, and of what the lens looks at
    float size = 0.2f;          // of the mask where both cameras see equally wide
    float compensation = 1;     // how far the view follows the lens
    bool activateChilds = true;  // those of its object are seen with the lens only

    void SetTarget(Vec2 pos);   // pixels from the middle of the view
    void Switch() { SetState(!maskEnabled); }
    void SetState(bool state);
    void Reset();
    void ResetDrag(Vec2 newPos);
    void PutAtRelative(Vec2 pos);
    void SetPixelSize();
    void SetSizes();
    void Adjust();
    void WasClicked(Vec2 pos);
    void WasDraggedAbs(const PosDelta& posDelta);
    Vec2 TargetPosition() const { return targetPos; }

    static Vec2 PutInRange(Vec2 min, Vec2 target, Vec2 max) { return glm::max(min, glm::min(target, max)); }
    static Vec3 ScreenToWorld(Vec2 point, const Camera& camera, float depth) { return camera.ScreenRay(point).At(depth); }

    void OnStart() override;
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    bool HasMoved() const;

    Ref<Camera> lens;
    std::vector<Ref<SceneObject>> children;
    Vec2 delta{0}, targetPos{0};
    Vec3 lastCamPos{0};
    bool initialized = false;
};
