#pragma once
#include <string>
#include <vector>

#include "authoring/lesson_editor/content_list.h"
#include "authoring/lesson_editor/editor_tag.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

class QelMC3DHookEditor;
class QelMCLessonEditor;
class QelMCObjectSetupEditor;

// One step in the lesson editor: its title, its elements in their order, and its 3D objects.
class QelMCStepEditor : public Component, public IQelModularContent, public IQelMCDisplay, public IQelMCEditorTag, public IQelMCHierarchyEditor {
public:
    using Place = RectTransform;

    Ref<RectTransform> contentHolder2D, contentHolder3D;
    Ref<ScrollView> contentScroll;
    Ref<InputField> stepTitleInput;
    Ref<Button> addTextButton, addTooltipButton, addImageButton, addAudioButton, addTableButton, addFootnoteButton;
    Ref<Button> add3DObjectButton, add3DHookButton;
    Ref<Toggle> editorModeCamera, objectModeCamera;  // the author's own camera, or what learners see first

    std::string unreadText;  // of a step that has no editors yet; see CutLesson

    // ---- as an element ----
    SceneObject* GetGO() override { return object; }
    IQelMCDisplay* GetHolder() override { return holder; }
    void SetHolder(IQelMCDisplay* newHolder) override;
    void Initialize(const TagProperties& properties) override;
    void Show() override;
    void Hide() override;
    void OnUpdate() override;
    void RegisterShownCallback(Callback<>) override {}
    void RegisterHiddenCallback(Callback<>) override {}
    void AppendContent(const std::string& content) override;
    void DoneAppending() override;
    const TagProperties& GetProperties() override { return objProperties; }
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    void AddLabel(const MCLabel& label) override { labels.push_back(label); }
    const std::vector<MCLabel>& GetLabels() override { return labels; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void ClosedTag() override;
    std::string GetTextRepresentation() override;

    // ---- the lesson ----
    void SetID(const std::string& id) { objProperties.Set("id", id); }
    std::string GetTitle() const;
    void StepWasDeleted();

    // ---- elements ----
    void StepTitleChanged(const std::string& newTitle);
    void AddTextButtonClicked() { AddNew("Text"); }
    void AddTooltipButtonClicked() { AddNew("Tooltip"); }
    void AddFootnoteButtonClicked() { AddNew("Footnote", {{"h-align", "right"}, {"italic", "true"}, {"font-size", "tiny"}}); }
    void AddImageButtonClicked();  // these two ask at once which
    void AddAudioButtonClicked();
    void AddTableButtonClicked();
    void MoveContentUp(IQelModularContent* content) override { Move(content, -1); }
    void MoveContentDown(IQelModularContent* content) override { Move(content, 1); }
    void DeleteContent(IQelModularContent* content) override;

    // ---- controls for 3D objects; `target` is an object's id ----
    void CreateNew3DViewSelectHookBtn(const std::string& target, const std::string& viewName);
    void CreateNew3DAnimatorHookToggle(const std::string& target, const std::string& targetProperty);
    void CreateNew3DAnimatorSpeedHookSlider(const std::string& target);
    void CreateNewGeneralMessageBtn();
    void CreateNewGeneralSliderBtn();
    void CreateNewGeneralBoolBtn();

    // ---- 3D objects ----
    std::vector<QelMCObjectSetupEditor*> Get3DContent() const;
    QelMCObjectSetupEditor* Get3DObject(const std::string& id) const;  // or none
    std::vector<TagProperties> DeclaredObjects() const;  // also of an unread step
    void Add3DObjectButtonClicked();
    void Add3DHookButtonClicked();
    void ShowObjects();  // as learners find them in this step
    std::string GetActiveView() const;  // "": no object has one
    void EnableEditorCamera(bool isOn);
    void ObjectWasDeleted(QelMCObjectSetupEditor* deleted);
    void RefreshHooks3D();  // in the next frame

private:
    SceneObject* AddNew(const std::string& tag, const TagProperties& properties = {}, const std::string& words = "");
    void AddNew(IQelModularContent* content);
    void Move(IQelModularContent* content, int by);
    MCLabel* TitleLabel();
    Routine WaitAndRefreshHooks();
    void WireObjectTools();
    void LeaveObjects();

    Ref<QelMCLessonEditor> myLesson;
    Ref<IQelMCDisplay> holder;
    TagProperties objProperties;
    std::vector<MCLabel> labels;
    Ref<SceneObject> lastFocused_;
    float lastPress_ = -1;
    std::string strayText;  // lines of the file that no element has
    EditorContentList myContent;
    std::vector<Ref<QelMCObjectSetupEditor>> my3DContent;
    std::vector<Ref<QelMC3DHookEditor>> hooksFor3DObjs;
};
