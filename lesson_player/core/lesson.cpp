/*
 * Takes in the steps of a lesson while its file is read, then shows them one at a time. The reader
 * calls Initialize, AddContentToDisplay for each step and at last ClosedTag, which wires the
 * buttons and shows step 0. From then on buttons and arrow keys lead to SelectStepToView, which
 * moves steps between two holders and brings the surroundings up to date. They all go by currStep,
 * while ignoreArrowKeys silences the keys when a dialog or a drawing has the learner's attention.
 */
#include "lesson_player/core/lesson.h"

#include <algorithm>

#include "accounts/progress/achievements.h"
#include "catalogue/packages/remote_object_config.h"
#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/events.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/language_selector.h"
#include "foundation/text/translator.h"
#include "lesson_player/core/content_element.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/step.h"
#include "lesson_player/core/step_navigation.h"
#include "lesson_player/core/step_selector.h"
#include "lesson_player/core/viewer.h"
#include "lesson_player/elements/text.h"

REGISTER_COMPONENT(QelMCLesson, FIELD(currStepHolder), FIELD(inactiveStepHolder), FIELD(idLabel), FIELD(iconHolder), FIELD(prevBtn),
                   FIELD(nextBtn), FIELD(doneBtn), FIELD(mainMenuBtn), FIELD(openConfigMenuBtn), FIELD(annotationBtn),
                   FIELD(configMenuGO), FIELD(languageSetterBtns), FIELD(textSizeSlider), FIELD(translationFileName),
                   FIELD(stepSelectionBar), FIELD(maxWidthOnStepSelector), FIELD(overheadSizeOnStepSelector),
                   FIELD(sizePerSlideOnStepSelector), FIELD(stepSelectorScroll), FIELD(stepSelectorPrefab), FIELD(stepTitleLabel),
                   FIELD(progressSliderStepLabel), FIELD(progressSlider), METHOD(PreviousStep), METHOD(NextStep), METHOD(AskToLeave),
                   METHOD(AnnotationRequested), METHOD(CloseAppBtnClick));

Ref<QelMCLesson> QelMCLesson::instance;

// ---- as an element ----

void QelMCLesson::Initialize(const TagProperties& properties) {
    instance = this;
    objProperties = properties;
    labels.clear();
    steps.clear();
    // Taking the present size here keeps the first OnUpdate from reporting a change of screen that
    // never happened.
    screenSeen = Input().screenSize;
    auto* experience = ExperienceViewerManager::GetCurrExperience();
    if (idLabel) idLabel->SetText(experience ? experience->GetTerm("title").value_or("") : "");
    if (iconHolder && experience) iconHolder->SetSprite(experience->GetPreviewImage(true));
}

// A null holder is remembered, but the lesson then stays where it is in the tree.
void QelMCLesson::SetHolder(IQelMCDisplay* newHolder) {
    holder = newHolder;
    if (newHolder) PlaceInside(object, newHolder->GetGO()->Get<RectTransform>(), false);
}

void QelMCLesson::SetParent(RectTransform* parent, bool zeroOffset) { PlaceInside(object, parent, zeroOffset); }

// The reader passes on blank lines too, so those are dropped silently and only real text is worth
// a message.
void QelMCLesson::AppendContent(const std::string& line) {
    if (!line.empty()) LogInfo("Trying to add content to a Lesson, it shouldn't happen.");
}

// Steps are numbered by the order of these calls. A new one waits in the inactive holder until it
// is selected, and anything without a QelMCStep is refused.
void QelMCLesson::AddContentToDisplay(IQelModularContent* content) {
    auto* step = content->GetGO()->Get<QelMCStep>();
    if (!step) return LogError("Adding non-step content to QelMCLesson, this is not supported, will be ignored");
    steps.push_back(step);
    step->SetParent(inactiveStepHolder, false);
    step->SetHolder(this);
}

// Comes when the lesson's [End] is read, or at the end of a file that lacks it, so all steps are
// known by now.
void QelMCLesson::ClosedTag() {
    InitializeUI();
    QelAchievementsManager::SetLessonStepCount(GetStepCount(), "");
}

// ---- what surrounds the steps ----

