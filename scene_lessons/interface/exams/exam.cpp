/*
 * Draws the questions of one round and keeps what is marked in them. The constructor narrows the
 * bank's questions by tag, then by number, shuffles what is left if asked to, and gives each an
 * empty response. MarkAlternative changes these responses and PrintExam writes them to the log.
 */
#include "scene_lessons/interface/exams/exam.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/math/random.h"
#include "foundation/text/language_manager.h"

// The bank must not be null. Its questions are read through the member, as the argument has been
// moved from by then, which needs bank to be declared before questions. The list is a copy, so
// erasing from it leaves the bank whole.
Exam::Exam(std::shared_ptr<ExamBank> from, int questionCount, bool randomOrder, bool randomAlternativeOrder, const std::string& requiredTag)
    : bank(std::move(from)), questions(bank->questions) {
    if (!requiredTag.empty()) {
        std::erase_if(questions, [&](const auto& question) { return !std::ranges::count(question->tags, requiredTag); });
    }
    while (int(questions.size()) > std::max(questionCount, 0)) questions.erase(questions.begin() + RandomInt(0, int(questions.size())));
    if (randomOrder) Shuffle(questions);
    for (const auto& question : questions) {
        if (randomOrder && randomAlternativeOrder) Shuffle(question->alternatives);
        // Makes the empty response that PrintExam's at() relies on.
        responses[question];
    }
}

std::string Exam::GetText(const std::string& id) const {
    return LanguageManager::GetMessage(ReplaceAll(bank->fileName, "Exams/", ""), id, "Exams");
}

void Exam::MarkAlternative(const std::shared_ptr<Question>& question, const Question::Alternative& alternative, bool value, bool onlyOneTrue) {
    auto& marked = responses[question].markedTrue;
    if (value && onlyOneTrue) marked.clear();
    // Erasing first keeps a repeated mark from being listed twice. Alternatives are compared by
    // value, not by address.
    std::erase(marked, alternative);
    if (value) marked.push_back(alternative);
}

void Exam::PrintExam() const {
    LogInfo("Exam ", bank->id, " by ", bank->author.value_or(""), ":");
    for (const auto& question : questions) {
        LogInfo("*********************    ", GetText(question->id), "     *********************");
        const auto& marked = responses.at(question).markedTrue;
        int number = 0;
        for (const Question::Alternative& alternative : question->alternatives) {
            LogInfo(++number, ") ", GetText(alternative.id), "(", std::ranges::count(marked, alternative) ? "x" : " ", ")", alternative.correct ? "*" : "");
        }
    }
}
