/*
 * Reads the sliders in every update, writes their values with units and fills them into the
 * formula; a click hands the same sliders to the run. TimeForDistance decides both whether the
 * start button can be pressed and how long the run to a distance lasts, so the two agree. The
 * kinds are checked one by one, not as alternatives: with two flags set, the later one overwrites
 * the formula and starts its run after the other's. As isMUSimulator begins as true, a panel of
 * another kind has to switch it off.
 */
#include "simulations/science/kinematics/simulation_panel.h"

#include <cmath>

#include "foundation/text/language_manager.h"
#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(SimulationPanelHandler, FIELD(myRunSimulator), FIELD(spaceValueText), FIELD(speedValueText), FIELD(accValueText),
                   FIELD(isMUSimulator), FIELD(spaceSliderMU), FIELD(speedSliderMU), FIELD(timeSliderMU), FIELD(spaceValueMU),
                   FIELD(speedValueMU), FIELD(timeValueMU), FIELD(isMUVVTSimulator), FIELD(speedSliderMUVVT), FIELD(accSliderMUVVT),
                   FIELD(timeSliderMUVVT), FIELD(speedValueMUVVT), FIELD(accValueMUVVT), FIELD(timeValueMUVVT), FIELD(isMUVSTSimulator),
                   FIELD(spaceSliderMUVST), FIELD(speedSliderMUVST), FIELD(accSliderMUVST), FIELD(timeSliderMUVST), FIELD(spaceValueMUVST),
                   FIELD(speedValueMUVST), FIELD(accValueMUVST), FIELD(timeValueMUVST), FIELD(isMUVTorSimulator), FIELD(speedSliderMUVTor),
                   FIELD(accSliderMUVTor), FIELD(dSSliderMUVTor), FIELD(speedValueMUVTor), FIELD(accValueMUVTor), FIELD(dSValueMUVTor),
                   FIELD(squared), FIELD(formulaDynamic), FIELD(startButton), METHOD(ButtonClick), OPEN_TO_CONTENT);

// ---- numbers and units ----

static std::string Number(float value, int decimals) { return LanguageManager::GetCultureInfo().Format(RoundTo(value, decimals), decimals); }

std::string SimulationPanelHandler::Space(float metres) const { return Number(metres, 0) + " m"; }
std::string SimulationPanelHandler::Speed(float value) const { return Number(value, 1) + " m/s"; }
// Completes the unit of speed: `squared` goes directly behind "m/s".
std::string SimulationPanelHandler::Acceleration(float value) const { return Speed(value) + squared; }
std::string SimulationPanelHandler::Time(float seconds) const { return Number(seconds, 0) + " s"; }

// A missing slider counts as 0 and a missing label is passed over, so a panel needs only the parts
// of its own kind.
static float ValueOf(const Ref<Slider>& slider) { return slider ? slider->Value() : 0; }
static void Write(const Ref<Label>& label, std::string text) {
    if (label) label->SetText(std::move(text));
}

// ---- what it shows ----

void SimulationPanelHandler::OnStart() {
    // Kept because Show overwrites the label, and with it the places for the values.
    if (formulaDynamic) origFormulaText = formulaDynamic->Text();
}

// Begins with the first text each time and replaces in the order of the list. A place that another
// one begins with has to come after it.
void SimulationPanelHandler::Show(const Places& places) {
    std::string text = origFormulaText;
    for (const auto& [place, value] : places) text = ReplaceAll(std::move(text), place, value);
    Write(formulaDynamic, std::move(text));
}

void SimulationPanelHandler::OnUpdate() {
    // Asks for the text only while the sign is still there.
    if (squared == "**") squared = LanguageManager::GetMessage("CinematicaTerms", "Squared", "Translation");
    if (isMUSimulator) ShowMU();
    if (isMUVVTSimulator) ShowMUVVT();
    if (isMUVSTSimulator) ShowMUVST();
    if (isMUVTorSimulator) ShowMUVTor();
    ShowRunner();
}

void SimulationPanelHandler::ShowMU() {
    const float s0 = ValueOf(spaceSliderMU), v = ValueOf(speedSliderMU), t = ValueOf(timeSliderMU);
    Write(spaceValueMU, Space(s0));
    Write(speedValueMU, Speed(v));
    Write(timeValueMU, Time(t));
    // "@S0" goes before "@S": the other way round, a result of 50 would turn "@S0" into "500".
    Show({{"@S0", Number(s0, 0)}, {"@V", Number(v, 1)}, {"@t", Number(t, 0)}, {"@S", Concat(int(s0) + int(v * t))}});
}

