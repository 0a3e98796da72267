#pragma once
#include <string>

#include "engine/ui/slider.h"
#include "scene_lessons/interface/object_menus/info_panel.h"
#include "simulations/science/geography/country_data_colour.h"

// Tells about a country: name, flag and figures. A slider marks all countries that reach a value in the chosen column.
// It stands in the info window of the MOInfoPanel beside it, or on the know-more page of the side panel.
class SpecificInformationShower : public Component {
public:
    std::string columnID;  // none, or "DEFAULT": the figures that each country has
    Ref<CountryDataColour> dataDriver;
    bool usesMOInfoPanel = true;
    Ref<MOInfoPanel> infoPanel;
    Ref<RectTransform> myCurrentInfo, myCurrentImg;
    Ref<Slider> infoSlider;            // in the side panel
    Ref<TextGraphic> infoSliderText;   // says what the slider stands for
    float currentValue = 0;            // the slider's, 0 to 1
    bool initialized = false;

    void CountryWasSelected(const std::string& countryID);  // "": none any more
    void SetDataTable(const std::string& column);
    void SliderListener(const std::string& id, float value);
    void ResetSlider();
    void RefreshSliderValue();
    std::string AddValueField();
    void SetDefaultCountry();
    void AddSliderToContentMenu();
    void HideDataPanel();
    void NudgeSliderValueCallCoroutine();
    Routine NudgeSliderValue();  // once the interface has settled

    void Initialize();
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    bool HasColumn() const { return !columnID.empty() && columnID != "DEFAULT"; }
    float MarkCountries() const;
    std::string TextAbout(const std::string& countryID) const;
    RectTransform* MakeFlag(const std::string& countryID) const;
    void Show(RectTransform* flag, RectTransform* text);  // in place of the former ones
    void ShowValueInWindow();
    void ShowAgain();

    std::string shownCountry;
    bool wasUpright = false;
};
