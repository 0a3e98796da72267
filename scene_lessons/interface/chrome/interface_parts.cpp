/*
 * Finds the parts of a template by name, connects their clicks, and measures and scrolls strips of
 * buttons. The lookups share PartsNamed, which takes a null root as one without parts, so callers
 * get an empty list or null and have to check for it.
 */
#include "scene_lessons/interface/chrome/interface_parts.h"

#include "engine/ui/button.h"
#include "foundation/scene/tweener.h"

std::vector<SceneObject*> PartsNamed(const SceneObject* root, std::string_view name) {
    std::vector<SceneObject*> parts = root ? root->BelowWithInactive() : std::vector<SceneObject*>();
    std::erase_if(parts, [&](const SceneObject* part) { return part->Name() != name; });
    return parts;
}

RectTransform* PartNamed(const SceneObject* root, std::string_view name) {
    const auto parts = PartsNamed(root, name);
    return parts.empty() ? nullptr : parts.back()->Get<RectTransform>();
}

void ListenToClicks(const SceneObject* root, std::string_view name, const Callback<>& click) {
    for (SceneObject* part : PartsNamed(root, name)) {
        if (auto* button = part->Get<Button>()) button->onClick.Add(click);
    }
}

bool IsSecondClick(float openedAt) {
    constexpr float kDoubleClick = 0.4f;
    // Opened at 10.0, a click at 10.3 counts as the second one, and a click at 10.5 doesn't.
    return RealTime() - openedAt <= kDoubleClick;
}

float LeftEdgeIn(const RectTransform& strip, const RectTransform& item) {
    const Mat4 toStrip = strip.InverseMatrix() * item.Matrix();
    // A local rectangle is measured from its pivot: a strip 400 wide with the pivot in its middle
    // starts at -200, so an item's corner at -50 lies 150 from its left edge.
    return TransformPoint(toStrip, Vec3(item.LocalRect().min, 0)).x - strip.LocalRect().min.x;
}

Routine ScrollSideways(Ref<ScrollView> view, float position, float seconds) {
    const float start = view ? view->HorizontalPosition() : 0, end = Clamp01(position);
    for (float left = seconds; left > 0;) {
        co_await NextFrame();
        if (!view || view->IsDragged()) co_return;  // the finger has it
        left -= FrameTime();
        view->SetHorizontalPosition(start + Tweener::SenoidalTween(1 - left / seconds) * (end - start));
    }
    // The last step in the loop may overshoot, so the end is set exactly. With zero seconds the
    // loop is skipped and the view jumps here at once.
    if (view) view->SetHorizontalPosition(end);
}
