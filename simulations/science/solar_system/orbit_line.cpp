#include "simulations/science/solar_system/orbit_line.h"

#include <algorithm>
#include <cmath>

#include "engine/render/material.h"

REGISTER_COMPONENT(Solar_OrbitorDesenho, FIELD(orbitor), FIELD(lineRenderer), FIELD(targetMaterial), FIELD(width), FIELD(resolution),
                   FIELD(dias), FIELD(diaInicial), FIELD(apenasUmDia), FIELD(autoUpdate), FIELD(staticOrbit), FIELD(aberto), METHOD(Draw),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(Solar_AbrirOrbita, FIELD(desenhador), METHOD(Ligar), METHOD(AcharOrbitor), OPEN_TO_CONTENT);

static constexpr float kMostPoints = 20000;  // a slow planet's fast moon would ask for any number

void Solar_OrbitorDesenho::OnStart() {
    if (!orbitor) orbitor = Get<Solar_Orbitor>();
    if (!lineRenderer) lineRenderer = Add<LineRenderer>();
    if (targetMaterial) lineRenderer->SetSharedMaterial(targetMaterial);
    Draw();
}

void Solar_OrbitorDesenho::OnLateUpdate() {
    if (autoUpdate) Draw();
}

void Solar_OrbitorDesenho::Draw() {
    if (!orbitor || !lineRenderer) return;
    if (width != lastWidth) lineRenderer->SetWidth(lastWidth = width);
    if (apenasUmDia) {
        points_.assign(size_t(std::max(resolution, 2)), Vec3(0));
        points_[1] = orbitor->Posicao(dias);
    } else {
        DrawOrbit();
    }
    lineRenderer->SetPoints(points_);
}

void Solar_OrbitorDesenho::DrawOrbit() {
    const Solar_Orbitor* parent = orbitor->corpoPai;
    const bool isMoving = parent && !staticOrbit;
    const float period = isMoving ? parent->TempoOrbital() : orbitor->TempoOrbital();
    const float wanted = isMoving ? period / orbitor->TempoOrbital() * float(resolution) : float(resolution);
    if (!std::isfinite(wanted) || !std::isfinite(period) || wanted < 1) return points_.clear();
    const int count = int(std::min(wanted, kMostPoints));
    const Vec3 center = parent ? parent->transform->Position() : orbitor->centro;

    points_.resize(size_t(count));
    for (int k = aberto; k < count; ++k) {
        const float day = period * float(k) / float(count) + diaInicial;
        points_[size_t(k - aberto)] = (isMoving ? parent->Posicao(day) : center) + orbitor->Posicao(day);
    }
    if (!aberto) points_.back() = (isMoving ? parent->Posicao(diaInicial) : center) + orbitor->Posicao(diaInicial);
    if (aberto && count > 1) points_.back() = points_[size_t(count - 2)];
}

void Solar_AbrirOrbita::AcharOrbitor() {
    if (!desenhador) desenhador = object->GetNearest<Solar_OrbitorDesenho>();
    if (!desenhador) Destroy();
}

void Solar_AbrirOrbita::Ligar(bool sim) {
    AcharOrbitor();
    if (desenhador) desenhador->aberto = sim;
}
