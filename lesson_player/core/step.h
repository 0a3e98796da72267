#pragma once
#include <map>
#include <string>
#include <vector>

#include "lesson_player/core/content_element.h"

class QelMCLesson;
class QelMCStepNavigationManager;

// Places a step's content somewhere else than in the step itself: its layout does.
class IQelMCStepParentOverrideHandler {
public:
    virtual ~IQelMCStepParentOverrideHandler() = default;
    virtual void AddContentToDisplay(IQelModularContent* content) = 0;
};

Event<const std::string&>& OnLessonStepShown();  // with the step's id; scenes with set-ups of their own follow it

// One screen of a lesson: its layout, its content, the 3D objects it declares, and its quizzes.
class QelMCStep : public QelModularContent, public IQelMCDisplay {
public:
    SceneObject* GetGO() override { return object; }
    void Initialize(const TagProperties& properties) override;
    void SetHolder(IQelMCDisplay* newHolder) override;
    void AppendContent(const std::string& line) override;
    void AddContentToDisplay(IQelModularContent* content) override;
    void ClosedTag() override;
    void Show() override;
    void Hide() override;

    void Prepare3DModelsForShowing();
    std::vector<IQelMCObjectSetup*> Get3DContent() const;
    IQelMCObjectSetup* Get3DObject(const std::string& id) const;

    void PrepareToShow(float perc);
    void PrepareToHide(float perc);
    void HideNavigationButtons();
    void AddQuiz(IQelMCQuiz* quiz);
    void OverrideContentHolder(IQelMCStepParentOverrideHandler* newContentHolder) { overridenContentHolder = newContentHolder; }

    void UserRequestedNext();
    void UserRequestedPrev();
    void UserRequestedDone();

    const std::string& GetID() const { return objProperties.Get("id"); }
    int GetStepIndex(int& totalStepsInLesson) const;
    bool IsLastStep() const;
    QelMCLesson* GetLesson() const { return myLesson; }
    bool HasQuiz() const { return !myQuizzes.empty(); }

private:
    void MakeLayout();
    void QuizAnswered(const std::string& id, bool wasCorrect);

    Ref<QelMCLesson> myLesson;
    Ref<QelMCStepNavigationManager> myNavManager;
    Ref<IQelMCStepParentOverrideHandler> overridenContentHolder;
    std::vector<Ref<SceneObject>> myContent;
    std::vector<Ref<IQelMCObjectSetup>> my3DContent;
    std::map<std::string, Ref<IQelMCObjectSetup>> obj3DSetupsByID;
    std::vector<Ref<IQelMCQuiz>> myQuizzes;
    std::vector<std::string> correctlyAnsweredQuizzes;
};
