/*
 * Keeps a picture in memory and brings it to the graphics device only when needed. Setters just
 * note what is out of date: everything, a changed rectangle, the mip maps or the sampling. Id()
 * does the waiting work, and Use() and Framebuffer() go through it. When the context number
 * changes, the device's objects are made anew; pictures go up again from memory, while a target
 * has no such copy and starts clear.
 */
#include "engine/render/texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <map>

#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/render/gpu.h"
#include "engine/render/texture_edges.h"

Texture::Texture(Picture picture) { SetPixels(std::move(picture)); }

Texture::~Texture() { DropGpuSide(); }

// Deletes only while the context that made the objects is current, but forgets their names in
// either case. The flags make the next Id() send everything.
void Texture::DropGpuSide() {
    if (context_ && context_ == ContextNumber()) {
        if (framebuffer_) glDeleteFramebuffers(1, &framebuffer_);
        if (id_) glDeleteTextures(1, &id_);
    }
    id_ = framebuffer_ = 0;
    context_ = 0;
    stale_ = staleSampling_ = true;
}

std::shared_ptr<Texture> Texture::MakeTarget(Int2 size, std::string name) {
    auto target = std::make_shared<Texture>();
    target->name = std::move(name);
    // A side of 0 becomes 1, so a target can always be drawn into; Upload() may lower the size
    // further to the device's limit.
    target->size_ = glm::clamp(size, Int2(1), Int2(kMaxPictureSide));
    target->isTarget_ = true;
    target->mipMaps_ = false;
    return target;
}

// All are made on the first call, and an unknown name gives white. Callers share them, so setting
// pixels or filters on one changes it for everybody.
const std::shared_ptr<Texture>& Texture::Plain(std::string_view name) {
    static const std::pair<std::string_view, std::array<uint8_t, 4>> kColors[] = {
        {"white", {255, 255, 255, 255}}, {"black", {0, 0, 0, 255}},       {"grey", {128, 128, 128, 255}},
        {"clear", {0, 0, 0, 0}},         {"flat", {128, 128, 255, 255}},
    };
    static auto& made = *new std::map<std::string_view, std::shared_ptr<Texture>>;  // outlives statics that hold some
    if (made.empty()) {
        for (const auto& [color, bytes] : kColors) {
            Picture pixel(1, 1);
            std::ranges::copy(bytes, pixel.rgba.begin());
            made[color] = std::make_shared<Texture>(std::move(pixel));
            made[color]->name = color;
        }
    }
    const auto found = made.find(name);
    return found == made.end() ? made["white"] : found->second;
}

void Texture::SetFilter(TextureFilter filter) {
    // Setting the same value again must not raise changes_, or whoever watches it would see a
    // change where there is none.
    if (filter == filter_) return;
    filter_ = filter;
    staleSampling_ = true;
    ++changes_;
}

void Texture::SetWrap(TextureWrap wrap) {
    if (wrap == wrap_) return;
    wrap_ = wrap;
    staleSampling_ = true;
    ++changes_;
}

void Texture::SetMipMaps(bool on) {
    if (on == mipMaps_) return;
    mipMaps_ = on;
    // The filter for smaller sizes depends on this too, and the levels may never have been made
    // while mip maps were off.
    staleSampling_ = staleMipMaps_ = true;
    ++changes_;
}

void Texture::SetPixels(Picture picture) {
    const Int2 size(picture.width, picture.height);
    // With the same size the storage stays and only its content is replaced. A target is dropped
    // even then, along with its framebuffer.
    if (size != size_ || isTarget_) DropGpuSide();
    isTarget_ = false;
    size_ = size;
    picture_ = std::move(picture);
    changedFrom_ = Int2(0);
    changedTo_ = size;
    ++changes_;
}

void Texture::SetPixels(const Picture& part, Int2 corner) {
    // A target has no pixels in memory to write to.
    if (isTarget_) return;
    // Clips the part to the picture. A 4 x 4 part at (-1, 2) in an 8 x 8 picture covers (0, 2) to
    // (3, 6), and each row is read from the part's column 1.
    const Int2 from = glm::max(corner, Int2(0));
    const Int2 to = glm::min(corner + Int2(part.width, part.height), size_);
    if (from.x >= to.x || from.y >= to.y) return;
    for (int y = from.y; y < to.y; ++y) {
        std::copy_n(part.At(from.x - corner.x, y - corner.y), size_t(to.x - from.x) * 4, picture_.At(from.x, y));
    }
    // Equal corners mean that nothing waits; joining with that (0, 0) would stretch the rectangle
    // to the origin. Otherwise one rectangle grows around both: changes at (0, 0)-(2, 2) and (6,
    // 6)-(8, 8) send all 64 pixels.
    const bool nothingYet = changedFrom_ == changedTo_;
    changedFrom_ = nothingYet ? from : glm::min(changedFrom_, from);
    changedTo_ = nothingYet ? to : glm::max(changedTo_, to);
    ++changes_;
}

Picture Texture::Read() {
    if (!isTarget_) return picture_;
    Picture picture(size_.x, size_.y);
    if (!ContextNumber()) return picture;
    GLint before = 0;
    // Asked before Framebuffer() is called, and put back at the end, so reading in the middle of
    // drawing does not disturb the caller.
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Framebuffer());
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, size_.x, size_.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(before));
    return picture;
}

