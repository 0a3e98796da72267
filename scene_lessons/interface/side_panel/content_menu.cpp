/*
 * Sizes the side panel and switches its tabs, navigation buttons and notes. The static functions
 * work on one shared panel, which Instance() makes when there is none. Requests for a size meet in
 * Show(perc, tween), which stores percentageShowing and has Resize apply it; OnUpdate goes the
 * same way to Resize after the screen has changed. While the panel is locked, Show() and Hide()
 * only record isWanted, and Begin carries out the last wish.
 */
#include "scene_lessons/interface/side_panel/content_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/framework/track_manager.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

// Markup sets fields by these names, as in myTransform="Panel", so a renamed field needs its
// templates changed too. The previous, next and done buttons aren't listed because they are looked
// up in the navigation bar.
REGISTER_COMPONENT(ContentMenu, FIELD(contentToggle), FIELD(indexToggle), FIELD(knowMoreToggle), FIELD(myTransform), FIELD(contentHolder),
                   FIELD(knowMoreContentHolder), FIELD(contentPage), FIELD(knowMorePage), FIELD(title), FIELD(externalEdge), FIELD(fontSizeRefs),
                   FIELD(secondaryButtonHolder), FIELD(notesEditor), FIELD(notesText), FIELD(notesDisplayHolder), FIELD(editBtn), FIELD(saveBtn),
                   FIELD(addBtn), FIELD(notesPanel), FIELD(notesBackground), FIELD(canvasScaler), FIELD(coverForHide), FIELD(content), FIELD(closeButton),
                   METHOD(IndexTabToggled), METHOD(ContentTabToggled), METHOD(KnowMoreTabToggled), METHOD(Hide));

Ref<ContentMenu> ContentMenu::instance;
Ref<SceneObject> ContentMenu::navigationBarOverride;

// If the style has no template, a bare object gets the component. Its fields then stay unset, one
// reason why the methods test them before use.
ContentMenu* ContentMenu::Instance() {
    if (instance) return instance;
    const SceneObject* original = StyleManager::GetResource("ContentMenu");
    SceneObject* panel = original ? original->Copy(CanvasManager::GetOverlayCanvasGO()) : SceneObject::Create("ContentMenu");
    panel->SetName("ContentMenu");
    instance = panel->GetOrAdd<ContentMenu>();
    return instance;
}

// A panel that is loaded with other markup, not made by Instance(), registers itself here. A
// second one doesn't take the place of the first.
void ContentMenu::OnCreate() {
    if (!instance) instance = this;
    if (!canvasScaler) canvasScaler = object->GetNearest<CanvasScaler>();
    RegisterNavigationBarButtonListeners();
}

void ContentMenu::StartUp(SceneObject* navigationBar) {
    // Stored before the panel is made, because OnCreate looks for the buttons in this bar. A panel
    // that exists already has to search again.
    navigationBarOverride = navigationBar;
    if (!instance) return void(Instance());
    instance->RegisterNavigationBarButtonListeners();
}

// Finds the buttons by name at any depth, inactive ones too. An object with the right name but no
// Button is passed over, the last of several matches keeps the field, and a button that the new
// bar lacks leaves its field as it was.
void ContentMenu::RegisterNavigationBarButtonListeners() {
    if (!navigationBarOverride) return;
    const struct { const char* name; Ref<SceneObject>& field; void (*click)(); } buttons[] = {
        {"PrevButton", prevBtnGO, &TrackManager::SelectPreviousStep},
        {"NextButton", nextBtnGO, &TrackManager::SelectNextStep},
        {"DoneButton", doneBtnGO, &ZorSceneManager::LoadMainScene}};
    for (SceneObject* found : navigationBarOverride->BelowWithInactive()) {
        for (const auto& [name, field, click] : buttons) {
            auto* button = found->Name() == name ? found->Get<Button>() : nullptr;
            if (!button) continue;
            field = found;
            button->onClick.RemoveAll();  // a bar may be handed over twice
            button->onClick.Add(this, click);
        }
    }
}

// With three steps, index 0 shows only next, index 1 previous and next, index 2 previous and done.
// A track of a single step shows only done. If a button, the track or the step is missing, nothing
// changes.
void ContentMenu::UpdateButtonsAccordingToStep() {
    const ContentMenu& panel = *Instance();
    const Track* track = TrackManager::GetCurrentTrack();
    const TrackStep* step = TrackManager::GetSelectedStep();
    if (!panel.prevBtnGO || !panel.nextBtnGO || !panel.doneBtnGO || !track || !step) return;
    const int at = track->GetIndex(step->id), count = int(track->stepsList.size());
    panel.prevBtnGO->SetActive(at != 0);
    panel.nextBtnGO->SetActive(at < count - 1);
    panel.doneBtnGO->SetActive(at >= count - 1);
}

