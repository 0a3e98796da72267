#pragma once
#include "engine/animation/animator.h"
#include "engine/ui/slider.h"

// The zoom bar: 1 is as near as may be. It is there as long as somebody listens to it, and the learner doesn't annotate.
class ZoomSliderHandler : public Component {
public:
    using Place = RectTransform;
    using ZoomCallback = Callback<float>;

    static Ref<ZoomSliderHandler> instance;  // the last one made

    void AddListener(const ZoomCallback& listener);
    void RemoveListener(const ZoomCallback& listener);
    void SetValue(float value, bool callback);
    float GetValue() const;
    void SetDeltaValue(float delta, bool callback) { SetValue(GetValue() + delta, callback); }
    void Refresh();                       // tells the listeners anew
    void ZoomSliderChanged(float value);  // by its slider

    void OnCreate() override;
    void OnUpdate() override;

private:
    Routine RefreshValue();
    void SetFlag(const char* name, bool on);
    void ShowWhileHeard();

    Ref<Animator> myAnimator;
    Ref<Slider> mySlider;
    Ref<SceneObject> sliderHolder;
    Event<float> callbacks;
};
