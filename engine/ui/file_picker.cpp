/*
 * Asks for a file with a picker copied from a template, and answers through a state that the
 * waiting code shares. Ask makes the copy; Begin chooses the filter and opens the first folder
 * that exists. From then on a change of folder or filter ends in ShowFiles, which builds the rows
 * anew. Confirm or a double click leads to Choose, which stores the path and destroys the picker.
 * OnDestroy marks the answer as given, so nobody waits for a picker that has vanished.
 */
#include "engine/ui/file_picker.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/paths.h"
#include "engine/platform/files.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_trigger.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

REGISTER_COMPONENT(FilePicker, FIELD(title), FIELD(place), FIELD(confirm), FIELD(up), FIELD(row), FIELD(filter), FIELD(emptyNote),
                   METHOD(OpenAbove), METHOD(Confirm), METHOD(Cancel));

// Holds for folders and files separately, so a list can have up to 4000 rows.
static constexpr size_t kMostRows = 2000;

// Ignores ASCII case: the ending ".png" shows "A.PNG". A filter without endings shows everything.
bool FileFilter::Shows(std::string_view file) const {
    const std::string name = ToLowerAscii(file);
    return endings.empty() ||
           std::ranges::any_of(endings, [&](const std::string& ending) { return name.ends_with(ToLowerAscii(ending)); });
}

RoutineWait FileAnswer::operator co_await() const {
    // Captures the state and not this, so the condition doesn't depend on the answer object still
    // being there.
    const auto isThere = [state = state_] { return state->isThere; };
    return Until(isThere);
}

// ---- asking ----

static Ref<FilePicker>& Current() {
    // Nothing here resets it; it relies on the Ref being empty once the picker is destroyed.
    static Ref<FilePicker> current;
    return current;
}

FilePicker* FilePicker::Shown() { return Current(); }

static SceneObject* UppermostPage() {
    const auto& canvases = RunningCanvases();
    // Searches from the back of the list. Without an overlay canvas a new page is made below.
    const auto found = std::find_if(canvases.rbegin(), canvases.rend(), [](const Canvas* canvas) { return canvas->IsOverlay(); });
    if (found != canvases.rend()) return (*found)->object;
    return SceneObject::Create("Page")->Add<Canvas>()->object;
}

FileAnswer FilePicker::Ask(FileQuestion question) {
    if (Current()) Current()->Cancel();  // one question at a time
    FileAnswer answer;
    const SceneObject* original = FindTemplate("Controls/FilePicker");
    SceneObject* object = original ? original->Copy(UppermostPage()) : nullptr;
    Current() = object ? object->Get<FilePicker>() : nullptr;
    if (Current()) {
        Current()->Begin(std::move(question), answer);
    } else {
        LogError("FilePicker: there is no template Controls/FilePicker");
        // Answers at once with no path, or the caller would wait forever.
        answer.state_->isThere = true;
    }
    return answer;
}

static std::string& LastFolder() {
    static std::string folder;
    return folder;
}

void FilePicker::Begin(FileQuestion question, const FileAnswer& answer) {
    question_ = std::move(question);
    answer_ = answer;
    // Leaves at least one filter, which ShowFiles needs, as it indexes the list without asking.
    if (question_.allFiles || question_.filters.empty()) question_.filters.push_back({"*.*", {}});
    const auto suits = [&](const FileFilter& each) { return each.Shows(question_.defaultEnding); };
    const auto chosen = std::ranges::find_if(question_.filters, suits);
    // With filters for ".png" and ".txt" and the default ".txt" this gives 1. No default, or one
    // that suits no filter, gives the first.
    filter_ = question_.defaultEnding.empty() || chosen == question_.filters.end() ? 0 : int(chosen - question_.filters.begin());
    if (title) title->SetText(question_.title);
    if (confirm && !question_.button.empty()) confirm->SetCaptionText(question_.button);
    ShowFilters();
    for (const std::string& start : {question_.folder, LastFolder(), DesktopFolder(), PersistentFolder()}) {
        if (!start.empty() && FolderExists(start)) return OpenFolder(start);
    }
}

void FilePicker::Choose(const std::string& path) {
    // The first answer counts; a later call changes nothing.
    if (answer_.IsThere()) return;
    if (!path.empty()) LastFolder() = ParentFolder(path);
    answer_.state_->path = path;
    answer_.state_->isThere = true;
    object->Destroy();
}

void FilePicker::Confirm() {
    if (!selected_.empty()) Choose(selected_);
}

void FilePicker::OnDestroy() { answer_.state_->isThere = true; }

// ---- what it shows ----

static void RemoveCopies(const SceneObject* original) {
    if (!original) return;
    for (SceneObject* each : original->Parent()->Children()) {
        // At once, as ShowFiles counts the children in the same call.
        if (each != original && each->Name() == original->Name()) each->DestroyNow();
    }
}

