#pragma once
#include "accounts/sign_in/google_sso.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// The real ways to sign in at the first start: with the learner's account, a new one, or one at Google. Whatever service
// fails, the learner can go on without an account.
class FirstRunAccountChoice : public Component {
public:
    using Place = RectTransform;

    Ref<Button> loginBtn, registerBtn, googleBtn;
    Ref<SceneObject> cancelBtn;  // may be hidden at first, where the app wants an account
    Ref<SceneObject> waiting, waitingForBrowser, failed;
    Ref<SceneObject> testBtn;    // preview apps only

    void OnStart() override;

private:
    void AccountChanged();
    void AskGoogle();
    void GoogleAnswered(const GoogleSSO::User* user);
    void SetBusy(bool busy);
    void Failed();

    Ref<GoogleSSO> google;
    bool wasTrying = false;
};
