#pragma once
#include "engine/ui/canvas.h"

// Lays a canvas of the scene over an object, with so many units for each unit of its scale.
class CanvasOnObject : public Component {
public:
    using Place = RectTransform;

    Ref<Transform> targetTransform;    // none: what its object hangs on
    Ref<RectTransform> targetCanvas;   // none: its own
    float resolution = 100;
    bool constantUpdate = false;       // also when nothing has changed

    void Initialize();
    void CalculateSizes();
    void OnStart() override;
    void OnLateUpdate() override { CalculateSizes(); }

private:
    float lastResolution = 0;
    Vec3 lastPosition{0}, lastSize{-1};
};

// Puts a canvas before the main camera.
class CanvasMainCamera : public Component {
public:
    using Place = RectTransform;

    Ref<Canvas> targetCanvas;  // none: the one beside it

    void OnStart() override;
};

// Seen on upright screens only, or on wide ones only, as the screen is at the start.
class ShowCanvasOnlyInVertical : public Component {
public:
    using Place = RectTransform;

    bool onlyInVertical = true;
    Ref<CanvasGroup> myCanvasGroup;

    void OnStart() override;
};
