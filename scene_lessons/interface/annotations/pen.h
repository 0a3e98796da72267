#pragma once
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/interface/annotations/strokes.h"

// The pen and the eraser of an annotation: drags of the pointer become strokes on a plane before the camera, or take
// some of them away.
class MouseLineDraw : public Tracked {
public:
    struct MouseLineDrawSS {
        int depth = 0;
        float width = 1;  // of the pen
        std::vector<AnnotationLineRendererMk2::PointSequenceSS> points;
    };

    static constexpr float standardCameraSize = 5;  // of an orthographic camera that shows widths as they are
    static constexpr float deltaDist = 0.00001f;    // each stroke lies so much nearer than the one before
    static constexpr int maxDepth = 100;
    static constexpr float maxPPS = 30;     // points per second,
    static constexpr float deltaBreak = 10; // unless the pointer has come so many pixels farther

    std::shared_ptr<Material> targetMaterial;
    float width = 1;
    AnnotationLineRendererMk2 lines;
    float distance = 10;  // in front of the camera
    int depth = 0;        // strokes so far
    Ref<Camera> targetCamera;

    explicit MouseLineDraw(AnnotationAnchor& anchor) : lines(anchor), targetCamera(Camera::Main()) {}

    // Listens to drags with these buttons; below 0: none. What it heard before is over.
    void Register(int drawButton, int eraseButton);
    void Unregister();

    void StartLine();
    void AddPoint();
    void Erase();
    void ErasePlanes();  // another eraser: a rectangle along the way
    void EndErase() { lastErase = Vec3(-1); }

    Vec3 CameraPoint(Vec2 position) const;
    float CameraWidth() const;  // of strokes and eraser

    MouseLineDrawSS SaveState() const { return {depth, width, lines.SaveState()}; }
    void Restore(const MouseLineDrawSS& state);

private:
    struct Sweep {
        Vec3 start, end;
    };
    Sweep SweepTo(Vec2 position);

    Vec3 lastErase{-1};  // pixels; below 0: no sweep goes on
    float lastPointTime = 0;
    Vec2 lastPoint{0};
    ScreenInput::Handler drawInputA, drawInputB, eraseInputA, eraseInputB;
};
