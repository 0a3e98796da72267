/*
 * Shows message boxes by copying a template onto the overlay canvas and filling it with texts and
 * actions by number. The Show functions pick a template name and all end in ShowCustomMessage,
 * which hands the values to the UIMHolder on the copy. A click then goes through UIMButton::Run,
 * which calls the action and lets the holder close the box. Style and canvas live in one
 * UIMessager made on demand, while the default style and the replaceable alert are static.
 */
#include "foundation/screens/message_boxes.h"

#include "foundation/core/package_resources.h"
#include "foundation/screens/canvas_manager.h"

REGISTER_RECORD(UIMHolder::UIMButton, FIELD(buttonText), FIELD(buttonHolder));
REGISTER_COMPONENT(UIMSimple, FIELD(reusable), FIELD(buttons), FIELD(texts));
REGISTER_COMPONENT(UIMessager);
REGISTER_COMPONENT(UIMTest);

std::string UIMessager::defaultStyle = "Style-Default";
Ref<SceneObject> UIMessager::currentAlertGO;
bool UIMessager::shouldRegisterAlert = false;
Ref<UIMessager> UIMessager::_instance;

// ---- the box's own side ----

void UIMHolder::UIMButton::Run() {
    // The action runs before the box closes, so a box that it opens is there before this one goes.
    targetFunction();
    if (holder) holder->ButtonClicked(*this);
}

void UIMHolder::UIMButton::SetText(const std::string& text) {
    if (buttonText) buttonText->SetText(text);
}

void UIMHolder::OnCreate() {
    // Keeps a box that was set up by hand before from getting its click listeners a second time.
    if (!initilized) Init();
}

void UIMHolder::Init() {
    Initialize();
    initilized = true;
}

void UIMSimple::Initialize() {
    // Lists filled in the template are used as they stand, in their own order, and only need
    // listeners. ScanObject adds the listeners itself.
    if (buttons.empty() || texts.empty()) return ScanObject(object);
    for (int i = 0; i < int(buttons.size()); ++i) Listen(i);
}

void UIMSimple::Listen(int button) {
    buttons[size_t(button)].holder = this;
    if (Button* pressed = buttons[size_t(button)].buttonHolder) {
        // Captures the index, not a pointer to the entry: buttons may still grow during a scan,
        // which would move its entries.
        pressed->onClick.Add(this, [this, button] { buttons[size_t(button)].Run(); });
    }
}

// Walks depth first, so numbers follow the order in the template. For a title, then a button with
// two labels, then a button with one, texts gets the title and the first button's second label,
// and both buttons get a word.
void UIMSimple::ScanObject(SceneObject* target, int parentButton) {
    int ownButton = -1;
    if (auto* button = target->Get<Button>()) {
        ownButton = int(buttons.size());
        buttons.push_back({nullptr, button});
        Listen(ownButton);
    }
    if (auto* label = target->Get<Label>()) {
        // parentButton is the button on the direct parent. A label on the button's own object, or
        // deeper below it with a plain object between, lands in texts.
        if (parentButton >= 0 && !buttons[size_t(parentButton)].buttonText) {
            buttons[size_t(parentButton)].buttonText = label;
        } else {
            texts.push_back(label);
        }
    }
    for (SceneObject* child : target->Children()) ScanObject(child, ownButton);
}

void UIMSimple::OnEnable() {
    if (LastButton() && !IsTypingText()) SetFocus(LastButton()->object);
}

void UIMSimple::OnCancel() {
    // Goes the way of a real click, so the action runs too: Escape in an ok/cancel box does what
    // its cancel button does.
    if (Button* button = LastButton()) button->Click();
}

void UIMSimple::SetText(const std::string& text, int code) {
    // Codes run on from the texts into the buttons. With 2 texts and 2 buttons, code 1 is the
    // second text, code 2 gives button 0, code 3 gives button 1, and code 4 is ignored.
    const int button = code - int(texts.size());
    if (code >= 0 && button < 0) {
        if (TextGraphic* label = texts[size_t(code)]) label->SetText(text);
    } else if (code >= 0 && button < int(buttons.size())) {
        buttons[size_t(button)].SetText(text);
    }
}

void UIMSimple::SetButton(Callback<> function, const std::string& text, int code) {
    if (code < 0 || code >= int(buttons.size())) return;
    // Writes the text even when it is empty, which wipes the word from the template.
    buttons[size_t(code)].SetText(text);
    buttons[size_t(code)].SetFunction(std::move(function));
}

void UIMSimple::ButtonClicked(UIMButton& /*callerButton*/) {
    if (reusable) {
        // A hidden box gets the focus back through OnEnable when it is switched on again.
        object->SetActive(false);
    } else {
        object->Destroy();
    }
}

// ---- showing boxes ----

UIMessager* UIMessager::Instance() {
    // The reference is empty again once the manager's object is destroyed; the next one starts
    // over with the default style.
    if (!_instance) {
        _instance = SceneObject::Create("UIMessageManager")->Add<UIMessager>();
        _instance->currentStyle = defaultStyle;
    }
    // Checked on each call, since the canvas can go while the manager stays.
    if (!_instance->targetCanvas) _instance->targetCanvas = CanvasManager::GetOverlayCanvas();
    return _instance;
}