// ---- size ----

static Vec2 Screen() { return glm::max(InterfaceScreenSize(), Vec2(1)); }

bool ContentMenu::IsVertical() { return InterfaceInitializer::IsVertical(); }

// Upright screens give the texts half of their height at first.
static float OpeningShare() { return ContentMenu::IsVertical() ? 0.5f : ContentMenu::defaultShowPercentage; }

float ContentMenu::ScaleFactor() const { return canvasScaler ? canvasScaler->scaleFactor : 1; }

// The handle stays in reach: 100 units of the canvas.
void ContentMenu::FindHiddenPercentage() const { hiddenPercentage = 100 / (Screen().x / ScaleFactor()); }

// isWanted is set even when the resize is refused, so that Begin can catch up. A panel that
// already has at least the 0.25 of minPercentageToAutoHide keeps the size the learner gave it.
void ContentMenu::Show() {
    Instance()->isWanted = true;
    if (Instance()->percentageShowing < minPercentageToAutoHide) Show(OpeningShare(), true);
}

void ContentMenu::Hide() {
    Instance()->isWanted = false;
    Show(0, true);
}

void ContentMenu::Begin() {
    // Unlocking comes first, since the lock would refuse the call that follows.
    UnlockPanel();
    Instance()->isWanted ? Show() : Hide();
}

// The lock refuses everyone, ignoreAutomaticOpen only those who pass tween as true. Despite its
// name tween starts no animation here: the size is applied at once. There is no upper limit for
// perc; DraggerPulled sets its own.
void ContentMenu::Show(float perc, bool tween) {
    ContentMenu& panel = *Instance();
    if (panel.panelLocked || (panel.ignoreAutomaticOpen && tween)) return;
    // The smallest share depends on the window, so it is found anew before it is used. 1920 pixels
    // at a scale of 1.5 are 1280 units, and 100 / 1280 gives 0.078.
    panel.FindHiddenPercentage();
    panel.percentageShowing = std::max(perc, hiddenPercentage);
    panel.Resize();
}

void ContentMenu::Resize() {
    // Remembers the screen this size was made for. OnUpdate compares with it to notice a change.
    fittedTo = Screen() / ScaleFactor();
    if (myTransform && IsVertical()) myTransform->SetHeight(percentageShowing * fittedTo.y);
    if (myTransform && !IsVertical()) myTransform->SetWidth(percentageShowing * fittedTo.x);

    // Fades the cover in while the panel closes. With the limits 0.25 and 0.15, a share of 0.25 or
    // more gives 0, 0.2 gives 0.5, and 0.15 or less gives 1. The two limits must differ, as their
    // difference is the divisor.
    const float cover = Clamp01(1 - (percentageShowing - percToCoverCompletely) / (minPercentageToAutoHide - percToCoverCompletely));
    if (coverForHide) {
        coverForHide->SetAlpha(cover);
        coverForHide->object->SetActive(cover > 0);
    }
    if (content) content->SetActive(cover < 1);  // words aren't broken to fit the closed panel
    if (closeButton) closeButton->SetActive(IsShowing());
}

// Upright screens have no tabs: nobody could come back from this one.
void ContentMenu::LeaveKnowMoreTab() {
    if (!knowMoreToggle || !contentToggle || !knowMoreToggle->IsOn()) return;
    // Content goes on before know-more goes off, so there is no moment without a chosen tab.
    contentToggle->SetOn(true);
    knowMoreToggle->SetOn(false);
}

// The share stays when the window changes. A screen that was turned begins anew.
void ContentMenu::OnUpdate() {
    const Vec2 screen = Screen() / ScaleFactor();
    if (panelLocked || screen == fittedTo) return;
    // A new size is only stored in the first frame and used when the next frame finds it again.
    // While a window is being pulled to ever new sizes, the panel therefore waits.
    if (std::exchange(comingScreen, screen) != screen) return;  // the template takes its new shape at the end of this frame
    // The old shape has to come from fittedTo, because IsVertical() already answers for the new
    // one. A closed panel isn't opened by the turn.
    const bool wasVertical = fittedTo.y > fittedTo.x;
    if (wasVertical != IsVertical() && percentageShowing >= minPercentageToAutoHide) percentageShowing = OpeningShare();
    if (IsVertical()) LeaveKnowMoreTab();
    FindHiddenPercentage();
    // A narrower screen needs a larger share for the same 100 units: 1280 units give 0.078, 720
    // give 0.139. A closed panel is lifted to that.
    percentageShowing = std::max(percentageShowing, hiddenPercentage);
    Resize();
}

