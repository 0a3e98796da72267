/*
 * Guides the learner in spreading an atom's electrons over its shells. While enabled it lends the
 * table its own slot and puts atoms on it. A change of the table or of its electron pool runs
 * Refresh, which derives rows, picture, texts and buttons from their state, so the buttons mostly
 * just act on the table. Hint is the exception: it writes the message itself, and the next Refresh
 * replaces it.
 */
#include "simulations/science/chemistry/shell_exercise.h"

#include <algorithm>

#include "engine/core/text.h"
#include "scene_lessons/kit/motion/placing.h"
#include "simulations/science/chemistry/electron_shells.h"
#include "simulations/science/chemistry/element_facts.h"
#include "simulations/science/chemistry/periodic_token.h"

REGISTER_COMPONENT(ShellExercise, FIELD(table), FIELD(slot), FIELD(road), FIELD(rows), FIELD(board), FIELD(boardSize), FIELD(uprightBoardSize),
                   FIELD(belowRows), FIELD(view), FIELD(picture), FIELD(title), FIELD(nucleus), FIELD(message), FIELD(hint), FIELD(next), FIELD(another),
                   METHOD(Next), METHOD(Hint), METHOD(ChooseAnother), OPEN_TO_CONTENT);

void ShellExercise::OnCreate() {
    if (!table || !table->electroPool) return Destroy();
    table->electroPool->onChange.Add(this, &ShellExercise::Refresh);
    table->onChange.Add(this, &ShellExercise::Refresh);
    if (board) boardPlace = board->Position();
}

// The search runs from the end, so it finds the lowest active row; with none active the board
// stays as it is. Refresh changes the number of rows, hence the new placing in each frame.
void ShellExercise::OnLateUpdate() {
    const auto last = std::ranges::find_if(rows.rbegin(), rows.rend(), [](const auto& row) { return row && row->IsActiveSelf(); });
    if (!board || last == rows.rend()) return;
    board->SetSize(TableView::IsUpright() ? uprightBoardSize : boardSize);
    PutAt(*board, TableView::IsUpright() ? (*last)->transform->Position() + belowRows : boardPlace);
}

void ShellExercise::OnEnable() {
    if (!table) return;
    // The slot is exchanged before Put, so that the atom goes to this one; the former is kept for
    // OnDisable to give back.
    usualSlot = std::exchange(table->slotPosition, slot);
    table->EnableInterface();  // the learner may choose any other atom
    if (lastAtom == 0 && !road.empty()) lastAtom = road.front();
    Put(lastAtom);
}

void ShellExercise::OnDisable() {
    if (table && usualSlot) table->slotPosition = usualSlot;
}

// ---- which atom ----

void ShellExercise::Put(int atomicNumber) {
    for (const auto& token : std::vector(table->tokens)) {
        // Nothing happens for the atom that is already current, nor for a number without a token.
        if (token && token->atomicNumber == atomicNumber && token != table->currentToken) return token->Put();
    }
}

void ShellExercise::Next() {
    const int now = table->currentToken ? table->currentToken->atomicNumber : 0;
    // The road must ascend for this to find the next one. With a road of 1, 6, 11 the atom 6 leads
    // to 11; past its end the numbers go on one by one, 11 to 12, and 118 to 1.
    const auto following = std::ranges::find_if(road, [&](int number) { return number > now; });
    Put(following != road.end() ? *following : now % 118 + 1);
}

void ShellExercise::ChooseAnother() { table->RemoveToken(); }

// ---- how far it is ----

void ShellExercise::Refresh() {
    const ElectroPool* pool = table ? table->electroPool.Get() : nullptr;
    const auto* facts = table && table->currentToken ? table->currentToken->Get<ElementFacts>() : nullptr;
    // OnDisable leaves the listeners in place, so changes can arrive while the exercise isn't
    // running.
    if (!pool || !IsRunning()) return;
    const bool isChosen = facts && pool->setUpId != 0;
    if (isChosen) lastAtom = facts->Number();
    const bool isRight = isChosen && table->electroPool->CheckElec(false);
    std::vector<int> electrons;
    for (const auto& line : pool->lines) electrons.push_back(line ? line->ElecCount() : 0);
    // One spare row keeps the number of rows from telling the answer: shells of 2, 8, 1 show four
    // rows, but never more than there are.
    const size_t seen = std::min(pool->gabarito.size() + 1, rows.size());
    for (size_t i = 0; i < rows.size(); ++i) {
        if (rows[i]) rows[i]->SetActive(i < seen);
    }
    // A chosen atom has a setUpId other than 0, which keeps this index from being -1.
    if (view && isChosen) view->uprightTop = pool->GetElecPos(pool->setUpId - 1).y + 2.5f;  // with room for the bar
    if (picture) picture->Show(electrons, int(isRight ? pool->gabarito.size() : seen), isRight);
    if (title) title->SetText(facts ? facts->Name() : "");
    if (nucleus) nucleus->SetText(facts ? Concat("+", facts->Number()) : "");
    if (message) message->SetText(!isChosen ? ElementTerm("ChooseAtom") : isRight ? Praise() : ElectronsLeft());
    if (hint) hint->SetActive(isChosen && !isRight);
    if (next) next->SetActive(isRight);
    if (another) another->SetActive(isChosen);
}

// Needs a current token with facts, which isRight guarantees in Refresh. Where the real shells
// differ from the rule that the learner filled in, the text names the real ones.
std::string ShellExercise::Praise() const {
    const int number = table->currentToken->atomicNumber;
    const auto& facts = *table->currentToken->Get<ElementFacts>();
    const std::vector<int>& rule = table->electroPool->gabarito;
    const std::vector<int> nature = ShellsInNature(number);
    if (nature == rule) return ElementTerm("ShellsRight", {facts.Name(), ShellsToText(rule)});
    return ElementTerm("ShellsException", {facts.NameInText(), ShellsToText(nature)});
}

void ShellExercise::Hint() {
    table->electroPool->CheckElec(true);
    // Set after the check, or a Refresh that the check sets off would overwrite it.
    if (message) message->SetText(FirstMistake());
}

// Goes from the first shell on and names one mistake only. With 2, 8, 1 wanted and 2, 7, 2 placed,
// shell 2 has room, and the surplus in shell 3 isn't mentioned yet. Shells beyond the wanted ones
// must be empty.
std::string ShellExercise::FirstMistake() const {
    const ElectroPool& pool = *table->electroPool;
    for (size_t i = 0; i < pool.lines.size(); ++i) {
        const int electrons = pool.lines[i] ? pool.lines[i]->ElecCount() : 0;
        const int right = i < pool.gabarito.size() ? pool.gabarito[i] : 0;
        if (electrons < right) return ElementTerm("ShellHasRoom", {std::to_string(i + 1)});
        if (electrons > right) return ElementTerm("ShellTooFull", {std::to_string(i + 1), std::to_string(right)});
    }
    return ElectronsLeft();
}

std::string ShellExercise::ElectronsLeft() const {
    return ElementTerm("ElectronsLeft", {std::to_string(table->electroPool->elecs.size())});
}
