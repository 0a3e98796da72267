/*
 * Implements the text, folder and line-reading helpers that need more than one call to the engine.
 * Text goes in as UTF-8 and failure comes back as a plain value: false, an empty string, opaque
 * black or an empty optional. XStreamReader holds the whole text and a position that ReadLine and
 * ReadToEnd both move on, so a part once read isn't given again.
 */
#include "foundation/core/file_helpers.h"

#include <glib.h>

#include <charconv>
#include <filesystem>

#include "engine/core/log.h"

// Each pair works on the result of the one before, so order matters: a to b followed by b to c
// turns "a" into "c".
std::string eXtendsString::Replace(std::string value, const Replacements& replaceList) {
    for (const auto& [from, to] : replaceList) value = ReplaceAll(std::move(value), from, to);
    return value;
}

// Letters of every alphabet, digits and the underscore.
static bool IsWordCharacter(gunichar c) { return g_unichar_isalnum(c) || c == '_'; }

bool eXtendsString::IsValidEmailAddress(std::string_view email) {
    // The loop below steps by g_utf8_next_char, which relies on valid UTF-8.
    if (!g_utf8_validate(email.data(), gssize(email.size()), nullptr)) return false;
    const size_t at = email.find('@');
    if (at == email.npos || at == 0 || email.find('@', at + 1) != email.npos) return false;
    const auto consistsOf = [](std::string_view text, std::string_view besides) {
        for (const char* c = text.data(); c < text.data() + text.size(); c = g_utf8_next_char(c)) {
            const gunichar letter = g_utf8_get_char(c);
            // The test for 127 comes before the cast, which would otherwise cut U+202D down to
            // 0x2D and accept it as a hyphen.
            if (!IsWordCharacter(letter) && (letter > 127 || besides.find(char(letter)) == besides.npos)) return false;
        }
        return true;
    };
    if (!consistsOf(email.substr(0, at), "-.")) return false;

    const auto parts = Split(email.substr(at + 1), '.');
    if (parts.size() < 2) return false;
    for (std::string_view part : parts) {
        if (part.empty() || !consistsOf(part, "-")) return false;
    }
    // Counts characters, not bytes, so accented letters count once.
    const long lastLength = g_utf8_strlen(parts.back().data(), gssize(parts.back().size()));
    return lastLength >= 2 && lastLength <= 4;
}

Color eXtendsString::ToColor(std::string_view hex) {
    const std::string digits = ReplaceAll(std::string(hex), "#", "");
    int bytes[4] = {0, 0, 0, 255};
    // Exactly eight digits include alpha; with another length the first six count and alpha stays
    // 255.
    const int count = digits.size() == 8 ? 4 : 3;
    for (int i = 0; i < count; ++i) {
        const char* start = digits.data() + i * 2;
        const bool isThere = digits.size() >= size_t(i) * 2 + 2;
        if (!isThere || std::from_chars(start, start + 2, bytes[i], 16).ptr != start + 2) {
            LogWarning("eXtendsString: not a colour: ", hex);
            return {0, 0, 0, 1};
        }
    }
    return Color::FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

std::string FileHandler::ReadFile(const std::string& path) { return ReadText(path).value_or(""); }

std::string FileHandler::ReadExtFile(const std::string& path) {
    const auto inside = PathInside(ExternalPath(), path);  // names come from tracks files and lesson plans
    if (!inside) return "";
    std::error_code fault;  // a link may lead out of the folder
    // Resolves links in both paths, so that the comparison is between real places.
    const std::string real = std::filesystem::weakly_canonical(*inside, fault).string();
    const std::string folder = std::filesystem::weakly_canonical(ExternalPath(), fault).string();
    return IsInsideFolder(folder, real) ? ReadFile(real) : "";
}

std::string XDirectory::Current() { return std::filesystem::current_path().string(); }

bool XDirectory::Delete(const std::string& path, bool recursive) {
    if (!recursive && (!ListFiles(path).empty() || !ListFolders(path).empty())) return false;
    return DeleteFolder(path);
}

std::string XEnvironment::StartMenuPath() { return std::string(g_get_user_data_dir()) + "/applications"; }

std::string XEnvironment::ProgramFilesPath() {
    const char* folder = g_getenv("ProgramFiles(x86)");
    return folder ? folder : "";
}

std::optional<std::string> XStreamReader::ReadLine() {
    if (at_ >= text_.size()) return {};
    // Without a final line break the line runs to the end of the text. at_ then lands one past the
    // size, which is why ReadToEnd compares before it calls substr.
    const size_t end = std::min(text_.find('\n', at_), text_.size());
    std::string line = text_.substr(at_, end - at_);
    if (line.ends_with('\r')) line.pop_back();
    at_ = end + 1;
    return line;
}

std::string XStreamReader::ReadToEnd() {
    const std::string rest = at_ < text_.size() ? text_.substr(at_) : "";
    at_ = text_.size();
    return rest;
}
