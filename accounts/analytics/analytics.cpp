/*
 * Queues named events in memory and posts them to PostHog as JSON batches from a timed routine.
 * RegisterEvent is static, so callers need no handler at hand; scene changes feed it too. OnCreate
 * reads the configuration, takes in the file of the last run and starts the sending, and SendBatch
 * removes events once the server has accepted them. Pause, loss of focus and the end of the app
 * write the queue to that file, which a successful send deletes.
 */
#include "accounts/analytics/analytics.h"

#include <chrono>
#include <cstdio>
#include <ctime>

#include "engine/content/cipher.h"
#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/web/request.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/viewer_selection.h"

REGISTER_COMPONENT(QelAnalyticsHandler, FIELD(useAnalytics), FIELD(requestReview), FIELD(reviewRequestVisitsPerRequest),
                   FIELD(reviewRequestMinTimeInScene));
REGISTER_COMPONENT(QelAnalyticsGOListener, METHOD(RegisterSimpleEvent), METHOD(RegisterEventWithCurrentTime));

static constexpr float kFirstBatch = 30, kBetweenBatches = 300;
static constexpr size_t kMostEvents = 20000;

Ref<QelAnalyticsHandler> QelAnalyticsHandler::instance;
std::string QelAnalyticsHandler::posthogEndpoint, QelAnalyticsHandler::posthogApiKey;
std::string QelAnalyticsHandler::sessionID;

static std::string CachePath() { return PersistentFolder() + "/analytics_cache.json"; }

// "2024-03-05T14:07:09.1234567Z"
static std::string TimeStamp() {
    using namespace std::chrono;
    const auto now = system_clock::now().time_since_epoch();
    const std::time_t second = duration_cast<seconds>(now).count();
    // Units of 100 ns within the second: 123,456,700 ns / 100 gives 1,234,567, and the remainder
    // drops the whole seconds. The padding below keeps seven digits, so 42 becomes .0000042.
    const long long ticks = duration_cast<nanoseconds>(now).count() / 100 % 10'000'000;
    std::tm date{};
    gmtime_r(&second, &date);
    char text[64];
    const size_t length = std::strftime(text, sizeof text, "%Y-%m-%dT%H:%M:%S", &date);
    std::snprintf(text + length, sizeof text - length, ".%07lldZ", ticks);
    return text;
}

static std::string DeviceId() {
    const auto ids = SecurityHelper::GetUniqueDeviceIds();
    return ids.empty() ? UniqueDeviceId() : ids.front();
}

void QelAnalyticsHandler::RegisterEvent(const std::string& eventName, const Parameters& parameters) {
    if (!instance || !instance->useAnalytics) return;
    Json properties = Json::Object({{"app", ConfigurationHandler::GetAppName()},
                                    {"session_id", sessionID},
                                    {"platform", PlatformName(RunningPlatform())}});
    // Set after the standard properties, so a parameter named app, session_id or platform replaces
    // the standard value.
    for (const auto& [key, value] : parameters) properties.Set(key, value);
    instance->eventQueue.push_back(Json::Object(
        {{"event", eventName}, {"distinct_id", DeviceId()}, {"timestamp", TimeStamp()}, {"properties", std::move(properties)}}));
}

void QelAnalyticsGOListener::RegisterEventWithCurrentTime(const std::string& eventName) {
    QelAnalyticsHandler::RegisterEvent(eventName, {{"Time", GameTime()}});
}

// ---- the run of the app ----

void QelAnalyticsHandler::OnCreate() {
    // A second handler destroys itself before it touches the shared state. OnDestroy and SaveCache
    // compare with instance for the same reason: a duplicate must not write the file.
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
    if (!useAnalytics) return;
    posthogEndpoint = ConfigurationHandler::GetPropertyRawValue("posthogEndpoint");
    posthogApiKey = ConfigurationHandler::GetPropertyRawValue("posthogApiKey");
    // Both values are needed. Clearing the flag silences RegisterEvent and SaveCache as well, and
    // neither the scene listener nor the routine is started.
    useAnalytics = !posthogEndpoint.empty() && !posthogApiKey.empty();
    if (!useAnalytics) return;

    sessionID = RandomGuid();
    // Has to follow sessionID, which is copied into the event. Cached events go behind this one
    // and keep the properties they were saved with.
    RegisterEvent("ApplicationStarted");
    LoadCache();
    OnSceneLoaded().Add(this, &QelAnalyticsHandler::SceneWasLoaded);
    lastSceneName = ActiveSceneName();
    sceneStartTime = GameTime();
    StartRoutine(SendPeriodically());
}

