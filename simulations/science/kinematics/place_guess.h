#pragma once
#include "engine/ui/slider.h"
#include "simulations/science/kinematics/run.h"

// The learner says beforehand where a run will end, plants a flag there, and hears afterwards how far off it was.
class PlaceGuess : public Component {
public:
    Ref<CinematicaRunCycleStep> run;
    Ref<Slider> guess;      // metres from the start
    Ref<Label> guessText;
    Ref<Transform> flag;    // on the track
    Ref<Label> verdict;
    std::string terms;      // file of the verdicts "guessRight", "guessShort" and "guessFar"; "@" is the distance

    void OnEnable() override { Judge(false); }
    void OnLateUpdate() override;

private:
    void Judge(bool isDone);

    float lastGuess = 0;
    bool wasRunning = false;
};
