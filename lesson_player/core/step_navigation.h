#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "foundation/widgets/swipe_detector.h"
#include "lesson_player/core/step.h"

struct PointerEvent;
class QelMCStepNavigationManager;

// Builds holders of a layout for what its step asks for.
class IQelMCStepNavigationDynamicStructureHandler {
public:
    virtual ~IQelMCStepNavigationDynamicStructureHandler() = default;
    virtual void CreateStructure(QelMCStep* step, QelMCStepNavigationManager* navigationManager) = 0;
};

// The layout around a step's content: its buttons, the places for content, and the panel that shares the screen with the
// 3D view. Whatever a template doesn't have is left out.
class QelMCStepNavigationManager : public Component, public IQelMCStepParentOverrideHandler {
public:
    using Place = RectTransform;

    // Where content with the key "parent" goes.
    struct AlternativeContentParent {
        std::string parentID;
        Ref<RectTransform> holder;
    };

    // ---- buttons; the second set serves while the text covers the screen ----
    bool alwaysHideNavigationBtns = false;
    Ref<Button> prevBtn, nextBtn, doneBtn;
    Ref<Button> secondaryFullTextPrevBtn, secondaryFullTextNextBtn, secondaryFullTextDoneBtn;
    Ref<SwipperDetector> swipper;

    // ---- content ----
    std::vector<Ref<TextGraphic>> textLabels;  // filled by the step's labels whose type is their object's name
    Ref<RectTransform> overrideContentHolder;
    std::vector<AlternativeContentParent> overrideAlternativeContent;
    Ref<RectTransform> freeContentHolder;  // for content that has a place of its own on the screen, such as panels at a side

    // ---- the panel; it covers a share of the screen, from 0 (hidden) to 1 (full) ----
    Ref<RectTransform> contentPanelHolder;
    Vec2 minAnchorsWhileHidden{0, 0}, maxAnchorsWhileHidden{1, 0};
    Vec2 minAnchorsWhileFull{0, 0}, maxAnchorsWhileFull{1, 1};
    float basePercentageWith3D = 0.5f;
    float minBasePercentageShowAtAnyTime = 0.05f;
    float minBasePercentageWidth = 0.35f;  // below it the panel keeps its size and slides away
    float maxBasePercentageWidth = 0.75f;
    Ref<Image> draggerHandle;
    Ref<RectTransform> draggerArrow;  // on the handle; turned round while the panel is away
    bool verticalDrag = true;

    // ---- the panel of a step without 3D ----
    bool overrideAnchorsForTextOnly = false;
    Vec2 minAnchorsWhileTextOnly{0, 0}, maxAnchorsWhileTextOnly{1, 1};
    Vec4 contentHolderPaddingWhileTextOnly{0};
    Ref<SceneObject> textOnlyCoverGO;
    bool overrideAnchorsForQuiz = false;
    Vec2 minAnchorsWhileQuiz{0, 0}, maxAnchorsWhileQuiz{1, 1};
    Vec4 contentHolderPaddingWhileQuiz{0};

    Ref<Animator> showAndHideAnimator;
    std::string showAnimClipName = "Show", hideAnimClipName = "Hide";
    int showHideAnimLayer = 0;

    // ---- the learner's notes ----
    Ref<Button> notesBtn, notesOffBtn;
    Ref<SceneObject> hasNotesFeedback, notesHandlerGO;
    Ref<RectTransform> notesBtnParentDefault, notesBtnParentFullscreen;

    void SetStep(QelMCStep* step);
    void AddContentToDisplay(IQelModularContent* content) override;
    void InitializeDynamicStructure();

    void ShowPanelIfUsed();  // one without content goes away where content may stand elsewhere

    void PrepareToShow(float perc);
    void PrepareToHide(float perc);
    void ShowNavigationButtons();
    void HideNavigationButtons(bool allowTurnBackOn);

    // The keyboard's focus goes on from a step's button to the one of the next step.
    enum class Focus { Elsewhere, Back, On };
    Focus GetFocus() const;
    bool TakeFocus(Focus way, bool byKeyboard);  // false while no such button is there

    void StartNoteTaking();
    void EndNoteTaking();

    float PercShowing() const { return percShowing; }
    void SetPercShowing(float showingOverride);
    void OnDragHandlePointerDown();
    void OnDragHandleDrag(const PointerEvent& event);
    void OnDragHandlePointerUp();

    void OnStart() override;
    void OnDisable() override;
    void OnFieldsChanged() override;

private:
    void SetUpLook();
    void FillLabels();
    void PlacePanel();
    void PlaceTextOnlyPanel();
    void PlaceNotesButton();
    void SetPanelAnchors(Vec2 min, Vec2 max);
    void KeepFreeContentAbovePanel();
    Vec2 Way() const;
    void ConnectButtons();
    void ConnectHandle();
    void ShowHasNotes();
    void PlayAnimation(const std::string& state, float perc);
    Routine Settle(float target);

    Ref<QelMCStep> myStep;
    float percShowing = 0.5f;
    bool isTextOnly = false;
    bool isLookSetUp = false;
    bool mayDragVertically = true;
    bool dynamicStructureInitialized = false;
    bool wasDraggedThisTime = false;
    std::optional<Vec2> usualFreeOffset;
    std::optional<float> sizeBeforeHiding;
    RoutineHandle settling;
    std::optional<float> settleTarget;
};
