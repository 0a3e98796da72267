#pragma once
#include "engine/core/triangles.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"

// Shows a mesh at its object's place; each part of the mesh with the material of its number.
class MeshRenderer : public Renderer, public ITriangles {
public:
    std::shared_ptr<Mesh> mesh;

    Mesh* OwnMesh();  // a copy made when first asked for: changes reach no other object

    Bounds WorldBounds() const override;
    void AddTo(std::vector<DrawItem>& items) override;
    unsigned TrianglesState() const override { return mesh ? mesh->Changes() : 0; }
    void GetTriangles(std::vector<Vec3>& vertices, std::vector<uint32_t>& corners) const override;

private:
    std::shared_ptr<Mesh> ownMesh_;
};

// Shows a mesh that bones move: the objects of its skeleton, in the order of the mesh's bind poses.
class BonedMeshRenderer : public MeshRenderer, public SelfDrawing {
public:
    std::vector<Ref<Transform>> bones;

    Bounds WorldBounds() const override;
    void AddTo(std::vector<DrawItem>& items) override;
    void DrawSelf(const DrawItem& item, Shader* shader, const Camera& camera) override;

private:
    std::vector<Vec4> pose_;  // three rows for each bone
    uint64_t poseStamp_ = 0;
    GpuValues devicePose_;
    bool staleDevice_ = true;
};
