#pragma once
#include <memory>

#include "engine/render/line_renderer.h"
#include "simulations/science/solar_system/orbit.h"

// Draws a body's orbit, as a closed ring or as the path ahead.
class Solar_OrbitorDesenho : public Component {
public:
    Ref<Solar_Orbitor> orbitor;
    Ref<LineRenderer> lineRenderer;
    std::shared_ptr<Material> targetMaterial;
    float width = 0.01f, lastWidth = -1;
    float seenFrom = 0;        // from this distance it looks that wide, and from any other one as well; 0: it is that wide
    int resolution = 100;      // points of the line
    float dias = 100;          // the day of the one-day mode
    float diaInicial = 0;
    bool apenasUmDia = false;  // one line from the origin to where the body is on that day
    bool autoUpdate = true;
    bool staticOrbit = true;   // a moon's ring stands around its planet; else the path that both make together
    bool aberto = false;

    void Draw();

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void DrawOrbit();
    void KeepWidthOnScreen();

    std::vector<Vec3> points_;
};

// Opens the orbit line of its object, or of the nearest one above, while it is enabled.
class Solar_AbrirOrbita : public Component {
public:
    Ref<Solar_OrbitorDesenho> desenhador;

    void Ligar(bool sim);
    void AcharOrbitor();

    void OnEnable() override { Ligar(true); }
    void OnDisable() override { Ligar(false); }
};
