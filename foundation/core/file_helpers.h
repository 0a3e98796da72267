#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math/color.h"
#include "engine/platform/files.h"

// String helpers of the scene-based lessons. Absent texts are null pointers.
struct eXtendsString {
    static bool IsNull(const char* value) { return !value; }
    static bool IsEmpty(const char* value) { return !value || !*value; }
    using Replacements = std::vector<std::pair<std::string, std::string>>;
    static std::string Replace(std::string value, const Replacements& replaceList);  // one after the other
    static bool IsValidEmailAddress(std::string_view email);
    static std::string ToUTF8(std::string value) { return value; }  // all our texts are
    static Color ToColor(std::string_view hex);  // opaque black, with a warning, for what is none
};

// Files that authors and teachers drop into the external folder to replace shipped ones.
struct FileHandler {
    static std::string ExternalPath() { return PersistentFolder() + "/ext/"; }
    static std::string ReadFile(const std::string& path);  // "" for a missing one
    static std::string ReadExtFile(const std::string& path);
};

struct XDirectory {
    static std::string Current();
    static bool Exists(const std::string& path) { return FolderExists(path); }
    static bool Move(const std::string& oldPath, const std::string& newPath) { return MovePath(oldPath, newPath); }
    static bool Delete(const std::string& path, bool recursive);
    static bool Create(const std::string& path) { return MakeFolder(path); }
    static std::string GetParent(const std::string& path) { return ParentFolder(path); }
    static std::vector<std::string> GetFiles(const std::string& path) { return ListFiles(path); }
    static std::vector<std::string> GetDirectories(const std::string& path) { return ListFolders(path); }
};

// Reads a file line by line.
class XStreamReader {
public:
    explicit XStreamReader(std::string text) : text_(std::move(text)) {}
    std::optional<std::string> ReadLine();
    std::string ReadToEnd();
    void Close() { at_ = text_.size(); }

private:
    std::string text_;
    size_t at_ = 0;
};

struct XFile {
    static bool WriteAllText(const std::string& path, std::string_view contents) { return WriteText(path, contents); }
    static bool Exists(const std::string& path) { return FileExists(path); }
    static bool Copy(const std::string& sourcePath, const std::string& destinationPath, bool override) {
        return CopyPath(sourcePath, destinationPath, override);
    }
    static bool Delete(const std::string& path) { return DeleteFile(path); }
    static bool Move(const std::string& oldPath, const std::string& newPath) { return MovePath(oldPath, newPath); }
    static XStreamReader OpenText(const std::string& path) { return XStreamReader(FileHandler::ReadFile(path)); }
    static Bytes ReadAllBytes(const std::string& path) { return ReadBytes(path).value_or(Bytes()); }
    static bool WriteAllBytes(const std::string& path, const Bytes& bytes) { return WriteBytes(path, bytes); }
    static std::string ReadAllText(const std::string& path) { return FileHandler::ReadFile(path); }
};

struct XEnvironment {
    static std::string CurrentDirectory() { return XDirectory::Current(); }
    static std::string DesktopPath() { return DesktopFolder(); }
    static std::string StartMenuPath();     // where the desktop looks for programs
    static std::string ProgramFilesPath();  // "" where there is no such folder
    static std::optional<std::vector<std::string>> CommandLineArguments() { return {}; }
};
