#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/camera.h"

// Objects of an axis for one range of zooms.
struct ListaEscalas {
    std::vector<Ref<SceneObject>> aAtivar;   // seen while the zoom is in this range
    std::vector<Ref<SceneObject>> aEscalar;  // as wide as the zoom says
    float escalaMaxima = 1;

    void GuardarTamanhos();
    void DefinirTamanho(float escala);
    void Ativar(bool ativar);

    std::map<Ref<SceneObject>, float> tamanhosOriginais;
};

// Shows the marks of an axis that suit the zoom: the first set that reaches so far.
class Fnc_EixoPlano : public Component {
public:
    std::vector<ListaEscalas> objetosEEscalas;
    float ultimaEscala = 0;

    void VerificarEscala(float escala);

    void OnCreate() override;  // before the plane's first frame
};

// The coordinates of a graph: where points of functions lie in the scene, at any zoom. Its object stands at the world's
// origin, unturned, since what is dragged on it is read back from world positions.
class Fnc_Plano : public Component {
public:
    float escala = 10;  // of the functions' units in one of its own, at zoom 1
    Vec3 ampliacao{1};
    float expGeral = 3;  // the bar goes slowly through small zooms
    float geralMinimo = 0.2f, geralMaximo = 5;
    float ampliacaoGeralInicial = 0.8f;  // where the zoom bar begins
    Ref<Fnc_EixoPlano> eixoX, eixoY, eixoZ;
    float _infinito = 5000;  // no point lies farther right, up or back
    float _limites = 5;      // half of what is seen of it
    std::string mensagemDeAtualizacao = "Atualizar";  // to objects that a new zoom has moved
    bool addZoomListener = true;

    Vec3 PontoPlano(Vec3 ponto) const;
    Vec3 PontoPlano(float x, float y, float z) const { return PontoPlano(Vec3(x, y, z)); }
    Vec3 PlanoPonto(Vec3 ponto) const { return ponto / ampliacao * escala; }
    bool PontoContidoNaTela(Vec3 ponto) const;
    std::string CodigoDeModificacao() const;

    // ---- objects that stand at coordinates of functions ----
    void AdicionarPonto(SceneObject* objeto, Vec3 coordenadas = Vec3(0));
    void AtualizarPosicao(SceneObject* objeto, bool enviarMensagem);
    void AtualizarPosicao(SceneObject* objeto, Vec3 coordenadas, bool enviarMensagem);
    void AtualizarTodasPosicoes(bool enviarMensagem = false);

    // ---- zoom ----
    void AmpliacaoGeralProp(float prop);  // from 0 to 1
    void AmpliacaoGeral(float valor);
    float PropParaAmpl(float prop) const;

    void OnStart() override;
    void OnEnable() override;
    void OnUpdate() override { VerificarAmpliacao(); }
    void OnDisable() override;

private:
    void VerificarAmpliacao();
    void ListenToZoomBar();
    Routine SetZoomBar(float prop);

    std::map<Ref<SceneObject>, Vec3> pontos;
    Vec3 ultimaApliacao{-1};
    std::optional<float> notesZoom;  // that it has given to the learner's drawings
};

// Gives a camera parallel rays, or takes them from it.
class Fnc_AjustarCamera : public Component {
public:
    Ref<Camera> cameraAlvo;
    bool ortogonal = false;

    void OnEnable() override;
};
