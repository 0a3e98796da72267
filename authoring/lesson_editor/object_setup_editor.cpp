/*
 * Keeps what one step says about a 3D object, as properties and typed blocks, and applies it to a
 * live object that is found by id and shared by editors with the same id. Once a source is read or
 * picked, a loader is made on demand, and actions given to AddObjectInitialization finish the work
 * when the object is there. Choosing the editor opens a properties panel, whose controls call the
 * setters here; these change both the live object and the matching block, then report the lesson
 * as altered. The id and source must be set before anything asks for the loader.
 */
#include "authoring/lesson_editor/object_setup_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/object_properties.h"
#include "authoring/lesson_editor/object_source_picker.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/step_editor.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/math/stable_euler.h"
#include "engine/render/orbit_rig.h"
#include "foundation/widgets/reveal_when_shown.h"
#include "lesson_scene/objects/animator_description.h"
#include "lesson_scene/objects/object_registry.h"
#include "lesson_scene/objects/object_setup.h"

REGISTER_COMPONENT(QelMCObjectSetupEditor, BASE(BasicModularContentEditor), FIELD(title), FIELD(myToggle));

using Editor = QelMCObjectSetupEditor;

// Empty without an open lesson; LetGoOfObject then finds no other user of the id.
static std::vector<Editor*> AllOfLesson() {
    std::vector<Editor*> all;
    if (!QelMCLessonEditor::instance) return all;
    for (const QelMCStepEditor* step : QelMCLessonEditor::instance->GetSteps()) {
        for (Editor* each : step->Get3DContent()) all.push_back(each);
    }
    return all;
}

static std::vector<TagProperties> DeclaredInLesson() {
    std::vector<TagProperties> all;
    if (!QelMCLessonEditor::instance) return all;
    for (const QelMCStepEditor* step : QelMCLessonEditor::instance->GetSteps()) std::ranges::move(step->DeclaredObjects(), std::back_inserter(all));
    return all;
}

// ---- reading and writing ----

void Editor::Initialize(const TagProperties& properties) {
    BasicModularContentEditor::Initialize(properties);
    id = properties.Get("id");
    // Only a tag that names a source gets an id made for it. With neither, the element stays empty
    // and waits for the picker.
    if (id.empty() && !GetSource().empty()) id = QelMCObjectSetup::GetUniqueID();
    FollowTexts();
}

void Editor::SetStepHolder(QelMCStepEditor* step) {
    BasicModularContentEditor::SetStepHolder(step);
    if (!myToggle || !step) return;
    if (step->contentHolder3D) myToggle->SetGroup(step->contentHolder3D->Get<ToggleGroup>());
    myToggle->onChange.Add(this, [this](bool isOn) {
        // ObjectWasSelected sets the toggle in its turn; since it changes isSelected first, this
        // comparison ends the echo.
        if (isOn != isSelected) ObjectWasSelected(isOn);
    });
}

std::string Editor::GetTextRepresentation() {
    // An object whose source was never chosen leaves no tag in the lesson.
    return id.empty() ? "" : WriteTag(object, "3DObject", objProperties, myContent, labels);
}

// A lesson may say only once where an object comes from. Its steps can change places, so here each of them knows.
void Editor::JoinEarlierDeclaration() {
    // A source of its own always stands.
    if (objProperties.Has("src")) return;
    for (const TagProperties& other : DeclaredInLesson()) {
        if (other.Get("id") != id || !other.Has("src")) continue;
        // The remote mark has to come along: without it IsShownInEditor stays false, and nothing
        // would be loaded for this step.
        for (const char* key : {"src", "remote"}) {
            if (other.Has(key)) objProperties.Set(key, other.Get(key));
        }
        return FollowTexts();
    }
}

// ---- the live object ----

bool Editor::IsShownInEditor() const { return !GetSource().empty() && objProperties.Truth("remote").value_or(false); }

