#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/platform/files.h"

// Archives come from outside. Reading one refuses it as a whole when it holds a link or a name that leads out of its
// folder, or when it unpacks to more than these. Errors go to `error`, or to the log without one.
struct ZipLimits {
    int64_t size = int64_t(4) << 30;  // of all content
    int entries = 100'000;
    int ratio = 200;  // unpacked to packed, asked from 64 MB on: blank sound and pictures pack well
};

struct ZipEntry {
    std::string name;  // relative, with "/"; that of a folder ends with one
    int64_t size = 0;
};

// An archive held open, for reading single entries. May be used by several threads.
class ZipArchive {
public:
    static std::unique_ptr<ZipArchive> Open(const std::string& path, std::string* error = nullptr,
                                            ZipLimits limits = {});
    ~ZipArchive();

    const std::vector<ZipEntry>& Entries() const { return entries_; }
    bool Has(std::string_view name) const { return numbers_.contains(name); }
    std::optional<Bytes> Read(const std::string& name, std::string* error = nullptr) const;
    std::optional<std::string> ReadText(const std::string& name, std::string* error = nullptr) const;

    bool IsWhole(std::string* error = nullptr) const;  // reads all of it: opening looks at the list of entries only

    // The folder then holds just this. Whatever happens on the way, it is the old one or the new one.
    bool Extract(const std::string& folder, std::string* error = nullptr) const;

private:
    ZipArchive() = default;
    std::string Examine(const ZipLimits& limits);
    template <class Content>
    std::optional<Content> ReadAs(const std::string& name, std::string* error) const;

    std::string path_;
    struct zip* zip_ = nullptr;
    std::vector<ZipEntry> entries_;
    std::unordered_map<std::string_view, size_t> numbers_;
    mutable std::mutex lock_;
};

bool ExtractZip(const std::string& path, const std::string& folder, std::string* error = nullptr);

// Packs all files of a folder under their paths in it; links are left out. A text may join them.
struct ZipText {
    std::string name, text;
};
bool WriteZip(const std::string& folder, const std::string& path, std::string* error = nullptr, const ZipText& also = {});
