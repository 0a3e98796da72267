#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

// What is known of the element whose token it stands on. It writes number and symbol on its tile.
class ElementFacts : public Component {
public:
    float mass = 0;  // in atomic mass units; 0: no lasting form exists
    std::string family, state;  // terms of the lesson; no state: nobody has ever seen a piece of it

    int Number() const;
    std::string Symbol() const;
    std::string Name() const;       // in the learner's language
    std::string NameInText() const;  // as it stands within a sentence
    std::string Summary() const;    // family, state and mass in a line

    void OnStart() override;
};
// A text of the lesson, with what stands for "{0}", "{1}" ...
std::string ElementTerm(const std::string& id, const std::vector<std::string>& values = {});
