/*
 * Gives a loaded model's materials the app's own shaders, matched by name. The keeper indexes the
 * shaders of its material list when it is created, and its static functions answer from the one
 * instance in force. DoTheSwitch goes through the renderers slot by slot and lets Rebind decide
 * between the same material with another shader and a copy of the override. A keeper has to exist
 * first, since without one DoTheSwitch only warns.
 */
#include "catalogue/bundles/shader_rebinding.h"

#include <algorithm>

#include "engine/render/renderer.h"

REGISTER_COMPONENT(QuenarimMaterialShaderLibraryKeeper, FIELD(materialLibrary), FIELD(transparentLitOverride), ORDER(-450));
REGISTER_COMPONENT(QuenarimMaterialShaderReseter, METHOD(PrintAllSimpleLitShaders), METHOD(SwitchAllSimpleLitShaders),
                   OPEN_TO_CONTENT);

static const std::string kLit = "Shared Pipeline/Lit", kSimpleLit = "Shared Pipeline/Simple Lit";

using Keeper = QuenarimMaterialShaderLibraryKeeper;
static Ref<Keeper> instance;

// ---- the library ----

void Keeper::OnCreate() {
    // A later keeper destroys its whole object before reading its list, so its materials never mix
    // with the first one's.
    if (instance) return object->Destroy();
    instance = this;
    for (const auto& material : materialLibrary) {
        if (!material || !material->GetShader()) continue;
        const auto& shader = material->GetShader();
        // try_emplace leaves an existing entry alone, so the first material with a given shader
        // name decides.
        const bool isNew = shadersByName.try_emplace(shader->name, shader).second;
        if (!isNew) LogWarning("Duplicate shader in material library list, ignoring it. ", shader->name);
    }
}

std::shared_ptr<Shader> Keeper::GetShader(const std::string& name) {
    if (!instance) return nullptr;
    // The mapping happens at lookup: asking for Simple Lit yields what is stored under Lit, or
    // null if there is no Lit.
    const auto found = instance->shadersByName.find(name == kSimpleLit ? kLit : name);
    return found == instance->shadersByName.end() ? nullptr : found->second;
}

bool Keeper::HasShader(const std::string& name) { return GetShader(name) != nullptr; }

std::shared_ptr<Material> Keeper::GetTransparentOverrideMat() { return instance ? instance->transparentLitOverride : nullptr; }

std::shared_ptr<Shader> Keeper::GetTransparentOverride() {
    const auto material = GetTransparentOverrideMat();
    if (!material) return GetShader(kLit);
    LogInfo("Returning alpha override");
    return material->GetShader();
}

// ---- the switch ----

// The material that takes this one's place in its slot; mostly itself. `fault` tells why it had to stay as it was.
static std::shared_ptr<Material> Rebind(const std::shared_ptr<Material>& material, bool mayReplace, std::string& fault) {
    if (!material || !material->GetShader()) {
        fault = "There is no shader";
        return material;
    }
    const std::string name = material->GetShader()->name;
    // Names that the library lacks go to the engine's lookup by name, and only its failure counts
    // as a fault.
    if (!Keeper::HasShader(name)) {
        if (!material->SetShader(name)) fault = "The app has no shader " + name;
        return material;
    }
    if (name != kLit || material->GetNumber("_Surface") != 1) {
        material->SetShader(Keeper::GetShader(name));
        return material;
    }
    material->SetNumber("_PreserveSpecular", 0);
    if (!mayReplace) return material;
    const auto override = Keeper::GetTransparentOverrideMat();
    if (!override) {
        fault = "There is no material for what is transparent";
        return material;
    }
    // Only the colour carries over; smoothness and the rest come from the override. Copying keeps
    // this colour out of the override itself, which other slots use too.
    auto copy = override->Copy();
    copy->SetColor(material->GetColor());
    return copy;
}

// resetLineRenderers decides only whether slots may be refilled: true, as from OnCreate, changes
// materials in place, while false also lets copies of the override in.
void QuenarimMaterialShaderReseter::DoTheSwitch(SceneObject* root, bool resetLineRenderers) {
    if (!instance) return LogWarning("There is no QuenarimMaterialShaderLibraryKeeper for ", root->Name());
    for (Renderer* renderer : root->GetAllBelowWithInactive<Renderer>()) {
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot) {
            std::string fault;
            const auto former = renderer->SharedMaterial(slot);
            const auto material = Rebind(former, !resetLineRenderers, fault);
            if (material != former) renderer->SetSharedMaterial(material, slot);
            if (!fault.empty()) LogWarning(fault, " on ", renderer->object->Name());
        }
    }
}

void QuenarimMaterialShaderReseter::OnStart() { StartRoutine(SwitchLater()); }

// The first pass has already turned Simple Lit into Lit. A simple material whose _Surface is 1
// therefore passes the Lit test in this second pass and is replaced as well.
Routine QuenarimMaterialShaderReseter::SwitchLater() {
    co_await NextFrame();
    DoTheSwitch(object, false);
}

// ---- for developers ----

void QuenarimMaterialShaderReseter::ListSimpleLit(bool change) {
    std::vector<std::string> lines;
    for (const Renderer* renderer : object->GetAllBelowWithInactive<Renderer>()) {
        std::string place;
        // Climbs from the renderer and ends at the root's direct child without adding that name:
        // for root R, child A and grandchild B the line ends in "B - R".
        for (const SceneObject* each = renderer->object; each != object && each->Parent() != object; each = each->Parent()) {
            place += each->Name() + " - ";
        }
        for (const auto& material : renderer->SharedMaterials()) {
            if (!material || !material->GetShader() || material->GetShader()->name != kSimpleLit) continue;
            if (change) material->SetShader(kLit);
            const std::string line = Concat("(", change ? "Switched: " : "", material->name, "): ", place, object->Name());
            if (std::ranges::find(lines, line) == lines.end()) lines.push_back(line);
        }
    }
    for (const std::string& line : lines) LogInfo(line);
}
