/*
 * Moves objects between two places and blends a mesh between neighbouring shapes, by the share
 * that GetDeviation() gives for the mark in force. TransformControl can first replace the ends of
 * its marks by markers, so that later moves of the original objects don't matter. MeshMorpher
 * writes into its own copy of the first mesh; Calculate goes through SetMorph, which picks the
 * pair of meshes, and SetComplexMorph, which blends them.
 */
#include "scene_lessons/framework/timeline/shape_tweens.h"

#include <algorithm>

REGISTER_RECORD(TransformMark, BASE(TweenMark), FIELD(startTransform), FIELD(endTransform), OPEN_TO_CONTENT);
REGISTER_RECORD(AnimateCenterMark, BASE(TweenMark), FIELD(startPos), FIELD(endPos), OPEN_TO_CONTENT);
REGISTER_RECORD(MeshMorpherMark, BASE(TweenMark), FIELD(startMesh), FIELD(endMesh), OPEN_TO_CONTENT);

REGISTER_COMPONENT(TransformControl, BASE(Tween), FIELD(marks), FIELD(position), FIELD(rotation), FIELD(scale), FIELD(fixPoints),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(CenterAnimationControl, BASE(Tween), FIELD(marks), OPEN_TO_CONTENT);
REGISTER_COMPONENT(MeshMorpher, BASE(Tween), FIELD(marks), FIELD(m_Meshes), METHOD(SetMorph), OPEN_TO_CONTENT);

// ---- places ----

void TransformControl::OnStart() {
    TweenOf::OnStart();
    if (!fixPoints) return;
    for (TransformMark& mark : marks) {
        if (mark.startTransform) mark.startTransform = MakeMarker(*mark.startTransform, "_1");
        if (mark.endTransform) mark.endTransform = MakeMarker(*mark.endTransform, "_2");
    }
}

// The marker hangs under the parent of the end, so the copied local scale keeps its meaning there.
// The end itself may then move or be destroyed.
Transform* TransformControl::MakeMarker(const Transform& end, const char* number) const {
    Transform* marker = SceneObject::Create("TransformControlMarker_" + object->Name() + number, end.object->Parent())->transform;
    marker->SetPosition(end.Position());
    marker->SetEuler(end.Euler());
    marker->SetLocalScale(end.LocalScale());
    return marker;
}

void TransformControl::Calculate() {
    const Transform *start = Now().startTransform, *end = Now().endTransform;
    if (!start || !end) return;
    const float share = GetDeviation();
    if (position) transform->SetPosition(Between(start->Position(), end->Position(), share));
    // Angles are blended number by number, not by the shorter way round: ends of 350 and 10 give
    // 180 half-way.
    if (rotation) transform->SetEuler(Between(start->Euler(), end->Euler(), share));
    if (scale) transform->SetLocalScale(Between(start->LocalScale(), end->LocalScale(), share));
}

void CenterAnimationControl::Calculate() {
    const float share = GetDeviation();
    // The share lies from 0 to 1, so the initial -1 makes sure that the first one is logged.
    if (share != logged) LogInfo(share);
    logged = share;
    transform->SetPosition(Between(Now().startPos, Now().endPos, share));
}

// ---- forms ----

void MeshMorpher::OnCreate() {
    // The meshes have to be in place before this runs. If one is missing or there are fewer than
    // two, m_Mesh stays null and later morphs do nothing.
    const auto missing = std::ranges::find(m_Meshes, nullptr);
    if (missing != m_Meshes.end()) {
        return LogInfo("MeshMorpher mesh  ", int(missing - m_Meshes.begin()), " has not been setup correctly");
    }
    if (m_Meshes.size() < 2) return LogInfo("The mesh morpher needs at least 2 source meshes");
    m_Mesh = m_Meshes[0]->Copy();
    if (auto* renderer = Get<MeshRenderer>()) renderer->mesh = m_Mesh;
}

void MeshMorpher::Calculate() {
    const float morph = Between(Now().startMesh, Now().endMesh, GetDeviation());
    if (morph != shown) SetMorph(morph);
    shown = morph;
}

void MeshMorpher::SetMorph(float t) {
    if (!m_Mesh || !IsFinite(t)) return;
    // The last mesh that still has a successor. With 3 meshes, 1.5 gives index 1 and share 0.5,
    // and 2 gives index 1 and share 1. For 9 the share is 8, which Blend limits to 1, so the last
    // mesh is shown.
    const float last = float(m_Meshes.size()) - 2;
    const int index = int(Clamp(t, 0, last));
    SetComplexMorph(index, index + 1, t - float(index));
}

void MeshMorpher::SetComplexMorph(int srcIndex, int dstIndex, float t) {
    const auto isMesh = [&](int index) { return index >= 0 && index < int(m_Meshes.size()); };
    if (!m_Mesh || !isMesh(srcIndex) || !isMesh(dstIndex)) return;
    const auto &from = m_Meshes[size_t(srcIndex)]->Positions(), &to = m_Meshes[size_t(dstIndex)]->Positions();
    std::vector<Vec3> vertices(m_Mesh->Positions().size(), Vec3(0));
    // Stops at the shortest of the three lists; vertices beyond it stay at zero.
    for (size_t i = 0; i < std::min({vertices.size(), from.size(), to.size()}); ++i) vertices[i] = Blend(from[i], to[i], t);
    m_Mesh->SetPositions(std::move(vertices));
}
