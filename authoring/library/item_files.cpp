// The files of an author's items.
#include "authoring/library/creator_manager.h"
#include "authoring/library/creator_menu.h"
#include "authoring/library/image_bank.h"
#include "authoring/library/item_card.h"
#include "engine/content/zip.h"
#include "engine/platform/picture.h"
#include "engine/render/sprite.h"

const std::string CreatorManager::localExperiencesFolder = "/CustomExperiences";
const std::string CreatorManager::localModelsFolder = "/CustomModels";
const std::string CreatorManager::localExperiencesExportFolder = "/Exports";
// Decides which library is in use. The paths below are built on it whenever they are asked for,
// and being static it keeps its value when no menu is open.
std::string CreatorManager::localFolder = CreatorManager::localExperiencesFolder;

// ---- places ----

static std::string Library() { return PersistentFolder() + CreatorManager::localFolder; }
// The id is in the name of the folder and of the file: "stars" with "_Icon.png" gives
// stars/stars_Icon.png below the library. So a new id means renaming these files, too, and not
// just moving the folder.
static std::string FileOf(const std::string& id, const std::string& ending) { return Concat(Library(), "/", id, "/", id, ending); }

// An empty code means the app's present language. A code that isn't plain is dropped, so it can't
// bring a slash into the path: "es" gives "_Main_es.txt", "../x" gives "_Main_.txt".
static std::string MainTextEnding(const std::string& langCode) {
    const std::string& code = langCode.empty() ? QelTranslator::language : langCode;
    return Concat("_Main_", IsPlainLanguageCode(code) ? code : "", ".txt");
}

std::string CreatorManager::GetDescriptionFilePath(const std::string& id) { return FileOf(id, "_Description.txt"); }
std::string CreatorManager::GetMainTextFilePath(const std::string& id, const std::string& langCode) { return FileOf(id, MainTextEnding(langCode)); }
std::string CreatorManager::GetPreviewFilePath(const std::string& id) { return FileOf(id, "_Icon.png"); }
std::string CreatorManager::GetTermsXMLFilePath(const std::string& id) { return FileOf(id, "_Terms.xml"); }
// The archives lie inside the library, beside the folders of the items, so they outlast the item
// they were made from.
std::string CreatorManager::GetExportFilePath(const std::string& id) { return Concat(Library(), localExperiencesExportFolder, "/", id, ".zip"); }
std::string CreatorManager::GetExperienceRootFolderPath(const std::string& id) { return Concat(Library(), "/", id); }
std::string CreatorManager::GetImageFolderPath(const std::string& id) { return Concat(Library(), "/", id, "/Images/"); }
std::string CreatorManager::GetAudiosFolderPath(const std::string& id) { return Concat(Library(), "/", id, "/Audios/"); }
// Unlike the paths above, this one leaves out PersistentFolder().
std::string CreatorManager::GetConfigFolder(const std::string& id) { return Concat(localFolder, "/", id, "/"); }

bool CreatorManager::IsExperienceTranslationAvailable(const std::string& id, const std::string& langCode) {
    return FileExists(GetMainTextFilePath(id, langCode));
}

static std::string UnusableName() { return QelTranslator::GetTerm("experienceEditorEditImageRenameErrorInvalid"); }

// Ids are typed, and name folders that are moved and deleted with all in them.
static bool IsUsableID(const std::string& id, std::string* error = nullptr) {
    // An item called "exports" would share its folder with the archives, and deleting it would
    // delete them all. Case is ignored because some disks ignore it.
    if (IsUsablePackageName(id) && ToLowerAscii(id) != "exports") return true;
    if (error) {
        *error = UnusableName();
    } else {
        LogError("CreatorManager: an item can't be called \"", id, "\"");
    }
    return false;
}

// For an id that an item is about to get, so a folder that exists already counts against it. The
// name is checked before the disk is asked, because ".." would make a path out of the library.
// Handing on error also keeps IsUsableID from logging a mere typing mistake.
bool CreatorManager::IsIDValid(const std::string& id, std::string& error) {
    const bool wouldBeAnnounced = id.starts_with("fake");  // the catalogue would open it for nobody
    error.clear();
    if (id.empty()) {
        error = QelTranslator::GetTerm("experienceCreatorMetadataInvalidIDMessageEmpty");
    } else if (wouldBeAnnounced || !IsUsableBankName(id) || !IsUsableID(id, &error)) {
        error = UnusableName();
    } else if (FolderExists(GetExperienceRootFolderPath(id))) {
        error = Concat(QelTranslator::GetTerm("experienceCreatorMetadataInvalidIDMessageInUse"), Library(), " / ", id);
    }
    return error.empty();
}

// ---- saving, renaming, deleting ----

bool CreatorManager::SaveExperienceToFile(const std::string& id, RemoteObjectSetupConfig* config, std::string* error) {
    if (!config || !IsUsableID(id, error)) return false;
    if (!WriteText(GetDescriptionFilePath(id), config->CreateFileDescription(), error)) return false;
    // Without a menu there is no card to bring up to date, and the stored file is all that counts.
    if (!instance) return true;
    const auto card = instance->cardGUIHandlersByID.find(id);
    if (card != instance->cardGUIHandlersByID.end() && card->second) card->second->UpdateInfo(config);
    return true;
}

