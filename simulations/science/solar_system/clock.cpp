/*
 * Advances the day by the frame time, the pace and the animator's speed, then places the bodies
 * for that day relative to this object. While rodando is false the day stands still, but the
 * bodies are still placed. The trails are adjusted last, for the same day.
 */
#include "simulations/science/solar_system/clock.h"

#include "engine/animation/animator.h"
#include "simulations/science/solar_system/controller.h"

REGISTER_COMPONENT(Solar_OrbitorObjeto, FIELD(orbitor), FIELD(diaPorSegundo), FIELD(diaAtual), FIELD(escalaTamanho), FIELD(paraImg),
                   FIELD(rodando), METHOD(Initialize), METHOD(AtualizarEscalas), METHOD(ParaImg), OPEN_TO_CONTENT);

void Solar_OrbitorObjeto::LetDaysPass(float days) {
    const float before = diaAtual;
    diaAtual += days + rest_;
    // Keeps what rounding took from the sum. At day 8388608 a float has steps of 1: two quarter
    // days change nothing, the third moves it by 1 and leaves -0.25.
    rest_ += days - (diaAtual - before);
}

void Solar_OrbitorObjeto::BeginOn(float day) {
    diaAtual = day;
    rest_ = 0;
    rodando = true;
    Step(0);
}

void Solar_OrbitorObjeto::Step(float seconds) {
    const auto* animator = Get<Animator>();
    if (rodando) LetDaysPass(seconds * diaPorSegundo * (animator ? animator->speed : 1));
    for (const auto& body : orbitor) {
        if (!body) continue;
        if (ultimoProp != paraImg) AtualizarEscala(*body);
        body->system = transform;
        body->transform->SetPosition(transform->ToWorld(body->PosicaoGlobal(diaAtual)));
        if (body->rotor) body->rotor->ColocarDia(diaAtual);
    }
    ultimoProp = paraImg;
    if (sistema) sistema->AjustarTrilhas(diaAtual);
}

void Solar_OrbitorObjeto::AtualizarEscala(Solar_Orbitor& body) const {
    // With an escalaImg of 5 and a paraImg of 0.5 the factor is 3.
    body.escala = escalaTamanho * (1 + (body.escalaImg - 1) * Clamp01(paraImg));
}

void Solar_OrbitorObjeto::AtualizarEscalas() {
    for (const auto& body : orbitor) {
        if (body) AtualizarEscala(*body);
    }
    ultimoProp = paraImg;
}

void Solar_OrbitorObjeto::ParaImg(float proportion) {
    paraImg = proportion;
    AtualizarEscalas();
}
