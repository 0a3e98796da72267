/*
 * Turns the blocks of a lesson's step into the state of one live object: its animation, place,
 * view and the pictures on its meshes. Show and Refresh store the setup, apply it and pass it on
 * to the dependent objects. Applying starts with a reset of the animator, goes through the blocks
 * one by one, then picks the view and at last hands the same blocks to the specific handlers
 * beside this component. Properties reach the same animator and views between steps. For the
 * lesson editor, pictures can be taken off and put on again without applying the whole step.
 */
#include "lesson_scene/objects/basic_object.h"

#include <algorithm>

#include "lesson_scene/objects/lesson_pictures.h"
#include "lesson_scene/objects/object_registry.h"

REGISTER_COMPONENT(QelMC3DObjectBasic, FIELD(useDefaultView), FIELD(animatorOverride), FIELD(overridableMeshes), FIELD(childDependentObjs),
                   METHOD(SelectViewpoint), OPEN_TO_CONTENT);

// In lower case because it is compared with the lowered property name. Its 13 characters are then
// cut from the property as it was given.
static constexpr std::string_view kBoolPrefix = "animatorbool:";

// ---- creation ----

void QelMC3DObjectBasic::OnCreate() {
    // Views and animator are found before the handlers get their Init, so a handler may already
    // ask this object for them.
    FindViews();
    myAnimator = animatorOverride ? animatorOverride : Ref<Animator>(Get<Animator>());
    // Taken before any block can change the speed; each step goes back to this value first.
    if (myAnimator) originalAnimSpeed = myAnimator->speed;
    for (auto* handler : object->GetAll<IQelMCSpecificObjectHandler>()) {
        specificObjHandlers.push_back(handler);
        handler->Init(this);
    }
}

// Leaves at most one view on. The first active one becomes the default and the other active ones
// are turned off; without useDefaultView the default is turned off as well. With A off, B and C on
// and useDefaultView set, B stays on as the current view. If none is active, the first in the list
// is the default but stays off, and there is no current view.
void QelMC3DObjectBasic::FindViews() {
    for (auto* view : object->GetAllBelowWithInactive<IQel3DViewHandler>()) myViewHandlers.push_back(view);
    for (const auto& view : myViewHandlers) {
        SceneObject* viewObject = view->GetGO();
        if (!viewObject->IsActive()) continue;
        const bool isDefault = !defaultView;
        if (isDefault) defaultView = view;
        if (!isDefault || !useDefaultView) viewObject->SetActive(false);
    }
    if (!defaultView && !myViewHandlers.empty()) defaultView = myViewHandlers.front();
    if (defaultView && defaultView->GetGO()->IsActive()) currView = defaultView->GetGO();
}

// ---- a step's blocks ----

std::vector<Ref<IQelMC3DObject>> QelMC3DObjectBasic::Dependents() const {
    // Entries that are empty or have no lesson object on them are left out.
    std::vector<Ref<IQelMC3DObject>> dependents;
    for (const auto& each : childDependentObjs) dependents.push_back(each ? each->Get<IQelMC3DObject>() : nullptr);
    std::erase(dependents, nullptr);
    return dependents;
}

// Each dependent passes the call on to its own dependents if it is of this class, so the lists
// must not lead back to an object already on the way, or the calls never end.
void QelMC3DObjectBasic::Show(IQelMCObjectSetup* setup) {
    currSetup = setup;
    object->SetActive(true);
    ApplyCurrentObjectSetup();
    for (const auto& dependent : Dependents()) {
        if (dependent) dependent->Show(setup);
    }
}

// Unlike Show this leaves a hidden object hidden, while its blocks are applied all the same.
void QelMC3DObjectBasic::Refresh(IQelMCObjectSetup* setup) {
    currSetup = setup;
    ApplyCurrentObjectSetup();
    for (const auto& dependent : Dependents()) {
        if (dependent) dependent->Refresh(setup);
    }
}

// The setup is kept, so GetCurrentSetup still answers with the last step while the object is
// hidden.
void QelMC3DObjectBasic::Hide() {
    object->SetActive(false);
    for (const auto& dependent : Dependents()) {
        if (dependent) dependent->Hide();
    }
}

