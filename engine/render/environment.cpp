#include "engine/render/environment.h"

#include <cmath>

#include "engine/core/world.h"

REGISTER_RECORD(Environment, FIELD(skybox), FIELD(ambient), FIELD(ambientColor), FIELD(ambientIntensity), FIELD(fog),
                FIELD(fogMode), FIELD(fogColor), FIELD(fogDensity), FIELD(fogStart), FIELD(fogEnd));
REGISTER_COMPONENT(SceneEnvironment, FIELD(environment), ORDER(-1000), OPEN_TO_CONTENT);

Environment& TheEnvironment() {
    static auto& environment = *new Environment;
    return environment;
}

// What a scene has changed doesn't reach the next one.
[[maybe_unused]] static const bool clears = (OnSceneCleared().Add(App(), [] { TheEnvironment() = {}; }), true);

// ---- light from the sky ----

// A little brighter from above.
static AmbientLight LightFromAbove(Color color) {
    AmbientLight light;
    light.AddAmbient(color);
    light.shares[2] = light.shares[0] * 0.3f;
    return light;
}

static Color PanoramaColor(const Picture& picture, Vec3 direction) {
    const float u = std::atan2(direction.x, direction.z) / (2 * kPi) + 0.5f, v = std::asin(direction.y) / kPi + 0.5f;
    const uint8_t* pixel = picture.At(int(u * float(picture.width - 1)), int(v * float(picture.height - 1)));
    return Color::FromBytes(pixel[0], pixel[1], pixel[2]);
}

static Color SkyColor(const Material& sky, Vec3 direction) {
    const auto panorama = sky.GetTexture("_MainTex");
    if (panorama && !panorama->Pixels().rgba.empty()) return PanoramaColor(panorama->Pixels(), direction);
    return sky.GetColor("_Tint");
}

static AmbientLight SkyLight(const Material& sky) {
    if (sky.Has("_LightColor")) return LightFromAbove(sky.GetColor("_LightColor"));
    static constexpr int kDirections = 64;
    AmbientLight light;
    for (int i = 0; i < kDirections; ++i) {  // a spiral from pole to pole
        const float y = 1 - (2 * float(i) + 1) / kDirections, angle = float(i) * 2.39996323f;
        const float around = std::sqrt(1 - y * y);
        const Vec3 direction(around * std::cos(angle), y, around * std::sin(angle));
        light.AddDirectional(direction, SkyColor(sky, direction), 4.f / kDirections);
    }
    return light;
}

AmbientLight AmbientOf(const Environment& environment) {
    AmbientLight light;
    if (environment.ambient == AmbientMode::Flat) {
        light.AddAmbient(environment.ambientColor);
    } else if (environment.skybox) {
        static uint64_t known = 0;
        static AmbientLight knownLight;
        DrawingStamp stamp;
        environment.skybox->Describe(stamp);
        if (stamp.Value() != known) knownLight = SkyLight(*environment.skybox);
        known = stamp.Value();
        light = knownLight;
    } else {
        light = LightFromAbove(environment.ambientColor);
    }
    AmbientLight result;
    result.Add(light, environment.ambientIntensity);
    return result;
}
