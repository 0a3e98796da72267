/*
 * Carries one value from the sender of a message or event to the method that takes it, without
 * allocating. The constructor chosen by the value's type sets kind_ and fills what belongs to that
 * kind; the rest stays at its defaults. The getters hand back their field whatever the kind is, so
 * a reader has to look at GetKind first. Texts, records and objects are held by view or pointer,
 * so what they point at must outlive the Argument.
 */
#pragma once
#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/math/color.h"
#include "engine/math/vector.h"

class Component;
class SceneObject;
template <class T>
class Ref;

// The one value that a message or a bound event may carry: a view that lives as long as the call.
class Argument {
public:
    enum class Kind { None, Truth, Integer, Number, Text, Literal, Vector2, Vector3, Color, Object, Component, Other };

    Argument() = default;
    template <std::same_as<bool> Bool>  // pointers are no truth values
    Argument(Bool value) : kind_(Kind::Truth), truth_(value) {}
    Argument(float value) : kind_(Kind::Number), number_(value) {}
    Argument(double value) : Argument(float(value)) {}
    // Enums and integers of other sizes all become int, so a value has to fit its range.
    template <class T>
        requires((std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>)
    Argument(T value) : kind_(Kind::Integer), integer_(int(value)) {}
    Argument(const char* value) : kind_(Kind::Text), text_(value) {}
    Argument(std::string_view value) : kind_(Kind::Text), text_(value) {}
    Argument(const std::string& value) : kind_(Kind::Text), text_(value) {}
    // The vector kinds and colors share vector_: a Vec2 of 3 and 4 is kept as 3, 4, 0, 0.
    Argument(Vec2 value) : kind_(Kind::Vector2), vector_(value, 0, 0) {}
    Argument(Vec3 value) : kind_(Kind::Vector3), vector_(value, 0) {}
    Argument(::Color value) : kind_(Kind::Color), vector_(value.AsVector()) {}
    Argument(SceneObject* value) : kind_(Kind::Object), object_(value) {}
    // T must be fully defined here, as the pointer is converted to its Component base.
    template <class T>
        requires std::is_base_of_v<::Component, T>
    Argument(T* value) : kind_(Kind::Component), component_(value) {}
    template <class T>
    Argument(const Ref<T>& value) : Argument(value.Get()) {}

    // Any other record is handed on by reference: all receivers see the same one.
    template <class T>
        requires(std::is_class_v<T> && !std::is_convertible_v<const T&, std::string_view>)
    Argument(const T& record) : kind_(Kind::Other), type_(&typeid(T)), other_(&record) {}

    // A text from a file that becomes what the method asks for: "3", "true", "#FF0000", "Panel/Title".
    static Argument Literal(std::string_view text, SceneObject* from) {
        Argument argument(text);
        argument.kind_ = Kind::Literal;
        // For a literal, object_ is no value but the place where a path in the text starts.
        argument.object_ = from;
        return argument;
    }

    Kind GetKind() const { return kind_; }
    bool Truth() const { return truth_; }
    int Integer() const { return integer_; }
    float Number() const { return number_; }
    std::string_view Text() const { return text_; }
    Vec4 Vector() const { return vector_; }
    SceneObject* Object() const { return object_; }
    ::Component* GetComponent() const { return component_; }
    template <class T>
    const T* Other() const {
        // The kind is tested first because type_ is null for the others. The type must match
        // exactly: asking for a base class of the record gives null.
        return kind_ == Kind::Other && *type_ == typeid(T) ? static_cast<const T*>(other_) : nullptr;
    }

private:
    Kind kind_ = Kind::None;
    bool truth_ = false;
    int integer_ = 0;
    float number_ = 0;
    Vec4 vector_{0};
    std::string_view text_;
    SceneObject* object_ = nullptr;
    ::Component* component_ = nullptr;
    const std::type_info* type_ = nullptr;
    const void* other_ = nullptr;
};
