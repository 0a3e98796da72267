#pragma once
#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/data/resources.h"
#include "engine/data/template.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

// A model from a file of another program: glTF 2.0 (.glb, .gltf), .obj or .fbx. It is a template like any other:
//
//   <object use="Models/heart" position="0 1 0"><Animation playAutomatically="true"/></object>
//
// Its parts are assets by their own names, as in clip="Models/heart:Beat" and mesh="Models/heart:Valve". "/", ":" and
// ";" in names become "_", so that paths can lead to them. The model's front looks forward, along z; one unit is a
// metre. A file that can't be read gives a plain box and one error that says why.
//
// Reading works on any thread; the objects are made on the main one when first asked for.
class Model final : public Template {
public:
    struct Node {
        std::string name;
        int parent = -1;  // the model's own object
        Vec3 position{0}, scale{1};
        Quat rotation = kNoRotation;
        int shape = -1;
    };
    struct Surface {  // a material before its shader is there
        std::string name;
        bool isLit = true, isClear = false, isDoubleSided = false;
        Color color, glow{0, 0, 0, 1};
        float metallic = 0, smoothness = 0.4f, cutoff = 0;
        std::shared_ptr<Texture> picture, bumps, glowPicture, occlusion;
        Vec2 scale{1}, offset{0};

        std::array<const std::shared_ptr<Texture>*, 4> Pictures() const { return {&picture, &bumps, &glowPicture, &occlusion}; }
    };
    struct Shape {
        std::shared_ptr<Mesh> mesh;
        std::vector<int> surfaces;   // one for each part
        std::vector<int> boneNodes;  // in the order of the mesh's bind poses
    };

    std::vector<Node> nodes;  // parents before their children
    std::vector<Shape> shapes;
    std::vector<Surface> surfaces;
    std::vector<std::shared_ptr<AnimationClip>> clips;
    std::vector<std::string> lostPictures;  // that the file asks for and that are missing or broken

    std::shared_ptr<Asset> FindPart(const std::type_info& kind, std::string_view part) override;
    bool PrepareMore() override;
    void Unload() override;

private:
    MadeObjects MakeObjects(void (*onMade)(MadeObjects& made)) override;
    void MakeMaterials();
    void Show(const Shape& shape, SceneObject* object, const std::vector<SceneObject*>& objects) const;

    std::vector<std::shared_ptr<Material>> materials_;
    size_t prepared_ = 0;  // of the shapes, then of the pictures
};

std::shared_ptr<Model> ReadModel(ResourceFile file);  // on any thread, as the next one
std::shared_ptr<Model> ReadModel(const ResourceFile& file, std::string& problem);  // none, and why, for one that can't be read

// A model that a user picks from the device. What it needs must lie beside it.
std::shared_ptr<Model> ReadModelFile(const std::string& path);
