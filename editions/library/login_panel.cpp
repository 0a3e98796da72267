/*
 * Runs the panel that asks who reads: a routine slides the introducing pages along while two
 * buttons open the forms. A submitted form is checked field by field, then its texts go to
 * NuveltaUserAccessManager, which answers later through a callback. Until then the visible loading
 * panel is the busy flag, and further submissions are ignored. Success destroys the whole panel;
 * failure hides the forms and the loading panel and shows a message.
 */
#include "editions/library/login_panel.h"

#include <algorithm>

#include "editions/library/profile.h"
#include "engine/data/theme.h"
#include "engine/ui/utf8.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/template_parts.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(NuveltaLoginPanelUIHandler, FIELD(mainScreenPanel), FIELD(signupBtn), FIELD(loginBtn), FIELD(pagesHolder),
                   FIELD(pagesCount), FIELD(pageIndicators), FIELD(timePerPage), FIELD(timeForTransition), FIELD(signupPanel),
                   FIELD(signupNameInput), FIELD(signupEmailInput), FIELD(signupPasswordInput), FIELD(signupPasswordConfirmInput),
                   FIELD(signupSubmitBtn), FIELD(loginPanel), FIELD(loginEmailInput), FIELD(loginPasswordInput), FIELD(loginSubmitBtn),
                   FIELD(loadingPanel));

static constexpr size_t kFewestLetters = 4;
static constexpr float kShortestStay = 0.5f, kAlertTime = 3;

// A field that isn't assigned reads as empty, so the checks treat it like one that was left blank.
static std::string TextOf(const Ref<InputField>& field) { return field ? field->Text() : ""; }

static void Alert(const std::string& text) {
    // Nothing reads this local. It works by its lifetime, so it has to stand before the message is
    // made.
    const ThemeVariant look("library");
    QelUIMessageHandler::ShowSimpleAlert(text, QelTranslator::GetTerm("NuveltaTerms", "loginPopupOk"), "ShortSimpleAlertMessageBlocking",
                                         kAlertTime, true);
}
// Once the message is read, its reader writes into the field that it means.
static void AskFor(const Ref<InputField>& field, const char* term) {
    if (field) field->Focus();
    Alert(QelTranslator::GetTerm("NuveltaTerms", term));
}

// Buttons are optional, and one that the template lacks is just not bound. The page routine runs
// beside the forms and has no end of its own.
void NuveltaLoginPanelUIHandler::OnStart() {
    if (signupBtn) signupBtn->onClick.Add(this, [this] { Show(signupPanel, true); });
    if (loginBtn) loginBtn->onClick.Add(this, [this] { Show(loginPanel, true); });
    if (signupSubmitBtn) signupSubmitBtn->onClick.Add(this, &NuveltaLoginPanelUIHandler::SignupSubmitted);
    if (loginSubmitBtn) loginSubmitBtn->onClick.Add(this, &NuveltaLoginPanelUIHandler::LoginSubmitted);
    StartRoutine(CyclePages());
}

// ---- the forms ----

void NuveltaLoginPanelUIHandler::SignupSubmitted() {
    const std::string name = TextOf(signupNameInput), email = TextOf(signupEmailInput), password = TextOf(signupPasswordInput);
    if (IsBusy()) return;
    // Trimming serves the check alone: " Ana " is passed on with its spaces, while a name of
    // nothing but spaces is turned down.
    if (Trim(name).empty()) return AskFor(signupNameInput, "loginPopupProvideName");
    if (Trim(email).empty()) return AskFor(signupEmailInput, "loginPopupProvideEmail");
    // Counts characters, not bytes: four accented letters suffice, though they may take eight
    // bytes in UTF-8. A short password and a differing repetition get the same message.
    if (CountCharacters(password) < kFewestLetters || password != TextOf(signupPasswordConfirmInput)) return AskFor(signupPasswordInput, "loginPopupProvidePass");
    // Must come before the attempt, since IsBusy() looks at this panel: a second press during the
    // wait would otherwise start a second attempt.
    Show(loadingPanel, true);
    NuveltaUserAccessManager::AttemptSignup(name, email, password, {this, &NuveltaLoginPanelUIHandler::SuccessfulLoginOrSignupCallback},
                                            {this, &NuveltaLoginPanelUIHandler::FailedLoginOrSignupCallback});
}

