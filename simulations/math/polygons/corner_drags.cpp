/*
 * Keeps a polygon in its class while one of its corners is dragged. CornerDrag finds the polygon
 * in the parent and installs Allowed as the drag's modifier, which receives the wanted place and
 * returns the permitted one. The convex and simple kinds try the target and go back if the figure
 * breaks their rule; the others move further corners along. Those partners are moved inside
 * Allowed, so calling it is not a mere question.
 */
#include "simulations/math/polygons/corner_drags.h"

#include <algorithm>

#include "simulations/math/plane_geometry.h"

REGISTER_COMPONENT(ForceConvexPolygon, BASE(DragObjectAlongPlane));
REGISTER_COMPONENT(ForceNonStarPolygon, BASE(DragObjectAlongPlane));
REGISTER_COMPONENT(ForceParalelogram, BASE(DragObjectAlongPlane), FIELD(inverseDependent));
REGISTER_COMPONENT(ForceRegularPolygon, BASE(DragObjectAlongPlane), METHOD(Reconstruct));
REGISTER_COMPONENT(ForceTrapezio, BASE(DragObjectAlongPlane), FIELD(dependent));

CornerDrag::CornerDrag() {
    planeNormal = kForward;
    truncate = false;
}

void CornerDrag::OnCreate() {
    const SceneObject* figure = object->Parent();
    if (figure) mesh = figure->Get<MathPolygonDrawer>();
    // Bounds that are already set are kept; otherwise the nearest box collider, searched from the
    // figure, limits the drag.
    if (figure && !limitBounds) limitBounds = figure->GetNearest<BoxCollider>();
    modifier = {this, [this](Vec3 target) { return Allowed(target); }};
}

// By itself, not by its place: corners may lie on one point.
size_t CornerDrag::IndexIn(const MathPolygonDrawer& polygon) const {
    // Gives the size of the list if this object isn't in it, so callers compare before they use it
    // as an index.
    return size_t(std::ranges::find(polygon.vertexes, object, &Ref<SceneObject>::Get) - polygon.vertexes.begin());
}

void CornerDrag::OnUpdate() {
    // The plane is worked out again only after its origin or normal has changed.
    if (planeOrigin == lastPlaneOrigin && planeNormal == lastPlaneNormal) return;
    lastPlaneOrigin = planeOrigin;
    lastPlaneNormal = planeNormal;
    RecalculatePlane();
}

// ---- convex ----

static constexpr float kAlmostStraight = 175;

void ForceConvexPolygon::OnCreate() {
    CornerDrag::OnCreate();
    const size_t at = mesh ? IndexIn(*mesh) : 0;
    if (!mesh || at == mesh->vertexes.size()) return;
    const auto& corners = mesh->vertexes;
    // Adding the size before subtracting 1 avoids going below zero in an unsigned number: corner 0
    // of 5 gets (0 + 5 - 1) % 5 = 4. Both neighbours are looked up once, here.
    prevVertex = corners[(at + corners.size() - 1) % corners.size()];
    nextVertex = corners[(at + 1) % corners.size()];
}

bool ForceConvexPolygon::IsAlmostStraight() const {
    if (!prevVertex || !nextVertex) return false;
    const Vec3 here = transform->Position(), before = prevVertex->transform->Position() - here;
    // Measured between the ways to both neighbours, where 180 degrees is a straight line. Beyond
    // 175 the corner would hardly be seen as one.
    return AngleBetween(before, nextVertex->transform->Position() - here) > kAlmostStraight;
}

Vec3 ForceConvexPolygon::Allowed(Vec3 target) {
    const Vec3 former = transform->Position();
    // The corner is put on the target first because the test for an almost straight angle reads
    // its transform. Returning the former place takes the trial back.
    transform->SetPosition(target);
    return (mesh && !mesh->IsConvex()) || IsAlmostStraight() ? former : target;
}

// ---- simple ----

Vec3 ForceNonStarPolygon::Allowed(Vec3 target) {
    const Vec3 former = transform->Position();
    transform->SetPosition(target);
    // The same trial as for convex figures; without a polygon each target is allowed.
    return mesh && mesh->IsStar() ? former : target;
}

// ---- parallelogram ----

Vec3 ForceParalelogram::Allowed(Vec3 target) {
    if (!inverseDependent) return target;
    const Vec3 step = target - transform->Position();
    Transform& opposite = *inverseDependent->transform;
    // The opposite corner makes the same step backwards, so the middle of the diagonal stays and
    // the figure remains a parallelogram while the other two corners rest. If this one goes from
    // (0,0) to (1,2), the opposite goes from (4,4) to (3,2), and the middle stays (2,2).
    opposite.SetPosition(opposite.Position() - Vec3(step.x, step.y, 0));
    return target;
}

// ---- regular ----

void ForceRegularPolygon::Initialize() {
    // Reconstruct also comes through here, so the setup runs at the first need and later calls
    // return at once.
    if (std::exchange(initialized, true)) return;
    CornerDrag::OnCreate();
    if (!object->Parent()) return;
    for (SceneObject* part : object->Parent()->Below()) {
        if (part->Name() == "Center") center = part;  // the last one counts
    }
}

Vec3 ForceRegularPolygon::Allowed(Vec3 target) {
    // Reconstruct reads the place of this corner from its transform, so the target must be set
    // before.
    transform->SetPosition(target);
    Reconstruct();
    return target;
}

void ForceRegularPolygon::Reconstruct() {
    Initialize();
    if (!mesh || !center) return;
    // The dragged corner is the fixed one from which the others are counted. If it isn't in the
    // list, corner 0 takes its turn in the count and stays where it is.
    const size_t own = IndexIn(*mesh), count = mesh->vertexes.size(), first = own < count ? own : 0;
    for (size_t i = 1; i < count; ++i) {
        SceneObject* corner = mesh->vertexes[(first + i) % count];
        if (!corner) continue;
        // Clockwise in the order of the list: of five corners the next is turned by -72 degrees,
        // the one after it by -144. The distance from the centre is that of the dragged corner, so
        // dragging also sets the size.
        const float turn = -360.f * float(i) / float(count);
        corner->transform->SetPosition(TurnedAbout(center->transform->Position(), transform->Position(), turn));
    }
}

// ---- trapezoid ----

void ForceTrapezio::OnCreate() {
    CornerDrag::OnCreate();
    // The side is remembered from the start, as Allowed needs it to tell when the corner would
    // pass its partner.
    toTheRight = dependent && transform->Position().x > dependent->transform->Position().x;
}

Vec3 ForceTrapezio::Allowed(Vec3 target) {
    if (!dependent) return target;
    const Vec3 partner = dependent->transform->Position();
    // Equal x is refused too, or the side between the two corners would shrink to a point.
    if (toTheRight ? target.x <= partner.x : target.x >= partner.x) return transform->Position();
    // The partner takes over the height alone, which keeps the side between them parallel to the x
    // axis.
    dependent->transform->SetPosition({partner.x, target.y, partner.z});
    return target;
}
