#include "engine/render/camera.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/scene_drawing.h"

REGISTER_COMPONENT(Camera, FIELD(order), FIELD(viewport), FIELD(fillsTarget), FIELD(clear), FIELD(background), FIELD(skybox),
                   FIELD(fieldOfView), FIELD(narrowest), FIELD(orthographic), FIELD(orthographicSize), FIELD(nearPlane), FIELD(farPlane),
                   FIELD(layers), FIELD(target), FIELD(mirrored), FIELD(pixelLights), METHOD(Render), OPEN_TO_CONTENT);

static std::vector<Camera*>& Cameras() {
    static auto& cameras = *new std::vector<Camera*>;
    return cameras;
}

void Camera::OnEnable() { Cameras().push_back(this); }
void Camera::OnDisable() { std::erase(Cameras(), this); }

const std::vector<Camera*>& RunningCameras() {
    std::ranges::stable_sort(Cameras(), {}, &Camera::order);
    return Cameras();
}

Camera* Camera::Main() {
    static auto& last = *new Ref<Camera>;
    const auto isMain = [](const Camera* camera) { return camera->IsRunning() && camera->object->tag == "MainCamera"; };
    if (last && isMain(last)) return last;
    const auto found = std::ranges::find_if(Cameras(), isMain);
    last = found == Cameras().end() ? nullptr : *found;
    return last;
}

void Camera::Render() { RenderCamera(*this); }

// ---- where it draws ----

Int2 ScreenSize() {
    if (HasWindow()) return WindowSize();
    const Int2 size = Input().screenSize;
    return size.x > 0 && size.y > 0 ? size : Int2(1920, 1080);
}

Int2 Camera::TargetSize() const { return target ? target->Size() : ScreenSize(); }

Rect Camera::PixelRect() const {
    const Vec2 size = TargetSize();
    return {viewport.min * size, viewport.max * size};
}

Rect Camera::DrawnRect() const {
    const Rect pixels = PixelRect();
    const bool isSeen = pixels.Size().x > 0 && pixels.Size().y > 0;
    return fillsTarget && isSeen ? Rect{Vec2(0), Vec2(TargetSize())} : pixels;
}

void Camera::SetPixelRect(Rect pixels) {
    const Vec2 size = glm::max(Vec2(TargetSize()), Vec2(1));
    viewport = {pixels.min / size, pixels.max / size};
}

float Camera::Aspect() const {
    const Vec2 size = PixelRect().Size();
    return size.x > 0 && size.y > 0 ? size.x / size.y : 1;
}

// ---- matrices ----

Mat4 Camera::ViewMatrix() const {
    if (ownView_) return *ownView_;
    const Mat4 turn = glm::mat4_cast(glm::inverse(transform->Rotation()));
    return glm::scale(Mat4(1), Vec3(1, 1, -1)) * turn * glm::translate(Mat4(1), -transform->Position());
}

Mat4 Camera::ProjectionMatrix() const {
    if (ownProjection_) return *ownProjection_;
    const float aspect = Aspect(), far = std::max(farPlane, nearPlane + 0.001f), widening = std::max(narrowest / aspect, 1.f);
    if (orthographic) {
        const float half = (std::abs(orthographicSize) > 1e-6f ? orthographicSize : 1e-6f) * widening;
        return glm::orthoRH_NO(-half * aspect, half * aspect, -half, half, nearPlane, far);
    }
    const float angle = 2 * std::atan(std::tan(std::clamp(fieldOfView, 0.01f, 179.f) / kDegrees / 2) * widening);
    return glm::perspectiveRH_NO(angle, aspect, std::max(nearPlane, 0.001f), far);
}

Mat4 Camera::DrawnProjection() const {
    const Rect from = PixelRect(), to = DrawnRect();
    if (from == to) return ProjectionMatrix();
    const Vec2 scale = from.Size() / to.Size(), shift = (from.Center() - to.Center()) * 2.f / to.Size();
    return glm::translate(Mat4(1), Vec3(shift, 0)) * glm::scale(Mat4(1), Vec3(scale, 1)) * ProjectionMatrix();
}

Mat4 Camera::ObliqueProjection(Vec4 plane) const {
    Mat4 projection = ProjectionMatrix();
    const Vec4 corner = glm::inverse(projection) * Vec4(glm::sign(plane.x), glm::sign(plane.y), 1, 1);
    const float reach = glm::dot(plane, corner);
    if (std::abs(reach) < 1e-12f) return projection;
    const Vec4 scaled = plane * (2 / reach);
    for (int column = 0; column < 4; ++column) projection[column][2] = scaled[column] - projection[column][3];
    return projection;
}

// ---- points ----

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec4 seen = ViewMatrix() * Vec4(point, 1);
    const Vec4 clip = ProjectionMatrix() * seen;
    const float w = std::abs(clip.w) < 1e-9f ? 1e-9f : clip.w;
    const Rect pixels = PixelRect();
    return Vec3(pixels.min + (Vec2(clip) / w * 0.5f + 0.5f) * pixels.Size(), -seen.z);
}

Vec3 Camera::ScreenToWorld(Vec3 pixel) const {
    const Rect pixels = PixelRect();
    const Vec2 size = glm::max(pixels.Size(), Vec2(1e-6f));
    const Vec2 share = (Vec2(pixel) - pixels.min) / size * 2.f - 1.f;
    const Mat4 projection = ProjectionMatrix(), back = glm::inverse(projection);
    const Vec4 depth = projection * Vec4(0, 0, -pixel.z, 1);
    const Vec4 seen = back * Vec4(share * depth.w, depth.z, depth.w);
    return Vec3(glm::inverse(ViewMatrix()) * Vec4(Vec3(seen) / seen.w, 1));
}

Ray Camera::ScreenRay(Vec2 pixel) const {
    const Vec3 start = ScreenToWorld(Vec3(pixel, std::max(nearPlane, 0.001f)));
    const Vec3 end = ScreenToWorld(Vec3(pixel, std::max(farPlane, nearPlane + 0.001f)));
    return {start, Normalized(end - start)};
}
