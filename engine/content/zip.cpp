/*
 * Reads, unpacks and writes zip archives with libzip. Open examines the list of entries before
 * anything is read, and the later steps build on what it accepted: names that stay inside their
 * folder, no links, and sizes within the limits. ReadEntry is the one path by which content leaves
 * an archive, whether to memory, to a file or just to be checked. Extract unpacks beside the
 * target with several threads and then puts the finished folder in its place. WriteZip collects
 * the entries of a folder, which libzip reads and packs only on closing. Inner functions return a
 * problem as text, empty for success, and the public ones pass it to Fail.
 */
#include "engine/content/zip.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <thread>

#include "engine/core/log.h"

namespace fs = std::filesystem;

// Returns false in every case, so that callers can report and leave in one statement.
static bool Fail(std::string* error, const std::string& path, const std::string& problem) {
    const std::string text = Concat("Zip: \"", path, "\": ", problem);
    if (error) {
        *error = text;
    } else {
        LogError(text);
    }
    return false;
}

// ---- reading ----

static zip_t* OpenToRead(const std::string& path, std::string& problem) {
    int code = 0;
    zip_t* archive = zip_open(path.c_str(), ZIP_RDONLY, &code);
    if (archive) return archive;
    zip_error_t reason;
    // A failed zip_open leaves no archive to ask for its error, only a code. The text belongs to
    // `reason` and must be copied before that is released.
    zip_error_init_with_code(&reason, code);
    problem = zip_error_strerror(&reason);
    zip_error_fini(&reason);
    return nullptr;
}

std::unique_ptr<ZipArchive> ZipArchive::Open(const std::string& path, std::string* error, ZipLimits limits) {
    // The constructor is private, which rules out make_unique. When a problem follows, the
    // destructor releases the handle.
    std::unique_ptr<ZipArchive> archive(new ZipArchive);
    std::string problem;
    archive->path_ = path;
    archive->zip_ = OpenToRead(path, problem);
    if (archive->zip_) problem = archive->Examine(limits);
    if (problem.empty()) return archive;
    Fail(error, path, problem);
    return nullptr;
}

ZipArchive::~ZipArchive() {
    // The archive was opened for reading only, so there is nothing to save and discarding is
    // enough.
    if (zip_) zip_discard(zip_);
}

static bool IsFileOrFolder(zip_t* archive, zip_uint64_t number) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(archive, number, 0, &system, &attributes);
    // The upper 16 bits hold the Unix file mode. Archives made without one have 0 there and count
    // as plain files; links, devices and the like are turned down.
    const unsigned kind = (attributes >> 16) & S_IFMT;
    return kind == 0 || kind == S_IFREG || kind == S_IFDIR;
}

// Fills `entries_` and `numbers_` and returns the first problem, or an empty text. An entry keeps
// the same index in `entries_` as in the archive, which reading and unpacking rely on.
std::string ZipArchive::Examine(const ZipLimits& limits) {
    constexpr int64_t kSmall = 64 << 20;
    const zip_int64_t count = zip_get_num_entries(zip_, 0);
    // Comes before the reserve, so that the limit also bounds the memory asked for.
    if (count > limits.entries) return Concat("has more than ", limits.entries, " entries");
    entries_.reserve(size_t(count));
    int64_t size = 0;
    for (zip_int64_t i = 0; i < count; ++i) {
        zip_stat_t facts;
        zip_stat_init(&facts);
        if (zip_stat_index(zip_, zip_uint64_t(i), 0, &facts) != 0) return zip_strerror(zip_);
        std::string name = facts.name;
        // Has to come before the check of the path: "..\evil" must be judged as "../evil". It also
        // makes "a\b" and "a/b" the same name in the search for doubles.
        std::ranges::replace(name, '\\', '/');
        // Nothing is written to this folder; it only gives the name a place to be resolved from.
        if (!PathInside("/archive", name)) return Concat("the entry \"", name, "\" leads out of its folder");
        if (!IsFileOrFolder(zip_, zip_uint64_t(i))) return Concat("the entry \"", name, "\" is a link");
        // Compares with what is left instead of adding up, so a huge stated size can't overflow.
        // With a limit of 9 and two entries of 5, the first leaves 4 and the second is refused.
        if (facts.size > zip_uint64_t(limits.size - size)) return "unpacks to more than it may";
        size += int64_t(facts.size);
        entries_.push_back({std::move(name), int64_t(facts.size)});
    }
    // With a ratio of 200, 1 GiB of content needs an archive of at least 5,368,709 bytes. If the
    // size of the archive can't be found it counts as 0, and the archive is refused.
    if (size > kSmall && size / limits.ratio > FileSize(path_).value_or(0)) return "unpacks to far more than it holds";
    // The keys are views of the names in `entries_`, so they are made only once that list is
    // complete. Changing the list afterwards would leave them dangling.
    for (size_t i = 0; i < entries_.size(); ++i) {
        if (!numbers_.emplace(entries_[i].name, i).second) return Concat("holds \"", entries_[i].name, "\" twice");
    }
    return "";
}

