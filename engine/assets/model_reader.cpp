// From what Assimp gives to a model in our space: x is mirrored, which keeps the front where it looks.
#include <assimp/GltfMaterial.h>
#include <assimp/config.h>
#include <assimp/material.h>
#include <assimp/postprocess.h>
#include <assimp/scene.h>
#include <pthread.h>

#include <algorithm>
#include <assimp/Importer.hpp>
#include <cmath>
#include <cstring>
#include <functional>
#include <map>
#include <set>

#include "engine/assets/model.h"
#include "engine/assets/model_pictures.h"
#include "engine/core/log.h"
#include "engine/render/shapes.h"

// Mirrors x, for points and directions alike.
static Vec3 Place(const aiVector3D& v) { return {-v.x, v.y, v.z}; }
// The same mirroring for a rotation: turns about y and z change their sense, those about x keep
// it. A quarter turn to one side about y becomes one to the other. The order here is w, x, y, z.
static Quat Turn(const aiQuaternion& q) { return {q.w, q.x, -q.y, -q.z}; }

static Mat4 Mirrored(const aiMatrix4x4& m) {
    // Assimp names its rows a to d, and Mat4 takes whole columns, so the first four numbers are
    // a1, b1, c1 and d1.
    const Mat4 matrix(m.a1, m.b1, m.c1, m.d1, m.a2, m.b2, m.c2, m.d2, m.a3, m.b3, m.c3, m.d3, m.a4, m.b4, m.c4, m.d4);
    Mat4 mirror(1);
    mirror[0][0] = -1;
    // Mirrored on both sides, since both what goes into the matrix and what comes out of it are in
    // mirrored space.
    return mirror * matrix * mirror;
}

namespace {

class ModelReader {
public:
    // Building pictures_ already decodes every picture, so Read finds them ready.
    ModelReader(const aiScene& scene, const ResourceFile& file, const ModelFiles& files, Model& model)
        : scene_(scene), file_(file), pictures_(scene, file, files), model_(model) {}

    void Read();

private:
    using Names = std::set<std::string>;
    static std::string UniqueName(const aiString& name, const char* otherwise, Names& taken);
    std::string PartName(const aiString& name, const char* otherwise, Names& taken) const {
        return Concat(file_.name, ":", UniqueName(name, otherwise, taken));
    }

    void ReadNode(const aiNode& node, int parent);
    int ReadShape(const aiNode& node);
    void ReadClip(const aiAnimation& animation);
    std::string PathOf(int node) const;

    void ReadSurface(const aiMaterial& material);
    Color ReadColor(const aiMaterial& material, const char* key, unsigned kind, unsigned index, Color otherwise) const;
    std::shared_ptr<Texture> ReadPicture(const aiMaterial& material, std::initializer_list<aiTextureType> kinds) const;

    const aiScene& scene_;
    const ResourceFile& file_;
    const ModelPictures pictures_;
    Model& model_;
    // glTF differs from the others in its linear colours, in how it marks transparency and in its
    // picture for roughness and metal.
    const bool isGltf_ = file_.path.ends_with(".glb") || file_.path.ends_with(".gltf");

    std::map<std::string, int> nodes_;  // by the name in the file, which bones and clips use
    // The node of the file for each entry of model_.nodes, at the same index.
    std::vector<const aiNode*> sources_;
    // By the parent's index, -1 for the top. Names need to differ only among siblings, which is
    // enough for a path to lead to one node.
    std::map<int, Names> childNames_;
    // The key is the list of mesh numbers, the value an index into model_.shapes.
    std::map<std::vector<unsigned>, int> shapes_;  // several nodes may show the same
    Names shapeNames_, clipNames_, surfaceNames_;
};

}  // namespace

