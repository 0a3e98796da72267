/*
 * Draws the running cameras into kept surfaces and passes the result to textures or the window. In
 * a frame DescribeScene comes first: it collects the shared list and writes into a stamp what the
 * picture depends on. DrawScene then draws from that same list without collecting it anew, and
 * ShowScene puts the window's surface on the screen. RenderCamera stands apart, with lists of its
 * own, so that it can be called from a camera's callbacks in the middle of a drawing.
 */
#include "engine/render/scene_drawing.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <deque>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/camera_effect.h"
#include "engine/render/highlight.h"
#include "engine/render/item_drawing.h"
#include "engine/render/light.h"
#include "engine/render/projector.h"
#include "engine/render/shadow_map.h"
#include "engine/render/surface.h"
#include "engine/render/view_block.h"

// ---- what would be drawn ----

static std::vector<CameraEffect*> EffectsOf(const Camera& camera) {
    std::vector<CameraEffect*> effects = camera.object->GetAll<CameraEffect>();
    std::erase_if(effects, [](const CameraEffect* effect) { return !effect->IsRunning(); });
    return effects;
}

// Listeners may do anything, so a camera that has some cannot be judged by its stamp. Every effect
// is asked even when the answer is settled, because Describe also writes into the stamp.
static bool AlwaysDraws(const Camera& camera, DrawingStamp& stamp) {
    bool steady = !camera.onBeforeCull.HasListeners() && !camera.onBeforeRender.HasListeners() &&
                  !camera.onAfterRender.HasListeners();
    for (const CameraEffect* effect : EffectsOf(camera)) steady &= effect->Describe(stamp);
    return !steady;
}

static void DescribeCamera(const Camera& camera, DrawingStamp& stamp) {
    stamp.Add(camera.ViewMatrix());
    stamp.Add(camera.ProjectionMatrix());
    stamp.Add(camera.viewport);
    stamp.Add(camera.background);
    // Told apart by address, as is the set of probes below: another object counts as a change.
    stamp.Add(camera.target.get());
    stamp.Add(camera.TargetSize());
    const int flags[] = {int(camera.clear), int(camera.layers), camera.mirrored, camera.pixelLights, camera.fillsTarget};
    stamp.Add(flags);
    if (camera.skybox) camera.skybox->Describe(stamp);
}

static void DescribeSurroundings(DrawingStamp& stamp) {
    const Environment& environment = TheEnvironment();
    const float fog[] = {float(environment.fog), float(environment.fogMode), environment.fogDensity, environment.fogStart,
                         environment.fogEnd, float(environment.ambient), environment.ambientIntensity};
    stamp.Add(fog);
    stamp.Add(environment.fogColor);
    stamp.Add(environment.ambientColor);
    stamp.Add(environment.probes.get());
    if (environment.skybox) environment.skybox->Describe(stamp);
    DescribeProjectors(stamp);
    for (const Light* light : RunningLights()) {
        const float values[] = {float(light->kind),  light->intensity,      light->range,       light->spotAngle,
                                float(light->shadows), light->shadowStrength, float(light->baked)};
        stamp.Add(values);
        stamp.Add(light->color);
        stamp.Add(light->transform->Matrix());
    }
}

// Filled by DescribeScene and drawn by DrawScene; a listener of onBeforeCull makes DrawCamera fill
// it again.
static DrawList& FrameList() {
    static auto& list = *new DrawList;
    return list;
}

// Those with a texture come first: others may show it.
static std::vector<Camera*> CamerasInOrder() {
    std::vector<Camera*> cameras = RunningCameras();
    // Stable, so that cameras of the same kind keep their order among themselves.
    std::ranges::stable_partition(cameras, [](const Camera* camera) { return camera->target != nullptr; });
    return cameras;
}

// Returns true when the scene has to be drawn even if the stamp equals the last one. Without
// cameras nothing is collected or added.
bool DescribeScene(DrawingStamp& stamp) {
    const auto& cameras = RunningCameras();
    if (cameras.empty()) return false;
    FrameList().Collect();
    FrameList().Describe(stamp);
    DescribeSurroundings(stamp);
    bool always = false;
    for (const Camera* camera : cameras) {
        DescribeCamera(*camera, stamp);
        // No short cut here: AlwaysDraws must run for each camera to add its effects to the stamp.
        always |= AlwaysDraws(*camera, stamp);
    }
    return always;
}

