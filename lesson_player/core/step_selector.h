#pragma once
#include <memory>
#include <string>

#include "engine/ui/button.h"
#include "lesson_player/core/lesson.h"

// One button of the bar that lists a lesson's steps.
class StepSelectorGUIHandler : public Component {
public:
    Ref<QelMCLesson> myManager;
    int myIndex = 0;
    Ref<Button> myButton;
    Ref<RichLabel> indexTxt, titleTxt;
    Ref<Image> myIconForeground, myIconBackground;
    std::shared_ptr<Sprite> defaultForeground, defaultBackground;
    Ref<SceneObject> selectionFeedback;  // seen while its step is
    Ref<SceneObject> seenFeedback;       // and this one afterwards

    void Initialize(int index, QelMCLesson* manager);
    void SetSlideIcons(std::shared_ptr<Sprite> foregroundIcon, std::shared_ptr<Sprite> backgroundIcon);
    void ChangeIndex(int newIndex);
    void SetTitle(const std::string& newTitle);
    void SetSelected(bool selected);
    void Clicked();

    void OnEnable() override;

private:
    bool WasSeenBefore() const;
    Routine ComeIntoSight();

    bool wasSelected = false;
};
