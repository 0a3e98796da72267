/*
 * Switches a coloured highlight on a model on and off and remembers its state and last colour. The
 * base class gathers the children to highlight, reads colours, treats a repeated colour as a
 * switch-off and runs the colour picker; the subclasses supply Show and Hide. Outlines are child
 * objects that get tinted and switched on, while meshes get a highlight material as one change in
 * their MOMaterialHandler, beside the changes of other views. When a change beneath it goes, the
 * handler calls RedoChanges to have the highlight fitted to the new material.
 */
#include "scene_lessons/camera_input/object_views/highlight.h"

#include <algorithm>

#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/widgets/color_controls.h"
#include "scene_lessons/basics/drawing_order.h"
#include "scene_lessons/camera_input/object_views/transparency.h"

REGISTER_COMPONENT(HighlightView, BASE(MOMenuBehaviour), FIELD(highlightObjects), FIELD(addHighlightsAutomatically),
                   FIELD(highlightColor), OVERLOAD(Highlight, Color), OVERLOAD(Highlight, std::string), METHOD(HighlightWithHex),
                   METHOD(Unhighlight), METHOD(ToggleHighlight), METHOD(ShowColorPicker), METHOD(ColorPicked),
                   METHOD(DonePickingColor), METHOD(CanceledPickingColor), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MOHighlight, BASE(HighlightView), FIELD(keepAlpha), OVERLOAD(Highlight), METHOD(HighlightGroupsWithHex),
                   METHOD(UnhighlightGroups), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MOHighlightMesh, BASE(HighlightView), FIELD(highlightMaterialToUse), OVERLOAD(Highlight), OPEN_TO_CONTENT);

// ---- both ----

void HighlightView::Initialize() {
    // Highlight, Unhighlight and ShowColorPicker call this too, so they work before OnCreate; the
    // flag keeps children from being added twice.
    if (initialized) return;
    initialized = true;
    if (addHighlightsAutomatically) {
        const auto words = ChildWords();
        for (SceneObject* child : object->Children()) {
            const std::string name = ToLowerAscii(child->Name());
            const auto isIn = [&](std::string_view word) { return name.find(word) != name.npos; };
            if (std::ranges::any_of(words, isIn)) highlightObjects.push_back(child);
        }
    }
    if (highlightObjects.empty()) LogWarning("No highlight found for ", object->Name());
    Prepare();
}

void HighlightView::Highlight(Color color) {
    Initialize();
    if (highlighted && highlightColor == color) return Unhighlight();
    // Show's answer is kept, not the argument: the mesh version may replace the opacity.
    highlightColor = Show(color);
    highlighted = true;
}

// Six digits leave the opacity as it was.
static std::optional<Color> ReadHexColor(std::string hex, float opacity) {
    // With or without "#" the text reads the same. Eight digits bring their own opacity; any other
    // length from six up is cut to six, so "00FF00F" reads as "00FF00".
    std::erase(hex, '#');
    if (hex.size() < 6) return {};
    const auto color = ParseColor("#" + hex.substr(0, hex.size() == 8 ? 8 : 6));
    return color && hex.size() != 8 ? color->WithAlpha(opacity) : color;
}

void HighlightView::Highlight(std::string hex) {
    const auto color = ReadHexColor(hex, highlightColor.a);
    if (!color) LogWarning(object->Name(), ": \"", hex, "\" is no colour.");
    // A text that is no colour falls back to the last one, which is blue unless something has set
    // it.
    Highlight(color.value_or(highlightColor));
}

void HighlightView::Unhighlight() {
    Initialize();
    Hide();
    highlighted = false;
}

void HighlightView::ShowColorPicker() {
    Initialize();
    // The picker is only hidden when done, so the same copy comes back with its listeners still
    // set.
    if (colorPicker) return colorPicker->SetActive(true);
    const auto panel = StyleManager::GetResource("ColorPickerPanel");
    if (!panel) return;
    colorPicker = panel->Copy(CanvasManager::GetOverlayCanvasGO());
    colorPicker->SetName("Highlight_Color_Picker");
    auto* picker = colorPicker->GetBelowWithInactive<UIColorPicker>();
    if (!picker) return;
    picker->SetListenerForPick({this, &HighlightView::ColorPicked});
    picker->SetListenerForDoneEvent({this, &HighlightView::DonePickingColor});
    picker->SetListenerForCancelEvent({this, &HighlightView::CanceledPickingColor});
}

void HighlightView::HidePicker() {
    if (colorPicker) colorPicker->SetActive(false);
}

void HighlightView::DonePickingColor() {
    LogInfo("Done!");
    HidePicker();
}

