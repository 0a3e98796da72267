/*
 * Stores property values by name and combines them with the defaults that the shader declares.
 * Setters keep a value whether or not the shader knows the property, and take a new change number
 * unless the same value is there already. GetVector asks the shader first, then the stored value.
 * For drawing, Order and State adjust what the shader says, Features turns properties into bits,
 * and Use sends everything to the shader. The change numbers come from one counter for all
 * materials, and Describe adds them to drawing stamps.
 */
#include "engine/render/material.h"

#include <algorithm>

#include "engine/core/log.h"

static unsigned lastNumber = 0, lastChange = 0;

Material::Material() : number_(++lastNumber) { Changed(); }

Material::Material(std::string_view shader) : Material() { SetShader(shader); }

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>();
    copy->name = name;
    copy->shader_ = shader_;
    copy->values_ = values_;
    copy->order_ = order_;
    // Copying the list copied only pointers, so each matrix is made anew here. Textures stay
    // shared with the original. The copy's own number and change number come from its constructor.
    for (Value& value : copy->values_) {
        if (value.matrix) value.matrix = std::make_shared<Mat4>(*value.matrix);
    }
    return copy;
}

void Material::Changed() { changes_ = ++lastChange; }

void Material::SetShader(std::shared_ptr<Shader> shader) {
    if (!shader || shader == shader_) return;
    shader_ = std::move(shader);
    Changed();
}

bool Material::SetShader(std::string_view shader) {
    auto found = Shader::Find(shader);
    if (!found) LogWarning("Material: ", name, " asks for the unknown shader \"", shader, "\"");
    // When nothing was found this passes null, which the other overload ignores, so the former
    // shader stays.
    SetShader(found);
    return found != nullptr;
}

int Material::Order() const {
    if (order_ >= 0) return order_;
    if (!shader_) return 1000;
    // A `_Surface` of 1 lifts the order to at least 2000: a shader's 1000 becomes 2000, while 2500
    // stays.
    return GetNumber("_Surface") == 1 ? std::max(shader_->Order(), 2000) : shader_->Order();
}

void Material::SetOrder(int order) {
    if (order == order_) return;
    // Negative numbers become 0, because below 0 means the shader's own order. Once an order is
    // set, this method can't give it back to the shader.
    order_ = std::max(order, 0);
    Changed();
}

// ---- values ----

const Material::Value* Material::Find(std::string_view property) const {
    const auto found = std::ranges::find(values_, property, &Value::name);
    return found == values_.end() ? nullptr : &*found;
}

// Finds the entry or appends an empty one. The reference holds only until the next append, which
// may move the list.
Material::Value& Material::Reach(std::string_view property) {
    if (const Value* value = Find(property)) return const_cast<Value&>(*value);
    values_.push_back({std::string(property)});
    return values_.back();
}

bool Material::Has(std::string_view property) const { return shader_ && shader_->FindProperty(property); }

Vec4 Material::GetVector(std::string_view property) const {
    const ShaderProperty* declared = shader_ ? shader_->FindProperty(property) : nullptr;
    if (!declared) return Vec4(0);
    const Value* value = Find(property);
    // An entry may exist just for a texture, a matrix or a placement. Its vector then isn't set,
    // and the shader's default counts.
    return value && value->isSet ? value->value : declared->value;
}

Color Material::GetColor(std::string_view property) const {
    // GetVector would answer zeros here, so a missing property is caught first and gets the
    // default colour.
    if (!Has(property)) return {};
    const Vec4 value = GetVector(property);
    return {value.r, value.g, value.b, value.a};
}

float Material::GetNumber(std::string_view property) const { return GetVector(property).x; }

std::shared_ptr<Texture> Material::GetTexture(std::string_view property) const {
    const Value* value = Has(property) ? Find(property) : nullptr;
    return value ? value->texture : nullptr;
}

Vec2 Material::GetTextureScale(std::string_view property) const {
    const Value* value = Find(property);
    return value ? Vec2(value->placement) : Vec2(1);
}

Vec2 Material::GetTextureOffset(std::string_view property) const {
    const Value* value = Find(property);
    return value ? Vec2(value->placement.z, value->placement.w) : Vec2(0);
}

void Material::SetVector(std::string_view property, Vec4 vector) {
    if (!IsFinite(vector)) return;
    Value& value = Reach(property);
    if (value.isSet && value.value == vector) return;
    value.value = vector;
    value.isSet = true;
    Changed();
}

