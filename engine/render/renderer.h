#pragma once
#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/render/draw_list.h"
#include "engine/render/material.h"

// What makes an object visible. Its materials stand in slots, one for each part of what it shows.
class Renderer : public Component {
public:
    bool castsShadows = true, receivesShadows = true;

    // A renderer's own material is a copy made when it is first asked for: changes reach no other object.
    Material* OwnMaterial(int slot = 0);
    std::vector<Material*> OwnMaterials();
    // The material as it was given, which others may show too.
    std::shared_ptr<Material> SharedMaterial(int slot = 0) const;
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials_; }
    int MaterialCount() const { return int(materials_.size()); }

    void SetMaterial(std::shared_ptr<Material> material, int slot = 0);  // from now on its own
    void SetSharedMaterial(std::shared_ptr<Material> material, int slot = 0);
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials);

    virtual Bounds WorldBounds() const = 0;
    virtual void AddTo(std::vector<DrawItem>& items) = 0;  // every frame: cheap

    void OnEnable() override;
    void OnDisable() override;
    void OnCopied(const Component& original) override;

protected:
    Renderer();
    // An item with all that is the same for every kind; `material` may be none.
    DrawItem NewItem(const Material* material) const;
    const Material* MaterialAt(int part) const;  // the last one serves the parts beyond

private:
    const std::shared_ptr<Material>& FirstMaterial() const;
    void SetFirstMaterial(const std::shared_ptr<Material>& material) { SetSharedMaterial(material); }

    std::vector<std::shared_ptr<Material>> materials_;
    std::vector<bool> own_;
    unsigned number_ = 0;
    friend struct RendererFields;
};

const std::vector<Renderer*>& RunningRenderers();
