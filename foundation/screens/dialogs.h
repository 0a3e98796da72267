/*
 * Declares the dialogs' handler and the component that sizes them. Callers use the static
 * functions, which return the dialog's object or null if it couldn't be made; the members are the
 * parts of one template. Calling Initialize twice on one dialog would bind the callbacks twice.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/label.h"

class AutoclickButtonAfterSeconds;

// Short dialogs over the current content. Each is a template that closes itself by what is bound to its buttons. Escape
// presses the one that changes nothing.
class QelUIMessageHandler : public Component, public ICancel {
public:
    // Any of these may be unset in a template; Initialize skips what is missing.
    Ref<TextGraphic> title, message, mainButtonLabel, secondaryButtonLabel;
    Ref<Button> mainButton, secondaryButton;
    // All get the same time from Initialize; empty entries are passed over.
    std::vector<Ref<AutoclickButtonAfterSeconds>> autoClickers;

    // An auto-click time below 0 means never, 0 at once.
    static SceneObject* CreateMessage(const std::string& messagePrefabName, const std::string& titleTxt, const std::string& messageTxt,
                                      const std::string& mainBtnText, const std::string& secondaryBtnText, Callback<> onMainClick = {},
                                      Callback<> onSecondaryClick = {}, float autoClickTimer = -1);
    // The yes callback goes to the main button and the no callback to the secondary one, which is
    // also what Escape presses.
    static SceneObject* ShowYesNoDialogue(const std::string& titleTxt, const std::string& messageTxt, const std::string& yesBtnTxt,
                                          const std::string& noBtnTxt, Callback<> onYesClick, Callback<> onNoClick = {},
                                          const std::string& prefabOverride = "");
    static SceneObject* ShowSimpleAlert(const std::string& text, const std::string& okBtn, const std::string& prefabOverride = "",
                                        float autoclickTimer = -1, bool blocking = false);
    // Has no button texts or callbacks, so it is given 3 seconds by default instead of waiting for
    // a click.
    static SceneObject* ShowSimpleMessage(const std::string& text, const std::string& prefabOverride = "", float autoclickTimer = 3);
    static void ShowOrUpdateDebugMessageOnScreen(const std::string& text, float timer);
    static std::string GetDebugMessageOnScreen();

    void Initialize(const std::string& titleTxt, const std::string& messageTxt, const std::string& mainBtnText,
                    const std::string& secondaryBtnText, Callback<> onMainClick, Callback<> onSecondaryClick, float autoClickTimer);
    void DestroySelf() { object->Destroy(); }
    void OnCancel() override;

private:
    // The secondary button comes first because it carries the refusal in a yes/no dialog. Null if
    // the template has neither.
    Button* SafeButton() const { return secondaryButton ? secondaryButton : mainButton; }

    // Shared by all callers, so that repeated debug texts replace each other and don't pile up.
    static Ref<SceneObject> debuggerMessageGO;
    static Ref<RichLabel> debuggerMessageTxt;
};

// Makes a dialog as high as its message needs.
class MessageHandlerPopupSizeAdjuster : public Component {
public:
    float paddingHeight = 120;
    // Limits the whole dialog, padding included: with the defaults, text above 330 no longer makes
    // it grow.
    float maxAllowedHeight = 450;
    Ref<RichLabel> mainText;

    void OnUpdate() override;
};
