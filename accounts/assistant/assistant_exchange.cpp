// What the manager of the assistants says to their service. What learners write, and the answers, never reach the log.
#include <algorithm>

#include "accounts/assistant/assistant_manager.h"
#include "accounts/assistant/chat_screen.h"
#include "accounts/sign_in/login_manager.h"

static constexpr int kSignsOfLife = 15;  // seconds without one; learners don't wait longer

// When Ask gives up before its first call, `succeeded` stays false and `error` stays empty. Check
// then returns false without a log line of its own, since WaitForLogin has already logged the
// cause.
bool AIAssistantManager::Reply::Check() const {
    if (!succeeded && !error.empty()) LogError("Error: ", error);
    return succeeded;
}

// ---- the token ----

Routine AIAssistantManager::ForceRefreshLogin() {
    constexpr float kLongest = 3;
    if (refreshingLogin) co_return;  // all wait for the same one
    // A routine that is stopped during its wait never gets to clear this flag, and WaitForLogin
    // would then wait on it for good. That is why OnCreate and LoginChanged reset it.
    refreshingLogin = true;
    if (!QelLoginManager::IsLoggedIn()) {
        LogError("Cannot get assistants and threads, needs login!");
    } else if (!QelLoginManager::IsTokenFresh()) {
        QelLoginManager::TryToRefreshToken();
        // Waits about three seconds of real time at most. The flag is cleared after a timeout as
        // well, so its fall says only that the try is over.
        const float start = RealTime();
        while (QelLoginManager::tryingLogin && RealTime() - start <= kLongest) co_await NextFrame();
    }
    refreshingLogin = false;
}

// Returning doesn't mean success, so callers test IsTokenFresh afterwards. When several routines
// wait together, the first one's refresh serves them all: the later ForceRefreshLogin calls return
// at once and their callers watch the shared flag.
Routine AIAssistantManager::WaitForLogin() {
    StartRoutine(ForceRefreshLogin());
    while (refreshingLogin) co_await NextFrame();
    if (!QelLoginManager::IsTokenFresh()) LogError("Cannot use API, needs fresh login!");
}

// A token that the service takes for expired is renewed once, whatever our clock says.
Routine AIAssistantManager::Ask(ReplyPtr reply, std::string address, WebCall::Fields fields) {
    constexpr int kNotSignedIn = 401;
    // The second pass is reached only after a 401. If that one is refused too, the loop ends and
    // the reply keeps the outcome of the second call.
    for (int attempt = 0; attempt < 2; ++attempt) {
        if (!QelLoginManager::IsTokenFresh()) co_await WaitForLogin();
        // On the first pass this leaves the reply untouched, with no error text, which is how
        // DownloadFileFromServer recognises that nothing was sent. On the second pass the reply
        // still holds the refused call.
        if (!QelLoginManager::IsTokenFresh()) co_return;
        const std::string token = QelLoginManager::GetLoginToken();
        WebCall call = WebCall::PostForm(address, fields).Header("Authorization", "Bearer " + token);
        call.stallLimit = kSignsOfLife;
        const WebRequest request(std::move(call));
        co_await request;
        reply->succeeded = request.Succeeded();
        reply->error = request.Error();
        reply->data = request.Data();
        if (request.Status() != kNotSignedIn) co_return;
        // Only the token that was refused is marked as expired. If another routine has put a new
        // one in place while this call was out, that one stays and the second attempt uses it.
        if (token == QelLoginManager::GetLoginToken()) QelLoginManager::lastTokenStartLife = -1;
    }
}

// ---- lists ----

Routine AIAssistantManager::RefreshAssistantAndThreadsOnline() {
    co_await WaitForLogin();
    if (!QelLoginManager::IsTokenFresh()) {
        ShowListTrouble();
        co_return;
    }
    StartRoutine(RefreshAssistantListOnline());
    StartRoutine(RefreshThreadListOnline());
}