// Hands the content over piece by piece; an entry that holds more or less than it says is an error.
template <class Take>
static std::string ReadEntry(zip_t* archive, size_t number, int64_t size, Take take) {
    constexpr size_t kPiece = 256 << 10;
    zip_file_t* file = zip_fopen_index(archive, number, 0);
    if (!file) return zip_strerror(archive);
    std::string problem;
    const auto buffer = std::make_unique_for_overwrite<char[]>(kPiece);
    int64_t total = 0;
    zip_int64_t count;
    // A count of 0 is the end of the entry; a negative one enters the loop and becomes a problem
    // there.
    while (problem.empty() && (count = zip_fread(file, buffer.get(), kPiece)) != 0) {
        total += count;
        if (count < 0) {
            problem = zip_file_strerror(file);
        } else if (total > size) {
            // Found out before `take` sees the piece, so `take` never gets more than `size` bytes
            // in all.
            problem = "is larger than it says";
        } else {
            problem = take(buffer.get(), size_t(count));
        }
    }
    zip_fclose(file);
    return problem.empty() && total != size ? "is smaller than it says" : problem;
}

// Makes room for the stated size, which Examine has held to the limits, and copies the pieces in
// one after the other. A failure gives nothing, not the part read so far.
template <class Content>
std::optional<Content> ZipArchive::ReadAs(const std::string& name, std::string* error) const {
    const auto found = numbers_.find(name);
    if (found == numbers_.end()) {
        Fail(error, path_, Concat("has no \"", name, "\""));
        return {};
    }
    const int64_t size = entries_[found->second].size;
    Content content;
    content.resize(size_t(size));
    // A libzip handle can't serve two threads at once. The lookup above needs no lock, as the
    // lists don't change after Open.
    const std::lock_guard guard(lock_);
    size_t at = 0;
    const std::string problem = ReadEntry(zip_, found->second, size, [&](const char* bytes, size_t count) {
        // Stays within `content` because ReadEntry refuses an entry that goes beyond its size.
        std::memcpy(content.data() + at, bytes, count);
        at += count;
        return "";
    });
    if (problem.empty()) return content;
    Fail(error, path_, Concat("\"", name, "\" ", problem));
    return {};
}

std::optional<Bytes> ZipArchive::Read(const std::string& name, std::string* error) const { return ReadAs<Bytes>(name, error); }
std::optional<std::string> ZipArchive::ReadText(const std::string& name, std::string* error) const {
    return ReadAs<std::string>(name, error);
}

bool ZipArchive::IsWhole(std::string* error) const {
    // Held until the last entry is read, so other readers of this archive wait that long.
    const std::lock_guard guard(lock_);
    for (size_t i = 0; i < entries_.size(); ++i) {
        const std::string problem = ReadEntry(zip_, i, entries_[i].size, [](const char*, size_t) { return ""; });
        if (!problem.empty()) return Fail(error, path_, Concat("\"", entries_[i].name, "\" ", problem));
    }
    return true;
}

// ---- unpacking ----

