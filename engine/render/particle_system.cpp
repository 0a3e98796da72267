/*
 * Simulates small flying squares on the processor and hands them to the graphics device.
 * OnLateUpdate passes the frame time to Simulate, which cuts it into short steps; a step moves the
 * particles, removes those whose time is up and lets Emit add new ones. AddTo offers the whole
 * system as one item, and DrawSelf builds the vertices from the same particles. changes_ takes a
 * new number when the particles may have changed, and the item carries it along.
 */
#include "engine/render/particle_system.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"

REGISTER_COMPONENT(ParticleSystem, BASE(Renderer), FIELD(duration), FIELD(loop), FIELD(playAtStart), FIELD(emits), FIELD(rate),
                   FIELD(burst), FIELD(mostParticles), FIELD(shape), FIELD(radius), FIELD(angle), FIELD(boxSize),
                   FIELD(lifetime), FIELD(speed), FIELD(size), FIELD(rotation), FIELD(color), FIELD(variation),
                   FIELD(worldSpace), FIELD(acceleration), FIELD(drag), FIELD(spin), FIELD(sizes), FIELD(colors), METHOD(Play),
                   METHOD(Pause), METHOD(Stop), METHOD(Clear), METHOD(ClearAll), ORDER(900), OPEN_TO_CONTENT);

static constexpr float kLongestStep = 0.05f;

// One counter serves all systems, so the numbers given out here start at 1 and differ from system
// to system as well as from change to change.
void ParticleSystem::Changed() {
    static unsigned last = 0;
    changes_ = ++last;
}

// ---- playing ----

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playAtStart) Play();
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    Clear();
    state_ = State::Stopped;
}

// After a pause time_ and due_ go on where they were. From Stopped a new round begins with its
// burst, even while particles of the last one still fly.
void ParticleSystem::Play() {
    if (state_ == State::Stopped) {
        time_ = 0;
        due_ = float(std::max(burst, 0));
    }
    state_ = State::Playing;
}

void ParticleSystem::Pause() {
    if (state_ == State::Playing) state_ = State::Paused;
}

// Simulate still runs when stopped and merely skips Emit, so particles in the air live out their
// time.
void ParticleSystem::Stop() { state_ = State::Stopped; }

void ParticleSystem::Clear() {
    if (particles_.empty()) return;
    particles_.clear();
    Changed();
}

void ParticleSystem::ClearAll() {
    for (ParticleSystem* system : object->GetAllBelowWithInactive<ParticleSystem>()) system->Clear();
}

void ParticleSystem::OnLateUpdate() {
    if (state_ != State::Paused) Simulate(FrameTime());
}

// ---- a step ----

float ParticleSystem::Random() {
    // The product wraps at 32 bits by design. The upper 24 bits fit a float exactly, so the result
    // can be 0 but never 1.
    seed_ = seed_ * 1664525u + 1013904223u;
    return float(seed_ >> 8) / float(1 << 24);
}

// Builds the particle in the emitter's own space, takes it to the world if asked, then moves it by
// `age` as if it had been born that long ago.
ParticleSystem::Particle ParticleSystem::Born(float age) {
    const float turn = Random() * 2 * kPi;
    Vec3 place(0), way = kForward;
    if (shape == EmitterShape::Sphere) {
        // An even height together with an even turn spreads the directions evenly over the sphere,
        // without crowding at the poles.
        const float z = Random() * 2 - 1, ring = std::sqrt(1 - z * z);
        way = {ring * std::cos(turn), ring * std::sin(turn), z};
        // The cube root fills the volume evenly: an eighth of the particles lie within half the
        // radius, as 0.125 becomes 0.5.
        place = way * radius * std::cbrt(Random());
    } else if (shape == EmitterShape::Box) {
        place = (Vec3(Random(), Random(), Random()) - 0.5f) * boxSize;
    } else if (shape == EmitterShape::Cone) {
        // The root fills the disc evenly, and the lean grows with the distance from the middle.
        // With an angle of 20 a random 0.25 gives half the radius and a lean of 10 degrees.
        const float out = std::sqrt(Random()), lean = out * angle / kDegrees;
        const Vec3 side(std::cos(turn), std::sin(turn), 0);
        place = side * radius * out;
        way = side * std::sin(lean) + kForward * std::cos(lean);
    }
    if (worldSpace) {
        place = transform->ToWorld(place);
        way = transform->DirectionToWorld(way);
    }
    // The lower limit on the lifetime keeps DrawSelf from dividing by zero when the lifetime is 0
    // or a variation above 1 makes it negative.
    Particle particle{place, way * Varied(speed), 0, std::max(Varied(lifetime), 1e-3f), Varied(size), rotation / kDegrees, color};
    Move(particle, age);
    return particle;
}

