#include "authoring/lesson_editor/content_list.h"

#include <algorithm>

#include "authoring/lesson_editor/content_editor.h"

bool EditorContentList::Move(IQelModularContent* content, int by) {
    const auto found = std::ranges::find(elements_, content, &Ref<IQelModularContent>::Get);
    const auto to = found - elements_.begin() + by;
    if (found == elements_.end() || to < 0 || to >= std::ssize(elements_)) return false;
    Ref<IQelModularContent>& other = elements_[size_t(to)];
    if (other) content->GetGO()->SetSiblingIndex(other->GetGO()->SiblingIndex());
    std::swap(*found, other);
    RefreshPlaces();
    return true;
}

bool EditorContentList::Remove(IQelModularContent* content) {
    const size_t removed = std::erase_if(elements_, [&](const auto& each) { return each.Get() == content; });
    RefreshPlaces();
    return removed > 0;
}

void EditorContentList::RefreshPlaces() const {
    for (size_t i = 0; i < elements_.size(); ++i) {
        auto* editor = elements_[i] ? elements_[i]->GetGO()->Get<BasicModularContentEditor>() : nullptr;
        if (editor) editor->RefreshPlaceInHierarchy(int(i), int(elements_.size()));
    }
}