// Up to 0.01 above the hidden share still counts as closed. With 0.078 hidden, the panel is open
// from just above 0.088.
bool ContentMenu::IsShowing() {
    Instance()->FindHiddenPercentage();
    return Instance()->percentageShowing > hiddenPercentage + 0.01f;
}

// Both numbers are pixels, so the canvas scale plays no part. A pointer at 1900 of 1920 gives
// 0.99, which is cut to maxShowPercentage. Passing false gets the pull past ignoreAutomaticOpen,
// but not past panelLocked.
void ContentMenu::DraggerPulled(Vec2 position) {
    const float share = IsVertical() ? position.y / Screen().y : position.x / Screen().x;
    Show(std::clamp(share, 0.0f, maxShowPercentage), false);
}

// During the pull the panel may stand at a share too small to read; letting go there closes it.
// The handle calls this on pointer up and again at the end of a drag, and the second call finds
// nothing left to change.
void ContentMenu::DraggerReleased() {
    if (Instance()->percentageShowing < minPercentageToAutoHide) Hide();
}

// ---- tabs ----

static bool ShowsIndex() {
    const auto* texts = SideHtmlContentManager::Find();
    return texts && texts->GetStepShowingID() == "index";
}

static void SwitchIndex() {
    if (auto* texts = SideHtmlContentManager::Instance()) texts->ToggleIndex();
}

// ToggleIndex flips between index and text, so it may run only when the tab and the shown text
// disagree. Otherwise a tab set by SetContentTabShowing would switch the text away again.
// Switching a tab off is ignored, as the tab that goes on does the work.
void ContentMenu::IndexTabToggled(bool isOn) {
    if (isOn && !ShowsIndex()) SwitchIndex();
}

void ContentMenu::ContentTabToggled(bool isOn) {
    if (isOn && ShowsIndex()) SwitchIndex();
}

// Index and content share contentPage, so leaving know-more for either of them brings back the
// same page.
void ContentMenu::KnowMoreTabToggled(bool isOn) {
    if (contentPage) contentPage->SetActive(!isOn);
    if (knowMorePage) knowMorePage->SetActive(isOn);
}

// Chooses the tab that fits what is on show, so a learner who is in the index stays there.
void ContentMenu::SetContentTabShowing() {
    const ContentMenu& panel = *Instance();
    if (IsVertical() || !panel.contentToggle) return;
    Toggle* tab = ShowsIndex() && panel.indexToggle ? panel.indexToggle : panel.contentToggle;
    tab->SetOn(true);
}

void ContentMenu::SetKnowMoreTabShowing() {
    Toggle* tab = IsVertical() ? nullptr : Instance()->knowMoreToggle.Get();
    if (tab) tab->SetOn(true);
}

void ContentMenu::AllowKnowMoreTabToBeVisible(bool allow) {
    // Tests instance itself, so that this call doesn't create a panel just to hide a tab.
    if (!instance || IsVertical() || !instance->knowMoreToggle) return;
    // The tab is left before it is hidden; otherwise its page would stay open with no tab to show
    // for it.
    if (!allow && instance->knowMoreToggle->IsOn()) SetContentTabShowing();
    instance->knowMoreToggle->object->SetActive(allow);
}

// ---- the know-more tab ----

RectTransform* ContentMenu::KnowMoreHolder() const { return IsVertical() ? nullptr : knowMoreContentHolder.Get(); }

// "[color=red]" and "[i]" stand for tags there, too.
static std::string TagsFromBrackets(std::string text) {
    text = ReplaceAll(ReplaceAll(std::move(text), "[i]", "<i>"), "[/i]", "</i>");
    for (size_t at = text.find('['); at != text.npos; at = text.find('[', at + 1)) {
        // Skipping slashes lets one test serve both ends: in "[color=red]" and in "[/color]" name
        // points at the "c".
        const size_t name = text.find_first_not_of('/', at + 1), end = text.find(']', at);
        // With no "]" from here to the end, no later bracket can be closed either, so the search
        // stops.
        if (name == text.npos || end == text.npos) break;
        // Other brackets, such as "[Slider:Gap]", stay as they are for ContentCreatorFromText.
        if (text.compare(name, 5, "color") && text.compare(name, 5, "Color")) continue;
        // Lowers a capital: "[Color=red]" becomes "<color=red>".
        text[name] = 'c';
        text[at] = '<';
        text[end] = '>';
    }
    return text;
}

