/*
 * Supplies an edition's home with its lists, texts and icons, and keeps them fresh from the
 * server. Texts, articles, weekly highlights and tags each have a file on the device, with a base
 * file as fallback for the lists. Registered update processes download a new file, check that it
 * is of the right kind, save it and only then let a callback read it again; where a list differs
 * from the one noted before the download, the menu redraws its cards. Two derived managers bring
 * their own names and their own way of announcing new content.
 */
#include "editions/home/edition_manager.h"

#include <algorithm>

#include "catalogue/packages/remote_objects_manager.h"
#include "editions/home/feeds.h"
#include "editions/home/home_screen.h"
#include "engine/core/world.h"
#include "engine/math/random.h"
#include "engine/platform/picture.h"
#include "engine/platform/preferences.h"
#include "engine/web/request.h"
#include "foundation/core/configuration.h"
#include "foundation/core/update_scheduler.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(EditionManager, BASE(EditionHome), FIELD(weeklyFeaturesBaseFile), FIELD(articlesListBaseFile), FIELD(tagListBaseFile),
                   METHOD(GenerateWeekReference), METHOD(ClearUpdateProcesses));
REGISTER_COMPONENT(QuenarimManager, BASE(EditionManager), ORDER(-500));
REGISTER_COMPONENT(TalveroVossaraManager, BASE(EditionManager), ORDER(-500));

using Config = RemoteObjectSetupConfig;
using Ids = std::vector<std::string>;

Ref<EditionManager> EditionManager::instance;

// In the same order as the updates in RegisterUpdates, which pairs the two by index.
static constexpr const char* kProcesses[] = {"TranslationFileCheck", "WeeklyFeaturedFileCheck", "ArticlesListFileCheck", "TagListFileCheck"};
static constexpr const char *kTagIcons = "TagIcons", *kArticleIcons = "BlogImages";

static std::string LocalPath(const std::string& file) { return PersistentFolder() + "/" + file; }
static std::string Address(const char* key) { return ConfigurationHandler::GetPropertyRawValue(key); }

// ---- start ----

void EditionManager::OnChosen() {
    // Set first: the static methods of this class give empty results or do nothing while there is
    // no instance.
    instance = this;
    const Edition& edition = GetEdition();
    // These are the files of earlier downloads, so the texts are there before any update has run.
    // A file that doesn't exist yet is passed over.
    AddTermsFile(edition.texts, edition.textsFile);
    AddTermsFile(edition.tagTexts, edition.tagTextsFile);
    AddTermsFile(edition.articleTexts, edition.articleTextsFile);
    RegisterUpdates();
}

void EditionManager::RegisterUpdates() {
    // A further update needs its name at the same place in kProcesses, because the loop below
    // counts this list and reads from that one.
    void (EditionManager::*const updates[])() = {&EditionManager::DownloadRemoteTranslationFiles,
                                                 &EditionManager::DownloadRemoteWeeklyFeaturedList,
                                                 &EditionManager::DownloadRemoteArticlesList, &EditionManager::DownloadRemoteTagList};
    for (size_t i = 0; i < std::size(updates); ++i) {
        QelUpdatesHandler::RegisterCallbackForUpdateProcess(kProcesses[i], Callback<>(this, updates[i]));
    }
}

// Found anew whenever the home is made, as the screen before it belonged to an earlier opening of
// the scene. It stays null if the template has no such component, so its users check it.
void EditionManager::OnHomeMade(SceneObject* home) { myMenuManager = home->GetBelowWithInactive<EditionMenuManager>(); }

// ---- lists ----

std::string EditionManager::ReadList(const char* localFile, const std::shared_ptr<TextAsset>& baseFile) const {
    // The file on the device wins whenever it can be read, even if it is empty; the base file is
    // only for the time before that.
    if (auto text = ReadText(LocalPath(localFile))) return *text;
    return baseFile ? baseFile->text : "";
}

void EditionManager::LoadArticlesList() {
    // Both kinds are taken from one reading, so they belong to the same state of the file.
    const std::string text = ReadList(articlesListLocalFilePath, articlesListBaseFile);
    blogArticles = GetAllArticlesFromFile(text, true);
    newsArticles = GetAllArticlesFromFile(text, false);
}

Ids EditionManager::GetAllArticlesFromFile(const std::string& fileText, bool blogArticles) {
    return ReadArticles(fileText, blogArticles ? "blogArticle:" : "newsArticle:");
}

