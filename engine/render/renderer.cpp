/*
 * Holds what all renderers share: the list of enabled ones, their material slots and the common
 * part of a draw item. materials_ and own_ run side by side and must keep the same length; own_
 * tells whether a slot's material belongs to this renderer alone. OwnMaterial relies on that mark
 * to copy a shared material once and hand out the same copy afterwards.
 */
#include "engine/render/renderer.h"

#include <algorithm>

// Registers through a friend struct, because FirstMaterial and SetFirstMaterial are private.
struct RendererFields {
    using Self = Renderer;
    registration::Registrar<Self> registrar{"Renderer",
                                            FIELD(castsShadows),
                                            FIELD(receivesShadows),
                                            PROPERTY(materials, SharedMaterials, SetSharedMaterials),
                                            PROPERTY(material, FirstMaterial, SetFirstMaterial),
                                            OPEN_TO_CONTENT};
};
static const RendererFields fields;

// Never destroyed, so that renderers can still leave it while the program ends.
static std::vector<Renderer*>& Running() {
    static auto& running = *new std::vector<Renderer*>;
    return running;
}

const std::vector<Renderer*>& RunningRenderers() { return Running(); }

Renderer::Renderer() {
    static unsigned last = 0;
    number_ = ++last;
}

void Renderer::OnEnable() { Running().push_back(this); }
void Renderer::OnDisable() { std::erase(Running(), this); }

// Gives the copy materials of its own where the original had them; otherwise a change to one would
// show on both. It needs the slots of the copy to be filled already.
void Renderer::OnCopied(const Component& original) {
    const auto& from = static_cast<const Renderer&>(original);
    for (size_t i = 0; i < from.own_.size() && i < materials_.size(); ++i) {
        if (from.own_[i] && materials_[i]) SetMaterial(materials_[i]->Copy(), int(i));
    }
}

// ---- materials ----

const std::shared_ptr<Material>& Renderer::FirstMaterial() const {
    // The function returns a reference, so an empty renderer needs a null pointer that lasts.
    static const std::shared_ptr<Material> none;
    return materials_.empty() ? none : materials_[0];
}

std::shared_ptr<Material> Renderer::SharedMaterial(int slot) const {
    return slot >= 0 && slot < MaterialCount() ? materials_[size_t(slot)] : nullptr;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material, int slot) {
    if (slot < 0) return;
    // Slots never shrink here. Setting slot 2 of an empty renderer makes three, with null in the
    // first two.
    const size_t count = std::max(materials_.size(), size_t(slot) + 1);
    materials_.resize(count);
    own_.resize(count);
    materials_[size_t(slot)] = std::move(material);
    own_[size_t(slot)] = false;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, int slot) {
    SetSharedMaterial(std::move(material), slot);
    // Must follow the call above, which clears the mark.
    if (slot >= 0) own_[size_t(slot)] = true;
}

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> materials) {
    materials_ = std::move(materials);
    own_.assign(materials_.size(), false);
}

Material* Renderer::OwnMaterial(int slot) {
    const auto shared = SharedMaterial(slot);
    if (!shared) return nullptr;
    if (!own_[size_t(slot)]) SetMaterial(shared->Copy(), slot);
    return materials_[size_t(slot)].get();
}

std::vector<Material*> Renderer::OwnMaterials() {
    std::vector<Material*> all;
    // Empty slots add null, so that a place in the result is the number of its slot.
    for (int slot = 0; slot < MaterialCount(); ++slot) all.push_back(OwnMaterial(slot));
    return all;
}

const Material* Renderer::MaterialAt(int part) const {
    if (materials_.empty()) return nullptr;
    // With two materials part 5 gets the second one.
    const auto& material = materials_[std::min(size_t(part), materials_.size() - 1)];
    return material && material->IsLoaded() ? material.get() : nullptr;
}

DrawItem Renderer::NewItem(const Material* material) const {
    DrawItem item;
    item.material = material;
    item.order = material ? material->Order() : 1000;
    item.blended = material && material->IsBlended();
    item.number = number_;
    // Stays within 0 to 31, so that a 32 bit layer mask can be shifted by it.
    item.layer = uint8_t(object->layer & 31);
    item.castsShadow = castsShadows && !item.blended;
    item.receivesShadow = receivesShadows;
    return item;
}