void SimulationPanelHandler::ShowMUVVT() {
    const float v0 = ValueOf(speedSliderMUVVT), a = ValueOf(accSliderMUVVT), t = ValueOf(timeSliderMUVVT);
    Write(speedValueMUVVT, Speed(v0));
    Write(accValueMUVVT, Acceleration(a));
    Write(timeValueMUVVT, Time(t));
    // With 2 m/s, 1.5 m/s2 and 4 s the result is 2 + 6 = 8 m/s.
    Show({{"@v0", Number(v0, 1)}, {"@a", Number(a, 1)}, {"@t", Number(t, 0)}, {"@V", Number(v0 + a * t, 1)}});
}

void SimulationPanelHandler::ShowMUVST() {
    const float s0 = ValueOf(spaceSliderMUVST), v0 = ValueOf(speedSliderMUVST), a = ValueOf(accSliderMUVST), t = ValueOf(timeSliderMUVST);
    Write(spaceValueMUVST, Space(s0));
    Write(speedValueMUVST, Speed(v0));
    Write(accValueMUVST, Acceleration(a));
    Write(timeValueMUVST, Time(t));
    // With 10 m, 2 m/s, 1 m/s2 and 4 s the result is 10 + 8 + 8 = 26 m. "@s0" and "@S" differ in
    // case, so their order doesn't matter.
    Show({{"@s0", Number(s0, 1)}, {"@v0", Number(v0, 1)}, {"@a", Number(a, 1)}, {"@t", Number(t, 0)}, {"@S", Number(s0 + v0 * t + a * t * t / 2, 0)}});
}

void SimulationPanelHandler::ShowMUVTor() {
    const float v0 = ValueOf(speedSliderMUVTor), a = ValueOf(accSliderMUVTor), way = ValueOf(dSSliderMUVTor);
    const bool arrives = TimeForDistance(v0, a, way).has_value();
    Write(speedValueMUVTor, Speed(v0));
    Write(accValueMUVTor, Acceleration(a));
    Write(dSValueMUVTor, Space(way));
    // The speed follows without the time: 3 m/s and 2 m/s2 over 4 m give the root of 9 + 16, so 5
    // m/s. The root is taken only if he arrives, which rules out a negative number below it.
    Show({{"@v0", Number(v0, 1)}, {"@a", Number(a, 1)}, {"@dS", Number(way, 0)}, {"@V", arrives ? Number(std::sqrt(v0 * v0 + 2 * a * way), 1) : "--"}});
    if (startButton) startButton->SetInteractable(arrives);
}

void SimulationPanelHandler::ShowRunner() {
    if (!myRunSimulator) return;
    Write(spaceValueText, "s = " + Space(myRunSimulator->GetCurrentSpace()));
    Write(speedValueText, "v = " + Speed(myRunSimulator->GetCurrentSpeed()));
    Write(accValueText, "a = " + Acceleration(myRunSimulator->GetCurrentAcceleration()));
}

// ---- the start ----

std::optional<float> TimeForDistance(float speed, float acceleration, float distance) {
    // Solves distance = speed * t + acceleration * t * t / 2 for t.
    float time;
    if (acceleration == 0) {
        time = speed == 0 ? 0 : distance / speed;
    } else {
        // Where the runner turns back too early, the number below the root is negative. The root
        // is then NaN, which passes through the lines below and fails the check for a finite time.
        const float end = std::sqrt(speed * speed + 2 * acceleration * distance);
        const float first = -(end + speed) / acceleration, second = (end - speed) / acceleration;
        // The earlier time counts, unless it lies before the start. 8 m/s, -2 m/s2 and 12 m give 6
        // and 2, so 2; from rest, 2 m/s2 and 16 m give -4 and 4, so 4.
        time = std::min(first, second) < 0 ? std::max(first, second) : std::min(first, second);
    }
    // A negative time is left where he runs the other way: -2 m/s for 5 m gives -2.5.
    return std::isfinite(time) && time >= 0 ? std::optional(time) : std::nullopt;
}

void SimulationPanelHandler::ButtonClick() {
    if (!myRunSimulator) return LogError("There is no run for the panel ", object->Path());
    CinematicaRunCycleStep& run = *myRunSimulator;
    if (isMUSimulator) run.Simulate(ValueOf(spaceSliderMU), ValueOf(speedSliderMU), 0, ValueOf(timeSliderMU));
    // This kind has no slider for the place, so the run starts at 0.
    if (isMUVVTSimulator) run.Simulate(0, ValueOf(speedSliderMUVVT), ValueOf(accSliderMUVVT), ValueOf(timeSliderMUVVT));
    if (isMUVSTSimulator) run.Simulate(ValueOf(spaceSliderMUVST), ValueOf(speedSliderMUVST), ValueOf(accSliderMUVST), ValueOf(timeSliderMUVST));
    if (isMUVTorSimulator) {
        const float speed = ValueOf(speedSliderMUVTor), acceleration = ValueOf(accSliderMUVTor);
        const auto time = TimeForDistance(speed, acceleration, ValueOf(dSSliderMUVTor));
        // Checked here too, as a panel may have no startButton to switch off.
        if (time) run.Simulate(0, speed, acceleration, *time);
    }
}
