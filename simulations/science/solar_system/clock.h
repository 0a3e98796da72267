#pragma once
#include <vector>

#include "simulations/science/solar_system/orbit.h"

class Solar_ControleSistema;

// The clock of a solar system: it lets the days pass and puts every body where it belongs, counted from its own object.
// An animator beside it sets the pace, too, so that the speed that lessons give to their objects holds here.
class Solar_OrbitorObjeto : public Component {
public:
    std::vector<Ref<Solar_Orbitor>> orbitor;
    float diaPorSegundo = 1;
    float diaAtual = 0;
    float escalaTamanho = 1;
    float paraImg = 0;      // 0: true distances, 1: distances to be seen
    float ultimoProp = -1;  // the one last applied
    bool rodando = true;
    Ref<Solar_ControleSistema> sistema;

    void Initialize() { Step(0); }
    void BeginOn(float day);
    void AtualizarEscala(Solar_Orbitor& body) const;
    void AtualizarEscalas();
    void ParaImg(float proportion);

    void OnCreate() override { Step(0); }
    void OnUpdate() override { Step(FrameTime()); }

private:
    void Step(float seconds);
    void LetDaysPass(float days);

    float rest_ = 0;  // of a day, too small for the number of the day
};
