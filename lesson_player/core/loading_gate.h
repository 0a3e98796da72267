#pragma once
#include "engine/ui/slider.h"

// On a layout: holds back its next button until the lesson's 3D objects are loaded, and shows how far that is.
class QelMCInitialLoadingHandler : public Component {
public:
    Ref<SceneObject> nextButton;
    Ref<Slider> progressSlider;

    void OnStart() override;
    void OnEnable() override;

private:
    Routine WaitAndLiberate();

    bool isDone = false;
};
