#include "engine/assets/model.h"

#include <gtest/gtest.h>

#include "engine/animation/animation.h"
#include "engine/assets/made_model.h"
#include "engine/core/paths.h"
#include "engine/platform/picture.h"
#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"

// A strip from (0, 0, 0) to (0, 2, 0) on two bones, 1 wide to the right of who looks at its front; "Bend" turns the
// upper bone by 90 degrees within a second.
static std::string Strip() {
    MadeModel model;
    const Json object = Json::Object();
    const std::vector<Vec3> places{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {0, 2, 0}, {1, 2, 0}};
    const int positions = model.Add(places);
    // Component types are glTF's codes: 5125 for uint32_t, 5126 for float, 5121 for uint8_t. The
    // last argument counts elements, not numbers: these 12 scalars are 12 elements, but the 12
    // floats of the uvs are 6 of VEC2.
    const int triangles = model.Add<uint32_t>({0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4}, "SCALAR", 5125, 12);
    const int uvs = model.Add<float>({0, 1, 1, 1, 0, .5f, 1, .5f, 0, 0, 1, 0}, "VEC2", 5126, 6);
    // Four joint slots for each corner, as indices into the skin's joint list and not into the
    // nodes. The middle corners name joints 0 and 1 and weigh both by a half, the upper two hang
    // on joint 1 alone.
    const int joints = model.Add<uint8_t>({0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0}, "VEC4", 5121, 6);
    const int weights = model.Add<float>({1, 0, 0, 0, 1, 0, 0, 0, .5f, .5f, 0, 0, .5f, .5f, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0}, "VEC4", 5126, 6);
    // Matrices are stored column by column, so the last four numbers of each are its translation.
    // The second moves by -1 in y because the upper bone rests at y = 1.
    const int binding = model.Add<float>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1,
                                          1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1}, "MAT4", 5126, 2);
    const int times = model.Add<float>({0, 1}, "SCALAR", 5126, 2);
    // Quaternions in the order x, y, z, w: first no turn, then 90 degrees about z, as sin 45° =
    // cos 45° = 0.7071.
    const int turns = model.Add<float>({0, 0, 0, 1, 0, 0, 0.70710678f, 0.70710678f}, "VEC4", 5126, 2);
    Picture picture(2, 2);
    picture.At(0, 1)[0] = 200;  // the upper left corner
    const Bytes png = EncodePng(picture);
    // This is the index of a buffer view, which the image below refers to directly. The numbers
    // from Add are indices of accessors; the two must not be mixed up.
    const int image = model.AddBytes(png.data(), png.size());

    const Json attributes = Json::Object({{"POSITION", positions}, {"TEXCOORD_0", uvs}, {"JOINTS_0", joints}, {"WEIGHTS_0", weights}});
    const Json primitive = Json::Object({{"attributes", attributes}, {"indices", triangles}, {"material", 0}});
    model.json.Set("meshes", Json::Array({Json::Object({{"name", "Skin"}, {"primitives", Json::Array({primitive})}})}));
    // Joint 0 is node 1 and joint 1 is node 2. The order must match that of the binding matrices.
    model.json.Set("skins", Json::Array({Json::Object({{"joints", Json::Array({1, 2})}, {"inverseBindMatrices", binding}})}));
    model.json.Set("nodes", Json::Array({Json::Object({{"name", "Strip"}, {"mesh", 0}, {"skin", 0}}),
                                         Json::Object({{"name", "Lower:Bone"}, {"children", Json::Array({2})}}),
                                         Json::Object({{"name", "Upper"}, {"translation", Json::Array({0, 1, 0})}})}));
    model.json.Set("scenes", Json::Array({Json::Object({{"nodes", Json::Array({0, 1})}})}));
    // The red is linear light: 0.2140411 becomes 0.5 in sRGB, which the first test expects.
    const Json base = Json::Object({{"baseColorFactor", Json::Array({0.2140411, 1, 0, 1})}, {"baseColorTexture", Json::Object({{"index", 0}})},
                                    {"metallicFactor", 0}, {"roughnessFactor", 0.25}});
    model.json.Set("materials", Json::Array({Json::Object({{"name", "Paint"}, {"pbrMetallicRoughness", base}, {"doubleSided", true}})}));
    model.json.Set("images", Json::Array({Json::Object({{"bufferView", image}, {"mimeType", "image/png"}})}));
    model.json.Set("textures", Json::Array({Json::Object({{"source", 0}})}));
    const Json channel = Json::Object({{"sampler", 0}, {"target", Json::Object({{"node", 2}, {"path", "rotation"}})}});
    const Json sampler = Json::Object({{"input", times}, {"output", turns}});
    model.json.Set("animations", Json::Array({Json::Object({{"name", "Bend"}, {"channels", Json::Array({channel})}, {"samplers", Json::Array({sampler})}})}));
    return model.File();
}

