/*
 * Tracks the screen's size and refreshes layouts below the content rectangle when it changes.
 * OnCreate publishes the component as the static instance, which the static helpers need to run
 * their routines; without it they do nothing. Both routines wait in UntilActive first, then
 * rebuild or blink.
 */
#include "foundation/screens/content_root.h"

#include "engine/platform/input.h"
#include "engine/ui/layout_group.h"

REGISTER_COMPONENT(QelMCManager, FIELD(myRect), ORDER(-700));

Ref<QelMCManager> QelMCManager::instance;

void QelMCManager::OnCreate() {
    instance = this;
    if (!myRect) myRect = Get<RectTransform>();
    lastWidth = Input().screenSize.x;
    lastHeigth = Input().screenSize.y;
}

void QelMCManager::ShowContent(SceneObject* content) {
    if (content && myRect) content->SetParent(myRect->object);
}

void QelMCManager::OnUpdate() {
    const Int2 screen = Input().screenSize;
    // Without a rectangle the old size is kept, so the change is still noticed once there is one.
    if ((screen.x == lastWidth && screen.y == lastHeigth) || !myRect) return;
    for (LayoutGroup* group : myRect->object->GetAllBelowWithInactive<LayoutGroup>()) {
        auto* rectangle = group->Get<RectTransform>();
        if (group->object->IsActive()) {
            rectangle->RebuildLayout();
        } else {
            // A hidden group can't be laid out now; its routine waits until it is shown.
            RebuildLayoutForElement(rectangle, 1);
        }
    }
    lastWidth = screen.x;
    lastHeigth = screen.y;
}

void QelMCManager::RebuildLayoutForElement(RectTransform* rt, int waitFrames) {
    if (instance) instance->StartRoutine(Rebuild(rt, waitFrames));
}

void QelMCManager::ForcefullyBlinkToRebuildLayout(RectTransform* rt, int waitFrames) {
    if (instance) instance->StartRoutine(Blink(rt, waitFrames));
}

// Also ends when the rectangle is gone, so callers must test the reference again afterwards.
static Routine UntilActive(Ref<RectTransform> rt, int waitFrames) {
    for (int i = 0; i < waitFrames; ++i) co_await NextFrame();
    while (rt && !rt->object->IsActive()) co_await NextFrame();
}

Routine QelMCManager::Rebuild(Ref<RectTransform> rt, int waitFrames) {
    co_await UntilActive(rt, waitFrames);
    if (rt) rt->RebuildLayout();
}

Routine QelMCManager::Blink(Ref<RectTransform> rt, int waitFrames) {
    co_await UntilActive(rt, waitFrames);
    if (!rt) co_return;
    rt->object->SetActive(false);
    // The object stays off for one frame; it may be destroyed in that time, hence the second test.
    co_await NextFrame();
    if (rt) rt->object->SetActive(true);
}
