#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

// Asks who reads: pages that introduce the library, and the forms to sign up and to come back.
class NuveltaLoginPanelUIHandler : public Component {
public:
    using Place = RectTransform;

    Ref<SceneObject> mainScreenPanel;  // seen once the panel has settled
    Ref<Button> signupBtn, loginBtn;

    Ref<RectTransform> pagesHolder;  // as wide as all pages side by side
    int pagesCount = 3;
    std::vector<Ref<SceneObject>> pageIndicators;
    int pageShowing = 0;
    float timePerPage = 3, timeForTransition = 0.5f;

    Ref<SceneObject> signupPanel;
    Ref<InputField> signupNameInput, signupEmailInput, signupPasswordInput, signupPasswordConfirmInput;
    Ref<Button> signupSubmitBtn;
    Ref<SceneObject> loginPanel;
    Ref<InputField> loginEmailInput, loginPasswordInput;
    Ref<Button> loginSubmitBtn;
    Ref<SceneObject> loadingPanel;

    void SignupSubmitted();
    void LoginSubmitted();
    void SuccessfulLoginOrSignupCallback();
    void FailedLoginOrSignupCallback(const std::string& errorCode);

    void OnStart() override;

private:
    Routine CyclePages();
    Routine MoveTo(int page);
    void ShowIndicator();
    bool IsBusy() const { return loadingPanel && loadingPanel->IsActiveSelf(); }
};
