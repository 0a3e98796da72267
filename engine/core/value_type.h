/*
 * Describes C++ types at run time, so that code holding an untyped pointer to a field can read,
 * write, copy and animate it. TypeOf<T>() hands out the one description of T, which Pick chooses
 * at compile time. Basic supplies assignment, creation and deletion, and the classes on top of it
 * add the conversion to and from text. Lists, records and events offer their parts through
 * Element(), Record() and AsEvent() instead. Descriptions hold no field values, so one object
 * serves all fields of its type. Pointers passed in must point to the very type described, since a
 * void pointer cannot be checked.
 */
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/callback.h"
#include "engine/core/text.h"
#include "engine/math/rotation.h"
#include "engine/math/shapes.h"

class ClassInfo;
template <class T>
ClassInfo& ClassOf();

// How a field of one C++ type is read, written, copied and animated. One object for each type.
class ValueType {
public:
    // Says how a value is to be treated, not its exact type: Text covers plain and optional
    // strings, and Vector covers rotations as well as rows of floats.
    enum class Kind { Truth, Integer, Number, Text, Choice, Vector, Color, Reference, Asset, List, Record, Event };

    explicit ValueType(Kind kind, size_t size) : kind(kind), size(size) {}
    virtual ~ValueType() = default;

    const Kind kind;
    const size_t size;

    virtual std::string Name() const = 0;  // for messages to authors: "number", "reference to Button"

    // False where the text is no such value; the old one then stays. `from` is where reference paths start.
    virtual bool FromText(void*, std::string_view, SceneObject* /*from*/) const { return false; }
    virtual std::string ToText(const void*) const { return {}; }
    // What is wrong with a text that is no such value.
    virtual std::string Complaint(std::string_view, SceneObject* /*from*/) const { return "expected " + Name(); }

    // References to what is being copied in the same go point into the copy.
    virtual void Copy(void* to, const void* from) const = 0;
    // The caller owns the result and gives it back to Delete() of the same description, which
    // knows the type to destroy.
    virtual void* Make() const = 0;
    virtual void Delete(void* value) const = 0;

    // Lists. An element's address holds until the list's size changes.
    virtual const ValueType* Element() const { return nullptr; }
    // Count, Resize and At keep these defaults outside List, so a type whose Element() is null
    // looks like an empty list.
    virtual size_t Count(const void*) const { return 0; }
    virtual void Resize(void*, size_t) const {}
    virtual void* At(void*, size_t) const { return nullptr; }

    virtual bool IsSet(const void*) const { return true; }  // false for an optional value that isn't there
    virtual const ClassInfo* Record() const { return nullptr; }
    virtual const std::type_info* AssetKind() const { return nullptr; }
    virtual EventBase* AsEvent(void*) const { return nullptr; }

    // Numbers that a curve can write: x, y, z, w or r, g, b, a.
    virtual int Channels() const { return 0; }
    // The index must lie from 0 to Channels() - 1; for vectors and colours it goes straight into
    // memory.
    virtual float Channel(const void*, int) const { return 0; }
    virtual void SetChannel(void*, int, float) const {}
};

template <class T>
const ValueType& TypeOf();

