#pragma once
#include "engine/core/component.h"

// Turns a body about its tilted axis. The clock tells the day.
class Solar_RotacaoDiaria : public Component {
public:
    float tempoDeRotacao = 1;   // days for a full turn; below 0 backwards
    float rotacaoInicial = 0;   // degrees on day 0
    Ref<Solar_RotacaoDiaria> subRotacao;  // turns with it, such as clouds
    float inclinacao = 0;       // degrees that the axis is tilted by

    void ColocarDia(float dia);
    void ColocarAngulo(float angulo);
};

// The path of one body around its centre, from the elements of its orbit. Angles are degrees, times are days.
class Solar_Orbitor : public Component {
public:
    static constexpr float conversaoAngular = 360;

    Vec3 centro{0};               // a moon's follows its planet
    Ref<Solar_Orbitor> corpoPai;  // a moon's planet
    float inclinacao = 0;
    float angNoduloAscendente = 0;
    float angPeriastro = 0;
    float eixoMaior = 1;          // half the long axis; 0 or less: it stays at its centre
    float movimentoDiario = 1;    // degrees a day
    float excentricidade = 0;
    float longitudeMedia = 0;     // on day 0
    float escala = 1;             // of its distance, set by the clock
    float escalaImg = 1;          // what that becomes where distances are drawn to be seen
    Ref<Solar_RotacaoDiaria> rotor;
    Ref<Transform> system;        // what all this is counted from, set by the clock; none: the world

    float Periastro() const { return eixoMaior * (1 - excentricidade); }
    float Apoastro() const { return eixoMaior * (1 + excentricidade); }
    float TempoOrbital() const { return conversaoAngular / movimentoDiario; }

    float AnomaliaMedia(float dia) const;
    float AnomaliaReal(float dia) const;
    float Raio(float dia) const;
    Vec3 Posicao(float dia) const;  // from its centre
    Vec3 Centro(float dia) const { return corpoPai ? corpoPai->Posicao(dia) : centro; }
    Vec3 PosicaoGlobal(float dia);  // and keeps the centre

    Vec3 PointInWorld(Vec3 point) const { return system ? system->ToWorld(point) : point; }
    Vec3 WayInWorld(Vec3 way) const { return system ? system->VectorToWorld(way) : way; }
};