void QelMCLesson::InitializeUI() {
    // The first selection needs a step and UpdateChrome divides by their number, so an empty
    // lesson is given up before any button is wired.
    if (steps.empty()) return ExperienceViewerManager::ReportErrorAndReturnToMain("The lesson has no steps.");
    if (stepSelectorPrefab) {
        stepSelectors.clear();
        // Made in step order and before the first selection, which already marks the selector at
        // index 0.
        for (int i = 0; i < GetStepCount(); ++i) CreateStepSelector(i);
    }
    if (prevBtn) prevBtn->onClick.Add(this, &QelMCLesson::PreviousStep);
    if (nextBtn) nextBtn->onClick.Add(this, &QelMCLesson::NextStep);
    // With currStep still at -1 this passes the check for the same step, and there is no former
    // step to hide.
    SelectStepToView(0);
    FitStepSelectionBar();
    if (mainMenuBtn) mainMenuBtn->onClick.Add(this, &QelMCLesson::AskToLeave);
    if (doneBtn) doneBtn->onClick.Add(this, &QelMCLesson::AskAtTheEnd);
    if (openConfigMenuBtn && configMenuGO) SetUpConfigMenu();
    // Ends the method for a template without this button, so set-up that doesn't concern drawing
    // has to stand above.
    if (!annotationBtn) return;
    annotationBtn->onClick.Add(this, &QelMCLesson::AnnotationRequested);
    annotationBtn->object->SetActive(LessonScene::Get().HasDrawing());
}

// The first label of type "step-title" counts. A step without one gets an empty title.
static std::string TitleOf(QelMCStep& step) {
    const auto& labels = step.GetLabels();
    const auto title = std::ranges::find(labels, "step-title", &MCLabel::Type);
    return title == labels.end() ? "" : title->content;
}

StepSelectorGUIHandler* QelMCLesson::CreateStepSelector(int index) {
    SceneObject* selector = stepSelectorPrefab->Copy(stepSelectorPrefab->Parent());
    // The copy stands beside its prefab and is switched on by itself, so the prefab may stay
    // inactive as a mere pattern.
    selector->SetActive(true);
    auto* handler = selector->Get<StepSelectorGUIHandler>();
    if (handler) {
        handler->Initialize(index, this);
        handler->SetTitle(TitleOf(*steps[index]));
    }
    // A copy without a handler still adds its null, so that positions here stay equal to step
    // indices. Users of the list check for null.
    stepSelectors.push_back(handler);
    return handler;
}

void QelMCLesson::FitStepSelectionBar() {
    if (!stepSelectionBar) return;
    // Room for one step is the lower limit and also lifts the upper one, so Clamp gets its limits
    // in the right order even if the maximum is set very small.
    const float least = overheadSizeOnStepSelector + sizePerSlideOnStepSelector;
    const float wanted = overheadSizeOnStepSelector + sizePerSlideOnStepSelector * float(GetStepCount());
    const float width = Clamp(wanted, least, std::max(least, maxWidthOnStepSelector));
    // With the default sizes 3 steps want 40 + 3 * 120 = 400 and fit without scrolling; 7 want
    // 880, are cut to 800 and keep the scroll view on.
    if (width < maxWidthOnStepSelector && stepSelectorScroll) stepSelectorScroll->SetEnabled(false);
    stepSelectionBar->SetWidth(width);
}

void QelMCLesson::SetUpConfigMenu() {
    openConfigMenuBtn->onClick.Add(this, [this] {
        configMenuGO->SetActive(true);
        configMenuGO->MoveToLast();
    });
    auto* experience = ExperienceViewerManager::GetCurrExperience();
    for (const auto& setter : languageSetterBtns) {
        auto* button = setter ? setter->Get<Button>() : nullptr;
        if (!button || !experience) continue;
        if (!experience->IsExperienceTranslationAvailable(setter->myBtnLanguage)) button->SetInteractable(false);
        if (setter->myBtnLanguage == ExperienceViewerManager::experienceToViewLang) button->SetIcon("check");
        // currStep is read at the press, not now. The note is left in a static, which outlives
        // this lesson object.
        button->onClick.Add(this, [this] { ExperienceViewerManager::stepToGoOnFrom = currStep; });
    }
    if (!textSizeSlider) return;
    // Set before the listener is added, so that filling in the stored size doesn't write it back
    // as a new choice.
    textSizeSlider->SetValue(QelMCText::GetPreferredSizeMultiplyer());
    textSizeSlider->onChange.Add(this, [](float value) { QelMCText::SetPreferredSizeMultiplyer(value); });
}

// ---- steps ----

static QelMCStepNavigationManager* LayoutOf(const QelMCStep* step) {
    return step ? step->object->GetBelow<QelMCStepNavigationManager>() : nullptr;
}

static bool IsButtonKeyPressed() {
    const KeyboardInput& keyboard = Input().keyboard;
    return keyboard.present && (keyboard.Pressed(Key::Enter) || keyboard.Pressed(Key::Space));
}

