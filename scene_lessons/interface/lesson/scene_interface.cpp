// What the step hub and the camera rig ask of the interface around a scene lesson.
#include "scene_lessons/framework/lesson_interface.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "scene_lessons/interface/chrome/context_menus.h"
#include "scene_lessons/interface/chrome/interactive_tips.h"
#include "scene_lessons/interface/exams/exam_triggers.h"
#include "scene_lessons/interface/popups/popup_triggers.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

namespace {

// Passes each call on to the manager in charge and keeps no state of its own, so a single object
// serves every scene.
class SceneInterface : public LessonInterface {
public:
    void ShowAnnotations(const std::string& stepID) override { AnnotationManagerMk2::ShowStep(stepID); }
    // Asks for an existing manager only: where there is none, no editing can be open.
    void EndAnnotationEditing() override {
        if (auto* annotations = AnnotationManagerMk2::Existing()) annotations->EndEdit(true);
    }
    void RemoveKnowMoreContent() override { ContentMenu::RemoveKnowMoreContent(); }
    // Without a text panel the step's text is simply dropped.
    void ShowStepText(const std::string& stepID) override {
        if (auto* texts = SideHtmlContentManager::Find()) texts->SetStepContent(stepID);
    }
    void SetUpPopUps(const std::string& stepID) override { PopUpTriggerManager::StepWasSelected(stepID); }
    void SetUpExam(const std::string& stepID) override {
        ExamTriggerManager::StepWasSelected(stepID);
        // The last call of each step: by now everybody has filled the tab who wants to.
        ContentMenu::AllowKnowMoreTabToBeVisible(!ContentMenu::KnowMoreContentIsEmpty());
    }
    void RegisterTip(IInteractiveTip* tip) override { InteractivityManager::Register(tip); }
    RectTransform* SidePanelEdge() override { return ContentMenu::GetRightEdge(); }
    // Asks for an instance first, so that a scene without the content menu reports a share of 0,
    // as if the panel were closed.
    float SidePanelShare() override { return ContentMenu::HasInstance() ? ContentMenu::GetShowingPercentage() : 0; }
    void OpenSidePanel() override { ContentMenu::Begin(); }
    void PressPedagogicalPopUp() override { PopUpTriggerManager::SimulatePedagogicalClick(); }
    // Both branches return nothing; the conditional only picks which of the two calls is made.
    void ShowToggleTips(bool show) override { show ? InteractivityManager::ShowToggles() : InteractivityManager::HideToggles(); }

    // The callback is moved on, so the menu's manager takes it over and nothing of it is kept
    // here.
    void CreateToggleMenu(const std::string& menu, const std::vector<ToggleMenuButtonSpec>& buttons, Callback<const std::string&> clicked) override {
        ContextMenuManager::CreateToggleGroup(menu, buttons, std::move(clicked));
    }
    void ShowToggleMenu(const std::string& menu, const std::string& activeButton) override { ContextMenuManager::ShowToggleGroup(menu, activeButton); }
    void MarkToggleMenu(const std::string& menu, const std::string& activeButton) override { ContextMenuManager::ResetToggleGroup(menu, activeButton); }
    void HideToggleMenu(const std::string& menu) override { ContextMenuManager::HideMenu(menu); }
};

// Has to stand above isSet: objects of one source file are initialised in the order of their
// definitions, and isSet hands out this one's address. Being static, it stays valid while scenes
// come and go.
SceneInterface sceneInterface;
// The flag itself carries no information. Its initialiser is what makes the call to Set at
// start-up, and the comma turns that call into a value for the bool.
const bool isSet = (LessonInterface::Set(&sceneInterface), true);

}  // namespace
