/*
 * Shows the assistant chat and passes the user's wishes on to AIAssistantManager. SetSelection is
 * the centre: it marks the chosen entries, rebuilds the history from the manager's records and
 * sets the signs for waiting or emptiness. A prompt goes from Submit through UserSubmittedPrompt
 * to the manager, after its message and the waiting sign are on the screen. That sign is also the
 * state that CanSubmit reads, so whatever hides it lets the user write again. Most parts of the
 * scene are optional and are tested before use.
 */
#include "accounts/assistant/chat_screen.h"

#include <algorithm>

#include "accounts/assistant/assistant_manager.h"
#include "accounts/sign_in/login_manager.h"
#include "engine/data/resources.h"
#include "engine/platform/device.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/scene_loader.h"
#include "foundation/screens/template_parts.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(AIAssistantChatGUIHandler, FIELD(assistantContentHolder), FIELD(assistantPrefab), FIELD(threadsContentHolder),
                   FIELD(threadPrefab), FIELD(createNewAssistantBtn), FIELD(createNewThreadBtn), FIELD(refreshOnlineBtn), FIELD(promptInput),
                   FIELD(submitBtn), FIELD(waitingFeedback), FIELD(outputHolder), FIELD(userMessagePrefab), FIELD(assistantMessagePrefab),
                   FIELD(codeMessagePrefab), FIELD(minHeightForPrompt), FIELD(maxHeightForPrompt), FIELD(paddingHeightOnPrompt),
                   FIELD(paddingHeightOnOutput), FIELD(emptyFeedback), FIELD(troubleFeedback), FIELD(troubleLabel), FIELD(tryAgainBtn),
                   FIELD(signInFeedback), FIELD(signInBtn), FIELD(accountFeedback), FIELD(accountLabel), FIELD(chosenLabel),
                   FIELD(listsPanel), FIELD(listsOpener), METHOD(Leave));

// ---- the visit ----

void AIAssistantChatGUIHandler::OnCreate() {
    constexpr const char* kTerms = "ai-core-translations";
    if (const auto terms = QelResourceManager::GetResource<TextAsset>(Concat("Terms/", kTerms))) {
        QelTranslator::AddTranslationFile(kTerms, terms->text);
    }
    if (submitBtn) submitBtn->onClick.Add(this, &AIAssistantChatGUIHandler::Submit);
    // The box submits without passing the button, which is why Submit asks CanSubmit itself and
    // doesn't rely on the button being disabled.
    if (promptInput) promptInput->onSubmit.Add(this, &AIAssistantChatGUIHandler::Submit);
    if (signInBtn) signInBtn->onClick.Add(this, [] { QelLoginManager::UserRequestedLogin(); });
    if (createNewThreadBtn) {
        createNewThreadBtn->onClick.Add(this, &AIAssistantChatGUIHandler::UserRequestedNewThread);
        // Stays hidden until SetSelection is given an assistant, as a thread belongs to one.
        createNewThreadBtn->object->SetActive(false);
    }
    if (promptInput) promptBox = promptInput->Get<RectTransform>();
    // The scroll view is expected on the parent of the output holder. Without it the history isn't
    // scrolled or resized.
    if (SceneObject* area = outputHolder ? outputHolder->Parent() : nullptr) {
        history = area->Get<ScrollView>();
        historyBox = area->Get<RectTransform>();
    }
    QelLoginManager::RegisterListenerForLoginStatusChange({this, &AIAssistantChatGUIHandler::ShowAccount});
    // Called once by hand, so that the screen is right from the start and not just after the next
    // change.
    ShowAccount();
}

void AIAssistantChatGUIHandler::OnStart() { StartRoutine(Begin()); }

Routine AIAssistantChatGUIHandler::Begin() {
    co_await NextFrame();  // the box starts after this
    FocusPrompt();
}

void AIAssistantChatGUIHandler::InitializeGUI() {
    assistantsGUIs.clear();
    threadGUIs.clear();
    if (refreshOnlineBtn) refreshOnlineBtn->onClick.Add(this, [] { AIAssistantManager::RefreshAIChatsOnline(); });
}

void AIAssistantChatGUIHandler::ShowAccount() {
    // The former state is read from the sign-in panel, so this must come before Show changes it.
    // It keeps later calls during the same login from taking the focus again.
    const bool isLoggedIn = QelLoginManager::IsLoggedIn(), wasLoggedIn = signInFeedback && !signInFeedback->IsActiveSelf();
    Show(signInFeedback, !isLoggedIn);
    for (const auto& part : accountFeedback) Show(part, isLoggedIn);
    if (accountLabel) accountLabel->SetText(QelLoginManager::GetLoggedUserEmail());
    if (signInBtn) signInBtn->SetInteractable(!QelLoginManager::tryingLogin);
    // After signing out, what was typed doesn't stay in the box for the next account.
    if (!isLoggedIn && promptInput) promptInput->Clear();
    if (isLoggedIn && !wasLoggedIn) FocusPrompt();
}

