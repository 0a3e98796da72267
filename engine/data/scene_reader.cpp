/*
 * Builds scene objects from a parsed XML document in two passes. The first walks the elements,
 * creates objects and components or copies templates, and notes in changes_ which element belongs
 * to which of them. The second goes through these notes and reads the fields, so that a path in a
 * field can reach an object that stands later in the file. A problem in one element is reported
 * and the walk goes on. The steps share count_, made_ and changes_, so one SceneReader serves one
 * Read.
 */
#include "engine/data/scene_reader.h"

#include <algorithm>
#include <optional>

#include "engine/core/paths.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/template.h"
#include "engine/data/theme.h"

namespace {

// MakeObject, MakeInside and MakeChild call each other, so this also limits how far the call stack
// grows. A root has depth 0, and depth 200 is still allowed.
constexpr int kDeepest = 200;
constexpr int kMostObjects = 100'000;  // templates that use templates grow fast

class SceneReader : FieldReader {
public:
    SceneReader(const XmlDocument& document, const DataSource& source) : FieldReader(document, source) {}

    MadeObjects Read(const ReadSettings& settings);

private:
    // What is read once all objects exist, since fields may refer to any of them.
    struct Change {
        XmlElement element;
        SceneObject* object;
        Component* component;  // none: the element is the object's own
        // The variant in force when the element was walked. The scopes that set it are gone by the
        // second pass, so Read sets it again from here.
        std::string theme;
    };

    void MakeRoots(XmlElement root);
    SceneObject* MakeObject(XmlElement element, SceneObject* parent, int depth);
    SceneObject* CopyTemplate(XmlElement element, std::string_view name, SceneObject* parent, int depth);
    SceneObject* MakePlain(XmlElement element, SceneObject* parent);
    void SetOwn(XmlElement element, SceneObject* object);
    void MakeInside(XmlElement element, SceneObject* object, int depth);
    void MakeChild(XmlElement element, SceneObject* parent, int given, int depth);
    void WarnOfTwins(XmlElement element) const;
    void MakeComponent(XmlElement element, const ClassInfo& info, SceneObject* object, std::vector<Component*>& changed);
    Component* FindChanged(XmlElement element, const ClassInfo& info, SceneObject* object,
                           const std::vector<Component*>& changed) const;
    void ReadFields(const Change& change);

    MadeObjects made_;
    std::vector<Change> changes_;
    int count_ = 0;
};

// theme="dark" on an element holds for all that is in it.
struct OptionalVariant : std::optional<ThemeVariant> {
    explicit OptionalVariant(XmlElement element) {
        if (element.Has("theme")) emplace(element.Attribute("theme"));
    }
};

}  // namespace

static bool IsOwnAttribute(std::string_view name) {
    return name == "name" || name == "tag" || name == "layer" || name == "active" || name == "use" || name == "theme";
}

MadeObjects SceneReader::Read(const ReadSettings& settings) {
    // Has to span both passes: templates are looked up by name in the first, and fields may name
    // them in the second.
    const PackageScope scope(source_.package);
    const XmlElement root = document_.Root();
    if (!root) {
        ReportProblem(source_.file, document_.ErrorLine(), document_.Error());
        return {};
    }
    MakeRoots(root);
    if (settings.onMade) settings.onMade(made_);

    // A copy, because PathScope takes the list over while made_.roots is still to be returned. The
    // ids, too, are handed over only now that the first pass has completed them.
    auto reached = made_.roots;
    reached.insert(reached.end(), settings.alsoReached.begin(), settings.alsoReached.end());
    PathScope paths(std::move(reached));
    paths.ids = made_.ids;
    for (const Change& change : changes_) {
        if (change.theme == CurrentThemeVariant()) {
            ReadFields(change);
        } else {
            const ThemeVariant variant(change.theme);
            ReadFields(change);
        }
    }
    return std::move(made_);
}

void SceneReader::MakeRoots(XmlElement root) {
    if (root.Name() == "object") {
        MakeObject(root, nullptr, 0);
        return;
    }
    if (root.Name() != "scene" && root.Name() != "template") {
        Problem(root, {}, Concat("found <", root.Name(), ">; expected <scene>, <template> or <object>"));
        return;
    }
    const OptionalVariant variant(root);
    for (XmlElement child = root.Child(); child; child = child.Next()) {
        if (child.Name() == "object") {
            MakeObject(child, nullptr, 0);
        } else {
            Problem(child, {}, Concat("found <", child.Name(), "> in <", root.Name(), ">; expected <object>"));
        }
    }
}

