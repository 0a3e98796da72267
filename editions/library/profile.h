#pragma once
#include <string>

#include "engine/core/component.h"
#include "foundation/core/app_identity.h"

class NuveltaLoginPanelUIHandler;
using QelCryptoHelper = SecurityHelper;  // enciphers the profile

// Who reads in the library: a name and an address that never leave this device. As long as nobody has written them down,
// each screen asks for them.
class NuveltaUserAccessManager : public Component {
public:
    static Ref<NuveltaUserAccessManager> instance;
    static constexpr const char *loginFilesFolder = "/NuveltaLogin/", *loginFileName = "UserAccessInfo.txt";
    static std::string currLoginName, currLoginEmail, currLoginPassHash;

    Ref<SceneObject> loginPanelPrefab;
    Ref<NuveltaLoginPanelUIHandler> myLoginPanel;

    static bool IsUserLoggedIn() { return !currLoginEmail.empty(); }
    static const std::string& GetUserName() { return currLoginName; }
    static const std::string& GetUserEmail() { return currLoginEmail; }

    // Without a server nobody can be refused: the second callback is for one that may come.
    static void AttemptSignup(const std::string& name, const std::string& email, const std::string& password, Callback<> successCallback,
                              Callback<const std::string&> failCallback = {});
    static void AttemptLogin(const std::string& email, const std::string& password, Callback<> successCallback,
                             Callback<const std::string&> failCallback = {});
    static void RemoveUserLogin();  // signs out and opens the screen anew
    static void RemoveLogin();      // only forgets what is kept for the next start

    void OnCreate() override;

private:
    void NewSceneLoaded();
    static bool ParseLoginFile();
    Routine CreateLoginPopup();
    Routine Record(std::string name, std::string email, Callback<> successCallback);
    static void CreateSigninFile(const std::string& name, const std::string& email, const std::string& passwordHash);
};
