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
    enum class Kind { Number, Color, Vector, Texture, Matrix };
    Kind kind = Kind::Number;
    std::string name;
    Vec4 value{0};        // unless a material says otherwise
    std::string texture;  // the same: one of Texture::Plain
    bool isFeature = false;  // the source asks for it with "#ifdef HAS_Name"
};

// What the vertices of "object.glsl" come from; each gets its own program.
enum class VertexSource : uint8_t { Mesh, Boned, Line, Particle };

// What else a program is made for. Bit n: property n has a texture, or a number other than 0. Then how many lights there
// are, and whether there is fog.
inline constexpr int kLightsShift = 16;
inline constexpr uint32_t kLightsFeature = 15u << kLightsShift, kFogFeature = 1u << 20;

// A program of the graphics device, from data/shaders/NAME.glsl. The file is plain GLSL 3.30, read twice: with VERTEX
// and with FRAGMENT defined. Lines at its top declare what materials can set and how it is drawn:
//
//   #pragma property color _Color #FFFFFF        number, color, vector, texture or matrix
//   #pragma property texture _MainTex white
//   #pragma draw blended both-sides              also: added, multiplied, back-sides, any-depth, depth, no-depth
//   #pragma order 2000                           1000 unless blended
//   #include "object.glsl"                       from data/shaders/include
//
// Parts that only some materials need stand between "#ifdef HAS_MainTex" and "#endif". Where the processor draws, a
// condition or a loop at run time costs its whole body, even if that is never needed.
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
    void Use(VertexSource source = VertexSource::Mesh, uint32_t features = 0);
    // Of the program in use, as is Set. -1 where there is none; setting that is harmless.
    int Slot(const char* uniform);
    int PropertySlot(int property) const { return current_->properties[size_t(property)].first; }
    int PlacementSlot(int property) const { return current_->properties[size_t(property)].second; }
    void Set(int slot, float value);
    void Set(int slot, int value);  // also the unit of a texture
    void Set(int slot, Vec2 value);
    void Set(int slot, Vec3 value);
    void Set(int slot, Vec4 value);
    void Set(int slot, const Mat4& value);
    bool HasFailed() const { return failed_; }

private:
    struct Program {
        unsigned id = 0;
        int context = 0;
        std::map<std::string, int, std::less<>> slots;
        std::vector<std::pair<int, int>> properties;  // slots of the value, and of a texture's scale and offset
    };
    void ReadHeader();
    void ReadPragma(std::string_view line, int number);
    void Build(VertexSource source, uint32_t features);
    unsigned Compile(unsigned kind, VertexSource source, uint32_t features);

    std::string source_;
    std::vector<std::string> files_;  // the shader's own and what it includes, by the number that messages name
    std::vector<ShaderProperty> properties_;
    DrawState state_;
    int order_ = 1000;
    std::map<uint32_t, Program> programs_;  // by source and features
    Program* current_ = &programs_[0];
    bool isLit_ = false, failed_ = false;
};
