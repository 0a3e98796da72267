#pragma once
#include <string>

#include "engine/render/renderer.h"

// Stays in the app and makes the canvases of each new lesson scene follow the screen's height. The scene's things stand
// below the object "SceneObjects".
class MiravothMaterialShaderReset : public Component {
public:
    static Ref<SceneObject> instance;

    void NewLevelWasLoaded();

    void OnCreate() override;
};

// Shows the picture that the app's style has in place of a sample.
class TextureByStyle : public Component {
public:
    std::shared_ptr<Texture> sample;  // its name counts
    std::string shaderCode = "MainTex";

    void OnStart() override;
};
