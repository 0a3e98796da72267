/*
 * Finds out how much of the screen the bars and the side panel of a lesson leave free, and fits
 * interface elements to it. FreeRoom answers in screen pixels. The two components that work in
 * late update divide such edges by the canvas scale before they place anything, and read them anew
 * each time, so they follow a panel that moves. What differs between upright and other screens is
 * decided by InterfaceInitializer::IsVertical.
 */
#include "scene_lessons/interface/chrome/free_room.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/canvas.h"
#include "foundation/widgets/rect_followers.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/interface/chrome/top_bar.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(FitWidthToTopMenu, FIELD(targetTransform));
REGISTER_COMPONENT(FillRoomAbove, FIELD(panels), FIELD(content), FIELD(most), FIELD(above), FIELD(distance), ORDER(110));
REGISTER_COMPONENT(UncoverScene, METHOD(Uncover));
REGISTER_COMPONENT(AboveSidePanel, FIELD(distance), ORDER(100));

Rect FreeRoom() {
    Rect room{Vec2(0), Vec2(ScreenSize())};
    if (!ContentMenu::HasInstance()) return room;
    const auto& button = ContentMenu::Instance()->nextBtnGO;
    const SceneObject* bar = button ? button->Parent() : nullptr;
    if (bar && bar->IsActive()) room.min.y = bar->Get<RectTransform>()->WorldRect().max.y;
    if (const RectTransform* edge = ContentMenu::GetRightEdge()) {
        const Vec2 corner = edge->WorldRect().max;
        // Upright, the panel covers the lower part, and the higher of its top and the bar's
        // counts: with a bar up to 80 and a panel up to 600 the room starts at 600. Otherwise the
        // panel stands at the left, and its right edge is where the room begins.
        InterfaceInitializer::IsVertical() ? room.min.y = std::max(room.min.y, corner.y) : room.min.x = corner.x;
    }
    if (const RectTransform* top = TopMenu::GetBottomAnchor()) room.max.y = std::min(room.max.y, top->WorldRect().min.y);
    return room;
}

void FitWidthToTopMenu::OnStart() {
    if (!targetTransform) targetTransform = static_cast<RectTransform*>(transform);
    // Both offsets are read before the anchors are added, which then move the rectangle. OnUpdate
    // needs them to restore it on an upright screen.
    left = targetTransform->OffsetMin().x;
    right = targetTransform->OffsetMax().x;
    const RectTransform *panel = ContentMenu::GetRightEdge(), *buttons = ContentMenu::GetSecondaryButtonHolder();
    anchors = object->Add<ExternalAnchors>();
    anchors->leftAnchor = panel ? panel->object : nullptr;
    anchors->rightAnchor = buttons ? buttons->object : nullptr;
    anchors->targetTransform = targetTransform;
}

void FitWidthToTopMenu::OnUpdate() {
    const bool fits = !InterfaceInitializer::IsVertical();
    // The anchors' own enabled state tells which shape was set last, so the rest runs only when
    // the screen has turned.
    if (!anchors || !targetTransform || anchors->IsEnabled() == fits) return;
    anchors->SetEnabled(fits);
    const RectTransform* parent = targetTransform->ParentRect();
    if (fits || !parent) return;
    // With a parent 800 wide, left 20 and right -30, the width is 800 - 30 - 20 = 750. With the
    // pivot in the middle, the position below becomes 20 - 50 * 0.5 = -5.
    targetTransform->SetWidth(parent->Width() + right - left);  // its height stays with the layout
    targetTransform->SetAnchoredPosition({left + (right - left) * targetTransform->Pivot().x, targetTransform->AnchoredPosition().y});
}

float FillRoomAbove::TopOfPanels() const {
    const RectTransform* edge = ContentMenu::GetRightEdge();
    float top = edge ? edge->WorldRect().max.y : 0;
    for (const auto& panel : panels) {
        if (panel && panel->object->IsActive()) top = std::max(top, panel->WorldRect().max.y);
    }
    return top / CanvasScaleOf(*object);
}

void FillRoomAbove::OnLateUpdate() {
    if (!content) return;
    const bool isVertical = InterfaceInitializer::IsVertical();
    const float bottom = isVertical ? TopOfPanels() + distance : 0;
    // An example with a screen 1600 high, scale 2 and panels up to pixel 800: bottom is 400 + 8 =
    // 408, and room is 800 - 96 - 408 = 296. Content that needs 300 is switched off; with less it
    // gets min(296, 340) = 296.
    const float room = float(ScreenSize().y) / CanvasScaleOf(*object) - above - bottom;
    const bool fits = !isVertical || room >= content->Wish(SizeKind::Min, 1);
    // The content is switched and not this object, whose updates must go on to notice when there
    // is room again.
    content->object->SetActive(fits);
    if (!isVertical || !fits) return;
    auto* box = static_cast<RectTransform*>(transform);
    box->SetAnchoredPosition({box->AnchoredPosition().x, bottom});
    box->SetHeight(std::min(room, most));
}

void UncoverScene::Uncover() {
    if (InterfaceInitializer::IsVertical()) ContentMenu::Hide();
}

// Its place elsewhere comes back, unless the template has already given it another one.
void AboveSidePanel::OnLateUpdate() {
    const bool isVertical = InterfaceInitializer::IsVertical();
    if (std::exchange(wasVertical, isVertical) != isVertical) return;  // templates take their new shape at the end of this frame
    auto* box = static_cast<RectTransform*>(transform);
    const float now = box->AnchoredPosition().y;
    const RectTransform* edge = isVertical ? ContentMenu::GetRightEdge() : nullptr;
    // Read only while it isn't raised; later the height found here is the raised one and would
    // overwrite the usual place.
    if (edge && !raisedTo) usual = now;
    const bool isStillRaised = raisedTo && std::abs(*raisedTo - now) < 1;  // whatever fits its width may round its place
    // With the panel's top at pixel 600, scale 2 and distance 16 it goes to 316. Once the edge no
    // longer counts, a box still within 1 of 316 returns to its usual height, while one that a
    // template has put at 50 stays there.
    const float wanted = edge ? edge->WorldRect().max.y / CanvasScaleOf(*object) + distance : isStillRaised ? usual : now;
    raisedTo = edge ? std::optional(wanted) : std::nullopt;
    if (now != wanted) box->SetAnchoredPosition({box->AnchoredPosition().x, wanted});
}