Routine AIAssistantManager::RefreshAssistantListOnline() {
    const auto reply = std::make_shared<Reply>();
    const WebCall::Fields fields{{"action", "listAssistants"}, {"organizationId", orgID}};
    co_await Ask(reply, assistantHandlerURL, fields);
    const Json list = reply->Check() ? reply->Read() : Json();
    // Anything but an array counts as a failure and leaves the known assistants as they were. An
    // empty array is a valid answer and removes them all.
    hasListFailed = !list.IsArray();
    if (hasListFailed) {
        ShowListTrouble();
        co_return;
    }
    std::vector<Assistant> received;
    for (const Json& record : list.Items()) {
        if (Assistant assistant = ReadAssistant(record); !assistant.id.empty()) received.push_back(std::move(assistant));
    }
    // Assistants that are gone are erased first, then known ones are overwritten in place and new
    // ones appended, so the order stays steady. With A, B, C known and C, A, D received, the
    // result is A, C, D.
    std::erase_if(assistantsByID, [&](const Assistant& known) { return std::ranges::find(received, known.id, &Assistant::id) == received.end(); });
    for (Assistant& assistant : received) {
        const auto known = std::ranges::find(assistantsByID, assistant.id, &Assistant::id);
        (known == assistantsByID.end() ? assistantsByID.emplace_back() : *known) = std::move(assistant);
    }
    AssembleGUIForAssistantsAndThreads();
}

Routine AIAssistantManager::RefreshThreadListOnline() {
    std::set<std::string> before;  // one that is made while we wait can't be in the list
    for (const Thread& thread : threadsByID) before.insert(thread.threadId);
    const auto reply = std::make_shared<Reply>();
    const WebCall::Fields fields{{"action", "listThreads"}};
    co_await Ask(reply, threadHandlerURL, fields);
    if (const Json list = reply->Check() ? reply->Read() : Json(); list.IsArray()) {
        for (const Json& record : list.Items()) {
            Thread thread = ReadThread(record);
            if (thread.threadId.empty()) continue;
            // A thread that is new here starts without messages, so its request in
            // RefreshThreadMessagesOnline carries no messageId.
            thread.messages.clear();
            before.erase(thread.threadId);
            if (Thread* known = FindThread(thread.threadId)) {
                known->assistantId = thread.assistantId;
                // While MonitorThread watches a thread, the lock is left alone. A list put
                // together before the service took the question could otherwise unlock the thread
                // before its answer is in.
                if (!threadsBeingMonitored.contains(thread.threadId)) known->locked = thread.locked;
            } else {
                threadsByID.push_back(std::move(thread));
            }
        }
        // What is left in `before` was known when the request went out but is missing from the
        // answer. With T1 and T2 known, T3 made during the wait and only T1 in the list, T2 goes
        // and T3 stays.
        std::erase_if(threadsByID, [&](const Thread& thread) { return before.contains(thread.threadId); });
        AssembleGUIForAssistantsAndThreads();
    }
    // The ids are copied first because a started routine may change threadsByID, which would break
    // a loop over it. This part runs after a failed list too, for the threads already known.
    std::vector<std::string> ids;
    for (const Thread& thread : threadsByID) ids.push_back(thread.threadId);
    for (const std::string& id : ids) StartRoutine(RefreshThreadMessagesOnline(id, false));
    const Thread* shown = FindThread(selectedThread);
    if (shown && shown->locked) StartRoutine(MonitorThread(selectedThread));
}

// ---- messages ----

using Message = AssistantRecords::Message;

// The pointer leads into the thread's own message vector, so it must not be used after a message
// is added or the thread is moved or erased.
static const Message* FindLast(const AssistantRecords::Thread& thread, const std::function<bool(const Message&)>& isMeant) {
    const auto last = std::find_if(thread.messages.rbegin(), thread.messages.rend(), isMeant);
    return last == thread.messages.rend() ? nullptr : &*last;
}

