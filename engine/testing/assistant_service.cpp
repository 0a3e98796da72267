/*
 * Answers the assistants' calls from a folder and from threads kept in memory. Answer picks a
 * handler by path, and AboutThreads picks one by the form's action. Ask stores a question and its
 * finished answer together, but State holds the answer back for a while before it joins the
 * messages that MessagesAfter sends. Links in a text become file IDs in Annotations, and SendFile
 * turns such an ID back into a path.
 */
#include "engine/testing/assistant_service.h"

#include <algorithm>
#include <chrono>

#include "engine/content/cipher.h"
#include "engine/core/text.h"
#include "engine/platform/files.h"

// Annotations builds file IDs from kFileId and SendFile takes them apart, so both must keep to the
// form "file-ASSISTANT-NAME".
static constexpr std::string_view kFilePath = "sandbox:/mnt/data/", kFileId = "file-";

static HttpAnswer Send(const Json& answer) { return {.body = answer.Write(), .type = "application/json"}; }
static HttpAnswer Refuse(int status, std::string why) { return {.status = status, .body = std::move(why)}; }

std::optional<HttpAnswer> AssistantService::Answer(const HttpQuestion& question) {
    const std::string& path = question.path;
    const bool isAssistants = path == "/assistant-handler", isThreads = path == "/threads-handler", isFile = path == "/file-handler";
    if (!isAssistants && !isThreads && !isFile && path != "/file-upload-handler") return {};
    constexpr std::string_view kBearer = "Bearer ";
    const std::string token = question.Header("Authorization");
    if (!token.starts_with(kBearer) || token.size() == kBearer.size()) return Refuse(401, "Only for those who are signed in.");
    if (isAssistants) return ListAssistants();
    // The person is what stands before the token's first dot: "Bearer ab12.xyz" has its dot at 11,
    // and 11 - 7 leaves the 4 letters "ab12". Without a dot the count is huge and the whole rest
    // is taken. A renewed token that begins alike therefore finds the same threads.
    if (isThreads) return AboutThreads(question, token.substr(kBearer.size(), token.find('.') - kBearer.size()));
    if (isFile) return SendFile(question.FormField("fileId"));
    // Only the upload path is left here. It gets its confirmation, but nothing is stored.
    return HttpAnswer{.body = "[Success]"};
}

HttpAnswer AssistantService::ListAssistants() const {
    Json list = Json::Array();
    for (const std::string& id : ListFolders(folder_)) {
        // The folder's name is the assistant's ID, and Create looks for a folder of that name.
        Json assistant = Json::Object({{"id", id}, {"organizationId", "trial"}});
        const Json about = Json::Parse(ReadText(Concat(folder_, "/", id, "/assistant.json")).value_or(""));
        for (const auto& [name, value] : about.Members()) assistant.Set(name, value);
        list.Add(assistant);
    }
    return Send(list);
}

HttpAnswer AssistantService::SendFile(const std::string& id) const {
    for (const std::string& assistant : ListFolders(folder_)) {
        // Names may have dashes themselves, so the ID can't simply be cut at one:
        // "file-math-2-a.png" may be "2-a.png" of "math" or "a.png" of "math-2". Each assistant is
        // tried until a file is found.
        const std::string start = Concat(kFileId, assistant, "-"), files = Concat(folder_, "/", assistant, "/files");
        const auto path = id.starts_with(start) ? PathInside(files, id.substr(start.size())) : std::nullopt;
        if (path && FileExists(*path)) return {.file = *path, .type = "application/octet-stream"};
    }
    return Refuse(404, "There is no such file.");
}

// ---- threads ----

Json AssistantService::About(const Thread& thread) {
    // A thread counts as locked while an answer waits in it, which is also when Ask refuses
    // another question.
    return Json::Object({{"threadId", thread.id}, {"assistantId", thread.assistant}, {"userId", thread.person}, {"locked", !thread.answer.empty()}});
}

HttpAnswer AssistantService::AboutThreads(const HttpQuestion& question, const std::string& person) {
    const std::string action = question.FormField("action"), id = question.FormField("threadId");
    if (action == "create") return Create(question, person);
    if (action == "listThreads") {
        Json list = Json::Array();
        for (const Thread& thread : threads_) {
            if (thread.person == person) list.Add(About(thread));
        }
        return Send(list);
    }
    // Creating and listing come before this, as they need no existing thread. Someone else's
    // thread gives the same 404 as an unknown one.
    const auto thread = std::ranges::find_if(threads_, [&](const Thread& each) { return each.id == id && each.person == person; });
    if (thread == threads_.end()) return Refuse(404, "There is no such thread.");
    if (action == "getThreadMessages") return MessagesAfter(*thread, question.FormField("messageId"));
    if (action == "getThreadStatus") return State(*thread);
    if (action == "addMessage") return Ask(question, *thread, AnswerTo(thread->assistant, question.FormField("content")));
    if (action != "delete") return Refuse(400, "Nobody knows this action.");
    // Erasing invalidates the iterator, so nothing may use the thread after this.
    threads_.erase(thread);
    return {.body = "[Success]"};
}

