#pragma once
#include <vector>

#include "engine/ui/toggle.h"
#include "scene_lessons/basics/interactive_tip.h"

// Shows the learner what in a scene can be touched. Beside the scene it has a button for each kind of tip, seen while
// there is one to show.
class InteractivityManager : public Component {
public:
    static InteractivityManager* Instance();

    static void Register(IInteractiveTip* obj);  // a tip that can be switched takes the present state at once
    static void ShowToggles() { Instance()->SwitchTips(true); }
    static void HideToggles() { Instance()->SwitchTips(false); }
    static void Toggle() { Instance()->SwitchTips(!instance->showingToggle); }
    static void PulsateTips() { Instance()->ShowAll(TipType::PULSE); }
    static void SelectableTips() { Instance()->ShowAll(TipType::SELECTABLE); }
    static bool IsShowingToggle() { return Instance()->showingToggle; }
    static void StartUp() { Instance(); }

    void Initialize() {}
    void OnUpdate() override;

private:
    using Tips = std::vector<Ref<IInteractiveTip>>;  // in the order they came

    Tips& Of(TipType kind) { return tips[int(kind)]; }
    void MakeButtons();
    void SwitchTips(bool on);
    void ShowAll(TipType kind);
    void ToggleTipsBtn(bool active);

    Tips tips[3];
    Ref<SceneObject> buttons[3];
    Ref<::Toggle> toggleElement;
    bool showingToggle = false, hasButtons = false;
    static Ref<InteractivityManager> instance;
};

// Switches things of the scene, such as arrows and captions.
class GenericInteractiveTip : public Component, public IInteractiveTip {
public:
    std::vector<Ref<SceneObject>> tipsOn, tipsOff;  // seen while the tips are on, or off

    TipType GetTipType() const override { return TipType::TOGGLE; }
    void Show() override { SetVisible(true); }
    void Hide() override { SetVisible(false); }
    bool IsShowable() const override { return object->IsActive(); }
    void SetVisible(bool isOn);
    void Purge();  // missing entries; for authors

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
};

// Lets particles fly once from each of its objects.
class PulseInteractiveParticleTip : public Component, public IInteractiveTip {
public:
    std::vector<Ref<SceneObject>> myTips;

    TipType GetTipType() const override { return TipType::PULSE; }
    void Show() override;
    void Hide() override {}
    bool IsShowable() const override { return object->IsActive(); }
    void OnCreate() override { InteractivityManager::Register(this); }
    void OnDisable() override;
};