// `reselect`: the service has finished its reply, which is to be shown.
Routine AIAssistantManager::RefreshThreadMessagesOnline(std::string threadID, bool reselect) {
    const Thread* known = FindThread(threadID);
    if (!known) {
        LogError("Cannot find the thread we are suppose to get messages from...");
        co_return;
    }
    WebCall::Fields fields{{"action", "getThreadMessages"}, {"threadId", threadID}};
    const auto isTalk = [](const Message& message) { return message.role == "user" || message.role == "assistant"; };
    // The last message of the learner or an assistant tells the service how far this thread is
    // known here. Messages with other roles are passed over.
    if (const Message* last = FindLast(*known, isTalk)) fields.emplace_back("messageId", last->messageId);
    const auto reply = std::make_shared<Reply>();
    co_await Ask(reply, threadHandlerURL, fields);

    // Looked up again because threadsByID may have changed during the wait. `known` may dangle by
    // now and must not be used from here on.
    Thread* thread = FindThread(threadID);
    if (!thread) co_return;
    const Json list = reply->Check() ? reply->Read() : Json();
    if (list.IsArray()) {
        LogInfo("Got the answer: ", list.Items().size(), " messages");
        bool hasNew = false;
        for (const Json& record : list.Items()) {
            Message message = ReadServiceMessage(record);
            const auto isSame = [&](const Message& known) { return known.messageId == message.messageId; };
            // A message without an id can't be compared with the known ones, so it is added each
            // time it comes.
            if (!message.messageId.empty() && FindLast(*thread, isSame)) continue;  // two refreshes at once bring it twice
            thread->messages.push_back(std::move(message));
            hasNew = true;
        }
        if (reselect) thread->locked = false;
        if ((reselect || hasNew) && selectedThread == threadID) {
            ApplySelection();
        } else if (hasNew && guiHandler) {
            guiHandler->ShowThreadTitles();
        }
    } else if (reselect) {
        // The thread stays locked on this path, so the SelectThread behind the try-again button
        // starts MonitorThread once more.
        ShowTrouble(threadID, "assistantNoAnswer", {this, [threadID] { SelectThread(threadID); }});
    }
    GetFilesFromThread(*thread);
}

Routine AIAssistantManager::AddMessage(std::string threadID, std::string role, std::string content, bool isAgain) {
    const auto isOurs = [role](const Message& message) { return message.role == role; };
    if (isAgain) co_await MonitorThread(threadID);  // the former try may have come through without our hearing of it
    const Thread* before = FindThread(threadID);
    const Message* last = before ? FindLast(*before, isOurs) : nullptr;
    const std::string lastID = last ? last->messageId : "";
    // The former try has arrived if the last message of this role has the same text and isn't the
    // one noted in `after`. Say `after` is m3: if m5 is now last with this text, nothing is sent
    // again; if m3 is still last, the question goes out, even where m3 has the same words.
    if (isAgain && last && lastID != prompts[threadID].after && last->content == std::vector{content}) {
        prompts.erase(threadID);
        if (selectedThread == threadID) ApplySelection();
        co_return;
    }
    // Noted before the request goes out, so that a retry, here or through GoOn at the next visit,
    // can tell this question from an earlier one with the same words.
    prompts[threadID].after = lastID;
    const auto reply = std::make_shared<Reply>();
    const WebCall::Fields fields{{"action", "addMessage"}, {"threadId", threadID}, {"role", role}, {"content", content}};
    co_await Ask(reply, threadHandlerURL, fields);
    Thread* thread = FindThread(threadID);
    if (!thread) co_return;
    Message message = ReadServiceMessage(reply->Check() ? reply->Read() : Json());
    // Locked even when the receipt is missing, because the service may have taken the question all
    // the same. The next selection of the thread then asks how far it is.
    thread->locked = true;
    if (message.messageId.empty()) {  // whatever that was, it is no receipt
        PromptFailed(threadID);
        co_return;
    }
    thread->messages.push_back(std::move(message));
    prompts.erase(threadID);
    if (selectedThread == threadID) ApplySelection();
    StartRoutine(MonitorThread(threadID));
}

