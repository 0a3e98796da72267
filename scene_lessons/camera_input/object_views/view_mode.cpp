/*
 * Switches a model between its view modes: the objects of the chosen mode are turned on, those of
 * the others off, and the camera rig is sent to the mode's target. The first mode is shown at
 * creation, after the father object has been switched on. Labels are looked up at each call, in
 * the file of messages that the mode names.
 */
#include "scene_lessons/camera_input/object_views/view_mode.h"

#include "foundation/text/language_manager.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_RECORD(ViewMode, FIELD(menuName), FIELD(dictionaryFileName), FIELD(ToSelect), FIELD(otherActives), FIELD(id), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MOViewMode, BASE(MOMenuBehaviour), FIELD(fatherObject), FIELD(views), METHOD(ShowMode),
                   ORDER(100),  // selects for the camera what others have set up by then
                   OPEN_TO_CONTENT);

std::string ViewMode::usingName() const { return LanguageManager::GetMessage(dictionaryFileName, menuName, "Translation"); }

void MOViewMode::OnCreate() {
    if (fatherObject) fatherObject->SetActive(true);
    if (!views.empty()) ShowMode(0);
}

void MOViewMode::ShowMode(int groupId) {
    if (groupId < 0 || groupId >= int(views.size())) return LogWarning(object->Path(), " has no view mode ", groupId, ".");
    const auto set = [](const ViewMode& view, bool active) {
        for (const auto& each : view.otherActives) {
            if (each) each->SetActive(active);
        }
    };
    // All modes go off before the chosen one goes on, so an object that two modes share stays on.
    // Both steps work on copies, because hooks of the switched objects may change the list.
    for (const ViewMode& view : std::vector(views)) set(view, false);
    const ViewMode shown = views[size_t(groupId)];
    set(shown, true);
    MCam* rig = MCam::GetInstance();
    // A mode without a target leaves the camera where it is.
    if (rig && shown.ToSelect) rig->Select(shown.ToSelect);
}