// Makes a name that paths can hold and that isn't in `taken` yet, and adds it there. Two meshes
// called "left/valve" become "left_valve" and "left_valve 2". An empty name, "." and ".." give way
// to `otherwise`.
std::string ModelReader::UniqueName(const aiString& name, const char* otherwise, Names& taken) {
    std::string plain(Trim(name.C_Str()));
    std::ranges::replace_if(plain, [](char c) { return c == '/' || c == ':' || c == ';'; }, '_');
    if (plain.empty() || plain == "." || plain == "..") plain = otherwise;
    std::string unique = plain;
    // insert fails for a name that is taken, so the loop tries numbers from 2 until one is free.
    for (int i = 2; !taken.insert(unique).second; ++i) unique = Concat(plain, " ", i);
    return unique;
}

// ---- objects ----

void ModelReader::ReadNode(const aiNode& node, int parent) {
    aiVector3D position, scale;
    aiQuaternion rotation;
    node.mTransformation.Decompose(scale, rotation, position);
    // The index is fixed before the children are read, so parents stand before their children and
    // the children can refer to it.
    const int index = int(model_.nodes.size());
    // With equal names in the file the first node keeps the entry, and bones and clips go to that
    // one.
    nodes_.emplace(node.mName.C_Str(), index);
    sources_.push_back(&node);
    model_.nodes.push_back({.name = UniqueName(node.mName, "Object", childNames_[parent]),
                            .parent = parent,
                            .position = Place(position),
                            .scale = {scale.x, scale.y, scale.z},
                            .rotation = Turn(rotation)});
    for (unsigned i = 0; i < node.mNumChildren; ++i) ReadNode(*node.mChildren[i], index);
}

// The outermost node is often one that Assimp made up.
static bool IsMadeUp(const aiNode& node, const std::string& path) {
    const std::string_view name = node.mName.C_Str();
    // It can be left out only if it shows nothing and moves nothing; otherwise its children would
    // stand elsewhere.
    return node.mNumMeshes == 0 && node.mNumChildren > 0 && node.mTransformation.IsIdentity() &&
           (name == "ROOT" || name == "RootNode" || path.ends_with(".obj"));
}

// The order matters: shapes look up their surfaces and find their bones among the nodes, and clips
// compare their keys with the pose of the nodes.
void ModelReader::Read() {
    model_.lostPictures = pictures_.Lost();
    // Each material gives exactly one surface, so the material numbers of the file serve as
    // indices into model_.surfaces.
    for (unsigned i = 0; i < scene_.mNumMaterials; ++i) ReadSurface(*scene_.mMaterials[i]);
    const aiNode& root = *scene_.mRootNode;
    if (IsMadeUp(root, file_.path)) {
        for (unsigned i = 0; i < root.mNumChildren; ++i) ReadNode(*root.mChildren[i], -1);
    } else {
        ReadNode(root, -1);
    }
    // Shapes wait until all nodes are known, since a bone may be a node that is read after the one
    // it deforms.
    for (size_t i = 0; i < sources_.size(); ++i) {
        if (sources_[i]->mNumMeshes > 0) model_.nodes[i].shape = ReadShape(*sources_[i]);
    }
    for (unsigned i = 0; i < scene_.mNumAnimations; ++i) ReadClip(*scene_.mAnimations[i]);
}

// ---- shapes ----

static float OnScreen(float light) {
    // The sRGB curve, from linear light to the values that pictures hold: 0.5 becomes about 0.735.
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}
static Color OnScreen(Color light) { return {OnScreen(light.r), OnScreen(light.g), OnScreen(light.b), light.a}; }

// Collects the parts of one mesh; each brings vertices, triangles and bones of its own.
struct ShapeBuilder {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uvs;
    std::vector<Color> colors;
    std::vector<std::vector<uint32_t>> triangles;
    std::vector<Mat4> bindPoses;
    std::vector<int> boneNodes;
    struct Influence {
        int bone;
        float weight;
    };
    std::vector<std::array<Influence, 4>> influences;  // the four strongest of each vertex

    void Add(const aiMesh& part, bool isLinear);
    void AddBone(const aiBone& bone, int node, size_t first);
    std::vector<BoneWeights> Weights() const;
};