// Only adds toggles and removes none, so it may run just once for each picker.
void FilePicker::ShowFilters() {
    if (!filter) return;
    for (int i = 0; i < int(question_.filters.size()); ++i) {
        SceneObject* copy = filter->Copy(filter->Parent());
        auto* toggle = copy->Get<Toggle>();
        if (!toggle) return;
        toggle->SetCaptionText(question_.filters[size_t(i)].name);
        toggle->SetOnSilently(i == filter_);
        toggle->onChange.Add(this, [this, i](bool on) {
            // A toggle that goes off gets here too, and must not choose its filter.
            if (on) UseFilter(i);
        });
        copy->SetActive(true);
    }
}

void FilePicker::UseFilter(int index) {
    filter_ = index;
    ShowFiles();
}

void FilePicker::OpenFolder(const std::string& folder) {
    folder_ = folder;
    if (place) place->SetText(folder);
    // At the root the parent is the folder itself or empty, and there is no way up.
    if (up) up->SetInteractable(ParentFolder(folder) != folder && !ParentFolder(folder).empty());
    ShowFiles();
}

void FilePicker::OpenAbove() {
    const std::string above = ParentFolder(folder_);
    if (!above.empty()) OpenFolder(above);
}

Toggle* FilePicker::AddRow(const std::string& name, const char* icon) {
    SceneObject* copy = row->Copy(row->Parent());
    auto* toggle = copy->Get<Toggle>();
    // Names appear as they are, even if they contain something that looks like a tag.
    if (toggle && toggle->caption) toggle->caption->SetTags(false);
    if (toggle) toggle->SetCaptionText(name);
    if (toggle) toggle->SetIcon(icon);
    copy->SetActive(true);
    return toggle;
}

// Avoids a double slash: "/" and "a" give "/a", "/b" and "a" give "/b/a".
static std::string PathIn(const std::string& folder, const std::string& name) { return (folder == "/" ? "" : folder) + "/" + name; }

// Many open a folder with two clicks, as elsewhere. The second one falls onto what the folder holds.
bool FilePicker::IsSecondClick() const { return TheClock().realTime - openedAt_ < 0.35; }

void FilePicker::AddFolder(const std::string& name) {
    Toggle* toggle = AddRow(name, "folder");
    if (!toggle) return;
    // Opened at 10.0, a click at 10.2 falls on a row of the new list and only rebuilds it; at 10.4
    // it opens that folder.
    toggle->onChange.Add(this, [this, path = PathIn(folder_, name)](bool) {
        if (IsSecondClick()) return ShowFiles();  // without a mark on it
        openedAt_ = TheClock().realTime;
        OpenFolder(path);
    });
}

void FilePicker::AddFile(const std::string& name) {
    const std::string path = PathIn(folder_, name);
    Toggle* toggle = AddRow(name, "insert_drive_file");
    if (!toggle) return;
    toggle->onChange.Add(this, [this, path](bool on) {
        // Going off leaves the selection as it was.
        if (on) selected_ = path;
        if (confirm) confirm->SetInteractable(true);
    });
    toggle->object->GetOrAdd<EventTrigger>()->onClick.Add(this, [this, path](PointerEvent& event) {
        // The second check keeps a double click on a folder from choosing the file that now lies
        // there.
        if (event.clicks == 2 && !IsSecondClick()) Choose(path);
    });
}

static std::vector<std::string> ForReading(std::vector<std::string> names) {
    std::erase_if(names, [](const std::string& name) { return name.starts_with('.'); });
    std::ranges::stable_sort(names, {}, [](const std::string& name) { return ToLowerAscii(name); });
    // Cut after sorting, so the first names by alphabet stay.
    if (names.size() > kMostRows) names.resize(kMostRows);
    return names;
}

void FilePicker::ShowFiles() {
    selected_.clear();
    if (confirm) confirm->SetInteractable(false);
    if (!row) return;
    RemoveCopies(row);
    std::vector<std::string> files = ListFiles(folder_);
    // Before the cut in ForReading, so files that the filter hides take no places.
    std::erase_if(files, [&](const std::string& name) { return !question_.filters[size_t(filter_)].Shows(name); });
    for (const std::string& name : ForReading(ListFolders(folder_))) AddFolder(name);
    for (const std::string& name : ForReading(std::move(files))) AddFile(name);
    // The hidden original always remains, so 1 child means no rows. The note itself must lie
    // elsewhere.
    if (emptyNote) emptyNote->SetActive(row->Parent()->ChildCount() == 1);
    if (auto* view = row->Parent()->GetNearest<ScrollView>()) view->SetVerticalPosition(1);
    if (!FocusedObject()) SetFocus(object);  // the row that was pressed has gone
}
