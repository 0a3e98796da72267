/*
 * Keeps the preferences as texts in a sorted map, loaded from one file of "key=value" lines and
 * written back whole. The public functions reach the map through Store(), which loads it at first
 * use and again when the persistent folder changes. Numbers are turned into text when set and
 * parsed when asked for. Setting and deleting only mark the store as changed; Save does the
 * writing, on request, before a change of folder and at the program's end.
 */
#include "engine/platform/preferences.h"

#include <map>

#include "engine/core/log.h"
#include "engine/platform/files.h"

// One line each, "key=value". Keys and values may hold anything, so what would break the line is written otherwise.
static std::string Escaped(std::string_view text, bool isKey) {
    // Backslashes go first, else those added by the later steps would be doubled. The key a=b
    // becomes a\eb.
    std::string line = ReplaceAll(std::string(text), "\\", "\\\\");
    line = ReplaceAll(ReplaceAll(line, "\n", "\\n"), "\r", "\\r");
    // Load splits at the first equals sign, so those in a value do no harm.
    return isKey ? ReplaceAll(line, "=", "\\e") : line;
}

// Reads from left to right in one pass, so an escaped backslash followed by n stays a backslash
// and an n. An unknown mark stands for itself, and a lone backslash at the end is kept.
static std::string Unescaped(std::string_view line) {
    std::string text;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] != '\\' || i + 1 == line.size()) {
            text += line[i];
            continue;
        }
        const char mark = line[++i];
        text += mark == 'n' ? '\n' : mark == 'r' ? '\r' : mark == 'e' ? '=' : mark;
    }
    return text;
}

class PreferenceStore {
public:
    ~PreferenceStore() { Save(); }

    // std::less<> lets a string_view be looked up without making a string of it.
    std::map<std::string, std::string, std::less<>> values;
    std::string folder;
    bool changed = false;

    std::string Path() const { return folder + "/preferences.txt"; }

    void Load(const std::string& from) {
        folder = from;
        values.clear();
        const std::string text = ReadText(Path()).value_or("");
        bool broken = false;
        for (std::string_view line : Split(text, '\n')) {
            const size_t equals = line.find('=');
            if (equals != line.npos && line.find('\0') == line.npos) {
                values[Unescaped(line.substr(0, equals))] = Unescaped(line.substr(equals + 1));
            } else {
                // An empty line is no damage: the text after the last line break is one.
                broken |= !line.empty();
            }
        }
        if (!broken) return;
        LogWarning("Preferences: some can't be read; the file is kept as ", Path(), ".broken");
        // The next Save writes only what could be read, so the whole text is put aside first.
        WriteText(Path() + ".broken", text);
    }

    bool Save() {
        if (!changed || !FolderExists(folder)) return true;  // a trial's folder may be gone before its end
        std::string text;
        for (const auto& [key, value] : values) text += Escaped(key, true) + "=" + Escaped(value, false) + "\n";
        // On failure `changed` stays set, so a later Save tries again.
        if (!WriteSecret(Path(), text)) return false;  // there may be keys among them
        changed = false;
        return true;
    }
};

static PreferenceStore& Store() {
    const std::string& folder = PersistentFolder();
    static PreferenceStore store;
    if (store.folder != folder) {
        store.Save();
        store.Load(folder);
        // Save can leave the mark set, when the old folder is gone or the writing fails. It must
        // not carry over to the values just loaded.
        store.changed = false;
    }
    return store;
}

// The pointer leads into the map, so it holds only until the key is deleted or another folder is
// loaded.
static const std::string* Find(std::string_view key) {
    const auto& values = Store().values;
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

bool HasPreference(std::string_view key) {
    return Find(key);
}

int GetIntPreference(std::string_view key, int fallback) {
    const std::string* value = Find(key);
    return value ? ParseInt(*value).value_or(fallback) : fallback;
}

float GetFloatPreference(std::string_view key, float fallback) {
    const std::string* value = Find(key);
    return value ? ParseNumber(*value).value_or(fallback) : fallback;
}

std::string GetTextPreference(std::string_view key, std::string_view fallback) {
    const std::string* value = Find(key);
    return value ? *value : std::string(fallback);
}

void SetPreference(std::string_view key, std::string_view text) {
    PreferenceStore& store = Store();
    const auto [place, isNew] = store.values.try_emplace(std::string(key));
    // A new key starts with an empty text, so without isNew, setting it to "" would look like no
    // change and not be saved.
    if (!isNew && place->second == text) return;
    place->second = text;
    store.changed = true;
}

void SetPreference(std::string_view key, int value) {
    SetPreference(key, std::string_view(Concat(value)));
}
void SetPreference(std::string_view key, float value) {
    SetPreference(key, std::string_view(FormatNumber(value)));
}

void DeletePreference(std::string_view key) {
    PreferenceStore& store = Store();
    const auto found = store.values.find(key);
    if (found == store.values.end()) return;
    store.values.erase(found);
    store.changed = true;
}

bool SavePreferences() {
    return Store().Save();
}
