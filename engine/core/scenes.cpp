/*
 * Replaces the running scene with another one over several frames. LoadScene gets the content from
 * the library and queues it, UpdateScenes looks at the queue, and Replace tears down the old scene
 * and brings in the new one. The caller shares the SceneLoad with the queue and reads progress,
 * success or failure from it. Kept objects survive because only the ordinary roots are destroyed.
 */
#include <algorithm>

#include "engine/core/world.h"
#include "engine/core/world_state.h"

namespace {

struct Pending {
    std::shared_ptr<SceneLoad> load;
    std::unique_ptr<SceneContent> content;
    int askedInFrame = 0;
};

struct Scenes {
    SceneLibrary library;
    std::vector<std::string> buildList;
    std::string active;
    std::vector<Pending> pending;
    Event<> onCleared;
    Event<const std::string&> onLoaded;
};

}  // namespace

static Scenes& TheScenes() {
    // Made at first use and never deleted, so code that runs while the program exits can still
    // reach it.
    static Scenes* scenes = new Scenes;
    return *scenes;
}

void SetSceneLibrary(SceneLibrary library) { TheScenes().library = std::move(library); }
void SetBuildScenes(std::vector<std::string> names) { TheScenes().buildList = std::move(names); }
const std::vector<std::string>& BuildScenes() { return TheScenes().buildList; }
bool IsSceneComing() { return !TheScenes().pending.empty(); }
const std::string& ActiveSceneName() { return TheScenes().active; }
Event<const std::string&>& OnSceneLoaded() { return TheScenes().onLoaded; }

Event<>& OnSceneCleared() { return TheScenes().onCleared; }

int ActiveSceneIndex() {
    const auto& list = TheScenes().buildList;
    const auto found = std::ranges::find(list, TheScenes().active);
    return found == list.end() ? -1 : int(found - list.begin());
}

// Never returns null: for an unknown name the load comes back with `failed` already set and
// nothing is queued.
std::shared_ptr<SceneLoad> LoadScene(const std::string& name) {
    Scenes& scenes = TheScenes();
    auto load = std::make_shared<SceneLoad>();
    load->name = name;
    auto content = scenes.library ? scenes.library(name) : nullptr;
    if (content) {
        scenes.pending.push_back({load, std::move(content), FrameNumber()});
    } else {
        LogError("LoadScene: there is no scene ", name);
        load->failed = true;
    }
    return load;
}

std::shared_ptr<SceneLoad> LoadScene(int buildIndex) {
    const auto& list = TheScenes().buildList;
    // An index outside the list, say 7, becomes the name "number 7", so it normally ends in the
    // same error as an unknown name.
    return LoadScene(buildIndex >= 0 && buildIndex < int(list.size()) ? list[buildIndex] : Concat("number ", buildIndex));
}

void GoLive(const std::vector<SceneObject*>& roots) {
    World& world = TheWorld();
    // All roots are listed before the first one enters, so code that runs on entering finds the
    // list complete.
    for (SceneObject* root : roots) world.AddRoot(root);
    world.EnterTogether(roots);
}

static void Replace(const Pending& next) {
    World& world = TheWorld();
    world.unloading = true;
    world.DestroyAll(world.roots);
    world.DestroyDoomed();
    world.DestroyAll(world.roots);  // what came in while the old scene went
    world.unloading = false;
    world.FreeMemory();
    // Called between the scenes: the old roots are gone and the new ones not yet made.
    TheScenes().onCleared();

    const std::vector<SceneObject*> roots = next.content->Make();
    // Set before GoLive, so code that runs as the objects enter already reads the new scene's
    // name.
    TheScenes().active = next.load->name;
    GoLive(roots);
    // The load is marked as finished before the listeners hear of it.
    next.load->progress = 1;
    next.load->done = true;
    TheScenes().onLoaded(TheScenes().active);
    next.load->onDone();
}

void UpdateScenes() {
    Scenes& scenes = TheScenes();
    for (size_t i = 0; i < scenes.pending.size();) {
        Pending& pending = scenes.pending[i];
        // A scene asked for in this frame waits at least until the next one, even if its content
        // is ready.
        if (pending.askedInFrame == FrameNumber()) {
            ++i;
        } else if (pending.content->HasFailed()) {
            pending.load->failed = true;
            scenes.pending.erase(scenes.pending.begin() + long(i));
        } else if (pending.content->IsReady()) {
            // Moved out and erased before Replace, because listeners called there may ask for
            // another scene; that would grow `pending` and leave the reference dangling.
            const Pending next = std::move(pending);
            scenes.pending.erase(scenes.pending.begin() + long(i));
            return Replace(next);  // another one that is ready goes live in the next frame
        } else {
            pending.load->progress = pending.content->Progress();
            ++i;
        }
    }
}
