/*
 * Builds one step while the file is read, and then shows it and reports what the learner does.
 * Initialize copies the navigation layout in first, so that content added afterwards can be passed
 * on to the place the layout offers. 3D set-ups are kept in a list and by id, and the lesson scene
 * shows them; the other elements are placed in the step or its layout. A step counts as seen once
 * it is shown, or, if it has quizzes, once they have all been answered correctly.
 */
#include "lesson_player/core/step.h"

#include <algorithm>

#include "accounts/progress/achievements.h"
#include "foundation/core/resource_manager.h"
#include "lesson_player/core/lesson.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_player/core/step_navigation.h"
#include "lesson_player/core/tag_specs.h"

REGISTER_COMPONENT(QelMCStep, BASE(QelModularContent));

// The event is made at the first call, so listeners can register from other static code whatever
// the order of start-up.
Event<const std::string&>& OnLessonStepShown() {
    static Event<const std::string&> event;
    return event;
}

// ---- reading ----

void QelMCStep::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    // Has to come before MakeLayout, which looks the layout up by this property.
    if (!objProperties.Has("navigation")) objProperties.Set("navigation", "default");
    if (GetID().empty()) LogError("A step without an id: its progress and quizzes can't be told from others.");
    MakeLayout();
}

// An unknown navigation or a layout that isn't found is logged and leaves myNavManager empty. The
// step still works without it, which is why its users test for it.
void QelMCStep::MakeLayout() {
    const std::string& navigation = objProperties.Get("navigation");
    const std::string name = MCTagSpecs::NavigationLayout(navigation);
    if (name.empty()) return LogError("The step ", GetID(), " asks for the navigation \"", navigation, "\", which doesn't exist. It has no buttons.");
    SceneObject* prefab = QelResourceManager::GetResource(name);
    if (!prefab) return LogError("QelMCStep: no layout ", name);
    SceneObject* layoutObject = prefab->Copy(object);
    layoutObject->SetName("StepNavigation");
    myNavManager = layoutObject->Get<QelMCStepNavigationManager>();
    // Done at once and not at the layout's start, because SetStep may register the layout as the
    // content holder, and the reader adds content before then.
    if (myNavManager) myNavManager->SetStep(this);
}

void QelMCStep::SetHolder(IQelMCDisplay* newHolder) {
    myLesson = newHolder ? newHolder->GetGO()->Get<QelMCLesson>() : nullptr;
    if (!myLesson) LogError("Step holder set to something different than a lesson, could cause problems.");
    holder = newHolder;
}

void QelMCStep::AppendContent(const std::string& line) {
    if (line.empty()) return;
    LogError("A [Panel] should not receive extra text content. Did you forget to add a [Text] or use // to comment? \n Content: ", line);
}

// A 3D set-up is never placed among the texts. If its id is already taken in this step, its object
// is destroyed and the first one stays. Quizzes are registered and then placed like other content.
void QelMCStep::AddContentToDisplay(IQelModularContent* content) {
    SceneObject* contentObject = content->GetGO();
    if (auto* setup = contentObject->Get<IQelMCObjectSetup>()) {
        const auto [known, isNew] = obj3DSetupsByID.try_emplace(setup->GetID(), setup);
        if (!isNew) {
            LogError("The 3D object ", setup->GetID(), " is declared twice in the step ", GetID(), ". The first one counts.");
            return contentObject->Destroy();
        }
        my3DContent.push_back(setup);
        return;
    }
    if (auto* quiz = contentObject->Get<IQelMCQuiz>()) AddQuiz(quiz);
    if (overridenContentHolder) {
        overridenContentHolder->AddContentToDisplay(content);
    } else {
        content->SetParent(MyRect(), false);
    }
    myContent.push_back(contentObject);
}

void QelMCStep::AddQuiz(IQelMCQuiz* quiz) {
    myQuizzes.push_back(quiz);
    // The quiz is already in the list, so counting starts at 1: the first quiz of step "one"
    // becomes "one_Quiz_1". The ids have to differ, since QuizAnswered counts them.
    quiz->SetID(Concat(GetID(), "_Quiz_", myQuizzes.size()));
    quiz->RegisterAnswerListener(Callback<const std::string&, bool>(this, &QelMCStep::QuizAnswered));
    quiz->RegisterStepHolder(this);
}

