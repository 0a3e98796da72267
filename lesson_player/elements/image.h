#pragma once
#include "engine/ui/button.h"
#include "lesson_player/core/content_element.h"

// A picture of the lesson's package. Pressed, it opens in full size.
class QelMCImage : public QelModularContent {
public:
    static constexpr int minImgHeight = 100, maxImgHeight = 600, defaultImgHeight = 450;
    static constexpr float minImgHeightInPerc = 0.1f, maxImgHeightInPerc = 0.8f, defaultImgHeightInPerc = 0.3f;

    Ref<Image> image;
    Ref<AspectFitter> arf;
    std::vector<Ref<Image>> borderImages;                    // what has the frame's corners
    float roundImgForBorders = 12, squareImgForBorders = 0;  // their radius
    Ref<Button> popupButton;
    int sizeH = 0;
    bool hasRoundBorder = true;

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void SetParent(RectTransform* parent, bool zeroOffset) override;
    void ScreenChanged() override;
    void OnEnable() override {
        if (HasStarted()) OnStart();
    }
    void OnStart() override;
    void Popup(bool inside, float minZoomOverride, float maxZoomOverride);

private:
    void FitPicture();
    void SetHeight();
    void SetWidthInRow();
    void SetUpPopup();
    Routine Load();
    void ShowPicture(std::shared_ptr<Sprite> sprite);

    std::string path_;  // until it is decoded, when it is first seen
    float ratio_ = 1;   // width / height
    bool isCropped_ = false;
};
