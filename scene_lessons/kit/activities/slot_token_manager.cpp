/*
 * Keeps the rules of a table where tokens go into slots. Tokens and slots register themselves; a
 * click selects a token, a click on a slot offers it, and a token that was taken reports back
 * through TokenPlaced. That call prepares the next slot in a sequence and, unless confirmation is
 * awaited, tests whether the table is solved. With confirmation, CheckAnswers judges all slots
 * together and sends wrong tokens home.
 */
#include <algorithm>

#include "engine/math/random.h"
#include "scene_lessons/kit/activities/review.h"
#include "scene_lessons/kit/activities/slot_tokens.h"

REGISTER_COMPONENT(SlotTokenManager, FIELD(selectColor), FIELD(sequential), FIELD(seqDelayTime), FIELD(shuffle), FIELD(waitForConfirmation),
                   FIELD(confirmOk), FIELD(confirmWrong), FIELD(review), FIELD(tries), FIELD(onSolved), METHOD(ShuffleTokens),
                   METHOD(Initialize), METHOD(PrepareNext), METHOD(NextSlot), METHOD(UnselectToken), METHOD(CheckAnswers), OPEN_TO_CONTENT);

void SlotTokenManager::OnEnable() {
    toShuffle = shuffle;
    UnselectToken();
    Initialize();
}

// Tokens make themselves known when they start, so the first shuffle waits for that.
void SlotTokenManager::OnUpdate() {
    if (std::exchange(toShuffle, false)) ShuffleTokens();
}

void SlotTokenManager::Initialize() {
    // One before the first place, so NextSlot begins at 0. The flag must be cleared before
    // PrepareNext, which else returns at once, and the pending message goes so that it can't open
    // a slot early.
    currSeq = -1;
    preparingNext = false;
    if (nextSlot) nextSlot->Destroy();
    PrepareNext();
}

// A slot whose place is taken gets the next free one.
void SlotTokenManager::AddDock(SlotDock* sd, int index) {
    // A negative index counts as 0. Two slots with index 1 land in places 1 and 2; place 0 stays
    // empty, and the loops over docks skip it.
    size_t place = size_t(std::max(index, 0));
    while (place < docks.size() && docks[place]) ++place;
    if (place >= docks.size()) docks.resize(place + 1);
    docks[place] = sd;
}

void SlotTokenManager::ShuffleTokens() {
    std::erase_if(tokens, [](const auto& token) { return !token; });
    std::vector<Vec3> places;
    for (const auto& token : tokens) {
        // Sends the token home without costing a try and frees its slot, so the positions
        // collected are homes.
        token->GotWrong(false);
        places.push_back(token->transform->Position());
    }
    // Places holds exactly left entries here, and each one drawn is removed, so no two tokens
    // share a home.
    for (size_t left = tokens.size(); left > 0; --left) {
        const auto place = places.begin() + RandomInt(0, int(left));
        tokens[left - 1]->transform->SetPosition(*place);
        tokens[left - 1]->SetStartPosition();
        places.erase(place);
    }
}

// ---- one slot after the other ----

void SlotTokenManager::PrepareNext() {
    if (preparingNext || !sequential) return;
    preparingNext = true;
    nextSlot = object->Add<DelayedMessage>();
    nextSlot->time = seqDelayTime;
    // Sent by name, so it must match the registered method.
    nextSlot->message = "NextSlot";
}

void SlotTokenManager::NextSlot() {
    preparingNext = false;
    SetDock(currSeq + 1);
}

void SlotTokenManager::SetDock(int index) {
    while (index >= 0 && index < int(docks.size()) && !docks[index]) ++index;
    // Past the last slot nothing is opened or closed. With slots in places 0 and 2, the step after
    // 0 asks for 1, skips the gap and opens 2.
    currSeq = index;
    if (index < 0 || index >= int(docks.size())) return;
    for (const auto& slot : std::vector(docks)) {
        if (!slot) continue;
        slot.Get() == docks[index].Get() ? slot->Activate() : slot->Deactivate();
    }
}

// ---- a click on a token, then one on a slot ----

void SlotTokenManager::ClickToken(SlotToken* token) {
    // Read before UnselectToken clears it; a second click on the same token just puts it down.
    const bool wasSelected = selected.Get() == token;
    UnselectToken();
    if (!wasSelected) SelectToken(token);
}

void SlotTokenManager::SelectToken(SlotToken* token) {
    selected = token;
    if (token) token->ShowSelected(selectColor);
}

void SlotTokenManager::UnselectToken() {
    if (selected) selected->ShowUnselected();
    selected = nullptr;
}

void SlotTokenManager::SelectAnswer(SlotDock* slot) {
    // Kept here because UnselectToken clears selected. Unselecting comes before the move, since it
    // unlocks the fades and would undo the lock that GotWrong puts on the highlight.
    const Ref<SlotToken> token = selected;
    if (!token || !slot) return;
    const bool accepted = slot->SetAnswer(token);
    UnselectToken();
    accepted ? token->GoToTarget(slot->transform) : token->GotWrong();
}

// ---- judging ----

void SlotTokenManager::TokenPlaced() {
    PrepareNext();
    if (!waitForConfirmation && IsSolved()) onSolved();
}

bool SlotTokenManager::IsSolved() const {
    // Gaps in the list pass, but a slot without a token fails.
    return std::ranges::all_of(docks, [](const auto& slot) { return !slot || slot->CheckAnswer(); });
}

void SlotTokenManager::CheckAnswers() {
    const bool solved = IsSolved();
    for (const auto& slot : std::vector(docks)) {
        // Each wrong token costs a try through its manager, so two wrong ones cost two. An empty
        // slot keeps the table unsolved but costs none.
        if (slot && slot->HasAnswer() && !slot->CheckAnswer()) slot->currAnswer->GotWrong();
    }
    if (ColorFade* fade = solved ? confirmOk : confirmWrong) fade->Play();
    if (solved) onSolved();
}

void SlotTokenManager::WrongAnswer() { UseTry(tries, review); }
