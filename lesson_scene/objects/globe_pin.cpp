/*
 * Runs a pin on the globe: its head, a text or picture panel beside it and the line between them.
 * Initialize chooses and fills the panel, reads the keys, sets up the line and registers with the
 * pointer. After that the pointer calls set flags or toggle the panel, ShowPanel records what is
 * wanted, and OnLateUpdate carries it out frame by frame: GrowHead for the head, Animate for scale
 * and alpha, PlacePanel for the position. A closing panel stays active until Animate reports that
 * it has arrived.
 */
#include "lesson_scene/objects/globe_pin.h"

#include <algorithm>

#include "lesson_scene/camera/faces_camera.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/camera/pointer_interaction.h"
#include "lesson_scene/objects/lesson_pictures.h"

REGISTER_COMPONENT(QelLessonObjPinOnMap, FIELD(textPanelPrefab), FIELD(imgPanelPrefab), FIELD(pinHead), FIELD(lineRenderer),
                   FIELD(visibilityMode), FIELD(billboardPanel), FIELD(useWorldSpaceOffset), FIELD(showLine), FIELD(lineWidth),
                   FIELD(lineColor), FIELD(panelFadeSpeed), FIELD(animateScale), FIELD(scaleAnimationSpeed), METHOD(TogglePanel),
                   OPEN_TO_CONTENT);

// ---- making it ----

void QelLessonObjPinOnMap::Initialize(const MCLabel& config) {
    mainCamera = QelMainCameraManager::GetMainCamera();
    contentText = config.content;
    imageSrc = config.properties.Get("image-src");
    // CreatePanel needs the camera for the canvas, and must run before ReadKeys: it takes
    // panelOffset from the template, and the keys then replace single axes of it. The other way
    // round the template would win.
    CreatePanel();
    ReadKeys(config.properties);
    SetupLineRenderer();
    // Needs the mode and the line from the steps above. An always visible panel is left to
    // Animate; the others are closed at once, without a closing animation.
    ShowPanel(visibilityMode == AlwaysVisible, visibilityMode != AlwaysVisible);
    ListenToPointer();
}

void QelLessonObjPinOnMap::ReadKeys(const TagProperties& keys) {
    auto* head = pinHead ? pinHead->Get<Renderer>() : nullptr;
    // The colour goes to the head's own material, so that pins sharing the template's material
    // keep theirs.
    if (const auto color = ParseColor(keys.Get("color")); color && head && head->SharedMaterial()) head->OwnMaterial()->SetColor(*color);
    // "TOGGLE" counts as "toggle". A missing or unknown mode leaves visibilityMode as the template
    // has it.
    const std::string mode = ToLowerAscii(Trim(keys.Get("panel-mode")));
    if (mode == "always") visibilityMode = AlwaysVisible;
    if (mode == "toggle") visibilityMode = ToggleOnClick;
    if (mode == "hover") visibilityMode = HoverOnly;
    if (mode == "hidden") visibilityMode = Hidden;
    panelOffset.x = keys.Number("panel-offset-x").value_or(panelOffset.x);
    panelOffset.y = keys.Number("panel-offset-y").value_or(panelOffset.y);
    panelOffset.z = keys.Number("panel-offset-z").value_or(panelOffset.z);
}

void QelLessonObjPinOnMap::CreatePanel() {
    panelInstance = imageSrc.empty() ? textPanelPrefab : imgPanelPrefab;
    if (!panelInstance) return;
    panelOffset = panelInstance->transform->LocalPosition();
    // ShowPanel and Animate overwrite the local scale, so the full size must be taken before
    // either runs.
    targetScale = panelInstance->transform->LocalScale();
    if (auto* canvas = panelInstance->Get<Canvas>()) canvas->camera = mainCamera;
    panelCanvasGroup = panelInstance->Get<CanvasGroup>();
    panelInstance->SetActive(true);
    if (!imageSrc.empty()) return ShowPicture();
    if (auto* body = FindChildComponent<TextGraphic>(panelInstance, "TextContent")) body->SetText(std::string(Trim(contentText)));
}

