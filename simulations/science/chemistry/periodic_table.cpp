/*
 * Keeps one shared slot for a set of elements and lets the current mode decide what a click does.
 * Put either has the element raise or lower itself where it stands, or toggles it on the slot
 * through PutOnPlace. currentToken holds the occupant; the camera, the text and the electron
 * exercise follow its changes, and onChange reports them. ResetMode first returns everything
 * through Reset and then applies a named mode.
 */
#include "simulations/science/chemistry/periodic_table.h"

#include <algorithm>

#include "engine/core/text.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "simulations/science/chemistry/periodic_token.h"

REGISTER_COMPONENT(PeriodicTable, FIELD(moveTime), FIELD(raiseTime), FIELD(raiseAmount), FIELD(slotPosition), FIELD(takesSlotSize),
                   FIELD(cubeCode), FIELD(highlighMaterial), FIELD(highlightColor), FIELD(highlightSize), FIELD(highlightTime),
                   FIELD(display), FIELD(focusOnDisplay), FIELD(tableSelectable), FIELD(electroPool), FIELD(currentMode),
                   FIELD(tokenPrefix), FIELD(displayDetails), FIELD(interfaceEnabled), FIELD(board), FIELD(onChange), FIELD(onReset),
                   METHOD(Put), METHOD(PutOnPlace), METHOD(PutToken), METHOD(RemoveToken), METHOD(SetRaise), METHOD(SetSelect),
                   METHOD(SetElec), METHOD(EnableInterface), METHOD(DisableInterface), METHOD(Reset), METHOD(ResetMode),
                   ORDER(-10), OPEN_TO_CONTENT);  // its elements look for it

void PeriodicTable::OnCreate() {
    // Each element copies slotPosition into its mover when it is created, so the fallback has to
    // be set before then.
    if (!slotPosition) slotPosition = transform;
}

// ---- the slot ----

void PeriodicTable::Put(PeriodicToken* token) {
    if (!token) return;
    // Raise mode leaves currentToken alone. interfaceEnabled is not checked here, so a scene can
    // still put elements while clicks are off.
    currentMode == SelectMode::Raise ? token->LowerRaise() : PutOnPlace(token);
}

void PeriodicTable::PutOnPlace(PeriodicToken* token) { token == currentToken.Get() ? RemoveToken() : PutToken(token); }

// Pads with zeros: 8 gives "008", while 1234 stays whole because std::min keeps the unsigned
// subtraction from wrapping.
static std::string ThreeDigits(int number) {
    const std::string digits = std::to_string(number);
    return std::string(3 - std::min<size_t>(digits.size(), 3), '0') + digits;
}

static void ShowToCamera(SceneObject* target) {
    if (MCam* rig = MCam::GetInstance(); rig && target) rig->Select(target);
}

void PeriodicTable::PutToken(PeriodicToken* token) {
    if (!token) return;
    if (currentToken) currentToken->Return();
    token->Go();
    currentToken = token;
    const bool isExercise = currentMode == SelectMode::ElectroLine;
    if (focusOnDisplay || isExercise) ShowToCamera(display);
    if (displayDetails && currentMode == SelectMode::PutOnPlace) {
        displayDetails->SetToken(tokenPrefix + ThreeDigits(GetTokenId(token)));
    }
    // An element without a number still takes the slot and fires onChange, but sets up no
    // exercise.
    if (isExercise && electroPool && token->atomicNumber != 0) {
        ShowExercise(true);
        electroPool->SetUp(token->atomicNumber);
    }
    onChange();
}

void PeriodicTable::RemoveToken() {
    // With an empty slot nothing happens and onChange stays silent, so Reset may call this
    // unconditionally.
    if (!currentToken) return;
    if (displayDetails) displayDetails->Clear();
    currentToken->Return();
    currentToken = nullptr;
    if (focusOnDisplay) ShowToCamera(tableSelectable);
    onChange();
}

// Reads up to three characters after the last underscore: "T_003Li" gives "003" and so 3, "T_x"
// gives 0. Without an underscore, npos + 1 wraps to 0 and the name is read from its start.
int PeriodicTable::GetTokenId(const PeriodicToken* token) {
    const std::string_view name = token->object->Name();
    return ParseInt(name.substr(name.rfind('_') + 1, 3)).value_or(0);
}

void PeriodicTable::RegistryToken(PeriodicToken* token) {
    if (std::ranges::find(tokens, token, &Ref<PeriodicToken>::Get) == tokens.end()) tokens.push_back(token);
}

// ---- modes ----

void PeriodicTable::ShowExercise(bool show) {
    SceneObject* panel = electroPool ? electroPool->object->Parent() : nullptr;
    if (panel) panel->SetActive(show);
}

void PeriodicTable::SetMode(SelectMode mode, bool /*resetView*/) {
    currentMode = mode;
    ShowExercise(mode == SelectMode::ElectroLine);
    ShowToCamera(tableSelectable);
}

// Unlike SetMode, this switches the display and leaves the camera where it is. Neither of them
// empties the slot.
void PeriodicTable::ChooseMode(SelectMode mode) {
    currentMode = mode;
    if (display) display->SetActive(mode == SelectMode::PutOnPlace);
    ShowExercise(mode == SelectMode::ElectroLine);
}

void PeriodicTable::SwitchInterface(bool on) {
    // The flag is kept as well as passed on, because an element created later reads it in its
    // OnCreate.
    interfaceEnabled = on;
    for (const auto& token : tokens) {
        if (token) on ? token->EnableInterface() : token->DisableInterface();
    }
}

void PeriodicTable::Reset() {
    // Set before RemoveToken, so that onChange listeners already see the default mode.
    currentMode = SelectMode::PutOnPlace;
    ShowExercise(false);
    RemoveToken();
    if (electroPool) electroPool->Reset();
    for (const auto& token : tokens) {
        if (token) token->Reset();
    }
    onReset();
}

void PeriodicTable::ResetMode(const std::string& mode) {
    struct Keyword {
        std::string_view name;
        SelectMode mode;
        bool table, exercise;  // whose interface works
    };
    static constexpr Keyword keywords[] = {{"autoelecline", SelectMode::ElectroLine, false, false},
                                           {"exercelecline", SelectMode::ElectroLine, false, true},
                                           {"livre", SelectMode::Raise, true, false},
                                           {"travado", SelectMode::Raise, false, false},
                                           {"details", SelectMode::PutOnPlace, true, false}};
    Reset();
    const std::string name = ToLowerAscii(mode);
    const auto* chosen = std::ranges::find(keywords, name, &Keyword::name);
    // An unknown keyword still has the effect of Reset: PutOnPlace mode, with interfaceEnabled as
    // it was.
    if (chosen == std::end(keywords)) return;
    ChooseMode(chosen->mode);
    SwitchInterface(chosen->table);
    if (name == "exercelecline") focusOnDisplay = true;
    if (name == "details") focusOnDisplay = false;
    if (electroPool) chosen->exercise ? electroPool->EnableInterface() : electroPool->DisableInterface();
}

// ---- how far a lifted element goes ----

Transform* PeriodicTable::Mark(Ref<Transform>& mark, const char* name, Vec3 place) {
    // The place counts only when the mark is created; changing raiseAmount afterwards does not
    // move an existing mark.
    if (!mark) {
        mark = SceneObject::Create(name)->transform;
        mark->SetPosition(place);
    }
    return mark;
}
