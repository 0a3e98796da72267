/*
 * Reads a table of countries into columns of figures and paints the map by one of them. ReadFile
 * has to come before PaintByRanges, which looks its column up by the header; row n of a column
 * belongs to the country ids[n], so both must be equally long.
 */
#include "simulations/science/geography/paint_map_by_range.h"

REGISTER_RECORD(PaintMapByRange::PaintRange, FIELD(min), FIELD(max), FIELD(paintColor));
REGISTER_COMPONENT(PaintMapByRange, FIELD(colourControl), FIELD(dataFile), FIELD(separator), FIELD(thresholds), METHOD(ReadFile),
                   METHOD(PaintByRanges), METHOD(ResetColors), OPEN_TO_CONTENT);

void PaintMapByRange::ReadFile() {
    columns.clear();
    Read("", separator, {});  // forgets the former one
    if (!dataFile) return;
    Read(dataFile->text, separator, [this](const std::string& column, std::string_view field) { columns[column].push_back(FigureOf(field)); });
}

void PaintMapByRange::PaintByRanges(const std::string& headerId) {
    const auto column = columns.find(headerId);
    if (column == columns.end()) return LogWarning("Not found Header");
    static constexpr float kTolerance = 0.001f;
    MeshsColorControl::Colours colours;
    for (const PaintRange& range : thresholds) {
        for (size_t row = 0; row < ids.size(); ++row) {
            // Both comparisons below are strict, and the tolerance decides at the borders: with
            // ranges 0 to 10 and 10 to 20, a figure of 10 becomes 10.001 and falls only into the
            // second.
            const float figure = column->second[row] + kTolerance;
            if (range.min < figure && figure < range.max) colours[ids[row]] = range.paintColor;
        }
    }
    if (colourControl) colourControl->SetColours(colours);
}

void PaintMapByRange::ResetColors() {
    if (colourControl) colourControl->SetListColour(ids, nullptr, {1, 1, 1, 1});
}
