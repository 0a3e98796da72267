/*
 * Cuts the scene's text file for the current language into markup sections by step id and shows
 * one section at a time in the content menu, with a generated index page beside them. Init has to
 * come first: it fills the list of files, from which the sections are then read. Every page change
 * goes through SetStepContent, which saves notes still being edited, swaps the widgets and records
 * the page in stepShowing. Typed notes are kept in typedNotes and reach one file per step after a
 * short wait, on pause, on destruction or at a page change. The font size is an index, kept in the
 * preferences, into the menu's list of size references.
 */
#include "scene_lessons/interface/side_panel/step_texts.h"

#include <algorithm>

#include "accounts/analytics/usage_tracker.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/platform/preferences.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/file_helpers.h"
#include "foundation/core/package_resources.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/image_viewer.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"
#include "foundation/widgets/text_sizes.h"
#include "scene_lessons/framework/lesson_manager.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/step_setup.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/chrome/breadcrumbs.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(SideHtmlContentManager, METHOD(Init), METHOD(ToggleIndex), METHOD(IncreaseFontSize), METHOD(DecreaseFontSize),
                   METHOD(SaveNotesSoon));

using Manager = SideHtmlContentManager;

// Serves both as a key in stepContents and as the value of stepShowing that means the index page.
static constexpr const char* kIndex = "index";
static constexpr const char* kFontSize = "FontSizeIndex";
// The order is binding: a position here is also the slot in textContentForSteps, the number looked
// for in supportedLanguages and the number ReadStepContents picks. Putting an entry in the middle
// would shift all three.
static const struct { const char *name, *suffix; } kLanguages[] = {{"0 (EN)", "_EN"}, {"1 (PT)", "_PT"}, {"2 (ES)", "_ES"}, {"3 (PT_PT)", "_PT_PT"}};

Ref<Manager> Manager::instance;

// A failed search leaves the cache empty, so the next call looks for the object again.
Manager* Manager::Find() {
    if (instance) return instance;
    SceneObject* holder = FindObject("HtmlManager");
    instance = holder ? holder->Get<Manager>() : nullptr;
    return instance;
}

Manager* Manager::Instance() {
    if (!Find()) LogError("Could not find instance for SideHtmlContentManager!!");
    return instance;
}

// Gives an empty id when no step is selected; NotesFile answers that with an empty path, so
// nothing is written for it.
static std::string SelectedStep() {
    const TrackStep* step = TrackManager::GetSelectedStep();
    return step ? step->id : "";
}

// ---- reading ----

void Manager::Init() {
    // The files come first, since ReadStepContents indexes textContentForSteps by language and
    // would reach outside an empty list.
    LoadStepFiles();
    ReadStepContents();
}

void Manager::LoadStepFiles() {
    const std::string path = "htmls/steps/" + ActiveSceneName();
    // Four empty slots from the start keep each language at its own index even where a file is
    // missing, and drop what an earlier Init had loaded.
    textContentForSteps.assign(std::size(kLanguages), nullptr);
    for (size_t i = 0; i < std::size(kLanguages); ++i) {
        const std::string file = path + kLanguages[i].suffix;
        const bool isSupported = std::ranges::find(GlobalSettings::supportedLanguages, int(i)) != GlobalSettings::supportedLanguages.end();
        // A language that is not supported is still loaded when its file exists, as it can stand
        // in for a missing one. A supported one is requested without asking first, so that its
        // absence gets logged below. For a scene "Heart", slot 2 is "htmls/steps/Heart_ES".
        if (isSupported || HasResource<TextAsset>(file)) textContentForSteps[i] = ZorResources::Load<TextAsset>(file);
        if (isSupported && !textContentForSteps[i]) LogError("Supported languages has ", kLanguages[i].name, " but I could not find ", file);
    }
    if (HasPreference(kFontSize)) fontSizeIndex = GetIntPreference(kFontSize);
    SetFontSizes();
}

