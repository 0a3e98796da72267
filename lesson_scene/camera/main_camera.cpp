/*
 * Shares the screen between the 3D camera and the interface. Each panel's restriction setter works
 * out which part of the screen it leaves free and reports it to the single manager through a
 * static call. In its update the manager forgets idle panels, intersects the free parts into the
 * camera's viewport, widens the field of view for a narrow one and then renews the lock. The lock
 * tells other code that the pointer belongs to the interface.
 */
#include "lesson_scene/camera/main_camera.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "lesson_scene/camera/pointer_interaction.h"

REGISTER_COMPONENT(QelMainCameraManager, ORDER(-300));
REGISTER_COMPONENT(Qel3DCameraRestrictionSetter, FIELD(blockedArea), ORDER(-310));

Ref<QelMainCameraManager> QelMainCameraManager::instance;

void QelMainCameraManager::OnCreate() {
    // A manager already marked for destruction does not count, so a new one can take its place.
    if (instance && !instance->IsDoomed()) {
        LogError("More than one camera manager on this scene, should not happen! Destroying self");
        object->Destroy();
        return;
    }
    instance = this;
    myCam = Get<Camera>();
    if (!myCam) {
        LogError("No camera in QelMainCameraManager component. Adding one, might have unexpected results.");
        myCam = Add<Camera>();
    }
    // Kept apart because FitNarrowView overwrites the camera's value; working from the changed one
    // would widen the view again each time.
    usualFieldOfView = myCam->fieldOfView;
}

QelCameraInteractionManager* QelMainCameraManager::GetCameraInteractionManager() {
    if (!instance || !instance->myCam) return nullptr;
    if (!instance->myInteractionManager) {
        instance->myInteractionManager = instance->myCam->Add<QelCameraInteractionManager>();
        instance->myInteractionManager->Init(instance->myCam);
    }
    return instance->myInteractionManager;
}

void QelMainCameraManager::SetCameraHandlerToExternal(bool dealExternally) {
    if (Camera* camera = GetMainCamera()) camera->SetEnabled(!dealExternally);
}

// ---- the view beside the interface ----

void QelMainCameraManager::AddViewportRestriction(Component* restrictor, Rect restriction) {
    if (!instance || !restrictor) return;
    instance->ForgetIdleRestrictions();
    instance->refreshRestrictionsRequired = true;
    // A known panel keeps its place in the list. The order matters, since RestrictViewport favours
    // earlier entries when two conflict.
    for (auto& known : instance->viewPortRestrictions) {
        if (known.restrictor.Get() != restrictor) continue;
        known.rect = restriction;
        return;
    }
    instance->viewPortRestrictions.push_back({restrictor, restriction});
}

void QelMainCameraManager::ForgetIdleRestrictions() {
    // An inactive panel is forgotten, not paused, so it has to report again when it is enabled.
    const auto isIdle = [](const auto& each) { return !each.restrictor || !each.restrictor->object->IsActive(); };
    if (std::erase_if(viewPortRestrictions, isIdle)) refreshRestrictionsRequired = true;
}

void QelMainCameraManager::RestrictViewport() {
    if (!std::exchange(refreshRestrictionsRequired, false) || !myCam) return;
    const auto isNothing = [](const Rect& rect) { return std::min(rect.Size().x, rect.Size().y) < 0.05f; };
    Rect free{Vec2(0), Vec2(1)};
    for (const auto& each : viewPortRestrictions) {
        // If 0.4 to 1 is free across the screen and the next panel leaves 0 to 0.42, only 0.02 is
        // common. That is below 0.05, so the panel is passed over and 0.4 to 1 stays.
        const Rect both{glm::max(free.min, each.rect.min), glm::min(free.max, each.rect.max)};
        // Two panels that leave room on different sides: the view goes on behind the second one.
        if (isNothing(both) && !isNothing(free) && !isNothing(each.rect)) continue;
        // A panel that leaves no room by itself is not passed over: it empties the view, and later
        // panels cannot open it again.
        free = both;
    }
    free.max = glm::max(free.max, free.min);  // nothing is free: the view shows nothing
    myCam->viewport = free;
}

// The field of view runs from bottom to top. Between two panels the sides would cut what it shows.
void QelMainCameraManager::FitNarrowView() {
    const float aspect = myCam ? myCam->Aspect() : 0;
    if (std::exchange(shownAspect, aspect) == aspect) return;
    // Keeps the usual angle across the width when the view is narrower than high. With 60 degrees
    // and an aspect of 0.5, tan 30 = 0.577 becomes 1.155, which gives about 98 degrees from bottom
    // to top. From an aspect of 1 upwards nothing changes.
    const float half = std::tan(usualFieldOfView / 2 / kDegrees) / std::min(std::max(aspect, 0.1f), 1.0f);
    myCam->fieldOfView = 2 * std::atan(half) * kDegrees;
}

