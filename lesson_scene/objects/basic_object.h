#pragma once
#include <map>

#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "lesson_scene/objects/object_contracts.h"

// The usual live object of a lesson. Each step's blocks choose its view, animation and parameters, place it, and put
// pictures on its meshes; the animator starts afresh in each step, all else stays until a step sets it anew.
class QelMC3DObjectBasic : public Component, public IQelMC3DObject, public IQelSpecialConfigDescriptor {
public:
    static constexpr int defaultLayer = 0, highlightedLayer = 6;

    bool useDefaultView = false;                      // in steps that name no view
    Ref<Animator> animatorOverride;                   // instead of the one beside this component
    std::vector<std::string> overridableMeshes;       // paths that authors may put pictures on
    std::vector<Ref<SceneObject>> childDependentObjs;  // are shown and hidden with it

    std::vector<Ref<IQel3DViewHandler>> myViewHandlers;

    // ---- as a lesson's 3D object ----
    SceneObject* GetGO() override { return object; }
    IQelMCObjectSetup* GetCurrentSetup() override { return currSetup; }
    bool IsActive() override { return object->IsActive(); }
    void Refresh(IQelMCObjectSetup* setup) override;
    void Show(IQelMCObjectSetup* setup) override;
    void Hide() override;
    // "viewpoint", "animatorSpeed", "animatorBool:NAME", in any case; the number "animation" is where layer 0 stands.
    std::string GetProperty(const std::string& property) override;
    void SetProperty(const std::string& property, const std::string& value) override;
    float GetFloatProperty(const std::string& property) override;
    void SetFloatProperty(const std::string& property, float value) override;
    void SetHighlighted(bool isHighlighted) override;

    const std::vector<Ref<IQel3DViewHandler>>& GetViewHandlers() const { return myViewHandlers; }
    void ActivateView(const std::string& viewID, bool refresh);
    void DeactivateViews();  // something else has the camera
    void SelectViewpoint(const std::string& viewID) { ActivateView(viewID, true); }
    void FindAndReplaceMeshTexture(const std::string& target, const std::string& image);

    // ---- for the lesson editor ----
    std::vector<QelConfigurationEditorDescription> GetSpecialConfigs() override;
    void ConfigsWereChangedInEditor() override;
    MCLabel GetDefaultConfigOfType(const std::string& type) override;

    void OnCreate() override;

private:
    void FindViews();
    void ApplyCurrentObjectSetup();
    void ApplyBlock(const MCLabel& block);
    void ChooseView(const std::vector<MCLabel>& blocks);
    void ApplyAnimation(const MCLabel& block);
    void ApplyBool(const MCLabel& block);
    void ApplyPictures(const MCLabel& block);
    void ApplyPicture(const MCLabel& block);
    Renderer* FindMesh(const std::string& path) const;
    std::vector<Ref<IQelMC3DObject>> Dependents() const;

    Ref<IQelMCObjectSetup> currSetup;
    Ref<IQel3DViewHandler> defaultView;
    Ref<SceneObject> currView;
    Ref<Animator> myAnimator;
    float originalAnimSpeed = 1;
    bool isHighlighted = false;
    std::vector<Ref<IQelMCSpecificObjectHandler>> specificObjHandlers;
    std::map<Ref<Renderer>, std::shared_ptr<Texture>> origTexturesOnMeshes;  // before their first picture
    std::map<std::string, std::shared_ptr<Texture>> loadedPictures;  // by path: steps come back to them
};
