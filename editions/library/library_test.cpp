/*
 * Drives the library edition on a simulated stage: the stored profile, the tag filter, and a whole
 * visit by keyboard. The profile tests build a small scene of their own and read or plant the file
 * on disk; the tag test needs only one loaded component; the visit borrows the app's scenes and
 * content server from Road. ResetWorld() followed by a new load or StartApp() stands for a
 * restart, so whatever is still known afterwards must come from the disk.
 */
#include "editions/library/library.h"

#include "accounts/profile_key.h"
#include "accounts/progress/achievements.h"
#include "accounts/sign_in/login_manager.h"
#include "editions/library/library_home.h"
#include "editions/library/profile.h"
#include "editions/road.h"

// ---- the reader's profile ----

namespace {

struct ReaderProfile : testing::Test {
    Stage stage;
    const std::string path = stage.Folder() + "/NuveltaLogin/UserAccessInfo.txt";

    // The manager has to be there before LoadScene(), because it looks for a profile, and asks for
    // one, only when a scene has been loaded. The panel template is a bare object without the
    // login handler, so these tests can see that the question is put but can't fill in its forms.
    void Open() {
        stage.AddResource("Panel.xml", R"(<object name="Panel"/>)");
        stage.AddResource("scenes/Desk.xml", R"(<scene><object name="Root" rect="fill"><Canvas/><QelMCManager/></object></scene>)");
        stage.Load(R"(<object><NuveltaUserAccessManager loginPanelPrefab="template:Panel"/></object>)");
        LoadScene("Desk");
        stage.RunUntil([] { return FindObject("Root"); });
        stage.Frame(2);
    }
    static bool IsAsked() { return FindObject("NuveltaVossaraLoginPanel"); }
};

}  // namespace

TEST_F(ReaderProfile, IsKeptUntilTheReaderSignsOut) {
    Open();
    EXPECT_TRUE(IsAsked());
    bool isDone = false;
    NuveltaUserAccessManager::AttemptLogin("ana.lima@example.org", "secret", {stage.Owner(), [&] { isDone = true; }});
    // Record() waits two seconds before it writes and calls back: 1.9 is just too early, and 0.2
    // more makes 2.1.
    stage.Run(1.9f);
    EXPECT_FALSE(isDone);
    stage.Run(0.2f);
    EXPECT_TRUE(isDone);

    // The name is what stands before the "@". The third line is random, so only its length can be
    // compared: 9 + 21 characters with their line breaks, and 32 more, make 62.
    const auto lines = QelCryptoHelper::Decrypt(ReadText(path).value_or(""), ProfileKeyText()).value_or("");
    EXPECT_TRUE(lines.starts_with("ana.lima\nana.lima@example.org\n")) << lines;
    EXPECT_EQ(lines.size(), std::string("ana.lima\nana.lima@example.org\n").size() + 32);

    // OnCreate() empties the static fields, so the name found after this can only have been read
    // from the file.
    ResetWorld();
    Open();
    EXPECT_EQ(NuveltaUserAccessManager::GetUserName(), "ana.lima");
    EXPECT_FALSE(IsAsked());
    NuveltaUserAccessManager::RemoveUserLogin();
    EXPECT_FALSE(NuveltaUserAccessManager::IsUserLoggedIn());
    EXPECT_FALSE(FileExists(path));
}

TEST_F(ReaderProfile, AFileThatIsNobodysGoesAndTheQuestionComes) {
    const std::string key = ProfileKeyText(), digest(32, 'A');
    // The first two fail as texts that this key can't decipher. The third deciphers but splits
    // into four lines, and the fourth has its three lines with an empty one where the address
    // belongs.
    const std::pair<const char*, std::string> files[] = {
        {"no cipher", "Ana\nana@example.org"},
        {"another key", QelCryptoHelper::Encrypt("Ana\nana@example.org\n" + digest, "another key text")},
        {"four lines", QelCryptoHelper::Encrypt("Ana\nLima\nana@example.org\n" + digest, key)},
        {"no address", QelCryptoHelper::Encrypt("Ana\n\n" + digest, key)},
    };
    for (const auto& [what, text] : files) {
        SCOPED_TRACE(what);
        // A fresh world for each file, otherwise the panel of the previous round could still be
        // there and IsAsked() would prove nothing.
        ResetWorld();
        WriteText(path, text);
        Open();
        EXPECT_TRUE(stage.Logged("Failed to parse login file, will remove it."));
        EXPECT_FALSE(FileExists(path));
        EXPECT_TRUE(IsAsked());
    }
}

// ---- the shelves ----

