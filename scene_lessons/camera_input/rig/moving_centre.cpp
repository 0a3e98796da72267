/*
 * Lets a drag move the point that the camera looks at, together with the camera, inside a box.
 * Drags reach MoveCentre, which checks whether moving is allowed and passes a world vector to
 * MoveBy; CheckBounds then shortens it. Initialize records the starting place, to which enabling
 * and, if wanted, selecting and unselecting return. The state is also saved and restored through
 * the PersistenceManager.
 */
#include "scene_lessons/camera_input/rig/moving_centre.h"

#include "engine/data/record_xml.h"
#include "foundation/scene/math3d.h"
#include "scene_lessons/basics/annotation_editing.h"
#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/framework/object_reference.h"

REGISTER_RECORD(MCAMoveCentre::MCAMoveCentreSS, FIELD(originalCentre), FIELD(currentCentre));
REGISTER_COMPONENT(MCAMoveCentre, FIELD(limitBox), FIELD(targetCentre), FIELD(scale), FIELD(targetButton), FIELD(timeout),
                   FIELD(resetOnSelect), OVERLOAD(Restore), METHOD(RestoreIfNeeded), OPEN_TO_CONTENT);

void MCAMoveCentre::Initialize() {
    // A second run would take a centre that has moved for the original one, and register the drag
    // twice.
    if (initialized) return;
    initialized = true;
    if (!targetCentre) targetCentre = transform;
    mcam = MCam::GetInstance();
    originalCentre = targetCentre->LocalPosition();
    ScreenInput::Drag({this, &MCAMoveCentre::MoveCentre}, nullptr, targetButton);
    PersistenceManager::Register(this, PObjectReference::GetIdU(object)->IdU);
}

// ---- back to where it was ----

void MCAMoveCentre::Restore() {
    // Before Initialize there is no recorded place, so the call from OnEnable must leave the
    // centre alone.
    if (initialized && targetCentre) targetCentre->SetLocalPosition(originalCentre);
}

void MCAMoveCentre::RestoreIfNeeded() {
    if (targetCentre && !Near(targetCentre->LocalPosition(), originalCentre)) Restore();
}

void MCAMoveCentre::OnEnable() {
    startTime = GameTime();
    Restore();
}

void MCAMoveCentre::Selected(MCam*) {
    startTime = GameTime();
    if (resetOnSelect) Restore();
}

void MCAMoveCentre::Unselected(MCam*) {
    if (resetOnSelect) Restore();
}

// ---- moving ----

bool MCAMoveCentre::MayMove() const {
    return IsRunning() && mcam && mcam->targetObject.Get() == object && !AnnotationEditing::editing &&
           GameTime() - startTime >= timeout + FrameTime();
}

void MCAMoveCentre::MoveCentre() {
    if (MayMove()) MoveBy(mcam->transform->VectorToWorld(Vec3(ScreenInput::DeltaPos() * (scale * scaleMult), 0)));
}

void MCAMoveCentre::MoveBy(Vec3 delta) {
    if (!initialized || !targetCentre) return;
    const Vec3 from = targetCentre->Position(), to = CheckBounds(from + delta);
    // The camera takes the way that is left after the bounds check, not delta; otherwise it would
    // drift off from a centre held by a wall.
    if (mcam) mcam->transform->Move(to - from);
    targetCentre->SetPosition(to);
}

void MCAMoveCentre::MoveTo(Vec3 point) {
    if (targetCentre) MoveBy(point - targetCentre->Position());
}

void MCAMoveCentre::SnapTo(Vec3 point) {
    // Neither the box nor the camera plays a part here, unlike in MoveTo.
    if (targetCentre) targetCentre->SetPosition(point);
}

// ---- the box ----

Vec3 MCAMoveCentre::CheckBounds(Vec3 position) const {
    if (!limitBox || !targetCentre) return position;
    const Vec3 inside = SlideAlongWalls(position);
    const Bounds& box = limitBox->WorldBounds();
    if (box.Contains(inside)) return inside;
    const Vec3 centre = targetCentre->Position();
    // Still outside after sliding: the point is clamped to the box and drawn 1% towards the
    // present centre. From 0 to a wall at 2, that gives 1.98.
    return centre + (glm::clamp(inside, box.min, box.max) - centre) * 0.99f;
}

// A ray from outside finds the wall between the point and the centre; the point keeps the part of its way along it.
Vec3 MCAMoveCentre::SlideAlongWalls(Vec3 position) const {
    const Vec3 centre = targetCentre->Position();
    for (int i = 0; i < maxIterations; ++i) {
        const float way = Distance(centre, position);
        if (way < 0.001f) return centre;
        const auto hit = limitBox->Cast({position, Normalized(centre - position)}, way);
        if (!hit) return position;
        // A hit right at the start means that the point is stuck to a wall; the centre then stays
        // where it is.
        if (hit->distance > way || hit->distance < 0.0001f) return centre;
        // Takes away just the part across the wall, and slightly more, so that the next ray starts
        // inside it. For a wall at x = 2, the point 3 1 0 becomes 1.999 1 0.
        position -= Math3d::ProjectQintoAB(position - hit->point, Vec3(0), hit->normal) * 1.001f;
    }
    return position;
}

// ---- saved state ----

std::string MCAMoveCentre::Serialize() {
    // The original place is local to the parent, but the current one is in world space; Restore
    // has to read them back the same way.
    return RecordToXml(MCAMoveCentreSS{originalCentre, targetCentre ? targetCentre->Position() : Vec3(0)});
}

void MCAMoveCentre::Restore(const std::string& serial) {
    const auto state = RecordFromXml<MCAMoveCentreSS>(serial);
    if (!state || !targetCentre) return;
    // From here on, a reset leads to the saved original place instead of the one found by
    // Initialize.
    originalCentre = state->originalCentre;
    targetCentre->SetPosition(state->currentCentre);
}
