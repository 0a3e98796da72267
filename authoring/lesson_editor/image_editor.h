#pragma once
#include "authoring/lesson_editor/content_editor.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/slider.h"

// Edits a picture: which one of the lesson's bank it is, how high, and how it is framed and opened.
class QelMCImageEditor : public BasicModularContentEditor {
public:
    Ref<Image> image;
    Ref<AspectFitter> arf;
    Ref<TextGraphic> nameLabel;
    Ref<Button> editButton;
    Ref<Slider> minMaxSizeSlider;  // 0 to 1
    Ref<Button> fitInsideBtn, fitEnvelopBtn;
    Ref<Button> roundBorderBtn, squareBorderBtn;
    std::vector<Ref<Image>> borderImages;
    float roundImgForBorders = 12, squareImgForBorders = 0;  // their radius
    Ref<Button> nonePopupBtn, insidePopupBtn, cropPopupBtn;
    Ref<Button> actualPopupImgBtn;
    Ref<LayoutElement> layout;  // of the picture

    float sizeInPerc = 0.3f;  // share of the screen's height
    bool fittingInside = true, hasRoundBorder = true;
    std::string currPopupStyle;  // "none", "crop" or "inside"; "" as the lesson does by itself

    static std::string GetImageFileName(const std::string& path);  // as lessons write it

    void Initialize(const TagProperties& properties) override;
    void Show() override { ApplySize(); }
    std::string GetTextRepresentation() override;

    void GetImageFromSource();
    void SetFittingStyle(bool fitInside);
    void SetBorderStyle(bool isRound);
    void SetPopupStyle(const std::string& style);
    void SetSizeToMinMaxPerc(float perc);
    void UserClickedSwapButton();
    void ImagePathSelectedFromBank(const std::string& imgPath);
    void Popup();

private:
    void ReadSize();
    void ApplySize();
    void ShowTools();
    void ShowPicture(const std::string& path);
    void Altered();
};