void Manager::ReadStepContents() {
    stepContents.clear();
    // Whatever is neither "pt-BR" nor "es" reads slot 0, English.
    const size_t language = QelTranslator::language == "pt-BR" ? 1 : QelTranslator::language == "es" ? 2 : 0;
    // The wanted language stands first and all slots follow in order, so the search below takes it
    // if it is there. With "es" wanted and just EN and PT loaded, the list begins with an empty ES
    // and the search stops at EN.
    std::vector<std::shared_ptr<TextAsset>> files{textContentForSteps[language]};
    files.insert(files.end(), textContentForSteps.begin(), textContentForSteps.end());  // better another language than none
    const auto file = std::ranges::find_if(files, [](const auto& text) { return text != nullptr; });
    if (file != files.end()) ReadSections((*file)->text);

    const Track* track = TrackManager::GetCurrentTrack();
    const std::string name = track ? LanguageManager::GetMessage("SDNames_" + GlobalSettings::rawAppName(), track->id, "Translation") : "";
    // Set after the sections are read, so the generated page replaces a section of the file that
    // is called "index".
    stepContents[kIndex] = CreateIndexStep(track, false, name);
    // In this layout the lesson opens on the index page and no step is selected here; the others
    // go straight to a step.
    if (!ContentMenu::IsVertical() && StyleManager::CurrentStyle() != StyleManager::SimpleHorizontal) return SetStepContent(kIndex);
    if (StartSceneAtParticularStep::IsForThisScene()) return;
    StepSetupManager::Instance()->initialStepID.clear();
    TrackManager::SelectNextStep();
}

void Manager::ReadSections(const std::string& text) {
    std::string* section = nullptr;
    // A carriage return left at the end of a heading would become part of the step id, and lookups
    // by the plain id would miss the section.
    const std::string plain = Without(text, "\r");
    for (const std::string_view line : Split(plain, '\n')) {
        if (!line.starts_with('#')) {
            // Lines before the first heading belong to no step and are dropped. Blank lines inside
            // a section stay, as bare line breaks.
            if (section) section->append(Trim(line)).append("\n");
            continue;
        }
        const size_t end = line.find_last_not_of(" \t");
        // The '#' sits at 0, so the position of the last visible character is also the length of
        // the id: "#step1  " gives end 5 and "step1". A bare "#" gives end 0 and an empty id.
        // Blanks between '#' and the id are kept.
        const std::string id(line.substr(1, end));
        // The pointer stays good while other sections are added, because a std::map does not move
        // its values. An id that comes twice continues its first section; an empty id drops the
        // lines up to the next heading.
        section = id.empty() ? nullptr : &stepContents[id];
    }
}

std::string Manager::CreateIndexStep(const Track* track, bool, const std::string& sdName) {
    std::string text;
    const Track* current = TrackManager::GetCurrentTrack();
    // A track whose id contains "default" gets no name page, even if a name was passed in.
    if (!sdName.empty() && current && current->id.find("default") == std::string::npos) {
        text += Concat("[IndexSDName]", sdName, "[/IndexSDName]\n[PageBreak]\n");
    }
    text += Concat("[Title]", QelTranslator::GetTerm("core", "zorMenuIndex"), "[/Title]\n");
    if (!track) return text;
    // One entry is one line of markup. A step "s1" shown as "Start" becomes
    // "[IndexStep]Start[/IndexStep][Action]selectStep:s1[/Action]"; ExecuteUniqueAction looks for
    // these same action words, so both places must change together.
    const auto add = [&](const char* tag, const char* action, const auto& node) {
        text += Concat('[', tag, ']', node.displayName(), "[/", tag, "][Action]", action, ':', node.id, "[/Action]\n");
    };
    for (const auto& lesson : track->lessons()) {
        add("IndexLesson", "selectLesson", *lesson);
        for (const auto& part : lesson->parts()) {
            add("IndexPart", "selectPart", *part);
            for (const auto& step : part->steps()) add("IndexStep", "selectStep", *step);
        }
    }
    return text;
}

// ---- showing ----

