/*
 * Opens dialogs and pickers for a person to try and writes the answers onto the page. Opening
 * returns at once; the answer comes later through a callback bound to this component. Text answers
 * go through Tell, while the color pickers recolor an image as the person picks and put the old
 * color back on cancel. The item chosen last is kept and handed to the next list picker as the
 * current one.
 */
#include "foundation/screens/widget_kit.h"

#include "foundation/core/resource_manager.h"
#include "foundation/core/style_manager.h"
#include "foundation/screens/color_picker.h"
#include "foundation/screens/content_root.h"
#include "foundation/screens/dialogs.h"
#include "foundation/screens/list_picker.h"
#include "foundation/screens/message_boxes.h"
#include "foundation/widgets/color_controls.h"

// Scene data refers to fields and methods by the names registered here, so a new handler has to be
// added before a button in data can call it.
REGISTER_COMPONENT(WidgetKit, FIELD(dialogAnswer), FIELD(itemAnswer), FIELD(swipeAnswer), FIELD(colorAnswer), FIELD(paletteAnswer),
                   FIELD(swipes), METHOD(AskQuestion), METHOD(ShowAlert), METHOD(ShowBlockingAlert), METHOD(ShowMessage),
                   METHOD(ShowError), METHOD(ShowNotice), METHOD(OfferChoice), METHOD(PickFromFew), METHOD(PickFromMany), METHOD(PickColor), METHOD(ShowPalette));

// The detector is optional; without one there is nothing to listen to.
void WidgetKit::OnStart() {
    if (!swipes) return;
    swipes->AddLeftSwipeListener({this, [this] { Tell(swipeAnswer, "Left"); }});
    swipes->AddRightSwipeListener({this, [this] { Tell(swipeAnswer, "Right"); }});
    swipes->AddUpSwipeListener({this, [this] { Tell(swipeAnswer, "Up"); }});
    swipes->AddDownSwipeListener({this, [this] { Tell(swipeAnswer, "Down"); }});
}

// A page may leave out an answer text, and the answer is then dropped.
void WidgetKit::Tell(const Ref<TextGraphic>& where, const std::string& text) {
    if (where) where->SetText(text);
}

// ---- dialogs ----

void WidgetKit::AskQuestion() {
    // The first callback belongs to Leave and the second to Stay, which is also the answer that
    // Escape gives.
    QelUIMessageHandler::ShowYesNoDialogue("Leave the lesson?", "Your place is kept. You can go on from step 4 next time.", "Leave",
                                           "Stay", {this, [this] { Tell(dialogAnswer, "You leave."); }},
                                           {this, [this] { Tell(dialogAnswer, "You stay."); }});
}

void WidgetKit::ShowAlert() { QelUIMessageHandler::ShowSimpleAlert("A new lesson is ready: <b>Inside a volcano</b>", "OK"); }

void WidgetKit::ShowBlockingAlert() {
    // The -1 means that no time closes the alert, and the final true makes it cover the page, so
    // that buttons behind it get no clicks.
    QelUIMessageHandler::ShowSimpleAlert("The page behind this message waits until you have read it.", "OK", "", -1, true);
}

// Gives no time, so the default one closes the message.
void WidgetKit::ShowMessage() { QelUIMessageHandler::ShowSimpleMessage("Picture saved"); }

void WidgetKit::ShowError() {
    QelUIMessageHandler::CreateMessage("ShortSimpleErrorMessage", "No connection",
                                       "The download stopped at 45%. It goes on as soon as you are online.", "OK", "");
}

// Counted up before use, so the first notice is number 1 and repeated ones can be told apart.
void WidgetKit::ShowNotice() { UIMessager::ShowAlert(Concat("Notice number ", ++notices), false, true); }

void WidgetKit::OfferChoice() {
    UIMessager::ShowOkCancel("Start the experiment?", "The pendulum begins to swing at once.", "Start", "Not yet",
                             {this, [this] { Tell(dialogAnswer, "It swings."); }}, {this, [this] { Tell(dialogAnswer, "It rests."); }}, true);
}

// ---- pickers ----

void WidgetKit::PickItem(const std::vector<std::string>& items, const std::vector<std::string>& labels) {
    const auto choose = [this](const std::string& item) {
        // Remembered for both lists, so after Pluto from the long one the short one opens with a
        // current item that it does not contain.
        chosenItem = item;
        Tell(itemAnswer, item);
    };
    QelListItemPickerManager::CreateSelectionGO({this, choose}, items, chosenItem, "Choose a planet", nullptr, labels);
}

void WidgetKit::PickFromFew() { PickItem({"Earth", "Mars", "Saturn"}, {}); }

void WidgetKit::PickFromMany() {
    // Both lists have 13 entries in the same order; a planet added to one needs its partner at the
    // same place in the other.
    PickItem({"Mercury", "Venus", "Earth", "Mars", "Ceres", "Jupiter", "Saturn", "Uranus", "Neptune", "Pluto", "Haumea", "Makemake", "Eris"},
             {"Mercury, the smallest", "Venus, the hottest", "Earth, with an ocean", "Mars, the red one", "Ceres, between Mars and Jupiter",
              "Jupiter, the largest", "Saturn, with its rings", "Uranus, lying on its side", "Neptune, the farthest", "Pluto, a dwarf",
              "Haumea, an egg", "Makemake, all ice", "Eris, far outside"});
}

void WidgetKit::PickColor() {
    if (!colorAnswer || !QelMCManager::ContentObject()) return;
    // The picker is copied once and shown again on later calls. If the copy has gone, the Ref is
    // empty and a new one is made.
    if (!colorPicker) {
        const SceneObject* original = QelResourceManager::GetResource("ColorPicker");
        if (original) colorPicker = original->Copy(QelMCManager::ContentObject())->Get<QelColorPicker>();
    }
    if (!colorPicker) return;
    // Read before the picker opens, because each pick overwrites the color of the image. The
    // callback keeps its own copy, as this method has returned by the time it runs.
    const Color before = colorAnswer->GetColor();
    colorPicker->Show(before, {this, [this](Color color) { colorAnswer->SetColor(color); }},
                      {this, [this, before](bool isAccepted) { if (!isAccepted) colorAnswer->SetColor(before); }});
}

// Unlike the picker above, the palette is destroyed when it is done or cancelled. That empties the
// Ref, so the next call makes a new one; while a palette is open, further calls do nothing.
void WidgetKit::ShowPalette() {
    const SceneObject* original = StyleManager::GetResource("ColorPickerPanel");
    if (palette || !original || !paletteAnswer || !QelMCManager::ContentObject()) return;
    palette = original->Copy(QelMCManager::ContentObject())->Get<UIColorPicker>();
    const Color before = paletteAnswer->GetColor();
    palette->SetListenerForPick({this, [this](Color color) { paletteAnswer->SetColor(color); }});
    palette->SetListenerForDoneEvent({this, [this] { palette->object->Destroy(); }});
    palette->SetListenerForCancelEvent({this, [this, before] {
        paletteAnswer->SetColor(before);
        palette->object->Destroy();
    }});
}
