#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/json.h"

// What the service of the assistants speaks of, and what is kept of it on the device.
struct AssistantRecords {
    struct Assistant {
        std::string id, organizationId, instructions, assistantName, description;
    };
    struct FilePath {
        std::string file_id;
    };
    struct Annotation {
        std::string type, text;  // "file_path": a file that the assistant has made, and how the message names it
        FilePath file_path;

        bool IsFile() const { return type == "file_path"; }
    };
    struct Message {
        int64_t createdAt = 0;
        std::string role, messageId;
        std::vector<std::string> content;
        std::vector<Annotation> annotations;
        std::vector<std::string> file_ids;
    };
    struct Thread {
        std::string threadId, assistantId, name, userId;
        bool locked = false;  // the service is working on a reply
        std::vector<Message> messages;
    };

    static Json Write(const Assistant& assistant);
    static Json Write(const Thread& thread);
    static Assistant ReadAssistant(const Json& record);
    static Thread ReadThread(const Json& record);
    static Message ReadServiceMessage(const Json& record);  // from a list, or the reply to a sent one
};
