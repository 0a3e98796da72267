/*
 * Watches two points and sends "DistanceChanged" with their places, middle and distance to an
 * object, and on request to those below it. The other components are receivers: they turn the
 * distance into a scale, an opacity or the speed of movers, and do nothing between messages. They
 * are reached by the method's name, so it must stay the same in the message and in each receiver.
 */
#include "scene_lessons/kit/activities/distance_monitor.h"

#include "engine/render/renderer.h"

REGISTER_COMPONENT(DistanceMonitor, FIELD(pos1), FIELD(pos2), FIELD(broadcast), FIELD(sender), FIELD(force), OPEN_TO_CONTENT);
REGISTER_COMPONENT(FitScale, FIELD(sizeProp), FIELD(setPosition), FIELD(lockScaleX), FIELD(lockScaleY), FIELD(lockScaleZ),
                   METHOD(DistanceChanged), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SmashAlpha, FIELD(invert), FIELD(alphaProp), FIELD(alphaOffset), METHOD(DistanceChanged), OPEN_TO_CONTENT);
REGISTER_COMPONENT(SmashSpeed, FIELD(invert), FIELD(speedProp), FIELD(speedOffset), FIELD(movers), METHOD(DistanceChanged), OPEN_TO_CONTENT);

void DistanceMonitor::OnStart() {
    if (!sender) sender = object;
}

void DistanceMonitor::OnUpdate() { Check(std::exchange(force, false)); }

void DistanceMonitor::Check(bool always) {
    if (!pos1 || !pos2 || !sender) return;
    const Vec3 first = pos1->Position(), second = pos2->Position();
    // Compares with the places last told, not those of the last frame, so a slow drift adds up
    // until it is noticed.
    if (!always && Near(first, lastPos1) && Near(second, lastPos2)) return;
    lastPos1 = first;
    lastPos2 = second;
    const DoublePosition places{first, second, (first + second) * 0.5f, Distance(first, second)};
    broadcast ? sender->Broadcast("DistanceChanged", places) : sender->SendMessage("DistanceChanged", places);
}

void FitScale::DistanceChanged(const DistanceMonitor::DoublePosition& dp) {
    if (setPosition) transform->SetPosition(dp.middle);
    SetSize(dp.distance);
}

void FitScale::SetSize(float size) {
    // Starts from the scale at creation, as the present one would grow with every message. A start
    // of 2, a distance of 3 and a sizeProp of 0.5 give 3.
    const Vec3 now = transform->LocalScale(), fitting = startSize * size * sizeProp;
    transform->SetLocalScale({lockScaleX ? now.x : fitting.x, lockScaleY ? now.y : fitting.y, lockScaleZ ? now.z : fitting.z});
}

// Points that meet count as very near, not as endlessly so.
float DistanceReaction::ValueOf(const DistanceMonitor::DoublePosition& dp) const {
    // Inverted, a distance of 4 gives 0.25, and anything below 0.001 stops at 1000.
    return invert ? 1 / std::max(dp.distance, 0.001f) : dp.distance;
}

void SmashAlpha::DistanceChanged(const DistanceMonitor::DoublePosition& dp) {
    auto* renderer = Get<Renderer>();
    Material* material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    Color color = material->GetColor();
    color.a = ValueOf(dp) * alphaProp + alphaOffset;
    material->SetColor(color);
}

void SmashSpeed::DistanceChanged(const DistanceMonitor::DoublePosition& dp) {
    for (const auto& mover : movers) {
        if (mover) mover->speed = speedOffset + ValueOf(dp) * speedProp;
    }
}
