/*
 * Holds what an author has set on one model file and passes it on to the transform, the view
 * handlers and the clip states. Setters store the value first, hand it to the scene where
 * something there takes it, and then report the change to ModelEditorManager. Gizmos work the
 * other way round: the methods ending in MightHaveBeenEdited compare the scene with the stored
 * values and report only a difference, so they can run in each frame.
 */
#include "authoring/model_editor/model_setup.h"

#include <algorithm>
#include <cmath>

#include "authoring/model_editor/model_editor.h"
#include "engine/math/stable_euler.h"
#include "engine/render/renderer.h"
#include "foundation/core/resource_manager.h"

REGISTER_COMPONENT(ModelFBXSetup);

using View = ModelFBXSetup::ModelFBXViewSetup;

// Makes no views: CreateNewView prepares their parent when it is first needed.
void ModelFBXSetup::InitWithDefaults(const std::string& newID) {
    id = newID;
    position = eulerRotation = Vec3(0);
    scale = Vec3(1);
    ApplyTransform();
    InitializeAnimationsList();
}

// ---- where it stands ----

void ModelFBXSetup::ApplyTransform() {
    // Reports no change, because putting stored values in place is no edit.
    transform->SetPosition(position);
    transform->SetLocalScale(scale);
    transform->SetEuler(eulerRotation);
}

void ModelFBXSetup::TransformWasEdited() {
    position = transform->Position();
    scale = transform->LocalScale();
    // One rotation has many Euler triples, such as 10 and 370 degrees about an axis. The former
    // angles are handed over to settle which is kept.
    eulerRotation = StableEuler(transform->Rotation(), eulerRotation);
    ModelEditorManager::UserChangedModel();
}

void ModelFBXSetup::TransformMightHaveBeenEdited() {
    // Goes through the same StableEuler as the stored angles. Raw ones could differ for an
    // unturned model and mark it as changed in each frame.
    const bool isSame = position == transform->Position() && scale == transform->LocalScale() &&
                        eulerRotation == StableEuler(transform->Rotation(), eulerRotation);
    if (!isSame) TransformWasEdited();
}

Bounds ModelFBXSetup::GetBounds() const {
    const auto renderers = object->GetAllBelow<Renderer>();
    // A model that draws nothing still gets a box at its position, so that ShowWhole has a size to
    // work with.
    if (renderers.empty()) return Bounds::Around(transform->Position(), Vec3(1));
    Bounds all = renderers[0]->WorldBounds();
    for (const Renderer* each : renderers) all.Include(each->WorldBounds());
    return all;
}

// ---- views ----

void ModelFBXSetup::InitializeViews() {
    // Can be called again: each part is made only where it is missing, and a child of that name is
    // taken before a new one is created.
    if (!myCamViewSetup) myCamViewSetup = object->GetOrAdd<QelCameraViewSetup>();
    if (!myViewsParent) myViewsParent = object->Child("CameraViews");
    if (!myViewsParent) myViewsParent = SceneObject::Create("CameraViews", object);
}

std::string ModelFBXSetup::UnusedViewName(const std::string& wanted, const View* except) const {
    // The view being named is left out, so that it can keep its own name.
    const auto isTaken = [&](const std::string& name) {
        return std::ranges::any_of(viewSetupList, [&](const auto& view) { return view.get() != except && view->viewName == name; });
    };
    const std::string plain = wanted.empty() ? "NewView" : wanted;
    std::string name = plain;
    // Numbers start at 2: if "Front" is taken, "Front2" is tried, then "Front3".
    for (int number = 2; isTaken(name); ++number) name = Concat(plain, number);
    return name;
}

View* ModelFBXSetup::CreateNewView() {
    InitializeViews();
    SceneObject* prefab = QelResourceManager::GetResource("DefaultView");
    SceneObject* made = prefab ? prefab->Copy(myViewsParent) : nullptr;
    auto* handler = made ? made->Get<IQel3DViewHandler>() : nullptr;
    // Tested before either list is touched, so a failure leaves no entry without a handler.
    if (!handler) {
        LogError("ModelFBXSetup: the template DefaultView is no view");
        return nullptr;
    }
    myCamViewSetup->myViewHandlers.push_back(handler);
    // Refers to the view itself, not to its place in the list, so it stays valid as the list
    // grows.
    View& view = *viewSetupList.emplace_back(std::make_unique<View>());
    view.viewHandler = handler;
    // Comes after the handler is set, so that the object in the scene gets the name too.
    view.SetName(UnusedViewName("", &view));
    return &view;
}

