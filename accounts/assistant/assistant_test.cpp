/*
 * Plays a learner at the chat screen: types questions, clicks buttons and reads what the history
 * shows, while a ContentServer in the test's folder answers. The fixture writes two assistants,
 * points the configuration at that server and signs in; each test then opens the chat and runs the
 * stage until a condition holds. Faults and fixed answers set on the server make requests fail at
 * a chosen moment, so most tests first wait for one step to finish before they disturb the next.
 * What was sent is checked by counting the server's recorded questions.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "accounts/assistant/assistant_manager.h"
#include "accounts/assistant/chat_screen.h"
#include "accounts/sign_in/login_manager.h"
#include "accounts/sign_in/login_view.h"
#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/dialogs.h"
#include "foundation/text/translator.h"

// The app's own chat screen, used by mouse and keyboard, with the development server as the service.
class Chat : public testing::Test {
protected:
    // The order matters: the server's address goes into the configuration text, the configuration
    // is loaded before the login manager, and signing in needs both.
    Chat() {
        const std::string assistant = stage.Folder() + "/server/assistants/nova/";
        // The description is blank on purpose: the first test expects the instructions, "Asks
        // back", to be shown in its place.
        WriteText(assistant + "assistant.json", R"({"assistantName":"Nova","description":"  ","instructions":"Asks back"})");
        // The first line is the word that picks this answer, the rest is the reply. It holds bold
        // text, a file link, a web link and too many blank lines, so that one answer exercises all
        // of them.
        WriteText(assistant + "answers/moon.txt", "moon\nIt **turns**. [Diary](sandbox:/mnt/data/diary.txt)\n\n\n\nSee [more](https://moon.example/now).\n");
        WriteText(assistant + "answers/other.txt", "\nI don't know.");
        WriteText(assistant + "files/diary.txt", "Day 1");
        WriteText(stage.Folder() + "/server/assistants/pi/assistant.json", R"({"assistantName":"Pi","description":"Maths"})");
        // These are static and outlast a test, so what an earlier one loaded has to be forgotten
        // before the configuration is loaded again.
        ConfigurationHandler::currConfigVersion = -1;
        ConfigurationHandler::hasRemote = false;
        ConfigurationHandler::remoteConfigFileURL.clear();
        stage.AddResource("BaseFallbackConfigFile.txt", Concat("TargetFPS:60\nminutesBetweenServerChecks:60\nidentityApiKey:key\nidentityBaseURL:", server.Address(),
                                                               "/\nidentityTokenBaseURL:", server.Address(), "/\nassistantURL:", server.Address(), "\n"));
        stage.AddResource("scenes/Away.xml", "<scene><object/></scene>");
        stage.SetScreen({1920, 1080});
        // Addresses are noted instead of opened. The function holds this fixture, which is why the
        // destructor takes it away again.
        SetAddressOpener([this](const std::string& address) { opened = address; return true; });
        QelTranslator::ForgetForTests();
        QelTranslator::Initialize();
        QelTranslator::language = "en";
        stage.Load("<object><ConfigurationHandler configFile=\"BaseFallbackConfigFile\"/></object>");
        stage.Load("<object><QelLoginManager/></object>");
        Open("Away");
        SignIn("ana@example.org");
    }
    ~Chat() override {
        QelLoginManager::Logout();  // nothing goes on in the next test
        SetAddressOpener({});
        QelTranslator::ForgetForTests();
    }

    void Open(const std::string& scene) {
        const auto load = LoadScene(scene);
        // A failed ASSERT returns from this helper only, and the test goes on after the call. It
        // could not stand in the constructor itself, as gtest's fatal checks need a function that
        // returns void.
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
        stage.Frame(2);
    }
    void OpenChat() {
        Open("AssistantChat");
        // Two is the number of assistants the constructor wrote, so reaching it means that their
        // list has arrived.
        ASSERT_TRUE(Sees([&] { return Screen().assistantsGUIs.size() == 2; }));
    }
    void SignIn(const std::string& email) {
        QelLoginManager::TryLogin(email, "secret");
        // TryLogin only starts the sign-in; both conditions are needed, since a failed attempt
        // also ends with tryingLogin false.
        ASSERT_TRUE(stage.RunUntil([] { return !QelLoginManager::tryingLogin && QelLoginManager::IsLoggedIn(); }));
    }
    bool Complained(std::string_view part) {  // once or more
        // Logged takes the message it finds out of the log, which is what lets the loop below come
        // to an end. A fault may be reported by several requests, and all of those reports are
        // used up here.
        const bool once = stage.Logged(part);
        while (stage.Logged(part)) continue;
        return once;
    }
    // Looks the screen up anew at each call, so no reference outlives a change of scene. It may be
    // called only while the chat scene is open, because the result is dereferenced at once.
    static AIAssistantChatGUIHandler& Screen() { return *FindComponent<AIAssistantChatGUIHandler>(); }
    bool Sees(const std::function<bool()>& what) { return stage.RunUntil(what); }
    // The app gives a new token three seconds, which may be too few at the stage's pace.
    bool SeesInTime(const std::function<bool()>& what) {
        return stage.RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            return what();
        });
    }

    void Write(const std::string& question) {
        // Typed letters go to the control that has the focus, and a click on a button may have
        // moved it.
        Screen().promptInput->Focus();
        stage.Type(question);
    }
    void Ask(const std::string& question) {
        Write(question);
        stage.PressKey(Key::Enter);
    }
    // What stands in the history, each text in brackets.
    static std::string History() {
        std::string all;
        for (const auto& entry : Screen().chatHistory) all += "[" + entry->message->Layout().VisibleText() + "]";
        return all;
    }
    static bool IsWaiting() { return Screen().waitingFeedback->IsActive(); }
    static bool HasTrouble() { return Screen().troubleFeedback->IsActive(); }
    // How often the service was asked for this since the last time.
    int CountAsked(std::string_view action) {
        // Taking the questions empties the server's record whatever the action is. Tests therefore
        // call CountAsked("") to start a fresh count, and two actions can't be counted over the
        // same stretch.
        const auto asked = server.TakeQuestions();
        return int(std::ranges::count_if(asked, [&](const HttpQuestion& each) { return each.FormField("action") == action; }));
    }

    // Members are built in this order and destroyed in reverse: the server needs the stage's
    // folder, so the stage must come first.
    Stage stage;
    ContentServer server{stage.Folder() + "/server"};
    std::string opened;
    const std::string question = "Why does the moon change?";
    // What remains of moon.txt: the stars and the link to the diary are gone, leaving the space
    // before it, the four line breaks have become two, and the web link shows only its caption.
    const std::string answer = "[It turns. \n\nSee more.]";
};

TEST_F(Chat, AnswersWithAFileAndFindsTheThreadAfterARestart) {
    OpenChat();
    EXPECT_EQ(Screen().assistantsGUIs[0]->descriptionDisplayers[0]->Text(), "Asks back");
    EXPECT_TRUE(Screen().emptyFeedback->IsActive());
    stage.Type(question);  // the box is ready for it
    stage.PressKey(Key::Enter);
    EXPECT_EQ(History(), "[" + question + "]") << "at once";
    EXPECT_TRUE(IsWaiting());
    EXPECT_EQ(Screen().promptInput->Text(), "");
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_EQ(Screen().threadGUIs[0]->descriptionDisplayers[0]->Text(), question);

    // The first round checks the answer that has just come, the second the same thread after the
    // screen was closed and opened again from what was kept.
    for (const bool isRestarted : {false, true}) {
        if (isRestarted) {
            Open("Away");
            const std::string folder = AIAssistantManager::GetMainAIThreadsFolder();
            const std::string kept = *ReadText(folder + "/" + ListFiles(folder).at(0));
            EXPECT_EQ(kept.find("moon"), kept.npos) << "nobody else reads it";
            OpenChat();
            EXPECT_EQ(CountAsked("listThreads"), 0) << "it is all there";
            ASSERT_EQ(Screen().threadGUIs.size(), 1u);
            Screen().threadGUIs[0]->selectButton->Click();
            EXPECT_EQ(History(), "[" + question + "]" + answer);
        }
        // AddFile puts a copy of filePrefab under the same parent, so the newest file button is
        // the last child there.
        Button* file = Screen().chatHistory[1]->filePrefab->object->Parent()->Children().back()->Get<Button>();
        EXPECT_EQ(file->CaptionText(), "diary.txt");
        // The file is fetched without a click. Waiting until it is on the disk lets the check of
        // the opened address follow the click directly.
        ASSERT_TRUE(Sees([&] { return FileExists(AIAssistantManager::GetMainAIThreadFilePath("", "file-nova-diary.txt", "diary.txt")); }));
        opened.clear();
        file->Click();
        EXPECT_TRUE(opened.starts_with("file:///") && opened.ends_with("/ThreadFiles/file-nova-diary.txt/diary.txt")) << opened;
        // Clears the record, so that the second round's count of listThreads covers only the
        // reopening.
        CountAsked("");
    }
    const std::string log = stage.Log();
    // Neither the question, nor the answer, nor the login token may end up in the log.
    for (const std::string& secret : {question, std::string("It **turns**"), QelLoginManager::GetLoginToken()}) EXPECT_EQ(log.find(secret), log.npos) << secret;
}

// What can happen to an answer on its way. Afterwards the learner finds it by trying again.
TEST_F(Chat, SaysWhenAnAnswerDoesNotCome) {
    OpenChat();
    const struct {
        const char* name;
        HttpFault fault;
    } cases[] = {{"refused", {HttpFault::Kind::Wrong, 503}}, {"half", {HttpFault::Kind::Half, 0.5f}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Leaves the thread of the round before, so the history at the end holds just one question
        // and one answer.
        AIAssistantManager::SelectAssistant("nova");
        Ask(question);
        // Only when the thread exists and the question has arrived is the fault set; earlier it
        // would hit the sending, which another test covers.
        ASSERT_TRUE(Sees([] { return !AIAssistantManager::GetSelectedThread().empty() && !AIAssistantManager::GetPromptOnItsWay(); }));
        server.SetFault("/threads-handler", c.fault);
        ASSERT_TRUE(Sees(HasTrouble));
        EXPECT_FALSE(IsWaiting());
        EXPECT_TRUE(stage.Logged("Could not finish monitoring run"));
        server.ClearFaults();
        // Nothing is typed again: the question is already with the service, and trying again only
        // takes up the wait for its answer.
        Screen().tryAgainBtn->Click();
        EXPECT_TRUE(IsWaiting());
        ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
        EXPECT_EQ(History(), "[" + question + "]" + answer);
    }

    Ask("And now?");
    ASSERT_TRUE(Sees([] { return !AIAssistantManager::GetPromptOnItsWay(); }));
    // From here the run never ends. The count starts right after, and the screen must give up
    // after asking 30 times for the status.
    server.SetAnswer("/threads-handler", {.body = R"({"status":"running"})"});
    CountAsked("");
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_EQ(CountAsked("getThreadStatus"), 30);
    EXPECT_TRUE(stage.Logged("Could not finish monitoring run"));
}

TEST_F(Chat, KeepsAQuestionThatDidNotGetThrough) {
    OpenChat();
    server.SetFault("/threads-handler", {HttpFault::Kind::Wrong, 500});
    Ask(question);
    ASSERT_TRUE(Sees(HasTrouble));
    // A question that failed goes back into the box and leaves the history, so the learner loses
    // no words and sees none as sent.
    EXPECT_EQ(Screen().promptInput->Text(), question);
    EXPECT_EQ(History(), "");
    EXPECT_TRUE(Complained("Error: The server answered with status 500"));

    // It arrives, but the service's reply doesn't: sent again, it isn't asked twice.
    server.ClearFaults();
    // The thread is made beforehand, so that the single fault below falls on the message and not
    // on the creation of its thread.
    AIAssistantManager::CreateNewThread();
    ASSERT_TRUE(Sees([] { return !AIAssistantManager::GetSelectedThread().empty(); }));
    server.SetFault("/threads-handler", {HttpFault::Kind::Half, 0.5f, 1});
    Screen().Submit();
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_TRUE(Complained("Error: The connection was cut off"));
    EXPECT_EQ(Screen().promptInput->Text(), question);
    // Drops the first sending from the record; the zero below then means that trying again found
    // the question in the thread and sent no second one.
    CountAsked("");
    Screen().tryAgainBtn->Click();
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_EQ(CountAsked("addMessage"), 0);

    // Asked once more, it does not arrive at all: that is no reason to take the former one for it.
    server.SetFault("/threads-handler", {HttpFault::Kind::Wrong, 503, 1});
    Ask(question);
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_TRUE(Complained("Error: The server answered with status 503"));
    Screen().tryAgainBtn->Click();
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer + "[" + question + "]" + answer);

    // A well-formed reply that names no message. It must count as a failure, although nothing went
    // wrong on the way.
    server.SetAnswer("/threads-handler", {.body = R"({"error":"too many questions"})"});
    Ask("And now?");
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_EQ(Screen().promptInput->Text(), "And now?") << "an odd answer is no receipt";
    Complained("Error: The server answered with status 500");  // the lists that were still on their way
}

TEST_F(Chat, CanBeAskedWhenItsListsDidNotCome) {
    // The first two requests for assistants fail, and the third gets through. Trying again must
    // therefore fetch what was missing and still send the question.
    server.SetFault("/assistant-handler", {HttpFault::Kind::Wrong, 503, 2});
    Open("AssistantChat");
    ASSERT_TRUE(Sees(HasTrouble));
    Ask(question);
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_EQ(Screen().promptInput->Text(), question);
    Screen().tryAgainBtn->Click();
    ASSERT_TRUE(Sees([] { return !IsWaiting() && !AIAssistantManager::GetSelectedThread().empty(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_TRUE(Complained("Error: The server answered with status 503"));
}

TEST_F(Chat, ANewChatThatFailsDoesNotHideTheQuestionWrittenMeanwhile) {
    OpenChat();
    // The one fault is used up by the new chat that is requested next; the question asked
    // meanwhile has to get a thread of its own.
    server.SetFault("/threads-handler", {HttpFault::Kind::Wrong, 503, 1});
    Screen().UserRequestedNewThread();
    Ask(question);
    // Waits for either outcome, so that trouble shown wrongly is caught by the next check and not
    // by a wait that runs out.
    ASSERT_TRUE(Sees([] { return HasTrouble() || !AIAssistantManager::GetSelectedThread().empty(); }));
    EXPECT_FALSE(HasTrouble());
    EXPECT_TRUE(IsWaiting());
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_TRUE(Complained("Error: The server answered with status 503"));
}

TEST_F(Chat, SendsOnceHoweverQuickTheLearnerIs) {
    OpenChat();
    Write(question);
    CountAsked("");
    // Two clicks and a further Enter come before the service can answer. Only the first may send;
    // the later words stay in the box, and one thread and one addMessage are the result.
    Screen().submitBtn->Click();
    Screen().submitBtn->Click();
    Ask("Hello?");
    EXPECT_EQ(Screen().promptInput->Text(), "Hello?") << "waits for the answer";
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_EQ(CountAsked("addMessage"), 1);
    EXPECT_EQ(Screen().threadGUIs.size(), 1u);
}

TEST_F(Chat, GoesOnAfterTheScreenWasLeft) {
    OpenChat();
    for (const bool hasArrived : {false, true}) {  // or is being answered
        AIAssistantManager::SelectAssistant("nova");
        Ask(question);
        // In the first round the screen is left while the question is still being sent, in the
        // second only after it has arrived.
        ASSERT_TRUE(!hasArrived || Sees([] { return !AIAssistantManager::GetPromptOnItsWay(); }));
        // Leaving several times would show up as a doubled question or a lost wait if each return
        // started things anew.
        for (int times = 0; times < 3; ++times) {
            Open("Away");
            OpenChat();
        }
        EXPECT_EQ(History(), "[" + question + "]");
        EXPECT_TRUE(IsWaiting());
        ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
        EXPECT_EQ(History(), "[" + question + "]" + answer);
    }
}

TEST_F(Chat, RenewsATokenThatExpiresInTheMiddle) {
    OpenChat();
    Ask(question);
    // The question is through, so the single 401 meets the wait for the answer and not the
    // sending.
    ASSERT_TRUE(Sees([] { return !AIAssistantManager::GetPromptOnItsWay(); }));
    const std::string token = QelLoginManager::GetLoginToken();
    server.SetFault("/threads-handler", {HttpFault::Kind::Wrong, 401, 1});
    // Fetching a token goes by real time, hence the slower wait.
    ASSERT_TRUE(SeesInTime([] { return !IsWaiting(); }));
    EXPECT_EQ(History(), "[" + question + "]" + answer);
    EXPECT_NE(QelLoginManager::GetLoginToken(), token);

    // Makes the present token count as too old, so the next question needs a new one first. That
    // request is refused, and the question has to return to the box.
    QelLoginManager::lastTokenStartLife = -1;
    server.SetFault("/v1/token", {HttpFault::Kind::Wrong, 400});
    Ask("And now?");
    ASSERT_TRUE(Sees(HasTrouble));
    EXPECT_EQ(Screen().promptInput->Text(), "And now?");
    EXPECT_TRUE(Complained("Cannot use API, needs fresh login!"));
}

TEST_F(Chat, ShowsNobodyTheChatsOfAnother) {
    OpenChat();
    Ask(question);
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    // Half-written words belong to the learner too and must vanish on signing out, together with
    // the history and the list.
    Write("Half a quest");
    QelLoginManager::Logout();
    EXPECT_TRUE(Screen().signInFeedback->IsActive());
    EXPECT_EQ(History() + Screen().promptInput->Text(), "");
    EXPECT_TRUE(Screen().threadGUIs.empty());
    // Signing out with the chat open also empties the folder, so the thread seen again further
    // down has come from the service.
    EXPECT_TRUE(ListFiles(AIAssistantManager::GetMainAIThreadsFolder()).empty());

    // In place, by the form; then the chat goes on.
    Screen().signInBtn->Click();
    LoginGUIHandler& form = *QelLoginManager::guiHandler;
    ASSERT_TRUE(form.loginPopupEmailPass->IsActive());
    form.loginEmailInput->SetText("ana@example.org");
    form.loginPasswordInput->SetText("secret");
    form.loginPopupSubmitBtn->Click();
    ASSERT_TRUE(Sees([&] { return Screen().threadGUIs.size() == 1; }));
    // The title is waited for separately, as the thread's entry may appear before the text that
    // names it.
    EXPECT_TRUE(Sees([&] { return Screen().threadGUIs[0]->descriptionDisplayers[0]->Text() == question; }));
    EXPECT_FALSE(Screen().signInFeedback->IsActive());

    // Signed out elsewhere, the cache stays; it is nobody else's.
    Open("Away");
    EXPECT_EQ(ListFiles(AIAssistantManager::GetMainAIThreadsFolder()).size(), 1u);
    QelLoginManager::Logout();
    // A second account on the same device, with the first one's thread still in the folder, must
    // see an empty list.
    SignIn("bo@example.org");
    OpenChat();
    EXPECT_TRUE(Screen().threadGUIs.empty());
}

TEST_F(Chat, OpensItsListsOverThePageOfAPhone) {
    // On a narrow, upright screen the lists lie over the page and start closed, unlike on the wide
    // one set by the constructor.
    stage.SetScreen({390, 844});
    OpenChat();
    // Makes two threads, listed in the order of asking: index 0 is "Moon?", index 1 is "Sun?".
    for (const char* words : {"Moon?", "Sun?"}) {
        AIAssistantManager::SelectAssistant("nova");
        Ask(words);
        ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    }
    // A real touch at the control's centre, unlike Click, fails if something lies over it. The
    // frames before let the layout settle, those after let the touch take effect.
    const auto touch = [this](const Component* control) {
        stage.Frame(2);
        stage.EndTouch(stage.StartTouch(control->transform->As<RectTransform>()->WorldRect().Center()));
        stage.Frame(2);
    };
    EXPECT_FALSE(Screen().listsPanel->IsActive());
    touch(Screen().listsOpener->Get<Button>());
    ASSERT_TRUE(Screen().listsPanel->IsActive());
    touch(Screen().threadGUIs[0]->selectButton);
    EXPECT_FALSE(Screen().listsPanel->IsActive());
    EXPECT_TRUE(History().starts_with("[Moon?]")) << History();

    // One that isn't shown goes without a change of what is.
    touch(Screen().listsOpener->Get<Button>());
    // "Moon?" is on show and "Sun?" is deleted. The dialog's main button confirms it, and the
    // history must stay as it was.
    touch(Screen().threadGUIs[1]->deleteButton);
    touch(FindComponent<QelUIMessageHandler>()->mainButton);
    ASSERT_TRUE(Sees([] { return Screen().threadGUIs.size() == 1; }));
    EXPECT_TRUE(History().starts_with("[Moon?]"));
}

TEST_F(Chat, NamesFromTheServiceStayInTheirFolder) {
    OpenChat();
    // A thread and a message at once, so that it answers the questions for both.
    const std::string record = R"({"threadId":"../../escaped","assistantId":"nova","name":"<b>n","role":"assistant","messageId":"m",)"
                               R"("content":[{"text":{"value":"see sandbox:/x/..","annotations":[)"
                               R"({"type":"file_path","text":"sandbox:/x/..","file_path":{"file_id":"../../out"}}]}}]})";
    // The same body answers every action on this path. Its thread id and its file id both try to
    // climb out of the folder with "../".
    server.SetAnswer("/threads-handler", {.body = Concat("[", record, "]")});
    CountAsked("");
    AIAssistantManager::RefreshAIChatsOnline();
    const auto title = [] { return Screen().threadGUIs.empty() ? "" : Screen().threadGUIs[0]->descriptionDisplayers[0]->Layout().VisibleText(); };
    // The tag in the name has to be seen as plain letters; were it obeyed, the visible title would
    // be just "n".
    ASSERT_TRUE(Sees([&] { return title() == "<b>n"; })) << title();
    Screen().threadGUIs[0]->selectButton->Click();
    EXPECT_TRUE(Sees([] { return History() == "[see sandbox:/x/..]"; })) << History();
    // That nothing is fetched can't be waited for, so the stage runs on for a while to give a
    // download the chance to start.
    stage.Run(1);
    EXPECT_EQ(CountAsked("downloadFile"), 0);
    Open("Away");
    EXPECT_TRUE(ListFiles(AIAssistantManager::GetMainAIThreadsFolder()).empty());
    EXPECT_FALSE(FileExists(stage.Folder() + "/escaped"));
}

TEST_F(Chat, HoldsAVeryLongAnswer) {
    // Each line opens marks that find no partner. At 64 letters a line, the loop makes 78,125 of
    // them, enough to expose any search that runs to the end of the text for each mark.
    const std::string line = "A **long** line that *never closes with `marks_ and [brackets](\n";
    std::string text;
    while (text.size() < 5'000'000) text += line;
    WriteText(stage.Folder() + "/server/assistants/nova/answers/long.txt", "long\n" + text);
    OpenChat();
    Ask("A long one");
    ASSERT_TRUE(Sees([] { return !IsWaiting(); }));
    const auto entry = Screen().chatHistory.at(1);
    EXPECT_TRUE(entry->message->Layout().VisibleText().starts_with("A long line that *never closes with `marks_ and [brackets]("));
    const size_t before = entry->message->Text().size();
    // The label's text includes tags, so it may be longer than the first 12,000 letters of the
    // answer, but must stay far below the five million.
    EXPECT_LT(before, 40'000u);
    entry->moreButton->Click();
    // The second portion doubles the letters taken from the answer; half as much again is asked
    // for, as the tags don't grow evenly.
    EXPECT_GT(entry->message->Text().size(), before * 3 / 2);
}

TEST_F(Chat, ShowsEachKindOfMessage) {
    OpenChat();
    using Message = AssistantRecords::Message;
    // Two texts from a user become two entries, but the three of a code_interpreter are joined
    // into one, and one without content gives none. The unknown role "owl" is shown all the same.
    Screen().CreateThreadMessagesGUI({Message{.role = "user", .content = {"1 < 2 <b>", "two"}}, Message{.role = "code_interpreter", .content = {"a", "b", "c"}},
                                      Message{.role = "code_interpreter"}, Message{.role = "owl", .content = {"hoot"}}});
    EXPECT_EQ(History(), "[1 < 2 <b>][two][a\n\nOutput: b\n\nOutput: c][hoot]");

    // Measured while the box is empty; 3000 letters then make it grow from 60 to 180.
    const float lowest = Screen().promptInput->transform->As<RectTransform>()->Height();
    Write(std::string(3000, 'm'));
    stage.Frame(2);
    EXPECT_EQ(lowest, 60);
    EXPECT_EQ(Screen().promptInput->transform->As<RectTransform>()->Height(), 180);
}
