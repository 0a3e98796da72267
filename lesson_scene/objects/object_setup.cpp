/*
 * Reads a step's declaration of a 3D object and gets the template for it, from the app's resources
 * or from a package. Initialize sorts out whether this is the first declaration of its id; a later
 * one hands requests for the object on to the first. The template goes to the registry, which
 * makes the live object, and then the queued initializations run. Every path sets the progress to
 * 1 at its end, failures too, so that the lesson's loading can finish.
 */
#include "lesson_scene/objects/object_setup.h"

#include "catalogue/packages/remote_objects_manager.h"
#include "foundation/core/resource_manager.h"
#include "lesson_scene/objects/object_registry.h"

REGISTER_COMPONENT(QelMCObjectSetup);

int QelMCObjectSetup::uniqueIDCounter = 0;

std::string QelMCObjectSetup::GetUniqueID() { return Concat("UniqueIDGenerated_", uniqueIDCounter++); }

// ---- declaring ----

void QelMCObjectSetup::Initialize(const TagProperties& properties) {
    id = properties.Has("id") ? properties.Get("id") : GetUniqueID();
    isRemote = properties.Truth("remote").value_or(isRemote);
    hasOwnCamera = properties.Truth("ownCamera").value_or(hasOwnCamera);
    // Looked up before this setup registers, or it could find itself as the first declaration.
    myObjectHandler = dynamic_cast<QelMCObjectSetup*>(QelMC3DManager::GetDefinitionForObject(id));
    QelMC3DManager::RegisterLessonObjectSetup(this);
    objProperties = properties;
    labels.clear();
    // The instance is there by now, since registering makes it.
    object->SetParent(QelMC3DManager::instance->object);
    object->SetName("SetupFor-" + id);
    if (myObjectHandler) return BeLaterDeclaration();

    src = properties.Get("src");
    if (src.empty()) {
        LogError("3D Object requested without src property. Will probably not be able to find this object...");
        src = id;
    }
    if (isRemote && RequestPackage()) return;
    if (!isRemote || QelResourceManager::GetResource(src)) return UseOwnTemplate();
    StartRoutine(WaitForRemoteObjectLoadup());
}

// Some packages also ship with the app, which then serves without a catalogue or a connection.
void QelMCObjectSetup::UseOwnTemplate() {
    // From here on GetMCObject takes the template from the resources and no longer waits for a
    // package.
    isRemote = false;
    if (QelMC3DManager::preloadObject) InstantiateOurObject(QelResourceManager::GetResource(src), true);
    objLoadProgress = 1;
}

void QelMCObjectSetup::BeLaterDeclaration() {
    const std::string& ownSrc = objProperties.Get("src");
    // A later declaration may leave out src; only a different one is an error.
    if (!ownSrc.empty() && ownSrc != myObjectHandler->src) {
        LogError(
            "Two objects with same ID are specified with different src files, this is not allowed, second one will be "
            "ignored. Could lead to errors.");
    }
    objLoadProgress = 1;
    object->SetName("ExtraStepSetupFor-" + id);
}

void QelMCObjectSetup::AppendContent(const std::string& content) {
    if (Trim(content).empty()) return;
    LogError("Should not append content to 3D objects, it cannot handle it. Consider using a Config or Label tag.\nContent: [", content,
             "]");
}

// ---- the live object ----

SceneObject* QelMCObjectSetup::GetMCObject() {
    if (myObjectHandler) return myObjectHandler->GetMCObject();
    if (SceneObject* live = QelMC3DManager::GetObjectByID(id)) return live;
    // The package is still on its way, or has failed. Callers that get null can queue an action
    // with AddObjectInitialization.
    if (isRemote && !remotePrefab) return nullptr;
    InstantiateOurObject(isRemote ? remotePrefab.Get() : QelResourceManager::GetResource(src), false);
    return QelMC3DManager::GetObjectByID(id);
}

void QelMCObjectSetup::InstantiateOurObject(const SceneObject* prefab, bool prebuffer) {
    // Hooks ask again and again while they wait for it.
    if (!prefab) return LogOnce(LogLevel::Error, "Trying to instantiate a null prefab at " + id);
    // The registry returns a live object of this id if there is one, so calling this twice makes
    // no second object.
    QelMC3DManager::MakeObject(id, prefab, prebuffer);
    RunInitializations();
}

void QelMCObjectSetup::AddObjectInitialization(std::function<void()> initAction) {
    if (myObjectHandler) return myObjectHandler->AddObjectInitialization(std::move(initAction));
    // The action is only queued, not run at once, even if the object is already there.
    initializationEvents.push_back(std::move(initAction));
}

void QelMCObjectSetup::RunInitializations() {
    // The list is emptied first, so each action runs once and may queue new ones without upsetting
    // the loop.
    const auto actions = std::exchange(initializationEvents, {});
    for (const auto& action : actions) action();
}

// ---- a package's template ----

// The lesson may have gone before the package has come: then its hold is given back.
bool QelMCObjectSetup::RequestPackage() {
    if (!RemoteObjectsManager::HasRemoteObjectConfig(src)) return false;
    RemoteObjectSetupConfig* package = RemoteObjectsManager::GetRemoteObjectConfig(src);
    const auto receive = [package, self = Ref<QelMCObjectSetup>(this)] {
        if (!self) return package->UnloadObject();
        self->heldPackage = package;
        self->DoneLoadingObject();
    };
    package->LoadObject({package, receive}, {this, &QelMCObjectSetup::LoadingObjecFailed},
                        {this, &QelMCObjectSetup::LoadingObjectProgress});
    return true;
}

// The catalogue may still be on its way.
Routine QelMCObjectSetup::WaitForRemoteObjectLoadup() {
    // About 50 tries within five seconds. After that the progress is set to 1 all the same, or the
    // lesson would seem to load forever.
    for (float secondsLeft = 5; secondsLeft > 0;) {
        co_await Seconds(0.1f);
        secondsLeft -= 0.1f;
        if (RequestPackage()) co_return;
    }
    LogInfo("Could not find remote config for our object, will proceed without it, could cause errors... ", src);
    objLoadProgress = 1;
}

void QelMCObjectSetup::LoadingObjecFailed(const std::string& /*reason*/) {
    if (QelResourceManager::GetResource(src)) return UseOwnTemplate();
    LogError("Could not load our object, will proceed without it, could cause errors... ", src);
    objLoadProgress = 1;
}

// The second stage of loading. The package's download fills the first 0.9 of the progress and the
// prefab the rest: a download half done gives 0.45, a prefab half done 0.95.
void QelMCObjectSetup::DoneLoadingObject() {
    heldPackage->GetPrefab({this, &QelMCObjectSetup::ReceiveLoadedPrefab}, {this, &QelMCObjectSetup::GetPrefabLoadProgress});
}

void QelMCObjectSetup::ReceiveLoadedPrefab(SceneObject* prefab) {
    // Kept for GetMCObject, which can make the object from it again later.
    remotePrefab = prefab;
    if (QelMC3DManager::preloadObject) InstantiateOurObject(prefab, true);
    objLoadProgress = 1;
}

void QelMCObjectSetup::OnDestroy() {
    // Set only once the package has arrived, so a hold is given back only where there is one.
    if (heldPackage) heldPackage->UnloadObject();
}