SceneObject* SceneReader::MakeObject(XmlElement element, SceneObject* parent, int depth) {
    // Too deep is tested first and then leaves count_ alone. Too many is reported once, at
    // 100,001: CopyTemplate never lets count_ jump past that, and later objects are dropped
    // silently.
    if (depth > kDeepest || ++count_ > kMostObjects) {
        if (depth > kDeepest || count_ == kMostObjects + 1) {
            Problem(element, {}, depth > kDeepest ? Concat("objects lie more than ", kDeepest, " deep in each other")
                                                  : Concat("more than ", kMostObjects, " objects"));
        }
        return nullptr;
    }
    const OptionalVariant variant(element);
    const std::string_view used = element.Attribute("use");
    SceneObject* object = used.empty() ? nullptr : CopyTemplate(element, used, parent, depth);
    // A template that can't be used still gives a plain object, so what the element holds isn't
    // lost.
    if (!object) object = MakePlain(element, parent);
    if (!parent) made_.roots.push_back(object);
    MakeInside(element, object, depth);
    return object;
}

SceneObject* SceneReader::MakePlain(XmlElement element, SceneObject* parent) {
    const std::string_view name = element.Attribute("name");
    const ClassInfo* place = &ClassOf<Transform>();
    // A child takes the class of its parent's transform, so interface objects pass theirs on to
    // what lies below. `rect` matters only where that class is the plain Transform, which also
    // stays if no RectTransform is registered.
    if (parent) place = &parent->transform->Info();
    if (element.Has("rect") && place == &ClassOf<Transform>()) {
        if (const ClassInfo* rect = FindClass("RectTransform")) place = rect;
    }
    return SceneObject::CreateOutside(std::string(name.empty() ? "Object" : name), parent, *place);
}

// Ids are keyed by component pointer, so those of the original say nothing about a copy. Both
// trees are walked in step and matched by position, which needs a copy that nothing has been added
// to yet: CopyTemplate calls this before MakeInside runs.
static void CopyIds(const SceneObject& from, const SceneObject& to, const MadeObjects& original, MadeObjects& made) {
    for (size_t i = 0; i < from.Components().size() && i < to.Components().size(); ++i) {
        const auto id = original.ids.find(from.Components()[i]);
        if (id != original.ids.end()) made.ids[to.Components()[i]] = id->second;
    }
    for (int i = 0; i < from.ChildCount() && i < to.ChildCount(); ++i) CopyIds(*from.Child(i), *to.Child(i), original, made);
}

SceneObject* SceneReader::CopyTemplate(XmlElement element, std::string_view name, SceneObject* parent, int depth) {
    std::string reason;
    const MadeTemplate* used = UseTemplate(name, reason);
    // Checked with the template's totals before copying, so that nothing is made only to be thrown
    // away: with 60,000 objects so far a template of 50,000 is refused, and at depth 150 one of
    // depth 60.
    if (used && count_ + used->count > kMostObjects) reason = Concat("more than ", kMostObjects, " objects");
    if (used && depth + used->depth > kDeepest) reason = Concat("objects lie more than ", kDeepest, " deep in each other");
    if (!reason.empty()) {
        Problem(element, "use", reason);
        return nullptr;
    }
    count_ += used->count;
    const SceneObject& original = *used->objects.roots.front();
    SceneObject* copy = original.CopyOutside();
    if (!used->objects.ids.empty()) CopyIds(original, *copy, used->objects, made_);
    if (parent) copy->SetParent(parent);
    return copy;
}

// Goes by the attributes that are there, so a copy keeps the tag, layer or active state of its
// template where the element says nothing. A layer or active value that can't be read leaves the
// old one, too.
void SceneReader::SetOwn(XmlElement element, SceneObject* object) {
    for (XmlAttribute attribute = element.FirstAttribute(); attribute; attribute = attribute.Next()) {
        const std::string_view name = attribute.Name(), value = attribute.Value();
        if (name == "name") {
            object->SetName(std::string(value));
        } else if (name == "tag") {
            object->tag = value;
        } else if (name == "layer") {
            const auto layer = ParseInt(value);
            if (layer && *layer >= 0 && *layer < 32) {
                object->layer = *layer;
            } else {
                Problem(element, name, Concat("layer is \"", value, "\"; expected a whole number from 0 to 31"));
            }
        } else if (name == "active") {
            const auto active = ParseTruth(value);
            if (active) {
                object->SetActive(*active);
            } else {
                Problem(element, name, Concat("active is \"", value, "\"; expected true or false"));
            }
        }
    }
}

void SceneReader::MakeInside(XmlElement element, SceneObject* object, int depth) {
    SetOwn(element, object);
    // Noted before anything inside the object, so a parent's transform fields are read before
    // those of its children.
    changes_.push_back({element, object, nullptr, CurrentThemeVariant()});
    std::vector<Component*> changed;
    // Counted before the loop adds children: two new objects named B must become two, not one that
    // is changed twice.
    const int given = object->ChildCount();
    for (XmlElement child = element.Child(); child; child = child.Next()) {
        if (child.Name() == "object") {
            MakeChild(child, object, given, depth + 1);
            continue;
        }
        const ClassInfo* info = FindClass(child.Name());
        if (!info || !info->make) {
            Problem(child, {}, Concat("found <", child.Name(), ">; expected the class of a component or <object>"));
        } else if (!MayUse(*info)) {
            Problem(child, {}, Concat(info->name, " isn't open to content"));
        } else {
            MakeComponent(child, *info, object, changed);
        }
    }
    WarnOfTwins(element);
}

