#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/xml.h"

// A question with its alternatives. All texts are ids of messages: Exam::GetText has the words.
class Question {
public:
    static constexpr const char *idId = "IdQuestion", *refId = "Reference", *styleId = "Style", *tagsId = "Tags", *tagId = "Tag",
                                *alternativesId = "Alternatives", *alternativeId = "Alternative", *minNId = "minNRep", *maxNId = "maxNRep",
                                *answersId = "Answers", *answerId = "Answer", *recapId = "Recap", *hintsId = "Hints", *stepId = "StepId";

    struct Alternative {
        static constexpr const char *weightRId = "weightRight", *weightWId = "weightWrong", *rightID = "right";

        std::string id = "0";
        float pesoCorreto = 1, pesoErrado = 0;
        bool correct = false;

        static Alternative ReadNode(XmlElement node);
        bool operator==(const Alternative&) const = default;
    };
    struct Answer {
        static constexpr const char *tipoId = "tipo", *corretoId = "correta";

        std::string id;
        std::optional<std::string> correta, tipo;

        static Answer ReadNode(XmlElement node);
    };

    std::string id = "0", reference, style = "default";
    std::vector<std::string> tags;
    int minNResp = 0, maxNResp = 1;
    std::vector<Alternative> alternatives;
    std::vector<Answer> answers;
    std::vector<std::string> recap;  // steps that teach the answer, the best one first
    std::vector<std::string> hints;

    static std::shared_ptr<Question> ReadNode(XmlElement node);
};

// The questions of a file in data/Exams, which has their texts, too.
class ExamBank {
public:
    static constexpr const char *root = "Exam", *titleId = "Title", *authorId = "Author", *questionsId = "Questions", *questionId = "Question";

    std::string id;  // of its title
    std::optional<std::string> author;
    std::string fileName;  // "Exams/Heart"
    std::vector<std::shared_ptr<Question>> questions;

    void Load(const std::string& fileName);
};
