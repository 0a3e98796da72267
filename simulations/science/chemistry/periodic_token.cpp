/*
 * Makes an object an element of the table: it reads its number and coloured part from names,
 * builds its own movers and reports clicks. A click goes through SingleClick and Put to the table,
 * which calls back Go, Return or the lift. Two movers share each trip: goMove carries a holder to
 * the slot, while upMove lifts the element on that holder. OnCreate has to finish before the
 * element can glide; without goMove it jumps.
 */
#include "simulations/science/chemistry/periodic_token.h"

#include "engine/core/text.h"
#include "engine/platform/device.h"
#include "scene_lessons/camera_input/pointer/drag_by_collider.h"
#include "simulations/science/chemistry/element_drag.h"
#include "simulations/science/chemistry/periodic_table.h"

REGISTER_COMPONENT(PeriodicToken, FIELD(table), METHOD(SingleClick), METHOD(Put), METHOD(Raise), METHOD(Lower), METHOD(LowerRaise),
                   METHOD(Go), METHOD(Return), OVERLOAD(SetColor, Color), OVERLOAD(SetColor, const std::string&), METHOD(ResetColor),
                   METHOD(EnableInterface), METHOD(DisableInterface), METHOD(Reset), METHOD(ColorFadeEnd), OPEN_TO_CONTENT);

void PeriodicToken::OnCreate() {
    if (!table) return Destroy();
    object->GetOrAdd<DragByCollider>();
    // The order matters: the highlight copies the cube found here, and DisableInterface needs the
    // highlight to exist. Registering comes last, so an element without a table never enters the
    // list.
    GetCodeCube();
    SetUpMovers();
    const bool hasMouse = RunningPlatform() != Platform::Android && RunningPlatform() != Platform::IPhonePlayer;
    if (hasMouse && cube && table->highlighMaterial) CreateMouseHighlight();
    if (!table->interfaceEnabled) DisableInterface();
    table->RegistryToken(this);
}

void PeriodicToken::GetCodeCube() {
    const std::string& name = object->Name();
    code = name.substr(name.rfind('_') + 1);
    // More than three characters are needed, digits and symbol together: "003Li" gives 3, but a
    // bare "003" would leave the number unset.
    if (code.size() > 3) atomicNumber = PeriodicTable::GetTokenId(this);
    for (SceneObject* part : object->BelowWithInactive()) {
        const auto words = Split(part->Name(), '_');
        // The last word but one decides: "A_Cube_1" splits into A, Cube, 1 and matches the code
        // "Cube". The first matching part wins.
        if (words.size() < 2 || words[words.size() - 2] != table->cubeCode) continue;
        cube = part->transform;
        if (const Material* paint = Paint()) defaultColor = paint->GetColor();
        return;
    }
}

// It glides on a holder of its own, so that it can be lifted on the way.
void PeriodicToken::SetUpMovers() {
    startPosition = transform->Position();
    // With the default times, up = 0.1, end = 0.3 and whole = 0.4: lift until 0.1, glide until
    // 0.3, drop until 0.4. Both movers use these same marks, so they must change together.
    const float up = table->raiseTime, end = up + table->moveTime, whole = end + up;
    upMove = Add<Mover>();
    upMove->relativePositions = true;
    upMove->moveSteps = {{up, table->GetRaise()}, {end, table->GetRaise()}};
    upMove->setStartPos = upMove->setEndPos = table->GetRaiseZero();
    upMove->endTime = upMove->completeTime = whole;

    SceneObject* holder = SceneObject::Create(object->Name(), object->Parent());
    // The holder takes the element's place before adopting it, so the element sits at the holder's
    // origin and the lift is a plain offset.
    holder->transform->SetPosition(startPosition);
    object->SetParent(holder, Placement::KeepWorld);
    goMove = holder->Add<Mover>();
    goMove->setEndPos = table->slotPosition;
    goMove->startTime = up;
    goMove->endTime = end;
    goMove->completeTime = whole;
    goMove->scale = table->takesSlotSize;
    goMove->subMovers = {upMove};
}

// ---- the slot and the lift ----

void PeriodicToken::SingleClick() {
    // Clicks are filtered here and not in Put, which scenes call directly. A chooser, if set,
    // takes the click instead of the slot.
    if (!table || !table->interfaceEnabled) return;
    table->chooser ? table->chooser->Choose(*this) : Put();
}

