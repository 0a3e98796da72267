/*
 * Keeps the order of an author's elements and makes the objects on the page follow it. Move
 * changes the place among the siblings and in the list together, then refreshes the arrows and
 * scrolls the page by as much as the element moved. Entries may be empty, so each is tested before
 * use. Marking the lesson as altered is left to the caller, which learns from the result whether
 * anything changed.
 */
#include "authoring/lesson_editor/content_list.h"

#include <algorithm>

#include "authoring/lesson_editor/content_editor.h"
#include "engine/ui/scroll_view.h"

// The page goes along, so that the arrow that was pressed stays below the pointer.
static void KeepOnScreen(const RectTransform& element, float before) {
    auto* page = element.object->Parent()->GetNearest<ScrollView>();
    if (!page || !page->content || !page->viewport) return;
    // The new order of the siblings shows in the rectangles only after a layout, and the measuring
    // below needs it.
    page->content->RebuildLayout();
    const float hidden = page->content->WorldRect().Size().y - page->viewport->WorldRect().Size().y;
    // The scroll position runs from 0 to 1 over the hidden height. If the content is 3000 high and
    // the view 1000, an element that rises by 200 moves the position by 200 / 2000 = 0.1. Without
    // hidden height there is nothing to scroll, and the division is avoided.
    if (hidden > 0) page->SetVerticalPosition(Clamp01(page->VerticalPosition() + (element.WorldRect().max.y - before) / hidden));
}

bool EditorContentList::Move(IQelModularContent* content, int by) {
    const auto found = std::ranges::find(elements_, content, &Ref<IQelModularContent>::Get);
    const auto to = found - elements_.begin() + by;
    if (found == elements_.end() || to < 0 || to >= std::ssize(elements_)) return false;
    const auto& rectangle = *content->GetGO()->Get<RectTransform>();
    // Measured before anything moves, for KeepOnScreen to compare with.
    const float before = rectangle.WorldRect().max.y;
    Ref<IQelModularContent>& other = elements_[size_t(to)];
    // The neighbor's place among the siblings is used, not the index in the list, since the parent
    // may have other children too. Taking that place pushes the neighbor to the other side.
    if (other) content->GetGO()->SetSiblingIndex(other->GetGO()->SiblingIndex());
    std::swap(*found, other);
    RefreshPlaces();
    KeepOnScreen(rectangle, before);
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
        // The total counts empty entries as well, just as Move does when it looks for the end.
        if (editor) editor->RefreshPlaceInHierarchy(int(i), int(elements_.size()));
    }
}
