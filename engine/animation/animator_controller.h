#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animation_clip.h"

// Parameters steer the transitions. A trigger is a truth value that the transition it causes sets back.
enum class ParameterKind { Number, Integer, Truth, Trigger };
ENUM_NAMES(ParameterKind, Number, Integer, Truth, Trigger)

struct AnimatorParameter {
    std::string name;
    ParameterKind kind = ParameterKind::Number;
    float value = 0;  // at the beginning
};

// When an animator goes to another state by itself.
struct AnimatorTransition {
    // "CircuitOn", "!CircuitOn", "speed > 0.5", several joined by "and". Operators: > < = !=
    struct Condition {
        int parameter = -1;
        enum class Test { Greater, Less, Equal, Unequal } test = Test::Unequal;
        float value = 0;
    };

    std::string to;
    std::string when;
    float after = -1;  // not before the state has run so many of its lengths; below 0: at any time
    float fade = 0;    // seconds

    // ---- worked out by Prepare ----
    int target = -1;
    std::vector<Condition> conditions;
};

struct AnimatorState {
    std::string name;
    std::shared_ptr<AnimationClip> clip;
    float speed = 1;
    std::string speedParameter;  // a number that the speed is multiplied by
    std::vector<AnimatorTransition> transitions;
    int speedIndex = -1;
};

// Layers play beside each other; later ones lay their values over those before. The first state is where a layer
// begins.
struct AnimatorLayer {
    std::string name;
    float weight = 1;
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> transitions;  // from any state

    int FindState(std::string_view state) const;  // -1 where there is none
};

// What an animator does: its states, how they follow each other, and the parameters that decide.
class AnimatorController : public Asset {
public:
    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorLayer> layers;

    int FindParameter(std::string_view parameter) const;

    // Resolves names. Tells what is wrong through `complain`; such a transition is never taken.
    void Prepare(const std::function<void(const std::string&)>& complain);
};
