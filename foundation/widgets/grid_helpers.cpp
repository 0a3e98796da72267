/*
 * Sizes grid cells from the width of a parent or from another rectangle, and breaks a row of items
 * into several rows. The two grid controllers recompute on each update and mark the layout only
 * when a value has changed. The row breaker works once, a frame after its start: it first decides
 * which item goes into which row, then copies the row holder, moves the items, and finally lowers
 * the panel below.
 */
#include "foundation/widgets/grid_helpers.h"

#include <cmath>
#include <utility>

#include "engine/platform/input.h"

REGISTER_COMPONENT(GridCellSizeController, FIELD(cellHeightOverWidth), FIELD(enforceAspectRatio), OPEN_TO_CONTENT);
REGISTER_COMPONENT(UIGridCellSizeController, FIELD(gridElementRef), FIELD(secondaryGridElementRefForVerticalLayout),
                   FIELD(constraintForGridOnVertical), FIELD(spacingPercentageOfHeight), FIELD(spacingPercentageOfTopPadding),
                   FIELD(spacingPercentageOfBottomPadding), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DynamicCellGridController, FIELD(mainHolderMenu), FIELD(singleLineHolder), FIELD(mainHolderSidePadding),
                   FIELD(cover), FIELD(dependentPanelBelow), OPEN_TO_CONTENT);

// Stores the new value and tells whether it differs from the old one, so that callers can spare
// the layout an unneeded pass.
template <class T>
static bool Change(T& value, const T& to) {
    return std::exchange(value, to) != to;
}

// ---- columns that fill the width ----

void GridCellSizeController::Init() {
    // Marked as done even if nothing is found, so a grid added later isn't picked up.
    if (std::exchange(initialized, true)) return;
    myGrid = Get<GridGroup>();
    myParentTransform = static_cast<RectTransform*>(transform)->ParentRect();
}

void GridCellSizeController::SetPreferedSize() {
    Init();
    // Without a column count the row count takes its place; with neither there is nothing to
    // divide by.
    const int count = !myGrid ? 0 : myGrid->columns > 0 ? myGrid->columns : myGrid->rows;
    if (!myParentTransform || count <= 0) return;
    // A width of 320 with paddings of 10 and 10 and three gaps of 5 leaves 285; four columns are
    // then 71.25 wide and, at a ratio of 1.5, 106.875 high.
    const float free = myParentTransform->Width() - myGrid->padding.x - myGrid->padding.z - myGrid->spacing.x * float(count - 1);
    Vec2 cell(free / float(count), myGrid->cellSize.y);
    if (enforceAspectRatio) cell.y = cell.x * cellHeightOverWidth;
    if (Change(myGrid->cellSize, cell)) myGrid->MarkLayout();
}

// ---- cells like another rectangle ----

bool UIGridCellSizeController::UsesSecond() const {
    return secondaryGridElementRefForVerticalLayout && Input().screenSize.x < Input().screenSize.y;
}

void UIGridCellSizeController::OnStart() {
    myGrid = Get<GridGroup>();
    if (!gridElementRef) LogError("No reference element set to grid cell size controller. Disabling self.");
    if (!myGrid) LogError("No grid on grid cell size controller game object. Disabling self.");
    if (!gridElementRef || !myGrid) SetEnabled(false);
    if (myGrid && UsesSecond()) {
        // The column count is set only here, while the cell size follows UsesSecond on each
        // update.
        myGrid->columns = constraintForGridOnVertical;
        myGrid->MarkLayout();
    }
}

void UIGridCellSizeController::OnUpdate() {
    if (!myGrid || !gridElementRef) return;
    const float height = gridElementRef->Height();
    // The height comes from the first reference even when the second gives the cell size. Top and
    // bottom are cut to whole units, 7.5 to 7; the sides keep their values.
    const Vec4 padding(myGrid->padding.x, std::trunc(height * spacingPercentageOfTopPadding), myGrid->padding.z,
                       std::trunc(height * spacingPercentageOfBottomPadding));
    bool isChanged = Change(myGrid->cellSize, (UsesSecond() ? secondaryGridElementRefForVerticalLayout : gridElementRef)->Size());
    // Joined with |= and not ||, which would skip the remaining assignments after the first
    // change.
    isChanged |= Change(myGrid->spacing, Vec2(0, height * spacingPercentageOfHeight));
    isChanged |= Change(myGrid->padding, padding);
    if (isChanged) myGrid->MarkLayout();
}

// ---- rows of items with different widths ----

Routine DynamicCellGridController::CreateWhenMeasured() {
    // Item widths are read from the layout, which needs a frame to set them.
    co_await NextFrame();
    CreateDynamicGridMenu();
}

// Fills each row until the next item no longer fits. With room for 300, gaps of 10 and items of
// 100, two take 210 and a third would need 320, so it opens a new row. Inactive items are left
// out. The result has at least one row, which may be empty.
std::vector<std::vector<Ref<RectTransform>>> DynamicCellGridController::SplitIntoRows() const {
    const auto* row = singleLineHolder->Get<HorizontalGroup>();
    const float room = mainHolderMenu->Width() - mainHolderSidePadding;
    const float padding = row ? row->padding.x + row->padding.z : 0, spacing = row ? row->spacing : 0;
    std::vector<std::vector<Ref<RectTransform>>> rows(1);
    float used = padding;
    for (SceneObject* child : singleLineHolder->object->Children()) {
        auto* item = child->IsActive() ? child->Get<RectTransform>() : nullptr;
        if (!item) continue;
        const float width = item->Width();
        // An item wider than the room still goes into an empty row; otherwise empty rows would
        // pile up before it.
        if (!rows.back().empty() && used + spacing + width > room) {
            rows.emplace_back();
            used = padding;
        }
        used += width + (rows.back().empty() ? 0 : spacing);
        rows.back().push_back(item);
    }
    return rows;
}

// Copying the whole holder keeps its layout settings, but brings copies of its items along, and
// the active ones have to go.
RectTransform* DynamicCellGridController::AddRow() {
    SceneObject* row = singleLineHolder->object->Copy(singleLineHolder->object->Parent());
    for (SceneObject* copied : row->Children()) {
        if (!copied->IsActiveSelf()) continue;
        // Hidden first, so that they take no room in the row until they are destroyed.
        copied->SetActive(false);
        copied->Destroy();
    }
    return row->Get<RectTransform>();
}

void DynamicCellGridController::CreateDynamicGridMenu() {
    if (!mainHolderMenu || !singleLineHolder) return;
    // Settled before any item moves, since moving changes the list of children that is being
    // walked.
    const auto rows = SplitIntoRows();
    std::vector<Ref<RectTransform>> holders;
    for (size_t i = 1; i < rows.size(); ++i) holders.push_back(AddRow());
    for (size_t i = 1; i < rows.size(); ++i) {
        // Row 0 stays in the original holder, so row i belongs to holder i - 1.
        for (const auto& item : rows[i]) item->object->SetParent(holders[i - 1]->object);
    }
    if (cover) cover->SetActive(false);
    if (!dependentPanelBelow) return;
    const auto* column = mainHolderMenu->Get<VerticalGroup>();
    // Three rows of height 40 with gaps of 8 need 2 * 48 = 96 more, and the panel's top edge sinks
    // by that. A single row gives 0.
    const float extra = (singleLineHolder->Height() + (column ? column->spacing : 0)) * float(rows.size() - 1);
    dependentPanelBelow->SetOffsetMax(dependentPanelBelow->OffsetMax() - Vec2(0, extra));
}