// The editor has the lesson's own way of loading: it stands for all steps that name this id.
static QelMCObjectSetup* LoaderOf(const std::string& id) {
    // Null both when the id has no definition and when its definition is of another kind, as the
    // editors themselves are.
    return dynamic_cast<QelMCObjectSetup*>(QelMC3DManager::GetDefinitionForObject(id));
}

static void Remove(QelMCObjectSetup* loader) {
    // The manager is handed the pointer, so it must hear of this while the loader still exists.
    QelMC3DManager::ContentWasDeleted({loader});
    loader->object->Destroy();
}

QelMCObjectSetup* Editor::Loader() {
    // An existing loader is taken by its id alone; the source counts only when a new one is made.
    if (auto* loader = LoaderOf(id)) return loader;
    auto* loader = SceneObject::Create("Loader")->Add<QelMCObjectSetup>();
    loader->Initialize({{"id", id}, {"src", GetSource()}, {"remote", "true"}});
    return loader;
}

SceneObject* Editor::GetMCObject() { return QelMC3DManager::GetObjectByID(id); }

void Editor::AddObjectInitialization(std::function<void()> initAction) {
    // For an object that is not loaded here the action is dropped, not kept for later.
    if (!IsShownInEditor()) return;
    // Comes before the check because making the loader may already bring the object.
    QelMCObjectSetup* loader = Loader();
    if (GetMCObject()) return initAction();  // it came at once
    loader->AddObjectInitialization(std::move(initAction));
}

// Merely asking starts the loading if nothing has yet. What the editor does not load counts as
// done, so nobody waits for it.
float Editor::GetLoadingProgress() { return IsShownInEditor() ? Loader()->GetLoadingProgress() : 1; }

void Editor::LetGoOfObject() {
    const auto isSame = [this](Editor* other) { return other != this && other->id == id; };
    // The live object stays as long as one other editor in any step has the id. An empty id has
    // nothing to release.
    if (id.empty() || std::ranges::any_of(AllOfLesson(), isSame)) return;
    if (QelMCObjectSetup* loader = LoaderOf(id)) Remove(loader);
}

void Editor::ForgetFailedLoading() {
    QelMCObjectSetup* loader = LoaderOf(id);
    // Failed means finished without an object: progress has reached 1 and GetMCObject is still
    // null. A loader below 1 is at work and is left alone. Once the failed one is removed, the
    // next call of Loader() makes a new one and so tries again.
    if (!loader || GetMCObject() || loader->GetLoadingProgress() < 1) return;
    Remove(loader);
    FollowTexts();  // they may have failed with it
    if (isSelected) ObjectWasSelected(true);  // its panel waits for the next one
}

void Editor::DeleteObject() {
    // Deselecting comes first, while the id still leads to the live object whose highlight has to
    // go. The editor itself is destroyed last, as the steps between still use it.
    if (isSelected) ObjectWasSelected(false);
    if (myStep) myStep->ObjectWasDeleted(this);
    LetGoOfObject();
    object->Destroy();
}

// ---- its source ----

static std::string UnusedIDFor(const std::string& name) {
    // Looks through the whole lesson, because two steps with the same id would share one live
    // object. If lamp_0 and lamp_1 are declared, a new lamp becomes lamp_2.
    const auto objects = DeclaredInLesson();
    for (int i = 0;; ++i) {
        const std::string id = Concat(name, "_", i);
        if (std::ranges::none_of(objects, [&](const TagProperties& each) { return each.Get("id") == id; })) return id;
    }
}

void Editor::ShowSourcePicker() { ObjectSourcePicker::ChooseObject({this, &Editor::SourceWasSelected}); }

