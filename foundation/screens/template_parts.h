#pragma once
#include <type_traits>
#include <vector>

#include "engine/core/component.h"

// For the parts of a screen that its template may leave out.

template <class Part>
void Show(const Ref<Part>& part, bool visible) {
    if (!part) return;
    if constexpr (std::is_same_v<Part, SceneObject>) {
        part->SetActive(visible);
    } else {
        part->object->SetActive(visible);
    }
}

template <class Part>
void Show(const std::vector<Ref<Part>>& parts, bool visible) {
    for (const auto& part : parts) Show(part, visible);
}
