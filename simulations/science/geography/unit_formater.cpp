/*
 * Writes a figure as a short text: it is divided by a power of ten that the translations have a
 * word for, formatted for the culture and followed by that word. CountryDataFormater adds the unit
 * of the column.
 */
#include "simulations/science/geography/unit_formater.h"

#include <cmath>

#include "engine/core/text.h"
#include "foundation/text/language_manager.h"

static constexpr const char* kFolder = "Translation";

// The largest power of ten up to this one that has a word.
static int ScaleUpTo(int power, std::string& word) {
    for (; power >= 0; --power) {
        const std::string id = Concat(UnitFormater::unitId, power < 10 ? "0" : "", power);
        if (LanguageManager::CheckMessage(UnitFormater::unitFile, id, kFolder) != LanguageManager::tokenFound) continue;
        word = " " + LanguageManager::GetMessage(UnitFormater::unitFile, id, kFolder);
        return power;
    }
    return 0;
}

std::string UnitFormater::FormatData(float data) {
    // Zero has no logarithm and is treated as power 0.
    const double size = std::abs(data), power = size > 0 ? std::log10(size) : 0;
    // Small figures get more decimals: 0.004 has the power -2.4, so 2 + 2 = 4 decimals give
    // 0.0040, which is shortened below to 0.004.
    int decimals = power >= 0 ? scaleN : scaleN + int(-power);
    std::string word;
    const auto shown = float(data / std::pow(10., ScaleUpTo(power >= 0 ? int(power) : 0, word)));

    const Culture& culture = LanguageManager::GetCultureInfo();
    std::string text = culture.Format(shown, decimals);
    // Formatted again instead of cut, so that 5.00 loses its decimal sign too and becomes 5.
    if (text.ends_with('0')) text = culture.Format(shown, decimals - (text.ends_with("00") ? 2 : 1));
    return text + word;
}

std::string CountryDataFormater::FormatData(float data, const std::string& dataId) {
    return Concat(UnitFormater::FormatData(data), ' ', LanguageManager::GetMessage(formatFile, dataId, kFolder));
}
