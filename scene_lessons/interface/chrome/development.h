#pragma once
#include "engine/core/component.h"
#include "scene_lessons/basics/interactive_tip.h"

// For trying context menus by hand. With Shift: C makes two of them, Q and W show one each, H hides them.
class ContextMenuManagerUser : public Component {
public:
    void OnUpdate() override;
};

// A tip that only tells the log what it is asked.
class DebuggerInteractiveTip : public Component, public IInteractiveTip {
public:
    TipType GetTipType() const override { return TipType::TOGGLE; }
    void Show() override { LogInfo(object->Name(), " can do something neat"); }
    void Hide() override { LogInfo(object->Name(), " can NOT do something neat"); }
    bool IsShowable() const override { return object->IsActive(); }
    void OnCreate() override;
};
