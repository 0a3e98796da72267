#pragma once
#include "authoring/lesson_editor/content_editor.h"
#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/objects/object_contracts.h"

class EditorObjectPropertiesGUIHandler;
class QelMCAnimatorController;
class QelMCObjectSetup;

// A 3D object of a step: where it comes from, and how it looks in this step. That is kept in its blocks, which the live
// object shows; steps that name the same id share the live object, as in the lesson. While it is chosen it has a panel.
class QelMCObjectSetupEditor : public BasicModularContentEditor, public IQelMCObjectSetup {
public:
    Ref<TextGraphic> title;
    Ref<Toggle> myToggle;  // chooses it, one of the step at a time

    // ---- as an element ----
    void Initialize(const TagProperties& properties) override;
    void SetStepHolder(QelMCStepEditor* step) override;
    std::string GetTextRepresentation() override;
    void JoinEarlierDeclaration();  // once its step is read

    // ---- as a step's declaration of a 3D object ----
    std::string GetID() override { return id; }
    const std::vector<MCLabel>& GetMCLabels() override { return labels; }
    SceneObject* GetMCObject() override;
    void AddObjectInitialization(std::function<void()> initAction) override;
    bool HasOwnCamera() override { return objProperties.Truth("ownCamera").value_or(false); }
    float GetLoadingProgress() override;

    const std::string& GetSource() const { return objProperties.Get("src"); }  // the package that it comes from
    bool IsShownInEditor() const;  // only packages are; others stay a name
    std::string GetTitle() const;
    void ShowTitle();
    // A text that its package has for one of its parts, or the part's plain name.
    std::string GetTerm(const std::string& kind, const std::string& name) const;

    // ---- its source ----
    void ShowSourcePicker();
    void SourceWasSelected(RemoteObjectSetupConfig* package);  // none: the author wants no object after all
    void DeleteObject();
    void LetGoOfObject();  // the live one goes unless another step has it, too
    void ForgetFailedLoading();  // to try again: the connection may be back

    // ---- the author ----
    void ObjectWasSelected(bool isOn);
    bool IsSelected() const { return isSelected; }

    std::vector<std::string> GetAllAvailableViews();
    std::string GetActiveView() const { return LabelText("view"); }
    void SetActiveView(const std::string& viewName);  // the step's first view; "": another object has it

    QelMCAnimatorController* GetAnimator();
    std::string GetAnimation(int layer);
    void SetAnimation(int layer, const std::string& state);
    void SetAnimatorBool(const std::string& parameter, bool isOn);
    void SetAnimatorSpeed(float speed);

    void LetAuthorSeeItMove();        // views of its own would move with it
    void TransformWasEdited();        // the step keeps the live object's place from now on
    void SpecialConfigWasModified();  // one of the blocks that only this kind of object has
    std::vector<MCLabel>& Blocks() { return labels; }

private:
    MCLabel* FindLabel(const MCLabel& alike);
    void SetLabel(MCLabel label);
    void SetVectorLabel(const char* type, Vec3 value);
    std::string LabelText(std::string_view type) const;
    QelMCObjectSetup* Loader();
    void SetHighlighted(bool isHighlighted);
    void FollowTexts();  // its package may get them later
    void UpdateSlideIcon();
    void WasEdited();  // its controls in the text follow

    std::string id;
    bool isSelected = false;
    Ref<EditorObjectPropertiesGUIHandler> propertiesPanel;
};
