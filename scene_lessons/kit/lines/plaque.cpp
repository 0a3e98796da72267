/*
 * Follows the active state of the anchor's object: when it differs from its own, the objects below
 * and the renderer and collider beside it are switched.
 */
#include "scene_lessons/kit/lines/plaque.h"

#include "engine/physics/collider.h"

REGISTER_COMPONENT(AnnotationPlaque, FIELD(anchor), METHOD(Show), METHOD(Hide), OPEN_TO_CONTENT);

void AnnotationPlaque::OnUpdate() {
    if (anchor && anchor->object->IsActive() != showing) SetShowing(!showing);
}

void AnnotationPlaque::SetShowing(bool show) {
    showing = show;
    for (SceneObject* each : object->BelowWithInactive()) {
        // Hiding spares the plaque's own object, since an inactive one would get no updates.
        if (show || each != object) each->SetActive(show);
    }
    if (auto* renderer = Get<Renderer>()) renderer->SetEnabled(show);
    if (auto* collider = Get<Collider>()) collider->SetEnabled(show);
}
