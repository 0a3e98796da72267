/*
 * Gathers each planet's orbit, size scaler and orbit line once, and gives the orbits to the shared
 * clock and the scalers to the shared size control. After that, learners' shares from 0 to 1
 * become sizes, days a second and distances. They arrive through the registered methods or as
 * messages from controls in the text. The three setters for these call Init first, so they also
 * work before OnStart has run. Line widths are worked out from the bodies' scales, so they follow
 * a change of size.
 */
#include "simulations/science/solar_system/controller.h"

#include <cmath>

#include "engine/render/material.h"
#include "lesson_scene/objects/hook_messages.h"

REGISTER_RECORD(Solar_ControleSistema::Planeta, FIELD(nome), FIELD(elemento));
REGISTER_COMPONENT(Solar_ControleSistema, FIELD(planetas), FIELD(movedor), FIELD(escalador), FIELD(velMin), FIELD(velMax),
                   FIELD(desenharTrilha), PROPERTY(mostrarTrilha, MostraTrilhas, LigarTrilhas), FIELD(materialTrilha), FIELD(resolucaoTrilha), FIELD(tamTrilha), FIELD(trailsSeenFrom),
                   FIELD(tamInicial), FIELD(orbitaInicial), FIELD(velInicial), FIELD(planetSizeMinValue), FIELD(planetSizeMaxValue),
                   FIELD(planetSpeedPowValue), FIELD(planetOrbitMinValue), FIELD(planetOrbitMaxValue), METHOD(Selecionar), METHOD(Tamanho),
                   METHOD(Velocidade), METHOD(Distancia), METHOD(LigarTrilhas), METHOD(Parar), METHOD(Rodar), METHOD(Show), METHOD(Hide),
                   METHOD(Edit), METHOD(Draw), METHOD(Erase), METHOD(Write), OPEN_TO_CONTENT);

static constexpr const char* kHookTarget = "SolarSystemControl";

Ref<Solar_ControleSistema> Solar_ControleSistema::instance;

void Solar_ControleSistema::Init() {
    // The flag is set before the work is done: Tamanho, Velocidade and Distancia below call Init
    // again and must return at once instead of recursing.
    if (std::exchange(initialized, true)) return;
    instance = this;
    if (!movedor) movedor = Get<Solar_OrbitorObjeto>();
    if (!escalador) escalador = Get<Solar_ControleEscala>();
    if (!movedor || !escalador) return LogError("Solar_ControleSistema: ", object->Name(), " has no clock or no size control");
    movedor->sistema = this;
    // Kept before anything moves, so that ApplySetup can bring back this day and the first choice
    // about the lines.
    firstDay = movedor->diaAtual;
    orbitsAtFirst = mostrarTrilha;
    // Assemble appends to both lists, so whatever they held before has to go first.
    movedor->orbitor.clear();
    escalador->escaladores.clear();
    for (Planeta& planet : planetas) Assemble(planet);

    // Comes after Assemble, as sizes and distances reach the bodies through the lists that it
    // fills.
    Tamanho(tamInicial);
    Velocidade(velInicial);
    Distancia(orbitaInicial);
    movedor->Initialize();
    LigarTrilhas(mostrarTrilha);
    QelMCHookMessageManager::RegisterFloatMessageListener(kHookTarget, {this, &Solar_ControleSistema::ChangeFloatControl});
    QelMCHookMessageManager::RegisterBoolMessageListener(kHookTarget, {this, &Solar_ControleSistema::ChangeBoolControl});
}

void Solar_ControleSistema::ApplySetup(const std::vector<MCLabel>&) {
    // A step's setup may come before OnStart; without this the clock and the size control might
    // not have been found yet.
    Init();
    if (!movedor || !escalador) return;
    Tamanho(tamInicial);
    Velocidade(velInicial);
    Distancia(orbitaInicial);
    movedor->BeginOn(firstDay);
    LigarTrilhas(orbitsAtFirst);
}

