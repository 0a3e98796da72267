/*
 * Ties a control in a lesson step, such as a button, toggle or slider, to a 3D object or to the
 * message bus. Initialize reads which target and property are meant, and SetHolder starts a
 * routine that checks the setup. The routine then either binds the messages at once or waits until
 * the step has the object and calls Bind. From there a user's change goes to the animator, to a
 * view or out as a message, while Show brings the controls back in line when the step is shown.
 */
#include "lesson_scene/objects/hook.h"

#include "foundation/core/deferred_calls.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/core/step.h"
#include "lesson_scene/objects/animator_description.h"
#include "lesson_scene/objects/basic_object.h"
#include "lesson_scene/objects/hook_messages.h"
#include "lesson_scene/objects/hook_panel.h"

REGISTER_COMPONENT(QelMCObjectHook, FIELD(myHookType), FIELD(contentLabel), FIELD(targetPropertyName), FIELD(sendGeneralMessageBtn),
                   FIELD(boolToggle), FIELD(sendBoolMessageToggle), FIELD(valueSlider), FIELD(sendFloatMessageSlider),
                   FIELD(sliderValueFactor));

static constexpr std::string_view kBoolPrefix = "AnimatorBool:";

// ---- reading ----

void QelMCObjectHook::Initialize(const TagProperties& properties) {
    objProperties = properties;
    labels.clear();
    // On a new hook the two ids then stay empty, and IsSetUp later ends the binding without a
    // second message.
    if (!properties.Has("target") || !properties.Has("property")) {
        return LogError("Improperly setup hook object! We need both 'target' and 'property' properties.");
    }
    myTargetObjectID = properties.Get("target");
    myPropertyTargetID = properties.Get("property");
    object->SetName("3DHook");
}

void QelMCObjectHook::SetHolder(IQelMCDisplay* newHolder) {
    holder = newHolder;
    myStep = StepOf(this);
    // A repeated call still updates holder and myStep above, but must not add the listeners and
    // start the routine twice.
    if (std::exchange(hasBegunBinding, true)) return;  // some holders name themselves again
    if (!myStep) LogInfo("Setting up a hook without a step as a holder, this is a problem.");
    // Not every holder tells its content that the step is shown.
    OnLessonStepShown().Add(this, [this](const std::string& id) {
        // The signal carries the id of the step that is shown, which need not be this hook's own.
        if (myStep && myStep->GetID() == id) Show();
    });
    // The routine is given the hook as a Ref and can outlast it while it waits.
    CoroutineHelper::Instance()->StartRoutine(CreateHookToObject3D(this));
}

void QelMCObjectHook::DoneAppending() {
    if (contentLabel) return contentLabel->SetText(FromContentLines(myContent));
    // Content of nothing but blanks is no reason to complain.
    if (!Trim(myContent).empty()) {
        LogError("Tryed to add content to a Object hook that has no label setup for it. Double check the prefabs!");
    }
}

void QelMCObjectHook::SetParent(RectTransform* parent, bool zeroOffset) {
    PlaceInside(object, zeroOffset ? parent : HookPanel::RoomIn(parent, Get<Button>()), zeroOffset);
}

// ---- binding ----

Routine QelMCObjectHook::CreateHookToObject3D(Ref<QelMCObjectHook> hook) {
    // To be called once per setup: IsSetUp also cuts the prefix off the property, and a second
    // call would no longer find it.
    if (!hook->IsSetUp()) co_return;
    if (!hook->NeedsObject()) {
        hook->BindMessages();
        co_return;
    }
    // Stays null if the loop ends because the hook or its step has gone. The search runs once a
    // frame, and the hook is tested after each wait before it is touched.
    SceneObject* target = nullptr;
    while (hook && hook->myStep && !(target = hook->FindTarget())) co_await NextFrame();
    if (hook && target) hook->Bind(target);
}

bool QelMCObjectHook::IsSetUp() {
    if (myTargetObjectID.empty() || myPropertyTargetID.empty()) return false;
    if (myHookType == ANIMATOR_SPEED_SETTER && (myPropertyTargetID != "AnimatorSpeed" || !valueSlider)) {
        LogError("Improperly setup hook object! We only support property type AnimatorSpeed with injected slider.");
        return false;
    }
    if (myHookType != ANIMATOR_BOOL_PARAMETER) return true;
    if (!myPropertyTargetID.starts_with(kBoolPrefix) || !boolToggle) {
        LogError("Improperly setup hook object! We support property type AnimatorBool with injected toggle.");
        return false;
    }
    // "AnimatorBool:Spin" becomes "Spin", the bare name under which Bind looks for the parameter.
    myPropertyTargetID.erase(0, kBoolPrefix.size());
    return true;
}

// The step may declare the object after the hook, and its template may still be on the way.
SceneObject* QelMCObjectHook::FindTarget() const {
    // Null means that the step does not know the object yet. The caller has already made sure of
    // myStep.
    IQelMCObjectSetup* setup = myStep->Get3DObject(myTargetObjectID);
    return setup ? setup->GetMCObject() : nullptr;
}

