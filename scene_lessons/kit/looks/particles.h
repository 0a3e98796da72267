#pragma once
#include <vector>

#include "engine/render/particle_system.h"
#include "scene_lessons/kit/lines/line_drawer.h"

// Plays the particles beside it, at the start and whenever the scene's help is asked for.
class ParticlePlayer : public Component {
public:
    void Play();
    void Replay();

    void OnStart() override;
};

// Shows its particles and a line for as long as one of the particles lives, each time that it is played.
class DragButtonParticleBehaviour : public Component {
public:
    bool playAtStart = false;
    Ref<ParticleSystem> ps;  // none: the one beside it
    Ref<LineDrawer> ld;

    void Play();
    void Reset();

    void OnStart() override;

private:
    float originalLineSize = 0;
};

// A value of new particles that follows a distance.
struct ParticleParameter {
    enum class Parameter { Velocity, Lifetime, Emission, StartSize, StartRotation };

    Parameter Atribute = Parameter::Velocity;
    float Influence = 5;

    void SetOriginalValue(ParticleSystem& particles);
    void ChangeValue(ParticleSystem& particles, float distance) const;

private:
    float& ValueOf(ParticleSystem& particles) const;
    float originalValue = 0;
};
ENUM_NAMES(ParticleParameter::Parameter, Velocity, Lifetime, Emission, StartSize, StartRotation)

class ParticleParameterByDistance : public Component {
public:
    Ref<SceneObject> toCompare;
    std::vector<ParticleParameter> parameters;

    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<ParticleSystem> part;
};

// The faster the particles' object moves, the more of them.
class ParticleIntensityByMoviment : public Component {
public:
    Vec2 Limits{0.5f, 100};  // each second: at rest, and at most
    float influence = 1;
    Ref<ParticleSystem> particle;

    void OnStart() override;
    void OnUpdate() override;

private:
    Vec3 previousPosition{0};
};

// New particles are as large as an object is wide.
class ParticleSizeByObject : public Component {
public:
    Ref<ParticleSystem> particle;
    Ref<SceneObject> target;
    float factor = 1, defaultValue = 1;

    void OnUpdate() override;
};

// New particles grow and shrink as an object does.
class ParticleResize : public Component {
public:
    enum class ScaleMethod { byMiddle, byX, byY, byZ };

    Ref<SceneObject> Object;
    Ref<ParticleSystem> particle;
    ScaleMethod referencia = ScaleMethod::byMiddle;
    float factor = 1;  // counts for byMiddle

    void OnStart() override;
    void OnUpdate() override;

private:
    float Extent() const;

    float originalExtent = 0, originalPSize = 0;
};
ENUM_NAMES(ParticleResize::ScaleMethod, byMiddle, byX, byY, byZ)

class ClearParticles : public Component {
public:
    void Clear();  // also of systems below
};

// Clears all systems that were there at the beginning.
class ParticleBehaviour : public Component {
public:
    void ClearAll();

    void OnCreate() override;

private:
    std::vector<Ref<ParticleSystem>> particle;
};
