#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "simulations/science/chemistry/element_group.h"
#include "simulations/science/chemistry/periodic_table.h"

// A game: riddles whose answers are elements. It plays as long as its object is there.
class ElementSearch : public Component, public IElementChooser {
public:
    Ref<PeriodicTable> table;
    Ref<SceneObject> groups;        // periods and families by name: hints let them stand out
    std::vector<int> answers;       // atomic numbers; the term "Riddle8" asks for oxygen
    int rounds = 8;                 // riddles of a game
    Ref<TextGraphic> question;
    Ref<SceneObject> hint, next, done;  // what is offered by turns
    Color wrongColor;

    void Begin();
    void Next();
    void Hint();
    void Forgive();  // a wrong answer looks like the others again
    void Choose(PeriodicToken& element) override;
    PeriodicToken* Wanted() const;  // none once all are found

    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowGroup(const std::string& name);
    void EndHint();
    void Ask();
    void Offer(const SceneObject* offered);

    std::vector<int> left;  // the last one is asked now
    bool isFound = false;
    int hints = 0;
    Ref<TokenGroup> shownGroup;
    Ref<PeriodicToken> wrong;
};
