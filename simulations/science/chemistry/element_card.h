#pragma once
#include "engine/ui/label.h"
#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/periodic_token.h"

// Tells of the element that lies on a place.
class ElementCard : public Component {
public:
    Ref<PeriodicTable> table;  // whose slot it belongs to; none: somebody calls Show
    Ref<TextGraphic> title, summary, shells;
    Ref<SceneObject> filled, empty;  // seen with and without an element

    void Show(const PeriodicToken* element);

    void OnCreate() override;
    void OnEnable() override { ShowCurrent(); }

private:
    void ShowCurrent();
};
