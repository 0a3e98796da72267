/*
 * Holds the electrons that aren't placed yet and judges the rows against the shells of the atom.
 * SetUp makes the electrons and works out how many belong to each shell; then the rows take
 * electrons out or give them back, and call CheckAnswer after a move. The answer is right only
 * when the lines have their numbers and the pool is empty.
 */
#include "simulations/science/chemistry/electron_pool.h"

REGISTER_COMPONENT(ElectroPool, FIELD(sampleElec), FIELD(spacing), FIELD(gridX), FIELD(gridY), FIELD(startPool), FIELD(lines),
                   FIELD(nextButton), FIELD(lockButton), FIELD(endListener), FIELD(blinkColor), FIELD(onChange), METHOD(SetUp), METHOD(Reset),
                   METHOD(ResetStart), METHOD(CheckAnswer), METHOD(CheckElec), METHOD(EnableInterface), METHOD(DisableInterface),
                   METHOD(RegistryTest), OPEN_TO_CONTENT);

void ElectroPool::OnStart() {
    if (!sampleElec) return Destroy();
    for (const auto& line : lines) {
        if (line) line->SetPool(this);
    }
    if (startPool > 0 && setUpId == 0) SetUp(startPool);
}

// ---- the atom ----

void ElectroPool::SetUp(int count) {
    // Asking for the atom that is already set up leaves the electrons where they are.
    if (count <= 0 || count == setUpId || !sampleElec) return;
    Reset();
    for (int i = 0; i < count; ++i) MakeElectron();
    setUpId = count;
    gabarito = CorrectLines(count);
    if (nextButton) nextButton->EnableClick();
    CheckAnswer();
}

void ElectroPool::MakeElectron() {
    SceneObject* electron = sampleElec->object->Copy(object->Parent());
    electron->transform->SetLocalScale(Vec3(1));
    electron->transform->SetLocalRotation(kNoRotation);
    electron->SetActive(true);
    auto* fade = electron->Add<ColorFade>();
    fade->timeout = 0.6f;
    fade->fromColor = blinkColor;
    fade->render = electron->GetBelow<Renderer>();
    if (fade->render && fade->render->SharedMaterial()) fade->toColor = fade->render->SharedMaterial()->GetColor();
    fade->inverted = true;
    AddElec(fade);
}

void ElectroPool::Reset() {
    for (const auto& line : lines) {
        if (line) line->Reset();
    }
    DestroyElectrons(elecs);
    setUpId = 0;
}

void ElectroPool::ResetStart() {
    // This clears setUpId too; otherwise SetUp would find the same count there and return at once.
    Reset();
    if (startPool > 0) SetUp(startPool);
}

ColorFade* ElectroPool::GetElec() {
    // Electrons leave from the end, so the cells still in use have no gap and the size stays the
    // index of the next free one. Empty references are dropped on the way.
    while (!elecs.empty()) {
        ColorFade* top = elecs.back();
        elecs.pop_back();
        if (top) return top;
    }
    return nullptr;
}

void ElectroPool::AddElec(ColorFade* token) {
    if (!token) return;
    token->transform->SetPosition(GetElecPos(int(elecs.size())));
    elecs.push_back(token);
}

Vec3 ElectroPool::GetElecPos(int n) const { return ElectronGrid{gridX, gridY}.Place(*transform, n); }

// ---- what is right ----

void ElectroPool::AddtoList(std::vector<int>& list, int index, int amount) {
    if (index >= int(list.size())) list.resize(index + 1);
    list[index] += amount;
}

// Sublevels fill up by n + l, and among equal ones by n: 1s, 2s, 2p, 3s, 3p, 4s, 3d ... Copper and some others do it a little
// differently in nature; the rule knows no exceptions.
std::vector<int> ElectroPool::CorrectLines(int amount) {
    std::vector<int> shells;
    for (int sum = 1; amount > 0; ++sum) {
        // With l = sum - n, starting at sum / 2 + 1 keeps l below n: for a sum of 5, n runs over
        // 3, 4, 5 and l over 2, 1, 0. Given 2, 6 and 10 places for l of 0, 1 and 2, 26 electrons
        // end as 2, 8, 14, 2.
        for (int n = sum / 2 + 1; amount > 0 && n <= sum; ++n) {
            const int taken = std::min(LayerAmount(sum - n), amount);
            if (taken > 0) AddtoList(shells, n - 1, taken);
            amount -= taken;
        }
    }
    return shells;
}

bool ElectroPool::CheckElec(bool showError) {
    bool result = true;
    for (size_t i = 0; i < lines.size(); ++i) {
        if (!lines[i]) continue;
        // A line beyond the shells of the atom has to be empty; its first row tells, as rows fill
        // from the front.
        const bool isRight = i < gabarito.size() ? lines[i]->ElecCount() == gabarito[i] : lines[i]->Empty();
        if (!isRight && showError) lines[i]->ShowError();
        result &= isRight;
    }
    // Electrons left in the pool are an error too, and blink along with the wrong rows.
    if (!showError || Empty()) return result && Empty();
    for (const auto& electron : elecs) {
        if (electron) electron->Play();
    }
    return false;
}

bool ElectroPool::CheckList() {
    const bool result = CheckElec(false);
    if (result && endListener) endListener->SendMessage("ElectroPoolEnd");
    return result;
}

void ElectroPool::CheckAnswer() {
    // Without lines nothing is judged, yet onChange is still called.
    if (!lines.empty()) {
        const bool isRight = CheckList();
        if (nextButton && lockButton) nextButton->SetClick(isRight);
        if (nextButton) nextButton->SetMaterial(isRight);
    }
    onChange();
}

// ---- controls ----

void ElectroPool::EnableInterface() {
    // This reaches the buttons of each line's first row only.
    for (const auto& line : lines) {
        if (line) line->EnableInterface();
    }
}

void ElectroPool::DisableInterface() {
    for (const auto& line : lines) {
        if (line) line->DisableInterface();
    }
}

void ElectroPool::RegistryTest(SceneObject* target) {
    if (nextButton) nextButton->clickTarget = target;
}