// Whoever has no address counts as nobody and would stay outside for good.
void NuveltaLoginPanelUIHandler::LoginSubmitted() {
    const std::string email = TextOf(loginEmailInput);
    if (IsBusy()) return;
    if (Trim(email).empty()) return AskFor(loginEmailInput, "loginPopupProvideEmail");
    Show(loadingPanel, true);
    NuveltaUserAccessManager::AttemptLogin(email, TextOf(loginPasswordInput),
                                           {this, &NuveltaLoginPanelUIHandler::SuccessfulLoginOrSignupCallback},
                                           {this, &NuveltaLoginPanelUIHandler::FailedLoginOrSignupCallback});
}

void NuveltaLoginPanelUIHandler::SuccessfulLoginOrSignupCallback() {
    LogInfo("LOGIN SUCCESS");
    object->Destroy();
}

void NuveltaLoginPanelUIHandler::FailedLoginOrSignupCallback(const std::string& errorCode) {
    // Hiding the loading panel also ends the busy state, so a form can be sent again.
    for (const auto* panel : {&loadingPanel, &loginPanel, &signupPanel}) Show(*panel, false);
    Alert(errorCode);
}

// ---- the pages ----

Routine NuveltaLoginPanelUIHandler::CyclePages() {
    if (!pagesHolder) co_return;
    ShowIndicator();
    while (true) {
        // The time is set from outside, so zero or a negative number is raised to half a second;
        // the default of 3 stays as it is.
        co_await Seconds(std::max(timePerPage, kShortestStay));
        // Three pages go 0, 1, 2, 0. The test keeps a count of zero away from the remainder, which
        // would be undefined.
        pageShowing = pagesCount > 0 ? (pageShowing + 1) % pagesCount : pageShowing + 1;
        co_await MoveTo(pageShowing);
        ShowIndicator();
    }
}

// A page is as wide as the holder's parent, so its anchors move by whole numbers.
Routine NuveltaLoginPanelUIHandler::MoveTo(int page) {
    const Vec2 min = pagesHolder->AnchorMin(), max = pagesHolder->AnchorMax();
    // Page 2 puts the left anchor at -2; a holder three pages wide then reaches from -2 to 1, and
    // its last third fills the view. The width is kept, and the horizontal offsets are zeroed so
    // that the edges lie exactly on the anchors.
    const float width = max.x - min.x, target = float(-page);
    const auto place = [&](float left) {
        pagesHolder->SetAnchors({left, min.y}, {left + width, max.y});
        pagesHolder->SetOffsetMin({0, pagesHolder->OffsetMin().y});
        pagesHolder->SetOffsetMax({0, pagesHolder->OffsetMax().y});
    };
    // The way back to the first page takes half the time, 0.25 seconds by default.
    const float duration = page == 0 ? timeForTransition / 2 : timeForTransition;
    // Counts the time that is left. From page 0 to 1 in 0.5 seconds, with 0.25 left, the place is
    // -1 + 1 * 0.5 = -0.5. A duration of zero skips the loop and with it the division.
    for (float left = duration - FrameTime(); left > 0; left -= FrameTime()) {
        place(target + (min.x - target) * (left / duration));
        co_await NextFrame();
    }
    // The loop stops short of the end, so the exact place is set here and no remainder adds up
    // from page to page.
    place(target);
}

void NuveltaLoginPanelUIHandler::ShowIndicator() {
    for (int i = 0; i < int(pageIndicators.size()); ++i) Show(pageIndicators[size_t(i)], i == pageShowing);
}
