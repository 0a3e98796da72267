/*
 * Turns a model by dragging and narrows the camera's view by wheel or by two fingers. Heading and
 * tilt are kept as two angles and the rotation is built anew from them, so that many small drags
 * don't add up to a sideways lean. The starting angles and the widest view are taken from the
 * scene in OnStart.
 */
#include "editions/first_run/model_in_hand.h"

#include "engine/platform/input.h"
#include "engine/ui/rect_transform.h"

REGISTER_COMPONENT(ModelInHand, FIELD(model), FIELD(camera));

static constexpr float kSteepest = 70;    // degrees: north stays above
static constexpr float kNarrowest = 0.4f;  // share of the first view

void ModelInHand::OnStart() {
    if (model) heading_ = model->LocalEuler().y;
    if (model) tilt_ = model->LocalEuler().x;
    if (camera) widestView_ = camera->fieldOfView;
}

void ModelInHand::OnDrag(PointerEvent& event) {
    if (!model || HasTwoFingers()) return;
    // A drag over the picture's whole height is 180 degrees: 150 on a picture 300 high turns by
    // 90. The lower bound of 1 avoids dividing by zero before the picture has a size.
    const Vec2 degrees = event.movement * (180 / std::max(transform->As<RectTransform>()->WorldRect().Size().y, 1.0f));
    heading_ -= degrees.x;
    tilt_ = Clamp(tilt_ - degrees.y, -kSteepest, kSteepest);
    // The heading is applied first, about the model's own axis, and the tilt after it; the other
    // way round the poles would swing sideways.
    model->SetLocalRotation(AboutAxis(kRight, tilt_) * AboutAxis(kUp, heading_));
}

void ModelInHand::OnScroll(PointerEvent& event) { ComeCloser(std::pow(1.1f, event.wheel.y)); }

void ModelInHand::OnUpdate() {
    if (!HasTwoFingers()) return;
    const Touch &one = Input().touches[0], &other = Input().touches[1];
    const float now = glm::distance(one.position, other.position);
    const float before = glm::distance(one.position - one.movement, other.position - other.movement);
    // Fingers that go from 100 to 120 apart give a factor of 1.2. Distances of 1 or less are
    // skipped, as the quotient would leap or have no value.
    if (now > 1 && before > 1) ComeCloser(now / before);
}

bool ModelInHand::HasTwoFingers() const {
    const auto& touches = Input().touches;
    const Rect picture = transform->As<RectTransform>()->WorldRect();
    // Where the touches began is what counts, so fingers may leave the picture during the gesture.
    return touches.size() == 2 && picture.Contains(touches[0].start) && picture.Contains(touches[1].start);
}

void ModelInHand::ComeCloser(float factor) {
    // A factor above 1 narrows the view. With a first view of 60 degrees it stays between 24 and
    // 60.
    if (camera) camera->fieldOfView = Clamp(camera->fieldOfView / factor, widestView_ * kNarrowest, widestView_);
}
