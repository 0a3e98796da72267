#pragma once
#include <memory>
#include <optional>

#include "engine/core/component.h"
#include "engine/render/material.h"
#include "engine/render/texture.h"

// What a camera finds where it draws: the sky, its background colour, or what was drawn before it.
enum class ClearMode { Skybox, Color, Depth, Nothing };
ENUM_NAMES(ClearMode, Skybox, Color, Depth, Nothing)

// Shows the scene from its object's place, looking along its z axis. Its picture goes to the window, or to a texture.
class Camera : public Component {
public:
    int order = 0;                  // lower ones draw first
    Rect viewport{{0, 0}, {1, 1}};  // shares of the target, from its lower left
    bool fillsTarget = false;  // draws beyond its viewport, too, which then only says where its picture has its middle
    ClearMode clear = ClearMode::Skybox;
    Color background = Color::FromBytes(29, 52, 66);
    std::shared_ptr<Material> skybox;  // instead of the scene's own
    float fieldOfView = 60;            // degrees from bottom to top
    float narrowest = 0;               // aspect ratio: a narrower picture sees more above and below, not less at its sides
    bool orthographic = false;
    float orthographicSize = 5;  // half the height it sees
    float nearPlane = 0.3f, farPlane = 1000;
    unsigned layers = ~0u;             // bit n: objects of layer n are seen
    std::shared_ptr<Texture> target;   // none: the window
    bool mirrored = false;             // triangles are seen from their other side, as in a mirror
    bool pixelLights = true;           // false: the main light only

    Event<Camera*> onBeforeCull, onBeforeRender, onAfterRender;  // a camera with listeners draws every frame

    // The first running one whose object has the tag "MainCamera".
    static Camera* Main();

    void Render();  // at once, also when switched off

    Int2 TargetSize() const;
    Rect PixelRect() const;
    void SetPixelRect(Rect pixels);
    float Aspect() const;
    Rect DrawnRect() const;  // pixels; the viewport's, unless it fills the target

    // From world to camera, and from camera to the picture, in OpenGL's form: the camera looks along -z.
    Mat4 ViewMatrix() const;
    Mat4 ProjectionMatrix() const;
    Mat4 ViewProjection() const { return ProjectionMatrix() * ViewMatrix(); }
    Mat4 DrawnProjection() const;  // to all that is drawn
    void SetViewMatrix(std::optional<Mat4> matrix) { ownView_ = matrix; }  // none: its own again
    void SetProjectionMatrix(std::optional<Mat4> matrix) { ownProjection_ = matrix; }
    // The projection cut off by a plane in the camera's coordinates instead of the near plane.
    Mat4 ObliqueProjection(Vec4 plane) const;

    // Pixels from the lower left of the target; z is the distance in front of the camera.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 pixelAndDepth) const;
    Ray ScreenRay(Vec2 pixel) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    std::optional<Mat4> ownView_, ownProjection_;
};

const std::vector<Camera*>& RunningCameras();  // in drawing order
Int2 ScreenSize();  // pixels of the window, or what the input says where there is none
