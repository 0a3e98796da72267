/*
 * Turns scene objects on and off: in two opposed groups, in lists, by number, after a delay, by
 * language or along with the component itself. List changes go through the static helpers
 * SetActive and Flip, which pass over empty references. ObjectSwitch keeps the wish in activateA
 * and the last applied state in wasA, and its update applies the wish when the two differ.
 * Handlers that react to being disabled do nothing while the scene unloads.
 */
#include "scene_lessons/kit/messages/activation_switches.h"

#include <algorithm>

#include "engine/core/world.h"
#include "foundation/scene/reference_manager.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(ObjectSwitch, FIELD(listA), FIELD(listB), FIELD(activateA), FIELD(resetOnEnable), FIELD(unsetOnDisable), METHOD(Switch),
                   OVERLOAD(SetA), OVERLOAD(SetA, bool), METHOD(SetB), METHOD(CheckChange), METHOD(Set), METHOD(SetAll),
                   METHOD(SetAllActive), METHOD(SetAllDeactive), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OnDragObjectSwitch, BASE(ObjectSwitch), METHOD(OnDragStart), METHOD(OnDragEnd), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActivationList, FIELD(list), FIELD(deactivateOnDisable), METHOD(Activate), METHOD(Deactivate), METHOD(ActivateOne),
                   METHOD(DeactivateOne), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ModuleSwitch, FIELD(Modules), FIELD(turnOffAtStart), METHOD(turnAllOn), METHOD(turnAllOff), METHOD(ToggleAll),
                   METHOD(turnOn), METHOD(turnOff), METHOD(Toggle), METHOD(ToggleOn), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SwitchState, FIELD(startOff), FIELD(objs), METHOD(TurnOn), METHOD(TurnOff), METHOD(Toggle), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DelayedActivate, FIELD(targets), METHOD(On), METHOD(Off), METHOD(TurnOn), METHOD(TurnOff), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TurnOnTogether, FIELD(objects), FIELD(references), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActiveObjectLink, FIELD(objects), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActivateOrDeactivateOnAwake, FIELD(toActivate), FIELD(toDeactivate), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActivateBasedOnLanguage, FIELD(activeAt), OPEN_TO_CONTENT);
REGISTER_COMPONENT(AutoToggleMeshActivity, FIELD(meshObject), FIELD(highlightObject), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ObjectPlataformSwitch, FIELD(mode), FIELD(forPC), FIELD(forAndroid), OPEN_TO_CONTENT);

template <class Test>
static void SetActive(const ObjectList& objects, bool active, Test test) {
    // The loop runs over a copy, so a list that changes while its objects are switched does not
    // upset it.
    for (const auto& object : ObjectList(objects)) {
        if (object && test(*object)) object->SetActive(active);
    }
}
static void SetActive(const ObjectList& objects, bool active) {
    SetActive(objects, active, [](const SceneObject&) { return true; });
}
// Each object is flipped by its own flag, so a mixed group stays mixed, and an object listed twice
// ends as it began.
static void Flip(const ObjectList& objects) {
    for (const auto& object : ObjectList(objects)) {
        if (object) object->SetActive(!object->IsActiveSelf());
    }
}

// ---- A and B ----

void ObjectSwitch::SetA(bool a) {
    activateA = a;
    // The opposite value makes CheckChange see a difference even if a is already the current
    // choice. Switch leaves wasA alone, so two calls of it in one frame cancel out.
    wasA = !a;
}

void ObjectSwitch::CheckChange() {
    if (activateA != wasA) Set();
}

void ObjectSwitch::Set() {
    // The choice is noted before any object is switched. Both lists then follow the same value,
    // and a SetA made meanwhile stays pending for the next check.
    const bool a = wasA = activateA;
    SetActive(listA, a);
    SetActive(listB, !a);
}

// Reaches the shared objects too. The choice itself is not changed, so the lists stay like this
// until the next Set.
void ObjectSwitch::SetAll(bool set) {
    for (const ObjectList* list : {&listA, &listB, &listBoth}) SetActive(*list, set);
}

// With x, y in listA and y, z in listB, y moves to listBoth, leaving x and z. Otherwise Set would
// switch y twice, and listB would win. The shared ones are collected before either list is cut,
// since the search needs both whole.
void ObjectSwitch::FindShared() {
    const auto isIn = [](const ObjectList& list) {
        return [&list](const auto& object) { return std::ranges::find(list, object) != list.end(); };
    };
    std::ranges::copy_if(listA, std::back_inserter(listBoth), isIn(listB));
    std::erase_if(listA, isIn(listBoth));
    std::erase_if(listB, isIn(listBoth));
}

