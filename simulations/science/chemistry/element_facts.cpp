/*
 * Turns the mass, family and state of an element, together with the number and code of the token
 * beside it, into texts for tiles, cards and sentences. Words come from the translator at each
 * call and aren't kept, so callers get them in the language of that moment. Without a token, the
 * number is 0 and symbol and name are empty.
 */
#include "simulations/science/chemistry/element_facts.h"

#include "engine/core/text.h"
#include "engine/ui/label.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"
#include "simulations/science/chemistry/periodic_token.h"

REGISTER_COMPONENT(ElementFacts, FIELD(mass), FIELD(state), FIELD(family), OPEN_TO_CONTENT);

std::string ElementTerm(const std::string& id, const std::vector<std::string>& values) {
    std::string text = QelTranslator::GetTerm("PeriodicTable", id);
    // The values go in one after another, so a "{1}" within the first value would be replaced as
    // well.
    for (size_t i = 0; i < values.size(); ++i) text = ReplaceAll(text, Concat("{", i, "}"), values[i]);
    return text;
}

int ElementFacts::Number() const {
    const auto* token = Get<PeriodicToken>();
    return token ? token->atomicNumber : 0;
}

std::string ElementFacts::Symbol() const {
    const auto* token = Get<PeriodicToken>();
    // The first three characters of the code are the number and the rest is the symbol: "026Fe"
    // gives "Fe", and its name is looked up as "NAME_026".
    return token && token->code.size() > 3 ? token->code.substr(3) : "";
}

std::string ElementFacts::Name() const {
    const auto* token = Get<PeriodicToken>();
    return token ? LanguageManager::GetMessage("Elements", "NAME_" + token->code.substr(0, 3), "Translation") : "";
}

std::string ElementFacts::NameInText() const {
    std::string name = Name();
    // The second byte is read below.
    if (name.size() < 2) return name;
    const auto first = uint8_t(name[0]), second = uint8_t(name[1]);
    if (first >= 'A' && first <= 'Z') name[0] = char(first + 32);
    // In UTF-8 these letters take two bytes, and only the second one differs: Ü is C3 9C and ü is
    // C3 BC, 32 more. Other scripts stay as they are.
    if (first == 0xC3 && second >= 0x80 && second <= 0x9E) name[1] = char(second + 32);  // Á to Þ
    return name;
}

std::string ElementFacts::Summary() const {
    std::string text = ElementTerm("One" + family);
    if (!state.empty()) text += " · " + ElementTerm(state);
    // Two decimals below 100, one from there on: 126.904 becomes 126.9. For a mass of 0 the number
    // isn't used.
    const std::string number = LanguageManager::GetCultureInfo().Format(mass, mass < 100 ? 2 : 1);
    return text + " · " + (mass > 0 ? ElementTerm("Mass", {number}) : ElementTerm("Radioactive"));
}

void ElementFacts::OnStart() {
    const auto write = [&](const char* name, const std::string& text) {
        // Labels that are switched off get their text, too; a tile without one of them is left
        // alone.
        SceneObject* place = object->FindWithInactive(name);
        if (auto* label = place ? place->Get<TextGraphic>() : nullptr) label->SetText(text);
    };
    write("Number", std::to_string(Number()));
    write("Symbol", Symbol());
}
