/*
 * Reads a model file or a zip with one model in it, and stores a copy with everything the model
 * needs. Paths go through checks of size and kind, then to a shared reader that sees the
 * neighbouring files through a root, whether they lie in a folder or an archive. That root notes
 * which files were used, and storing relies on the list. A refusal is a result without a model,
 * with the key of a message and perhaps a detail.
 */
#include "authoring/model_editor/model_import.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <set>

#include "engine/content/zip.h"
#include "engine/core/log.h"

// 104857600 bytes. The same limit holds for the chosen file, for the sum of an archive's entries
// and for the files read from beside a model.
static constexpr int64_t kLargest = int64_t(100) << 20;  // with all that belongs to it: learners have to fetch it

static std::string EndingOf(const std::string& path) {
    const std::string name = FileName(path);
    const size_t dot = name.rfind('.');
    // Looks at the file name alone, so a dot in a folder's name doesn't count. "Parts.v2/Sail.OBJ"
    // gives ".obj" and "Parts.v2/Sail" gives nothing.
    return dot == name.npos ? "" : ToLowerAscii(name.substr(dot));
}

static bool IsModelFile(const std::string& path) {
    const std::string ending = EndingOf(path);
    return ending == ".fbx" || ending == ".glb" || ending == ".gltf" || ending == ".obj";
}

namespace {

class ArchiveRoot final : public ResourceRoot {
public:
    explicit ArchiveRoot(std::unique_ptr<ZipArchive> archive) : archive_(std::move(archive)) {}
    bool Has(const std::string& path) const override { return archive_->Has(path); }
    std::optional<std::string> Read(const std::string& path) const override { return archive_->ReadText(path); }
    std::vector<std::string> List(const std::string&) const override { return {}; }

private:
    std::unique_ptr<ZipArchive> archive_;
};

// Notes which files a model takes from beside itself. Several threads read its pictures.
class WatchedRoot final : public ResourceRoot {
public:
    explicit WatchedRoot(std::shared_ptr<ResourceRoot> root) : root_(std::move(root)) {}
    bool Has(const std::string& path) const override { return root_->Has(path); }
    std::optional<std::string> Read(const std::string& path) const override {
        // Reads outside the lock, so threads don't wait for each other's files. Once the limit is
        // passed, nothing more is read: after 60 and 50 MB a third file is withheld.
        auto bytes = IsTooLarge() ? std::nullopt : root_->Read(path);
        const std::lock_guard guard(lock_);
        // A file that is read twice is counted once.
        if (bytes && used_.insert(path).second) size_ += int64_t(bytes->size());
        return bytes;
    }
    std::vector<std::string> List(const std::string& folder) const override { return root_->List(folder); }

    // Needs no lock, as the size is atomic.
    bool IsTooLarge() const { return size_ > kLargest; }
    // Goes through the set without the lock, so it may only be called when the reader has
    // finished.
    std::vector<std::string> Used() const { return {used_.begin(), used_.end()}; }

private:
    std::shared_ptr<ResourceRoot> root_;
    mutable std::mutex lock_;
    mutable std::set<std::string> used_;
    mutable std::atomic<int64_t> size_ = 0;
};

}  // namespace

static ImportedModel Refused(const char* problem, std::string detail = {}) { return {nullptr, problem, std::move(detail), {}}; }

static ImportedModel Read(const std::string& name, std::optional<std::string> bytes, std::shared_ptr<ResourceRoot> root) {
    if (!bytes) return Refused("modelUnreadable");
    const auto watched = std::make_shared<WatchedRoot>(std::move(root));
    const std::string ending = EndingOf(name);  // in small letters, as the reader wants it
    const std::string stem = name.substr(0, name.size() - ending.size());
    ImportedModel result;
    result.model = ReadModel({FileName(stem), stem + ending, std::move(*bytes), "", watched}, result.detail);
    // Has to come before the test for a model. Files withheld over the limit can make reading
    // fail, and the author would hear that the file is unreadable.
    if (watched->IsTooLarge()) return Refused("modelTooLarge");
    if (!result.model) return Refused("modelUnreadable", result.detail);
    if (result.model->shapes.empty()) return Refused("modelWithoutShapes");
    result.files = watched->Used();
    return result;
}

