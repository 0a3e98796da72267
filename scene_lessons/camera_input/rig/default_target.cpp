/*
 * Configures the components that make an object selectable and let the camera orbit it. Setup
 * finds or adds them and copies the settings over, so it can run again after the settings change.
 * It remembers which places it handed out, to tell them from places set on the components by hand.
 * Apart from that, the object can register as a tip that blinks a marker, and two methods create
 * the anchor, centre and box for authors.
 */
#include "scene_lessons/camera_input/rig/default_target.h"

#include <algorithm>

#include "engine/render/mesh_renderer.h"
#include "foundation/core/style_manager.h"
#include "foundation/scene/bounds_collider.h"
#include "scene_lessons/camera_input/rig/click_select.h"
#include "scene_lessons/camera_input/rig/distance_range.h"
#include "scene_lessons/camera_input/rig/moving_centre.h"
#include "scene_lessons/camera_input/rig/orbit.h"
#include "scene_lessons/camera_input/rig/selection_reactions.h"
#include "scene_lessons/camera_input/rig/timed_looks.h"
#include "scene_lessons/framework/lesson_interface.h"

REGISTER_RECORD(MCTGDefault::CenterMoveParam, FIELD(cameraLimits), FIELD(cameraLimitRoot), FIELD(sensitivity), FIELD(scale),
                FIELD(targetButton), FIELD(planar), FIELD(linear), FIELD(IgnoreRaycasts));
REGISTER_COMPONENT(MCTGDefault, FIELD(minDist), FIELD(maxDist), FIELD(lookScale), FIELD(normalizeScaleTransforms), FIELD(moveTime),
                   FIELD(lookProportion), FIELD(minY), FIELD(maxY), FIELD(minX), FIELD(maxX), FIELD(cameraPosition), FIELD(center),
                   FIELD(targetCollider), FIELD(parentSelectable), FIELD(shouldShowBlinker), FIELD(blinker), FIELD(blinkSize),
                   FIELD(blinkTime), FIELD(centerMove), METHOD(Setup), METHOD(SelectSelf), METHOD(CreateAnchor), METHOD(SetupBounds),
                   ORDER(-90), OPEN_TO_CONTENT);

// ---- putting it together; again for each other configuration ----

void MCTGDefault::Setup() {
    if (!targetCollider) targetCollider = Get<Collider>();
    if (targetCollider) {
        auto* click = object->GetOrAdd<MCAClickSelect>();
        click->parentSelectable = parentSelectable;
        // A click component that has started must be told to listen to the collider; before that,
        // setting the field is enough. The cast to void gives both branches the same type.
        click->HasStarted() ? click->ListenTo(targetCollider) : void(click->targetCollider = targetCollider);
    }
    SetUpBehaviours();
    SetUpCentre();
    if (shouldShowBlinker) RegisterBlinker();
}

// A place that an author set on the behaviour itself stays; one that came from here goes when there is none any more.
static void Replace(Ref<Transform>& place, const Ref<Transform>& former, const Ref<Transform>& now) {
    // With C as the former place and none now, a component that holds C is cleared, while one that
    // holds another place D keeps it. A new place wins over both. On the first run the former one
    // is empty, so a place set by hand stays unless the settings name one.
    if (now || place == former) place = now;
}

void MCTGDefault::SetUpBehaviours() {
    auto* distance = object->GetOrAdd<MCTControlDistance>();
    distance->maxDistance = maxDist;
    distance->minDistance = minDist;
    distance->lookAt = false;
    distance->moveTime = moveTime;
    distance->transformScale = lookScale;
    distance->normalizeScaleTransforms = normalizeScaleTransforms;

    auto* orbit = object->GetOrAdd<MCTRotateAround>();
    orbit->maxYAngle = maxY;
    orbit->minYAngle = minY;
    orbit->maxXAngle = maxX;
    orbit->minXAngle = minX;
    orbit->lookAt = true;

    auto* look = object->GetOrAdd<MCTLookAtTimeRel>();
    look->time = moveTime;
    look->distortion = lookProportion;
    look->centre = center;

    // The component is added only if there is a viewpoint. One that exists is fetched even
    // without, so that the viewpoint of the former configuration can be taken out of it.
    auto* mover = cameraPosition ? object->GetOrAdd<MCTSelectMoveTo>() : Get<MCTSelectMoveTo>();
    if (mover) Replace(mover->targetTransform, usedCameraPosition, cameraPosition);
    Replace(distance->center, usedCenter, center);
    Replace(orbit->center, usedCenter, center);
    // These may change only after the Replace calls above, which compare with the former values.
    usedCameraPosition = cameraPosition;
    usedCenter = center;
}

