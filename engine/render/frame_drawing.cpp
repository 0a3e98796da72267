#include "engine/render/frame_drawing.h"

#include <algorithm>
#include <vector>

#include "engine/core/world.h"
#include "engine/platform/window.h"
#include "engine/render/gpu.h"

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

static uint64_t lastDrawn = 0;
static int drawnFrames = 0;

static uint64_t DescribeFrame() {
    DrawingStamp stamp;
    stamp.Add(ContextNumber());
    stamp.Add(WindowSize());
    for (const OverlayEntry& overlay : Overlays()) overlay.drawer->Describe(stamp);
    return stamp.Value();
}

static void DrawEverything() {
    DrawInto(nullptr);
    SetClip({});
    ClearTarget({0, 0, 0, 1});
    for (const OverlayEntry& overlay : Overlays()) {
        DrawInto(nullptr);
        overlay.drawer->Draw(WindowSize());
    }
    SetClip({});
}

static void DrawFrame() {
    if (!HasWindow()) return;
    const uint64_t wanted = DescribeFrame();
    if (wanted == lastDrawn) return;
    lastDrawn = wanted;
    ++drawnFrames;
    DrawEverything();
    ShowFrame();
}

static const FrameTask drawing(FrameStep::Drawing, &DrawFrame);

Picture CaptureScreen() {
    if (!HasWindow()) return {};
    DrawEverything();
    return ReadWindow();
}

int DrawnFrames() { return drawnFrames; }