void ParticleSystem::Move(Particle& particle, float seconds) const {
    // Acceleration is given in the world, so particles that live in the object's space need it
    // turned into that space at each move.
    const Vec3 pull = worldSpace || acceleration == Vec3(0) ? acceleration : transform->VectorToLocal(acceleration);
    particle.age += seconds;
    // The exponential makes the loss independent of how the time is cut: with drag 1 about 37
    // percent of the speed is left after a second, in one step or in twenty.
    particle.velocity = (particle.velocity + pull * seconds) * std::exp(-drag * seconds);
    particle.place += particle.velocity * seconds;
    particle.turn += spin / kDegrees * seconds;
}

void ParticleSystem::Emit(float seconds) {
    time_ += seconds;
    // A duration of 0 or less means a round without end, so its burst comes just once.
    if (duration > 0 && time_ >= duration) {
        // The remainder keeps the rounds on time: 5.02 seconds of a 5 second round become 0.02 of
        // the next.
        time_ = loop ? std::fmod(time_, duration) : time_;
        if (loop) due_ += float(std::max(burst, 0));
        // Without a loop the system counts as playing until its last particle is gone.
        if (!loop && particles_.empty()) state_ = State::Stopped;
        if (!loop) return;
    }
    if (!emits) {
        // Drops what was due, a burst included, so that nothing pours out at once when emission is
        // turned on again.
        due_ = 0;
        return;
    }
    if (rate > 0 && IsFinite(rate)) due_ += rate * seconds;
    // Fractions are carried over: a rate of 10 and a step of 0.05 make half a particle, so one
    // appears every second step. Whole ones beyond the limit are lost, not put off. Limiting
    // before the conversion keeps a huge value from overflowing the int.
    const int count = int(std::min(due_, float(std::max(mostParticles, 0))));
    due_ -= std::floor(due_);
    for (int i = 0; i < count && int(particles_.size()) < mostParticles; ++i) {
        particles_.push_back(Born(seconds * Random()));  // spread over the step: no rings
    }
}

void ParticleSystem::Simulate(float seconds) {
    // Written as a negation so that NaN is turned away too. Returning before Changed leaves the
    // number of a system at rest as it was.
    if (!(seconds > 0) || (particles_.empty() && state_ != State::Playing)) return;
    for (float left = std::min(seconds, 100.f); left > 0; left -= kLongestStep) {
        const float step = std::min(left, kLongestStep);
        for (Particle& particle : particles_) Move(particle, step);
        // Comes before Emit, so that those who leave make room under mostParticles in the same
        // step.
        std::erase_if(particles_, [](const Particle& p) { return p.age >= p.lifetime || !IsFinite(p.place); });
        if (state_ == State::Playing) Emit(step);
    }
    Changed();
}

// ---- drawing ----