// Appends one part to the common vertex arrays. Lists that the part lacks are filled up or left
// short: normals get kUp, while missing uvs and colours are made up for by the next part that has
// them, or by ReadShape at the end.
void ShapeBuilder::Add(const aiMesh& part, bool isLinear) {
    const size_t first = positions.size(), count = part.mNumVertices;
    positions.reserve(first + count);
    for (size_t i = 0; i < count; ++i) positions.push_back(Place(part.mVertices[i]));
    normals.resize(positions.size(), kUp);
    for (size_t i = 0; part.HasNormals() && i < count; ++i) normals[first + i] = Place(part.mNormals[i]);
    if (part.HasTextureCoords(0)) {
        // Also fills the places of earlier parts that had no uvs, so indices stay in step with
        // positions.
        uvs.resize(positions.size(), Vec2(0));
        for (size_t i = 0; i < count; ++i) uvs[first + i] = {part.mTextureCoords[0][i].x, part.mTextureCoords[0][i].y};
    }
    if (part.HasVertexColors(0)) {
        colors.resize(positions.size());
        for (size_t i = 0; i < count; ++i) {
            const aiColor4D& color = part.mColors[0][i];
            const Color plain{color.r, color.g, color.b, color.a};
            colors[first + i] = isLinear ? OnScreen(plain) : plain;
        }
    }
    // Added even if the part has no triangle, because the lists must match shape.surfaces one to
    // one.
    auto& corners = triangles.emplace_back();
    corners.reserve(size_t(part.mNumFaces) * 3);
    for (unsigned i = 0; i < part.mNumFaces; ++i) {
        const aiFace& face = part.mFaces[i];
        if (face.mNumIndices != 3) continue;
        // Mirroring turns triangles inside out, so two corners change places. The numbers move on
        // by the vertices of earlier parts: with first = 4, the face 0, 1, 2 becomes 4, 6, 5.
        for (const unsigned corner : {0, 2, 1}) corners.push_back(uint32_t(first) + face.mIndices[corner]);
    }
}

// Adds the weights of one bone of the part whose vertices start at `first`. Add must have run for
// that part, as the influences grow to the number of positions.
void ShapeBuilder::AddBone(const aiBone& bone, int node, size_t first) {
    const Mat4 bindPose = Mirrored(bone.mOffsetMatrix);
    int index = 0;  // parts often share their bones
    while (index < int(boneNodes.size()) && (boneNodes[size_t(index)] != node || bindPoses[size_t(index)] != bindPose)) ++index;
    // Weights keep the bone's index in one byte, so bones past the 256th are left out.
    if (index > 255) return;
    if (index == int(boneNodes.size())) {
        boneNodes.push_back(node);
        bindPoses.push_back(bindPose);
    }
    influences.resize(positions.size());
    for (unsigned i = 0; i < bone.mNumWeights; ++i) {
        const size_t vertex = first + bone.mWeights[i].mVertexId;
        // Vertex numbers come from the file, and one past the end is skipped.
        if (vertex >= influences.size()) continue;
        auto& strongest = influences[vertex];
        // Unused places have weight 0 and fill up first. After that a stronger bone pushes out the
        // weakest: with 0.1, 0.2, 0.3 and 0.4 kept, 0.25 replaces 0.1.
        auto& weakest = *std::ranges::min_element(strongest, {}, &Influence::weight);
        if (bone.mWeights[i].mWeight > weakest.weight) weakest = {index, bone.mWeights[i].mWeight};
    }
}

// Turns the influences into bytes that add up to 255 for each vertex listed there.
std::vector<BoneWeights> ShapeBuilder::Weights() const {
    std::vector<BoneWeights> all(positions.size());
    for (size_t vertex = 0; vertex < influences.size(); ++vertex) {
        float sum = 0;
        // Dividing by the sum also evens out what was lost when weaker bones were pushed out.
        for (const Influence& each : influences[vertex]) sum += each.weight;
        int left = 255, strongest = 0;
        for (int i = 0; i < 4 && sum > 0; ++i) {
            const Influence& each = influences[vertex][size_t(i)];
            all[vertex].bones[size_t(i)] = uint8_t(each.bone);
            all[vertex].weights[size_t(i)] = uint8_t(std::lround(each.weight / sum * 255));
            left -= all[vertex].weights[size_t(i)];
            if (each.weight > influences[vertex][size_t(strongest)].weight) strongest = i;
        }
        // Rounding may miss 255, and the strongest bone takes the difference, where it shows
        // least. Four weights of 0.25 round to 64 each, 256 in all, so the first drops to 63. If
        // the sum is 0, the first place gets all 255.
        all[vertex].weights[size_t(strongest)] = uint8_t(all[vertex].weights[size_t(strongest)] + left);
    }
    return all;
}

