/*
 * Finds or creates the shared canvases and keeps interface sizes in step with the screen.
 * CanvasManager looks for a place in the scene first, then copies a prefab, and remembers what it
 * got. CanvasDynamicScaler turns the screen size into a scale through tables, when enabled and
 * whenever the size changes.
 */
#include "foundation/screens/canvas_manager.h"

#include <algorithm>

#include "engine/platform/input.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/content_root.h"

REGISTER_COMPONENT(CanvasManager);
REGISTER_COMPONENT(CanvasDynamicScaler, FIELD(resolutionAndScaleHeightPortrait), FIELD(resolutionAndScaleWidthPortrait),
                   FIELD(resolutionAndScaleHeightLandscape), FIELD(resolutionAndScaleWidthLandscape), ORDER(-750));

Ref<CanvasManager> CanvasManager::_instance;

CanvasManager* CanvasManager::Instance() {
    if (!_instance) _instance = SceneObject::Create("CanvasManager")->Add<CanvasManager>();
    return _instance;
}

SceneObject* CanvasManager::Find(Place& place) {
    // If the remembered object has gone, the reference is empty and the search starts anew.
    if (place.object) return place.object;
    place.object = FindObject(place.name);
    // Compares addresses, not names: only the overlay member itself gets these helpers.
    if (place.object && &place == &overlay) {
        place.object->GetOrAdd<QelMCManager>();
        place.object->GetOrAdd<CanvasDynamicScaler>();
    }
    if (place.object) return place.object;

    SceneObject* prefab = StyleManager::GetResource(place.name);
    // Nothing is remembered here, so the next call tries again.
    if (!prefab) return nullptr;
    place.object = prefab->Copy();
    place.object->SetName(place.name);
    return place.object;
}

bool CanvasManager::IsPointerOverUIObject(const Canvas* canvas, Vec2 screenPosition) {
    return canvas && !HitInterface(screenPosition, canvas).empty();
}

std::vector<InterfaceHit> CanvasManager::GetListOfUIElementsUnderPointer() {
    if (!Input().mouse.present) return {};
    return HitInterface(Input().mouse.position);
}

float CanvasDynamicScaler::GetScaleForRes(float res, const Table& table) {
    if (table.empty()) return 1;
    // Rows must rise in x. Below the first or beyond the last row its scale is kept; between
    // (1000, 1) and (2000, 2), a size of 1500 gives 1 + 500 / 1000 * 1 = 1.5. The row before is
    // smaller than res and this one isn't, so the division can't be by zero.
    const auto row = std::ranges::find_if(table, [&](Vec2 each) { return each.x >= res; });
    if (row == table.begin()) return table.front().y;
    if (row == table.end()) return table.back().y;
    const Vec2 before = row[-1];
    return before.y + (res - before.x) / (row->x - before.x) * (row->y - before.y);
}

float CanvasDynamicScaler::GetCanvasScaleForCurrResolution() const {
    const Vec2 size(Input().screenSize);
    // A square screen uses the portrait tables.
    const bool isWide = size.x > size.y;
    // The smaller scale wins, so that neither direction gets more than its table allows. An empty
    // table counts as 1 and so caps the other.
    return std::min(GetScaleForRes(size.y, isWide ? resolutionAndScaleHeightLandscape : resolutionAndScaleHeightPortrait),
                    GetScaleForRes(size.x, isWide ? resolutionAndScaleWidthLandscape : resolutionAndScaleWidthPortrait));
}

void CanvasDynamicScaler::UpdateCanvasScale() {
    // Remembered for OnUpdate, which recalculates only when the size differs from this.
    screen = Input().screenSize;
    currRes = std::max(screen.x, screen.y);
    if (auto* scaler = Get<CanvasScaler>()) scaler->SetScaleFactor(GetCanvasScaleForCurrResolution());
}

void CanvasDynamicScaler::OnEnable() {
    if (Get<CanvasScaler>()) return UpdateCanvasScale();  // at once, so that what is built now has the right scale
    LogError("Improper setup for CanvasDynamicScaler, no scaler on object. Disabling self.");
    SetEnabled(false);
}

void CanvasDynamicScaler::OnUpdate() {
    if (screen != Input().screenSize) UpdateCanvasScale();  // also when only turned
}
