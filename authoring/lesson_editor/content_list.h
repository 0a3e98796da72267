#pragma once
#include <string>
#include <vector>

#include "lesson_player/core/contracts.h"

// The elements that an author arranges in a step or in another container. Their rectangles stand in the same order.
class EditorContentList {
public:
    const std::vector<Ref<IQelModularContent>>& All() const { return elements_; }
    void Add(IQelModularContent* content) { elements_.push_back(content); }
    bool Move(IQelModularContent* content, int by);  // false where there is no such place
    bool Remove(IQelModularContent* content);
    void RefreshPlaces() const;  // each one's arrows show where it can go

private:
    std::vector<Ref<IQelModularContent>> elements_;
};