TEST(Models, StandAndMoveInOurSpace) {
    Stage stage;
    stage.AddResource("Models/strip.glb", Strip());
    SceneObject* strip = stage.Load(R"(<object use="Models/strip"><Animation playAutomatically="true"/></object>)");
    ASSERT_TRUE(strip);
    EXPECT_EQ(strip->Name(), "strip");
    auto* renderer = strip->GetBelow<BonedMeshRenderer>();
    ASSERT_TRUE(renderer);
    // The file's x is negated on reading: corner 1 goes from (1, 0, 0) to (-1, 0, 0).
    const Mesh& mesh = *renderer->mesh;
    // Who looks at the front, from where z is greater, sees x of the file's space grow to the right. So it does here.
    EXPECT_EQ(mesh.Positions()[1], Vec3(-1, 0, 0));
    // Mirroring x alone would turn the triangles round: (0, 0, 0), (-1, 0, 0), (0, 1, 0) has a
    // cross product with z = -1. The positive z shows that the order of corners was changed to
    // match.
    const auto& corners = mesh.Triangles();
    const Vec3 a = mesh.Positions()[corners[0]], b = mesh.Positions()[corners[1]], c = mesh.Positions()[corners[2]];
    EXPECT_GT(Cross(b - a, c - a).z, 0) << "its front looks along z";
    EXPECT_EQ(mesh.Normals()[0], kForward);
    // Two halves of 255 are 127.5 each; rounding both the same way would give 254 or 256. The
    // bytes must still add up to 255, or the corner would be scaled when the bones are blended.
    EXPECT_EQ(mesh.Bones()[2].weights[0] + mesh.Bones()[2].weights[1], 255);

    const Material& paint = *renderer->SharedMaterial();
    EXPECT_NEAR(paint.GetColor().r, 0.5f, 1e-3) << "the file's colours are amounts of light";
    // Smoothness is one minus roughness: 1 - 0.25.
    EXPECT_EQ(paint.GetNumber("_Smoothness"), 0.75f);
    // The file counts v from the top, the mesh from the bottom, so corner 4 with (0, 0) comes out
    // as (0, 1). The pixel checked next shows that the picture itself keeps its upper left corner.
    EXPECT_EQ(mesh.Uvs()[4], Vec2(0, 1));
    EXPECT_EQ(paint.GetTexture()->Pixels().At(0, 1)[0], 200);

    // The colon of "Lower:Bone" comes out as an underscore. In an asset path a colon parts the
    // file from the name inside it, as in "Models/strip:Skin".
    SceneObject* upper = strip->Child("Lower_Bone")->Child("Upper");
    EXPECT_EQ(renderer->bones[1].Get(), upper->transform);
    // Half of the one-second clip gives half of the 90 degrees.
    stage.Run(0.5f);
    EXPECT_NEAR(AngleBetween(upper->transform->Up(), kUp), 45, 2);
    EXPECT_GT(upper->transform->Up().x, 0) << "towards -x in the file's space";
    // The bind pose takes the corner (0, 2, 0) to (0, 1, 0) as seen from the upper bone. Turned by
    // 45 degrees towards +x, that has x = sin 45°, about 0.707.
    const Vec3 tip = TransformPoint(upper->transform->Matrix() * mesh.BindPoses()[1], Vec3(0, 2, 0));
    EXPECT_NEAR(tip.x, 0.70f, 0.05f);
}

