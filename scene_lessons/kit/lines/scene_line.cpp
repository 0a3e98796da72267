/*
 * Keeps the look of a line up to date, while derived classes supply its points through Reload and
 * UpdatePoints. PrepareLine has to run before ShowLook, which relies on the renderer and the
 * material made there.
 */
#include "scene_lessons/kit/lines/scene_line.h"

#include <cmath>

REGISTER_COMPONENT(SceneLine, FIELD(lineMaterial), FIELD(renderQueuePushback), FIELD(tilingFactor), FIELD(lineSize), FIELD(pannerSpeed),
                   FIELD(initialColor), FIELD(endColor), FIELD(animate), FIELD(stretch), METHOD(Reload), METHOD(UpdatePoints),
                   METHOD(SetSize), ORDER(100), OPEN_TO_CONTENT);

// A line that somebody has switched off rests.
void SceneLine::OnLateUpdate() {
    if (lineDraw && lineDraw->IsEnabled()) UpdatePoints();
}

void SceneLine::PrepareLine() {
    if (!lineDraw) lineDraw = object->GetOrAdd<LineRenderer>();
    PrepareMaterial();
}

void SceneLine::PrepareMaterial() {
    appliedMaterial = lineMaterial ? lineMaterial->Copy() : std::make_shared<Material>("Particles/Additive");
    if (lineMaterial && renderQueuePushback != 0) appliedMaterial->SetOrder(lineMaterial->Order() + renderQueuePushback);
    template_ = lineMaterial;
    lineDraw->SetMaterial(appliedMaterial);
}

void SceneLine::ShowLook(float length, float growth) {
    // Notices another lineMaterial, but not a change inside the same one.
    if (template_ != lineMaterial) PrepareMaterial();
    if (appliedMaterial->GetTexture()) TreatMaterial(length);
    lineDraw->startWidth = lineSize;
    // A growth of 0.5 turns a size of 0.05 into an end width of 0.075; -1 ends the line in a
    // point.
    lineDraw->endWidth = lineSize * (1 + growth);
    lineDraw->startColor = initialColor;
    lineDraw->endColor = endColor;
}

void SceneLine::TreatMaterial(float length) {
    if (!stretch) appliedMaterial->SetTextureScale("_MainTex", {length * tilingFactor, 1});
    if (!animate) return;
    appliedMaterial->SetTextureOffset("_MainTex", {counter, 0});
    // Moves on by a fixed step for each call, not by time. The remainder keeps the number small:
    // -1.01 becomes -0.01, the same place in a repeating texture.
    counter = std::fmod(counter - pannerSpeed, 1.f);
}
