#pragma once
#include "engine/render/line_renderer.h"

// How lines through things of the scene look. They are drawn by the LineRenderer beside them, which they add if need be.
class SceneLine : public Component {
public:
    std::shared_ptr<Material> lineMaterial;  // the line has a copy of it; none: it glows in its own colours
    int renderQueuePushback = 0;             // moves the copy in the drawing order
    float tilingFactor = 40;                 // repeats of the texture for each unit
    float lineSize = 0.05f;
    float pannerSpeed = 0.02f;               // widths of the texture that it moves each time
    Color initialColor, endColor;
    bool animate = false;                    // moves the texture
    bool stretch = true;                     // shows it once along the line instead of repeating it

    virtual void Reload() = 0;       // sets all up anew
    virtual void UpdatePoints() = 0;
    void SetColor(Color initial, Color end) { initialColor = initial, endColor = end; }
    void SetSize(float size) { lineSize = size; }

    void OnStart() override { Reload(); }
    void OnLateUpdate() override;

protected:
    void PrepareLine();
    void ShowLook(float length, float growth = 0);  // the length counts for the texture

    Ref<LineRenderer> lineDraw;

private:
    void PrepareMaterial();
    void TreatMaterial(float length);

    std::shared_ptr<Material> appliedMaterial, template_;  // the copy, and what it was made of
    float counter = 0;                                      // how far the texture has moved
};