Routine AIAssistantManager::MonitorThread(std::string threadID) {
    constexpr float kBudget = 60, kStep = 2;
    // One watch for each thread: whoever comes second returns at once, without waiting for the
    // first to finish.
    if (!threadsBeingMonitored.insert(threadID).second) co_return;
    bool isReady = false;
    // Asks at most 60 / 2 = 30 times, with two seconds before each. The time that the answers take
    // comes on top, and a failed request ends the watch early.
    for (float budget = kBudget; budget > 0 && !isReady; budget -= kStep) {
        co_await Seconds(kStep);
        const auto reply = std::make_shared<Reply>();
        const WebCall::Fields fields{{"action", "getThreadStatus"}, {"threadId", threadID}};
        co_await Ask(reply, threadHandlerURL, fields);
        if (!reply->succeeded) break;
        const std::string state = AsText(reply->data);
        isReady = state.find("status") != state.npos && state.find("ready") != state.npos;
    }
    // Released before the messages are fetched, so that a selection or a question during that
    // fetch can start a watch of its own.
    threadsBeingMonitored.erase(threadID);
    if (isReady) {
        co_await RefreshThreadMessagesOnline(threadID, true);
    } else {
        LogError("Could not finish monitoring run ", threadID);
        ShowTrouble(threadID, "assistantNoAnswer", {this, [threadID] { SelectThread(threadID); }});
    }
}

// ---- threads ----

Routine AIAssistantManager::CreateThreadOnline(std::string assistantID) {
    // BeginThreadWith learns the outcome from isCreating and createdThread: it waits for the flag
    // to fall and takes an empty id for a failure. After the flag falls there is no further wait
    // in this routine, so the id is settled before others look at it.
    isCreating = true;
    createdThread.clear();
    const auto reply = std::make_shared<Reply>();
    const WebCall::Fields fields{{"action", "create"}, {"organizationId", orgID}, {"assistantId", assistantID}};
    co_await Ask(reply, threadHandlerURL, fields);
    isCreating = false;
    Thread thread = ReadThread(reply->Check() ? reply->Read() : Json());
    if (thread.threadId.empty()) {
        const bool isShown = selectedAssistant == assistantID && !GetPromptOnItsWay();  // a question that waits for it tells its own fate
        if (isShown) ShowTrouble("", "assistantUnreachable", {this, &AIAssistantManager::CreateNewThread});
        co_return;
    }
    createdThread = thread.threadId;
    LogInfo("created thread on ", assistantID, ": ", createdThread);
    if (!FindThread(createdThread)) {  // a refresh may have brought it
        if (guiHandler) guiHandler->CreateNewThreadGUI(thread.threadId, thread.name, thread.name);
        threadsByID.push_back(std::move(thread));
    }
    if (selectedAssistant != assistantID || !selectedThread.empty()) co_return;  // the learner has gone elsewhere
    selectedThread = createdThread;
    ApplySelection();
}

Routine AIAssistantManager::BeginThreadWith(std::string assistantID, std::string place, std::string prompt) {
    if (assistantID.empty()) {  // nobody is known yet: the visit began without a connection
        co_await RefreshAssistantListOnline();
        assistantID = selectedAssistant;
        if (assistantID.empty()) {
            PromptFailed(place);
            co_return;
        }
        // The question was written on the page "/", as no assistant was known. If the refresh
        // selects a1, it moves to "/a1", where PromptPlace now looks. The exchange hands the old
        // place to erase and leaves the new one in `place`.
        prompts[BlankPage(assistantID)] = prompts[place];
        prompts.erase(std::exchange(place, BlankPage(assistantID)));
        ApplySelection();
    }
    const bool isComing = isCreating;  // the learner has just asked for a new one
    while (isCreating) co_await NextFrame();
    // A thread that was already being made takes this question, provided it belongs to the same
    // assistant. If its creation failed, createdThread is empty, no assistant is found for it, and
    // a new one is requested here.
    if (!isComing || GetAssistantIDForThread(createdThread) != assistantID) co_await CreateThreadOnline(assistantID);
    if (createdThread.empty()) {
        PromptFailed(place);
        co_return;
    }
    const std::string threadID = createdThread;
    // The question gets its place under the thread before the blank page's entry goes.
    // ApplySelection can then show it as on its way while AddMessage is still sending it.
    prompts[threadID] = {Prompt::OnItsWay, prompt};
    prompts.erase(place);
    if (selectedThread == threadID) ApplySelection();
    co_await AddMessage(threadID, "user", prompt, false);
}

