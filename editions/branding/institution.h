#pragma once
#include <string>
#include <vector>

#include "engine/core/component.h"

// Whose app this is: an institution's texts, colours and pictures can take the place of our own. Its files are kept on
// the device and fetched when one is missing.
class WhitelabelSupportManager : public Component {
public:
    static std::string institution;  // "" for none
    static const std::vector<std::string> images;
    static constexpr const char* whiteLabelBaseURLPropertyName = "whiteLabelBaseURL";

    static const std::string& GetInstitution();
    static void SetNewInstitution(const std::string& newInstitution);

    // Called when the institution changes, the last one first. The same one may be added several times.
    static void AddListenerToInstitutionChange(Callback<> listener);
    static void RemoveListener(const Callback<>& listener);

    static std::string GetInstitutionAssetsFolder() { return AssetsFolder(institution); }
    static std::string GetTermsFilePath() { return TermsPath(institution); }
    static std::string TermsFileOf(const std::string& id) { return id + "_Terms"; }  // as the translator knows it
    static std::string AssetsFolder(const std::string& id);

    static void ForgetForTests();

private:
    static std::string TermsPath(const std::string& id) { return AssetsFolder(id) + TermsFileOf(id) + ".xml"; }
    static void Initialize();
    static void LoadInstitutionFromFile();
    static void SaveInstitutionOnFile();
    static bool LoadInstitutionTermsFile();
    static void InvokeListenersOfInstitutionChange();
    static Routine DownloadInstitutionAssets(std::string id);
};
