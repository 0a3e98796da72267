/*
 * Flies the camera to named viewpoints when an action asks for it, and offers a switch for the
 * magnetic field at the step fieldStep. StepWasSelected puts the field out, forgets the switch and
 * has OfferSwitch make a new one at that step. OnUpdate repeats this when the switch has vanished
 * or the screen has been turned; fieldSwitch and wasVertical tell it so.
 */
#include "simulations/science/inside_the_earth/manager.h"

#include "foundation/text/language_manager.h"
#include "foundation/text/translator.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"
#include "scene_lessons/interface/markup/content_from_markup.h"
#include "scene_lessons/interface/side_panel/content_menu.h"
#include "scene_lessons/interface/side_panel/step_texts.h"

REGISTER_COMPONENT(InsideTheEarthManager, BASE(UniqueLessonManager), FIELD(viewpoints), FIELD(magneticField), FIELD(fieldStep));

static constexpr const char* kSwitch = "MagneticField";  // in the text of the know-more tab
static constexpr std::string_view kFlight = "FlyTo:";

void InsideTheEarthManager::ExecuteUniqueAction(const std::string& name) {
    if (!name.starts_with(kFlight) || !viewpoints) return LogWarning("Inside the Earth knows no action ", name);
    // What follows the prefix is the name of a child of viewpoints: "FlyTo:OuterCore" looks for
    // "OuterCore".
    SceneObject* goal = viewpoints->Child(name.substr(kFlight.size()));
    MCam* rig = MCam::GetInstance();
    if (!goal || !rig) return LogWarning("There is nothing to fly to: ", name);
    rig->UnSelect();  // again, where the learner has turned away since
    rig->Select(goal);
}

// ---- the magnetic field ----

void InsideTheEarthManager::StepWasSelected(const std::string& stepID) {
    if (magneticField) magneticField->SetActive(false);
    fieldSwitch = nullptr;
    if (stepID == fieldStep) OfferSwitch();
}

// Upright screens have no know-more tab: there the switch ends the text, and comes back whenever the text does.
void InsideTheEarthManager::OnUpdate() {
    const auto* texts = SideHtmlContentManager::Find();
    if (!texts || texts->GetStepShowingID() != fieldStep) return;
    if (!fieldSwitch || wasVertical != ContentMenu::IsVertical()) OfferSwitch();
}

void InsideTheEarthManager::OfferSwitch() {
    RectTransform* column = ContentMenu::GetContentHolder();
    // Leaves before wasVertical is set, so that OnUpdate tries again in the next frame.
    if (!column || !magneticField) return;
    wasVertical = ContentMenu::IsVertical();
    // The list is emptied first, as the new pieces are collected in it below. Pieces that went
    // with an old text are already null and are skipped.
    for (const auto& former : std::exchange(aroundSwitch, {})) {
        if (former) former->Destroy();
    }
    std::string text = LanguageManager::GetMessage("InsideTheEarth", "MAGNETIC_FIELD", "Translation"), title;
    // Below the text there is no tab to name the piece, so it gets the heading in bold.
    if (wasVertical) text = Concat("{b}", QelTranslator::GetTerm("lesson", "sceneKnowMore"), "{/b}\n\n", text);
    for (RectTransform* piece : ContentCreatorFromText::GetContentFromText(text, SideHtmlContentManager::Instance()->GetFontSizeReference(), title)) {
        aroundSwitch.push_back(piece->object);
        wasVertical ? piece->object->SetParent(column->object) : ContentMenu::AddContentToList(piece);
        if (piece->object->Name() == kSwitch) fieldSwitch = piece->object->GetBelowWithInactive<Toggle>();
    }
    if (!fieldSwitch) return;
    // The field is the source of the state: a switch made anew shows on if the field is on, and
    // setting it silently doesn't act on the field.
    fieldSwitch->SetOnSilently(magneticField->IsActiveSelf());
    fieldSwitch->onChange.Add(this, [this](bool on) { magneticField->SetActive(on); });
}
