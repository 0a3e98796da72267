/*
 * Sends "OnCursorOver" in each update to the objects whose colliders lie under the mouse, and
 * keeps a register with one manager for each id. GetInstance returns the registered manager or
 * makes one.
 */
#include "scene_lessons/camera_input/pointer/cursor_over.h"

#include "engine/platform/input.h"
#include "engine/ui/events.h"
#include "scene_lessons/camera_input/pointer/pointer_ray.h"

REGISTER_COMPONENT(OnCursorOverManager, FIELD(id), FIELD(targetCamera), FIELD(targetLayer), FIELD(nullLayer));

OnCursorOverManager* OnCursorOverManager::Instance(const std::string& id) {
    const auto found = instances.find(id);
    return found == instances.end() ? nullptr : found->second.Get();
}

OnCursorOverManager* OnCursorOverManager::GetInstance(const std::string& id) {
    if (auto* manager = Instance(id)) return manager;
    auto* made = SceneObject::Create(id.empty() ? "OnMouseOverManager" : "OnMouseOverManager_" + id)->Add<OnCursorOverManager>();
    made->Initialize(id);
    return made;
}

void OnCursorOverManager::Initialize(const std::string& newId) {
    if (initialized) return;
    id = newId;
    auto* other = Instance(id);
    // Whoever registers first keeps the id; a later manager with the same id destroys itself and
    // never becomes initialized.
    if (other && other != this) return Destroy();
    instances[id] = this;
    initialized = true;
}

void OnCursorOverManager::OnEnable() {
    // An empty id may just not have been set yet, so such a manager registers later, in OnStart or
    // through GetInstance.
    if (!id.empty()) Initialize(id);
    if (!targetCamera) targetCamera = Camera::Main();
}

void OnCursorOverManager::OnUpdate() {
    const MouseInput& mouse = Input().mouse;
    if (!mouse.present || !targetCamera || IsPointerOverInterface(PointerEvent::kMouse)) return;
    // Equal values mean that no layer was chosen, and the camera's own layers count.
    const unsigned layers = targetLayer == nullLayer ? targetCamera->layers : targetLayer;
    for (const RayHit& hit : HitsUnder(*targetCamera, mouse.position, 1e6f, layers)) {
        if (hit.collider) hit.collider->object->SendMessage("OnCursorOver", id.empty() ? Argument() : Argument(id));
    }
}
