#include "engine/render/frame_drawing.h"

#include <algorithm>
#include <vector>

#include "engine/core/world.h"
#include "engine/platform/window.h"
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

static void DrawOverlays() {
    ShowScene();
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

// The cameras' picture is kept, so that a moving interface doesn't draw the scene again.
static void DrawFrame() {
    if (!HasWindow()) return;
    bool always = false;
    const uint64_t scene = SceneStamp(always);
    const bool sceneChanged = always || scene != lastScene;
    if (sceneChanged) {
        DrawScene();
        lastScene = SceneStamp(always);  // drawing into textures has changed those that show them
    }

    DrawingStamp overlays;  // they may show what cameras just drew into textures
    for (const OverlayEntry& overlay : Overlays()) overlay.drawer->Describe(overlays);
    if (!sceneChanged && overlays.Value() == lastOverlays) return;
    lastOverlays = overlays.Value();
    ++drawnFrames;
    DrawOverlays();
    ShowFrame();
}

static const FrameTask drawing(FrameStep::Drawing, &DrawFrame);

Picture CaptureScreen() {
    if (!HasWindow()) return {};
    bool always = false;
    const bool isShown = SceneStamp(always) == lastScene;
    DrawScene();
    if (isShown) lastScene = SceneStamp(always);
    DrawOverlays();
    return ReadWindow();
}

int DrawnFrames() { return drawnFrames; }
