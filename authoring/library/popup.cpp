/*
 * Asks a yes/no question through the shared dialogue, and returns null if that or its handler
 * can't be had.
 */
#include "authoring/library/popup.h"

#include "foundation/screens/dialogs.h"

SceneObject* AskAuthor(const std::string& title, const std::string& text, const std::string& yes, const std::string& no, Callback<> onYes,
                       Callback<> onNo) {
    SceneObject* dialog = QelUIMessageHandler::ShowYesNoDialogue(title, text, yes, no, std::move(onYes), std::move(onNo));
    auto* handler = dialog ? dialog->Get<QelUIMessageHandler>() : nullptr;
    if (!handler) return nullptr;
    // Has to come before the next line, which clears the pointer used here.
    SetFocus(handler->mainButton->object);
    handler->mainButton = handler->secondaryButton = nullptr;  // which Escape would press
    return dialog;
}
