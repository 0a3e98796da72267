#pragma once
#include <memory>

#include "engine/math/shapes.h"

class Texture;

// What cameras draw into: colours and depth with several samples for each pixel, so that edges have no stairs.
class Surface {
public:
    Surface(Int2 size, int samples);
    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    Int2 Size() const { return size_; }
    int Samples() const { return samples_; }
    bool IsAlive() const;  // false once its window is closed
    void Bind();
    void CopyTo(Texture* target, Rect area, Int2 corner);  // none: the window
    void Show();                                           // fills the window
    void ShowAgain();                                      // the same picture as before: cheaper
    void TakeFrom(Texture& picture, Rect area);            // fills the area

private:
    Int2 size_;
    int samples_;
    unsigned framebuffer_ = 0, buffers_[2] = {};
    int context_ = 0;
    std::unique_ptr<Surface> merged_;  // what has several samples, with one
};

void FillTarget();                       // runs the shader in use on every pixel of the viewport
void CopyPicture(Texture& from, Texture* to);  // stretched to fit

// The driver that draws by processor keeps deleted textures with the lists it once drew them from, until it needs those
// lists again. This makes it use them all; it takes a moment.
void MakeDriverForget();