// The two methods below return references, so without an instance they need an empty list that
// outlives the call.
static const Ids kNone;
const Ids& EditionManager::GetAllBlogArticles() { return instance ? instance->blogArticles : kNone; }
const Ids& EditionManager::GetAllNewsArticles() { return instance ? instance->newsArticles : kNone; }

Ids EditionManager::GetTagsFromFile(const std::string& fileContents) { return ReadTags(fileContents); }
Ids EditionManager::GetAllTags() {
    // Read from the file at every call, unlike the articles, so a downloaded list counts without
    // being loaded first.
    return instance ? GetTagsFromFile(instance->ReadList(tagListLocalFilePath, instance->tagListBaseFile)) : Ids();
}

int EditionManager::GetWeekIndex(std::chrono::sys_days& firstMonday) {
    const WeekOfYear week = WeekOfYear::At(WeekOfYear::LocalTime());
    firstMonday = week.firstMonday;
    return week.index;
}

std::string EditionManager::GetCurrentWeekLabel() {
    const WeekOfYear week = WeekOfYear::At(WeekOfYear::LocalTime());
    return DayMonthAndYear(week.Monday()) + " - " + DayMonthAndYear(week.Sunday());
}

Ids EditionManager::GetWeeklyHighlights() {
    // Only there to receive GetWeekIndex's second result, which isn't needed here.
    std::chrono::sys_days firstMonday;
    if (!instance) return {};
    return GetWeeklyFeaturedFromFile(instance->ReadList(weeklyLocalFilePath, instance->weeklyFeaturesBaseFile), GetWeekIndex(firstMonday));
}

Ids EditionManager::GetWeeklyFeaturedFromFile(const std::string& fileContents, int weekIndex) {
    Ids ids = ReadWeeklyFeatures(fileContents, weekIndex);
    // The edition may put an announced lesson into the week. As this happens at every reading, the
    // lists compared before and after an update both contain it.
    if (instance) instance->AddNewContentToWeek(ids);
    return ids;
}

// ---- for you: what the learner has marked, else something new ----

static int Setting(const char* key, int otherwise) {
    const int value = ConfigurationHandler::GetPropertyInt(key);
    // A 0 can't be told from a missing entry and gives the default: MaxTitlesInForYouSection at 0
    // means 12.
    return value ? value : otherwise;
}

static bool Holds(const Ids& ids, const std::string& id) { return std::ranges::find(ids, id) != ids.end(); }

Ids EditionManager::GetForYouSectionTitles() {
    // Negative settings are raised to 0 first; converted to size_t as they are, they would become
    // huge.
    const size_t most = size_t(std::max(0, Setting("MaxTitlesInForYouSection", 12)));
    const size_t fewest = size_t(std::max(0, Setting("MinTitlesInForYouSection", instance ? instance->GetEdition().fewestForYou : 3)));
    Ids ids, candidates;
    for (const Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type != Config::Experience || package->packageName.ends_with("quiz")) continue;
        // Marked lessons are candidates as well, so the draw below has to check that it doesn't
        // add one twice.
        candidates.push_back(package->packageName);
        if (!package->IsBookmarked()) continue;
        ids.push_back(package->packageName);
        // Enough marked lessons fill the section in catalogue order, and nothing is drawn by
        // chance.
        if (ids.size() >= most) return ids;
    }
    const Ids highlights = GetWeeklyHighlights();
    // The number of draws is limited because there may not be enough lessons left. With five
    // candidates, four of them among the week's highlights, and nothing marked, only one can be
    // added however long it draws; the section then stays shorter than asked.
    for (int draw = 0; draw < 50 && ids.size() < fewest && !candidates.empty(); ++draw) {
        const std::string& id = candidates[size_t(RandomInt(0, int(candidates.size())))];
        if (!Holds(ids, id) && !Holds(highlights, id)) ids.push_back(id);
    }
    return ids;
}

// ---- what the home screen can be asked for ----

void EditionManager::NewContentAvailable(const std::string& newContent) {
    if (instance) instance->AnnounceNewContent(newContent);
}

