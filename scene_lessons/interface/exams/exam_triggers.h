#pragma once
#include <unordered_map>

#include "engine/core/component.h"

// Offers the exam of a step on a button beside the side panel, and starts it as a quiz show. Which steps have one is said
// by data/Translation/ExamTriggers<scene>.xml.
class ExamTriggerManager : public Component {
public:
    std::unordered_map<std::string, std::string> examIDByStep;
    Ref<SceneObject> btnExam;   // made where the scene has exams
    std::string currentExamID;  // empty where the step has none
    Ref<SceneObject> popUp;     // asks before the start

    static ExamTriggerManager* Instance();  // one for each scene, made on first use
    static void StartUp() { Instance(); }
    void Initialize();

    static void StepWasSelected(const std::string& stepId);
    void ShowExamPopUp();
    void StartExam();
    void HidePopup();

private:
    void ClickedBeside();

    float shownAt = 0;
    static Ref<ExamTriggerManager> _instance;
};
