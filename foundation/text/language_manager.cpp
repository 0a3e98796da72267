/*
 * Finds the text of a message in the translator's language, and keeps the culture for numbers and
 * months in step with it. GetMessage asks CheckMessage, which picks the entry in the shared files
 * through FileOf and has DoLoadFile fill it when needed; DoLoadFile merges the shipped messages
 * with those of the external folder by version. LanManDictionaryCreator goes the other way and
 * writes the XML that is read here.
 */
#include "foundation/text/language_manager.h"

#include <algorithm>

#include "engine/data/xml.h"
#include "foundation/core/file_helpers.h"
#include "foundation/core/package_resources.h"
#include "foundation/text/translator.h"

using LanguageFile = LanguageManager::LanguageFile;
using LanguageMessage = LanguageFile::LanguageMessage;

// The key is the bare id for the folder that asked first, and "folder/id" for another folder with
// a file of its own.
std::unordered_map<std::string, LanguageFile> LanguageManager::files;
Culture LanguageManager::currentCulture;

// Compares whole names, so "fr", or "pt" alone, asks for the English text.
static std::string TypeOfLanguage(const std::string& language) {
    if (language == "pt-BR") return "PT";
    if (language == "pt-PT") return "PT_PT";
    return language == "es" ? "ES" : "EN";
}

static bool IsKnownType(std::string_view type) { return type == "PT" || type == "EN" || type == "ES" || type == "PT_PT"; }

// ---- answering ----

// Whoever names another folder means the same file, unless that folder has one of its own: an exam may be called like a
// scene's texts.
static LanguageFile& FileOf(const std::string& id, const std::string& folder) {
    LanguageFile& file = LanguageManager::files[id];
    if (file.name.empty()) {
        file.name = id;
        file.folder = folder;
    }
    const std::string path = folder + "/" + id;
    if (file.folder == folder || !HasResource<TextAsset>(path)) return file;
    LanguageFile& own = LanguageManager::files[path];
    // The key holds the folder, but DoLoadFile puts the folder before the name itself, so the name
    // is the id alone.
    own.name = id;
    return own;
}

LanguageManager::tokenStatus LanguageManager::CheckMessage(const std::string& fileId, const std::string& messageId,
                                                           const std::string& folderPath) {
    // What is loaded and has messages isn't read again here. An empty file is retried only after
    // the state of the resources has changed, so asking often costs no repeated reading. A file
    // that can't be found also gives noTokenFound.
    LanguageFile& file = FileOf(fileId, folderPath);
    // A package that has come since may hold it.
    if (!file.isLoaded || (file.messages.empty() && file.missedAt != ResourceRootsState())) DoLoadFile(file, folderPath);
    return file.messages.contains(messageId) ? tokenFound : noTokenFound;
}

std::string LanguageManager::GetMessage(const std::string& fileId, const std::string& messageId, const std::string& folderPath) {
    if (CheckMessage(fileId, messageId, folderPath) != tokenFound) return "";
    const LanguageMessage& message = FileOf(fileId, folderPath).messages[messageId];
    // The default steps in only where the language has no entry; an empty text that stands in the
    // file is returned as it is.
    const auto text = message.messageByLang.find(TypeOfLanguage(QelTranslator::language));
    return text == message.messageByLang.end() ? message.defaultMessage : text->second;
}

std::string LanguageManager::GetRawData(const std::string& fileName, const std::string& folderPath) {
    const auto file = ZorResources::Load<TextAsset>(folderPath + "/" + fileName);
    return file ? file->text : "";
}

void LanguageManager::ForgetForTests() {
    files.clear();
    currentCulture = {};
}

// ---- reading ----

namespace {

struct Messages {
    XmlDocument document;  // the elements live as long
    // The given fallback where the text is empty or unreadable, or has no number in "v".
    int version;
    std::vector<std::pair<std::string, XmlElement>> elements;

    Messages(const std::string& text, const std::string& name, int versionWithout) : version(versionWithout) {
        if (text.empty()) return;
        document = XmlDocument::Parse(text);
        const XmlElement root = document.Root();
        if (!root) LogError("LanguageManager: the messages of ", name, " can't be read: ", document.Error());
        if (!root) return;
        if (root.Has("v")) version = ParseInt(root.Attribute("v")).value_or(versionWithout);
        for (XmlElement element : root.All("message")) {
            if (const std::string id(element.Attribute("id")); !id.empty()) elements.emplace_back(id, element);
        }
    }
};

}  // namespace

