// The 3D side of lessons, as the lesson player knows it.
#include "lesson_player/core/lesson_scene_link.h"
#include "lesson_scene/camera/main_camera.h"
#include "lesson_scene/objects/object_registry.h"
#include "lesson_scene/objects/scene_environment.h"

class WholeLessonScene : public LessonScene {
public:
    WholeLessonScene() { Set(this); }
    ~WholeLessonScene() override { Set(nullptr); }

    void Initialize() override { QelMC3DManager::Initialize(); }
    void ShowNewStep(const std::vector<IQelMCObjectSetup*>& objects) override { QelMC3DManager::ShowNewStep(objects); }
    float GetLoadingProgress() override { return QelMC3DManager::GetLoadingProgress(); }
    void ResetEnvironmentToDefault() override { QelEnvironmentManager::ResetEnvironmentToDefault(); }
    void SetCameraHandlerToExternal(bool external) override { QelMainCameraManager::SetCameraHandlerToExternal(external); }
};
static WholeLessonScene scene;
