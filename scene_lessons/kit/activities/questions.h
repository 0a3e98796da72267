#pragma once
#include <string>
#include <vector>

#include "scene_lessons/basics/color_fade.h"
#include "scene_lessons/camera_input/pointer/mover.h"

class OstikpAnswer;

// A question asked by things in the scene. Some of them are seen, some move while it is open, others once it is answered.
class OstikQuestion : public Component {
public:
    std::string correctAnswer;  // none: the name of its object
    std::vector<Ref<Mover>> whileActive, whenCorrect;
    std::vector<Ref<SceneObject>> toActivate;

    void Reset();
    void Activate();
    void Correct();

    void OnStart() override;
    void OnEnable() override { Reset(); }
};

// Asks its questions in any order; one that was answered wrongly comes again.
class QuestionManager : public Component {
public:
    std::vector<Ref<OstikQuestion>> questions;
    bool autoStart = true;  // when it is switched on
    Ref<Transform> review;  // shown when the tries are used up
    int tries = 1;
    Event<> onSolved;       // the last question was answered

    std::vector<Ref<OstikQuestion>> toAnswer;  // not asked yet
    Ref<OstikQuestion> current;

    void Reset();
    void StartQuestions();
    void ResetSetup();
    void PickQuestion();
    void SelectAnswer(OstikpAnswer* answer);
    void CurrentReset();
    void WrongAnswer();

    void OnEnable() override { Reset(); }

private:
    Routine Begin();
};

// A thing that is clicked to answer. It needs a collider and a DragByCollider.
class OstikpAnswer : public Component {
public:
    Color neutralColor, inactiveColor;
    std::string answer;
    Ref<ColorFade> toColor;  // flashes when it is wrong; its renderer shows the two colours
    Ref<QuestionManager> manager;  // none: the nearest one above
    std::vector<Ref<Mover>> movers;  // played when it is right

    void Reset();
    void Activate() { SetOpen(true); }
    void Deactivate() { SetOpen(false); }
    void RightAnswer();
    void WrongAnswer();
    void WasClicked();

    void OnStart() override;
    void OnEnable() override { Reset(); }

private:
    void SetOpen(bool open);
};
