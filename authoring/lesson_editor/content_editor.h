#pragma once
#include "authoring/lesson_editor/editor_tag.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"

class QelMCStepEditor;

// The base of all elements that stand in a step of the lesson editor. By itself it edits the words of a tag that has no
// editor of its own, and keeps everything else of it.
//
// A new kind of element derives from it, overrides GetTextRepresentation, and has a template in data/templates/lesson_editor
// and a row in EditorTagSpecs. Whatever the author does to it ends with QelMCLessonEditor::LessonWasAltered().
class BasicModularContentEditor : public Component, public IQelModularContent, public IQelMCEditorTag {
public:
    using Place = RectTransform;
    static constexpr const char* kAnyTag = "Tag";

    std::string tagNameOverride = kAnyTag;  // what it is written as; kAnyTag becomes the tag that it was read from
    Ref<TextGraphic> tagLabel;              // may show that name
    Ref<TextGraphic> blocksLabel;           // may show what its blocks say, such as the question of a quiz
    Ref<InputField> contentInput;           // may edit the content
    bool onlyWithContent = false;           // the field is there only for tags that have some

    // The tools of the chosen element. Its own object has them, or another place where there is more room.
    static Ref<BasicModularContentEditor> currPanelShowing;
    Ref<Button> optionsPanelBtn;
    Ref<SceneObject> optionsPanelOnBtnFeedback, optionsPanel;
    Ref<RectTransform> optionsPanelParentOverride;
    Ref<Button> moveUpBtn, moveDownBtn, deleteBtn;

    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override { holder = newHolder; }
    void Initialize(const TagProperties& properties) override;
    void Show() override {}
    void Hide() override {}
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& content) override;
    void DoneAppending() override;
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }
    std::string GetTextRepresentation() override;

    virtual void SetStepHolder(QelMCStepEditor* step);
    void InitializeOptionsPanel();
    void ToggleOptionsPanel();
    void ShowOptionsPanel(bool visible);  // one at a time
    void SetParentOverrideForOptionsPanel(RectTransform* rect) { optionsPanelParentOverride = rect; }
    void MoveUpRequested();
    void MoveDownRequested();
    void DeleteRequested();
    void RefreshPlaceInHierarchy(int index, int total);
    void ScrollIntoView();  // after it has grown

protected:
    RectTransform* MyRect() const { return static_cast<RectTransform*>(transform); }
    void ShowTools(bool visible);
    void ContentChanged(const std::string& content);  // typed by the author

    Ref<IQelMCDisplay> holder;
    Ref<QelMCStepEditor> myStep;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    std::string myContent;
};
