/*
 * Builds the description of a class from the items listed in a registration macro. Each item is a
 * callable that takes a ClassInfo&; a static Registrar publishes the class during static
 * initialization and then runs the items on it. A method is wrapped in two functions, fit and run,
 * which take an Argument in place of typed parameters. Behind them Parameter<P> scores and
 * converts that argument, so data can call a method without knowing its signature.
 */
#pragma once
#include "engine/core/class_info.h"
#include "engine/core/routine.h"

// Registration of a class, once, in its source file:
//
//   REGISTER_COMPONENT(DragPanel, FIELD(panel), METHOD(Close));
//
// FIELD(name)                  a public member
// METHOD_NAME(name)            a FIELD whose text, or each text of it, names a method that is called or a message
// PROPERTY(name, Get, Set)     a value behind a getter and a setter
// SHORTHAND(name, Get, Set)    the same for another way to write other fields: not copied, not saved
// METHOD(Name)                 a method with no or one parameter, or a static one
// OVERLOAD(Name, Type)         of several with one name the one with that parameter; OVERLOAD(Name) has none
// BASE(Class)                  takes over what the base class has registered
// ORDER(number)                sorts its callbacks among all classes; 0 unless told, lower first
// OPEN_TO_CONTENT              downloaded files may use the class
//
// REGISTER_RECORD does the same for plain records, which fields, lists and files hold.

namespace registration {

template <class Self>
struct Registrar {
    ClassInfo& info = ClassOf<Self>();

    template <class... Items>
    Registrar(std::string_view name, Items... items) {
        // The class is published before its items run, and the fold over the comma runs them from
        // left to right, as they are written.
        PublishClass(info, name);
        (items(info), ...);
    }
};

template <class Member>
struct MemberOf;
template <class Class, class Value>
struct MemberOf<Value Class::*> {
    using Type = Value;
};

// Where the member lies, counted from the object's start. Components come first among their base classes.
template <class Self, class Class, class Value>
std::ptrdiff_t OffsetOf(Value Class::*member) {
    // No Self is built here: the buffer only lends a start address, and the difference is the
    // member's distance from it. An inherited member is counted from the start of Self too: a base
    // at byte 8 with the member at its byte 4 gives 12.
    alignas(64) static char place[64];
    Self* self = reinterpret_cast<Self*>(place);
    return reinterpret_cast<char*>(&(self->*member)) - place;
}

template <class Self, class Class, class Value>
auto FieldItem(std::string_view name, Value Class::*member) {
    // The offset is worked out when the item is made; the type is looked up only when the
    // Registrar runs the item.
    return [name, offset = OffsetOf<Self>(member)](ClassInfo& info) { info.AddField({name, &TypeOf<Value>(), offset}); };
}

template <class Self, class Class, class Value>
auto MethodNameItem(std::string_view name, Value Class::*member) {
    return [name, offset = OffsetOf<Self>(member)](ClassInfo& info) {
        info.AddField({.name = name, .type = &TypeOf<Value>(), .offset = offset, .namesMethod = true});
    };
}

// A property has no place of its own in the object, so its offset is -1 and two functions move the
// value instead. Getter and setter are template arguments, which lets these functions capture
// nothing. The void pointer for the value must point to a constructed Value, the getter's return
// type without const and reference, because the first function assigns to it.
template <class Self, auto getter, auto setter, bool isShorthand = false>
auto PropertyItem(std::string_view name) {
    using Value = std::remove_cvref_t<std::invoke_result_t<decltype(getter), const Self&>>;
    return [name](ClassInfo& info) {
        info.AddField({name, &TypeOf<Value>(), -1,
                       [](const void* object, void* value) {
                           *static_cast<Value*>(value) = (static_cast<const Self*>(object)->*getter)();
                       },
                       [](void* object, const void* value) {
                           (static_cast<Self*>(object)->*setter)(*static_cast<const Value*>(value));
                       },
                       isShorthand});
    };
}

// How well an argument becomes a parameter of type P: 0 not at all, higher is better.
template <class P>
struct Parameter;

void StartNamed(Component* host, std::string_view name, Routine routine);

// A Routine is handed to StartNamed under the method's name, with the object as its host; any
// other result is dropped. The cast from void* relies on the Component lying at the object's
// start.
template <class Call>
void Run(void* object, std::string_view name, Call call) {
    if constexpr (std::is_same_v<decltype(call()), Routine>) {
        StartNamed(static_cast<Component*>(object), name, call());
    } else {
        call();
    }
}

template <class Self, auto method, class Result, class... Params>
Method MakeMethod(std::string_view name) {
    static_assert(sizeof...(Params) <= 1, "a method that data can reach has no or one parameter");
    Method info{name, MethodName::Hash(name)};
    info.fit = [](const Argument& argument) {
        if constexpr (sizeof...(Params) == 0) {
            // A method without a parameter accepts any argument but scores just 1 for one it would
            // ignore, so an overload that can use the argument comes out ahead. With no argument
            // it scores the full 10.
            return argument.GetKind() == Argument::Kind::None ? 10 : 1;
        } else {
            return Parameter<std::remove_cvref_t<Params>...>::Fit(argument);
        }
    };
    // Static, so that run can reach the name without capturing it. There is one for each
    // combination of class, method and signature, set by the first call.
    static std::string_view routineName = name;
    info.run = [](void* object, const Argument& argument) {
        (void)argument;
        // The lambda returns exactly what the method returns, so Run can tell a Routine from other
        // results at compile time.
        Run(object, routineName, [&] {
            if constexpr (std::is_member_function_pointer_v<decltype(method)>) {
                Self& self = *static_cast<Self*>(object);
                if constexpr (sizeof...(Params) == 0) {
                    return (self.*method)();
                } else {
                    return (self.*method)(Parameter<std::remove_cvref_t<Params>...>::Take(argument));
                }
            } else {
                if constexpr (sizeof...(Params) == 0) {
                    return method();
                } else {
                    return method(Parameter<std::remove_cvref_t<Params>...>::Take(argument));
                }
            }
        });
    };
    info.isStatic = !std::is_member_function_pointer_v<decltype(method)>;
    return info;
}

// The macros fill this as an aggregate of name and hearsMessages. When the Registrar calls it,
// overload resolution on the method pointer picks a Describe and so yields the result and
// parameter types. Class may be a base of Self where the method is inherited; the call still goes
// through Self.
template <class Self, auto method>
struct MethodItem {
    std::string_view name;
    bool hearsMessages = true;

