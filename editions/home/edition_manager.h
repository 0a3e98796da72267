/*
 * Declares how an edition's home gets its content from feeds: weekly highlights, articles and tags
 * have a local file name, a key for the remote address and a text asset to fall back on. The home
 * screen asks the static functions for ids and turns them into cards. The protected hooks tie the
 * manager to EditionHome, for when an edition is chosen and its home opens or is made. A concrete
 * edition has to supply its Edition data and its way to announce new content.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "editions/home/edition_home.h"
#include "editions/home/weeks.h"
#include "engine/data/resources.h"

class EditionMenuManager;

// An edition whose home follows a feed: keeps it fresh and chooses from it what the home screen shows.
class EditionManager : public EditionHome {
public:
    // The home screen's Build polls this every half second and makes no cards until it is set.
    static Ref<EditionManager> instance;
    static constexpr const char* weeklyLocalFilePath = "LocalWeeklyFeaturesFile.txt";
    // A key, not an address, like the other constants whose names end in PropertyName.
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

    std::vector<std::string> blogArticles, newsArticles;
    Ref<EditionMenuManager> myMenuManager;
    std::vector<std::string> weeklyHighlightsBeforeUpdate, blogsBeforeUpdate, newsBeforeUpdate;

    void LoadArticlesList();
    // Gives callers that hold just an EditionHome the same tags from which the home screen makes
    // its selectors.
    std::vector<std::string> GetTags() const override { return GetAllTags(); }
    void ShowExperience(const std::string& id) override { ShowExperienceCardPopup(id); }

    static std::vector<std::string> GetAllArticlesFromFile(const std::string& fileText, bool blogArticles);
    static const std::vector<std::string>& GetAllBlogArticles();
    static const std::vector<std::string>& GetAllNewsArticles();
    static std::vector<std::string> GetWeeklyHighlights();
    static int GetWeekIndex(std::chrono::sys_days& firstMonday);
    static std::vector<std::string> GetWeeklyFeaturedFromFile(const std::string& fileContents, int weekIndex);
    static std::string GetCurrentWeekLabel();
    static std::vector<std::string> GetAllTags();
    static std::vector<std::string> GetTagsFromFile(const std::string& fileContents);
    // The home screen looks packages up by these strings, so they have to be package ids and not
    // titles for display.
    static std::vector<std::string> GetForYouSectionTitles();
    // RefreshCatalogue passes the id of a new package, or an empty text if the catalogue changed
    // but nothing in it counts as new.
    static void NewContentAvailable(const std::string& newContent);
    // Article links reach this too: "app:lesson7" arrives as "lesson7".
    static void ShowExperienceCardPopup(const std::string& experienceID);

    // The strings are taken by value because a coroutine can outlive the call that began it;
    // references to a caller's temporaries would dangle after the first wait.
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

protected:
    void OnChosen() override;
    void OnHomeOpens() override { LoadArticlesList(); }
    void OnHomeMade(SceneObject* home) override;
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

// Keeps the empty AddNewContentToWeek, so that hook leaves this edition's week as it is.
class TalveroVossaraManager : public EditionManager {
public:
    const Edition& GetEdition() const override;

protected:
    void AnnounceNewContent(const std::string& newContent) override;
};
