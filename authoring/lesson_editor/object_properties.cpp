/*
 * Builds the controls for one chosen 3D object in two stages. ShowFor opens the popup with its
 * optional sections hidden, while the object may still be loading; ShowLiveObject then fills the
 * sections that the object supports from its views, animator and config descriptors. The controls
 * call back into the object's setup editor, which holds the settings, and Refresh brings them up
 * to date from there without firing their callbacks. ShowConfigs may run again and again since it
 * rebuilds its rows, but views and animation rows are only added, so ShowLiveObject is meant for
 * one call per panel.
 */
#include "authoring/lesson_editor/object_properties.h"

#include <algorithm>
#include <set>

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/special_config_card.h"
#include "authoring/lesson_editor/texts.h"
#include "authoring/library/popup.h"
#include "authoring/model_editor/transform_gizmo.h"
#include "foundation/screens/dialogs.h"
#include "foundation/widgets/reveal_when_shown.h"
#include "lesson_scene/objects/animator_description.h"

REGISTER_COMPONENT(EditorObjectPropertiesGUIHandler, FIELD(title), FIELD(closeBtn), FIELD(deleteObjectBtn), FIELD(loadingFeedback),
                   FIELD(transformTools), FIELD(showEditLocationTools), FIELD(showEditRotationTools), FIELD(showEditScaleTools),
                   FIELD(defaultViewPanel), FIELD(viewToggle), FIELD(animationSelectorPanel), FIELD(animationToggle),
                   FIELD(animationSeparatorTitle), FIELD(animationParameterToggle), FIELD(animatorSpeedSetup), FIELD(animatorSpeedSlider),
                   FIELD(animatorSpeedValueLabel), FIELD(sliderValueFactor), FIELD(specialConfigPanel),
                   FIELD(specialConfigAddConfigBtnPrefab), FIELD(specialConfigPrefab));

using Panel = EditorObjectPropertiesGUIHandler;

static SceneObject* CopyBeside(const Ref<SceneObject>& prefab) {
    SceneObject* copy = prefab->Copy(prefab->Parent());
    // A copy of a hidden template starts out hidden as well.
    copy->SetActive(true);
    return copy;
}

// Touches nothing of the live object, which need not exist yet. The result is null if the popup
// does not open.
Panel* Panel::ShowFor(QelMCObjectSetupEditor* object3D) {
    auto* panel = OpenPopup<Panel>("QelMC3DObjectPropertiesEditor");
    if (!panel) return nullptr;
    panel->myObj = object3D;
    panel->title->SetText(object3D->GetTitle());
    // Only for objects that the editor loads: for others ShowLiveObject is not called, and the
    // sign would stay for good.
    panel->loadingFeedback->SetActive(object3D->IsShownInEditor());
    // Closing means deselecting, which also destroys this panel, resets the toggle in the step and
    // takes the highlight away.
    panel->closeBtn->onClick.Add(object3D, [object3D] { object3D->ObjectWasSelected(false); });
    panel->deleteObjectBtn->onClick.Add(panel, &Panel::DeleteRequested);
    const auto wire = [panel](const Ref<Toggle>& tool, TransformType type) {
        tool->onChange.Add(panel, [panel, type](bool isOn) { panel->UseTool(type, isOn); });
    };
    wire(panel->showEditLocationTools, TransformType::Move);
    wire(panel->showEditRotationTools, TransformType::Rotate);
    wire(panel->showEditScaleTools, TransformType::Scale);
    for (const auto& section : {panel->transformTools, panel->defaultViewPanel, panel->animationSelectorPanel, panel->specialConfigPanel}) {
        section->SetActive(false);
    }
    return panel;
}

void Panel::ShowLiveObject() {
    loadingFeedback->SetActive(false);
    title->SetText(myObj->GetTitle());  // its texts may have come with it
    transformTools->SetActive(myObj->GetMCObject()->GetBelowWithInactive<Renderer>());  // a sky has no place
    ShowViews();
    ShowAnimation();
    ShowConfigs();
    // The view and parameter rows were made without a state; this gives them the stored one.
    Refresh();
}

