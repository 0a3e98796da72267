/*
 * Gives a lesson object its outlines, see-through look, cut-open detail and camera settings.
 * Initialize finds the centre and outline and links the hitboxes back to this object; the methods
 * that change the look call it first, so they can be used at any time. Highlight passes a colour
 * to the selectable objects below, SetTransparent and ShowDetail switch the parts listed in their
 * setups, and the lesson manager hears of each change of detail. ConvertToCamGroup turns the
 * observation settings into a component for the camera.
 */
#include "scene_lessons/camera_input/object_views/selectable_object.h"

#include <cstdio>

#include "scene_lessons/camera_input/rig/default_target.h"

REGISTER_RECORD(DetailSetup, FIELD(objectsToHide), FIELD(objectsToActivate), OPEN_TO_CONTENT);
REGISTER_RECORD(AlphableObject, FIELD(alphaMaterial), FIELD(solidMaterial), FIELD(objectsToSwitchMaterials), OPEN_TO_CONTENT);
REGISTER_RECORD(TransparencySetup, FIELD(alphableObjects), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SelectableObject, FIELD(ID), FIELD(highlight), FIELD(center), FIELD(highlights), FIELD(hitboxes),
                   FIELD(canHighlight), FIELD(canAlpha), FIELD(canShowDetail), FIELD(transparencySetup), FIELD(detailSetup),
                   FIELD(idealObservationDistance), FIELD(minObservationDistance), FIELD(maxObservationDistance),
                   FIELD(shouldLimitCameraRotation), FIELD(minRotationX), FIELD(maxRotationX), FIELD(minRotationY),
                   FIELD(maxRotationY), FIELD(showAnimationBar), FIELD(animatorControl), FIELD(cameraGuideForAnimation),
                   FIELD(cameraTargetForAnimation), METHOD(SetTransparent), METHOD(ShowDetail), METHOD(ConvertToCamGroup),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(HitboxScript, FIELD(sel), OPEN_TO_CONTENT);

SceneObject* SelectableObject::FindCenter() const { return object->Child("Center"); }

void SelectableObject::Initialize() {
    if (initialized) return;
    initialized = true;
    uniqueManager = UniqueLessonManager::Instance();
    // Whatever content put here is dropped. A direct child named exactly "Highlight" takes its
    // place, but only while the list of highlights is empty, so the two ways of naming outlines do
    // not mix.
    highlight = nullptr;
    if (!center) center = FindCenter();
    for (SceneObject* child : object->Children()) {
        if (child->Name() == "Highlight" && highlights.empty()) highlight = child;
    }
    for (const auto& hitbox : hitboxes) {
        // The script is added and not looked up, so this must run once only; the flag above sees
        // to that.
        if (hitbox) hitbox->Add<HitboxScript>()->sel = this;
    }
}

// ---- colours ----

Color SelectableObject::EvalColor(const std::string& color) {
    static const std::pair<std::string_view, Color> kNames[] = {
        {"yellow", {1, 1, 0, 1}},      {"blue", {0, 0, 1, 1}},
        {"green", {0, 1, 0, 1}},       {"red", {1, 0, 0, 1}},
        {"orange", {1, 0.6f, 0, 1}},   {"purple", {1, 0, 1, 1}},
        {"pink", {1, 0.5f, 0.5f, 1}},  {"lightBlue", {0.5f, 0.5f, 1, 1}},
        {"brown", {0.77f, 0.43f, 0.16f, 1}}, {"lightGreen", {0.45f, 1, 0.45f, 1}},
    };
    // Names go first, since "yellow", "orange" and "purple" have six letters like a hex colour.
    // They must match in case.
    for (const auto& [name, value] : kNames) {
        if (name == color) return value;
    }
    // Digits are expected without "#": "00FF00" is read, while "#00FF00" has seven characters and
    // gets the fallback colour, as does an unknown name.
    const auto digits = color.size() == 6 ? ParseColor("#" + color) : std::nullopt;
    return digits.value_or(Color::FromBytes(255, 235, 4));
}

std::string SelectableObject::GetLastHighlightColor() const {
    const Color& color = lastHighlightColor;
    // Fractions are cut off and not rounded: 0.5 x 255 = 127.5 gives 7F. Clamping keeps each part
    // to two digits, so six digits and the closing zero fill the buffer. Opacity is left out, and
    // EvalColor can read the result.
    const auto byte = [](float part) { return unsigned(Clamp01(part) * 255); };
    char digits[7];
    std::snprintf(digits, sizeof digits, "%02X%02X%02X", byte(color.r), byte(color.g), byte(color.b));
    return digits;
}

// ---- outlines ----

void SelectableObject::Highlight(bool on, Color c) {
    Initialize();
    if (!canHighlight) return;
    // Only this object's canHighlight is asked; HighlightSingle does not check the flag of those
    // below.
    for (auto* each : object->GetAllBelowWithInactive<SelectableObject>()) each->HighlightSingle(on, c);
}

static void TintOutline(SceneObject* outline, Color color, bool active) {
    auto* renderer = outline ? outline->Get<Renderer>() : nullptr;
    // An outline without a renderer is left as it is, active or not.
    if (!renderer) return;
    for (Material* material : renderer->OwnMaterials()) {
        if (material) material->SetColor("_OutlineColor", color);
    }
    Material* first = renderer->OwnMaterial();
    // Only the first material's main colour is tinted, with its own opacity kept, while
    // "_OutlineColor" is set on all of them.
    if (first && first->Has("_Color")) first->SetColor(color.WithAlpha(first->GetColor().a));
    outline->SetActive(active);
}

void SelectableObject::HighlightSingle(bool isHighlighted, Color color) {
    Initialize();
    lastHighlightColor = color;
    TintOutline(highlight, color, isHighlighted);
    for (const auto& outline : highlights) TintOutline(outline, color, isHighlighted);
}

bool SelectableObject::IsHighlighted() {
    Initialize();
    // One outline speaks for all, as HighlightSingle gives them the same state; a null first entry
    // counts as not highlighted.
    const SceneObject* outline = highlight ? highlight.Get() : highlights.empty() ? nullptr : highlights[0].Get();
    return outline && outline->IsActive();
}

// ---- see-through and cut open ----

void SelectableObject::SetTransparent(bool transparent) {
    Initialize();
    if (!canAlpha) return;
    isAlpha = transparent;
    for (const AlphableObject& part : transparencySetup.alphableObjects) {
        const auto& look = transparent ? part.alphaMaterial : part.solidMaterial;
        for (const auto& renderer : part.objectsToSwitchMaterials) {
            if (!look || !renderer) continue;
            for (Material* material : renderer->OwnMaterials()) {
                if (!material) continue;
                // The look is copied into the renderer's own materials instead of replacing them,
                // so the shared alphaMaterial and solidMaterial stay unchanged.
                material->SetShader(look->GetShader());
                material->SetColor(look->GetColor());
                material->SetTexture(look->GetTexture());
            }
        }
    }
}

void SelectableObject::ShowDetail(bool show) {
    Initialize();
    // Asking for the state already shown ends here, so the manager is told of real changes only.
    if (!canShowDetail || show == isShowingDetail) return;
    isShowingDetail = show;
    for (const auto& renderer : detailSetup.objectsToHide) {
        // Only the renderer is switched off; its object stays active, and so do the children.
        if (renderer) renderer->SetEnabled(!show);
    }
    // Runs over a copy, so the loop stays valid even if code set off by SetActive changes the
    // list.
    for (const auto& part : std::vector(detailSetup.objectsToActivate)) {
        if (part) part->SetActive(show);
    }
    if (uniqueManager) uniqueManager->CrossSectionHasChanged(this, show);
}

// ---- where it is ----

Transform* SelectableObject::GetCenter() {
    // Tried again at each call until a centre is found; without one the object's own transform
    // serves.
    if (!center) center = FindCenter();
    return center ? center->transform : transform;
}

std::string SelectableObject::GetUniqueID() const {
    const Vec3 place = transform->Position();
    std::string id = Concat(ID.empty() ? object->Name() : ID, "p(", FormatNumber(place.x, 2), ", ", FormatNumber(place.y, 2), ", ",
                            FormatNumber(place.z, 2), ")");
    // Names are added from the nearest parent upwards, without "SceneObjects" itself: a heart in
    // "Body" below "SceneObjects" ends in ")Body". The position is part of the ID, so an object
    // that has moved answers another one.
    for (const SceneObject* above = object->Parent(); above && above->Name() != "SceneObjects"; above = above->Parent()) {
        id += above->Name();
    }
    return id;
}

void SelectableObject::ConvertToCamGroup() {
    // Each call adds a new group and a new "CamPos" child.
    auto* group = object->Add<MCTGDefault>();
    // Without the limit the group keeps the rotation range it was created with.
    if (shouldLimitCameraRotation) {
        group->minX = minRotationX, group->maxX = maxRotationX;
        group->minY = minRotationY, group->maxY = maxRotationY;
    }
    group->minDist = minObservationDistance;
    group->maxDist = maxObservationDistance;
    group->center = transform;
    for (const SceneObject* child : object->Children()) {
        if (child->Name() == "Center") group->center = child->transform;
    }
    SceneObject* viewpoint = SceneObject::Create("CamPos", object);
    // The viewpoint lies in front of the centre: with the centre at the origin facing (0, 0, 1)
    // and an ideal distance of 3, it is put at (0, 0, 3).
    viewpoint->transform->SetPosition(group->center->Position() + group->center->Forward() * idealObservationDistance);
    group->cameraPosition = viewpoint->transform;
    group->Setup();  // it was made with its own settings
}
