#pragma once
#include <vector>

#include "engine/physics/simple_colliders.h"
#include "engine/render/mesh_renderer.h"

// Fits a box collider around all meshes under an object, if asked for as flat as a slab or as thin as a rod.
class CreateColliderFromAllBounds : public Component {
public:
    Ref<SceneObject> root;       // whose meshes; none: its own
    float scale = 1;
    bool autoremove = true;      // the component, once the box isn't empty
    bool setNoRaycast = true;    // rays don't meet the box
    std::vector<Ref<MeshRenderer>> renderers;  // empty: all active ones under `root`

    BoxCollider* CalculateBounds(bool crushSmaller, bool crushSecond);
    void CreateBounds() { CalculateBounds(false, false); }
    static int GetOnOrder(int position, const std::vector<float>& values);  // the index of the smallest, the second smallest ...

private:
    std::vector<Ref<MeshRenderer>> Measured() const;
    bool Carries(const std::vector<Ref<MeshRenderer>>& meshes) const;
    void Flatten(BoxCollider& box, bool crushSmaller, bool crushSecond);
};
