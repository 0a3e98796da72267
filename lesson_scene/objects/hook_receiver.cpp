/*
 * Passes the messages for one target id on to components of its own scene object: plain ones to
 * the 3D object, those with a value to the animator. OnStart registers the handlers, so target
 * must be set by then. Each handler looks up its component when a message arrives and does nothing
 * where there is none.
 */
#include "lesson_scene/objects/hook_receiver.h"

#include "engine/animation/animator.h"
#include "lesson_scene/objects/basic_object.h"
#include "lesson_scene/objects/hook_messages.h"

REGISTER_COMPONENT(HookMessageReceiver, FIELD(target), OPEN_TO_CONTENT);

void HookMessageReceiver::OnStart() {
    QelMCHookMessageManager::RegisterSimpleMessageListener(target, Callback<const std::string&>(this, &HookMessageReceiver::ShowView));
    QelMCHookMessageManager::RegisterFloatMessageListener(target, Callback<const std::string&, float>(this, &HookMessageReceiver::SetNumber));
    QelMCHookMessageManager::RegisterBoolMessageListener(target, Callback<const std::string&, bool>(this, &HookMessageReceiver::SetBool));
}

void HookMessageReceiver::ShowView(const std::string& view) {
    if (auto* object3D = Get<QelMC3DObjectBasic>()) object3D->ActivateView(view, true);
}

void HookMessageReceiver::SetNumber(const std::string& parameter, float value) {
    if (auto* animator = Get<Animator>()) animator->SetNumber(parameter, value);
}

void HookMessageReceiver::SetBool(const std::string& parameter, bool value) {
    if (auto* animator = Get<Animator>()) animator->SetBool(parameter, value);
}
