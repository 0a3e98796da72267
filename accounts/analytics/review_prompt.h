#pragma once
#include <string>

#include "engine/core/component.h"

// The dialog that asks learners, after some long visits, to rate the app or to tell what they miss. Each of its buttons
// closes it; all but "later" are answers, after which it never comes again. QelAnalyticsHandler counts and remembers.
class QelRequestFeedbackPopupHandler : public Component {
public:
    std::string reviewURLsTranslationFile = "core";
    std::string reviewURLAndroidTag = "feedbackRequestReviewURLAndroid";
    std::string reviewURLIOSTag = "feedbackRequestReviewURLIOS";
    std::string reviewURLWindowsTag = "feedbackRequestReviewURLWindows";
    std::string critiqueURLTag = "feedbackRequestCritiqueURL";
    Ref<SceneObject> reviewButton;  // not seen where the platform has no store to rate the app in

    void UserWillGiveReview();
    void UserWillGiveFeedback();
    void UserWillGiveNoFeedback();
    void UserRequestedRemindLater() { object->Destroy(); }

    std::string GetReviewURL() const;
    std::string GetCritiqueURL() const;

    void OnStart() override;
};

// Decides after a task done well whether the platform's own rating request is due.
class QelRequestReviewHandler : public Component {
public:
    static Ref<QelRequestReviewHandler> instance;

    float lastTaskScore = 0;
    float minTestScoreToRequest = 0.8f;  // until the configuration is asked

    static void ConsiderRequestingReview();
    static void RegisterLastTaskScore(float score);

    void OnCreate() override;
};
