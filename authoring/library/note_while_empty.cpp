/*
 * Switches two objects every frame by whether a list has an active child, so hidden children count
 * as none.
 */
#include "authoring/library/note_while_empty.h"

#include <algorithm>

REGISTER_COMPONENT(NoteWhileEmpty, FIELD(list), FIELD(note), FIELD(otherwise));

void NoteWhileEmpty::OnUpdate() {
    if (!list) return;
    const bool isEmpty = std::ranges::none_of(list->Children(), &SceneObject::IsActiveSelf);
    if (note) note->SetActive(isEmpty);
    if (otherwise) otherwise->SetActive(!isEmpty);
}