    void operator()(ClassInfo& info) const {
        Method described = Describe(method);
        described.hearsMessages = hearsMessages;
        info.AddMethod(described);
    }

    template <class Result, class Class, class... Params>
    Method Describe(Result (Class::*)(Params...)) const {
        return MakeMethod<Self, method, Result, Params...>(name);
    }
    template <class Result, class Class, class... Params>
    Method Describe(Result (Class::*)(Params...) const) const {
        return MakeMethod<Self, method, Result, Params...>(name);
    }
    template <class Result, class... Params>
    Method Describe(Result (*)(Params...)) const {
        return MakeMethod<Self, method, Result, Params...>(name);
    }
};

// Picks one method among several of the same name: given &Self::Name, only the overload with
// exactly these parameters matches an Of. WithParameters<int> takes Set(int) and not Set(float),
// and an empty list takes the one without parameters.
template <class... Params>
struct WithParameters {
    template <class Result, class Class>
    static constexpr auto Of(Result (Class::*method)(Params...)) { return method; }
    template <class Result, class Class>
    static constexpr auto Of(Result (Class::*method)(Params...) const) { return method; }
    template <class Result>
    static constexpr auto Of(Result (*method)(Params...)) { return method; }
};

inline auto OrderItem(int order) {
    return [order](ClassInfo& info) { info.order = order; };
}
template <class Base>
auto BaseItem() {
    // Stores just the address of the base's ClassInfo and reads nothing from it, so this step
    // doesn't depend on which source file is initialized first.
    return [](ClassInfo& info) { info.base = &ClassOf<Base>(); };
}
inline void OpenToContent(ClassInfo& info) { info.openToContent = true; }

}  // namespace registration

