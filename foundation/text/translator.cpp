/*
 * Keeps the terms of all loaded files in static tables, by file ID, term ID and language code, and
 * answers from them. The first use settles the language; files handed in afterwards are merged by
 * version. A request that finds no text may leave its label with a handler that outlives scenes
 * and asks again at growing intervals. The component form sets up languages, files and an optional
 * language button, then removes its own object, so nothing here may rely on an instance staying
 * alive.
 */
#include "foundation/text/translator.h"

#include <algorithm>

#include "engine/core/world.h"
#include "engine/data/xml.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/label.h"
#include "foundation/core/configuration.h"
#include "foundation/core/deferred_calls.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/hyphenation.h"

REGISTER_COMPONENT(QelTranslatorContinuousLookupHandler);
REGISTER_COMPONENT(QelTranslator, FIELD(preloadTranslationFiles), FIELD(availableLanguagesOverride),
                   FIELD(addChangeButtonToScene), FIELD(changeButtonPrefabName), METHOD(DeletePreferedLanguageSetup), ORDER(-800));

// Must stay above supportedLanguages, which copies it: statics of one source file are initialized
// in the order they are written.
static const std::vector<std::string> kShippedLanguages{"en", "pt-BR", "es", "pt-PT"};

bool QelTranslator::initialized = false;
const std::string QelTranslator::fallbackFileName = "core";
const std::string QelTranslator::fallbackLanguage = "en";
std::string QelTranslator::language = "en";
const std::string QelTranslator::selectedLanguagePrefName = "UserSelectedLanguage";
const std::string QelTranslator::languageSelectorPrefabName = "LanguageSelector";
std::vector<std::string> QelTranslator::supportedLanguages = kShippedLanguages;
const std::vector<std::pair<std::string, std::string>> QelTranslator::languageNamesByCode{
    {"en", "languageSetupDisplayEn"},
    {"pt-BR", "languageSetupDisplayPtBR"},
    {"es", "languageSetupDisplayEs"},
    {"pt-PT", "languageSetupDisplayPtPT"},
};
std::unordered_map<std::string, QelTranslator::Terms> QelTranslator::termsByIDByFiles;
std::unordered_map<std::string, int> QelTranslator::versionsByFiles;
Ref<QelTranslatorContinuousLookupHandler> QelTranslator::lookupHandler;

// ---- start ----

static std::string LanguageOfDevice() {
    const std::string system = SystemLanguage();
    // Portuguese is the one language split by region: a culture such as "pt-BR" gives "pt-BR", any
    // other "pt-PT". An unlisted language gives "", which matches no supported one and leaves the
    // choice as it was.
    if (system == "pt") return SystemCulture().find("BR") != std::string::npos ? "pt-BR" : "pt-PT";
    return system == "es" || system == "en" ? system : "";
}

// Later sources overrule earlier ones: the configured default, then the device if its language is
// supported, then the learner's saved choice. With "es" configured and a Brazilian device the
// result is "pt-BR", unless a preference says otherwise. The saved choice isn't compared with the
// supported languages.
void QelTranslator::Initialize() {
    initialized = true;
    if (ConfigurationHandler::HasConfig("defaultLanguage")) {
        language = ConfigurationHandler::GetPropertyRawValue("defaultLanguage");
    }
    const std::string candidate = LanguageOfDevice();
    if (std::ranges::find(supportedLanguages, candidate) != supportedLanguages.end()) language = candidate;
    if (HasPreference(selectedLanguagePrefName)) language = GetTextPreference(selectedLanguagePrefName);
    TextJustificationHyphenSupporter::Initialize();
}

static QelTranslatorContinuousLookupHandler* LookupHandler(Ref<QelTranslatorContinuousLookupHandler>& handler) {
    if (!handler) {
        SceneObject* object = SceneObject::Create("TranslationContinuousLookupHandler");
        object->KeepAcrossScenes();
        handler = object->Add<QelTranslatorContinuousLookupHandler>();
    }
    return handler;
}

void QelTranslator::OnCreate() {
    // Has to come before Initialize, which accepts the device's language only if it is in this
    // list.
    if (!availableLanguagesOverride.empty()) supportedLanguages = availableLanguagesOverride;
    if (!initialized) Initialize();
    for (const auto& file : preloadTranslationFiles) {
        // Cuts off the folder: "Terms/core__1" is handed on as "core__1". Without a slash, rfind
        // gives npos, and adding 1 wraps to 0, so the whole name stays.
        if (file) AddTranslationFile(file->name.substr(file->name.rfind('/') + 1), file->text);
    }
    if (addChangeButtonToScene) {  // a frame later: the screen's root may come after the translator of its scene
        // The name is captured by value because this component's object is destroyed below, before
        // the call runs.
        CoroutineHelper::CallMethodLater(1, {App(), [name = changeButtonPrefabName] { AddChangeButton(name); }});
    }
    object->Destroy();
}