// The names of an enumeration's values, in order of their numbers from 0. Stand beside the enumeration:
// ENUM_NAMES(WrapMode, Once, Loop, PingPong)
#define ENUM_NAMES(Type, ...) \
    inline std::string_view EnumNames(const Type*) { return #__VA_ARGS__; }

// Helpers behind the types below.
int FindEnumName(std::string_view names, std::string_view name);  // -1 where there is none
std::string EnumName(std::string_view names, int value);
bool ReadFloats(std::string_view text, float* values, int count);  // separated by blanks; one alone fills all
std::string WriteFloats(const float* values, int count);
SceneObject* ResolvePath(SceneObject* from, std::string_view path);
Tracked* CopyOf(Tracked* original);  // its copy while a copy is being made, else itself
Tracked* ResolveReference(SceneObject* from, std::string_view text);
std::string ReferencePath(const Tracked* target);
const std::string& NameOfClass(const ClassInfo& info);

namespace value_types {

// Carries out what plain C++ operators can do for T. Types whose parts need more than assignment,
// such as references, override Copy().
template <class T, class Base = ValueType>
class Basic : public Base {
public:
    explicit Basic(ValueType::Kind kind) : Base(kind, sizeof(T)) {}
    void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
    // The braces start plain numbers at 0 and flags at false; without them they would be
    // undefined.
    void* Make() const override { return new T{}; }
    void Delete(void* value) const override { delete static_cast<T*>(value); }
};

template <class T>
class Truth final : public Basic<T> {
public:
    Truth() : Basic<T>(ValueType::Kind::Truth) {}
    std::string Name() const override { return "truth value"; }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        const auto read = ParseTruth(text);
        if (read) *static_cast<T*>(value) = *read;
        return read.has_value();
    }
    std::string ToText(const void* value) const override { return *static_cast<const T*>(value) ? "true" : "false"; }
    int Channels() const override { return 1; }
    float Channel(const void* value, int) const override { return *static_cast<const T*>(value); }
    // A curve writes fractions, and a half or more counts as true: 0.49 gives false, 0.5 gives
    // true.
    void SetChannel(void* value, int, float to) const override { *static_cast<T*>(value) = to >= 0.5f; }
};

template <class T>
class Number final : public Basic<T> {
public:
    Number() : Basic<T>(std::is_integral_v<T> ? ValueType::Kind::Integer : ValueType::Kind::Number) {}
    std::string Name() const override { return std::is_integral_v<T> ? "whole number" : "number"; }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        if constexpr (std::is_integral_v<T>) {
            return Set(value, ParseInt(text));
        } else {
            // Read as double, so that a double field keeps digits that a float would lose; the
            // cast in Set() narrows it for a float.
            return Set(value, ParseDouble(text));
        }
    }
    std::string ToText(const void* value) const override { return Concat(*static_cast<const T*>(value)); }
    int Channels() const override { return 1; }
    float Channel(const void* value, int) const override { return float(*static_cast<const T*>(value)); }
    // For whole numbers the cast drops the fraction towards zero, so a curve at 2.9 writes 2.
    void SetChannel(void* value, int, float to) const override { *static_cast<T*>(value) = T(to); }

private:
    template <class Read>
    static bool Set(void* value, Read read) {
        if (read) *static_cast<T*>(value) = T(*read);
        return read.has_value();
    }
};

class Text final : public Basic<std::string> {
public:
    Text() : Basic(Kind::Text) {}
    std::string Name() const override { return "text"; }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        *static_cast<std::string*>(value) = text;
        return true;
    }
    std::string ToText(const void* value) const override { return *static_cast<const std::string*>(value); }
};

// Keeps a text that is empty apart from one that is not there. ToText() gives an empty string for
// both, so IsSet() has to be asked to tell them apart.
class OptionalText final : public Basic<std::optional<std::string>> {
public:
    OptionalText() : Basic(Kind::Text) {}
    std::string Name() const override { return "text"; }
    bool IsSet(const void* value) const override { return static_cast<const std::optional<std::string>*>(value)->has_value(); }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        *static_cast<std::optional<std::string>*>(value) = text;
        return true;
    }
    std::string ToText(const void* value) const override {
        return static_cast<const std::optional<std::string>*>(value)->value_or("");
    }
};

template <class T>
class Choice final : public Basic<T> {
public:
    Choice() : Basic<T>(ValueType::Kind::Choice) {}
    std::string Name() const override { return "one of " + std::string(Names()); }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        // Names come first, digits second. With the names Once, Loop, PingPong, "loop" gives 1;
        // "7" matches no name and gives 7, which EnumName() writes back as "7"; "-1" is refused.
        int index = FindEnumName(Names(), text);
        if (const auto number = ParseInt(text); index < 0 && number) index = *number;
        if (index < 0) return false;
        *static_cast<T*>(value) = T(index);
        return true;
    }
    std::string ToText(const void* value) const override { return EnumName(Names(), int(*static_cast<const T*>(value))); }

private:
    static std::string_view Names() {
        // An enumeration without ENUM_NAMES still compiles here: its names are empty, and its
        // values are read and written as numbers.
        if constexpr (requires { EnumNames(static_cast<const T*>(nullptr)); }) {
            return EnumNames(static_cast<const T*>(nullptr));
        } else {
            return {};
        }
    }
};

