/*
 * Turns touches on the panel's handle into calls on ContentMenu, and passes on the notes buttons'
 * clicks and the drags over the text. A press stores the distance to the handle, and each drag
 * adds it again before the panel is pulled.
 */
#include "scene_lessons/interface/side_panel/panel_handle.h"

#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(ContentMenuDragger);
REGISTER_COMPONENT(NotesEditorGOHandler, METHOD(EditButtonClicked), METHOD(SaveBtnClicked));
REGISTER_COMPONENT(MainHtmlDragger);

static int DragAxis() { return ContentMenu::IsVertical() ? 1 : 0; }

void ContentMenuDragger::OnPointerDown(PointerEvent& event) {
    if (myToggle) wasOnWhenPressed = myToggle->IsOn();
    // Keeps the handle from jumping to the pointer: with the handle at 384 and a press at 390,
    // delta is -6, and a pointer at 500 pulls to 494.
    delta = transform->Position()[DragAxis()] - event.pressPosition[DragAxis()];
    dragged = false;
}

void ContentMenuDragger::OnDrag(PointerEvent& event) {
    MCam::LockAll();  // the view doesn't turn along
    dragged = true;
    Vec2 position = event.position;
    position[DragAxis()] += delta;
    ContentMenu::DraggerPulled(position);
}

void ContentMenuDragger::OnPointerClick(PointerEvent&) {
    // The click that ends a drag is used up here, or it would count as a touch.
    if (std::exchange(dragged, false) || ContentMenu::IsShowing()) return;
    if (myToggle) {
        ContentMenu::Show();
    } else {
        ContentMenu::Hide();
    }
}

void NotesEditorGOHandler::EditButtonClicked() {
    SideHtmlContentManager::EditingNotes();
    ContentMenu::Show();  // closed on an upright screen, it still shows the notes
    ContentMenu::OpenNotesEditor();
}

void NotesEditorGOHandler::SaveBtnClicked() { SideHtmlContentManager::UpdateStepNotes(""); }

void MainHtmlDragger::OnDrag(PointerEvent& event) {
    if (!main) main = FindObject("HtmlManager");
    if (!main) return;
    const bool sideways = std::abs(event.movement.x) > std::abs(event.movement.y);
    main->SendMessage(sideways ? "DragSections" : "ScrollIndex", sideways ? event.movement.x : event.movement.y);
}