void QelLessonObjPinOnMap::ShowPicture() {
    const std::string path = LessonPictures::PathOf(imageSrc);
    // Without its file the pin still has its panel, with the image left as it was.
    if (!FileExists(path)) return LogInfo("Could not find src for image in pin. SRC: ", path);
    auto* image = FindChildComponent<Image>(panelInstance, "ContentImage");
    const auto texture = image ? LessonPictures::Load(path) : nullptr;
    if (!texture) return;
    image->SetSprite(std::make_shared<Sprite>(texture));
    image->preserveAspect = true;
}

void QelLessonObjPinOnMap::SetupLineRenderer() {
    if (!lineRenderer && showLine) lineRenderer = SceneObject::Create("PanelLine", object)->Add<LineRenderer>();
    if (!lineRenderer) return;
    lineRenderer->SetWidth(lineWidth);
    const auto material = lineRenderer->SharedMaterial();
    if (!material || material->name.find("Default") != std::string::npos)
        lineRenderer->SetMaterial(std::make_shared<Material>("Sprites/Default"));
    lineRenderer->startColor = lineColor;
    lineRenderer->endColor = Color{1, 1, 1, 0};
    // PlacePanel hands over world positions, so the points must not be read relative to the pin.
    lineRenderer->worldSpace = true;
    lineRenderer->SetPointCount(2);
}

void QelLessonObjPinOnMap::ListenToPointer() {
    auto* pointer = QelMainCameraManager::GetCameraInteractionManager();
    auto* collider = object->GetBelowWithInactive<Collider>();
    if (!pointer || !collider) return;
    // Registered whatever the mode; OnClick, OnLateUpdate and GrowHead look at the mode
    // themselves. The handlers point at this pin, so OnDestroy has to unregister it.
    pointer->Register(this, collider,
                      {.onHoverEnter = {this, &QelLessonObjPinOnMap::OnHoverEnter},
                       .onHoverExit = {this, &QelLessonObjPinOnMap::OnHoverExit},
                       .onClick = {this, &QelLessonObjPinOnMap::OnClick},
                       .onPressDown = {this, &QelLessonObjPinOnMap::OnPressDown},
                       .onPressUp = {this, &QelLessonObjPinOnMap::OnPressUp}});
}

void QelLessonObjPinOnMap::OnDestroy() {
    if (auto* pointer = QelMainCameraManager::GetCameraInteractionManager()) pointer->Unregister(this);
    if (panelInstance) panelInstance->Destroy();
}

// ---- the panel ----

void QelLessonObjPinOnMap::OnClick(const RayHit&) {
    if (visibilityMode == ToggleOnClick) TogglePanel();
}

// Hiding does not switch the panel off here: OnLateUpdate does so once scale and alpha have run
// down. With immediate set, both jump to their end values. The line follows show at once in either
// case.
void QelLessonObjPinOnMap::ShowPanel(bool show, bool immediate) {
    isPanelVisible = show;
    if (!panelInstance) return;
    if (show) panelInstance->SetActive(true);
    if (lineRenderer && showLine) lineRenderer->SetEnabled(show);
    if (!immediate) return;
    if (animateScale) panelInstance->transform->SetLocalScale(show ? targetScale : Vec3(0));
    if (panelCanvasGroup) panelCanvasGroup->SetAlpha(show ? 1 : 0);
}

// A pin that answers to the pointer says so.
void QelLessonObjPinOnMap::GrowHead() {
    static constexpr float kLarger = 1.4f, kSpeed = 12;
    if (!pinHead || (visibilityMode != ToggleOnClick && visibilityMode != HoverOnly)) return;
    // Zero means "not taken yet". The size is taken once, before the first growth; taken later, it
    // could be a size that has already grown.
    if (headScale == Vec3(0)) headScale = pinHead->transform->LocalScale();
    const Vec3 scale = pinHead->transform->LocalScale(), goal = headScale * (isHovering || isPressed ? kLarger : 1);
    // Each frame covers a share of what is left: at 60 frames a second 0.2, so a scale of 1 goes
    // to 1.08, then 1.144, towards 1.4. The clamp keeps a long frame from overshooting.
    const Vec3 next = scale + (goal - scale) * Clamp01(FrameTime() * kSpeed);
    pinHead->transform->SetLocalScale(Near(next, goal) ? goal : next);
}

