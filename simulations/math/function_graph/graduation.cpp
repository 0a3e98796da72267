/*
 * Builds one axis of a graph from marks, numbers and grid lines, and writes the numbers from
 * copied digit models. On creation the points of both lines are collected once in local
 * coordinates, while marks and number labels become scene objects. Each late update then turns the
 * stored points into world positions and hands them to the two line renderers. The labels live
 * under another parent and follow anchors at their marks.
 */
#include "simulations/math/function_graph/graduation.h"

#include <cmath>

#include "catalogue/bundles/shader_rebinding.h"
#include "scene_lessons/kit/messages/activation_switches.h"
#include "scene_lessons/kit/motion/follower.h"
#include "simulations/math/function_graph/rounding.h"

REGISTER_COMPONENT(Fnc_CriadorDeNumerais, FIELD(modelo0), FIELD(modelo1), FIELD(modelo2), FIELD(modelo3), FIELD(modelo4), FIELD(modelo5),
                   FIELD(modelo6), FIELD(modelo7), FIELD(modelo8), FIELD(modelo9), FIELD(modeloMenos), FIELD(modeloVirgula), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_ConstrutorDeGradacao, FIELD(largura), FIELD(comprimentoP), FIELD(comprimentoG), FIELD(tamanho), FIELD(escala),
                   FIELD(totalDeMarcadores), FIELD(marcadoresNumeradosACada), FIELD(materialLinha), FIELD(materialGrade),
                   FIELD(ancoraNumeros), FIELD(numerosEmCima), FIELD(desenharGrade), FIELD(plano), FIELD(numerais), ORDER(70), OPEN_TO_CONTENT);

// ---- numbers ----

static constexpr float kDigitStep = 0.03f;

// Works from the last character to the first, so the last one stands at x = 0 and the text grows
// to the left. "-0.7" puts 7 at 0, the point at -0.03, 0 at -0.06 and the minus at -0.09.
SceneObject* Fnc_CriadorDeNumerais::GerarNumerais(const std::string& numero) {
    SceneObject* label = SceneObject::Create(numero);
    float x = 0;
    for (auto letter = numero.rbegin(); letter != numero.rend(); ++letter) {
        SceneObject* digit = CriarCaracter(*letter);
        // A character without a model takes no step, so it leaves no gap in the number.
        if (!digit) continue;
        digit->SetParent(label);
        digit->transform->SetLocalPosition({x, 0, 0});
        x -= kDigitStep;
    }
    return label;
}

SceneObject* Fnc_CriadorDeNumerais::CriarCaracter(char caracter) {
    const Ref<SceneObject>* digits[] = {&modelo0, &modelo1, &modelo2, &modelo3, &modelo4, &modelo5, &modelo6, &modelo7, &modelo8, &modelo9};
    const SceneObject* model = nullptr;
    if (caracter == '-') model = modeloMenos;
    // The decimal sign has to arrive as a point; a comma in the text finds no model.
    if (caracter == '.') model = modeloVirgula;
    if (caracter >= '0' && caracter <= '9') model = *digits[caracter - '0'];
    if (!model) return nullptr;
    SceneObject* copy = model->Copy();
    // The models may be switched off in the scene, and the copy must be seen even then.
    copy->SetActive(true);
    return copy;
}

// ---- the axis ----

static void TakeEditionShader(const std::shared_ptr<Material>& material) {
    if (!material || !material->GetShader()) return;
    // The shader is replaced in the material itself, so whatever else shares that material changes
    // too. Without a shader of the same name the material keeps its own.
    if (auto shader = QuenarimMaterialShaderLibraryKeeper::GetShader(material->GetShader()->name)) material->SetShader(std::move(shader));
}

void Fnc_ConstrutorDeGradacao::OnCreate() {
    TakeEditionShader(materialLinha);
    TakeEditionShader(materialGrade);
    CriaPontos();
}