// Vec2 to Vec4 and Rect: numbers side by side in memory.
template <class T, int count>
class Floats final : public Basic<T> {
public:
    Floats() : Basic<T>(ValueType::Kind::Vector) {}
    std::string Name() const override { return Concat(count, " numbers"); }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        // T is read as an array, so it has to consist of just these floats; a single number fills
        // them all.
        return ReadFloats(text, static_cast<float*>(value), count);
    }
    std::string ToText(const void* value) const override { return WriteFloats(static_cast<const float*>(value), count); }
    int Channels() const override { return count; }
    float Channel(const void* value, int i) const override { return static_cast<const float*>(value)[i]; }
    void SetChannel(void* value, int i, float to) const override { static_cast<float*>(value)[i] = to; }
};

// Written as three Euler degrees; curves write those too.
class Rotation final : public Basic<Quat> {
public:
    Rotation() : Basic(Kind::Vector) {}
    std::string Name() const override { return "3 angles"; }
    bool FromText(void* value, std::string_view text, SceneObject*) const override;
    std::string ToText(const void* value) const override;
};

class ColorValue final : public Basic<::Color> {
public:
    ColorValue() : Basic(Kind::Color) {}
    std::string Name() const override { return "colour"; }
    bool FromText(void* value, std::string_view text, SceneObject*) const override;
    std::string ToText(const void* value) const override { return FormatColor(*static_cast<const ::Color*>(value)); }
    int Channels() const override { return 4; }
    float Channel(const void* value, int i) const override { return static_cast<const float*>(value)[i]; }
    void SetChannel(void* value, int i, float to) const override { static_cast<float*>(value)[i] = to; }
};

// The target is held as a T, but resolving, copying and writing paths work on Tracked, so the
// pointer is converted on the way in and out.
template <class T>
class Reference final : public Basic<Ref<T>> {
public:
    Reference() : Basic<Ref<T>>(ValueType::Kind::Reference) {}
    std::string Name() const override {
        const std::string& target = NameOfClass(ClassOf<T>());
        return target.empty() ? "reference" : "reference to " + target;
    }
    bool FromText(void* value, std::string_view text, SceneObject* from) const override {
        Tracked* target = ResolveReference(from, text);
        T* fitting = Cast(target);
        // A blank text clears the reference. Any other text has to lead to something that fits T,
        // or the old target stays.
        if (!fitting && !Trim(text).empty()) return false;
        *static_cast<Ref<T>*>(value) = fitting;
        return true;
    }
    std::string ToText(const void* value) const override {
        return ReferencePath(TrackedOf(static_cast<const Ref<T>*>(value)->Get()));
    }
    void Copy(void* to, const void* from) const override {
        // Plain assignment would leave a copied object referring to parts of the original.
        Tracked* target = TrackedOf(static_cast<const Ref<T>*>(from)->Get());
        *static_cast<Ref<T>*>(to) = target ? Cast(CopyOf(target)) : nullptr;
    }

private:
    static Tracked* TrackedOf(T* target) {
        // T can be an interface that knows nothing of Tracked; a dynamic cast then crosses over to
        // the Tracked side of the same object, or gives null if it has none.
        if constexpr (std::is_base_of_v<Tracked, T>) {
            return target;
        } else {
            return dynamic_cast<Tracked*>(target);
        }
    }
    // Whoever refers to a component may name just its object.
    static T* Cast(Tracked* target);
};

template <class T>
class SharedAsset final : public Basic<std::shared_ptr<T>> {
public:
    SharedAsset() : Basic<std::shared_ptr<T>>(ValueType::Kind::Asset) {}
    std::string Name() const override { return "name of a resource"; }
    const std::type_info* AssetKind() const override { return &typeid(T); }
    bool FromText(void* value, std::string_view text, SceneObject*) const override {
        auto& asset = *static_cast<std::shared_ptr<T>*>(value);
        // Blank text is a valid value here and means no asset, the way ToText() writes one.
        if (Trim(text).empty()) {
            asset = nullptr;
            return true;
        }
        auto found = FindAsset<T>(text);
        if (found) asset = std::move(found);
        return asset && asset->IsLoaded();
    }
    std::string ToText(const void* value) const override {
        const auto& asset = *static_cast<const std::shared_ptr<T>*>(value);
        return asset ? asset->name : std::string();
    }
};

