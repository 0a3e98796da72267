#pragma once
#include <string>
#include <vector>

#include "accounts/assistant/chat_entries.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"

// The chat with the assistants: who can be asked, the learner's threads, the history of one of them, and a box to write in.
// It shows what the manager beside it tells, and holds no records of its own.
class AIAssistantChatGUIHandler : public Component {
public:
    using Place = RectTransform;
    using Entry = AIAssistantThreadPanelGUIHandler;
    using Entries = std::vector<Ref<Entry>>;
    using Annotations = std::vector<AssistantRecords::Annotation>;
    enum class ChatHistoryMessageTypes { USER, ASSISTANT, CODE, UNKNOWN };

    Ref<SceneObject> assistantContentHolder, assistantPrefab, threadsContentHolder, threadPrefab;  // the templates lie hidden
    Ref<Button> createNewAssistantBtn, createNewThreadBtn, refreshOnlineBtn;
    Ref<InputField> promptInput;
    Ref<Button> submitBtn;
    Ref<SceneObject> waitingFeedback;
    Ref<SceneObject> outputHolder, userMessagePrefab, assistantMessagePrefab, codeMessagePrefab;
    float minHeightForPrompt = 60, maxHeightForPrompt = 180, paddingHeightOnPrompt = 20, paddingHeightOnOutput = 40;

    Ref<SceneObject> emptyFeedback;    // while there is no history
    Ref<SceneObject> troubleFeedback;  // what went wrong, with a button to try it again
    Ref<TextGraphic> troubleLabel;
    Ref<Button> tryAgainBtn;
    Ref<SceneObject> signInFeedback;   // in place of all this while nobody is signed in
    Ref<Button> signInBtn;
    std::vector<Ref<SceneObject>> accountFeedback;  // while somebody is
    Ref<TextGraphic> accountLabel;
    Ref<TextGraphic> chosenLabel;      // the assistant's name
    Ref<SceneObject> listsPanel, listsOpener;  // where the opener is seen, a choice closes the lists

    Entries assistantsGUIs, threadGUIs;
    std::vector<Ref<AIAssistantChatMessageGUIHandler>> chatHistory;

    void InitializeGUI();
    void CreateNewAssistantGUI(const std::string& id, const std::string& name, const std::string& description);
    void CreateNewThreadGUI(const std::string& id, const std::string& name, const std::string& description);
    void AssistantWasDeleted(const std::string& id);
    void ThreadWasDeleted(const std::string& id);
    void SetSelection(const std::string& assistant, const std::string& thread);
    void ShowThreadTitles();  // they follow from the messages
    void CreateThreadMessagesGUI(const std::vector<AssistantRecords::Message>& messages);
    void AddMessageToChatHistory(ChatHistoryMessageTypes type, std::string text, const Annotations& annotations = {},
                                 const std::vector<std::string>& notes = {});
    void ShowTrouble(const std::string& text, Callback<> tryAgain);

    void UserSubmittedPrompt();
    void UserRequestedNewThread();
    void Leave();   // to the home
    void Submit();  // if there is something to send, and no answer to wait for

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    Routine Begin();
    void ClearHistory();
    void ShowWaiting(bool isWaiting);
    void ShowAccount();
    void FitPrompt();
    void CloseLists();
    void FocusPrompt();
    bool CanSubmit() const;
    void ScrollToBottom();
    Routine KeepAtBottom();

    Ref<ScrollView> history;
    Ref<RectTransform> promptBox, historyBox;
    RoutineHandle scrolling;
};
