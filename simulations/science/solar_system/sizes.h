#pragma once
#include <vector>

#include "engine/core/component.h"

// A body's size, between the true one and one that lets small bodies be seen beside large ones.
class Solar_Escalador : public Component {
public:
    float tamanho = 10000;  // the true size, such as its radius
    float escala = 0.0001f, escalaLog = 0.1f;
    float paraLogaritimico = 0;  // 0: true to scale, 1: by the logarithm

    void UpdatePlanetScale();
    void ParaLog(float proportion);

    void OnUpdate() override;

private:
    float ultimoTamanho = 0, ultimoLog = 0;
};

// Sets the sizes of all bodies together.
class Solar_ControleEscala : public Component {
public:
    float escala = 0.00003f, escalaLog = 0.1f;
    float paraLog = 0, ultimoLog = 0;
    bool autoUpdate = false;
    std::vector<Ref<Solar_Escalador>> escaladores;

    void Atualizar();
    void ParaLog(float proportion);

    void OnStart() override { Atualizar(); }
    void OnUpdate() override;
};