HttpAnswer AssistantService::Create(const HttpQuestion& question, const std::string& person) {
    const std::string assistant = question.FormField("assistantId");
    // The ID becomes part of a path, so its form is checked before the disk is asked.
    if (!IsSinglePathComponent(assistant) || !FolderExists(folder_ + "/" + assistant)) return Refuse(404, "There is no such assistant.");
    threads_.push_back({.id = "thread-" + RandomGuid(), .assistant = assistant, .person = person});
    return Send(About(threads_.back()));
}

static int64_t Now() { return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count(); }

// Each file that the text links to, with the ID under which it can be fetched.
static Json Annotations(const std::string& text, const std::string& assistant) {
    Json found = Json::Array();
    for (size_t at = 0; (at = text.find(kFilePath, at)) != text.npos; ++at) {
        // A Markdown link ends at the bracket; without one the rest of the text is taken. For the
        // assistant "math", "(sandbox:/mnt/data/a.csv)" gives the ID "file-math-a.csv".
        const std::string path = text.substr(at, text.find(')', at) - at);
        const std::string id = Concat(kFileId, assistant, "-", path.substr(kFilePath.size()));
        found.Add(Json::Object({{"type", "file_path"}, {"text", path}, {"file_path", Json::Object({{"file_id", id}})}}));
    }
    return found;
}

static Json Content(const std::string& text, const std::string& assistant) {
    const Json value = Json::Object({{"annotations", Annotations(text, assistant)}, {"value", text}});
    return Json::Array({Json::Object({{"text", value}, {"type", "text"}})});
}

HttpAnswer AssistantService::MessagesAfter(const Thread& thread, const std::string& id) {
    const auto known = std::ranges::find(thread.messages, id, &Message::id);
    Json list = Json::Array();
    // An unknown ID gives the whole thread from its first message, and the ID of the last message
    // gives an empty list.
    for (auto message = known == thread.messages.end() ? thread.messages.begin() : known + 1; message != thread.messages.end(); ++message) {
        list.Add(Json::Object({{"createdAt", message->time}, {"role", message->role}, {"messageId", message->id},
                               {"content", Content(message->text, thread.assistant)}, {"file_ids", Json::Array()}}));
    }
    return Send(list);
}

HttpAnswer AssistantService::Ask(const HttpQuestion& question, Thread& thread, std::string answer) {
    // A text in thread.answer is the only sign that a question is open, so there can be one at a
    // time.
    if (!thread.answer.empty()) return Refuse(409, "The former question isn't answered yet.");
    const Message message{"message-" + RandomGuid(), question.FormField("role"), question.FormField("content"), Now()};
    thread.messages.push_back(message);
    thread.answer = std::move(answer);
    // The count starts anew with each question; otherwise the next answer would be ready at the
    // first call for the state.
    thread.askedFor = 0;
    // Members are named differently here than in MessagesAfter: "created_at" and "id" against
    // "createdAt" and "messageId".
    return Send(Json::Object({{"created_at", message.time}, {"role", message.role}, {"id", message.id}, {"content", Content(message.text, "")}}));
}

HttpAnswer AssistantService::State(Thread& thread) {
    constexpr int kPatience = 2;
    // The first call raises the count to 1, which is below 2, and reports "running"; the second
    // reaches 2 and goes on. Calls without an open question don't count.
    if (!thread.answer.empty() && ++thread.askedFor < kPatience) return Send(Json::Object({{"status", "running"}}));
    // The exchange moves the answer into the message and empties the field in one step, which
    // unlocks the thread. The message bears the time of its delivery, not that of the question.
    if (!thread.answer.empty()) thread.messages.push_back({"message-" + RandomGuid(), "assistant", std::exchange(thread.answer, ""), Now()});
    return Send(Json::Object({{"status", "ready"}}));
}

std::string AssistantService::AnswerTo(const std::string& assistant, const std::string& question) const {
    // Only the question is put into lower case, so the words in the answer files must be written
    // in lower case to be found.
    const std::string folder = Concat(folder_, "/", assistant, "/answers/"), asked = ToLowerAscii(question);
    std::string other = "I have no answer to that.";
    for (const std::string& name : ListFiles(folder)) {
        const std::string text = ReadText(folder + name).value_or("");
        const size_t line = std::min(text.find('\n'), text.size());
        // For "sun, star\nHot." the line ends at 9 and the answer starts at 10. A file without a
        // line break has no answer, and the limit keeps substr from starting beyond the end, where
        // it would throw.
        std::string answer = text.substr(std::min(line + 1, text.size()));
        // Kept rather than returned, since a later file may still match. It must also come before
        // the search below, where a blank word would be found in any question.
        if (name == "other.txt") {
            other = std::move(answer);
            continue;
        }
        // Looks for a piece of text, not a whole word: "art" is found in "start" too. The first
        // file that matches wins.
        const auto isAsked = [&](std::string_view word) { return asked.find(Trim(word)) != asked.npos; };
        if (std::ranges::any_of(Split(std::string_view(text).substr(0, line), ','), isAsked)) return answer;
    }
    return other;
}
