#pragma once
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "accounts/assistant/assistant_records.h"
#include "engine/core/component.h"
#include "engine/web/request.h"

class AIAssistantChatGUIHandler;

// The learner's chats with the assistants: what their service holds, kept on the device for the next visit. The screen
// beside it shows them. All calls go to the one manager that there is.
class AIAssistantManager : public Component, public AssistantRecords {
public:
    static Ref<AIAssistantManager> instance;
    static std::string aiMainFolder;
    static bool autoRefreshAssistantsAndThreads;  // at each visit, not only while nothing is known
    static bool refreshingLogin;

    std::string assistantHandlerURL, threadHandlerURL, fileHandlerURL, fileUploadHandlerURL;  // "": by the settings
    std::string orgID = "some-organization-id";
    std::string filePath;               // for the upload
    bool selectsFirstAssistant = false;  // where none is selected

    // ---- what the learner does ----
    static void SelectAssistant(std::string id);
    static void SelectThread(std::string id);
    static void CreateNewThread();
    static void DeleteThreadRequested(std::string id);
    static void UserSubmittedPrompt(std::string prompt);  // without a thread it begins one
    static void RefreshAIChatsOnline();
    static void OpenFile(const Annotation& file);

    // ---- what there is ----
    static const std::string& GetSelectedAssistant() { return instance->selectedAssistant; }
    static const std::string& GetSelectedThread() { return instance->selectedThread; }
    static std::string GetAssistantName(const std::string& id);
    static std::optional<std::string> GetAssistantIDForThread(const std::string& id);
    static const Thread* GetThreadByID(const std::string& id) { return instance->FindThread(id); }
    static std::string GetThreadTitle(const Thread& thread);  // its first question
    static const std::string* GetPromptOnItsWay();             // of what is selected
    static std::string TakeUnsentPrompt();                     // one that didn't get through, once

    // ---- places on the device ----
    static std::string GetMainAIFolder();
    static std::string GetMainAIAssistantsFolder() { return GetMainAIFolder() + "/Assistants"; }
    static std::string GetMainAIThreadsFolder() { return GetMainAIFolder() + "/Threads"; }
    static std::string GetMainAIThreadFilesFolder(const std::string& fileID) { return Concat(GetMainAIFolder(), "/ThreadFiles/", fileID); }
    static std::string GetMainAIThreadFilePath(const std::string& threadID, const std::string& fileID, const std::string& fileName);
    static std::string GetThreadsFilePath() { return GetMainAIFolder() + "/CurrentThreadIDs.txt"; }

    static std::string GetMessageWithoutFilePathReference(const std::string& message, const std::string& filePath);

    void SaveAssistantsAndThreadsToDisk();
    void UploadFileToBucket();
    void OnCreate() override;
    void OnDestroy() override;

private:
    struct Reply {
        bool succeeded = false;
        std::string error;
        Bytes data;

        bool Check() const;  // tells the log of a failure
        Json Read() const { return Json::Parse(AsText(data)); }
    };
    using ReplyPtr = std::shared_ptr<Reply>;
    struct Prompt {
        enum State { OnItsWay, Failed, HandedBack } state = OnItsWay;
        std::string text;
        std::string after;  // the question before it
    };
    using Prompts = std::map<std::string, Prompt>;  // by the place where they were written

    // What was on its way when the screen was left. It goes on at the next visit.
    struct Unfinished {
        std::string person, thread;  // the one that was seen, if it waits for an answer
        Prompts prompts;
    };
    static Unfinished unfinished;

    // ---- selection and lists ----
    Thread* FindThread(const std::string& id);
    const Assistant* FindAssistant(const std::string& id) const;
    void ApplySelection();
    void AssembleGUIForAssistantsAndThreads();
    void LoadFromDisk();
    void GoOn();
    void LoginChanged();
    // Before there is a thread a question belongs to the assistant's blank page.
    static std::string BlankPage(const std::string& assistant) { return "/" + assistant; }
    std::string PromptPlace() const;
    void PromptFailed(const std::string& place);
    void ShowTrouble(const std::string& threadID, const char* term, Callback<> tryAgain);
    void ShowListTrouble();

    // ---- talking with the service ----
    Routine ForceRefreshLogin();
    Routine WaitForLogin();
    Routine Ask(ReplyPtr reply, std::string address, WebCall::Fields fields);
    Routine RefreshAssistantAndThreadsOnline();
    Routine RefreshAssistantListOnline();
    Routine RefreshThreadListOnline();
    Routine RefreshThreadMessagesOnline(std::string threadID, bool reselect);
    Routine CreateThreadOnline(std::string assistantID);
    Routine DeleteThreadOnline(std::string assistantID, std::string threadID);
    Routine BeginThreadWith(std::string assistantID, std::string place, std::string prompt);
    Routine AddMessage(std::string threadID, std::string role, std::string content, bool isAgain);
    Routine MonitorThread(std::string threadID);
    Routine DownloadFileFromServer(std::string fileID, std::string fileName);
    Routine UploadFileToBucked();
    void DeleteThread(const std::string& id);
    void GetFilesFromThread(const Thread& thread);

    std::vector<Assistant> assistantsByID;  // in the order in which the lists show them
    std::vector<Thread> threadsByID;
    std::set<std::string> threadsBeingMonitored, filesBeingDownloaded;
    Prompts prompts;
    std::string selectedAssistant, selectedThread;
    std::string createdThread;  // the last one; "" when that failed
    bool isCreating = false;
    bool hasListFailed = false;  // of the assistants, at the last refresh
    std::string person;  // whose threads these are
    Ref<AIAssistantChatGUIHandler> guiHandler;
};
