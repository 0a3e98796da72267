#pragma once
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"

// What a template of a message box carries: it takes the texts and actions by their number.
class UIMHolder : public Component {
public:
    struct UIMButton {
        Ref<TextGraphic> buttonText;
        Ref<Button> buttonHolder;
        Ref<UIMHolder> holder;
        Callback<> targetFunction;

        void Run();
        void SetText(const std::string& text);
        void SetFunction(Callback<> function) { targetFunction = std::move(function); }
    };
    bool initilized = false;
    bool reusable = false;  // hidden instead of destroyed

    virtual void SetText(const std::string& text, int code) = 0;
    virtual void SetButton(Callback<> function, const std::string& text, int code) = 0;
    virtual void ButtonClicked(UIMButton& callerButton) = 0;
    virtual void Init();
    virtual void Initialize() = 0;
    void OnCreate() override;
};

// Knows its texts and buttons from the template, or else by looking through it: the first plain label directly below a
// button is that button's own, all others are texts.
class UIMSimple : public UIMHolder, public ICancel {
public:
    std::vector<UIMButton> buttons;
    std::vector<Ref<TextGraphic>> texts;

    void SetText(const std::string& text, int code) override;  // after the texts come the buttons' labels
    void SetButton(Callback<> function, const std::string& text, int code) override;
    void ButtonClicked(UIMButton& callerButton) override;
    void Initialize() override;
    void ScanObject(SceneObject* target, int parentButton = -1);
    void OnEnable() override;
    void OnCancel() override;  // presses the last button

private:
    Button* LastButton() const { return buttons.empty() ? nullptr : buttons.back().buttonHolder.Get(); }
    void Listen(int button);
};

// The message boxes of the scene-based lessons, from the templates of a style folder of their own.
class UIMessager : public Component {
public:
    static std::string defaultStyle;  // "Style-Default"
    static Ref<SceneObject> currentAlertGO;
    static bool shouldRegisterAlert;  // the next box is one that a later alert replaces

    std::string currentStyle;
    Ref<Canvas> targetCanvas;

    static UIMessager* Instance();  // one per scene, made on first use
    static void SetStyle(const std::string& style) { Instance()->currentStyle = style; }
    static void SetDefaultStyle(const std::string& style);
    static Canvas* GetTargetCanvas() { return Instance()->targetCanvas; }

    static void ShowMessage(const std::string& text, bool block) { ShowMessage(text, "Ok", block); }
    static void ShowMessage(const std::string& text, const std::string& ok, bool block) { ShowMessage(text, ok, {}, block); }
    static void ShowMessage(const std::string& text, const std::string& ok, Callback<> action, bool block);

    static void ShowAlert(const std::string& text, bool block, bool overridable = false) { ShowAlert(text, {}, block, overridable); }
    static void ShowAlert(const std::string& text, Callback<> action, bool block, bool overridable = false);

    static void ShowOkCancel(const std::string& title, const std::string& text, const std::string& okText,
                             const std::string& cancelText, Callback<> okAction, Callback<> cancelAction, bool block);

    static void ShowCustomMessage(const std::vector<std::string>& texts, const std::vector<Callback<>>& actions,
                                  const std::string& boxTemplate);
    static void ShowCustomMessage(const std::vector<std::string>& texts, const std::vector<Callback<>>& actions,
                                  const std::string& boxTemplate, const std::string& style);
    static SceneObject* GetResource(const std::string& style, const std::string& boxTemplate);

private:
    static Ref<UIMessager> _instance;
};

// Shows one box after the other, to try them.
class UIMTest : public Component {
public:
    void OnStart() override;

private:
    Callback<> Next(std::string remark, int box);
    void ShowBox(int box);
};
