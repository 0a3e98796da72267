#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "foundation/widgets/swipe_detector.h"

class QelColorPicker;
class UIColorPicker;

// The scene in which a person tries the widgets: opens those that need somebody who listens, and shows the answers.
class WidgetKit : public Component {
public:
    Ref<TextGraphic> dialogAnswer, itemAnswer, swipeAnswer;
    Ref<Image> colorAnswer, paletteAnswer;
    Ref<SwipperDetector> swipes;

    void AskQuestion();
    void ShowAlert();
    void ShowBlockingAlert();
    void ShowMessage();
    void ShowError();
    void ShowNotice();
    void OfferChoice();
    void PickFromFew();
    void PickFromMany();
    void PickColor();
    void ShowPalette();
    void OnStart() override;

private:
    void Tell(const Ref<TextGraphic>& where, const std::string& text);
    void PickItem(const std::vector<std::string>& items, const std::vector<std::string>& labels);

    int notices = 0;
    std::string chosenItem = "Earth";
    Ref<QelColorPicker> colorPicker;
    Ref<UIColorPicker> palette;
};
