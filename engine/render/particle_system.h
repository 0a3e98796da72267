#pragma once
#include "engine/render/renderer.h"

enum class EmitterShape { Point, Sphere, Box, Cone };
ENUM_NAMES(EmitterShape, Point, Sphere, Box, Cone)

// Small pictures that face the viewer: they come out of the object, fly and vanish. Values for new particles can be
// changed while it plays and hold from then on. A material without a texture shows soft dots.
class ParticleSystem : public Renderer, public SelfDrawing {
public:
    float duration = 5;  // seconds of emission
    bool loop = true;
    bool playAtStart = true;  // whenever the object is activated

    // ---- emission ----
    bool emits = true;
    float rate = 10;  // particles each second
    int burst = 0;    // at once at the beginning of each round
    int mostParticles = 1000;
    EmitterShape shape = EmitterShape::Cone;
    float radius = 0.2f;  // of the sphere, or of the cone where it begins
    float angle = 20;     // of the cone around the object's z axis
    Vec3 boxSize{1};

    // ---- a new particle ----
    float lifetime = 3;   // seconds
    float speed = 1;      // outwards; of a box and a point along the z axis
    float size = 0.1f;
    float rotation = 0;   // degrees
    Color color;
    float variation = 0;  // share by which lifetime, speed and size differ from one to the next

    // ---- its life ----
    bool worldSpace = true;      // else it moves with the object
    Vec3 acceleration{0};        // in the world: gravity, wind
    float drag = 0;              // share of the speed lost each second
    float spin = 0;              // degrees each second
    std::vector<float> sizes;    // factors, evenly over its life
    std::vector<Color> colors;   // the same

    ParticleSystem() { castsShadows = receivesShadows = false; }

    void Play();   // nothing while it plays
    void Pause();
    void Stop();   // what flies goes on to its end
    void Clear();
    void ClearAll();  // with all systems below the object
    bool IsPlaying() const { return state_ == State::Playing; }
    int ParticleCount() const { return int(particles_.size()); }
    void Simulate(float seconds);  // at once, as if so much time had passed

    Bounds WorldBounds() const override;
    void AddTo(std::vector<DrawItem>& items) override;
    void DrawSelf(const DrawItem& item, Shader* shader, const Camera& camera) override;

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    enum class State { Stopped, Playing, Paused };
    struct Particle {
        Vec3 place, velocity;
        float age, lifetime, size, turn;
        Color color;
    };
    float Random();                  // 0 to 1; its own source, so that nobody else's numbers depend on a picture
    float Varied(float value) { return value * (1 + variation * (Random() * 2 - 1)); }
    Particle Born(float age);
    void Emit(float seconds);
    void Move(Particle& particle, float seconds) const;
    void Changed();

    std::vector<Particle> particles_;
    State state_ = State::Stopped;
    float time_ = 0, due_ = 0;
    uint32_t seed_ = 0;
    unsigned changes_ = 0;
    GpuMesh device_{{{0, 3}, {2, 2}, {3, 4, true}, {4, 4}}};
};
