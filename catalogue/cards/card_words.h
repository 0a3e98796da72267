#pragma once
#include "catalogue/cards/experience_card.h"

// Says in words how the package of the card beside it stands, and what its button for opening does.
class CardWords : public Component {
public:
    using Place = RectTransform;

    Ref<TextGraphic> state;     // "Not downloaded", "Downloading 45%", "60% done"
    Ref<TextGraphic> progress;  // "45%" while it is downloaded
    Ref<TextGraphic> open;      // "Open", "Continue"
    std::vector<Ref<TextGraphic>> line;  // texts side by side, which get dots between them

    std::string texts = "home";  // the terms file with its words

    void Show();
    void OnCreate() override;

private:
    std::string Term(const char* id) const;
    std::string StateText(const ExperienceCatalogueCardGUIHandler& card, float completion) const;
};
