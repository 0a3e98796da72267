#include "authoring/library/note_while_empty.h"

#include <algorithm>

REGISTER_COMPONENT(NoteWhileEmpty, FIELD(list), FIELD(note));

void NoteWhileEmpty::OnUpdate() {
    if (list && note) note->SetActive(std::ranges::none_of(list->Children(), &SceneObject::IsActiveSelf));
}
