/*
 * Builds two meshes at the start, one of the plainer land and one of dots, and remembers which
 * vertices belong to which country. Each frame it picks the near or far drawing by the camera's
 * distance and copies changed colours from the countries' materials into the vertices. Other code
 * therefore colours just the country's material, and both drawings follow.
 */
#include "simulations/science/geography/map_drawing.h"

#include <algorithm>
#include <cmath>

#include "scene_lessons/camera_input/rig/camera_rig.h"

REGISTER_COMPONENT(MapDrawing, FIELD(countries), FIELD(farMap), FIELD(land), FIELD(dots), FIELD(borders), FIELD(farBorders), FIELD(nearFrom),
                   FIELD(dotsBelow), ORDER(100));

// ---- one mesh of many ----

void MapDrawing::Whole::Add(MeshRenderer* country, const Mesh& mesh, Vec3 at) {
    const size_t first = places.size();
    for (Vec3 place : mesh.Positions()) places.push_back(place + at);
    normals.resize(places.size(), -kForward);
    // Corners count from the start of their own mesh: after 100 vertices, corner 2 becomes 102.
    for (uint32_t corner : mesh.Triangles()) corners.push_back(uint32_t(first) + corner);
    parts.push_back({country, first, places.size(), {0, 0, 0, 0}});
}

void MapDrawing::Whole::AddDisc(Vec3 at, float radius) {
    static constexpr uint32_t kSides = 12;
    const auto first = uint32_t(places.size());
    // The twelve vertices share one place; the normal alone holds the way to the rim, with the
    // radius as its length. Vertex 3 stands at 90 degrees and gets (radius, 0, 0).
    places.insert(places.end(), kSides, at);
    for (uint32_t i = 0; i < kSides; ++i) {
        const float angle = float(i) / kSides * 2 * kPi;
        normals.emplace_back(std::sin(angle) * radius, std::cos(angle) * radius, 0);
        if (i > 1) corners.insert(corners.end(), {first, first + i - 1, first + i});
    }
}

// Its rim shows it on the land around it, too.
void MapDrawing::Whole::AddDot(MeshRenderer* country, Vec3 at, Color rim) {
    AddDisc(at, 1.4f);
    // Fills just the new vertices, so colours and places must be equally long before. The first
    // dot gets its rim in 0 to 11 and its inner disc in 12 to 23; the part covers the second
    // range, so painting leaves the rim alone.
    colours.resize(places.size(), rim);
    const size_t first = places.size();
    AddDisc(at, 1);
    colours.resize(places.size());
    parts.push_back({country, first, places.size(), {0, 0, 0, 0}});
}

void MapDrawing::Whole::Finish(MeshRenderer& renderer) {
    // Must come before the places are moved into the mesh. Colours and parts stay here for Paint.
    colours.resize(places.size());
    renderer.mesh = std::make_shared<Mesh>();
    renderer.mesh->SetPositions(std::move(places));
    renderer.mesh->SetNormals(std::move(normals));
    renderer.mesh->SetTriangles(std::move(corners));
}

void MapDrawing::Whole::Paint(MeshRenderer& renderer) {
    bool hasChanged = false;
    for (Part& part : parts) {
        const auto material = part.country ? part.country->SharedMaterial() : nullptr;
        // A country that is gone or has no material keeps its last colour.
        const Color colour = material ? material->GetColor() : part.colour;
        if (colour == part.colour) continue;
        part.colour = colour;
        std::fill(colours.begin() + std::ptrdiff_t(part.first), colours.begin() + std::ptrdiff_t(part.end), colour);
        hasChanged = true;
    }
    // The colours go to the mesh once, however many countries have changed.
    if (hasChanged) renderer.mesh->SetColors(colours);
}

// ---- the map ----

void MapDrawing::OnStart() {
    if (!countries || !farMap || !land || !dots) return;
    const Color rim = borders && borders->SharedMaterial() ? borders->SharedMaterial()->GetColor() : Color{0, 0, 0, 1};
    for (const auto& [id, country] : countries->meshList) {
        if (!country || !country->mesh) continue;
        const SceneObject* plain = farMap->Child(id);
        const auto* shape = plain ? plain->GetBelowWithInactive<MeshRenderer>() : nullptr;
        if (shape && shape->mesh) allLand.Add(country, *shape->mesh, shape->transform->Position());
        if (MeshsColorControl::SizeOf(*country->mesh) < dotsBelow) allDots.AddDot(country, country->transform->Position(), rim);

        // Read before the material is replaced, or the colour given in the scene would be lost.
        // The copy lets each country change its colour without the others.
        const Color colour = country->SharedMaterial() ? country->SharedMaterial()->GetColor() : Color();
        country->SetMaterial(land->SharedMaterial()->Copy());
        country->OwnMaterial()->SetColor(colour);
    }
    for (SceneObject* plain : farMap->Children()) {
        // Their shapes are in the common mesh now. Children that are no countries stay visible.
        if (countries->meshList.contains(plain->Name())) plain->SetActive(false);
    }
    allLand.Finish(*land);
    allDots.Finish(*dots);
    // Brings the renderers in line with isNear, since later calls come on a change alone.
    ShowNear(false);
}

// The dots are not switched here and serve both drawings.
void MapDrawing::ShowNear(bool near) {
    isNear = near;
    land->SetEnabled(!near);
    for (const auto& [id, country] : countries->meshList) {
        if (country) country->SetEnabled(near);
    }
    if (borders) borders->SetEnabled(near);
    if (farBorders) farBorders->SetEnabled(!near);
}

void MapDrawing::OnLateUpdate() {
    const MCam* rig = MCam::GetInstance();
    if (!rig || allLand.parts.empty()) return;
    const bool near = std::abs(rig->transform->Position().z - transform->Position().z) < nearFrom;
    if (near != isNear) ShowNear(near);
    // Painted while hidden, too, so the land has the right colours when the camera goes back.
    allLand.Paint(*land);
    allDots.Paint(*dots);
}
