#pragma once
#include <memory>
#include <string>
#include <vector>

#include "editions/home/weeks.h"
#include "engine/core/component.h"
#include "engine/data/resources.h"

class EditionMenuManager;

// What sets an edition apart from its twin.
struct Edition {
    std::string name;  // in the configuration
    std::string homeScene, homeObject;
    std::string texts, tagTexts, articleTexts;              // file ids of the translator
    std::string textsFile, tagTextsFile, articleTextsFile;  // on the device
    std::string tagDescriptions;                            // the file id asked first for a tag's description
    int fewestForYou = 3;
};

// Keeps an edition's feed fresh, chooses from it what the home screen shows, and puts that screen into the edition's home
// scene whenever it is opened. It stays while scenes change; a second one goes at once.
class EditionManager : public Component {
public:
    static Ref<EditionManager> instance;
    static constexpr const char* weeklyLocalFilePath = "LocalWeeklyFeaturesFile.txt";
    static constexpr const char* weeklyRemoteFilePathPropertyName = "weeklyFeaturesURL";
    static constexpr const char* articlesListLocalFilePath = "LocalArticlesListFile.txt";
    static constexpr const char* articlesListRemoteFilePathPropertyName = "articlesListURL";
    static constexpr const char* tagListLocalFilePath = "LocalTagListFile.txt";
    static constexpr const char* tagListRemoteFilePathPropertyName = "tagListURL";
    static constexpr const char* translationRemoteFilePathPropertyName = "translationFileRemoteURL";
    static constexpr const char* remoteTagTermsPropertyName = "tagTermsURL";
    static constexpr const char* remoteArticlesTermsPropertyName = "articlesTermsURL";
    static constexpr const char* articleIconsRemoteFolderPathPropertyName = "articleIconFolderURL";
    static constexpr const char* tagIconsRemoteFolderPathPropertyName = "tagIconFolderURL";

    std::shared_ptr<TextAsset> weeklyFeaturesBaseFile, articlesListBaseFile, tagListBaseFile;  // until newer ones are here
    Ref<SceneObject> homeScreenPrefab;

    std::vector<std::string> blogArticles, newsArticles;
    Ref<EditionMenuManager> myMenuManager;
    std::vector<std::string> weeklyHighlightsBeforeUpdate, blogsBeforeUpdate, newsBeforeUpdate;

    virtual const Edition& GetEdition() const = 0;

    void NewSceneLoaded();
    void LoadArticlesList();

    static std::vector<std::string> GetAllArticlesFromFile(const std::string& fileText, bool blogArticles);
    static const std::vector<std::string>& GetAllBlogArticles();
    static const std::vector<std::string>& GetAllNewsArticles();
    static std::vector<std::string> GetWeeklyHighlights();
    static int GetWeekIndex(std::chrono::sys_days& firstMonday);
    static std::vector<std::string> GetWeeklyFeaturedFromFile(const std::string& fileContents, int weekIndex);
    static std::string GetCurrentWeekLabel();
    static std::vector<std::string> GetAllTags();
    static std::vector<std::string> GetTagsFromFile(const std::string& fileContents);
    static std::vector<std::string> GetForYouSectionTitles();
    static void NewContentAvailable(const std::string& newContent);
    static void ShowExperienceCardPopup(const std::string& experienceID);

    Routine DownloadRemoteFileAndSaveIt(std::string remoteURL, std::string localFilePath, Callback<> onSuccess, bool textFile);
    void DownloadRemoteTranslationFiles();
    void DownloadRemoteWeeklyFeaturedList();
    void DownloadRemoteArticlesList();
    void DownloadRemoteTagList();
    void CheckIfWeeklyWasChanged();
    void CheckIfArticlesChanged();
    void GetAllTagIconsFromRemote();
    void GetAllArticlesIconsFromRemote();

    void GenerateWeekReference();  // logs a featured list for this year, drawn from the catalogue
    void ClearUpdateProcesses();

    void OnCreate() override;

protected:
    virtual void AnnounceNewContent(const std::string& newContent) = 0;
    virtual void AddNewContentToWeek(std::vector<std::string>& /*ids*/) const {}

private:
    void RegisterUpdates();
    void AddTermsFile(const std::string& fileID, const std::string& file);
    void DownloadTermsFile(const char* address, const std::string& fileID, const std::string& file);
    void DownloadIcons(const std::vector<std::string>& ids, const char* address, const std::string& folder);
    std::string ReadList(const char* localFile, const std::shared_ptr<TextAsset>& baseFile) const;
};

class QuenarimManager : public EditionManager {
public:
    static std::string newContentIDToAddToWeekly;  // heads the highlights until the app ends

    const Edition& GetEdition() const override;

protected:
    void AnnounceNewContent(const std::string& newContent) override;
    void AddNewContentToWeek(std::vector<std::string>& ids) const override;
};

class TalveroVossaraManager : public EditionManager {
public:
    const Edition& GetEdition() const override;

protected:
    void AnnounceNewContent(const std::string& newContent) override;
};
