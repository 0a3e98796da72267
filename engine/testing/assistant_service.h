#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/json.h"
#include "engine/testing/http_server.h"

// Stands in for the service of the assistants that learners ask. It keeps each person's threads in memory; an answer is
// ready at the second question for its thread's state. What there is to say comes from a folder:
//
//   ID/assistant.json     an assistant: assistantName, description, instructions
//   ID/answers/NAME.txt   words that a question may have, one of them is enough; then, from the second line on, the answer
//                         in Markdown. In "other.txt" the first line stays empty: for all other questions
//   ID/files/NAME         what an answer links to as "sandbox:/mnt/data/NAME"
class AssistantService {
public:
    explicit AssistantService(std::string folder) : folder_(std::move(folder)) {}

    // None for a question that isn't meant for it.
    std::optional<HttpAnswer> Answer(const HttpQuestion& question);

private:
    struct Message {
        std::string id, role, text;
        int64_t time = 0;
    };
    struct Thread {
        std::string id, assistant, person;
        std::vector<Message> messages;
        std::string answer;  // on its way
        int askedFor = 0;    // so often since then
    };

    HttpAnswer ListAssistants() const;
    HttpAnswer AboutThreads(const HttpQuestion& question, const std::string& person);
    HttpAnswer Create(const HttpQuestion& question, const std::string& person);
    HttpAnswer SendFile(const std::string& id) const;
    static HttpAnswer Ask(const HttpQuestion& question, Thread& thread, std::string answer);
    static HttpAnswer State(Thread& thread);
    static HttpAnswer MessagesAfter(const Thread& thread, const std::string& id);
    static Json About(const Thread& thread);
    std::string AnswerTo(const std::string& assistant, const std::string& question) const;

    const std::string folder_;
    std::vector<Thread> threads_;
};