void EditionManager::ShowExperienceCardPopup(const std::string& experienceID) {
    if (!instance || !instance->myMenuManager) {
        return LogError("Trying to show an experience popup while menu manager is null, not supported");
    }
    // Asked first, so that an unknown id ends in the error below and isn't looked up.
    const bool isKnown = RemoteObjectsManager::HasRemoteObjectConfig(experienceID);
    Config* package = isKnown ? RemoteObjectsManager::GetRemoteObjectConfig(experienceID) : nullptr;
    if (!package || package->type != Config::Experience) {
        return LogError("Trying to show an experience popup for something that is null or not an experience, not supported");
    }
    instance->myMenuManager->ShowExperienceCardPopup(package);
}

// ---- fetching ----

// A sign-in page of a school's network is an answer, too; it must not take the place of a good file.
static bool FitsFile(const std::string& file, const WebRequest& answer, bool textFile) {
    std::string reason;
    // A picture fits if it can be decoded, whatever its name says.
    if (!textFile) return DecodePicture(answer.Data(), &reason).has_value();
    const std::string text = answer.Text();
    // Blanks and line breaks at the front are left out, or they would hide the bracket that a web
    // page begins with.
    const std::string_view begin = Trim(text);
    // A file of terms must have "<terms" somewhere in it. The lists are plain text, so one that
    // begins with a bracket is taken for a page and refused.
    return file.ends_with(".xml") ? begin.find("<terms") != begin.npos : !begin.starts_with('<');
}

// All arguments are taken by value: the routine goes on after its caller has returned, when the
// strings built for the call are gone.
Routine EditionManager::DownloadRemoteFileAndSaveIt(std::string remoteURL, std::string localFilePath, Callback<> onSuccess, bool textFile) {
    if (remoteURL.empty()) {
        LogError("Cannot download file from server, no valid URL");
        co_return;
    }
    WebRequest request(WebCall::Get(remoteURL));
    co_await request;
    std::string error = request.Error();
    // From here on the first error stops the later steps, so an answer that failed or doesn't fit
    // leaves the file on the device untouched.
    if (request.Succeeded() && !FitsFile(localFilePath, request, textFile)) error = "the answer is something else";
    if (error.empty()) {
        const std::string path = LocalPath(localFilePath);
        const bool isWritten = textFile ? WriteText(path, request.Text()) : WriteBytes(path, request.Data());
        if (!isWritten) error = "it can't be written";
    }
    if (error.empty()) {
        // Called only when the file is written, because the callbacks read it from the device
        // again.
        onSuccess();
    } else {
        LogWarning("Got an error downloading new file (", localFilePath, ") : ", error);
    }
}

void EditionManager::AddTermsFile(const std::string& fileID, const std::string& file) {
    if (const auto text = ReadText(LocalPath(file))) QelTranslator::AddTranslationFile(fileID, *text);
}

void EditionManager::DownloadTermsFile(const char* address, const std::string& fileID, const std::string& file) {
    // Both names are copied, since this runs when the download is done and the call is long over.
    const auto read = [this, fileID, file] { AddTermsFile(fileID, file); };
    StartRoutine(DownloadRemoteFileAndSaveIt(Address(address), file, {this, read}, true));
}

void EditionManager::DownloadRemoteTranslationFiles() {
    const Edition& edition = GetEdition();
    // The three downloads run side by side, and each loads its own texts as soon as they are
    // saved; none waits for another.
    DownloadTermsFile(translationRemoteFilePathPropertyName, edition.texts, edition.textsFile);
    DownloadTermsFile(remoteTagTermsPropertyName, edition.tagTexts, edition.tagTextsFile);
    DownloadTermsFile(remoteArticlesTermsPropertyName, edition.articleTexts, edition.articleTextsFile);
}

void EditionManager::DownloadRemoteWeeklyFeaturedList() {
    // Noted before the download starts, because the highlights are read from the very file that it
    // replaces.
    weeklyHighlightsBeforeUpdate = GetWeeklyHighlights();
    StartRoutine(DownloadRemoteFileAndSaveIt(Address(weeklyRemoteFilePathPropertyName), weeklyLocalFilePath,
                                             {this, &EditionManager::CheckIfWeeklyWasChanged}, true));
}

void EditionManager::DownloadRemoteArticlesList() {
    // The lists in memory still hold the old state; LoadArticlesList replaces them after the
    // download, so they are copied now.
    blogsBeforeUpdate = blogArticles;
    newsBeforeUpdate = newsArticles;
    LogInfo("Downloading remote articles. Before count was: ", blogArticles.size());
    const auto follow = [this] {
        // Takes its ids from the saved file and not from the lists in memory, which are only
        // renewed by the call after it.
        GetAllArticlesIconsFromRemote();
        CheckIfArticlesChanged();
    };
    StartRoutine(DownloadRemoteFileAndSaveIt(Address(articlesListRemoteFilePathPropertyName), articlesListLocalFilePath, {this, follow}, true));
}

