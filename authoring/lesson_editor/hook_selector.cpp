/*
 * Fills a popup with the hooks that an author can add to a step. ShowFor opens it and lists what
 * each 3D object offers, under the object's title, and then the messages that need no object. Each
 * row carries a function that creates its hook. Pressing a row closes the popup and runs that
 * function on the step.
 */
#include "authoring/lesson_editor/hook_selector.h"

#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/texts.h"
#include "authoring/library/popup.h"
#include "lesson_scene/objects/animator_description.h"

using Selector = Editor3DHookSelectorGUIHandler;

REGISTER_COMPONENT(Editor3DHookSelectorGUIHandler, FIELD(objectNamePrefab), FIELD(addViewSelectorBtnPrefab),
                   FIELD(addAnimatorBooleanHookBtnPrefab), FIELD(addAnimatorSpeedHookBtnPrefab), FIELD(addGeneralMessageBtnPrefab),
                   FIELD(addGeneralSliderBtnPrefab), FIELD(addGeneralBoolBtnPrefab), FIELD(closeButton), FIELD(popupPanel),
                   FIELD(extraTopHeight), FIELD(minPopupHeight), FIELD(maxPopupHeight), FIELD(panelGrower), FIELD(scrollerToDisable));

void Selector::ShowFor(QelMCStepEditor* step) {
    // If the popup can't be opened, the step stays as it is.
    auto* selector = OpenPopup<Selector>("Hook3DSelector");
    if (!selector) return;
    selector->myStep = step;
    if (selector->closeButton) selector->closeButton->onClick.Add(selector, &Selector::DestroyWithoutSelecting);
    for (QelMCObjectSetupEditor* each : step->Get3DContent()) {  // some may still be on their way
        // The callback may run after the author has closed the popup or deleted the object, so it
        // holds references to both and checks them first.
        each->AddObjectInitialization([selector = Ref(selector), object3D = Ref(each)] {
            if (selector && object3D) selector->AddObject(*object3D);
        });
    }
    // This does not wait for the objects, so one that is ready later is listed below the messages.
    selector->AddMessages();
}

void Selector::AddObject(QelMCObjectSetupEditor& object3D) {
    const auto views = object3D.GetAllAvailableViews();
    const QelMCAnimatorController* animator = object3D.GetAnimator();
    // An object with nothing to offer gets no heading either.
    if (views.empty() && !animator) return;
    // The rows keep copies of the id and the names, so they don't depend on this object still
    // being there when pressed.
    const std::string id = object3D.GetID();
    CreateNewObjectSeparator(object3D.GetTitle());
    for (const std::string& view : views) {
        AddRow(addViewSelectorBtnPrefab, object3D.GetTerm("view", view),
               [id, view](QelMCStepEditor& step) { step.CreateNew3DViewSelectHookBtn(id, view); });
    }
    if (!animator) return;
    if (animator->allowUserToEditSpeed) {
        AddRow(addAnimatorSpeedHookBtnPrefab, EditorText("editorSpeed", "Speed"),
               [id](QelMCStepEditor& step) { step.CreateNew3DAnimatorSpeedHookSlider(id); });
    }
    for (const QelMCAnimationParameter& parameter : animator->parameters) {
        // With two views, an editable speed and three parameters of which one is hidden, an object
        // gets 2 + 1 + 2 = 5 rows.
        if (!parameter.showInUserCallList) continue;
        AddRow(addAnimatorBooleanHookBtnPrefab, object3D.GetTerm("animation-parameter-bool", parameter.parameterName),
               [id, name = parameter.parameterName](QelMCStepEditor& step) { step.CreateNew3DAnimatorHookToggle(id, name); });
    }
}

void Selector::AddMessages() {
    CreateNewObjectSeparator(EditorText("experienceEditorGeneralMessageLabel", "Messages"));
    AddRow(addGeneralMessageBtnPrefab, EditorText("experienceEditorGeneralMessageAddBtnLabel", "Button"),
           [](QelMCStepEditor& step) { step.CreateNewGeneralMessageBtn(); });
    AddRow(addGeneralSliderBtnPrefab, EditorText("experienceEditorGeneralMessageAddSliderLabel", "Slider"),
           [](QelMCStepEditor& step) { step.CreateNewGeneralSliderBtn(); });
    AddRow(addGeneralBoolBtnPrefab, EditorText("experienceEditorGeneralMessageAddBoolLabel", "Switch"),
           [](QelMCStepEditor& step) { step.CreateNewGeneralBoolBtn(); });
}

static SceneObject* CopyAsLast(const Ref<SceneObject>& prefab) {
    // The copy goes beside its template, which therefore has to sit in the list already. Switching
    // it on lets the template itself stay hidden.
    SceneObject* row = prefab->Copy(prefab->Parent());
    row->SetActive(true);
    return row;
}

void Selector::CreateNewObjectSeparator(const std::string& objectName) {
    RecalculatePanelHeight();
    CopyAsLast(objectNamePrefab)->GetBelowWithInactive<TextGraphic>()->SetText(objectName);
}

void Selector::AddRow(const Ref<SceneObject>& prefab, const std::string& label, std::function<void(QelMCStepEditor&)> choose) {
    SceneObject* row = CopyAsLast(prefab);
    // Each row template needs a child of this name with a text, and a button on its top object;
    // neither is checked.
    row->Child("ParameterName")->Get<TextGraphic>()->SetText(label);
    row->Get<Button>()->onClick.Add(this, [this, choose] {
        if (object->IsDoomed()) return;  // two quick presses
        // The popup is doomed before the hook is made, so that a second press finds it so and adds
        // nothing. The step is tested as well, since it may have gone while the popup was open.
        object->Destroy();
        if (myStep) choose(*myStep);
    });
}
