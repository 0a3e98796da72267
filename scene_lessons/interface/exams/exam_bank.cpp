/*
 * Turns the XML of an exam into questions in memory. Load finds and parses the resource, checks
 * its root and passes each question that has an alternative to Question::ReadNode, which gathers
 * the parts through the small readers above it. Numbers that are missing or unreadable keep the
 * defaults of the classes, while faults of the file go to the log.
 */
#include "scene_lessons/interface/exams/exam_bank.h"

#include "foundation/core/package_resources.h"

// ---- a question ----

// Authors write "True" and "no", too; whatever else stands there was meant to mark the alternative.
static bool IsMarkedRight(std::string_view text) {
    // Without this, an empty text would differ from "no" below and could count as right.
    if (text.empty()) return false;
    return ParseTruth(text).value_or(ToLowerAscii(Trim(text)) != "no");
}

// Keeps a missing attribute (no value) apart from an empty one (an empty string).
static std::optional<std::string> AttributeOf(XmlElement node, const char* name) {
    if (!node.Has(name)) return std::nullopt;
    return std::string(node.Attribute(name));
}

static std::vector<std::string> TextsOf(XmlElement list, const char* name) {
    std::vector<std::string> texts;
    for (XmlElement child : list.Children(name)) texts.push_back(child.Text());
    return texts;
}

Question::Alternative Question::Alternative::ReadNode(XmlElement node) {
    // Lends its default weights, 1 and 0, so that weightWrong="x" gives 0.
    const Alternative unset;
    return {node.Text(), ParseNumber(node.Attribute(weightRId)).value_or(unset.pesoCorreto),
            ParseNumber(node.Attribute(weightWId)).value_or(unset.pesoErrado), IsMarkedRight(node.Attribute(rightID))};
}

Question::Answer Question::Answer::ReadNode(XmlElement node) {
    // The values go in by position, so their order must be that of the members: correta, then
    // tipo. Both have the same type, and the compiler would accept them swapped.
    return {node.Text(), AttributeOf(node, corretoId), AttributeOf(node, tipoId)};
}

std::shared_ptr<Question> Question::ReadNode(XmlElement node) {
    auto question = std::make_shared<Question>();
    // An element that is there but empty makes the id empty; "0" remains only where the element is
    // missing.
    if (XmlElement child = node.Child(idId)) question->id = child.Text();
    if (XmlElement child = node.Child(refId)) question->reference = child.Text();
    // Here an empty element counts as a missing one and leaves "default".
    if (const std::string text = node.Child(styleId).Text(); !text.empty()) question->style = text;
    question->tags = TextsOf(node.Child(tagsId), tagId);

    const XmlElement alternatives = node.Child(alternativesId);
    // Each limit falls back by itself: minNRep="2" with maxNRep="many" gives 2 and 1.
    question->minNResp = ParseInt(alternatives.Attribute(minNId)).value_or(question->minNResp);
    question->maxNResp = ParseInt(alternatives.Attribute(maxNId)).value_or(question->maxNResp);
    for (XmlElement child : alternatives.Children(alternativeId)) question->alternatives.push_back(Alternative::ReadNode(child));
    for (XmlElement child : node.Child(answersId).Children(answerId)) question->answers.push_back(Answer::ReadNode(child));
    question->recap = TextsOf(node.Child(recapId), stepId);
    question->hints = TextsOf(node.Child(hintsId), stepId);
    return question;
}

// ---- the bank ----

void ExamBank::Load(const std::string& name) {
    fileName = name;
    const auto file = ZorResources::Load<TextAsset>(name);
    if (!file) return LogError("File not found");
    const XmlDocument document = XmlDocument::Parse(file->text);
    const XmlElement exam = document.Root();
    if (!exam) return LogError("ExamBank: ", name, ", line ", document.ErrorLine(), ": ", document.Error());
    if (exam.Name() != root) return LogError("ExamBank: ", name, " holds <", exam.Name(), "> instead of <", root, ">");

    id = exam.Child(titleId).Text();
    if (XmlElement child = exam.Child(authorId)) author = child.Text();
    for (XmlElement child : exam.Child(questionsId).Children(questionId)) {
        // A question without the list fails here as well as one with an empty list, because a
        // missing element can be asked for children and has none.
        if (child.Child(Question::alternativesId).Child(Question::alternativeId)) {
            questions.push_back(Question::ReadNode(child));
        } else {
            LogError("ExamBank: ", name, ", line ", document.LineOf(child), ": a question without alternatives is left out");
        }
    }
}