// ---- surfaces ----

static constexpr int kSamples = 4;

// An entry is found by the size that was asked for; the surface itself is smaller when the detail
// is coarse.
struct KeptSurface {
    bool forWindow;
    Int2 size;  // of the window or texture
    DrawDetail detail;
    std::unique_ptr<Surface> surface;
};

static std::vector<KeptSurface>& KeptSurfaces() {
    static auto& kept = *new std::vector<KeptSurface>;
    return kept;
}

// One for each size in use.
static Surface& SurfaceOf(Int2 size, bool forWindow, DrawDetail detail = DrawDetail::Fine) {
    std::vector<KeptSurface>& kept = KeptSurfaces();
    // Surfaces for an earlier window size go at once, as they will hardly be asked for again;
    // those for textures stay until room is needed.
    std::erase_if(kept, [&](const KeptSurface& entry) {
        return !entry.surface->IsAlive() || (forWindow && entry.forWindow && entry.size != size);
    });
    for (const KeptSurface& entry : kept) {
        if (entry.forWindow == forWindow && entry.size == size && entry.detail == detail) return *entry.surface;
    }
    const auto texture = std::ranges::find(kept, false, &KeptSurface::forWindow);
    // With eight or more kept, the oldest one for a texture makes way. Those for the window are
    // spared.
    if (kept.size() > 7 && texture != kept.end()) kept.erase(texture);
    // Coarse means 0.7 in each direction, about half the pixels: 1920 by 1080 becomes 1344 by 756.
    // Just the fine detail gets several samples.
    const Int2 drawn = detail == DrawDetail::Coarse ? glm::max(Int2(Vec2(size) * 0.7f), Int2(1)) : size;
    kept.push_back({forWindow, size, detail, std::make_unique<Surface>(drawn, detail == DrawDetail::Fine ? kSamples : 1)});
    return *kept.back().surface;
}

// Remembered from DrawScene, so that ShowScene and RenderCamera find the same surface and not a
// new, empty one.
static DrawDetail windowDetail = DrawDetail::Fine;  // of the picture that is kept for the window
static Surface& WindowSurface() { return SurfaceOf(WindowSize(), true, windowDetail); }

static std::unique_ptr<ShadowMap>& TheShadows() {
    static auto& shadows = *new std::unique_ptr<ShadowMap>;
    return shadows;
}

// Surfaces and shadows are made again on demand, but the window's picture is gone: DrawScene has
// to run before ShowScene can show it. When no surface is kept, the call does nothing.
void FreeSceneMemory() {
    if (KeptSurfaces().empty()) return;
    KeptSurfaces().clear();
    TheShadows() = nullptr;
    if (IsDrawnByProcessor()) MakeDriverForget();
}

// ---- one camera ----

static void DrawSky(const Material& sky, const Camera& camera) {
    Shader* shader = sky.GetShader().get();
    if (!shader) return;
    Mat4 turn = camera.ViewMatrix(), projection = camera.DrawnProjection();
    // Removes the viewer's position, so the sky turns with the view but never comes nearer.
    turn[3] = Vec4(0, 0, 0, 1);
    // A value other than 0 here marks a projection without perspective. Its parallel rays would
    // all hit one point of the sky, so a view of 60 degrees takes its place.
    if (projection[3][3] != 0) projection = glm::perspectiveRH_NO(60 / kDegrees, camera.Aspect(), 0.1f, 10.f);
    shader->Use(VertexSource::Mesh, sky.Features());
    sky.Use(0);
    shader->Set(shader->Slot("fromClip"), glm::inverse(projection * turn));
    SetDrawState({.culling = Culling::None, .depthWrite = false});
    FillTarget();
}

static void Clear(const Camera& camera, Surface& surface, Rect pixels) {
    surface.Bind();
    SetClip(pixels);
    // glClear obeys the write masks, and the last material drawn may have left them off.
    glDepthMask(GL_TRUE);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const bool wantsSky = camera.clear == ClearMode::Skybox;
    if (wantsSky || camera.clear == ClearMode::Color) {
        const Color& color = camera.background;
        // A sky covers the whole picture, so its alpha is 1 whatever the background says.
        glClearColor(color.r, color.g, color.b, wantsSky ? 1 : color.a);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    } else if (camera.clear == ClearMode::Depth) {
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    }
}

