#include "simulations/science/geography/map_drawing.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(MapDrawing, FIELD(countries), FIELD(dotsBelow), ORDER(100));

namespace {

struct Outline {
    std::vector<Vec3> places, normals;
    std::vector<uint32_t> corners;

    void Add(const Mesh& mesh, Vec3 at) {
        const auto first = uint32_t(places.size());
        for (Vec3 place : mesh.Positions()) places.push_back(place + at);
        normals.resize(places.size(), -kForward);
        for (uint32_t corner : mesh.Triangles()) corners.push_back(first + corner);
    }
    void AddDot(Vec3 at) {
        static constexpr uint32_t kSides = 12;
        const auto middle = uint32_t(places.size());
        places.insert(places.end(), kSides + 1, at);
        normals.push_back(-kForward);
        for (uint32_t i = 0; i < kSides; ++i) {
            const float angle = float(i) / kSides * 2 * kPi;
            normals.emplace_back(std::sin(angle), std::cos(angle), 0);
            corners.insert(corners.end(), {middle, middle + 1 + i, middle + 1 + (i + 1) % kSides});
        }
    }
};

}  // namespace

void MapDrawing::OnStart() {
    auto* renderer = Get<MeshRenderer>();
    if (!renderer || !countries) return;
    std::vector<MeshRenderer*> sorted;  // the small ones last, over the others
    for (const auto& [id, country] : countries->meshList) {
        if (country && country->mesh) sorted.push_back(country);
    }
    const auto size = [](const MeshRenderer* country) { return MeshsColorControl::SizeOf(*country->mesh); };
    std::ranges::stable_sort(sorted, std::greater(), size);

    Outline all;
    for (MeshRenderer* country : sorted) {
        const size_t first = all.places.size();
        const Vec3 at = transform->ToLocal(country->transform->Position());
        all.Add(*country->mesh, at);
        if (size(country) < dotsBelow) all.AddDot(at);
        parts.push_back({country, first, all.places.size(), {0, 0, 0, 0}});
        country->SetEnabled(false);
    }
    colours.resize(all.places.size());
    renderer->mesh = std::make_shared<Mesh>();
    renderer->mesh->SetPositions(std::move(all.places));
    renderer->mesh->SetNormals(std::move(all.normals));
    renderer->mesh->SetTriangles(std::move(all.corners));
}

void MapDrawing::OnLateUpdate() {
    bool hasChanged = false;
    for (Part& part : parts) {
        const auto material = part.country ? part.country->SharedMaterial() : nullptr;
        const Color colour = material ? material->GetColor() : part.colour;
        if (colour == part.colour) continue;
        part.colour = colour;
        std::fill(colours.begin() + std::ptrdiff_t(part.first), colours.begin() + std::ptrdiff_t(part.end), colour);
        hasChanged = true;
    }
    if (hasChanged) Get<MeshRenderer>()->mesh->SetColors(colours);
}