void PeriodicToken::Put() {
    if (table) table->Put(this);
}

void PeriodicToken::Raise() {
    // std::exchange sets the flag and returns the old one, so a repeated call does not restart the
    // motion. The lift uses times 0 to raiseTime / 2, 0.05 s by default; Lower passes the same
    // pair reversed.
    if (std::exchange(raised, true) || !upMove || !table) return;
    upMove->Play(0, table->raiseTime / 2);
}

void PeriodicToken::Lower() {
    if (!std::exchange(raised, false) || !upMove || !table) return;
    upMove->Play(table->raiseTime / 2, 0);
}

void PeriodicToken::Go() {
    if (table) GoTo(table->slotPosition);
}

void PeriodicToken::GoTo(Transform* place) {
    // Without a place the element keeps its state, isAway included.
    if (!place) return;
    isAway = true;
    if (!goMove) return transform->SetPosition(place->Position());
    goMove->SetEnd(place);
    goMove->forceStateWhenIdle = true;  // the slot may move
    goMove->Stop(false);
    goMove->Play();
}

void PeriodicToken::Return() {
    isAway = false;
    if (!goMove) return transform->SetPosition(startPosition);
    // Following the slot has to end here, or the idle mover would go on holding the element to it.
    goMove->forceStateWhenIdle = false;
    goMove->PlayReverse_();
    if (goMove->StartPos()) startPosition = goMove->StartPos()->Position();
}

void PeriodicToken::Reset() {
    transform->SetPosition(startPosition);
    // Cleared directly, since Lower would play a motion; a flag left true would also make the next
    // Raise do nothing.
    raised = isAway = false;
    if (auto* drag = Get<ElementDrag>()) drag->LetGo();
    ResetColor();
    if (upMove) upMove->Reset();
    if (!goMove) return;
    goMove->forceStateWhenIdle = false;
    goMove->Reset();
}

// ---- colours ----

Material* PeriodicToken::Paint() const {
    auto* renderer = cube ? cube->Get<Renderer>() : nullptr;
    return renderer ? renderer->OwnMaterial() : nullptr;
}

void PeriodicToken::SetColor(Color c) {
    if (Material* paint = Paint()) paint->SetColor(c);
}

void PeriodicToken::SetColor(const std::string& c) {
    const auto parts = Split(c, ';');
    // "0;0;1" gives blue. Fewer than three parts keep the present colour, a part that is no number
    // counts as 0, and further parts are ignored.
    if (parts.size() < 3) return LogWarning("PeriodicToken: \"", c, "\" is no colour");
    const auto share = [&](int i) { return ParseNumber(parts[i]).value_or(0); };
    SetColor(Color(share(0), share(1), share(2)));
}

void PeriodicToken::CreateMouseHighlight() {
    SceneObject* copy = cube->object->Copy(object);
    copy->transform->SetPosition(cube->Position());
    copy->transform->SetRotation(cube->Rotation());
    // Slightly larger than the cube, 1.05 times by default, so that the shell encloses it.
    copy->transform->SetLocalScale(cube->LocalScale() * table->highlightSize);
    shell = copy->Get<Renderer>();
    // Without a renderer there is nothing to flash; highlight stays null and the interface methods
    // below do nothing.
    if (!shell) return copy->Destroy();
    shell->castsShadows = false;
    shell->SetSharedMaterial(table->highlighMaterial);
    auto* fade = Add<ColorFade>();
    fade->fromColor = table->highlightColor;
    fade->toColor = table->highlightColor.WithAlpha(0);
    fade->timeout = table->highlightTime + Clock::kLongestFrame;
    fade->render = shell;
    fade->waitTime = Clock::kLongestFrame * 1.01f;  // it stays the same while the mouse does, however slow the frames are
    fade->inverted = true;
    fade->Reset();
    highlight = Add<MouseHighlight>();
    highlight->toFade = fade;
    ShowShell(false);
}

void PeriodicToken::ShowShell(bool show) {
    if (shell) shell->SetEnabled(show && highlight && highlight->enabledHighlight);
}

void PeriodicToken::EnableInterface() {
    if (highlight) highlight->EnableHighlight();
}

// This stops the flash alone; clicks depend on the table's interfaceEnabled, which SwitchInterface
// changes along with it.
void PeriodicToken::DisableInterface() {
    if (highlight) highlight->DisableHighlight();
}
