/*
 * Runs annotating in a scene: it picks the anchor to work on, opens and closes edits, and decides
 * which anchors can be seen in the current step. Drawing, erasing and adding text go through
 * GetAnchor, which takes the anchor under edit, else a shown one from nearly the same viewpoint,
 * else a new one. StartEdit locks the camera and stops selection, and EndEdit gives both back and
 * saves, so each edit has to end there. Destroyed anchors can linger in allAnchors, hence
 * LimparLista before loops that do not check.
 */
#include "scene_lessons/interface/annotations/annotation_manager.h"

#include <algorithm>

#include "accounts/analytics/usage_tracker.h"
#include "engine/core/world.h"
#include "scene_lessons/camera_input/rig/camera_lock.h"
#include "scene_lessons/framework/track_manager.h"

REGISTER_COMPONENT(AnnotationManagerMk2, FIELD(targetCamera), FIELD(maxDist), FIELD(defaultDistance), FIELD(defaultColor), FIELD(defaultWidth),
                   FIELD(defaultMaterial), FIELD(toActivateOnEdit), METHOD(AddAnnotation), METHOD(AddEditHolder), OVERLOAD(StartEdit),
                   METHOD(StartDraw), METHOD(StartErase), METHOD(StopDraw), METHOD(AddText), METHOD(EndEdit), OVERLOAD(DestroyAnnotation),
                   METHOD(Show), METHOD(Hide), METHOD(SetZoom), METHOD(SetWidth), OVERLOAD(SetColour, Color), METHOD(Save), METHOD(StopWaiting));

using Manager = AnnotationManagerMk2;

Ref<Manager> Manager::instance;

// ---- one for each scene ----

Manager* Manager::Existing() { return instance && !instance->IsDoomed() ? instance.Get() : nullptr; }

Manager* Manager::Instance() {
    // A doomed manager counts as none. The return below relies on Initialize having set instance
    // by the time Add is done.
    if (!Existing()) SceneObject::Create("AnnotationManagerMk2")->Add<Manager>();
    return instance;
}

void Manager::Initialize() {
    if (std::exchange(initialized, true)) return;
    if (!targetCamera) targetCamera = MCam::GetInstance();
    cameraLock = object->Add<MCALockCamera>();
    cameraLock->targetCam = targetCamera;
    cameraLock->SetEnabled(false);
    if (!defaultMaterial) {
        defaultMaterial = std::make_shared<Material>("Custom/UnlitDiffuse");
        defaultMaterial->SetColor(defaultColor);
    }
    instance = this;
    sceneName = ActiveSceneName();
    PersistenceManager::Register(this, "AnnManMk2StateManager");
    // State that was already restored must not be followed by the file's.
    if (!wasRestored) RestoreFile();
}

void Manager::OnPause(bool paused) {
    // A paused app may be ended by the system without further notice.
    if (paused) Save();
}

// Whoever left in the middle of an edit by way of the home must be able to move in the next scene.
void Manager::OnDestroy() {
    Save();
    editing = false;
}

// ---- the anchor for the present viewpoint ----

bool Manager::CanAnnotate() const { return targetCamera && targetCamera->targetObject && !targetCamera->targetObject->IsDoomed(); }

bool Manager::IsOrthographic() const { return targetCamera && targetCamera->targetCamera && targetCamera->targetCamera->orthographic; }

// Null means that no object is selected, so callers have to check. The anchor under edit wins even
// if the camera has moved; one found or made here does not become current.
AnnotationAnchor* Manager::GetAnchor() {
    if (currentAnchor) return currentAnchor;
    if (!CanAnnotate()) {
        LogWarning("Annotations: no object is selected to draw on");
        return nullptr;
    }
    AnnotationAnchor* found = FindAnchor();
    return found ? found : GetNewAnchor();
}

// Also clears up: empty anchors met before a match are destroyed on the way.
AnnotationAnchor* Manager::FindAnchor() {
    for (AnnotationAnchor* anchor : targetCamera->targetObject->GetAll<AnnotationAnchor>()) {
        if (anchor->IsDoomed()) continue;
        if (anchor->Empty()) {
            anchor->DestroyAnnotation();
        } else if (anchor->Showing() && IsClose(*anchor)) {
            return anchor;
        }
    }
    return nullptr;
}

