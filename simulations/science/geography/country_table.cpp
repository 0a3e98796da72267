/*
 * Reads separated text into rows of countries and per-column figures, and maps a slider's share to
 * a value. Read feeds each positive figure to its column's AddValue and ends with CalculateValues,
 * after which PropToValue can be used.
 */
#include "simulations/science/geography/country_table.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/math/vector.h"

// A beaten extreme moves to second place: 4, 3, 9 leave outlierMin 3, min 4, max 4 and outlierMax
// 9.
void CountryDataHeader::AddValue(float value) {
    ++nvalues;
    totalValue += value;
    totalValue2 += value * value;
    // What stood there before the first two figures is none of them, however large these are.
    if (nvalues == 1 || value > outlierMax) {
        max = std::exchange(outlierMax, value);
    } else if (nvalues == 2 || value > max) {
        max = value;
    }
    if (nvalues == 1 || value < outlierMin) {
        min = std::exchange(outlierMin, value);
    } else if (nvalues == 2 || value < min) {
        min = value;
    }
}

// Call it once for each filling, since it clears the count that it divides by.
void CountryDataHeader::CalculateValues() {
    const auto count = float(nvalues);
    minProp = 1 / count;
    maxProp = 1 - 1 / count;
    mean = totalValue / count;
    nvalues = 0;
    totalValue = totalValue2 = 0;
}

// For 2, 4, 6, 8, 30 the bounds are 0.2 and 0.8; a share of 0.9 is halfway through the last part
// and gives 8 + 0.5 * 22 = 19.
float CountryDataHeader::PropToValue(float prop) const {
    const float p = Clamp01(prop);
    if (p < minProp) return outlierMin + Clamp01(p / minProp) * (min - outlierMin);
    if (p > maxProp) return max + Clamp01((p - maxProp) / (1 - maxProp)) * (outlierMax - max);
    return min + Clamp01((p - minProp) / (maxProp - minProp)) * (max - min);
}

float FigureOf(std::string_view field) {
    const float figure = ParseNumber(field).value_or(0);
    return std::isfinite(figure) ? figure : 0;
}

void CountryTable::Read(std::string_view text, char separator, const Keep& keep) {
    headers.clear();
    headersIds.clear();
    ids.clear();
    const auto lines = Split(text, '\n');
    if (lines.size() < 2) return;

    // Dropped duplicates shift the columns: in "ID;A;A;B", B is header 2 but field 3.
    std::vector<size_t> places;  // of each column in its line
    const auto names = Split(Trim(lines[0]), separator);
    for (size_t i = 0; i < names.size(); ++i) {
        std::string name(names[i]);
        if (std::ranges::find(headersIds, name) != headersIds.end()) {
            LogWarning("A table of countries has two columns \"", name, "\": only the first counts");
            continue;
        }
        headers.push_back({.id = name});
        headersIds.push_back(std::move(name));
        places.push_back(i);
    }
    for (size_t line = 1; line < lines.size(); ++line) {
        const auto fields = Split(Trim(lines[line]), separator);
        ids.emplace_back(Trim(fields[0]));
        for (size_t column = 1; column < headers.size(); ++column) {
            const std::string_view field = places[column] < fields.size() ? Trim(fields[places[column]]) : "";
            const float figure = FigureOf(field);
            // Zero and negative figures, such as -1 for a missing one, stay out of the extremes
            // and the mean, but their text is still handed over.
            if (figure > 0) headers[column].AddValue(figure);
            keep(headersIds[column], field);
        }
    }
    for (CountryDataHeader& header : headers) header.CalculateValues();
}

// The pointer leads into headers, so the next Read makes it invalid.
const CountryDataHeader* CountryTable::Find(const std::string& column) const {
    const auto found = std::ranges::find(headers, column, &CountryDataHeader::id);
    return found == headers.end() ? nullptr : &*found;
}

int CountryTable::RowOf(const std::string& country) const {
    const auto found = std::ranges::find(ids, country);
    return found == ids.end() ? -1 : int(found - ids.begin());
}
