/*
 * Draws items in the order given and merges runs of alike neighbours into one instanced call.
 * Places and tints of all items are uploaded first to one shared buffer, at the same positions as
 * in the index list, so a run needs only its start and length. Items with a mesh read them from
 * there; those that draw themselves get them as constant attributes. Full drawing follows the
 * items' materials, plain drawing keeps one shader and the state set by the caller.
 */
#include "engine/render/item_drawing.h"

#include <epoxy/gl.h>

#include "engine/platform/window.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

static constexpr GLuint kPlaceLocation = 8;  // three rows and the tint
static constexpr size_t kInstanceBytes = 4 * sizeof(Vec4);

static GLuint instances = 0;

// Places and tints of all seen items, in their order.
static void UploadInstances(const DrawList& list, std::span<const uint32_t> seen) {
    static int context = 0;
    static std::vector<Vec4> values;
    values.clear();
    for (uint32_t index : seen) {
        const DrawItem& item = list.items[index];
        values.insert(values.end(), {item.place[0], item.place[1], item.place[2], item.tint});
    }
    // The old buffer went with its context, so a new one is made without deleting anything.
    if (context != ContextNumber()) glGenBuffers(1, &instances);
    context = ContextNumber();
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(values.size() * sizeof(Vec4)), values.data(), GL_STREAM_DRAW);
}

// `first` is a position in the uploaded list, not an item's index. For first = 3, the third row (i
// = 2) starts at byte 3 * 64 + 2 * 16 = 224.
static void DrawCopies(const DrawItem& item, size_t first, size_t count) {
    GpuMesh& mesh = item.mesh->OnDevice();
    const auto [corner, corners] = item.mesh->PartRange(item.part);
    mesh.Bind();
    glBindBuffer(GL_ARRAY_BUFFER, instances);
    for (GLuint i = 0; i < 4; ++i) {
        glEnableVertexAttribArray(kPlaceLocation + i);
        // A divisor of 1 moves on once per copy instead of once per vertex.
        glVertexAttribDivisor(kPlaceLocation + i, 1);
        glVertexAttribPointer(kPlaceLocation + i, 4, GL_FLOAT, GL_FALSE, GLsizei(kInstanceBytes),
                              reinterpret_cast<const void*>(first * kInstanceBytes + i * sizeof(Vec4)));
    }
    mesh.Draw(corner, corners, count);
    // The mesh's vertex array remembers enabled attributes. Left on, they would make later draws
    // of this mesh read the instance buffer where constant values are meant.
    for (GLuint i = 0; i < 4; ++i) glDisableVertexAttribArray(kPlaceLocation + i);
}

static void DrawAlone(const DrawItem& item, Shader* shader, const Camera& camera) {
    // Constant values apply only while the attribute arrays are off in the vertex array used for
    // drawing.
    for (GLuint i = 0; i < 3; ++i) glVertexAttrib4fv(kPlaceLocation + i, &item.place[i].x);
    glVertexAttrib4fv(kPlaceLocation + 3, &item.tint.x);
    item.self->DrawSelf(item, shader, camera);
}

bool IsSolid(const DrawItem& item) { return item.material && item.material->State().depthWrite; }

// Place and tint may differ, as each copy has its own. Whatever is set once per call must be
// equal. Items without a mesh never join.
static bool GoTogether(const DrawItem& a, const DrawItem& b) {
    return a.mesh && a.mesh == b.mesh && a.part == b.part && a.material == b.material &&
           a.receivesShadow == b.receivesShadow;
}

static void SetAmbient(Shader& shader, const AmbientLight& ambient) {
    const int slot = shader.Slot("ambient");
    // A negative slot means there is nowhere to put the values, so the work is skipped.
    if (slot < 0) return;
    Vec4 values[9];
    for (size_t i = 0; i < 9; ++i) values[i] = Vec4(ambient.shares[i], 0);
    glUniform4fv(slot, 9, &values[0].x);
}

void ItemDrawing::Draw(std::span<const uint32_t> seen) {
    UploadInstances(list, seen);
    const Material* material = nullptr;
    Shader* shader = nullptr;
    VertexSource source = VertexSource::Mesh;
    for (size_t i = 0; i < seen.size();) {
        const DrawItem& item = list.items[seen[i]];
        if (item.material != material || item.source != source || !shader) {
            material = item.material;
            source = item.source;
            shader = material ? material->GetShader().get() : nullptr;
            if (shader) {
                shader->Use(source, material->Features() | features);
                material->Use(0);
                SetDrawState(material->State());
                SetAmbient(*shader, ambient);
                shader->Set(shader->Slot("shadowMap"), kShadowUnit);
                shader->Set(shader->Slot("shadowShift"), shadowShift);
            }
        }
        if (shader) shader->Set(shader->Slot("receivesShadow"), item.receivesShadow ? shadowStrength : 0.f);
        // With probes the light depends on the item's centre and is a value of the whole call, so
        // items are then drawn one by one.
        if (shader && probes) SetAmbient(*shader, probes->At(item.center));
        size_t count = 1;
        while (!probes && i + count < seen.size() && GoTogether(item, list.items[seen[i + count]])) ++count;
        if (item.mesh && shader) {
            DrawCopies(item, i, count);
        } else if (item.self) {
            // Of lines that lie on each other the later one covers, however coarse the depth is.
            if (source == VertexSource::Line) glEnable(GL_POLYGON_OFFSET_FILL), glPolygonOffset(0, float(-2 * ++lines));
            // The shader may be null here: an item that draws itself is called even without a
            // material.
            DrawAlone(item, shader, camera);
            glDisable(GL_POLYGON_OFFSET_FILL);
            if (!shader) material = nullptr;
        }
        i += count;
    }
}

void ItemDrawing::DrawPlain(std::span<const uint32_t> seen, Shader& shader, const std::function<void()>& prepare) {
    UploadInstances(list, seen);
    for (size_t i = 0; i < seen.size();) {
        const DrawItem& item = list.items[seen[i]];
        // Another vertex source means another Use of the shader, after which `prepare` has to set
        // its values again. The item before i is the last of the previous run, so comparing with
        // it is enough.
        if (i == 0 || item.source != list.items[seen[i - 1]].source) {
            shader.Use(item.source);
            if (prepare) prepare();
        }
        size_t count = 1;
        while (i + count < seen.size() && GoTogether(item, list.items[seen[i + count]])) ++count;
        if (item.mesh) DrawCopies(item, i, count);
        // Items that draw themselves are left out when they have no material.
        if (item.self && item.material) DrawAlone(item, &shader, camera);
        i += count;
    }
}
