/*
 * Keeps the learner's assistants, threads and questions in memory and on the device, and hands
 * what the learner does to the routines that talk with the service. OnCreate loads the saved
 * records, fills the chat screen, asks the service where needed and takes up what the last visit
 * left unfinished; OnDestroy passes that on through a static member and saves the rest. Static
 * methods that touch this state go through `instance`, so a manager must exist before they are
 * called. A change of selection reaches the screen through ApplySelection, and a locked thread is
 * one that still waits for its answer.
 */
#include "accounts/assistant/assistant_manager.h"

#include <algorithm>

#include "accounts/assistant/chat_markup.h"
#include "accounts/assistant/chat_screen.h"
#include "accounts/sealed_file.h"
#include "accounts/sign_in/login_manager.h"
#include "accounts/sign_in/message_bubbles.h"
#include "engine/platform/device.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/dialogs.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(AIAssistantManager, FIELD(assistantHandlerURL), FIELD(threadHandlerURL), FIELD(fileHandlerURL), FIELD(fileUploadHandlerURL),
                   FIELD(orgID), FIELD(filePath), FIELD(selectsFirstAssistant), METHOD(RefreshAIChatsOnline), METHOD(CreateNewThread),
                   METHOD(UploadFileToBucket));

Ref<AIAssistantManager> AIAssistantManager::instance;
std::string AIAssistantManager::aiMainFolder = "AIAssistants";
bool AIAssistantManager::autoRefreshAssistantsAndThreads = false, AIAssistantManager::refreshingLogin = false;

AIAssistantManager::Unfinished AIAssistantManager::unfinished;

static constexpr const char* kTerms = "ai-core-translations";

// Falls back on the e-mail address where there is no id. GoOn and LoginChanged take an empty
// result to mean that nobody is there.
static std::string Person() {
    const std::string id = QelLoginManager::GetLoggedUserID();
    return id.empty() ? QelLoginManager::GetLoggedUserEmail() : id;
}

// ---- places on the device ----

std::string AIAssistantManager::GetMainAIFolder() { return Concat(PersistentFolder(), "/", aiMainFolder); }

// The thread plays no part in the path: file f1 named a.pdf lies in ThreadFiles/f1/a.pdf whatever
// thread is passed. So the download can pass "" and OpenFile still finds the file.
std::string AIAssistantManager::GetMainAIThreadFilePath(const std::string& /*threadID*/, const std::string& fileID, const std::string& fileName) {
    return Concat(GetMainAIThreadFilesFolder(fileID), "/", fileName);
}

static std::string FilesFolder() { return AIAssistantManager::GetMainAIFolder() + "/ThreadFiles"; }

// ---- the visit ----

void AIAssistantManager::OnCreate() {
    instance = this;
    refreshingLogin = false;  // a wait ends with the screen that began it
    const std::string service = ConfigurationHandler::GetPropertyRawValue("assistantURL");
    // An address that is set on the component wins; only empty ones are built from the configured
    // service.
    const auto use = [&](std::string& address, const char* path) {
        if (address.empty()) address = service + path;
    };
    use(assistantHandlerURL, "/assistant-handler");
    use(threadHandlerURL, "/threads-handler");
    use(fileHandlerURL, "/file-handler");
    use(fileUploadHandlerURL, "/file-upload-handler");
    // Must be set before LoadFromDisk, which opens the sealed threads with it. GoOn comes last
    // because it looks for its questions' threads among the loaded ones.
    person = Person();
    LoadFromDisk();
    AssembleGUIForAssistantsAndThreads();
    QelLoginManager::RegisterListenerForLoginStatusChange({this, &AIAssistantManager::LoginChanged});
    if (assistantsByID.empty() || autoRefreshAssistantsAndThreads) RefreshAIChatsOnline();
    GoOn();
}

