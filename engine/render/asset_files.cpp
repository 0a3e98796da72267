// Textures, sprites and materials from files. Beside pictures there are small XML files:
//
//   <Sprite picture="Shapes/panel.png" border="24 24 24 24" pivot="0.5 0"/>
//   <Material shader="Diffuse" order="1005" _Color="#FFC64D" _MainTex="Photos/moon"
//             _MainTex.scale="2 2" _MainTex.offset="0.5 0"/>
//   <RenderTexture size="512 512"/>       a camera draws into it; materials and images show it under the same name
#include "engine/data/field_reader.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/theme.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"

// The outermost element; none, silently, where the file of that name is something else.
static XmlElement RootOf(const XmlDocument& document, std::string_view kind, const ResourceFile& file) {
    const XmlElement root = document.Root();
    if (!root) ReportProblem(file.path, document.ErrorLine(), document.Error());
    return root && root.Name() == kind ? root : XmlElement();
}

// Writes an attribute into `value`, which stays where there is none.
template <class T>
static void Read(T& value, std::string_view text, const ResourceFile& file, int line) {
    if (text.empty()) return;
    const auto known = text.starts_with('@') ? ThemeValue(text.substr(1)) : std::nullopt;
    if (!TypeOf<T>().FromText(&value, known ? *known : std::string(text), nullptr)) {
        ReportProblem(file.path, line, Concat("\"", text, "\" is no ", TypeOf<T>().Name()));
    }
}

template <class T>
static void Read(T& value, const XmlDocument& document, std::string_view attribute, const ResourceFile& file) {
    Read(value, document.Root().Attribute(attribute), file, document.LineOf(document.Root(), attribute));
}

// ---- pictures ----

static std::shared_ptr<Texture> TextureFrom(const ResourceFile& file) {
    std::string reason;
    auto picture = DecodePicture(AsBytes(file.bytes), &reason);
    if (!picture) {
        LogError("Texture: ", file.path, ": ", reason);
        return nullptr;
    }
    auto texture = std::make_shared<Texture>(std::move(*picture));
    texture->name = file.name;
    return texture;
}

static std::shared_ptr<Texture> PictureOf(const XmlDocument& document, const ResourceFile& file) {
    const std::string_view name = document.Root().Attribute("picture");
    const auto picture = FindResource(name, ".png .jpg .jpeg");
    const auto read = picture ? picture->Read() : std::nullopt;
    if (!read) ReportProblem(file.path, document.LineOf(document.Root()), Concat("there is no picture \"", name, "\""));
    return read ? TextureFrom(*read) : nullptr;
}

REGISTER_ASSET_ANY_THREAD(Texture, ".png .jpg .jpeg", [](ResourceFile file) {
    auto texture = TextureFrom(file);
    if (texture) texture->SetWrap(TextureWrap::Repeat);
    return texture;
});

REGISTER_ASSET(Texture, ".xml", [](ResourceFile file) -> std::shared_ptr<Texture> {
    const XmlDocument document = XmlDocument::Parse(file.bytes);
    if (!RootOf(document, "RenderTexture", file)) return nullptr;
    Vec2 size(512);
    Read(size, document, "size", file);
    return Texture::MakeTarget(Int2(glm::clamp(size, Vec2(1), Vec2(4096))), file.name);
});

REGISTER_ASSET_ANY_THREAD(Sprite, ".png .jpg .jpeg", [](ResourceFile file) -> std::shared_ptr<Sprite> {
    auto texture = TextureFrom(file);
    return texture ? std::make_shared<Sprite>(std::move(texture)) : nullptr;
});

REGISTER_ASSET(Sprite, ".xml", [](ResourceFile file) -> std::shared_ptr<Sprite> {
    const XmlDocument document = XmlDocument::Parse(file.bytes);
    if (!RootOf(document, "Sprite", file)) return nullptr;
    auto sprite = std::make_shared<Sprite>(PictureOf(document, file));
    Read(sprite->rect, document, "rect", file);
    Read(sprite->border, document, "border", file);
    Read(sprite->pivot, document, "pivot", file);
    Read(sprite->pixelsPerUnit, document, "pixelsPerUnit", file);
    return sprite->texture ? sprite : nullptr;
});

