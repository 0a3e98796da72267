#pragma once
#include <memory>

#include "engine/core/component.h"
#include "engine/ui/events.h"
#include "engine/ui/rect_transform.h"

class Button;
class TextGraphic;
class Toggle;

struct FileFilter {
    std::string name;
    std::vector<std::string> endings;  // ".jpg", in any case

    bool Shows(std::string_view file) const;
};

struct FileQuestion {
    std::string title, button;
    std::vector<FileFilter> filters;
    bool allFiles = true;       // one more filter, which shows everything
    std::string defaultEnding;  // the first filter with it is the chosen one
    std::string folder;         // where to begin; none: where the last file was found
};

// What the user has answered. A routine waits for it:
//   const FileAnswer answer = FilePicker::Ask({.title = "Load Image", .button = "Load", .filters = {{"Images", {".jpg", ".png"}}}});
//   co_await answer;
//   if (answer.HasSucceeded()) Show(answer.Path());
class FileAnswer {
public:
    bool IsThere() const { return state_->isThere; }
    bool HasSucceeded() const { return IsThere() && !state_->path.empty(); }
    const std::string& Path() const { return state_->path; }
    RoutineWait operator co_await() const;

private:
    friend class FilePicker;
    struct State {
        bool isThere = false;
        std::string path;
    };
    std::shared_ptr<State> state_ = std::make_shared<State>();
};

// The dialog in which a file is chosen: the template "Controls/FilePicker", above everything else.
class FilePicker : public Component, public ICancel {
public:
    using Place = RectTransform;

    Ref<TextGraphic> title, place;
    Ref<Button> confirm, up;
    Ref<SceneObject> row, filter;  // inactive originals of their siblings
    Ref<SceneObject> emptyNote;

    static FileAnswer Ask(FileQuestion question);
    static FilePicker* Shown();  // none while nobody is asked

    const std::string& Folder() const { return folder_; }
    void OpenFolder(const std::string& folder);
    void OpenAbove();
    void Choose(const std::string& path);  // as if the user had found and confirmed it
    void Confirm();
    void Cancel() { Choose({}); }

    void OnCancel() override { Cancel(); }
    void OnDestroy() override;

private:
    void Begin(FileQuestion question, const FileAnswer& answer);
    void ShowFilters();
    void UseFilter(int index);
    void ShowFiles();
    Toggle* AddRow(const std::string& name, const char* icon);
    void AddFolder(const std::string& name);
    void AddFile(const std::string& name);
    bool IsSecondClick() const;

    FileQuestion question_;
    FileAnswer answer_;
    std::string folder_, selected_;
    int filter_ = 0;
    double openedAt_ = -1;
};