void Material::SetMatrix(std::string_view property, const Mat4& matrix) {
    Value& value = Reach(property);
    if (value.matrix && *value.matrix == matrix) return;
    value.matrix = std::make_shared<Mat4>(matrix);
    Changed();
}

void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> texture) {
    Value& value = Reach(property);
    // Null is accepted and takes the texture away; Use then falls back on the plain one that the
    // shader names.
    if (value.texture == texture) return;
    value.texture = std::move(texture);
    Changed();
}

void Material::SetTextureScale(std::string_view property, Vec2 scale) {
    // The entry is added even if the scale is then refused. That changes no answer, since a new
    // entry's placement equals what the getters give without one.
    Value& value = Reach(property);
    if (!IsFinite(scale) || scale == Vec2(value.placement)) return;
    value.placement.x = scale.x;
    value.placement.y = scale.y;
    Changed();
}

void Material::SetTextureOffset(std::string_view property, Vec2 offset) {
    Value& value = Reach(property);
    if (!IsFinite(offset) || offset == Vec2(value.placement.z, value.placement.w)) return;
    value.placement.z = offset.x;
    value.placement.w = offset.y;
    Changed();
}

// ---- drawing ----

bool Material::IsBlended() const {
    return shader_ && (shader_->State().blending != Blending::None || GetNumber("_Surface") == 1);
}

DrawState Material::State() const {
    DrawState state = shader_ ? shader_->State() : DrawState{};
    // Only a shader without blending is switched to alpha. One that blends already keeps its own
    // mode and depth writing.
    if (state.blending == Blending::None && GetNumber("_Surface") == 1) {
        state.blending = Blending::Alpha;
        state.depthWrite = false;
    }
    if (GetNumber("_DoubleSided") == 1) state.culling = Culling::None;
    return state;
}

void Material::Describe(DrawingStamp& stamp) const {
    stamp.Add(changes_);
    for (const Value& value : values_) {
        // A texture can change while the material still points to the same one, so its number
        // counts too.
        if (value.texture) stamp.Add(value.texture->Changes());
    }
}

uint32_t Material::Features() const {
    uint32_t features = 0;
    // Bit i belongs to property i, whether that is a feature or not: the third property sets 4.
    // Properties from kLightsShift on get no bit, which leaves the upper bits alone.
    for (size_t i = 0; shader_ && i < std::min<size_t>(shader_->Properties().size(), kLightsShift); ++i) {
        const ShaderProperty& property = shader_->Properties()[i];
        if (!property.isFeature) continue;
        const Value* value = Find(property.name);
        const bool isTexture = property.kind == ShaderProperty::Kind::Texture;
        // A texture counts only once it is loaded. A number counts if it isn't 0, with the
        // shader's default where none was set.
        const bool has = isTexture ? value && value->texture && value->texture->IsLoaded() : GetNumber(property.name) != 0;
        features |= uint32_t(has) << i;
    }
    return features;
}

void Material::Use(int unit) const {
    if (!shader_) return;
    using Kind = ShaderProperty::Kind;
    for (int i = 0; const ShaderProperty& property : shader_->Properties()) {
        const int slot = shader_->PropertySlot(i);
        const Value* value = Find(property.name);
        const Vec4 vector = value && value->isSet ? value->value : property.value;
        if (property.kind == Kind::Texture) {
            // An unloaded texture is treated like a missing one. Either way the property takes up
            // one unit.
            const bool usable = value && value->texture && value->texture->IsLoaded();
            (usable ? value->texture : Texture::Plain(property.texture))->Use(unit);
            // Only textures advance the unit: starting at 3, the second texture gets 4, whatever
            // lies between them.
            shader_->Set(slot, unit++);
            shader_->Set(shader_->PlacementSlot(i), value ? value->placement : Vec4(1, 1, 0, 0));
        } else if (property.kind == Kind::Matrix) {
            shader_->Set(slot, value && value->matrix ? *value->matrix : Mat4(1));
        } else if (property.kind == Kind::Number) {
            shader_->Set(slot, vector.x);
        } else {
            shader_->Set(slot, vector);
        }
        // Counts every property, because the slots are looked up by place in the shader's list.
        ++i;
    }
}
