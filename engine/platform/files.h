#pragma once
#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Paths are UTF-8 texts with "/"; folders have none at the end. Failures are logged with their reason and answered
// with false or nothing. Who wants to show the reason passes `error`, which gets it instead of the log.
using Bytes = std::vector<uint8_t>;
inline std::string AsText(const Bytes& bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }
inline Bytes AsBytes(std::string_view text) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    return {bytes, bytes + text.size()};
}

const std::string& PersistentFolder();  // what the app keeps; exists once asked for
const std::string& DataFolder();        // what ships with the app; only read
void SetPersistentFolder(std::string folder);
void SetDataFolder(std::string folder);
std::string DesktopFolder();

// Names that come from content, peers or users pass one of these before they become part of a path.
bool IsSinglePathComponent(std::string_view name);  // names something directly in a folder, never elsewhere
bool IsInsideFolder(const std::string& folder, const std::string& path);  // anywhere below, the folder itself not
// The path of `name` below `folder`, or nothing when it leads out of it. "/" and "\" both separate.
std::optional<std::string> PathInside(const std::string& folder, std::string_view name);

std::string FileName(std::string_view path);      // the last component
std::string ParentFolder(std::string_view path);  // a separator at the end is no level of its own

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);

// A file that doesn't exist gives nothing, silently.
std::optional<std::string> ReadText(const std::string& path, std::string* error = nullptr);  // no byte-order mark
std::optional<Bytes> ReadBytes(const std::string& path, std::string* error = nullptr);

// The file changes as a whole or not at all. Missing folders are made.
bool WriteText(const std::string& path, std::string_view text, std::string* error = nullptr);
bool WriteSecret(const std::string& path, std::string_view text, std::string* error = nullptr);  // nobody else may read it
bool WriteBytes(const std::string& path, const Bytes& bytes, std::string* error = nullptr);

bool MakeFolder(const std::string& path, std::string* error = nullptr);  // with all above it
// Copies a file or a folder with all in it; what is there is kept unless it may be replaced.
bool CopyPath(const std::string& from, const std::string& to, bool replace = false, std::string* error = nullptr);
bool MovePath(const std::string& from, const std::string& to, std::string* error = nullptr);
bool DeleteFile(const std::string& path);    // true when it is gone afterwards
bool DeleteFolder(const std::string& path);  // with all in it; links are removed, never followed

// Names sorted byte by byte, so that every machine lists alike; empty where there is no folder.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending = "");
std::vector<std::string> ListFolders(const std::string& folder);

std::optional<int64_t> FileSize(const std::string& path);
std::optional<std::chrono::system_clock::time_point> FileDate(const std::string& path);  // of the last change
