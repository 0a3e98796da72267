#pragma once
#include <memory>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/renderer.h"

struct MaterialChanges;

// Whoever shows a mesh in another material: see-through, highlighted.
class IMaterialChanger {
public:
    virtual ~IMaterialChanger() = default;
    // What lies beneath its change is another material now: the change made anew on top of it.
    virtual std::shared_ptr<Material> RedoChanges(const MaterialChanges& changes, std::shared_ptr<Material> orig,
                                                  SceneObject* target) = 0;
};

struct MaterialChanges {
    Ref<IMaterialChanger> changer;
    std::shared_ptr<Material> result;
};

// The changes that a mesh's material is under, each made on top of the one before: any of them can be taken away and
// the others stay. A changer asks what lies beneath, makes its material from that, and adds it. Only the first material
// of a renderer is changed.
class MOMaterialHandler : public Component, public IMaterialChanger {
public:
    void Initialize();
    void AddMaterialChange(MaterialChanges change);  // on top
    void RemoveMaterialChange(IMaterialChanger* changer);
    std::shared_ptr<Material> UndoChangesAndGetCurrent(IMaterialChanger* changer);
    std::shared_ptr<Material> RedoChanges(const MaterialChanges&, std::shared_ptr<Material> orig, SceneObject*) override {
        return orig;
    }

    void OnCreate() override { Initialize(); }

private:
    void Push(MaterialChanges change);

    std::vector<MaterialChanges> matChanges;  // the first is the mesh's own material and stays
    Ref<Renderer> myRenderer;
};
