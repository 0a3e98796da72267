/*
 * Colours, lifts and resets a list of tokens together, in two ways. Highlighting passes from group
 * to linked group and is remembered in "highlight". Show works the other way round: it colours
 * "others" and lets this group keep its own look, without touching that flag.
 */
#include "simulations/science/chemistry/element_group.h"

REGISTER_COMPONENT(TokenGroup, FIELD(tokens), FIELD(selectColor), FIELD(LinkGroups), FIELD(raise), FIELD(others), METHOD(Switch),
                   METHOD(HighlightTokens), METHOD(UnHighlightTokens), METHOD(HighlightColor), OVERLOAD(SetColor, Color),
                   METHOD(ResetColor), METHOD(Reset), METHOD(Show), OPEN_TO_CONTENT);

void TokenGroup::HighlightTokens() {
    if (isSwitching) return;
    highlight = true;
    HighlightColor();
    SwitchLinks(&TokenGroup::HighlightTokens);
}

void TokenGroup::UnHighlightTokens() {
    if (isSwitching) return;
    highlight = false;
    for (const auto& token : tokens) {
        if (token && raise) token->Lower();
    }
    ResetColor();
    SwitchLinks(&TokenGroup::UnHighlightTokens);
}

void TokenGroup::SwitchLinks(void (TokenGroup::*change)()) {
    // If A and B link to each other, A calls B, B calls A, and A returns at once because of this
    // flag. Without it they would call each other forever.
    isSwitching = true;
    // Goes through a copy, so the list may change during the calls.
    for (const auto& group : std::vector(LinkGroups)) {
        if (group) (group.Get()->*change)();
    }
    isSwitching = false;
}

void TokenGroup::SetColor(Color c, bool toRaise) {
    for (const auto& token : tokens) {
        if (!token) continue;
        token->SetColor(c);
        if (toRaise) token->Raise();
    }
}

void TokenGroup::ResetColor() {
    for (const auto& token : tokens) {
        if (token) token->ResetColor();
    }
}

void TokenGroup::Show(bool on) {
    if (!others) return;
    if (!on) return others->UnHighlightTokens();
    others->HighlightColor();
    // Has to follow the colouring above: "others" may contain the elements of this group, which
    // would stay dark otherwise.
    ResetColor();
    for (const auto& token : tokens) {
        if (token) token->Raise();
    }
}
