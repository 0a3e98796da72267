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
};

// Rows whose columns are as wide as their widest cell. The first row is the head.
class QelMCTable : public QelModularContent, public IQelMCDisplay {
public:
    Ref<RectTransform> contentHolder;
    float cellLateralPadding = 20;
    std::vector<Ref<QelMCRow>> myRows;

    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void ClosedTag() override;
};
