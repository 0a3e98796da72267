#pragma once
#include <string>

#include "lesson_player/core/contracts.h"

// What the elements of the lesson editor know of each other, besides the contracts of all lesson elements.

class IQelMCEditorTag {
public:
    virtual ~IQelMCEditorTag() = default;
    virtual std::string GetTextRepresentation() = 0;  // as markup, its children included
};

// Holds elements that the author can move and delete.
class IQelMCHierarchyEditor {
public:
    virtual ~IQelMCHierarchyEditor() = default;
    virtual void MoveContentUp(IQelModularContent* content) = 0;
    virtual void MoveContentDown(IQelModularContent* content) = 0;
    virtual void DeleteContent(IQelModularContent* content) = 0;
};
