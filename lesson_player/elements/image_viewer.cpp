/*
 * Lets a picture be zoomed by slider, wheel or pinch between minScale and maxScale. Wheel and
 * pinch pass through ZoomTo, which clamps the scale and moves the slider along; the slider sets
 * the scale itself. Both ways end in ScalePicture. mySprite, crop and the limits must be set
 * before OnStart, which takes them up once.
 */
#include "lesson_player/elements/image_viewer.h"

#include <algorithm>

#include "engine/platform/input.h"

REGISTER_COMPONENT(QelMCImageViewerHandler, FIELD(minScale), FIELD(maxScale), FIELD(wheelSensibility), FIELD(pinchSensibility), FIELD(crop),
                   FIELD(myImage), FIELD(myAspecRatio), FIELD(myScrollRect), FIELD(mySprite), FIELD(myZoomSlider), METHOD(ClosePopup));

void QelMCImageViewerHandler::OnStart() {
    if (!myImage || !myScrollRect || !myZoomSlider) {
        LogError("QelMCImageViewerHandler: the template lacks its picture, scroll view or slider.");
        return SetEnabled(false);
    }
    const Vec2 size = mySprite ? mySprite->Size() : Vec2(1);
    const float ratio = size.x / std::max(size.y, 1.0f);
    myImage->SetSprite(mySprite);
    if (myAspecRatio) {
        myAspecRatio->SetRatio(ratio);
        myAspecRatio->SetMode(crop ? AspectMode::EnvelopeParent : AspectMode::FitInParent);
    }
    // The minimum can only be lowered here, so that a covering picture can be shrunk towards
    // fitting as a whole.
    minScale = std::min(minScale, FittingMinimum(ratio));
    currScale = myImage->transform->LocalScale().x;
    myZoomSlider->onChange.Add(this, [this](float value) {
        if (!updatingZoom) ZoomSliderChanged(value);
    });
    UpdateZoom();
    SetFocus(myZoomSlider->object);
}

// The scale at which a covering picture fits the view as a whole.
float QelMCImageViewerHandler::FittingMinimum(float ratio) const {
    const Vec2 view = static_cast<RectTransform*>(myScrollRect->transform)->Size();
    if (!crop || view.y <= 0 || view.x <= 0 || ratio <= 0) return 1;
    // A view of 1000 by 500 and a square picture give 2. Covering makes the picture 1000 by 1000,
    // so it fits at the inverse, 0.5; min picks the value that is no more than 1.
    const float share = view.x / (view.y * ratio);
    return Clamp(std::min(share, 1 / share), 0.2f, 1.0f);
}

void QelMCImageViewerHandler::UpdateZoom() {
    // While the flag is set, the slider's listener ignores changes, so the value set below isn't
    // turned back into a scale.
    updatingZoom = true;
    ScalePicture();
    myZoomSlider->SetValue(maxScale > minScale ? (currScale - minScale) / (maxScale - minScale) : 0);
    updatingZoom = false;
}

void QelMCImageViewerHandler::ZoomSliderChanged(float value) {
    currScale = minScale + (maxScale - minScale) * value;
    ScalePicture();
}

// What is in the middle of the view stays there.
void QelMCImageViewerHandler::ScalePicture() {
    auto* picture = static_cast<RectTransform*>(myImage->transform);
    const float former = picture->LocalScale().x;
    if (former == currScale || former <= 0) return;
    picture->SetLocalScale(Vec3(currScale, currScale, 1));
    // The offset grows with the scale: 100 units off at scale 1 become 200 at scale 2.
    picture->SetAnchoredPosition(picture->AnchoredPosition() * (currScale / former));
}

void QelMCImageViewerHandler::ZoomTo(float scale) {
    currScale = Clamp(scale, minScale, maxScale);
    UpdateZoom();
}

void QelMCImageViewerHandler::OnUpdate() {
    const InputSnapshot& input = Input();
    if (input.keyboard.Pressed(Key::Escape)) return ClosePopup();
    const bool isPinching = input.touches.size() == 2;
    if (myScrollRect->IsEnabled() == isPinching) myScrollRect->SetEnabled(!isPinching);  // two fingers would both drag
    if (isPinching) {
        const Touch &a = input.touches[0], &b = input.touches[1];
        const float apart = Length(a.start - b.start);
        const float before = Length((a.start - a.movement) - (b.start - b.movement));
        return ZoomTo(currScale + (apart - before) * pinchSensibility * TheClock().realFrameTime);
    }
    if (!input.touches.empty() || !input.mouse.present) return;
    // A fast wheel counts as one step a frame.
    const float wheel = Clamp(input.mouse.wheel.y, -1.0f, 1.0f);
    if (wheel != 0) ZoomTo(currScale + wheel * wheelSensibility);
}
