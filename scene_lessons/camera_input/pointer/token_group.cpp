/*
 * Keeps one selected token per group and brings tokens to slots, by clicks or by dragging. Clicks
 * on a token's button go through SelfSelect to the group's Select, which updates display,
 * highlights and selection in Show. A drag uses the same button click to select at its start, then
 * offers the token to slots under the pointer when it ends. What becomes of an offered token is
 * decided by the slot's Receive. Tokens need their group set before they can be selected, which
 * the group does in OnStart.
 */
#include "scene_lessons/camera_input/pointer/token_group.h"

#include <algorithm>

#include "foundation/text/language_manager.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/pointer/token_slot.h"

REGISTER_COMPONENT(OMUIGroup, FIELD(tokens), FIELD(slots), FIELD(display), FIELD(deactivateWorld), OVERLOAD(Unselect), METHOD(Reset),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(OMUIToken, FIELD(button), FIELD(menuToken), FIELD(id), FIELD(highlight), FIELD(dragToken), FIELD(worldToken),
                   FIELD(group), FIELD(translationFileId), FIELD(description), METHOD(SelfSelect), METHOD(Release), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OMDragUIToken, FIELD(token), FIELD(dragToken), FIELD(button), FIELD(singleSlot), OPEN_TO_CONTENT);

// ---- the group ----

void OMUIGroup::OnStart() {
    if (tokens.empty()) {
        for (OMUIToken* token : object->GetAllBelow<OMUIToken>()) tokens.push_back(token);
    }
    // A token that already names a group keeps it, and Select then refuses it here if that is
    // another group.
    for (const auto& token : tokens) {
        if (token && !token->group) token->group = this;
    }
    for (const auto& slot : slots) {
        if (slot && !slot->group) slot->group = this;
    }
    // Registered without a collider, so UnselectCheck itself has to see whether the click hit
    // anything.
    ScreenInput::ShortClick({this, &OMUIGroup::UnselectCheck});
}

void OMUIGroup::Select(OMUIToken* token) {
    // Null gets past this test and clears the selection. A token that is selected already is
    // turned into null below, so a second click unselects it.
    if (token && (token->group.Get() != this || !token->TokenEnabled())) return;
    Show(token && selected.Get() == token ? nullptr : token);
}

void OMUIGroup::Show(OMUIToken* token) {
    if (display) display->SetText(token ? token->description : "");
    for (const auto& each : tokens) {
        if (each) each.Get() == token ? each->Highlight() : each->UnHighlight();
    }
    selected = token;
}

void OMUIGroup::SelectSlot(OMSlot* slot) {
    if (!slot) return;
    // Without a selected token, or for a slot of another group, the slot handles the click itself.
    selected && slot->group.Get() == this ? slot->Receive(selected) : slot->DoSelect();
}

void OMUIGroup::Unselect() { Show(nullptr); }

void OMUIGroup::Unselect(OMUIToken* token) {
    // Releasing a token that isn't selected must leave another one's selection alone.
    if (selected && selected.Get() == token) Unselect();
}

void OMUIGroup::UnselectCheck() {
    if (selected && ScreenInput::GetHits().empty()) Unselect();
}

void OMUIGroup::AddSlot(OMSlot* slot) {
    if (slot && std::ranges::none_of(slots, [&](const auto& each) { return each.Get() == slot; })) slots.push_back(slot);
}

void OMUIGroup::RemoveSlot(OMSlot* slot) {
    std::erase_if(slots, [&](const auto& each) { return each.Get() == slot; });
}

void OMUIGroup::Reset() {
    // Slots come first, so that they put back what they hold before the tokens are reset and their
    // things hidden. The copy allows a slot to join or leave the group meanwhile.
    for (const auto& slot : std::vector(slots)) {
        if (slot) slot->DoReset();
    }
    for (const auto& token : tokens) {
        if (!token) continue;
        token->Reset();
        if (deactivateWorld && token->worldToken) token->worldToken->object->SetActive(false);
    }
    Unselect();
}

// ---- a token ----

void OMUIToken::OnCreate() {
    // The id must be settled first, as it is the key of the translation. Where no text is found,
    // the description from the scene stays.
    if (id.empty()) id = object->Name();
    const std::string text = LanguageManager::GetMessage(translationFileId, id, "Translation");
    if (!text.empty()) description = text;
    if (!button) button = Get<Button>();
    if (button) button->onClick.Add(this, &OMUIToken::SelfSelect);
    if (!menuToken) menuToken = Get<RectTransform>();
    auto* drag = Add<OMDragUIToken>();
    drag->token = this;
    drag->dragToken = dragToken;
    drag->button = button;
}

void OMUIToken::SelfSelect() {
    if (group) group->Select(this);
}

void OMUIToken::Release() {
    if (group) group->Unselect(this);
}

void OMUIToken::SendTo(OMSlot* slot) {
    if (slot) slot->Receive(this);
}

void OMUIToken::SetShown(bool shown) {
    if (menuToken) menuToken->object->SetActive(shown);
}

void OMUIToken::SetUsable(bool usable) {
    tokenEnabled = usable;
    if (button) button->SetInteractable(usable);
}

void OMUIToken::Hide() {
    // Disabled as well as hidden, so that Select and OnBeginDrag refuse it until Reset.
    Disable();
    SetShown(false);
}

void OMUIToken::Reset() {
    Show();
    Enable();
}

void OMUIToken::SetHighlighted(bool highlighted) {
    if (highlight) highlight->SetActive(highlighted);
    if (worldToken) highlighted ? worldToken->Highlight() : worldToken->UnHighlight();
}

// ---- dragged out of the menu ----

void OMDragUIToken::OnCreate() {
    if (!token) token = Get<OMUIToken>();
    if (!button) button = Get<Button>();
}

void OMDragUIToken::OnBeginDrag(PointerEvent& event) {
    if (!dragToken || !token || !token->TokenEnabled()) return;
    isDragged = true;
    startPos = dragToken->AnchoredPosition();
    // Keeps the picture from jumping to the pointer: grabbed at x 50 while it stands at 60, it
    // stays 10 to the right throughout.
    delta = dragToken->Position() - Vec3(event.position, 0);
    // The click selects the token. One that is selected already is left out, since a click would
    // unselect it. This must come before the button is disabled.
    if (button && !token->IsSelected()) button->Click();
    if (button) button->SetEnabled(false);  // its release is no click
}

void OMDragUIToken::OnDrag(PointerEvent& event) {
    if (isDragged && dragToken) dragToken->SetPosition(Vec3(event.position, 0) + delta);
}

void OMDragUIToken::OnEndDrag(PointerEvent& event) {
    // Putting back comes first because it enables the button again for the click below. That click
    // unselects a token which is still selected after the offer, for example when no slot was hit.
    if (!PutBack()) return;
    OfferAt(event.position);
    if (button && token && token->IsSelected()) button->Click();
}

bool OMDragUIToken::PutBack() {
    // The flag is cleared at once, so the work is done once per drag, even if OnDisable comes in
    // mid-drag and the drag's end follows.
    if (!std::exchange(isDragged, false)) return false;
    if (dragToken) dragToken->SetAnchoredPosition(startPos);
    if (button) button->SetEnabled(true);
    return true;
}

void OMDragUIToken::OfferAt(Vec2 position) {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    for (const RayHit& hit : HitsUnder(*camera, position)) {
        auto* slot = hit.collider ? hit.collider->Get<OMSlot>() : nullptr;
        // Colliders without a slot are passed over, so they don't hide a slot behind them. With
        // singleSlot the search ends at the first slot, whether it takes the token or not.
        if (!slot || !token) continue;
        slot->Receive(token);
        if (singleSlot) return;
    }
}
