/*
 * Draws circles of radius 1 with their lines around an object named "Center", and turns or
 * switches related pictures. OnCreate finds the centre and makes the line renderers; the update
 * methods then set their points anew from the centre's place. If no centre is found, no line is
 * made, and the missing circle or arc stops the updates before they read the centre.
 * HandleAroundCenter turns its parent and does not depend on the circle classes.
 */
#include "simulations/math/polygons/circles.h"

#include <cmath>

#include "scene_lessons/framework/timeline/animator_control.h"
#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/flat_parts.h"

REGISTER_COMPONENT(PolygonCircleInitDefs, FIELD(circleMaterial), FIELD(circleLineWidth), FIELD(lineWidth),
                   FIELD(lineMaterial), FIELD(lineColors), FIELD(circleColor), ORDER(-10));
REGISTER_COMPONENT(PolygonCircleDefinitions, BASE(PolygonCircleInitDefs), FIELD(arcColor), ORDER(-10));
REGISTER_COMPONENT(HandleAroundCenter, BASE(DragObjectAlongPlane));
REGISTER_COMPONENT(PolygonCircleArea, FIELD(levels), METHOD(ShowLevelOfDetail));

static void Paint(LineRenderer& line, Color color) {
    if (Material* material = line.OwnMaterial()) material->SetColor(color);
}

void PolygonCircleInitDefs::OnCreate() {
    for (SceneObject* part : object->BelowWithInactive()) {
        if (part->Name() == "Center") center = part;  // the last one counts
    }
    if (!center) return LogError("There is no Center below ", object->Path());
    // One line for each colour, so the length of lineColors decides how many lines there are.
    for (size_t i = 0; i < lineColors.size(); ++i) {
        lines.push_back(AddFlatLine(object, Concat("Line", i + 1), lineWidth, lineMaterial));
        Paint(*lines.back(), lineColors[i]);
    }
    circle = AddFlatLine(object, "circle", circleLineWidth, circleMaterial);
    Paint(*circle, circleColor);
}

void PolygonCircleInitDefs::OnUpdate() {
    if (!circle || lines.empty()) return;
    const Vec3 foot = Middle() - kUp;
    lines[0]->SetPoints({Middle(), foot});
    circle->SetPoints(ArcFrom(foot, Middle(), 360));
}

// ---- with all its parts ----

PolygonCircleDefinitions::PolygonCircleDefinitions() {
    // Three colours give the three lines that OnLateUpdate needs: radius, diameter and chord.
    lineColors = {{0, 1, 1, 1}, {1, 0, 0, 1}, Color::FromBytes(255, 145, 0)};
    circleColor = {0, 0, 0, 1};
}

void PolygonCircleDefinitions::OnCreate() {
    // Has to run first: it finds the centre and makes the lines and the circle.
    PolygonCircleInitDefs::OnCreate();
    if (!center) return;
    arco = AddFlatLine(object, "arc", circleLineWidth, circleMaterial);
    Paint(*arco, arcColor);
    if (Material* material = arco->OwnMaterial()) material->SetOrder(material->Order() + 1);  // or the circle hides it
}

static std::vector<Vec3> Behind(std::vector<Vec3> points, float depth) {
    for (Vec3& point : points) point.z += depth;
    return points;
}

void PolygonCircleDefinitions::OnLateUpdate() {
    if (!arco || lines.size() < 3) return;
    // The foot stays straight below the middle, while side follows the rotation of the centre. So
    // the diameter, one end of the chord and the arc turn with it, and the radius stands still.
    const Vec3 middle = Middle(), foot = middle - kUp, side = center->transform->Right();
    lines[0]->SetPoints({middle, foot});
    lines[1]->SetPoints({middle - side, middle + side});
    lines[2]->SetPoints({middle - side, foot});
    // The lines keep the depth of the centre; the circle and the arc are shifted along z by
    // different amounts, so that none of them share a plane.
    circle->SetPoints(Behind(ArcFrom(foot, middle, 360), 0.01f));
    // With an unturned centre the arc runs from (-1, 0) to (-0.5, -0.866), seen from the middle.
    arco->SetPoints(Behind(ArcFrom(middle - side, middle, 60), 0.0165f));
}

void HandleAroundCenter::OnCreate() {
    modifier = {this, [this](Vec3 target) { return TurnTowards(target); }};
}

// Its own place turns along.
Vec3 HandleAroundCenter::TurnTowards(Vec3 target) const {
    Transform* center = object->Parent() ? object->Parent()->transform : nullptr;
    if (!center) return transform->Position();
    const Vec3 before = transform->Position() - center->Position(), after = target - center->Position();
    // The signed angle from the old arm to the new one: from (1,0) to (0,2) the cross product is 2
    // and the dot product 0, which gives 90 degrees. The lengths of the arms don't matter, so the
    // pointer may leave the circle.
    const float turn = std::atan2(Cross(Vec2(before), Vec2(after)), glm::dot(Vec2(before), Vec2(after))) * kDegrees;
    center->SetRotation(AboutAxis(kForward, turn) * center->Rotation());
    // Read after the rotation: as a child of the centre the handle has moved with it and keeps its
    // distance, whatever the target's was.
    return transform->Position();
}

// ---- its area ----

void PolygonCircleArea::ShowLevelOfDetail(int lvl) {
    // A number outside the list hides all levels, and then no clip is played.
    for (size_t i = 0; i < levels.size(); ++i) {
        if (levels[i]) levels[i]->SetActive(int(i) == lvl);
    }
    const bool isShown = lvl >= 0 && lvl < int(levels.size());
    if (auto* clips = isShown ? Get<AnimatorControl>() : nullptr) clips->Play();
}