// ---- the device's side ----

static int LargestSide() {
    // Asked once per context, since another one may have another limit.
    static int side = 0, context = 0;
    if (context != ContextNumber()) {
        context = ContextNumber();
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    }
    return side;
}

void Texture::Upload() {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    if (isTarget_) {
        // A target really becomes smaller, so Size() matches what is drawn into. A picture that is
        // too large keeps its size_, and only the device's copy shrinks. The new storage has
        // undefined content until Framebuffer() clears it.
        size_ = glm::min(size_, Int2(LargestSide()));
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size_.x, size_.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        return;
    }
    const int largest = LargestSide();
    scaledDown_ = std::max(size_.x, size_.y) > largest;
    Picture prepared;
    if (scaledDown_) {
        const float factor = float(largest) / float(std::max(size_.x, size_.y));
        // With a limit of 4096, 8192 x 2048 becomes 4096 x 1024. A very thin picture could round
        // down to 0, hence at least 1.
        const Int2 fitting = glm::max(Int2(Vec2(size_) * factor), Int2(1));
        LogWarning("Texture: ", name, " has ", size_.x, "x", size_.y, " pixels, more than this device can hold; drawn with ",
                   fitting.x, "x", fitting.y);
        prepared = Scaled(picture_, fitting.x, fitting.y);
    } else if (mipMaps_ && HasClearPixels(picture_)) {  // what changes often is not worth the search
        // Works on a copy, as Pixels() must return the picture as it was given.
        prepared = picture_;
        FillClearPixels(prepared);
    }
    const Picture& from = prepared.rgba.empty() ? picture_ : prepared;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, from.width, from.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, from.rgba.data());
}

void Texture::UploadPart() {
    // Places in the full picture do not fit the smaller copy, so all of it is scaled and sent
    // again.
    if (scaledDown_) return Upload();
    const Int2 size = changedTo_ - changedFrom_;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    // The changed rows lie within the full picture, so GL must step by its width from row to row.
    // Put back to 0 afterwards, or later uploads would step wrongly.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, size_.x);
    glTexSubImage2D(GL_TEXTURE_2D, 0, changedFrom_.x, changedFrom_.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture_.At(changedFrom_.x, changedFrom_.y));
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

// Where the processor draws, finer sampling costs more than it shows.
static void SampleFinely(bool blendSteps) {
    const bool isFast = !IsDrawnByProcessor();
    // Replaces the filter that ApplySampling() has just set, so it must run after it: one mip
    // level is read instead of two.
    if (blendSteps && !isFast) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    if (blendSteps && isFast && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);  // for floors seen from low down
    }
}

void Texture::ApplySampling() {
    const GLint wrap = wrap_ == TextureWrap::Clamp    ? GL_CLAMP_TO_EDGE
                       : wrap_ == TextureWrap::Repeat ? GL_REPEAT
                                                      : GL_MIRRORED_REPEAT;
    const bool smooth = filter_ == TextureFilter::Smooth;
    // Without mip maps the filter must not ask for them: a texture that lacks its levels is
    // incomplete and cannot be sampled properly.
    const GLint smaller = mipMaps_ ? (smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST)
                                   : (smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
    SampleFinely(mipMaps_ && smooth);
    staleSampling_ = false;
}

// Gives 0 without a window, and plain white for a picture without size. If nothing waits, it
// returns without binding, so callers must bind the result themselves.
unsigned Texture::Id() {
    if (!ContextNumber()) return 0;
    if (size_.x <= 0 || size_.y <= 0) return Plain("white")->Id();
    if (context_ != ContextNumber()) {
        DropGpuSide();
        context_ = ContextNumber();
        glGenTextures(1, &id_);
    }
    const bool partChanged = changedFrom_ != changedTo_;
    if (!stale_ && !partChanged && !staleSampling_ && !staleMipMaps_) return id_;

    glBindTexture(GL_TEXTURE_2D, id_);
    if (stale_ || partChanged) {
        // The order matters: pixels first, then the mip maps made from them. A part can only go
        // into storage that an earlier Upload() made.
        stale_ ? Upload() : UploadPart();
        stale_ = false;
        staleMipMaps_ = true;
        changedFrom_ = changedTo_ = Int2(0);
    }
    if (staleMipMaps_ && mipMaps_) glGenerateMipmap(GL_TEXTURE_2D);
    // Cleared also when mip maps are off; SetMipMaps() marks them again when they are switched on.
    staleMipMaps_ = false;
    if (staleSampling_) ApplySampling();
    return id_;
}

void Texture::Use(int unit) {
    // The unit comes first, because Id() may bind the texture to whichever unit is active.
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, Id());
}

unsigned Texture::Framebuffer() {
    // Called even if a framebuffer exists: after a change of context it drops the old one, and the
    // next line then sees 0. Pictures that are not targets get 0.
    const GLuint texture = Id();
    if (framebuffer_ || !isTarget_ || !texture) return framebuffer_;
    GLint before = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &framebuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    glClearColor(0, 0, 0, 0);
    // Scissor and colour mask also limit glClear, which has to reach every pixel of the new
    // storage. Both stay changed; only the framebuffer binding is put back.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(before));
    return framebuffer_;
}
