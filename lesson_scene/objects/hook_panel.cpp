/*
 * Finds the spot for the next control at the end of a text's content. RoomIn takes or makes the
 * panel, then RoomFor picks the place inside it.
 */
#include "lesson_scene/objects/hook_panel.h"

#include "foundation/core/resource_manager.h"

REGISTER_COMPONENT(HookPanel, FIELD(row));

static constexpr int kButtonsInRow = 2;

static SceneObject* LastChild(const SceneObject* object) {
    return object->ChildCount() ? object->Child(object->ChildCount() - 1) : nullptr;
}

RectTransform* HookPanel::RoomIn(RectTransform* content, bool isButton) {
    const SceneObject* last = content ? LastChild(content->object) : nullptr;
    // Only the last child counts, so anything added after a panel closes it.
    HookPanel* panel = last ? last->Get<HookPanel>() : nullptr;
    if (!panel && content) {
        const SceneObject* prefab = QelResourceManager::GetResource("Pieces/HookPanel");
        panel = prefab ? prefab->Copy(content->object)->Get<HookPanel>() : nullptr;
    }
    return panel ? panel->RoomFor(isButton) : content;
}

RectTransform* HookPanel::RoomFor(bool isButton) {
    if (!isButton || !row) return Get<RectTransform>();
    SceneObject* last = LastChild(object);
    // The template row itself is never filled. A third button, or one that follows another kind of
    // child, gets a new copy.
    if (last == row || last->Name() != "Buttons" || last->ChildCount() >= kButtonsInRow) {
        last = row->Copy(object);
        last->SetName("Buttons");
        last->SetActive(true);
    }
    return last->Get<RectTransform>();
}