void AIAssistantManager::OnDestroy() {
    const Thread* seen = FindThread(selectedThread);
    // `unfinished` is static, so it outlives this manager, but only in memory. Questions that
    // failed or were handed back aren't carried over.
    unfinished = {person, seen && seen->locked ? selectedThread : "", {}};
    for (const auto& [place, prompt] : prompts) {
        if (prompt.state == Prompt::OnItsWay) unfinished.prompts[place] = prompt;
    }
    SaveAssistantsAndThreadsToDisk();
}

void AIAssistantManager::GoOn() {
    // Emptied as it is read, so that no question is taken up twice. What another person left, or
    // nobody in particular, is dropped here.
    const Unfinished left = std::exchange(unfinished, {});
    if (left.person != person || person.empty()) return;
    prompts = left.prompts;
    // Loops over the copy in `left`, because the routines started below add to and erase from
    // `prompts`.
    for (const auto& [place, prompt] : left.prompts) {
        const Thread* thread = FindThread(place);
        // A key is either a thread's id or a blank page such as "/a1", from which substr(1) gives
        // the assistant a1. An id whose thread is no longer known is passed over.
        if (!thread && !place.starts_with('/')) continue;
        selectedAssistant = thread ? thread->assistantId : place.substr(1);
        selectedThread = thread ? place : "";
        if (thread) {
            // Passed as a repeat, because the service may have received the question before the
            // screen was left. AddMessage then looks for it before sending.
            StartRoutine(AddMessage(place, "user", prompt.text, true));
        } else {
            StartRoutine(BeginThreadWith(place.substr(1), place, prompt.text));
        }
    }
    if (!left.prompts.empty()) return ApplySelection();
    if (const Thread* seen = FindThread(left.thread)) {
        selectedAssistant = seen->assistantId;
        SelectThread(left.thread);
    }
}

void AIAssistantManager::LoadFromDisk() {
    MakeFolder(GetMainAIAssistantsFolder());
    MakeFolder(GetMainAIThreadsFolder());
    // Assistants are read before threads, since a thread whose assistant is unknown is dropped
    // below.
    for (const std::string& name : ListFiles(GetMainAIAssistantsFolder())) {
        Assistant assistant = ReadAssistant(Json::Parse(ReadText(Concat(GetMainAIAssistantsFolder(), "/", name)).value_or("")));
        if (!assistant.id.empty() && !FindAssistant(assistant.id)) assistantsByID.push_back(std::move(assistant));
    }
    bool areAllOurs = true;
    for (const std::string& name : ListFiles(GetMainAIThreadsFolder())) {
        const auto text = ReadSealed(Concat(GetMainAIThreadsFolder(), "/", name), person);
        // One thread that can't be opened for this person is enough to remove the downloaded
        // files, which share one folder and aren't sorted by person.
        areAllOurs &= text.has_value();
        Thread thread = ReadThread(Json::Parse(text.value_or("")));
        if (thread.threadId.empty() || FindThread(thread.threadId)) continue;
        if (!FindAssistant(thread.assistantId)) {
            LogError("Unknown assistant for thread ", thread.threadId, ": ", thread.assistantId, ". Ignoring thread.");
        } else {
            threadsByID.push_back(std::move(thread));
        }
    }
    if (!areAllOurs) DeleteFolder(FilesFolder());  // somebody else was here before
    // Threads are sorted by their first message, and those without one go last. Times of 50, none
    // and 20 come out as 20, 50, none; the stable sort keeps equals in the order they were read.
    const auto begun = [](const Thread& thread) { return thread.messages.empty() ? INT64_MAX : thread.messages.front().createdAt; };
    std::ranges::stable_sort(threadsByID, {}, begun);
}

