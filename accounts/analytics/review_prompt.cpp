/*
 * Counts long scene visits in the preferences, shows the review dialog when enough have come
 * together, and carries out the learner's answer. QelAnalyticsHandler does the counting and
 * remembers the answer, while the popup's buttons look up an address for the platform and call
 * back into its static methods. Because both values are preferences, the count and the answer
 * outlast a run. QelRequestReviewHandler is separate: it compares the last task score with a
 * configured minimum and logs the outcome.
 */
#include "accounts/analytics/review_prompt.h"

#include "accounts/analytics/analytics.h"
#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "foundation/core/configuration.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelRequestFeedbackPopupHandler, FIELD(reviewURLsTranslationFile), FIELD(reviewURLAndroidTag), FIELD(reviewURLIOSTag),
                   FIELD(reviewURLWindowsTag), FIELD(critiqueURLTag), FIELD(reviewButton), METHOD(UserWillGiveReview),
                   METHOD(UserWillGiveFeedback), METHOD(UserWillGiveNoFeedback), METHOD(UserRequestedRemindLater));
REGISTER_COMPONENT(QelRequestReviewHandler);

static constexpr const char* kVisits = "RequestReviewDataScenesVisited";
static constexpr const char* kAnswered = "RequestReviewDataRequested";
static constexpr float kBeforeDialog = 1;

Ref<QelRequestReviewHandler> QelRequestReviewHandler::instance;

// ---- counting ----

void QelAnalyticsHandler::RequestReviewAddSceneVisited() {
    if (!requestReview || GetIntPreference(kAnswered) == 1) return;
    const int visits = GetIntPreference(kVisits) + 1;
    // With the default of 3, the first two visits store 1 and 2; the third stores 0 and starts the
    // dialog. Starting over at 0 means a learner who chose "later" is asked again after three more
    // visits.
    const bool isDue = visits >= reviewRequestVisitsPerRequest;
    SetPreference(kVisits, isDue ? 0 : visits);
    SavePreferences();
    if (isDue) StartRoutine(ShowReviewRequest());
}

Routine QelAnalyticsHandler::ShowReviewRequest() {
    const Ref<SceneObject> dialog = QelResourceManager::GetResource("QelReviewRequestDialogue");
    if (!dialog) {
        LogError("Could not show request for review, the prefab was not found");
        co_return;
    }
    co_await Seconds(kBeforeDialog);
    // Looked up after the wait, so the dialog goes into the content that is open now, not into
    // what was open when the visit was counted. Without content no dialog appears, and the count
    // has already started over.
    SceneObject* root = QelMCManager::ContentObject();
    if (dialog && root) dialog->Copy(root)->SetActive(true);
}

// ---- answers ----

static void RememberAnswer() {
    SetPreference(kAnswered, 1);
    SavePreferences();
}

// False when it doesn't open: then nobody was sent anywhere.
static bool SendUserTo(const std::string& URL, const char* errorWithoutAddress) {
    // Stored before the address is tried, so a missing address or one that fails to open still
    // ends the asking.
    RememberAnswer();
    if (!URL.empty()) return OpenAddress(URL);
    LogError(errorWithoutAddress);
    return false;
}

void QelAnalyticsHandler::RequestReviewDirectUserToReview(const std::string& URL) {
    // The event is recorded after the address has opened, so it counts learners who were really
    // sent on.
    if (!SendUserTo(URL, "Could not show request for review, the URL was not found")) return;
    RegisterEvent("PositiveReviewRequested");
    LogInfo("Sent user to review page!");
}

void QelAnalyticsHandler::RequestReviewDirectUserToFeedback(const std::string& URL) {
    if (!SendUserTo(URL, "Could not show feedback for review, the URL was not found")) return;
    RegisterEvent("NegativeReviewRequested");
    LogInfo("Sent user to feedback page!");
}

void QelAnalyticsHandler::RequestReviewUserDenyFeedback() {
    RememberAnswer();
    LogInfo("User declined to give feedback/review!");
}

void QelAnalyticsHandler::ClearRequestReviewData() {
    // Without stored values the next visit counts as the first, and an earlier answer no longer
    // blocks the dialog.
    DeletePreference(kVisits);
    DeletePreference(kAnswered);
    SavePreferences();
}

// ---- the dialog ----

void QelRequestFeedbackPopupHandler::OnStart() {
    // Platforms without a case in GetReviewURL yield an empty address, and their button is hidden
    // here.
    if (reviewButton) reviewButton->SetActive(!GetReviewURL().empty());
}

std::string QelRequestFeedbackPopupHandler::GetReviewURL() const {
    const auto address = [this](const std::string& term) { return QelTranslator::GetTerm(reviewURLsTranslationFile, term); };
    switch (RunningPlatform()) {
        case Platform::Android: return address(reviewURLAndroidTag);
        case Platform::IPhonePlayer: return address(reviewURLIOSTag);
        case Platform::WindowsPlayer:
        case Platform::WindowsEditor: return address(reviewURLWindowsTag);
        default: return "";
    }
}

std::string QelRequestFeedbackPopupHandler::GetCritiqueURL() const {
    return QelTranslator::GetTerm(reviewURLsTranslationFile, critiqueURLTag);
}

void QelRequestFeedbackPopupHandler::UserWillGiveReview() {
    // The static calls need no analytics handler: the answer is stored and the page opened without
    // one, and just the event is dropped.
    QelAnalyticsHandler::RequestReviewDirectUserToReview(GetReviewURL());
    object->Destroy();
}

void QelRequestFeedbackPopupHandler::UserWillGiveFeedback() {
    QelAnalyticsHandler::RequestReviewDirectUserToFeedback(GetCritiqueURL());
    object->Destroy();
}

void QelRequestFeedbackPopupHandler::UserWillGiveNoFeedback() {
    QelAnalyticsHandler::RequestReviewUserDenyFeedback();
    object->Destroy();
}

// ---- after a task ----

void QelRequestReviewHandler::OnCreate() {
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
}

void QelRequestReviewHandler::RegisterLastTaskScore(float score) {
    LogInfo("Registering task score as ", score);
    // Without an instance the score is dropped, not kept for one created later.
    if (instance) instance->lastTaskScore = score;
}

void QelRequestReviewHandler::ConsiderRequestingReview() {
    LogInfo("Considering review request...");
    if (!instance || !ConfigurationHandler::GetPropertyBool("requestReviewFromUser")) return;
    // The minimum is read anew at each call, replacing the default of the field. The comparison is
    // strict: a score of 0.8 against a minimum of 0.8 does not pass, 0.9 does.
    instance->minTestScoreToRequest = ConfigurationHandler::GetPropertyFloat("minScoreForReview");
    // No platform that the app runs on so far has a rating request of its own.
    if (instance->minTestScoreToRequest < instance->lastTaskScore) LogInfo("Will attempt apple's stars review request");
}
