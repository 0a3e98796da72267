#include "engine/render/frame_drawing.h"

#include <malloc.h>

#include <algorithm>
#include <vector>

#include "engine/core/world.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/gpu.h"
#include "engine/render/scene_drawing.h"

void DrawingStamp::AddBytes(const void* data, size_t size) {
    const auto* bytes = static_cast<const char*>(data);
    while (size) {
        uint64_t part = 0;
        const size_t length = std::min(size, sizeof part);
        std::memcpy(&part, bytes, length);
        value_ = (value_ ^ part) * 0x9FB21C651E98DF25;
        value_ ^= value_ >> 32;
        bytes += length;
        size -= length;
    }
}

struct OverlayEntry {
    int order;
    OverlayDrawer* drawer;
};

static std::vector<OverlayEntry>& Overlays() {
    static auto& overlays = *new std::vector<OverlayEntry>;
    return overlays;
}

OverlayDrawer::OverlayDrawer(int order) {
    const auto place = std::ranges::upper_bound(Overlays(), order, {}, &OverlayEntry::order);
    Overlays().insert(place, {order, this});
}

OverlayDrawer::~OverlayDrawer() {
    std::erase_if(Overlays(), [this](const OverlayEntry& entry) { return entry.drawer == this; });
}

static uint64_t lastScene = 0, lastOverlays = 0;
static int drawnFrames = 0;

static void DrawOverlays(bool sceneIsNew) {
    ShowScene(sceneIsNew);
    for (const OverlayEntry& overlay : Overlays()) {
        DrawInto(nullptr);
        SetClip({});
        overlay.drawer->Draw(WindowSize());
    }
    SetClip({});
}

static uint64_t SceneStamp(bool& always) {
    DrawingStamp stamp;
    stamp.Add(ContextNumber());
    stamp.Add(WindowSize());
    always = DescribeScene(stamp);
    return stamp.Value();
}

// Chooses how often and how finely a moving picture is drawn. One that rests is always fine.
class Pace {
public:
    DrawDetail Detail() const { return detail_; }
    // Without a graphics card a moving scene takes all processors: 30 pictures a second are enough there. What changes
    // only once is shown at once.
    bool CanWait() const { return inMotion_ >= kMotion && SinceLast() < kShortest && IsDrawnByProcessor(); }
    void SceneMoved() {
        if (scene_ != ActiveSceneName()) *this = {};  // it may be lighter
        scene_ = ActiveSceneName();
        seconds_ += inMotion_ ? SinceLast() : TheClock().realFrameTime;
        drawnAt_ = TheClock().realTime;
        still_ = 0;
        ++inMotion_;
        if (++moving_ < kFrames) return;
        Choose(seconds_ > kFrames * kSlow);
        moving_ = 0;
        seconds_ = 0;
    }
    bool IsRestNew() {  // time for the fine picture
        inMotion_ = 0;
        moving_ = 0;
        seconds_ = 0;
        return ++still_ == kRest;
    }

private:
    // A machine that was busy for a moment gets finer pictures again. Where that fails, the next try waits twice as long.
    void Choose(bool isSlow) {
        const double now = TheClock().realTime;
        if (isSlow && detail_ != DrawDetail::Coarse) {
            detail_ = DrawDetail(int(detail_) + 1);
            patience_ *= 2;
        } else if (!isSlow && detail_ != DrawDetail::Fine && now - chosenAt_ > patience_) {
            detail_ = DrawDetail(int(detail_) - 1);
        } else {
            return;
        }
        chosenAt_ = now;
    }

    static constexpr int kFrames = 12, kRest = 6, kMotion = 3;
    static constexpr float kSlow = 1 / 25.f, kShortest = 1 / 35.f;  // seconds from picture to picture

    float SinceLast() const {
        const double seconds = TheClock().realTime - drawnAt_;
        return seconds < 0 ? kShortest : float(seconds);  // the clock began anew
    }

    DrawDetail detail_ = DrawDetail::Fine;
    int inMotion_ = 0;  // pictures since the last rest
    int moving_ = 0, still_ = 0;
    float seconds_ = 0;
    double drawnAt_ = 0, chosenAt_ = 0;
    double patience_ = 1;  // seconds
    std::string scene_;
};
static Pace pace;
static DrawDetail drawnDetail = DrawDetail::Fine;

static void DrawCameras(DrawDetail detail) {
    DrawScene(detail);
    drawnDetail = detail;
    bool always = false;
    lastScene = SceneStamp(always);  // drawing into textures has changed those that show them
}

// Where no camera is left, such as in the home after a lesson. What the lesson showed goes some frames after it.
static void GiveMemoryBack() {
    constexpr int kWait = 20;
    static int without = 0;
    without = RunningCameras().empty() ? without + 1 : 0;
    if (without != kWait) return;
    FreeSceneMemory();
    malloc_trim(0);  // else what is free now stays with the app
}

// The cameras' picture is kept, so that a moving interface doesn't draw the scene again.
static void DrawFrame() {
    if (!HasWindow()) return;
    GiveMemoryBack();
    bool always = false;
    const uint64_t scene = SceneStamp(always);
    bool sceneChanged = always || scene != lastScene;
    if (sceneChanged && pace.CanWait()) return;  // the interface waits, too: what stands above a model moves with it
    if (sceneChanged) {
        pace.SceneMoved();
        DrawCameras(pace.Detail());
    } else if (pace.IsRestNew() && drawnDetail != DrawDetail::Fine) {
        sceneChanged = true;
        DrawCameras(DrawDetail::Fine);
    }

    DrawingStamp overlays;  // they may show what cameras just drew into textures
    for (const OverlayEntry& overlay : Overlays()) overlay.drawer->Describe(overlays);
    if (!sceneChanged && overlays.Value() == lastOverlays) return;
    lastOverlays = overlays.Value();
    ++drawnFrames;
    DrawOverlays(sceneChanged);
    ShowFrame();
}

static const FrameTask drawing(FrameStep::Drawing, &DrawFrame);

Picture CaptureScreen() {
    if (!HasWindow()) return {};
    bool always = false;
    const bool isShown = SceneStamp(always) == lastScene;
    DrawScene();
    if (isShown) lastScene = SceneStamp(always);
    DrawOverlays(true);
    return ReadWindow();
}

int DrawnFrames() { return drawnFrames; }