bool Manager::IsClose(const AnnotationAnchor& anchor) const {
    if (IsOrthographic()) return true;
    static constexpr float kSameDirection = 5;  // degrees
    const Vec3 middle = targetCamera->targetObject->transform->Position();
    const Vec3 now = targetCamera->transform->Position() - middle, then = anchor.lookThrough - middle;
    // Zero lengths are ruled out first, as they have no direction and would make the division
    // below fail.
    if (Length(now) == 0 || Length(then) == 0 || AngleBetween(now, then) > kSameDirection) return false;
    const float farther = Length(now) / Length(then);
    // The limit works both ways. With a maxDist of 2, an anchor made at distance 4 is close from
    // 6, a ratio of 1.5, but not from 9, a ratio of 2.25. A maxDist of 1 or less would match
    // nothing.
    return farther > 1 / maxDist && farther < maxDist;
}

AnnotationAnchor* Manager::GetNewAnchor() {
    SceneObject* target = targetCamera->targetObject;
    AnnotationAnchor* anchor = IsOrthographic() ? target->Add<AnnotationAnchorFixed>() : target->Add<AnnotationAnchor>();
    allAnchors.emplace_back(anchor);
    anchor->SetWidth(defaultWidth);
    anchor->targetMaterial = defaultMaterial;
    anchor->targetColor = defaultColor;
    anchor->defaultDistance = defaultDistance;
    // Without a selected step the id stays empty, and ShowInStep hides such an anchor in every
    // step.
    if (const TrackStep* step = TrackManager::GetSelectedStep()) anchor->stepId = step->id;
    return anchor;
}

// ---- editing ----

void Manager::StartEdit(AnnotationAnchor* anchor) {
    if (!anchor) return;
    const Ref<AnnotationAnchor> kept = anchor;
    // Noted before Hide and Select can change the selection; EndEdit may go back to it.
    if (CanAnnotate() && targetCamera->targetObject->Get<MCTargetBehaviour>()) selectedBefore = targetCamera->targetObject;
    // Closes an edit still open. With true, reopening the current anchor while it is empty would
    // destroy it here.
    Hide(false);
    if (!kept) return;
    anchor->Select(targetCamera, true);
    anchor->EnableEdit();
    // This and the settings below must follow Hide, whose EndEdit clears the current anchor,
    // releases the lock and allows selection again.
    currentAnchor = anchor;
    for (const auto& each : toActivateOnEdit) {
        if (each) each->SetActive(true);
    }
    cameraLock->SetEnabled(true);
    statusListeners.Edit();
    editing = true;
    if (MCam* rig = MCam::GetInstance()) rig->canSelect = false;
}

void Manager::StartDraw(bool sendAnalytics) {
    AnnotationAnchor* anchor = GetAnchor();
    if (!anchor) return;
    statusListeners.Draw();
    anchor->StartDraw();
    if (sendAnalytics) AnalyticsManager::OnUseTool(AnalyticsManager::FreeAnnotation);
}

void Manager::StartErase() {
    AnnotationAnchor* anchor = GetAnchor();
    if (!anchor) return;
    statusListeners.Erase();
    anchor->StartErase();
}

void Manager::StopDraw() {
    statusListeners.Edit();
    if (currentAnchor) currentAnchor->StopDraw();
}

void Manager::AddText() {
    AnnotationAnchor* anchor = GetAnchor();
    if (!anchor) return;
    // The new text is already in the list, so the number is that of the texts before it: 2 for the
    // third.
    if (UIAnnText* text = anchor->AddText()) text->MoveBelow(int(anchor->texts.size()) - 1);
    SomethingChanged();
    AnalyticsManager::OnUseTool(AnalyticsManager::TextAnnotation);
}

void Manager::EndEdit(bool destroy) {
    // Cleared even when there is no camera and the rest is skipped.
    editing = false;
    if (!targetCamera) return;
    targetCamera->canSelect = true;
    // Taken out of currentAnchor first, so calls made while the edit closes no longer find one in
    // progress.
    if (const Ref<AnnotationAnchor> anchor = std::exchange(currentAnchor, nullptr)) {
        anchor->StopDraw();
        anchor->DisableEdit();
        if (destroy) anchor->RemoveBlankTexts();
        if (destroy && anchor->Empty()) anchor->DestroyAnnotation();
        anchor->Select(targetCamera, false);
        // An anchor that stands by itself is nothing to turn.
        if (!anchor->Get<MCTargetBehaviour>() && selectedBefore) targetCamera->Select(selectedBefore, 4);
    }
    Show();
    for (const auto& each : toActivateOnEdit) {
        if (each) each->SetActive(false);
    }
    cameraLock->SetEnabled(false);
    statusListeners.Show();
    Save();
}