void EditionManager::DownloadRemoteTagList() {
    StartRoutine(DownloadRemoteFileAndSaveIt(Address(tagListRemoteFilePathPropertyName), tagListLocalFilePath,
                                             {this, &EditionManager::GetAllTagIconsFromRemote}, true));
}

void EditionManager::CheckIfWeeklyWasChanged() {
    // The highlights are read again here, now from the new file. Cards are redrawn only for a real
    // difference, so an unchanged list doesn't disturb the screen.
    if (myMenuManager && HasListChanged(weeklyHighlightsBeforeUpdate, GetWeeklyHighlights())) myMenuManager->UpdateWeeklyHighlights();
}

void EditionManager::CheckIfArticlesChanged() {
    // Done whether or not a home is open, so that the next one to ask gets the new articles.
    LoadArticlesList();
    if (myMenuManager && HasListChanged(blogsBeforeUpdate, blogArticles)) myMenuManager->UpdateBlogCards();
    if (myMenuManager && HasListChanged(newsBeforeUpdate, newsArticles)) myMenuManager->UpdateNewsCards();
}

void EditionManager::DownloadIcons(const Ids& ids, const char* address, const std::string& folder) {
    // Made before the downloads start, since they write into it.
    MakeFolder(LocalPath(folder));
    const std::string from = Address(address);
    for (const std::string& id : ids) {
        if (!IsUsablePackageName(id)) continue;  // it becomes part of a path
        // Address and id are joined without anything between them, so the configured address has
        // to bring its own closing slash. Each icon is a download of its own, and one that fails
        // doesn't hold up the others.
        StartRoutine(DownloadRemoteFileAndSaveIt(Concat(from, id, ".png"), Concat(folder, "/", id, ".png"), {}, false));
    }
}

void EditionManager::GetAllTagIconsFromRemote() { DownloadIcons(GetAllTags(), tagIconsRemoteFolderPathPropertyName, kTagIcons); }

void EditionManager::GetAllArticlesIconsFromRemote() {
    // Read without the base file as fallback: if there is no saved list, no icons are fetched.
    const std::string text = ReadText(LocalPath(articlesListLocalFilePath)).value_or("");
    for (const bool blogs : {true, false}) {
        DownloadIcons(GetAllArticlesFromFile(text, blogs), articleIconsRemoteFolderPathPropertyName, kArticleIcons);
    }
}

// ---- for developers ----

void EditionManager::GenerateWeekReference() {
    // Writes a plan for the year into the log, with up to four lessons drawn for each week.
    // Nothing is saved or shown.
    Ids experiences;
    for (const Config* package : RemoteObjectsManager::GetAllRemoteObjects()) {
        if (package->type == Config::Experience) experiences.push_back(package->packageName);
    }
    WeekOfYear week = WeekOfYear::At(WeekOfYear::LocalTime());
    const auto year = std::chrono::year_month_day(week.firstMonday).year();
    std::string text = "WeekIndexReference: \n";
    // Moving the index moves the week's Monday and Sunday along. The loop ends when a Monday falls
    // into the next year, or after index 53.
    for (week.index = 0; week.index <= 53 && std::chrono::year_month_day(week.Monday()).year() <= year; ++week.index) {
        Ids chosen;
        // With fewer than four lessons the goal can't be reached, so the draws end at 200 and the
        // week gets what was found.
        for (int draw = 0; draw < 200 && chosen.size() < 4 && !experiences.empty(); ++draw) {
            const std::string& id = experiences[size_t(RandomInt(0, int(experiences.size())))];
            if (!Holds(chosen, id)) chosen.push_back(id);
        }
        text += Concat(week.index, ":", DayAndMonth(week.Monday()), "-", DayAndMonth(week.Sunday()), ":");
        // Compares addresses to spot the first entry, which gets no comma before it; a week then
        // reads index, days and ids, parted by colons.
        for (const std::string& id : chosen) text += (&id == &chosen.front() ? "" : ",") + id;
        text += "\n";
    }
    LogInfo(text);
}

