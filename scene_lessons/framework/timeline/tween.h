#pragma once
#include "scene_lessons/framework/timeline/animator_control.h"

// A span of frames of the timeline, in which a tween changes its value from one end to the other.
struct TweenMark {
    std::string targetAnimation;  // empty: frames of all parts together; else of this part, while it plays
    float startTime = 0, endTime = 0;
};

// Changes one kind of value while the timeline lies inside one of its marks. It does so after the clips have moved, so
// that it has the last word on what both change.
class Tween : public Component {
public:
    Ref<AnimatorControl> animatorControl;  // none: the nearest one above
    float loopFrom = 0, loopTo = 0;        // frames in which the marks are repeated; none where they are equal
    bool onlyWhenPlaying = false;

    virtual void Calculate() = 0;  // shows the value of the mark in force
    virtual void Idle() {}         // the timeline has left it, and no other one has begun

    void SetRestarts(std::vector<float> restarts) { restartTimes = std::move(restarts); }
    float ClampTime(float frame) const;  // counted from the last restart before it
    void SetEpsilon();
    float GetTotalNumberOfFrames() const { return totalFrames; }

    // Where the timeline stands, on the scale of the mark in force: from 0 to 1.
    float GetCurrentAnimationPercent();
    float FrameToPercent(float frame);
    // The same inside the current part: from -0.5 to 0.5, since the second half of a pass counts from its end.
    float GetCurrentAnimationPercentRelative() const;
    float FrameToPercentRelative(float frame) const;

    void OnStart() override;
    void OnLateUpdate() override;

protected:
    virtual int MarkCount() const = 0;
    virtual TweenMark& MarkAt(int index) = 0;
    float GetDeviation();  // 0 at the beginning of the mark in force, 1 at its end

    int currentMark = -1;

private:
    void TakePosition();
    bool Matches(const TweenMark& mark) const;
    void FindMark();
    void SetUpLoop();
    void AdjustLoop();
    const TweenMark* Current() { return currentMark < 0 ? nullptr : &MarkAt(currentMark); }

    std::vector<float> restartTimes;
    float totalFrames = 0;
    float position = 0, frame = 0;
    float epsilon = 0, lastAnimationPercent = 0;
    float loopSize = 0, offset = 0;
};

// A tween and its kind of marks.
template <class Mark>
class TweenOf : public Tween {
public:
    std::vector<Mark> marks;

protected:
    int MarkCount() const override { return int(marks.size()); }
    TweenMark& MarkAt(int index) override { return marks[size_t(index)]; }
    const Mark& Now() const { return marks[size_t(currentMark)]; }
};

// Unlike Blend, it never limits the share.
template <class Value>
Value Between(Value start, Value end, float share) {
    return start + (end - start) * share;
}
inline Color Between(Color start, Color end, float share) {
    const Vec4 color = Between(start.AsVector(), end.AsVector(), share);
    return {color.r, color.g, color.b, color.a};
}
