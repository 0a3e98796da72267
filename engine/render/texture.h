#pragma once
#include <memory>

#include "engine/core/value_type.h"
#include "engine/platform/picture.h"

enum class TextureFilter { Smooth, Pixels };
enum class TextureWrap { Clamp, Repeat, Mirror };
ENUM_NAMES(TextureFilter, Smooth, Pixels)
ENUM_NAMES(TextureWrap, Clamp, Repeat, Mirror)

// A picture that shaders can read, or one that cameras draw into. It reaches the graphics device when it is first
// drawn, so it works without a window. Colours are those of the file, not multiplied by their opacity.
class Texture : public Asset {
public:
    Texture() = default;
    explicit Texture(Picture picture);
    ~Texture() override;

    // One to draw into; clear until then.
    static std::shared_ptr<Texture> MakeTarget(Int2 size, std::string name = {});
    // Plain ones that every shader can count on: "white", "black", "grey", "clear", "flat" (a normal map without bumps).
    static const std::shared_ptr<Texture>& Plain(std::string_view name);

    Int2 Size() const { return size_; }
    bool IsTarget() const { return isTarget_; }

    TextureFilter Filter() const { return filter_; }
    TextureWrap Wrap() const { return wrap_; }
    bool HasMipMaps() const { return mipMaps_; }
    void SetFilter(TextureFilter filter);
    void SetWrap(TextureWrap wrap);
    void SetMipMaps(bool on);  // on unless told otherwise; off suits what changes every frame

    void SetPixels(Picture picture);                   // may change the size
    void SetPixels(const Picture& part, Int2 corner);  // what lies outside is left out
    const Picture& Pixels() const { return picture_; }  // as given; empty for a target
    Picture Read();                                     // also what was drawn into a target

    unsigned Changes() const { return changes_; }  // grows with every change of what it shows

    // ---- for drawing code, with a window open ----
    unsigned Id();                // the OpenGL texture, brought up to date
    void Use(int unit);
    unsigned Framebuffer();       // of a target, without depth
    void MarkDrawn() { ++changes_; staleMipMaps_ = true; }  // somebody drew into it

private:
    void Upload();
    void UploadPart();
    void ApplySampling();
    void DropGpuSide();

    Picture picture_;
    Int2 size_{0};
    Int2 changedFrom_{0}, changedTo_{0};  // the part that still has to go up
    TextureFilter filter_ = TextureFilter::Smooth;
    TextureWrap wrap_ = TextureWrap::Clamp;
    bool mipMaps_ = true;
    bool isTarget_ = false;
    bool stale_ = true, staleSampling_ = true, staleMipMaps_ = false;
    bool scaledDown_ = false;
    unsigned changes_ = 0;
    unsigned id_ = 0, framebuffer_ = 0;
    int context_ = 0;
};