int ModelReader::ReadShape(const aiNode& node) {
    // The index is noted before the shape exists; it holds because the shape is added at the end
    // and no other is added in between.
    const auto [known, isNew] = shapes_.try_emplace({node.mMeshes, node.mMeshes + node.mNumMeshes}, int(model_.shapes.size()));
    if (!isNew) return known->second;
    ShapeBuilder builder;
    Model::Shape shape;
    bool hasBumps = false;
    for (unsigned i = 0; i < node.mNumMeshes; ++i) {
        const aiMesh& part = *scene_.mMeshes[node.mMeshes[i]];
        const size_t first = builder.positions.size();
        builder.Add(part, isGltf_);
        shape.surfaces.push_back(int(part.mMaterialIndex));
        hasBumps |= model_.surfaces[part.mMaterialIndex].bumps != nullptr;
        for (unsigned bone = 0; bone < part.mNumBones; ++bone) {
            const auto moved = nodes_.find(part.mBones[bone]->mName.C_Str());
            // Bones whose node isn't in the model are passed over.
            if (moved != nodes_.end()) builder.AddBone(*part.mBones[bone], moved->second, first);
        }
    }
    // The last parts may have had no uvs or colours; the lists have to be empty or as long as the
    // positions.
    if (!builder.uvs.empty()) builder.uvs.resize(builder.positions.size(), Vec2(0));
    if (!builder.colors.empty()) builder.colors.resize(builder.positions.size());

    shape.mesh = std::make_shared<Mesh>();
    Mesh& mesh = *shape.mesh;
    const aiMesh& first = *scene_.mMeshes[node.mMeshes[0]];
    // A single mesh lends its own name; a shape of several, or of a nameless one, is called after
    // the node.
    mesh.name = PartName(node.mNumMeshes == 1 && first.mName.length ? first.mName : node.mName, "Mesh", shapeNames_);
    // Must come before the positions are moved out, since Weights counts them.
    if (!builder.boneNodes.empty()) mesh.SetBones(builder.Weights(), std::move(builder.bindPoses));
    shape.boneNodes = std::move(builder.boneNodes);
    mesh.SetPositions(std::move(builder.positions));
    mesh.SetNormals(std::move(builder.normals));
    mesh.SetUvs(std::move(builder.uvs));
    mesh.SetColors(std::move(builder.colors));
    for (size_t i = 0; i < builder.triangles.size(); ++i) mesh.SetTriangles(std::move(builder.triangles[i]), int(i));
    // Tangents are needed only for bump maps, and come after the positions, normals, uvs and
    // triangles they depend on.
    if (hasBumps) mesh.ComputeTangents();
    mesh.GetBounds();
    model_.shapes.push_back(std::move(shape));
    return known->second;
}

// ---- materials ----

Color ModelReader::ReadColor(const aiMaterial& material, const char* key, unsigned kind, unsigned index, Color otherwise) const {
    aiColor4D color;
    if (material.Get(key, kind, index, color) != aiReturn_SUCCESS) return otherwise;
    const Color plain{color.r, color.g, color.b, color.a};
    // glTF gives its factors in linear light; those of other formats are taken as they are.
    return isGltf_ ? OnScreen(plain) : plain;
}

