/*
 * Places things for a step. One action keeps a copy of a template while the step lasts; the other
 * sets a transform once or, with fixate, over and over until the exit. The repetition finds its
 * placing method by name.
 */
#include "scene_lessons/steps/placing.h"

REGISTER_COMPONENT(SSInstantiate, BASE(StepSetupObj), FIELD(PrefabToInstantiate), FIELD(targetParent), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSSetTransformPosition, BASE(StepSetupObj), FIELD(target), FIELD(position), FIELD(rotation), FIELD(local),
                   FIELD(fixate), METHOD(FixLocalRotation), METHOD(FixGlobalRotation), OPEN_TO_CONTENT);

static constexpr float kRepetition = 0.03f;  // seconds

void SSInstantiate::EnterStep() {
    // Removes the copy of an earlier entry, so that this action has one at most.
    ExitStep();
    if (!PrefabToInstantiate) return LogWarning("SSInstantiate: nothing to copy on ", object->Name());
    prefab = PrefabToInstantiate->Copy(targetParent ? targetParent->object : nullptr);
}

void SSInstantiate::ExitStep() {
    if (prefab) prefab->Destroy();
    prefab = nullptr;
}

void SSSetTransformPosition::EnterStep() {
    local ? FixLocalRotation() : FixGlobalRotation();
    const char* placing = local ? "FixLocalRotation" : "FixGlobalRotation";
    // A refresh enters again, and without HasCalls it would start a second series.
    if (fixate && !HasCalls(placing)) CallRepeatedly(placing, kRepetition, kRepetition);
}

// This only ends the repetition; the target stays where it was put.
void SSSetTransformPosition::ExitStep() { CancelCalls(); }

void SSSetTransformPosition::FixLocalRotation() {
    if (!target) return;
    target->SetLocalPosition(position);
    target->SetLocalRotation(rotation);
}

void SSSetTransformPosition::FixGlobalRotation() {
    if (!target) return;
    target->SetPosition(position);
    target->SetRotation(rotation);
}