// Each choice as it is made, then the toggles that are on and the tags that are shown.
TEST(LibraryTags, ShowEverythingOrExactlyOne) {
    Stage stage;
    auto* home = stage.Load<NuveltaMenuManager>(R"(<object rect="fill"><NuveltaMenuManager tagToggles="All; space; body"/>
        <object name="All"><Toggle isOn="true"/></object><object name="space"><Toggle isOn="true"/></object><object name="body"><Toggle isOn="true"/></object>
      </object>)");
    stage.Frame();
    // All steps act on the same home, each from the state that the one before has left, so their
    // order matters. The second press on "body" in a row switches the only chosen tag off, which
    // brings everything back. "All" is a toggle but never one of the shown tags.
    const std::tuple<const char*, const char*, const char*> steps[] = {
        {"All", "All space body ", "space body "},    // it can't be taken away
        {"space", "space ", "space "},                // out of all of them
        {"body", "body ", "body "},
        {"body", "All space body ", "space body "},
        {"body", "body ", "body "},
        {"All", "All space body ", "space body "},
    };
    for (const auto& [press, on, shown] : steps) {
        home->object->Child(press)->Get<Toggle>()->Switch();
        std::string areOn, tags;
        for (const SceneObject* toggle : home->object->Children()) areOn += toggle->Get<Toggle>()->IsOn() ? toggle->Name() + " " : "";
        for (const std::string& tag : home->currTagsShowing) tags += tag + " ";
        EXPECT_EQ(areOn, on) << press;
        EXPECT_EQ(tags, shown) << press;
    }
}

// ---- the whole visit ----

struct LibraryRoad : Road {
    // Road's constructor has run by now, so this replaces its description of the kettle with one
    // that names the library among the owners.
    LibraryRoad() {
        setenv("VOSSARA_edition", "NuveltaVossara", 1);
        Publish("Kettle", "type:Experience\ntags:space\nownerApps:Vossara;VossaraLibrary\ndependencies:Steam\n");
    }
    ~LibraryRoad() override { unsetenv("VOSSARA_edition"); }

    void Write(const std::string& field, const std::string& text) {
        TabTo(field);
        stage.Type(text);
    }
    void Visit(Int2 screen);
};

// From the very first start to a badge, the restart and the way out, by keyboard alone.
void LibraryRoad::Visit(Int2 screen) {
    stage.SetScreen(screen);
    way = Way::Keyboard;
    StartApp();
    Click("Ways/SignUp");
    // The form is still empty, and the name is the first thing it checks.
    Click("SignUpForm/Panel/Actions/Submit");
    EXPECT_TRUE(Sees("ShortSimpleAlertMessageBlocking")) << "without a name";
    stage.PressKey(Key::Escape);
    stage.Run(0.5f);
    // The spaces and the second name are there on purpose: the greeting further down must say just
    // "Ana".
    Write("SignUpForm/Panel/Name", " Ana Maria ");
    Write("SignUpForm/Panel/Email", "ana@example.org");
    // Four characters are exactly the fewest that the form accepts.
    Write("SignUpForm/Panel/Password", "1234");
    Write("SignUpForm/Panel/Again", "1234");
    stage.PressKey(Key::Enter);
    // Long enough for the two seconds that recording a profile takes.
    stage.Run(2.5f);
    for (const char* button : {"Next", "Next", "Next", "Start"}) Click(Concat("Tour/", button));

    ASSERT_TRUE(Sees("Shelves/Book"));
    EXPECT_EQ(Find("Bar/Profile/Caption")->Get<Label>()->Text(), "Hello, Ana!");
    Click("Shelves/Book/Cover/Download");
    Click("Shelves/Book/Cover/Open");
    Click("InitialLessonPanel/Card/Buttons/Start");
    Click("Buttons/Next");
    Click("Buttons/Done");
    Click("ShortYesNoDialogue/Panel/Buttons/Yes");
    ASSERT_TRUE(Sees("Shelves/Book/Cover/Progress"));
    EXPECT_EQ(ActiveSceneName(), "NuveltaMainSelectorMenu");

    ForgetAttribution();
    ResetWorld();
    StartApp();
    Click("Bar/Profile");
    ASSERT_TRUE(Sees("Reader/Badge/Percent"));
    EXPECT_EQ(Find("Reader/Badge/Percent")->Get<RichLabel>()->Text(), "100%");
    // This is an account apart from the library's profile. Signing out of the library has to end
    // it too, which is checked below.
    QelLoginManager::TryLogin("ana@example.org", "123456");  // as one does to ask the assistants
    ASSERT_TRUE(stage.RunUntil([] { return QelLoginManager::IsLoggedIn(); }));
    Click("Foot/SignOut");
    Click("ShortYesNoDialogue/Panel/Buttons/Yes");
    EXPECT_TRUE(Sees("Ways/SignUp"));
    EXPECT_FALSE(QelLoginManager::IsLoggedIn());
    // Ends when Logged() finds nothing more, which relies on each call using up the message it has
    // found.
    while (stage.Logged("")) {}
}
// The visit goes by names and focus instead of coordinates, so the same steps serve a wide and an
// upright screen.
TEST_F(LibraryRoad, LeadsToABadge) { Visit({1280, 720}); }
TEST_F(LibraryRoad, LeadsToABadgeOnAPhone) { Visit({1080, 2160}); }
