#pragma once
#include "engine/render/line_renderer.h"
#include "simulations/math/function_graph/function.h"
#include "simulations/math/function_graph/graph_plane.h"

using Polyline = std::vector<Vec3>;       // points in the world
using CurveDrawing = std::vector<Polyline>;

// Lines kept for whatever is drawn next. What is beyond their number isn't seen.
class Fnc_GeradorDeLinhas : public Component {
public:
    std::shared_ptr<Material> materialLinha;
    float largura = 0.01f;
    int tamanhoDaColecao = 100;
    std::vector<Ref<LineRenderer>> colecaoDeLinhas;

    void Inicializar();
    void DesenharLinhas(const CurveDrawing& listas);

    void OnStart() override { Inicializar(); }
};

// One sample of a function.
struct PontoFuncao {
    float valorX = 0, valorY = 0;
    bool valido = true;
};

// Draws a function on a plane: anew when something has changed, with as many samples as its curve needs, and with a gap
// where the function jumps or has no values.
class Fnc_DesenhadorDeFuncao : public Component {
public:
    int resolucaoAlvo = 500;  // points to be seen
    bool resolucaoDinamica = true;
    int resolucaoMinima = 20, resolucaoMaxima = 20000;
    float variacaoMinima = 0.05f;
    float dominioMin = 0, dominioMax = 0;  // only between them, unless they are equal
    float imagemMin = 0, imagemMax = 0;    // the same for its values
    float alcance = 25;                    // how far to both sides, at zoom 1
    float larguraLinha = 0.01f;
    float puloMinimo = 0.01f;              // bends below it are left out of straight lines
    float puloMaximo = 10;                 // between two samples; more may be a gap
    std::shared_ptr<Material> materialLinha;
    Ref<Fnc_Plano> plano;
    Ref<Fnc_Funcao> funcaoAlvo;  // none: the one beside it
    Ref<Fnc_Funcao> funcaoProfundidade;
    float profundidadeMaxima = 2, modProf = 5;
    bool simplificarRetas = false;
    bool forcarAtualizacao = false;            // in each frame
    std::vector<Ref<SceneObject>> ouvirPontos;  // hear "PontosDaFuncao" with each drawing

    int resolucaoEfetiva = 0, ultimaResolucaoEfetiva = 0;  // samples of the next drawing and of the last one

    std::string CodigoDeModificacao() const;
    bool ReajustarResolucao() const;
    bool AtualizarGrafico();  // now; false where the function is switched off
    void DesenharLinhas(const CurveDrawing& pontos);

    PontoFuncao CalcularPonto(float x) const { return CalcularPonto(x, funcaoAlvo); }
    PontoFuncao CalcularPonto(float x, Fnc_Funcao* funcao) const;
    float CalcularValor(float x) const { return funcaoAlvo ? funcaoAlvo->Calcular(x).number : x; }
    float CalcularProfundidade(float x) const;
    bool Continuo(float comeco, float fim) const;
    bool Continuo(float comeco, float fim, PontoFuncao& meio) const;
    void LimitesDeDescontinuidade(float comeco, float fim, int iteracoes, PontoFuncao& inferior, PontoFuncao& superior) const;
    bool FormaLinha(Vec3 ponto1, Vec3 ponto2, Vec3 ponto3) const { return Distance(ponto2, (ponto1 + ponto3) * 0.5f) <= puloMinimo; }

    void OnStart() override;
    void OnLateUpdate() override;

private:
    CurveDrawing Sample(int& drawn) const;
    void AdaptResolution(int drawn);

    Ref<Fnc_GeradorDeLinhas> linhas;
    std::string ultimoCodigo;
    bool inicializando = true;
};
