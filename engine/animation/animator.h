#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animator_controller.h"
#include "engine/animation/pose.h"
#include "engine/core/component.h"

// Plays the states of a controller on its object and what is below it: models and interface alike.
//   animator->Play("Opening");             goes on where that state already plays
//   animator->Play("Opening", 0, 0.5f);    shows it half-way, also at speed 0
class Animator : public Component {
public:
    std::shared_ptr<AnimatorController> controller;
    float speed = 1;                 // 0 holds the pose, below 0 plays backwards
    bool keepStateWhileOff = false;  // else it begins anew when its object is switched on again

    // Layer -1 is the first one with a state of that name. An unknown name changes nothing.
    void Play(std::string state) { Play(state, -1); }
    void Play(std::string_view state, int layer);
    void Play(std::string_view state, int layer, float normalizedTime);
    void CrossFade(std::string_view state, float seconds, int layer = -1, float normalizedTime = 0);
    void CrossFadeByLength(std::string_view state, float shareOfLength, int layer = -1, float normalizedTime = 0);

    int LayerCount() const { return controller ? int(controller->layers.size()) : 0; }
    bool HasState(std::string_view state, int layer = -1) const;
    std::string StateName(int layer = 0) const;
    std::string ClipName(int layer = 0) const;
    float StateLength(int layer = 0) const;     // seconds at speed 1
    float NormalizedTime(int layer = 0) const;  // 1 at the end of the state, and on
    void SetLayerWeight(int layer, float weight);

    // A missing parameter reads as false or 0; setting it does nothing.
    bool HasParameter(std::string_view parameter) const;
    float GetNumber(std::string_view parameter) const;
    int GetInteger(std::string_view parameter) const { return int(GetNumber(parameter)); }
    bool GetBool(std::string_view parameter) const { return GetNumber(parameter) != 0; }
    void SetNumber(std::string_view parameter, float value);
    void SetInteger(std::string_view parameter, int value) { SetNumber(parameter, float(value)); }
    void SetBool(std::string_view parameter, bool value) { SetNumber(parameter, value); }
    void SetTrigger(std::string parameter) { SetNumber(parameter, 1); }
    void ResetTrigger(std::string parameter) { SetNumber(parameter, 0); }

    void Rebind();                     // parameters and states as at the beginning
    void Evaluate(float seconds = 0);  // goes on by so much and poses the object inside the call

    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;

private:
    struct Playing {
        int state = -1;
        float time = 0;     // in lengths of the state
        bool isNew = true;  // an event at its very beginning is still due
    };
    struct Layer {
        Playing current, former;
        float fade = 0, fadeLength = 0;  // seconds left, and in all
        float weight = 1;
    };

    bool IsReady();
    const AnimatorState* StateAt(int layer, const Playing& playing) const;
    bool Find(std::string_view state, int& layer, int& index);
    void Start(int layer, int state, float normalizedTime, float fade);
    void Advance(int layer, Playing& playing, float seconds);
    void FollowTransitions(int layer);
    bool IsDue(const AnimatorTransition& transition, const Layer& layer) const;
    void MixLayer(int layer);

    std::shared_ptr<AnimatorController> begun_;  // the one that the layers below belong to
    std::vector<Layer> layers_;
    std::vector<float> parameters_;
    std::unique_ptr<Pose> pose_;
};
