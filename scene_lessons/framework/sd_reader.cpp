/*
 * Reads the lists of lesson plans among the app's resources and looks plans up in them. The lists
 * are joined in one static vector, filled at the first query or by an explicit ReadSDFile. Lookups
 * return pointers into that vector, so reading again makes earlier pointers invalid.
 */
#include "scene_lessons/framework/sd_reader.h"

#include <algorithm>
#include <optional>

#include "engine/core/log.h"
#include "engine/data/resources.h"
#include "engine/platform/files.h"

static std::optional<std::vector<SD>> sds;  // none until first read

static std::string ToUpper(std::string text) {
    // Changes a to z alone; the bytes of accented letters stay as they are.
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    return text;
}

static void ReadLine(std::string_view line) {
    if (line.empty() || line.starts_with("//")) return;
    const auto pieces = Split(line, ',');
    // The check also guards the array below, which has room for exactly five pieces.
    if (pieces.size() != 5) return LogError("Reading SD file, found strange line: ", line);
    std::string fields[5];
    std::ranges::transform(pieces, fields, [](std::string_view piece) { return std::string(Trim(piece)); });
    sds->push_back({fields[0], ToUpper(fields[1]), fields[2], fields[3], fields[4]});
}

void SDReader::ReadSDFile() {
    // Starts from an empty list, so reading twice doesn't double the entries.
    sds.emplace();
    for (const std::string& name : ListResources<TextAsset>("Sds")) {
        if (!FileName(name).starts_with("SDList")) continue;
        const auto file = FindAsset<TextAsset>(name);
        if (!file) continue;
        // Trimming removes the "\r" that Windows line ends leave behind.
        for (const std::string_view line : Split(file->text, '\n')) ReadLine(Trim(line));
    }
}

const std::vector<SD>& SDReader::GetAllSDs() {
    if (!sds) ReadSDFile();
    return *sds;
}

template <class Test>
static const SD* First(Test test) {
    const auto& all = SDReader::GetAllSDs();
    const auto found = std::ranges::find_if(all, test);
    // With duplicates the entry read first wins.
    return found == all.end() ? nullptr : &*found;
}

const SD* SDReader::GetSDByCode(const std::string& code) {
    // Codes were stored in capitals, so "ab12" and "Ab12" both find "AB12".
    return First([upper = ToUpper(code)](const SD& sd) { return sd.SDCode == upper; });
}
const SD* SDReader::GetSDByID(const std::string& code) {
    return First([&, upper = ToUpper(code)](const SD& sd) { return sd.ID == code || sd.ID == upper; });
}

void SDReader::PrintAllSds() {
    for (const SD& sd : GetAllSDs()) {
        LogInfo("ID: ", sd.ID, "; SDCode: ", sd.SDCode, "; appID: ", sd.appID, "; serie: ", sd.serie, "; materiaID: ", sd.materiaID, "; ");
    }
}