void Manager::DestroyAnnotation() {
    if (currentAnchor) DestroyAnnotation(currentAnchor);
}

void Manager::DestroyAnnotation(AnnotationAnchor* toDestroy) {
    // Hide below can destroy the anchor if it is empty; the Ref shows that, where the plain
    // pointer would not.
    const Ref<AnnotationAnchor> anchor = toDestroy;
    if (currentAnchor.Get() == toDestroy) {
        Hide(true);
        Show();
    }
    if (!anchor || anchor->IsDoomed()) return;  // it was empty
    anchor->DestroyAnnotation();
    SomethingChanged();
}

void Manager::ClearAll() {
    // DestroyAnnotation makes the manager forget the anchor, which could change the list under the
    // loop; hence the swap.
    const auto all = std::exchange(allAnchors, {});
    for (const auto& anchor : all) {
        if (anchor) anchor->DestroyAnnotation();
    }
    toRestoreLater.clear();
}

// ---- looking ----

void Manager::Show() {
    showing = true;
    LimparLista();
    for (const auto& anchor : allAnchors) anchor->EnableSelect();
    statusListeners.Show();
}

void Manager::Hide(bool destroy) {
    // Has to come first: EndEdit calls Show, which turns showing and the signs on again, and the
    // lines below undo that.
    EndEdit(destroy);
    showing = false;
    LimparLista();
    for (const auto& anchor : allAnchors) anchor->DisableSelect();
    statusListeners.Hide();
}

void Manager::ShowInStep(AnnotationAnchor& anchor) {
    // The check for an empty id matters while shownStep is empty too: the two would be equal, and
    // anchors of no step would appear.
    if (!anchor.stepId.empty() && anchor.stepId == shownStep) return anchor.Show();
    anchor.Hide();
    // Hide leaves the sign standing, so it is taken down separately; as the anchor no longer
    // counts as showing, a later EnableSelect will not bring it back.
    anchor.DisableSelect();
}

void Manager::ShowAnnStep(const std::string& stepId) {
    EndEdit(true);
    shownStep = stepId;
    LimparLista();
    for (const auto& anchor : allAnchors) ShowInStep(*anchor);
    if (showing) Show();
    // Stopped before it is started, so that one wait at most is running and it begins anew with
    // each step.
    StopRoutine("StopWaiting");
    if (!toRestoreLater.empty()) StartRoutine("StopWaiting");
}

void Manager::LimparLista() {
    std::erase_if(allAnchors, [](const auto& anchor) { return !anchor; });
}

// ---- settings ----

void Manager::SetZoom(float value) {
    // Put this way round, the first test also turns away NaN, for which every comparison is false;
    // the second turns away infinity.
    if (!(value > 0) || !IsFinite(value)) return;
    currentZoom = value;
    for (const auto& anchor : allAnchors) {
        if (anchor) anchor->SetZoom(value);
    }
}

void Manager::SetColour(Color colour) {
    defaultColor = colour;
    if (currentAnchor) currentAnchor->SetColour(colour);
}

void Manager::SetColour(const std::string& code) {
    // Codes work with or without the sign: ff0000 and #ff0000 both end up as #ff0000. Any
    // transparency in the code is overridden, and an unreadable code leaves the colour as it was.
    if (const auto colour = ParseColor("#" + ReplaceAll(code, "#", ""))) return SetColour(colour->WithAlpha(1));
    LogWarning("Annotations: \"", code, "\" is no colour");
}

void Manager::SetWidth(float width) {
    defaultWidth = width;
    // Passed on unscaled; the anchor multiplies it by its own scale.
    if (currentAnchor) currentAnchor->SetWidth(width);
}

void Manager::AddEditHolder(SceneObject* target) {
    // Added once at most. An object added during an edit is not switched on until the next
    // StartEdit, though EndEdit already switches it off.
    if (std::ranges::find(toActivateOnEdit, Ref(target)) == toActivateOnEdit.end()) toActivateOnEdit.emplace_back(target);
}
