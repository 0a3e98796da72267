#pragma once
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/toggle.h"

class ExamGameShowHandler;

// The alternatives of a quiz show, the button that decides for one, and the clock.
class ExamGameChoicePicker : public Component {
public:
    using AlternativeListener = Callback<const std::string&>;
    using TimeOverListener = Callback<>;

    std::vector<Ref<Toggle>> choicesToggles;  // named after their keys, "A" to "E"
    Ref<Button> decideBtn;
    Ref<Image> timer;
    float time = 120, totalTime = 120;  // seconds
    float timeScale = 1;                // 0: the clock stands still
    AlternativeListener choiceListener;
    TimeOverListener timeOverListener;

    void ResetPicker();
    void SetTimeRemaining(float t);  // a share
    void ToggleChanged(bool active, Toggle* t);
    void DecisionMade();
    void SetChoicesInactive(const std::vector<std::string>& choices);  // by their keys; the others can be picked again
    void AddTimeToClock(float percentage);

    void OnStart() override;
    void OnUpdate() override;

private:
    Toggle* Chosen() const;
    void ShowTime(float share);
};

// One of the learner's helps, which can be used a few times.
class SpecialGameButton : public Component {
public:
    Ref<ExamGameShowHandler> gameHandler;
    std::string type = "skip";  // or "time", "vote", "wheel"
    int resourceCount = 1;      // uses left
    Ref<Button> myButton;
    Ref<TextGraphic> myCountText;
    bool allowUse = true;  // not while the question changes

    void UseResource();
    void ActuallyUseResource();

    void OnStart() override;
    void OnUpdate() override;
};
