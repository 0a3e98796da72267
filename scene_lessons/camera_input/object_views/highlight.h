#pragma once
#include <map>

#include "scene_lessons/camera_input/object_views/highlight_contract.h"
#include "scene_lessons/camera_input/object_views/material_stack.h"
#include "scene_lessons/camera_input/object_views/model_view.h"

// What both highlights share: the colour, and how it is asked for.
class HighlightView : public MOMenuBehaviour, public IMOHighlight {
public:
    std::vector<Ref<SceneObject>> highlightObjects;
    bool addHighlightsAutomatically = true;  // children by their names
    Color highlightColor{0, 0, 1, 1};        // the last one

    void Highlight(Color color) override;
    void Highlight(std::string hex);
    void HighlightWithHex(std::string hex) override { Highlight(std::move(hex)); }
    void Unhighlight() override;
    void ToggleHighlight() override { highlighted ? Unhighlight() : Highlight(highlightColor); }

    // ---- chosen by the learner ----
    void ShowColorPicker();
    void ColorPicked(Color color) { Highlight(color); }
    void DonePickingColor();
    void CanceledPickingColor();

    void OnCreate() override { Initialize(); }
    void OnDisable() override { HidePicker(); }
    void OnDestroy() override;

protected:
    void Initialize();
    virtual std::vector<std::string_view> ChildWords() const = 0;
    virtual void Prepare() {}
    virtual Color Show(Color color) = 0;  // answers the colour to remember
    virtual void Hide() = 0;

private:
    void HidePicker();

    Ref<SceneObject> colorPicker;
    bool highlighted = false, initialized = false;
};

// Shows and tints the outlines that a model brings along.
class MOHighlight : public HighlightView {
public:
    bool keepAlpha = true;  // each outline's own opacity

    using HighlightView::Highlight;
    void Highlight() { Highlight(Color{0, 0, 1, 1}); }
    void HighlightGroupsWithHex(std::string hex) { Highlight(std::move(hex)); }
    void UnhighlightGroups() { Unhighlight(); }

protected:
    std::vector<std::string_view> ChildWords() const override { return {"highlight"}; }
    Color Show(Color color) override;
    void Hide() override;
};

// Colours a model's own meshes; see-through ones stay so.
class MOHighlightMesh : public HighlightView, public IMaterialChanger {
public:
    std::shared_ptr<Material> highlightMaterialToUse;  // none: plain colour

    using HighlightView::Highlight;
    void Highlight() { Highlight(highlightColor); }
    std::shared_ptr<Material> RedoChanges(const MaterialChanges& changes, std::shared_ptr<Material> orig,
                                          SceneObject* target) override;

protected:
    std::vector<std::string_view> ChildWords() const override { return {"mesh", "cutted", "whole"}; }
    void Prepare() override;
    Color Show(Color color) override;
    void Hide() override;

private:
    void Tint(Material& material, Color color) const;

    std::map<Ref<SceneObject>, std::shared_ptr<Material>> highlightMaterials;
};
