/*
 * Measures finished shapes instead of comparing vertex lists: ExpectSolid sums the room a mesh
 * encloses and counts triangles turned against their normals. The first test runs it over the
 * named shapes and those made from numbers, with volumes worked out by hand. The second loads
 * meshes from XML resources on a Stage and looks at parts, bounds and colours.
 */
#include "engine/render/shape_kit.h"

#include <gtest/gtest.h>

#include "engine/data/problem.h"
#include "engine/math/rotation.h"
#include "engine/render/shapes.h"
#include "engine/testing/stage.h"

// Every triangle looks where its normals do, the mesh is closed, and it encloses about this much room.
static void ExpectSolid(const Mesh& mesh, float volume, const char* name) {
    const auto &places = mesh.Positions(), &normals = mesh.Normals();
    float found = 0;
    int against = 0;
    for (int part = 0; part < mesh.PartCount(); ++part) {
        const auto& corners = mesh.Triangles(part);
        for (size_t i = 0; i < corners.size(); i += 3) {
            const Vec3 a = places[corners[i]], b = places[corners[i + 1]], c = places[corners[i + 2]];
            const Vec3 face = Cross(b - a, c - a);
            // Each triangle forms a tetrahedron with the origin, its volume negative where the
            // face looks towards the origin. Over a closed surface the excess cancels and the
            // enclosed volume remains; a gap would make the sum depend on where the origin lies.
            found += Dot(a, face) / 6;
            // Triangles without area, as at the tip of a turned shape, have no direction to
            // compare.
            against += Length(face) > 1e-7f && Dot(face, normals[corners[i]] + normals[corners[i + 1]] + normals[corners[i + 2]]) < 0;
        }
    }
    EXPECT_EQ(against, 0) << name;
    EXPECT_NEAR(found, volume, volume * 0.03f) << name;
}

TEST(ShapeKit, ShapesAreClosedAndLookOutwards) {
    // Torus: 2 pi² R r² with R = 0.35 and r² = 0.0225. Capsule: a cylinder of pi/4 and two half
    // balls of pi/6 together.
    const std::pair<const char*, float> simple[] = {{"box", 1}, {"sphere", kPi / 6}, {"cylinder", kPi / 4}, {"cone", kPi / 12},
                                                    {"torus", 2 * kPi * kPi * 0.35f * 0.0225f}, {"capsule", kPi * 5 / 12}};
    for (const auto& [name, volume] : simple) ExpectSolid(*FindShape(name), volume, name);
    ExpectSolid(*MakeBox({2, 1, 3}, 0), 6, "box");
    ExpectSolid(*MakeBox({2, 1, 3}, 0.05f), 5.99f, "rounded box");
    ExpectSolid(*MakeTurned({{0, 1}, {0.5f, 1}, {0.5f, -1}, {0, -1}}, 64), kPi / 2, "turned");
    ExpectSolid(*MakeTurned({{0, 1}, {0.5f, 1}, {0.5f, -1}, {0, -1}}, 64, 60), kPi / 2 * 5 / 6, "cut");
    ExpectSolid(*MakeShell(0.6f, 1, 128, 90), kPi * (1 - 0.216f), "a hollow ball, open");
    ExpectSolid(*MakeShell(0, 1, 128, 0), kPi * 4 / 3, "a ball");
    ExpectSolid(*MakePlate({{0, 0}, {0, 2}, {1, 2}, {1, 1}, {2, 1}, {2, 0}}, 0.5f, 0), 1.5f, "plate");
    ExpectSolid(*MakePlate({{2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}, {0, 0}}, 0.5f, 0.01f), 1.49f, "the other way round");
    // What the teeth add beyond the radius, the gaps take away, so a plain disc is expected.
    ExpectSolid(*MakePlate(GearOutline(20, 0.5f, 0.1f), 0.2f, 0.01f), kPi * 0.25f * 0.2f, "gear");
    // The ends are expected to be half balls: together 4/3 pi r³ on top of the straight 4 pi r².
    ExpectSolid(*MakeTube({{0, 0, 0}, {0, 4, 0}}, 0.1f, false), kPi * (0.04f + 4 * 0.001f / 3), "tube");
    std::vector<Vec3> ring;
    for (int i = 0; i < 12; ++i) ring.push_back(AboutAxis(kUp, float(i) * 30) * kRight);
    ExpectSolid(*MakeTube(ring, 0.1f, true), 2 * kPi * kPi * 0.01f, "ring");
}

TEST(ShapeKit, MeshFilesJoinParts) {
    Stage stage;
    stage.AddResource("Kit/table.xml", R"(<Mesh>
      <parts>
        <part box="2 0.2 1" position="0 1 0"/>
        <part shape="cylinder" scale="0.2 1 0.2" position="0 0.4 0" color="#F00" slot="1"/>
        <part parts=""/>
      </parts>
    </Mesh>)");
    const auto table = FindAsset<Mesh>("Kit/table");
    ASSERT_TRUE(table);
    EXPECT_TRUE(stage.Logged("there is no shape \"\""));
    EXPECT_EQ(table->PartCount(), 2);
    // The box reaches 1 + 0.2/2 = 1.1; the cylinder, 1 high around 0.4, reaches down to -0.1.
    EXPECT_NEAR(table->GetBounds().max.y, 1.1f, 1e-4f);
    EXPECT_NEAR(table->GetBounds().min.y, -0.1f, 1e-4f);
    EXPECT_EQ(table->Colors()[table->Triangles(1)[0]], (Color{1, 0, 0}));

    stage.AddResource("Kit/wrong.xml", R"(<Mesh plate="0 0; 1 1"/>)");
    const auto wrong = FindAsset<Mesh>("Kit/wrong");
    // Two points enclose nothing; no mesh and an empty one both pass.
    EXPECT_TRUE(!wrong || wrong->Positions().empty());
}
