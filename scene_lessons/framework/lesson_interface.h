#pragma once
#include <string>
#include <vector>

#include "engine/ui/rect_transform.h"
#include "scene_lessons/basics/interactive_tip.h"

struct ToggleMenuButtonSpec {
    std::string id, text;
};

// What the framework and the camera rig ask of the interface around a scene lesson, which scene_lessons/interface
// builds on top of them. Without it a lesson is just its scene, and everything here answers neutrally.
class LessonInterface {
public:
    virtual ~LessonInterface() = default;
    static LessonInterface& Get();
    static void Set(LessonInterface* lessonInterface);  // none: the neutral one

    // The step hub calls these for each step, in this order around its own work.
    virtual void ShowAnnotations(const std::string& /*stepID*/) {}
    virtual void RemoveKnowMoreContent() {}
    virtual void ShowStepText(const std::string& /*stepID*/) {}  // "index" shows the index page
    virtual void SetUpPopUps(const std::string& /*stepID*/) {}
    virtual void SetUpExam(const std::string& /*stepID*/) {}

    virtual RectTransform* SidePanelEdge() { return nullptr; }
    virtual float SidePanelShare() { return 0; }  // of the screen
    virtual void OpenSidePanel() {}               // also when it was locked
    virtual void RegisterTip(IInteractiveTip*) {}

    // What step actions ask for.
    virtual void EndAnnotationEditing() {}
    virtual void ShowToggleTips(bool /*show*/) {}
    virtual void PressPedagogicalPopUp() {}  // nothing where the step has none

    // Menus of buttons, one of which is active. One menu is shown at a time.
    virtual void CreateToggleMenu(const std::string& /*menu*/, const std::vector<ToggleMenuButtonSpec>& /*buttons*/,
                                  Callback<const std::string&> /*clicked*/) {}
    virtual void ShowToggleMenu(const std::string& /*menu*/, const std::string& /*activeButton*/) {}
    virtual void MarkToggleMenu(const std::string& /*menu*/, const std::string& /*activeButton*/) {}
    virtual void HideToggleMenu(const std::string& /*menu*/) {}
};
