#pragma once
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

// Shows a picture over the whole screen, to be zoomed with two fingers, the wheel or a slider. Its scroll view moves it.
class QelMCImageViewerHandler : public Component {
public:
    float minScale = 1, maxScale = 4, currScale = 1;
    bool updatingZoom = false;
    float wheelSensibility = 0.1f, pinchSensibility = 0.1f;
    bool crop = false;  // the picture starts by covering the screen
    Ref<Image> myImage;
    Ref<AspectFitter> myAspecRatio;
    Ref<ScrollView> myScrollRect;
    std::shared_ptr<Sprite> mySprite;
    Ref<Slider> myZoomSlider;

    void ZoomSliderChanged(float value);
    void UpdateZoom();
    void ClosePopup() { object->Destroy(); }

    void OnStart() override;
    void OnUpdate() override;

private:
    float FittingMinimum(float ratio) const;
    void ScalePicture();
    void ZoomTo(float scale);
};