// The row keeps the plain name, by which settings are stored and Refresh compares, while the
// author reads the package's term for it. Callers add their own onChange to the result.
Toggle* Panel::AddToggle(std::vector<NamedToggle>& list, const Ref<SceneObject>& prefab, const char* kind, const std::string& name,
                         int layer) {
    SceneObject* row = CopyBeside(prefab);
    row->SetName(name);
    auto* toggle = row->GetBelowWithInactive<Toggle>();
    toggle->SetCaptionText(myObj->GetTerm(kind, name));
    list.push_back({toggle, name, layer});
    return toggle;
}

// ---- views ----

void Panel::ShowViews() {
    for (const std::string& view : myObj->GetAllAvailableViews()) {
        AddToggle(views_, viewToggle, "view", view)->onChange.Add(this, [this, view](bool isOn) {
            // Only the view in force can be switched off. Should A report off after B was chosen,
            // the active view is already B, and going on would clear it.
            if (!isOn && myObj->GetActiveView() != view) return;
            myObj->SetActiveView(isOn ? view : "");
            // Not silently: UseTool has to hear of it to disable the gizmo.
            for (const auto& tool : {showEditLocationTools, showEditRotationTools, showEditScaleTools}) tool->SetOn(false);
        });
    }
    defaultViewPanel->SetActive(!views_.empty());
}

// ---- animation ----

void Panel::ShowAnimation() {
    const QelMCAnimatorController* animator = myObj->GetAnimator();
    if (!animator) return;
    ShowStates();
    for (const QelMCAnimationParameter& parameter : animator->parameters) {
        if (!parameter.showInUserCallList) continue;
        const std::string& name = parameter.parameterName;
        AddToggle(parameters_, animationParameterToggle, "animation-parameter-bool", name)->onChange.Add(this, [this, name](bool isOn) {
            myObj->SetAnimatorBool(name, isOn);
        });
    }
    animatorSpeedSetup->SetActive(animator->allowUserToEditSpeed);
    // The copied rows came after it; this puts the speed below them again.
    animatorSpeedSetup->MoveToLast();
    animatorSpeedSlider->onChange.Add(this, [this](float value) { myObj->SetAnimatorSpeed(value * sliderValueFactor); });
    // An animator that offers the author nothing leaves the section hidden.
    animationSelectorPanel->SetActive(animator->allowUserToEditSpeed || !states_.empty() || !parameters_.empty());
}

void Panel::ShowStates() {
    const auto& layers = myObj->GetAnimator()->layers;
    for (int layer = 0; layer < int(layers.size()); ++layer) {
        const auto& [layerName, index, states] = layers[size_t(layer)];
        // A layer without a state to offer gets no heading.
        if (std::ranges::none_of(states, &QelMCAnimationState::showInUserCallList)) continue;
        SceneObject* heading = CopyBeside(animationSeparatorTitle);
        heading->Get<TextGraphic>()->SetText(myObj->GetTerm("animation-layer", layerName));
        // One group for each layer, so states exclude each other within their layer while other
        // layers keep theirs.
        auto* group = heading->Add<ToggleGroup>();
        for (const QelMCAnimationState& state : states) {
            if (!state.showInUserCallList) continue;
            const std::string& name = state.stateName;
            Toggle* toggle = AddToggle(states_, animationToggle, "animation", name, layer);
            // Set before onChange is added, and silently: opening the panel must not write a block
            // or mark the lesson as altered.
            toggle->SetOnSilently(myObj->GetAnimation(layer) == name);
            toggle->SetGroup(group);
            toggle->onChange.Add(this, [this, name, layer](bool isOn) {
                // The state that goes off needs no step of its own, as the new one replaces the
                // block of their layer.
                if (isOn) myObj->SetAnimation(layer, name);
            });
        }
    }
}

// Runs within a control's own callback, by way of WasEdited, so the setters here are silent;
// others would start the round again.
void Panel::Refresh() {
    for (const NamedToggle& each : views_) each.toggle->SetOnSilently(each.name == myObj->GetActiveView());
    QelMCAnimatorController* animator = myObj->GetAnimator();
    if (!animator) return;
    for (const NamedToggle& each : states_) each.toggle->SetOnSilently(each.name == myObj->GetAnimation(each.layer));
    for (const NamedToggle& each : parameters_) each.toggle->SetOnSilently(animator->GetBoolParameterValue(each.name));
    // The reverse of the slider's callback: with a factor of 0.25, slider 6 sets speed 1.5, and
    // speed 1.5 puts the slider at 6.
    animatorSpeedSlider->SetValueSilently(animator->GetAnimatorSpeed() / sliderValueFactor);
    animatorSpeedValueLabel->SetText(FormatNumber(animator->GetAnimatorSpeed(), 2) + "x");
}