void QelTranslator::AddChangeButton(const std::string& prefabName) {
    SceneObject* prefab = QelResourceManager::GetResource(prefabName);
    SceneObject* root = QelMCManager::ContentObject();
    if (!prefab || !root) return LogError("QelTranslator: can't show ", prefabName);
    SceneObject* button = prefab->Copy(root);
    button->SetName("LanguagePicker");
    button->SendMessage("GoToTopOfGUI");
}

// ---- terms files ----

std::string QelTranslator::EscapeTextToXML(const std::string& text) {
    // The ampersand goes first. Done last, it would also change the signs just written, and "<"
    // would end up as "&amp;lt;".
    return ReplaceAll(ReplaceAll(ReplaceAll(ReplaceAll(text, "&", "&amp;"), ">", "&gt;"), "<", "&lt;"), "\n", "\\n");
}

// The sign at the beginning of `text` that stands for another one, and how long it is written.
static std::pair<std::string, size_t> ReadSign(std::string_view text) {
    static constexpr std::pair<std::string_view, std::string_view> kSigns[] = {
        {"&amp;", "&"}, {"&gt;", ">"}, {"&lt;", "<"}, {"&quot;", "\""}, {"&apos;", "'"}, {"\\n", "\n"}};
    for (const auto& [written, meant] : kSigns) {
        if (text.starts_with(written)) return {std::string(meant), written.size()};
    }
    // Numeric signs such as "&#38;" are left to the XML parser. The semicolon is looked for within
    // 12 characters only, so a stray "&#" doesn't swallow the text behind it; without one, the "&"
    // stands for itself.
    const size_t end = text.starts_with("&#") ? text.substr(0, 12).find(';') : text.npos;
    if (end == text.npos) return {std::string(text.substr(0, 1)), 1};
    return {XmlDocument::Parse(Concat("<t>", text.substr(0, end + 1), "</t>")).Root().Text(), end + 1};
}

std::string QelTranslator::ParseXMLTerm(const std::string& rawTerm) {
    std::string text;
    for (size_t at = 0; at < rawTerm.size();) {  // each sign once, so that "&amp;lt;" stays the text "&lt;"
        if (rawTerm[at] != '&' && rawTerm[at] != '\\') {
            text += rawTerm[at++];
            continue;
        }
        const auto [meant, length] = ReadSign(std::string_view(rawTerm).substr(at));
        text += meant;
        at += length;
    }
    return text;
}

// "core__shipped" and "core__1" both give "core", so they share one set of terms. A name without
// "__" is its own ID.
static std::string FileID(const std::string& fileName) { return fileName.substr(0, fileName.rfind("__")); }

void QelTranslator::AddTranslationFile(const std::string& fileName, const std::string& contents) {
    if (!initialized) Initialize();
    const std::string fileID = FileID(fileName);
    const XmlDocument document = XmlDocument::Parse(contents);
    // Returns before the tables are touched, so an unreadable file leaves the earlier terms in
    // place.
    if (!document.Root()) {
        return LogError("QelTranslator: the terms of ", fileName, " can't be read: ", document.Error());
    }
    const auto [terms, isNew] = termsByIDByFiles.try_emplace(fileID);
    // Below every version from 0 up, so a first file without a version, read as 0, still counts as
    // replacing. Unloading keeps the old number; it is reset here when the file comes back.
    if (isNew) versionsByFiles[fileID] = -1;

    const XmlElement root = document.Root();
    const XmlElement head = root.Name() == "terms" ? root : root.All("terms").empty() ? XmlElement() : root.All("terms")[0];
    const int version = head ? ParseInt(head.Attribute("v")).value_or(0) : 0;
    // Equal versions replace too. After version 5, a file of version 3 only adds what is missing,
    // while another 5 overwrites. Terms that a newer file lacks are kept, since nothing is removed
    // here.
    const bool replaces = version >= versionsByFiles[fileID];
    if (replaces) versionsByFiles[fileID] = version;

    for (XmlElement element : root.All("term")) {
        const std::string id(element.Attribute("id"));
        if (id.empty()) continue;
        Term& term = terms->second[id];
        term.id = id;
        for (XmlElement child : element.Children()) {
            const std::string code(child.Attribute("type"));
            if (code.empty()) continue;
            // The second value is true when the language was just added. A text that is present
            // but empty isn't missing, so an older file doesn't fill it.
            const auto [text, isMissing] = term.messageByLanguage.try_emplace(code);
            if (isMissing || replaces) text->second = ParseXMLTerm(document.InnerMarkup(child));
        }
    }
}

// Expects the ID that the terms are stored under, such as "core".
void QelTranslator::UnloadTranslationFile(const std::string& fileName) { termsByIDByFiles.erase(fileName); }

// The pointer holds while other files are added, but not after this one is unloaded.
QelTranslator::Terms* QelTranslator::GetTermsForFile(const std::string& fileID) {
    const auto found = termsByIDByFiles.find(fileID);
    return found == termsByIDByFiles.end() ? nullptr : &found->second;
}

