#pragma once
#include <memory>
#include <string>
#include <vector>

#include "lesson_scene/objects/object_contracts.h"
#include "simulations/science/solar_system/clock.h"
#include "simulations/science/solar_system/orbit_line.h"
#include "simulations/science/solar_system/sizes.h"

// Puts a solar system together from its planets, and lets learners set their sizes, distances and speed. Controls in a
// lesson's text reach it under the target "SolarSystemControl".
class Solar_ControleSistema : public Component, public IQelMCSpecificObjectHandler {
public:
    struct Planeta {
        std::string nome;  // the view of that name shows it
        Ref<SceneObject> elemento;
        Ref<Solar_Orbitor> orbitor;
        Ref<Solar_Escalador> escalador;
        Ref<Solar_OrbitorDesenho> trilha;
    };

    static Ref<Solar_ControleSistema> instance;

    std::vector<Planeta> planetas;
    Ref<Solar_OrbitorObjeto> movedor;
    Ref<Solar_ControleEscala> escalador;
    float velMin = 0.1f, velMax = 10;  // days a second
    bool desenharTrilha = true;        // bodies without an orbit line get one
    bool mostrarTrilha = true;
    bool initialized = false;
    std::shared_ptr<Material> materialTrilha;
    int resolucaoTrilha = 360;
    float tamTrilha = 0.0001f;  // width of a line for a body of size 1
    float trailsSeenFrom = 0;   // see Solar_OrbitorDesenho::seenFrom
    float tamInicial = 0.2130947f, orbitaInicial = 0.995f, velInicial = 0;
    float planetSizeMinValue = 0.03f, planetSizeMaxValue = 0.47f;
    float planetSpeedPowValue = 3;
    float planetOrbitMinValue = 0.085f, planetOrbitMaxValue = 1;

    void Init();
    void Init(IQelMC3DObject*) override {}
    void ApplySetup(const std::vector<MCLabel>& configs) override;  // each step begins alike, on the same day
    void Selecionar(const std::string& nome);
    // Shares from 0 to 1.
    void Tamanho(float prop);
    void Velocidade(float prop);
    void Distancia(float prop);

    void ChangeFloatControl(const std::string& parameter, float value);
    void ChangeBoolControl(const std::string& parameter, bool value);

    bool MostraTrilhas() const { return mostrarTrilha; }
    void LigarTrilhas(bool ligar);
    void AjustarTrilhas(float diaInicial);
    void AtualizarTrilhas();

    void Parar() { SetRunning(false); }
    void Rodar() { SetRunning(true); }
    void Show() { SetRunning(true); }
    void Hide() { SetRunning(true); }
    void Edit() { SetRunning(false); }
    void Draw() { SetRunning(false); }
    void Erase() { SetRunning(false); }
    void Write() { SetRunning(false); }

    void OnStart() override { Init(); }

private:
    void Assemble(Planeta& planet);
    void SetRunning(bool running);

    float firstDay = 0;
    bool orbitsAtFirst = true;
};
