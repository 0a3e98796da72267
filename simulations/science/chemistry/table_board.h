#pragma once
#include <optional>

#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/table_view.h"

// Where elements are looked at: a board in the gap of the table. On phones it is larger, and rises from the lower edge of the
// screen when it is needed.
class TableBoard : public Component {
public:
    Ref<PeriodicTable> table;
    Ref<TableView> view;
    Vec2 size{960, 270}, phoneSize{940, 400};  // of its sheets, which have a hundred units for one of the scene

    void OnStart() override;
    void OnLateUpdate() override;

private:
    void SetSize(Vec2 to);
    bool IsNeeded() const;

    Vec3 place{0};  // in the gap
    std::optional<bool> wasOnPhone;
};
