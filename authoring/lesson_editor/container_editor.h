#pragma once
#include "authoring/lesson_editor/content_editor.h"
#include "authoring/lesson_editor/content_list.h"

// A container that has no editor of its own, such as a quiz or a carousel: what stands in it can be edited.
class BasicContainerEditor : public BasicModularContentEditor, public IQelMCDisplay, public IQelMCHierarchyEditor {
public:
    Ref<RectTransform> contentHolder2D;

    SceneObject* GetGO() override { return object; }
    void AddContentToDisplay(IQelModularContent* content) override;
    void ClosedTag() override;
    void Show() override;
    void Hide() override;
    void SetStepHolder(QelMCStepEditor* step) override;
    void MoveContentUp(IQelModularContent* content) override { Move(content, -1); }
    void MoveContentDown(IQelModularContent* content) override { Move(content, 1); }
    void DeleteContent(IQelModularContent* content) override;
    std::string GetTextRepresentation() override;

private:
    void Move(IQelModularContent* content, int by);

    EditorContentList myContent2D;
};
