#pragma once
#include "engine/render/line_renderer.h"
#include "simulations/math/function_graph/graph_plane.h"

// Writes numbers with copies of digits that stand in the scene.
class Fnc_CriadorDeNumerais : public Component {
public:
    Ref<SceneObject> modelo0, modelo1, modelo2, modelo3, modelo4, modelo5, modelo6, modelo7, modelo8, modelo9;
    Ref<SceneObject> modeloMenos, modeloVirgula;

    SceneObject* GerarNumerais(const std::string& numero);  // ends at its object's place
    SceneObject* CriarCaracter(char caracter);              // none for what it has no model of
};

// Builds one axis of a graph along its own x axis: marks, numbers at the long ones, and the lines of a grid across it.
class Fnc_ConstrutorDeGradacao : public Component {
public:
    float largura = 0.05f;
    float comprimentoP = 0.5f, comprimentoG = 0.7f;  // of short and long marks; the latter is the grid's, too
    float tamanho = 10;                              // the length for all marks of one side
    float escala = 1;                                // from mark to mark
    float totalDeMarcadores = 20;                    // on each side
    float marcadoresNumeradosACada = 5;
    std::shared_ptr<Material> materialLinha, materialGrade;
    Ref<SceneObject> ancoraNumeros;  // has the numbers below it
    bool numerosEmCima = false;
    bool desenharGrade = true;
    Ref<Fnc_Plano> plano;
    Ref<Fnc_CriadorDeNumerais> numerais;

    std::vector<Vec3> pontosEixo, pontosGrade;  // in its own coordinates
    Ref<LineRenderer> eixo, grade;
    int contadorGrade = 0;

    void CriaPontos();
    void MarcadorEscala(bool longo, float indice);
    void DesenharGrade() { Desenhar(grade, pontosGrade); }
    void DesenharEixos() { Desenhar(eixo, pontosEixo); }

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    LineRenderer* MakeLine(const char* name, const std::shared_ptr<Material>& material);
    void AddNumber(SceneObject* mark, float number);
    void Desenhar(LineRenderer* line, const std::vector<Vec3>& points) const;
};
