/*
 * Runs rules that change a scene object when their condition matches the state of the
 * StepObjectBehavior holding them. Open first tells the extensions on the same object, then runs
 * the Start rules and schedules the idle ones; Close tells the extensions, runs the End rules and
 * rests in Sleep. A rule's command picks the helper, which reads inputOne and inputTwo in its own
 * way. The extensions show a menu or fade the camera background while the object is open.
 */
#include "scene_lessons/steps/legacy_rules.h"

#include <algorithm>

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "scene_lessons/steps/present.h"

REGISTER_RECORD(ObjectBehaviourAtribute, FIELD(condition), FIELD(inputOne), FIELD(inputTwo), FIELD(command), FIELD(target),
                FIELD(interactingObject), OPEN_TO_CONTENT);
REGISTER_COMPONENT(StepObjectBehavior, FIELD(currentState), FIELD(showPH), FIELD(pulseIndicators), FIELD(Behaviours),
                   OVERLOAD(Execute), METHOD(Open), METHOD(OpenDelayed), METHOD(Close), METHOD(OpenState), METHOD(CloseState),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SOBase, OPEN_TO_CONTENT);
REGISTER_COMPONENT(SOBottomMenu, BASE(SOBase), FIELD(configs), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SOBottomMenuGeneric, BASE(SOBottomMenu), FIELD(objs), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SOCameraColor, BASE(SOBase), FIELD(stepColor), FIELD(divider), OPEN_TO_CONTENT);

static constexpr float kOpening = 3;  // seconds until the idle rules

// ---- rules ----

using Rule = ObjectBehaviourAtribute;

static std::string Mode(const std::string& text) { return ToLowerAscii(Trim(text)); }

// What a switch that is on becomes: by the word "on" or "off", else the other way round.
static bool Switched(const std::string& mode, bool isOn) { return mode == "on" || (mode != "off" && !isOn); }

static void SwitchComponent(const Rule& rule) {
    const ClassInfo* type = FindClass(rule.inputOne);
    Component* component = type ? rule.target->Get(*type) : nullptr;
    if (component) component->SetEnabled(Switched(Mode(rule.inputTwo), component->IsEnabled()));
}

static void SwitchMeshes(const Rule& rule) {
    // Each mesh flips from its own state, so with a word other than on or off the shown parts of a
    // half-hidden model vanish and the hidden ones appear.
    for (MeshRenderer* mesh : rule.target->GetAllBelow<MeshRenderer>()) {
        mesh->SetEnabled(Switched(Mode(rule.inputTwo), mesh->IsEnabled()));
    }
}

static void PlayClip(const Rule& rule) {
    auto* clips = rule.target->Get<Animation>();
    // Without a speed both kinds of player get the name; with one, only a clip of Animation can
    // play, since the speed is set on that clip.
    if (rule.inputTwo.empty()) {
        if (auto* animator = rule.target->Get<Animator>()) animator->Play(rule.inputOne);
        if (clips) clips->Play(rule.inputOne);
        return;
    }
    const auto speed = ParseNumber(rule.inputTwo);
    ClipState* clip = clips ? clips->State(rule.inputOne) : nullptr;
    if (!speed || !clip) return;
    clip->SetNormalizedTime(*speed < 1 ? 1 : 0);
    clips->Play(rule.inputOne);
    clip->speed = *speed;
}

static void Send(const Rule& rule, const Argument& argument) {
    if (rule.target->SendMessage(rule.inputOne, argument)) return;
    LogError("StepObjectBehavior: nobody on ", rule.target->Name(), " answers the message ", rule.inputOne);
}

static void SendIfActive(const Rule& rule) {
    if (!rule.target->IsActive()) return;
    // An empty inputTwo sends the message without an argument, whatever the command; text that is
    // no number sends nothing for the number commands.
    if (rule.inputTwo.empty()) return Send(rule, {});
    if (rule.command == Rule::SendMessageSTR) return Send(rule, rule.inputTwo);
    if (rule.command == Rule::SendMessageINT) {
        if (const auto number = ParseInt(rule.inputTwo)) Send(rule, *number);
    } else if (const auto number = ParseNumber(rule.inputTwo)) {
        Send(rule, *number);
    }
}

static void ChangeLights(const Rule& rule) {
    const auto number = ParseNumber(rule.inputOne);
    if (!number) return;
    std::string mode = Mode(rule.inputTwo);
    const bool isGroup = mode.starts_with("group");
    // "groupadd" leaves "add": with 0.5, a light of intensity 1 below the target becomes 1.5. A
    // word that is none of the three sets the intensity to the number itself.
    if (isGroup) mode.erase(0, 5);
    Light* own = rule.target->Get<Light>();
    for (Light* light : isGroup ? rule.target->GetAllBelow<Light>() : std::vector<Light*>{own}) {
        if (!light) continue;
        const float now = light->intensity;
        light->intensity = mode == "multiply" ? now * *number : mode == "add" ? now + *number : mode == "minus" ? now - *number : *number;
    }
}

