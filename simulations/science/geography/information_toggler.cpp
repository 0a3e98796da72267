/*
 * Ties check boxes to what lies over a map by name: a box acts on the overlays whose object name
 * equals its id. With the info window, the panel's boxes report to a listener that is added once.
 * Otherwise the page is built anew when the component is enabled or the screen is turned, and its
 * boxes read their state from the overlays, so hidden ones stay hidden through a turn.
 */
#include "simulations/science/geography/information_toggler.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "foundation/text/language_manager.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "simulations/science/geography/know_more_page.h"

REGISTER_COMPONENT(SpecificInformationToggler, FIELD(overlays), FIELD(outputFileName), FIELD(usesMOInfoPanel), METHOD(HideDataPanel), METHOD(PanelText),
                   OPEN_TO_CONTENT);
REGISTER_COMPONENT(SSGeographyInfoPanel, BASE(StepSetupObj), OPEN_TO_CONTENT);

static std::string Message(const std::string& id, const char* file = "MOObjectInfo") { return LanguageManager::GetMessage(file, id, "Translation"); }

void SpecificInformationToggler::Initialize() {
    // Stands before the guard below, so that each call allows the tab again, while the listener is
    // added once.
    if (!usesMOInfoPanel) ContentMenu::AllowKnowMoreTabToBeVisible(true);
    if (std::exchange(initialized, true)) return;
    infoPanel = Get<MOInfoPanel>();
    if (!infoPanel) return;
    usesMOInfoPanel ? infoPanel->AddCheckboxListener({this, &SpecificInformationToggler::ToggleListener}) : infoPanel->ToggleOff();
}

void SpecificInformationToggler::OnEnable() {
    Initialize();
    wasUpright = ContentMenu::IsVertical();
    if (!usesMOInfoPanel) return AddContentWithTogglesToContentMenu();
    if (infoPanel) infoPanel->ToggleOn();
}

// A screen that was turned has another place for the page.
void SpecificInformationToggler::OnUpdate() {
    if (usesMOInfoPanel || wasUpright == ContentMenu::IsVertical()) return;
    KnowMorePage::Clear();
    // OnEnable also notes the new orientation, so one turn leads to one rebuild.
    OnEnable();
}

void SpecificInformationToggler::OnDisable() {
    Initialize();
    HideDataPanel();
    if (!usesMOInfoPanel) KnowMorePage::Clear();
    // Hidden overlays come back, so a page that is built later finds them active and ticks their
    // boxes.
    for (const auto& overlay : overlays) {
        if (overlay) overlay->SetActive(true);
    }
}

void SpecificInformationToggler::HideDataPanel() {
    if (usesMOInfoPanel && infoPanel) infoPanel->ToggleOff();
}

void SpecificInformationToggler::ToggleListener(const std::string& id, bool value) {
    for (const auto& overlay : overlays) {
        if (overlay && overlay->Name() == id) overlay->SetActive(value);
    }
}

void SpecificInformationToggler::AddContentWithTogglesToContentMenu() {
    KnowMorePage::Add(KnowMorePage::MakeTitle("ToggleTitle" + outputFileName, std::string(Trim(Message(outputFileName + "_TITLE"))) + "\n"));
    KnowMorePage::AddMarkup(std::string(Trim(Message(outputFileName + "_INFO"))));
    for (Toggle* toggle : KnowMorePage::Toggles()) {
        const std::string id = toggle->object->Name();
        const auto overlay = std::ranges::find_if(overlays, [&](const auto& each) { return each && each->Name() == id; });
        // A box without an overlay keeps the state that its markup gave it.
        if (overlay != overlays.end()) toggle->SetOnSilently((*overlay)->IsActiveSelf());
        toggle->onChange.Add(this, [this, id](bool on) { ToggleListener(id, on); });
    }
}

void SpecificInformationToggler::PanelText() {
    // The name becomes part of a file path, so one that is more than a single path component is
    // refused before anything is written.
    if (!IsSinglePathComponent(outputFileName)) return LogError("A panel's name is part of no path: ", outputFileName);
    std::string text;
    for (const auto& overlay : overlays) {
        if (overlay) text += Concat("[Checkbox:", overlay->Name(), "][Title:", Message(overlay->Name(), "Overlays"), "][Init:True]\n");
    }
    WriteText(Concat(PersistentFolder(), "/Aulas/", outputFileName, ".txt"), text);
}