static std::string WriteEntry(zip_t* archive, size_t number, int64_t size, const std::string& path) {
    // O_EXCL refuses a path that exists already, such as "a" when the entry "a/b" has made it a
    // folder. It doesn't follow a link there either.
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0) return std::strerror(errno);
    std::string problem = ReadEntry(archive, number, size, [&](const char* bytes, size_t count) -> std::string {
        // One write may take only part of the bytes, so it goes on with the rest.
        while (count > 0) {
            const ssize_t written = write(file, bytes, count);
            if (written <= 0) return std::strerror(errno);
            bytes += written;
            count -= size_t(written);
        }
        return "";
    });
    // Closing can be the first to report that data wasn't stored. An earlier problem is the better
    // reason and is kept.
    if (close(file) != 0 && problem.empty()) problem = std::strerror(errno);
    return problem;
}

// Several threads unpack at once, each through a handle of its own.
static std::string WriteEntries(const std::string& archivePath, const std::vector<ZipEntry>& entries,
                                const std::string& folder) {
    std::atomic<size_t> next = 0;
    std::mutex lock;
    std::string problem;
    const auto work = [&] {
        std::string mine;
        zip_t* archive = OpenToRead(archivePath, mine);
        size_t i;
        // The atomic counter hands each index to just one thread.
        while (mine.empty() && (i = next++) < entries.size()) {
            const ZipEntry& entry = entries[i];
            if (entry.name.ends_with('/')) continue;
            // Can be used without a check since Examine refused the names for which there is no
            // path.
            mine = WriteEntry(archive, i, entry.size, *PathInside(folder, entry.name));
            if (!mine.empty()) mine = Concat("\"", entry.name, "\": ", mine);
        }
        if (archive) zip_discard(archive);
        if (mine.empty()) return;
        // Leaves the others no further entry, so they stop after the one at hand.
        next = entries.size();
        const std::lock_guard guard(lock);
        problem = mine;
    };
    // The calling thread works too, so there are at most four: 3 entries get no helper, 8 get two,
    // 12 or more get three.
    std::vector<std::thread> others(std::min<size_t>(3, entries.size() / 4));
    for (std::thread& other : others) other = std::thread(work);
    work();
    for (std::thread& other : others) other.join();
    return problem;
}

// Runs before the threads start, so that they only have to create files. It makes the parents of
// files as well, since an archive needn't list its folders.
static std::string MakeFolders(const std::vector<ZipEntry>& entries, const std::string& folder) {
    std::string problem, last;
    if (!MakeFolder(folder, &problem)) return problem;
    for (const ZipEntry& entry : entries) {
        const std::string path = *PathInside(folder, entry.name);
        const std::string parent = entry.name.ends_with('/') ? path : ParentFolder(path);
        // Entries of one folder often follow each other; remembering the last parent saves asking
        // the system again.
        if (parent != last && !MakeFolder(parent, &problem)) return problem;
        last = parent;
    }
    return "";
}

// Puts a finished folder in the place of another in one step, so that there is always a whole one.
static std::string TakePlaceOf(const std::string& finished, const std::string& folder) {
    // After the exchange `finished` is the name of the former folder, and that is what gets
    // deleted.
    if (renameat2(AT_FDCWD, finished.c_str(), AT_FDCWD, folder.c_str(), RENAME_EXCHANGE) == 0) {
        DeleteFolder(finished);
        return "";
    }
    // ENOENT means there was no former folder, so the plain rename is enough. Otherwise the former
    // one has to go first, because rename doesn't replace a folder that has content.
    if (errno != ENOENT && !DeleteFolder(folder)) return "the former folder can't be removed";  // no such step there
    return rename(finished.c_str(), folder.c_str()) == 0 ? "" : std::strerror(errno);
}

bool ZipArchive::Extract(const std::string& folder, std::string* error) const {
    const std::string place = Concat(ParentFolder(folder), "/", FileName(folder));
    // "x/lesson" is unpacked to "x/.new.lesson". It lies beside the target because a rename can't
    // cross from one file system to another.
    const std::string aside = Concat(ParentFolder(folder), "/.new.", FileName(folder));
    // Files left there would also make WriteEntry fail, as it refuses existing ones.
    DeleteFolder(aside);  // of a try that was cut short
    std::string problem = MakeFolders(entries_, aside);
    if (problem.empty()) problem = WriteEntries(path_, entries_, aside);
    if (problem.empty()) problem = TakePlaceOf(aside, place);
    if (problem.empty()) return true;
    DeleteFolder(aside);
    return Fail(error, path_, problem);
}