void Editor::SourceWasSelected(RemoteObjectSetupConfig* package) {
    if (!package) return DeleteObject();
    // The id and the three properties must stand before AddObjectInitialization below: the loader
    // is made from them, and without the remote mark the action would be dropped.
    id = UnusedIDFor(package->prefabName);
    objProperties.Set("src", package->packageName);
    objProperties.Set("id", id);
    objProperties.Set("remote", "True");
    FollowTexts();
    UpdateSlideIcon();
    if (myStep) myStep->ShowObjects();
    // Loading can outlast this editor, so the action holds a Ref and tests it.
    AddObjectInitialization([self = Ref<Editor>(this)] {
        if (self) self->UpdateSlideIcon();
        const auto views = self ? self->GetAllAvailableViews() : std::vector<std::string>();
        // The first object with views gives the step its view; one added later leaves that choice
        // alone.
        if (!views.empty() && self->myStep && self->myStep->GetActiveView().empty()) self->SetActiveView(views.front());
    });
    // Chosen again, now with a source, it gets its properties panel.
    if (isSelected) ObjectWasSelected(true);
    QelMCLessonEditor::LessonWasAltered();
}

void Editor::UpdateSlideIcon() {
    if (QelMCLessonEditor::instance && myStep) QelMCLessonEditor::instance->UpdateSlideIcon(myStep);
}

// ---- texts ----

static RemoteObjectSetupConfig* PackageOf(const std::string& source) {
    // Null while the catalogue does not know the package, which callers take as a normal case.
    return RemoteObjectsManager::HasRemoteObjectConfig(source) ? RemoteObjectsManager::GetRemoteObjectConfig(source) : nullptr;
}

std::string Editor::GetTerm(const std::string& kind, const std::string& name) const {
    RemoteObjectSetupConfig* package = PackageOf(GetSource());
    // Kind "view" and name "Front" look for "view:Front"; without a package, or with a missing or
    // empty term, "Front" itself is the result.
    const std::string term = package ? package->GetTerm(kind + ":" + name).value_or("") : "";
    return term.empty() ? name : term;
}

std::string Editor::GetTitle() const {
    RemoteObjectSetupConfig* package = PackageOf(GetSource());
    const std::string term = package ? package->GetTerm("title").value_or("") : "";
    const std::string name = !term.empty() ? term : !GetSource().empty() ? GetSource() : id;
    // The step may have several of a kind.
    int number = 0;
    // Counts objects of the same source up to and including this one: of two lamps the first stays
    // "lamp" and the second becomes "lamp 2".
    for (const Editor* each : myStep ? myStep->Get3DContent() : std::vector<Editor*>()) {
        if (each->GetSource() == GetSource()) ++number;
        if (each == this) break;
    }
    return number > 1 ? Concat(name, " ", number) : name;
}

void Editor::ShowTitle() {
    if (title && !GetSource().empty()) title->SetText(GetTitle());
}

void Editor::FollowTexts() {
    ShowTitle();
    if (GetSource().empty()) return;
    // The title is shown at once with what is known, and again when the terms have come.
    if (RemoteObjectSetupConfig* package = PackageOf(GetSource())) return package->DownloadLatestTerms({this, &Editor::ShowTitle});
    // The package is not in the catalogue yet. When an update brings it, the repeated call takes
    // the branch above, and a step on show gets another try at the object that it could not load
    // before.
    RemoteObjectsManager::AddUpdateListener({this, [this] {
        if (!PackageOf(GetSource())) return;
        FollowTexts();
        if (!GetMCObject() && myStep && myStep->object->IsActive()) myStep->ShowObjects();
    }});
}

// ---- choosing ----

void Editor::ObjectWasSelected(bool isOn) {
    isSelected = isOn;
    if (myToggle) myToggle->SetOn(isOn);
    // An old panel goes even if the object was chosen already; SourceWasSelected and
    // ForgetFailedLoading count on that to get a fresh one.
    if (propertiesPanel) propertiesPanel->object->Destroy();
    propertiesPanel = nullptr;
    if (!isOn) return SetHighlighted(false);
    object->GetOrAdd<RevealWhenShown>()->Reveal();
    if (GetSource().empty()) return ShowSourcePicker();
    propertiesPanel = EditorObjectPropertiesGUIHandler::ShowFor(this);
    AddObjectInitialization([self = Ref<Editor>(this), panel = propertiesPanel] {
        // Choosing twice before the object arrives queues two actions. Each serves only the panel
        // it was made with, so no panel is filled twice.
        if (!self || !panel || panel != self->propertiesPanel) return;  // the author has gone on
        self->SetHighlighted(true);
        panel->ShowLiveObject();
    });
}