void AIAssistantManager::SaveAssistantsAndThreadsToDisk() {
    // Emptied first, so that records deleted since the last save don't come back at the next load.
    DeleteFolder(GetMainAIAssistantsFolder());
    DeleteFolder(GetMainAIThreadsFolder());
    MakeFolder(GetMainAIAssistantsFolder());
    MakeFolder(GetMainAIThreadsFolder());
    for (const Assistant& assistant : assistantsByID) {
        if (IsSinglePathComponent(assistant.id)) WriteSecret(Concat(GetMainAIAssistantsFolder(), "/", assistant.id), Write(assistant).Write());
    }
    // Each thread is copied, so that the lock added below goes to the disk and not into
    // threadsByID.
    for (Thread thread : threadsByID) {
        if (!IsSinglePathComponent(thread.threadId)) continue;
        thread.locked |= prompts.contains(thread.threadId);  // so that its next selection asks how far it is
        WriteSealed(Concat(GetMainAIThreadsFolder(), "/", thread.threadId), Write(thread).Write(), person);
    }
}

// Nobody finds the chats of whoever was here before.
void AIAssistantManager::LoginChanged() {
    // A change of login status that leaves the same person in place keeps all chats and running
    // routines.
    if (person == Person()) return;
    person = Person();
    // Stopped before anything is cleared, so that no reply for the former person can land in the
    // emptied lists. Stopped routines don't reach their own clean-up, so their flags and sets are
    // reset here by hand.
    StopRoutines();
    refreshingLogin = isCreating = false;
    threadsBeingMonitored.clear();
    filesBeingDownloaded.clear();
    prompts.clear();
    threadsByID.clear();
    selectedThread.clear();
    DeleteFolder(GetMainAIThreadsFolder());
    DeleteFolder(FilesFolder());
    AssembleGUIForAssistantsAndThreads();
    if (!person.empty()) RefreshAIChatsOnline();
}

// ---- selection and lists ----

AIAssistantManager::Thread* AIAssistantManager::FindThread(const std::string& id) {
    // The pointer leads into threadsByID and may dangle once a thread is added or erased, so a
    // routine has to look it up again after a wait.
    const auto found = std::ranges::find(threadsByID, id, &Thread::threadId);
    return found == threadsByID.end() ? nullptr : &*found;
}

const AIAssistantManager::Assistant* AIAssistantManager::FindAssistant(const std::string& id) const {
    const auto found = std::ranges::find(assistantsByID, id, &Assistant::id);
    return found == assistantsByID.end() ? nullptr : &*found;
}

std::string AIAssistantManager::GetAssistantName(const std::string& id) {
    const Assistant* assistant = instance->FindAssistant(id);
    return assistant ? assistant->assistantName : "";
}

std::optional<std::string> AIAssistantManager::GetAssistantIDForThread(const std::string& id) {
    const Thread* thread = GetThreadByID(id);
    return thread ? std::optional(thread->assistantId) : std::nullopt;
}

std::string AIAssistantManager::GetThreadTitle(const Thread& thread) {
    const auto isQuestion = [](const Message& message) { return message.role == "user" && !message.content.empty(); };
    const auto question = std::ranges::find_if(thread.messages, isQuestion);
    const std::string title = question == thread.messages.end() ? thread.name : question->content.front();
    // A first question of nothing but spaces also gets the translated term, not the thread's name.
    return Trim(title).empty() ? QelTranslator::GetTerm(kTerms, "assistantNewChat") : title;
}