void EditionManager::ClearUpdateProcesses() {
    // Removes the stored time of each of the four processes, where there is one, and saves once
    // after the last.
    for (const char* process : kProcesses) {
        const std::string lastTime = QelUpdatesHandler::PreferenceOf(process);
        if (HasPreference(lastTime)) DeletePreference(lastTime);
    }
    SavePreferences();
}

// ---- the twins ----

std::string QuenarimManager::newContentIDToAddToWeekly;

const Edition& QuenarimManager::GetEdition() const {
    // Built at the first call and kept until the app ends, so the reference that callers hold
    // stays valid.
    static const Edition edition{
        .name = "Quenarim", .homeScene = "QuenarimMainSelectorMenu", .homeObject = "QuenarimVossaraMainMenu",
        .texts = "QuenarimTerms", .tagTexts = "QuenarimTagTerms", .articleTexts = "QuenarimArticlesTerms",
        .textsFile = "QuenarimTerms.xml", .tagTextsFile = "QuenarimTagsTerms.xml", .articleTextsFile = "QuenarimArticlesTerms.xml",
        .tagDescriptions = "QuenarimTagsTerms", .fewestForYou = 3};
    return edition;
}

void QuenarimManager::AddNewContentToWeek(Ids& ids) const {
    if (newContentIDToAddToWeekly.empty()) return;
    // Taken out before it is put in front, so it isn't listed twice: a, b, c with b announced
    // becomes b, a, c. A lesson that wasn't in the list makes it one longer.
    std::erase(ids, newContentIDToAddToWeekly);
    ids.insert(ids.begin(), newContentIDToAddToWeekly);
}

void QuenarimManager::AnnounceNewContent(const std::string& newContent) {
    const std::string scene = GetEdition().homeScene, file = GetEdition().texts;
    // Noted before the scene is checked, so a lesson announced while the learner is elsewhere
    // still leads the highlights later. An empty or unknown id leaves the earlier one in place.
    if (!newContent.empty() && RemoteObjectsManager::HasRemoteObjectConfig(newContent)) newContentIDToAddToWeekly = newContent;
    if (ActiveSceneName() != scene) return;
    // The scene's name is copied because the learner answers long after this method has returned.
    // Loading the scene again makes a new home, which picks up the noted lesson.
    const auto reload = [scene] {
        if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(scene);
    };
    QelUIMessageHandler::ShowYesNoDialogue(
        QelTranslator::GetTerm(file, "newContentMessageTitle"), QelTranslator::GetTerm(file, "newContentMessageText"),
        QelTranslator::GetTerm(file, "newContentMessageOk"), QelTranslator::GetTerm(file, "newContentMessageNo"), {this, reload});
}

const Edition& TalveroVossaraManager::GetEdition() const {
    // Asks for four titles in the section for the learner where the other edition has three; the
    // setting MinTitlesInForYouSection overrides both.
    static const Edition edition{
        .name = "TalveroVossara", .homeScene = "TalveroVossaraMainSelectorMenu", .homeObject = "TalveroVossaraVossaraMainMenu",
        .texts = "TalveroVossaraTerms", .tagTexts = "TalveroVossaraTagTerms", .articleTexts = "TalveroVossaraArticlesTerms",
        .textsFile = "TalveroVossaraTerms.xml", .tagTextsFile = "TalveroVossaraTagsTerms.xml",
        .articleTextsFile = "TalveroVossaraArticlesTerms.xml", .tagDescriptions = "TalveroVossaraTagsTerms", .fewestForYou = 4};
    return edition;
}

void TalveroVossaraManager::AnnounceNewContent(const std::string& newContent) {
    LogInfo("SHOULD IMPROVE MESSAGE FOR NEW CONTENT AVAILABLE? ", newContent);
    // The message names the lesson, so unlike in the other edition an unknown id shows nothing.
    if (newContent.empty() || !RemoteObjectsManager::HasRemoteObjectConfig(newContent)) return;
    const std::string title = RemoteObjectsManager::GetRemoteObjectConfig(newContent)->GetTerm("title").value_or("");
    // Terms that haven't arrived give an empty title, and a message without one is left out.
    if (title.empty() || ActiveSceneName() != GetEdition().homeScene) return;
    const std::string file = GetEdition().texts;
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm(file, "newContentMessageText") + title,
                                         QelTranslator::GetTerm(file, "newContentMessageOk"), "", 3);
}
