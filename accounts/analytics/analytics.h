#pragma once
#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "engine/content/json.h"
#include "engine/core/component.h"

// Records what happens in the app and sends it in batches every few minutes, where the configuration names an endpoint
// and a key; else nothing is recorded. What could not be sent yet is kept in a file from one run to the next.
class QelAnalyticsHandler : public Component {
public:
    using Parameters = std::vector<std::pair<std::string, Json>>;

    static Ref<QelAnalyticsHandler> instance;
    static std::string posthogEndpoint, posthogApiKey;
    static std::string sessionID;  // of this run of the app

    bool useAnalytics = true;
    bool requestReview = false;              // learners are asked to rate the app
    int reviewRequestVisitsPerRequest = 3;   // after so many visits
    float reviewRequestMinTimeInScene = 30;  // that lasted longer than this
    std::deque<Json> eventQueue;  // oldest first
    std::string lastSceneName;
    float sceneStartTime = 0;

    static void RegisterEvent(const std::string& eventName, const Parameters& parameters = {});

    // ---- asking for a review, see review_prompt.h ----
    void RequestReviewAddSceneVisited();
    static void RequestReviewDirectUserToReview(const std::string& URL);
    static void RequestReviewDirectUserToFeedback(const std::string& URL);
    static void RequestReviewUserDenyFeedback();
    static void ClearRequestReviewData();  // it may ask again

    void OnCreate() override;
    void OnDestroy() override;
    void OnPause(bool paused) override;
    void OnFocus(bool focused) override;

private:
    void SceneWasLoaded(const std::string& name);
    void RegisterVisit();
    void SaveCache();
    void LoadCache();
    Routine ShowReviewRequest();
    Routine SendPeriodically();
    Routine SendBatch();
};

// For controls and animations that report an event by themselves.
class QelAnalyticsGOListener : public Component {
public:
    void RegisterSimpleEvent(const std::string& eventName) { QelAnalyticsHandler::RegisterEvent(eventName); }
    void RegisterEventWithCurrentTime(const std::string& eventName);
};