// "Play", "Stop" or "SetColor" sent to an object are the product's messages, not orders to the engine's components on it.
#ifdef ENGINE_MODULE
#define REGISTERS_RECEIVERS false
#else
#define REGISTERS_RECEIVERS true
#endif

// The item macros refer to Self, which REGISTER_CLASS_AS declares inside its struct, so they
// belong among its arguments.
#define FIELD(member) registration::FieldItem<Self>(#member, &Self::member)
#define METHOD_NAME(member) registration::MethodNameItem<Self>(#member, &Self::member)
#define PROPERTY(name, Getter, Setter) registration::PropertyItem<Self, &Self::Getter, &Self::Setter>(#name)
#define SHORTHAND(name, Getter, Setter) registration::PropertyItem<Self, &Self::Getter, &Self::Setter, true>(#name)
#define METHOD(Name) registration::MethodItem<Self, &Self::Name>{#Name, REGISTERS_RECEIVERS}
// The variable arguments keep a type with a comma whole, such as std::map<int, int>, and let
// OVERLOAD(Name) become WithParameters<>.
#define OVERLOAD(Name, ...) registration::MethodItem<Self, registration::WithParameters<__VA_ARGS__>::Of(&Self::Name)>{#Name, REGISTERS_RECEIVERS}
#define BASE(Class) registration::BaseItem<Class>()
#define ORDER(number) registration::OrderItem(number)
#define OPEN_TO_CONTENT registration::OpenToContent

// Two steps are needed because ## keeps its operands from being expanded: joined directly, the
// name would be registration__LINE__ instead of, say, registration42.
#define REGISTRATION_JOIN2(a, b) a##b
#define REGISTRATION_JOIN(a, b) REGISTRATION_JOIN2(a, b)
#define REGISTER_CLASS_AS(Class, name, ...)                                                      \
    static const struct { /* without a name: the same one in two files would count as one */     \
        using Self = Class;                                                                      \
        registration::Registrar<Self> registrar{name __VA_OPT__(, ) __VA_ARGS__};                \
    } REGISTRATION_JOIN(registration, __LINE__)

// The registered name is the text as written, so a qualified class name keeps its qualifier;
// REGISTER_CLASS_AS takes a different name.
#define REGISTER_COMPONENT(Class, ...) REGISTER_CLASS_AS(Class, #Class __VA_OPT__(, ) __VA_ARGS__)
#define REGISTER_RECORD(Class, ...) REGISTER_CLASS_AS(Class, #Class __VA_OPT__(, ) __VA_ARGS__)

// ---- parameters ----

namespace registration {

Component* ComponentFrom(const Argument& argument);  // what a literal path names, too
SceneObject* ObjectFrom(const Argument& argument);

// Fit scores an argument and Take converts it. Take doesn't report a failure: a pointer comes out
// null, and other types may come out as their default. Whoever calls has to go by Fit first.
template <class P>
struct Parameter {
    static int Fit(const Argument& a) {
        using Kind = Argument::Kind;
        if constexpr (std::is_pointer_v<P>) {
            using Target = std::remove_const_t<std::remove_pointer_t<P>>;
            if (Take(a)) return 10;
            // Reached when the lookup found nothing. An empty reference of the right kind still
            // fits and passes null, but a live component of another class scores 0.
            if constexpr (std::is_same_v<Target, SceneObject>) return a.GetKind() == Kind::Object ? 10 : 0;
            return a.GetKind() == Kind::Component && !a.GetComponent() ? 10 : 0;
        } else {
            if (a.Other<P>()) return 10;
            if (a.GetKind() == Kind::Literal) {
                // A literal is scored by really parsing it into a value that is then thrown away.
                // Where several types can read the same text, one that is neither Number nor Text
                // wins with 9, a Number gets 8 and a Text 2, so text is the last resort.
                P value{};
                // whole numbers before fractions before texts
                const bool fits = TypeOf<P>().FromText(&value, a.Text(), a.Object());
                const auto kind = TypeOf<P>().kind;
                if (!fits) return 0;
                return kind == ValueType::Kind::Text ? 2 : kind == ValueType::Kind::Number ? 8 : 9;
            }
            return FitPlain(a);
        }
    }

