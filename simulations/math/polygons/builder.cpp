/*
 * Builds polygons from templates and rebuilds them whenever their number of corners changes.
 * StartAgain, AddCorner and RemoveCorner each work out a list of places and hand it to Build,
 * which replaces the current figure as a whole. The order of the places is the order of the
 * outline. While a corner is dragged, CornerOnPaper first draws it to a crossing of the squares
 * and then keeps it away from the other corners.
 */
#include "simulations/math/polygons/builder.h"

#include <algorithm>
#include <cmath>

#include "simulations/math/plane_geometry.h"

REGISTER_COMPONENT(CornerOnPaper, BASE(DragObjectAlongPlane), FIELD(squareSize), FIELD(reach), FIELD(apart));
REGISTER_COMPONENT(PolygonBuilder, FIELD(polygon), FIELD(corner), FIELD(corners), FIELD(minCorners), FIELD(maxCorners),
                   FIELD(radius), METHOD(AddCorner), METHOD(RemoveCorner), METHOD(StartAgain));

Vec3 CornerOnPaper::OnPaper(Vec3 target) const {
    const Vec3 crossing(std::round(target.x / squareSize) * squareSize, std::round(target.y / squareSize) * squareSize,
                        target.z);
    if (Distance(target, crossing) > reach) return target;
    // The figure is tested as it would be with this corner on the crossing; if the test fails, the
    // corner stays at the unsnapped target.
    std::vector<Vec3> corners = mesh->Corners();
    if (const size_t own = IndexIn(*mesh); own < corners.size()) corners[own] = crossing;
    return OnlyTouchesItself(corners) ? target : crossing;
}

Vec3 CornerOnPaper::Allowed(Vec3 target) {
    if (!mesh) return target;
    const Vec3 place = OnPaper(target);
    for (const auto& corner : mesh->vertexes) {
        if (!corner || corner.Get() == object) continue;
        const Vec3 other = corner->transform->Position();
        // The direction comes from where the corner stands now, not from the target, so it stops
        // on the side it came from. With the other at (0,0) and this one at (1,0), a target of
        // (0.03,0) gives (0.08,0). The first corner that is too near decides.
        if (Distance(place, other) < apart) return other + Normalized(transform->Position() - other) * apart;
    }
    return place;
}

void PolygonBuilder::StartAgain() {
    std::vector<Vec3> places;
    const Vec3 middle = transform->Position();
    for (int i = 0; i < corners; ++i) {
        // Begins straight above the middle and goes clockwise: five corners stand at 0, -72, -144,
        // -216 and -288 degrees.
        places.push_back(TurnedAbout(middle, middle + kUp * radius, -360.f * float(i) / float(corners)));
    }
    Build(places);
}

// In the longest side; it stands out a little, so that it is seen at once.
void PolygonBuilder::AddCorner() {
    std::vector<Vec3> places = current ? current->Corners() : std::vector<Vec3>();
    if (places.empty() || int(places.size()) >= maxCorners) return;
    size_t longest = 0;
    const auto way = [&](size_t side) { return places[(side + 1) % places.size()] - places[side]; };
    for (size_t i = 1; i < places.size(); ++i) {
        // The margin of a thousandth keeps the first of sides that are equal but for rounding, as
        // in a regular figure.
        if (Length(way(i)) > Length(way(longest)) * 1.001f) longest = i;
    }
    const Vec3 side = way(longest);
    // (-y, x) is the side turned a quarter to the left, which is outwards for a clockwise outline
    // like that of StartAgain. It is as long as the side, so a side of length 2 gets its new
    // corner 0.36 beside its middle.
    const float outwards = PolygonTriangulator::Square(OutlineOf(places)) > 0 ? 0.18f : -0.18f;
    places.insert(places.begin() + std::ptrdiff_t(longest + 1),
                  places[longest] + side * 0.5f + Vec3(-side.y, side.x, 0) * outwards);
    Build(places);
}

// The one that the figure misses least.
void PolygonBuilder::RemoveCorner() {
    std::vector<Vec3> places = current ? current->Corners() : std::vector<Vec3>();
    const size_t n = places.size();
    if (int(n) <= minCorners) return;
    // The cross product of the two sides at a corner is twice the area of the triangle that is cut
    // off with it.
    const auto loss = [&](size_t i) {
        return std::abs(Cross(Vec2(places[i] - places[(i + n - 1) % n]), Vec2(places[(i + 1) % n] - places[i])));
    };
    size_t least = 0;
    for (size_t i = 1; i < n; ++i) {
        // Among equal losses the last corner goes.
        if (loss(i) <= loss(least)) least = i;
    }
    places.erase(places.begin() + std::ptrdiff_t(least));
    Build(places);
}

void PolygonBuilder::Build(const std::vector<Vec3>& places) {
    if (!polygon || !corner) return LogError("There is nothing to build polygons of on ", object->Path());
    if (current) current->object->Destroy();
    SceneObject* figure = polygon->Copy(object);
    current = figure->Get<MathPolygonDrawer>();
    if (!current) return LogError("There is no live polygon on ", polygon->Path());
    // The list is filled anew in the order of places, since neighbours in it are joined by a side.
    current->vertexes.clear();
    auto* limits = Get<BoxCollider>();
    for (const Vec3& place : places) {
        SceneObject* made = corner->Copy(figure);
        made->transform->SetPosition(limits ? limits->WorldBounds().ClosestPoint(place) : place);
        made->SetActive(true);
        current->vertexes.push_back(made);
    }
    // Switched on last, when its corners stand in place and are listed.
    figure->SetActive(true);
}
