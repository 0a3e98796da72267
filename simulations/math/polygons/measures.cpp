/*
 * Measures the outline of a live polygon and shows the results in the scene. The functions at the
 * top work on a bare list of corners, and the component feeds them the corners that Draw receives.
 * Draw first settles in isSimple whether the outline has angles and an area; the labels, the
 * sectors and the texts for sum and area all follow that flag. OnStart makes the labels and the
 * sector mesh once, and later drawing refills them. Labels stand at screen positions, so
 * OnLateUpdate places them again even when Draw had nothing to do.
 */
#include "simulations/math/polygons/measures.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/ui/canvas.h"
#include "foundation/text/language_manager.h"
#include "simulations/math/plane_geometry.h"
#include "simulations/math/polygons/flat_parts.h"

REGISTER_COMPONENT(PolygonMeasures, FIELD(angleLabel), FIELD(labelDistance), FIELD(angleMaterial), FIELD(angleRadius),
                   FIELD(cornerCount), FIELD(angleSum), FIELD(area), FIELD(squareSize), ORDER(-10));

// ---- figures ----

static bool IsClockwise(const std::vector<Vec3>& corners) {
    // Square yields twice the area with a sign, positive for a clockwise outline. A flat outline
    // yields 0 and is treated as counterclockwise.
    return PolygonTriangulator::Square(OutlineOf(corners)) > 0;
}

float AreaOf(const std::vector<Vec3>& corners) {
    return std::abs(PolygonTriangulator::Square(OutlineOf(corners))) / 2;
}

std::vector<float> InnerAngles(const std::vector<Vec3>& corners) {
    const size_t n = corners.size();
    const float inwards = IsClockwise(corners) ? -1.f : 1.f;
    std::vector<float> angles;
    // Starts at minus the sum that n corners must have, so after the loop it holds the excess:
    // about 0 as a rule, about 360 if one tip was read as 360° instead of 0°.
    float tooMuch = -180 * (float(n) - 2);
    for (size_t i = 0; i < n; ++i) {
        const Vec2 before(corners[i] - corners[(i + n - 1) % n]), after(corners[(i + 1) % n] - corners[i]);
        // The turn between two sides, positive when counterclockwise. At the first corner of (0,
        // 0), (4, 0), (0, 3) the way goes down and then right, a turn of 90°, which leaves 180 -
        // 90 = 90° inside.
        const float turn = std::atan2(Cross(before, after), glm::dot(before, after)) * kDegrees;
        angles.push_back(180 - turn * inwards);
        tooMuch += angles.back();
    }
    // The tip of a needle has 0° or 360°. Which one, only the sum of all tells.
    for (float& angle : angles) {
        const float whole = tooMuch > 180 && angle > 359 ? 360.f : tooMuch < -180 && angle < 1 ? -360.f : 0.f;
        angle -= whole;
        // Updated at once, so that no more tips are changed than the sum demands.
        tooMuch -= whole;
    }
    return angles;
}

std::vector<int> WholeDegrees(const std::vector<float>& angles) {
    std::vector<int> whole;
    for (float angle : angles) whole.push_back(int(std::floor(angle)));
    const float sum = std::accumulate(angles.begin(), angles.end(), 0.f);
    // 45°, 26.57° and 108.43° round down to 45 + 26 + 108 = 179; the missing degree turns 26 into
    // 27.
    const int missing = int(std::lround(sum)) - std::accumulate(whole.begin(), whole.end(), 0);
    // Those nearest to the next degree get what is missing.
    std::vector<size_t> order(angles.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return angles[i] - float(whole[i]); });
    for (int i = 0; i < missing && i < int(order.size()); ++i) ++whole[order[size_t(i)]];
    return whole;
}

// ---- what is shown ----

void PolygonMeasures::OnStart() {
    if (!mesh) return;
    sectors = AddFlatArea(object, "Sectors", "Sectors", {angleMaterial});
    for (size_t i = 0; i < mesh->vertexes.size() && angleLabel; ++i) {
        labels.push_back(CopyWith(angleLabel.Get(), angleLabel->object->Parent()));
    }
}

void PolygonMeasures::OnDestroy() {
    // The copies stand under the template's parent, not under this object, so they are removed
    // here explicitly.
    for (const auto& label : labels) {
        if (label) label->object->Destroy();
    }
}

void PolygonMeasures::ShowLabels(bool shown) {
    for (const auto& label : labels) {
        if (label) label->object->SetActive(shown && isSimple);
    }
}

void PolygonMeasures::OnLateUpdate() {
    PolygonConstruction::OnLateUpdate();
    if (mesh && isSimple) PlaceLabels(mesh->Corners());  // also when only the camera has moved
}

