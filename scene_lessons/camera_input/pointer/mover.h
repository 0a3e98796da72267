#pragma once
#include <vector>

#include "engine/core/component.h"

// Moves something between the poses of two objects, through others on the way if wanted. Sends "OnMoverEnd" with itself
// when a movement has ended. Its clock counts seconds at a speed of 1.
class Mover : public Component {
public:
    struct MoveStep {
        float time = 0;
        Ref<Transform> position;
    };

    Ref<Transform> setStartPos, setEndPos;
    float startTime = 0, endTime = 0;
    std::vector<MoveStep> moveSteps;  // poses on the way, by ascending time
    Ref<Transform> moveTarget;        // none: its own object
    float startAtTime = 0;
    bool randomStart = false;
    bool autoMove = false;
    bool position = true, rotation = false, scale = false;  // what it changes
    bool loop = false;
    bool destroyMoverOnEnd = false, destroyStartTarget = false, destroyEndTarget = false;
    float speed = 1;
    float acceleration = 0;  // above 0: each movement begins slowly
    float startDelay = 0;
    std::vector<Ref<Mover>> subMovers;  // go along by the same share
    bool relativePositions = false;     // poses count from where the mover began
    float completeTime = 0;             // length of the clock; 0: the end time
    bool reverseStartPos = false;       // a reset puts the target at the end
    bool resetOnEnable = true;
    bool forceStateWhenIdle = false;
    bool moving = false;
    float lastPosition = 0;  // on the clock

    void Play() { Play(true, false); }
    void PlayReverse() { Play(true, true); }
    void Play_() { Play(false, false); }          // goes on
    void PlayReverse_() { Play(false, true); }
    void Play(bool restart, bool backwards);
    void Play(float fromTime, float toTime);      // a part of the way
    void Restart();
    void Pause() { moving = false; }
    void Stop() { Stop(true); }
    void Stop(bool end);
    void Reset();
    void Delay() { delay = startDelay; }  // waits once more
    void Move(float time);
    void PutInTime(float time);
    void PutOnEnd() { PutInTime(currentEnd); }
    void SetPercent(float p);
    float CurrentPercent();
    bool IsItOver(float time) const;
    bool IsPlaying() const { return moving || forceStateWhenIdle; }

    Transform* StartPos() const { return _startPos; }  // the poses in use
    Transform* EndPos() const { return _endPos; }
    void SetStart(Transform* start);
    void SetEnd(Transform* end);
    void SetTarget(SceneObject* target) { messagesTarget = target; }  // hears of the end instead of its own object
    bool IsReverse() const { return reverse; }
    void Reverse(bool backwards) { reverse = backwards; }
    float AutoTime() const { return autoTime; }

    virtual void Initialize() {}
    virtual void SetState(Transform* start, Transform* end, float prop);

    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    bool reverseReset = true;

private:
    void Prepare();
    void End();
    void SetSubMovers(float share);
    Transform* MakeMarker(const char* suffix);

    Ref<Transform> _startPos, _endPos;
    Ref<Transform> startPosition;  // for relative positions
    Ref<SceneObject> messagesTarget;
    std::vector<Ref<SceneObject>> markers;  // that it made
    float startSpeed = 1, autoTime = 0, currentEnd = 0, delay = 0;
    bool initilized = false, reverse = false, isSetting = false;
};
