/*
 * Samples a function across the reach of a plane and shows the curve on a stock of reusable line
 * renderers. Each late update builds a text from the settings, the function and the plane, and
 * redraws when it differs from the last one or the sample count has moved enough. A redraw sends
 * the samples through CurvePieces, hands the pieces to renderers and listeners, then corrects the
 * sample count for the next time.
 */
#include "simulations/math/function_graph/curve_drawer.h"

#include <algorithm>
#include <cmath>

#include "simulations/math/function_graph/curve_pieces.h"

REGISTER_COMPONENT(Fnc_GeradorDeLinhas, FIELD(materialLinha), FIELD(largura), FIELD(tamanhoDaColecao), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_DesenhadorDeFuncao, FIELD(resolucaoAlvo), FIELD(resolucaoDinamica), FIELD(resolucaoMinima), FIELD(resolucaoMaxima),
                   FIELD(variacaoMinima), FIELD(dominioMin), FIELD(dominioMax), FIELD(imagemMin), FIELD(imagemMax), FIELD(alcance),
                   FIELD(larguraLinha), FIELD(puloMinimo), FIELD(puloMaximo), FIELD(materialLinha), FIELD(plano), FIELD(funcaoAlvo),
                   FIELD(funcaoProfundidade), FIELD(profundidadeMaxima), FIELD(modProf), FIELD(simplificarRetas), FIELD(forcarAtualizacao),
                   FIELD(ouvirPontos), ORDER(80), OPEN_TO_CONTENT);

// ---- the lines ----

void Fnc_GeradorDeLinhas::Inicializar() {
    // Counting from the present size makes a second call add only what is missing.
    for (int i = int(colecaoDeLinhas.size()); i < tamanhoDaColecao; ++i) {
        SceneObject* line = SceneObject::Create(Concat("Linha_", i < 10 ? "0" : "", i), object);
        line->layer = object->layer;
        auto* renderer = line->Add<LineRenderer>();
        renderer->SetSharedMaterial(materialLinha);
        renderer->SetWidth(largura);
        colecaoDeLinhas.push_back(renderer);
    }
}

void Fnc_GeradorDeLinhas::DesenharLinhas(const CurveDrawing& listas) {
    auto next = colecaoDeLinhas.begin();
    for (const Polyline& lista : listas) {
        if (lista.size() < 2) continue;
        // More pieces than renderers: the rest is dropped, and no renderer is left to clear.
        if (next == colecaoDeLinhas.end()) return;
        if (*next) (*next)->SetPoints(lista);
        ++next;
    }
    // Renderers that this drawing doesn't need are emptied, or pieces of a longer one before it
    // would stay visible.
    for (; next != colecaoDeLinhas.end(); ++next) {
        if (*next) (*next)->SetPointCount(0);
    }
}

// ---- when to draw ----

void Fnc_DesenhadorDeFuncao::OnStart() {
    if (!materialLinha) LogWarning("There is no material for the line on ", object->Name());
    if (!funcaoAlvo) funcaoAlvo = Get<Fnc_Funcao>();
    resolucaoEfetiva = resolucaoAlvo;
    linhas = Add<Fnc_GeradorDeLinhas>();
    // These have to be set before the generator starts, since it reads them while making its
    // renderers.
    linhas->largura = larguraLinha;
    linhas->materialLinha = materialLinha;
}

std::string Fnc_DesenhadorDeFuncao::CodigoDeModificacao() const { return ChangeCode(resolucaoAlvo, resolucaoDinamica, dominioMax, dominioMin); }

bool Fnc_DesenhadorDeFuncao::ReajustarResolucao() const {
    const float next = float(resolucaoEfetiva), last = float(ultimaResolucaoEfetiva);
    // Small differences are let be, or the corrections could keep causing drawings: 480 after 500
    // changes nothing, 400 after 500 asks for another.
    return std::min(next, last) < 0.95f * std::max(next, last);
}

void Fnc_DesenhadorDeFuncao::OnLateUpdate() {
    if (std::exchange(inicializando, false) || !funcaoAlvo || !plano) return;  // the lines begin a frame later
    const std::string code = ChangeCode(CodigoDeModificacao(), funcaoAlvo->CodigoDeModificacao(), plano->CodigoDeModificacao());
    // A function that is switched off gets past this line, so that AtualizarGrafico can clear its
    // curve.
    if (code == ultimoCodigo && funcaoAlvo->ativa && !forcarAtualizacao && !ReajustarResolucao()) return;
    ultimoCodigo = code;
    AtualizarGrafico();
}

void Fnc_DesenhadorDeFuncao::DesenharLinhas(const CurveDrawing& pontos) {
    if (linhas) linhas->DesenharLinhas(pontos);
}

bool Fnc_DesenhadorDeFuncao::AtualizarGrafico() {
    if (!funcaoAlvo || !plano || !funcaoAlvo->ativa) {
        DesenharLinhas({});
        return false;
    }
    int drawn = 0;
    const CurveDrawing drawing = Sample(drawn);
    DesenharLinhas(drawing);
    // The list is copied so that a listener may change ouvirPontos while the loop runs.
    for (const auto& listener : std::vector(ouvirPontos)) {
        if (listener) listener->SendMessage("PontosDaFuncao", drawing);
    }
    AdaptResolution(drawn);
    return true;
}