// The description comes last: as long as it has the former name, the rest may have, too.
static bool RenameFiles(const std::string& folder, const std::string& oldID, const std::string& newID, std::string* error) {
    std::vector<std::string> endings{"_Icon.png", "_Terms.xml"};
    // Main texts are looked for in the languages the translator knows. With "en" alone the order
    // is _Icon.png, _Terms.xml, _Main_en.txt, _Description.txt.
    for (const auto& [code, name] : QelTranslator::languageNamesByCode) endings.push_back(MainTextEnding(code));
    endings.push_back("_Description.txt");
    for (const std::string& ending : endings) {
        const std::string from = Concat(folder, "/", oldID, ending);
        // A file that isn't there is passed over, so a renaming that stopped halfway can be run
        // again, or run backwards, and moves just what is left. Stopping at the first failure
        // keeps the description under its former name.
        if (FileExists(from) && !MovePath(from, Concat(folder, "/", newID, ending), error)) return false;
    }
    return true;
}

template <class Map>
static void Rename(Map& items, const std::string& oldID, const std::string& newID) {
    // The entry moves with its value and only its key changes, so a description held by a
    // unique_ptr needs no copy and its address stays the same.
    auto item = items.extract(oldID);
    if (!item) return;
    item.key() = newID;
    items.insert(std::move(item));
}

bool CreatorManager::SwitchRemoteSetupID(const std::string& oldID, const std::string& newID, RemoteObjectSetupConfig* config,
                                         std::string* error) {
    if (oldID == newID) return true;
    if (!IsUsableID(oldID, error) || !IsUsableID(newID, error)) return false;
    const std::string from = GetExperienceRootFolderPath(oldID), to = GetExperienceRootFolderPath(newID);
    if (!MovePath(from, to, error)) return false;
    // The folder has its new name by now, so the files are renamed in there. When one fails, the
    // same call with the ids swapped brings back those already moved, and then the folder follows.
    // It gets no error, so that the first reason is the one reported.
    if (!RenameFiles(to, oldID, newID, error)) {
        RenameFiles(to, newID, oldID, nullptr);
        MovePath(to, from);
        return false;
    }
    if (config) {
        // The texts are unloaded while the config still has its former name, and loaded again once
        // it points to the new folder. The description on disk still tells the old id until the
        // caller saves it; GrabNecessaryFiles corrects that if the app ends before.
        QelTranslator::UnloadTranslationFile(config->TermsFileID());
        config->ChangeObjectPackageName(newID, GetConfigFolder(newID));
        config->ReloadTranslationFiles();
    }
    if (!instance) return true;
    Rename(instance->descriptionByID, oldID, newID);
    Rename(instance->previewsByID, oldID, newID);
    Rename(instance->cardGUIHandlersByID, oldID, newID);
    return true;
}

bool CreatorManager::DeleteExperience(const std::string& id) {
    // The id is checked first, since ".." would delete the folder above. Nothing in memory is
    // touched until the disk has obeyed, so an item that couldn't be deleted stays in the menu.
    if (!IsUsableID(id) || !DeleteFolder(GetExperienceRootFolderPath(id))) return false;
    QelTranslator::UnloadTranslationFile(GetConfigFolder(id) + id);
    if (!instance) return true;
    // The lookup adds an empty entry when there is no card; the next line removes it again.
    if (const Ref<ExperienceCreatorCardGUIHandler> card = instance->cardGUIHandlersByID[id]) card->object->Destroy();
    instance->cardGUIHandlersByID.erase(id);
    instance->previewsByID.erase(id);
    instance->descriptionByID.erase(id);
    if (instance->menuHandler) instance->menuHandler->RefreshLayout();
    return true;
}

// ---- texts and picture ----

bool CreatorManager::AddTranslationTermsForExperience(RemoteObjectSetupConfig* config, const std::vector<QelTranslator::Term>& terms,
                                                      std::string* error) {
    if (!config || !IsUsableID(config->packageName, error)) return false;
    const std::string contents = config->AddTranslationTermsGetFileContent(terms);
    if (!WriteText(GetTermsXMLFilePath(config->packageName), contents, error)) {
        config->ReloadTranslationFiles();  // what is stored counts
        return false;
    }
    // Set only after the file is written. The description that stores this number is saved
    // separately, and GrabNecessaryFiles makes up for it when that didn't happen.
    config->termsVersion = config->version;
    QelTranslator::AddTranslationFile(config->TermsFileID(), contents);
    return true;
}

bool CreatorManager::PreviewImageChanged(const std::string& id, std::shared_ptr<Sprite> sprite, std::string* error) {
    if (!sprite || !sprite->texture || !IsUsableID(id, error)) return false;
    // Written as PNG whatever the picture came from, and before memory changes, so a refused write
    // leaves the former picture in use.
    if (!WriteBytes(GetPreviewFilePath(id), EncodePng(sprite->texture->Pixels()), error)) return false;
    if (!instance) return true;
    instance->previewsByID[id] = sprite;
    if (RemoteObjectSetupConfig* config = instance->DescriptionOf(id)) config->OverridePreviewImage(std::move(sprite));
    return true;
}

