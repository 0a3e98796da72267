#pragma once
#include <map>

#include "lesson_player/core/contracts.h"

class QelMC3DObjectBasic;

// A lesson's 3D objects: one live object for each id that its steps declare, shown as the step at hand says. The lesson
// editor's declarations share theirs in the same way. It stands on "MC3DEnvironment", above all of them, and ends with
// its scene.
class QelMC3DManager : public Component {
public:
    static Ref<QelMC3DManager> instance;
    static constexpr bool preloadObject = true;  // an object is made as soon as its template is there

    std::map<std::string, Ref<IQelMC3DObject>> objectsByID;
    std::map<std::string, std::vector<Ref<IQelMCObjectSetup>>> allLessonObjectIDs;  // the declarations of each

    static void Initialize();
    static void RegisterLessonObjectSetup(IQelMCObjectSetup* setup);           // each one, as soon as it has its id
    static IQelMCObjectSetup* GetDefinitionForObject(const std::string& id);  // its first declaration, or none
    static void ShowNewStep(const std::vector<IQelMCObjectSetup*>& activeObjs);
    static void ContentWasDeleted(const std::vector<IQelMCObjectSetup*>& deletedObjs);  // with the last of an id its object goes
    static SceneObject* GetObjectByID(const std::string& id);                 // the live one, or none

    // The live object of an id: the one that is there, or else a copy of the template. Made before its step is shown it
    // stays switched off, and nothing of it runs until then.
    static SceneObject* MakeObject(const std::string& id, const SceneObject* prefab, bool switchedOff);
    // Whether a step's object may show itself by a view of its own: where the step names views, the last of them counts.
    static bool MayHaveCamera(const IQelMCObjectSetup* setup);
    static void TakeCameraFromOthers(const QelMC3DObjectBasic& object);
    static float GetLoadingProgress();  // mean of all objects, 1 once nothing is on its way

    IQelMC3DObject* Get3DObject(IQelMCObjectSetup* setup);

private:
    IQelMC3DObject* Keep(const std::string& id, SceneObject* object);
    void HideAllBut(const std::vector<IQelMCObjectSetup*>& activeObjs);
    void ShowObject(IQelMCObjectSetup* setup);
    void ShowOnceItIsThere(IQelMCObjectSetup* setup);
    void ResetSceneView();

    std::vector<Ref<IQelMCObjectSetup>> shownSetups;  // of the step at hand
};
