#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The figures of one column. Its smallest and its largest stand apart from the rest, so that a slider that runs from one
// end to the other has room for the countries between them.
struct CountryDataHeader {
    std::string id;
    float outlierMin = 10000001, min = 0, max = 0, outlierMax = -10000001;  // the two smallest, the two largest
    float minProp = 0, maxProp = 0;  // where the slider leaves the smallest one, and where it comes to the largest
    int nvalues = 0;
    float totalValue = 0, totalValue2 = 0;
    float mean = 0;

    void AddValue(float value);
    void CalculateValues();               // once all are added
    float PropToValue(float prop) const;  // prop: the slider's, from 0 to 1
};

// A table in a text: a line of column ids, then a line for each country, which begins with the country's id.
struct CountryTable {
    std::vector<CountryDataHeader> headers;
    std::vector<std::string> headersIds;
    std::vector<std::string> ids;  // countries

    // Hands over each field but the countries' ids; those missing at the end of a line are empty.
    using Keep = std::function<void(const std::string& column, std::string_view field)>;
    void Read(std::string_view text, char separator, const Keep& keep);

    const CountryDataHeader* Find(const std::string& column) const;
    int RowOf(const std::string& country) const;  // -1: none
};

// With a point, whatever the device's language. What doesn't read as a number is 0.
float FigureOf(std::string_view field);
