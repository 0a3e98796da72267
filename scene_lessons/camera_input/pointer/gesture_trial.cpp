/*
 * Two components try out the gestures: OnStart registers callbacks with ScreenInput, which calls
 * them later as presses happen. One logs the gesture's name; the other writes it to labels and
 * also reads the pointer's state in OnUpdate. The handlers that come back are dropped, since
 * neither component changes them later.
 */
#include "scene_lessons/camera_input/pointer/gesture_trial.h"

REGISTER_COMPONENT(ScrInTest1, FIELD(targetCollider));
REGISTER_COMPONENT(ScrInTest2, FIELD(toggler), FIELD(toggleCollider), FIELD(actionCollider), FIELD(outputText), FIELD(dragText),
                   FIELD(validPos), FIELD(nTouches), FIELD(lastPos), FIELD(deltaPos));

void ScrInTest1::OnStart() {
    // The callback belongs to this component and so ends with it; that is why nothing is removed
    // by hand.
    const auto say = [this](const char* gesture) { return Callback<>(this, [gesture] { LogInfo(gesture); }); };
    ScreenInput::ShortClick(say("ShortClick"), targetCollider);
    ScreenInput::LongClick(say("LongClick"), targetCollider);
    ScreenInput::DoubleClick(say("DoubleClick"), targetCollider);
    ScreenInput::Drag(say("Drag"), targetCollider, 1);
    ScreenInput::DragStart(say("DragStart"), targetCollider, 1);
    ScreenInput::DragEnd(say("DragEnd"), targetCollider, 1);
    ScreenInput::Hold(say("Hold"), targetCollider, 2);
}

void ScrInTest2::OnStart() {
    const auto write = [this](const char* gesture) { return Callback<>(this, [this, gesture] { Write(gesture); }); };
    // The motion is read when the gesture calls back, not here, so the text shows the movement of
    // that frame.
    const auto writeMotion = [this](const char* gesture) { return Callback<>(this, [this, gesture] { WriteMotion(gesture); }); };
    ScreenInput::ShortClick({this, [this] {
        if (toggler) toggler->SetActive(!toggler->IsActiveSelf());
    }}, toggleCollider);
    ScreenInput::ShortClick(write("ShortClick"), actionCollider);
    ScreenInput::LongClick(write("LongClick"), actionCollider);
    ScreenInput::DoubleClick(write("DoubleClick"), actionCollider);
    ScreenInput::DragStart(write("DragStart"), actionCollider, 2);
    ScreenInput::DragEnd(write("DragEnd"), actionCollider, 2);
    // Drag and Hold share a button and a label: where both call in one frame, the text of the
    // later call stays.
    ScreenInput::Drag(writeMotion("Drag:"), actionCollider, 2);
    ScreenInput::Hold(writeMotion("Hold:"), actionCollider, 2);
}

static std::string InWords(Vec2 v) { return Concat(v.x, " ", v.y); }

// Keeps the last three gestures, oldest on top: a fourth pushes out the first.
void ScrInTest2::Write(const std::string& gesture) {
    lines.push_back(gesture);
    if (lines.size() > 3) lines.pop_front();
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    if (outputText) outputText->SetText(text);
}

void ScrInTest2::WriteMotion(const std::string& gesture) {
    if (dragText) dragText->SetText(gesture + InWords(ScreenInput::DeltaPos()));
}

void ScrInTest2::OnUpdate() {
    const ScreenInput& input = *ScreenInput::Instance();
    if (validPos) validPos->SetOn(input.OverGui());
    if (nTouches) nTouches->SetText(Concat(input.nTouches));
    if (lastPos) lastPos->SetText(InWords(input.lastCursorPosition));
    const Vec2 motion = input.deltaPosition;
    // A frame without motion leaves the text alone, so the last movement can still be read after
    // the pointer rests.
    if (deltaPos && motion != Vec2(0)) deltaPos->SetText(Concat(InWords(motion), " ", Length(motion)));
}