void AIAssistantManager::AssembleGUIForAssistantsAndThreads() {
    if (!guiHandler) {
        guiHandler = Get<AIAssistantChatGUIHandler>();
        if (!guiHandler) return LogError("AIAssistantManager: there is no chat screen beside it");
        guiHandler->InitializeGUI();
    }
    const auto isShown = [](const AIAssistantChatGUIHandler::Entries& entries, const std::string& id) {
        return std::ranges::any_of(entries, [&](const auto& entry) { return entry->myID == id; });
    };
    // Both loops run over copies, since the calls inside may take entries out of the screen's own
    // lists.
    for (const auto& entry : std::vector(guiHandler->assistantsGUIs)) {
        if (!FindAssistant(entry->myID)) guiHandler->AssistantWasDeleted(entry->myID);
    }
    for (const auto& entry : std::vector(guiHandler->threadGUIs)) {
        if (!FindThread(entry->myID)) guiHandler->ThreadWasDeleted(entry->myID);
    }
    for (const Thread& thread : threadsByID) {
        if (!isShown(guiHandler->threadGUIs, thread.threadId)) guiHandler->CreateNewThreadGUI(thread.threadId, thread.name, thread.name);
    }
    for (const Assistant& assistant : assistantsByID) {
        const bool isDescribed = !Trim(assistant.description).empty();
        if (isShown(guiHandler->assistantsGUIs, assistant.id)) continue;
        guiHandler->CreateNewAssistantGUI(assistant.id, assistant.assistantName, isDescribed ? assistant.description : assistant.instructions);
    }
    // Steps in only when the selected assistant is unknown. BeginThreadWith relies on a selection
    // after its refresh when it started without an assistant.
    if (selectsFirstAssistant && !FindAssistant(selectedAssistant) && !assistantsByID.empty()) selectedAssistant = assistantsByID.front().id;
    ApplySelection();
}

void AIAssistantManager::ApplySelection() {
    if (guiHandler) guiHandler->SetSelection(selectedAssistant, selectedThread);
    // As long as no assistant is known after a failed list, each selection shows the trouble
    // again. A question on its way is left to report its own failure.
    if (hasListFailed && assistantsByID.empty() && !GetPromptOnItsWay()) ShowListTrouble();
}

void AIAssistantManager::ShowListTrouble() {
    ShowTrouble(selectedThread, "assistantUnreachable", {this, [] { RefreshAIChatsOnline(); }});
}

void AIAssistantManager::SelectAssistant(std::string id) {
    instance->selectedAssistant = std::move(id);
    instance->selectedThread.clear();
    instance->ApplySelection();
}

void AIAssistantManager::SelectThread(std::string id) {
    instance->selectedThread = id;
    instance->ApplySelection();
    const Thread* thread = GetThreadByID(id);
    // A locked thread still waits for its answer, so selecting it resumes the watch. MonitorThread
    // returns at once if one is already running.
    if (thread && thread->locked) instance->StartRoutine(instance->MonitorThread(id));
}

void AIAssistantManager::ShowTrouble(const std::string& threadID, const char* term, Callback<> tryAgain) {
    // Trouble with a thread that isn't shown is dropped. An empty id stands for the blank page and
    // matches while no thread is selected.
    if (guiHandler && selectedThread == threadID) guiHandler->ShowTrouble(QelTranslator::GetTerm(kTerms, term), std::move(tryAgain));
}

void AIAssistantManager::RefreshAIChatsOnline() {
    LogInfo("Refreshin AI chats online.");
    instance->StartRoutine(instance->RefreshAssistantAndThreadsOnline());
}

// ---- threads ----

void AIAssistantManager::CreateNewThread() {
    if (instance->isCreating) return;  // a second click
    LogInfo("Create thread requested on assistant ", instance->selectedAssistant);
    constexpr float kMessageTime = 3;
    QelUIMessageHandler::ShowSimpleAlert(QelTranslator::GetTerm(kTerms, "assistantChatCreatingNew"), QelTranslator::GetTerm("simpleDialogueOK"), "",
                                         kMessageTime);
    SelectAssistant(instance->selectedAssistant);  // what is written from now on belongs to the new one
    instance->StartRoutine(instance->CreateThreadOnline(instance->selectedAssistant));
}

void AIAssistantManager::DeleteThreadRequested(std::string id) {
    const auto term = [](const char* part) { return QelTranslator::GetTerm(kTerms, Concat("assistantPanelDeleteChatDialogue", part)); };
    // The callback keeps the id and not a pointer, because a refresh may remove the thread while
    // the dialogue is open. DeleteThread then finds nothing and only logs it.
    QelUIMessageHandler::ShowYesNoDialogue(term("Title"), term("Text"), term("DeleteBtn"), term("CancelBtn"),
                                           {instance.Get(), [id] { instance->DeleteThread(id); }},
                                           {instance.Get(), [] { LogInfo("User gave up on deletion"); }});
}

