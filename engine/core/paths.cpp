/*
 * Finds objects and components from the text of a reference, and writes such text for a target.
 * ResolveReference splits off the component part and leaves the object part to ResolvePath, which
 * takes its roots from the innermost PathScope or, without one, from RootObjects. Scopes are
 * chained through one static pointer, so they must end in the reverse order of their creation.
 */
#include "engine/core/paths.h"

#include "engine/core/component.h"

static PathScope* scope;
static TemplateFinder templateFinder;

void SetTemplateFinder(TemplateFinder finder) { templateFinder = finder; }
SceneObject* FindTemplate(std::string_view name) { return templateFinder ? templateFinder(name) : nullptr; }

PathScope::PathScope(std::vector<SceneObject*> roots) : roots(std::move(roots)), outer_(scope) { scope = this; }
PathScope::~PathScope() { scope = outer_; }

static SceneObject* FindRoot(std::string_view name) {
    for (SceneObject* root : scope ? scope->roots : RootObjects()) {
        if (root->Name() == name) return root;
    }
    return nullptr;
}

SceneObject* ResolvePath(SceneObject* from, std::string_view path) {
    SceneObject* at = from;
    if (!from && !path.starts_with('/')) return nullptr;
    // Means that the next part is sought among the roots, not among children. From a root,
    // "../Panel" finds the root Panel, while ".." alone ends with no object and gives null.
    bool isRoot = path.starts_with('/');
    if (isRoot) path.remove_prefix(1);
    for (std::string_view part : Split(path, '/')) {
        if (isRoot) {
            at = FindRoot(part);
            isRoot = false;
        } else if (part == "..") {
            at = at->Parent();
            isRoot = !at;  // beside a root stand the other roots
            if (isRoot) continue;
        } else if (!part.empty() && part != ".") {
            at = at ? at->Child(part) : nullptr;
        }
        if (!at) return nullptr;
    }
    return isRoot ? nullptr : at;
}

Tracked* ResolveReference(SceneObject* from, std::string_view text) {
    text = Trim(text);
    if (text.empty()) return nullptr;
    if (text.starts_with("template:")) return FindTemplate(text.substr(9));

    const size_t colon = text.rfind(':');
    // Without a colon this passes the whole text; ":Slider" passes an empty path, which stays at
    // from.
    SceneObject* object = ResolvePath(from, text.substr(0, colon));
    if (!object || colon == text.npos) return object;

    std::string_view name = text.substr(colon + 1), id;
    if (const size_t hash = name.find('#'); hash != name.npos) {
        id = name.substr(hash + 1);
        name = name.substr(0, hash);
    }
    const ClassInfo* info = FindClass(name);
    for (Component* component : object->Components()) {
        // With an unknown class name only an id can still pick a component; without an id the next
        // line gives null.
        if (info && !component->Info().IsA(*info)) continue;
        if (id.empty()) return info ? component : nullptr;
        if (!scope) continue;
        const auto known = scope->ids.find(component);
        if (known != scope->ids.end() && known->second == id) return component;
    }
    return nullptr;
}

std::string ReferencePath(const Tracked* target) {
    if (const auto* object = dynamic_cast<const SceneObject*>(target)) return object->Path();
    const auto* component = dynamic_cast<const Component*>(target);
    return component ? component->object->Path() + ":" + component->Info().name : std::string();
}
