#pragma once
#include <optional>

#include "engine/core/component.h"
#include "engine/ui/painter.h"
#include "engine/ui/rect_transform.h"

class Camera;
class Graphic;

enum class CanvasMode { Overlay, Camera, World };
ENUM_NAMES(CanvasMode, Overlay, Camera, World)

// The root of interface objects. An overlay canvas covers the window, and its world positions are screen pixels; a
// camera canvas stands before a camera and fills its picture; a world canvas is a flat thing in the scene, seen by all
// cameras that show its layer.
class Canvas : public Component {
public:
    using Place = RectTransform;

    CanvasMode mode = CanvasMode::Overlay;
    int order = 0;  // higher ones lie above
    Ref<Camera> camera;   // the one it stands before, or through which the pointer reaches it; none: the main camera
    float distance = 1;   // from that camera

    void SetMode(CanvasMode to);
    void SetOrder(int to);

    float ScaleFactor() const { return scale_; }  // pixels for one unit
    void Fit();                                   // takes the screen's size; done every frame
    // The painter draws in pixels, which on the overlay are those of the world.
    const Mat4& ToPixels() const { return toPixels_; }
    std::optional<Vec2> PixelAt(Vec2 screenPoint) const;  // none where the pointer doesn't reach it
    Camera* SeenBy() const;
    bool IsOverlay() const { return mode == CanvasMode::Overlay || (mode == CanvasMode::Camera && !SeenBy()); }

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;

private:
    void CoverScreen(Vec2 screen);
    void StandBefore(const Camera& camera);

    float scale_ = 1;
    Mat4 toPixels_{1};
};

// How many pixels a unit has on the canvas above an object; 1 without one.
float CanvasScaleOf(const SceneObject& object);

enum class ScaleMode { Constant, WithScreen };
ENUM_NAMES(ScaleMode, Constant, WithScreen)

// How many pixels a unit of its canvas has: a fixed number, or as many as make the reference size fill the screen.
class CanvasScaler : public Component {
public:
    ScaleMode mode = ScaleMode::Constant;
    float scaleFactor = 1;
    Vec2 referenceSize{1920, 1080};
    float match = 0.5f;  // 0: the width decides, 1: the height

    void SetScaleFactor(float to) { scaleFactor = to; }
    float FactorFor(Vec2 screen) const;
};

// Opacity and reach of everything on and below its object.
class CanvasGroup : public Component {
public:
    using Place = RectTransform;

    float alpha = 1;
    bool interactable = true;      // off: controls can't be used and look so
    bool blocksPointer = true;     // off: the pointer goes through
    bool ignoresGroupsAbove = false;

    void SetAlpha(float to);
    void SetInteractable(bool to);
    void SetBlocksPointer(bool to);

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;
};

// Shows what is below its object only inside the rectangle, with the round corners of an image beside it.
class Mask : public Component {
public:
    using Place = RectTransform;

    void OnEnable() override;
    void OnDisable() override;
    float Radius() const;
};

// Running canvases that nothing else holds, the lowest first.
const std::vector<Canvas*>& RunningCanvases();

// What is drawn and hit, in drawing order: each graphic with the opacity and the masks that it has there.
struct GraphicVisit {
    Graphic& graphic;
    float opacity;
    const Painter::Clip& clip;
    bool canCatch;  // no group lets the pointer through
};
void VisitGraphics(const Canvas& canvas, Painter& painter, const std::function<void(const GraphicVisit&)>& visit);

Vec2 InterfaceScreenSize();
