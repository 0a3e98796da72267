/*
 * Gathers rows and cells while a table is read, then gives the cells of a column common widths.
 * Cells enter a row and rows enter the table through AddContentToDisplay; ClosedTag then compares
 * the counts, marks the head and fits the columns, so the rows must be complete by then. OnUpdate
 * fits them again when the letters change size, and PlaceChildren widens the holder beyond its
 * place when the columns cannot shrink further.
 */
#include "lesson_player/elements/table.h"

#include <algorithm>

#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCRow, BASE(QelModularContent), FIELD(contentHolder), FIELD(headerBackgroudGO));
REGISTER_COMPONENT(QelMCTable, BASE(QelModularContent), FIELD(contentHolder), FIELD(cellLateralPadding),
                   ORDER(10));  // after its texts have taken a new size

// ---- row ----

void QelMCRow::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    cells.clear();
    if (!contentHolder) contentHolder = MyRect();
}

// The content gets its parent before the check, so something other than a text is still placed in
// the row but is neither counted nor fitted as a cell.
void QelMCRow::AddContentToDisplay(IQelModularContent* content) {
    content->SetParent(contentHolder, false);
    auto* cell = content->GetGO()->Get<QelMCText>();
    if (!cell) return LogError("Adding a content to a row that doesn't have a QelMCText?");
    cells.push_back(cell);
}

void QelMCRow::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [tr] row should not receive extra text content. Did you forget to add a [td] or use // to comment? \n Content: ", line);
}

void QelMCRow::DoneAppending() {
    QelModularContent::DoneAppending();
    MyRect()->MarkLayout();
}

void QelMCRow::MarkAsHeader() {
    if (headerBackgroudGO) headerBackgroudGO->SetActive(true);
    for (const auto& cell : cells) {
        if (!cell || !cell->text) continue;
        cell->isBold = true;
        cell->FontStyleChanged();
    }
}

// ---- table ----

void QelMCTable::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    myRows.clear();
    if (!contentHolder) contentHolder = MyRect();
}

void QelMCTable::AddContentToDisplay(IQelModularContent* content) {
    content->SetParent(contentHolder, false);
    auto* row = content->GetGO()->Get<QelMCRow>();
    if (!row) return LogError("Adding content to table that is not a Row. Will probably result in errors.");
    myRows.push_back(row);
}

void QelMCTable::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [Table] should not receive extra text content. Did you forget to add a [td] or use // to comment? \n Content: ", line);
}

void QelMCTable::DoneAppending() {
    QelModularContent::DoneAppending();
    MyRect()->MarkLayout();
}

void QelMCTable::ClosedTag() {
    // Without rows isClosed_ stays false, so OnUpdate does not try to fit the columns either.
    if (myRows.empty()) return LogError("No rows in table, this seems to be an error.");
    size_t columns = 0;
    for (const auto& row : myRows) columns = std::max(columns, row->cells.size());
    for (const auto& row : myRows) {
        // Rows of 3, 3 and 2 cells log one error, and the table is still laid out with three
        // columns.
        if (row->cells.size() == columns) continue;
        LogError("Different column count in Table, for now it is not supported, consider adding empty cells.");
    }
    isClosed_ = true;
    // Comes before the fitting, because bold letters need more width.
    myRows[0]->MarkAsHeader();
    FitColumns();
    QelMCManager::RebuildLayoutForElement(contentHolder, 1);
}

static constexpr float kTightPadding = 8;  // where there is no room for more; as the cell's template has it

// Words share a text's width by their letters, near enough to keep the longest one whole.
static float LongestWord(const RichLabel& label, float width) {
    const std::string& text = label.Text();
    size_t longest = 0;
    for (size_t start = 0; start < text.size();) {
        // After the last separator the search finds nothing, and the end of the text closes the
        // word and the loop.
        const size_t end = std::min(text.find_first_of(" \n", start), text.size());
        longest = std::max(longest, end - start);
        start = end + 1;
    }
    // For "a longer word", 13 bytes and 130 wide, the longest word has 6: 130 * 1.2 * 6 / 13 = 72.
    // A lone word would get 156 and is held to 130.
    return text.empty() ? 0 : std::min(width, width * 1.2f * float(longest) / float(text.size()));
}

// Needs two passes, since a cell's width depends on its whole column. In Width, whole is the
// widest text on one line and least the width below which the column should not wrap.
void QelMCTable::FitColumns() {
    struct Width {
        float whole = 0, least = 0;
    };
    std::vector<Width> widths;
    for (const auto& row : myRows) {
        if (!row) continue;
        // Rows may differ in length, so the list grows to the longest one.
        widths.resize(std::max(widths.size(), row->cells.size()));
        for (size_t i = 0; i < row->cells.size(); ++i) {
            const QelMCText* cell = row->cells[i];
            if (!cell || !cell->text) continue;
            const float width = cell->text->PreferredWidth();
            // With letters of 20, a text 300 wide whose longest word takes 72 keeps 160, which is
            // eight letter sizes. A text only 50 wide keeps 50.
            const float least = std::max(LongestWord(*cell->text, width), std::min(width, 8 * cell->text->FontSize()));
            widths[i] = {std::max(widths[i].whole, width), std::max(widths[i].least, least)};
        }
    }
    for (const auto& row : myRows) {
        for (size_t i = 0; row && i < row->cells.size(); ++i) {
            const QelMCText* cell = row->cells[i];
            if (!cell || !cell->text || !cell->layout) continue;
            // A whole of 300 and a least of 160 become a preferred width of 340 with the default
            // padding and a minimum of 176.
            cell->layout->SetPreferredWidth(widths[i].whole + 2 * cellLateralPadding);
            cell->layout->Set(cell->layout->minWidth, widths[i].least + 2 * kTightPadding);
            cell->text->SetAlign(TextAlign::Center);
        }
    }
    fittedTo_ = QelMCText::BodySize();
}

void QelMCTable::Show() { OnUpdate(); }

void QelMCTable::ScreenChanged() {
    QelModularContent::ScreenChanged();
    // No real letter size is 0, so the next OnUpdate measures again.
    fittedTo_ = 0;  // its cells forget their widths, too
}

void QelMCTable::OnUpdate() {
    if (isClosed_ && fittedTo_ != QelMCText::BodySize()) FitColumns();
}

void QelMCTable::PlaceChildren(int axis) {
    // A table that holds its rows itself is left alone, as it would otherwise resize its own
    // rectangle.
    if (axis != 0 || !contentHolder || contentHolder.Get() == MyRect()) return;
    const float least = contentHolder->Wish(SizeKind::Min, 0), room = MyRect()->Width();
    // In a place 600 wide, columns that need 750 get 750 and scroll, while columns that need 400
    // are spread over 600.
    contentHolder->ResizeInLayout(0, std::max(room, least));
    const auto* view = Get<ScrollView>();
    auto* rows = contentHolder->Get<VerticalGroup>();
    const Scrollbar* bar = view ? view->horizontalBar.Get() : nullptr;
    // Makes room for the scrollbar while the table is too wide and takes it back once it fits.
    if (bar && rows) rows->SetPadding({0, 0, 0, least > room ? bar->Get<RectTransform>()->Height() : 0});
}