static ImportedModel ReadArchive(const std::string& path) {
    std::string error;
    auto archive = ZipArchive::Open(path, &error);
    if (!archive) return Refused("modelArchiveRefused", error);
    std::vector<std::string> models;
    int64_t size = 0;
    for (const ZipEntry& entry : archive->Entries()) {
        size += entry.size;
        // macOS adds such entries to its archives, with names that can end like those of models.
        // Counted, they would make a zip with one model look like several.
        const bool isHidden = FileName(entry.name).starts_with('.') || entry.name.starts_with("__MACOSX/");
        if (!isHidden && IsModelFile(entry.name)) models.push_back(entry.name);
    }
    // Judged by the sizes in the archive's directory, before any model is unpacked.
    if (size > kLargest) return Refused("modelTooLarge", Concat(size, " bytes"));
    if (models.size() != 1) return Refused(models.empty() ? "modelArchiveEmpty" : "modelArchiveUnclear");
    // Must be read before the next line gives the archive away to the root.
    auto bytes = archive->ReadText(models[0], &error);
    return Read(models[0], std::move(bytes), std::make_shared<ArchiveRoot>(std::move(archive)));
}

static ImportedModel ReadImported(const std::string& path) {
    // A file whose size can't be told counts as 0 and is left for the reading to refuse.
    const int64_t size = FileSize(path).value_or(0);
    if (size > kLargest) return Refused("modelTooLarge", Concat(size, " bytes"));
    if (EndingOf(path) == ".zip") return ReadArchive(path);
    if (!IsModelFile(path)) return Refused("modelUnknownKind");
    // The root is the folder of the model, so the files it names are looked up relative to itself.
    const auto root = FolderRoot(ParentFolder(path));
    return Read(FileName(path), root->Read(FileName(path)), root);
}

// ---- in the package ----

static bool Pack(const ImportedModel& model, const std::string& path, const std::string& folder, std::string* error) {
    const std::string parts = folder + "/parts";
    // Once a step fails, the later ones are skipped and error keeps the first reason. Files keep
    // their relative paths, so the model's references still fit inside the zip.
    bool isDone = CopyPath(path, Concat(parts, "/", FileName(path)), true, error);
    for (const std::string& file : model.files) {
        isDone = isDone && CopyPath(Concat(ParentFolder(path), "/", file), Concat(parts, "/", file), true, error);
    }
    // The zip is written beside parts and not into it, so it can't take itself in.
    isDone = isDone && WriteZip(parts, folder + "/model.zip", error);
    // Runs after a failure, too, so no loose copies stay in the package.
    DeleteFolder(parts);
    return isDone;
}

static bool Store(const ImportedModel& model, const std::string& path, const std::string& folder, std::string* error) {
    if (!MakeFolder(folder, error)) return false;
    const std::string ending = EndingOf(path);
    // An archive is already complete, and an .fbx that used no other files can stand alone. Other
    // kinds are packed even when single, so a package holds model.fbx or model.zip, the two names
    // FindStoredModel knows.
    if (ending == ".zip" || (ending == ".fbx" && model.files.empty())) return CopyPath(path, Concat(folder, "/model", ending), true, error);
    return Pack(model, path, folder, error);
}

ImportedModel ImportModel(const std::string& path, const std::string& storeIn) {
    ImportedModel read = ReadImported(path);
    std::string error;
    // With an empty storeIn the model is only read. If storing fails, the model that was read is
    // given up, so a result with a model means that the copy exists where one was asked for.
    if (!read.model || storeIn.empty() || Store(read, path, storeIn, &error)) return read;
    return Refused("modelNotCopied", error);
}

std::string FindStoredModel(const std::string& folder) {
    for (const char* name : {"/model.fbx", "/model.zip"}) {
        if (FileExists(folder + name)) return folder + name;
    }
    return "";
}
