#pragma once
#include "lesson_player/core/content_element.h"

class QelMCText;

// A row of cells, each a text.
class QelMCRow : public QelModularContent, public IQelMCDisplay {
public:
    Ref<RectTransform> contentHolder;  // none: its own rectangle
    Ref<SceneObject> headerBackgroudGO;
    std::vector<Ref<QelMCText>> cells;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void ClosedTag() override {}
    void MarkAsHeader();
};

// Rows whose columns are as wide as their widest cell. The first row is the head. A table that is wider than its place
// wraps its texts, down to the longest words, and then scrolls sideways.
class QelMCTable : public QelModularContent, public IQelMCDisplay, public LayoutPart {
public:
    Ref<RectTransform> contentHolder;  // none: its own rectangle
    float cellLateralPadding = 20;
    std::vector<Ref<QelMCRow>> myRows;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void ClosedTag() override;
    void ScreenChanged() override;
    void OnUpdate() override;

    void PlaceChildren(int axis) override;

private:
    void FitColumns();

    bool isClosed_ = false;
    float fittedTo_ = 0;  // size of letters that the columns were measured with
};
