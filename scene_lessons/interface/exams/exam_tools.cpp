/*
 * Helps authors make exam XML and messages, which are put together as text and written to the log.
 * An older quiz is turned question by question: a skeleton is filled in, its placeholder QX
 * becomes the question's name, and the matching messages follow. Plain lines become messages by a
 * shorter way, with the first word as the id. ExamManager is also found or made here.
 */
#include "scene_lessons/interface/exams/exam_tools.h"

#include "scene_lessons/interface/chrome/interface_parts.h"

REGISTER_COMPONENT(ExamManager, METHOD(Initialize));
REGISTER_COMPONENT(ExamTest, FIELD(testExamName));
REGISTER_COMPONENT(ConvertQuizToExam, FIELD(xmlText), FIELD(questionSkel), FIELD(messagePrefix), FIELD(messageSulfix), FIELD(tagOfQuestions),
                   FIELD(skip), METHOD(DoIt));
REGISTER_COMPONENT(ReadTxtAndCreateMessages, FIELD(rawText));

Ref<ExamManager> ExamManager::instance;

ExamManager* ExamManager::Instance() { return PartOfInterface(instance, "ExamManager"); }

// ---- from an older quiz ----

static constexpr std::string_view kLetters = "ABCDE";

// Text is escaped again because it is pasted into XML: a parsed "<" goes back to "&lt;".
static std::string TrimmedText(XmlElement element) { return EscapeXml(Trim(element.Text())); }

// Marks the alternative of that id in the XML of a question.
static void MarkRight(std::string& question, const std::string& alternative) {
    // The brackets on both sides make the id match as a whole text. From there the search goes
    // back to the start of the tag and forward to its empty attribute.
    const size_t id = question.find(">" + alternative + "<");
    const size_t tag = id == question.npos ? id : question.rfind('<', id);
    const size_t mark = tag == question.npos ? tag : question.find("right=\"\"", tag);
    // The attribute must lie before the id, or it would belong to a later alternative. A failed
    // search gives npos, the largest value, which never passes this test.
    if (mark < id) question.insert(mark + std::string_view("right=\"").size(), "true");
}

std::string ConvertQuizToExam::QuestionOf(XmlElement old) const {
    std::string question = questionSkel->text;
    const std::string right(Trim(old.Child("rightAnswer").Text()));
    // Only a single digit from 0 to 4 marks an alternative, as there are five letters: "1" marks
    // QXB. With other texts the question is left without a mark.
    if (right.size() == 1 && right[0] >= '0' && right[0] < '5') MarkRight(question, Concat("QX", kLetters[right[0] - '0']));
    const std::string tag = Concat("<Tag>", EscapeXml(tagOfQuestions), "</Tag>");
    for (const char* empty : {"<Tag></Tag>", "<Tag/>", "<Tag />"}) question = ReplaceAll(std::move(question), empty, tag);
    return question + "\n";
}

std::string ConvertQuizToExam::MessageOf(XmlElement text, const std::string& id) const {
    // The placeholder is replaced in the prefix only; the text and the suffix stay as written.
    return ReplaceAll(messagePrefix, "QX", id) + TrimmedText(text) + messageSulfix;
}

std::string ConvertQuizToExam::MessagesOf(XmlElement old, const std::string& name) const {
    std::string messages = MessageOf(old.Child("questionText"), name);
    const auto answers = old.Child("answers").Children("string");
    // Answers after the fifth have no letter and get no message.
    for (size_t i = 0; i < std::min(answers.size(), kLetters.size()); ++i) messages += MessageOf(answers[i], name + kLetters[i]);
    return messages;
}

void ConvertQuizToExam::DoIt() {
    if (!xmlText || !questionSkel) return LogError("ConvertQuizToExam: it needs the older quiz and a question to fill");
    const XmlDocument document = XmlDocument::Parse(xmlText->text);
    if (!document.Root()) return LogError("ConvertQuizToExam: line ", document.ErrorLine(), ": ", document.Error());
    std::string all;
    int number = skip;
    for (XmlElement old : document.Root().All("Question")) {
        const std::string name = Concat("Q", number++);
        // The placeholder goes last, since MarkRight looks for ids such as QXB. One replacement
        // then turns QX into Q7 and QXB into Q7B. The messages already have their names and are
        // added afterwards, so a "QX" in their texts is kept.
        all += ReplaceAll(QuestionOf(old), "QX", name) + MessagesOf(old, name);
    }
    LogInfo(all);
}

// ---- from lines ----

static std::string MessageFrom(std::string_view line) {
    // Without a blank the whole line is the id and the text is empty.
    const size_t blank = line.find(' ');
    const std::string id(line.substr(0, blank));
    const std::string text(blank == line.npos ? "" : line.substr(blank + 1));
    return Concat("<message id=\"", EscapeXml(id), "\"><language type=\"PT\">", EscapeXml(ReplaceAll(text, "[IMG]", Concat("[IMG:", id, "]"))),
                  "</language></message>\n");
}

Routine ReadTxtAndCreateMessages::WriteMessages() {
    std::string messages;
    for (std::string_view line : Split(rawText ? std::string_view(rawText->text) : "", '\n')) {
        // Trimming also takes off the carriage return of files with Windows line ends.
        if (line = Trim(line); !line.empty()) messages += MessageFrom(line);
    }
    co_await NextFrame();
    LogInfo(messages);
}
