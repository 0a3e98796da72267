#include "scene_lessons/interface/chrome/free_room.h"

#include "engine/ui/canvas.h"
#include "foundation/widgets/rect_followers.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(FitWidthToTopMenu, FIELD(targetTransform));
REGISTER_COMPONENT(UncoverScene, METHOD(Uncover));
REGISTER_COMPONENT(AboveSidePanel, FIELD(distance), ORDER(100));

void FitWidthToTopMenu::OnStart() {
    if (!targetTransform) targetTransform = static_cast<RectTransform*>(transform);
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
    if (!anchors || !targetTransform || anchors->IsEnabled() == fits) return;
    anchors->SetEnabled(fits);
    if (fits) return;
    targetTransform->SetOffsetMin({left, targetTransform->OffsetMin().y});
    targetTransform->SetOffsetMax({right, targetTransform->OffsetMax().y});
}

void UncoverScene::Uncover() {
    if (InterfaceInitializer::IsVertical()) ContentMenu::Hide();
}

// Its place elsewhere comes back, unless the template has already given it another one.
void AboveSidePanel::OnLateUpdate() {
    auto* box = static_cast<RectTransform*>(transform);
    const float now = box->AnchoredPosition().y;
    const RectTransform* edge = InterfaceInitializer::IsVertical() ? ContentMenu::GetRightEdge() : nullptr;
    if (edge && !raisedTo) usual = now;
    const float wanted = edge ? edge->WorldRect().max.y / CanvasScaleOf(*object) + distance : raisedTo == now ? usual : now;
    raisedTo = edge ? std::optional(wanted) : std::nullopt;
    if (now != wanted) box->SetAnchoredPosition({box->AnchoredPosition().x, wanted});
}
