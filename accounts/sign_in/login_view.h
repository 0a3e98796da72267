/*
 * Declares the view that a scene fills with its buttons, fields and icons. OnStart connects them
 * and subscribes to the account's status; after that, clicks and status changes drive everything.
 */
#pragma once
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

// Shows who is signed in, and asks for e-mail and password. The account's own state is QelLoginManager's.
class LoginGUIHandler : public Component {
public:
    // The first two show only when signed out, the third only when signed in.
    Ref<SceneObject> requestLoginBtn, loadingGraphic, loggedInFeedback;
    std::vector<Ref<TextGraphic>> loggedInEmailTxts;
    std::vector<Ref<SceneObject>> refreshTokenBtns, refreshingTokenIcons, freshTokenIcons;
    Ref<Button> logoutBtn;

    Ref<SceneObject> loginPopupEmailPass;
    Ref<InputField> loginEmailInput, loginPasswordInput;
    Ref<Button> loginPopupCancelBtn, loginPopupSubmitBtn, loginRegisterNewUserBtn, loginForgotPasswordBtn;

    Ref<SceneObject> registerUserPopup;
    Ref<InputField> emailInputRegisterUser, passwordInputRegisterUser, passwordConfirmInputRegisterUser;
    Ref<Button> registerPopupCancelBtn, registerPopupSubmitBtn;

    Ref<SceneObject> forgotPasswordPopup;
    Ref<InputField> emailInputForgotPassword;
    Ref<Button> forgotPasswordCancelBtn, forgotPasswordSubmitBtn;

    // Listed by METHOD in the REGISTER_COMPONENT of the .cpp, so renaming one means changing it
    // there too.
    void UserRequestedLogin();
    void RefreshLoginGUIStatus();
    void UserSubmittedLogin();
    void UserRequestedRegister();
    void UserSubmitedRegister();
    void UserRequestedForgotPassword();
    void UserSubmitedForgotPassword();

    void OnStart() override;

private:
    void ClearPasswords();
    Routine StayOnTop();

    // The state at the last refresh; comparing with it tells a real sign-in or sign-out from other
    // status calls.
    bool wasLoggedIn = false;
};