void HighlightView::CanceledPickingColor() {
    LogInfo("Canceled!");
    HidePicker();
}

// The picker hangs under the overlay canvas and not under the model, so it has to be destroyed
// separately.
void HighlightView::OnDestroy() {
    if (highlighted) Hide();
    if (colorPicker) colorPicker->Destroy();
}

// ---- outlines ----

Color MOHighlight::Show(Color color) {
    for (const auto& outline : highlightObjects) {
        if (!outline) continue;
        outline->SetActive(true);
        auto* renderer = outline->Get<Renderer>();
        if (!renderer) continue;
        // Starts anew for each outline but carries on between its materials: with keepAlpha, one
        // without "_Color" takes the opacity of the material before it.
        float opacity = color.a;
        for (Material* material : renderer->OwnMaterials()) {
            if (!material) continue;
            if (keepAlpha && material->Has("_Color")) opacity = material->GetColor().a;
            material->SetColor(color.WithAlpha(opacity));
            material->SetColor("_OutlineColor", color.WithAlpha(opacity));
        }
    }
    return color;
}

void MOHighlight::Hide() {
    for (const auto& outline : highlightObjects) {
        if (outline) outline->SetActive(false);
    }
}

// ---- meshes ----

void MOHighlightMesh::Prepare() {
    for (const auto& mesh : highlightObjects) {
        if (!mesh) continue;
        mesh->GetOrAdd<MOMaterialHandler>();
        const auto* renderer = mesh->Get<Renderer>();
        auto& material = highlightMaterials[mesh];
        // Each mesh gets a material of its own, so that tinting one to its opacity leaves the
        // others alone.
        material = highlightMaterialToUse ? highlightMaterialToUse->Copy()
                                          : PlainMaterialLike(renderer ? renderer->SharedMaterial().get() : nullptr);
        if (!highlightMaterialToUse) material->name = "DynamicHighlightMaterial";
    }
}

void MOHighlightMesh::Tint(Material& material, Color color) const {
    material.SetColor(color);
    // A material given by content keeps its shader. The plain one changes with opacity: 1 takes
    // the opaque shader, 0.5 the transparent one.
    if (!highlightMaterialToUse) material.SetShader(color.a > 0.98f ? "Custom/UnlitDiffuse" : "Custom/UnlitTransparent");
}

static float OpacityOf(const Material& material, float otherwise) {
    if (!material.Has("_Color")) return otherwise;
    // A "_Surface" of 0 counts as opaque, whatever alpha the colour holds.
    const bool isOpaque = material.Has("_Surface") && material.GetNumber("_Surface") == 0;
    return isOpaque ? 1 : material.GetColor().a;
}

static void RefreshOrder(const SceneObject& mesh) {
    if (auto* order = mesh.Get<AlterMaterialRenderQueue>()) order->Refresh();
}

Color MOHighlightMesh::Show(Color color) {
    for (const auto& mesh : highlightObjects) {
        const auto own = highlightMaterials.find(mesh);
        if (!mesh || own == highlightMaterials.end()) continue;
        auto* handler = mesh->GetOrAdd<MOMaterialHandler>();
        // The view's own earlier change is taken away first, so the opacity comes from what lies
        // beneath and not from the last highlight. On a mesh made half transparent, opaque green
        // becomes green at 0.5.
        color.a = OpacityOf(*handler->UndoChangesAndGetCurrent(this), color.a);
        Tint(*own->second, color);
        handler->AddMaterialChange({this, own->second});
        RefreshOrder(*mesh);
    }
    return color;
}

void MOHighlightMesh::Hide() {
    for (const auto& [mesh, material] : highlightMaterials) {
        auto* handler = mesh ? mesh->Get<MOMaterialHandler>() : nullptr;
        // Get and not GetOrAdd: a mesh without a handler has no change to take back.
        if (!handler) continue;
        handler->RemoveMaterialChange(this);
        RefreshOrder(*mesh);
    }
}

std::shared_ptr<Material> MOHighlightMesh::RedoChanges(const MaterialChanges& changes, std::shared_ptr<Material> orig,
                                                       SceneObject* target) {
    const auto own = highlightMaterials.find(target);
    if (own == highlightMaterials.end()) {
        LogError("Asked to redo changes to an object I do not control!");
        return orig;
    }
    // Keeps the highlight's colour and takes the opacity from the new material beneath. If a
    // transparency of 0.5 is removed from below, green at 0.5 becomes green at 1, and Tint goes
    // back to the opaque shader.
    Tint(*own->second, changes.result->GetColor().WithAlpha(orig->GetColor().a));
    return own->second;
}