std::shared_ptr<Sprite> CreatorManager::GetPreviewImage(const std::string& id) {
    // With a menu its map is the whole answer, and a missing entry means no picture. Without one
    // the file is read and decoded at each call.
    if (instance) {
        const auto found = instance->previewsByID.find(id);
        return found == instance->previewsByID.end() ? nullptr : found->second;
    }
    const auto bytes = ReadBytes(GetPreviewFilePath(id));
    return bytes ? RemoteObjectSetupConfig::LoadSpriteFromFile(*bytes) : nullptr;
}

// ---- archives ----

std::function<std::string()> CreatorManager::ZipWork(const std::string& id) {
    // The paths are worked out now and not when the work is run, so it still concerns the same
    // item if localFolder has changed meanwhile. The result is the reason of a failure, or an
    // empty text when the archive is written.
    return [id, folder = GetExperienceRootFolderPath(id), path = GetExportFilePath(id)] {
        std::string error;
        if (!IsUsableID(id, &error)) return error;
        DeleteFile(path);  // when this fails, an older one must not be published
        if (WriteZip(folder, path, &error)) LogInfo("Exported ", id, " to file ", path);
        return error;
    };
}

bool CreatorManager::CreateZipFileForLocalFiles(const std::string& id, std::string* error) {
    const std::string problem = ZipWork(id)();
    if (!problem.empty() && !error) LogError("CreatorManager: ", problem);
    // Set on success, too, so an older message doesn't stay in the caller's text.
    if (error) *error = problem;
    return problem.empty();
}

bool CreatorManager::UnzipExperienceFiles(const std::string& zipPath, const std::string& folderPath, std::string* error) {
    LogInfo("Pulling from \n", zipPath, "\n to \n", folderPath);
    return ExtractZip(zipPath, folderPath, error);
}

// ---- reading ----

RemoteObjectSetupConfig* CreatorManager::DescriptionOf(const std::string& id) const {
    const auto found = descriptionByID.find(id);
    return found == descriptionByID.end() ? nullptr : found->second.get();
}

// The app may have ended while the item got another name.
static void FinishRenaming(const std::string& folder, const std::string& id) {
    constexpr std::string_view kEnding = "_Description.txt";
    const auto descriptions = ListFiles(folder, kEnding);
    // RenameFiles moves the description last, so a single one under another name shows an
    // unfinished renaming and also tells the former id: "stars_Description.txt" has 21 characters,
    // less 16 for the ending leaves "stars". With several descriptions the former id can't be
    // told, and nothing is moved.
    if (descriptions.size() != 1 || descriptions[0] == Concat(id, kEnding)) return;
    RenameFiles(folder, descriptions[0].substr(0, descriptions[0].size() - kEnding.size()), id, nullptr);
}

// What was being written when the app ended; it must not be published with the rest.
static void RemoveHalfWritten(const std::string& folder) {
    for (const std::string& place : {folder, folder + "/Images", folder + "/Audios"}) {
        for (const std::string& file : ListFiles(place, ".new")) DeleteFile(place + "/" + file);
    }
}

void CreatorManager::ReadNewItems() {
    for (const std::string& id : ListFolders(Library())) {
        // Items known already are skipped, so reading again doesn't replace descriptions that
        // cards point to. For new ones the repairs come before the check, as an interrupted
        // renaming leaves no description under the folder's name. Folders still without one, such
        // as that of the archives, aren't items.
        if (descriptionByID.contains(id)) continue;
        RemoveHalfWritten(GetExperienceRootFolderPath(id));
        FinishRenaming(GetExperienceRootFolderPath(id), id);
        if (FileExists(GetDescriptionFilePath(id))) GrabNecessaryFiles(id);
    }
}

void CreatorManager::GrabNecessaryFiles(const std::string& id) {
    auto config = std::make_unique<RemoteObjectSetupConfig>(ReadText(GetDescriptionFilePath(id)).value_or(""), GetConfigFolder(id));
    // The folder's name wins, because the paths of all the item's files are built from it.
    if (config->packageName != id) {
        LogWarning("Found a description file with a diferente packageName than the expected ID, will change package name from ",
                   config->packageName, " to ", id);
        config->packageName = id;
    }
    // Texts count that the app had written when it ended before the description followed.
    if (!config->HasTerms() && FileExists(GetTermsXMLFilePath(id))) config->termsVersion = config->version;
    const auto picture = ReadBytes(GetPreviewFilePath(id));
    const auto sprite = picture ? RemoteObjectSetupConfig::LoadSpriteFromFile(*picture) : nullptr;
    // A picture that can't be decoded leaves no entry, and the item simply has none.
    if (sprite) previewsByID[id] = sprite;
    descriptionByID[id] = std::move(config);
}
