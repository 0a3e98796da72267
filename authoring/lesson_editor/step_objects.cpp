// The 3D side of a step in the lesson editor: its objects, the controls that act on them, and the camera.
#include <algorithm>

#include "authoring/lesson_editor/editor_camera.h"
#include "authoring/lesson_editor/hook_editor.h"
#include "authoring/lesson_editor/hook_selector.h"
#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_setup_editor.h"
#include "authoring/lesson_editor/step_editor.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/lesson_editor/texts.h"
#include "authoring/lesson_editor/unread_steps.h"
#include "lesson_player/core/lesson_scene_link.h"

void QelMCStepEditor::WireObjectTools() {
    if (add3DObjectButton) add3DObjectButton->onClick.Add(this, &QelMCStepEditor::Add3DObjectButtonClicked);
    if (add3DHookButton) add3DHookButton->onClick.Add(this, &QelMCStepEditor::Add3DHookButtonClicked);
    // Only this toggle is listened to here; EnableEditorCamera sets the other one to its opposite.
    if (editorModeCamera) editorModeCamera->onChange.Add(this, &QelMCStepEditor::EnableEditorCamera);
}

// ---- objects ----

std::vector<QelMCObjectSetupEditor*> QelMCStepEditor::Get3DContent() const {
    // Entries whose object is gone are left out, so callers needn't check the pointers. The list
    // is built anew each time, and a loop over it goes on safely even if my3DContent changes
    // meanwhile.
    std::vector<QelMCObjectSetupEditor*> present;
    for (const auto& each : my3DContent) {
        if (each) present.push_back(each);
    }
    return present;
}

// If two objects share an id, the first one added is found.
QelMCObjectSetupEditor* QelMCStepEditor::Get3DObject(const std::string& id) const {
    const auto objects = Get3DContent();
    const auto found = std::ranges::find(objects, id, &QelMCObjectSetupEditor::GetID);
    return found == objects.end() ? nullptr : *found;
}

// Joins what the unread text declares with what the editors hold, so callers needn't know whether
// the step has been read. Each entry is a copy that gets its id from GetID, the one Get3DObject
// searches by.
std::vector<TagProperties> QelMCStepEditor::DeclaredObjects() const {
    std::vector<TagProperties> objects = ObjectsIn(unreadText);
    for (QelMCObjectSetupEditor* each : Get3DContent()) {
        objects.push_back(each->GetProperties());
        objects.back().Set("id", each->GetID());
    }
    return objects;
}

// Doesn't use AddNew, which would scroll the text. Neither is the scene shown anew nor an
// alteration reported from here.
void QelMCStepEditor::Add3DObjectButtonClicked() {
    auto* object3D = EditorTagSpecs::GetInstance().Make<QelMCObjectSetupEditor>("3DObject");
    if (!object3D) return;
    AddContentToDisplay(object3D);
    object3D->ObjectWasSelected(true);  // it asks what it shall be
}

// Titles are refreshed for every object, even for those that aren't shown; the scene gets only the
// shown ones.
void QelMCStepEditor::ShowObjects() {
    std::vector<IQelMCObjectSetup*> shown;
    for (QelMCObjectSetupEditor* each : Get3DContent()) {
        each->ShowTitle();  // others of its kind may have come or gone
        if (!each->IsShownInEditor()) continue;
        each->ForgetFailedLoading();
        shown.push_back(each);
    }
    // The reset comes before the new step is shown, because afterwards it could undo what the
    // step's own objects set up.
    LessonScene::Get().ResetEnvironmentToDefault();  // a sky may have gone
    // Called with an empty list too, so that the scene also learns of a step without objects.
    LessonScene::Get().ShowNewStep(shown);
    for (IQelMCObjectSetup* each : shown) {  // their controls know them only once they are there
        // An object may be ready only after this step is gone. The callback therefore holds a Ref
        // and checks it, where a bare this could dangle.
        each->AddObjectInitialization([step = Ref(this)] {
            if (step) step->RefreshHooks3D();
        });
    }
    // Every showing starts with the learners' camera, even if the author's own was on before.
    EnableEditorCamera(false);
    // The toggle's parent is switched, so whatever stands beside the toggle disappears with it
    // when there is nothing to look at.
    if (editorModeCamera) editorModeCamera->object->Parent()->SetActive(!shown.empty());
}

