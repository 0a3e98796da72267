#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/render/gpu.h"

// A value that materials set. Its name is that of the uniform.
struct ShaderProperty {
    enum class Kind { Number, Color, Vector, Texture };
    Kind kind = Kind::Number;
    std::string name;
    Vec4 value{0};        // unless a material says otherwise
    std::string texture;  // the same: one of Texture::Plain
};

// A program of the graphics device, from data/shaders/NAME.glsl. The file is plain GLSL 3.30, read twice: with VERTEX
// and with FRAGMENT defined. Lines at its top declare what materials can set and how it is drawn:
//
//   #pragma property color _Color #FFFFFF        number, color, vector or texture
//   #pragma property texture _MainTex white
//   #pragma draw blended both-sides no-depth     also: added, multiplied, back-sides, any-depth
//   #pragma order 2000                           1000 unless blended
//   #include "object.glsl"                       from data/shaders/include
//
// It is compiled when first used. One that doesn't compile is drawn plainly, with one message that has file and line.
class Shader : public Asset {
public:
    static std::shared_ptr<Shader> Find(std::string_view name);  // "Sprites/Default"; none where there is none
    static std::shared_ptr<Shader> FromSource(std::string name, std::string source);
    ~Shader() override;

    const std::vector<ShaderProperty>& Properties() const { return properties_; }
    const ShaderProperty* FindProperty(std::string_view name) const;
    const DrawState& State() const { return state_; }
    int Order() const { return order_; }

    // ---- for drawing code, with a window open ----
    void Use();
    int Slot(const char* uniform);  // -1 where there is none; setting that is harmless
    void Set(int slot, float value);
    void Set(int slot, int value);  // also the unit of a texture
    void Set(int slot, Vec2 value);
    void Set(int slot, Vec3 value);
    void Set(int slot, Vec4 value);
    void Set(int slot, const Mat4& value);
    bool HasFailed() const { return failed_; }

private:
    void ReadHeader();
    void ReadPragma(std::string_view line, int number);
    void Build();
    unsigned Compile(unsigned kind);

    std::string source_;
    std::vector<std::string> files_;  // the shader's own and what it includes, by the number that messages name
    std::vector<ShaderProperty> properties_;
    DrawState state_;
    int order_ = 1000;
    unsigned program_ = 0;
    int context_ = 0;
    bool failed_ = false;
    std::map<std::string, int, std::less<>> slots_;
};
