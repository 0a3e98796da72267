/*
 * Keeps light and view in step with a body on its way around a star. One component hands the
 * direction of the star to the body's material, the other turns the camera rig by as much as the
 * light has turned since the last frame.
 */
#include "simulations/science/solar_system/sunlight.h"

#include <cmath>

#include "engine/render/material.h"
#include "engine/render/orbit_rig.h"
#include "engine/render/renderer.h"

REGISTER_COMPONENT(LitByStar, FIELD(star), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SunlitView, FIELD(star), FIELD(body), ORDER(10), OPEN_TO_CONTENT);  // after the clock

void LitByStar::OnLateUpdate() {
    auto* renderer = Get<Renderer>();
    if (!star || !renderer) return;
    const Vec3 towards = Normalized(star->Position() - transform->Position());
    // Both are unit vectors, so this skips turns below about 0.1 degrees. The zero start value
    // lets the first direction through.
    if (Length(towards - shown_) < 0.002f) return;
    shown_ = towards;
    if (Material* material = renderer->OwnMaterial()) material->SetVector("_LightDir", Vec4(towards, 0));
}

void SunlitView::OnCreate() {
    if (auto* rig = Get<OrbitRig>()) written_ = rig->horizontal.value;
}

float SunlitView::FallOfLight() const {
    const Vec3 way = body->Position() - star->Position();
    return std::atan2(way.x, way.z) * kDegrees;
}

void SunlitView::OnUpdate() {
    auto* rig = Get<OrbitRig>();
    if (!rig || !star || !body) return;
    float& heading = rig->horizontal.value;
    const float light = FallOfLight();
    // With 20 in the template and light from 90, the heading becomes 110. When the light reaches
    // 91, only the difference is added, which gives 111 and keeps what the viewer has turned.
    if (heading == written_) followed_ = 0;  // the view begins anew
    heading = std::remainder(heading + light - followed_, 360.0f);
    followed_ = light;
}
