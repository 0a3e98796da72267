/*
 * Creates, shows and hides the learner's controls on the overlay canvas and saves what the learner
 * wishes. The setters store a wish and call ShowControls, which weighs it against the room on the
 * screen; OnUpdate does so again when that room changes. The zoom bar goes another way: the first
 * zoom listener brings it into being, and later zoom calls pass through to its handler.
 */
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"

#include "engine/platform/preferences.h"
#include "engine/render/camera.h"
#include "foundation/core/resource_manager.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/scene_loader.h"
#include "scene_lessons/framework/lesson_interface.h"

REGISTER_COMPONENT(InterfaceInitializer, FIELD(userWantsZoom), FIELD(userWantsLaser), FIELD(userWantsController),
                   METHOD(OpenHtmlPanel), METHOD(CreateAnnotationMenu));

Ref<InterfaceInitializer> InterfaceInitializer::_instance;

InterfaceInitializer* InterfaceInitializer::Instance() {
    // Relies on Add running OnCreate, which sets _instance; one that is about to be destroyed is
    // replaced.
    if (!_instance || _instance->IsDoomed()) SceneObject::Create("InterfaceInitializer")->Add<InterfaceInitializer>();
    return _instance;
}

// A square screen doesn't count as upright.
bool InterfaceInitializer::IsVertical() { return ScreenSize().y > ScreenSize().x; }
bool InterfaceInitializer::HasRoom() { return !IsVertical() && StyleManager::CurrentStyle() != StyleManager::SimpleHorizontal; }

// A scene can hold one, to say what is there at first.
void InterfaceInitializer::OnCreate() {
    // The first living one stays in charge; a further one leaves it in place.
    if (!_instance || _instance->IsDoomed()) _instance = this;
}

// The app has a scene loader that lasts; a scene that runs alone gets one.
void InterfaceInitializer::OnStart() {
    ShowControls();
    if (QelSceneManager::instance) return;
    auto* loader = SceneObject::Create("QelSceneManager")->Add<QelSceneManager>();
    loader->loadingScreen = QelResourceManager::GetResource("TalveroVossaraLoadingScreen");
}

void InterfaceInitializer::OnUpdate() {
    // The exchange stores the new state and returns the old one, so the controls are refreshed
    // only on a change.
    if (std::exchange(hadRoom, HasRoom()) != HasRoom()) ShowControls();
}

// ---- what the learner wants ----

static SceneObject* MakeControl(const char* resource, const char* name) {
    const SceneObject* original = StyleManager::GetResource(resource);
    if (!original) return nullptr;
    SceneObject* made = original->Copy(CanvasManager::GetOverlayCanvasGO());
    made->SetName(name);
    return made;
}

static void Show(Ref<SceneObject>& control, bool wanted, const char* resource, const char* name) {
    // An unwanted control is not made at all. Where the resource is missing, control stays empty
    // and the next call tries again.
    if (wanted && !control) control = MakeControl(resource, name);
    if (control) control->SetActive(wanted);
}

void InterfaceInitializer::ShowControls() {
    Show(laserMenu, UserWantsLaser(), "LaserPointer", "LaserMenu");
    Show(controllerMenu, UserWantsController(), "NavigationControl", "NavigationMenu");
    // Only switched here, never made: without a zoom listener there is nothing for the bar to do.
    if (zoomMenu) zoomMenu->SetActive(UserWantsZoom());
}

static void Remember(const char* preference, bool wanted) {
    SetPreference(preference, int(wanted));
    SavePreferences();
}

void InterfaceInitializer::UserWantsZoom(bool wantsIt) {
    userWantsZoom = wantsIt;
    ShowControls();
    Remember("ShowZoomBar", wantsIt);
}

void InterfaceInitializer::UserWantsLaser(bool wantsIt) {
    userWantsLaser = wantsIt;
    ShowControls();
    // Switching off is always saved, switching on only where the laser can show. Without room the
    // wish still holds in userWantsLaser, but the preference keeps its former value.
    if (!wantsIt || HasRoom()) Remember("ShowLaserPointer", wantsIt);
}

void InterfaceInitializer::UserWantsController(bool wantsIt) {
    userWantsController = wantsIt;
    ShowControls();
    // Saves the wish combined with the room: asked for on an upright screen, the knob is stored as
    // 0, though userWantsController stays true and it appears once there is room.
    Remember("ShowController", UserWantsController());
}

// ---- the zoom bar ----

void InterfaceInitializer::AddZoomListener(const ZoomSliderHandler::ZoomCallback& callback) {
    if (!zoomMenu) {
        zoomMenu = MakeControl("ZoomBar", "ZoomMenu");
        zoomHandler = zoomMenu ? zoomMenu->GetBelowWithInactive<ZoomSliderHandler>() : nullptr;
        // A fresh copy doesn't know the learner's wish yet, so it is applied at once.
        ShowControls();
    }
    if (zoomHandler) zoomHandler->AddListener(callback);
}

void InterfaceInitializer::RemoveZoomListener(const ZoomSliderHandler::ZoomCallback& callback) {
    if (zoomHandler) zoomHandler->RemoveListener(callback);
}

void InterfaceInitializer::SetZoom(float value, bool callback) {
    if (zoomHandler) zoomHandler->SetValue(value, callback);
}

void InterfaceInitializer::SetDeltaZoom(float value, bool callback) {
    if (zoomHandler) zoomHandler->SetDeltaValue(value, callback);
}

// ---- for scenes that build their own interface ----

SceneObject* InterfaceInitializer::InitializeNavigationPanel() {
    SceneObject* panel = MakeControl("NavigationMenu", "NavigationBar");
    if (panel) panel->MoveToFirst();
    return panel;
}

void InterfaceInitializer::CreateAnnotationMenu() {
    const SceneObject* original = StyleManager::GetResource("AnnotationMenu");
    RectTransform* edge = LessonInterface::Get().SidePanelEdge();
    // Does nothing if the style has no such menu or the lesson has no side panel edge to hang it
    // on.
    if (original && edge) original->Copy(edge->object)->SetName("AnnotationMenu");
}

Routine InterfaceInitializer::OpenHtmlPanel() {
    co_await Frames(10);
    LessonInterface::Get().OpenSidePanel();
}