std::shared_ptr<Texture> ModelReader::ReadPicture(const aiMaterial& material, std::initializer_list<aiTextureType> kinds) const {
    for (const aiTextureType kind : kinds) {
        aiString name;
        // The first kind that names a picture decides. If that picture is lost the result is null,
        // and later kinds aren't tried.
        if (material.GetTexture(kind, 0, &name) == aiReturn_SUCCESS && name.length) return pictures_.Find(name.C_Str());
    }
    return nullptr;
}

template <class T>
static T Property(const aiMaterial& material, const char* key, unsigned kind, unsigned index, T otherwise) {
    T value;
    // `value` has no start value, so it is used only if Get filled it.
    return material.Get(key, kind, index, value) == aiReturn_SUCCESS ? value : otherwise;
}

// How rough and metallic each spot is counts as its mean: our surfaces are the same all over.
static Vec2 MeanOfGreenAndBlue(const Texture& texture) {
    const Picture& picture = texture.Pixels();
    // Looks at about 32 spots along the shorter side: 1024 by 1024 pixels give a step of 32 and
    // 1024 samples.
    const int step = std::max(1, std::min(picture.width, picture.height) / 32);
    Vec2 sum(0);
    int count = 0;
    for (int y = 0; y < picture.height; y += step) {
        for (int x = 0; x < picture.width; x += step, ++count) sum += Vec2(picture.At(x, y)[1], picture.At(x, y)[2]);
    }
    // Green is roughness and blue is metal in glTF. An empty picture gives 1, which leaves the
    // factors unchanged.
    return count ? sum / (255.f * float(count)) : Vec2(1);
}

void ModelReader::ReadSurface(const aiMaterial& material) {
    Model::Surface surface;
    surface.name = PartName(Property(material, AI_MATKEY_NAME, aiString()), "Material", surfaceNames_);
    surface.color = ReadColor(material, AI_MATKEY_COLOR_DIFFUSE, {0.8f, 0.8f, 0.8f, 1});
    // The base colour wins over the diffuse one, and a light grey remains if the file has neither.
    surface.color = ReadColor(material, AI_MATKEY_BASE_COLOR, surface.color);
    surface.glow = ReadColor(material, AI_MATKEY_COLOR_EMISSIVE, {0, 0, 0, 1});
    surface.picture = ReadPicture(material, {aiTextureType_BASE_COLOR, aiTextureType_DIFFUSE});
    surface.bumps = ReadPicture(material, {aiTextureType_NORMALS, aiTextureType_NORMAL_CAMERA});
    surface.glowPicture = ReadPicture(material, {aiTextureType_EMISSION_COLOR, aiTextureType_EMISSIVE});
    surface.occlusion = ReadPicture(material, {aiTextureType_AMBIENT_OCCLUSION, aiTextureType_LIGHTMAP});
    surface.isDoubleSided = Property(material, AI_MATKEY_TWOSIDED, false);
    const int shading = Property(material, AI_MATKEY_SHADING_MODEL, 0);
    surface.isLit = shading != aiShadingMode_NoShading;

    // In glTF the opacity is already the alpha of the base colour, and multiplying would count it
    // twice.
    const float opacity = isGltf_ ? 1 : Property(material, AI_MATKEY_OPACITY, 1.f);
    if (opacity > 0) surface.color.a *= opacity;  // some programs write 0 for what anyone can see
    const aiString alpha = Property(material, AI_MATKEY_GLTF_ALPHAMODE, aiString());
    // glTF says itself whether a material blends; in other formats an alpha below 1 decides.
    surface.isClear = isGltf_ ? alpha == aiString("BLEND") : surface.color.a < 1;
    if (alpha == aiString("MASK")) surface.cutoff = Property(material, AI_MATKEY_GLTF_ALPHACUTOFF, 0.5f);

    surface.metallic = Property(material, AI_MATKEY_METALLIC_FACTOR, 0.f);
    const float shine = Property(material, AI_MATKEY_SHININESS, 20.f);
    // Without a roughness it is worked out from the shininess: 20 gives the root of 2 / 22, about
    // 0.3, and with 0.3 added about 0.6, so a smoothness of 0.4. The max keeps a negative
    // shininess from bringing the divisor to zero or below.
    float roughness = Property(material, AI_MATKEY_ROUGHNESS_FACTOR, std::sqrt(2 / (2 + std::max(shine, 0.f))) + 0.3f);
    if (const auto picture = isGltf_ ? ReadPicture(material, {aiTextureType_METALNESS, aiTextureType_UNKNOWN}) : nullptr) {
        const Vec2 mean = MeanOfGreenAndBlue(*picture);
        // The factors scale what the picture holds, so the mean is multiplied in before smoothness
        // is derived.
        roughness *= mean.x;
        surface.metallic *= mean.y;
    }
    surface.smoothness = 1 - Clamp01(roughness);

    // A material without a transform gets Assimp's default: scale 1 and offset 0.
    const auto placed = Property(material, AI_MATKEY_UVTRANSFORM(aiTextureType_DIFFUSE, 0), aiUVTransform());
    surface.scale = {placed.mScaling.x, placed.mScaling.y};
    surface.offset = {placed.mTranslation.x, placed.mTranslation.y};
    model_.surfaces.push_back(std::move(surface));
}