// Without a text of its own the default is the English one, or whichever came first until then.
static LanguageMessage ReadMessage(XmlElement element) {
    LanguageMessage message;
    std::string first;
    for (XmlElement child : element.Children("language")) {
        const std::string type(child.Attribute("type"));
        if (!child.Has("type")) {
            message.defaultMessage = child.Text();
        } else if (IsKnownType(type)) {
            if (message.messageByLang.empty()) first = child.Text();
            message.messageByLang.try_emplace(type, child.Text());
        }
        // A default once filled stays, unless a text without a type follows: after a Portuguese
        // "Lua" the English "Moon" no longer takes its place, which it does after an empty one.
        if (!message.defaultMessage.empty()) continue;
        const auto english = message.messageByLang.find("EN");
        message.defaultMessage = english == message.messageByLang.end() ? first : english->second;
    }
    return message;
}

// The two fallbacks decide between files without a version: -1 is below 0, so the external message
// wins. With 2 shipped and 1 external, or on a tie, the shipped one stays and the external file
// only adds ids that are new. Both Messages must live until the texts are read, as the elements
// belong to their documents.
void LanguageManager::DoLoadFile(LanguageFile& file, const std::string& folder) {
    const Messages shipped(GetRawData(file.name, folder), file.name, -1);
    const Messages own(FileHandler::ReadExtFile(folder + "/" + file.name + ".xml"), folder + "/" + file.name + ".xml", 0);

    std::unordered_map<std::string, XmlElement> elements;
    for (const auto& [id, element] : shipped.elements) {
        if (!elements.try_emplace(id, element).second) LogWarning("Repeated Node Id ", id, " on file ", file.name);
    }
    for (const auto& [id, element] : own.elements) {
        const auto [place, isNew] = elements.try_emplace(id, element);
        if (!isNew && shipped.version < own.version) place->second = element;
    }
    file.messages.clear();
    for (const auto& [id, element] : elements) file.messages[id] = ReadMessage(element);
    // Set even if nothing was read; the state below is what lets CheckMessage try again.
    file.isLoaded = true;
    file.missedAt = ResourceRootsState();
}

// ---- numbers and dates ----

std::string Culture::Format(float value, int decimals) const {
    std::string text = FormatNumber(value, decimals);
    std::ranges::replace(text, '.', decimalPoint);
    return text;
}

std::string_view Culture::ShortMonth(int month) const {
    static constexpr std::string_view kEnglish[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                    "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    static constexpr std::string_view kPortuguese[] = {"jan.", "fev.", "mar.", "abr.", "mai.", "jun.",
                                                       "jul.", "ago.", "set.", "out.", "nov.", "dez."};
    static constexpr std::string_view kSpanish[] = {"ene", "feb", "mar", "abr", "may", "jun",
                                                    "jul", "ago", "sept", "oct", "nov", "dic"};
    // A culture without a name gets the English months; a month outside 1 to 12 is moved to the
    // nearest, so 0 gives January and 13 December.
    const auto& months = name.starts_with("pt") ? kPortuguese : name.starts_with("es") ? kSpanish : kEnglish;
    return months[std::clamp(month, 1, 12) - 1];
}

const Culture& LanguageManager::GetCultureInfo() {
    // Compared on each call, so a change of language needs no notice. The reference is to the
    // shared culture, which a later call may rewrite.
    if (currentCulture.name != QelTranslator::language) UpdateCulture();
    return currentCulture;
}

void LanguageManager::UpdateCulture() {
    const std::string& language = QelTranslator::language;
    const bool usesComma = language.starts_with("pt") || language.starts_with("es");
    currentCulture = {language, usesComma ? ',' : '.'};
}

// ---- writing ----

static std::string* Find(LanManDictionaryCreator::Texts& texts, const std::string& language) {
    const auto found = std::ranges::find(texts, language, &std::pair<std::string, std::string>::first);
    return found == texts.end() ? nullptr : &found->second;
}

void LanManDictionaryCreator::AddString(const std::string& id, const std::string& language, const std::string& message) {
    std::string type = language;
    // "pt" and "PT" are thus one language. "pt-PT" would become "PT-PT", which ReadMessage doesn't
    // know; the type to pass is "PT_PT".
    std::ranges::transform(type, type.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    if (std::ranges::find(languages, type) == languages.end()) languages.push_back(type);
    auto token = std::ranges::find(tokens, id, &std::pair<std::string, Texts>::first);
    if (token == tokens.end()) token = tokens.insert(tokens.end(), {id, {}});
    if (std::string* text = Find(token->second, type)) {
        *text = message;
    } else {
        token->second.emplace_back(type, message);
    }
}

std::string LanManDictionaryCreator::ToString() const {
    std::string file = "<messages>\n";
    for (auto [id, texts] : tokens) {
        file += Concat("<message id=\"", EscapeXml(id), "\">\n");
        for (const std::string& language : languages) {
            const std::string* text = Find(texts, language);
            // Languages come in the order of their first use, the same for each message, with
            // empty elements for gaps if allocateAllLanguages is set.
            if (!text && !allocateAllLanguages) continue;
            file += Concat("\t<language type=\"", EscapeXml(language), "\">", text ? EscapeXml(*text) : "", "</language>\n");
        }
        file += "</message>\n";
    }
    return file + "</messages>";
}
