#pragma once
#include <map>

#include "engine/animation/animator.h"
#include "lesson_player/core/contracts.h"

struct QelMCAnimationState {
    std::string stateName;
    bool showInUserCallList = false;  // offered to authors
    bool isDefaultState = false;      // what the layer plays until told otherwise
    float speed = 1;                  // this and the rest only describe
    bool loops = false;
    std::string clipName;
};

struct QelMCAnimationLayer {
    std::string layerName;
    int index = 0;
    std::vector<QelMCAnimationState> states;
};

struct QelMCAnimationParameter {
    std::string parameterName;
    bool showInUserCallList = false;
    ParameterKind type = ParameterKind::Truth;
    bool isOn = false;
};

// Says what authors and learners may do with an object's animator, and remembers what was changed through it, so that
// the lesson editor can write it down as a step's blocks.
class QelMCAnimatorController : public Component {
public:
    Ref<Animator> animator;  // none: the one beside it, or the first below
    bool allowUserToEditSpeed = true;
    std::vector<QelMCAnimationLayer> layers;  // in the animator's order
    std::vector<QelMCAnimationParameter> parameters;

    void InitAnimator();
    bool HasInitialzied() const { return animator != nullptr; }

    void SetAnimationPlaying(const std::string& animationState, int layer, float percentage);
    std::string GetAnimationPlaying(int layer);
    void SetAnimatorSpeed(float speed);
    float GetAnimatorSpeed();
    void SetBoolParameterValue(const std::string& parameterName, bool value);
    bool GetBoolParameterValue(const std::string& parameterName);
    const QelMCAnimationParameter* FindParameter(const std::string& parameterName) const;
    std::vector<MCLabel> GetSaveStateLabelList();

private:
    std::map<int, std::string> changedStatePlayingByLayer;
    std::vector<std::string> changedParameters;  // in the order of their first change
    bool changedSpeed = false;
};