void QelMCStepEditor::LeaveObjects() {
    EnableEditorCamera(false);
    for (QelMCObjectSetupEditor* each : Get3DContent()) {
        if (each->IsSelected()) each->ObjectWasSelected(false);
    }
}

void QelMCStepEditor::ObjectWasDeleted(QelMCObjectSetupEditor* deleted) {
    // Must come first: ShowObjects takes its objects from this list and would otherwise show the
    // deleted one again.
    std::erase_if(my3DContent, [&](const auto& each) { return each.Get() == deleted; });
    ShowObjects();
    // When the last object goes, ShowObjects has none left to ask for this, yet the controls still
    // have to notice the loss.
    RefreshHooks3D();
    if (myLesson) myLesson->UpdateSlideIcon(this);
    QelMCLessonEditor::LessonWasAltered();
}

// The objects are released one by one, but the scene isn't shown anew as in ObjectWasDeleted,
// since the whole step is going.
void QelMCStepEditor::StepWasDeleted() {
    for (QelMCObjectSetupEditor* each : Get3DContent()) each->LetGoOfObject();
    QelMCLessonEditor::LessonWasAltered();
}

// ---- the camera ----

std::string QelMCStepEditor::GetActiveView() const {
    for (const QelMCObjectSetupEditor* each : Get3DContent()) {
        if (const std::string view = each->GetActiveView(); !view.empty()) return view;
    }
    return "";
}

void QelMCStepEditor::EnableEditorCamera(bool isOn) {
    // Silently, because onChange of this toggle leads back here. Both toggles are set even if
    // there is no editor camera.
    if (editorModeCamera) editorModeCamera->SetOnSilently(isOn);
    if (objectModeCamera) objectModeCamera->SetOnSilently(!isOn);
    if (!EditorCamera::instance) return;
    if (isOn) {
        EditorCamera::instance->TakeOver();
    } else {
        EditorCamera::instance->Rest();
    }
}

// ---- controls in the text ----

void QelMCStepEditor::Add3DHookButtonClicked() { Editor3DHookSelectorGUIHandler::ShowFor(this); }

// Each begins with a caption, so that learners never find a nameless one. The author may replace it.
static std::string CaptionFor(const QelMCObjectSetupEditor* target, const char* kind, const std::string& name) {
    // Without a target the plain name has to do: a view "top" of an unknown object gets the
    // caption "top".
    return target ? target->GetTerm(kind, name) : name;
}

void QelMCStepEditor::CreateNew3DViewSelectHookBtn(const std::string& target, const std::string& viewName) {
    AddNew("HookViewSelector", {{"target", target}, {"property", viewName}}, CaptionFor(Get3DObject(target), "view", viewName));
}

// The prefix goes only into the property: "open" is stored as "AnimatorBool:open", while the
// caption is looked up by "open" alone.
void QelMCStepEditor::CreateNew3DAnimatorHookToggle(const std::string& target, const std::string& targetProperty) {
    AddNew("HookToggle", {{"target", target}, {"property", "AnimatorBool:" + targetProperty}},
           CaptionFor(Get3DObject(target), "animation-parameter-bool", targetProperty));
}

void QelMCStepEditor::CreateNew3DAnimatorSpeedHookSlider(const std::string& target) {
    AddNew("HookSlider", {{"target", target}, {"property", "AnimatorSpeed"}}, EditorText("editorSpeed", "Speed"));
}

// These three aren't tied to an object yet: target and property are written empty, for the author
// to fill in.
void QelMCStepEditor::CreateNewGeneralMessageBtn() { AddNew("HookGeneralMessage", {{"target", ""}, {"property", ""}}); }
void QelMCStepEditor::CreateNewGeneralSliderBtn() { AddNew("HookFloatMessage", {{"target", ""}, {"property", ""}, {"value", ""}}); }
void QelMCStepEditor::CreateNewGeneralBoolBtn() { AddNew("HookBoolMessage", {{"target", ""}, {"property", ""}, {"value", "False"}}); }

void QelMCStepEditor::RefreshHooks3D() {
    if (object->IsActive()) StartRoutine(WaitAndRefreshHooks());  // else once the step is shown again
}

Routine QelMCStepEditor::WaitAndRefreshHooks() {
    co_await NextFrame();
    // A copy, so that the loop stays valid even if a refresh adds or removes controls. Those that
    // went away during the wait are skipped.
    const auto hooks = hooksFor3DObjs;
    for (const auto& hook : hooks) {
        if (hook) hook->RefreshHook();
    }
}