// Has no text form of its own: FromText() stays at the refusal of the base, and a list can be
// filled with Resize() and then element by element through At() and Element().
template <class T>
class List final : public Basic<std::vector<T>> {
public:
    List() : Basic<std::vector<T>>(ValueType::Kind::List) {}
    std::string Name() const override { return "list of " + TypeOf<T>().Name(); }
    void Copy(void* to, const void* from) const override {
        auto& target = *static_cast<std::vector<T>*>(to);
        const auto& source = *static_cast<const std::vector<T>*>(from);
        target.resize(source.size());
        // Elements are copied by their own type, since assigning the whole vector would not
        // redirect references.
        for (size_t i = 0; i < source.size(); ++i) TypeOf<T>().Copy(&target[i], &source[i]);
    }
    const ValueType* Element() const override { return &TypeOf<T>(); }
    size_t Count(const void* list) const override { return static_cast<const std::vector<T>*>(list)->size(); }
    void Resize(void* list, size_t size) const override { static_cast<std::vector<T>*>(list)->resize(size); }
    // The index must be below Count(). T cannot be bool, as std::vector<bool> packs bits and has
    // no elements to take the address of.
    void* At(void* list, size_t i) const override { return &(*static_cast<std::vector<T>*>(list))[i]; }
};

void CopyRecord(const ClassInfo& info, void* to, const void* from);

template <class T>
class RecordValue final : public Basic<T> {
public:
    RecordValue() : Basic<T>(ValueType::Kind::Record) {}
    std::string Name() const override { return "record"; }
    const ClassInfo* Record() const override { return &ClassOf<T>(); }
    void Copy(void* to, const void* from) const override {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
        // The assignment above brings over members that are not registered as fields; this second
        // pass copies the fields again by their own types, which redirects references.
        CopyRecord(ClassOf<T>(), to, from);
    }
};

bool BindFromText(EventBase& event, std::string_view text, SceneObject* from);
std::string BoundToText(const EventBase& event);
void CopyBound(EventBase& to, const EventBase& from);

template <class T>
class EventValue final : public Basic<T> {
public:
    EventValue() : Basic<T>(ValueType::Kind::Event) {}
    std::string Name() const override { return "methods to call"; }
    // The cast goes through T first, because the EventBase part need not sit at the start of T.
    EventBase* AsEvent(void* value) const override { return static_cast<T*>(value); }
    bool FromText(void* value, std::string_view text, SceneObject* from) const override {
        return BindFromText(*static_cast<T*>(value), text, from);
    }
    std::string ToText(const void* value) const override { return BoundToText(*static_cast<const T*>(value)); }
    void Copy(void* to, const void* from) const override { CopyBound(*static_cast<T*>(to), *static_cast<const T*>(from)); }
};

// Picks the description that fits T.
template <class T>
struct Pick {
    // The order matters: bool is arithmetic as well and would otherwise become a Number. What fits
    // no test is taken for a record, so such a T needs a ClassOf<T>().
    static auto Make() {
        if constexpr (std::is_same_v<T, bool>) {
            return Truth<T>();
        } else if constexpr (std::is_arithmetic_v<T>) {
            return Number<T>();
        } else if constexpr (std::is_enum_v<T>) {
            return Choice<T>();
        } else if constexpr (std::is_base_of_v<EventBase, T>) {
            return EventValue<T>();
        } else {
            return RecordValue<T>();
        }
    }
};
// These types are matched before the tests in Pick are reached; without them a string or vector
// would end up as a record.
template <> struct Pick<std::string> { static Text Make() { return {}; } };
template <> struct Pick<std::optional<std::string>> { static OptionalText Make() { return {}; } };
template <> struct Pick<Vec2> { static Floats<Vec2, 2> Make() { return {}; } };
template <> struct Pick<Vec3> { static Floats<Vec3, 3> Make() { return {}; } };
template <> struct Pick<Vec4> { static Floats<Vec4, 4> Make() { return {}; } };
template <> struct Pick<Rect> { static Floats<Rect, 4> Make() { return {}; } };
template <> struct Pick<Quat> { static Rotation Make() { return {}; } };
template <> struct Pick<::Color> { static ColorValue Make() { return {}; } };
template <class T> struct Pick<Ref<T>> { static Reference<T> Make() { return {}; } };
template <class T> struct Pick<std::shared_ptr<T>> { static SharedAsset<T> Make() { return {}; } };
template <class T> struct Pick<std::vector<T>> { static List<T> Make() { return {}; } };

}  // namespace value_types

// Built at the first call, so it works while other statics are still being set up, as in the
// registration of Transform. No constructor here asks for another TypeOf, so a record may hold a
// list of its own kind.
template <class T>
const ValueType& TypeOf() {
    static const auto type = value_types::Pick<T>::Make();
    return type;
}