void QelMCStep::ClosedTag() {
    // The layout was added before the content, so it is moved behind it in the order of children.
    if (myNavManager) myNavManager->object->MoveToLast();
}

// ---- showing ----

void QelMCStep::Show() {
    // Walks over a copy, because an element's Show may change the list. Elements destroyed since
    // then are empty references and are skipped.
    const auto content = myContent;
    for (const auto& each : content) {
        if (each) each->Get<IQelModularContent>()->Show();
    }
    const bool ownCamera = std::ranges::any_of(obj3DSetupsByID, [](const auto& entry) { return entry.second && entry.second->HasOwnCamera(); });
    LessonScene::Get().SetCameraHandlerToExternal(ownCamera);
    // With quizzes, QuizAnswered registers the step instead.
    if (!HasQuiz()) QelAchievementsManager::RegisterStepSeen(GetID(), "");
    OnLessonStepShown()(GetID());
}

void QelMCStep::Hide() {
    const auto content = myContent;
    for (const auto& each : content) {
        if (each) each->Get<IQelModularContent>()->Hide();
    }
}

void QelMCStep::Prepare3DModelsForShowing() { LessonScene::Get().ShowNewStep(Get3DContent()); }

// Leaves out set-ups that were destroyed since, so an empty result means there is nothing 3D to
// show; the layout then gives the panel the whole screen.
std::vector<IQelMCObjectSetup*> QelMCStep::Get3DContent() const {
    std::vector<IQelMCObjectSetup*> setups;
    for (const auto& setup : my3DContent) {
        if (setup) setups.push_back(setup);
    }
    return setups;
}

IQelMCObjectSetup* QelMCStep::Get3DObject(const std::string& id) const {
    const auto found = obj3DSetupsByID.find(id);
    return found == obj3DSetupsByID.end() ? nullptr : found->second.Get();
}

void QelMCStep::PrepareToShow(float perc) {
    if (myNavManager) myNavManager->PrepareToShow(perc);
}

void QelMCStep::PrepareToHide(float perc) {
    if (myNavManager) myNavManager->PrepareToHide(perc);
}

void QelMCStep::HideNavigationButtons() {
    if (myNavManager) myNavManager->HideNavigationButtons(false);
}

// ---- the learner ----

void QelMCStep::UserRequestedNext() {
    if (myLesson) myLesson->NextStep();
}

void QelMCStep::UserRequestedPrev() {
    if (myLesson) myLesson->PreviousStep();
}

void QelMCStep::UserRequestedDone() {
    if (myLesson) myLesson->AskAtTheEnd();
}

// Gives -1, and a total of 0, while the step belongs to no lesson.
int QelMCStep::GetStepIndex(int& totalStepsInLesson) const {
    totalStepsInLesson = myLesson ? myLesson->GetStepCount() : 0;
    return myLesson ? myLesson->GetStepIndex(this) : -1;
}

bool QelMCStep::IsLastStep() const {
    int count = 0;
    return GetStepIndex(count) + 1 == count;
}

void QelMCStep::QuizAnswered(const std::string& id, bool wasCorrect) {
    // A wrong answer changes nothing, and a repeated right one isn't counted again. With two
    // quizzes, answering the first correctly twice leaves the count at 1, and the step isn't
    // registered until the second is right.
    if (!wasCorrect || std::ranges::find(correctlyAnsweredQuizzes, id) != correctlyAnsweredQuizzes.end()) return;
    correctlyAnsweredQuizzes.push_back(id);
    if (correctlyAnsweredQuizzes.size() == myQuizzes.size()) QelAchievementsManager::RegisterStepSeen(GetID(), "");
}

// Climbs from holder to holder, beginning with the element itself, so a step gives itself. It ends
// with none where an element has no holder or the holder is no element.
QelMCStep* StepOf(IQelModularContent* element) {
    while (element) {
        if (auto* step = element->GetGO()->Get<QelMCStep>()) return step;
        IQelMCDisplay* above = element->GetHolder();
        element = above ? above->GetGO()->Get<IQelModularContent>() : nullptr;
    }
    return nullptr;
}
