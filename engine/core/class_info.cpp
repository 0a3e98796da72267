/*
 * Keeps the registry of classes by name and answers what fields and methods each one has. A class
 * joins its base's lists with its own when they are first asked for, and only once, so all
 * AddField and AddMethod calls must come before that. Call then picks among the methods of a name
 * by how well they fit the argument. The registration helpers turn arguments into objects and
 * start routines.
 */
#include "engine/core/class_info.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/component.h"

// A local static exists from the first call on, so classes can be published during static
// initialization in any order.
static std::unordered_map<std::string_view, ClassInfo*>& Classes() {
    static std::unordered_map<std::string_view, ClassInfo*> classes;
    return classes;
}

void PublishClass(ClassInfo& info, std::string_view name) {
    // The map's key is a view of info.name: the name must be set first, and neither it nor the
    // ClassInfo may change or move later. If the name is taken, the first class keeps it.
    info.name = name;
    const auto [existing, isNew] = Classes().emplace(info.name, &info);
    if (!isNew && existing->second != &info) LogError("two classes are registered as ", name);
}

ClassInfo* FindClass(std::string_view name) {
    const auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : found->second;
}

const std::string& NameOfClass(const ClassInfo& info) { return info.name; }

std::vector<const ClassInfo*> AllClasses() {
    std::vector<const ClassInfo*> all;
    for (const auto& [name, info] : Classes()) all.push_back(info);
    std::ranges::sort(all, {}, &ClassInfo::name);
    return all;
}

// Gathers the lists of the classes it looks at, so it belongs after registration.
bool IsKnownMethod(const MethodName& name) {
    return std::ranges::any_of(Classes(), [&](const auto& entry) { return entry.second->HasMethod(name); });
}

void ClassInfo::Gather() const {
    gathered_ = true;
    if (base) {
        fields_ = base->Fields();
        methods_ = base->Methods();
    }
    // With a and b in the base and b and c here, the result is a, the new b, c.
    for (const Field& field : ownFields_) {  // a field registered again takes the place of the base's
        const auto same = std::ranges::find(fields_, field.name, &Field::name);
        if (same == fields_.end()) {
            fields_.push_back(field);
        } else {
            *same = field;
        }
    }
    // Methods are added without replacing any, so overloads of one name stay side by side for Call
    // to choose from.
    methods_.insert(methods_.end(), ownMethods_.begin(), ownMethods_.end());
}

const std::vector<Field>& ClassInfo::Fields() const {
    if (!gathered_) Gather();
    return fields_;
}

const std::vector<Method>& ClassInfo::Methods() const {
    if (!gathered_) Gather();
    return methods_;
}

const Field* ClassInfo::FindField(std::string_view fieldName) const {
    const auto found = std::ranges::find(Fields(), fieldName, &Field::name);
    return found == fields_.end() ? nullptr : &*found;
}

bool ClassInfo::HasMethod(const MethodName& name) const {
    // The hash rules out most names cheaply; comparing the text settles equal hashes.
    return std::ranges::any_of(Methods(), [&](const Method& m) { return m.hash == name.hash && m.name == name.text; });
}

bool ClassInfo::Call(void* object, const MethodName& name, const Argument& argument, bool asMessage) const {
    const Method* best = nullptr;
    int bestFit = 0;
    for (const Method& method : Methods()) {
        if (method.hash != name.hash || method.name != name.text || (!object && !method.isStatic)) continue;
        if (asMessage && !method.hearsMessages) continue;
        const int fit = method.fit(argument);
        // Base 2 and derived 2 runs the derived one, but base 3 and derived 2 runs the base's. A
        // fit of 0 never runs.
        if (fit && fit >= bestFit) {  // the derived class's own comes last and wins
            best = &method;
            bestFit = fit;
        }
    }
    if (!best) return false;
    best->run(object, argument);
    return true;
}

bool ClassInfo::IsA(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->base) {
        if (info == &other) return true;
    }
    return false;
}

// Each call gives a new number, starting at 0, so the caller has to keep its own.
int class_info::NextCastSlot() {
    static int next = 0;
    return next++;
}

// Resolves a literal from the object stored with it; other kinds, and paths that lead to no
// component, give null.
Component* registration::ComponentFrom(const Argument& argument) {
    if (argument.GetKind() == Argument::Kind::Component) return argument.GetComponent();
    if (argument.GetKind() != Argument::Kind::Literal) return nullptr;
    return dynamic_cast<Component*>(ResolveReference(argument.Object(), argument.Text()));
}

SceneObject* registration::ObjectFrom(const Argument& argument) {
    if (argument.GetKind() == Argument::Kind::Object) return argument.Object();
    if (argument.GetKind() != Argument::Kind::Literal) return nullptr;
    return dynamic_cast<SceneObject*>(ResolveReference(argument.Object(), argument.Text()));
}

void registration::StartNamed(Component* host, std::string_view name, Routine routine) {
    auto run = std::make_shared<RoutineRun>(std::move(routine), host);
    run->name = name;
    // Without an active host the run is released here and never resumed.
    if (!host || !host->object->IsActive() || host->IsDoomed()) return;
    // The host lists the run before its first step, and the local pointer keeps it alive should
    // that step remove it from the list.
    host->routines_.push_back(run);
    run->Resume(run);
}
