#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "foundation/widgets/text_sizes.h"
#include "foundation/widgets/text_styles.h"

class AnnotationAnchor;

// A text that the learner wrote into the scene, with the tools to change it.
class UIAnnText : public Component {
public:
    struct UIAnnTextSS {
        std::string text;
        bool bold = false, oblique = false;
        Vec3 position{0};
        Vec3 sizeLimiter{0};
        Color frontColour, backColour;
        float textSize = 1;
    };

    Ref<Label> targetText;
    Ref<InputField> inputField;
    std::vector<Ref<SceneObject>> toEnable;  // while its annotation is edited
    std::vector<Ref<SceneObject>> tools;     // one text at a time has them
    Ref<Button> endEditButton;
    Ref<UITextStyleControl> styleController;
    Ref<Transform> dragger;    // the corner that sets the size
    Ref<Graphic> backPanel;
    Ref<Graphic> colourPicker, backPicker;  // show the colours of letters and ground
    Ref<Transform> dragPanel;  // what moves
    Ref<TextSizeSetter> textSize;
    Ref<RectTransform> view;   // holds all of it
    Ref<Toggle> boldToggle, italicToggle;

    Ref<AnnotationAnchor> anchor;
    float zoom = 1;
    Vec3 realPosition{0};  // from the anchor, without the zoom

    void FitToView();               // once the anchor has it
    void MoveBelow(int otherTexts);  // a new one hides none
    void EnableEdit() { SetState(true); }
    void DisableEdit();
    void SetState(bool on) { SetActive(toEnable, on); }
    void SetZoom(float value, bool updatePosition);
    void SetPosition();
    void ChangePosition();
    void OnDragEnd();
    void Open();       // a tap on it: to edit it
    void OpenTools();
    void CloseTools() { SetActive(tools, false); }
    void MakeLarger() { ChangeSize(1); }
    void MakeSmaller() { ChangeSize(-1); }
    void Remove();
    void Changed();    // for the fields and buttons on it

    std::string Text() const;
    UIAnnTextSS SaveState(bool keepTyping = false) const;
    void Restore(const UIAnnTextSS& saveState);

    void OnStart() override { StartRoutine(BeginTyping()); }
    void OnDestroy() override;

private:
    static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool on);
    Routine BeginTyping();
    void ChangeSize(float by);
};

// Shows what is typed into a field on other labels, too.
class UIInputFieldFlush : public Component {
public:
    Ref<InputField> targetInputField;     // none: the one beside it
    std::vector<Ref<Label>> targetTexts;  // none: the field's own

    void Flush();
    void OnStart() override;
};

// Gives a graphic's colour to others.
class AUIPutColorOnText : public Component {
public:
    std::vector<Ref<Graphic>> targetElements;
    Ref<Graphic> targetColour;  // none: the one beside it

    void SetColour();
    void OnStart() override;
};
