/*
 * Shows name, summary and shells of one element, or an empty state; the table's changes and each
 * enabling lead to the same Show, so a card that was off catches up when it comes back.
 */
#include "simulations/science/chemistry/element_card.h"

#include "simulations/science/chemistry/electron_shells.h"
#include "simulations/science/chemistry/element_facts.h"

REGISTER_COMPONENT(ElementCard, FIELD(table), FIELD(title), FIELD(summary), FIELD(shells), FIELD(filled), FIELD(empty),
                   OPEN_TO_CONTENT);

void ElementCard::OnCreate() {
    if (table) table->onChange.Add(this, &ElementCard::ShowCurrent);
}

void ElementCard::ShowCurrent() { Show(table ? table->currentToken.Get() : nullptr); }

void ElementCard::Show(const PeriodicToken* element) {
    // A token without facts counts as no element.
    const auto* facts = element ? element->Get<ElementFacts>() : nullptr;
    if (filled) filled->SetActive(facts);
    if (empty) empty->SetActive(!facts);
    // The old texts stay, as "filled" is hidden by now. Beyond this line the element can't be
    // null, since its facts were found.
    if (!facts) return;
    if (title) title->SetText(facts->Name());
    if (summary) summary->SetText(facts->Summary());
    if (shells) shells->SetText(ShellsToText(ShellsInNature(element->atomicNumber)));
}
