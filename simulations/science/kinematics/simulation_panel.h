#pragma once
#include "engine/ui/slider.h"
#include "simulations/science/kinematics/run.h"

// Where the learner sets the quantities of a run, sees its formula with them, and starts it. Flags say which of four
// kinds of run it offers:
//   MU       the same speed all the time
//   MUVVT    speed after a time, with one acceleration
//   MUVST    place after a time, with one acceleration
//   MUVTor   speed after a distance, with one acceleration
class SimulationPanelHandler : public Component {
public:
    Ref<CinematicaRunCycleStep> myRunSimulator;
    Ref<Label> spaceValueText, speedValueText, accValueText;  // where the runner is now

    bool isMUSimulator = true;
    Ref<Slider> spaceSliderMU, speedSliderMU, timeSliderMU;
    Ref<Label> spaceValueMU, speedValueMU, timeValueMU;

    bool isMUVVTSimulator = false;
    Ref<Slider> speedSliderMUVVT, accSliderMUVVT, timeSliderMUVVT;
    Ref<Label> speedValueMUVVT, accValueMUVVT, timeValueMUVVT;

    bool isMUVSTSimulator = false;
    Ref<Slider> spaceSliderMUVST, speedSliderMUVST, accSliderMUVST, timeSliderMUVST;
    Ref<Label> spaceValueMUVST, speedValueMUVST, accValueMUVST, timeValueMUVST;

    bool isMUVTorSimulator = false;
    Ref<Slider> speedSliderMUVTor, accSliderMUVTor, dSSliderMUVTor;
    Ref<Label> speedValueMUVTor, accValueMUVTor, dSValueMUVTor;

    std::string squared = "**";   // behind a unit; a sign until its text is known
    Ref<Label> formulaDynamic;    // its first text has the places for the values
    Ref<Button> startButton;      // can't be pressed where no run does what is asked

    void ButtonClick();

    void OnStart() override;
    void OnUpdate() override;

private:
    using Places = std::vector<std::pair<std::string_view, std::string>>;

    std::string Space(float metres) const;
    std::string Speed(float value) const;
    std::string Acceleration(float value) const;
    std::string Time(float seconds) const;
    void Show(const Places& places);
    void ShowMU();
    void ShowMUVVT();
    void ShowMUVST();
    void ShowMUVTor();
    void ShowRunner();

    std::string origFormulaText;
};

// How long a runner takes for a distance; none where he never gets so far.
std::optional<float> TimeForDistance(float speed, float acceleration, float distance);
