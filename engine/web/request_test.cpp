/*
 * Sends calls to a content server and checks both ends: what the request reports or leaves in the
 * folder, and which questions reached the server. The stage has to run frames for a request to get
 * done, so most tests go through Finished, which does that and hands the request back. Faults set
 * on the server make it fall silent, come late, break off or go on without end. The later tests
 * look at the folder as well, since part files and notes must not outlive their use.
 */
#include "engine/web/request.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <thread>

#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"

class Web : public testing::Test {
protected:
    WebRequest Finished(WebCall call) {
        WebRequest request(std::move(call));
        // The condition is asked again as the stage runs. A request that doesn't get done fails
        // the test here, and the caller still receives it.
        EXPECT_TRUE(stage.RunUntil([&] { return request.IsDone(); }));
        return request;
    }
    std::string Url(const std::string& path) const { return server.Address() + path; }
    HttpQuestion Question() {
        const auto questions = server.TakeQuestions();
        // Taking the questions also clears them, so the next call of this sees later ones. With a
        // redirect or several calls in between, the last question counts.
        return questions.empty() ? HttpQuestion() : questions.back();
    }

    // The order matters: the folder's path comes from the stage and the server is built on the
    // folder, so they are created downwards and destroyed upwards.
    Stage stage;
    const std::string folder = stage.Folder() + "/files";
    ContentServer server{folder};
};

TEST_F(Web, SendsEachKindOfCallAsAsked) {
    // The body is a byte-order mark of three bytes and "yes". Data keeps all 6 bytes, while Text
    // drops the mark.
    for (const char* path : {"/get", "/post", "/form", "/empty", "/file", "/put"})
        server.SetAnswer(path, {.body = "\xEF\xBB\xBFyes"});

    // The address holds a raw space and raw UTF-8, which must reach the server as the same text.
    // The line break in the token must not start a header of its own: the value arrives joined as
    // "abcother: 1".
    WebRequest request =
        Finished(WebCall::Get(Url("/get?name=Maths Apk&x=\xC3\xA9")).Header("token", "abc\r\nother: 1"));
    HttpQuestion question = Question();
    EXPECT_EQ(request.Text(), "yes");
    EXPECT_EQ(request.Data().size(), 6u);
    EXPECT_EQ(request.Progress(), 1);
    EXPECT_EQ(request.Header("content-length"), "6");
    EXPECT_EQ(question.Parameter("name"), "Maths Apk");
    EXPECT_EQ(question.Parameter("x"), "\xC3\xA9");
    EXPECT_EQ(question.Header("token"), "abcother: 1");
    EXPECT_EQ(question.Header("other"), "");

    Finished(WebCall::Post(Url("/post"), R"({"a":1})"));
    question = Question();
    EXPECT_EQ(question.method + question.body, R"(POST{"a":1})");
    EXPECT_EQ(question.Header("Content-Type"), "application/json; charset=UTF-8");

    // The fields must arrive in the order given, not sorted, and a space becomes %20 rather than a
    // plus sign.
    Finished(WebCall::PostForm(Url("/form"), {{"b", "1&2 ="}, {"a", "\xC3\xA9"}}));
    question = Question();
    EXPECT_EQ(question.body, "b=1%262%20%3D&a=%C3%A9");
    EXPECT_EQ(question.Header("Content-Type"), "application/x-www-form-urlencoded; charset=UTF-8");

    // An empty body is still a body: the server must be told a length of 0.
    EXPECT_TRUE(Finished(WebCall::PostForm(Url("/empty"), {})).Succeeded());
    EXPECT_EQ(Question().Header("Content-Length"), "0");

    const std::string content(3 << 20, 'z');
    WriteText(folder + "/lesson.zip", content);
    EXPECT_TRUE(Finished(WebCall::PostFile(Url("/file"), "file", folder + "/lesson.zip")).Succeeded());
    question = Question();
    EXPECT_EQ(question.File(), content);
    EXPECT_NE(question.body.find("name=\"file\"; filename=\"lesson.zip\""), std::string::npos);

    Finished(WebCall::Put(Url("/put"), {0, 1, 2}));
    question = Question();
    // The length of 3 is given because the first byte is zero; without it the string would end
    // there and be empty.
    EXPECT_EQ(question.method + question.body, "PUT" + std::string("\0\1\2", 3));
    EXPECT_EQ(question.Header("Content-Type"), "application/octet-stream");
}

