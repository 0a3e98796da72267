/*
 * Enabling marks the toggle of the kept column silently and reports that column once; handlers are
 * added only the first time.
 */
#include "simulations/science/geography/column_chips.h"

REGISTER_COMPONENT(ColumnChips, FIELD(column), FIELD(onColumn), ORDER(100));

void ColumnChips::OnEnable() {
    const bool isNew = !std::exchange(isListening, true);
    for (Toggle* toggle : object->GetAllBelowWithInactive<Toggle>()) {
        const std::string name = toggle->object->Name();
        toggle->SetOnSilently(name == column);
        if (!isNew) continue;
        toggle->onChange.Add(this, [this, name](bool on) {
            // Neither switching off nor the present column is reported.
            if (!on || column == name) return;
            column = name;
            onColumn(name);
        });
    }
    onColumn(column);
}
