#pragma once
#include "engine/ui/slider.h"
#include "simulations/math/function_graph/polynomial.h"
#include "simulations/science/kinematics/run.h"

// The learner plans a run, lets it happen, and hears at its end how near it came.
class RunChallenge : public Component {
public:
    Ref<CinematicaRunCycleStep> run;
    Ref<Label> verdict;
    std::string terms;  // file of the verdicts

    void OnEnable() override { Show({}); }
    void OnLateUpdate() override;

protected:
    virtual std::string Judge() = 0;
    std::string Term(const char* id) const;
    void Show(const std::string& text);

private:
    bool wasRunning = false;
};

// Where will he be? The learner plants a flag there. Terms: "guessRight", "guessShort", "guessFar"; "@" is the distance.
class PlaceGuess : public RunChallenge {
public:
    Ref<Slider> guess;  // metres from the start
    Ref<Label> guessText;
    Ref<Transform> flag;  // on the track

    void OnLateUpdate() override;

protected:
    std::string Judge() override;

private:
    float lastGuess = 0;
};

// Which run has this curve? Its first speed and its acceleration are to be found. Terms: "curveRight", "curveSteeper",
// "curveFlatter" for its beginning, "curveMoreBent", "curveLessBent".
class CurveToMatch : public RunChallenge {
public:
    Ref<Slider> speed, acceleration, time;
    Ref<SceneObject> settings;    // when they are seen again after a success, there is a new curve
    Ref<Fnc_FPolinomio> goal;     // place after seconds: a term for the speed, and one for half the acceleration
    Ref<Fnc_FCProduto> timeScale;  // of the graphs, which show the curve before the first run

    void OnEnable() override;
    void OnLateUpdate() override;

protected:
    std::string Judge() override;

private:
    void ChooseCurve();

    bool isSolved = false;
};
