#pragma once
#include "engine/content/bundle_file.h"
#include "engine/data/resources.h"

// The files of an open bundle.
class BundleRoot final : public ResourceRoot {
public:
    static std::shared_ptr<BundleRoot> Open(const std::string& path, std::string& error);  // on any thread

    const BundleIndex& Index() const { return index_; }
    bool IsWhole(std::string& error) const { return archive_->IsWhole(&error); }
    const std::string* FindFile(const std::string& name) const;  // by its path or its plain name, both with the ending

    bool Has(const std::string& path) const override { return archive_->Has(path); }
    std::optional<std::string> Read(const std::string& path) const override;
    std::vector<std::string> List(const std::string& folder) const override;

private:
    std::unique_ptr<ZipArchive> archive_;
    BundleIndex index_;
    std::unordered_map<std::string_view, const std::string*> files_;
};
