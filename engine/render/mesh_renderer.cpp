/*
 * Turns a mesh into draw items, one for each part or material, whichever are more, and hands its
 * triangles to others. With bones, AddTo works out a pose and compares its stamp with the last
 * one, and DrawSelf later sends the pose to the device if it has changed. A mesh without bind
 * poses is drawn the plain way.
 */
#include "engine/render/mesh_renderer.h"

REGISTER_COMPONENT(MeshRenderer, BASE(Renderer), FIELD(mesh), OPEN_TO_CONTENT);
REGISTER_COMPONENT(BonedMeshRenderer, BASE(MeshRenderer), FIELD(bones), OPEN_TO_CONTENT);

Mesh* MeshRenderer::OwnMesh() {
    // Asking again gives the same copy, as `mesh` is then the own one. If another mesh has been
    // put in since, that one is copied and replaces the earlier copy here.
    if (mesh && mesh != ownMesh_) mesh = ownMesh_ = mesh->Copy();
    return mesh.get();
}

// Who forgets a material sees the shape all the same.
static const Material& PlainMaterial() {
    // Made at first use and never deleted, so no destructor runs at the program's end.
    static const auto& plain = *new Material("Diffuse");
    return plain;
}

Bounds MeshRenderer::WorldBounds() const {
    // Without a mesh the box is a single point at the object's place.
    return mesh ? mesh->GetBounds().Transformed(transform->Matrix()) : Bounds{transform->Position(), transform->Position()};
}

void MeshRenderer::AddTo(std::vector<DrawItem>& items) {
    if (!mesh || mesh->Positions().empty() || !mesh->IsLoaded()) return;
    const Mat4& matrix = transform->Matrix();
    const int parts = mesh->PartCount();
    for (int slot = 0; slot < std::max(parts, MaterialCount()); ++slot) {  // materials beyond the parts lie over the last one
        const Material* material = MaterialCount() ? MaterialAt(slot) : &PlainMaterial();
        // An empty entry in a list of materials leaves its slot undrawn; the plain material only
        // stands in when there is no list at all.
        if (!material) continue;
        DrawItem& item = items.emplace_back(NewItem(material));
        item.SetPlace(matrix);
        item.SetBox(mesh->GetBounds(), matrix);
        item.mesh = mesh.get();
        // With two parts and three materials, the items show parts 0, 1 and 1.
        item.part = std::min(slot, parts - 1);
        item.changes = mesh->Changes();
    }
}

void MeshRenderer::GetTriangles(std::vector<Vec3>& vertices, std::vector<uint32_t>& corners) const {
    if (!mesh) return;
    vertices = mesh->Positions();
    // All parts number the same vertices, so their corners can be strung together unchanged.
    for (int part = 0; part < mesh->PartCount(); ++part) {
        const auto& added = mesh->Triangles(part);
        corners.insert(corners.end(), added.begin(), added.end());
    }
}

// ---- with bones ----

// Bones may reach far beyond the mesh at rest: a box around them, wide enough for the flesh.
Bounds BonedMeshRenderer::WorldBounds() const {
    Bounds bounds;
    bool any = false;
    for (const Ref<Transform>& bone : bones) {
        if (!bone) continue;
        const Vec3 place = bone->Position();
        // The first bone starts the box, so that the values of a fresh Bounds don't count.
        if (!any) bounds = {place, place};
        any = true;
        bounds.Include(place);
    }
    if (!any) return MeshRenderer::WorldBounds();
    const Vec3 size = mesh ? mesh->GetBounds().Transformed(transform->Matrix()).Size() : Vec3(0);
    // Half the longest side, in every direction: a mesh of 2 by 1 by 0.4 widens the box by 1 all
    // around.
    const Vec3 reach(std::max({size.x, size.y, size.z}) * 0.5f);
    return {bounds.min - reach, bounds.max + reach};
}

void BonedMeshRenderer::AddTo(std::vector<DrawItem>& items) {
    if (!mesh || mesh->BindPoses().empty()) return MeshRenderer::AddTo(items);
    const auto& bindPoses = mesh->BindPoses();
    pose_.clear();
    for (size_t i = 0; i < bindPoses.size(); ++i) {
        // A bind pose whose bone is missing moves with the renderer's own object, so the pose
        // keeps one entry for each bind pose.
        const Transform* bone = i < bones.size() ? bones[i].Get() : nullptr;
        // Matrices here are stored by columns. Transposed, the first three columns hold all that
        // matters, since the last row of such a matrix is 0 0 0 1.
        const Mat4 rows = glm::transpose((bone ? bone->Matrix() : transform->Matrix()) * bindPoses[i]);
        pose_.insert(pose_.end(), {rows[0], rows[1], rows[2]});
    }
    DrawingStamp stamp;
    stamp.AddBytes(pose_.data(), pose_.size() * sizeof(Vec4));
    // Added to the flag, not assigned: a change must stay noted until DrawSelf has sent it, even
    // if AddTo runs again first with the same pose.
    staleDevice_ |= stamp.Value() != poseStamp_;
    poseStamp_ = stamp.Value();

    const Bounds box = WorldBounds();
    for (int part = 0; part < mesh->PartCount(); ++part) {
        const Material* material = MaterialAt(part);
        if (!material) continue;
        DrawItem& item = items.emplace_back(NewItem(material));
        // The box is already in world coordinates, and so are the vertices once the bones have
        // moved them; hence no matrix of its own.
        item.SetBox(box, Mat4(1));
        item.self = this;
        item.source = VertexSource::Boned;
        item.part = part;
        // The mesh's number stays the same when only bones move, so the pose's stamp is mixed in.
        item.changes = mesh->Changes() ^ unsigned(poseStamp_);
    }
}

void BonedMeshRenderer::DrawSelf(const DrawItem& item, Shader* shader, const Camera&) {
    if (staleDevice_ || devicePose_.IsEmpty()) devicePose_.Set(pose_);
    staleDevice_ = false;
    devicePose_.Use(kValuesUnit);
    shader->Set(shader->Slot("values"), kValuesUnit);
    const auto [first, count] = mesh->PartRange(item.part);
    mesh->OnDevice().Draw(first, count);
}
