/*
 * Each component here does one small thing when one of its registered methods is called, and none
 * of them works by the frame. They share no state, and a missing target, animator or renderer is
 * simply passed over.
 */
#include "scene_lessons/kit/messages/message_effects.h"

#include "scene_lessons/basics/typed_value.h"

REGISTER_COMPONENT(AnimationCallFunction, FIELD(target), METHOD_NAME(function), METHOD(CallFunction), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimationEventSet, FIELD(animator), FIELD(animationName), OPEN_TO_CONTENT);
REGISTER_COMPONENT(PlayAnimatorAsEvent, FIELD(sets), METHOD(PlaySet), OPEN_TO_CONTENT);
REGISTER_COMPONENT(StopAnimationOnMessage, METHOD(SetAnimatorVelocityToZero), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ChangeMaterialOnMessage, FIELD(origs), FIELD(changed), FIELD(materialIndex), FIELD(renderers), METHOD(SetChanged),
                   METHOD(SetOriginal), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SelfDestroy, METHOD(Run), OPEN_TO_CONTENT);

void AnimationCallFunction::CallFunction() {
    if (target) SendExpected(target, function);
}

void PlayAnimatorAsEvent::PlaySet(int id) {
    if (id < 0 || id >= int(sets.size()) || !sets[id].animator) return;
    sets[id].animator->Play(sets[id].animationName);
}

void StopAnimationOnMessage::SetAnimatorVelocityToZero() {
    if (auto* animator = Get<Animator>()) animator->speed = 0;
}

// Entry i of the list goes to renderer i, into the slot materialIndex. The shorter list sets the
// end: with 3 renderers and 2 materials the third renderer keeps its look.
void ChangeMaterialOnMessage::Show(const std::vector<std::shared_ptr<Material>>& materials) {
    for (size_t i = 0; i < std::min(renderers.size(), materials.size()); ++i) {
        if (renderers[i] && materialIndex < renderers[i]->MaterialCount()) renderers[i]->SetSharedMaterial(materials[i], materialIndex);
    }
}
