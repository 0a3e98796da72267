/*
 * Builds dialogs by copying a named template into the content root and filling in texts, click
 * handlers and timers. The Show functions only choose a template and defaults; they all end in
 * CreateMessage, which hands over to Initialize on the copy. The debug message is the exception in
 * that its dialog is remembered and reused. A second component fits a dialog's height to its text
 * each frame.
 */
#include "foundation/screens/dialogs.h"

#include <algorithm>

#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/widgets/button_behaviors.h"

REGISTER_COMPONENT(QelUIMessageHandler, FIELD(title), FIELD(message), FIELD(mainButtonLabel), FIELD(secondaryButtonLabel),
                   FIELD(mainButton), FIELD(secondaryButton), FIELD(autoClickers), METHOD(DestroySelf));
REGISTER_COMPONENT(MessageHandlerPopupSizeAdjuster, FIELD(paddingHeight), FIELD(maxAllowedHeight), FIELD(mainText));

Ref<SceneObject> QelUIMessageHandler::debuggerMessageGO;
Ref<RichLabel> QelUIMessageHandler::debuggerMessageTxt;

// Returns null, after logging, when the template or the content root is missing. A template
// without a handler is still copied and returned, but then texts, callbacks and timer go unused.
SceneObject* QelUIMessageHandler::CreateMessage(const std::string& messagePrefabName, const std::string& titleTxt,
                                                const std::string& messageTxt, const std::string& mainBtnText,
                                                const std::string& secondaryBtnText, Callback<> onMainClick,
                                                Callback<> onSecondaryClick, float autoClickTimer) {
    SceneObject* prefab = QelResourceManager::GetResource(messagePrefabName);
    SceneObject* root = QelMCManager::ContentObject();
    if (!prefab) LogError("Could not show message, the prefab ", messagePrefabName, " was not found");
    if (!root) LogError("Could not show message, the scene has no content root: ", messageTxt);
    if (!prefab || !root) return nullptr;
    SceneObject* dialog = prefab->Copy(root);
    dialog->SetActive(true);
    if (auto* handler = dialog->Get<QelUIMessageHandler>()) {
        handler->Initialize(titleTxt, messageTxt, mainBtnText, secondaryBtnText, std::move(onMainClick), std::move(onSecondaryClick),
                            autoClickTimer);
    }
    return dialog;
}

void QelUIMessageHandler::Initialize(const std::string& titleTxt, const std::string& messageTxt, const std::string& mainBtnText,
                                     const std::string& secondaryBtnText, Callback<> onMainClick, Callback<> onSecondaryClick,
                                     float autoClickTimer) {
    // Pairs each label with its text; labels that the template doesn't have are skipped, so one
    // function serves dialogs with none, one or two buttons.
    const std::pair<TextGraphic*, const std::string&> texts[] = {
        {title, titleTxt}, {message, messageTxt}, {mainButtonLabel, mainBtnText}, {secondaryButtonLabel, secondaryBtnText}};
    for (const auto& [label, text] : texts) {
        if (label) label->SetText(text);
    }
    // Added beside what the template has already bound to the button, such as its closing, and not
    // in place of it.
    if (mainButton) mainButton->onClick.Add(std::move(onMainClick));
    if (secondaryButton) secondaryButton->onClick.Add(std::move(onSecondaryClick));
    // The focus is left alone while the user types, or the new dialog would take the keyboard away
    // in the middle of a word.
    if (SafeButton() && !IsTypingText()) SetFocus(SafeButton()->object);
    for (const auto& autoClicker : autoClickers) {
        if (!autoClicker) continue;
        // The time must be set before the refresh, which is there to make the clicker take it up.
        autoClicker->secondsBeforeClick = autoClickTimer;
        autoClicker->ForceRefresh();
    }
}

// Goes through the button's own click, so that the caller's handler and the template's bindings
// run just as for a press. Only a dialog without buttons is destroyed directly.
void QelUIMessageHandler::OnCancel() {
    if (Button* button = SafeButton()) {
        button->Click();
    } else {
        DestroySelf();
    }
}

SceneObject* QelUIMessageHandler::ShowYesNoDialogue(const std::string& titleTxt, const std::string& messageTxt,
                                                    const std::string& yesBtnTxt, const std::string& noBtnTxt, Callback<> onYesClick,
                                                    Callback<> onNoClick, const std::string& prefabOverride) {
    return CreateMessage(prefabOverride.empty() ? "ShortYesNoDialogue" : prefabOverride, titleTxt, messageTxt, yesBtnTxt, noBtnTxt,
                         std::move(onYesClick), std::move(onNoClick));
}

// An alert has no title and no secondary text, and binds no handlers of its own. The blocking flag
// only picks the usual template, so it has no effect when an override is given.
SceneObject* QelUIMessageHandler::ShowSimpleAlert(const std::string& text, const std::string& okBtn, const std::string& prefabOverride,
                                                  float autoclickTimer, bool blocking) {
    const std::string usual = blocking ? "ShortSimpleAlertMessageBlocking" : "ShortSimpleAlertMessage";
    return CreateMessage(prefabOverride.empty() ? usual : prefabOverride, "", text, okBtn, "", {}, {}, autoclickTimer);
}

SceneObject* QelUIMessageHandler::ShowSimpleMessage(const std::string& text, const std::string& prefabOverride, float autoclickTimer) {
    return CreateMessage(prefabOverride.empty() ? "ShortSimpleMessage" : prefabOverride, "", text, "", "", {}, {}, autoclickTimer);
}

void QelUIMessageHandler::ShowOrUpdateDebugMessageOnScreen(const std::string& text, float timer) {
    // A doomed dialog still exists but is on its way out, so it counts as gone and a new one is
    // made. The timer is used only then: updating the text of a living dialog doesn't set its time
    // anew.
    if (!debuggerMessageGO || debuggerMessageGO->IsDoomed()) {
        debuggerMessageGO = CreateMessage("DebuggerMessage", "", text, "", "", {}, {}, timer);
        debuggerMessageTxt = debuggerMessageGO ? debuggerMessageGO->GetBelow<RichLabel>() : nullptr;
    }
    if (debuggerMessageTxt) debuggerMessageTxt->SetText(text);
}

std::string QelUIMessageHandler::GetDebugMessageOnScreen() { return debuggerMessageTxt ? debuggerMessageTxt->Text() : ""; }

void MessageHandlerPopupSizeAdjuster::OnUpdate() {
    auto* own = Get<RectTransform>();
    if (!mainText || !own) return;
    const float wanted = mainText->PreferredHeight();
    // With a padding of 120 and a limit of 450, a text 200 high gives a dialog of 320. A text 400
    // high would need 520 and gets 450, while the text itself keeps its full 400.
    own->SetHeight(std::min(wanted + paddingHeight, maxAllowedHeight));
    mainText->Get<RectTransform>()->SetHeight(wanted);
}
