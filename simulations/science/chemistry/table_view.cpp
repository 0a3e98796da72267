/*
 * Fits the camera's picture to the shape of the screen and moves it along a table that is too
 * wide. OnLateUpdate arranges the picture when its shape or upper edge changes, then turns to
 * raised elements; Pan handles dragging. Movement goes through LookAt, which takes the camera rig
 * along only while it uses this view's eye.
 */
#include "simulations/science/chemistry/table_view.h"

#include <algorithm>
#include <cmath>

#include "scene_lessons/camera_input/pointer/screen_input.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/camera_input/rig/controls/interface_initializer.h"
#include "scene_lessons/camera_input/rig/default_target.h"
#include "simulations/science/chemistry/element_drag.h"
#include "simulations/science/chemistry/periodic_table.h"
#include "simulations/science/chemistry/periodic_token.h"

REGISTER_COMPONENT(TableView, FIELD(eye), FIELD(size), FIELD(phoneWidth), FIELD(uprightTop), FIELD(uprightMiddle), FIELD(length), FIELD(table),
                   OPEN_TO_CONTENT);

bool TableView::IsUpright() { return InterfaceInitializer::IsVertical(); }

void TableView::OnStart() {
    place = transform->Position();
    ScreenInput::Drag({this, &TableView::Pan});
}

void TableView::OnLateUpdate() {
    const Camera* camera = Camera::Main();
    if (!camera || !eye) return;
    const Vec2 wanted{IsUpright() ? -camera->Aspect() : camera->Aspect(), uprightTop};
    if (wanted != arrangedFor) Arrange(camera->Aspect());
    arrangedFor = wanted;
    if (table && goesAlong) FindRaised();
}

// Whatever stands out must be seen, or all would be dark.
void TableView::FindRaised() {
    const float here = transform->Position().x;
    const auto way = [&](const PeriodicToken& element) { return element.startPosition.x - here; };
    const PeriodicToken* nearest = nullptr;
    int sum = 0;
    for (const auto& element : table->tokens) {
        if (!element || !element->raised) continue;
        sum += element->atomicNumber * element->atomicNumber;
        if (!nearest || std::abs(way(*element)) < std::abs(way(*nearest))) nearest = element;
    }
    // A goal is set only when the raised elements change, so the learner can drag away from them.
    // Squares tell 1 and 4 (17) from 2 and 3 (13), whose plain sums are equal.
    if (std::exchange(raised, sum) != sum) {
        const float off = nearest ? way(*nearest) : 0, edge = seen / 2 - 1;  // no farther than needed
        // With 9.6 units seen, edge is 3.8: an element 6 to the right moves the view by 2.2 and
        // then stands one unit inside the picture.
        goal = std::abs(off) <= edge ? std::nullopt : std::optional(WithinReach(here + off - std::copysign(edge, off)));
    }
    if (!goal) return;
    const float step = FrameTime() * 25;
    LookAt(transform->Position() + Vec3(Clamp(*goal - here, -step, step), 0, 0));
    if (std::abs(*goal - here) <= step) goal.reset();
}

// The camera keeps its distance and sees more or less to the sides.
void TableView::Arrange(float aspect) {
    Camera* camera = Camera::Main();
    const float distance = Distance(eye->Position(), transform->Position());
    // The height that the field of view covers at this distance.
    const float most = 2 * distance * std::tan(camera->fieldOfView / kDegrees / 2);
    const bool hasRoom = !IsUpright() || most * aspect > length * 0.85f;
    if (table) goesAlong = !hasRoom;
    camera->narrowest = (!IsUpright() ? std::max(size.x, size.y * aspect) : hasRoom ? length : phoneWidth) / most;
    // Below the narrowest aspect the picture grows in height instead: with most 16, aspect 0.5 and
    // a phone width of 9.6, narrowest is 0.6, height 19.2 and seen 9.6.
    height = most * std::max(camera->narrowest / aspect, 1.f);
    // Must be read before seen changes, as it is the left edge of the former picture.
    const float left = transform->Position().x - seen / 2;  // stays where it is
    seen = height * aspect;
    if (!IsUpright()) return LookAt(place);
    // OnLateUpdate stores the new shape only after this call. On turning upright the wanted place
    // lies beyond the reach, so the view begins at the left end.
    const bool wasUpright = arrangedFor.x < 0;
    LookAt({WithinReach(wasUpright ? left + seen / 2 : uprightMiddle - length), uprightTop - height / 2, place.z});
}

float TableView::WithinReach(float x) const {
    // A length of 19 with 9.6 seen lets the middle move 4.7 either way; once all is seen it stays
    // in the middle.
    const float reach = std::max(length - seen, 0.f) / 2;
    return Clamp(x, uprightMiddle - reach, uprightMiddle + reach);
}

bool TableView::IsSeen() const {
    const MCam* rig = MCam::GetInstance();
    const SceneObject* target = rig ? rig->GetSelectedTargetObject() : nullptr;
    const auto* viewpoint = target ? target->Get<MCTGDefault>() : nullptr;
    return viewpoint && viewpoint->cameraPosition == eye;
}

void TableView::LookAt(Vec3 to) {
    const Vec3 way = to - transform->Position();
    transform->SetPosition(to);
    if (IsSeen()) MCam::GetInstance()->transform->Move(way);
}

void TableView::Pan() {
    if (!goesAlong || ElementDrag::held || !IsSeen() || MCam::GetInstance()->IsLocked()) return;
    const Camera* camera = Camera::Main();
    const float pixels = camera->PixelRect().Size().y;
    if (pixels <= 0) return;
    goal.reset();
    const Vec3 from = transform->Position();
    // Height over pixels gives scene units for a pixel; the minus lets the table follow the
    // finger.
    LookAt({WithinReach(from.x - ScreenInput::DeltaPos().x * height / pixels), from.y, from.z});
}
