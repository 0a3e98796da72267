/*
 * Controls particle systems in two ways. Some components play, pause, stop or clear them and use
 * delayed calls by method name for what comes later. The others write a rate, a size or another
 * setting in each update, from a distance, a movement or the scale of an object. Where such a
 * component records a value at the start, it computes from that record, so the result does not
 * build up over the frames.
 */
#include "scene_lessons/kit/looks/particles.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ParticlePlayer, METHOD(Play), METHOD(Replay), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DragButtonParticleBehaviour, FIELD(playAtStart), FIELD(ps), FIELD(ld), METHOD(Play), METHOD(Reset), OPEN_TO_CONTENT);
REGISTER_RECORD(ParticleParameter, FIELD(Atribute), FIELD(Influence), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleParameterByDistance, FIELD(toCompare), FIELD(parameters), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleIntensityByMoviment, FIELD(Limits), FIELD(influence), FIELD(particle), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleSizeByObject, FIELD(particle), FIELD(target), FIELD(factor), FIELD(defaultValue), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleResize, FIELD(Object), FIELD(particle), FIELD(referencia), FIELD(factor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ClearParticles, METHOD(Clear), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ParticleBehaviour, METHOD(ClearAll), OPEN_TO_CONTENT);

// ---- playing ----

void ParticlePlayer::OnStart() {
    if (SceneObject* help = FindObject("HelpGeneralSwitch")) help->SendMessage("AddItem", object);
    Play();
}

void ParticlePlayer::Play() {
    // A replay still waiting from an earlier Play would otherwise break into the new run.
    CancelCalls("Replay");
    auto* particles = Get<ParticleSystem>();
    if (!particles) return;
    if (particles->IsPlaying()) particles->Clear();
    particles->Play();
    // The replay comes slightly before the end: a duration of 2 waits 1.92 seconds, and one below
    // 0.08 does not wait. Replay schedules nothing itself, so a Play is followed by one replay and
    // no endless loop.
    CallLater("Replay", std::max(particles->duration - 0.08f, 0.f));
}

void ParticlePlayer::Replay() {
    if (auto* particles = Get<ParticleSystem>()) particles->Play();
}

void DragButtonParticleBehaviour::OnStart() {
    if (!ps) ps = Get<ParticleSystem>();
    // The size must be recorded before the line is hidden by a size of 0, because Play restores it
    // from here.
    if (ld) originalLineSize = ld->lineSize;
    if (playAtStart) return;
    if (ps) ps->Pause();
    if (ld) ld->lineSize = 0;
}

void DragButtonParticleBehaviour::Play() {
    // Before the start the line's size is not yet recorded, and OnStart would pause the particles
    // again.
    if (!ps || !HasStarted()) return;
    ps->Play();
    if (ld) ld->lineSize = originalLineSize;
    // Playing again starts the wait anew; the earlier Reset would cut the second showing short.
    CancelCalls("Reset");
    CallLater("Reset", ps->lifetime);
}

void DragButtonParticleBehaviour::Reset() {
    if (ps) ps->Stop();
    if (ld) ld->lineSize = 0;
}

void ClearParticles::Clear() {
    for (auto* particles : object->GetAllBelowWithInactive<ParticleSystem>()) particles->Clear();
}

void ParticleBehaviour::OnCreate() {
    // ClearAll works on this list, while ClearParticles searches anew at each call.
    for (auto* each : object->GetAllBelow<ParticleSystem>()) particle.push_back(each);
}

void ParticleBehaviour::ClearAll() {
    for (const auto& each : particle) {
        if (each) each->Clear();
    }
}

// ---- values that follow something ----

float& ParticleParameter::ValueOf(ParticleSystem& particles) const {
    // Returning a reference lets one switch serve both reading the original and writing the new
    // value. Velocity leaves the switch and ends at the speed below.
    switch (Atribute) {
        case Parameter::Lifetime: return particles.lifetime;
        case Parameter::Emission: return particles.rate;
        case Parameter::StartSize: return particles.size;
        case Parameter::StartRotation: return particles.rotation;
        case Parameter::Velocity: break;
    }
    return particles.speed;
}

void ParticleParameter::SetOriginalValue(ParticleSystem& particles) { originalValue = ValueOf(particles); }
void ParticleParameter::ChangeValue(ParticleSystem& particles, float distance) const {
    // The original is a factor, so distance 0 gives 0. With an influence of 5, a distance of 0.2
    // and an original of 3 the value is 3.
    ValueOf(particles) = Influence * distance * originalValue;
}

void ParticleParameterByDistance::OnStart() {
    part = object->GetBelow<ParticleSystem>();
    for (ParticleParameter& each : parameters) {
        if (part) each.SetOriginalValue(*part);
    }
}

void ParticleParameterByDistance::OnUpdate() {
    if (!part || !toCompare) return;
    const float distance = Distance(transform->Position(), toCompare->transform->Position());
    for (const ParticleParameter& each : parameters) each.ChangeValue(*part, distance);
}

void ParticleIntensityByMoviment::OnStart() {
    if (particle) previousPosition = particle->transform->Position();
}

void ParticleIntensityByMoviment::OnUpdate() {
    if (!particle) return;
    const Vec3 place = particle->transform->Position();
    // The distance is the way covered since the last update. With limits of 0.5 and 100 and an
    // influence of 1, a move of 2 gives a rate of 2.5.
    particle->rate = std::min(Limits.x + Distance(place, previousPosition) * influence, Limits.y);
    previousPosition = place;
}

void ParticleSizeByObject::OnUpdate() {
    if (particle && target) particle->size = defaultValue * target->transform->LocalScale().x * factor;
}

float ParticleResize::Extent() const {
    const Vec3 scale = Object->transform->LocalScale();
    switch (referencia) {
        case ScaleMethod::byX: return std::abs(scale.x);
        case ScaleMethod::byY: return std::abs(scale.y);
        case ScaleMethod::byZ: return std::abs(scale.z);
        case ScaleMethod::byMiddle: break;
    }
    // The sum is taken before the sign is dropped, so opposite signs cancel: scales of 1, -1 and 3
    // give 1.
    return std::abs(scale.x + scale.y + scale.z) / 3;
}

void ParticleResize::OnStart() {
    if (!Object || !particle) return;
    originalExtent = Extent();
    originalPSize = particle->size;
}

void ParticleResize::OnUpdate() {
    // An extent of 0 cannot be divided by. It is also what remains when the object or the
    // particles were not yet set at the start, and the size is then left alone.
    if (!Object || !particle || originalExtent == 0) return;
    // An extent that grows from 2 to 3 gives 1.5, which turns a size of 4 into 6 when a single
    // axis is followed.
    const float scale = Extent() / originalExtent;
    particle->size = originalPSize * scale * (referencia == ScaleMethod::byMiddle ? std::abs(factor) : 1);
}
