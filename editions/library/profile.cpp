/*
 * Keeps the current reader in static fields and in one enciphered file. After a scene has loaded,
 * the single manager, which outlives scene changes, is content with a reader in memory, else tries
 * the file, else puts up the login panel. Signing up and logging in both lead to Record(), which
 * waits, fills the fields, writes the file and calls back. Signing out undoes this and loads the
 * scene again, which brings the question back.
 */
#include "editions/library/profile.h"

#include "accounts/profile_key.h"
#include "editions/library/login_panel.h"
#include "engine/content/cipher.h"
#include "engine/core/world.h"
#include "engine/platform/files.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/scene_loader.h"

REGISTER_COMPONENT(NuveltaUserAccessManager, FIELD(loginPanelPrefab), METHOD(RemoveUserLogin), METHOD(RemoveLogin));

static constexpr float kTimeToRecord = 2, kTimeToSettle = 1;
static constexpr int kFramesToSettle = 3;

Ref<NuveltaUserAccessManager> NuveltaUserAccessManager::instance;
std::string NuveltaUserAccessManager::currLoginName, NuveltaUserAccessManager::currLoginEmail, NuveltaUserAccessManager::currLoginPassHash;

static std::string ProfilePath() {
    // The folder's constant has a slash at both ends, so nothing is put between the parts.
    return PersistentFolder() + NuveltaUserAccessManager::loginFilesFolder + NuveltaUserAccessManager::loginFileName;
}

void NuveltaUserAccessManager::OnCreate() {
    // A second manager removes itself before it touches the static fields or listens for scenes;
    // otherwise it would wipe the reader and ask twice.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    // Static fields outlive the component, so a new manager starts from nobody and reads the file
    // again.
    currLoginName = currLoginEmail = currLoginPassHash = "";
    OnSceneLoaded().Add(this, [this](const std::string&) { NewSceneLoaded(); });
}

// ---- who is there ----

void NuveltaUserAccessManager::NewSceneLoaded() {
    if (IsUserLoggedIn()) return;
    if (FileExists(ProfilePath())) {
        if (ParseLoginFile()) return;
        LogError("Failed to parse login file, will remove it.");
        // Not RemoveUserLogin(), which would load the scene again from within the handler of a
        // loaded scene.
        RemoveLogin();
    }
    // The first scene is left again at once, with all that somebody would have typed.
    if (ActiveSceneIndex() != 0) StartRoutine(CreateLoginPopup());
}

// One without an address is nobody's: it would keep the question away and let nobody in.
bool NuveltaUserAccessManager::ParseLoginFile() {
    const auto profile = QelCryptoHelper::Decrypt(ReadText(ProfilePath()).value_or(""), ProfileKeyText());
    if (!profile) return false;
    const auto lines = Split(*profile, '\n');
    // The lines are name, address and a third text. "Ana", nothing and a digest are three lines
    // too, but are refused for the missing address. The fields are set only after every check, so
    // a refused file leaves them empty.
    if (lines.size() != 3 || lines[1].empty()) return false;
    currLoginName = lines[0];
    currLoginEmail = lines[1];
    currLoginPassHash = lines[2];
    return true;
}

Routine NuveltaUserAccessManager::CreateLoginPopup() {
    SceneObject* root = QelMCManager::ContentObject();
    if (!root || !loginPanelPrefab) co_return;
    const Ref<SceneObject> panel = loginPanelPrefab->Copy(root);
    panel->SetName("NuveltaVossaraLoginPanel");
    panel->SetActive(true);
    myLoginPanel = panel->Get<NuveltaLoginPanelUIHandler>();
    float passed = 0;
    // Both limits must be met: at half a second per frame one second is over after two frames, but
    // a third is still awaited. The panel is tested in each round because it may be destroyed
    // during the wait.
    for (int frames = 0; panel && (frames < kFramesToSettle || passed < kTimeToSettle); ++frames) {
        panel->MoveToLast();  // the scene is still making what it shows
        co_await NextFrame();
        passed += FrameTime();
    }
    if (myLoginPanel && myLoginPanel->mainScreenPanel) myLoginPanel->mainScreenPanel->SetActive(true);
}

// ---- in and out ----

void NuveltaUserAccessManager::AttemptSignup(const std::string& name, const std::string& email, const std::string& /*password*/,
                                             Callback<> successCallback, Callback<const std::string&> /*failCallback*/) {
    // The routine needs a living component to run on; without a manager nothing is recorded and no
    // callback comes.
    if (instance) instance->StartRoutine(instance->Record(name, email, std::move(successCallback)));
}

void NuveltaUserAccessManager::AttemptLogin(const std::string& email, const std::string& password, Callback<> successCallback,
                                            Callback<const std::string&> failCallback) {
    AttemptSignup(email.substr(0, email.find('@')), email, password, std::move(successCallback), std::move(failCallback));
}

// Name and address are taken by value, because the routine goes on after its caller has returned
// and references could dangle.
Routine NuveltaUserAccessManager::Record(std::string name, std::string email, Callback<> successCallback) {
    co_await Seconds(kTimeToRecord);
    // Nothing ever asks for the password again, so its place is taken by chance: a digest would only help somebody who
    // steals the file and tries the same password elsewhere.
    constexpr int kDigits = 32;
    // Comes before the callback, so that whoever is called already finds the reader logged in.
    CreateSigninFile(name, email, RandomLetters(kDigits, "0123456789ABCDEF"));
    successCallback();
}

void NuveltaUserAccessManager::CreateSigninFile(const std::string& name, const std::string& email, const std::string& passwordHash) {
    // A name such as "Ana\nLima" would make four lines, and ParseLoginFile() would refuse the file
    // at the next start.
    currLoginName = ReplaceAll(name, "\n", " ");  // lines part the fields of the file
    currLoginEmail = ReplaceAll(email, "\n", " ");
    currLoginPassHash = passwordHash;
    const std::string profile = Concat(currLoginName, "\n", currLoginEmail, "\n", currLoginPassHash);
    std::string error;
    if (!WriteSecret(ProfilePath(), QelCryptoHelper::Encrypt(profile, ProfileKeyText()), &error)) {
        LogWarning("The profile lasts until the app ends, it can't be written: ", error);
    }
}

void NuveltaUserAccessManager::RemoveUserLogin() {
    // File and fields have to be gone before the scene is loaded, or NewSceneLoaded() would still
    // find the reader and not ask.
    RemoveLogin();
    currLoginName = currLoginEmail = currLoginPassHash = "";
    if (QelSceneManager::instance) QelSceneManager::instance->LoadScene(ActiveSceneName());
}

void NuveltaUserAccessManager::RemoveLogin() { DeleteFile(ProfilePath()); }
