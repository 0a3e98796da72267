#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// What a learner reads after an answer. It lies on the panel that the question stands in.
class QelMCQuizFeedbackGUIHandler : public Component {
public:
    Ref<RichLabel> explanationTxt;
    Ref<RectTransform> card;  // moves to the panel's lower edge
    Ref<Button> nextButton;   // has the keyboard's focus from the start
    bool destroySelfAfterNext = true;

    void Initialize(const std::string& explanation, Callback<> nextListener);
    void StandOver(RectTransform* question) { question_ = question; }
    void UserClickedNext();

    void OnStart() override;
    void OnLateUpdate() override;

private:
    Callback<> nextListener_;
    Ref<RectTransform> question_;
};
