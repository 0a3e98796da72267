#pragma once
#include <map>

#include "lesson_player/core/contracts.h"

class QelMCObjectSetup;

// A lesson's 3D objects: one live object for each id that its steps declare, shown as the step at hand says.
// It stands on "MC3DEnvironment", above all of them, and ends with the viewer's scene.
class QelMC3DManager : public Component {
public:
    static Ref<QelMC3DManager> instance;
    static constexpr bool preloadObject = true;  // an object is made as soon as its template is there

    std::map<std::string, Ref<IQelMC3DObject>> objectsByID;
    std::map<std::string, Ref<QelMCObjectSetup>> allLessonObjectIDs;  // the first declaration of each

    static void Initialize();
    static void RegisterLessonObjectSetup(QelMCObjectSetup* setup);
    static QelMCObjectSetup* GetDefinitionForObject(const std::string& id);
    static void ShowNewStep(const std::vector<IQelMCObjectSetup*>& activeObjs);
    static void ContentWasDeleted(const std::vector<IQelMCObjectSetup*>& deletedObjs);
    static SceneObject* GetObjectByID(const std::string& id);
    static float GetLoadingProgress();  // mean of all objects, 1 once nothing is on its way

    IQelMC3DObject* Get3DObject(IQelMCObjectSetup* setup);

private:
    void HideAllBut(const std::vector<IQelMCObjectSetup*>& activeObjs);
    void ShowObject(IQelMCObjectSetup* setup);
    void ShowOnceItIsThere(IQelMCObjectSetup* setup);
    void ResetSceneView();

    std::vector<Ref<IQelMCObjectSetup>> shownSetups;  // of the step at hand
};
