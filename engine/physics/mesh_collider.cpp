/*
 * Lets triangles, or the convex hull around them, answer rays and closest points and serve as
 * Bullet shapes. The triangles come from SetTriangles or, while none were given, from the
 * ITriangles component beside the collider, which Place looks up. TheShape then picks triangles_
 * or hull_ for all queries. A Shape is shared between colliders and is never altered, only
 * replaced. Hit relies on the inverse matrix stored by Place, so Place must have run since the
 * last move, while Closest reads the transform itself.
 */
#include "engine/physics/mesh_collider.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btConvexHullShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/triangles.h"

REGISTER_COMPONENT(MeshCollider, BASE(Collider), PROPERTY(convex, IsConvex, SetConvex), OPEN_TO_CONTENT);

static btVector3 ToBullet(Vec3 v) {
    return {v.x, v.y, v.z};
}
static Vec3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}

// Bullet copies neither array: array points into vertices and corners, and tree points to array.
// So the vectors must not change once built, and the members must keep this order to be destroyed
// from the tree backwards. At least one triangle is required, since the bounds start at its first
// corner.
struct MeshCollider::Shape {
    std::vector<Vec3> vertices;
    std::vector<uint32_t> corners;
    Bounds bounds;
    std::unique_ptr<btTriangleIndexVertexArray> array;
    std::unique_ptr<btBvhTriangleMeshShape> tree;

    Shape(std::vector<Vec3> points, std::vector<uint32_t> indices)
        : vertices(std::move(points)), corners(std::move(indices)) {
        bounds = {vertices[corners[0]], vertices[corners[0]]};
        // Only vertices used by a triangle count, so stray ones don't widen the bounds.
        for (uint32_t corner : corners) bounds.Include(vertices[corner]);
        array = std::make_unique<btTriangleIndexVertexArray>(
            int(corners.size() / 3), reinterpret_cast<int*>(corners.data()), int(3 * sizeof(uint32_t)),
            int(vertices.size()), &vertices[0].x, int(sizeof(Vec3)));
        tree = std::make_unique<btBvhTriangleMeshShape>(array.get(), true);
        tree->setMargin(1e-3f);
    }
};

MeshCollider::MeshCollider() = default;
MeshCollider::~MeshCollider() = default;

// Drops each triangle with an index out of range or a vertex that isn't finite, and ignores one or
// two indices left over at the end. If nothing remains there is no shape at all, but the collider
// still counts as given and no longer looks at the mesh beside it.
void MeshCollider::SetTriangles(std::vector<Vec3> vertices, std::vector<uint32_t> corners) {
    isGiven_ = true;
    std::vector<uint32_t> sound;  // without triangles that lead nowhere
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const auto good = [&](uint32_t corner) { return corner < vertices.size() && IsFinite(vertices[corner]); };
        if (good(corners[i]) && good(corners[i + 1]) && good(corners[i + 2]))
            sound.insert(sound.end(), &corners[i], &corners[i] + 3);
    }
    triangles_ = sound.empty() ? nullptr : std::make_shared<Shape>(std::move(vertices), std::move(sound));
    hull_ = convex_ && triangles_ ? MakeHull(*triangles_) : nullptr;
    MarkChanged();
}

// Equal meshes share their triangles, which take long to sort.
void MeshCollider::TakeFromMesh() {
    const auto* mesh = isGiven_ ? nullptr : Get<ITriangles>();
    const unsigned state = mesh ? mesh->TrianglesState() : 0;
    // State 0 means there is nothing to take, and an equal state means it was taken already.
    // Either way the present shapes stay.
    if (!state || state == taken_) return;
    // Keyed by the mesh's state and whether the shape is the hull. The weak pointers let a shape
    // go with its last collider, and the emptied entries are cleared at the next taking.
    static auto& known = *new std::map<std::pair<unsigned, bool>, std::weak_ptr<const Shape>>;
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    triangles_ = known[{state, false}].lock();
    hull_ = known[{state, true}].lock();
    if (!triangles_) {
        std::vector<Vec3> vertices;
        std::vector<uint32_t> corners;
        mesh->GetTriangles(vertices, corners);
        SetTriangles(std::move(vertices), std::move(corners));
        // SetTriangles has just set this. Left on, it would keep the collider from following later
        // changes of the mesh.
        isGiven_ = false;
    } else if (convex_ && !hull_) {
        hull_ = MakeHull(*triangles_);
    }
    known[{state, false}] = triangles_;
    known[{state, true}] = hull_;
    taken_ = state;
}