void MCTGDefault::SetUpCentre() {
    if (!centerMove.cameraLimits) return;
    if (!centerMove.cameraLimitRoot) centerMove.cameraLimitRoot = object;
    auto* mover = object->GetOrAdd<MCAMoveCentre>();
    mover->limitBox = centerMove.cameraLimits;
    mover->scale = centerMove.sensitivity;
    mover->targetButton = centerMove.targetButton;
    mover->timeout = moveTime;
    // The same centre that the distance and orbit components get. Without one, the object's own
    // transform is what the learner moves.
    mover->targetCentre = center ? center.Get() : transform;
    if (centerMove.IgnoreRaycasts) centerMove.cameraLimits->object->layer = kUnseenLayer;
}

float MCTGDefault::SizeFactor() const {
    // The mean of the three axes: a scale of 1, 2 and 3 gives 2, so a minDist of 2 counts as 4.
    const Vec3 scale = transform->Scale();
    return lookScale ? (scale.x + scale.y + scale.z) / 3 : 1;
}

void MCTGDefault::SelectSelf() {
    if (MCam* rig = MCam::GetInstance()) rig->Select(object);
}

// ---- the tip ----

void MCTGDefault::RegisterBlinker() {
    if (!targetCollider) return;
    const Vec3 scale = transform->Scale();
    // The marker made here is a child and takes on the object's scale, so that is divided out:
    // with a minDist of 2 and a scale of 4, the size is 1 and shows as 4. With lookScale it may
    // grow along. The tiny lower limit prevents a division by zero. Whatever blinkSize held before
    // is overwritten.
    blinkSize = minDist * 2 / (lookScale ? 1 : std::max({scale.x, scale.y, scale.z, 1e-5f}));
    if (!blinker) blinker = MakeBlinker();
    if (blinker) blinker->transform->SetLocalScale(Vec3(blinkSize));
    // The centre may hang anywhere in the scene, so its world position is converted to this
    // object's space.
    if (blinker) blinker->transform->SetLocalPosition(center ? transform->ToLocal(center->Position()) : Vec3(0));
    LessonInterface::Get().RegisterTip(this);
}

SceneObject* MCTGDefault::MakeBlinker() {
    const SceneObject* marker = StyleManager::GetResource("MOBlink");
    if (!marker) return nullptr;
    SceneObject* copy = marker->Copy(object);
    copy->SetName(object->Name() + "_Blinker");
    // Inactive until Blink switches it on, which is why the renderer below is looked up with
    // inactive objects included.
    copy->SetActive(false);
    copy->transform->SetLocalRotation(kNoRotation);
    if (auto* renderer = copy->GetBelowWithInactive<MeshRenderer>()) {
        for (Material* material : renderer->OwnMaterials()) material->SetOrder(material->Order() + 10);
    }
    return copy;
}

void MCTGDefault::Show() {
    if (IsShowable()) StartRoutine(Blink());
}

void MCTGDefault::Hide() {
    if (blinker) blinker->SetActive(false);
}

Routine MCTGDefault::Blink() {
    // Without the marker resource there is no blinker, yet the tip is registered all the same.
    if (!blinker) co_return;
    blinker->SetActive(true);
    co_await NextFrame();
    co_await Seconds(blinkTime);
    Hide();
}

// ---- for authors ----

static Transform* MakeChild(SceneObject* parent, const char* name, Vec3 position) {
    SceneObject* child = SceneObject::Create(name, parent);
    child->transform->SetLocalPosition(position);
    return child->transform;
}

void MCTGDefault::CreateAnchor() {
    if (!cameraPosition) cameraPosition = MakeChild(object, "Camera Anchor", kForward);
    if (!center) center = MakeChild(object, "Center", Vec3(0));
    // Applies to a centre that was there before, too: it goes back to the origin of its parent.
    center->SetLocalPosition(Vec3(0));
}

void MCTGDefault::SetupBounds() {
    // An existing box is fitted anew on its own object; otherwise a child is made for it.
    SceneObject* box = centerMove.cameraLimits ? centerMove.cameraLimits->object : MakeChild(object, "CameraBounds", Vec3(0))->object;
    if (!centerMove.cameraLimitRoot) centerMove.cameraLimitRoot = object;
    auto* fitted = box->Add<CreateColliderFromAllBounds>();
    fitted->root = centerMove.cameraLimitRoot;
    fitted->scale = centerMove.scale;
    // Linear sets both arguments, planar only the first.
    centerMove.cameraLimits = fitted->CalculateBounds(centerMove.linear || centerMove.planar, centerMove.linear);
}
