// What the step hub and the camera rig ask of the interface around a scene lesson.
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

namespace {

class SceneInterface : public LessonInterface {
public:
    void RemoveKnowMoreContent() override { ContentMenu::RemoveKnowMoreContent(); }
    void ShowStepText(const std::string& stepID) override {
        if (auto* texts = SideHtmlContentManager::Find()) texts->SetStepContent(stepID);
    }
    // The last call of each step: by now everybody has filled the tab who wants to.
    void SetUpExam(const std::string&) override { ContentMenu::AllowKnowMoreTabToBeVisible(!ContentMenu::KnowMoreContentIsEmpty()); }
    RectTransform* SidePanelEdge() override { return ContentMenu::GetRightEdge(); }
    float SidePanelShare() override { return ContentMenu::HasInstance() ? ContentMenu::GetShowingPercentage() : 0; }
    void OpenSidePanel() override {
        ContentMenu::UnlockPanel();
        ContentMenu::Show();
    }
};

SceneInterface sceneInterface;
const bool isSet = (LessonInterface::Set(&sceneInterface), true);

}  // namespace