// ---- clips ----

std::string ModelReader::PathOf(int node) const {
    // Walks up to the top and joins the names with slashes, as in "Arm/Hand". The model's own
    // object isn't part of it; the player sits there and the path starts below it.
    const Model::Node& named = model_.nodes[size_t(node)];
    return named.parent < 0 ? named.name : PathOf(named.parent) + "/" + named.name;
}

// Keys that never leave the model's own pose move nothing.
static void AddCurve(AnimationClip& clip, std::string object, const char* field, int width, std::vector<float> times,
                     std::vector<float> values, std::initializer_list<float> own) {
    bool moves = false;
    // `own` holds one key's worth of numbers, and the remainder picks the matching one for each
    // value. No keys at all also count as not moving, so a curve that is added has at least one.
    for (size_t i = 0; i < values.size(); ++i) moves |= std::abs(values[i] - own.begin()[i % size_t(width)]) > 1e-5f;
    if (!moves) return;
    AnimationCurve curve;
    curve.object = std::move(object);
    curve.field = field;
    curve.shape = CurveShape::Linear;
    curve.times = std::move(times);
    curve.values = std::move(values);
    curve.width = width;
    clip.curves.push_back(std::move(curve));
}

template <class Key, class Write>
static void ReadKeys(const Key* keys, unsigned count, double ticks, std::vector<float>& times, std::vector<float>& values,
                     Write write) {
    // ReadClip uses the same two lists for all its curves, so the keys of the one before must go.
    times.clear();
    values.clear();
    for (unsigned i = 0; i < count; ++i) {
        const float time = float(keys[i].mTime / ticks);
        // Times must be finite and never run backwards; a key that breaks this is dropped with its
        // value. Equal times stay, which allows a jump.
        if (!std::isfinite(time) || (!times.empty() && time < times.back())) continue;
        times.push_back(time);
        write(keys[i].mValue, values);
    }
}

