#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/core/component.h"

// Tells the analytics service what happens in the app, where that is switched on.
class QelAnalyticsHandler : public Component {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    static void RegisterEvent(const std::string& eventName, const Parameters& parameters = {});
};
