#pragma once
#include <map>

#include "scene_lessons/camera_input/object_views/material_stack.h"
#include "scene_lessons/camera_input/object_views/model_view.h"

// Lets the learner look through a model.
class MOAlphaControl : public MOMenuBehaviour, public IMaterialChanger {
public:
    std::vector<Ref<SceneObject>> alphableMeshes;
    bool addAlphablesAutomatically = false;  // the children whose name contains "mesh"
    float alphaForTransparent = 0.5f;
    int renderQueuePushback = 0;  // added to the place in the drawing order each time
    std::shared_ptr<Material> alphaMaterialToUse;  // none: plain colour
    bool alpha = false;  // it is see-through now

    void ShowTransparent();  // a second time: opaque again
    void ShowOpaque();
    void ToggleAlpha() { alpha ? ShowOpaque() : ShowTransparent(); }
    void AddEveryone();
    std::shared_ptr<Material> RedoChanges(const MaterialChanges& changes, std::shared_ptr<Material> orig,
                                          SceneObject* target) override;

    void OnCreate() override { Initialize(); }
    void OnDestroy() override { ShowOpaque(); }

private:
    void Initialize();
    std::shared_ptr<Material> MakeMaterial(SceneObject& mesh) const;

    std::map<Ref<SceneObject>, std::shared_ptr<Material>> alphaMaterials;
    bool initialized = false;
};

// A material in one colour with the picture of another one.
std::shared_ptr<Material> PlainMaterialLike(const Material* other);
