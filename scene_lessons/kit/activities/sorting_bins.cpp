/*
 * Sorts dragged things into bins and shows the result by a colour and the bins' labels. A press
 * takes the token out of its bin, and a drop offers it to its bins in order, the first that
 * contains it keeping it. Each bin asked also tells the scoreboard to check, which it does once in
 * its next update. The sorting is right when no token is outside and no bin mixes types; two bins
 * may hold the same type.
 */
#include "scene_lessons/kit/activities/sorting_bins.h"

#include <algorithm>

#include "engine/physics/collider.h"

REGISTER_COMPONENT(SeparadorToken, FIELD(separadores), FIELD(type), METHOD(WasClicked), METHOD(DragEnd), METHOD(SingleClick),
                   METHOD(Reset), OPEN_TO_CONTENT);
REGISTER_RECORD(Separador::GOName, FIELD(name), FIELD(go));
REGISTER_COMPONENT(Separador, FIELD(marcador), FIELD(nomes), METHOD(ShowName), METHOD(HideName), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MarcadorSeparador, FIELD(separadores), FIELD(tokens), FIELD(okColor), FIELD(wrongColor), FIELD(noneColor),
                   FIELD(targetRenderer), FIELD(toCheck), FIELD(onSolved), METHOD(SetCheck), METHOD(Reset), OPEN_TO_CONTENT);

// ---- a thing to be sorted ----

void SeparadorToken::WasClicked() {
    // Both sides of the link are cut, the bin's list and the token's own reference. The scoreboard
    // hears of it with the drop.
    if (currSep) currSep->RemoveToken(this);
    currSep = nullptr;
}

void SeparadorToken::DragEnd() {
    for (const auto& bin : std::vector(separadores)) {
        if (!bin || !bin->CheckToken(this)) continue;
        currSep = bin;
        return;
    }
    // No bin took it, so it returns to where it stood at the start.
    transform->SetPosition(startPos);
}

void SeparadorToken::Reset() {
    WasClicked();
    transform->SetPosition(startPos);
}

// ---- a bin ----

void Separador::AddToken(SeparadorToken* st) {
    // Compares by pointer, so a token dropped twice is listed once.
    if (std::ranges::find(objetos, st, &Ref<SeparadorToken>::Get) == objetos.end()) objetos.push_back(st);
}

void Separador::RemoveToken(SeparadorToken* st) {
    std::erase_if(objetos, [st](const auto& token) { return token.Get() == st; });
}

bool Separador::CheckToken(SeparadorToken* st) {
    // Asked for on a miss too, since the token may just have left a bin.
    if (marcador) marcador->SetCheck();
    auto* collider = Get<Collider>();
    // The token's position decides, not its size: one that overlaps the edge with its centre
    // outside is refused.
    if (!collider || !st || !collider->WorldBounds().Contains(st->transform->Position())) return false;
    AddToken(st);
    return true;
}

bool Separador::SameType() {
    std::erase_if(objetos, [](const auto& token) { return !token; });
    if (objetos.empty()) return true;
    // Kept for ShowName, which picks the label by it. Types a, a and b give false and clear it, so
    // no single type is claimed.
    currType = objetos[0]->type;
    const bool same = std::ranges::all_of(objetos, [&](const auto& token) { return token->type == currType; });
    if (!same) currType.clear();
    return same;
}

void Separador::ShowName() {
    for (const GOName& label : std::vector(nomes)) {
        if (label.go) label.go->SetActive(label.name == currType);
    }
}

void Separador::HideName() {
    for (const GOName& label : std::vector(nomes)) {
        if (label.go) label.go->SetActive(false);
    }
}

// ---- the scoreboard ----

void MarcadorSeparador::OnStart() {
    if (!targetRenderer) targetRenderer = Get<Renderer>();
}

void MarcadorSeparador::Reset() {
    for (const auto& token : std::vector(tokens)) {
        if (token) token->Reset();
    }
    // A token's Reset doesn't ask for a check itself.
    SetCheck();
}

void MarcadorSeparador::OnUpdate() {
    if (toCheck) Check();
}

void MarcadorSeparador::Check() {
    // Cleared first, so that a check asked for while onSolved runs is kept for the next update.
    toCheck = false;
    const auto outside = std::ranges::count_if(tokens, [](const auto& token) { return !token || !token->currSep; });
    // Of three tokens, three outside show none, and one outside shows wrong; at zero the bins
    // decide. A token that is gone counts as outside.
    if (outside == std::ssize(tokens)) return SetNone();
    const bool sorted = outside == 0 && std::ranges::all_of(separadores, [](const auto& bin) { return !bin || bin->SameType(); });
    sorted ? SetOk() : SetWrong();
}

void MarcadorSeparador::SetOk() {
    Show(okColor, &Separador::ShowName);
    onSolved();
}

void MarcadorSeparador::SetWrong() { Show(wrongColor, &Separador::HideName); }

void MarcadorSeparador::SetNone() { Show(noneColor, &Separador::HideName); }

void MarcadorSeparador::Show(Color color, void (Separador::*names)()) {
    if (Material* material = targetRenderer ? targetRenderer->OwnMaterial() : nullptr) material->SetColor(color);
    for (const auto& bin : std::vector(separadores)) {
        if (bin) (bin->*names)();
    }
}
