/*
 * These components set their object half-way between two transforms in each frame, and leave it
 * alone while either is missing.
 */
#include "scene_lessons/kit/motion/midpoints.h"

REGISTER_COMPONENT(StayInMiddle, FIELD(t1), FIELD(t2), OPEN_TO_CONTENT);
REGISTER_COMPONENT(Exp_MiddleFollow, FIELD(transformA), FIELD(transformB), METHOD(Atualizar), OPEN_TO_CONTENT);
REGISTER_COMPONENT(StreachBetween, FIELD(startPoint), FIELD(endPoint), FIELD(prop), FIELD(up), OPEN_TO_CONTENT);

void StayInMiddle::OnUpdate() {
    if (t1 && t2) transform->SetPosition(CreateMiddlePoint(t1->Position(), t2->Position()));
}

void Exp_MiddleFollow::Atualizar() {
    if (transformA && transformB) transform->SetPosition(Blend(transformA->Position(), transformB->Position(), 0.5f));
}

void StreachBetween::OnStart() {
    if (!startPoint || !endPoint) Destroy();
}

void StreachBetween::OnUpdate() {
    if (!startPoint || !endPoint) return;
    const Vec3 start = startPoint->Position(), end = endPoint->Position();
    transform->SetPosition(Blend(start, end, 0.5f));
    // Vec2 drops z: ends at (0, 0, 0) and (3, 4, 9) are 5 apart here, so all three axes get 5
    // times prop.
    transform->SetLocalScale(Vec3(prop * Distance(Vec2(start), Vec2(end))));
    transform->LookAt(end, up);
}
