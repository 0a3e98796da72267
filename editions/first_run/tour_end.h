#pragma once
#include <vector>

#include "editions/first_run/steps_controller.h"
#include "engine/core/component.h"
#include "engine/ui/image.h"

// The frame around the slides of the first start: it shows where the learner is, and leads on to the home.
class TourEnd : public Component {
public:
    Ref<QelStepsController> steps;
    Ref<SceneObject> previousBtn, nextBtn, startBtn;
    std::vector<Ref<Image>> dots;
    Color dotColor, currentColor;

    void Leave();
    void OnStart() override;
    void OnUpdate() override;

private:
    Routine MoveFocus(Ref<SceneObject> button);

    int shown_ = -1;
};
