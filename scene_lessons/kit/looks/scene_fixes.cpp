/*
 * Keeps one object across scenes that adjusts the canvases after each load, and swaps a material's
 * texture for the style's picture of the same name.
 */
#include "scene_lessons/kit/looks/scene_fixes.h"

#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "foundation/core/package_resources.h"

REGISTER_COMPONENT(MiravothMaterialShaderReset);
REGISTER_COMPONENT(TextureByStyle, FIELD(sample), FIELD(shaderCode), OPEN_TO_CONTENT);

Ref<SceneObject> MiravothMaterialShaderReset::instance;

void MiravothMaterialShaderReset::OnCreate() {
    // A later copy removes itself before it subscribes, so one listener remains.
    if (instance) {
        SetEnabled(false);
        return object->Destroy();
    }
    instance = object;
    object->KeepAcrossScenes();
    OnSceneLoaded().Add(this, &MiravothMaterialShaderReset::NewLevelWasLoaded);
}

void MiravothMaterialShaderReset::NewLevelWasLoaded() {
    const SceneObject* scene = FindObject("SceneObjects");
    if (!scene) return;
    for (auto* scaler : scene->GetAllBelowWithInactive<CanvasScaler>()) scaler->match = 1;
}

void TextureByStyle::OnStart() {
    auto* renderer = Get<Renderer>();
    Material* material = renderer ? renderer->OwnMaterial() : nullptr;
    // A sample named Wall loads Style/Default/Wall, and MainTex becomes the shader's _MainTex. If
    // nothing is found, the material keeps its texture.
    const auto texture = sample ? ZorResources::Load<Texture>("Style/Default/" + sample->name) : nullptr;
    if (material && texture) material->SetTexture("_" + shaderCode, texture);
}
