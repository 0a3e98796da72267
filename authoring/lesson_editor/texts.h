#pragma once
#include <string>

#include "foundation/text/translator.h"

// What the lesson editor says, in the app's language.
inline std::string EditorText(const std::string& termID, const std::string& english) {
    return QelTranslator::GetTermWithFallback("", termID, english);
}
