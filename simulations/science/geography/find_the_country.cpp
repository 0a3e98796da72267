/*
 * Runs a quiz in which the last entry of a shuffled list is the current question. Begin fills the
 * list, Ask puts the question and Answer judges a choice; GoOn waits a moment before the next Ask.
 * A solved country leaves the list and stays coloured, while one that had to be shown goes back to
 * the front and is asked again.
 */
#include "simulations/science/geography/find_the_country.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/math/random.h"
#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(FindTheCountry, FIELD(answers), FIELD(texts), FIELD(questions), FIELD(tries), FIELD(foundColour), FIELD(map),
                   FIELD(question), FIELD(remark), FIELD(onSolved), METHOD(Begin), METHOD(Answer));

std::string FindTheCountry::Text(const std::string& id) const { return LanguageManager::GetMessage(texts, id, "Translation"); }

static std::string NameOf(const std::string& country) { return LanguageManager::GetMessage("NomesPaises", country, "Translation"); }

void FindTheCountry::Say(const std::string& text) const {
    if (remark) remark->SetText(text);
}

void FindTheCountry::Begin() {
    StopRoutines();
    left = answers;
    Shuffle(left);
    // At least one question is asked if there are answers, even when questions is 0 or less.
    left.resize(std::min(left.size(), size_t(std::max(questions, 1))));
    found.clear();
    isWaiting = false;
    Say(Text("FindHint"));
    Ask();
}

void FindTheCountry::OnDisable() {
    StopRoutines();
    found.clear();
    Paint();
}

void FindTheCountry::Ask() {
    wrong = 0;
    // Otherwise the country chosen last could not be the answer to the next question.
    lastAnswer.clear();
    Paint();
    if (left.empty()) {
        Say("");
        if (question) question->SetText(Text("FindDone"));
        return onSolved();
    }
    if (question) question->SetText(Text("Find" + left.back()));
}

void FindTheCountry::Paint() {
    if (!map || !map->countries) return;
    MeshsColorControl::Colours colours;
    for (const std::string& country : found) colours[country] = foundColour;
    map->countries->SetColours(colours);
}

void FindTheCountry::Answer(const std::string& country) {
    if (!object->IsActive() || left.empty() || country.empty() || isWaiting || country == lastAnswer) return;
    lastAnswer = country;
    // A copy, because pop_back below destroys the entry.
    const std::string right = left.back();
    if (country != right) {
        Say(ReplaceAll(Text("FindWrong"), "{0}", NameOf(country)));
        // With 3 tries the third wrong choice shows the country; without a map the question simply
        // stays open.
        if (++wrong < tries || !map) return;
        Say(ReplaceAll(Text("FindShown"), "{0}", NameOf(right)));
        // Must be set before Select, whose call back into Answer would otherwise count as a
        // choice.
        isWaiting = true;
        map->Select(right);  // comes back here
        left.pop_back();
        left.insert(left.begin(), right);  // and is asked again at the end
    } else {
        Say(ReplaceAll(Text("FindRight"), "{0}", NameOf(right)));
        isWaiting = true;
        found.push_back(right);
        left.pop_back();
    }
    StartRoutine(GoOn());
}

Routine FindTheCountry::GoOn() {
    co_await Seconds(2.5f);
    isWaiting = false;
    if (map) map->ShowAll();
    Ask();
}
