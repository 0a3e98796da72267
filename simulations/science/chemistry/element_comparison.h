#pragma once
#include <vector>

#include "simulations/science/chemistry/element_card.h"

// Two places on which elements lie side by side.
class ElementComparison : public Component, public IElementChooser {
public:
    struct Spot {
        Ref<Transform> slot;
        Ref<ElementCard> card;
        Ref<PeriodicToken> element;
    };

    Ref<PeriodicTable> table;
    std::vector<Spot> spots;
    Ref<TextGraphic> sentence;  // says what is different

    void Choose(PeriodicToken& element) override;  // puts it on a place, or back
    void Clear();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Put(Spot& spot, PeriodicToken* element);
    std::string Compare() const;

    size_t oldest = 0;  // makes room for a third one
};
