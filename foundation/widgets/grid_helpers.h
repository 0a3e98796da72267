#pragma once
#include "engine/ui/layout_group.h"

// The columns of the grid beside it fill the width of its parent.
class GridCellSizeController : public Component {
public:
    using Place = RectTransform;

    float cellHeightOverWidth = 1.5f;
    bool enforceAspectRatio = true;

    void Init();
    void SetPreferedSize();
    void OnUpdate() override { SetPreferedSize(); }

private:
    Ref<GridGroup> myGrid;
    Ref<RectTransform> myParentTransform;
    bool initialized = false;
};

// The cells of the grid beside it are as large as another rectangle; on upright screens as a second one.
class UIGridCellSizeController : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> gridElementRef, secondaryGridElementRefForVerticalLayout;
    int constraintForGridOnVertical = 0;  // columns there
    // Shares of the reference's height.
    float spacingPercentageOfHeight = 0, spacingPercentageOfTopPadding = 0, spacingPercentageOfBottomPadding = 0;

    void OnStart() override;
    void OnUpdate() override;

private:
    bool UsesSecond() const;

    Ref<GridGroup> myGrid;
};

// Breaks a row of items into as many rows as the width asks for, once, when their widths are known.
class DynamicCellGridController : public Component {
public:
    using Place = RectTransform;

    Ref<RectTransform> mainHolderMenu;    // a column of rows
    Ref<RectTransform> singleLineHolder;  // the first row, which has all items at first
    float mainHolderSidePadding = 10;
    Ref<SceneObject> cover;                    // hidden once the rows stand
    Ref<RectTransform> dependentPanelBelow;    // makes room for further rows

    void OnStart() override { StartRoutine(CreateWhenMeasured()); }
    void CreateDynamicGridMenu();

private:
    Routine CreateWhenMeasured();
    std::vector<std::vector<Ref<RectTransform>>> SplitIntoRows() const;
    RectTransform* AddRow();
};
