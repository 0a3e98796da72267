/*
 * Keeps a list of listeners and passes each call on to those that still exist. Dead references are
 * swept out before every round, so nobody has to remove itself in time.
 */
#include "scene_lessons/interface/annotations/status_listeners.h"

#include <algorithm>

#include "engine/core/register.h"

REGISTER_RECORD(MetaAnnotation, FIELD(id), FIELD(data));

void UIAnnStatusListenerList::Add(UIAnnStatusListener* listener) {
    if (std::ranges::find(list, Ref(listener)) == list.end()) list.emplace_back(listener);
}

void UIAnnStatusListenerList::Remove(UIAnnStatusListener* listener) { std::erase(list, Ref(listener)); }

void UIAnnStatusListenerList::Clean() {
    std::erase_if(list, [](const auto& listener) { return !listener; });
}

void UIAnnStatusListenerList::Tell(void (UIAnnStatusListener::*what)()) {
    Clean();
    // A listener may add or remove others while it is told, which would upset a loop over `list`
    // itself. The copy can hold one that has died meanwhile, hence the check below.
    const auto told = list;
    for (const auto& listener : told) {
        if (listener) ((*listener).*what)();
    }
}

std::vector<MetaAnnotation> UIAnnStatusListenerList::GetMeta() {
    Clean();
    std::vector<MetaAnnotation> metas;
    for (const auto& listener : list) {
        MetaAnnotation meta = listener->GetMeta();
        if (!meta.id.empty()) metas.push_back(std::move(meta));
    }
    return metas;
}

void UIAnnStatusListenerList::SetMeta(const MetaAnnotation& meta) {
    Clean();
    const auto told = list;
    for (const auto& listener : told) {
        if (listener) listener->SetMeta(meta);
    }
}
