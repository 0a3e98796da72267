/*
 * Shows a column's slider and a country's figures, either in the info window or on the know-more
 * page, as usesMOInfoPanel says. Enabling builds the general view, CountryWasSelected puts a
 * country's flag and text in it, and SetDataTable switches the column and rebuilds. Slider changes
 * meet in SliderListener, which stores the share, marks the countries on the map and rewrites the
 * value line. Disabling takes away the display and the map's colours.
 */
#include "simulations/science/geography/information_shower.h"

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/interface/chrome/interface_palette.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/object_menus/info_window.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "simulations/science/geography/flags.h"
#include "simulations/science/geography/know_more_page.h"
#include "simulations/science/geography/unit_formater.h"

REGISTER_COMPONENT(SpecificInformationShower, FIELD(columnID), FIELD(dataDriver), FIELD(usesMOInfoPanel), FIELD(currentValue), METHOD(CountryWasSelected),
                   METHOD(SetDataTable), METHOD(HideDataPanel), METHOD(NudgeSliderValueCallCoroutine), OPEN_TO_CONTENT);

static constexpr const char* kSlider = "INFO_SLIDER";
static constexpr float kNotAvailable = -1;

static std::string Message(const std::string& id, const char* file = "MOObjectInfo") { return LanguageManager::GetMessage(file, id, "Translation"); }

// ---- its place ----

void SpecificInformationShower::Initialize() {
    if (!usesMOInfoPanel) ContentMenu::AllowKnowMoreTabToBeVisible(true);
    if (initialized) return;
    infoPanel = Get<MOInfoPanel>();
    if (infoPanel && usesMOInfoPanel) infoPanel->AddSliderListener({this, &SpecificInformationShower::SliderListener});
    if (infoPanel && !usesMOInfoPanel) infoPanel->ToggleOff();
    SetDefaultCountry();
    initialized = true;
    ResetSlider();
}

void SpecificInformationShower::OnCreate() {
    Initialize();
    if (MCam* rig = MCam::GetInstance()) rig->onSelect.Add(this, &SpecificInformationShower::NudgeSliderValueCallCoroutine);
}

void SpecificInformationShower::OnEnable() {
    // DEFAULT has no column to mark by, so marks of an earlier column would otherwise stay on the
    // map.
    if (columnID == "DEFAULT" && dataDriver) dataDriver->ResetColors();
    Initialize();
    ResetSlider();
    if (usesMOInfoPanel && infoPanel) infoPanel->ToggleOn();
    ShowValueInWindow();
    SetDefaultCountry();
    // Noted at each rebuild, so OnUpdate rebuilds once for each turn of the screen and not in
    // every frame.
    wasUpright = ContentMenu::IsVertical();
    if (!usesMOInfoPanel) return RefreshSliderValue();
    if (infoPanel) infoPanel->SetSliderValue(kSlider, currentValue);
}

// A screen that was turned has another place for the page.
void SpecificInformationShower::OnUpdate() {
    if (!usesMOInfoPanel && wasUpright != ContentMenu::IsVertical()) ShowAgain();
}

void SpecificInformationShower::OnDisable() {
    Initialize();
    HideDataPanel();
    if (!usesMOInfoPanel) KnowMorePage::Clear();
    if (dataDriver) dataDriver->ResetColors();
}

void SpecificInformationShower::HideDataPanel() {
    if (usesMOInfoPanel && infoPanel) infoPanel->ToggleOff();
}

void SpecificInformationShower::ShowAgain() {
    // A copy is needed because OnEnable goes through SetDefaultCountry, which clears shownCountry.
    const std::string country = shownCountry;
    OnEnable();
    if (!country.empty()) CountryWasSelected(country);
}

// What is shown changes at once, and goes on telling about the same country.
void SpecificInformationShower::SetDataTable(const std::string& column) {
    if (columnID == column) return;
    // The panel is closed under its old id and opened by ShowAgain under the new one. On an
    // inactive object just the ids change, and enabling does the rest.
    if (object->IsActive()) HideDataPanel();
    columnID = column;
    if (usesMOInfoPanel && infoPanel) infoPanel->objectID = column;
    if (object->IsActive()) ShowAgain();
}

