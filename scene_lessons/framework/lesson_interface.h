#pragma once
#include <string>

#include "engine/ui/rect_transform.h"
#include "scene_lessons/basics/interactive_tip.h"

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
};
