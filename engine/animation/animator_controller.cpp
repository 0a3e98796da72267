/*
 * Resolves the names in a controller to indices and parses the text of its transitions into
 * conditions. Prepare walks through the layers and hands each transition to PrepareTransition,
 * which looks up the target state in the same layer and passes the conditions on to ReadCondition.
 * The results lie in the records themselves as indices, so Prepare has to run again after states
 * or parameters are renamed, added or moved.
 */
#include "engine/animation/animator_controller.h"

#include <algorithm>

#include "engine/data/record_asset.h"

REGISTER_RECORD(AnimatorParameter, FIELD(name), FIELD(kind), FIELD(value), OPEN_TO_CONTENT);
// `target` and `conditions` aren't listed, as Prepare works them out from `to` and `when`.
REGISTER_RECORD(AnimatorTransition, FIELD(to), FIELD(when), FIELD(after), FIELD(fade), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimatorState, FIELD(name), FIELD(clip), FIELD(speed), FIELD(speedParameter), FIELD(transitions),
                OPEN_TO_CONTENT);
REGISTER_RECORD(AnimatorLayer, FIELD(name), FIELD(weight), FIELD(states), FIELD(transitions), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimatorController, FIELD(parameters), FIELD(layers), OPEN_TO_CONTENT);
REGISTER_RECORD_ASSET(AnimatorController);

template <class List>
static int IndexOf(const List& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); ++i) {
        // The first of several equal names wins.
        if (list[i].name == name) return int(i);
    }
    return -1;
}

int AnimatorLayer::FindState(std::string_view state) const {
    return IndexOf(states, state);
}
int AnimatorController::FindParameter(std::string_view parameter) const {
    return IndexOf(parameters, parameter);
}

static bool ReadCondition(const AnimatorController& controller, std::string_view text, AnimatorTransition& transition) {
    using Test = AnimatorTransition::Condition::Test;
    AnimatorTransition::Condition condition;
    std::string_view name = Trim(text);
    if (name.starts_with('!')) {
        name = Trim(name.substr(1));
        // The value stays 0, so "!CircuitOn" holds while the parameter equals 0; without the sign
        // the default test is unequal to 0.
        condition.test = Test::Equal;
    }
    if (const size_t sign = name.find_first_of("<>=!"); sign != name.npos) {
        const size_t end = name.find_first_not_of("<>=!", sign);
        const auto value = end == name.npos ? std::nullopt : ParseNumber(name.substr(end));
        // Takes the whole run of signs, so "speed >= 1" gives ">=" and is refused instead of being
        // read as ">".
        const std::string_view test = name.substr(sign, end - sign);
        if (!value || (test != ">" && test != "<" && test != "=" && test != "!=")) return false;
        condition.value = *value;
        condition.test = test == ">"   ? Test::Greater
                         : test == "<" ? Test::Less
                         : test == "=" ? Test::Equal
                                       : Test::Unequal;
        name = Trim(name.substr(0, sign));
    }
    condition.parameter = controller.FindParameter(name);
    transition.conditions.push_back(condition);
    return condition.parameter >= 0;
}

static void PrepareTransition(const AnimatorController& controller, const AnimatorLayer& layer,
                              AnimatorTransition& transition, const std::function<void(const std::string&)>& complain) {
    transition.target = layer.FindState(transition.to);
    // Without this a second Prepare would append the same conditions again.
    transition.conditions.clear();
    if (transition.target < 0) complain(Concat("layer ", layer.name, " has no state ", transition.to));
    // With neither a condition nor a time nothing would hold the transition back, so it waits for
    // one length of the state; a given `after` such as 0.5 is kept.
    if (Trim(transition.when).empty()) {
        if (transition.after < 0) transition.after = 1;  // at its end
        return;
    }
    const std::string joined = ReplaceAll(transition.when, " and ", ";");
    for (std::string_view condition : Split(joined, ';')) {
        if (ReadCondition(controller, condition, transition)) continue;
        complain(Concat("\"", Trim(condition), "\" is no condition on a parameter"));
        // One bad condition blocks the whole transition, since dropping it alone would make the
        // rest easier to meet. The loop goes on to report further ones.
        transition.target = -1;
    }
}

void AnimatorController::Prepare(const std::function<void(const std::string&)>& complain) {
    for (AnimatorLayer& layer : layers) {
        for (AnimatorTransition& transition : layer.transitions) PrepareTransition(*this, layer, transition, complain);
        for (AnimatorState& state : layer.states) {
            for (AnimatorTransition& transition : state.transitions)
                PrepareTransition(*this, layer, transition, complain);
            state.speedIndex = FindParameter(state.speedParameter);
            if (state.speedIndex < 0 && !state.speedParameter.empty()) complain("no parameter " + state.speedParameter);
        }
    }
}
