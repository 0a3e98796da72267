#pragma once
#include <array>
#include <vector>

#include "engine/core/asset.h"
#include "engine/math/color.h"
#include "engine/math/vector.h"

// Light that arrives from all directions, as spherical harmonics of three bands. `shares` are those of the irradiance,
// ready to be summed up: see At(). Files write them as nine colours of light, the first one for all directions.
struct AmbientLight {
    std::array<Vec3, 9> shares{};
    std::vector<Vec3> Shares() const { return {shares.begin(), shares.end()}; }
    void SetShares(std::vector<Vec3> from);  // what is missing is dark

    void AddAmbient(Color color);                                       // the same from everywhere
    void AddDirectional(Vec3 towards, Color color, float intensity);    // `towards` the light
    Vec3 At(Vec3 normal) const;  // what falls on a surface; 1 shows it in its own colour
    void Add(const AmbientLight& other, float factor = 1);
};

// Measured or computed light at points of a scene; what stands between them gets a mixture.
class LightProbes : public Asset {
public:
    struct Probe {
        Vec3 position{0};
        AmbientLight light;
    };
    std::vector<Probe> probes;

    AmbientLight At(Vec3 position) const;
};