// Asks from within a routine and notes the frames in which the call started and ended, so that
// tests can compare them. As the routine belongs to the component, destroying the object while it
// waits also ends the request inside it.
struct Caller : Component {
    std::string address, answer;
    int sentIn = 0, endedIn = 0;
    void OnCreate() override { sentIn = -1; }
    void Ask() { StartRoutine(AskAndWait()); }
    Routine AskAndWait() {
        sentIn = FrameNumber();
        WebRequest request(WebCall::Get(address));
        std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the answer is there before the frame is over
        // Even an answer that has already arrived must stay hidden here, as no new frame has
        // begun.
        EXPECT_FALSE(request.IsDone());
        co_await request;
        answer = request.Text();
        endedIn = FrameNumber();
    }
};
REGISTER_COMPONENT(Caller, FIELD(address));

TEST_F(Web, IsAwaitedByRoutinesAndEndsInALaterFrame) {
    server.SetAnswer("/a", {.body = "first"});
    auto* caller = SceneObject::Create("caller")->Add<Caller>();
    caller->address = Url("/a");
    caller->Ask();
    EXPECT_TRUE(stage.RunUntil([&] { return !caller->answer.empty(); }));
    EXPECT_EQ(caller->answer, "first");
    // Exactly one frame later: the answer came during the pause, so the first check in the next
    // frame finds it.
    EXPECT_EQ(caller->endedIn, caller->sentIn + 1);
}

TEST_F(Web, EndsTheCallWhenNobodyWaitsForItAnyMore) {
    server.SetFault("/a", {HttpFault::Kind::Silent});
    auto* caller = SceneObject::Create("caller")->Add<Caller>();
    caller->address = Url("/a");
    caller->Ask();
    // The silent call would run into its stall limit only after 30 seconds. Staying under 5 shows
    // that neither destroying its owner nor the next call waits for that.
    const auto start = std::chrono::steady_clock::now();
    caller->object->DestroyNow();
    server.ClearFaults();
    server.SetAnswer("/b", {.body = "second"});
    EXPECT_EQ(Finished(WebCall::Get(Url("/b"))).Text(), "second");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
}