TEST(Models, LendTheirParts) {
    Stage stage;
    stage.AddResource("Models/strip.glb", Strip());
    auto* renderer = stage.Load<MeshRenderer>(R"(<object><MeshRenderer mesh="Models/strip:Skin" material="Models/strip:Paint"/></object>)");
    ASSERT_TRUE(renderer->mesh);
    EXPECT_EQ(renderer->mesh->Positions().size(), 6u);
    EXPECT_TRUE(renderer->SharedMaterial());
    const auto bend = FindAsset<AnimationClip>("Models/strip:Bend");
    ASSERT_TRUE(bend);
    EXPECT_EQ(bend->length, 1);
    EXPECT_EQ(bend->curves.size(), 1u) << "what stands still needs no curve";
    // A part is found by its type as well as its name: "Skin" exists but is a mesh. That and a
    // missing file both give an empty result.
    EXPECT_FALSE(FindAsset<AnimationClip>("Models/strip:Skin"));
    EXPECT_FALSE(FindAsset<AnimationClip>("Models/none:Bend"));
}

TEST(Models, ComeFromObjFilesWithWhatLiesBeside) {
    Stage stage;
    // One face of four corners must be split into two triangles, hence 4 positions but 6 indices
    // below.
    stage.AddResource("Models/sign/sign.obj", "mtllib sign.mtl\no Board\nv 0 0 0\nv 1 0 0\nv 1 1 0\nv 0 1 0\nvt 0 0\nvt 1 0\nvt 1 1\nvt 0 1\n"
                                              "usemtl Wood\nf 1/1 2/2 3/3 4/4\n");
    stage.AddResource("Models/sign/sign.mtl", "newmtl Wood\nKd 0.5 0.25 0\nd 0.5\nmap_Kd C:\\Users\\me\\wood.png\n");
    const Bytes png = EncodePng(Picture(1, 1));
    stage.AddResource("Models/sign/wood.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    auto* board = stage.Load<MeshRenderer>(R"(<object use="Models/sign/sign"/>)");
    ASSERT_TRUE(board);
    EXPECT_EQ(board->object->Name(), "Board");
    EXPECT_EQ(board->mesh->Positions().size(), 4u);
    EXPECT_EQ(board->mesh->Triangles().size(), 6u);
    const Material& wood = *board->SharedMaterial();
    // Kd gives the colour and d the alpha. Unlike the glTF factors, these numbers are taken as
    // they stand: 0.5 stays 0.5. An alpha below 1 makes the material blended.
    EXPECT_EQ(wood.GetColor(), (Color{0.5f, 0.25f, 0, 0.5f}));
    EXPECT_TRUE(wood.IsBlended());
    EXPECT_TRUE(wood.GetTexture()) << "by its mere name";

    // The material library is named by a path that climbs out of the model's folder. The triangle
    // must load all the same.
    stage.AddResource("Models/out.obj", "mtllib ../../secret.mtl\nv 0 0 0\nv 1 0 0\nv 1 1 0\nf 1 2 3\n");
    WriteText(stage.Folder() + "/secret.mtl", "newmtl Secret\n");
    EXPECT_TRUE(stage.Load<MeshRenderer>(R"(<object use="Models/out"/>)"));
}

TEST(Models, ABrokenFileGivesABoxAndOneMessage) {
    Stage stage;
    const std::string whole = Strip();
    const std::pair<std::string, std::string> files[] = {
        {"empty.glb", ""}, {"text.glb", "no model"}, {"half.glb", whole.substr(0, whole.size() / 2)}, {"begin.glb", whole.substr(0, 40)},
        {"lone.gltf", R"({"asset":{"version":"2.0"},"buffers":[{"uri":"../../../etc/passwd","byteLength":9}]})"},
        {"bad.fbx", "Kaydara FBX Binary  \0\x1a\0nonsense"}, {"none.obj", "v 0 0 0\n"}};
    for (const auto& [file, bytes] : files) {
        stage.AddResource(file, bytes);
        auto* renderer = stage.Load<MeshRenderer>(Concat("<object use=\"", file, "\"/>"));
        ASSERT_TRUE(renderer) << file;
        // A box with some extent has to stand in, so that the broken model can be seen in the
        // scene.
        EXPECT_FALSE(renderer->WorldBounds().Size() == Vec3(0));
        EXPECT_TRUE(stage.Logged(Concat("Model: ", file, " can't be read"))) << file;
        // Logged takes out the message it finds, and the empty text matches whatever is left. So
        // this holds when the message above was the single one.
        EXPECT_FALSE(stage.Logged("")) << stage.Log();
    }
    // A file that can't be opened gives an empty result, not a box, and its path is logged.
    EXPECT_FALSE(ReadModelFile("/nowhere/a.glb"));
    EXPECT_TRUE(stage.Logged("/nowhere/a.glb"));
}

TEST(Models, AbsurdOnesAreRefused) {
    Stage stage;
    const auto gltf = [](const std::string& nodes, const std::string& more = "") {
        return Concat(R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],"nodes":[)", nodes, "]", more, "}");
    };
    std::string chain;
    // Node 0 holds node 1, that holds node 2, and so on to node 99,999, the "{}" put at the end. A
    // reader that recursed without a limit could run out of stack.
    for (int i = 1; i < 100'000; ++i) chain += Concat("{\"children\":[", i, "]},");
    // The accessor claims 400,000,000 places of 12 bytes, 4.8 GB, over a buffer of 12 bytes. The
    // count has to be checked against the data before memory is taken for it.
    const std::string huge = R"(,"meshes":[{"primitives":[{"attributes":{"POSITION":0}}]}],"buffers":[{"byteLength":12}],
        "bufferViews":[{"buffer":0,"byteLength":12}],"accessors":[{"bufferView":0,"componentType":5126,"count":400000000,"type":"VEC3"}])";
    const std::pair<const char*, std::string> files[] = {{"circle.gltf", gltf(R"({"children":[1]},{"children":[0]})")},
                                                         {"deep.gltf", gltf(chain + "{}")},
                                                         {"huge.gltf", gltf(R"({"mesh":0})", huge)}};
    for (const auto& [name, text] : files) {
        const auto model = ReadModel({name, name, text});
        EXPECT_EQ(model->nodes[0].name, "Placeholder") << name;
        EXPECT_TRUE(stage.Logged(Concat("Model: ", name, " can't be read"))) << name;
    }
}

// Whatever is wrong in a file, reading it ends and crashes nothing.
TEST(Models, SurviveAnyDamage) {
    Stage stage;
    const std::string whole = Strip();
    for (size_t i = 0; i < 150; ++i) {
        std::string damaged = whole;
        // Flips one bit in every 997th byte. The first 12 bytes, the GLB header, stay whole so
        // that the damage reaches the code behind it. Each round starts 7 bytes later and takes
        // the next bit: round 9 starts at byte 75 with bit 1.
        for (size_t at = 12 + i * 7; at < damaged.size(); at += 997) damaged[at] = char(damaged[at] ^ char(1 << (i % 8)));
        const auto model = ReadModel({"damaged", "damaged.glb", damaged});
        ASSERT_TRUE(model);
        // Building the objects is part of the test, since bad indices or sizes may come to light
        // only when the data is used.
        model->Make();
    }
    // Damage may log any number of messages; each call takes one out until none is left.
    while (stage.Logged("")) {}
}