Bounds ParticleSystem::WorldBounds() const {
    if (particles_.empty()) return {transform->Position(), transform->Position()};
    Bounds box{particles_[0].place, particles_[0].place};
    float widest = 0;
    for (const Particle& particle : particles_) {
        box.min = glm::min(box.min, particle.place);
        box.max = glm::max(box.max, particle.place);
        widest = std::max(widest, particle.size);
    }
    // OverLife mixes neighbouring factors, so no particle grows beyond the largest of them.
    if (!sizes.empty()) widest *= std::max(std::ranges::max(sizes), 0.f);
    if (!worldSpace) box = box.Transformed(transform->Matrix());
    // A whole size on each side is enough for a turned square, whose corners reach about 0.71 of
    // its size from the middle. It is added after the transform, as sizes do not scale with the
    // object.
    return {box.min - widest, box.max + widest};
}

void ParticleSystem::AddTo(std::vector<DrawItem>& items) {
    const Material* material = MaterialAt(0);
    if (particles_.empty() || !material) return;
    DrawItem& item = items.emplace_back(NewItem(material));
    if (!worldSpace) item.SetPlace(transform->Matrix());
    // WorldBounds is in the world already, hence the identity.
    item.SetBox(WorldBounds(), Mat4(1));
    item.self = this;
    item.source = VertexSource::Particle;
    item.changes = changes_;
}

// Order and sizes of the members must agree with the list that device_ is built from: 3, 2, 4 and
// 4 numbers.
struct ParticleVertex {
    Vec3 place;
    Vec2 uv;
    std::array<uint8_t, 4> color;
    Vec4 shape;  // half the size, and the turn
};

template <class T, class Mix>
static T OverLife(const std::vector<T>& values, float share, T other, Mix mix) {
    if (values.empty()) return other;
    const float place = Clamp01(share) * float(values.size() - 1);
    const size_t before = size_t(place), after = std::min(before + 1, values.size() - 1);
    return mix(values[before], values[after], place - float(before));
}

void ParticleSystem::DrawSelf(const DrawItem& item, Shader*, const Camera& camera) {
    // Clear ones cover each other: the farthest first.
    std::vector<std::pair<float, const Particle*>> order;
    const Mat4 view = camera.ViewMatrix() * (worldSpace ? Mat4(1) : transform->Matrix());
    const bool sorted = item.material->State().blending == Blending::Alpha;
    for (const Particle& particle : particles_) {
        // The view looks along negative z, so ascending order puts -10 before -2, the farther one
        // first.
        order.emplace_back(sorted ? (view * Vec4(particle.place, 1)).z : 0, &particle);
    }
    if (sorted) std::ranges::stable_sort(order, {}, &std::pair<float, const Particle*>::first);

    // Kept between calls to reuse their memory; since all systems share them, only one may draw at
    // a time.
    static std::vector<ParticleVertex> vertices;
    static std::vector<uint32_t> corners;
    vertices.clear();
    corners.clear();
    for (const auto& [depth, particle] : order) {
        const float share = particle->age / particle->lifetime;
        const float factor = OverLife(sizes, share, 1.f, [](float a, float b, float way) { return a + (b - a) * way; });
        const Color over = OverLife(colors, share, Color{}, [](Color a, Color b, float way) { return Blend(a, b, way); });
        // Without the clamp a bright colour would not fit a byte. Adding a half rounds: 0.5
        // becomes 128.
        const Vec4 shown = glm::clamp(particle->color.AsVector() * over.AsVector(), 0.f, 1.f) * 255.f + 0.5f;
        const std::array<uint8_t, 4> color{uint8_t(shown.r), uint8_t(shown.g), uint8_t(shown.b), uint8_t(shown.a)};
        const auto first = uint32_t(vertices.size());
        // All four corners carry the same place; they differ in uv, while `shape` holds what is
        // needed to spread them.
        for (Vec2 uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
            vertices.push_back({particle->place, uv, color, {particle->size * factor * 0.5f, particle->turn, 0, 0}});
        }
        corners.insert(corners.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    device_.SetVertices(std::span<const ParticleVertex>(vertices));
    device_.SetTriangles(corners);
    device_.Draw(0, corners.size());
}