TEST_F(Web, TellsThreeOutcomesApartWithoutGivingSecretsAway) {
    const std::string port = Url("").substr(Url("").rfind(':'));
    server.SetAnswer("/ok", {.body = "ok"});
    server.SetAnswer("/no", {.status = 403, .body = "why"});
    server.SetAnswer("/moved", {.status = 302, .headers = {{"Location", "/ok"}}});
    server.SetAnswer("/disk", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
    server.SetAnswer("/circle", {.status = 302, .headers = {{"Location", "/circle"}}});
    // Errors are compared as a whole, so a key from the address showing up in one would fail the
    // case. A redirect that can't be followed keeps its status of 302 but counts as no connection,
    // while a status of 0 means that no answer came at all. Names under .invalid are reserved and
    // don't resolve.
    const struct {
        std::string address;
        WebOutcome outcome;
        int status;
        std::string error;
    } cases[] = {
        {Url("/ok?key=SECRET"), WebOutcome::Answered, 200, ""},
        {Url("/moved"), WebOutcome::Answered, 200, ""},
        {Url("/no?key=SECRET"), WebOutcome::Refused, 403, "The server answered with status 403"},
        {Url("/missing?key=SECRET"), WebOutcome::Refused, 404, "The server answered with status 404"},
        {Url("/disk"), WebOutcome::NoConnection, 302, "This is no web address"},
        {Url("/circle"), WebOutcome::NoConnection, 302, "The server points in circles"},
        {"http://127.0.0.1:1/?key=SECRET", WebOutcome::NoConnection, 0, "The server can't be reached"},
        {"http://nowhere.invalid/?key=SECRET", WebOutcome::NoConnection, 0, "The server can't be found"},
        {"file:///etc/hostname", WebOutcome::NoConnection, 0, "This is no web address"},
        {"", WebOutcome::NoConnection, 0, "This is no web address"},
        {"tag.png", WebOutcome::NoConnection, 0, "This is no web address"},
    };
    for (const auto& each : cases) {
        const WebRequest request = Finished(WebCall::Get(each.address));
        EXPECT_EQ(request.Outcome(), each.outcome) << each.address;
        EXPECT_EQ(request.Status(), each.status) << each.address;
        EXPECT_EQ(request.Error(), each.error) << each.address;
    }
    // A refused call still hands over the body that came with the status.
    EXPECT_EQ(Finished(WebCall::Get(Url("/no"))).Text(), "why");
}

TEST_F(Web, KeepsATokenFromTheServerThatAnotherPointsTo) {
    ContentServer other(folder);
    other.SetAnswer("/ok", {.body = "ok"});
    server.SetAnswer("/moved", {.status = 307, .headers = {{"Location", other.Address() + "/ok"}}});
    // Without headers of its own, a call may follow to another server. This shows that the
    // redirect itself works, so the failure below comes from the token.
    EXPECT_EQ(Finished(WebCall::Get(Url("/moved"))).Text(), "ok");
    // Clears the question of the first call, so that the check at the end sees just the second.
    other.TakeQuestions();
    const WebRequest request = Finished(WebCall::Get(Url("/moved")).Header("token", "SECRET"));
    EXPECT_EQ(request.Error(), "The server points to another one");
    EXPECT_TRUE(other.TakeQuestions().empty());
}

TEST_F(Web, GivesUpOnServersThatNeverEnd) {
    server.SetAnswer("/flood", {.body = std::string(1 << 16, 'x')});
    server.SetAnswer("/drip", {.body = std::string(100, 'x')});
    server.SetFault("/flood", {HttpFault::Kind::Endless, 0});
    server.SetFault("/drip", {HttpFault::Kind::Endless, 0.05f});
    server.SetFault("/silent", {HttpFault::Kind::Silent});

    // Each call lowers the one limit that it is meant to hit and leaves the others at their
    // defaults. The drip keeps sending, so the stall limit of 30 seconds doesn't end it and its
    // total time of 1 second must.
    WebCall flood = WebCall::Get(Url("/flood")), drip = WebCall::Get(Url("/drip")),
            silent = WebCall::Get(Url("/silent"));
    flood.sizeLimit = 10 << 20;
    drip.timeLimit = 1;
    silent.stallLimit = 1;
    EXPECT_EQ(Finished(flood).Error(), "The answer is too large");
    // IntoFile changes flood itself, so the try into memory has to come first.
    EXPECT_EQ(Finished(flood.IntoFile(folder + "/flood")).Error(), "The answer is too large");
    EXPECT_EQ(Finished(drip).Error(), "The server took too long");
    EXPECT_EQ(Finished(silent).Error(), "The server took too long");
    // The flood into a file must take its part and note along when it fails.
    EXPECT_TRUE(ListFiles(folder).empty());
}

// ---- into files ----

static std::string Pattern(size_t size, int seed) {
    std::string text(size, '\0');
    // The same size and seed give the same bytes. Seeds 1 and 2 differ in just one byte of every
    // 8192, about 610 in 5,000,000, because the shift drops the low 13 bits. Tests therefore
    // compare whole contents; a look at the beginning could miss a mixture.
    for (size_t i = 0; i < size; ++i) text[i] = char((i * 2654435761u + unsigned(seed)) >> 13);
    return text;
}

TEST_F(Web, ContinuesAFileThatWasCutOffAndStartsAnewWhenItChanged) {
    const std::string path = folder + "/Zips/lesson.zip", content = Pattern(5'000'000, 1),
                      newer = Pattern(5'000'000, 2);
    WriteText(path, "the former one");
    server.SetAnswer("/lesson", {.body = content});
    // Cuts off after 0.6 of the content, 3,000,000 of 5,000,000 bytes, and does so once: the next
    // call gets through without clearing the fault.
    const HttpFault cutOff{HttpFault::Kind::Half, 0.6f, 1};

    server.SetFault("/lesson", cutOff);
    const WebRequest broken = Finished(WebCall::Get(Url("/lesson")).IntoFile(path));
    EXPECT_EQ(broken.Error(), "The connection was cut off");
    EXPECT_NEAR(broken.Progress(), 0.6, 0.01);
    // The former file stays readable under its name until the new one is whole.
    EXPECT_EQ(ReadText(path), "the former one");
    EXPECT_EQ(Question().Header("Range"), "");

    EXPECT_TRUE(Finished(WebCall::Get(Url("/lesson")).IntoFile(path)).Succeeded());
    // The part holds 3,000,000 bytes, yet the call asks from 2999999, one byte before its end. So
    // there is a byte to ask for even when a part is already complete.
    EXPECT_EQ(Question().Header("Range"), "bytes=2999999-");
    EXPECT_TRUE(ReadText(path) == content);
    EXPECT_EQ(ListFiles(folder + "/Zips").size(), 1u);

    server.SetFault("/lesson", cutOff);
    EXPECT_FALSE(Finished(WebCall::Get(Url("/lesson")).IntoFile(path)).Succeeded());
    // The new content has the same size, so the size can't give the change away. Joining the old
    // part to the new rest would fail the comparison below.
    server.SetAnswer("/lesson", {.body = newer});
    EXPECT_TRUE(Finished(WebCall::Get(Url("/lesson")).IntoFile(path)).Succeeded());
    EXPECT_TRUE(ReadText(path) == newer);

    server.SetFault("/lesson", cutOff);
    EXPECT_FALSE(Finished(WebCall::Get(Url("/lesson")).IntoFile(path)).Succeeded());
    // The part left behind now begins with the newer content but was noted for the other address,
    // so it must not be continued from here.
    server.SetAnswer("/lesson/2", {.body = content});  // another version for the same place
    EXPECT_TRUE(Finished(WebCall::Get(Url("/lesson/2")).IntoFile(path)).Succeeded());
    EXPECT_TRUE(ReadText(path) == content);
    EXPECT_EQ(ListFiles(folder + "/Zips").size(), 1u);
}

TEST_F(Web, KeepsTwoDownloadsOfOneFileApart) {
    const std::string content = Pattern(3'000'000, 3);
    server.SetAnswer("/icon", {.body = content});
    std::vector<WebRequest> requests;
    // All six are created before the first is waited for, so they can be under way together and
    // need parts of their own.
    for (int i = 0; i < 6; ++i) requests.emplace_back(WebCall::Get(Url("/icon")).IntoFile(folder + "/icon.png"));
    for (const WebRequest& request : requests) {
        EXPECT_TRUE(stage.RunUntil([&] { return request.IsDone(); }));
        EXPECT_EQ(request.Error(), "");
        // Checked after each one, as a later download may replace the file at any time and must do
        // so with whole content.
        EXPECT_TRUE(ReadText(folder + "/icon.png") == content);
    }
    EXPECT_EQ(ListFiles(folder).size(), 1u);
}

TEST_F(Web, PutsWhatWasAskedForBeforeWhatCanWait) {
    server.SetFault("/icon", {HttpFault::Kind::Late, 0.15f});
    std::vector<WebRequest> icons;
    for (int i = 0; i < 24; ++i) {
        WebCall call = WebCall::Get(Url(Concat("/icon", i)));
        call.canWait = true;
        icons.emplace_back(std::move(call));
    }
    // Once the first icon is done, the queue is known to be moving, and the lesson comes in behind
    // 23 others.
    EXPECT_TRUE(stage.RunUntil([&] { return icons[0].IsDone(); }));
    const WebRequest lesson = Finished(WebCall::Get(Url("/lesson")));
    // At most 8 of 24 done means that at least 16 icons were overtaken. Served in order, the
    // lesson would have come after them.
    EXPECT_LE(std::ranges::count_if(icons, [](const WebRequest& icon) { return icon.IsDone(); }), 8);
    // Those that can wait must still get their turn.
    EXPECT_TRUE(stage.RunUntil([&] { return std::ranges::all_of(icons, &WebRequest::IsDone); }));
}

TEST_F(Web, LeavesNothingBehindWhenTheFileCannotBeWritten) {
    server.SetAnswer("/large", {.body = Pattern(3'000'000, 4)});
    server.SetAnswer("/empty", {});
    rlimit former{};
    getrlimit(RLIMIT_FSIZE, &former);
    const rlimit full{1'000'000, former.rlim_max};  // fails as a full disk does
    // Going over the limit raises this signal, which ends the process by default. Ignored, it lets
    // write fail with an error that PartFile can report.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const WebRequest request = Finished(WebCall::Get(Url("/large")).IntoFile(folder + "/large"));
    // The limit holds for the whole process, so it is lifted before anything else is written. Just
    // the soft limit was lowered, which is why it may be raised again.
    setrlimit(RLIMIT_FSIZE, &former);
    EXPECT_EQ(request.Outcome(), WebOutcome::NoConnection);
    EXPECT_EQ(request.Error(), "The file can't be written: File too large");
    EXPECT_TRUE(ListFiles(folder).empty());

    // The body of a 404 must not end up under the name of the file.
    EXPECT_FALSE(Finished(WebCall::Get(Url("/missing")).IntoFile(folder + "/missing")).Succeeded());
    EXPECT_TRUE(ListFiles(folder).empty());
    EXPECT_TRUE(Finished(WebCall::Get(Url("/empty")).IntoFile(folder + "/empty")).Succeeded());
    // An empty answer still makes a file. A missing one would give no text at all, which differs
    // from "".
    EXPECT_EQ(ReadText(folder + "/empty"), "");
    EXPECT_EQ(ListFiles(folder).size(), 1u);
}