// ---- materials ----

static void ReadProperty(Material& material, const ShaderProperty& property, std::string_view text,
                         const ResourceFile& file, int line) {
    if (property.kind == ShaderProperty::Kind::Texture) {
        std::shared_ptr<Texture> texture;
        Read(texture, text, file, line);
        material.SetTexture(property.name, texture);
    } else if (property.kind == ShaderProperty::Kind::Color) {
        Color color;
        Read(color, text, file, line);
        material.SetColor(property.name, color);
    } else {
        Vec4 value(0);
        float number = 0;
        const bool isNumber = property.kind == ShaderProperty::Kind::Number;
        isNumber ? Read(number, text, file, line) : Read(value, text, file, line);
        material.SetVector(property.name, isNumber ? Vec4(number, 0, 0, 0) : value);
    }
}

static void ReadAttribute(Material& material, XmlAttribute attribute, const ResourceFile& file, int line) {
    const std::string_view name = attribute.Name(), property = name.substr(0, name.find('.'));
    const std::string_view part = name.substr(std::min(property.size() + 1, name.size()));
    const ShaderProperty* declared = material.GetShader() ? material.GetShader()->FindProperty(property) : nullptr;
    if (name == "order") {
        int order = material.Order();
        Read(order, attribute.Value(), file, line);
        material.SetOrder(order);
    } else if (declared && (part == "scale" || part == "offset")) {
        Vec2 value = part == "scale" ? Vec2(1) : Vec2(0);
        Read(value, attribute.Value(), file, line);
        part == "scale" ? material.SetTextureScale(property, value) : material.SetTextureOffset(property, value);
    } else if (declared && part.empty()) {
        ReadProperty(material, *declared, attribute.Value(), file, line);
    } else if (name != "shader" && material.GetShader()) {
        ReportProblem(file.path, line, Concat("the shader \"", material.GetShader()->name, "\" has no property \"", name, "\""));
    }
}

// Its pictures, which take the longest.
static std::vector<AssetName> NeedsOfMaterial(const ResourceFile& file) {
    std::vector<AssetName> pictures;
    const XmlDocument document = XmlDocument::Parse(file.bytes);
    for (XmlAttribute each = document.Root().FirstAttribute(); each; each = each.Next()) {
        const std::string_view name = each.Name(), value = each.Value();
        const bool isName = !value.empty() && std::isalpha(static_cast<unsigned char>(value[0]));
        if (name.starts_with('_') && name.find('.') == name.npos && isName) pictures.push_back({&typeid(Texture), std::string(value)});
    }
    return pictures;
}
[[maybe_unused]] static const bool hasNeeds = (SetAssetNeeds(typeid(Material), &NeedsOfMaterial), true);

REGISTER_ASSET(Material, ".xml", [](ResourceFile file) -> std::shared_ptr<Material> {
    const XmlDocument document = XmlDocument::Parse(file.bytes);
    const XmlElement root = RootOf(document, "Material", file);
    if (!root) return nullptr;
    auto material = std::make_shared<Material>();
    material->name = file.name;
    const auto shader = Shader::Find(root.Attribute("shader"));
    if (!shader) {
        ReportProblem(file.path, document.LineOf(root), Concat("there is no shader \"", root.Attribute("shader"), "\""));
        material->SetShader(Shader::Find("Diffuse"));
    } else {
        material->SetShader(shader);
    }
    for (XmlAttribute attribute = root.FirstAttribute(); attribute; attribute = attribute.Next()) {
        ReadAttribute(*material, attribute, file, document.LineOf(root, attribute.Name()));
    }
    return material;
});
