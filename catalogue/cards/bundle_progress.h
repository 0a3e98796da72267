#pragma once
#include <string>

#include "accounts/progress/achievements.h"
#include "engine/animation/animator.h"
#include "engine/ui/label.h"

class QelMCBundleUIHandler;

// Shows beside a bundle's button how far the learner got in its lesson.
class QelMCLessonSelectorUI : public Component {
public:
    Ref<QelMCBundleUIHandler> myBundleUIHandler;
    Ref<Animator> myAnimator;
    Ref<QelAchievement> myAchievement;
    Ref<TextGraphic> stepsCompleteLabel, stepsTotalLabel, completionPercentageLabel;
    float lastCompletion = -1;
    int stateAnimLayer = 1;
    std::string availableAnim = "LessonAvailableState", unavailableAnim = "LessonUnavailableState";
    std::string recomendedAnim = "LessonRecomendedState", continueAnim = "LessonContinueState";
    bool useStepCountProgress = true;  // else the record's completion
    int progressAnimLayer = 2;
    std::string progressAnim = "LessonProgress";  // its time is the progress
    bool recomendedTag = false, availableTag = true;

    void Init(QelAchievement* achievement, QelMCBundleUIHandler* bundleHandler);
    void UpdateGUI(bool shouldRequireRefresh);
    void OnUpdate() override;

private:
    const std::string& StateFor(int completed) const;
};