void MeshCollider::OnStart() {  // whoever made the object may have given it its mesh after the collider
    if (!isGiven_) MarkChanged();
}

void MeshCollider::SetConvex(bool convex) {
    if (convex == convex_) return;
    convex_ = convex;
    // The hull is kept when convex is switched off, so switching back doesn't compute it again.
    if (convex && !hull_ && triangles_) hull_ = MakeHull(*triangles_);
    MarkChanged();
}

// The copy shares the shapes, and with taken_ it leaves the mesh alone until that reports another
// state.
void MeshCollider::OnCopied(const Component& original) {
    const auto& other = static_cast<const MeshCollider&>(original);
    triangles_ = other.triangles_;
    hull_ = other.hull_;
    isGiven_ = other.isGiven_;
    taken_ = other.taken_;
    MarkChanged();
}

std::shared_ptr<const MeshCollider::Shape> MeshCollider::MakeHull(const Shape& around) {
    btConvexHullComputer computer;
    computer.compute(&around.vertices[0].x, sizeof(Vec3), int(around.vertices.size()), 0, 0);
    std::vector<Vec3> vertices;
    std::vector<uint32_t> corners;
    for (int i = 0; i < computer.vertices.size(); ++i) vertices.push_back(FromBullet(computer.vertices[i]));
    for (int i = 0; i < computer.faces.size(); ++i) {
        const auto* first = &computer.edges[computer.faces[i]];
        const uint32_t start = first->getSourceVertex();
        // Each face is a polygon and is cut into a fan around its first corner: a face 0 1 2 3
        // gives 0 1 2 and 0 2 3. The loop ends at the edge that leads back to the start.
        for (auto* edge = first->getNextEdgeOfFace(); edge->getTargetVertex() != int(start);
             edge = edge->getNextEdgeOfFace()) {
            corners.insert(corners.end(),
                           {start, uint32_t(edge->getSourceVertex()), uint32_t(edge->getTargetVertex())});
        }
    }
    if (corners.empty()) return std::make_shared<Shape>(around.vertices, around.corners);  // all in one plane
    return std::make_shared<Shape>(std::move(vertices), std::move(corners));
}

Bounds MeshCollider::Place() {
    TakeFromMesh();
    const Mat4& matrix = transform->Matrix();
    // A scale of 0 has no inverse. The zero matrix turns every ray direction into 0, which Hit
    // takes as a miss.
    inverse_ = glm::determinant(matrix) != 0 ? glm::inverse(matrix) : Mat4(0);
    const Shape* shape = TheShape();
    return shape ? shape->bounds.Transformed(matrix) : Bounds{transform->Position(), transform->Position()};
}

namespace {

// Bullet's tree only proposes triangles that the ray may cross; the exact test is made here.
// distance begins as the limit and shrinks with each hit, so the nearest one remains whatever the
// order.
struct NearestTriangle : btTriangleCallback {
    Vec3 from, way;
    float distance;
    Vec3 normal{0};
    bool found = false;

