/*
 * Builds a tube mesh along a smooth path through the object's active children and shows it as a
 * child named Tube. GetBezier turns control points into a curve, CentresOfRings strings such
 * curves together, and TubeBuilder lays rings of vertices around the centres and joins them with
 * triangles. WantedShape gathers whatever influences the result; CreatePreview stores it in
 * shown_, and TimedPreviews rebuilds when the two differ.
 */
#include "authoring/model_editor/tube_preview.h"

#include "engine/platform/input.h"
#include "engine/render/mesh_renderer.h"

REGISTER_COMPONENT(PreviewTubeMeshFromPoints, FIELD(liveRefresh), FIELD(numberOfSides), FIELD(radius), FIELD(segmentsPerPart),
                   FIELD(segmentsWithDoubleSide), FIELD(capEnds), FIELD(tubeMaterial), METHOD(CreatePreview));

// ---- the path ----

std::vector<Vec3> PathHandler::GetBezier(const std::vector<Vec3>& points, int segments) {
    const size_t count = points.size();
    if (count == 2) return points;
    if (count < 3 || count > 6 || segments < 0) return {};
    std::vector<Vec3> path{points[0]};
    // An inner point pulls one quadratic curve. With four points the first curve ends halfway
    // between points 1 and 2, where the second begins, so the path has no kink there. In sum there
    // are 1 + (count - 2) * segments places.
    for (size_t i = 1; i + 1 < count; ++i) {
        const Vec3 start = path.back(), pull = points[i];
        const Vec3 end = i + 2 == count ? points[i + 1] : (pull + points[i + 1]) * 0.5f;
        for (int step = 1; step <= segments; ++step) {
            const float t = float(step) / float(segments), rest = 1 - t;
            path.push_back(start * (rest * rest) + pull * (2 * t * rest) + end * (t * t));
        }
    }
    return path;
}

// A last point that has no pair stays unused.
static std::vector<Vec3> CentresOfRings(const std::vector<Vec3>& points, int segments) {
    std::vector<Vec3> centres;
    // Takes points in threes that share their ends: 0, 1, 2, then 2, 3, 4. The odd ones pull the
    // curve and are not touched by it.
    for (size_t i = 0; i + 2 < points.size(); i += 2) {
        const auto piece = PathHandler::GetBezier({points[i], points[i + 1], points[i + 2]}, segments);
        // A piece drops its last place because the next one begins there; two rings in one place
        // would give no direction. Five points with 7 segments make 7 + 8 = 15 centres.
        const bool isLast = i + 3 == points.size();
        if (!piece.empty()) centres.insert(centres.end(), piece.begin(), piece.end() - (isLast ? 0 : 1));
    }
    return centres;
}

// ---- the tube ----

namespace {

struct TubeBuilder {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uvs;
    std::vector<uint32_t> corners;

    void AddRing(Vec3 centre, Vec3 forward, float radius, int sides, float along) {
        const Vec3 up = LookAlong(forward) * kUp;
        // With 6 sides this makes 7 vertices, from 60 to 420 degrees. The first and last share a
        // place but have u = 0 and u = 1, so the texture does not run backwards over the last
        // side.
        for (int k = 0; k <= sides; ++k) {  // the first place once more, where the picture ends
            const Vec3 normal = AboutAxis(forward, float(k + 1) * 360 / float(sides)) * up;
            positions.push_back(centre + normal * radius);
            normals.push_back(normal);
            uvs.push_back({float(k) / float(sides), along});
        }
    }
    void AddFace(int a, int b, int c, bool bothSides = false) {
        for (const int corner : {a, b, c}) corners.push_back(uint32_t(corner));
        // The reversed order faces the other way. The inner call leaves bothSides false, so this
        // goes one level deep.
        if (bothSides) AddFace(c, b, a);
    }
    void AddCap(int first, int sides) {
        // A fan from the ring's first vertex: 6 sides give 4 triangles. They face both ways, so
        // one method serves both ends.
        for (int k = 2; k < sides; ++k) AddFace(first, first + k - 1, first + k, true);
    }
};

}  // namespace