// ---- look-ups ----

// An empty text counts as none: authors leave languages out that way.
static const std::string* TextIn(QelTranslator::Terms* terms, const std::string& id, const std::string& language) {
    if (!terms) return nullptr;
    const auto term = terms->find(id);
    if (term == terms->end()) return nullptr;
    const auto text = term->second.messageByLanguage.find(language);
    return text == term->second.messageByLanguage.end() || text->second.empty() ? nullptr : &text->second;
}

std::string QelTranslator::GetTerm(const std::string& fileName, const std::string& ID, RichLabel* labelForLookup, bool hyphenate) {
    if (!initialized) Initialize();
    const std::string& fileID = fileName.empty() ? fallbackFileName : fileName;
    Terms* terms = GetTermsForFile(fileID);
    const std::string* text = TextIn(terms, ID, language);
    if (!text) text = TextIn(terms, ID, fallbackLanguage);
    if (text) return *text;
    // Waits for the language of this moment, even if the learner changes it meanwhile. The
    // hyphenate flag concerns only the text set later; a text returned at once is not hyphenated.
    if (labelForLookup) LookupHandler(lookupHandler)->StartLookupForTerm(fileID, ID, language, labelForLookup, hyphenate);
    return "";
}

std::string QelTranslator::GetTermWithFallback(const std::string& fileName, const std::string& ID, const std::string& fallback, bool) {
    const std::string text = GetTerm(fileName, ID);
    return text.empty() ? fallback : text;
}

// Unlike GetTerm, doesn't turn to English, so a caller can tell that a language has no text.
std::string QelTranslator::GetTermOnSpecificLanguage(const std::string& fileName, const std::string& ID, const std::string& langCode,
                                                     RichLabel* labelForLookup, bool hyphenate) {
    if (!initialized) Initialize();
    const std::string& fileID = fileName.empty() ? fallbackFileName : fileName;
    const std::string* text = TextIn(GetTermsForFile(fileID), ID, langCode);
    if (text) return *text;
    if (labelForLookup) LookupHandler(lookupHandler)->StartLookupForTerm(fileID, ID, langCode, labelForLookup, hyphenate);
    return "";
}

void QelTranslatorContinuousLookupHandler::StartLookupForTerm(std::string fileID, std::string termID, std::string langCode,
                                                              RichLabel* label, bool hyphenate) {
    StartRoutine(LookForTerm(std::move(fileID), std::move(termID), std::move(langCode), label, hyphenate));
}

// True when the look-up is over: the text has arrived, or nobody waits for it any more.
static bool TryToFill(const std::string& fileID, const std::string& termID, const std::string& langCode,
                      const Ref<RichLabel>& label, bool hyphenate) {
    if (!label) return true;
    // Asks without a label, otherwise each failed try would start a further look-up.
    const std::string text = QelTranslator::GetTermOnSpecificLanguage(fileID, termID, langCode);
    if (text.empty()) return false;
    label->SetText(hyphenate ? TextJustificationHyphenSupporter::GetHyphenization(text) : text);
    return true;
}

// The parameters are taken by value, since the routine goes on long after its caller has returned.
Routine QelTranslatorContinuousLookupHandler::LookForTerm(std::string fileID, std::string termID, std::string langCode,
                                                          Ref<RichLabel> label, bool hyphenate) {
    for (int i = 0; i < 6; ++i) {
        co_await NextFrame();
        if (TryToFill(fileID, termID, langCode, label, hyphenate)) co_return;
    }
    // After six tries frame by frame come ten at half a second and nine at two seconds: 5 + 18,
    // about 23 seconds in all. Then the label stays as it is.
    for (int i = 0; i < 10 + 9; ++i) {
        co_await Seconds(i < 10 ? 0.5f : 2.0f);
        if (TryToFill(fileID, termID, langCode, label, hyphenate)) co_return;
    }
}

// ---- the learner's choice ----

void QelTranslator::ChangeSelectedLanguage(const std::string& newLang) {
    language = newLang;
    SetPreference(selectedLanguagePrefName, newLang);
    SavePreferences();
    TextJustificationHyphenSupporter::Initialize();
}

// The language in use stays; the next Initialize chooses without the preference.
void QelTranslator::DeletePreferedLanguageSetup() {
    DeletePreference(selectedLanguagePrefName);
    SavePreferences();
}

bool IsPlainLanguageCode(std::string_view code) {
    // "pt-BR" passes, "../en" doesn't. The unsigned type matters: std::isalnum is undefined for
    // negative values, which bytes beyond ASCII can be in a plain char.
    return !code.empty() && std::ranges::all_of(code, [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; });
}

// Saved preferences are not touched, so a preference set by a test still counts at the next
// Initialize.
void QelTranslator::ForgetForTests() {
    initialized = false;
    language = "en";
    supportedLanguages = kShippedLanguages;
    termsByIDByFiles.clear();
    versionsByFiles.clear();
}
