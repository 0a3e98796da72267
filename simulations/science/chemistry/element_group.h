#pragma once
#include <vector>

#include "simulations/science/chemistry/periodic_token.h"

// Colours and lifts elements together: a family, a period.
class TokenGroup : public Component {
public:
    std::vector<Ref<PeriodicToken>> tokens;
    Color selectColor;
    bool highlight = false;
    std::vector<Ref<TokenGroup>> LinkGroups;  // light up and go out together with it
    bool raise = true;                        // SetColor lifts the elements, and going out lowers them
    Ref<TokenGroup> others;                   // take their colour while Show lets this one stand out

    void Switch() { highlight ? UnHighlightTokens() : HighlightTokens(); }
    void HighlightTokens();
    void UnHighlightTokens();
    void HighlightColor() { SetColor(selectColor, false); }
    void SetColor(Color c) { SetColor(c, raise); }
    void SetColor(Color c, bool toRaise);
    void ResetColor();
    void Reset() { UnHighlightTokens(); }
    void Show(bool on);

private:
    void SwitchLinks(void (TokenGroup::*change)());

    bool isSwitching = false;  // links may lead back here
};