void Fnc_DesenhadorDeFuncao::AdaptResolution(int drawn) {
    ultimaResolucaoEfetiva = resolucaoEfetiva;
    if (!resolucaoDinamica) return;
    // With 500 wanted and 250 of 500 samples seen the factor is 2, so the next drawing takes 1000.
    // With none seen it is 0, and the count falls to resolucaoMinima.
    const double factor = drawn ? double(resolucaoAlvo) / drawn : 0;
    if (std::abs(1 - factor) <= variacaoMinima) return;
    resolucaoEfetiva = drawn ? int(std::min(factor * resolucaoEfetiva, double(resolucaoMaxima))) : 0;
    resolucaoEfetiva = std::max(resolucaoEfetiva, resolucaoMinima);
}

// ---- the curve ----

CurveDrawing Fnc_DesenhadorDeFuncao::Sample(int& drawn) const {
    const float reach = alcance / plano->ampliacao.x;
    const bool isPart = dominioMin < dominioMax;
    const float start = isPart ? std::max(-reach, dominioMin) : -reach, end = isPart ? std::min(reach, dominioMax) : reach;
    // A domain of 8 to 10 with a reach of 5 gives start 8 and end 5, so there is nothing to draw.
    if (!(start <= end)) return {};

    CurvePieces pieces(*this);
    const int count = std::min(resolucaoEfetiva, resolucaoMaxima + 1);
    // One less than the count, so that the last sample falls on the end: 5 samples from 0 to 8 are
    // 2 apart.
    const float step = (end - start) / float(std::max(resolucaoEfetiva - 1, 1));
    for (int i = 0; i < count; ++i) pieces.Add(CalcularPonto(start + step * float(i)));
    drawn = pieces.SeenPoints();
    return pieces.Take();
}

PontoFuncao Fnc_DesenhadorDeFuncao::CalcularPonto(float x, Fnc_Funcao* funcao) const {
    PontoFuncao point{x, 0, false};
    point.valido = funcao && funcao->PegarValor(x, point.valorY);
    // A value beyond the limits counts as a hole, so the curve is cut there as at a gap.
    if (imagemMin < imagemMax && (point.valorY > imagemMax || point.valorY < imagemMin)) point.valido = false;
    return point;
}

bool Fnc_DesenhadorDeFuncao::Continuo(float comeco, float fim) const {
    PontoFuncao meio;
    return Continuo(comeco, fim, meio);
}

// Half-way a steep curve is between its ends, one with a pole far from them.
bool Fnc_DesenhadorDeFuncao::Continuo(float comeco, float fim, PontoFuncao& meio) const {
    const PontoFuncao a = CalcularPonto(comeco), b = CalcularPonto(fim);
    if (!a.valido || !b.valido) return false;
    const PontoFuncao middle = CalcularPonto((comeco + fim) / 2);
    if (!middle.valido) return false;
    meio = middle;
    // From -1 to 2, 1/x has -1 and 0.5 at the ends but 2 at the middle 0.5, which is above both,
    // so it counts as broken.
    return std::min(a.valorY, b.valorY) <= meio.valorY && meio.valorY <= std::max(a.valorY, b.valorY);
}

void Fnc_DesenhadorDeFuncao::LimitesDeDescontinuidade(float comeco, float fim, int iteracoes, PontoFuncao& inferior, PontoFuncao& superior) const {
    inferior.valorX = comeco;
    superior.valorX = fim;
    float holeBegin = fim, holeEnd = comeco;  // once a place without a value is found, both sides come as near to it as they can
    const auto approach = [this](PontoFuncao& side, float& hole) {
        const PontoFuncao nearer = CalcularPonto((side.valorX + hole) / 2);
        if (nearer.valido && Continuo(side.valorX, nearer.valorX)) {
            side = nearer;
        } else {
            hole = nearer.valorX;
        }
    };
    for (; iteracoes > 0; --iteracoes) {
        // For the root of 1 - x from 0 to 4, the middle 2 has no value and becomes the hole. Then
        // inferior moves to 1, and holeBegin comes down to 1.5, 1.25 and on towards 1.
        if (holeBegin <= holeEnd) {
            approach(inferior, holeBegin);
            approach(superior, holeEnd);
            continue;
        }
        const PontoFuncao middle = CalcularPonto((inferior.valorX + superior.valorX) / 2);
        // If the left half is unbroken the gap lies to its right and inferior moves up; otherwise
        // superior comes down.
        if (middle.valido) {
            (Continuo(inferior.valorX, middle.valorX) ? inferior : superior) = middle;
        } else {
            holeBegin = holeEnd = middle.valorX;
        }
    }
}

float Fnc_DesenhadorDeFuncao::CalcularProfundidade(float x) const {
    const PontoFuncao point = CalcularPonto(x, funcaoProfundidade);
    if (!point.valido) return 0;
    const float most = profundidadeMaxima / plano->ampliacao.z;
    // At zoom 1 with the default numbers, value 0 lies at depth 1 and value 5 at depth 2, the far
    // end.
    return Clamp(most / 2 + point.valorY / modProf, 0, most);
}