void QelAnalyticsHandler::OnDestroy() {
    if (instance.Get() != this) return;
    // Records the visit still under way first, so that the save below includes it.
    if (!lastSceneName.empty()) RegisterVisit();
    SaveCache();
}

void QelAnalyticsHandler::OnPause(bool paused) {
    // A mobile system may end a paused app without calling OnDestroy, so the queue goes to disk
    // now.
    if (paused) SaveCache();
}
void QelAnalyticsHandler::OnFocus(bool focused) {
    if (!focused) SaveCache();
}

void QelAnalyticsHandler::RegisterVisit() {
    RegisterEvent("SceneVisited", {{"scene", lastSceneName}, {"duration", GameTime() - sceneStartTime}});
}

void QelAnalyticsHandler::SceneWasLoaded(const std::string& name) {
    if (!useAnalytics) return;
    // Loading the same scene again records no visit but restarts the clock.
    if (!lastSceneName.empty() && lastSceneName != name) {
        RegisterVisit();
        const bool isLong = GameTime() - sceneStartTime > reviewRequestMinTimeInScene;
        if (isLong && lastSceneName.find("MainSelector") == std::string::npos) RequestReviewAddSceneVisited();
    }
    // Time in the viewer is recorded under the chosen experience instead of the scene's own name.
    lastSceneName = name == "GenericContentViewer" ? ViewerSelection::experience : name;
    sceneStartTime = GameTime();
}

// ---- from one run to the next ----

void QelAnalyticsHandler::SaveCache() {
    if (instance.Get() != this || !useAnalytics) return;
    // 20,000 events are still written; at 20,001 the queue is emptied, and the next check returns
    // without touching the file.
    if (eventQueue.size() > kMostEvents) {
        LogInfo("[AnalyticsMenager]: Clearing out eventQueue, too large. Should doublecheck analytics workflow.");
        eventQueue.clear();
    }
    if (eventQueue.empty()) return;
    std::string error;
    const Json all = Json::Array({eventQueue.begin(), eventQueue.end()});
    if (!WriteText(CachePath(), all.Write(), &error)) LogWarning("Failed to save analytics cache: ", error);
}

void QelAnalyticsHandler::LoadCache() {
    if (!FileExists(CachePath())) return;
    std::string error;
    const auto text = ReadText(CachePath(), &error);
    if (!error.empty()) LogWarning("Failed to load analytics cache: ", error);
    if (!text) return;
    const Json cached = Json::Parse(*text);
    if (!cached.IsNull()) {
        const char* fault = cached.IsArray() ? nullptr : "it is no list";
        for (const Json& event : cached.Items()) {
            if (!event.IsObject()) fault = "an element is no event";
        }
        // Returns before the insertion and the deletion, so one wrong element keeps the whole list
        // out of the queue and the file in place.
        if (fault) return LogWarning("Failed to load analytics cache: ", fault);
        eventQueue.insert(eventQueue.end(), cached.Items().begin(), cached.Items().end());
    }
    DeleteFile(CachePath());
}

// ---- sending ----

Routine QelAnalyticsHandler::SendPeriodically() {
    co_await Seconds(kFirstBatch);
    while (true) {
        // Waiting for the batch to end keeps two sends from overlapping and taking the same
        // events.
        if (!eventQueue.empty()) co_await SendBatch();
        co_await Seconds(kBetweenBatches);
    }
}

Routine QelAnalyticsHandler::SendBatch() {
    // The batch is a copy and count its length, because events registered during the request land
    // behind these. With 5 sent and 2 added meanwhile, the erase takes 5 and leaves 2.
    const size_t count = eventQueue.size();
    const Json events = Json::Array({eventQueue.begin(), eventQueue.end()});
    const Json batch = Json::Object({{"api_key", posthogApiKey}, {"batch", events}});
    const WebRequest request(WebCall::Post(posthogEndpoint, batch.Write(), "application/json"));
    co_await request;
    if (!request.Succeeded()) {
        LogWarning("PostHog send failed: ", request.Error());
        co_return;
    }
    LogInfo("PostHog: Events sent successfully.");
    // The queue may have been emptied or have grown meanwhile.
    eventQueue.erase(eventQueue.begin(), eventQueue.begin() + std::ptrdiff_t(std::min(count, eventQueue.size())));
    // The file may hold events that were just sent; left there, the next run would load and send
    // them again.
    if (FileExists(CachePath()) && !DeleteFile(CachePath())) {
        LogWarning("Failed to delete analytics cache: ", CachePath());
    }
}