void UIMessager::SetDefaultStyle(const std::string& style) {
    // Set first, because SetStyle may create the manager, which reads it. SetStyle is still needed
    // for a manager that already exists.
    defaultStyle = style;
    SetStyle(style);
}

static std::vector<Callback<>> Given(Callback<> action) {
    // No action means no SetButton call, so the button keeps the word from its template and just
    // closes the box.
    if (!action) return {};
    return {std::move(action)};
}

void UIMessager::ShowMessage(const std::string& text, const std::string& ok, Callback<> action, bool block) {
    // The word for the button is simply the next text: in a template with one text, code 1 is the
    // first button.
    ShowCustomMessage({text, ok}, Given(std::move(action)), block ? "UIMessageOkBlock" : "UIMessageOk");
}

void UIMessager::ShowAlert(const std::string& text, Callback<> action, bool block, bool overridable) {
    // Only overridable alerts are remembered, so a plain alert neither replaces another nor is
    // replaced.
    if (overridable && currentAlertGO) currentAlertGO->Destroy();
    // Tells ShowCustomMessage to remember the box it is about to make.
    if (overridable) shouldRegisterAlert = true;
    ShowCustomMessage({text}, Given(std::move(action)), block ? "UIMessageAlertBlock" : "UIMessageAlert");
}

void UIMessager::ShowOkCancel(const std::string& title, const std::string& text, const std::string& okText,
                              const std::string& cancelText, Callback<> okAction, Callback<> cancelAction, bool block) {
    ShowCustomMessage({title, text, okText, cancelText}, {std::move(okAction), std::move(cancelAction)},
                      block ? "UIMessageOkCancelBlock" : "UIMessageOkCancel");
}

SceneObject* UIMessager::GetResource(const std::string& style, const std::string& boxTemplate) {
    const SceneObject* original = ZorResources::Load(style + "/" + boxTemplate);
    Canvas* canvas = GetTargetCanvas();
    return original && canvas ? original->Copy(canvas->object) : nullptr;
}

void UIMessager::ShowCustomMessage(const std::vector<std::string>& texts, const std::vector<Callback<>>& actions,
                                   const std::string& boxTemplate) {
    ShowCustomMessage(texts, actions, boxTemplate, Instance()->currentStyle);
}

void UIMessager::ShowCustomMessage(const std::vector<std::string>& texts, const std::vector<Callback<>>& actions,
                                   const std::string& boxTemplate, const std::string& style) {
    // Cleared before anything can fail. Otherwise an alert without a template would leave the mark
    // to the next box, and a later alert would remove that one.
    const bool isReplaceable = std::exchange(shouldRegisterAlert, false);
    SceneObject* box = GetResource(style, boxTemplate);
    if (!box) return;
    auto* holder = box->Get<UIMHolder>();
    if (!holder) {
        LogError("Prefab does note contains UIMHolder... ", style);
        return box->Destroy();
    }
    if (isReplaceable) currentAlertGO = box;
    // Actions go first, as SetButton empties the label; the texts after it put the right words
    // back.
    for (int i = 0; i < int(actions.size()); ++i) holder->SetButton(actions[size_t(i)], "", i);
    for (int i = 0; i < int(texts.size()); ++i) holder->SetText(texts[size_t(i)], i);
    box->SetName(texts.empty() ? "UIMessage" : "UIM_" + texts[0]);
}

// ---- trying them ----

void UIMTest::OnStart() {
    UIMessager::SetStyle("Style-Test");
    ShowBox(1);
}

// The returned action opens the next box. Cancelling each time goes 1, 3, 5, 6 and back to 1;
// confirming goes 1, 2, 4 and ends, since 0 has no box.
Callback<> UIMTest::Next(std::string remark, int box) {
    return Callback<>(this, [this, remark = std::move(remark), box] {
        LogInfo(remark);
        ShowBox(box);
    });
}

void UIMTest::ShowBox(int box) {
    switch (box) {
        case 1:
            return UIMessager::ShowOkCancel("Mensagem",
                                            "Corpo do texto com dois botoes bloqueado, confimar para continuar cancelar para ir",
                                            "Confirmar", "Cancelar", Next("Confirmar_F1", 2), Next("Cancelar_F2", 3), true);
        case 2: return UIMessager::ShowMessage("Mensagem de alerta com botao!", "Ok...", Next("OK_F5", 4), false);
        case 3: return UIMessager::ShowMessage("Mensagem de alerta!\nBloqueada", "Fechar", Next("OK_F6", 5), true);
        case 4: return UIMessager::ShowAlert("Mensagem de alerta!", Next("OK_F7", 0), false);
        case 5: return UIMessager::ShowAlert("Mensagem de alerta!\nBloqueada", Next("OK_F8", 6), true);
        case 6:
            return UIMessager::ShowOkCancel("Mensagem 2",
                                            "Corpo do texto com dois botoes bloqueado, confimar para continuar cancelar para "
                                            "continuar no ciclo eterno e se saida...",
                                            "Confirmar", "Cancelar", Next("Confirmar_F3", 2), Next("Cancelar_F3", 1), false);
        default: return;
    }
}
