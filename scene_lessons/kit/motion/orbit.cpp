/*
 * One second after the start, repeated steps begin to turn a child object around this one, and
 * each leaves a copy of the effect where the child is. The steps cancel themselves when their
 * frame times add up to the whole way.
 */
#include "scene_lessons/kit/motion/orbit.h"

#include "engine/render/particle_system.h"

REGISTER_COMPONENT(Orbit, FIELD(orbitDistance), FIELD(pointMultiplier), FIELD(pointEffect), FIELD(effectColor), METHOD(StartOrbit),
                   METHOD(OrbitAround), OPEN_TO_CONTENT);

static constexpr float kWholeWay = 1.1f;  // also how long a point of the trail is seen; both times the multiplier

void Orbit::OnStart() {
    orbiter = SceneObject::Create("Orbiter", object);
    orbiter->transform->SetPosition(transform->Position() + kForward * orbitDistance);
    CallLater("StartOrbit", 1);
}

void Orbit::StartOrbit() { CallRepeatedly("OrbitAround", 0, 0.033f); }

void Orbit::OrbitAround() {
    if (!orbiter || pointMultiplier <= 0) return CancelCalls("OrbitAround");
    // Angle and counter both grow by frame time, so the end angle doesn't hang on how often the
    // calls come: 324 / m degrees a second over 1.1 * m seconds make 356.4, plus what the last
    // step overshoots.
    orbiter->transform->TurnAround(transform->Position(), kUp, 324 / pointMultiplier * FrameTime());
    counter += FrameTime();
    LeavePoint();
    if (counter >= pointMultiplier * kWholeWay) CancelCalls("OrbitAround");
}

void Orbit::LeavePoint() {
    if (!pointEffect) return;
    SceneObject* point = pointEffect->Copy(object, Placement::KeepWorld);
    point->SetName("tracePoint");
    point->transform->SetPosition(orbiter->transform->Position());
    point->transform->SetRotation(transform->Rotation());
    if (auto* particles = point->Get<ParticleSystem>()) {
        particles->color = effectColor;
        particles->lifetime = pointMultiplier * kWholeWay;
    }
}
