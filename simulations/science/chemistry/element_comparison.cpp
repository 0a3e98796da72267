/*
 * Lets clicks on elements fill a row of places and puts what lies there into a sentence. While
 * enabled, it is the table's chooser, so the clicks arrive in Choose, which picks a place and
 * leaves the change to Put. Put keeps token, card and sentence in step and is the only one to
 * write a place's element.
 */
#include "simulations/science/chemistry/element_comparison.h"

#include <algorithm>

#include "foundation/text/language_manager.h"
#include "simulations/science/chemistry/element_facts.h"

REGISTER_RECORD(ElementComparison::Spot, FIELD(slot), FIELD(card));
REGISTER_COMPONENT(ElementComparison, FIELD(table), FIELD(spots), FIELD(sentence), METHOD(Clear), OPEN_TO_CONTENT);

void ElementComparison::OnEnable() {
    if (table) table->chooser = this;
    Clear();
}

void ElementComparison::OnDisable() {
    // Another chooser may have taken over already, and its entry must stay.
    if (table && table->chooser.Get() == this) table->chooser = nullptr;
}

void ElementComparison::Clear() {
    for (Spot& spot : spots) Put(spot, nullptr);
    oldest = 0;
}

void ElementComparison::Choose(PeriodicToken& element) {
    // The remainder further down would divide by zero without places.
    if (spots.empty()) return;
    auto spot = std::ranges::find(spots, &element, [](const Spot& each) { return each.element.Get(); });
    if (spot != spots.end()) return Put(*spot, nullptr);
    spot = std::ranges::find_if(spots, [](const Spot& each) { return !each.element; });
    // With two full places, the first newcomer takes place 0 and "oldest" becomes 1; the next one
    // takes place 1, and it is 0 again.
    if (spot == spots.end()) spot = spots.begin() + std::ptrdiff_t(std::exchange(oldest, (oldest + 1) % spots.size()));
    Put(*spot, &element);
}

void ElementComparison::Put(Spot& spot, PeriodicToken* element) {
    if (spot.element) spot.element->Return();
    // Set before the sentence is made, as Compare reads the places.
    spot.element = element;
    if (element) element->GoTo(spot.slot);
    if (spot.card) spot.card->Show(element);
    if (sentence) sentence->SetText(Compare());
}

std::string ElementComparison::Compare() const {
    std::vector<const ElementFacts*> facts;
    for (const Spot& spot : spots) {
        if (spot.element) facts.push_back(spot.element->Get<ElementFacts>());
    }
    if (facts.size() < 2 || !facts[0] || !facts[1]) return ElementTerm(facts.empty() ? "TakeTwo" : "TakeOneMore");
    // The heavier one comes first, whatever the order of the places. Only the local list is
    // swapped. A mass of 0 thus ends up in the divisor, which the next line checks.
    if (facts[0]->mass < facts[1]->mass) std::swap(facts[0], facts[1]);
    const float ratio = facts[1]->mass > 0 ? facts[0]->mass / facts[1]->mass : 0;
    if (ratio == 0) return ElementTerm("NoMass");
    // One decimal below 9.95, none from there on: sulfur and oxygen give 2.0, and 9.97 gives 10
    // rather than 10.0.
    const std::string times = LanguageManager::GetCultureInfo().Format(ratio, ratio < 9.95f ? 1 : 0);
    return ElementTerm(ratio < 1.1f ? "AboutAsHeavy" : "TimesAsHeavy", {facts[0]->Name(), facts[1]->NameInText(), times});
}