PreviewTubeMeshFromPoints::Shape PreviewTubeMeshFromPoints::WantedShape() const {
    // The order must match the fields of Shape. Three neighbours are plain ints, so a swap would
    // compile unnoticed.
    Shape shape{{}, numberOfSides, segmentsPerPart, segmentsWithDoubleSide, radius, capEnds, tubeMaterial};
    for (const SceneObject* child : object->Children()) {
        // The tube is itself a child; counted as a point, it would change the shape it was made
        // from.
        if (child->IsActive() && child->Name() != "Tube") shape.points.push_back(child->transform->Position());
    }
    return shape;
}

std::shared_ptr<Mesh> PreviewTubeMeshFromPoints::CreateMesh() const {
    auto mesh = std::make_shared<Mesh>();
    const auto centres = CentresOfRings(WantedShape().points, segmentsPerPart);
    const int rings = int(centres.size()), inRing = numberOfSides + 1;
    if (rings < 2 || numberOfSides < 1) return mesh;

    float length = 0, way = 0;
    for (size_t i = 1; i < centres.size(); ++i) length += Distance(centres[i - 1], centres[i]);
    TubeBuilder tube;
    Vec3 forward = kForward;
    for (size_t i = 0; i < centres.size(); ++i) {
        const Vec3 next = i + 1 < centres.size() ? Normalized(centres[i + 1] - centres[i]) : forward;
        if (next != Vec3(0)) forward = next;  // points may lie on each other
        // The third texture value is the share of the length covered so far, so the picture keeps
        // its scale where rings stand close together. A path without length gets 0 instead of a
        // division by zero.
        tube.AddRing(centres[i], forward, radius, numberOfSides, length > 0 ? way / length : 0);
        if (i + 1 < centres.size()) way += Distance(centres[i], centres[i + 1]);
    }
    for (int row = 0; row + 1 < rings; ++row) {
        const bool isOpenEnd = !capEnds && (row <= segmentsWithDoubleSide || row >= rings - segmentsWithDoubleSide);
        for (int k = 0; k < numberOfSides; ++k) {
            // Rings follow one another in the vertex list. With 6 sides, row 1 and k = 2 give a =
            // 9 and b = 10, and their partners in the next ring are 16 and 17.
            const int a = row * inRing + k, b = a + 1;
            tube.AddFace(a, b, a + inRing, isOpenEnd);
            tube.AddFace(b, b + inRing, a + inRing, isOpenEnd);
        }
    }
    if (capEnds) {
        tube.AddCap(0, numberOfSides);
        tube.AddCap((rings - 1) * inRing, numberOfSides);
    }
    mesh->SetPositions(std::move(tube.positions));
    mesh->SetNormals(std::move(tube.normals));
    mesh->SetUvs(std::move(tube.uvs));
    mesh->SetTriangles(std::move(tube.corners));
    return mesh;
}

// ---- showing it ----

void PreviewTubeMeshFromPoints::CreatePreview() {
    if (oldTube) oldTube->Destroy();
    // Must be noted at each rebuild, or the next timed check would see a difference and build the
    // same tube again.
    shown_ = WantedShape();
    oldTube = SceneObject::Create("Tube");
    auto* renderer = oldTube->Add<MeshRenderer>();
    renderer->mesh = CreateMesh();
    renderer->SetMaterial(tubeMaterial ? tubeMaterial : std::make_shared<Material>("Diffuse"));
    oldTube->SetParent(object, Placement::KeepWorld);  // its corners are places in the world
}

Routine PreviewTubeMeshFromPoints::TimedPreviews(float seconds) {
    while (liveRefresh) {
        // Before the first build shown_ is empty and differs from any shape, so the first pass
        // makes the tube.
        if (shown_ != WantedShape()) CreatePreview();
        co_await Seconds(seconds);
    }
}

void PreviewTubeMeshFromPoints::OnUpdate() {
    if (Input().keyboard.Pressed(Key::C)) CreatePreview();
    // The handle keeps a second loop from starting beside the first. Switching liveRefresh off
    // ends the loop at its next check; switching it on starts another here.
    if (liveRefresh && !refreshing_.IsRunning()) refreshing_ = StartRoutine(TimedPreviews(0.5f));
}
