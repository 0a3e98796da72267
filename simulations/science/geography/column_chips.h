#pragma once
#include <string>

#include "engine/ui/toggle.h"

// Toggles that choose a column of a country table: each is named after its column.
class ColumnChips : public Component {
public:
    std::string column;  // at first
    Event<const std::string&> onColumn;

    void OnEnable() override;

private:
    bool isListening = false;
};
