#pragma once
#include <string>

#include "engine/core/scene_object.h"

// A method that data has bound to an event. It is called on inactive objects and switched-off components too.
//   "/Lesson:QelMCLesson.NextStep"     the event's value is passed on if the method takes one
//   "Panel.SetActive(true)"            a constant
//   ":Fader.Play(); Sound:AudioSource.Play()"   several; () passes nothing
struct BoundMethod {
    enum class Value { PassedOn, None, Constant };

    Ref<Tracked> target;                // a component or an object; none for class-level methods
    const ClassInfo* info = nullptr;
    std::string method;
    Value value = Value::PassedOn;
    std::string constant;
    Ref<SceneObject> from;              // where paths in the constant start

    void Call(const Argument& passed) const;
};