void ModelFBXSetup::ShowWhole(View& view) const {
    const Bounds bounds = GetBounds();
    // Half the diagonal: a box of 2 by 2 by 1 has a diagonal of 3, so the radius is 1.5 and the
    // distance 5.1. The lower limit keeps the logarithm below from getting 0.
    const float radius = std::max(Length(bounds.Size()) / 2, 1e-4f), distance = radius * 3.4f;
    // Must come before SetIdealDist, as it compares with the distance the view started with. The
    // scale is rounded to a power of two: 3 times that distance has a logarithm of 1.58, rounded
    // to 2, which gives 4.
    view.SetScale(std::exp2(std::round(std::log2(distance / view.idealDist))));  // sliders begin where they do for a usual model
    // The focus point counts from the view's own object, while the bounds are in world space.
    const Vec3 focus = view.viewHandler->GetGO()->transform->ToLocal(bounds.Center());
    view.SetFocusPoint(focus.x, focus.y, focus.z);
    view.SetIdealDist(distance);
    view.SetVerticalSpread(radius);
    view.SetInitialAngleX(180);  // a model's front looks along z
}

void ModelFBXSetup::FocusPointMightHaveBeenEdited() {
    for (const auto& view : viewSetupList) {
        const SceneObject* focus = view->GetFocusPointGO();
        // Without a focus object the stored point is compared with itself, so nothing changes.
        const Vec3 now = focus ? focus->transform->LocalPosition() : view->focusPoint;
        if (now != view->focusPoint) view->SetFocusPoint(now.x, now.y, now.z);
    }
}

void View::SetName(const std::string& name) {
    // Takes any name, even one in use; UnusedViewName is what makes it unique.
    viewName = name;
    if (viewHandler) viewHandler->GetGO()->SetName(name);
    ModelEditorManager::UserChangedModel();
}

void View::SetScale(float newScale) {
    // The limit keeps the scale above 0, as the inspector divides by it when the scale changes.
    scale = std::max(newScale, 0.1f);
    ModelEditorManager::UserChangedModel();
}

void View::SetFocusPoint(float x, float y, float z) {
    focusPoint = {x, y, z};
    if (viewHandler) viewHandler->SetViewFocusPosition(focusPoint);
    ModelEditorManager::UserChangedModel();
}

// Shared by setters of single numbers, each naming its field and the handler's matching method.
// Without a handler the value is still stored.
void View::Set(float& field, float value, void (Handler::*pass)(float)) {
    field = value;
    if (viewHandler) (viewHandler->*pass)(value);
    ModelEditorManager::UserChangedModel();
}

// ---- clips ----

void ModelFBXSetup::InitializeAnimationsList() {
    // Emptied first, so that a second call doesn't list clips twice. This ends pointers from
    // GetAnimSetup.
    animations.clear();
    myAnimController = object->GetBelow<Animation>();
    if (!myAnimController) return;
    for (const ClipState* state : myAnimController->States()) animations.push_back({.animFBXName = state->name, .exportName = state->name});
}

ModelFBXSetup::ModelFBXAnimationSetup* ModelFBXSetup::GetAnimSetup(const std::string& animName) {
    const auto found = std::ranges::find(animations, animName, &ModelFBXAnimationSetup::animFBXName);
    return found == animations.end() ? nullptr : &*found;
}

static void SetWrap(Animation* player, const std::string& name, bool wrapping) {
    if (ClipState* state = player ? player->State(name) : nullptr) state->wrap = wrapping ? WrapMode::Loop : WrapMode::Once;
}

void ModelFBXSetup::SetWrapModeOnAnimation(const std::string& animName, bool wrapping) {
    // Kept in the setup for later plays, and set on the state so that it holds for the present
    // one.
    if (auto* setup = GetAnimSetup(animName)) setup->wrapAnim = wrapping;
    SetWrap(myAnimController, animName, wrapping);
    AnimSetupChanged();
}

void ModelFBXSetup::SetDefaultAnimation(const std::string& animName, bool isDefault) {
    for (auto& each : animations) {
        const bool isMeant = each.animFBXName == animName;
        // At most one clip is the default. Choosing b clears a; switching b off touches only b.
        if (isDefault || isMeant) each.isDefault = isDefault && isMeant;
    }
    AnimSetupChanged();
}

void ModelFBXSetup::PlayAnimation(const std::string& stateName) {
    if (!myAnimController) return;
    // Applies the stored choice at each start, so it holds even if the toggle was never used.
    if (const auto* setup = GetAnimSetup(stateName)) SetWrap(myAnimController, stateName, setup->wrapAnim);
    myAnimController->Play(stateName);
}

// For callers that write to a clip's fields directly, as the inspector's rows do.
void ModelFBXSetup::AnimSetupChanged() { ModelEditorManager::UserChangedModel(); }
