/*
 * Offers an exam at the steps that have one and starts it. Initialize reads which step belongs to
 * which exam and makes a hidden button; until then no step has an exam. StepWasSelected then sets
 * the current exam and shows or hides the button, which opens a popup. Its OK button leads to
 * StartExam, which opens the quiz with the current exam.
 */
#include "scene_lessons/interface/exams/exam_triggers.h"

#include "engine/ui/button.h"
#include "foundation/screens/canvas_manager.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/exams/quiz_show.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/popups/step_triggers.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(ExamTriggerManager, METHOD(StartUp), METHOD(StepWasSelected), METHOD(ShowExamPopUp), METHOD(StartExam), METHOD(HidePopup));

static constexpr int kAnswersToWin = 3;

Ref<ExamTriggerManager> ExamTriggerManager::_instance;

ExamTriggerManager* ExamTriggerManager::Instance() { return PartOfInterface(_instance, "ExamTriggerManager"); }

void ExamTriggerManager::Initialize() {
    for (const StepTrigger& trigger : ReadStepTriggers("ExamTriggers")) {
        for (const std::string& step : trigger.steps) {
            // try_emplace leaves an existing entry alone, so the first trigger in reading order
            // keeps the step.
            if (!examIDByStep.try_emplace(step, trigger.id).second) {
                LogError("More than one exam trigger for step ", step, " ignored all but first.");
            }
        }
    }
    // Without triggers or a place for it there is no button, and StepWasSelected copes with that.
    const RectTransform* holder = examIDByStep.empty() ? nullptr : ContentMenu::GetSecondaryButtonHolder();
    btnExam = holder ? CopyOfStyleTemplate("ExamPopUpBtn", holder->object) : nullptr;
    if (!btnExam) return;
    btnExam->SetName("PopUpExamBtn");
    // Hidden until a step with an exam is selected.
    btnExam->SetActive(false);
    if (auto* button = btnExam->Get<Button>()) button->onClick.Add(this, &ExamTriggerManager::ShowExamPopUp);
}

void ExamTriggerManager::StepWasSelected(const std::string& stepId) {
    ExamTriggerManager& manager = *Instance();
    const auto exam = manager.examIDByStep.find(stepId);
    // An empty id stands for a step without an exam, and StartExam goes by it, too.
    manager.currentExamID = exam == manager.examIDByStep.end() ? "" : exam->second;
    if (manager.btnExam) manager.btnExam->SetActive(!manager.currentExamID.empty());
    if (manager.currentExamID.empty()) manager.HidePopup();  // it would start nothing
}

// ---- the way into the exam ----

void ExamTriggerManager::ShowExamPopUp() {
    // The popup is made once and then only shown and hidden, so the listeners are added a single
    // time. If the template is missing, the next click tries again.
    if (!popUp) {
        popUp = CopyOfStyleTemplate("ExamPopUp", CanvasManager::GetOverlayCanvasGO());
        if (!popUp) return;
        popUp->SetName("ExamPopUp");
        ListenToClicks(popUp, "ExamPopUp", {this, &ExamTriggerManager::ClickedBeside});
        ListenToClicks(popUp, "CancelBtn", {this, &ExamTriggerManager::HidePopup});
        ListenToClicks(popUp, "OkBtn", {this, &ExamTriggerManager::StartExam});
    }
    popUp->SetActive(true);
    popUp->MoveToLast();
    shownAt = RealTime();
}

void ExamTriggerManager::ClickedBeside() {
    // shownAt is the moment the popup was last shown. A click that IsSecondClick ties to it leaves
    // the popup open, so a double click on the button does not close what it has just opened.
    if (!IsSecondClick(shownAt)) HidePopup();
}

void ExamTriggerManager::HidePopup() {
    if (popUp) popUp->SetActive(false);
}

void ExamTriggerManager::StartExam() {
    HidePopup();
    // This method is registered and can be called without the button, also at a step that has no
    // exam.
    if (currentExamID.empty()) return;
    SceneObject* canvas = CopyOfStyleTemplate("QuizzGameCanvas", CanvasManager::GetOverlayCanvasGO());
    auto* game = canvas ? canvas->Get<ExamGameShowHandler>() : nullptr;
    if (!game) return;
    canvas->SetName("GameShowExamCanvas");
    // The exam and its size are set before the canvas is activated, so that they are in place for
    // whatever runs then.
    game->examName = currentExamID;
    game->sizeInQuestions = kAnswersToWin;
    canvas->SetActive(true);
}