void Manager::SetStepContent(const std::string& stepID) {
    // Has to happen before SetNotesText below puts other notes in the editor, from which
    // UpdateStepNotes reads. The remembered id is used because the selection may have moved on
    // already.
    if (editingNotes) UpdateStepNotes(editingNotesStepId);
    const auto found = stepContents.find(stepID);
    // Quiz steps may come without a section. Any step without one, logged or not, is shown as an
    // empty page.
    if (found == stepContents.end() && stepID.find("UboQuiz") == std::string::npos) LogError("Could not find content for step ", stepID);

    std::string title;
    const auto pieces = ContentCreatorFromText::GetContentFromText(found == stepContents.end() ? "" : found->second, GetFontSizeReference(), title);
    if (RectTransform* holder = ContentMenu::GetContentHolder()) {
        for (SceneObject* former : holder->object->Children()) {
            former->SetActive(false);
            former->Destroy();
        }
        for (RectTransform* piece : pieces) piece->object->SetParent(holder->object);
        if (auto* scroll = holder->object->GetNearest<ScrollView>()) {
            // Motion left over from the former page would carry the new one away from the position
            // set next.
            scroll->StopMovement();
            scroll->SetVerticalPosition(1);
        }
    }
    if (TextGraphic* label = ContentMenu::GetContentTitle()) label->SetText(title);
    ContentMenu::Show();
    ContentMenu::UpdateButtonsAccordingToStep();
    stepShowing = stepID;
    // The notes follow the selected step, not the page shown, so the index page still offers those
    // of the step the learner is at.
    ContentMenu::SetNotesText(GetStepNotes(SelectedStep()));
    ContentMenu::SetContentTabShowing();
    if (stepID == kIndex) ShowNotesInIndex();
}

// Depends on index lines being objects named "ContentIndexStep:" plus the step id:
// "ContentIndexStep:s1" asks for the notes of "s1". It must run after the new page hangs below the
// holder.
void Manager::ShowNotesInIndex() {
    static constexpr std::string_view kLine = "ContentIndexStep:";
    const RectTransform* holder = ContentMenu::GetContentHolder();
    if (!holder) return;
    for (SceneObject* line : holder->object->Children()) {
        if (!line->Name().starts_with(kLine) || !StepHasNotes(line->Name().substr(kLine.size()))) continue;
        if (SceneObject* mark = line->FindWithInactive("StepHasNotesIndicator")) mark->SetActive(true);
    }
}

void Manager::ToggleIndex() { SetStepContent(stepShowing == kIndex ? SelectedStep() : kIndex); }

// The kinds are searched anywhere in the text and the first that fits wins, so the order of the
// branches matters. What fits none is passed to the scene's own lesson manager, if there is one.
void Manager::ExecuteUniqueAction(const std::string& action) {
    LogInfo("Executing unique action: ", action);
    const auto names = [&](const char* kind) { return action.find(kind) != std::string::npos; };
    if (names("selectStep:")) {
        const std::string step = Without(action, "selectStep:");
        TrackManager::SelectStepById(step, false);
        AnalyticsManager::OnSelectStep(step, AnalyticsManager::DirectClick);
    } else if (names("selectPart:") || names("selectLesson:")) {
        // Lesson and part lines of the index carry an action too, but a click on them changes
        // nothing.
        return;
    } else if (names("ImageViewer:")) {
        const auto picture = ZorResources::Load<Texture>(Without(action, "ImageViewer:"));
        if (picture) return ImageViewer::SetSprite(picture);
        LogError("Requested to see image in fullscreen, but could not find path on action ", action);
    } else if (names("SS:")) {
        StepSetupManager::ExecuteSSEnterOutsideCycle(Without(action, "SS:"));
    } else if (auto* lesson = UniqueLessonManager::Instance()) {
        lesson->ExecuteUniqueAction(action);
    }
}

// ---- notes ----

// Steps come from tracks, which may come from anywhere: their ids only ever name a file in the scene's folder.
static std::string NotesFile(const std::string& stepID) {
    const std::string scene = ActiveSceneName(), file = stepID + "_notes.txt";
    // Step "s1" in scene "Heart" gives "Heart/s1_notes.txt" below the persistent folder. A name
    // that is more than one path component gives an empty path, which StepHasNotes and
    // CreateStepNotes take as no place for notes.
    if (stepID.empty() || !IsSinglePathComponent(scene) || !IsSinglePathComponent(file)) return "";
    return Concat(PersistentFolder(), '/', scene, '/', file);
}

std::string Manager::GetStepNotes(const std::string& stepID) { return ReadText(NotesFile(stepID)).value_or(""); }

// Asking can change the disk: a file with nothing but blanks is deleted, and the step counts as
// having no notes.
bool Manager::StepHasNotes(const std::string& stepID) {
    const std::string file = NotesFile(stepID);
    if (file.empty() || !XFile::Exists(file)) return false;
    if (!Trim(GetStepNotes(stepID)).empty()) return true;
    XFile::Delete(file);
    return false;
}