// Both ids are taken by value because the thread they were read from is erased below. It leaves
// memory and the screen only after the service has confirmed, so a failure changes nothing here.
Routine AIAssistantManager::DeleteThreadOnline(std::string assistantID, std::string threadID) {
    const auto reply = std::make_shared<Reply>();
    const WebCall::Fields fields{{"action", "delete"}, {"assistantId", assistantID}, {"threadId", threadID}};
    co_await Ask(reply, threadHandlerURL, fields);
    if (!reply->Check()) {
        ShowTrouble(selectedThread, "assistantUnreachable", {this, [threadID] { instance->DeleteThread(threadID); }});
        co_return;
    }
    LogInfo("Deleted thread on ", assistantID, " by id ", threadID);
    std::erase_if(threadsByID, [&](const Thread& thread) { return thread.threadId == threadID; });
    prompts.erase(threadID);
    if (guiHandler) guiHandler->ThreadWasDeleted(threadID);
    if (selectedThread != threadID) co_return;
    selectedThread.clear();
    ApplySelection();
}

// ---- files ----

void AIAssistantManager::GetFilesFromThread(const Thread& thread) {
    std::vector<Annotation> files;  // a fetch may begin at once and change the thread
    for (const Message& message : thread.messages) {
        for (const Annotation& annotation : message.annotations) {
            if (annotation.IsFile()) files.push_back(annotation);
        }
        for (const std::string& id : message.file_ids) LogInfo("Should download fileID: ", id);
    }
    for (const Annotation& file : files) StartRoutine(DownloadFileFromServer(file.file_path.file_id, FileName(file.text)));
}

Routine AIAssistantManager::DownloadFileFromServer(std::string fileID, std::string fileName) {
    constexpr int kLastAttempt = 5;
    // Both strings become parts of a path, so anything that isn't a single component is refused.
    // The insert comes last, so a refused name leaves no entry behind that would block later
    // calls.
    if (!IsSinglePathComponent(fileID) || !IsSinglePathComponent(fileName) || !filesBeingDownloaded.insert(fileID).second) co_return;
    bool isOver = false;
    for (int attempt = 0; !isOver; ++attempt) {
        const auto reply = std::make_shared<Reply>();
        const WebCall::Fields fields{{"action", "downloadFile"}, {"fileId", fileID}};
        co_await Ask(reply, fileHandlerURL, fields);
        const bool wasSent = reply->succeeded || !reply->error.empty();
        // Up to six attempts, 0 to 5, with pauses of 2, 4, 6, 8 and 10 seconds between them. A
        // request that was never sent for want of a fresh token isn't repeated.
        isOver = reply->succeeded || !wasSent || attempt >= kLastAttempt;
        if (reply->succeeded) {
            LogInfo("Downloaded file ", fileID);
            WriteSecret(GetMainAIThreadFilePath("", fileID, fileName), AsText(reply->data));
        } else if (wasSent) {
            LogInfo("Download failed, error: ", reply->error);
        }
        if (!isOver) co_await Seconds(float(attempt + 1) * 2);
    }
    filesBeingDownloaded.erase(fileID);
}

void AIAssistantManager::UploadFileToBucket() {
    LogInfo("Will attempt to upload file ", FileName(filePath), " to this users' bucket");
    StartRoutine(UploadFileToBucked());
}

Routine AIAssistantManager::UploadFileToBucked() {
    co_await WaitForLogin();
    if (!QelLoginManager::IsTokenFresh()) co_return;
    if (!FileExists(filePath)) {
        LogError("File not found: ", filePath);
        co_return;
    }
    WebCall call = WebCall::PostFile(fileUploadHandlerURL, "file", filePath);
    // This call doesn't go through Ask, so it has to check for a fresh token and add the header
    // itself.
    const WebRequest request(call.Header("Authorization", "Bearer " + QelLoginManager::GetLoginToken()));
    co_await request;
    if (request.Succeeded()) LogInfo("Uploaded file!");
}
