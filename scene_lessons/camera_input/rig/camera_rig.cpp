/*
 * Steers the camera of a scene through commands. Select sorts the target's behaviours by priority
 * and tells them; afterwards move, turn and look commands go to the first living behaviour of the
 * fitting kind, or act on the rig directly if there is none. Movements over time are kept as
 * iterators, which the late pass runs once it has dropped a destroyed target and counted down the
 * lock. All rigs share a map by id. Callbacks may select, unselect or end movements in the middle
 * of a loop, so the loops run over copies and the state is checked again afterwards.
 */
#include "scene_lessons/camera_input/rig/camera_rig.h"

#include <algorithm>

#include "engine/data/record_xml.h"
#include "foundation/scene/math3d.h"
#include "lesson_scene/camera/main_camera.h"
#include "scene_lessons/framework/object_reference.h"

REGISTER_RECORD(MCam::MCamSS, FIELD(selectedIdU), FIELD(lookingAt), FIELD(lookingThrough));
// Its late pass comes before whatever follows the camera.
REGISTER_COMPONENT(MCam, FIELD(targetCamera), FIELD(targetObject), FIELD(camId), FIELD(canSelect), FIELD(delayRestore), FIELD(onSelect),
                   FIELD(onUnselect), OVERLOAD(Select, SceneObject*), OVERLOAD(UnSelect), METHOD(LockInteraction), METHOD(ForceUnlock), ORDER(-100),
                   OPEN_TO_CONTENT);

static constexpr float kSteepest = 80;  // degrees that an unbound rig looks up or down

std::map<std::string, Ref<MCam>> MCam::instances;
std::string MCam::firstCam;
int MCam::camCount = 0;

// ---- all rigs ----

void MCam::OnCreate() {
    if (camId.empty()) {
        // Pads to two digits: count 0 gives MCam_00, count 12 gives MCam_12.
        camId = Concat(camCount < 10 ? "MCam_0" : "MCam_", camCount);
        ++camCount;
    }
    while (instances.contains(camId)) camId += "_";
    if (firstCam.empty()) firstCam = camId;
    instances[camId] = this;
    if (!targetCamera) targetCamera = object->GetOrAdd<Camera>();
    // Comes after the id has been made unique, since the state is registered under it.
    PersistenceManager::Register(this, camId);
}

// The numbers begin again in the next scene, so that its rigs find their saved states.
void MCam::OnDestroy() {
    instances.erase(camId);
    // The successor is the lowest id in the map's order, not the oldest rig.
    if (firstCam == camId) firstCam = instances.empty() ? "" : instances.begin()->first;
    if (instances.empty()) camCount = 0;
}

MCam* MCam::GetInstance(const std::string& id) {
    const auto found = instances.find(id.empty() ? firstCam : id);
    return found == instances.end() ? nullptr : found->second.Get();
}

void MCam::LockAll() {
    for (const auto& [id, rig] : instances) {
        if (rig) rig->LockInteraction();
    }
}

void MCam::ForceUnlockAll() {
    for (const auto& [id, rig] : instances) {
        if (rig) rig->ForceUnlock();
    }
}

// ---- the lock ----

void MCam::ForceUnlock() {
    lockedTick = 0;
    locked = false;
}

void MCam::TickLock() {
    // The flag follows the counter at the late pass, so a new lock does not hold yet in the code
    // that sets it. From 2, three passes give locked, locked, free.
    locked = lockedTick > 0;
    if (locked) --lockedTick;
}

// ---- commands ----

template <class Behaviour>
static Behaviour* FirstAlive(const std::vector<Ref<Behaviour>>& behaviours) {
    for (const auto& behaviour : behaviours) {
        // A behaviour may have been destroyed since it was collected; the next in priority then
        // takes over.
        if (behaviour) return behaviour;
    }
    return nullptr;
}

void MCam::MoveTo(Vec3 position, bool reflect) {
    if (locked) return;
    if (MCTMove* mover = reflect ? FirstAlive(moveRefs) : nullptr) return mover->MoveTo(position, this);
    transform->SetPosition(position);
}

void MCam::MoveTo(Transform* moveTarget, bool reflect) {
    if (locked || !moveTarget) return;
    if (MCTMove* mover = reflect ? FirstAlive(moveRefs) : nullptr) return mover->MoveTo(moveTarget, this);
    transform->SetPosition(moveTarget->Position());
}

void MCam::MoveBy(Vec3 delta, bool reflect) {
    if (locked) return;
    if (MCTMove* mover = reflect ? FirstAlive(moveRefs) : nullptr) return mover->MoveBy(delta, this);
    transform->Move(delta);
}