void Manager::CreateStepNotes(const std::string& notes, const std::string& stepID) {
    const std::string file = NotesFile(stepID);
    if (file.empty()) return LogWarning("No notes can be kept for step ", stepID);
    // Blank notes remove the file instead of leaving an empty one. Other notes are written as
    // typed, outer blanks included.
    if (!Trim(notes).empty()) {
        XFile::WriteAllText(file, notes);
    } else if (XFile::Exists(file)) {
        XFile::Delete(file);
    }
    BreadcrumbsMenu::IndicateStepsWithNotes();
}

void Manager::EditingNotes() {
    Manager* texts = Instance();
    InputField* editor = ContentMenu::Instance()->notesEditor;
    if (!texts || !editor) return;
    texts->editingNotes = true;
    // Fixed when editing begins, so later saves still go to this step after another one is
    // selected.
    texts->editingNotesStepId = SelectedStep();
    // Without this start value, a pause before the first key would save the text of an earlier
    // edit, or delete the file if there was none.
    texts->typedNotes = editor->Text();
    // Removing first keeps a single registration, however often editing begins.
    editor->onChange.Remove(texts, &Manager::NotesTyped);
    editor->onChange.Add(texts, &Manager::NotesTyped);
}

void Manager::UpdateStepNotes(const std::string& id) {
    Manager* texts = Instance();
    const std::string step = id.empty() ? SelectedStep() : id, notes = ContentMenu::GetStepNotesFromEditor();
    // Cleared before the text is set, so that a change reported by the editor is ignored in
    // NotesTyped. A save still waiting then finds nothing to do either.
    if (texts) texts->editingNotes = false;
    ContentMenu::SetNotesText(notes);
    CreateStepNotes(notes, step);
}

void Manager::NotesTyped(const std::string& text) {
    if (!editingNotes) return;
    typedNotes = text;
    // Each change restarts the wait, so a burst of typing is written once, a second after its last
    // key.
    StopRoutine("SaveNotesSoon");
    StartRoutine("SaveNotesSoon");
}

// Whatever ends the program loses a second of typing at most.
Routine Manager::SaveNotesSoon() {
    co_await RealSeconds(1);
    SaveTypedNotes();
}

// Writes the copy in typedNotes rather than asking the editor, which may be gone when this runs
// from OnDestroy.
void Manager::SaveTypedNotes() {
    if (editingNotes) CreateStepNotes(typedNotes, editingNotesStepId);
}

void Manager::OnPause(bool paused) {
    if (paused) SaveTypedNotes();
}

void Manager::OnDestroy() { SaveTypedNotes(); }

// ---- size of the letters ----

RectTransform* Manager::GetFontSizeReference() const {
    const auto& sizes = ContentMenu::GetFontSizeReferences();
    // A saved index may lie outside the present list: with five sizes, 7 gives the last and -1 the
    // first. The empty list is answered before, as its upper bound of -1 would make the clamp
    // invalid.
    return sizes.empty() ? nullptr : sizes[size_t(std::clamp(fontSizeIndex, 0, int(sizes.size()) - 1))].Get();
}

void Manager::ChangeFontSize(int by) {
    Manager* texts = Instance();
    if (!texts) return;
    const int last = std::max(int(ContentMenu::GetFontSizeReferences().size()) - 1, 0);
    // The inner clamp makes the first press count. With five sizes and a saved 9, "smaller" goes
    // from 4 to 3; without it, 8 would be cut to 4, the size already showing.
    texts->fontSizeIndex = std::clamp(std::clamp(texts->fontSizeIndex, 0, last) + by, 0, last);
    texts->SetFontSizes();
    SetPreference(kFontSize, texts->fontSizeIndex);
    LogInfo("Font pref set to ", texts->fontSizeIndex);
}

void Manager::SetFontSizes() const {
    const TextGraphic* title = ContentMenu::GetContentTitle();
    if (auto* size = title ? title->Get<CopyFontSize>() : nullptr) size->referenceHeight = GetFontSizeReference();
    for (const RectTransform* holder : {ContentMenu::GetContentHolder(), ContentMenu::GetNotesHolder()}) {
        if (!holder) continue;
        // Inactive texts are included, so a hidden tab has the right size when it is opened. Pages
        // built later get the reference in SetStepContent.
        for (auto* text : holder->object->GetAllBelowWithInactive<CopyFontSize>()) {
            if (text->object->Name() != "BtnText") text->referenceHeight = GetFontSizeReference();
        }
    }
}
