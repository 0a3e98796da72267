#pragma once
#include <string>
#include <vector>

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

// The side panel of a scene lesson: texts, index, know-more tab and notes. It stands at the left edge of the screen, on
// upright screens at the lower one, and is pulled open and closed by its handle. Shares are of the screen's width there,
// of its height here. It is made from the style's template "ContentMenu" when it is first asked for.
class ContentMenu : public Component {
public:
    using Place = RectTransform;

    static inline float defaultShowPercentage = 0.3f, maxShowPercentage = 0.6f;
    static inline float minPercentageToAutoHide = 0.25f, percToCoverCompletely = 0.15f;
    static inline float hiddenPercentage = 0.05f;  // so much stays in sight, with the handle

    Ref<Toggle> contentToggle, indexToggle, knowMoreToggle;
    Ref<RectTransform> myTransform;                          // what is sized
    Ref<RectTransform> contentHolder, knowMoreContentHolder;  // columns in scroll views
    Ref<SceneObject> contentPage, knowMorePage;              // what the tabs switch between
    Ref<TextGraphic> title;
    Ref<RectTransform> externalEdge;                         // other menus hang on it
    std::vector<Ref<RectTransform>> fontSizeRefs;            // their heights are the learner's sizes of letters
    Ref<RectTransform> secondaryButtonHolder;
    Ref<SceneObject> nextBtnGO, prevBtnGO, doneBtnGO;
    Ref<InputField> notesEditor;
    Ref<TextGraphic> notesText;
    Ref<SceneObject> notesDisplayHolder, editBtn, saveBtn, addBtn;
    Ref<RectTransform> notesPanel;
    Ref<Image> notesBackground;
    Ref<CanvasScaler> canvasScaler;
    Ref<Image> coverForHide;
    Ref<SceneObject> content;      // what the cover hides
    Ref<SceneObject> closeButton;  // on the handle while the panel is open
    float percentageShowing = 0;
    bool panelLocked = true;           // keeps its size
    bool ignoreAutomaticOpen = false;  // only the learner sizes it

    static ContentMenu* Instance();
    static bool HasInstance() { return instance; }
    static bool IsVertical();  // an upright screen
    static void StartUp(SceneObject* navigationBar);
    void RegisterNavigationBarButtonListeners();

    // ---- size ----
    static void Show();
    static void Show(float perc, bool tween);  // tween: the system asks, not the learner
    static void Hide();
    static bool IsShowing();
    static float GetShowingPercentage() { return Instance()->percentageShowing; }
    static void LockPanel() { Instance()->panelLocked = true; }
    static void UnlockPanel() { Instance()->panelLocked = false; }
    static void Begin();  // unlocks it, open unless a step has hidden it meanwhile
    static void LockAutomaticOpen() { Instance()->ignoreAutomaticOpen = true; }
    static void UnlockAutomaticOpen() { Instance()->ignoreAutomaticOpen = false; }
    static void DraggerPulled(Vec2 position);  // screen pixels
    static void DraggerReleased();

    // ---- tabs and buttons ----
    static void UpdateButtonsAccordingToStep();
    void IndexTabToggled(bool isOn);
    void ContentTabToggled(bool isOn);
    void KnowMoreTabToggled(bool isOn);
    static void SetContentTabShowing();
    static void SetKnowMoreTabShowing();
    static void AllowKnowMoreTabToBeVisible(bool allow);

    // ---- the know-more tab; upright screens have none ----
    static void SetKnowMoreContent(const std::string& text);
    static void RemoveKnowMoreContent();
    static bool KnowMoreContentIsEmpty();
    static void AddContentToList(RectTransform* content);
    static Slider* GetSliderFromKnowMoreTab(const std::string& name);
    static TextGraphic* GetTextFromKnowMoreTab(const std::string& name);
    static std::vector<Toggle*> GetTogglesFromKnowMoreTab();

    // ---- notes ----
    static void SetNotesText(const std::string& text);  // and closes the editor
    static void OpenNotesEditor();
    static std::string GetStepNotesFromEditor();

    static RectTransform* GetContentHolder() { return Instance()->contentHolder; }
    static TextGraphic* GetContentTitle() { return Instance()->title; }
    static RectTransform* GetNotesHolder() { return Instance()->notesPanel; }
    static RectTransform* GetRightEdge() { return Instance()->externalEdge; }
    static RectTransform* GetSecondaryButtonHolder() { return Instance()->secondaryButtonHolder; }
    static const std::vector<Ref<RectTransform>>& GetFontSizeReferences() { return Instance()->fontSizeRefs; }
    static int GetIdealFontSize() { return 36; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    float ScaleFactor() const;
    void FindHiddenPercentage() const;
    void Resize();
    void LeaveKnowMoreTab();
    RectTransform* KnowMoreHolder() const;

    Vec2 fittedTo{0}, comingScreen{0};  // the screen, in units of the canvas
    bool isWanted = true;  // what the system asked for last, also while it was locked
    static Ref<ContentMenu> instance;
    static Ref<SceneObject> navigationBarOverride;
};
