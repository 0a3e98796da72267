/*
 * Opens a lesson file in the viewer as if it were an installed package, and shows it again
 * whenever the file changes. OpenExperience picks the data folder, links the author's files into
 * it, starts the services and loads the viewer scene. An ExperiencePreview that outlives scene
 * changes then jumps to the wanted step after each load and polls the file's date. Installing has
 * to come after the folder is chosen and before the services start.
 */
#include "app/experience_preview.h"

#include <cstdlib>
#include <filesystem>

#include "app/preview.h"
#include "catalogue/packages/remote_objects_manager.h"
#include "engine/core/world.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/viewer.h"

namespace fs = std::filesystem;

// A package, and the file that is looked at.
struct Package {
    std::string file, id, language;
};

// "Moon_Main_en.txt" is the lesson "Moon" in English; any other name is taken as it is.
static Package PackageOf(const std::string& file, const std::string& language) {
    std::string name = FileName(file);
    // Without a dot, rfind gives npos and the whole name is kept.
    name = name.substr(0, name.rfind('.'));
    // The last mark counts, so "A_Main_B_Main_en" gives the id "A_Main_B". A mark at the very
    // start would leave an empty id, so such a name is taken whole.
    const size_t mark = name.rfind("_Main_");
    if (mark == name.npos || mark == 0) return {file, name, language};
    // 6 is the length of "_Main_": in "Moon_Main_en" the mark is at 4 and the language starts at
    // 10.
    return {file, name.substr(0, mark), name.substr(mark + 6)};
}

// The lesson's own folder goes before its parent; the result is empty if neither has the file.
static std::string FindBeside(const std::string& file, const std::string& name) {
    for (const std::string& folder : {ParentFolder(file), ParentFolder(ParentFolder(file))}) {
        if (FileExists(folder + "/" + name)) return folder + "/" + name;
    }
    return {};
}

// Does nothing for an empty source or a target that exists, so the first link to a name wins. The
// source is made absolute because a relative link would be resolved from the link's own folder.
static void Link(const std::string& from, const std::string& to) {
    std::error_code ignored;
    if (!from.empty() && !fs::exists(to, ignored)) fs::create_symlink(fs::absolute(from), to, ignored);
}

// Another file of the same name, from another folder, may have been looked at before.
static void RemoveLinks(const std::string& folder) {
    std::error_code ignored;
    // Collected first and removed afterwards, so the folder doesn't change under the iterator.
    // Only links go; real files and the links' targets stay.
    std::vector<fs::path> links;
    for (const auto& each : fs::recursive_directory_iterator(folder, ignored)) {
        if (each.is_symlink(ignored)) links.push_back(each.path());
    }
    for (const fs::path& link : links) fs::remove(link, ignored);
}

// Installs the package by links, so that the lesson always reads the author's own files.
static void Install(const Package& package) {
    RemoteObjectSetupConfig config("", package.id, RemoteObjectSetupConfig::Experience, 1, "");
    const std::string terms = FindBeside(package.file, "Terms.xml"), icon = FindBeside(package.file, "ObjPrev.png");
    const std::string description = FindBeside(package.file, "description.txt");
    // Only tags and dependencies are taken from the author's description; id and versions are set
    // here. A missing file is read as empty text.
    const RemoteObjectSetupConfig written(ReadText(description).value_or(""));
    config.tags = written.tags;
    config.dependencies = written.dependencies;
    config.localFileVersion = 1;
    // -1 stands for a file that wasn't found.
    config.termsVersion = terms.empty() ? -1 : 1;
    config.previewImgVersion = icon.empty() ? -1 : 1;

    MakeFolder(config.GetFilesFolder());
    RemoveLinks(config.GetFilesFolder());
    // These two paths are cleared one by one as well, since Link would keep an old link that still
    // leads somewhere.
    for (const std::string& link : {config.GetTermsFilePath(), config.GetPreviewImagePath()}) {
        std::error_code ignored;
        if (fs::is_symlink(link, ignored)) fs::remove(link, ignored);
    }
    // The lesson gets the name the configuration expects for this language. Its neighbours follow
    // under their own names, subfolders included.
    Link(package.file, config.GetExperienceFilePath(package.language));
    for (const auto& each : fs::directory_iterator(fs::absolute(package.file).parent_path())) {
        Link(each.path(), config.GetFilesFolder() + each.path().filename().string());
    }
    config.SaveFileDescription();
    Link(terms, config.GetTermsFilePath());
    Link(icon, config.GetPreviewImagePath());

    const std::string list = PersistentFolder() + "/AllRemoteAssets.txt";  // what the catalogue knows
    const std::string known = ReadText(list).value_or("");
    // The added line break lets the first line match like the others, and ties the id to a line's
    // start: "Moon" isn't found in "HalfMoon:1". Repeated previews add no second entry.
    if (("\n" + known).find("\n" + package.id + ":") == known.npos) WriteText(list, known + package.id + ":1\n");
}

