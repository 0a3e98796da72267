/*
 * Reads, writes, copies, moves and lists files, and knows the folders the app works with. Most
 * failures go through Fail, which hands the reason to the caller's error text or else to the log.
 * Writes and copies of single files run through Replace, so that a reader finds the old content or
 * the new but not half of it. The persistent folder and the data folder are statics, looked up at
 * first use unless they were set before.
 */
#include "engine/platform/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/core/log.h"

namespace fs = std::filesystem;

// Gives false each time, so that callers can report and return in one statement. With `error`
// given, the log stays silent.
static bool Fail(std::string* error, const std::string& what, const std::string& path, const std::string& reason) {
    const std::string text = Concat("Files: ", what, " \"", path, "\": ", reason);
    if (error) {
        *error = text;
    } else {
        LogError(text);
    }
    return false;
}

static std::string Reason(int number) {
    return std::strerror(number);
}

static std::string HomeFolder() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : fs::temp_directory_path().string();
}

static std::string DefaultPersistentFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    return (data && *data == '/' ? std::string(data) : HomeFolder() + "/.local/share") + "/vossara";
}

// The program stands in the source tree's build folder or beside its data.
static std::string FindDataFolder() {
    std::error_code ignored;
    const fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
    fs::path above = program;
    // Tries the program's own folder and four above it: for /src/build/app first /src/build/data,
    // then /src/data. At the root, parent_path gives the root again.
    for (int level = 0; level < 5; ++level, above = above.parent_path()) {
        if (fs::is_directory(above / "data", ignored)) return above / "data";
    }
    LogError("Files: no data folder beside or above ", program.string());
    return program / "data";
}

static std::string WithoutEnd(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    return folder;
}

static std::string persistentFolder, dataFolder;

const std::string& PersistentFolder() {
    if (persistentFolder.empty()) SetPersistentFolder(DefaultPersistentFolder());
    return persistentFolder;
}

const std::string& DataFolder() {
    if (dataFolder.empty()) dataFolder = FindDataFolder();
    return dataFolder;
}

void SetPersistentFolder(std::string folder) {
    std::error_code ignored;
    persistentFolder = WithoutEnd(fs::absolute(folder, ignored).lexically_normal());
    // A folder that is there keeps its rights; only one made here is closed to other users.
    if (FolderExists(persistentFolder)) return;
    if (MakeFolder(persistentFolder)) fs::permissions(persistentFolder, fs::perms::owner_all, ignored);
}

void SetDataFolder(std::string folder) {
    std::error_code ignored;
    dataFolder = WithoutEnd(fs::absolute(folder, ignored).lexically_normal());
}

// Desktops name this folder in the user's language and note it in a file of shell assignments.
std::string DesktopFolder() {
    const std::string home = HomeFolder();
    const char* config = std::getenv("XDG_CONFIG_HOME");
    const std::string notes = ReadText((config ? config : home + "/.config") + "/user-dirs.dirs").value_or("");
    for (std::string_view line : Split(notes, '\n')) {
        constexpr std::string_view kStart = "XDG_DESKTOP_DIR=\"";
        line = Trim(line);
        if (!line.starts_with(kStart) || !line.ends_with('"')) continue;
        // XDG_DESKTOP_DIR="$HOME/Bureau" gives /home/u/Bureau: the start and the closing quote are
        // cut off, then $HOME is filled in.
        return ReplaceAll(std::string(line.substr(kStart.size(), line.size() - kStart.size() - 1)), "$HOME", home);
    }
    const std::string desktop = home + "/Desktop";
    return FolderExists(desktop) ? desktop : home;
}

bool IsSinglePathComponent(std::string_view name) {
    // The length of 3 is needed because the list holds a null byte, at which a plain literal would
    // end.
    return !name.empty() && name != "." && name != ".." && name.find_first_of({"/\\\0", 3}) == name.npos;
}

// Compares part by part after resolving dots, without touching the disk. /a/bc seen from /a/b is
// ../bc and so outside, though the texts begin alike. The folder itself gives a single dot and
// doesn't count as inside either.
bool IsInsideFolder(const std::string& folder, const std::string& path) {
    const fs::path way = fs::path(path).lexically_normal().lexically_relative(fs::path(folder).lexically_normal());
    return !way.empty() && way != "." && *way.begin() != "..";
}

