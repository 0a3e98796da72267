#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/color.h"
#include "engine/render/frame_drawing.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"

// How a surface looks: a shader and values for its properties. Asking for a property that the shader lacks answers
// white, 0 or none; setting one does no harm, and the value counts once a shader with that property comes.
class Material : public Asset {
public:
    Material();
    explicit Material(std::string_view shader);
    explicit Material(std::shared_ptr<Shader> shader) : Material() { SetShader(std::move(shader)); }
    std::shared_ptr<Material> Copy() const;

    // None leaves the former one.
    void SetShader(std::shared_ptr<Shader> shader);
    bool SetShader(std::string_view name);  // false with a warning where there is none
    const std::shared_ptr<Shader>& GetShader() const { return shader_; }

    // Lower numbers are drawn first: 1000 is opaque, 2000 blended. The shader's own unless set.
    int Order() const;
    void SetOrder(int order);

    bool Has(std::string_view property) const;
    Color GetColor(std::string_view property = "_Color") const;
    float GetNumber(std::string_view property) const;
    Vec4 GetVector(std::string_view property) const;
    std::shared_ptr<Texture> GetTexture(std::string_view property = "_MainTex") const;
    Vec2 GetTextureScale(std::string_view property = "_MainTex") const;
    Vec2 GetTextureOffset(std::string_view property = "_MainTex") const;

    void SetColor(std::string_view property, Color color) { SetVector(property, color.AsVector()); }
    void SetColor(Color color) { SetColor("_Color", color); }
    void SetNumber(std::string_view property, float value) { SetVector(property, Vec4(value, 0, 0, 0)); }
    void SetVector(std::string_view property, Vec4 value);
    void SetMatrix(std::string_view property, const Mat4& value);
    void SetTexture(std::string_view property, std::shared_ptr<Texture> texture);
    void SetTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }
    void SetTextureScale(std::string_view property, Vec2 scale);
    void SetTextureOffset(std::string_view property, Vec2 offset);

    // ---- for drawing code ----
    unsigned Number() const { return number_; }  // in the order of making
    bool IsBlended() const;
    DrawState State() const;
    void Describe(DrawingStamp& stamp) const;
    uint32_t Features() const;      // for Shader::Use
    void Use(int firstUnit) const;  // the shader must be in use

private:
    struct Value {
        std::string name;
        Vec4 value{0};
        std::shared_ptr<Mat4> matrix;
        std::shared_ptr<Texture> texture;
        Vec4 placement{1, 1, 0, 0};  // scale and offset of the texture
        bool isSet = false;          // `value` or `texture`: else the shader's own counts
    };
    const Value* Find(std::string_view property) const;
    Value& Reach(std::string_view property);
    void Changed();

    std::shared_ptr<Shader> shader_;
    std::vector<Value> values_;
    int order_ = -1;  // below 0: the shader's
    unsigned number_ = 0, changes_ = 0;
};
