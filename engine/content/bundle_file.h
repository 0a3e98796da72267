#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/content/zip.h"

// An asset bundle is an archive of asset files with an index in it:
//
//   {"format": 1, "assets": ["Heart.xml", "Parts/valve.glb"], "scenes": ["Inside"], "needs": ["body-common"]}
struct BundleIndex {
    std::vector<std::string> assets;  // paths of files
    std::vector<std::string> scenes;  // by name; "scenes/Inside.xml" is the scene "Inside"
    std::vector<std::string> needs;   // names of further bundles that its files use

    static constexpr const char* kFile = "index.json";
};

BundleIndex IndexOfFolder(const std::string& folder, std::vector<std::string> needs = {});
bool WriteBundle(const std::string& folder, const std::string& path, const BundleIndex& index, std::string* error = nullptr);

// None, and the reason, for an archive that is no bundle.
std::optional<BundleIndex> ReadBundleIndex(const ZipArchive& archive, std::string& error);
