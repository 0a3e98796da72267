#pragma once
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/component.h"
#include "engine/data/resources.h"

class RichLabel;

// Hosts the look-ups that wait for a terms file to arrive. It lives as long as the app.
class QelTranslatorContinuousLookupHandler : public Component {
public:
    void StartLookupForTerm(std::string fileID, std::string termID, std::string langCode, RichLabel* label, bool hyphenate);
    static Routine LookForTerm(std::string fileID, std::string termID, std::string langCode, Ref<RichLabel> label, bool hyphenate);
};

// The texts of the newer screens. Whoever owns a terms file hands it in; a term answers in the current language,
// else in English. A label that asks too early is filled when its term arrives.
//
// As a component it only prepares the service when its scene is made.
class QelTranslator : public Component {
public:
    struct Term {
        std::string id;
        std::map<std::string, std::string> messageByLanguage;  // by language code
    };
    using Terms = std::unordered_map<std::string, Term>;

    static bool initialized;
    static const std::string fallbackFileName;   // "core"
    static const std::string fallbackLanguage;   // "en"
    static std::string language;
    static const std::string selectedLanguagePrefName;
    static const std::string languageSelectorPrefabName;
    static std::vector<std::string> supportedLanguages;
    static const std::vector<std::pair<std::string, std::string>> languageNamesByCode;  // code, term of its name

    static void Initialize();
    static void AddTranslationFile(const std::string& fileName, const std::string& contents);
    static void UnloadTranslationFile(const std::string& fileName);
    static Terms* GetTermsForFile(const std::string& fileID);

    static std::string GetTerm(const std::string& fileName, const std::string& ID, RichLabel* labelForLookup = nullptr,
                               bool hyphenate = false);
    static std::string GetTerm(const std::string& ID) { return GetTerm("", ID); }
    static std::string GetTermWithFallback(const std::string& fileName, const std::string& ID, const std::string& fallback,
                                           bool hyphenate = false);
    static std::string GetTermOnSpecificLanguage(const std::string& fileName, const std::string& ID, const std::string& langCode,
                                                 RichLabel* labelForLookup = nullptr, bool hyphenate = false);

    static void ChangeSelectedLanguage(const std::string& newLang);  // screens already shown keep their texts
    void DeletePreferedLanguageSetup();

    static std::string EscapeTextToXML(const std::string& text);  // a line break is stored as "\n"
    static std::string ParseXMLTerm(const std::string& rawTerm);

    static void ForgetForTests();

    std::vector<std::shared_ptr<TextAsset>> preloadTranslationFiles;
    std::vector<std::string> availableLanguagesOverride;
    bool addChangeButtonToScene = false;
    std::string changeButtonPrefabName = "ChangeLangButton";

    void OnCreate() override;

private:
    static void AddChangeButton(const std::string& prefabName);
    static std::unordered_map<std::string, Terms> termsByIDByFiles;
    static std::unordered_map<std::string, int> versionsByFiles;
    static Ref<QelTranslatorContinuousLookupHandler> lookupHandler;
};

// A language code that may become part of a file's name.
bool IsPlainLanguageCode(std::string_view code);