static ViewBlock ViewOf(const Camera& camera, Vec2 pixels, const ShadowMap* shadows, const Light* main) {
    ViewBlock view(camera.ViewMatrix(), camera.DrawnProjection(), pixels);
    view.AddFog(TheEnvironment());
    view.AddLights(main, !camera.pixelLights);
    // With no shadow map to read, toShadow keeps the value the block was built with.
    if (shadows) view.toShadow = shadows->ToShadow();
    return view;
}

static void ApplyEffects(const Camera& camera, Surface& surface, Rect pixels) {
    const auto effects = EffectsOf(camera);
    if (effects.empty()) return;
    const Int2 size = pixels.Size();
    // Two textures are enough for any number of effects, as they swap roles after each one. They
    // stay for the next call and are remade when the size differs.
    static auto& kept = *new std::array<std::shared_ptr<Texture>, 2>;
    for (auto& texture : kept) {
        if (!texture || texture->Size() != size) texture = Texture::MakeTarget(size);
    }
    // Copies the pointers, so the swaps below leave the order in `kept` alone.
    auto [picture, result] = kept;
    surface.CopyTo(picture.get(), pixels, Int2(0));
    bool changed = false;
    for (CameraEffect* effect : effects) {
        const unsigned before = result->Changes();
        effect->Apply(*picture, *result);
        // An effect that drew nothing is passed over, and the next one gets the same picture. If
        // none draws, the copy back is saved too.
        if (result->Changes() == before) continue;
        std::swap(picture, result);
        changed = true;
    }
    SetClip({});
    if (changed) surface.TakeFrom(*picture, pixels);
}

static void DrawCamera(Camera& camera, Surface& surface, DrawList& list) {
    const Rect all{Vec2(0), Vec2(surface.Size())};
    // The surface may be smaller than the target: a coarse window of 1344 pixels for 1920 gives
    // 0.7.
    const Vec2 scale = all.max / glm::max(Vec2(camera.TargetSize()), Vec2(1));
    const Rect drawn = camera.DrawnRect(), pixels{glm::round(drawn.min * scale), glm::round(drawn.max * scale)};
    // The viewport takes the full rectangle and the clip the visible part, so a camera that
    // reaches over the edge is cut off and not squeezed.
    const Rect visible = pixels.Overlap(all);
    if (visible.Size().x < 1 || visible.Size().y < 1) return;
    if (camera.onBeforeCull.HasListeners()) {
        camera.onBeforeCull(&camera);
        // The listener may have moved, added or removed objects, so what was collected before no
        // longer holds.
        list.Collect();
    }
    ShadowMap& shadows = *(TheShadows() ? TheShadows() : TheShadows() = std::make_unique<ShadowMap>());
    const Light* main = MainLight();
    // Done before begin(), which binds the surface and sets the viewport for the camera itself.
    const bool hasShadows = shadows.Update(list, main, camera);
    const ViewBlock view = ViewOf(camera, pixels.Size(), hasShadows ? &shadows : nullptr, main);

    // Sets all that the drawing below relies on. It runs a second time after onBeforeRender, whose
    // listeners may draw another camera and leave its state behind.
    const auto begin = [&] {
        surface.Bind();
        glViewport(int(pixels.min.x), int(pixels.min.y), int(pixels.Size().x), int(pixels.Size().y));
        SetClip(visible);
        SetMirrored(camera.mirrored);
        view.Use();
        shadows.Use();
    };
    begin();
    Clear(camera, surface, visible);
    if (camera.onBeforeRender.HasListeners()) {
        camera.onBeforeRender(&camera);
        begin();
    }
    const Environment& environment = TheEnvironment();
    const auto& seen = list.SeenBy(camera);
    // `main` is read for its strength only if there are shadows. The last value packs the number
    // of lights and the fog mark into one set of feature bits.
    ItemDrawing drawing{list, camera, AmbientOf(environment), environment.probes.get(), shadows.PixelSize() * 1.5f,
                        hasShadows ? Clamp01(main->shadowStrength) : 0,
                        uint32_t(view.lightCount.x) << kLightsShift | (environment.fog ? kFogFeature : 0)};
    // The sky comes after what hides it and before what may let it through.
    const auto blended = std::ranges::find_if(seen, [&](uint32_t i) { return list.items[i].blended; });
    // Splits `seen` in three: up to `blended`, from there to the first item that is not solid, and
    // the rest. This relies on SeenBy putting them in that order.
    const auto clear = std::find_if(blended, seen.end(), [&](uint32_t i) { return !IsSolid(list.items[i]); });
    drawing.Draw({seen.begin(), blended});
    // The camera's own sky goes before that of the surroundings.
    const Material* sky = camera.skybox ? camera.skybox.get() : environment.skybox.get();
    if (camera.clear == ClearMode::Skybox && sky && sky->IsLoaded()) DrawSky(*sky, camera);
    drawing.Draw({blended, clear});
    // Falls on solid items alone, so it comes after them and before the clear ones that lie over
    // them.
    DrawProjections(drawing, {seen.begin(), clear});
    drawing.Draw({clear, seen.end()});
    DrawHighlights(drawing, seen, pixels.Size());
    if (camera.onAfterRender.HasListeners()) camera.onAfterRender(&camera);
    SetMirrored(false);
    ApplyEffects(camera, surface, visible);
}

