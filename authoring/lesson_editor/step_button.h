#pragma once
#include <memory>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"

class QelMCLessonEditor;

// One step in the strip of the lesson editor. The chosen one can be moved and deleted.
class EditorStepButtonGUIHandler : public Component {
public:
    Ref<QelMCLessonEditor> myManager;
    int myIndex = 0;
    Ref<Toggle> myButton;  // on while the step is shown
    Ref<TextGraphic> indexTxt, titleTxt;
    Ref<Image> myIconForeground, myIconBackground;                   // of its 3D objects
    std::shared_ptr<Sprite> defaultForeground, defaultBackground;  // for a step without them; none: nothing is seen
    Ref<SceneObject> selectionFeedback;
    Ref<SceneObject> optionsPanel;  // seen on the chosen one
    Ref<Button> moveBackBtn, moveForwardBtn, deleteBtn;

    void Initialize(int index, QelMCLessonEditor* manager);
    void ChangeIndex(int newIndex);
    void SetTitle(const std::string& newTitle);
    void SetSlideIcons(const std::shared_ptr<Sprite>& foregroundIcon, const std::shared_ptr<Sprite>& backgroundIcon);
    void SetSelected(bool selected);
    void Clicked();
    void UserRequestedToMoveBack();
    void UserRequestedToMoveForward();
    void UserRequestedToDeleteSlide();

private:
    bool IsFresh() const;  // its tools have just appeared below the pointer

    float selectedAt_ = -1;
};