void ModelReader::ReadClip(const aiAnimation& animation) {
    // A file may leave the rate out as 0; 25 ticks a second are then assumed, and a key at tick 50
    // lies at 2 seconds.
    const double ticks = animation.mTicksPerSecond > 0 ? animation.mTicksPerSecond : 25;
    auto clip = std::make_shared<AnimationClip>();
    aiString name = animation.mName;  // "Armature|Walk"
    // Keeps what follows the last bar, here "Walk".
    if (const char* end = std::strrchr(name.C_Str(), '|')) name = aiString(std::string(end + 1));
    clip->name = PartName(name, "Clip", clipNames_);
    std::vector<float> times, values;
    const auto writePlace = [](const aiVector3D& v, std::vector<float>& to) { to.insert(to.end(), {-v.x, v.y, v.z}); };
    const auto writeScale = [](const aiVector3D& v, std::vector<float>& to) { to.insert(to.end(), {v.x, v.y, v.z}); };
    // w comes last here, unlike in Turn, and the list of the node's own values below has the same
    // order.
    const auto writeTurn = [](const aiQuaternion& q, std::vector<float>& to) { to.insert(to.end(), {q.x, -q.y, -q.z, q.w}); };
    for (unsigned i = 0; i < animation.mNumChannels; ++i) {
        const aiNodeAnim& channel = *animation.mChannels[i];
        const auto moved = nodes_.find(channel.mNodeName.C_Str());
        // Channels for nodes that aren't in the model, such as a left-out outermost one, have
        // nothing to move.
        if (moved == nodes_.end()) continue;
        const Model::Node& node = model_.nodes[size_t(moved->second)];
        const std::string path = PathOf(moved->second);
        ReadKeys(channel.mPositionKeys, channel.mNumPositionKeys, ticks, times, values, writePlace);
        AddCurve(*clip, path, "Transform.position", 3, times, values, {node.position.x, node.position.y, node.position.z});
        ReadKeys(channel.mRotationKeys, channel.mNumRotationKeys, ticks, times, values, writeTurn);
        AddCurve(*clip, path, "Transform.rotation", 4, times, values,
                 {node.rotation.x, node.rotation.y, node.rotation.z, node.rotation.w});
        ReadKeys(channel.mScalingKeys, channel.mNumScalingKeys, ticks, times, values, writeScale);
        AddCurve(*clip, path, "Transform.scale", 3, times, values, {node.scale.x, node.scale.y, node.scale.z});
    }
    clip->length = std::max(float(animation.mDuration / ticks), 0.f);
    // A duration that isn't a number passes through max and is caught here.
    if (!std::isfinite(clip->length)) clip->length = 0;
    // The clip lasts at least until its last key, even if the file states a shorter duration.
    for (const AnimationCurve& curve : clip->curves) clip->length = std::max(clip->length, curve.times.back());
    model_.clips.push_back(std::move(clip));
}

// ---- the file ----

// Assimp follows nested objects by calling itself; a small file can hold hundreds of thousands in each other.
static bool MayBeDeep(const ResourceFile& file) {
    if (file.path.ends_with(".obj")) return false;
    if (file.path.ends_with(".fbx")) return true;
    std::string_view json = file.bytes;
    // A .glb has a 12-byte header, then the length of the JSON chunk, its type, and its text from
    // byte 20. A length past the end is cut to what is there.
    if (file.path.ends_with(".glb") && json.size() > 20) {
        uint32_t length;
        std::memcpy(&length, &json[12], 4);
        json = json.substr(20, length);
    }
    int parents = 0;
    // Every level of nesting needs a "children" of its own, so fewer than 1000 of them can't nest
    // deeper than that. Wide files are counted as well; they merely take the slower way.
    for (size_t at = 0; parents < 1000 && (at = json.find("\"children\"", at)) != json.npos; ++at) ++parents;
    return parents == 1000;
}

// A thread of its own has to ask the system for its memory, which takes longer than reading a model.
static void RunWithDeepStack(std::function<void()> work) {
    pthread_attr_t settings;
    pthread_attr_init(&settings);
    pthread_attr_setstacksize(&settings, size_t(512) << 20);  // reserved, not used
    pthread_t thread;
    const auto run = [](void* work) -> void* {
        (*static_cast<std::function<void()>*>(work))();
        return nullptr;
    };
    // `work` is lent to the thread, which holds because it is joined before this function returns.
    // If no thread can be started, the work runs on the caller's stack.
    if (pthread_create(&thread, &settings, run, &work) == 0) {
        pthread_join(thread, nullptr);
    } else {
        work();
    }
    pthread_attr_destroy(&settings);
}

// Counts levels, with 1 for a node without children.
static int DepthOf(const aiNode& node) {
    int deepest = 0;
    for (unsigned i = 0; i < node.mNumChildren; ++i) deepest = std::max(deepest, DepthOf(*node.mChildren[i]));
    return deepest + 1;
}

