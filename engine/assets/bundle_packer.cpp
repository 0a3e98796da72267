/*
 * Turns a folder into one bundle file, or tells why it can't. The needed bundles are opened first,
 * then the folder is listed and its files are judged by name, and last the folder is mounted
 * beside the needed roots and checked as a package. Problems of the last two steps gather in one
 * list, and the bundle is written only while that list is empty.
 */
#include "engine/assets/bundle_packer.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/bundle_root.h"
#include "engine/core/text.h"
#include "engine/data/check.h"

static std::string NameOf(const std::string& bundle) {
    const std::string name = FileName(bundle);
    return name.ends_with(".bundle") ? name.substr(0, name.size() - 7) : name;
}

static bool IsRead(const std::string& file) {
    for (const AssetKind& kind : AssetKinds()) {
        for (const std::string_view ending : Split(kind.endings, ' ')) {
            if (file.ends_with(ending)) return true;
        }
    }
    // Files that models name themselves; they pass even if no asset kind has their ending.
    constexpr std::string_view kBesideModels[] = {".bin", ".mtl"};
    return std::ranges::any_of(kBesideModels, [&](std::string_view ending) { return file.ends_with(ending); });
}

static void CheckFiles(const std::string& folder, const BundleIndex& index, std::vector<DataProblem>& problems) {
    const auto complain = [&](const std::string& file, const char* text) { problems.push_back({file, 0, text}); };
    if (index.assets.empty() && index.scenes.empty()) complain(folder, "there is nothing to pack");
    if (FileExists(folder + "/" + BundleIndex::kFile)) complain(BundleIndex::kFile, "this file is made by packing");
    for (const std::string& file : index.assets) {
        // With an error code the test doesn't throw; a file that can't be examined counts as no
        // link.
        std::error_code ignored;
        if (std::filesystem::is_symlink(folder + "/" + file, ignored)) complain(file, "links can't be packed");
        if (!IsRead(file)) complain(file, "nothing in the app reads files of this kind");
    }
}

std::vector<DataProblem> PackBundle(const std::string& folder, const std::string& file, const std::vector<std::string>& needs) {
    if (!FolderExists(folder)) return {{folder, 0, "there is no such folder"}};
    std::vector<DataProblem> problems;
    std::vector<std::string> names;
    std::vector<std::shared_ptr<ResourceRoot>> needed;
    for (const std::string& bundle : needs) {
        std::string error;
        auto root = BundleRoot::Open(bundle, error);
        // Leaves before any root is mounted, so nothing has to be taken back.
        if (!root) return {{bundle, 0, error}};
        needed.push_back(std::move(root));
        names.push_back(NameOf(bundle));
    }
    const BundleIndex index = IndexOfFolder(folder, names);
    CheckFiles(folder, index, problems);

    const auto package = FolderRoot(folder);
    package->isContent = true;
    package->needs = needed;
    // The mounted roots are visible beyond this function, so nothing may return between here and
    // their removal.
    for (const auto& root : needed) AddResourceRoot(root);
    AddResourceRoot(package);
    const auto found = CheckPackage(package);
    problems.insert(problems.end(), found.begin(), found.end());
    RemoveResourceRoot(package);
    for (const auto& root : needed) RemoveResourceRoot(root);

    std::string error;
    if (problems.empty() && !WriteBundle(folder, file, index, &error)) problems.push_back({file, 0, error});
    return problems;
}
