#pragma once
#include <string>

// Writes figures from fractions to trillions short enough to be read: 12345678 as "12.35 million".
struct UnitFormater {
    static inline const std::string unitFile = "UnitiesDescription";
    static inline const std::string unitId = "SCALE_";  // and the power of ten in two digits
    static constexpr int scaleN = 2;                    // decimals

    static std::string FormatData(float data);
};

// The same with the unit of a column: "8.52 million km²".
struct CountryDataFormater {
    static inline const std::string formatFile = "MeasureUnitNames";  // units by column

    static std::string FormatData(float data, const std::string& dataId);
};