static void MakePlaceholder(Model& model) {
    // The shape has no mesh, for which Model::Show puts in a box.
    model.surfaces = {{.name = model.name + ":Placeholder", .color = {0.6f, 0.62f, 0.66f, 1}}};
    model.shapes = {{.surfaces = {0}}};
    model.nodes = {{.name = "Placeholder", .shape = 0}};
}

// Fills the model and gives an empty text, or tells what went wrong. The scene belongs to the
// importer and goes with it, so the model must hold copies and no pointers into it.
static std::string ReadScene(const ResourceFile& file, Model& model) {
    ModelFiles* files = new ModelFiles(file);
    Assimp::Importer importer;
    importer.SetIOHandler(files);  // owns it
    // SortByPType splits meshes by kind of primitive, and this setting makes it drop points and
    // lines.
    importer.SetPropertyInteger(AI_CONFIG_PP_SBP_REMOVE, aiPrimitiveType_POINT | aiPrimitiveType_LINE);
    unsigned steps = aiProcess_Triangulate | aiProcess_SortByPType | aiProcess_FindInvalidData | aiProcess_GenSmoothNormals |
                     aiProcess_ValidateDataStructure;
    if (file.path.ends_with(".obj")) steps |= aiProcess_JoinIdenticalVertices;
    // Brings the unit that an .fbx states into the scale of the model.
    if (file.path.ends_with(".fbx")) steps |= aiProcess_GlobalScale;
    const aiScene* scene = importer.ReadFile(files->MainFile(), steps);
    if (!scene || !scene->mRootNode) return importer.GetErrorString();
    constexpr int kDeepest = 190;  // templates may lie 200 deep
    // Checked before ModelReader starts, so no picture is decoded for a scene that is refused.
    if (DepthOf(*scene->mRootNode) > kDeepest) return Concat("its objects lie more than ", kDeepest, " deep in each other");
    ModelReader(*scene, file, *files, model).Read();
    return "";
}

std::shared_ptr<Model> ReadModel(const ResourceFile& file, std::string& problem) {
    auto model = std::make_shared<Model>();
    model->name = file.name;
    const auto read = [&] {
        // Whatever is thrown as std::exception becomes a problem here; it couldn't cross from the
        // thread with the deep stack to its caller.
        try {
            problem = ReadScene(file, *model);
        } catch (const std::exception& error) {
            problem = error.what();
        }
    };
    MayBeDeep(file) ? RunWithDeepStack(read) : read();
    // On a problem the model may be half filled, and it is thrown away.
    return problem.empty() ? model : nullptr;
}

// Gives a model in every case that returns: the one read, or a placeholder after one logged error.
// A file with clips but no shapes counts as good, so that animations can come in files of their
// own.
std::shared_ptr<Model> ReadModel(ResourceFile file) {
    std::string problem;
    auto model = ReadModel(file, problem);
    if (model && model->shapes.empty() && model->clips.empty()) problem = "it holds no shape";
    if (problem.empty()) return model;
    LogError("Model: ", file.path, " can't be read: ", problem);
    // Starts afresh, so nothing of a model that was read stays in the placeholder.
    model = std::make_shared<Model>();
    model->name = file.name;
    MakePlaceholder(*model);
    return model;
}

// Null means that the file itself couldn't be read; contents that can't be understood still give
// the placeholder.
std::shared_ptr<Model> ReadModelFile(const std::string& path) {
    std::string error;
    const auto bytes = ReadBytes(path, &error);
    if (!bytes) {
        LogError("Model: ", error.empty() ? Concat("there is no file \"", path, "\"") : error);
        return nullptr;
    }
    const std::string file = FileName(path), name = file.substr(0, file.rfind('.'));
    // The reader compares endings in lower case, so "Heart.GLB" goes on as "Heart.glb". Without a
    // dot the whole name stays and the ending is empty.
    const std::string ending = ToLowerAscii(file.substr(name.size()));
    // The parent folder serves as the root, which is how buffers and pictures beside the file are
    // found.
    return ReadModel({name, name + ending, AsText(*bytes), path, FolderRoot(ParentFolder(path))});
}
