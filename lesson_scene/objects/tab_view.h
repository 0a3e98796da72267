#pragma once
#include "engine/core/component.h"

// On the content of a tab beside the 3D view. Where it has one button that leads to a view, opening the tab leads there, too.
class TabLeadsToItsView : public Component {
public:
    void OnEnable() override { StartRoutine(Lead()); }

private:
    Routine Lead();
};
