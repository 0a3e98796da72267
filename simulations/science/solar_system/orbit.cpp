/*
 * Works out from the day alone how far a body has turned and where it is on its orbit. For the
 * orbit, an evenly growing angle is corrected for the eccentricity, then gives the distance, and
 * both are turned into a point by the angles of the orbit's plane. Nothing is summed up from frame
 * to frame, so days can be asked for in any order.
 */
#include "simulations/science/solar_system/orbit.h"

#include <cmath>

REGISTER_COMPONENT(Solar_RotacaoDiaria, FIELD(tempoDeRotacao), FIELD(rotacaoInicial), FIELD(subRotacao), FIELD(inclinacao),
                   METHOD(ColocarDia), METHOD(ColocarAngulo), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Solar_Orbitor, FIELD(centro), FIELD(corpoPai), FIELD(inclinacao), FIELD(angNoduloAscendente), FIELD(angPeriastro),
                   FIELD(eixoMaior), FIELD(movimentoDiario), FIELD(excentricidade), FIELD(longitudeMedia), FIELD(escala), FIELD(escalaImg),
                   FIELD(rotor), OPEN_TO_CONTENT);

void Solar_RotacaoDiaria::ColocarDia(float dia) {
    // Starting at 30 degrees with 2 days a turn, day 3 gives 30 + 540 = 570, which is 210. The
    // time of a turn must not be 0.
    ColocarAngulo(std::fmod(rotacaoInicial + dia * 360 / tempoDeRotacao, 360.0f));
    // A body that names itself here would otherwise call this without end.
    if (subRotacao && subRotacao.Get() != this) subRotacao->ColocarDia(dia);
}

void Solar_RotacaoDiaria::ColocarAngulo(float angulo) {
    const Quat tilt = AboutAxis(kForward, inclinacao);
    // The right-hand turn applies first: the body is tilted, then spun about the axis that is
    // already tilted.
    transform->SetRotation(AboutAxis(-(tilt * kUp), angulo) * tilt);
}

// ---- the orbit ----

float Solar_Orbitor::AnomaliaMedia(float dia) const {
    const float anomaly = movimentoDiario * dia + longitudeMedia - angPeriastro;
    // fmod keeps the sign, so a full turn is added: -400 becomes -40 and then 320.
    if (anomaly < 0) return conversaoAngular + std::fmod(anomaly, conversaoAngular);
    return anomaly > conversaoAngular ? std::fmod(anomaly, conversaoAngular) : anomaly;
}

// A series in the eccentricity, good for the planets' nearly round orbits.
float Solar_Orbitor::AnomaliaReal(float dia) const {
    const float mean = AnomaliaMedia(dia), m = glm::radians(mean), e = excentricidade, e2 = e * e;
    // The series works in radians, the rest in degrees. For a mean of 90 and an eccentricity of
    // 0.1 it adds about 11.4 degrees; for a circle it adds nothing.
    return mean + glm::degrees((2 * e - e * e2 / 4) * std::sin(m) + 1.25f * e2 * std::sin(2 * m) +
                               1.0833334f * e * e2 * std::sin(3 * m) + 1.0208334f * e2 * e2 * std::sin(4 * m));
}

static float RadiusAt(const Solar_Orbitor& orbit, float trueAnomaly) {
    const float e = orbit.excentricidade;
    // With a long half axis of 10, an eccentricity of 0.2 and a scale of 1, this gives 8 at 0
    // degrees and 12 at 180.
    return orbit.escala * orbit.eixoMaior * (1 - e * e) / (1 + e * std::cos(glm::radians(trueAnomaly)));
}

float Solar_Orbitor::Raio(float dia) const { return RadiusAt(*this, AnomaliaReal(dia)); }

Vec3 Solar_Orbitor::Posicao(float dia) const {
    if (eixoMaior <= 0) return Vec3(0);
    const float anomaly = AnomaliaReal(dia);
    const float node = glm::radians(angNoduloAscendente), tilt = glm::radians(inclinacao);
    // Counted from the ascending node. The node is subtracted because angPeriastro is measured
    // from the same zero direction as the node, not from the node itself.
    const float latitude = glm::radians(anomaly + angPeriastro - angNoduloAscendente);
    const float cosNode = std::cos(node), sinNode = std::sin(node), cosTilt = std::cos(tilt);
    const float cosLatitude = std::cos(latitude), sinLatitude = std::sin(latitude);
    // Y is the height above the reference plane, so an orbit without inclination lies flat in X
    // and Z.
    return RadiusAt(*this, anomaly) * Vec3(cosNode * cosLatitude - cosTilt * sinNode * sinLatitude, std::sin(tilt) * sinLatitude,
                                           sinNode * cosLatitude + cosTilt * cosNode * sinLatitude);
}

Vec3 Solar_Orbitor::PosicaoGlobal(float dia) {
    centro = Centro(dia);
    return centro + Posicao(dia);
}
