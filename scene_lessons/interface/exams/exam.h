#pragma once
#include <unordered_map>

#include "scene_lessons/interface/exams/exam_bank.h"

// Questions drawn from a bank for one round, and what the learner has marked.
class Exam {
public:
    struct Response {
        std::vector<Question::Alternative> markedTrue;
    };

    const std::shared_ptr<ExamBank> bank;
    std::vector<std::shared_ptr<Question>> questions;  // the bank's own: a shuffled one stays so
    std::unordered_map<std::shared_ptr<Question>, Response> responses;

    // Only questions with the tag, where one is asked for. Alternatives are shuffled with the questions or not at all.
    Exam(std::shared_ptr<ExamBank> bank, int questionCount, bool randomOrder, bool randomAlternativeOrder, const std::string& requiredTag);

    std::string GetText(const std::string& id) const;
    void MarkAlternative(const std::shared_ptr<Question>& question, const Question::Alternative& alternative, bool value, bool onlyOneTrue);
    void PrintExam() const;
};