void AIAssistantChatGUIHandler::Leave() {
    constexpr int kHome = 1;  // among the scenes of the build
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(kHome);
}

// ---- the lists ----

static void AddEntry(AIAssistantChatGUIHandler::Entries& entries, const Ref<SceneObject>& prefab, const Ref<SceneObject>& holder,
                     const Ref<Button>& last, const char* name) {
    // Without a template or a holder the list stays as it was; the callers notice this by its
    // size.
    SceneObject* copy = prefab && holder ? prefab->Copy(holder) : nullptr;
    if (!copy) return;
    copy->SetName(name);
    // Keeps the button for a new entry below the copy that has just been added.
    if (last) last->object->MoveToLast();
    copy->SetActive(true);
    if (auto* entry = copy->Get<AIAssistantThreadPanelGUIHandler>()) entries.push_back(entry);
}

void AIAssistantChatGUIHandler::CreateNewAssistantGUI(const std::string& id, const std::string& name, const std::string& description) {
    // If nothing was added, back() would be an older entry, or invalid on an empty list, so the
    // sizes are compared before it is used.
    const size_t before = assistantsGUIs.size();
    AddEntry(assistantsGUIs, assistantPrefab, assistantContentHolder, createNewAssistantBtn, "AssistantGUI");
    if (assistantsGUIs.size() > before) assistantsGUIs.back()->InitializePanel(id, name, description, Entry::PanelGUIType::ASSISTANT);
}

void AIAssistantChatGUIHandler::CreateNewThreadGUI(const std::string& id, const std::string& name, const std::string& description) {
    const size_t before = threadGUIs.size();
    AddEntry(threadGUIs, threadPrefab, threadsContentHolder, createNewThreadBtn, "ThreadGUI");
    if (threadGUIs.size() == before) return;
    threadGUIs.back()->InitializePanel(id, name, description, Entry::PanelGUIType::THREAD);
    // Choosing a thread ends the visit to the lists; assistants get no such handler here, so that
    // a thread can still be picked.
    if (threadGUIs.back()->selectButton) threadGUIs.back()->selectButton->onClick.Add(this, &AIAssistantChatGUIHandler::CloseLists);
}

static void RemoveLast(AIAssistantChatGUIHandler::Entries& entries, const std::string& id) {
    // Searches from the end, so of several entries with one id the newest goes. Empty references
    // are skipped.
    const auto found = std::find_if(entries.rbegin(), entries.rend(), [&](const auto& entry) { return entry && entry->myID == id; });
    if (found == entries.rend()) return;
    (*found)->object->Destroy();
    // A reverse iterator's base lies one behind its element: for a hit at index 1, found.base() is
    // at 2 and the next one's base at 1, which is the entry to erase.
    entries.erase(std::next(found).base());
}

void AIAssistantChatGUIHandler::AssistantWasDeleted(const std::string& id) { RemoveLast(assistantsGUIs, id); }
void AIAssistantChatGUIHandler::ThreadWasDeleted(const std::string& id) { RemoveLast(threadGUIs, id); }

void AIAssistantChatGUIHandler::CloseLists() {
    if (listsOpener && listsOpener->IsActive()) Show(listsPanel, false);
}

// ---- one thread ----

