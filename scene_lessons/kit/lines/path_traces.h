#pragma once
#include "scene_lessons/framework/timeline/animator_control.h"
#include "scene_lessons/kit/lines/annotation_line.h"

// What traces have in common: a line on a child of the traced object.
class TraceLine : public Component {
public:
    std::shared_ptr<Material> traceMaterial;
    bool lookAtParentColor = false;  // it has the colour of its object

    void SetTraceMaterial(std::shared_ptr<Material> material);
    void Clear();  // begins anew

    void OnStart() override { Clear(); }

protected:
    virtual void Begin() = 0;
    void MakeLine(float startWidth, float endWidth);
    void CopyColor();

    Ref<AnnotationLineRenderer> line;

private:
    void ShowMaterial();
};

// The way that its object has just come. It begins anew where the object jumps or has been away.
class PathTracer : public TraceLine {
public:
    float traceSize = 6;  // length that stays, at least
    float traceWidthAtBase = 0.04f, traceWidthAtTail = 0.01f;
    float vanishTime = -1;   // seconds after which the oldest point goes, again and again; 0 or below: never
    float minDist = 0.01f;   // between two points
    bool useObjectRenderer = false;  // nothing while the renderer beside it is off
    float maxContinuousDistance = 0;  // a longer way in one frame is a jump; 0: none is
    Ref<AnimatorControl> animationControl;  // its speed multiplies that distance

    void OnUpdate() override;

protected:
    void Begin() override;

private:
    enum class Way { Continues, Jumped };
    Way Follow(Vec3 here);
    void KeepNewest();
    void Vanish();
    void Trim();

    double lastUpdateTime = 0;
    float vanishTimeCounter = 0;
};

// A line through a list of things.
class PathTracerByPoints : public TraceLine {
public:
    std::vector<Ref<Transform>> points;
    float startWidth = 1, endWidth = 1;
    bool autoUpdate = true;

    void RenderLine();
    void Disable() { Clear(); }

    void OnLateUpdate() override;

protected:
    void Begin() override;
};