// The shown step and indices outside the list are ignored, so callers may pass the -1 of
// GetStepIndex.
void QelMCLesson::SelectStepToView(int index) {
    if (index == currStep || index < 0 || index >= GetStepCount()) return;
    // Focus is asked for before the former step is hidden, while it can still be on one of its
    // buttons.
    const auto* former = currStep < 0 ? nullptr : LayoutOf(steps[currStep]);
    const auto focused = former ? former->GetFocus() : QelMCStepNavigationManager::Focus::Elsewhere;
    HideShownStep();
    // Stands between hiding the old step and preparing the new one, so that it doesn't undo what
    // the new one sets up.
    LessonScene::Get().ResetEnvironmentToDefault();

    QelMCStep* step = steps[index];
    step->SetParent(currStepHolder, false);
    if (index < int(stepSelectors.size()) && stepSelectors[index]) stepSelectors[index]->SetSelected(true);
    step->Prepare3DModelsForShowing();
    step->PrepareToShow(1);
    step->Show();
    // Changed only now: HideShownStep above needs the old index, UpdateChrome below the new one.
    currStep = index;
    UpdateChrome();
    // The key state is read here, before the routine waits, because it may be different in the
    // next frame. If the focus was elsewhere, it is left alone.
    if (focused != QelMCStepNavigationManager::Focus::Elsewhere && IsRunning()) StartRoutine(KeepFocus(focused, IsButtonKeyPressed()));
}

// Unlike a change of step, this asks for the focus without looking at where it was before.
void QelMCLesson::FocusNext() {
    if (IsRunning()) StartRoutine(KeepFocus(QelMCStepNavigationManager::Focus::On, IsButtonKeyPressed()));
}

// The new step's buttons come to life with the next frames.
Routine QelMCLesson::KeepFocus(QelMCStepNavigationManager::Focus on, bool byKeyboard) {
    // Tries for at most five frames and gives up as soon as something has the focus. The layout is
    // looked up anew each time, so a further change of step in between is followed.
    for (int i = 0; i < 5 && !FocusedObject(); ++i) {
        co_await NextFrame();
        auto* layout = LayoutOf(steps[currStep]);
        if (!FocusedObject() && layout && layout->TakeFocus(on, byKeyboard)) co_return;
    }
}

// Leaves currStep as it is; SelectStepToView sets it afterwards.
void QelMCLesson::HideShownStep() {
    if (currStep < 0) return;
    QelMCStep* step = steps[currStep];
    step->SetParent(inactiveStepHolder, false);
    if (currStep < int(stepSelectors.size()) && stepSelectors[currStep]) stepSelectors[currStep]->SetSelected(false);
    step->Hide();
}

// With 4 steps and currStep 1, both arrows are seen, the slider stands at 0.5 and the label says
// 2/4. On the last step the done button takes the place of the next button; a lesson of one step
// has just the done button.
void QelMCLesson::UpdateChrome() {
    const int count = GetStepCount();
    if (prevBtn) prevBtn->object->SetActive(currStep > 0);
    if (nextBtn) nextBtn->object->SetActive(currStep < count - 1);
    if (doneBtn) doneBtn->object->SetActive(currStep == count - 1);
    if (stepTitleLabel) stepTitleLabel->SetText(TitleOf(*steps[currStep]));
    if (progressSlider) progressSlider->SetValue(float(currStep + 1) / float(count));
    if (progressSliderStepLabel) progressSliderStepLabel->SetText(Concat(currStep + 1, "/", count));
    if (stepSelectorScroll && stepSelectorScroll->IsRunning()) StartRoutine(RevealSelector());
}

// The bar has to lay out the new title first.
Routine QelMCLesson::RevealSelector() {
    co_await NextFrame();
    // Checked again after the wait: FitStepSelectionBar may have switched the scroll view off
    // right after the first selection. currStep is the newest one by now.
    if (!stepSelectorScroll->IsRunning() || currStep >= int(stepSelectors.size()) || !stepSelectors[currStep]) co_return;
    stepSelectorScroll->Reveal(*stepSelectors[currStep]->Get<RectTransform>());
}

void QelMCLesson::PreviousStep() {
    if (currStep > 0) SelectStepToView(currStep - 1);
}

void QelMCLesson::NextStep() {
    if (currStep < GetStepCount() - 1) {
        SelectStepToView(currStep + 1);
    } else {
        // The right arrow key comes through here too, so on the last step it opens the same dialog
        // as the done button.
        AskAtTheEnd();
    }
}