// A root that is already doomed doesn't count, though it can still be reached.
static bool IsLessonThere() {
    const auto& viewer = ExperienceViewerManager::instance;
    const SceneObject* root = viewer ? viewer->myRootObj.Get() : nullptr;
    return root && !root->IsDoomed() && root->Get<QelMCLesson>();
}

// Shows the wanted step in place of the cover, and the lesson anew when its file has changed.
class ExperiencePreview : public Component {
public:
    std::string file;
    int step = 0;  // from 1; 0: the cover

    // This object is kept across scenes, so one registration serves every later load.
    void OnCreate() override { OnSceneLoaded().Add(this, &ExperiencePreview::ShowStep); }
    void OnStart() override {
        written = FileDate(file);
        CallRepeatedly("LookAtFile", 1, 0.5f);
    }
    void ShowStep() {
        if (!IsLessonThere()) return WaitForBetterText();
        if (step == 0) return;
        if (SceneObject* cover = FindObject("InitialLessonPanel")) cover->Destroy();
        QelMCLesson::instance->ignoreArrowKeys = false;
        // Steps count from 1 here but from 0 in the lesson, and too high a number ends at the
        // last: 9 of 5 steps selects index 4.
        QelMCLesson::instance->SelectStepToView(std::min(step, QelMCLesson::instance->GetStepCount()) - 1);
    }
    void LookAtFile() {
        const auto now = FileDate(file);
        // No date means the file can't be read just now, perhaps while an editor replaces it; the
        // next look tries again. Any other date counts as a change, even an older one.
        if (!now || now == written) return;
        written = now;
        // Keeps the place where the reader is, turned back to counting from 1. While the cover
        // stands, or after a failed lesson, the earlier wish stays.
        if (IsLessonThere() && !FindObject("InitialLessonPanel")) step = QelMCLesson::instance->currStep + 1;
        LoadScene("GenericContentViewer");
    }

private:
    // The viewer would go back to where it came from, which is here, and fail again.
    static void WaitForBetterText() {
        if (QelSceneManager::instance) QelSceneManager::instance->StopRoutines();
        SceneObject* root = QelMCManager::ContentObject();
        if (!root) return;
        for (SceneObject* shown : root->Children()) shown->Destroy();
        QelUIMessageHandler::ShowSimpleAlert("This lesson can't be shown. The log says what is wrong; a better text appears by itself.", "OK");
    }

    std::optional<std::chrono::system_clock::time_point> written;
};
// LookAtFile is called by its name in OnStart, so it has to be registered.
REGISTER_COMPONENT(ExperiencePreview, METHOD(LookAtFile));

// Notes and drawings of a trial aren't the learner's own.
static void UseTemporaryFolder() {
    std::string folder = (fs::temp_directory_path() / "vossara-lesson-XXXXXX").string();
    // mkdtemp replaces the X's in place, hence the writable string. If it fails, the persistent
    // folder stays as it was.
    if (!mkdtemp(folder.data())) return;
    SetPersistentFolder(folder);
    // The exit handler can't capture, so the name is kept in a static. Being constructed before
    // the handler is registered, it is still alive when that runs.
    static std::string made;
    made = folder;
    std::atexit([] { DeleteFolder(made); });
}

bool OpenExperience(const std::string& file, int step, const std::string& language, bool hasOwnData) {
    if (!FileExists(file)) {
        LogError("There is no file ", file);
        return false;
    }
    // Must precede Install, which writes below the persistent folder.
    if (!hasOwnData) UseTemporaryFolder();
    if (!QelTranslator::initialized) QelTranslator::Initialize();
    const Package package = PackageOf(file, language.empty() ? QelTranslator::language : language);
    Install(package);
    StartServices();  // the catalogue now finds the package
    // The file name's language wins over the requested one: "Moon_Main_en.txt" opens in English
    // even if another was asked for.
    QelTranslator::language = package.language;

    SceneObject* services = SceneObject::Create("ExperiencePreview");
    services->KeepAcrossScenes();
    auto* preview = services->Add<ExperiencePreview>();
    preview->file = file;
    preview->step = step;
    ViewerSelection::experience = package.id;
    ViewerSelection::language = package.language;
    ViewerSelection::returnScene = "GenericContentViewer";
    const auto load = LoadScene("GenericContentViewer");
    while (!load->IsDone() && !load->HasFailed()) RunFrame(1 / 60.0f);
    // Tells only whether the scene loaded; a lesson that can't be shown is handled by ShowStep,
    // which waits for a better text.
    return !load->HasFailed();
}
