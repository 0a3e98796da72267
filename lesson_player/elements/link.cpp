/*
 * Turns a tag with a url into a button that opens the address, gathering the label's lines until
 * the tag is complete. An element without its label, its button or a url disables itself, and
 * DoneAppending then leaves the label alone.
 */
#include "lesson_player/elements/link.h"

#include "accounts/analytics/analytics.h"
#include "engine/platform/device.h"

REGISTER_COMPONENT(QelMCExternalLink, BASE(QelModularContent), FIELD(text), FIELD(myOpenButton));

void QelMCExternalLink::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    if (!text || !myOpenButton || !properties.Has("url")) {
        LogError("No Text, url or button component in QELMCExternalLink.");
        return SetEnabled(false);
    }
    myOpenButton->onClick.Add(this, &QelMCExternalLink::Open);
    text->ClearText();
}

void QelMCExternalLink::Open() {
    const std::string& url = objProperties.Get("url");
    LogInfo("Opening external link: ", url);
    // Only an address that OpenAddress reports as opened is counted.
    if (OpenAddress(url)) QelAnalyticsHandler::RegisterEvent("OpeningExternalLink", {{"Link", url}});
}

void QelMCExternalLink::AppendContent(const std::string& line) {
    lines_ += line;
    lines_ += '\n';
}

void QelMCExternalLink::DoneAppending() {
    if (IsEnabled()) text->SetText(FromContentLines(Trim(std::exchange(lines_, ""))));
}
