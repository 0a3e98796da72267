#include "lesson_scene/objects/tab_view.h"

#include "lesson_scene/objects/hook.h"

REGISTER_COMPONENT(TabLeadsToItsView);

Routine TabLeadsToItsView::Lead() {
    co_await NextFrame();  // a step that is shown chooses its own view first
    std::vector<QelMCObjectHook*> hooks = object->GetAllBelow<QelMCObjectHook>();
    std::erase_if(hooks, [](const QelMCObjectHook* hook) { return hook->myHookType != QelMCObjectHook::VIEW_SELECTOR; });
    if (hooks.size() == 1 && hooks[0]->sendGeneralMessageBtn) hooks[0]->sendGeneralMessageBtn->Click();
}
