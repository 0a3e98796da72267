#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/animation/pose.h"
#include "engine/core/component.h"

// One clip of a player, and where it stands. Setting its time while it plays shows the pose of that time.
class ClipState : public Tracked {
public:
    std::string name;
    std::shared_ptr<AnimationClip> clip;
    float time = 0;   // seconds; runs past the length where the clip repeats or holds
    float speed = 1;  // below 0 backwards, 0 holds the pose
    WrapMode wrap = WrapMode::Once;

    float Length() const { return clip ? clip->length : 0; }
    float NormalizedTime() const { return Length() > 0 ? time / Length() : 0; }
    void SetNormalizedTime(float share) { time = share * Length(); }
    bool IsPlaying() const { return playing_; }

    // Beside the clip's own events, on this player only. The same one twice counts once.
    void AddEvent(ClipEvent event);

private:
    friend class Animation;
    bool playing_ = false;
    bool fresh_ = true;  // an event at its very beginning is still due
    float weight_ = 0, goal_ = 0;
    float change_ = 0;  // of the weight, each second
    std::vector<ClipEvent> events_;
};

// Plays clips by name on its object, in an order that others can rely on. A clip that plays once shows its last pose,
// raises its last event and stops; its time is 0 from then on.
class Animation : public Component {
public:
    std::vector<std::shared_ptr<AnimationClip>> clips;
    std::shared_ptr<AnimationClip> clip;  // the default one; the first where none is set
    bool playAutomatically = true;

    static constexpr float kFade = 0.3f;

    std::vector<ClipState*> States();
    ClipState* State(std::string_view name);  // none where there is none
    ClipState* DefaultState();
    ClipState* AddClip(std::shared_ptr<AnimationClip> added, std::string name = {});

    // These answer false where there is no such clip; then nothing changes.
    bool Play();
    bool Play(std::string name);  // from where it stands; all others stop
    bool CrossFade(std::string_view name, float seconds = kFade);
    bool CrossFadeQueued(std::string_view name, float seconds = kFade);          // when what plays comes to its end
    bool Blend(std::string_view name, float weight = 1, float seconds = kFade);  // on top of what plays

    void Stop();
    void Stop(std::string name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name);

    void SampleAt(std::string_view name, float time);  // one pose, whatever plays
    void Evaluate(float seconds = 0);                  // goes on by so much and poses the object inside the call

    void OnEnable() override;

private:
    struct Queued {
        std::string name;
        float fade;
    };

    static void FadeTo(ClipState& state, float weight, float seconds);
    static void End(ClipState& state);
    void Move(ClipState& state, float seconds);
    void StartQueued();
    Pose& ThePose();

    std::vector<std::unique_ptr<ClipState>> states_;
    std::vector<Queued> queue_;
    std::unique_ptr<Pose> pose_;
};
