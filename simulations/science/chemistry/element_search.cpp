/*
 * Plays a round of riddles: "left" holds the atomic numbers still to be found, and its last one is
 * asked. Begin shuffles and fills it, Ask presents the last one on a cleared table, Choose judges
 * the clicks that the table passes on, and Next drops what is solved. The list outlives disabling,
 * so the game can go on later. Hints and wrong answers both change colours of the same tokens,
 * which is why Forgive and EndHint depend on their order.
 */
#include "simulations/science/chemistry/element_search.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "simulations/science/chemistry/element_facts.h"

REGISTER_COMPONENT(ElementSearch, FIELD(table), FIELD(groups), FIELD(answers), FIELD(rounds), FIELD(question), FIELD(hint), FIELD(next),
                   FIELD(done), FIELD(wrongColor), METHOD(Begin), METHOD(Next), METHOD(Hint), METHOD(Forgive), OPEN_TO_CONTENT);

void ElementSearch::OnEnable() {
    if (table) table->chooser = this;
    left.empty() ? Begin() : Ask();  // the learner goes on where he left
}

void ElementSearch::OnDisable() {
    // Before Forgive, which would let the group of the hint stand out again if there still were
    // one.
    EndHint();
    Forgive();
    if (table && table->chooser.Get() == this) table->chooser = nullptr;
}

// ---- riddles ----

void ElementSearch::Begin() {
    left = answers;
    Shuffle(left);
    // At least one riddle is kept, even if "rounds" is 0 or less, as long as there are answers.
    if (int(left.size()) > rounds) left.resize(size_t(std::max(rounds, 1)));
    Ask();
}

void ElementSearch::Next() {
    if (left.empty()) return;
    left.pop_back();
    Ask();
}

void ElementSearch::Ask() {
    if (!table) return;
    table->RemoveToken();
    EndHint();
    isFound = false;
    hints = 0;
    Offer(left.empty() ? done : hint);
    if (question) question->SetText(ElementTerm(left.empty() ? "AllFound" : Concat("Riddle", left.back())));
}

void ElementSearch::Offer(const SceneObject* offered) {
    for (SceneObject* each : {hint.Get(), next.Get(), done.Get()}) {
        if (each) each->SetActive(each == offered);
    }
}

PeriodicToken* ElementSearch::Wanted() const {
    if (left.empty()) return nullptr;
    const auto found = std::ranges::find_if(table->tokens, [&](const auto& token) { return token && token->atomicNumber == left.back(); });
    return found != table->tokens.end() ? found->Get() : nullptr;
}

void ElementSearch::Choose(PeriodicToken& element) {
    if (left.empty()) return table->PutOnPlace(&element);  // the game is over: look around
    // Once it is found, a click on the element that lies there goes on to the next riddle, and
    // other elements do nothing.
    if (isFound) return &element == table->currentToken.Get() ? Next() : void();
    Forgive();
    if (&element != Wanted()) {
        element.SetColor(wrongColor);
        wrong = &element;
        // Otherwise the call for an earlier mistake would come too soon: a second one 0.5 seconds
        // after the first would lose its colour after 0.2.
        CancelCalls("Forgive");
        return CallLater("Forgive", 0.7f);
    }
    isFound = true;
    // Ends before the element is moved, since ending a hint lowers tokens and resets their
    // colours.
    EndHint();
    table->PutToken(&element);
    Offer(next);
    const auto* facts = element.Get<ElementFacts>();
    if (question && facts) question->SetText(ElementTerm("Found", {facts->NameInText()}));
}

void ElementSearch::Forgive() {
    // During a hint, the wrong element may be one of the darkened ones. Its own colour would make
    // it stand out, so the whole hint is shown again.
    if (wrong) shownGroup ? shownGroup->Show(true) : wrong->ResetColor();
    wrong = nullptr;
}

// ---- hints: first the period, then the family ----

void ElementSearch::Hint() {
    const PeriodicToken* wanted = Wanted();
    if (!wanted || isFound || !groups) return;
    const auto* facts = wanted->Get<ElementFacts>();
    // Counts from 1 within a riddle: odd hints show the period, even ones the family. An element
    // that is in no row of a period gets nothing from an odd one.
    if (++hints % 2 == 0 && facts) return ShowGroup(facts->family);
    for (int period = 1; period <= 7; ++period) {
        const SceneObject* row = groups->Child(Concat("Period", period));
        const auto* group = row ? row->Get<TokenGroup>() : nullptr;
        if (group && std::ranges::find(group->tokens, wanted, &Ref<PeriodicToken>::Get) != group->tokens.end()) return ShowGroup(row->Name());
    }
}

void ElementSearch::ShowGroup(const std::string& name) {
    // The group shown before must be lowered and reset first, as only "shownGroup" knows it.
    EndHint();
    const SceneObject* found = groups->Child(name);
    shownGroup = found ? found->Get<TokenGroup>() : nullptr;
    if (shownGroup) shownGroup->Show(true);
}

void ElementSearch::EndHint() {
    if (shownGroup) shownGroup->Show(false);
    shownGroup = nullptr;
}