void PolygonMeasures::Draw(const std::vector<Vec3>& corners) {
    // Has to be set before ShowLabels, which reads it.
    isSimple = !mesh->IsStar();
    ShowLabels(true);
    // With an empty list ShowAngles leaves the sector mesh empty.
    const std::vector<float> angles = isSimple ? InnerAngles(corners) : std::vector<float>();
    ShowAngles(corners, angles);
    if (cornerCount) cornerCount->SetText(Concat(corners.size()));
    if (angleSum) angleSum->SetText(isSimple ? Concat((corners.size() - 2) * 180, "°") : "–");
    // With a squareSize of 0.1 an area of 1 counts as 100 squares.
    const float squares = AreaOf(corners) / (squareSize * squareSize);
    if (area) area->SetText(isSimple ? LanguageManager::GetCultureInfo().Format(squares, 1) : "–");
}

// What bounds an angle's area: an arc, or the square that marks a right angle.
static std::vector<Vec3> RimOf(Vec3 corner, Vec3 start, float angle, bool isRight) {
    const Vec3 end = TurnedAbout(corner, start, -angle);
    if (isRight) return {start, start + end - corner, end};
    std::vector<Vec3> rim{start};
    // Steps of about 6°: an angle of 60° gets ten. At least one is needed, or an angle of 0° would
    // divide by zero below.
    const int steps = std::max(1, int(angle / 6));
    for (int step = 1; step <= steps; ++step)
        rim.push_back(TurnedAbout(corner, start, -angle * float(step) / float(steps)));
    return rim;
}

void PolygonMeasures::ShowAngles(const std::vector<Vec3>& corners, const std::vector<float>& angles) {
    const std::vector<int> degrees = WholeDegrees(angles);
    // RimOf turns clockwise, so the sweep crosses the inside only if it starts at the side to the
    // following corner in a clockwise outline, and to the preceding one otherwise.
    const size_t n = corners.size(), toNext = IsClockwise(corners) ? 1 : n - 1;
    std::vector<Vec3> points;
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < angles.size(); ++i) {
        if (i < labels.size()) labels[i]->object->GetBelowWithInactive<TextGraphic>()->SetText(Concat(degrees[i], "°"));
        const Vec3 corner = corners[i], next = corners[(i + toNext) % n], before = corners[(i + n - toNext) % n];
        // Judged by the rounded number, so that the square mark goes together with a label of 90°.
        const bool isRight = degrees[i] == 90;
        // Less than half of the shorter side keeps the sectors at its two ends apart: a side of
        // 0.2 allows 0.09.
        const float room = 0.45f * std::min(Distance(corner, next), Distance(corner, before));
        const Vec3 start = corner + Normalized(next - corner) * std::min(angleRadius * (isRight ? 0.8f : 1), room);
        const auto first = uint32_t(points.size());
        points.push_back(corner);
        for (Vec3 point : RimOf(corner, start, angles[i], isRight)) {
            points.push_back(point);
            const auto last = uint32_t(points.size() - 1);
            // A fan around the corner: the first triangle is complete with the second point of the
            // rim.
            if (last > first + 1) triangles.insert(triangles.end(), {first, last - 1, last});
        }
    }
    if (!sectors) return;
    sectors->mesh->Clear();
    sectors->mesh->SetPositions(std::move(points));
    sectors->mesh->SetTriangles(std::move(triangles));
    sectors->mesh->ComputeNormals();
}

static constexpr Vec2 kLabelRoom{36, 20};  // around its middle, in the canvas's units

// Outside the figure, where nothing is but them; never where bars and panels cover the scene.
void PolygonMeasures::PlaceLabels(const std::vector<Vec3>& corners) {
    const Camera* camera = Camera::Main();
    if (!camera || corners.size() != labels.size() || labels.empty()) return;
    const float outwards = IsClockwise(corners) ? 1.f : -1.f, scale = CanvasScaleOf(*labels[0]->object);
    const Vec2 half = kLabelRoom * scale;
    const Rect room{camera->PixelRect().min + half, camera->PixelRect().max - half};
    // The left of a side is outside in a clockwise outline; the sign turns it round for the other
    // direction.
    const auto acrossSide = [&](size_t from, size_t to) {
        const Vec3 way = Normalized(corners[to] - corners[from]);
        return Vec2(-way.y, way.x) * outwards;
    };
    const size_t n = corners.size();
    for (size_t i = 0; i < n; ++i) {
        const size_t before = (i + n - 1) % n, after = (i + 1) % n;
        Vec2 way = Normalized(acrossSide(before, i) + acrossSide(i, after));
        // The sides run back on each other here, so their normals cancel out.
        if (way == Vec2(0)) way = Vec2(Normalized(corners[i] - corners[before]));  // a needle's tip
        const Vec2 place = Vec2(camera->WorldToScreen(corners[i])) + way * labelDistance * scale;
        labels[i]->SetPosition(Vec3(glm::min(glm::max(place, room.min), room.max), 0));
    }
}
