/*
 * Turns pointer messages into simple effects: another message, objects switched on or off, a
 * manager's action or a colour fade. The message handlers share two helpers that go through a list
 * and pass over empty references. The highlight works differently: it hears the pointer directly
 * and keeps a countdown in its update.
 */
#include "scene_lessons/camera_input/pointer/pointer_reactions.h"

#include "scene_lessons/camera_input/pointer/drag_by_collider.h"

REGISTER_COMPONENT(DragByColliderForceUpdate, METHOD_NAME(updateMessage), FIELD(objetos), FIELD(wasClicked), FIELD(wasDragged),
                   FIELD(holding), FIELD(mouseUp), FIELD(singleClick), FIELD(dragEnd), FIELD(alongPlane), METHOD(WasClicked),
                   METHOD(WasDragged), METHOD(Holding), METHOD(MouseUp), METHOD(SingleClick), METHOD(DragEnd),
                   METHOD(WasDraggedAlongPlane), OPEN_TO_CONTENT);
REGISTER_COMPONENT(ActivateWhileDragging, FIELD(toActivate), FIELD(toDeactivate), METHOD(WasDragged), METHOD(DragEnd), OPEN_TO_CONTENT);
REGISTER_COMPONENT(DeactivateWhenClicked, FIELD(objectList), FIELD(enableOnEnable), METHOD(WasClicked), OPEN_TO_CONTENT);
REGISTER_COMPONENT(OnClickCallUniqueManager, FIELD(uniqueActionParameter), FIELD(manager), METHOD(SingleClick));
REGISTER_COMPONENT(MouseHighlight, FIELD(toFade), FIELD(enabledHighlight), FIELD(disabledTime), METHOD(EnableHighlight),
                   METHOD(DisableHighlight), METHOD(DisableFor), OPEN_TO_CONTENT);

static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    // Goes through a copy, because switching an object runs component code such as OnEnable, which
    // could change the list.
    for (const auto& object : std::vector(objects)) {
        if (object) object->SetActive(active);
    }
}

void DragByColliderForceUpdate::SendIf(bool wanted) {
    if (!wanted) return;
    for (const auto& target : std::vector(objetos)) {
        if (target) target->SendMessage(updateMessage);
    }
}

void ActivateWhileDragging::Show(bool dragging) {
    SetActive(toActivate, dragging);
    SetActive(toDeactivate, !dragging);
}

void DeactivateWhenClicked::WasClicked() { SetActive(objectList, false); }

void DeactivateWhenClicked::OnEnable() {
    if (enableOnEnable) SetActive(objectList, true);
}

void OnClickCallUniqueManager::OnStart() {
    // SingleClick comes from a DragByCollider, so one is added where the scene has none.
    object->GetOrAdd<DragByCollider>();
    if (!manager) manager = UniqueLessonManager::Instance();
}

void OnClickCallUniqueManager::SingleClick() {
    if (manager) manager->ExecuteUniqueAction(uniqueActionParameter);
}

void MouseHighlight::OnStart() {
    if (!toFade) toFade = Get<ColorFade>();
    // With no fade set and none beside it there is nothing to play, so the component removes
    // itself.
    if (!toFade) Destroy();
}

void MouseHighlight::DisableFor(float seconds) {
    enabledHighlight = false;
    disabledTime = seconds;
}

// After DisableFor(2) the frame times are taken off until nothing is left of the 2 seconds, and
// that frame enables the highlight. The first test keeps a plain DisableHighlight in force: with
// no time running, nothing here ends it.
void MouseHighlight::OnUpdate() {
    if (disabledTime <= 0) return;
    disabledTime -= FrameTime();
    if (disabledTime <= 0) enabledHighlight = true;
}

void MouseHighlight::PointerOver(const ScenePointer&) {
    if (enabledHighlight && toFade) toFade->Play();
}
