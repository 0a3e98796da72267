#include "engine/render/shader.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <charconv>

#include "engine/core/log.h"
#include "engine/math/color.h"
#include "engine/platform/files.h"
#include "engine/platform/window.h"

static constexpr char kVersion[] = "#version 330 core\n";

// Stands in for what doesn't compile: the object stays visible.
static constexpr char kPlainSource[] = R"(
#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 8) in vec4 place0;
layout(location = 9) in vec4 place1;
layout(location = 10) in vec4 place2;
layout(std140) uniform View { mat4 viewProjection; };
void main() {
    vec4 p = vec4(position, 1);
    gl_Position = viewProjection * vec4(dot(place0, p), dot(place1, p), dot(place2, p), 1);
}
#else
out vec4 result;
void main() { result = vec4(0.75, 0.45, 0.75, 1); }
#endif
)";

static std::string ShaderFolder() { return DataFolder() + "/shaders"; }

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
    static auto& known = *new std::map<std::string, std::shared_ptr<Shader>, std::less<>>;
    const auto found = known.find(name);
    if (found != known.end()) return found->second;
    const auto path = PathInside(ShaderFolder(), std::string(name) + ".glsl");
    const auto source = path ? ReadText(*path) : std::nullopt;
    return known[std::string(name)] = source ? FromSource(std::string(name), *source) : nullptr;
}

std::shared_ptr<Shader> Shader::FromSource(std::string name, std::string source) {
    auto shader = std::make_shared<Shader>();
    shader->name = std::move(name);
    shader->source_ = std::move(source);
    shader->ReadHeader();
    return shader;
}

Shader::~Shader() {
    if (program_ && context_ == ContextNumber()) glDeleteProgram(program_);
}

const ShaderProperty* Shader::FindProperty(std::string_view name) const {
    const auto found = std::ranges::find(properties_, name, &ShaderProperty::name);
    return found == properties_.end() ? nullptr : &*found;
}

// ---- the lines at the top ----

static std::vector<std::string_view> Words(std::string_view line) {
    std::vector<std::string_view> words = Split(line, ' ');
    std::erase(words, "");
    return words;
}

static bool ReadProperty(const std::vector<std::string_view>& words, ShaderProperty& property) {
    if (words.size() < 4) return false;
    static constexpr std::string_view kKinds[] = {"number", "color", "vector", "texture"};
    const auto kind = std::ranges::find(kKinds, words[2]);
    if (kind == std::end(kKinds)) return false;
    property.kind = ShaderProperty::Kind(kind - kKinds);
    property.name = words[3];
    if (words.size() < 5) return true;
    if (property.kind == ShaderProperty::Kind::Texture) {
        property.texture = words[4];
    } else if (property.kind == ShaderProperty::Kind::Color) {
        const auto color = ParseColor(words[4]);
        if (color) property.value = color->AsVector();
        return color.has_value();
    } else {
        for (size_t i = 4; i < std::min<size_t>(words.size(), 8); ++i) {
            property.value[int(i) - 4] = ParseNumber(words[i]).value_or(0);
        }
    }
    return true;
}

static bool ReadDrawWord(std::string_view word, DrawState& state) {
    if (word == "blended" || word == "added" || word == "multiplied") {
        state.blending = word == "blended" ? Blending::Alpha : word == "added" ? Blending::Add : Blending::Multiply;
        state.depthWrite = false;
    } else if (word == "both-sides") {
        state.culling = Culling::None;
    } else if (word == "back-sides") {
        state.culling = Culling::Front;
    } else if (word == "no-depth") {
        state.depthWrite = false;
    } else if (word == "any-depth") {
        state.depthTest = false;
    } else {
        return false;
    }
    return true;
}

void Shader::ReadPragma(std::string_view line, int number) {
    const auto words = Words(line);
    bool understood = false;
    if (words.size() > 1 && words[1] == "property") {
        ShaderProperty property;
        understood = ReadProperty(words, property);
        if (understood) properties_.push_back(std::move(property));
    } else if (words.size() > 1 && words[1] == "draw") {
        understood = std::all_of(words.begin() + 2, words.end(), [&](auto word) { return ReadDrawWord(word, state_); });
        if (state_.blending != Blending::None) order_ = 2000;
    } else if (words.size() > 2 && words[1] == "order") {
        order_ = ParseInt(words[2]).value_or(order_);
        understood = true;
    }
    if (!understood) LogError("Shader: shaders/", name, ".glsl, line ", number, ": can't read \"", line, "\"");
}

void Shader::ReadHeader() {
    int number = 0;
    for (std::string_view line : Split(source_, '\n')) {
        ++number;
        if (Trim(line).starts_with("#pragma")) ReadPragma(Trim(line), number);
    }
}

