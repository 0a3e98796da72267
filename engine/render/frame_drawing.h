#pragma once
#include <cstdint>
#include <cstring>

#include "engine/platform/picture.h"

// One place draws the frame: first the cameras in their order, then what lies above them, such as the interface. Each
// frame only says what it would draw. When that equals what was drawn last, the picture stays and nothing is done.

// Sums up what would be drawn. Equal sums mean equal pictures.
class DrawingStamp {
public:
    template <class T>
        requires std::is_trivially_copyable_v<T>
    void Add(const T& value) {
        AddBytes(&value, sizeof value);
    }
    void AddBytes(const void* data, size_t size);
    uint64_t Value() const { return value_; }

private:
    uint64_t value_ = 0x9E3779B97F4A7C15;
};

// Something that covers the cameras' picture. Lower order numbers are drawn first.
class OverlayDrawer {
public:
    explicit OverlayDrawer(int order = 0);
    virtual ~OverlayDrawer();

    virtual void Describe(DrawingStamp& stamp) = 0;  // cheap, every frame
    virtual void Draw(Int2 targetSize) = 0;          // the target is bound; its state is whatever it was
};

// The whole window as it stands in this frame, without opacity. Best after the frame's end has come (EndOfFrame).
Picture CaptureScreen();

int DrawnFrames();  // so far: idle frames don't count
