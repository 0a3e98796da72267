// The learner's helps in a quiz show.
#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/math/random.h"
#include "scene_lessons/interface/exams/quiz_show.h"

static constexpr float kBonus = 0.2f;  // of the time, for looking at the vote or the wheel

// A whole totalTime is added and then capped, so the clock is full again whatever was left.
void ExamGameShowHandler::UseTimeTool() {
    if (choicePicker) choicePicker->AddTimeToClock(1);
}

// The routine is stopped before the popups close, as it would go on moving sliders or the wheel
// behind them.
void ExamGameShowHandler::CloseHelps() {
    helping.Stop();
    for (const auto& popup : {voteResultPopup, wheelResultPopup}) {
        if (popup) popup->SetActive(false);
    }
}

// ---- the vote ----

// The right alternative gets a good part of the votes; sometimes a wrong one gets more.
static float Votes(bool isRight) {
    // The inner draw sets one bound of the outer one. The right alternative gets at least 30, a
    // wrong one at most 80, so 35 against 70 can happen.
    return isRight ? RandomFloat(RandomFloat(30, 50), 100) : RandomFloat(0, RandomFloat(10, 80));
}

void ExamGameShowHandler::UseVoteTool() {
    CloseHelps();
    if (choicePicker) choicePicker->AddTimeToClock(kBonus);
    for (const auto& slider : alternativeVoteSliders) {
        if (slider) slider->SetValue(0);
    }
    if (voteResultPopup) voteResultPopup->SetActive(true);

    alternativeVoteValues.clear();
    // One value for each key, in the order of the keys, so that a value and its slider share an
    // index. Keys without an alternative get 0.
    for (const std::string& key : alternativeKeys) {
        const auto alternative = alternativesByKey.find(key);
        alternativeVoteValues.push_back(alternative == alternativesByKey.end() ? 0 : Votes(alternative->second.correct));
    }
    const float all = std::accumulate(alternativeVoteValues.begin(), alternativeVoteValues.end(), 0.0f);
    // Turns votes into shares of the sum: 60, 20 and 20 become 0.6, 0.2 and 0.2. The test avoids a
    // division by 0.
    for (float& value : alternativeVoteValues) value = all > 0 ? value / all : 0;
    helping = StartRoutine(FillVoteValues());
}

Routine ExamGameShowHandler::FillVoteValues() {
    constexpr float kSeconds = 1.5f;
    for (float time = 0; time < kSeconds;) {
        co_await NextFrame();
        time += FrameTime();
        for (size_t i = 0; i < std::min(alternativeVoteSliders.size(), alternativeVoteValues.size()); ++i) {
            // The cap lets the last frame, which may pass kSeconds, end exactly on the value.
            // Halfway, at 0.75 seconds, a share of 0.6 stands at 0.3.
            if (const auto& slider = alternativeVoteSliders[i]) slider->SetValue(std::min(time / kSeconds, 1.0f) * alternativeVoteValues[i]);
        }
    }
}

// ---- the wheel ----

static constexpr Vec3 kClockwise{0, 0, -1};

void ExamGameShowHandler::UseWheelTool() {
    CloseHelps();
    if (choicePicker) choicePicker->AddTimeToClock(kBonus);
    if (!wheel) return;
    // The spin below is nearly the same each time, so the random start is what makes the result
    // vary.
    wheel->Turn(kClockwise, float(46 * RandomInt(0, 8)));
    if (wheelResultPopup) wheelResultPopup->SetActive(true);
    helping = StartRoutine(RotateTheWheel());
}

Routine ExamGameShowHandler::RotateTheWheel() {
    constexpr float kAcceleration = 800, kBrake = 80;  // degrees per second, each second
    if (choicePicker) choicePicker->timeScale = 0;
    if (wheelFeedback) wheelFeedback->SetText("");
    co_await NextFrame();
    float speed = 0;
    for (float left = 0.5f; left > 0; co_await NextFrame()) {
        left -= FrameTime();
        // Half a second brings the speed to about 400 degrees per second, and the brake then needs
        // about 5 seconds: roughly 100 and 1000 degrees of turning.
        speed += kAcceleration * FrameTime();
        wheel->Turn(kClockwise, speed * FrameTime());
    }
    for (; speed > 0; co_await NextFrame()) {
        speed -= kBrake * FrameTime();
        wheel->Turn(kClockwise, speed * FrameTime());
        // Set after the turn, so the last number shown is the one DropWrongAlternatives gets.
        if (wheelFeedback) wheelFeedback->SetText(ReplaceAll(numberFeedback, "X", Concat(GetWheelNumber())));
    }
    co_await Seconds(2);
    DropWrongAlternatives(GetWheelNumber());
    if (choicePicker) choicePicker->timeScale = 1;
    if (wheelResultPopup) wheelResultPopup->SetActive(false);
}

// Eight sectors, each number twice. The pointer stands above the wheel.
int ExamGameShowHandler::GetWheelNumber() const {
    const float angle = wheel ? std::round(wheel->LocalEuler().z * 100) / 100 : 0;  // 45 may read back as 45.000004
    // Opposite sectors have the same number, so half a turn is enough to tell them apart; adding
    // 360 lifts negative angles. An angle of 200 gives 20 and so 3, and -100 gives 80 and so 0.
    const float half = std::fmod(angle + 360, 180.0f);
    if (half <= 45) return 3;
    return half < 90 ? 0 : half < 135 ? 1 : 2;
}

void ExamGameShowHandler::DropWrongAlternatives(int count) {
    std::vector<std::string> wrong, missing = KeysWithoutAlternative();
    bool keepsRightOne = false;
    for (const auto& [key, alternative] : alternativesByKey) {
        // Only the first right alternative in key order is kept; further right ones count as
        // wrong. With "C" right among five and a number of 2, the list is A, B, D, E, and two
        // random entries are then taken off it, which spares them.
        if (keepsRightOne || !alternative.correct) wrong.push_back(key);
        keepsRightOne |= alternative.correct;
    }
    while (int(wrong.size()) > count) wrong.erase(wrong.begin() + RandomInt(0, int(wrong.size())));
    // SetChoicesInactive makes every key usable that isn't listed, so the keys without an
    // alternative must be named again.
    wrong.insert(wrong.end(), missing.begin(), missing.end());
    if (choicePicker) choicePicker->SetChoicesInactive(wrong);
}