void Editor::SetHighlighted(bool isHighlighted) {
    SceneObject* live = GetMCObject();
    // Does nothing while the object is still loading.
    if (auto* shown = live ? live->Get<IQelMC3DObject>() : nullptr) shown->SetHighlighted(isHighlighted);
}

// ---- blocks ----

// Blocks of one kind are told apart by what they are about.
MCLabel* Editor::FindLabel(const MCLabel& alike) {
    // Animations differ by layer, and a block without one means layer 0. Other types differ by
    // parameter; where they have none, as with "position", there is one block for the type.
    const auto about = [](const MCLabel& label) {
        return label.Type() == "anim" ? Concat(ParseInt(label.properties.Get("layer")).value_or(0)) : label.properties.Get("parameter");
    };
    const auto found = std::ranges::find_if(
        labels, [&](const MCLabel& each) { return each.Type() == alike.Type() && about(each) == about(alike); });
    return found == labels.end() ? nullptr : &*found;
}

void Editor::SetLabel(MCLabel label) {
    if (MCLabel* known = FindLabel(label)) {
        // Only the content is replaced, so further properties of a block that was read from the
        // lesson survive.
        known->content = label.content;
        known->properties.Remove("percentage");  // it begins anew
    } else {
        labels.push_back(std::move(label));
    }
}

std::string Editor::LabelText(std::string_view type) const {
    const auto found = std::ranges::find(labels, type, &MCLabel::Type);
    // A missing block and an empty one both give "".
    return found == labels.end() ? "" : std::string(Trim(found->content));
}

// ---- views ----

static std::vector<IQel3DViewHandler*> ViewsOf(SceneObject* live) {
    return live ? live->GetAllBelowWithInactive<IQel3DViewHandler>() : std::vector<IQel3DViewHandler*>();
}

std::vector<std::string> Editor::GetAllAvailableViews() {
    std::vector<std::string> names;
    for (IQel3DViewHandler* view : ViewsOf(GetMCObject())) names.push_back(view->GetGO()->Name());
    return names;
}

void Editor::SetActiveView(const std::string& viewName) {
    std::erase_if(labels, [](const MCLabel& label) { return label.Type() == "view"; });
    if (!viewName.empty()) {
        labels.push_back({{{"type", "view"}}, viewName});
        const auto others = myStep ? myStep->Get3DContent() : std::vector<Editor*>();
        // A step has one view at most, so the others give theirs up. That inner call has an empty
        // name, skips this branch and goes no deeper.
        for (Editor* other : others) {
            if (other != this && !other->GetActiveView().empty()) other->SetActiveView("");
        }
    }
    SceneObject* live = GetMCObject();
    // An empty name is passed on too, so that the live object also drops its view.
    if (auto* shown = live ? live->Get<IQelMC3DObject>() : nullptr) shown->SetProperty("viewpoint", viewName);
    if (myStep && !viewName.empty()) myStep->EnableEditorCamera(false);  // the author sees the choice
    if (myStep && myStep->GetActiveView().empty()) myStep->ShowObjects();  // or what learners see without one
    QelMCLessonEditor::LessonWasAltered();
}

// ---- animation ----

QelMCAnimatorController* Editor::GetAnimator() {
    SceneObject* live = GetMCObject();
    return live ? live->Get<QelMCAnimatorController>() : nullptr;
}

std::string Editor::GetAnimation(int layer) {
    if (const MCLabel* label = FindLabel({{{"type", "anim"}, {"layer", Concat(layer)}}, ""})) return std::string(Trim(label->content));
    // No block means the layer's default state. This needs a live animator and a valid layer; the
    // panel asks only after it has found both.
    const auto& states = GetAnimator()->layers[size_t(layer)].states;
    const auto found = std::ranges::find(states, true, &QelMCAnimationState::isDefaultState);
    return found == states.end() ? "" : found->stateName;
}

