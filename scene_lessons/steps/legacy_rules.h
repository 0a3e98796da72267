#pragma once
#include <string>
#include <vector>

#include "scene_lessons/framework/lesson_interface.h"

// A rule of older lessons: what an object does when it comes into a state.
struct ObjectBehaviourAtribute {
    enum Operation {
        ToggleComponent, ToggleMesh, ToggleActive, PlayAnimation, SendMessageSTR, SendMessageINT, SendMessageFLT,
        ChangeLightValue, SetPosition, SendMessageGO,
    };

    std::string condition;           // the state, in any case
    std::string inputOne, inputTwo;  // by command: a name or a number, and how it is meant
    Operation command = SendMessageSTR;
    Ref<SceneObject> target, interactingObject;

    void Execute(const std::string& state) const;
};
ENUM_NAMES(ObjectBehaviourAtribute::Operation, ToggleComponent, ToggleMesh, ToggleActive, PlayAnimation, SendMessageSTR,
           SendMessageINT, SendMessageFLT, ChangeLightValue, SetPosition, SendMessageGO)

// Runs its rules as lesson managers open and close it by messages: Sleep, Start, idle, End, Sleep.
class StepObjectBehavior : public Component {
public:
    std::string currentState = "Sleep";
    bool showPH = false;           // it has tips
    bool pulseIndicators = false;
    std::vector<ObjectBehaviourAtribute> Behaviours;

    void Execute();
    void Execute(const std::string& newState);
    void DelayedExecute(float delay, const std::string& newState);

    void Open();
    void OpenDelayed(float delay);
    void Close();
    void OpenState();
    void CloseState();
};

// What else happens while such an object is open.
class SOBase : public Component {
public:
    virtual void OnBegin() = 0;
    virtual void OnEnd() = 0;
};

class SOBottomMenu : public SOBase {
public:
    std::vector<ToggleMenuButtonSpec> configs;

    void OnBegin() override;
    void OnEnd() override;
    virtual void MenuItemClicked(const std::string& /*btnId*/) {}
    void OnStart() override;
};

// Shows the one of its objects that has the button's name.
class SOBottomMenuGeneric : public SOBottomMenu {
public:
    std::vector<Ref<SceneObject>> objs;

    void MenuItemClicked(const std::string& btnId) override;
};

// Fades the main camera's background to another colour and back.
class SOCameraColor : public SOBase {
public:
    Color stepColor, defaultColor;
    float divider = 25;  // steps of a fade

    void OnBegin() override { FadeTo(stepColor); }
    void OnEnd() override { FadeTo(defaultColor); }
    void OnStart() override;

private:
    void FadeTo(Color color);
    Routine Fade(Color from, Color to);
};
