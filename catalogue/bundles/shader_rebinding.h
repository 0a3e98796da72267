#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/render/material.h"

// The app's own shaders, for models that bring materials from elsewhere. The first keeper made is the one in force.
class QuenarimMaterialShaderLibraryKeeper : public Component {
public:
    std::vector<std::shared_ptr<Material>> materialLibrary;  // only their shaders matter
    std::shared_ptr<Material> transparentLitOverride;        // for glass and the like

    // The simple lit shader counts as the standard one.
    static bool HasShader(const std::string& name);
    static std::shared_ptr<Shader> GetShader(const std::string& name);  // none for one that the library lacks
    static std::shared_ptr<Shader> GetTransparentOverride();
    static std::shared_ptr<Material> GetTransparentOverrideMat();

    void OnCreate() override;

private:
    std::map<std::string, std::shared_ptr<Shader>> shadersByName;
};

// On the root of a downloaded model: gives its materials the app's shaders of the same name, at once and a frame later
// again, when see-through ones also become copies of the keeper's material.
class QuenarimMaterialShaderReseter : public Component {
public:
    static void DoTheSwitch(SceneObject* root, bool resetLineRenderers);

    // ---- for developers ----
    void PrintAllSimpleLitShaders() { ListSimpleLit(false); }
    void SwitchAllSimpleLitShaders() { ListSimpleLit(true); }

    void OnCreate() override { DoTheSwitch(object, true); }
    void OnStart() override;

private:
    Routine SwitchLater();
    void ListSimpleLit(bool change);
};
