/*
 * Keeps the lines and texts made from one viewpoint, together with the sign that opens them, and
 * can save and restore them. Initialize has to run first: it makes the drawer, which showing,
 * drawing and saving use unchecked, and works out the position and scale by which the sign and the
 * texts are placed. A click on the sign leads through EditThis to the manager, which then calls
 * back into Select and the methods for editing and drawing.
 */
#include "scene_lessons/interface/annotations/annotation_anchor.h"

#include <cstdio>

#include "foundation/core/style_manager.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/camera_input/rig/default_target.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"
#include "scene_lessons/framework/object_reference.h"
#include "scene_lessons/interface/annotations/annotation_manager.h"
#include "scene_lessons/interface/annotations/view_size.h"
#include "scene_lessons/interface/chrome/interface_parts.h"

REGISTER_RECORD(AnnotationAnchor::AnnotationAnchorSS, FIELD(targetColor), FIELD(defaultDistance), FIELD(selectorBackground), FIELD(position),
                FIELD(lookThrough), FIELD(scale), FIELD(anchorPos), FIELD(stepId), FIELD(lineDrawer), FIELD(texts), FIELD(anchorIdU),
                FIELD(meta), FIELD(layer));
REGISTER_COMPONENT(AnnotationAnchor, METHOD(EditThis));
REGISTER_COMPONENT(AnnotationAnchorFixed, BASE(AnnotationAnchor));

using Manager = AnnotationManagerMk2;

// ---- where it is ----

bool AnnotationAnchor::IsOrthographic() const { return mcam && mcam->targetCamera && mcam->targetCamera->orthographic; }

void AnnotationAnchor::Initialize() {
    // Both OnCreate and Restore come through here; the flag keeps a second call from replacing the
    // recorded viewpoint with wherever the camera is by then.
    if (std::exchange(initialized, true)) return;
    if (!mcam) mcam = MCam::GetInstance();
    if (targetMaterial) targetColor = targetMaterial->GetColor();
    drawer = std::make_unique<MouseLineDraw>(*this);
    const auto* target = Get<MCTGDefault>();
    lookThrough = mcam ? mcam->transform->Position() : Vec3(0);
    anchorPosition = (target && target->center ? target->center.Get() : transform)->Position();
    CalcPosition();
    // Content farther off is made larger in proportion. With a default distance of 6, a camera 24
    // away from the target has the position 12 away, which gives a scale of 2.
    scale = IsOrthographic() ? 1 : Distance(position, lookThrough) / defaultDistance;
    meta = Manager::Instance()->statusListeners.GetMeta();
}

void AnnotationAnchorFixed::Initialize() {
    // Has to be read before the base call, which makes the drawer; after it the first run could
    // not be told from a later one.
    const bool isFirst = !drawer;
    AnnotationAnchor::Initialize();
    if (!isFirst) return;
    const auto* centre = Get<MCAMoveCentre>();
    const auto* target = Get<MCTGDefault>();
    if (centre && target && target->cameraPosition) {
        lookThrough = target->cameraPosition->Position();
        anchorPosition = centre->originalCentre;
        CalcPosition();
    }
    // Cleared only after CalcPosition has used it; position keeps the result.
    anchorPosition = Vec3(0);
}

// With the camera at 0 and the target at 10 on one axis, position is 5 and so is the drawing
// distance. The drawer must exist by now.
void AnnotationAnchor::CalcPosition() {
    position = (lookThrough + anchorPosition) * 0.5f;
    drawer->distance = Distance(position, lookThrough);
}

void AnnotationAnchor::Select(MCam* targetCamera, bool enter) {
    if (!targetCamera) return;
    targetCamera->UnSelect(true);
    targetCamera->ForceUnlock();
    targetCamera->Select(object, enter ? -1 : 4);
    targetCamera->MoveTo(lookThrough, enter);
    targetCamera->LookAt(anchorPosition, enter);
    if (auto* centre = Get<MCAMoveCentre>()) centre->SnapTo(anchorPosition);
}

// ---- the sign that opens it ----

void AnnotationAnchor::OnStart() {
    if (!selector) CreateSelector(false);
}