void QelLessonObjPinOnMap::OnLateUpdate() {
    GrowHead();
    if (!panelInstance) return;
    // A press counts too, so the panel stays open while the pointer is held down and slides off
    // the pin.
    const bool isWanted = isHovering || isPressed;
    if (visibilityMode == HoverOnly && isWanted != isPanelVisible) ShowPanel(isWanted, false);
    if (!panelInstance->IsActiveSelf()) return;
    // Animate has to stand first: behind isPanelVisible it would be skipped for an open panel,
    // which would then never grow or fade in. A closing panel is still placed, so it follows the
    // head as it shrinks.
    if (Animate() || isPanelVisible) return PlacePanel();
    panelInstance->SetActive(false);  // nothing of it is left to see
}

// The panel stands a little nearer to the viewer, and is smaller by as much: it looks the same, and the globe's curve
// never cuts into it.
static constexpr float kNearer = 0.15f;

// On a small screen, or from far away, panels grow: letters never get smaller than a share of the screen.
float QelLessonObjPinOnMap::ScaleToRead() const {
    static constexpr float kLetters = 22;
    const Camera* camera = mainCamera;
    if (!camera) return 1 - kNearer;
    const Vec3 place = panelInstance->transform->Position(), unit = camera->transform->Up();
    // Pixels that one world unit covers at the panel, times the panel's scale, times kLetters.
    // With 400 pixels to a unit and a scale of 0.002 this is 17.6.
    const float pixels = Distance(Vec2(camera->WorldToScreen(place)), Vec2(camera->WorldToScreen(place + unit))) * targetScale.y * kLetters;
    const Vec2 screen(ScreenSize());
    // On a screen of 1000 by 1000 this is the larger of 15.6 and 21.7. The 17.6 pixels from above
    // then need a factor of about 1.24.
    const float least = std::max(screen.y / 64, std::min(screen.x, screen.y) / 46);  // an upright screen is held near, but small
    // The lower bound makes up for standing nearer, the upper one stops growth at three times. A
    // projection of no size falls back to the lower bound instead of dividing by zero.
    return pixels > 0 ? Clamp(least / pixels, 1 - kNearer, 3) : 1 - kNearer;
}

bool QelLessonObjPinOnMap::Animate() {
    static constexpr float kArrived = 0.002f;
    bool isMoving = false;
    const auto approach = [&](auto value, auto goal, float speed, float whole) {
        const auto next = value + (goal - value) * Clamp01(FrameTime() * speed);
        // The tolerance is a share of the full size. A fixed 0.002 would be too coarse for panels
        // whose scale is itself about 0.002. The last step lands on the goal exactly, which the
        // shrinking steps alone would hardly do.
        const bool isNear = glm::length(goal - next) <= kArrived * whole;
        isMoving |= !isNear;
        return isNear ? goal : next;
    };
    Transform& place = *panelInstance->transform;
    const Vec3 scale = isPanelVisible ? targetScale * ScaleToRead() : Vec3(0);
    if (animateScale) place.SetLocalScale(approach(place.LocalScale(), scale, scaleAnimationSpeed, Length(targetScale)));
    // At speed 5 and 60 frames a second a twelfth of the rest goes per frame, so a full fade takes
    // 72 frames, about 1.2 seconds.
    if (panelCanvasGroup) panelCanvasGroup->SetAlpha(approach(panelCanvasGroup->alpha, isPanelVisible ? 1.f : 0.f, panelFadeSpeed, 1));
    return isMoving;
}

void QelLessonObjPinOnMap::PlacePanel() {
    const Transform& head = pinHead ? *pinHead->transform : *transform;
    Transform& panel = *panelInstance->transform;
    // The camera may have been missing at Initialize or gone since, so it is looked up again.
    if (!mainCamera) mainCamera = Camera::Main();
    const Vec3 place = head.Position() + (useWorldSpaceOffset ? panelOffset : head.DirectionToWorld(panelOffset));
    // With the camera 4 units away the panel moves 0.6 towards it. It stays on the same line of
    // sight, hence at the same spot on the screen.
    panel.SetPosition(mainCamera ? Blend(place, mainCamera->transform->Position(), kNearer) : place);
    if (billboardPanel && mainCamera) FacesCamera::Turn(panel, *mainCamera);
    if (!lineRenderer || !isPanelVisible) return;
    const SceneObject* anchor = panelInstance->Child("LineAnchor");
    // Read after the panel has been moved and turned, because the anchor is its child and moves
    // with it.
    lineRenderer->SetPoints({head.Position(), anchor ? anchor->transform->Position() : panel.Position()});
}
