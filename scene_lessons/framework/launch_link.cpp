/*
 * Takes the stored link apart: first the plan files it carries, then, if asked, the plan to open.
 * It runs on creation and whenever the app regains focus, so a link that has been acted on must be
 * cleared.
 */
#include "scene_lessons/framework/launch_link.h"

#include "engine/platform/address.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "scene_lessons/framework/plan_files.h"
#include "scene_lessons/framework/sd_loader.h"

REGISTER_COMPONENT(iOS_URLSchemeLoader);

static constexpr const char* kStoredLink = "urlSchemeArgs";

// Gives at least one piece, even for an empty text, so the first can be read unchecked. The
// separator must not be empty, or start would not advance.
static std::vector<std::string> SplitAt(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        pieces.emplace_back(text.substr(start, end - start));
        start = end + separator.size();
    }
    return pieces;
}

void iOS_URLSchemeLoader::ParseURLSchemeArgs(bool executeSDHook) {
    if (RunningPlatform() != Platform::IPhonePlayer) return;
    const std::string link = GetTextPreference(kStoredLink);
    if (Trim(link).empty()) return;

    const auto parts = SplitAt(link, "://");
    const std::string payload = UnescapeUrl(parts.size() > 1 && !parts[1].empty() ? parts[1] : parts[0]);
    auto fields = SplitAt(payload, "&ZORJOIN&");
    // Name and content pairs sit at 1-2, 3-4 and 5-6; a shorter link is filled up with empty
    // fields.
    fields.resize(std::max<size_t>(fields.size(), 7));
    for (int i = 1; i <= 5; i += 2) {
        if (!fields[i].empty()) StorePlanFile(fields[i], fields[i + 1]);
    }

    if (!executeSDHook) return;
    // Cleared and saved before opening, so that the next focus doesn't open the plan again.
    SetPreference(kStoredLink, "");
    SavePreferences();
    const auto hook = SplitAt(fields[0], "@");
    if (hook.size() > 2) SDLoader::TryToOpenSD(hook[2]);
}
