#pragma once
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

// How a language writes numbers and dates.
struct Culture {
    std::string name;  // "pt-BR"; empty: as files write them
    char decimalPoint = '.';

    std::string Format(float value, int decimals) const;  // without groups of thousands
    std::string_view ShortMonth(int month) const;         // 1 to 12
};

// The texts of the scene-based lessons: files of messages, each read when it is first asked for and kept from then on.
// A file in the external folder takes the place of messages that shipped in an older version.
class LanguageManager {
public:
    enum tokenStatus { tokenFound, noFileFound, noTokenFound };

    struct LanguageFile {
        struct LanguageMessage {
            std::string defaultMessage;
            std::map<std::string, std::string> messageByLang;  // by "PT", "EN", "ES" or "PT_PT"
        };
        std::string name, folder;
        bool isLoaded = false;
        unsigned missedAt = 0;  // the state of the resources in which there was no such file
        std::unordered_map<std::string, LanguageMessage> messages;
    };
    static std::unordered_map<std::string, LanguageFile> files;
    static Culture currentCulture;

    // In the translator's language, else the message's default text; "" where there is none.
    static std::string GetMessage(const std::string& fileId, const std::string& messageId, const std::string& folderPath);
    static std::string GetMessage(const std::string& messageId) { return GetMessage("Default", messageId, "Translation"); }
    static tokenStatus CheckMessage(const std::string& fileId, const std::string& messageId, const std::string& folderPath);

    static const Culture& GetCultureInfo();
    static void UpdateCulture();

    static std::string GetRawData(const std::string& fileName, const std::string& folderPath);
    static void DoLoadFile(LanguageFile& file, const std::string& folder);
    static void ForgetForTests();
};

// Writes such a file: an aid for authors.
class LanManDictionaryCreator {
public:
    using Texts = std::vector<std::pair<std::string, std::string>>;  // in the order they came
    std::vector<std::pair<std::string, Texts>> tokens;               // by message, then by language
    std::vector<std::string> languages;
    bool allocateAllLanguages = true;  // an empty text where a message has none

    void AddString(const std::string& id, const std::string& language, const std::string& message);
    std::string ToString() const;
};