// ---- what only this kind of object has ----

void Panel::ShowConfigs(const std::string& added) {
    // Cards know their block by a number that shifts when one comes or goes, so all are made anew.
    // Rows that are gone already are skipped.
    for (const auto& each : std::exchange(configs_, {})) {
        if (each) each->Destroy();
    }
    std::set<std::string> known;
    SceneObject* live = myObj->GetMCObject();
    for (IQelSpecialConfigDescriptor* descriptor : live->GetAll<IQelSpecialConfigDescriptor>()) {
        for (const QelConfigurationEditorDescription& description : descriptor->GetSpecialConfigs()) {
            const std::string type = description.type;
            // The first description of a type wins; a second would show the same blocks twice.
            if (!known.insert(type).second) {
                LogError("Multiple config descriptions for type ", type, " on obj ", live->Name());
                continue;
            }
            // Counts within the type, not places in Blocks(): for view, A, A the cards of A get 1,
            // then 0.
            const auto count = std::ranges::count(myObj->Blocks(), type, &MCLabel::Type);
            for (int i = int(count) - 1; i >= 0; --i) {  // the latest stands above
                SceneObject* card = CopyBeside(specialConfigPrefab);
                card->Get<EditorSpecialConfigCardGUIHandler>()->Initialize(description, i, myObj, this);
                configs_.push_back(card);
                // Only the block just appended is revealed: with three of the added type, that is
                // i = 2.
                if (type != added || i + 1 != count) continue;
                for (SceneObject* part : {card, card->Child("Head")}) part->Add<RevealWhenShown>();  // at least where it begins
            }
            SceneObject* add = CopyBeside(specialConfigAddConfigBtnPrefab);
            add->Get<Button>()->SetCaptionText(myObj->GetTerm("config-parameter", type));
            add->Get<Button>()->onClick.Add(this, [this, type, descriptor = Ref(descriptor)] {
                // The live object can go while the panel still stands, and its descriptor with it.
                if (!descriptor) return;
                myObj->Blocks().push_back(descriptor->GetDefaultConfigOfType(type));
                myObj->SpecialConfigWasModified();
                ShowConfigs(type);
            });
            configs_.push_back(add);
        }
    }
    // A type without blocks is enough, since its button can add the first.
    specialConfigPanel->SetActive(!known.empty());
}

// ---- its place ----

void Panel::UseTool(TransformType type, bool isOn) {
    // One gizmo serves all three tools. It sits on the panel and goes with it.
    auto* gizmo = Get<TransformEditorGizmoHandler>();
    if (!isOn) {
        if (gizmo) gizmo->SetEnabled(false);
        return;
    }
    if (!gizmo) {
        // Writes the present place into the blocks before the first drag; after that onTransform
        // does so for each change.
        myObj->TransformWasEdited();
        gizmo = Add<TransformEditorGizmoHandler>();
        gizmo->myTarget = myObj->GetMCObject()->transform;
        gizmo->onTransform.Add(myObj.Get(), &QelMCObjectSetupEditor::TransformWasEdited);
    }
    if (type == TransformType::Move) myObj->LetAuthorSeeItMove();
    gizmo->transformType = type;
    gizmo->SetEnabled(true);
}

// ---- its end ----

void Panel::DeleteRequested() {
    // The answer goes to the object's editor, whose DeleteObject deselects it and thereby ends
    // this panel, too.
    QelUIMessageHandler::CreateMessage(
        "ShortYesNoDialogue", EditorText("editorDeleteObjectTitle", "Confirm delete"),
        EditorText("editorDeleteObjectText", "This action will delete the selected object. Action in irreversible."),
        EditorText("editorDeleteObjectYes", "Delete"), EditorText("editorDeleteObjectNo", "Cancel"),
        {myObj.Get(), &QelMCObjectSetupEditor::DeleteObject}, {this, [] { LogInfo("User Canceled delete"); }});
}