void QelMC3DObjectBasic::ApplyCurrentObjectSetup() {
    if (!currSetup) return;
    // Must come before the blocks: Rebind puts the animator back to its start and would wipe out
    // animations and parameters that they had set. Evaluating with zero time brings the starting
    // pose onto the object without moving on.
    if (myAnimator) {
        myAnimator->speed = originalAnimSpeed;
        myAnimator->Rebind();
        myAnimator->Evaluate(0);
    }
    const std::vector<MCLabel> blocks = currSetup->GetMCLabels();
    for (const MCLabel& block : blocks) ApplyBlock(block);
    // Comes after the blocks, so the view is reset when the object already has its new place,
    // rotation and scale.
    ChooseView(blocks);
    for (const auto& handler : specificObjHandlers) {
        if (handler) handler->ApplySetup(blocks);
    }
}

// x | y | z
static std::vector<std::string_view> SplitVector(const std::string& content) { return Split(Trim(content), '|'); }

// All or nothing: with two items, or one that isn't a number, there is no vector and the object
// keeps what it had.
static std::optional<Vec3> VectorFrom(const std::vector<std::string_view>& items) {
    if (items.size() != 3) return {};
    Vec3 vector;
    for (int i = 0; i < 3; ++i) {
        const auto number = ParseNumber(items[size_t(i)]);
        if (!number) return {};
        vector[i] = *number;
    }
    return vector;
}

void QelMC3DObjectBasic::ApplyBlock(const MCLabel& block) {
    const std::string& type = block.Type();
    const std::string& name = object->Name();
    if (type == "anim") return ApplyAnimation(block);
    if (type == "animatorBool") return ApplyBool(block);
    if (type == "image-override") return ApplyPictures(block);
    if (type == "image-replace") return ApplyPicture(block);
    if (type == "animatorSpeed") {
        if (!myAnimator) return LogInfo("Will not set requested animator speed, no Animator found on Object - ", name);
        myAnimator->speed = ParseNumber(block.content).value_or(myAnimator->speed);
        return;
    }
    // Other types pass without a message, since they may be meant for ChooseView or for the
    // specific handlers, which get the same blocks.
    if (type != "position" && type != "rotation" && type != "scale") return;

    const auto items = SplitVector(block.content);
    const auto vector = VectorFrom(items);
    if (!vector) {
        // Three items that aren't all numbers are reported as a rotation, any other count as an
        // euler rotation: "a | b | c" gives the first wording, "10 | 20" the second.
        const std::string_view what = type != "rotation" ? std::string_view(type) : items.size() == 3 ? "rotation" : "euler rotation";
        return LogInfo("Could not parse the ", what, " value for ", name, ", use format: ' x | y | z'");
    }
    if (type == "position") transform->SetPosition(*vector);
    if (type == "rotation") transform->SetEuler(*vector);
    if (type == "scale") transform->SetLocalScale(*vector);
}

void QelMC3DObjectBasic::ApplyAnimation(const MCLabel& block) {
    if (!myAnimator) return LogInfo("Will not play requested animation, no Animator found on Object - ", object->Name());
    const std::string state(Trim(block.content));
    // Without a readable layer it is layer 0, and without a percentage the state starts at its
    // beginning. Blocks saved by QelMCAnimatorController carry no percentage, so they start there
    // too.
    const int layer = ParseInt(block.properties.Get("layer")).value_or(0);
    if (!myAnimator->HasState(state, layer)) {
        return LogWarning("There is no animation ", state, " in layer ", layer, " of ", object->Name());
    }
    myAnimator->Play(state, layer, block.properties.Number("percentage").value_or(0));
}

void QelMC3DObjectBasic::ApplyBool(const MCLabel& block) {
    const std::string& name = object->Name();
    if (!myAnimator) return LogInfo("Will not set requested animator bool, no Animator found on Object - ", name);
    const std::string& parameter = block.properties.Get("parameter");
    if (parameter.empty()) return LogInfo("Will not set requested animator bool, no parameter specified - ", name);
    // Content that is neither true nor false leaves the parameter alone, without a message.
    if (const auto value = ParseTruth(block.content)) myAnimator->SetBool(parameter, *value);
}

// ---- views ----

void QelMC3DObjectBasic::ChooseView(const std::vector<MCLabel>& blocks) {
    // Where the step doesn't let this object have the camera, even a view named in its blocks is
    // ignored.
    if (!QelMC3DManager::MayHaveCamera(currSetup)) return DeactivateViews();
    std::string view = defaultView && useDefaultView ? defaultView->GetGO()->Name() : "";
    for (const MCLabel& block : blocks) {
        // The last view block wins over earlier ones and over the default. If the default is
        // Front, a block with Side gives Side, and a view block without content turns all views
        // off.
        if (block.Type() == "view") view = Trim(block.content);
    }
    if (view.empty()) return DeactivateViews();
    ActivateView(view, true);
}

