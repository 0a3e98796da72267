/*
 * Lets the author edit a table of text cells and writes it back as nested tags. The table keeps
 * its rows, and each row its cells, in lists that have to match what stands in the scene: the
 * lists serve for counting, measuring and removing, the scene's children for writing. Cells made
 * before ClosedTag are wired there all at once, later ones as they are added. Each change to text,
 * rows or columns ends in EnsureConsistentColumnSize, which also updates the counts and buttons.
 * OnUpdate follows the focus, to scroll to a cell and to add a row on Tab.
 */
#include "authoring/lesson_editor/table_editor.h"

#include <algorithm>

#include "authoring/lesson_editor/lesson_editor.h"
#include "authoring/lesson_editor/source_lines.h"
#include "authoring/lesson_editor/tag_specs.h"
#include "authoring/lesson_editor/text_editor.h"
#include "engine/ui/layout_element.h"

REGISTER_COMPONENT(QelMCRowEditor, BASE(BasicModularContentEditor), FIELD(contentHolder2D));
REGISTER_COMPONENT(QelMCTableEditor, BASE(BasicModularContentEditor), FIELD(contentHolder2D), FIELD(cellTools), FIELD(cellLateralPadding),
                   FIELD(removeColumnBtn), FIELD(addColumnBtn), FIELD(removeLineBtn), FIELD(addLineBtn), FIELD(columnCountLabel),
                   FIELD(lineCountLabel), FIELD(myScrollRect));

// Also what doesn't belong there, so that it stays in the file.
static void WriteAllIn(std::string& text, const RectTransform* holder) {
    // Goes by the children in the scene, because myRows and myCells leave out whatever isn't a row
    // or a text cell.
    for (SceneObject* child : holder->object->Children()) WriteElement(text, child);
}

// ---- row ----

void QelMCRowEditor::AddContentToDisplay(IQelModularContent* content) {
    content->SetHolder(this);
    // Placed before its kind is checked, so that even an unfit element is among the children that
    // get written.
    content->SetParent(contentHolder2D ? contentHolder2D.Get() : MyRect(), false);
    auto* cell = content->GetGO()->Get<QelMCTextEditor>();
    if (!cell) return LogError("Adding a content to a row that is not a text (td), this is a problem;");
    myCells.push_back(cell);
}

// Complains about the text but still hands it to the base class instead of dropping it.
void QelMCRowEditor::AppendContent(const std::string& content) {
    if (Trim(content).empty()) return;
    LogError("A [tr] row should not receive extra text content. Did you forget to add a [td] or use // to comment? \n Content: ", content);
    BasicModularContentEditor::AppendContent(content);
}

void QelMCRowEditor::ClosedTag() { EditorTagSpecs::GetInstance().TakeKeptLines(object); }

std::string QelMCRowEditor::GetTextRepresentation() {
    std::string text = WriteTag(object, "tr", objProperties, myContent, labels);
    WriteAllIn(text, contentHolder2D ? contentHolder2D.Get() : MyRect());
    WriteEnd(text, object);
    return text;
}

// ---- table: reading and writing ----

void QelMCTableEditor::AddContentToDisplay(IQelModularContent* content) {
    content->SetHolder(this);
    content->SetParent(contentHolder2D ? contentHolder2D.Get() : MyRect(), false);
    auto* row = content->GetGO()->Get<QelMCRowEditor>();
    if (!row) return LogError("Adding a content to a table that is not a row, this is a problem;");
    // Only real rows get into this list, so the code that counts and measures needn't check their
    // kind.
    myRows.push_back(row);
}

void QelMCTableEditor::AppendContent(const std::string& content) {
    if (Trim(content).empty()) return;
    LogError("A [Table] should not receive extra text content. Did you forget to add a [td] or use // to comment? \n Content: ", content);
    BasicModularContentEditor::AppendContent(content);
}

