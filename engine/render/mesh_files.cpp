// Meshes that people write down:
//
//   <Mesh shape="sphere"/>                                          a simple one: see FindShape
//   <Mesh box="2 0.1 1" rounding="0.03"/>
//   <Mesh turned="0 1; 0.3 0.9; 0.5 0" sides="64"/>                 on a lathe: distance from the axis, height
//   <Mesh shell="0.3 0.5" cut="90"/>                                a hollow ball, open; any turned shape can be cut
//   <Mesh plate="0 1; 1 -1; -1 -1" depth="0.2" rounding="0.02"/>    cut out
//   <Mesh gear="24" radius="0.5" depth="0.1"/>
//   <Mesh tube="0 0 0; 0 1 0; 1 1 0" radius="0.05" closed="true"/>
//   <Mesh><parts>...</parts></Mesh>                                 several of them in one, each with its own
//                                                                   position, rotation, scale, color and material slot
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/data/record_asset.h"
#include "engine/math/rotation.h"
#include "engine/render/shape_kit.h"
#include "engine/render/shapes.h"

// One element of the file, which can hold others in `parts`. A zero or empty field means that this
// kind of shape isn't asked for; ShapeOf goes by that, so the defaults of `box`, `shell`, `gear`
// and the lists must stay that way.
struct MeshPlan {
    std::string shape;
    Vec3 box{0};
    Vec2 shell{0};
    std::vector<Vec2> turned, plate;
    std::vector<Vec3> tube;
    int gear = 0, sides = 48;
    float radius = 0.5f, depth = 0.1f, rounding = 0, tooth = 0, cut = 0;
    bool closed = false, smooth = false;  // smooth: the outline is bent softly at its points
    Vec3 position{0}, rotation{0}, scale{1};
    Color color;
    int slot = 0;
    std::vector<MeshPlan> parts;
};
REGISTER_CLASS_AS(MeshPlan, "Mesh", FIELD(shape), FIELD(box), FIELD(shell), FIELD(cut), FIELD(turned), FIELD(plate), FIELD(tube), FIELD(gear), FIELD(sides),
                  FIELD(radius), FIELD(depth), FIELD(rounding), FIELD(tooth), FIELD(closed), FIELD(smooth), FIELD(position),
                  FIELD(rotation), FIELD(scale), FIELD(color), FIELD(slot), FIELD(parts));

using Complain = std::function<void(const std::string&)>;

// SmoothPath works in space, so the flat points get a z of 0 on the way in and lose it again on
// the way out.
static std::vector<Vec2> Outline(const std::vector<Vec2>& points, const MeshPlan& plan) {
    if (!plan.smooth) return points;
    std::vector<Vec3> places;
    for (Vec2 point : points) places.emplace_back(point, 0);
    std::vector<Vec2> outline;
    for (Vec3 place : SmoothPath(places, plan.closed, 8)) outline.emplace_back(place);
    return outline;
}

// The first kind that is filled in wins, in the order of these lines: a plan with both a box and a
// gear becomes a box. A shape's name is looked at last.
static std::shared_ptr<Mesh> ShapeOf(const MeshPlan& plan, const Complain& complain) {
    if (plan.box != Vec3(0)) return MakeBox(plan.box, plan.rounding);
    if (!plan.turned.empty()) return MakeTurned(Outline(plan.turned, plan), plan.sides, plan.cut);
    if (plan.shell.y > 0) return MakeShell(plan.shell.x, plan.shell.y, plan.sides, plan.cut);
    if (!plan.plate.empty()) return MakePlate(Outline(plan.plate, plan), plan.depth, plan.rounding);
    if (!plan.tube.empty()) return MakeTube(plan.tube, plan.radius, plan.closed);
    if (plan.gear > 0) {
        // Without a given tooth, its size follows from radius and count: 24 teeth at radius 0.5
        // get 0.5 * 4 / 24, about 0.083.
        const float tooth = plan.tooth > 0 ? plan.tooth : plan.radius * 4 / float(plan.gear);
        return MakePlate(GearOutline(plan.gear, plan.radius, tooth), plan.depth, plan.rounding);
    }
    const auto shape = FindShape(plan.shape);
    // An element that only holds parts needs no shape of its own, so it is silent. A name that
    // isn't found is reported even if there are parts.
    if (!shape && (plan.parts.empty() || !plan.shape.empty())) complain(Concat("there is no shape \"", plan.shape, "\""));
    // A copy, because the loader writes the file's name into the mesh it gets, and that must not
    // reach the shape that others find.
    return shape ? shape->Copy() : nullptr;
}

// Adds the plan's own shape and then goes down into its parts. Place is handed down, color and
// slot are not: each part uses its own.
static void AddParts(Mesh& mesh, const MeshPlan& plan, const Mat4& around, const Complain& complain) {
    // Read from the right: scale, then turn, then move, then whatever the elements around it do.
    // Inside an element of scale 2, a part at 1 0 0 ends up 2 away from that element's place.
    const Mat4 place = around * glm::translate(Mat4(1), plan.position) * glm::mat4_cast(FromEuler(plan.rotation)) *
                       glm::scale(Mat4(1), plan.scale);
    // A slot out of range is moved to the nearest end: -1 becomes 0 and 40 becomes 31.
    if (const auto shape = ShapeOf(plan, complain)) AppendMesh(mesh, *shape, place, plan.color, std::clamp(plan.slot, 0, 31));
    for (const MeshPlan& part : plan.parts) AddParts(mesh, part, place, complain);
}

REGISTER_ASSET(Mesh, ".xml", [](ResourceFile file) -> std::shared_ptr<Mesh> {
    MeshPlan plan;
    std::shared_ptr<Mesh> mesh;
    // Taken before the file is moved away in the next call.
    const std::string name = file.name;
    ReadRecordFile(std::move(file), ClassOf<MeshPlan>(), &plan, [&](const Complain& complain) {
        // A shape with nothing to place, paint or put in a slot is used as it is made, without
        // being appended to an empty mesh.
        const bool isPlain = plan.parts.empty() && plan.position == Vec3(0) && plan.rotation == Vec3(0) && plan.scale == Vec3(1) &&
                             plan.color == Color{} && plan.slot == 0;
        if (isPlain) {
            mesh = ShapeOf(plan, complain);
        } else {
            mesh = std::make_shared<Mesh>();
            AddParts(*mesh, plan, Mat4(1), complain);
            // Once at the end, when the shapes of all parts are in.
            mesh->ComputeTangents();
        }
        if (mesh) mesh->name = name;
    });
    return mesh;
});