std::optional<std::string> PathInside(const std::string& folder, std::string_view name) {
    if (name.find('\0') != name.npos) return {};
    // An absolute name replaces the folder here, and ".." may climb out of it; the check below
    // refuses both by looking at the finished path.
    const fs::path path = fs::path(folder) / ReplaceAll(std::string(name), "\\", "/");
    const std::string plain = WithoutEnd(path.lexically_normal());
    if (!IsInsideFolder(folder, plain)) return {};
    return plain;
}

// Without the stripping, /a/b/ would give an empty name instead of b.
std::string FileName(std::string_view path) {
    return fs::path(WithoutEnd(std::string(path))).filename();
}
std::string ParentFolder(std::string_view path) {
    return fs::path(WithoutEnd(std::string(path))).parent_path();
}

bool FileExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

bool FolderExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

// Reads until the system reports the end and takes the size it names only as a first guess, since
// a file can grow meanwhile or, as under /proc, name 0.
template <class Content>
static std::optional<Content> ReadWhole(const std::string& path, std::string* error) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);  // a pipe must not make us wait
    if (file < 0) {
        std::string silent;
        // A missing file is no news for a caller that gave no `error`, so the text goes to a
        // string that is thrown away.
        Fail(errno == ENOENT && !error ? &silent : error, "can't read", path, Reason(errno));
        return {};
    }
    struct stat facts {};
    Content content;
    size_t size = 0;
    ssize_t count = -1;
    errno = EINVAL;
    if (fstat(file, &facts) == 0 && S_ISREG(facts.st_mode)) {
        content.resize(size_t(facts.st_size) + 1);  // the spare byte shows the end without one more turn
        while ((count = read(file, content.data() + size, content.size() - size)) > 0) {
            size += size_t(count);
            // A full buffer has to grow before the next turn: a read with no room left gives 0,
            // which would pass for the end.
            if (size == content.size()) content.resize(size * 2);
        }
    }
    // Kept first, because close may change errno.
    const int number = errno;
    close(file);
    content.resize(size);
    if (count == 0) return content;
    Fail(error, "can't read", path, S_ISREG(facts.st_mode) ? Reason(number) : "is no file");
    return {};
}

std::optional<Bytes> ReadBytes(const std::string& path, std::string* error) {
    return ReadWhole<Bytes>(path, error);
}

std::optional<std::string> ReadText(const std::string& path, std::string* error) {
    auto text = ReadWhole<std::string>(path, error);
    // These three bytes are the UTF-8 byte order mark, which would otherwise become part of the
    // first word.
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

static bool MakeParent(const std::string& path, std::string* error) {
    const std::string parent = ParentFolder(path);
    return parent.empty() || FolderExists(parent) || MakeFolder(parent, error);
}

// Lets `fill` write to a file beside `path`, which takes its place once it is whole. `fill` gives 0 or the error
// number.
template <class Fill>
static bool Replace(const std::string& path, std::string* error, Fill fill) {
    if (!MakeParent(path, error)) return false;
    // Lies in the same folder, since rename can't cross file systems, and carries the process
    // number so that two running apps don't write into the same file.
    const std::string temporary = Concat(path, ".", getpid(), ".new");
    const int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0) return Fail(error, "can't write", path, Reason(errno));
    int number = fill(file);
    // Some write errors show up only at close. An earlier error is the one that gets reported.
    if (close(file) != 0 && number == 0) number = errno;
    if (number == 0 && rename(temporary.c_str(), path.c_str()) != 0) number = errno;
    if (number == 0) return true;
    unlink(temporary.c_str());
    return Fail(error, "can't write", path, Reason(number));
}

static int WriteAll(int file, std::string_view text) {
    while (!text.empty()) {
        const ssize_t count = write(file, text.data(), text.size());
        if (count < 0 && errno != EINTR) return errno;
        // write may take just a part: after 4 of 10 bytes the next turn starts at the fifth. An
        // interruption counts as 0 bytes and is tried again.
        text.remove_prefix(size_t(std::max<ssize_t>(count, 0)));
    }
    return 0;
}

bool WriteText(const std::string& path, std::string_view text, std::string* error) {
    return Replace(path, error, [text](int file) { return WriteAll(file, text); });
}

bool WriteSecret(const std::string& path, std::string_view text, std::string* error) {
    // The rights are narrowed before the first byte is written, and rename carries them over to
    // `path`.
    return Replace(path, error, [text](int file) { return fchmod(file, S_IRUSR | S_IWUSR) != 0 ? errno : WriteAll(file, text); });
}