LineRenderer* Fnc_ConstrutorDeGradacao::MakeLine(const char* name, const std::shared_ptr<Material>& material) {
    SceneObject* holder = SceneObject::Create(name, object);
    holder->layer = object->layer;
    auto* line = holder->Add<LineRenderer>();
    line->SetSharedMaterial(material);
    line->SetWidth(largura);
    return line;
}

void Fnc_ConstrutorDeGradacao::CriaPontos() {
    grade = MakeLine("DesenhadorDeGrade", materialGrade);
    eixo = MakeLine("DesenhadorDeEixo", materialLinha);
    contadorGrade = 0;
    pontosGrade.clear();
    pontosEixo.clear();
    // Marks are made in pairs around the origin, which gets none: 20 marks a side make 40. With a
    // total below 1 the loop does not run, so the division by the total in MarcadorEscala is not
    // reached.
    for (int c = 1; float(c) <= totalDeMarcadores; ++c) {
        // With a step of 5 the marks 5, 10, 15 are long. A step of 0 makes fmod return NaN, which
        // equals nothing, so the marks are then short and have no numbers.
        const bool longo = std::fmod(float(c), marcadoresNumeradosACada) == 0;
        MarcadorEscala(longo, float(c) * escala);
        MarcadorEscala(longo, float(-c) * escala);
    }
    DesenharGrade();
}

void Fnc_ConstrutorDeGradacao::MarcadorEscala(bool longo, float indice) {
    SceneObject* mark = SceneObject::Create(Concat("Marcador_", contadorGrade), object);
    mark->layer = object->layer;
    // The mark's value is also its share of the length: with tamanho 10, 10 marks and escala 0.1,
    // the seventh has the value 0.7 and stands at 10 * 0.7 / 10 = 0.7.
    const Vec3 place(tamanho * indice / totalDeMarcadores, 0, 0);
    mark->transform->SetLocalPosition(place);
    if (longo) AddNumber(mark, indice);

    const float height = (longo ? comprimentoG : comprimentoP) / 100;
    // The stroke starts and ends on the axis, so the stretch to the next mark draws the axis
    // itself and one line is enough for everything.
    for (float h : {0.0f, 1.1f, 1.0f, -1.1f, -0.1f, 0.0f}) pontosEixo.push_back(place + Vec3(0, h * height, 0.001f));
    if (!desenharGrade) return;
    // Up and down by turns: each line of the grid ends where the next one begins.
    const float reach = contadorGrade++ % 2 == 0 ? -comprimentoG : comprimentoG;
    for (float h : {1.1f, 1.0f, -1.0f, -1.1f}) pontosGrade.push_back(place + Vec3(0, h * reach, 0.002f));
}

void Fnc_ConstrutorDeGradacao::AddNumber(SceneObject* mark, float number) {
    SceneObject* anchor = SceneObject::Create("AncoraNumero", mark);
    anchor->layer = object->layer;
    anchor->transform->SetLocalPosition({0, (numerosEmCima ? 0.025f : -0.025f) * comprimentoG, 0});
    if (!numerais) return;
    // Rounding to 4 decimals keeps float noise from c * escala out of the written number.
    SceneObject* label = numerais->GerarNumerais(FormatNumber(RoundTo(number, 4)));
    label->SetParent(ancoraNumeros);
    auto* follower = label->Add<Follower>();
    follower->target = anchor->transform;
    follower->instant = true;
    // The label is no child of the mark, so this link is what ties it to the anchor's active
    // state.
    anchor->Add<ActiveObjectLink>()->objects = {label};
}

void Fnc_ConstrutorDeGradacao::Desenhar(LineRenderer* line, const std::vector<Vec3>& points) const {
    if (!line) return;
    std::vector<Vec3> inWorld;
    inWorld.reserve(points.size());
    // The points are converted anew on every call, so the lines follow the axis when its object
    // moves, turns or is scaled.
    for (Vec3 point : points) inWorld.push_back(transform->ToWorld(point));
    line->SetPoints(inWorld);
}

void Fnc_ConstrutorDeGradacao::OnLateUpdate() {
    DesenharGrade();
    DesenharEixos();
}