// Wires what was read, or what FillAnew made. Until isClosed_ is set, AddCell leaves the wiring to
// this loop, so no cell is wired twice.
void QelMCTableEditor::ClosedTag() {
    EditorTagSpecs::GetInstance().TakeKeptLines(object);
    for (const auto& row : myRows) {
        for (const auto& cell : row->myCells) WireCell(*cell);
    }
    if (removeColumnBtn) removeColumnBtn->onClick.Add(this, &QelMCTableEditor::RemoveColumn);
    if (addColumnBtn) addColumnBtn->onClick.Add(this, &QelMCTableEditor::AddColumn);
    if (removeLineBtn) removeLineBtn->onClick.Add(this, &QelMCTableEditor::RemoveLine);
    if (addLineBtn) addLineBtn->onClick.Add(this, &QelMCTableEditor::AddLine);
    isClosed_ = true;
    EnsureConsistentColumnSize();
}

std::string QelMCTableEditor::GetTextRepresentation() {
    std::string text = WriteTag(object, "Table", objProperties, myContent, labels);
    WriteAllIn(text, contentHolder2D ? contentHolder2D.Get() : MyRect());
    WriteEnd(text, object);
    return text;
}

// ---- rows and columns ----

int QelMCTableEditor::ColumnCount() const {
    // The longest row decides: rows of 2, 3 and 1 cells make 3 columns. A table without rows has
    // 0.
    size_t most = 0;
    for (const auto& row : myRows) most = std::max(most, row->myCells.size());
    return int(most);
}

// Needs at least one row in myRows, and the cell must already be in its row, or a cell of the
// first row wouldn't be recognised as a header.
void QelMCTableEditor::WireCell(QelMCTextEditor& cell) {
    cell.SetParentOverrideForOptionsPanel(cellTools);
    if (!cell.input) return;
    // Widths are measured again on every change of text, so a column grows and shrinks while the
    // author types.
    cell.input->onChange.Add(this, [this](const std::string&) { EnsureConsistentColumnSize(); });
    if (cell.input->label) cell.input->label->SetAlign(TextAlign::Center);  // as lessons show them
    if (std::ranges::count(myRows.front()->myCells, &cell, &Ref<QelMCTextEditor>::Get)) cell.ShowAsHeader();
}

void QelMCTableEditor::AddCell(QelMCRowEditor& row, const std::string& text) {
    auto* cell = EditorTagSpecs::GetInstance().Make<QelMCTextEditor>("td");
    if (!cell) return;
    cell->AppendContent(text);
    cell->DoneAppending();
    // Comes before the wiring, which searches the first row for this cell.
    row.AddContentToDisplay(cell);
    if (isClosed_) WireCell(*cell);
}

void QelMCTableEditor::AddRow(const std::vector<std::string>& texts) {
    auto* row = EditorTagSpecs::GetInstance().Make<QelMCRowEditor>("tr");
    if (!row) return;
    // The row joins the table before it gets its cells, because wiring a cell looks at the first
    // row, and in an empty table that is this one.
    AddContentToDisplay(row);
    for (const std::string& text : texts) AddCell(*row, text);
}

// The texts give line and column, both from 0: a table of 2 by 2 reads "0 x 0", "0 x 1", then "1 x
// 0", "1 x 1".
void QelMCTableEditor::FillAnew(int lines, int columns) {
    for (int line = 0; line < lines; ++line) {
        std::vector<std::string> texts;
        for (int column = 0; column < columns; ++column) texts.push_back(Concat(line, " x ", column));
        AddRow(texts);
    }
}

void QelMCTableEditor::AddLine() {
    // As many empty cells as there are columns, but at least one, so that GoOnInNewRow finds a
    // cell to focus.
    AddRow(std::vector<std::string>(size_t(std::max(ColumnCount(), 1))));
    Altered();
}

// At least one row stays. The row leaves the list as well as the scene, or it would still be
// counted and measured.
void QelMCTableEditor::RemoveLine() {
    if (myRows.size() < 2) return LogInfo("Cannot remove last line.");
    for (const auto& cell : myRows.back()->myCells) cell->DeleteRequested();  // its tools may stand elsewhere
    myRows.back()->DeleteRequested();
    myRows.pop_back();
    Altered();
}

// Brings every row to the same length, one more than the longest had: rows of 3 and 1 cells both
// end with 4.
void QelMCTableEditor::AddColumn() {
    const size_t columns = size_t(ColumnCount()) + 1;
    for (const auto& row : myRows) {
        while (row->myCells.size() < columns) AddCell(*row, "");
    }
    Altered();
}

