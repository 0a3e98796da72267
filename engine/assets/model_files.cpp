/*
 * Lets Assimp read a model through a resource root instead of the disk. The model's own file is
 * answered from bytes already in memory; other names are looked for beside it and read whole.
 * ModelFiles keeps a reference to the ResourceFile, which therefore has to outlive it and the
 * streams it opens.
 */
#include "engine/assets/model_files.h"

#include <algorithm>
#include <assimp/IOStream.hpp>
#include <cstring>

#include "engine/platform/address.h"
#include "engine/platform/files.h"

namespace {

class ModelBytes final : public Assimp::IOStream {
public:
    // bytes_ refers either to own_ or to a lent string. own_ is declared first, so it is filled
    // before the reference is bound.
    explicit ModelBytes(std::string bytes) : own_(std::move(bytes)), bytes_(own_) {}
    explicit ModelBytes(const std::string* lent) : bytes_(*lent) {}

    size_t Read(void* to, size_t size, size_t count) override {
        if (size == 0) return 0;
        // Only whole items are given: with 10 bytes left and a size of 4, two items are read and 2
        // bytes stay.
        count = std::min(count, (bytes_.size() - at_) / size);
        std::memcpy(to, bytes_.data() + at_, size * count);
        at_ += size * count;
        return count;
    }
    size_t Write(const void*, size_t, size_t) override { return 0; }
    aiReturn Seek(size_t offset, aiOrigin origin) override {
        const size_t start = origin == aiOrigin_SET ? 0 : origin == aiOrigin_CUR ? at_ : bytes_.size();
        // The offset is unsigned. One that reaches before the start wraps to a huge number and
        // fails the test below, leaving the position as it was.
        const size_t to = origin == aiOrigin_END ? start - offset : start + offset;
        if (to > bytes_.size()) return aiReturn_FAILURE;
        at_ = to;
        return aiReturn_SUCCESS;
    }
    size_t Tell() const override { return at_; }
    size_t FileSize() const override { return bytes_.size(); }
    void Flush() override {}

private:
    std::string own_;
    const std::string& bytes_;
    size_t at_ = 0;
};

}  // namespace

ModelFiles::ModelFiles(const ResourceFile& file) : file_(file) {
    main_ = "/" + FileName(file.path);
    // Cuts the root's label off, which leaves the path inside the root; folder_ keeps its last
    // slash, or is empty for a file at the top.
    const std::string path = file.root ? file.path.substr(file.root->label.size()) : "";
    folder_ = path.substr(0, path.rfind('/') + 1);
}

static std::optional<std::string> ReadFrom(const ResourceRoot& root, const std::string& name) {
    constexpr std::string_view kRoot = "/root/";
    const auto path = PathInside("/root", name);
    return path && root.Has(path->substr(kRoot.size())) ? root.Read(path->substr(kRoot.size())) : std::nullopt;
}

std::optional<std::string> ModelFiles::ReadBeside(std::string name) const {
    if (!file_.root || name.empty()) return {};
    std::ranges::replace(name, '\\', '/');
    const std::string bare = FileName(name);
    // From the most exact place to the vaguest. "C:\art\skin.png" is at last found as "skin.png"
    // or in a textures folder.
    for (const std::string& each : {name, UnescapeUrl(name), bare, "textures/" + bare, "../textures/" + bare}) {
        if (each.starts_with('/')) continue;
        if (auto bytes = ReadFrom(*file_.root, folder_ + each)) return bytes;
    }
    return {};
}

// Takes off the slash that main_ begins with and any "./", but leaves "../" alone.
static const char* WithoutStart(const char* name) {
    while (*name == '/' || (*name == '.' && name[1] == '/')) ++name;
    return name;
}

bool ModelFiles::Exists(const char* name) const {
    return WithoutStart(name) == main_.substr(1) || ReadBeside(WithoutStart(name));
}

Assimp::IOStream* ModelFiles::Open(const char* name, const char*) {
    if (WithoutStart(name) == main_.substr(1)) return new ModelBytes(&file_.bytes);
    auto bytes = ReadBeside(WithoutStart(name));
    return bytes ? new ModelBytes(std::move(*bytes)) : nullptr;
}
