/*
 * Lets callers play states, set truth parameters and change the speed of an animator, but just for
 * states and parameters that the described lists contain. Each accepted change is also noted down,
 * and GetSaveStateLabelList turns these notes into blocks of the types that QelMC3DObjectBasic
 * applies when a step is shown. The animator is looked up on first use, so the public calls that
 * need it may come in any order.
 */
#include "lesson_scene/objects/animator_description.h"

#include <algorithm>

REGISTER_RECORD(QelMCAnimationState, FIELD(stateName), FIELD(showInUserCallList), FIELD(isDefaultState), FIELD(speed), FIELD(loops),
                FIELD(clipName));
REGISTER_RECORD(QelMCAnimationLayer, FIELD(layerName), FIELD(index), FIELD(states));
REGISTER_RECORD(QelMCAnimationParameter, FIELD(parameterName), FIELD(showInUserCallList), FIELD(type), FIELD(isOn));
REGISTER_COMPONENT(QelMCAnimatorController, FIELD(animator), FIELD(allowUserToEditSpeed), FIELD(layers), FIELD(parameters),
                   OPEN_TO_CONTENT);

// An animator that was assigned beforehand returns at the first line, so keepStateWhileOff is set
// just for one that is found here.
void QelMCAnimatorController::InitAnimator() {
    if (animator) return;
    animator = object->GetBelowWithInactive<Animator>();
    if (!animator) return LogError("No animator found on object with QelMCAnimatorController.");
    animator->keepStateWhileOff = true;
}

// The pointer leads into the layer's own list and holds as long as that list isn't changed. Of two
// states with the same name the first is found.
static const QelMCAnimationState* FindState(const QelMCAnimationLayer& layer, const std::string& name) {
    const auto found = std::ranges::find(layer.states, name, &QelMCAnimationState::stateName);
    return found == layer.states.end() ? nullptr : &*found;
}

void QelMCAnimatorController::SetAnimationPlaying(const std::string& animationState, int layer, float percentage) {
    InitAnimator();
    if (layer < 0 || layer >= int(layers.size())) {
        return LogError("Trying to play at a unavailable layer ", layer, ". Did you run 'Populate Lists'?");
    }
    if (!FindState(layers[size_t(layer)], animationState)) {
        return LogError("Could not find state ", animationState, " in state list for layer ", layer, ", did you run 'Populate Lists'?");
    }
    if (!animator) return;
    // Noted after all checks, so a refused request never ends up in a saved step. The percentage
    // isn't noted.
    changedStatePlayingByLayer[layer] = animationState;
    animator->Play(animationState, layer, percentage);
}

std::string QelMCAnimatorController::GetAnimationPlaying(int layer) {
    InitAnimator();
    if (layer < 0 || layer >= int(layers.size())) {
        LogError("Requesting a layer not available, did you run 'Populate Lists'?");
        return "";
    }
    // Answers with what was last asked for, not with what the animator is doing at the moment.
    // With the states Idle (default) and Spin, layer 0 gives Idle until Spin is played through
    // this class, then Spin.
    if (const auto changed = changedStatePlayingByLayer.find(layer); changed != changedStatePlayingByLayer.end()) return changed->second;
    const auto& states = layers[size_t(layer)].states;
    const auto found = std::ranges::find(states, true, &QelMCAnimationState::isDefaultState);
    if (found != states.end()) return found->stateName;
    LogError("Could not find default state for a layer, did you run 'Populate Lists'?");
    return "";
}

void QelMCAnimatorController::SetAnimatorSpeed(float speed) {
    InitAnimator();
    if (!animator) return;
    changedSpeed = true;
    animator->speed = speed;
}

float QelMCAnimatorController::GetAnimatorSpeed() {
    InitAnimator();
    return animator ? animator->speed : 0;
}

const QelMCAnimationParameter* QelMCAnimatorController::FindParameter(const std::string& parameterName) const {
    const auto found = std::ranges::find(parameters, parameterName, &QelMCAnimationParameter::parameterName);
    return found == parameters.end() ? nullptr : &*found;
}

void QelMCAnimatorController::SetBoolParameterValue(const std::string& parameterName, bool value) {
    InitAnimator();
    if (!FindParameter(parameterName)) {
        return LogError("Could not find parameter ", parameterName, " in parameter list, did you run 'Populate Lists'?");
    }
    if (!animator) return;
    // A name is entered once, however often its value changes; the value itself is read from the
    // animator when the step is saved.
    if (std::ranges::find(changedParameters, parameterName) == changedParameters.end()) changedParameters.push_back(parameterName);
    animator->SetBool(parameterName, value);
}

bool QelMCAnimatorController::GetBoolParameterValue(const std::string& parameterName) {
    InitAnimator();
    return animator && animator->GetBool(parameterName);
}

std::vector<MCLabel> QelMCAnimatorController::GetSaveStateLabelList() {
    InitAnimator();
    std::vector<MCLabel> blocks;
    // The blocks come in a fixed order: layers by rising number, then parameters by first change,
    // then the speed. Playing Spin on layer 0 gives a block with type anim, layer 0 and the
    // content Spin.
    for (const auto& [layer, state] : changedStatePlayingByLayer) {
        blocks.push_back({{{"type", "anim"}, {"layer", Concat(layer)}}, state});
    }
    for (const std::string& parameter : changedParameters) {
        blocks.push_back({{{"type", "animatorBool"}, {"parameter", parameter}}, GetBoolParameterValue(parameter) ? "True" : "False"});
    }
    // The speed is written once it has been set through this class, even if it was set to the
    // value it had.
    if (changedSpeed) blocks.push_back({{{"type", "animatorSpeed"}}, FormatNumber(GetAnimatorSpeed())});
    return blocks;
}