void QelMCTableEditor::RemoveColumn() {
    const size_t columns = size_t(ColumnCount());
    if (columns < 2) return LogInfo("Cannot remove last column.");
    for (const auto& row : myRows) {
        // Shorter rows have no cell in the last column and keep what they have: 3 and 1 cells
        // become 2 and 1.
        if (row->myCells.size() < columns) continue;
        row->myCells.back()->DeleteRequested();
        row->myCells.pop_back();
    }
    Altered();
}

void QelMCTableEditor::Altered() {
    EnsureConsistentColumnSize();
    QelMCLessonEditor::LessonWasAltered();
}

// ---- how it looks ----

void QelMCTableEditor::Show() {
    for (const auto& row : myRows) {
        for (const auto& cell : row->myCells) cell->Show();
    }
    EnsureConsistentColumnSize();
}

// Takes two passes, since a column's width is known only after all rows are measured. With a
// padding of 5, labels of 40 and 90 make their column 100 wide; a lone label of 40 is raised to 60
// and gives 70.
void QelMCTableEditor::EnsureConsistentColumnSize() {
    constexpr float kLeast = 60;  // an empty cell can still be hit
    // One entry for each column of the longest row, so the index of a cell always fits.
    std::vector<float> widths(size_t(ColumnCount()), kLeast);
    for (const auto& row : myRows) {
        for (size_t i = 0; i < row->myCells.size(); ++i) {
            const InputField* input = row->myCells[i]->input;
            if (input && input->label) widths[i] = std::max(widths[i], input->label->PreferredWidth());
        }
    }
    for (const auto& row : myRows) {
        for (size_t i = 0; i < row->myCells.size(); ++i) {
            if (auto* layout = row->myCells[i]->Get<LayoutElement>()) layout->SetPreferredWidth(widths[i] + 2 * cellLateralPadding);
        }
    }
    if (lineCountLabel) lineCountLabel->SetText(Concat(myRows.size()));
    if (columnCountLabel) columnCountLabel->SetText(Concat(widths.size()));
    // The same limits as in RemoveLine and RemoveColumn, so the buttons go dead where those would
    // refuse.
    if (removeLineBtn) removeLineBtn->SetInteractable(myRows.size() > 1);
    if (removeColumnBtn) removeColumnBtn->SetInteractable(widths.size() > 1);
}

// Tab leads from the last cell into a new row, as in other tables; from an empty row it leads on.
void QelMCTableEditor::GoOnInNewRow() {
    const KeyboardInput& keys = Input().keyboard;
    // With Shift, Tab leads backwards, so that is left alone. Nothing happens either if no field
    // had the focus before.
    if (!keys.Pressed(Key::Tab) || keys.Held(Key::LeftShift) || keys.Held(Key::RightShift) || !followed_ || myRows.empty()) return;
    const auto& cells = myRows.back()->myCells;
    // followed_ still holds the focus from before this press. The row is added only if that was
    // the last cell and the focus has already left it.
    const bool isLast = !cells.empty() && cells.back()->input->object == followed_.Get() && FocusedObject() != followed_.Get();
    if (!isLast || std::ranges::all_of(cells, [](const auto& cell) { return cell->input->Text().empty(); })) return;
    AddLine();
    // After AddLine the last row is the new one, so writing goes on in its first cell.
    SetFocus(myRows.back()->myCells.front()->input->object, true);
}

// A wide table scrolls to the cell that is being written in.
void QelMCTableEditor::OnUpdate() {
    // Has to run before followed_ is updated below, or the cell that Tab has just left would be
    // forgotten.
    GoOnInNewRow();
    SceneObject* focused = IsTypingText() ? FocusedObject() : nullptr;
    if (followed_.Get() == focused) return;
    followed_ = focused;
    // followed_ may be a field elsewhere in the editor; the table scrolls only for fields of its
    // own.
    const auto* input = focused && focused->IsBelow(object) ? focused->Get<InputField>() : nullptr;
    if (input) FocusOnInput(*input);
}

void QelMCTableEditor::FocusOnInput(const InputField& input) {
    // The cast relies on every input field having a RectTransform as its transform.
    if (myScrollRect) myScrollRect->Reveal(*static_cast<RectTransform*>(input.transform));
}
