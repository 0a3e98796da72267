/*
 * Edits one hook tag of a step. Hooks that send a message write their fields into objProperties,
 * from which the tag is written. Hooks that act on an object drive the animator of the target's
 * editor instead and leave the tag alone. CreateHookToObject3D must come first, as it finds the
 * target and adds the listeners; RefreshHook then brings the controls in line with the object and
 * does nothing for a hook that isn't connected.
 */
#include "authoring/lesson_editor/hook_editor.h"

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "lesson_scene/objects/animator_description.h"

REGISTER_COMPONENT(QelMC3DHookEditor, BASE(BasicModularContentEditor), FIELD(myHookType), FIELD(sliderValueFactor), FIELD(targetObjectName),
                   FIELD(targetPropertyName), FIELD(boolToggle), FIELD(valueSlider), FIELD(hookMessageTargetInput),
                   FIELD(hookMessageTextInput), FIELD(hookFloatMessageSlider), FIELD(hookFloatValue), FIELD(hookBoolMessageToggle));

static constexpr std::string_view kBoolPrefix = "AnimatorBool:";

static std::string SpeedText(float speed) { return FormatNumber(speed, 2) + "x"; }

void QelMC3DHookEditor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    object->SetName("3DHook");
}

std::string QelMC3DHookEditor::GetTextRepresentation() { return WriteTag(object, tagNameOverride, objProperties, myContent, labels); }

// Edits of the message controls pass through here, so that the lesson counts as altered with each
// of them.
void QelMC3DHookEditor::SetProperty(const char* property, const std::string& value) {
    objProperties.Set(property, value);
    QelMCLessonEditor::LessonWasAltered();
}

// ---- messages ----

void QelMC3DHookEditor::EditProperty(const Ref<InputField>& field, const char* property) {
    // One class serves several kinds of hook, so a control that this kind lacks is simply empty.
    if (!field) return;
    field->SetTextSilently(objProperties.Get(property));
    field->validator = [](const std::string&, size_t, char32_t typed) { return typed == '|' ? U'\0' : typed; };  // it would end the value
    // The listener keeps the pointer and not a copy, so the name must outlive the field, as a
    // string literal does.
    field->onChange.Add(this, [this, property](const std::string& text) { SetProperty(property, text); });
}

void QelMC3DHookEditor::ConnectMessage() {
    EditProperty(hookMessageTargetInput, "target");
    EditProperty(hookMessageTextInput, "property");
    if (hookBoolMessageToggle) {
        // A tag without a value shows as on. Setting it silently keeps the mere opening of a
        // lesson from counting as a change.
        hookBoolMessageToggle->SetOnSilently(objProperties.Truth("value").value_or(true));
        hookBoolMessageToggle->onChange.Add(this, [this](bool isOn) { SetProperty("value", isOn ? "True" : "False"); });
    }
    if (!hookFloatMessageSlider) return;
    const auto show = [this](float value) {
        if (hookFloatValue) hookFloatValue->SetText(FormatNumber(value, 2));
    };
    hookFloatMessageSlider->SetValueSilently(objProperties.Number("value").value_or(0));
    show(hookFloatMessageSlider->Value());
    hookFloatMessageSlider->onChange.Add(this, [this, show](float value) {
        // The tag gets more digits than the author sees: a third is stored as 0.3333 and shown as
        // 0.33.
        SetProperty("value", FormatNumber(value, 4));
        show(value);
    });
}

// ---- objects ----

std::string QelMC3DHookEditor::Property() const {
    const std::string& property = objProperties.Get("property");
    // "AnimatorBool:spin" gives "spin"; a name without the prefix comes back unchanged.
    return property.starts_with(kBoolPrefix) ? property.substr(kBoolPrefix.size()) : property;
}

// One that names nothing of its step stays as it is: the object may have got another name by mistake.
void QelMC3DHookEditor::CreateHookToObject3D() {
    if (!ActsOnObject()) return ConnectMessage();
    const std::string& target = objProperties.Get("target");
    myTargetObjectEditor = myStep ? myStep->Get3DObject(target) : nullptr;
    if (targetObjectName) targetObjectName->SetText(myTargetObjectEditor ? myTargetObjectEditor->GetTitle() : target);
    // A hook with a slider uses this label for its speed, which RefreshHook fills in.
    if (targetPropertyName && !valueSlider) targetPropertyName->SetText(Property());
    if (!myTargetObjectEditor) {
        return LogWarning("Improperly setup hook object! Cannot find target object with ID ", target, " in current step.");
    }
    // Set only when a target was found. RefreshHook may delete a hook whose object has gone, and
    // this flag spares those that never had one.
    isConnected = true;
    if (boolToggle) {
        boolToggle->onChange.Add(this, [this](bool isOn) {
            // Target and animator are looked up at each change, since either may have gone since
            // the listener was added.
            if (myTargetObjectEditor && myTargetObjectEditor->GetAnimator()) myTargetObjectEditor->SetAnimatorBool(Property(), isOn);
        });
    }
    if (valueSlider) {
        valueSlider->onChange.Add(this, [this](float value) {
            // With the factor 0.25, slider position 6 means a speed of 1.5. RefreshHook divides by
            // the same factor to get back to 6, so it must not be zero.
            if (myTargetObjectEditor && myTargetObjectEditor->GetAnimator()) myTargetObjectEditor->SetAnimatorSpeed(value * sliderValueFactor);
        });
    }
}

void QelMC3DHookEditor::RefreshHook() {
    if (!isConnected) return;
    // The object was deleted, so its hook asks to be deleted with it.
    if (!myTargetObjectEditor || myTargetObjectEditor->IsDoomed()) return DeleteRequested();
    if (targetObjectName) targetObjectName->SetText(myTargetObjectEditor->GetTitle());
    if (targetPropertyName && myHookType != QelMCObjectHook::ANIMATOR_SPEED_SETTER) {
        const char* kind = myHookType == QelMCObjectHook::VIEW_SELECTOR ? "view" : "animation-parameter-bool";
        targetPropertyName->SetText(myTargetObjectEditor->GetTerm(kind, Property()));
    }
    QelMCAnimatorController* animator = myTargetObjectEditor->GetAnimator();
    // The switch is locked while the animator is missing or has no such parameter.
    if (boolToggle) boolToggle->SetInteractable(animator && animator->FindParameter(Property()));
    if (valueSlider) valueSlider->SetInteractable(animator);
    if (!animator) return;
    // Silent, because this follows the object; a reported change would be sent straight back to
    // it.
    if (boolToggle) boolToggle->SetOnSilently(animator->GetBoolParameterValue(Property()));
    if (!valueSlider) return;
    valueSlider->SetValueSilently(animator->GetAnimatorSpeed() / sliderValueFactor);
    if (targetPropertyName) targetPropertyName->SetText(SpeedText(animator->GetAnimatorSpeed()));
}
