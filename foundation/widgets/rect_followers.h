#pragma once
#include "engine/render/camera.h"
#include "engine/ui/rect_transform.h"

// Rectangles that follow others, each frame after everything else has moved.

class UICopySize : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> copyFrom, copyTo;  // none to copy to: its own

    void OnStart() override;
    void OnLateUpdate() override;
};

// Takes over pivot, place and size of another rectangle.
class CopyReferenceRectTransform : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> reference;
    bool limitYPos = false;
    float maxYPos = 0, minYPos = 0;  // of the anchored position

    void Init();
    void OnLateUpdate() override;

private:
    Ref<RectTransform> myRect;
};

// Spans between other objects. Each pair of anchors is optional.
class ExternalAnchors : public Component {
public:
    using Place = RectTransform;

    bool isZ = false;  // takes on the depth, too
    Ref<RectTransform> targetTransform;  // none: its own
    Ref<SceneObject> leftAnchor, rightAnchor, topAnchor, bottomAnchor;
    bool autoUpdate = true;

    void Initialize();
    void CalculatePosition();
    void OnStart() override { Initialize(); }
    void OnLateUpdate() override;

private:
    Ref<RectTransform> parentReference;
    bool initialized = false;
};

// Stays where a camera sees a thing of the scene.
class AnchorWorldScreen : public Component {
public:
    using Place = RectTransform;

    Ref<SceneObject> targetAnchor;
    Ref<RectTransform> targetUI;  // none: its own
    Ref<Camera> targetCamera;     // none: the main camera

    void OnStart() override;
    void OnLateUpdate() override;
};