void AIAssistantChatGUIHandler::SetSelection(const std::string& assistant, const std::string& thread) {
    // Can be called again at any time for the same choice, since the history is cleared and built
    // anew. An empty assistant or thread means that none is chosen.
    if (createNewThreadBtn) createNewThreadBtn->object->SetActive(!assistant.empty());
    Show(troubleFeedback, false);
    if (chosenLabel) chosenLabel->SetText(AIAssistantManager::GetAssistantName(assistant));
    for (const auto& entry : assistantsGUIs) entry->SetSelected(entry->myID == assistant);
    for (const auto& entry : threadGUIs) {
        const auto* record = AIAssistantManager::GetThreadByID(entry->myID);
        entry->SetSelected(entry->myID == thread);
        // Threads of other assistants are hidden, not removed, so changing the assistant needs no
        // new entries. One without a record is hidden as well.
        entry->object->SetActive(record && record->assistantId == assistant);
    }
    ShowThreadTitles();
    ClearHistory();
    const auto* record = thread.empty() ? nullptr : AIAssistantManager::GetThreadByID(thread);
    const std::string* prompt = AIAssistantManager::GetPromptOnItsWay();
    // The order counts: the prompt on its way follows the recorded messages, and ShowWaiting comes
    // last because it looks at whether the history is empty and moves its sign to the end.
    if (record) CreateThreadMessagesGUI(record->messages);
    if (prompt) AddMessageToChatHistory(ChatHistoryMessageTypes::USER, *prompt);
    ShowWaiting(prompt || (record && record->locked));
    // The unsent prompt is taken only when the box is empty, so it can't overwrite what the user
    // is writing.
    if (promptInput && promptInput->Text().empty()) {
        promptInput->SetText(AIAssistantManager::TakeUnsentPrompt());
        promptInput->Select(promptInput->Text().size(), promptInput->Text().size());  // to write on
    }
}

void AIAssistantChatGUIHandler::ShowThreadTitles() {
    // Goes through all threads, hidden ones too. The title is passed as the description, beside
    // the record's name.
    for (const auto& entry : threadGUIs) {
        const auto* record = AIAssistantManager::GetThreadByID(entry->myID);
        if (record) entry->InitializePanel(entry->myID, record->name, AIAssistantManager::GetThreadTitle(*record), Entry::PanelGUIType::THREAD);
    }
}

void AIAssistantChatGUIHandler::ClearHistory() {
    // The list is emptied before the objects are destroyed. A reference in it can be empty, hence
    // the test.
    for (const auto& entry : std::exchange(chatHistory, {})) {
        if (entry) entry->object->Destroy();
    }
}

void AIAssistantChatGUIHandler::CreateThreadMessagesGUI(const std::vector<AssistantRecords::Message>& messages) {
    using enum ChatHistoryMessageTypes;
    if (messages.empty()) LogInfo("No messages on thread");
    for (const auto& message : messages) {
        if (message.role == "code_interpreter") {
            // The first content is the code and the others are its outputs. With no content there
            // would be no first element to read.
            if (message.content.empty()) continue;
            AddMessageToChatHistory(CODE, message.content[0], {}, {message.content.begin() + 1, message.content.end()});
            continue;
        }
        const auto type = message.role == "user" ? USER : message.role == "assistant" ? ASSISTANT : UNKNOWN;
        if (type == UNKNOWN) LogInfo("Got a role I do note recognize: ", message.role);
        // Each piece of content becomes a message of its own, and all get the same annotations;
        // AddMessageToChatHistory finds out which text a file belongs to.
        for (const std::string& text : message.content) AddMessageToChatHistory(type, text, message.annotations);
    }
}

void AIAssistantChatGUIHandler::AddMessageToChatHistory(ChatHistoryMessageTypes type, std::string text, const Annotations& annotations,
                                                        const std::vector<std::string>& notes) {
    using enum ChatHistoryMessageTypes;
    // An unknown role gets the look of a user's message and isn't dropped.
    const auto& prefab = type == CODE ? codeMessagePrefab : type == ASSISTANT ? assistantMessagePrefab : userMessagePrefab;
    SceneObject* copy = prefab && outputHolder ? prefab->Copy(outputHolder) : nullptr;
    if (!copy) return;
    copy->SetName("Message");
    copy->SetActive(true);
    auto* entry = copy->Get<AIAssistantChatMessageGUIHandler>();
    // Outputs follow the code in the same text: "print(1)" with the note "1" becomes "print(1)", a
    // blank line and "Output: 1".
    for (const std::string& note : notes) text += "\n\nOutput: " + note;
    for (const auto& annotation : annotations) {
        if (!annotation.IsFile()) continue;
        LogInfo("Should add filePreview for: ", annotation.file_path.file_id);
        // Must come before the reference is cut out in the next step, since the text is searched
        // for it. A file whose reference isn't in this text gets no button here.
        if (entry && text.find(annotation.text) != text.npos) entry->AddFile(annotation);
        text = AIAssistantManager::GetMessageWithoutFilePathReference(text, annotation.text);
    }
    // Set after the loop, when the references of all files are gone from the text.
    if (entry) entry->SetMessage(std::move(text));
    chatHistory.push_back(entry);
    Show(emptyFeedback, false);
    ScrollToBottom();
}

