/*
 * Draws solid items a second time with a projector's material where they reach into its volume.
 * Enabled projectors stand in one shared list, in the order they were enabled. DescribeProjectors
 * adds what their pictures depend on to a stamp, and DrawProjections picks the items for each
 * projector and draws them over the finished ones.
 */
#include "engine/render/projector.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/material.h"

REGISTER_COMPONENT(Projector, FIELD(material), FIELD(fieldOfView), FIELD(aspect), FIELD(orthographic), FIELD(orthographicSize),
                   FIELD(nearPlane), FIELD(farPlane), FIELD(layers), OPEN_TO_CONTENT);

// Made at first use and never destroyed, so that it still exists for a projector that is disabled
// while the program ends.
static std::vector<Projector*>& Running() {
    static auto& running = *new std::vector<Projector*>;
    return running;
}

void Projector::OnEnable() { Running().push_back(this); }
void Projector::OnDisable() { std::erase(Running(), this); }

Mat4 Projector::ToPicture() const {
    const Mat4 turn = glm::mat4_cast(glm::inverse(transform->Rotation()));
    // The matrices below look along negative z, while the projector throws along its positive z;
    // the scale turns that axis round.
    const Mat4 view = glm::scale(Mat4(1), Vec3(1, 1, -1)) * turn * glm::translate(Mat4(1), -transform->Position());
    // These limits keep the matrix finite when planes coincide or the aspect is 0.
    const float near = std::max(nearPlane, 0.001f), far = std::max(farPlane, near + 0.001f), wide = std::max(aspect, 0.01f);
    const float half = std::max(orthographicSize, 1e-4f);
    return (orthographic ? glm::orthoRH_NO(-half * wide, half * wide, -half, half, near, far)
                         : glm::perspectiveRH_NO(std::clamp(fieldOfView, 1.f, 179.f) / kDegrees, wide, near, far)) * view;
}

void DescribeProjectors(DrawingStamp& stamp) {
    for (const Projector* projector : Running()) {
        stamp.Add(projector->ToPicture());
        stamp.Add(projector->layers);
        if (projector->material) projector->material->Describe(stamp);
    }
}

// The rows give the six sides of the volume. A box is out when even its nearest corner lies behind
// one side: centre distance -2 and reach 1 make -1. Some boxes near an edge pass although they
// miss the volume, which costs a needless drawing but leaves no gap.
static bool IsBefore(const Mat4& toPicture, const DrawItem& item) {
    const Mat4 rows = glm::transpose(toPicture);
    for (Vec4 side : {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]}) {
        if (glm::dot(Vec3(side), item.center) + side.w + glm::dot(glm::abs(Vec3(side)), item.half) < 0) return false;
    }
    return true;
}

void DrawProjections(ItemDrawing& drawing, std::span<const uint32_t> seen) {
    for (const Projector* projector : Running()) {
        const Material* material = projector->material.get();
        Shader* shader = material && material->IsLoaded() ? material->GetShader().get() : nullptr;
        if (!shader) continue;
        const Mat4 toPicture = projector->ToPicture();
        std::vector<uint32_t> reached;
        for (uint32_t index : seen) {
            const DrawItem& item = drawing.list.items[index];
            if (IsSolid(item) && item.source < VertexSource::Line && projector->layers >> item.layer & 1 && IsBefore(toPicture, item)) reached.push_back(index);
        }
        glEnable(GL_POLYGON_OFFSET_FILL);
        // Pulls the second drawing slightly towards the viewer, so that it does not flicker
        // against the same triangles drawn before.
        glPolygonOffset(-1, -1);
        drawing.DrawPlain(reached, *shader, [&] {
            material->Use(0);
            SetDrawState(material->State());
            shader->Set(shader->Slot("toProjector"), toPicture);
        });
        glDisable(GL_POLYGON_OFFSET_FILL);
    }
}
