/*
 * Fills a lesson's opening panel from its package and keeps the lesson behind it hidden until the
 * panel goes. Cover hides the lesson through a canvas group, and destroying the panel, by whatever
 * way, shows it again and moves the focus on. The start button, its alternative and a left swipe
 * all call the same listener.
 */
#include "lesson_player/core/initial_panel.h"

#include <algorithm>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/world.h"
#include "engine/platform/input.h"
#include "engine/ui/events.h"
#include "lesson_player/core/lesson.h"

REGISTER_COMPONENT(InitialLessonPanelGUIHandler, FIELD(titleTxt), FIELD(descriptionTxt), FIELD(previewImage), FIELD(previewFrame), FIELD(startExpBtn),
                   FIELD(startBtn), FIELD(leaveExpBtn), FIELD(swipper), FIELD(tags), FIELD(providerLogoGOs));

void InitialLessonPanelGUIHandler::Initialize(RemoteObjectSetupConfig* experience, Callback<> onStartListener, Callback<> onLeaveListener) {
    const auto term = [&](const char* id) { return experience->GetTerm(id).value_or(""); };
    const std::string title = term("title");
    // A missing title and an empty one both fall back to the package name.
    if (titleTxt) titleTxt->SetText(title.empty() ? experience->packageName : title);
    if (descriptionTxt) descriptionTxt->SetText(term("description"));
    const auto preview = experience->GetPreviewImage(true);
    if (previewImage) previewImage->SetSprite(preview);
    if (previewFrame) previewFrame->SetActive(preview != nullptr);
    for (const auto& button : {startExpBtn, startBtn}) {
        if (button && onStartListener) button->onClick.Add(onStartListener);
    }
    if (swipper && onStartListener) swipper->AddLeftSwipeListener(onStartListener);
    if (leaveExpBtn && onLeaveListener) leaveExpBtn->onClick.Add(onLeaveListener);
    for (const auto& badge : tags) {
        // Badges are matched by object name: one named "physics" shows only if the package has
        // exactly that tag.
        if (badge) badge->SetActive(std::ranges::find(experience->tags, badge->Name()) != experience->tags.end());
    }
    for (const auto& logo : providerLogoGOs) {
        if (logo) logo->SetActive(logo->Name() == term("provider"));
    }
    if (Button* start = startExpBtn ? startExpBtn : startBtn) SetFocus(start->object);
    StartRoutine(StayOnTop());
}

// All three change together, so that a hidden lesson neither reacts nor catches the pointer.
static void Show(CanvasGroup& lesson, bool shown) {
    lesson.SetAlpha(shown ? 1 : 0);
    lesson.SetInteractable(shown);
    lesson.SetBlocksPointer(shown);
}

void InitialLessonPanelGUIHandler::Cover(SceneObject* lesson) {
    covered = lesson->GetOrAdd<CanvasGroup>();
    Show(*covered, false);
}

void InitialLessonPanelGUIHandler::OnDestroy() {
    // Nothing to give back if Cover was not called.
    if (!covered) return;
    Show(*covered, true);
    auto* lesson = covered->object->GetBelow<QelMCLesson>();
    // While the scene is being unloaded, the focus is left where it is.
    if (lesson && !IsSceneUnloading()) lesson->FocusNext();
}

// Over content that is built in the same frames.
Routine InitialLessonPanelGUIHandler::StayOnTop() {
    co_await NextFrame();
    for (int i = 0; i < 10; ++i) {
        // The first move comes two frames after the start, the tenth and last after eleven.
        co_await NextFrame();
        object->MoveToLast();
    }
}

// The lesson hears the same key.
void InitialLessonPanelGUIHandler::OnUpdate() {
    const KeyboardInput& keyboard = Input().keyboard;
    // Destroying the panel is enough here, as OnDestroy uncovers the lesson; the start listener is
    // not called on this path.
    if (keyboard.present && keyboard.Pressed(Key::Right)) object->Destroy();
}