static void Place(const Rule& rule) {
    const auto number = ParseNumber(rule.inputOne);
    const std::string mode = Mode(rule.inputTwo);
    const bool isGlobal = mode.starts_with("setglobal");
    // "SetGlobalY" arrives as "setglobaly"; dropping nine letters leaves "y", and 'y' - 'x' is
    // index 1. Only that coordinate changes.
    const std::string axis = mode.starts_with("set") ? mode.substr(isGlobal ? 9 : 3) : "";
    if (!number || (axis != "x" && axis != "y" && axis != "z")) return;
    Transform& transform = *rule.target->transform;
    Vec3 position = isGlobal ? transform.Position() : transform.LocalPosition();
    position[axis[0] - 'x'] = *number;
    isGlobal ? transform.SetPosition(position) : transform.SetLocalPosition(position);
}

void ObjectBehaviourAtribute::Execute(const std::string& state) const {
    if (ToLowerAscii(condition) != ToLowerAscii(state) || !target) return;
    switch (command) {
        // An empty inputTwo leaves the switch alone here, although Switched would flip it.
        case ToggleComponent: return inputTwo.empty() ? void() : SwitchComponent(*this);
        case ToggleMesh: return inputTwo.empty() ? void() : SwitchMeshes(*this);
        case ToggleActive: return inputTwo.empty() ? void() : target->SetActive(Switched(Mode(inputTwo), target->IsActive()));
        case PlayAnimation: return PlayClip(*this);
        case SendMessageSTR:
        case SendMessageINT:
        case SendMessageFLT: return SendIfActive(*this);
        case ChangeLightValue: return ChangeLights(*this);
        case SetPosition: return Place(*this);
        // Unlike the other messages, this one is sent to an inactive target too.
        case SendMessageGO: return Send(*this, interactingObject);
    }
}

// ---- states ----

void StepObjectBehavior::Execute() {
    // State and rules are copied because a rule may send a message that changes them while the
    // loop runs.
    const std::string state = currentState;
    for (const ObjectBehaviourAtribute& rule : std::vector(Behaviours)) rule.Execute(state);
}

void StepObjectBehavior::Execute(const std::string& newState) {
    currentState = newState;
    Execute();
}

// The rules are those of the state that it has by then.
void StepObjectBehavior::DelayedExecute(float delay, const std::string& newState) {
    // The state changes at once, only its rules wait. If Close comes first, the late call finds
    // Sleep and the idle rules do not run.
    currentState = newState;
    CallLater("Execute", delay);
}

void StepObjectBehavior::Open() {
    for (SOBase* extension : object->GetAll<SOBase>()) extension->OnBegin();
    OpenState();
}

void StepObjectBehavior::OpenState() { OpenDelayed(kOpening); }

void StepObjectBehavior::OpenDelayed(float delay) {
    Execute("Start");
    DelayedExecute(delay, "idle");
}

void StepObjectBehavior::Close() {
    for (SOBase* extension : object->GetAll<SOBase>()) extension->OnEnd();
    CloseState();
}

void StepObjectBehavior::CloseState() {
    Execute("End");
    // Set without Execute, so rules for Sleep do not run on closing.
    currentState = "Sleep";
}

// ---- extensions ----

void SOBottomMenu::OnStart() {
    // The menu goes by the object's name, which OnBegin and OnEnd use again, so the name must not
    // change in between.
    LessonInterface::Get().CreateToggleMenu(object->Name(), configs, Callback<const std::string&>(this, &SOBottomMenu::MenuItemClicked));
}

void SOBottomMenu::OnBegin() {
    if (configs.empty()) return;
    LessonInterface::Get().ShowToggleMenu(object->Name(), configs.front().id);
    MenuItemClicked(configs.front().id);
}

void SOBottomMenu::OnEnd() { LessonInterface::Get().HideToggleMenu(object->Name()); }

void SOBottomMenuGeneric::MenuItemClicked(const std::string& btnId) {
    // An id that matches no name switches all of them off.
    ForEachPresent(objs, [&](SceneObject& each) { each.SetActive(each.Name() == btnId); });
}

void SOCameraColor::OnStart() {
    if (const Camera* camera = Camera::Main()) defaultColor = camera->background;
}

void SOCameraColor::FadeTo(Color color) {
    // A fade still running is stopped, or two would write the background in turns; the new one
    // starts from the colour reached so far.
    StopRoutines();
    if (const Camera* camera = Camera::Main()) StartRoutine(Fade(camera->background, color));
}

Routine SOCameraColor::Fade(Color from, Color to) {
    // A divider of 25 gives 26 frames, from 0/25 to 25/25, so the end colour is reached exactly. A
    // divider of 0 gives one frame at the end colour.
    for (float i = 0; i <= divider; ++i) {
        if (Camera* camera = Camera::Main()) camera->background = Blend(from, to, divider > 0 ? i / divider : 1);
        co_await EndOfFrame();
    }
}
