#include "accounts/analytics/analytics.h"

REGISTER_COMPONENT(QelAnalyticsHandler);

void QelAnalyticsHandler::RegisterEvent(const std::string&, const Parameters&) {}
