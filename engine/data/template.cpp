#include "engine/data/template.h"

#include <algorithm>
#include <set>

#include "engine/core/component.h"
#include "engine/core/paths.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/theme.h"

static MadeTemplate* beingMade;

static void Measure(const SceneObject& object, int depth, MadeTemplate& made) {
    ++made.count;
    made.depth = std::max(made.depth, depth);
    for (int i = 0; i < object.ChildCount(); ++i) Measure(*object.Child(i), depth + 1, made);
}

// Refs see how many there are of them; this one only counts the others.
struct Others;
template <>
class Ref<Others> {
public:
    static int Count(const Tracked& target) { return target.life_ ? target.life_->holders - 1 : 0; }
};

static int RefsInto(const MadeTemplate& made) {
    int refs = 0;
    for (const SceneObject* root : made.objects.roots) {
        for (const SceneObject* object : root->BelowWithInactive()) {
            refs += Ref<Others>::Count(*object);
            for (const Component* component : object->Components()) refs += Ref<Others>::Count(*component);
        }
    }
    return refs;
}

bool Template::IsReferredTo() const {
    return std::ranges::any_of(made_, [](const auto& entry) { return RefsInto(entry.second) > entry.second.ownRefs; });
}

const MadeTemplate& Template::Make() {
    const auto [place, isNew] = made_.try_emplace(CurrentThemeVariant());
    MadeTemplate& made = place->second;
    if (!isNew) return made;

    // A field in the file may name the template itself, which is known as soon as its objects exist.
    MadeTemplate* const outer = std::exchange(beingMade, &made);
    MadeObjects objects = MakeObjects([](MadeObjects& all) {
        if (all.roots.size() == 1) beingMade->objects.roots = all.roots;
    });
    beingMade = outer;
    for (size_t i = 1; i < objects.roots.size(); ++i) objects.roots[i]->DestroyNow();
    if (objects.roots.size() > 1) objects.roots.resize(1);
    if (!objects.roots.empty()) Measure(*objects.roots.front(), 0, made);
    made.objects = std::move(objects);
    made.ownRefs = RefsInto(made);
    made.isFilled = true;
    return made;
}

void Template::Unload() {
    for (auto& [variant, made] : std::exchange(made_, {})) {
        for (SceneObject* root : made.objects.roots) root->DestroyNow();
    }
    Asset::Unload();
}

static std::shared_ptr<Template> LoadTemplate(std::string_view name) {
    auto found = FindAsset<Template>(name);
    KeepAsset(found);
    return found;
}

const MadeTemplate* UseTemplate(std::string_view name, std::string& reason) {
    const auto found = LoadTemplate(name);
    const MadeTemplate* made = found ? &found->Make() : nullptr;
    if (!made) {
        reason = Concat("there is no template \"", name, "\"");
    } else if (!made->isFilled) {
        reason = Concat("the template \"", name, "\" uses itself in the end");
    } else if (made->objects.roots.empty()) {
        reason = Concat("the template \"", name, "\" has no object");
    }
    return reason.empty() ? made : nullptr;
}

// ---- templates written as XML ----

static void AddUsed(XmlElement element, std::set<std::pair<const std::type_info*, std::string>>& used) {
    if (element.Has("use")) used.emplace(&typeid(Template), element.Attribute("use"));
    const ClassInfo* info = element.Name() == "object" ? nullptr : FindClass(element.Name());
    for (XmlAttribute attribute = element.FirstAttribute(); info && attribute; attribute = attribute.Next()) {
        const Field* field = info->FindField(attribute.Name());
        const std::type_info* kind = field ? field->type->AssetKind() : nullptr;
        if (kind && !attribute.Value().empty()) used.emplace(kind, attribute.Value());
    }
    for (XmlElement child = element.Child(); child; child = child.Next()) AddUsed(child, used);
}

std::vector<AssetName> UsedAssets(const XmlDocument& document) {
    std::set<std::pair<const std::type_info*, std::string>> used;
    AddUsed(document.Root(), used);
    std::vector<AssetName> names;
    for (const auto& [kind, name] : used) names.push_back({kind, name});
    return names;
}

namespace {

class XmlTemplate final : public Template {
public:
    XmlTemplate(XmlDocument document, DataSource source) : document_(std::move(document)), source_(std::move(source)) {}
    std::vector<AssetName> UsedAssets() const override { return ::UsedAssets(document_); }

private:
    MadeObjects MakeObjects(void (*onMade)(MadeObjects& made)) override {
        MadeObjects made = ReadObjects(document_, source_, {.onMade = onMade});
        if (made.roots.size() > 1) {
            ReportProblem(source_.file, 0, Concat(made.roots.size(), " objects; a template has one that holds the others"));
        }
        return made;
    }

    XmlDocument document_;
    DataSource source_;
};

}  // namespace

REGISTER_ASSET_ANY_THREAD(Template, ".xml", [](ResourceFile file) -> std::shared_ptr<Template> {
    XmlDocument document = XmlDocument::Parse(std::move(file.bytes));
    if (!document.Root()) ReportProblem(file.path, document.ErrorLine(), document.Error());
    if (!document.Root()) return nullptr;
    const std::string_view root = document.Root().Name();
    if (root != "template" && root != "object") return nullptr;  // another kind of the same name
    return std::make_shared<XmlTemplate>(std::move(document), DataSource{file.path, file.Package()});
});

static const struct TemplateFinding {
    TemplateFinding() {
        SetTemplateFinder([](std::string_view name) -> SceneObject* {
            const auto found = LoadTemplate(name);
            const auto* made = found ? &found->Make() : nullptr;
            return made && !made->objects.roots.empty() ? made->objects.roots.front() : nullptr;
        });
    }
} templateFinding;
