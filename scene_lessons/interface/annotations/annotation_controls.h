#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

class AnnotationManagerMk2;

// For scenes that have buttons of their own for annotations.

// Hands on what buttons ask for.
class UIAnnManInterfaceInst : public Component {
public:
    void AddText();
    void StartErase();
    void StartDraw();
    void StopDraw();
    void SetColour(const std::string& code);
    void SetWidth(float width);
    void StartEdit();
    void EndEdit();
    void Show();
    void Hide();
    void DestroyAnnotation();
};

// Shows other objects for each thing that the learner can do with annotations.
class UIAnnotationUIControl : public Component {
public:
    std::vector<Ref<SceneObject>> editing, drawing, writing, looking, hide;
    Ref<AnnotationManagerMk2> manager;

    void Show() { Switch({.looking = true}); }
    void Hide() { Switch({.hide = true}); }
    void Edit() { Switch({.looking = true, .editing = true}); }
    void Draw() { Switch({.looking = true, .drawing = true, .editing = true}); }
    void Write() { Switch({.looking = true, .writing = true, .editing = true}); }

    void OnStart() override;

private:
    struct Seen {
        bool looking = false, drawing = false, writing = false, editing = false, hide = false;
    };
    void Switch(Seen seen);
    static void SetList(const std::vector<Ref<SceneObject>>& list, bool enable);
};

// Makes the pen thicker and thinner in steps; a marker shows its size.
class UIAnnSizeControl : public Component {
public:
    Ref<Transform> marker;
    std::vector<float> sizes{0.05f, 0.1f, 0.2f, 0.5f};
    int currentSize = 0;
    Vec3 startSizeMarker{1};  // its scale at a size of 1

    float size() const { return sizes.empty() ? 0 : sizes[size_t(currentSize)]; }
    void SetSize(int index);
    void UpdateSizes();
    void Increase() { SetSize(currentSize + 1); }
    void Decrease() { SetSize(currentSize - 1); }

    void OnStart() override;
};

// Sets how large annotations are before an orthographic camera, from now on.
class SetOrthoSizeMod : public Component {
public:
    float modSize = 1;

    void OnCreate() override;
};
