#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

using ObjectList = std::vector<Ref<SceneObject>>;

// Shows one of two groups of objects. What is asked for happens in the next frame, also when it is so already.
class ObjectSwitch : public Component {
public:
    ObjectList listA, listB;
    ObjectList listBoth;     // those that stood in both lists: left alone
    bool activateA = true;
    bool resetOnEnable = false;   // begins anew with each enabling
    bool unsetOnDisable = false;  // shows the other group while it is off

    virtual void Switch() { activateA = !activateA; }
    void SetA() { SetA(true); }
    void SetB() { SetA(false); }
    void SetA(bool a);
    void CheckChange();
    void Set();
    void SetAll(bool set);
    void SetAllActive() { SetAll(true); }
    void SetAllDeactive() { SetAll(false); }

    void OnEnable() override;
    void OnUpdate() override { CheckChange(); }
    void OnDisable() override;

private:
    void FindShared();

    bool wasA = false, startA = false, initialized = false;
};

// B while an interface panel is dragged.
class OnDragObjectSwitch : public ObjectSwitch {
public:
    void OnDragStart() { SetB(); }
    void OnDragEnd() { SetA(); }
};

class ActivationList : public Component {
public:
    ObjectList list;
    bool deactivateOnDisable = false;

    void Activate();
    void Deactivate();
    void ActivateOne(const std::string& name);
    void DeactivateOne(const std::string& name);

    void OnStart() override;
    void OnDisable() override;
};

// Objects by their number.
class ModuleSwitch : public Component {
public:
    ObjectList Modules;
    bool turnOffAtStart = true;

    void turnAllOn();
    void turnAllOff();
    void ToggleAll();
    void turnOn(int item) { Set(item, true); }
    void turnOff(int item) { Set(item, false); }
    void Toggle(int item);
    void ToggleOn(int item);  // only this one

    void OnStart() override;

private:
    SceneObject* Module(int item) const;
    void Set(int item, bool on);
};

class SwitchState : public Component {
public:
    bool startOff = false;
    ObjectList objs;

    void TurnOn();
    void TurnOff();
    void Toggle();
    void OnStart() override;
};

class DelayedActivate : public Component {
public:
    ObjectList targets;

    void On();
    void Off();
    void TurnOn(float delay) { CallLater("On", delay); }
    void TurnOff(float delay);
};

// Others are on and off with it, also those that the scene's references name.
class TurnOnTogether : public Component {
public:
    ObjectList objects;
    std::vector<std::string> references;

    void OnEnable() override { Show(true); }
    void OnDisable() override { Show(false); }

private:
    void Show(bool on);

    bool initialized = false;
};

class ActiveObjectLink : public Component {
public:
    ObjectList objects;

    void OnEnable() override;
    void OnDisable() override;
};

class ActivateOrDeactivateOnAwake : public Component {
public:
    ObjectList toActivate, toDeactivate;

    void OnCreate() override;
};

// Hides its object in all languages but one.
class ActivateBasedOnLanguage : public Component {
public:
    int activeAt = 0;  // 1: "pt-BR", 2: "es", 0: any other

    void OnStart() override;
};

// Shows a mesh while its highlight is hidden.
class AutoToggleMeshActivity : public Component {
public:
    Ref<SceneObject> meshObject, highlightObject;

    void OnUpdate() override;

private:
    bool highlightLastState = false;
};

class ObjectPlataformSwitch : public Component {
public:
    enum class testMode { PC, Android };
    testMode mode = testMode::Android;
    Ref<SceneObject> forPC, forAndroid;

    void OnCreate() override;
};
ENUM_NAMES(ObjectPlataformSwitch::testMode, PC, Android)
