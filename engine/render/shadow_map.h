#pragma once
#include "engine/render/draw_list.h"

class Light;

// The main light's view of what casts shadows. It is drawn again only when that has changed.
class ShadowMap {
public:
    ShadowMap() = default;
    ~ShadowMap();
    ShadowMap(const ShadowMap&) = delete;
    ShadowMap& operator=(const ShadowMap&) = delete;

    // False without shadows. The View block has changed afterwards.
    bool Update(const DrawList& list, const Light* light, const Camera& camera);
    void Use() const;  // on its texture unit

    Mat4 ToShadow() const;      // from the world to the map, 0 to 1
    float PixelSize() const { return pixelSize_; }  // in the world

private:
    bool Fit(const DrawList& list, const Light& light, const Camera& camera);
    void Prepare();

    std::vector<uint32_t> casters_;
    Mat4 view_{1}, projection_{1};
    float pixelSize_ = 0;
    uint64_t drawn_ = 0;
    void Soften();

    unsigned textures_[3] = {}, framebuffers_[3] = {};  // depths, then the two passes that soften them
    int context_ = 0;
};
