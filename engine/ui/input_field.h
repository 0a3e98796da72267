#pragma once
#include "engine/platform/input.h"
#include "engine/ui/control.h"

class TextCursor;

enum class InputKind { Text, Password, Integer, Number };
ENUM_NAMES(InputKind, Text, Password, Integer, Number)

// A field to write in. Its `label` shows the text inside the label's parent, and moves so that the caret stays in sight.
class InputField : public Control,
                   public IPointerClick,
                   public IPotentialDrag,
                   public IDrag,
                   public IScroll,
                   public ICancel,
                   public ITyping,
                   public IChoosesEvents {
public:
    Ref<TextGraphic> label;
    Ref<Graphic> placeholder;  // seen while there is no text
    InputKind kind = InputKind::Text;
    bool multiLine = false;
    bool readOnly = false;
    bool escapeRestores = true;  // Escape brings back the former text; otherwise it only ends the typing
    // For messages: Enter submits and the focus stays, Shift+Enter begins a new line, Escape also goes to what is around.
    bool enterSubmits = false;
    int characterLimit = 0;  // 0: none
    Color selectionColor = Color::FromBytes(175, 213, 216), caretColor = Color::FromBytes(11, 107, 117);

    Event<const std::string&> onChange;   // by the user or by code, on a real change only
    Event<const std::string&> onEndEdit;  // the focus went, or Enter in a field of one line
    Event<const std::string&> onSubmit;   // Enter in a field of one line

    // Decides about each typed character: another one, or 0 for none.
    using Validator = std::function<char32_t(const std::string& text, size_t at, char32_t typed)>;
    Validator validator;

    const std::string& Text() const { return text_; }
    void SetText(const std::string& text) { Replace(text, true); }
    void SetTextSilently(const std::string& text) { Replace(text, false); }
    void Clear() { SetText({}); }
    std::string Hint() const;  // what stands there while there is no text
    void SetHint(const std::string& hint);
    void Focus() { SetFocus(object); }
    bool IsOn() const override { return isEditing_ || shownAs == ShownAs::Pressed; }
    bool IsTyping() const override { return isEditing_; }

    // Bytes in the text; the selection goes from the anchor to the caret.
    size_t Caret() const { return caret_; }
    size_t Anchor() const { return anchor_; }
    void Select(size_t from, size_t to);
    void SelectAll() { Select(0, text_.size()); }
    std::string SelectedText() const { return text_.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnFieldsChanged() override;
    void OnFocusGained(bool byKeyboard) override;
    void OnFocusLost() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    bool Takes(EventKind kind) const override { return isEditing_ || (kind != EventKind::Drag && kind != EventKind::PotentialDrag); }
    void OnPotentialDrag(PointerEvent& event) override { event.useThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void OnCancel() override;

    static void Register(ClassInfo& info);

private:
    friend class TextCursor;
    struct Moment {
        std::string text;
        size_t caret;
    };

    size_t SelectionStart() const { return std::min(caret_, anchor_); }
    size_t SelectionEnd() const { return std::max(caret_, anchor_); }
    size_t ToShown(size_t byte) const;  // a password is shown as dots
    size_t FromShown(size_t byte) const;
    size_t IndexAt(Vec2 screenPoint) const;

    void Replace(const std::string& text, bool tell);
    void Insert(std::string_view typed);
    void Erase(size_t from, size_t to);
    void Edited(std::string text, size_t caret);
    std::string Allowed(std::string_view typed) const;
    void TakeStroke(const KeyStroke& stroke);
    void TakeCommand(const KeyStroke& stroke);
    void MoveCaret(size_t to, bool keepAnchor);
    void MoveLine(int lines, bool keepAnchor);
    void Step(bool forward, const KeyStroke& stroke);
    void Undo();
    void EndEditing();
    void Show();
    void FollowCaret();
    void PlaceCursor();
    void PlaceCaret(const PointerEvent& event);

    std::string text_, textBefore_;
    size_t caret_ = 0, anchor_ = 0;
    bool isEditing_ = false;
    std::vector<Moment> past_;
    Ref<TextCursor> cursor_;
    Vec2 scroll_{0};
    Vec2 room_{0};  // of the window when the caret was last followed
};

// The caret and the selection of a field.
class TextCursor : public Graphic {
public:
    Ref<InputField> field;

    void Blink(bool visible);
    void Paint(Painter& painter) override;

private:
    bool isVisible_ = true;
};
