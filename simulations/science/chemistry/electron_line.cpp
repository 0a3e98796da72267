/*
 * Keeps the electrons of a shell in rows linked one after another, and moves them between these
 * rows and a pool. Adding looks for the first row with room and removing takes from the last
 * filled one, so calls on the first row keep the shell filled from the front. Counting, resetting
 * and showing errors walk the same chain, from the row they are called on. After a move the pool
 * checks the answer.
 */
#include "simulations/science/chemistry/electron_line.h"

#include <algorithm>
#include <numeric>

#include "engine/physics/collider.h"
#include "simulations/science/chemistry/electron_pool.h"

REGISTER_COMPONENT(LineInterface, FIELD(blinker), METHOD(Blink), METHOD(EnableInterface), METHOD(DisableInterface), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ElectroLine, FIELD(targetTransform), FIELD(nextLine), FIELD(plusButton), FIELD(minusButton), OVERLOAD(AddElec),
                   OVERLOAD(AddElec, ColorFade*), METHOD(RemoveElec), METHOD(Reset), METHOD(ShowError), METHOD(EnableInterface),
                   METHOD(DisableInterface), ORDER(-5), OPEN_TO_CONTENT);  // the pool counts its rows at the start

Vec3 ElectronGrid::Place(const Transform& square, int n) const {
    const float width = 1 / float(std::max(columns, 1)), height = 1 / float(std::max(rows, 1));
    const int column = n % std::max(columns, 1), row = n / std::max(columns, 1);
    // Cell 5 of 4 columns and 2 rows is column 1, row 1: x is 0.5 - 0.25 * 1.5 = 0.125 and y is
    // 0.5 - 0.5 * 1.5 = -0.25.
    return square.ToWorld({0.5f - width * (float(column) + 0.5f), 0.5f - height * (float(row) + 0.5f), 0});
}

void DestroyElectrons(std::vector<Ref<ColorFade>>& electrons) {
    for (const auto& electron : std::exchange(electrons, {})) {
        if (electron) electron->object->Destroy();
    }
}

// ---- a button ----

void LineInterface::OnCreate() {
    if (!blinker) blinker = Get<ColorFade>();
}

void LineInterface::Blink() {
    if (blinker) blinker->Play();
}

void LineInterface::SwitchCollider(bool on) {
    if (auto* collider = Get<Collider>()) collider->SetEnabled(on);
}

// ---- a row ----

void ElectroLine::OnStart() {
    if (!targetTransform) targetTransform = transform;
    const auto* cells = targetTransform->Get<Renderer>();
    const auto material = cells ? cells->SharedMaterial() : nullptr;
    if (!material) return Destroy();
    const Vec2 repeats = material->GetTextureScale();
    sx = int(repeats.x);
    sy = int(repeats.y);
    if (sx <= 0 || sy <= 0) return Destroy();
    // Until this is set the limit is 0, so the row counts as full and the search for room passes
    // it by.
    maxElec = sx * sy;
}

std::vector<ElectroLine*> ElectroLine::Chain() const {
    std::vector<ElectroLine*> chain;
    // A row that is already in the list ends the walk, so rows linked in a ring don't keep it
    // running for ever.
    for (auto* row = const_cast<ElectroLine*>(this); row && std::ranges::find(chain, row) == chain.end(); row = row->nextLine) {
        chain.push_back(row);
    }
    return chain;
}

void ElectroLine::AddElec() {
    for (ElectroLine* row : Chain()) {
        // The pool is asked only once a row with room is found, so a full shell takes nothing out
        // of it.
        if (int(row->elecs.size()) < row->maxElec) return pool ? row->AddElec(pool->GetElec()) : void();
    }
}

void ElectroLine::AddElec(ColorFade* token) {
    if (!token) return;
    if (plusButton) plusButton->Blink();
    // The size before the push is the index of the next free cell.
    token->transform->SetPosition(GetElecPos(int(elecs.size())));
    elecs.push_back(token);
    if (pool) pool->CheckAnswer();
}

void ElectroLine::RemoveElec() {
    if (Empty()) return;
    ElectroLine* last = this;
    for (ElectroLine* row : Chain()) {
        if (row->Empty()) break;
        last = row;
    }
    if (last->minusButton) last->minusButton->Blink();
    ColorFade* electron = last->elecs.back();
    last->elecs.pop_back();
    if (!pool) return;
    // The electron goes back before the check, which also asks whether the pool is empty.
    pool->AddElec(electron);
    pool->CheckAnswer();
}

int ElectroLine::ElecCount() const {
    const auto chain = Chain();
    return std::accumulate(chain.begin(), chain.end(), 0, [](int sum, const ElectroLine* row) { return sum + int(row->elecs.size()); });
}

bool ElectroLine::Full() const {
    return std::ranges::all_of(Chain(), [](const ElectroLine* row) { return int(row->elecs.size()) >= row->maxElec; });
}

void ElectroLine::SetPool(ElectroPool* to) {
    for (ElectroLine* row : Chain()) row->pool = to;
}

void ElectroLine::Reset() {
    for (ElectroLine* row : Chain()) DestroyElectrons(row->elecs);
}

void ElectroLine::ShowError() {
    for (ElectroLine* row : Chain()) {
        for (const auto& electron : row->elecs) {
            if (electron) electron->Play();
        }
    }
}

void ElectroLine::EnableInterface() {
    // Only the buttons of this row are reached, not those of the rows after it.
    if (plusButton) plusButton->EnableInterface();
    if (minusButton) minusButton->EnableInterface();
}

void ElectroLine::DisableInterface() {
    if (plusButton) plusButton->DisableInterface();
    if (minusButton) minusButton->DisableInterface();
}

Vec3 ElectroLine::GetElecPos(int n) const { return ElectronGrid{sx, sy}.Place(*targetTransform, n); }
