/*
 * Serves the files of a zip archive as a resource root. Open reads the archive's index once and
 * builds a table of names from it; FindFile answers from that table, while Read and List ask the
 * archive itself.
 */
#include "engine/assets/bundle_root.h"

#include "engine/core/log.h"

std::shared_ptr<BundleRoot> BundleRoot::Open(const std::string& path, std::string& error) {
    auto root = std::make_shared<BundleRoot>();
    root->archive_ = ZipArchive::Open(path, &error);
    if (!root->archive_) return nullptr;
    auto index = ReadBundleIndex(*root->archive_, error);
    if (!index) {
        error = Concat("AssetBundle: \"", path, "\": ", error);
        return nullptr;
    }
    root->index_ = std::move(*index);
    root->isContent = true;
    root->label = FileName(path) + "/";
    // Keys and values point into the strings of index_, so it must be in place before this loop
    // and stay unchanged after it. With "a/x.png" before "b/x.png", the plain "x.png" leads to the
    // former.
    for (const std::string& file : root->index_.assets) {
        root->files_.emplace(file, &file);
        root->files_.emplace(std::string_view(file).substr(file.rfind('/') + 1), &file);  // the first of that name
    }
    return root;
}

const std::string* BundleRoot::FindFile(const std::string& name) const {
    const auto found = files_.find(name);
    return found == files_.end() ? nullptr : found->second;
}

std::optional<std::string> BundleRoot::Read(const std::string& path) const {
    std::string error;
    auto text = archive_->ReadText(path, &error);
    if (!text) LogError(error);
    return text;
}

std::vector<std::string> BundleRoot::List(const std::string& folder) const {
    std::vector<std::string> paths;
    const std::string start = folder.empty() ? "" : folder + "/";
    for (const ZipEntry& entry : archive_->Entries()) {
        if (entry.name.starts_with(start) && !entry.name.ends_with('/')) paths.push_back(entry.name);
    }
    return paths;
}
