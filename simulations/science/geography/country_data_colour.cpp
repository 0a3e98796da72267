/*
 * Holds a table of countries by columns and colours those whose figure reaches a threshold.
 * ReadFile fills ids and columns side by side, and a row's index ties them together. The colouring
 * methods turn figures into lists of ids and leave the painting to colourControl; the tester
 * repeats this in each frame to try out values.
 */
#include "simulations/science/geography/country_data_colour.h"

#include "engine/core/text.h"

REGISTER_COMPONENT(CountryDataColour, FIELD(colourControl), FIELD(dataFile), FIELD(separator), METHOD(ReadFile), METHOD(ResetColors), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CountryDataColourTester, FIELD(cdc), FIELD(testId), FIELD(testProp), FIELD(testValue), FIELD(testColour), OPEN_TO_CONTENT);

void CountryDataColour::ReadFile() {
    if (dataFile) LogInfo("reading file:", dataFile->text);
    // Reading appends to the columns, so they are emptied first, and before the check for a file:
    // without one, no old rows remain.
    columns.clear();
    Read("", separator, {});  // forgets the former one
    if (!dataFile) return LogWarning("Datafile is null!!");
    Read(dataFile->text, separator, [this](const std::string& column, std::string_view field) { columns[column].emplace_back(field); });
}

std::string CountryDataColour::GetString(const std::string& id, const std::string& headerId) const {
    const int row = RowOf(id);
    if (row < 0) {
        LogWarning("Id not found! [", id, "]");
        return "";
    }
    const auto column = columns.find(headerId);
    if (column == columns.end()) {
        LogWarning("Header not found! [", headerId, "]");
        return "";
    }
    // Relies on each column having a field for each row of ids.
    return column->second[size_t(row)];
}

float CountryDataColour::GetValue(const std::string& id, const std::string& headerId) const { return FigureOf(GetString(id, headerId)); }

// Takes the threshold as a proportion, which the header turns into a value, and returns that
// value; 0 also stands for an unknown header.
float CountryDataColour::SetColourFloatProp(const std::string& headerId, float prop, Color colour) {
    const DataHeader* header = Find(headerId);
    if (!header) {
        LogWarning("Header not found");
        return 0;
    }
    const float threshold = header->PropToValue(prop);
    SetColourFloat(headerId, threshold, colour);
    return threshold;
}

void CountryDataColour::SetColourFloat(const std::string& headerId, float threshold, Color colour) {
    const auto column = columns.find(headerId);
    if (column == columns.end()) return LogWarning("Not found Header");
    static constexpr float kTolerance = 0.001f;
    std::vector<std::string> selected, unavailable;
    for (size_t row = 0; row < ids.size(); ++row) {
        const std::string& field = column->second[row];
        const float figure = FigureOf(field);
        // The tolerance keeps rounding from excluding a country at the threshold: 24.6895 still
        // reaches 24.69.
        if (figure + kTolerance >= threshold) selected.push_back(ids[row]);
        // Negative figures, such as -1, and fields that aren't numbers count as missing and are
        // passed on separately.
        if (figure < 0 || !ParseNumber(field)) unavailable.push_back(ids[row]);
    }
    if (colourControl) colourControl->SetListColour(selected, &unavailable, colour);
}

void CountryDataColour::ResetColors() {
    if (colourControl) colourControl->SetListColour(ids, nullptr, {1, 1, 1, 1});
}

// ---- trying out ----

void CountryDataColourTester::OnCreate() {
    // A cdc that was set in the scene takes precedence over the one on the same object.
    if (!cdc) cdc = Get<CountryDataColour>();
}

void CountryDataColourTester::OnUpdate() {
    if (cdc) testValue = cdc->SetColourFloatProp(testId, testProp, testColour);
}