void Editor::SetAnimation(int layer, const std::string& state) {
    // This and the next two setters expect a live animator, too; the panel makes their controls
    // only when there is one.
    GetAnimator()->SetAnimationPlaying(state, layer, 0);
    SetLabel({{{"type", "anim"}, {"layer", Concat(layer)}}, state});
    WasEdited();
}

void Editor::SetAnimatorBool(const std::string& parameter, bool isOn) {
    GetAnimator()->SetBoolParameterValue(parameter, isOn);
    SetLabel({{{"type", "animatorBool"}, {"parameter", parameter}}, isOn ? "True" : "False"});
    WasEdited();
}

void Editor::SetAnimatorSpeed(float speed) {
    GetAnimator()->SetAnimatorSpeed(speed);
    SetLabel({{{"type", "animatorSpeed"}}, FormatNumber(speed)});
    WasEdited();
}

void Editor::WasEdited() {
    if (propertiesPanel) propertiesPanel->Refresh();
    if (myStep) myStep->RefreshHooks3D();
    QelMCLessonEditor::LessonWasAltered();
}

// ---- place ----

static std::string VectorText(Vec3 value) {
    return Concat(FormatNumber(value.x, 6), " | ", FormatNumber(value.y, 6), " | ", FormatNumber(value.z, 6));
}

static std::optional<Vec3> VectorFrom(const std::string& text) {
    const auto items = Split(text, '|');
    // Three numbers or nothing: "1 | 2" and "1 | a | 3" both count as not written.
    if (items.size() != 3) return {};
    const auto x = ParseNumber(items[0]), y = ParseNumber(items[1]), z = ParseNumber(items[2]);
    return x && y && z ? std::optional(Vec3(*x, *y, *z)) : std::nullopt;
}

// What still says the same stays as it was written.
void Editor::SetVectorLabel(const char* type, Vec3 value) {
    const auto former = VectorFrom(LabelText(type));
    // A block that is missing or unreadable counts as different and is written anew.
    if (!former || !Near(*former, value)) SetLabel({{{"type", type}}, VectorText(value)});
}

void Editor::LetAuthorSeeItMove() {
    const OrbitRig* shown = OrbitRig::Driving();
    // Only a rig inside this very object hides the movement, so a camera elsewhere is kept.
    if (shown && shown->object->IsBelow(GetMCObject()) && myStep) myStep->EnableEditorCamera(true);
}

void Editor::TransformWasEdited() {
    const SceneObject* live = GetMCObject();
    if (!live) return;
    const Transform& place = *live->transform;
    SetVectorLabel("position", place.Position());
    // The same turn can be written in several ways, such as 190 or -170 degrees about one axis.
    // The angles already in the block serve as the reference; without them the transform's own do.
    SetVectorLabel("rotation", StableEuler(place.Rotation(), VectorFrom(LabelText("rotation")).value_or(place.Euler())));
    SetVectorLabel("scale", place.LocalScale());
    QelMCLessonEditor::LessonWasAltered();
}

// ---- what only this kind of object has ----

void Editor::SpecialConfigWasModified() {
    SceneObject* live = GetMCObject();
    const auto descriptors = live ? live->GetAll<IQelSpecialConfigDescriptor>() : std::vector<IQelSpecialConfigDescriptor*>();
    for (IQelSpecialConfigDescriptor* each : descriptors) {
        // Comes before the notice below, so that the descriptor reacts with the new blocks and not
        // with its former copy.
        if (auto* reader = dynamic_cast<IQelMCSpecificObjectHandler*>(each)) reader->ApplySetup(labels);  // it keeps a copy
        each->ConfigsWereChangedInEditor();
    }
    QelMCLessonEditor::LessonWasAltered();
}