// Can be called again: a sign that exists is placed anew instead of copied. Before an orthographic
// camera, or without the prefab, no sign is made and the method ends early.
void AnnotationAnchor::CreateSelector(bool show) {
    if (!selector) {
        const SceneObject* original = IsOrthographic() ? nullptr : StyleManager::GetResource(selectorPrefabName);
        if (!original) return;
        selector = original->Copy(Manager::Instance()->object)->transform;
    }
    selector->object->SetName(object->Name() + "Annotation");
    selector->SetPosition(position);
    selector->SetLocalScale(selector->LocalScale() * scale);
    // This point lies as far behind the sign as the viewpoint lies in front: from 0 through 5 it
    // is 10. The sign thus faces along the line of sight.
    selector->LookAt(position * 2.f - lookThrough);
    if (RectTransform* view = PartNamed(selector->object, "View")) CoverView(*view, Distance(position, lookThrough));
    // Without this, a second call would leave two handlers and one click would run EditThis twice.
    ScreenInput::RemoveEvent(selectHandler);
    selectHandler = ScreenInput::ShortClick({this, &AnnotationAnchor::EditThis}, selector->object->GetBelowWithInactive<Collider>());
    if (!show) selector->object->SetActive(false);
}

void AnnotationAnchor::EnableSelect() {
    // The manager calls this for all its anchors; the check on showing keeps the signs of those
    // hidden for another step out of sight.
    if (selector && showing) selector->object->SetActive(true);
}

void AnnotationAnchor::DisableSelect() {
    if (selector) selector->object->SetActive(false);
}

void AnnotationAnchor::EditThis() {
    Manager* manager = Manager::Instance();
    // Loops over a copy, so a listener may change meta meanwhile. StartEdit has to come before
    // StartDraw, which draws on the anchor that StartEdit made current.
    for (const MetaAnnotation& each : std::vector(meta)) manager->statusListeners.SetMeta(each);
    manager->StartEdit(this);
    manager->StartDraw(true);
}

// ---- what is seen ----

void AnnotationAnchor::Show() {
    DisableEdit();
    // Takes the sign down even though the anchor is shown; the manager's Show puts it back through
    // EnableSelect.
    DisableSelect();
    for (const auto& text : texts) {
        if (text) text->object->SetActive(true);
    }
    drawer->lines.Show();
    showing = true;
}

void AnnotationAnchor::Hide() {
    DisableEdit();
    for (const auto& text : texts) {
        if (text) text->object->SetActive(false);
    }
    drawer->lines.Hide();
    showing = false;
}

void AnnotationAnchor::EnableEdit() {
    for (const auto& text : texts) {
        if (text) text->EnableEdit();
    }
}

void AnnotationAnchor::DisableEdit() {
    for (const auto& text : texts) {
        if (text) text->DisableEdit();
    }
}

// Not a mere question: it also drops dead and doomed panels from texts, so it must not be called
// while looping over them. A panel with blank text still counts as content, which is why
// RemoveBlankTexts goes first when an edit ends.
bool AnnotationAnchor::Empty() {
    std::erase_if(texts, [](const auto& text) { return !text || text->object->IsDoomed(); });
    return texts.empty() && drawer->lines.Empty();
}

void AnnotationAnchor::RemoveBlankTexts() {
    // The copy lets Remove take a panel out of texts during the loop.
    for (const auto& text : std::vector(texts)) {
        if (text && Trim(text->Text()).empty()) text->Remove();
    }
}

void AnnotationAnchor::SetZoom(float value) {
    drawer->lines.SetZoom(value);
    for (const auto& text : texts) {
        if (text) text->SetZoom(value, true);
    }
}

// ---- drawing and writing ----

static std::shared_ptr<Material> Colored(const std::shared_ptr<Material>& material, Color color) {
    // New anchors all get the manager's one default material; colouring it directly would recolour
    // every user of it.
    auto copy = material->Copy();
    copy->SetColor(color);
    return copy;
}

void AnnotationAnchor::StartDraw() {
    if (targetMaterial) drawer->targetMaterial = Colored(targetMaterial, targetColor);
    drawer->Register(0, -1);
}

void AnnotationAnchor::SetColour(Color colour) {
    targetColor = colour;
    UpdateMaterial();
}