// ---- the slider ----

float SpecificInformationShower::MarkCountries() const {
    const bool hasColumn = dataDriver && columnID != "DEFAULT";
    return hasColumn ? dataDriver->SetColourFloatProp(columnID, currentValue, ZorColors::Purple) : 0;
}

void SpecificInformationShower::ResetSlider() { MarkCountries(); }

// Serves both the window's slider and the page's. The name it is given plays no part, so any
// slider connected here sets the one currentValue.
void SpecificInformationShower::SliderListener(const std::string&, float value) {
    currentValue = value;
    MarkCountries();
    if (infoSliderText) infoSliderText->SetText(AddValueField());
}

// Building this text also repaints the map, since the value comes from MarkCountries.
std::string SpecificInformationShower::AddValueField() {
    return Message("CurrentValue") + BracesToTags(CountryDataFormater::FormatData(MarkCountries(), columnID)) + "\n";
}

void SpecificInformationShower::RefreshSliderValue() {
    infoSlider = KnowMorePage::FindSlider(kSlider);
    if (infoSlider) infoSlider->SetValue(currentValue);
    NudgeSliderValueCallCoroutine();
}

// Routines are started on an active object alone, so a selection elsewhere doesn't stir a hidden
// panel.
void SpecificInformationShower::NudgeSliderValueCallCoroutine() {
    if (object->IsActive()) StartRoutine(NudgeSliderValue());
}

// Two frames later the stored share is applied as if the slider had moved, which brings map and
// value line into step.
Routine SpecificInformationShower::NudgeSliderValue() {
    co_await Frames(2);
    SliderListener(kSlider, currentValue);
}

void SpecificInformationShower::AddSliderToContentMenu() {
    std::string markup(Trim(Message(columnID + "_INFO")));
    if (HasColumn()) markup += "\n" + AddValueField();
    TextGraphic* last = KnowMorePage::AddMarkup(markup);
    // The value line is the last text of the markup. Without a column the last text is part of the
    // description, and keeping it here would let SliderListener overwrite it.
    infoSliderText = HasColumn() ? last : nullptr;
    // The page was rebuilt, so the slider has to be looked up anew and connected again.
    infoSlider = KnowMorePage::FindSlider(kSlider);
    if (infoSliderText) infoSliderText->SetAlign(TextAlign::Center);
    if (infoSlider) infoSlider->onChange.Add(this, [this](float value) { SliderListener(object->Name(), value); });
}

void SpecificInformationShower::ShowValueInWindow() {
    if (!usesMOInfoPanel || !infoPanel) return;
    // The former line leaves the panel's list before it is destroyed; without this, each reopening
    // would add one more value line.
    if (infoSliderText) {
        infoPanel->RemoveContentFromList(infoSliderText->object->Get<RectTransform>());
        infoSliderText->object->Destroy();
        infoSliderText = nullptr;
    }
    RectTransform* line = HasColumn() ? KnowMorePage::MakeText("INFO_VALUE", AddValueField(), false) : nullptr;
    if (!line) return;
    infoPanel->AddContentToList(line);
    infoSliderText = line->object->Get<TextGraphic>();
}

// ---- countries ----

void SpecificInformationShower::SetDefaultCountry() {
    shownCountry.clear();
    RectTransform* text = KnowMorePage::MakeText("DefaultCountryText", "\n" + Message("CountrySelect"), !usesMOInfoPanel);
    if (!usesMOInfoPanel) {
        KnowMorePage::Clear();
        AddSliderToContentMenu();
    }
    Show(nullptr, text);
}