void Solar_ControleSistema::Assemble(Planeta& planet) {
    SceneObject* body = planet.elemento;
    if (!body) return LogWarning("Solar_ControleSistema: the planet ", planet.nome, " has no object");
    planet.orbitor = body->Get<Solar_Orbitor>();
    // Looks at inactive objects too, so a body that is hidden at the start is still scaled later.
    planet.escalador = body->GetBelowWithInactive<Solar_Escalador>();
    if (planet.escalador) escalador->escaladores.push_back(planet.escalador);
    // A body without an orbit, such as one that stands still, is scaled but never given to the
    // clock.
    if (!planet.orbitor) return;
    movedor->orbitor.push_back(planet.orbitor);
    planet.trilha = body->Get<Solar_OrbitorDesenho>();
    // A line that the body brings along keeps its own settings. A body with no long axis stays at
    // its centre and has no ring to draw.
    if (planet.trilha || !desenharTrilha || planet.orbitor->eixoMaior <= 0) return;
    planet.trilha = body->Add<Solar_OrbitorDesenho>();
    planet.trilha->resolution = resolucaoTrilha;
    planet.trilha->seenFrom = trailsSeenFrom;
    planet.trilha->targetMaterial = materialTrilha;
    // Given here rather than left to the line's OnStart, because LigarTrilhas at the end of Init
    // already needs the renderer.
    planet.trilha->lineRenderer = body->Add<LineRenderer>();
}

// ---- what learners set ----

void Solar_ControleSistema::Selecionar(const std::string& nome) {
    Init();
    LogInfo("Selecionar called on ", nome);
    if (auto* lessonObject = object->GetNearest<IQelMC3DObject>()) lessonObject->SetProperty("viewpoint", nome);
}

void Solar_ControleSistema::Tamanho(float prop) {
    Init();
    if (escalador) escalador->ParaLog(prop);
    // Has to follow ParaLog, since the widths are read from the new scales.
    AtualizarTrilhas();
}

void Solar_ControleSistema::Velocidade(float prop) {
    Init();
    // With the limits 0.1 and 10, a share of 0.5 gives 0.1 + 0.5 * 9.9 = 5.05 days a second.
    // Shares outside 0 to 1 count as the nearer end.
    if (movedor) movedor->diaPorSegundo = velMin + Clamp01(prop) * (velMax - velMin);
}

void Solar_ControleSistema::Distancia(float prop) {
    Init();
    if (movedor) movedor->ParaImg(prop);
}

static float Between(float from, float to, float share) { return from + (to - from) * share; }

void Solar_ControleSistema::ChangeFloatControl(const std::string& parameter, float value) {
    if (parameter == "PlanetSize") {
        // One control moves sizes and distances together. With the default limits, 0.5 gives a
        // size share of 0.25 and a distance share of 0.5425.
        Tamanho(Between(planetSizeMinValue, planetSizeMaxValue, value));
        Distancia(Between(planetOrbitMinValue, planetOrbitMaxValue, value));
    } else if (parameter == "OrbitSpeed") {
        // The power makes the low end finer: 0.5 to the power of 3 is 0.125, about 1.34 days a
        // second with the default limits.
        Velocidade(std::pow(value, planetSpeedPowValue));
    }
}

void Solar_ControleSistema::ChangeBoolControl(const std::string& parameter, bool value) {
    if (parameter == "ShowOrbits") LigarTrilhas(value);
}

void Solar_ControleSistema::SetRunning(bool running) {
    if (movedor) movedor->rodando = running;
}

// ---- orbit lines ----

void Solar_ControleSistema::LigarTrilhas(bool ligar) {
    mostrarTrilha = ligar;
    for (const Planeta& planet : planetas) {
        // Switches only the renderer; the line component stays enabled.
        if (planet.trilha && planet.trilha->lineRenderer) planet.trilha->lineRenderer->SetEnabled(ligar);
    }
}

void Solar_ControleSistema::AjustarTrilhas(float diaInicial) {
    for (const Planeta& planet : planetas) {
        // Changes only the day that the lines start from; their points follow at the next Draw.
        if (planet.trilha) planet.trilha->diaInicial = diaInicial;
    }
}

void Solar_ControleSistema::AtualizarTrilhas() {
    for (const Planeta& planet : planetas) {
        // Scalers set the same scale on three axes, so the length is about 1.73 times one of them.
        if (planet.trilha && planet.escalador) planet.trilha->width = tamTrilha * Length(planet.escalador->transform->LocalScale());
    }
}