void ObjectSwitch::OnEnable() {
    // Sorting the lists and noting the starting choice happen at the first enabling only; later
    // ones would take a changed activateA for the start.
    if (!std::exchange(initialized, true)) {
        FindShared();
        startA = activateA;
    }
    if (!resetOnEnable) return;
    activateA = startA;
    Set();
}

void ObjectSwitch::OnDisable() {
    if (!unsetOnDisable || IsSceneUnloading()) return;
    // This is the opposite of the starting choice, not of the present one.
    activateA = !startA;
    Set();
}

// ---- lists ----

void ActivationList::Activate() { SetActive(list, true); }
void ActivationList::Deactivate() { SetActive(list, false); }

void ActivationList::ActivateOne(const std::string& name) {
    // Every entry with this name is switched on; the others stay as they are.
    SetActive(list, true, [&](const SceneObject& object) { return object.Name() == name; });
}

void ActivationList::DeactivateOne(const std::string& name) {
    SetActive(list, false, [&](const SceneObject& object) { return object.Name() == name; });
}

void ActivationList::OnStart() {
    if (list.empty()) Destroy();
}

void ActivationList::OnDisable() {
    if (deactivateOnDisable && !IsSceneUnloading()) Deactivate();
}

// A number outside the list gives null, which makes Set and Toggle do nothing.
SceneObject* ModuleSwitch::Module(int item) const { return item >= 0 && item < int(Modules.size()) ? Modules[item].Get() : nullptr; }

void ModuleSwitch::Set(int item, bool on) {
    if (SceneObject* module = Module(item)) module->SetActive(on);
}

void ModuleSwitch::Toggle(int item) {
    if (SceneObject* module = Module(item)) module->SetActive(!module->IsActiveSelf());
}

// The order matters, as the chosen object is among those turned off. A number outside the list
// leaves all of them off.
void ModuleSwitch::ToggleOn(int item) {
    turnAllOff();
    turnOn(item);
}

void ModuleSwitch::turnAllOn() { SetActive(Modules, true); }
void ModuleSwitch::turnAllOff() { SetActive(Modules, false); }
void ModuleSwitch::ToggleAll() { Flip(Modules); }

void ModuleSwitch::OnStart() {
    if (turnOffAtStart) turnAllOff();
}

void SwitchState::TurnOn() { SetActive(objs, true); }
void SwitchState::TurnOff() { SetActive(objs, false); }
void SwitchState::Toggle() { Flip(objs); }

void SwitchState::OnStart() {
    if (startOff) TurnOff();
}

void DelayedActivate::On() { SetActive(targets, true); }
void DelayedActivate::Off() { SetActive(targets, false); }

void DelayedActivate::TurnOff(float delay) {
    // An On still waiting would undo the Off: with On due in 3 seconds and TurnOff(1), the objects
    // go off after 1 second and stay so.
    CancelCalls("On");
    CallLater("Off", delay);
}

// ---- together with something else ----

void TurnOnTogether::Show(bool on) {
    if (IsSceneUnloading()) return;
    // The named references are looked up at the first use and join the list once; without the flag
    // each enabling would add them again.
    if (!std::exchange(initialized, true)) {
        for (const std::string& id : references) objects.push_back(ReferenceManager::GetReference(id));
    }
    SetActive(objects, on);
}

void ActiveObjectLink::OnEnable() { SetActive(objects, true); }

void ActiveObjectLink::OnDisable() {
    if (!IsSceneUnloading()) SetActive(objects, false);
}

void ActivateOrDeactivateOnAwake::OnCreate() {
    SetActive(toActivate, true);
    // Runs second, so an object in both lists ends up off.
    SetActive(toDeactivate, false);
}

void ActivateBasedOnLanguage::OnStart() {
    const std::string& language = QelTranslator::language;
    // The match is exact, so "pt-PT" counts as 0. The object is only ever hidden here, and a
    // language chosen after the start is not followed.
    const int code = language == "pt-BR" ? 1 : language == "es" ? 2 : 0;
    if (code != activeAt) object->SetActive(false);
}

void AutoToggleMeshActivity::OnUpdate() {
    if (!meshObject || !highlightObject) return LogOnce(LogLevel::Info, "Atribua uma mesh highlight e uma mesh para este objeto");
    const bool shown = highlightObject->IsActive();
    // The exchange returns the former state, which is the opposite of the new one: when the
    // highlight appears, the mesh gets false. With no change the mesh is left alone, also at the
    // start while the highlight is hidden.
    if (shown != highlightLastState) meshObject->SetActive(std::exchange(highlightLastState, shown));
}

void ObjectPlataformSwitch::OnCreate() {
    if (forAndroid) forAndroid->SetActive(true);
}
