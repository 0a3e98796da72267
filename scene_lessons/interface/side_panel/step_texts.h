#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/resources.h"
#include "engine/ui/rect_transform.h"

class Track;

// The texts beside a scene lesson: a section for each step in "htmls/steps/" + scene + language, an index page made from
// the track, and the learner's notes. It stands on the scene's object "HtmlManager".
class SideHtmlContentManager : public Component {
public:
    std::map<std::string, std::string> stepContents;              // markup by step
    std::vector<std::shared_ptr<TextAsset>> textContentForSteps;  // EN, PT, ES, PT_PT; none where a file is missing
    std::string stepShowing = "index";
    bool editingNotes = false;
    std::string editingNotesStepId;
    int fontSizeIndex = 3;  // in the side panel's list

    static SideHtmlContentManager* Instance();  // an error in the log where the scene has none
    static SideHtmlContentManager* Find();      // the same, silently

    void Init();  // once the track is current, before the first step
    void SetStepContent(const std::string& stepID);  // "index" shows the index page
    void ToggleIndex();
    std::string GetStepShowingID() const { return stepShowing; }
    static std::string CreateIndexStep(const Track* track, bool isAtMain, const std::string& sdName);
    void ExecuteUniqueAction(const std::string& action);  // of a clicked text

    // ---- notes; they survive whatever ends the editing ----
    static bool StepHasNotes(const std::string& stepID);
    static std::string GetStepNotes(const std::string& stepID);
    static void CreateStepNotes(const std::string& notes, const std::string& stepID);
    static void UpdateStepNotes(const std::string& id);  // "": of the selected step
    static void EditingNotes();

    // ---- size of the letters ----
    static void IncreaseFontSize() { ChangeFontSize(1); }
    static void DecreaseFontSize() { ChangeFontSize(-1); }
    RectTransform* GetFontSizeReference() const;

    Routine SaveNotesSoon();
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    void LoadStepFiles();
    void ReadStepContents();
    void ReadSections(const std::string& text);
    void ShowNotesInIndex();
    static void ChangeFontSize(int by);
    void SetFontSizes() const;
    void NotesTyped(const std::string& text);

    void SaveTypedNotes();

    std::string typedNotes;  // kept here, as the editor may go first
    static Ref<SideHtmlContentManager> instance;
};
