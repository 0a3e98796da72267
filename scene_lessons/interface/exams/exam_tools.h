#pragma once
#include "engine/core/component.h"
#include "engine/data/resources.h"
#include "scene_lessons/interface/exams/exam_bank.h"

// For scenes that look one up by name; exams need none.
class ExamManager : public Component {
public:
    static ExamManager* Instance();  // one for each scene, made on first use
    void Initialize() {}

private:
    static Ref<ExamManager> instance;
};

// Reads a bank, so that the log tells its faults.
class ExamTest : public Component {
public:
    std::string testExamName;  // "Exams/Heart"
    ExamBank exam;

    void OnStart() override { exam.Load(testExamName); }
};

// ---- for authors: what these write goes to the log, to be copied from there ----

// Makes questions of a bank out of an older quiz.
class ConvertQuizToExam : public Component {
public:
    std::shared_ptr<TextAsset> xmlText;        // the older quiz
    std::shared_ptr<TextAsset> questionSkel;   // a question "QX" with the alternatives "QXA" to "QXE", right="" and an empty Tag
    std::string messagePrefix, messageSulfix;  // around the text of the message "QX"
    std::string tagOfQuestions = "part1";
    int skip = 1;  // the first question's number

    void DoIt();

private:
    std::string QuestionOf(XmlElement old) const;
    std::string MessagesOf(XmlElement old, const std::string& name) const;
    std::string MessageOf(XmlElement text, const std::string& id) const;
};

// Makes messages out of lines that begin with an id.
class ReadTxtAndCreateMessages : public Component {
public:
    std::shared_ptr<TextAsset> rawText;

    void OnStart() override { StartRoutine(WriteMessages()); }

private:
    Routine WriteMessages();
};
