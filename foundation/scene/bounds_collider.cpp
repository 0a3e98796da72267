/*
 * Measures the vertices of a set of meshes in the object's own space and fits a box collider to
 * them. CalculateBounds gathers the meshes, moves the object onto them unless they would move
 * along, grows the bounds, flattens the box on request and finally may remove the component. The
 * collider belongs to the object and outlasts it.
 */
#include "foundation/scene/bounds_collider.h"

#include <algorithm>
#include <numeric>

REGISTER_COMPONENT(CreateColliderFromAllBounds, FIELD(root), FIELD(scale), FIELD(autoremove), FIELD(setNoRaycast), FIELD(renderers),
                   METHOD(CreateBounds), OPEN_TO_CONTENT);

std::vector<Ref<MeshRenderer>> CreateColliderFromAllBounds::Measured() const {
    std::vector<Ref<MeshRenderer>> meshes = renderers;
    if (meshes.empty()) {
        for (MeshRenderer* mesh : root->GetAllBelow<MeshRenderer>()) meshes.push_back(mesh);
    }
    // Meshes without vertices are dropped here, because the first vertex of the first mesh is read
    // later without a check.
    std::erase_if(meshes, [](const Ref<MeshRenderer>& each) { return !each || !each->mesh || each->mesh->Positions().empty(); });
    return meshes;
}

// Then the meshes would go along wherever the box is moved to.
bool CreateColliderFromAllBounds::Carries(const std::vector<Ref<MeshRenderer>>& meshes) const {
    return std::ranges::any_of(meshes, [&](const Ref<MeshRenderer>& each) { return each->object->IsBelow(object); });
}

BoxCollider* CreateColliderFromAllBounds::CalculateBounds(bool crushSmaller, bool crushSecond) {
    if (!root) root = object;
    const auto meshes = Measured();
    auto* box = object->GetOrAdd<BoxCollider>();
    if (setNoRaycast) object->layer = kUnseenLayer;

    const bool staysInPlace = Carries(meshes);
    if (!meshes.empty() && !staysInPlace) {
        transform->SetPosition(meshes.front()->transform->ToWorld(meshes.front()->mesh->Positions().front()));
    }
    Bounds bounds;
    // After the move the own origin is itself a vertex, so the bounds may grow from there. Without
    // a move the first point has to start them, or their initial value would be counted in.
    bool isFirst = staysInPlace;
    for (const auto& mesh : meshes) {
        // From the mesh's space through the world into the object's own, so the box lies along the
        // object's axes even if the meshes are turned.
        const Mat4 toOwn = transform->InverseMatrix() * mesh->transform->Matrix();
        for (Vec3 corner : mesh->mesh->Positions()) {
            const Vec3 point = TransformPoint(toOwn, corner);
            if (std::exchange(isFirst, false)) bounds = {point, point};
            bounds.Include(point);
        }
    }
    box->SetCenter(bounds.Center());
    box->SetSize(bounds.Size() * scale);
    if (crushSmaller || crushSecond) Flatten(*box, crushSmaller, crushSecond);
    if (!staysInPlace) {
        // The object moves to the middle of the box and the box's centre returns to zero, which
        // leaves the box where it was in the world.
        transform->SetPosition(transform->ToWorld(bounds.Center()));
        box->SetCenter(Vec3(0));
    }
    if (!autoremove) return box;
    // An empty box keeps the component, so the fitting can be called again once there are meshes.
    if (box->Size() == Vec3(0)) {
        LogWarning("Collider empty!");
    } else {
        DestroyNow();
    }
    return box;
}

void CreateColliderFromAllBounds::Flatten(BoxCollider& box, bool crushSmaller, bool crushSecond) {
    constexpr float kFlat = 0.001f;
    // Sides are compared at the root's scale and divided back below. A size of (2, 1, 4) at scale
    // (1, 4, 1) compares as (2, 4, 4); crushing the smallest gives (0.001, 1, 4).
    const Vec3 outer = root->transform->Scale(), size = box.Size() * outer;
    const std::vector<float> sides{size.x, size.y, size.z};
    Vec3 crushed = size;
    if (crushSmaller) crushed[GetOnOrder(0, sides)] = kFlat;
    if (crushSecond) crushed[GetOnOrder(1, sides)] = kFlat;
    for (int axis : {0, 1, 2}) {
        if (outer[axis] != 0) crushed[axis] /= outer[axis];
    }
    box.SetSize(crushed);
}

int CreateColliderFromAllBounds::GetOnOrder(int position, const std::vector<float>& values) {
    if (values.empty()) return -1;
    std::vector<int> order(values.size());
    std::iota(order.begin(), order.end(), 0);
    // Stable, so equal sides keep their axis order and positions 0 and 1 still name different
    // axes. For {5, 2, 9} the order is 1, 0, 2.
    std::ranges::stable_sort(order, {}, [&](int index) { return values[index]; });
    return order[std::clamp(position, 0, int(values.size()) - 1)];
}
