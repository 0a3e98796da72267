#include "engine/render/shader.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <charconv>

#include "engine/core/log.h"
#include "engine/math/color.h"
#include "engine/platform/files.h"
#include "engine/platform/window.h"

// GLSL wants the version before everything else, so Compile puts this ahead of its defines.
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
    // Never destroyed, so no shader is released through this map while the program exits.
    static auto& known = *new std::map<std::string, std::shared_ptr<Shader>, std::less<>>;
    const auto found = known.find(name);
    if (found != known.end()) return found->second;
    const auto path = PathInside(ShaderFolder(), std::string(name) + ".glsl");
    const auto source = path ? ReadText(*path) : std::nullopt;
    // A file that can't be read is remembered as null, so it is not looked for again.
    return known[std::string(name)] = source ? FromSource(std::string(name), *source) : nullptr;
}

// Reads the header but compiles nothing yet, and the result is not entered in the map of Find.
std::shared_ptr<Shader> Shader::FromSource(std::string name, std::string source) {
    auto shader = std::make_shared<Shader>();
    shader->name = std::move(name);
    shader->source_ = std::move(source);
    shader->ReadHeader();
    return shader;
}

Shader::~Shader() {
    for (const auto& [key, program] : programs_) {
        // Programs of an earlier context went away with it, and their numbers may now belong to
        // others.
        if (program.id && program.context == ContextNumber()) glDeleteProgram(program.id);
    }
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
    static constexpr std::string_view kKinds[] = {"number", "color", "vector", "texture", "matrix"};
    const auto kind = std::ranges::find(kKinds, words[2]);
    if (kind == std::end(kKinds)) return false;
    // The place in kKinds is cast to the kind, so the list has to keep the order of the enum.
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
        // Takes up to four numbers, words 4 to 7. One that can't be read counts as 0.
        for (size_t i = 4; i < std::min<size_t>(words.size(), 8); ++i) {
            property.value[int(i) - 4] = ParseNumber(words[i]).value_or(0);
        }
    }
    return true;
}