// The first `given` children came with the template.
void SceneReader::MakeChild(XmlElement element, SceneObject* parent, int given, int depth) {
    const std::string_view name = element.Attribute("name");
    // An element without a name, or with `use`, adds a new child. A match goes straight to
    // MakeInside: CopyTemplate has already counted this child, and the variant that MakeObject
    // would set is set here.
    for (int i = 0; i < given && !name.empty() && !element.Has("use"); ++i) {
        if (parent->Child(i)->Name() != name) continue;
        const OptionalVariant variant(element);
        return MakeInside(element, parent->Child(i), depth);
    }
    MakeObject(element, parent, depth);
}

void SceneReader::WarnOfTwins(XmlElement element) const {
    std::vector<std::pair<std::string_view, XmlElement>> names;
    for (XmlElement child = element.Child("object"); child; child = child.Next("object")) {
        if (child.Has("name")) names.emplace_back(child.Attribute("name"), child);
    }
    if (names.size() < 2) return;
    // Sorting puts equal names side by side, and a stable sort keeps them in file order, so the
    // later one is reported: B, A, B becomes A, B, B, and the warning gives the line of the last.
    std::ranges::stable_sort(names, {}, &std::pair<std::string_view, XmlElement>::first);
    for (size_t i = 1; i < names.size(); ++i) {
        if (names[i].first != names[i - 1].first) continue;
        LogWarning(source_.file, ":", document_.LineOf(names[i].second, "name"), ": a second object named ", names[i].first,
                   " beside the first; paths reach only that one");
    }
}

Component* SceneReader::FindChanged(XmlElement element, const ClassInfo& info, SceneObject* object,
                                    const std::vector<Component*>& changed) const {
    // An element that names the transform's class or a base of it, such as Transform for a
    // RectTransform, changes the transform that the object has.
    if (info.IsA(ClassOf<Transform>()) && object->transform->Info().IsA(info)) return object->transform;
    const std::string_view id = element.Attribute("id");
    for (Component* component : object->Components()) {
        // Only exactly this class counts, and what an earlier element has claimed is skipped, so a
        // second Lamp element goes to the second Lamp. Without an id the first free one is taken;
        // with the id b, a Lamp known as a is passed over.
        if (&component->Info() != &info || std::ranges::find(changed, component) != changed.end()) continue;
        const auto known = made_.ids.find(component);
        if (id.empty() || (known != made_.ids.end() && known->second == id)) return component;
    }
    return nullptr;
}

void SceneReader::MakeComponent(XmlElement element, const ClassInfo& info, SceneObject* object,
                                std::vector<Component*>& changed) {
    Component* component = FindChanged(element, info, object, changed);
    if (!component) component = object->AddComponent(info);
    // New components are listed too, or the next element of this class would change the one just
    // added.
    changed.push_back(component);
    if (const std::string_view id = element.Attribute("id"); !id.empty()) made_.ids[component] = id;
    if (const std::string_view enabled = element.Attribute("enabled"); !enabled.empty()) {
        const auto value = ParseTruth(enabled);
        if (value) {
            component->SetEnabled(*value);
        } else {
            Problem(element, "enabled", Concat("enabled is \"", enabled, "\"; expected true or false"));
        }
    }
    changes_.push_back({element, object, component, CurrentThemeVariant()});
}

void SceneReader::ReadFields(const Change& change) {
    const XmlElement element = change.element;
    Component* component = change.component ? change.component : change.object->transform;
    const ClassInfo& info = component->Info();
    bool any = false;
    for (XmlAttribute attribute = element.FirstAttribute(); attribute; attribute = attribute.Next()) {
        const std::string_view name = attribute.Name();
        if (change.component ? name == "id" || name == "enabled" : IsOwnAttribute(name)) continue;
        ReadAttribute(component, info, element, attribute, change.object);
        any = true;
    }
    // The children of an object's element are components and objects, which the first pass has
    // made; only in a component's element are they fields.
    if (change.component) {
        for (XmlElement child = element.Child(); child; child = child.Next()) {
            ReadChild(component, info, child, change.object);
            any = true;
        }
    }
    // The transform is told once, after its last field, and not at all if the element gave none.
    if (any && component == change.object->transform) component->OnFieldsChanged();
}

MadeObjects ReadObjects(const XmlDocument& document, const DataSource& source, const ReadSettings& settings) {
    return SceneReader(document, source).Read(settings);
}
