#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/argument.h"
#include "engine/core/value_type.h"

class Component;
class Routine;

// A name with its hash, made once: messages find their methods by it.
struct MethodName {
    std::string_view text;
    unsigned hash;

    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    constexpr MethodName(const Text& name) : text(name), hash(Hash(text)) {}

    static constexpr unsigned Hash(std::string_view text) {
        unsigned hash = 2166136261u;
        for (char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
        return hash;
    }
};

// A registered field: plain data at an offset, or a getter and a setter.
struct Field {
    std::string_view name;
    const ValueType* type = nullptr;
    std::ptrdiff_t offset = -1;
    void (*get)(const void* object, void* value) = nullptr;
    void (*set)(void* object, const void* value) = nullptr;
    bool isShorthand = false;  // another way to write other fields: not copied, not saved
    bool namesMethod = false;  // its text is sent as a message or called: checks of data look whether it exists

    // Calls `visit(address of the value)`. Getters and setters work on a copy, written back if `write`.
    template <class Visit>
    auto Reach(void* object, bool write, Visit visit) const {
        if (!get) return visit(static_cast<char*>(object) + offset);
        void* value = type->Make();
        get(object, value);
        const auto result = visit(value);
        if (write) set(object, value);
        type->Delete(value);
        return result;
    }
};

struct Method {
    std::string_view name;
    unsigned hash = 0;
    int (*fit)(const Argument&) = nullptr;  // 0: the argument can't be taken; the best one of a name runs
    void (*run)(void* object, const Argument&) = nullptr;
    bool isStatic = false;
    bool hearsMessages = true;  // engine classes answer bound events, clips and delayed calls only
};

// What data can reach of a class or a record: the only way to it by name.
class ClassInfo {
public:
    std::string name;
    const std::type_info* type = nullptr;
    int order = 0;                // sorts all callbacks; lower numbers run first
    bool openToContent = false;   // downloaded files may use it
    ClassInfo* base = nullptr;
    Component* (*make)() = nullptr;
    const ClassInfo* place = nullptr;  // the kind of transform it stands on; none: any
    unsigned hooks = 0;           // which callbacks the class has

    // Those of the base class come first.
    const std::vector<Field>& Fields() const;
    const std::vector<Method>& Methods() const;
    const Field* FindField(std::string_view name) const;

    // Runs the method of that name that fits the argument best; false where there is none.
    bool Call(void* object, const MethodName& name, const Argument& argument, bool asMessage = false) const;
    bool HasMethod(const MethodName& name) const;

    bool IsA(const ClassInfo& other) const;

    void AddField(Field field) { ownFields_.push_back(field); }
    void AddMethod(Method method) { ownMethods_.push_back(method); }

    static constexpr std::ptrdiff_t kUnknown = -1, kNoCast = -2;
    std::vector<std::ptrdiff_t>& Casts() const { return casts_; }

private:
    void Gather() const;

    std::vector<Field> ownFields_;
    std::vector<Method> ownMethods_;
    mutable bool gathered_ = false;
    mutable std::vector<Field> fields_;
    mutable std::vector<Method> methods_;
    mutable std::vector<std::ptrdiff_t> casts_;
};

ClassInfo* FindClass(std::string_view name);
std::vector<const ClassInfo*> AllClasses();
bool IsKnownMethod(const MethodName& name);  // of any class: for checks of data
void PublishClass(ClassInfo& info, std::string_view name);

template <class T>
ClassInfo& ClassOf();

namespace class_info {

enum Hook : unsigned { kStart = 1, kFixedStep = 2, kUpdate = 4, kLateUpdate = 8 };

// A hook that T doesn't override is still a member of Component itself.
template <class T>
unsigned HooksOf() {
    using Plain = void (Component::*)();
    unsigned hooks = 0;
    if constexpr (!std::is_same_v<decltype(&T::OnStart), Plain>) hooks |= kStart;
    if constexpr (!std::is_same_v<decltype(&T::OnFixedStep), Plain>) hooks |= kFixedStep;
    if constexpr (!std::is_same_v<decltype(&T::OnUpdate), Plain>) hooks |= kUpdate;
    if constexpr (!std::is_same_v<decltype(&T::OnLateUpdate), Plain>) hooks |= kLateUpdate;
    return hooks;
}

template <class T>
ClassInfo MakeInfo() {
    ClassInfo info;
    info.type = &typeid(T);
    if constexpr (std::is_base_of_v<Component, T>) {
        info.hooks = HooksOf<T>();
        if constexpr (std::is_default_constructible_v<T>) info.make = []() -> Component* { return new T; };
        if constexpr (requires { typename T::Place; }) info.place = &ClassOf<typename T::Place>();
    }
    return info;
}

}  // namespace class_info

template <class T>
ClassInfo& ClassOf() {
    static ClassInfo info = class_info::MakeInfo<T>();
    return info;
}