    static P Take(const Argument& a) {
        using Kind = Argument::Kind;
        if constexpr (std::is_pointer_v<P>) {
            using Target = std::remove_const_t<std::remove_pointer_t<P>>;
            if constexpr (std::is_same_v<Target, SceneObject>) {
                return ObjectFrom(a);
            } else {
                // The dynamic cast also reaches an interface that the component implements beside
                // Component, and gives null where the component is of another class.
                return dynamic_cast<P>(ComponentFrom(a));
            }
        } else {
            if (const P* record = a.Other<P>()) return *record;
            P value{};
            if (a.GetKind() == Kind::Literal) {
                // The result isn't checked here, since Fit has already given 0 to a text that
                // can't be read.
                TypeOf<P>().FromText(&value, a.Text(), a.Object());
                return value;
            }
            return TakePlain(a, std::move(value));
        }
    }

private:
    // Scores arguments that are neither records of type P nor literals. An exact kind gives 10. An
    // Integer fits a floating-point parameter with 9, so 3 prefers an int overload to a float one,
    // while a Number never fits a whole-number parameter. Numbers fit texts with 3, behind every
    // numeric match.
    static int FitPlain(const Argument& a) {
        using Kind = Argument::Kind;
        const Kind kind = a.GetKind();
        if constexpr (std::is_same_v<P, bool>) {
            return kind == Kind::Truth ? 10 : 0;
        } else if constexpr (std::is_integral_v<P> || std::is_enum_v<P>) {
            return kind == Kind::Integer ? 10 : 0;
        } else if constexpr (std::is_floating_point_v<P>) {
            return kind == Kind::Number ? 10 : kind == Kind::Integer ? 9 : 0;
        } else if constexpr (std::is_same_v<P, std::string> || std::is_same_v<P, std::string_view>) {
            return kind == Kind::Text ? 10 : kind == Kind::Number || kind == Kind::Integer ? 3 : 0;
        } else if constexpr (std::is_same_v<P, Vec2>) {
            return kind == Kind::Vector2 ? 10 : 0;
        } else if constexpr (std::is_same_v<P, Vec3>) {
            return kind == Kind::Vector3 ? 10 : 0;
        } else if constexpr (std::is_same_v<P, Color>) {
            return kind == Kind::Color ? 10 : 0;
        } else if constexpr (requires(P p) { p.Get(); }) {  // Ref<T>
            // The class isn't compared here, so a component of another class fits as well and
            // arrives as an empty Ref.
            return kind == Kind::Object || kind == Kind::Component ? 10 : 0;
        } else {
            return 0;
        }
    }

    static P TakePlain(const Argument& a, P value) {
        if constexpr (std::is_same_v<P, bool>) {
            return a.Truth();
        } else if constexpr (std::is_integral_v<P> || std::is_enum_v<P>) {
            return P(a.Integer());
        } else if constexpr (std::is_floating_point_v<P>) {
            return a.GetKind() == Argument::Kind::Integer ? P(a.Integer()) : P(a.Number());
        } else if constexpr (std::is_same_v<P, std::string>) {
            // Numbers have to be written out here, because Fit lets them through to a text
            // parameter.
            if (a.GetKind() == Argument::Kind::Number) return FormatNumber(a.Number());
            if (a.GetKind() == Argument::Kind::Integer) return Concat(a.Integer());
            return std::string(a.Text());
        } else if constexpr (std::is_same_v<P, Vec2>) {
            return Vec2(a.Vector());
        } else if constexpr (std::is_same_v<P, Vec3>) {
            return Vec3(a.Vector());
        } else if constexpr (std::is_same_v<P, Color>) {
            return {a.Vector().x, a.Vector().y, a.Vector().z, a.Vector().w};
        } else if constexpr (requires(P p) { p.Get(); }) {
            using Target = std::remove_pointer_t<decltype(value.Get())>;
            // A Ref borrows the conversion of the plain pointer, its class check included, and
            // then wraps the result.
            return P(Parameter<Target*>::Take(a));
        } else {
            return value;
        }
    }
};

}  // namespace registration
