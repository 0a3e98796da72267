/*
 * Builds one card for each experience that the current institution may see, and puts the cards in
 * order by title or by weight. Initialize makes the cards through the given CardMaker and keeps
 * them by package name. Both sorts then go through SortAndDisplayCards, which changes the order of
 * the scene objects and leaves the map as it is.
 */
#include "catalogue/cards/experience_index.h"

#include <algorithm>

#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/text/title_order.h"

REGISTER_COMPONENT(ExperienceIndexGUIHandler, FIELD(experienceCardPrefab), FIELD(guidedCardPrefab), METHOD(SortAlphabetically),
                   METHOD(SortByWeight), METHOD(ToggleledSortAlphabetically), METHOD(ToggleledSortWeight), METHOD(HideSelf));

void ExperienceIndexGUIHandler::Initialize(CardMaker* menuManager) {
    myMenuManager = menuManager;
    catalogueCardsByID.clear();
    const std::string institution = RemoteObjectsManager::CurrentInstitution();
    for (RemoteObjectSetupConfig* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type != RemoteObjectSetupConfig::Experience) continue;
        // A package without an owner is shown to everybody, one with an owner just to that
        // institution.
        if (!package->ownerInstitution.empty() && package->ownerInstitution != institution) continue;
        // Where no guided prefab is set, a package with the tag gets the ordinary card.
        const bool isGuided = guidedCardPrefab && package->IsTagged(RemoteObjectsManager::guidedLearningTag);
        catalogueCardsByID[package->packageName] = myMenuManager->CreateCard(package, isGuided ? guidedCardPrefab : experienceCardPrefab);
    }
    SortAlphabetically();
}

static std::string TitleOf(const ExperienceIndexGUIHandler::Card* card) { return card->GetConfig()->GetTerm("title").value_or(""); }

int ExperienceIndexGUIHandler::CompareAlphabetically(const Card* card1, const Card* card2) {
    return CompareTitles(TitleOf(card1), TitleOf(card2));
}

int ExperienceIndexGUIHandler::CompareByWeight(const Card* card1, const Card* card2) {
    // The larger order comes first: 9 for card1 against 7 for card2 gives 7 - 9 = -2, so card1
    // leads. Equal weights are settled by title.
    const int order = card2->GetConfig()->order - card1->GetConfig()->order;
    return order ? order : CompareAlphabetically(card1, card2);
}

void ExperienceIndexGUIHandler::SortAndDisplayCards(int (*compare)(const Card*, const Card*)) {
    std::vector<Card*> cards;
    for (const auto& [id, card] : catalogueCardsByID) {
        if (card && card->GetConfig()) cards.push_back(card);
    }
    // Being stable, the sort leaves cards with equal titles in the order of the map, which is that
    // of their package names.
    std::ranges::stable_sort(cards, [&](const Card* a, const Card* b) { return compare(a, b) < 0; });
    // Moving each card to the end in turn leaves them in sorted order behind siblings that are not
    // cards.
    for (Card* card : cards) card->object->MoveToLast();
}