// Words act in their order: "blended depth" writes depth, while "depth blended" does not, as
// blending switches it off.
static bool ReadDrawWord(std::string_view word, DrawState& state) {
    if (word == "blended" || word == "added" || word == "multiplied") {
        state.blending = word == "blended" ? Blending::Alpha : word == "added" ? Blending::Add : Blending::Multiply;
        state.depthWrite = false;
    } else if (word == "both-sides") {
        state.culling = Culling::None;
    } else if (word == "back-sides") {
        state.culling = Culling::Front;
    } else if (word == "depth" || word == "no-depth") {
        state.depthWrite = word == "depth";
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
        // Replaces an order read earlier, so an order line has to follow the draw line to count.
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
    isLit_ = source_.find("\"light.glsl\"") != source_.npos;
    for (ShaderProperty& property : properties_) {
        const bool isPicture = property.name == "_MainTex" && source_.find("PictureAt") != source_.npos;
        // A property is a feature if the text asks for its define, such as HAS_MainTex. Only the
        // shader's own text is searched, not what it includes, which is why PictureAt counts for
        // _MainTex too.
        property.isFeature = isPicture || source_.find("HAS" + property.name) != source_.npos;
    }
}

// ---- compiling ----

// The source with what it includes. Each file gets a number, so that messages can name it.
static void Expand(const std::string& source, std::vector<std::string>& files, std::string& text) {
    // The caller has just added this file's name at the end of the list, so its number is the last
    // index.
    const size_t own = files.size() - 1;
    text += Concat("#line 1 ", own, "\n");
    int number = 0;
    for (std::string_view line : Split(source, '\n')) {
        ++number;
        const std::string_view trimmed = Trim(line);
        if (trimmed.starts_with("#pragma")) {
            // An empty line in its place keeps the numbering right.
            text += "\n";
        } else if (trimmed.starts_with("#include")) {
            std::string name(Trim(trimmed.substr(8)));
            std::erase(name, '"');
            name = "include/" + name;
            // Each file goes in once. Its name is entered before it is expanded, so files that
            // include each other come to an end.
            if (std::ranges::find(files, name) == files.end()) {
                files.push_back(name);
                const auto path = PathInside(ShaderFolder(), name);
                const auto included = path ? ReadText(*path) : std::nullopt;
                if (included) Expand(*included, files, text);
                // Makes the compiler report the missing file like any other error.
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

unsigned Shader::Compile(unsigned kind, VertexSource source, uint32_t features) {
    static constexpr const char* kSources[] = {"MESH", "BONED", "LINE", "PARTICLE"};
    files_ = {name + ".glsl"};
    std::string text = Concat(kVersion, "#define ", kSources[int(source)], "\n");
    text += kind == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n";
    if (features & kFogFeature) text += "#define FOG\n";
    text += Concat("#define LIGHTS ", (features & kLightsFeature) >> kLightsShift, "\n");
    // Bit i stands for property i. The bits from kLightsShift on hold the number of lights, so
    // later properties get no define.
    for (size_t i = 0; i < std::min<size_t>(properties_.size(), kLightsShift); ++i) {
        if (features >> i & 1) text += Concat("#define HAS", properties_[i].name, "\n");
    }
    Expand(failed_ ? kPlainSource : source_, files_, text);
    const GLuint part = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(part, 1, &start, nullptr);
    glCompileShader(part);
    return part;
}

// Empty when the program can be used.
static std::string Link(GLuint program, const std::array<GLuint, 2>& parts, const std::vector<std::string>& files) {
    char log[4000] = "";
    for (GLuint part : parts) {
        GLint compiled = 0;
        glGetShaderiv(part, GL_COMPILE_STATUS, &compiled);
        if (compiled) continue;
        glGetShaderInfoLog(part, sizeof log, nullptr, log);
        return ReadableMessage(log, files);
    }
    for (GLuint part : parts) glAttachShader(program, part);
    GLint linked = 0;
    glLinkProgram(program);
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return {};
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    return Concat("shaders/", files[0], ": ", Trim(log));
}

// Fills the entry that current_ points to, which Use has set before. Overwriting it also drops
// uniform slots left from an earlier context.
void Shader::Build(VertexSource source, uint32_t features) {
    Program& program = *current_;
    program = {glCreateProgram(), ContextNumber()};
    // Each Compile starts files_ anew, but Expand pays no heed to #ifdef, so both parts list the
    // same files and a message fits either.
    const std::array<GLuint, 2> parts{Compile(GL_VERTEX_SHADER, source, features), Compile(GL_FRAGMENT_SHADER, source, features)};
    const std::string message = Link(program.id, parts, files_);
    // Attached shaders are only marked here and live on until the program is deleted.
    for (GLuint part : parts) glDeleteShader(part);
    if (!message.empty() && !failed_) {
        LogError("Shader: ", message);
        // Set before the second try, which then compiles the plain source. It also ends the
        // recursion, because a failed shader does not try again.
        failed_ = true;
        glDeleteProgram(program.id);
        return Build(source, features);
    }
    for (const ShaderProperty& property : properties_) {
        // Kept in the order of properties_. A uniform that the program lacks gets -1, which OpenGL
        // ignores when it is set.
        program.properties.emplace_back(glGetUniformLocation(program.id, property.name.c_str()),
                                        glGetUniformLocation(program.id, (property.name + "_ST").c_str()));
    }
    const GLuint view = glGetUniformBlockIndex(program.id, "View");
    if (view != GL_INVALID_INDEX) glUniformBlockBinding(program.id, view, 0);
}

void Shader::Use(VertexSource source, uint32_t features) {
    // Without lighting the number of lights makes no difference, so such variants share one
    // program.
    if (!isLit_) features &= ~kLightsFeature;
    // The vertex source, 0 to 3, takes the top two bits of the key; features have to stay below
    // bit 30.
    current_ = &programs_[uint32_t(source) << 30 | features];
    if (current_->context != ContextNumber()) Build(source, features);
    glUseProgram(current_->id);
}

// Asks OpenGL once for each name and program, and remembers -1 as well. A slot belongs to the
// current program and may differ after another Use.
int Shader::Slot(const char* uniform) {
    const auto found = current_->slots.find(std::string_view(uniform));
    if (found != current_->slots.end()) return found->second;
    return current_->slots[uniform] = glGetUniformLocation(current_->id, uniform);
}

// These write to the program in use in OpenGL, so no other may be made current between Use and
// Set.
void Shader::Set(int slot, float value) { glUniform1f(slot, value); }
void Shader::Set(int slot, int value) { glUniform1i(slot, value); }
void Shader::Set(int slot, Vec2 value) { glUniform2fv(slot, 1, &value.x); }
void Shader::Set(int slot, Vec3 value) { glUniform3fv(slot, 1, &value.x); }
void Shader::Set(int slot, Vec4 value) { glUniform4fv(slot, 1, &value.x); }
// GL_FALSE, because Mat4 already stores its columns one after another as OpenGL expects.
void Shader::Set(int slot, const Mat4& value) { glUniformMatrix4fv(slot, 1, GL_FALSE, &value[0][0]); }