void AnnotationAnchor::UpdateMaterial() {
    // Anchor and drawer end up sharing the new copy, while the material used before keeps its
    // colour.
    if (targetMaterial) drawer->targetMaterial = targetMaterial = Colored(targetMaterial, targetColor);
}

void AnnotationAnchor::SetWidth(float width) {
    startWidth = width;
    // startWidth stays unscaled; at a scale of 2, a width of 0.1 draws at 0.2.
    if (drawer) drawer->width = scale * width;
}

UIAnnText* AnnotationAnchor::AddText() {
    const SceneObject* original = StyleManager::GetResource(textPrefabPath);
    if (!original) return nullptr;
    SceneObject* panel = original->Copy(Manager::Instance()->object);  // each has a canvas of its own: a canvas is a plane
    char number[16];
    // The counter never goes down when texts are removed, so a number is not used twice by this
    // anchor. The first text of an object called Valve is ValveTextAnn000.
    std::snprintf(number, sizeof number, "%03d", textCount++);
    panel->SetName(object->Name() + "TextAnn" + number);
    panel->transform->SetPosition(position);
    panel->transform->SetLocalScale(Vec3(IsOrthographic() ? scale * Manager::orthoCamMod : scale));
    panel->transform->LookAt(position * 2.f - lookThrough);

    auto* text = panel->Get<UIAnnText>();
    if (!text) return nullptr;
    texts.emplace_back(text);
    text->anchor = this;
    text->FitToView();
    text->SetZoom(Manager::Instance()->GetZoom(), false);
    text->ChangePosition();
    return text;
}

// ---- its end ----

void AnnotationAnchor::DestroyElements() {
    // The list is emptied before the panels are destroyed, so whatever that sets off finds no
    // half-destroyed entries in it.
    for (const auto& text : std::exchange(texts, {})) {
        if (text) text->object->Destroy();
    }
    drawer->lines.EraseAll();
}

void AnnotationAnchor::DestroyAnnotation() {
    DestroyElements();
    if (selector) selector->object->Destroy();
    ScreenInput::RemoveEvent(selectHandler);
    selectHandler = nullptr;
    Manager::Forget(this);
    Destroy();
}

// Its object went, or the whole scene: nothing may stay of it on the canvas, and nothing of it be lost.
void AnnotationAnchor::OnDestroy() {
    // Saving comes first, while the drawer and the manager's hold on this anchor are still there
    // to be saved from.
    Manager::SaveBeforeTheEnd();
    Manager::ObjectIsGone(this);
    if (selector) selector->object->Destroy();
    for (const auto& text : texts) {
        if (text) text->object->Destroy();
    }
}

// ---- saved state ----

AnnotationAnchor::AnnotationAnchorSS AnnotationAnchor::SaveState(bool keepTyping) const {
    // Values are matched to the struct by position, so a field added there needs its place here
    // too. The empty braces and string hold the places of fields in between.
    AnnotationAnchorSS state{targetColor, defaultDistance, selectorBackground, position, lookThrough, scale, anchorPosition, stepId,
                             drawer->SaveState(), {}, "", {}, object->layer};
    for (const auto& text : texts) {
        if (text) state.texts.push_back(text->SaveState(keepTyping));
    }
    if (const auto* reference = Get<PObjectReference>()) state.anchorIdU = reference->IdU;
    return state;
}

void AnnotationAnchor::Restore(const AnnotationAnchorSS& state) {
    // Goes first because it fills in the present viewpoint, which the saved values below must
    // overwrite.
    Initialize();
    anchorPosition = state.anchorPos;
    position = state.position;
    lookThrough = state.lookThrough;
    targetColor = state.targetColor;
    scale = state.scale;
    selectorBackground = state.selectorBackground;
    // Needs position, viewpoint and scale already restored, as does AddText further down.
    CreateSelector(true);
    drawer = std::make_unique<MouseLineDraw>(*this);
    drawer->distance = Distance(position, lookThrough);
    drawer->targetMaterial = targetMaterial;
    drawer->Restore(state.lineDrawer);
    stepId = state.stepId;
    for (const auto& text : state.texts) {
        if (UIAnnText* panel = AddText()) panel->Restore(text);
    }
    DisableEdit();
}
