/*
 * Places a camera's picture on the screen, or turns it round. Size goes before place, because
 * PutCamera reads the size back from the camera's viewport. A changed screen runs the start again
 * from the fields, so a place given to PutCamera yields to viewportPosition.
 */
#include "scene_lessons/kit/looks/viewport.h"

#include <glm/gtc/matrix_transform.hpp>

REGISTER_COMPONENT(CustomViewport, FIELD(viewPortSize), FIELD(viewportPosition), FIELD(refH), FIELD(refV), FIELD(autoUpdate),
                   OVERLOAD(SetCameraSize), OVERLOAD(SetCameraSize, Vec2), METHOD(SetCameraPixelSize), METHOD(SetCameraPos),
                   METHOD(PutCamera), OPEN_TO_CONTENT);
REGISTER_COMPONENT(CameraInversion, FIELD(cam), ORDER(100), OPEN_TO_CONTENT);

void CustomViewport::OnStart() {
    lastSize = Vec2(ScreenSize());
    SetCameraSize();
    SetCameraPos();
}

void CustomViewport::OnLateUpdate() {
    if (!autoUpdate || Near(lastSize, Vec2(ScreenSize()))) return;
    OnStart();
}

void CustomViewport::SetCameraSize(Vec2 size) {
    auto* camera = Get<Camera>();
    if (!camera || Near(size, Vec2(0))) return;
    if (size.x > 1 || size.y > 1) size /= Vec2(ScreenSize());
    camera->viewport = Rect::FromSize(camera->viewport.min, size);
}

void CustomViewport::SetCameraPixelSize(Vec2 size) { SetCameraSize(size / Vec2(ScreenSize())); }

void CustomViewport::SetCameraPos() {
    const Vec2 screen(ScreenSize());
    Vec2 place = viewportPosition;
    // Both numbers must be 1 or less to count as shares. On a screen 1000 wide, 0.1 becomes 100,
    // which from the right edge is 900.
    if (place.x <= 1 && place.y <= 1) place *= screen;
    if (refH == posH::right) place.x = screen.x - place.x;
    if (refV == posV::top) place.y = screen.y - place.y;
    PutCamera(place);
}

void CustomViewport::PutCamera(Vec2 position) {
    auto* camera = Get<Camera>();
    if (!camera) return;
    const Vec2 screen(ScreenSize()), size = camera->viewport.Size(), half = size * screen * 0.5f;
    // With a width of 0.25 on 1000 pixels, the middle stays within 125 and 875. The inner max
    // keeps the upper bound from falling below the lower one when the picture is larger than the
    // screen.
    position = glm::min(glm::max(position, half), glm::max(screen - half, half));
    camera->viewport = Rect::FromSize(position / screen - size * 0.5f, size);
}

// Both axes are turned round, so surfaces keep their front.
void CameraInversion::OnLateUpdate() {
    if (!cam) return;
    cam->SetViewMatrix({});
    cam->SetProjectionMatrix({});
    cam->SetProjectionMatrix(glm::scale(cam->ProjectionMatrix(), Vec3(-1, -1, 1)));
}

void CameraInversion::OnDisable() {
    if (cam) cam->SetProjectionMatrix({});
}