bool ExtractZip(const std::string& path, const std::string& folder, std::string* error) {
    const auto archive = ZipArchive::Open(path, error);
    // When Open fails it has already reported why, so nothing is added here.
    return archive && archive->Extract(folder, error);
}

// ---- writing ----

// Packing these again costs time and gains nothing.
static bool IsPackedAlready(const std::string& name) {
    constexpr std::string_view kEndings[] = {".png", ".jpg", ".jpeg", ".ogg", ".mp3", ".mp4", ".webm", ".zip"};
    const std::string lower = ToLowerAscii(name);
    return std::ranges::any_of(kEndings, [&](std::string_view ending) { return lower.ends_with(ending); });
}

static bool AddFile(zip_t* archive, const std::string& path, const std::string& name) {
    // Only names the file; its content is read when the archive is closed, so it must still exist
    // then.
    zip_source_t* source = zip_source_file(archive, path.c_str(), 0, -1);
    const zip_int64_t number = source ? zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (number < 0) {
        // The archive owns the source once it was added. Only after a failure is it still ours to
        // free.
        zip_source_free(source);
        return false;
    }
    const auto method = IsPackedAlready(name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE;
    return zip_set_file_compression(archive, zip_uint64_t(number), method, 0) == 0;
}

// `prefix` is empty or ends with "/". From "" the folder "Images" gets an entry of its own, which
// keeps it even when empty, and its files are added under "Images/".
static bool AddFolder(zip_t* archive, const std::string& folder, const std::string& prefix) {
    const auto isLink = [&](const std::string& name) {
        std::error_code ignored;
        return fs::is_symlink(folder + "/" + name, ignored);
    };
    for (const std::string& name : ListFiles(folder)) {
        if (!isLink(name) && !AddFile(archive, folder + "/" + name, prefix + name)) return false;
    }
    for (const std::string& name : ListFolders(folder)) {
        if (isLink(name)) continue;
        const std::string inside = prefix + name;
        if (zip_dir_add(archive, inside.c_str(), ZIP_FL_ENC_UTF_8) < 0) return false;
        if (!AddFolder(archive, folder + "/" + name, inside + "/")) return false;
    }
    return true;
}

static bool AddText(zip_t* archive, const ZipText& also) {
    if (also.name.empty()) return true;
    // The text isn't copied, so `also` must live until the archive is closed. WriteZip closes it
    // before returning.
    zip_source_t* source = zip_source_buffer(archive, also.text.data(), also.text.size(), 0);
    // The flag lets the text replace a packed file of the same name, where adding would otherwise
    // fail.
    if (source && zip_file_add(archive, also.name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE) >= 0) return true;
    zip_source_free(source);
    return false;
}

bool WriteZip(const std::string& folder, const std::string& path, std::string* error, const ZipText& also) {
    if (!FolderExists(folder)) return Fail(error, path, Concat("there is no folder \"", folder, "\" to pack"));
    if (!MakeFolder(ParentFolder(path), error)) return false;
    int code = 0;
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
    if (!archive) return Fail(error, path, std::strerror(errno));
    const bool isComplete = AddFolder(archive, folder, "") && AddText(archive, also);
    // Asked before closing, since libzip deletes the file instead of writing an archive without
    // entries.
    const bool isEmpty = zip_get_num_entries(archive, 0) == 0;
    if (isComplete && !isEmpty && zip_close(archive) == 0) return true;
    // The text must be fetched before the archive is discarded. A failed zip_close leaves the
    // archive open, so discarding is needed then too.
    const std::string problem = isComplete && isEmpty ? "there is nothing to pack" : zip_strerror(archive);
    zip_discard(archive);
    return Fail(error, path, problem);
}
