/*
 * Turns assistants, threads and messages into Json and back, without keeping any state. Write has
 * its counterparts in ReadAssistant and ReadThread, so a field name changed on one side must
 * change on the other. The helpers above them handle the nested lists, down to a message's
 * annotations. ReadServiceMessage stands apart: it takes messages in the service's shape, where
 * the texts lie deeper and some names differ, and brings them into the same Message.
 */
#include "accounts/assistant/assistant_records.h"

using Records = AssistantRecords;

template <class Item, class Make>
static Json List(const std::vector<Item>& items, Make make) {
    Json list = Json::Array();
    for (const Item& item : items) list.Add(make(item));
    return list;
}

static Json Texts(const std::vector<std::string>& texts) {
    return List(texts, [](const std::string& text) { return Json(text); });
}

static std::vector<std::string> ReadTexts(const Json& list) {
    std::vector<std::string> texts;
    for (const Json& text : list.Items()) texts.push_back(text.Text());
    return texts;
}

static Json WriteAnnotation(const Records::Annotation& annotation) {
    // The file id is nested here just as the service nests it, so ReadAnnotations can serve both
    // ReadMessage and ReadServiceMessage.
    const Json path = Json::Object({{"file_id", annotation.file_path.file_id}});
    return Json::Object({{"type", annotation.type}, {"text", annotation.text}, {"file_path", path}});
}

static void ReadAnnotations(const Json& list, std::vector<Records::Annotation>& annotations) {
    for (const Json& record : list.Items()) {
        annotations.push_back({record["type"].Text(), record["text"].Text(), {record["file_path"]["file_id"].Text()}});
    }
}

static Json WriteMessage(const Records::Message& message) {
    return Json::Object({{"createdAt", message.createdAt}, {"role", message.role}, {"messageId", message.messageId},
                         {"content", Texts(message.content)}, {"annotations", List(message.annotations, WriteAnnotation)}, {"file_ids", Texts(message.file_ids)}});
}

static Records::Message ReadMessage(const Json& record) {
    // The values are matched by position, so their order must follow the fields of Message. The
    // annotations start empty because ReadAnnotations appends to a list that exists already.
    Records::Message message{record["createdAt"].Int(),      record["role"].Text(), record["messageId"].Text(),
                             ReadTexts(record["content"]), {},                    ReadTexts(record["file_ids"])};
    ReadAnnotations(record["annotations"], message.annotations);
    return message;
}

Json Records::Write(const Assistant& assistant) {
    return Json::Object({{"id", assistant.id}, {"organizationId", assistant.organizationId}, {"instructions", assistant.instructions},
                         {"assistantName", assistant.assistantName}, {"description", assistant.description}});
}

Json Records::Write(const Thread& thread) {
    return Json::Object({{"threadId", thread.threadId}, {"assistantId", thread.assistantId}, {"name", thread.name}, {"userId", thread.userId},
                         {"locked", thread.locked}, {"messages", List(thread.messages, WriteMessage)}});
}

Records::Assistant Records::ReadAssistant(const Json& record) {
    return {record["id"].Text(), record["organizationId"].Text(), record["instructions"].Text(), record["assistantName"].Text(),
            record["description"].Text()};
}

Records::Thread Records::ReadThread(const Json& record) {
    Thread thread{record["threadId"].Text(), record["assistantId"].Text(), record["name"].Text(), record["userId"].Text(),
                  record["locked"].Truth(),  {}};
    for (const Json& message : record["messages"].Items()) thread.messages.push_back(ReadMessage(message));
    return thread;
}

Records::Message Records::ReadServiceMessage(const Json& record) {
    // The presence of "id" chooses both names together: {"id":"m1","created_at":5} and
    // {"messageId":"m1","createdAt":5} give the same messageId and createdAt.
    const bool isReply = record.Has("id");
    Message message{.createdAt = record[isReply ? "created_at" : "createdAt"].Int(),
                    .role = record["role"].Text(),
                    .messageId = record[isReply ? "id" : "messageId"].Text(),
                    .file_ids = ReadTexts(record["file_ids"])};
    // Each part becomes one text of the content, while the annotations of all parts run together
    // into one list; which part an annotation came from is not kept.
    for (const Json& part : record["content"].Items()) {
        message.content.push_back(part["text"]["value"].Text());
        ReadAnnotations(part["text"]["annotations"], message.annotations);
    }
    return message;
}
