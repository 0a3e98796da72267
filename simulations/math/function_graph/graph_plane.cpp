/*
 * Converts function coordinates into scene positions and keeps registered objects, axis marks and
 * the learner's drawings in step with the zoom. A zoom request only stores a new ampliacao; the
 * next update compares it with the last one applied, then moves the objects and lets the axes
 * choose their marks. The map of objects holds function coordinates, not positions, so any zoom
 * can be applied from scratch.
 */
#include "simulations/math/function_graph/graph_plane.h"

#include <cmath>

#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "simulations/math/function_graph/function.h"

REGISTER_RECORD(ListaEscalas, FIELD(aAtivar), FIELD(aEscalar), FIELD(escalaMaxima));
REGISTER_COMPONENT(Fnc_EixoPlano, FIELD(objetosEEscalas), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_Plano, FIELD(escala), FIELD(ampliacao), FIELD(expGeral), FIELD(geralMinimo), FIELD(geralMaximo),
                   FIELD(ampliacaoGeralInicial), FIELD(eixoX), FIELD(eixoY), FIELD(eixoZ), FIELD(_infinito), FIELD(_limites),
                   METHOD_NAME(mensagemDeAtualizacao), FIELD(addZoomListener), METHOD(AmpliacaoGeralProp), METHOD(AmpliacaoGeral),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(Fnc_AjustarCamera, FIELD(cameraAlvo), FIELD(ortogonal), OPEN_TO_CONTENT);

// ---- places ----

Vec3 Fnc_Plano::PontoPlano(Vec3 ponto) const { return glm::min(transform->ToWorld(ponto * ampliacao / escala), Vec3(_infinito)); }

bool Fnc_Plano::PontoContidoNaTela(Vec3 ponto) const { return std::abs(ponto.x) <= _limites && std::abs(ponto.y) <= _limites; }

// Two equal texts mean the same scale and zoom. The plane's transform and _infinito do not enter
// into it.
std::string Fnc_Plano::CodigoDeModificacao() const { return ChangeCode(escala, ampliacao.x, ampliacao.y, ampliacao.z); }

void Fnc_Plano::AdicionarPonto(SceneObject* objeto, Vec3 coordenadas) {
    // An object that is registered already keeps its coordinates and its position;
    // AtualizarPosicao is the way to change them.
    if (objeto && pontos.try_emplace(objeto, coordenadas).second) objeto->transform->SetPosition(PontoPlano(coordenadas));
}

void Fnc_Plano::AtualizarPosicao(SceneObject* objeto, bool enviarMensagem) {
    // The lookup adds an object that was not registered yet.
    if (objeto) AtualizarPosicao(objeto, pontos[objeto], enviarMensagem);
}

void Fnc_Plano::AtualizarPosicao(SceneObject* objeto, Vec3 coordenadas, bool enviarMensagem) {
    if (!objeto) return;
    pontos[objeto] = coordenadas;
    objeto->transform->SetPosition(PontoPlano(coordenadas));
    // Sent after the move, so the receiver finds its new position. An empty name turns the message
    // off.
    if (enviarMensagem && !mensagemDeAtualizacao.empty()) objeto->SendMessage(mensagemDeAtualizacao);
}

void Fnc_Plano::AtualizarTodasPosicoes(bool enviarMensagem) {
    const auto todos = pontos;  // whoever hears of it may add others
    // Coordinates are looked up again in the live map, not taken from the copy. What a listener
    // has changed during the loop is therefore not overwritten with old values.
    for (const auto& [objeto, coordenadas] : todos) AtualizarPosicao(objeto, enviarMensagem);
}

// ---- zoom ----

void Fnc_Plano::AmpliacaoGeralProp(float prop) { AmpliacaoGeral(geralMinimo + Clamp01(prop) * (geralMaximo - geralMinimo)); }

// Takes a zoom between geralMinimo and geralMaximo, not a share, and bends it so that both ends
// stay put. With the defaults a bar at 0.8 gives 0.2 + 0.8 * 4.8 = 4.04, and its cube, 65.94,
// leads to about 2.73.
float Fnc_Plano::PropParaAmpl(float prop) const {
    if (expGeral == 1 || expGeral <= 0) return prop;
    const float low = std::pow(geralMinimo, expGeral), high = std::pow(geralMaximo, expGeral);
    return geralMinimo + (geralMaximo - geralMinimo) * (std::pow(prop, expGeral) - low) / (high - low);
}

void Fnc_Plano::AmpliacaoGeral(float valor) {
    valor = PropParaAmpl(valor);
    // Equal limits make PropParaAmpl divide 0 by 0; the NaN stops here and the former zoom stays.
    if (!IsFinite(valor)) return;
    AnnotationManagerMk2::Instance()->SetZoom(valor);
    notesZoom = valor;
    ampliacao = Vec3(valor);
}

void Fnc_Plano::VerificarAmpliacao() {
    if (Near(ampliacao, ultimaApliacao)) return;
    // Stored before the messages go out, so a zoom that a listener sets meanwhile is noticed in
    // the next update. The initial -1 makes the first update place everything for the usual
    // positive zooms.
    ultimaApliacao = ampliacao;
    AtualizarTodasPosicoes(true);
    if (eixoX) eixoX->VerificarEscala(ampliacao.x);
    if (eixoY) eixoY->VerificarEscala(ampliacao.y);
    if (eixoZ) eixoZ->VerificarEscala(ampliacao.z);
}

void Fnc_Plano::OnStart() {
    if (!addZoomListener) return;
    ListenToZoomBar();
    StartRoutine(SetZoomBar(ampliacaoGeralInicial));
}

void Fnc_Plano::ListenToZoomBar() { InterfaceInitializer::Instance()->AddZoomListener({this, &Fnc_Plano::AmpliacaoGeralProp}); }

Routine Fnc_Plano::SetZoomBar(float prop) {
    co_await NextFrame();
    InterfaceInitializer::Instance()->SetZoom(prop, true);
}

static void ScaleNotes(float zoom) {
    if (auto* notes = AnnotationManagerMk2::Existing()) notes->SetZoom(zoom);
}

// The bar is seen as long as somebody listens to it, and what the learner draws elsewhere has its own size.
void Fnc_Plano::OnEnable() {
    // On the first enabling OnStart is still to come and adds the listener itself; this line
    // serves later enablings.
    if (HasStarted() && addZoomListener) ListenToZoomBar();
    if (notesZoom) ScaleNotes(*notesZoom);
}

void Fnc_Plano::OnDisable() {
    // A plane that has set no zoom leaves the drawings as they are.
    if (notesZoom) ScaleNotes(1);
    if (InterfaceInitializer::HasInstance()) InterfaceInitializer::Instance()->RemoveZoomListener({this, &Fnc_Plano::AmpliacaoGeralProp});
}

// ---- marks of an axis ----

void ListaEscalas::GuardarTamanhos() {
    for (const auto& objeto : aEscalar) {
        // Has to run before the first DefinirTamanho, which otherwise takes the original width as
        // 1.
        if (objeto) tamanhosOriginais[objeto] = objeto->transform->LocalScale().x;
    }
}

void ListaEscalas::DefinirTamanho(float escala) {
    for (const auto& objeto : aEscalar) {
        if (!objeto) continue;
        const auto original = tamanhosOriginais.find(objeto);
        Vec3 size = objeto->transform->LocalScale();
        // Multiplies the stored width, not the present one, so repeated zooms do not pile up: a
        // width of 3 becomes 3.6 at zoom 1.2 and 6 at zoom 2.
        size.x = (original == tamanhosOriginais.end() ? 1 : original->second) * escala;
        objeto->transform->SetLocalScale(size);
    }
}

void ListaEscalas::Ativar(bool ativar) {
    for (const auto& objeto : aAtivar) {
        if (objeto) objeto->SetActive(ativar);
    }
}

void Fnc_EixoPlano::OnCreate() {
    for (ListaEscalas& lista : objetosEEscalas) lista.GuardarTamanhos();
}

void Fnc_EixoPlano::VerificarEscala(float escala) {
    // The same zoom again changes nothing. As ultimaEscala begins at 0, a first call with 0 does
    // nothing either.
    if (escala == std::exchange(ultimaEscala, escala)) return;
    bool isShown = false;
    for (ListaEscalas& lista : objetosEEscalas) {
        // The first list that reaches the zoom wins, so the lists must be in rising order of
        // escalaMaxima. With limits 1, 2 and 4, a zoom of 1.2 shows the second and a zoom of 5
        // shows none.
        const bool fits = !isShown && lista.escalaMaxima >= escala;
        if (fits) lista.DefinirTamanho(escala);
        lista.Ativar(fits);
        isShown |= fits;
    }
}

// ---- the camera ----

void Fnc_AjustarCamera::OnEnable() {
    // Applied on enabling, so a later change of ortogonal waits for the next one.
    if (cameraAlvo) cameraAlvo->orthographic = ortogonal;
}
