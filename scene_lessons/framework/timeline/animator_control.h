#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/animation/animation.h"

// Drives the clips of the Animation beside it as one long animation told in parts: a valve opens, a bottle pours.
// Each clip is a part, in the order of the clips. One named after a part with "_Aux" behind it ("Pour_Aux") plays along.
class AnimatorControl : public Component {
public:
    static constexpr std::string_view kAuxiliary = "_Aux";

    float defaultAnimationSpeed = 1;  // multiplies every speed; 0: it moves by jumps only
    float fadeTime = 0;               // seconds from one part to the next
    Ref<AnimatorControl> dependent;   // kept at the same share of its own length

    static AnimatorControl* FindControler(const Transform* target);  // on it or on the nearest object above

    void Initialize();

    // ---- parts ----
    void PlayAnimationPart(std::string name);
    void PlayWholeAnimationFromPart(std::string name);  // and the one after it
    void StartNextAnimationPart();
    void ForwardAnimation();
    void RewindAnimation();
    void PlayAnimationAtNormalizedTime(float time);  // of all parts; goes on from there

    // ---- running ----
    void Play();
    void Unpause();
    void Pause();
    void DelayedPause();  // after the pose of a jump is shown
    void Stop();
    void SetAnimationVelocity(float velocity);
    float GetAnimationVelocity();
    bool IsPlaying() const { return !paused; }

    // ---- where it stands ----
    float GetCurrentAnimationTime();  // seconds from the beginning of the first part
    float GetTotalAnimationTime();
    float GetNormalizedTime();
    int GetTotalAnimationFrames();
    float GetCurrentAnimationFrame();
    const std::string& GetAnimationPlaying() const { return animationPlaying; }  // "" for none
    ClipState* currentAnimation();
    void Reload() { animationPlaying.clear(); }  // the next start is that of the first part

    // ---- told by the clips ----
    ClipEvent GetEndAnimationEvent(float time) const { return {time, "DoneAnimatingPart", animationPlaying}; }
    void DoneAnimatingPart();
    void DoneAnimatingPart(std::string part);  // one that is still fading out doesn't count

    void OnCreate() override { Initialize(); }
    void OnUpdate() override;

private:
    ClipState* State(std::string_view name);
    std::vector<ClipState*> States();
    std::string_view PartOf(std::string_view auxiliary) const;
    std::vector<ClipState*> Auxiliaries(std::string_view part);
    void StepFrom(int by);
    void SetClipSpeed(float speed);
    void TellDependent(const std::function<void(AnimatorControl&)>& what);

    std::vector<std::string> animationClips;  // names of the parts
    std::string animationPlaying, justFinishedPlaying;
    float animationSpeed = 1;
    float delayedPauseTime = -1;
    bool paused = false, playingWhole = false, initialized = false, tellsDependent = false;
};
