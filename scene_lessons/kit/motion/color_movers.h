#pragma once
#include "engine/render/particle_system.h"
#include "scene_lessons/camera_input/pointer/mover.h"

// Movers that change a colour instead of a place: from that of the start object's renderer to that of the end's.

class ColorMover : public Mover {
public:
    Ref<Renderer> targetRenderer;  // none: the one beside it

    void Initialize() override;
    void SetState(Transform* start, Transform* end, float prop) override;

private:
    bool hasWarned = false;
};

class ColorParticleMover : public Mover {
public:
    Ref<ParticleSystem> targetParticle;  // none: the one beside it; its new particles take the colour

    void Initialize() override;
    void SetState(Transform* start, Transform* end, float prop) override;

private:
    bool hasWarned = false;
};
