#pragma once
#include <vector>

#include "authoring/lesson_editor/content_editor.h"
#include "engine/ui/scroll_view.h"

class QelMCTextEditor;

// A row of cells, each a text.
class QelMCRowEditor : public BasicModularContentEditor, public IQelMCDisplay {
public:
    Ref<RectTransform> contentHolder2D;
    std::vector<Ref<QelMCTextEditor>> myCells;

    SceneObject* GetGO() override { return object; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& content) override;
    void ClosedTag() override;
    std::string GetTextRepresentation() override;
};

// Edits a table. Rows and columns come and go at its end. The columns are as wide as their widest cell.
class QelMCTableEditor : public BasicModularContentEditor, public IQelMCDisplay {
public:
    Ref<RectTransform> contentHolder2D;
    Ref<RectTransform> cellTools;  // where the tools of the chosen cell stand
    float cellLateralPadding = 20;
    std::vector<Ref<QelMCRowEditor>> myRows;
    Ref<Button> removeColumnBtn, addColumnBtn, removeLineBtn, addLineBtn;
    Ref<TextGraphic> columnCountLabel, lineCountLabel;
    Ref<ScrollView> myScrollRect;

    SceneObject* GetGO() override { return object; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void AppendContent(const std::string& content) override;
    void ClosedTag() override;
    void Show() override;
    void OnUpdate() override;
    std::string GetTextRepresentation() override;

    void FillAnew(int lines, int columns);  // of a table that isn't closed yet; cells say where they are
    void AddLine();
    void RemoveLine();
    void AddColumn();
    void RemoveColumn();
    void EnsureConsistentColumnSize();
    void FocusOnInput(const InputField& input);

private:
    int ColumnCount() const;  // of the widest row
    void AddRow(const std::vector<std::string>& texts);
    void AddCell(QelMCRowEditor& row, const std::string& text);
    void WireCell(QelMCTextEditor& cell);
    void Altered();
    void GoOnInNewRow();

    bool isClosed_ = false;
    Ref<SceneObject> followed_;
};
