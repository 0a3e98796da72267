/*
 * Keeps one entry of a lesson's step list up to date: its number, title, icons and the marks for
 * the current and for visited steps. Initialize has to come first, as it ties the entry to its
 * lesson and index, on which the visited mark, the click and the scrolling depend. Later calls to
 * SetSelected move the marks, and a click hands the index back to the lesson.
 */
#include "lesson_player/core/step_selector.h"

#include <algorithm>

#include "accounts/progress/achievements.h"
#include "lesson_player/core/step.h"

REGISTER_COMPONENT(StepSelectorGUIHandler, FIELD(myButton), FIELD(indexTxt), FIELD(titleTxt), FIELD(myIconForeground),
                   FIELD(myIconBackground), FIELD(defaultForeground), FIELD(defaultBackground), FIELD(selectionFeedback),
                   FIELD(seenFeedback), METHOD(Clicked));

void StepSelectorGUIHandler::Initialize(int index, QelMCLesson* manager) {
    myManager = manager;
    ChangeIndex(index);
    if (myButton) myButton->onClick.Add(this, &StepSelectorGUIHandler::Clicked);
    // Needs the lesson and the index set above, or no step would be found.
    wasSelected = WasSeenBefore();
    if (seenFeedback) seenFeedback->SetActive(wasSelected);
}

void StepSelectorGUIHandler::SetSlideIcons(std::shared_ptr<Sprite> foregroundIcon, std::shared_ptr<Sprite> backgroundIcon) {
    if (myIconForeground) myIconForeground->SetSprite(foregroundIcon ? foregroundIcon : defaultForeground);
    if (myIconBackground) myIconBackground->SetSprite(backgroundIcon ? backgroundIcon : defaultBackground);
}

void StepSelectorGUIHandler::ChangeIndex(int newIndex) {
    // Counted from 0, while the learner reads it from 1.
    myIndex = newIndex;
    if (indexTxt) indexTxt->SetText(Concat(newIndex + 1));
}

void StepSelectorGUIHandler::SetTitle(const std::string& newTitle) {
    if (titleTxt) titleTxt->SetText(newTitle);
}

// Also at an earlier visit: who goes on with a lesson sees where that was.
bool StepSelectorGUIHandler::WasSeenBefore() const {
    const auto* record = QelAchievementsManager::GetAchievementByID(QelAchievementsManager::currentExperience, false);
    // The cast turns a negative index into a huge number, so one comparison rules out both ends of
    // the range.
    const QelMCStep* step = myManager && size_t(myIndex) < myManager->steps.size() ? myManager->steps[size_t(myIndex)].Get() : nullptr;
    return record && step && std::ranges::find(record->stepsSeen, step->GetID()) != record->stepsSeen.end();
}

void StepSelectorGUIHandler::SetSelected(bool selected) {
    if (selectionFeedback) selectionFeedback->SetActive(selected);
    // Never goes back to false, so an entry that loses the selection shows the seen mark from then
    // on. While it is selected, only the selection mark is lit.
    wasSelected = wasSelected || selected;
    if (seenFeedback) seenFeedback->SetActive(wasSelected && !selected);
}

// On upright screens the list opens when it is asked for.
void StepSelectorGUIHandler::OnEnable() {
    if (myManager && myManager->currStep == myIndex) StartRoutine(ComeIntoSight());
}

Routine StepSelectorGUIHandler::ComeIntoSight() {
    // Gives the list that was just turned on a frame to lay out its entries, before Reveal looks
    // for this one's place.
    co_await NextFrame();
    if (auto* list = object->GetNearest<ScrollView>()) list->Reveal(*Get<RectTransform>());
}

void StepSelectorGUIHandler::Clicked() {
    if (myManager) myManager->SelectStepToView(myIndex);
}