void MCam::RotateBy(Vec2 direction, bool reflect) {
    if (locked) return;
    if (MCTRotate* turner = reflect ? FirstAlive(rotateRefs) : nullptr) return turner->RotateBy(Vec3(direction, 0), this);
    transform->TurnInWorld(kUp, direction.x);
    transform->TurnInWorld(transform->Right(), direction.y);
    const float up = Math3d::RotationFromYPlane(*transform);
    // Turns back what exceeds the limit: at 90 degrees up, 90 - 80 = 10 are taken back; within the
    // limit the difference is 0.
    transform->TurnInWorld(transform->Right(), up - Clamp(up, -kSteepest, kSteepest));
}

void MCam::LookAt(SceneObject* target, bool reflect) {
    if (locked || !target) return;
    if (MCTLookAt* aimer = reflect ? FirstAlive(lookAtRefs) : nullptr) return aimer->LookAt(target, this);
    transform->LookAt(target->transform->Position());
}

void MCam::LookAt(Vec3 target, bool reflect) {
    if (locked) return;
    if (MCTLookAt* aimer = reflect ? FirstAlive(lookAtRefs) : nullptr) return aimer->LookAt(target, this);
    transform->LookAt(target);
}

void MCam::ZoomTo(float fieldOfView) {
    // Zooming is not handed to behaviours. ZoomBy ends here too, so the lock stops both.
    if (!locked && targetCamera) targetCamera->fieldOfView = fieldOfView;
}

void MCam::ZoomBy(float degrees) {
    if (targetCamera) ZoomTo(targetCamera->fieldOfView + degrees);
}

// ---- selection ----

template <class Behaviour>
static std::vector<Ref<Behaviour>> ByPriority(const SceneObject* target) {
    std::vector<Behaviour*> found = target->GetAll<Behaviour>();
    // Lowest first; equal priorities keep the order in which GetAll returns them.
    std::ranges::stable_sort(found, {}, &MCTargetBehaviour::Priority);
    return {found.begin(), found.end()};
}

void MCam::CollectBehaviours() {
    moveRefs = ByPriority<MCTMove>(targetObject);
    rotateRefs = ByPriority<MCTRotate>(targetObject);
    lookAtRefs = ByPriority<MCTLookAt>(targetObject);
    targets = ByPriority<MCTargetBehaviour>(targetObject);
}

void MCam::ForgetBehaviours() {
    moveRefs.clear();
    rotateRefs.clear();
    lookAtRefs.clear();
    targets.clear();
}

// Behaviours may select something else while they are told, such as one that goes to another step.
void MCam::Select(SceneObject* target, int maxPriority) {
    // Selecting the same object again tells nobody. With canSelect off, even Select(nullptr) is
    // refused, so the selection stays.
    if (targetObject.Get() == target || !canSelect) return;
    // Must come before UnSelect, which returns at once for a destroyed target and would leave its
    // movements running.
    ForgetDeadTarget();
    // Above 4, movements of the old object stop where they are; otherwise they first jump to their
    // end. The plain Select passes 100 and so stops them.
    UnSelect(maxPriority > 4);
    // Has to happen before the behaviours are told, because a locked rig would refuse the moves
    // they command.
    ForceUnlockAll();
    if (!target) return;

    targetObject = target;
    CollectBehaviours();
    const auto told = targets;
    for (const auto& behaviour : told) {
        if (behaviour && behaviour->Priority() < maxPriority) behaviour->Selected(this);
        // The inner Select has already done its whole work, its own onSelect included, so this one
        // must not report anything more.
        if (targetObject.Get() != target) return;
    }
    onSelect();
}

void MCam::UnSelect(bool silently) {
    if (!targetObject) return;
    const Ref<SceneObject> left = targetObject;
    // Taking the list away keeps a nested UnSelect from telling the same behaviours twice.
    const auto told = std::exchange(targets, {});
    for (const auto& behaviour : told) {
        if (behaviour) behaviour->Unselected(this);
    }
    if (targetObject != left) return;  // one of them has already selected something else
    ForgetBehaviours();
    RemoveIterators(silently);
    // Ending a movement calls its owner, which may have changed the selection as well; onUnselect
    // has then been raised by the inner call.
    if (targetObject != left) return;
    targetObject = nullptr;
    onUnselect();
}

// Nobody unselects what is destroyed, but those who listen must hear that it is over.
void MCam::ForgetDeadTarget() {
    // A reference to a destroyed object tests as empty but still differs from a fresh one. This
    // tells a target that died from having none.
    if (targetObject || targetObject == Ref<SceneObject>()) return;
    targetObject = nullptr;
    ForgetBehaviours();
    RemoveIterators(true);
    onUnselect();
}

