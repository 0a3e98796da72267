#pragma once
#include <string>

#include "engine/core/callback.h"
#include "engine/core/component.h"

// Signs in with an account at Google. The consent page opens in the browser; the code that it gives goes to a relay,
// which hands it on to the app that asks with the same device and call. Nobody's account of this app changes by it.
class GoogleSSO : public Component {
public:
    struct User {
        std::string name, email;
    };
    Event<const User*> onAnswer;  // none: nobody has signed in

    static bool IsOffered();  // the settings for it are there
    void LogIntoGoogle();

private:
    struct Settings {
        std::string clientID, clientSecret, relay, passPhrase;
        static Settings Read();
        bool IsComplete() const { return !clientID.empty() && !clientSecret.empty() && !relay.empty() && !passPhrase.empty(); }
    };

    Routine GoogleSSOTry();
    void OpenGoogleAuthPageOnBrowser(const std::string& deviceID, const std::string& callID) const;
    Routine GetUserToken(std::string code);

    Settings settings;
};