// Compares objects, not contents, and gives -1 for a step that isn't in this lesson.
int QelMCLesson::GetStepIndex(const QelMCStep* step) const {
    const auto found = std::ranges::find(steps, step, [](const auto& each) { return each.Get(); });
    return found == steps.end() ? -1 : int(found - steps.begin());
}

// The index counts from zero, so the third step of an experience "intro" gives "intro_2". The name
// goes with the position: a step that is moved within the lesson gets another one.
std::string QelMCLesson::GetUniqueStepContextID() const { return Concat(ExperienceViewerManager::experienceToView, "_", currStep); }

void QelMCLesson::OnUpdate() {
    FollowScreen();
    ListenToArrowKeys();
}

void QelMCLesson::FollowScreen() {
    const Int2 screen = Input().screenSize;
    // Stores the new size and compares the old one in one go, so each change is passed on once.
    // Inactive elements are told as well, since those of waiting steps must fit when they are
    // shown.
    if (std::exchange(screenSeen, screen) == screen) return;
    for (QelModularContent* element : object->GetAllBelowWithInactive<QelModularContent>()) element->ScreenChanged();
}

// A picture, a gallery or a message lies over the lesson and takes what the learner does.
static bool IsCovered(const SceneObject* lesson) {
    const auto hits = HitInterface(Vec2(Input().screenSize) / 2.0f);
    // Looks only at what lies under the middle of the screen. The first hit on an overlay canvas
    // decides, and no such hit means not covered.
    const auto top = std::ranges::find_if(hits, [](const InterfaceHit& hit) { return hit.canvas->IsOverlay(); });
    return top != hits.end() && !top->object->IsBelow(lesson);
}

void QelMCLesson::ListenToArrowKeys() {
    const KeyboardInput& keyboard = Input().keyboard;
    const bool isTaken = IsTypingText() || (FocusedObject() && FocusedObject()->Get<IMove>());  // by a text or a slider
    if (!keyboard.present || isTaken) return;
    const bool right = keyboard.Pressed(Key::Right);
    if (ignoreArrowKeys) {
        // The return also holds for the frame that lifts the block. Without it the press that
        // closes the panel would turn the step as well.
        if (right && FindObject("InitialLessonPanel")) ignoreArrowKeys = false;  // the key also closes that panel
        return;
    }
    const bool left = keyboard.Pressed(Key::Left);
    // Both keys together cancel out. IsCovered comes last, so its hit test runs only when there is
    // a key to act on.
    if (left == right || IsCovered(object)) return;
    left ? PreviousStep() : NextStep();
}

// ---- dialogs and tools ----

void QelMCLesson::DoneWithLesson(const std::string& title, const std::string& text, const std::string& exitLabel, const std::string& stayLabel) {
    if (ExperienceViewerManager::draft.lesson) return ExperienceViewerManager::ReturnToMain();  // its author goes on writing
    // Lifted again only by the answer to stay, as the other one leaves the lesson.
    ignoreArrowKeys = true;
    // The four arguments are ids of terms in translationFileName, not words to show.
    const auto term = [this](const std::string& id) { return QelTranslator::GetTerm(translationFileName, id); };
    QelUIMessageHandler::ShowYesNoDialogue(term(title), term(text), term(exitLabel), term(stayLabel),
                                           Callback<>(this, [] { ExperienceViewerManager::ReturnToMain(); }), Callback<>(this, [this] {
                                               LogInfo("Sticking around lesson, not returning to main menu.");
                                               ignoreArrowKeys = false;
                                           }));
}

void QelMCLesson::AnnotationRequested() {
    // Where no step is shown or no drawing opens, the buttons and keys stay as they are, because
    // AnnotationDone would not come to restore them.
    if (currStep < 0 || !LessonScene::Get().OpenDrawing(GetUniqueStepContextID(), Callback<>(this, &QelMCLesson::AnnotationDone))) return;
    if (auto* layout = LayoutOf(steps[currStep])) layout->HideNavigationButtons(true);
    ignoreArrowKeys = true;
    if (annotationBtn) annotationBtn->object->SetActive(false);
}

void QelMCLesson::AnnotationDone() {
    // This callback is handed out only when currStep is 0 or more, and it never falls back to -1,
    // so the index needs no check.
    if (auto* layout = LayoutOf(steps[currStep])) layout->ShowNavigationButtons();
    ignoreArrowKeys = false;
    if (annotationBtn) annotationBtn->object->SetActive(true);
}

void QelMCLesson::CloseAppBtnClick() { QuitApp(); }
