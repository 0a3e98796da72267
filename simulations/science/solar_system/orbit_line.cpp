/*
 * Turns an orbit into the points of a line, again in each late update while autoUpdate is on. Draw
 * chooses between a single spoke and the whole path, hands the points to the renderer and then, if
 * asked, adapts the width to the camera's distance. A second component switches a line between
 * closed and open.
 */
#include "simulations/science/solar_system/orbit_line.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(Solar_OrbitorDesenho, FIELD(orbitor), FIELD(lineRenderer), FIELD(targetMaterial), FIELD(width), FIELD(seenFrom), FIELD(resolution),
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
    // lastWidth starts at -1, so the first Draw passes on any ordinary width.
    if (width != lastWidth) lineRenderer->SetWidth(lastWidth = width);
    if (apenasUmDia) {
        // At least two points, as index 1 is written next. The others stay at the origin, so the
        // line runs out and back.
        points_.assign(size_t(std::max(resolution, 2)), Vec3(0));
        points_[1] = orbitor->Posicao(dias);
    } else {
        DrawOrbit();
    }
    lineRenderer->SetPoints(points_);
    if (seenFrom > 0) KeepWidthOnScreen();
}

// The line runs from far away to right before the camera.
void Solar_OrbitorDesenho::KeepWidthOnScreen() {
    constexpr size_t kPlaces = 60;
    const Camera* camera = Camera::Main();
    // With fewer points than places, the line keeps its plain width.
    if (!camera || points_.size() < kPlaces) return;
    const Vec3 eye = camera->transform->Position();
    std::vector<float> widths(kPlaces);
    for (size_t i = 0; i < kPlaces; ++i) {
        // Samples evenly from the first point to the last. A width of 0.01 seen from 2 becomes
        // 0.03 at a distance of 6.
        widths[i] = width * Length(points_[i * (points_.size() - 1) / (kPlaces - 1)] - eye) / seenFrom;
    }
    lineRenderer->widths = std::move(widths);
}

void Solar_OrbitorDesenho::DrawOrbit() {
    const Solar_Orbitor* parent = orbitor->corpoPai;
    const bool isMoving = parent && !staticOrbit;
    const float period = isMoving ? parent->TempoOrbital() : orbitor->TempoOrbital();
    // Each round of the moon gets the full resolution: a planet's 365 days, a moon's 27 and 100
    // points make 1351.
    const float wanted = isMoving ? period / orbitor->TempoOrbital() * float(resolution) : float(resolution);
    // A daily motion of 0 makes the period infinite, which must not reach the conversion to int.
    if (!std::isfinite(wanted) || !std::isfinite(period) || wanted < 1) return points_.clear();
    const int count = int(std::min(wanted, kMostPoints));
    const Vec3 center = parent ? parent->transform->Position() : orbitor->PointInWorld(orbitor->centro);
    const auto place = [&](float day) {
        // For a moving centre, planet and moon are both taken on the same day, which gives their
        // joint path.
        return (isMoving ? parent->PointInWorld(parent->Posicao(day)) : center) + orbitor->WayInWorld(orbitor->Posicao(day));
    };

    points_.resize(size_t(count));
    // An open line skips the place of the start day and moves the rest down by one. With 4 points
    // it holds days at 1/4, 2/4 and 3/4 of the period.
    for (int k = aberto; k < count; ++k) {
        points_[size_t(k - aberto)] = place(period * float(k) / float(count) + diaInicial);
    }
    // The last point repeats the first, which closes the ring.
    if (!aberto) points_.back() = place(diaInicial);
    // The slot left over by the shift repeats its neighbour; with one point there is no neighbour
    // to read.
    if (aberto && count > 1) points_.back() = points_[size_t(count - 2)];
}

void Solar_AbrirOrbita::AcharOrbitor() {
    if (!desenhador) desenhador = object->GetNearest<Solar_OrbitorDesenho>();
    if (!desenhador) Destroy();
}

void Solar_AbrirOrbita::Ligar(bool sim) {
    AcharOrbitor();
    // Only sets the flag; the shape changes at the next Draw.
    if (desenhador) desenhador->aberto = sim;
}