bool WriteBytes(const std::string& path, const Bytes& bytes, std::string* error) {
    return WriteText(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, error);
}

bool MakeFolder(const std::string& path, std::string* error) {
    std::error_code failure;
    fs::create_directories(path, failure);
    // Asks for the result and not for the error code, so a folder that was there already counts as
    // made.
    return FolderExists(path) ||
           Fail(error, "can't make folder", path, failure ? failure.message() : "a file is there");
}

static bool CopyOneFile(const std::string& from, const std::string& to, std::string* error) {
    const int source = open(from.c_str(), O_RDONLY | O_CLOEXEC);
    if (source < 0) return Fail(error, "can't read", from, Reason(errno));
    const bool copied = Replace(to, error, [source](int file) {
        // Each sendfile goes on where the last one ended, as the null offset makes it use the
        // position of `source`; 0 means its end.
        ssize_t count = 0;
        while ((count = sendfile(file, source, nullptr, 1 << 30)) > 0) continue;
        return count < 0 ? errno : 0;
    });
    close(source);
    return copied;
}

bool CopyPath(const std::string& from, const std::string& to, bool replace, std::string* error) {
    std::error_code ignored;
    if (!replace && fs::exists(to, ignored)) return Fail(error, "can't copy to", to, "it is there already");
    if (!FolderExists(from)) return CopyOneFile(from, to, error);
    // Otherwise copying /a to /a/b would find the new b among the folders of /a and copy it into
    // itself again and again.
    if (to == from || IsInsideFolder(from, to)) return Fail(error, "can't copy to", to, "it lies in what is copied");
    if (!MakeFolder(to, error)) return false;
    // Other files already in `to` stay. The first failure ends the copying, and what was done
    // until then is left in place.
    for (const std::string& name : ListFiles(from)) {
        if (!CopyOneFile(from + "/" + name, to + "/" + name, error)) return false;
    }
    return std::ranges::all_of(ListFolders(from), [&](const std::string& name) {
        return CopyPath(from + "/" + name, to + "/" + name, replace, error);
    });
}

bool MovePath(const std::string& from, const std::string& to, std::string* error) {
    if (!MakeParent(to, error)) return false;
    std::error_code failure;
    fs::rename(from, to, failure);
    if (failure == std::errc::cross_device_link) {
        // Like rename, the copy may replace a file that stands at `to`. The source is deleted only
        // after the whole copy has succeeded.
        if (!CopyPath(from, to, FileExists(to), error)) return false;
        return FolderExists(from) ? DeleteFolder(from) : DeleteFile(from);
    }
    return !failure || Fail(error, "can't move to", to, failure.message());
}

bool DeleteFile(const std::string& path) {
    if (unlink(path.c_str()) == 0 || errno == ENOENT) return true;
    return Fail(nullptr, "can't delete", path, Reason(errno));
}

bool DeleteFolder(const std::string& path) {
    std::error_code failure;
    fs::remove_all(path, failure);
    return !failure || Fail(nullptr, "can't delete", path, failure.message());
}

template <class Wanted>
static std::vector<std::string> List(const std::string& folder, Wanted wanted) {
    std::vector<std::string> names;
    std::error_code failure;
    // A folder that can't be read ends the loop without a report, so a missing one gives an empty
    // list.
    for (fs::directory_iterator at(folder, failure), end; !failure && at != end; at.increment(failure)) {
        if (wanted(*at)) names.push_back(at->path().filename());
    }
    std::ranges::sort(names);
    return names;
}

std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending) {
    return List(folder, [&](const fs::directory_entry& entry) {
        std::error_code ignored;
        return entry.path().native().ends_with(ending) && entry.is_regular_file(ignored);
    });
}

std::vector<std::string> ListFolders(const std::string& folder) {
    return List(folder, [](const fs::directory_entry& entry) {
        std::error_code ignored;
        return entry.is_directory(ignored);
    });
}

std::optional<int64_t> FileSize(const std::string& path) {
    std::error_code failure;
    const auto size = fs::file_size(path, failure);
    if (failure) return {};
    return int64_t(size);
}

std::optional<std::chrono::system_clock::time_point> FileDate(const std::string& path) {
    std::error_code failure;
    const auto date = fs::last_write_time(path, failure);
    if (failure) return {};
    // The file clock may count from another epoch than the system clock, so to_sys has to convert
    // the date before the cast fits its precision.
    return std::chrono::time_point_cast<std::chrono::system_clock::duration>(std::chrono::file_clock::to_sys(date));
}