// ---- compiling ----

// The source with what it includes. Each file gets a number, so that messages can name it.
static void Expand(const std::string& source, std::vector<std::string>& files, std::string& text) {
    const size_t own = files.size() - 1;
    text += Concat("#line 1 ", own, "\n");
    int number = 0;
    for (std::string_view line : Split(source, '\n')) {
        ++number;
        const std::string_view trimmed = Trim(line);
        if (trimmed.starts_with("#pragma")) {
            text += "\n";
        } else if (trimmed.starts_with("#include")) {
            std::string name(Trim(trimmed.substr(8)));
            std::erase(name, '"');
            name = "include/" + name;
            if (std::ranges::find(files, name) == files.end()) {
                files.push_back(name);
                const auto path = PathInside(ShaderFolder(), name);
                const auto included = path ? ReadText(*path) : std::nullopt;
                if (included) Expand(*included, files, text);
                if (!included) text += "#error there is no file " + name + "\n";
            }
            text += Concat("#line ", number + 1, " ", own, "\n");
        } else {
            text.append(line) += '\n';
        }
    }
}

// Drivers write "1:23(5): error ..." or "1(23) : error ...".
static std::string ReadableMessage(std::string_view log, const std::vector<std::string>& files) {
    for (std::string_view line : Split(log, '\n')) {
        size_t file = 0, number = 0;
        const char* end = line.data() + line.size();
        const auto first = std::from_chars(line.data(), end, file);
        if (first.ec != std::errc() || first.ptr == end || file >= files.size()) continue;
        const auto second = std::from_chars(first.ptr + 1, end, number);
        if (second.ec != std::errc()) continue;
        const size_t text = line.find(": ", size_t(second.ptr - line.data()));
        return Concat("shaders/", files[file], ", line ", number,
                      text == line.npos ? std::string_view(": error") : Trim(line.substr(text)));
    }
    return Concat("shaders/", files[0], ": ", Trim(log));
}

unsigned Shader::Compile(unsigned kind) {
    files_ = {name + ".glsl"};
    std::string text = kVersion;
    text += kind == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n";
    Expand(failed_ ? kPlainSource : source_, files_, text);
    const GLuint part = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(part, 1, &start, nullptr);
    glCompileShader(part);
    return part;
}

void Shader::Build() {
    context_ = ContextNumber();
    slots_.clear();
    const GLuint parts[] = {Compile(GL_VERTEX_SHADER), Compile(GL_FRAGMENT_SHADER)};
    program_ = glCreateProgram();
    std::string message;
    char log[4000] = "";
    for (GLuint part : parts) {
        GLint compiled = 0;
        glGetShaderiv(part, GL_COMPILE_STATUS, &compiled);
        if (!compiled && message.empty()) {
            glGetShaderInfoLog(part, sizeof log, nullptr, log);
            message = ReadableMessage(log, files_);
        }
        glAttachShader(program_, part);
    }
    GLint linked = 0;
    glLinkProgram(program_);
    glGetProgramiv(program_, GL_LINK_STATUS, &linked);
    if (!linked && message.empty()) {
        glGetProgramInfoLog(program_, sizeof log, nullptr, log);
        message = Concat("shaders/", files_[0], ": ", Trim(log));
    }
    for (GLuint part : parts) glDeleteShader(part);
    if (!linked && !failed_) {
        LogError("Shader: ", message);
        failed_ = true;
        glDeleteProgram(program_);
        return Build();
    }
    const GLuint view = glGetUniformBlockIndex(program_, "View");
    if (view != GL_INVALID_INDEX) glUniformBlockBinding(program_, view, 0);
}

void Shader::Use() {
    if (context_ != ContextNumber()) Build();
    glUseProgram(program_);
}

int Shader::Slot(const char* uniform) {
    if (context_ != ContextNumber()) Build();
    const auto found = slots_.find(std::string_view(uniform));
    if (found != slots_.end()) return found->second;
    return slots_[uniform] = glGetUniformLocation(program_, uniform);
}

void Shader::Set(int slot, float value) { glUniform1f(slot, value); }
void Shader::Set(int slot, int value) { glUniform1i(slot, value); }
void Shader::Set(int slot, Vec2 value) { glUniform2fv(slot, 1, &value.x); }
void Shader::Set(int slot, Vec3 value) { glUniform3fv(slot, 1, &value.x); }
void Shader::Set(int slot, Vec4 value) { glUniform4fv(slot, 1, &value.x); }
void Shader::Set(int slot, const Mat4& value) { glUniformMatrix4fv(slot, 1, GL_FALSE, &value[0][0]); }
