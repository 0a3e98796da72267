#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/component.h"

// The parts of a frame, in their order. Engine modules take their turn in them:
//   static const FrameTask layout(FrameStep::Layout, &LayOutCanvases);
enum class FrameStep {
    Input,         // the snapshot; a loaded scene goes live after it
    Starts,
    Events,        // pointer and keys to the interface, then to colliders
    FixedSteps,    // as many as fit; contacts after each
    Updates,
    Routines,      // and delayed calls, finished requests and loads
    Animations,
    LateUpdates,
    Destructions,
    Layout,
    Drawing,
    End,           // routines that wait for the end of the frame
};

struct FrameTask {
    FrameTask(FrameStep step, void (*task)(), int order = 0);  // below 0: before the core's own part of the step
};

// Runs one frame that lasted so many seconds of real time.
void RunFrame(float realSeconds);

// ---- scenes ----

// One scene on its way in, read while the old one runs on.
class SceneContent {
public:
    virtual ~SceneContent() = default;
    virtual bool IsReady() = 0;                       // asked once a frame
    virtual float Progress() const { return 0; }      // 0 to 1
    virtual bool HasFailed() const { return false; }  // the old scene then stays
    virtual std::vector<SceneObject*> Make() = 0;     // root objects outside the world, in file order
};
using SceneLibrary = std::function<std::unique_ptr<SceneContent>(const std::string& name)>;  // none: unknown name
void SetSceneLibrary(SceneLibrary library);
void SetBuildScenes(std::vector<std::string> names);
const std::vector<std::string>& BuildScenes();

class SceneLoad : public Tracked {
public:
    std::string name;
    Event<> onDone;  // the new scene's creations are over, its starts come next

    float Progress() const { return progress; }
    bool IsDone() const { return done; }
    bool HasFailed() const { return failed; }

    float progress = 0;
    bool done = false, failed = false;
};

// The new scene goes live at the beginning of a later frame; whoever asked runs on in the old one until then.
// An unknown name is logged, and the scene stays.
std::shared_ptr<SceneLoad> LoadScene(const std::string& name);
std::shared_ptr<SceneLoad> LoadScene(int buildIndex);
bool IsSceneComing();                          // one that was asked for is still being read
const std::string& ActiveSceneName();
int ActiveSceneIndex();                        // -1 where it isn't in the build list
Event<>& OnSceneCleared();                     // the old one is gone, nothing of the new one is there yet
Event<const std::string&>& OnSceneLoaded();    // after the creations, before the starts

// Makes objects live as a loaded scene does: creations and enablings sorted by class order, then file order.
void GoLive(const std::vector<SceneObject*>& roots);

// ---- the app ----
Tracked* App();       // owner of listeners that live as long as the program
bool IsAppRunning();  // false from quitting on
bool IsSceneUnloading();
void QuitApp();       // after this frame
bool IsQuitAsked();
void EndApp();        // destroys everything, kept objects last
void TellPause(bool paused);
void TellFocus(bool focused);

// An empty world for the next test.
void ResetWorld();
