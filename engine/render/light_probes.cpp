/*
 * Gathers light into nine shares and reads it back for any surface direction. AddAmbient and
 * AddDirectional add to the shares, and AmbientLight::At evaluates them for a normal.
 * LightProbes::At mixes whole sets of shares before a normal is known, which works because the
 * evaluation is a plain weighted sum up to its final clamp.
 */
#include "engine/render/light_probes.h"

#include <algorithm>

#include "engine/data/record_asset.h"

REGISTER_RECORD(AmbientLight, PROPERTY(shares, Shares, SetShares));
REGISTER_RECORD(LightProbes::Probe, FIELD(position), FIELD(light));
REGISTER_RECORD(LightProbes, FIELD(probes));
REGISTER_RECORD_ASSET(LightProbes);

void AmbientLight::SetShares(std::vector<Vec3> from) {
    // Cuts surplus entries too, so the copy can't run past the array.
    from.resize(shares.size());
    std::ranges::copy(from, shares.begin());
}

// Colours are squared on their way in: light adds up in that space, and the screen takes the root.
static Vec3 Linear(Color color) { return {color.r * color.r, color.g * color.g, color.b * color.b}; }

void AmbientLight::AddAmbient(Color color) { shares[0] += Linear(color); }

void AmbientLight::AddDirectional(Vec3 d, Color color, float intensity) {
    if (d == Vec3(0)) return;
    // For strength 1 along z, a surface that faces the light gets 0.25 + 0.5 + 5/16 * 0.5 * 2 =
    // 1.0625, and one that faces away 0.0625.
    const Vec3 light = Linear(color) * intensity, third = light * (5 / 16.f);
    shares[0] += light * 0.25f;
    shares[1] += light * (0.5f * d.x);
    shares[2] += light * (0.5f * d.y);
    shares[3] += light * (0.5f * d.z);
    shares[4] += third * (3 * d.x * d.y);
    shares[5] += third * (3 * d.y * d.z);
    shares[6] += third * (3 * d.x * d.z);
    shares[7] += third * ((3 * d.z * d.z - 1) / 4);
    shares[8] += third * (0.75f * (d.x * d.x - d.y * d.y));
}

Vec3 AmbientLight::At(Vec3 n) const {
    const Vec3 light = shares[0] + shares[1] * n.x + shares[2] * n.y + shares[3] * n.z + shares[4] * (n.x * n.y) +
                       shares[5] * (n.y * n.z) + shares[6] * (n.x * n.z) + shares[7] * (3 * n.z * n.z - 1) +
                       shares[8] * (n.x * n.x - n.y * n.y);
    // Three bands can undershoot: a single light of strength 1 gives about -0.04 where the cosine
    // to the normal is -0.53.
    return glm::max(light, Vec3(0));
}

void AmbientLight::Add(const AmbientLight& other, float factor) {
    for (size_t i = 0; i < shares.size(); ++i) shares[i] += other.shares[i] * factor;
}

AmbientLight LightProbes::At(Vec3 position) const {
    AmbientLight mixture;
    float sum = 0;
    for (const Probe& probe : probes) {
        const Vec3 way = position - probe.position;
        // Falls with the fourth power of the distance: about 1 at distance 1, 1/16 at 2. The small
        // term keeps the weight finite at the probe itself.
        const float squared = Dot(way, way), weight = 1 / (squared * squared + 1e-6f);
        mixture.Add(probe.light, weight);
        sum += weight;
    }
    // Without probes the sum is 0, and dividing by 1 leaves the mixture dark.
    for (Vec3& share : mixture.shares) share /= sum > 0 ? sum : 1;
    return mixture;
}
