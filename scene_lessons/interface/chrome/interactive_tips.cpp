/*
 * Collects the tips of a scene by kind and lets buttons, messages and other code show them. Tips
 * register themselves, on creation or whenever they are enabled, and the manager holds references
 * that can go empty, so each use checks them. showingToggle is the state that switchable tips
 * share: SwitchTips changes it, and a tip that registers later takes it over. The buttons come
 * later than the tips may, on the first update that finds a side panel.
 */
#include "scene_lessons/interface/chrome/interactive_tips.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/render/particle_system.h"
#include "engine/ui/button.h"
#include "lesson_scene/objects/hook_messages.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(InteractivityManager, METHOD(StartUp), METHOD(ShowToggles), METHOD(HideToggles), METHOD(Toggle), METHOD(PulsateTips),
                   METHOD(SelectableTips));
REGISTER_COMPONENT(GenericInteractiveTip, FIELD(tipsOn), FIELD(tipsOff), METHOD(SetVisible), METHOD(Purge), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PulseInteractiveParticleTip, FIELD(myTips), OPEN_TO_CONTENT);

Ref<InteractivityManager> InteractivityManager::instance;

InteractivityManager* InteractivityManager::Instance() { return PartOfInterface(instance, "InteractivityManager"); }

void InteractivityManager::MakeButtons() {
    // Set before the templates are looked up, so a style that lacks them isn't searched again in
    // every frame.
    hasButtons = true;
    static constexpr const char* kNames[] = {"PulsateTipBtn", "ToggleTipBtn", "SelectableTipBtn"};  // by kind
    int place = 0;  // above what the steps offer
    for (const TipType kind : {TipType::TOGGLE, TipType::PULSE, TipType::SELECTABLE}) {
        const RectTransform* holder = ContentMenu::GetSecondaryButtonHolder();
        SceneObject* button = holder ? CopyOfStyleTemplate(kNames[int(kind)], holder->object) : nullptr;
        if (!button) continue;
        button->SetName(kNames[int(kind)]);
        // The place moves on only for buttons that were made: without a template for the toggle,
        // the pulse button gets place 0.
        button->SetSiblingIndex(place++);
        button->SetActive(false);
        buttons[int(kind)] = button;
    }
    const auto click = [this](TipType kind, void (*action)()) {
        auto* button = buttons[int(kind)] ? buttons[int(kind)]->GetBelowWithInactive<Button>() : nullptr;
        if (button) button->onClick.Add(this, action);
    };
    click(TipType::PULSE, &InteractivityManager::PulsateTips);
    click(TipType::SELECTABLE, &InteractivityManager::SelectableTips);
    const Ref<SceneObject>& toggle = buttons[int(TipType::TOGGLE)];
    toggleElement = toggle ? toggle->GetBelowWithInactive<::Toggle>() : nullptr;
    if (!toggleElement) return;
    // Tips may have been switched before there was a button. It takes that state silently, and
    // before the listener is added, so that nothing is switched a second time.
    toggleElement->SetOnSilently(showingToggle);
    toggleElement->onChange.Add(this, &InteractivityManager::ToggleTipsBtn);
}

void InteractivityManager::Register(IInteractiveTip* obj) {
    if (!obj) return;
    InteractivityManager& manager = *Instance();
    Tips& known = manager.Of(obj->GetTipType());
    std::erase_if(known, [](const auto& tip) { return !tip; });
    // A GenericInteractiveTip registers each time it is enabled, so a known one must not be added
    // twice. It still goes on to the lines below, which bring it up to the present state.
    if (std::ranges::none_of(known, [&](const auto& tip) { return tip.Get() == obj; })) known.push_back(obj);
    if (obj->GetTipType() != TipType::TOGGLE) return;
    manager.showingToggle ? obj->Show() : obj->Hide();
}

void InteractivityManager::SwitchTips(bool on) {
    const Tips all = Of(TipType::TOGGLE);  // showing one may bring others
    // Set before the loop: a tip that becomes enabled by the switching registers in the middle of
    // it, isn't in the copy, and takes its state from here.
    showingToggle = on;
    for (const auto& tip : all) {
        if (tip) on ? tip->Show() : tip->Hide();
    }
    // If this change comes back through ToggleTipsBtn, the state there is already equal and the
    // round ends.
    if (toggleElement) toggleElement->SetOn(on);
}

void InteractivityManager::ToggleTipsBtn(bool active) {
    if (active != showingToggle) SwitchTips(active);
}

void InteractivityManager::ShowAll(TipType kind) {
    // A copy here too, since objects that are switched on may register tips of this kind while the
    // loop runs.
    const Tips all = Of(kind);
    for (const auto& tip : all) {
        if (tip) tip->Show();
    }
}

// They stand beside the side panel. A scene without one doesn't get it because of its tips.
void InteractivityManager::OnUpdate() {
    if (!hasButtons && ContentMenu::HasInstance()) MakeButtons();
    for (const TipType kind : {TipType::TOGGLE, TipType::PULSE, TipType::SELECTABLE}) {
        const bool isNeeded = std::ranges::any_of(Of(kind), [](const auto& tip) { return tip && tip->IsShowable(); });
        if (const auto& button = buttons[int(kind)]) button->SetActive(isNeeded);
    }
}

// ---- tips ----

void GenericInteractiveTip::OnStart() {
    // This message goes straight to the things of this tip. The manager's state and its button
    // stay as they are.
    QelMCHookMessageManager::RegisterBoolMessageListener("TipControl", {this, [this](const std::string&, bool on) { SetVisible(on); }});
}

void GenericInteractiveTip::OnEnable() { InteractivityManager::Register(this); }

void GenericInteractiveTip::OnDisable() {
    // Hiding switches other objects of the scene, which has no point while all of them are being
    // unloaded.
    if (!IsSceneUnloading()) Hide();
}

void GenericInteractiveTip::SetVisible(bool isOn) {
    for (const auto& thing : tipsOn) {
        if (thing) thing->SetActive(isOn);
    }
    // This loop comes second, so a thing that stands in both lists follows tipsOff.
    for (const auto& thing : tipsOff) {
        if (thing) thing->SetActive(!isOn);
    }
}

void GenericInteractiveTip::Purge() {
    for (auto* things : {&tipsOn, &tipsOff}) std::erase_if(*things, [](const auto& thing) { return !thing; });
}

void PulseInteractiveParticleTip::Show() {
    for (const auto& thing : myTips) {
        auto* particles = thing ? thing->Get<ParticleSystem>() : nullptr;
        if (!particles) continue;
        // Particles that play at start begin when their object becomes active. Switching it off
        // first makes a repeated click start them again, even if the object was active all along.
        thing->SetActive(false);
        particles->playAtStart = true;
        thing->SetActive(true);
    }
}

void PulseInteractiveParticleTip::OnDisable() {
    for (const auto& thing : myTips) {
        // Particles still in flight are removed, so none of them are left over when the tip is
        // enabled again.
        if (auto* particles = thing ? thing->Get<ParticleSystem>() : nullptr) particles->Clear();
    }
}