// The signs stand below the last message.
void AIAssistantChatGUIHandler::ShowWaiting(bool isWaiting) {
    // CanSubmit reads whether this sign is active, so showing it also blocks sending, and hiding
    // it allows sending again.
    Show(waitingFeedback, isWaiting);
    Show(emptyFeedback, !isWaiting && chatHistory.empty());
    if (waitingFeedback) waitingFeedback->MoveToLast();
    ScrollToBottom();
}

void AIAssistantChatGUIHandler::ShowTrouble(const std::string& text, Callback<> tryAgain) {
    // This allows sending again, but it can bring up the sign for an empty history, which is
    // therefore hidden right after.
    ShowWaiting(false);
    Show(emptyFeedback, false);
    Show(troubleFeedback, true);
    if (troubleFeedback) troubleFeedback->MoveToLast();
    if (troubleLabel) troubleLabel->SetText(text);
    if (!tryAgainBtn) return;
    // Otherwise a click would also repeat what failed before.
    tryAgainBtn->onClick.RemoveAll();
    // Holds its own copy of the callback, as it runs long after this method has returned. The
    // signs are reset first, so that whatever the callback shows comes last and stays.
    tryAgainBtn->onClick.Add(this, [this, tryAgain] {
        Show(troubleFeedback, false);
        ShowWaiting(false);
        tryAgain();
    });
}

void AIAssistantChatGUIHandler::ScrollToBottom() {
    // One routine at a time: several messages added in a row restart it instead of piling up.
    scrolling.Stop();
    if (history && object->IsActive()) scrolling = StartRoutine(KeepAtBottom());
}

Routine AIAssistantChatGUIHandler::KeepAtBottom() {
    // Sets the position in the next two frames, not in the current one. The view is tested each
    // time because it may be gone after a wait.
    for (int frame = 0; frame < 2; ++frame) {
        co_await NextFrame();
        if (history) history->SetVerticalPosition(0);
    }
}

// ---- the box ----

void AIAssistantChatGUIHandler::OnUpdate() {
    FitPrompt();
    if (submitBtn) submitBtn->SetInteractable(CanSubmit());
}

void AIAssistantChatGUIHandler::FitPrompt() {
    // promptBox is taken from promptInput in OnCreate, so testing it covers the input as well.
    if (!promptBox || !promptInput->label) return;
    // With the default values a text 30 high gives 50 and is raised to 60, one of 100 gives 120,
    // and one of 300 is held at 180. The minimum must not exceed the maximum, or std::clamp is
    // undefined.
    const float height = std::clamp(promptInput->label->PreferredHeight() + paddingHeightOnPrompt, minHeightForPrompt, maxHeightForPrompt);
    // Runs every frame, so the layout is touched only when the height has changed.
    if (height == promptBox->SizeDelta().y) return;
    promptBox->SetSizeDelta({promptBox->SizeDelta().x, height});
    // Lifts the lower edge of the history by as much as the box grows: for a height of 120 it lies
    // at 160 with the default padding.
    if (historyBox) historyBox->SetOffsetMin({historyBox->OffsetMin().x, height + paddingHeightOnOutput});
}

bool AIAssistantChatGUIHandler::CanSubmit() const {
    // A prompt of nothing but blanks doesn't count. Without a waiting sign in the scene, only the
    // text decides.
    return promptInput && !Trim(promptInput->Text()).empty() && !(waitingFeedback && waitingFeedback->IsActiveSelf());
}

void AIAssistantChatGUIHandler::Submit() {
    if (!CanSubmit()) return;
    UserSubmittedPrompt();
    FocusPrompt();
}

void AIAssistantChatGUIHandler::UserSubmittedPrompt() {
    // Copied before the box is cleared. This method doesn't ask CanSubmit; Submit does that for
    // the button and the box.
    const std::string text = promptInput ? promptInput->Text() : "";
    if (promptInput) promptInput->Clear();
    Show(troubleFeedback, false);
    AddMessageToChatHistory(ChatHistoryMessageTypes::USER, text);
    ShowWaiting(true);
    // Comes last, so that an answer or trouble reported during this call isn't covered by the
    // waiting sign.
    AIAssistantManager::UserSubmittedPrompt(text);
}

void AIAssistantChatGUIHandler::UserRequestedNewThread() {
    AIAssistantManager::CreateNewThread();
    CloseLists();
    FocusPrompt();
}

// Not where a keyboard on the screen would open by itself.
void AIAssistantChatGUIHandler::FocusPrompt() {
    const bool isPhone = RunningPlatform() == Platform::Android || RunningPlatform() == Platform::IPhonePlayer;
    if (!isPhone && promptInput && promptInput->object->IsActive() && QelLoginManager::IsLoggedIn()) promptInput->Focus();
}