// Replaces what the tab held and makes the tab visible, but doesn't turn to it; that takes
// SetKnowMoreTabShowing.
void ContentMenu::SetKnowMoreContent(const std::string& text) {
    RectTransform* holder = Instance()->KnowMoreHolder();
    if (!holder) return;
    RemoveKnowMoreContent();
    const auto* texts = SideHtmlContentManager::Instance();
    // The call below needs somewhere to put a title. It isn't shown in this tab.
    std::string title;
    const auto pieces = ContentCreatorFromText::GetContentFromText(TagsFromBrackets(text), texts ? texts->GetFontSizeReference() : nullptr, title);
    for (RectTransform* piece : pieces) piece->object->SetParent(holder->object);
    if (auto* scroll = holder->object->GetNearest<ScrollView>()) scroll->SetVerticalPosition(1);
    AllowKnowMoreTabToBeVisible(true);
}

void ContentMenu::RemoveKnowMoreContent() {
    RectTransform* holder = Instance()->KnowMoreHolder();
    if (!holder) return;
    for (SceneObject* piece : holder->object->Children()) {
        piece->SetActive(false);
        // Detached at once, so that KnowMoreContentIsEmpty is true right after this, whenever
        // Destroy takes effect.
        piece->SetParent(nullptr);
        piece->Destroy();
    }
}

// Also true where there is no holder, as on upright screens.
bool ContentMenu::KnowMoreContentIsEmpty() {
    const RectTransform* holder = Instance()->KnowMoreHolder();
    return !holder || holder->object->ChildCount() == 0;
}

// Adds below what is there already. From then on the piece belongs to the tab, and
// RemoveKnowMoreContent destroys it with the rest.
void ContentMenu::AddContentToList(RectTransform* content) {
    const RectTransform* holder = Instance()->KnowMoreHolder();
    if (!holder || !content) return;
    content->object->SetParent(holder->object);
    content->object->MoveToLast();
    AllowKnowMoreTabToBeVisible(true);
}

template <class T>
static std::vector<T*> AllInKnowMoreTab() {
    // Reads the field and not KnowMoreHolder(), so pieces are found on upright screens as well.
    const RectTransform* holder = ContentMenu::Instance()->knowMoreContentHolder;
    return holder ? holder->object->GetAllBelowWithInactive<T>() : std::vector<T*>();
}

// Gives the first object of that name, inactive ones included, or null.
template <class T>
static T* InKnowMoreTab(const std::string& name) {
    for (T* found : AllInKnowMoreTab<T>()) {
        if (found->object->Name() == name) return found;
    }
    return nullptr;
}

Slider* ContentMenu::GetSliderFromKnowMoreTab(const std::string& name) { return InKnowMoreTab<Slider>(name); }
TextGraphic* ContentMenu::GetTextFromKnowMoreTab(const std::string& name) { return InKnowMoreTab<TextGraphic>(name); }
std::vector<Toggle*> ContentMenu::GetTogglesFromKnowMoreTab() { return AllInKnowMoreTab<Toggle>(); }

// ---- notes ----

static void SetShown(SceneObject* object, bool shown) {
    if (object) object->SetActive(shown);
}

void ContentMenu::SetNotesText(const std::string& text) {
    const ContentMenu& panel = *Instance();
    if (!panel.notesText) return;
    const bool isEmpty = text.empty();
    panel.notesText->SetText(isEmpty ? Concat("<color=#898989>", LanguageManager::GetMessage("ContentMenu", "EMPTY_NOTES", "Translation"), "</color>") : text);
    panel.notesText->SetAlign(isEmpty ? TextAlign::Center : TextAlign::Left);
    panel.notesText->SetVerticalAlign(VerticalAlign::Top);
    if (panel.notesBackground) panel.notesBackground->SetColor(isEmpty ? Color{0.5f, 0.53f, 0.24f, 0.16f} : Color{1, 0.7f, 0.24f, 0.16f});
    // The editor gets the real text and not the grey message, so that GetStepNotesFromEditor
    // returns "" for a step without notes.
    if (panel.notesEditor) panel.notesEditor->SetTextSilently(text);
    SetShown(panel.addBtn, isEmpty);
    SetShown(panel.editBtn, !isEmpty);
    SetShown(panel.notesDisplayHolder, true);
    SetShown(panel.saveBtn, false);
    if (panel.notesEditor) panel.notesEditor->object->SetActive(false);
}

// The text to edit is what SetNotesText put into the editor last. SetNotesText also brings back
// the display and the button hidden here.
void ContentMenu::OpenNotesEditor() {
    const ContentMenu& panel = *Instance();
    if (!panel.notesEditor) return;
    for (SceneObject* hidden : {panel.notesDisplayHolder.Get(), panel.editBtn.Get(), panel.addBtn.Get()}) SetShown(hidden, false);
    SetShown(panel.saveBtn, true);
    panel.notesEditor->object->SetActive(true);
    panel.notesEditor->Focus();
}

std::string ContentMenu::GetStepNotesFromEditor() {
    const InputField* editor = Instance()->notesEditor;
    return editor ? editor->Text() : "";
}