void QelMCObjectHook::Bind(SceneObject* target) {
    myTarget3DObject = target;
    // A view selector needs nothing from the animator and is finished after this line.
    if (myHookType == VIEW_SELECTOR && sendGeneralMessageBtn) sendGeneralMessageBtn->onClick.Add(this, &QelMCObjectHook::SelectView);
    if (myHookType != ANIMATOR_BOOL_PARAMETER && myHookType != ANIMATOR_SPEED_SETTER) return;
    animController = target->Get<QelMCAnimatorController>();
    if (!animController) return LogError("Object setup deleted, should remove ourselves... ID = ", myTargetObjectID);
    if (myHookType == ANIMATOR_BOOL_PARAMETER && !animController->FindParameter(myPropertyTargetID)) {
        // Without a controller Show and the change handlers return early, so the hook stays idle
        // instead of working on an unknown parameter.
        animController = nullptr;
        return LogError("Improper Hook3D setup. Could not find boolean animation paramenter for ", myPropertyTargetID);
    }
    // The control takes over the animator's state before its listener is added, so binding does
    // not alter the object.
    Show();
    if (myHookType == ANIMATOR_BOOL_PARAMETER) {
        boolToggle->onChange.Add(this, &QelMCObjectHook::AnimatiorBoolValueChanged);
    } else {
        valueSlider->onChange.Add(this, &QelMCObjectHook::AnimatorSpeedSliderValueChanged);
    }
}

void QelMCObjectHook::BindMessages() {
    using Bus = QelMCHookMessageManager;
    // Comes before the listeners for the same reason: the starting value is shown, not sent.
    ShowStartingValue();
    if (myHookType == GENERAL_MESSAGE && sendGeneralMessageBtn) {
        sendGeneralMessageBtn->onClick.Add(this, [this] { Bus::BroadcastSimpleMessage(myTargetObjectID, myPropertyTargetID); });
    }
    if (myHookType == FLOAT_MESSAGE && sendFloatMessageSlider) {
        // The slider's value goes out as it is; sliderValueFactor applies to the animator's speed
        // alone.
        sendFloatMessageSlider->onChange.Add(
            this, [this](float value) { Bus::BroadcastFloatMessage(myTargetObjectID, myPropertyTargetID, value); });
    }
    if (myHookType == BOOL_MESSAGE && sendBoolMessageToggle) {
        sendBoolMessageToggle->onChange.Add(this,
                                            [this](bool isOn) { Bus::BroadcastBoolMessage(myTargetObjectID, myPropertyTargetID, isOn); });
    }
}

void QelMCObjectHook::ShowStartingValue() {
    if (myHookType == FLOAT_MESSAGE && sendFloatMessageSlider) {
        sendFloatMessageSlider->SetValueSilently(objProperties.Number("value").value_or(0));
    }
    if (myHookType == BOOL_MESSAGE && sendBoolMessageToggle) {
        // Without a readable "value" a toggle starts switched on, while a slider starts at 0.
        sendBoolMessageToggle->SetOnSilently(objProperties.Truth("value").value_or(true));
    }
}

// ---- while it is used ----

void QelMCObjectHook::SelectView() {
    LogInfo("MUST SELECT ", myTargetObjectID, "@", myPropertyTargetID);
    // The object may have been destroyed since Bind, or be of another kind; the click then leaves
    // nothing but the log line.
    auto* target = myTarget3DObject ? myTarget3DObject->Get<QelMC3DObjectBasic>() : nullptr;
    if (target) target->ActivateView(myPropertyTargetID, true);
}

void QelMCObjectHook::AnimatiorBoolValueChanged(bool isOn) {
    // Setting what already holds is skipped, so an unchanged value does not reach the animator
    // again.
    if (!animController || animController->GetBoolParameterValue(myPropertyTargetID) == isOn) return;
    animController->SetBoolParameterValue(myPropertyTargetID, isOn);
}

static std::string SpeedText(float speed) { return FormatNumber(speed, 2) + "x"; }

void QelMCObjectHook::AnimatorSpeedSliderValueChanged(float value) {
    // Compared in the slider's units. With a factor of 2 a speed of 1 is 0.5 on the slider, and
    // moving it to 0.75 sets the speed to 1.5. The factor must not be 0, as it divides here and in
    // Show.
    if (!animController || value == animController->GetAnimatorSpeed() / sliderValueFactor) return;
    animController->SetAnimatorSpeed(value * sliderValueFactor);
    if (targetPropertyName) targetPropertyName->SetText(SpeedText(value * sliderValueFactor));
}

void QelMCObjectHook::Show() {
    // Message hooks have no state to read back, so they return to the "value" of their block
    // whenever their step is shown.
    if (!NeedsObject()) return ShowStartingValue();
    // Empty until Bind has found the object; a step shown before that is no loss, as Bind calls
    // Show itself. View selectors always end here.
    if (!animController) return;
    // The toggle, like the slider below, needs no test for null: IsSetUp turns away hooks that
    // lack theirs, and without it no controller is ever set.
    if (myHookType == ANIMATOR_BOOL_PARAMETER) return boolToggle->SetOnSilently(animController->GetBoolParameterValue(myPropertyTargetID));
    const float speed = animController->GetAnimatorSpeed();
    valueSlider->SetValueSilently(speed / sliderValueFactor);
    if (targetPropertyName) targetPropertyName->SetText(SpeedText(speed));
}
