#pragma once
#include <map>
#include <string>

#include "catalogue/cards/experience_card.h"

// Who makes cards that open experiences in its own way: a home screen.
struct CardMaker {
    virtual ~CardMaker() = default;
    virtual ExperienceCatalogueCardGUIHandler* CreateCard(RemoteObjectSetupConfig* experience, SceneObject* prefab) = 0;
};

// The popup that lists every experience by its title or its weight.
class ExperienceIndexGUIHandler : public Component {
public:
    using Place = RectTransform;
    using Card = ExperienceCatalogueCardGUIHandler;

    Ref<SceneObject> experienceCardPrefab, guidedCardPrefab;
    std::map<std::string, Ref<Card>> catalogueCardsByID;
    Ref<CardMaker> myMenuManager;

    void Initialize(CardMaker* menuManager);
    void SortAlphabetically() { SortAndDisplayCards(CompareAlphabetically); }
    void SortByWeight() { SortAndDisplayCards(CompareByWeight); }
    void ToggleledSortAlphabetically(bool isOn) { if (isOn) SortAlphabetically(); }
    void ToggleledSortWeight(bool isOn) { if (isOn) SortByWeight(); }
    void HideSelf() { object->SetActive(false); }

    // Below 0: the first one comes first.
    static int CompareAlphabetically(const Card* card1, const Card* card2);
    static int CompareByWeight(const Card* card1, const Card* card2);

private:
    void SortAndDisplayCards(int (*compare)(const Card*, const Card*));
};
