#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/render/camera.h"
#include "scene_lessons/camera_input/rig/target_behaviour.h"
#include "scene_lessons/framework/persistence.h"

// The camera of a scene lesson. Whoever steers it gives commands; the object that it has selected decides through its
// target behaviours what a command does to it. While it is locked, it obeys nobody.
class MCam : public Component, public ZorSerial {
public:
    using Ticker = Callback<float>;  // gets the share of the time that has passed; 1: stand where it ends

    struct TimeIterator {
        Ticker target;
        double startTime = 0;
        float totalTime = 0;  // seconds; below 0: endless, and the share grows beyond 1
        float priority = 0;   // lower ones come first in a frame
        bool interrupt = false;
        int number = 0;
    };
    struct MCamSS {
        std::string selectedIdU;  // of what was selected; empty: nothing that has an id
        Vec3 lookingAt{0};        // the direction
        Vec3 lookingThrough{0};   // the place
    };

    Ref<Camera> targetCamera;       // none: the one beside it
    Ref<SceneObject> targetObject;  // what is selected
    std::string camId;              // empty: MCam_00, MCam_01 ... in the order of making
    bool canSelect = true;
    bool delayRestore = true;  // a saved state waits until the scene has settled
    Event<> onSelect, onUnselect;
    int lockedTick = 0;  // late passes that the lock still holds

    // ---- all rigs ----
    static std::map<std::string, Ref<MCam>> instances;
    static MCam* GetInstance(const std::string& id = {});  // empty: the first one
    static void LockAll();
    static void ForceUnlockAll();

    // ---- the lock: holds for the next two frames; set it in each frame to keep it ----
    void LockInteraction() { lockedTick = 2; }
    void ForceUnlock();
    void TickLock();
    bool IsLocked() const { return locked; }

    // ---- commands; reflect: the selected object's behaviours carry them out ----
    void MoveTo(Vec3 position, bool reflect = true);
    void MoveTo(Transform* moveTarget, bool reflect = true);
    void MoveBy(Vec3 delta, bool reflect = true);
    void RotateBy(Vec2 direction, bool reflect = true);  // degrees about the world's up axis, and about its own right axis
    void LookAt(SceneObject* target, bool reflect = true);
    void LookAt(Vec3 target, bool reflect = true);
    void ZoomTo(float fieldOfView);
    void ZoomBy(float degrees);

    // ---- selection ----
    void Select(SceneObject* target) { Select(target, 100); }
    void Select(SceneObject* target, int maxPriority);  // behaviours from there on aren't told
    void UnSelect() { UnSelect(false); }
    void UnSelect(bool silently);  // silently: what moves stops where it is, instead of jumping to its end
    SceneObject* GetSelectedTargetObject() const { return targetObject; }

    // ---- movements over time; the same method of the same owner runs once ----
    void RegisterIterator(Ticker target, float totalTime, float priority, bool interrupt);
    void RemoveIterator(const Ticker& target, bool silently = false);
    void RemoveIterators(bool silently = false);
    void Interrupt();  // the learner takes over: ends those that allow it
    void ClearIterator() { iterators.clear(); }
    bool HasIterator(const Ticker& target) const;

    // ---- saved state ----
    std::string Serialize() override;
    void Restore(const std::string& serial) override;
    bool KeepOnSceneChange() override { return false; }

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Routine RestoreLater(std::string serial);
    void RestoreNow(const std::string& serial);
    void CollectBehaviours();
    void ForgetBehaviours();
    void ForgetDeadTarget();
    template <class Action>
    void ForEachIterator(Action action);
    void RunIterators();
    void End(int iterator, bool silently);

    std::vector<Ref<MCTMove>> moveRefs;
    std::vector<Ref<MCTRotate>> rotateRefs;
    std::vector<Ref<MCTLookAt>> lookAtRefs;
    std::vector<Ref<MCTargetBehaviour>> targets;
    std::vector<TimeIterator> iterators;
    int lastIterator = 0;
    bool locked = false;
    bool interrupted = false;  // in this frame

    static std::string firstCam;
    static int camCount;
};
