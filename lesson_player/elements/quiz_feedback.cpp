/*
 * Fills a feedback panel with an explanation, passes the learner's click to a listener and keeps
 * the card at the lower edge of the question's panel. Initialize sets text and listener,
 * UserClickedNext calls the listener, and OnLateUpdate places the card anew from the current world
 * rectangles.
 */
#include "lesson_player/elements/quiz_feedback.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"

REGISTER_COMPONENT(QelMCQuizFeedbackGUIHandler, FIELD(explanationTxt), FIELD(card), FIELD(nextButton), FIELD(destroySelfAfterNext),
                   METHOD(UserClickedNext));

void QelMCQuizFeedbackGUIHandler::Initialize(const std::string& explanation, Callback<> nextListener) {
    if (explanationTxt) {
        explanationTxt->SetText(explanation);
        explanationTxt->object->SetActive(!explanation.empty());
    }
    if (nextListener) nextListener_ = std::move(nextListener);
}

void QelMCQuizFeedbackGUIHandler::UserClickedNext() {
    // The listener may destroy this panel, so self is tested before the members are read again.
    const Ref<QelMCQuizFeedbackGUIHandler> self = this;
    nextListener_();
    if (self && destroySelfAfterNext) object->Destroy();
}

void QelMCQuizFeedbackGUIHandler::OnStart() {
    if (nextButton) SetFocus(nextButton->object);
}

// The panel may be moved meanwhile.
void QelMCQuizFeedbackGUIHandler::OnLateUpdate() {
    auto* content = card ? card->Get<LayoutGroup>() : nullptr;
    if (!content || !card->ParentRect()) return;
    constexpr float kMargin = 24, kWidest = 640;
    const Rect screen = card->ParentRect()->WorldRect();
    const Mask* panel = question_ ? question_->object->GetNearest<Mask>() : nullptr;
    const Rect place = panel ? static_cast<RectTransform*>(panel->transform)->WorldRect() : screen;
    // The floor keeps the divisions below from dividing by zero.
    const float scale = std::max(card->ParentRect()->Scale().x, 0.001f);
    const Vec2 from = (place.min - screen.min) / scale, room = place.Size() / scale - 2 * kMargin;
    // In a place 800 wide at scale 1, room is 752 and the card 640, so it starts at 24 + 56 = 80.
    const float width = std::min(room.x, kWidest);
    card->SetAnchors(Vec2(0), Vec2(0));
    card->SetPivot(Vec2(0));
    card->SetAnchoredPosition(from + Vec2(kMargin + (room.x - width) / 2, kMargin));
    card->SetSizeDelta({width, std::min(content->Wish(SizeKind::Preferred, 1), room.y)});
}