// Switches to the view whose object has this name. A name that no view has still turns the current
// one off, but takes the camera from nobody.
void QelMC3DObjectBasic::ActivateView(const std::string& viewID, bool refresh) {
    const auto found = std::ranges::find_if(myViewHandlers, [&](const auto& view) { return view && view->GetGO()->Name() == viewID; });
    const Ref<IQel3DViewHandler> view = found == myViewHandlers.end() ? nullptr : *found;
    if (view) QelMC3DManager::TakeCameraFromOthers(*this);
    // The view is on already: it is at most reset, and its click event isn't raised again.
    if (view && currView.Get() == view->GetGO()) {
        if (refresh) view->ResetViewToDefault();
        return;
    }
    if (currView) currView->SetActive(false);
    currView = nullptr;
    if (!view) {
        if (!viewID.empty()) LogWarning(object->Name(), " has no view ", viewID);
        return;
    }
    currView = view->GetGO();
    currView->SetActive(true);
    if (refresh) view->ResetViewToDefault();
    // Raised last, when the view is on and has been reset, so listeners find the switch finished.
    if (const Event<>* onClick = view->GetOnClickEvent()) (*onClick)();
}

void QelMC3DObjectBasic::DeactivateViews() {
    // Goes through all views, not just the current one, so one that was turned on from elsewhere
    // goes off too. With no current view left, the next ActivateView makes a full switch, click
    // event included, even to the same view.
    for (const auto& view : myViewHandlers) {
        if (view) view->GetGO()->SetActive(false);
    }
    currView = nullptr;
}

// ---- pictures on meshes ----

// "mapa1 @ Planeta/Mesh | mapa2 @ Deimos/Mesh"
void QelMC3DObjectBasic::ApplyPictures(const MCLabel& block) {
    for (std::string_view item : Split(Trim(block.content), '|')) {
        const auto pair = Split(Trim(item), '@');
        // The picture stands before the @ and the mesh after it, so the two change places in the
        // call: "mapa1 @ Planeta/Mesh" asks for the target Planeta/Mesh and the image mapa1. An
        // item that doesn't fit is reported and the rest still count.
        if (pair.size() == 2) {
            FindAndReplaceMeshTexture(std::string(Trim(pair[1])), std::string(Trim(pair[0])));
        } else {
            LogInfo("Could not parse the override value for ", object->Name(),
                    ", use format: ' mapa1 @ Planeta/Mesh | mapa2 @ Deimos/Mesh'");
        }
    }
}

void QelMC3DObjectBasic::ApplyPicture(const MCLabel& block) {
    if (block.properties.Has("mesh") && block.properties.Has("image-src")) {
        return FindAndReplaceMeshTexture(block.properties.Get("mesh"), block.properties.Get("image-src"));
    }
    LogInfo("Could not image replace for ", object->Name(),
            ", use format: '[Config | type = image-replace | mesh = Planeta/Mesh | image-src = image1]'");
}

void QelMC3DObjectBasic::FindAndReplaceMeshTexture(const std::string& target, const std::string& image) {
    if (target.empty() || image.empty()) return;
    Renderer* mesh = FindMesh(target);
    if (!mesh) return LogWarning(object->Name(), " has no mesh ", target);
    const std::string path = LessonPictures::PathOf(image);
    // A picture that can't be loaded leaves an empty entry, so the next request for the same path
    // tries again.
    auto& picture = loadedPictures[path];
    if (!picture) picture = LessonPictures::Load(path);
    if (!picture) return;
    // A mesh without a material gets one first, as the texture below needs something to be set on.
    if (!mesh->SharedMaterial()) mesh->SetMaterial(std::make_shared<Material>("Shared Pipeline/Lit"));
    Material* material = mesh->OwnMaterial();
    // Must come before SetTexture. Later pictures don't replace the entry: if the mesh had A and
    // gets B and then C, A is still what the editor goes back to.
    origTexturesOnMeshes.try_emplace(mesh, material->GetTexture());
    material->SetTexture(picture);
}

// The first whose path ends like this, counted from the object's own name.
Renderer* QelMC3DObjectBasic::FindMesh(const std::string& path) const {
    for (Renderer* each : object->GetAllBelowWithInactive<Renderer>()) {
        // The path grows from the mesh upwards: for a child Mesh of the object Planeta it becomes
        // Planeta/Mesh, which both "Mesh" and "Planeta/Mesh" fit.
        std::string own = each->object->Name();
        for (const SceneObject* above = each->object->Parent(); above; above = above->Parent()) {
            own = above->Name() + "/" + own;
            if (above == object) break;
        }
        if (own.ends_with(path)) return each;
    }
    return nullptr;
}