// ---- the lock ----

bool QelMainCameraManager::IsCameraLocked() { return instance && (instance->bigLock || instance->tempLockFrames > 0); }

void QelMainCameraManager::LockCameraForAMoment() {
    // A longer lock that is already running is not cut short.
    if (instance && instance->tempLockFrames <= 1) instance->tempLockFrames = 2;
}

bool QelMainCameraManager::IsPositionOverLockingGUI(Vec2 pos) const {
    const Vec2 share = pos / glm::max(Vec2(Input().screenSize), Vec2(1));
    const Rect view = myCam ? myCam->viewport : Rect{Vec2(0), Vec2(1)};
    const bool isOutside = share.x < view.min.x || share.x > view.max.x || share.y < view.min.y || share.y > view.max.y;
    return isOutside || IsPointerOverInterface();
}

void QelMainCameraManager::OnUpdate() {
    ForgetIdleRestrictions();
    RestrictViewport();
    FitNarrowView();
    UpdateLock();
}

void QelMainCameraManager::UpdateLock() {
    const MouseInput& mouse = Input().mouse;
    const Vec2 pointer = mouse.present ? mouse.position : Vec2(0);
    const bool isOver = pointer != Vec2(0) && IsPositionOverLockingGUI(pointer);
    // A press that begins over the interface locks until the release, even if the pointer is
    // dragged off it.
    if (mouse.present && mouse.left.pressed && isOver) bigLock = true;
    if (mouse.present && mouse.left.released) bigLock = false;  // a quick click begins and ends within one frame
    // After the countdown below, the counter reads 2, 1, 2, 1 while the pointer stays over the
    // interface, so it never reaches 0 there.
    if (isOver && tempLockFrames <= 1) tempLockFrames = 3;
    if (Input().hasTouchscreen) LockByTouches();
    if (tempLockFrames > 0) --tempLockFrames;
}

void QelMainCameraManager::LockByTouches() {
    int count = 0;
    Vec2 position(0);
    for (const Touch& touch : Input().touches) {
        if (touch.released) continue;
        ++count;
        position = touch.position;
    }
    if (count == 0 && !Input().mouse.left.held) bigLock = false;
    // With one finger the lock follows its position, also during a drag. With two or more the
    // earlier state stays, so a pinch may cross a panel without being locked.
    if (count == 1) bigLock = IsPositionOverLockingGUI(position);
}

// ---- panels ----

void Qel3DCameraRestrictionSetter::OnEnable() {
    // The manager forgets a panel while it is inactive, so the remembered block is cleared to have
    // it reported again.
    lastBlock = {};
    if (!blockedArea) blockedArea = Get<RectTransform>();
    CalculateLimits();
}

Rect Qel3DCameraRestrictionSetter::RectTransformInScreenSpace(const RectTransform& blocker) { return blocker.WorldRect(); }

// A lesson behind its cover is there, but nobody sees it. A panel that has its place within another one takes no more room.
static bool TakesRoom(const Component& panel) {
    for (const SceneObject* above = panel.object; above; above = above->Parent()) {
        const auto* group = above->Get<CanvasGroup>();
        if (group && group->IsRunning() && group->alpha <= 0) return false;
        // The panel carries such a setter itself, so only those above it count.
        const auto* around = above == panel.object ? nullptr : above->Get<Qel3DCameraRestrictionSetter>();
        if (around && around->IsRunning()) return false;
    }
    return true;
}

void Qel3DCameraRestrictionSetter::CalculateLimits() {
    if (!blockedArea) return;
    // A panel without room goes on with an empty block instead of returning, so that what it
    // reported earlier is replaced.
    const Rect block = TakesRoom(*this) ? RectTransformInScreenSpace(*blockedArea) : Rect();
    const Vec2 screen = glm::max(Vec2(Input().screenSize), Vec2(1));
    // The screen is compared too, because the same block is a different share after a resize.
    if (block == lastBlock && screen == lastScreen) return;
    lastBlock = block;
    lastScreen = screen;

    const Rect share{block.min / screen, block.max / screen};
    const int across = share.Size().x > share.Size().y ? 1 : 0;  // a band along the screen's width leaves room above or below
    Rect free{Vec2(0), Vec2(1)};
    // The larger side stays free. A full-height panel over the left 0.3 leaves 0.7 on its right
    // and 0 on its left, so the free part begins at 0.3.
    if (1 - share.max[across] > share.min[across]) {
        free.min[across] = share.max[across];
    } else {
        free.max[across] = share.min[across];
    }
    QelMainCameraManager::AddViewportRestriction(this, free);
}