    void processTriangle(btVector3* corners, int, int) override {
        const Vec3 a = FromBullet(corners[0]), ab = FromBullet(corners[1]) - a, ac = FromBullet(corners[2]) - a;
        const Vec3 up = Cross(ab, ac);
        const float slope = -Dot(way, up);
        if (slope <= 0) return;  // its back, or alongside
        const Vec3 off = from - a, side = Cross(off, way);
        // Here at is the distance to the plane, and u and v are the shares along ab and ac. With a
        // at the origin, ab (0, 1, 0), ac (1, 0, 0) and a ray from (0.25, 0.25, -1) along +z,
        // slope and at are 1 and u and v are 0.25, so it hits.
        const float at = Dot(off, up) / slope, u = Dot(ac, side) / slope, v = -Dot(ab, side) / slope;
        if (at < 0 || at >= distance || u < 0 || v < 0 || u + v > 1) return;
        distance = at;
        normal = up;
        found = true;
    }
};

}  // namespace

bool MeshCollider::Hit(const Ray& ray, float length, SurfaceHit& hit) {
    const Shape* shape = TheShape();
    if (!shape) return false;
    NearestTriangle nearest;
    nearest.from = Vec3(inverse_ * Vec4(ray.origin, 1));
    // Left at its changed length on purpose, so that distances along it remain world distances. At
    // scale 2 it has length 0.5, and a surface 4.5 away in the shape's space is at 4.5 / 0.5 = 9.
    nearest.way = Vec3(inverse_ * Vec4(ray.direction, 0));
    const float speed = Length(nearest.way);
    if (speed == 0) return false;
    // No point of the shape is farther than this. It gives Bullet a finite end point even when
    // length is kEndless.
    const float reach = (Distance(nearest.from, shape->bounds.Center()) + Length(shape->bounds.Size())) / speed;
    nearest.distance = std::min(length, reach);
    const Vec3 end = nearest.from + nearest.way * nearest.distance;
    shape->tree->performRaycast(&nearest, ToBullet(nearest.from), ToBullet(end));
    if (!nearest.found) return false;
    // Normals need the transposed inverse, or they would tilt under uneven scale.
    hit = {nearest.distance, Normalized(Vec3(glm::transpose(inverse_) * Vec4(Normalized(nearest.normal), 0)))};
    return true;
}

// Tries every triangle in world space, so the cost grows with their number. A convex shape also
// returns the point itself when it lies behind all the faces; without convex there is no inside.
Vec3 MeshCollider::Closest(Vec3 to) {
    const Shape* shape = TheShape();
    if (!shape) return transform->Position();
    const Mat4& matrix = transform->Matrix();
    btVoronoiSimplexSolver solver;
    btSubSimplexClosestResult result;
    Vec3 best = to;
    float nearest = kEndless;
    bool inside = convex_;
    for (size_t i = 0; i < shape->corners.size(); i += 3) {
        Vec3 corners[3];
        for (int k = 0; k < 3; ++k) corners[k] = TransformPoint(matrix, shape->vertices[shape->corners[i + k]]);
        // A mirroring scale reverses the order of the corners, so the normal is turned round to
        // point outwards again.
        const Vec3 normal =
            Cross(corners[1] - corners[0], corners[2] - corners[0]) * (glm::determinant(matrix) < 0 ? -1.0f : 1.0f);
        inside = inside && Dot(to - corners[0], normal) <= 0;
        solver.closestPtPointTriangle(ToBullet(to), ToBullet(corners[0]), ToBullet(corners[1]), ToBullet(corners[2]),
                                      result);
        const Vec3 point = FromBullet(result.m_closestPointOnSimplex);
        if (const float distance = Distance(point, to); distance < nearest) {
            nearest = distance;
            best = point;
        }
    }
    return inside ? to : best;
}

std::shared_ptr<btCollisionShape> MeshCollider::MakeShape(Vec3 scale) {
    const Shape* shape = TheShape();
    if (!shape) return nullptr;
    if (!convex_) return std::make_shared<btScaledBvhTriangleMeshShape>(shape->tree.get(), ToBullet(scale));
    auto hull = std::make_shared<btConvexHullShape>();
    // The false puts off updating the box until all points are in, which recalcLocalAabb then does
    // once.
    for (const Vec3& vertex : shape->vertices) hull->addPoint(ToBullet(vertex * scale), false);
    hull->recalcLocalAabb();
    hull->setMargin(1e-3f);
    return hull;
}