// ---- movements over time ----

void MCam::RegisterIterator(Ticker target, float totalTime, float priority, bool interrupt) {
    // An earlier run of the same target is ended aloud: it gets its final 1 before the new one
    // starts.
    RemoveIterator(target);
    // The number marks this one registration, so a target that is registered again isn't mistaken
    // for its earlier run.
    iterators.push_back({std::move(target), TheClock().time, totalTime, priority, interrupt, ++lastIterator});
}

bool MCam::HasIterator(const Ticker& target) const { return std::ranges::find(iterators, target, &TimeIterator::target) != iterators.end(); }

void MCam::RemoveIterator(const Ticker& target, bool silently) {
    const auto found = std::ranges::find(iterators, target, &TimeIterator::target);
    if (found != iterators.end()) End(found->number, silently);
}

// The number must be in the list; the callers have just looked it up. The entry is erased before
// the last call, so that the target can register itself again from within it.
void MCam::End(int number, bool silently) {
    const auto found = std::ranges::find(iterators, number, &TimeIterator::number);
    const Ticker ended = found->target;
    iterators.erase(found);
    if (!silently) ended(1);
}

void MCam::RemoveIterators(bool silently) {
    const auto ended = std::exchange(iterators, {});
    if (silently) return;
    for (const TimeIterator& each : ended) each.target(1);
}

// What runs may end others, start new ones, or unselect the object that it belongs to.
template <class Action>
void MCam::ForEachIterator(Action action) {
    // An iterator that an earlier one has ended is skipped, and one that is started meanwhile
    // waits for the next pass.
    const auto running = iterators;
    for (const TimeIterator& each : running) {
        if (std::ranges::find(iterators, each.number, &TimeIterator::number) != iterators.end()) action(each);
    }
}

void MCam::Interrupt() {
    // Further calls do nothing until the late pass clears the flag, so movements begun after the
    // first interruption survive the others in that frame.
    if (std::exchange(interrupted, true)) return;
    ForEachIterator([this](const TimeIterator& each) {
        if (each.interrupt) End(each.number, false);
    });
}

void MCam::RunIterators() {
    std::erase_if(iterators, [](const TimeIterator& each) { return !each.target; });  // their owner is gone
    std::ranges::stable_sort(iterators, {}, &TimeIterator::priority);
    ForEachIterator([this](const TimeIterator& each) {
        const float elapsed = float(TheClock().time - each.startTime);
        // A total time of 0 is over at its first pass and never reaches the division below.
        const bool isOver = each.totalTime >= 0 && elapsed >= each.totalTime;
        // With a total time of -2, three seconds give a share of 1.5.
        isOver ? End(each.number, false) : each.target(elapsed / std::abs(each.totalTime));
    });
}

// ---- saved state ----

std::string MCam::Serialize() {
    const auto* reference = targetObject ? targetObject->Get<PObjectReference>() : nullptr;
    return RecordToXml(MCamSS{reference ? reference->IdU : "", transform->Forward(), transform->Position()});
}

void MCam::Restore(const std::string& serial) { delayRestore ? void(StartRoutine(RestoreLater(serial))) : RestoreNow(serial); }

// Takes its own copy of the text, since the caller's may be gone when the routine goes on.
Routine MCam::RestoreLater(std::string serial) {
    co_await Seconds(0.2f);
    RestoreNow(serial);
}

void MCam::RestoreNow(const std::string& serial) {
    const auto state = RecordFromXml<MCamSS>(serial);
    // Text that can't be read leaves the rig as it is.
    if (!state) return;
    // Set before the selection, so that moves begun by the behaviours start from the saved place.
    transform->SetPosition(state->lookingThrough);
    SceneObject* target = state->selectedIdU.empty() ? nullptr : PersistenceManager::GetReference(state->selectedIdU);
    // The saved view is a direction, so the place is added: (1, 2, 3) and (0, 0, 1) aim at (1, 2,
    // 4).
    if (!target) return transform->LookAt(state->lookingThrough + state->lookingAt);
    Select(target);
    LookAt(target);
}

// ---- each frame ----

void MCam::OnLateUpdate() {
    ForgetDeadTarget();
    TickLock();
    // Runs after the lock has been updated, so commands given by movements meet this frame's
    // state.
    RunIterators();
    interrupted = false;
    const Camera* main = QelMainCameraManager::GetMainCamera();
    if (main && targetCamera) targetCamera->viewport = main->viewport;
}
