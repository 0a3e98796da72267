/*
 * Keeps the side panel shut while a tutorial panel comes up: automatic opening is locked from
 * enabling to disabling, and a routine closes the panel frame by frame before it settles the final
 * state. A second component hands the bar's bottom anchor to the ExternalAnchors beside it when it
 * starts.
 */
#include "scene_lessons/interface/chrome/tutorial_panel.h"

#include "engine/core/world.h"
#include "foundation/widgets/rect_followers.h"
#include "scene_lessons/interface/chrome/configuration_menu.h"
#include "scene_lessons/interface/chrome/top_bar.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(TutorialPanelHandler, FIELD(hideSidePanel), FIELD(openConfigMenu));
REGISTER_COMPONENT(TutorialPanelSetExternalAnchors, FIELD(type));

void TutorialPanelHandler::OnEnable() {
    ContentMenu::LockAutomaticOpen();
    StartRoutine(Hider());
}

// From here on steps open the side panel again.
void TutorialPanelHandler::OnDisable() {
    // Hider goes first, since a later turn of it would lock automatic opening again after the
    // unlock below.
    StopRoutines();
    if (!IsSceneUnloading() && ContentMenu::HasInstance()) ContentMenu::UnlockAutomaticOpen();
}

Routine TutorialPanelHandler::Hider() {
    const auto override = [](void (*change)()) {
        ContentMenu::UnlockAutomaticOpen();
        change();
        ContentMenu::LockAutomaticOpen();
    };
    // Hiding is repeated for ten frames, so whatever opens the panel in between is closed again in
    // the next one.
    for (int i = 0; i < 10; ++i) {
        co_await NextFrame();
        override(&ContentMenu::Hide);
    }
    if (!hideSidePanel) override(static_cast<void (*)()>(&ContentMenu::Show));
    if (openConfigMenu) ConfigMenu::ShowConfigMenu();
}

void TutorialPanelSetExternalAnchors::OnStart() {
    auto* anchors = Get<ExternalAnchors>();
    // Other types keep the anchor they were set up with.
    RectTransform* bottom = type == COVER_TOP ? TopMenu::GetBottomAnchor() : nullptr;
    if (anchors && bottom) anchors->bottomAnchor = bottom->object;
}
