#pragma once
#include <map>

#include "engine/ui/canvas.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "scene_lessons/interface/exams/exam.h"
#include "scene_lessons/interface/exams/quiz_show_controls.h"

// An exam as a game against the clock: a wrong answer ends it, enough right ones win it, and a few helps are there.
class ExamGameShowHandler : public Component {
public:
    std::shared_ptr<Exam> myExam;
    Ref<ExamGameChoicePicker> choicePicker;
    std::vector<Ref<SceneObject>> scoreShowerGOs;  // the one whose place is the score is seen

    Ref<TextGraphic> questionText;
    Ref<Image> questionImage;
    Ref<LayoutElement> questionImageElement;
    Ref<ScrollView> questionHolderScroll;
    Ref<RectTransform> questionHolderRect;

    std::vector<Ref<TextGraphic>> optionsTexts;
    std::vector<Ref<SceneObject>> optionsTextHolders;
    std::vector<Ref<Image>> optionsImages;
    Ref<SceneObject> optionsGrid;  // in place of the texts where the alternatives are pictures
    std::vector<std::string> alternativeKeys{"A", "B", "C", "D", "E"};
    std::map<std::string, Question::Alternative> alternativesByKey;

    Ref<SceneObject> voteResultPopup;
    std::vector<Ref<Slider>> alternativeVoteSliders;
    std::vector<float> alternativeVoteValues;
    Ref<SceneObject> wheelResultPopup;
    Ref<RectTransform> wheel;
    std::string numberFeedback = "Vamos eliminar X alternativas!";  // where the translations have nothing to say
    Ref<TextGraphic> wheelFeedback;

    std::vector<Ref<CanvasGroup>> tweeners;  // fade with the question
    std::vector<Ref<SpecialGameButton>> specialButtons;
    std::vector<Ref<SceneObject>> interactablesToShutOffOnTween;
    float fadeTime = 0.5f;

    Ref<SceneObject> victoryPopup, failurePopup, timeOverPopup;
    int showingQuestion = 0, score = 0;
    std::string examName = "exam1";  // in data/Exams
    int sizeInQuestions = 7;         // right answers that win
    int jumpsAvailable = 2;          // questions drawn beyond that, to be skipped
    bool keyForNextQuestion = false;  // for those who try an exam out: N shows the next question

    void UserPickedAnAlternative(const std::string& alternative);
    void TimeEndedOnQuestion() { End(timeOverPopup); }
    void ShowNextQuestion();
    Routine SetUpQuestion(std::shared_ptr<Question> q);
    void EndExam();

    void UseSkipTool() { ShowNextQuestion(); }
    void UseTimeTool();
    void UseVoteTool();
    void UseWheelTool();
    Routine FillVoteValues();
    Routine RotateTheWheel();
    int GetWheelNumber() const;  // of wrong alternatives that go

    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override { ShowScene(); }

private:
    void HideScene();
    void ShowScene();
    void End(SceneObject* popup);
    void ShowScore();
    void ChangeQuestion();
    void AllowUse(bool allowed);
    Routine Fade(bool in);
    void ShowQuestion(const Question& question);
    void ShowPicture(const std::string& name);
    void ShowAlternatives(const std::vector<Question::Alternative>& alternatives);
    std::vector<std::string> KeysWithoutAlternative() const;
    void CloseHelps();
    void DropWrongAlternatives(int count);

    bool hasEnded = false;
    RoutineHandle changing, helping;
    Ref<Camera> covered;  // sees nothing meanwhile
    unsigned coveredLayers = 0;
};
