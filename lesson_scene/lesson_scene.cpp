// The 3D side of lessons, as the lesson player knows it.
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/notebook/drawing_panel.h"
#include "lesson_scene/objects/object_registry.h"
#include "lesson_scene/objects/scene_environment.h"

static constexpr const char* kDrawingPanel = "QelMCAnnotationPanel";

// Keeps no state of its own: the calls go on to static managers, and drawing goes to a panel
// copied from a resource.
class WholeLessonScene : public LessonScene {
public:
    // Set makes this object the current scene; the destructor takes it back, so that no pointer to
    // a dead object stays behind.
    WholeLessonScene() { Set(this); }
    ~WholeLessonScene() override { Set(nullptr); }

    void Initialize() override { QelMC3DManager::Initialize(); }
    void ShowNewStep(const std::vector<IQelMCObjectSetup*>& objects) override { QelMC3DManager::ShowNewStep(objects); }
    float GetLoadingProgress() override { return QelMC3DManager::GetLoadingProgress(); }
    void ResetEnvironmentToDefault() override { QelEnvironmentManager::ResetEnvironmentToDefault(); }
    void SetCameraHandlerToExternal(bool external) override { QelMainCameraManager::SetCameraHandlerToExternal(external); }
    bool HasDrawing() override { return QelResourceManager::GetResource(kDrawingPanel); }
    bool OpenDrawing(const std::string& stepContext, Callback<> done) override;
};

bool WholeLessonScene::OpenDrawing(const std::string& stepContext, Callback<> done) {
    const SceneObject* original = QelResourceManager::GetResource(kDrawingPanel);
    // With false, done is dropped without being called, so the caller must go on by itself.
    if (!original || !QelMCManager::instance) return false;
    auto* panel = original->Copy(QelMCManager::instance->GetMainContentHolder()->object)->Get<QelAnnotationHandler>();
    // The panel's OnStart looks into the folder of this id to enable the gallery button, so it
    // must be set before that runs.
    panel->contextID = stepContext;
    panel->RegisterOnDestroyListener(std::move(done));
    return true;
}

// Constructing this object is what registers it; nothing else in this file has to be called.
static WholeLessonScene scene;