void AIAssistantManager::DeleteThread(const std::string& id) {
    const Thread* thread = FindThread(id);
    if (!thread) return LogError("Problem, cannot find thread ", id, " to delete.");
    StartRoutine(DeleteThreadOnline(thread->assistantId, id));
}

// ---- questions ----

std::string AIAssistantManager::PromptPlace() const { return selectedThread.empty() ? BlankPage(selectedAssistant) : selectedThread; }

void AIAssistantManager::UserSubmittedPrompt(std::string prompt) {
    AIAssistantManager& manager = *instance;
    Prompt& former = manager.prompts[manager.PromptPlace()];
    // Must be worked out before the state is overwritten. A new entry starts as OnItsWay, so a
    // first question is no repeat. If "Why?" failed and is submitted unchanged, this is true;
    // edited to "How?", it is false.
    const bool isAgain = former.state != Prompt::OnItsWay && former.text == prompt;
    // Only state and text are replaced. `after` keeps its value from the former try, which
    // AddMessage compares with when this is a repeat.
    former.state = Prompt::OnItsWay;
    former.text = prompt;
    if (manager.selectedThread.empty()) {
        manager.StartRoutine(manager.BeginThreadWith(manager.selectedAssistant, manager.PromptPlace(), prompt));
    } else {
        manager.StartRoutine(manager.AddMessage(manager.selectedThread, "user", prompt, isAgain));
    }
}

void AIAssistantManager::PromptFailed(const std::string& place) {
    const auto prompt = prompts.find(place);
    if (prompt == prompts.end()) return;
    // Noted even while another place is shown, so that TakeUnsentPrompt can hand the text back
    // once this place is selected.
    prompt->second.state = Prompt::Failed;
    if (PromptPlace() != place) return;
    ApplySelection();
    ShowTrouble(selectedThread, "assistantNotSent", {guiHandler.Get(), &AIAssistantChatGUIHandler::Submit});
}

const std::string* AIAssistantManager::GetPromptOnItsWay() {
    const auto prompt = instance->prompts.find(instance->PromptPlace());
    const bool isOnItsWay = prompt != instance->prompts.end() && prompt->second.state == Prompt::OnItsWay;
    // Points into `prompts`, so it holds only until that entry is erased or its text replaced.
    return isOnItsWay ? &prompt->second.text : nullptr;
}

std::string AIAssistantManager::TakeUnsentPrompt() {
    const auto prompt = instance->prompts.find(instance->PromptPlace());
    if (prompt == instance->prompts.end() || prompt->second.state != Prompt::Failed) return "";
    // The entry is kept and not erased, so that UserSubmittedPrompt can recognise the same text
    // when it is submitted again.
    prompt->second.state = Prompt::HandedBack;
    return prompt->second.text;
}

std::string AIAssistantManager::GetMessageWithoutFilePathReference(const std::string& message, const std::string& filePath) {
    return WithoutFileLink(message, filePath);
}

// ---- files ----

void AIAssistantManager::OpenFile(const Annotation& file) {
    // Has to be built from the same id and name as in DownloadFileFromServer, or a file that was
    // fetched would not be found.
    const std::string path = GetMainAIThreadFilePath(GetSelectedThread(), file.file_path.file_id, FileName(file.text));
    const bool isThere = FileExists(path);
    if (isThere && OpenDocument(path)) return;
    constexpr float kMessageTime = 5;
    // A file that is there but can't be opened gets one message, a missing one the other. The
    // missing file is then fetched but not opened on arrival, so the learner has to ask for it
    // again.
    QelMessageManager::ShowAlert(QelTranslator::GetTerm(kTerms, isThere ? "assistantFileUnknown" : "assistantFileComing"), kMessageTime);
    if (!isThere) instance->StartRoutine(instance->DownloadFileFromServer(file.file_path.file_id, FileName(file.text)));
}