// ---- properties ----

std::string QelMC3DObjectBasic::GetProperty(const std::string& property) {
    const std::string name = ToLowerAscii(property);
    // Answered before the check for an animator, because views work without one.
    if (name == "viewpoint") return currView ? currView->Name() : "";
    if (!myAnimator) return "";
    if (name == "animatorspeed") return FormatNumber(myAnimator->speed, 2);
    // The prefix may be in any case, but the parameter's name is cut from the original text and
    // keeps its own: "ANIMATORBOOL:IsOpen" asks for IsOpen, not for isopen.
    if (name.starts_with(kBoolPrefix)) return myAnimator->GetBool(property.substr(kBoolPrefix.size())) ? "true" : "false";
    return "";
}

void QelMC3DObjectBasic::SetProperty(const std::string& property, const std::string& value) {
    LogInfo("Setting property ", property);
    const std::string name = ToLowerAscii(property);
    if (name == "viewpoint") return ActivateView(value, true);
    if (!myAnimator) return;
    // A value that isn't a number leaves the speed as it is.
    if (name == "animatorspeed") myAnimator->speed = ParseNumber(value).value_or(myAnimator->speed);
    if (!name.starts_with(kBoolPrefix)) return;
    if (const auto truth = ParseTruth(value)) myAnimator->SetBool(property.substr(kBoolPrefix.size()), *truth);
}

float QelMC3DObjectBasic::GetFloatProperty(const std::string& property) {
    return myAnimator && ToLowerAscii(property) == "animation" ? myAnimator->NormalizedTime(0) : 0;
}

void QelMC3DObjectBasic::SetFloatProperty(const std::string& property, float value) {
    // Plays the state that layer 0 is in again from the given point, so 0.5 puts it halfway
    // through. The state itself doesn't change.
    if (myAnimator && ToLowerAscii(property) == "animation") myAnimator->Play(myAnimator->StateName(0), 0, value);
}

void QelMC3DObjectBasic::SetHighlighted(bool highlighted) {
    isHighlighted = highlighted;
    // Everything below the object moves to the one layer or the other; turning the highlight off
    // leads to the default layer, not to one remembered from before.
    object->SetLayerBelow(highlighted ? highlightedLayer : defaultLayer);
}

// ---- the lesson editor ----

std::vector<QelConfigurationEditorDescription> QelMC3DObjectBasic::GetSpecialConfigs() {
    using Parameter = QelConfigurationEditorParameter;
    // Without meshes to choose from there is nothing to offer, as the mesh is a required choice
    // from this list.
    if (overridableMeshes.empty()) return {};
    return {
        {.type = "image-replace",
         .canHaveMultiple = true,
         .parameters = {{.name = "image-src", .required = true, .valueType = Parameter::IMG_SRC},
                        {.name = "mesh", .required = true, .valueType = Parameter::LIST_ITEM, .possibleValuesList = overridableMeshes}}}};
}

MCLabel QelMC3DObjectBasic::GetDefaultConfigOfType(const std::string& type) {
    if (type != "image-replace") {
        // After the message the caller still gets a block of the requested type.
        LogError("Requesting default config of a unknown type: '", type, "'. This class only handles 'image-replace'.");
    }
    MCLabel block{{{"type", type}}, ""};
    // A single mesh is filled in right away; with two or more the author has to choose.
    if (overridableMeshes.size() == 1) block.properties.Set("mesh", overridableMeshes.front());
    return block;
}

void QelMC3DObjectBasic::ConfigsWereChangedInEditor() {
    loadedPictures.clear();  // files may have changed, too
    // The originals go back on before the blocks are applied, so a mesh whose block was removed
    // loses its picture. The entries stay, since they remain what later edits have to return to.
    for (const auto& [mesh, original] : origTexturesOnMeshes) {
        if (mesh) mesh->OwnMaterial()->SetTexture(original);
    }
    if (!currSetup) return;
    for (const MCLabel& block : currSetup->GetMCLabels()) {
        // Blocks that are still half filled in are passed over here, so ApplyPicture doesn't
        // report them during editing.
        if (block.Type() == "image-replace" && block.properties.Has("mesh") && block.properties.Has("image-src")) ApplyPicture(block);
    }
}