// Takes over both pieces and destroys those shown before. Either may be none: the default view has
// no flag, and MakeFlag finds none for some countries. The flag is added first and so stands
// before the text.
void SpecificInformationShower::Show(RectTransform* flag, RectTransform* text) {
    for (auto* former : {&myCurrentInfo, &myCurrentImg}) {
        if (!*former) continue;
        if (usesMOInfoPanel && infoPanel) infoPanel->RemoveContentFromList(*former);
        (*former)->object->Destroy();
    }
    myCurrentInfo = text;
    myCurrentImg = flag;
    for (RectTransform* piece : {flag, text}) {
        if (!piece) continue;
        if (!usesMOInfoPanel) KnowMorePage::Add(piece);
        if (usesMOInfoPanel && infoPanel) infoPanel->AddContentToList(piece);
    }
}

// Answers none if there is no picture or the style has no template for it; the country is then
// shown with its text alone.
RectTransform* SpecificInformationShower::MakeFlag(const std::string& countryID) const {
    const auto picture = FlagOf(countryID);
    SceneObject* piece = picture ? CopyOfStyleTemplate("GeoFlagPrefab") : nullptr;
    if (!piece) return nullptr;
    piece->SetName(object->Name() + "BtnInfo");
    if (auto* image = piece->GetBelowWithInactive<Image>()) image->SetSprite(picture);
    return piece->Get<RectTransform>();
}

// Needs dataDriver, which CountryWasSelected has checked. The chosen column comes first, followed
// by three general figures that each country gets.
std::string SpecificInformationShower::TextAbout(const std::string& countryID) const {
    std::string text;
    const auto figure = [&](const std::string& column) { return dataDriver->GetValue(countryID, column); };
    if (HasColumn()) {
        text += "\n" + Message(columnID, "NomeAntesDaInfoDoPais");
        if (figure(columnID) == kNotAvailable) {
            text += Message("NOT_AVAILABLE") + "\n";
        } else {
            text += Concat(Message(columnID), CountryDataFormater::FormatData(figure(columnID), columnID), "\n(",
                           dataDriver->GetString(countryID, columnID + "_FONTE"), ")\n\n");
        }
    }
    for (const char* label : {"PIB", "AREA", "POP"}) {
        const std::string column = Concat("GEO_", label);
        // A year is written if it is above 0: 45 with 2019 ends in " (2019)", while a year of 0 or
        // -1 adds nothing.
        const float value = figure(column), year = figure(column + "_ANO");
        text += "\n" + Message(label) + (value == kNotAvailable ? Message("NOT_AVAILABLE") : CountryDataFormater::FormatData(value, column));
        if (year > 0) text += Concat(" (", int(year), ")");
    }
    text += Concat("\n(", Message("DEFAULT_INFORMATION_SRC"), ")");
    return BracesToTags(ReplaceAll(text, "\r", ""));
}

void SpecificInformationShower::CountryWasSelected(const std::string& countryID) {
    if (!object->IsActive() || !dataDriver) return;
    if (countryID.empty()) {
        // An empty id means that nothing is selected. The country is cleared first, so ShowAgain
        // stops at the default view, and a second empty id does nothing.
        if (!std::exchange(shownCountry, {}).empty()) ShowAgain();
        return;
    }
    const std::string name = Message(countryID, "NomesPaises");
    RectTransform* flag = MakeFlag(countryID);
    RectTransform* text = KnowMorePage::MakeText("CountryTextInfo_" + countryID, TextAbout(countryID), !usesMOInfoPanel);
    if (usesMOInfoPanel) {
        if (infoPanel) infoPanel->ToggleOn();  // the learner may have closed it
        MOInfoWindowManager::ChangeCurrentTitle(name);
    } else {
        KnowMorePage::Clear();
        AddSliderToContentMenu();
        // The line break sets the name apart from the slider above it, and is left out where there
        // is no slider.
        KnowMorePage::Add(KnowMorePage::MakeTitle("CountryTextName_" + countryID, (infoSlider ? "\n" : "") + name));
    }
    Show(flag, text);
    // Remembered so that a later change of column or a turned screen can select the same country
    // again.
    shownCountry = countryID;
    if (usesMOInfoPanel) return;
    KnowMorePage::Show();
    // The page's slider is new and has to be given the stored share.
    RefreshSliderValue();
}
