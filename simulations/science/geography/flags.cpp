/*
 * Makes installed flag pictures available as resources of the default style. The first FlagOf adds
 * the resource root, and each call then checks that the picture exists before asking the style for
 * it.
 */
#include "simulations/science/geography/flags.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "foundation/core/style_manager.h"

static constexpr std::string_view kPlace = "Style-Default/Flags/";

namespace {

// The Debian package iso-flags-png-320x240 has a picture for each country, named in small letters.
class InstalledFlags final : public ResourceRoot {
public:
    InstalledFlags() { label = "flags/"; }

    bool Has(const std::string& path) const override { return path.starts_with(kPlace) && FileExists(PathOnDisk(path)); }
    std::optional<std::string> Read(const std::string& path) const override { return Has(path) ? ReadText(PathOnDisk(path)) : std::nullopt; }
    std::vector<std::string> List(const std::string&) const override { return {}; }
    std::string PathOnDisk(const std::string& path) const override {
        // "Style-Default/Flags/BR" becomes "br" in the package's folder. The min keeps substr from
        // throwing on a path shorter than the prefix.
        return "/usr/share/iso-flags-png-320x240/" + ToLowerAscii(path.substr(std::min(path.size(), kPlace.size())));
    }
};

}  // namespace

std::shared_ptr<Sprite> FlagOf(const std::string& countryID) {
    static const bool isAdded = (AddResourceRoot(std::make_shared<InstalledFlags>()), true);
    // An id with a folder in it is turned away before it becomes part of a path.
    const bool isThere = isAdded && IsSinglePathComponent(countryID) && HasResource<Sprite>(std::string(kPlace) + countryID);
    return isThere ? StyleManager::GetResource<Sprite>("Flags/" + countryID) : nullptr;
}
