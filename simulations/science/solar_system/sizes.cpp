/*
 * Gives each body a scale between its true size and its logarithm. The shared control writes its
 * factors and share into its listed bodies; both types compare with the last values in OnUpdate,
 * so a field set directly also takes effect.
 */
#include "simulations/science/solar_system/sizes.h"

#include <cmath>

REGISTER_COMPONENT(Solar_Escalador, FIELD(tamanho), FIELD(escala), FIELD(escalaLog), FIELD(paraLogaritimico), METHOD(UpdatePlanetScale),
                   METHOD(ParaLog), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Solar_ControleEscala, FIELD(escala), FIELD(escalaLog), FIELD(paraLog), FIELD(autoUpdate), METHOD(Atualizar),
                   METHOD(ParaLog), OPEN_TO_CONTENT);

void Solar_Escalador::UpdatePlanetScale() {
    // For 10000 and the default factors, the linear size is 1 and the logarithmic one about 0.92;
    // a share of 0.5 gives 0.96. Sizes must be above 0, and above 1 for a positive logarithm.
    const float linear = tamanho * escala, logarithmic = std::log(tamanho) * escalaLog;
    transform->SetLocalScale(Vec3(linear + (logarithmic - linear) * Clamp01(paraLogaritimico)));
    ultimoTamanho = tamanho;
    ultimoLog = paraLogaritimico;
}

void Solar_Escalador::ParaLog(float proportion) {
    paraLogaritimico = proportion;
    UpdatePlanetScale();
}

void Solar_Escalador::OnUpdate() {
    if (tamanho != ultimoTamanho || paraLogaritimico != ultimoLog) UpdatePlanetScale();
}

void Solar_ControleEscala::Atualizar() {
    for (const auto& body : escaladores) {
        if (!body) continue;
        // The factors go in first, because ParaLog applies them at once.
        body->escala = escala;
        body->escalaLog = escalaLog;
        body->ParaLog(paraLog);
    }
    ultimoLog = paraLog;
}

void Solar_ControleEscala::ParaLog(float proportion) {
    paraLog = proportion;
    Atualizar();
}

void Solar_ControleEscala::OnUpdate() {
    // Changes to the factors alone are picked up here only with autoUpdate.
    if (paraLog != ultimoLog || autoUpdate) Atualizar();
}