static void DrawToTexture(Camera& camera, DrawList& list) {
    Texture& target = *camera.target;
    if (!target.IsTarget()) return;
    Surface& surface = SurfaceOf(target.Size(), false);
    const Rect all{Vec2(0), Vec2(target.Size())};
    // The surface is shared by textures of the same size and may hold another one's picture. What
    // this camera does not clear or cover is therefore fetched from the texture first. The
    // comparison relies on the order of ClearMode.
    const bool keepsPicture = camera.clear > ClearMode::Color || camera.DrawnRect() != all;
    SetClip({});
    if (keepsPicture) surface.TakeFrom(target, all);
    DrawCamera(camera, surface, list);
    surface.CopyTo(&target, all, Int2(0));
}

// ---- all cameras ----

void DrawScene(DrawDetail detail) {
    windowDetail = detail;
    DrawList& list = FrameList();
    const std::vector<Camera*> cameras = CamerasInOrder();
    std::vector<Ref<Camera>> safe(cameras.begin(), cameras.end());  // callbacks may destroy some
    bool first = true;
    for (const Ref<Camera>& camera : safe) {
        // A callback of an earlier camera may have destroyed or disabled this one.
        if (!camera || !camera->IsRunning()) continue;
        if (camera->target) {
            DrawToTexture(*camera, list);
            continue;
        }
        Surface& surface = WindowSurface();
        // Cleared once to black, before the first camera of the window, as the cameras together
        // may leave parts uncovered.
        if (first) {
            surface.Bind();
            SetClip({});
            ClearTarget({0, 0, 0, 1});
        }
        first = false;
        DrawCamera(*camera, surface, list);
    }
}

void ShowScene(bool isNew) {
    const auto& cameras = RunningCameras();
    const bool any = std::ranges::any_of(cameras, [](const Camera* camera) { return !camera->target; });
    if (any) {
        // When nothing new was drawn, the picture kept in the surface serves again.
        isNew ? WindowSurface().Show() : WindowSurface().ShowAgain();
    } else {
        DrawInto(nullptr);
        SetClip({});
        ClearTarget({0, 0, 0, 1});
    }
}

void RenderCamera(Camera& camera) {
    if (!HasWindow() || !camera.object) return;
    static int depth = 0;  // callbacks of one may draw another
    // A deque, because adding a list at its end leaves the others in place, and the outer calls
    // still hold references to theirs.
    static auto& lists = *new std::deque<DrawList>;
    // Five calls may be nested; a deeper one returns without drawing, which ends cameras that
    // render each other in a circle.
    if (depth > 4) return;
    if (size_t(depth) >= lists.size()) lists.emplace_back();
    // Each depth has its own list, so an inner call does not empty the one an outer call is
    // drawing from.
    DrawList& list = lists[size_t(depth++)];
    list.Collect();
    if (camera.target) {
        DrawToTexture(camera, list);
    } else {
        DrawCamera(camera, WindowSurface(), list);
    }
    --depth;
}
