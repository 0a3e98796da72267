/*
 * Turns key strokes and pointer events into edits of a UTF-8 text, and keeps a label, a caret and
 * a scroll position in step with it. While the field has the focus, OnUpdate hands the strokes to
 * TakeStroke, which moves the caret or changes the text. Typing ends in Edited, code sets the text
 * through Replace, and both, like Undo, call Show, which fills the label and lets FollowCaret size
 * and slide it. Caret and anchor are byte offsets into the real text; ToShown and FromShown
 * translate them for the label's layout. TextCursor paints caret and selection from the same
 * offsets.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/platform/window.h"
#include "engine/ui/painter.h"
#include "engine/ui/popup_keys.h"
#include "engine/ui/utf8.h"

REGISTER_COMPONENT(InputField, BASE(Control), FIELD(label), FIELD(placeholder), FIELD(kind), FIELD(multiLine), FIELD(readOnly), FIELD(escapeRestores), FIELD(enterSubmits),
                   FIELD(characterLimit), FIELD(selectionColor), FIELD(caretColor), FIELD(onChange), FIELD(onEndEdit),
                   FIELD(onSubmit), InputField::Register, SHORTHAND(hint, Hint, SetHint), METHOD(SetText), METHOD(SetTextSilently), METHOD(Clear), METHOD(Focus),
                   METHOD(SelectAll), OPEN_TO_CONTENT);
REGISTER_COMPONENT(TextCursor, BASE(Graphic));

// The focus goes to the popup around the field, whose keys then work; unless a message has taken it already.
static void Leave(const SceneObject* field) {
    if (FocusedObject() != field) return;
    const auto* popup = field->GetNearest<PopupKeys>();
    SetFocus(popup ? popup->object : nullptr);
}

// `text` is what the field holds, not its caption.
void InputField::Register(ClassInfo& info) {
    // What writes through this offset goes past Replace, so onChange stays silent; OnEnable and
    // OnFieldsChanged bring the label up to date.
    info.AddField({"text", &TypeOf<std::string>(), registration::OffsetOf<InputField>(&InputField::text_)});
}

// ---- the text ----

void InputField::Replace(const std::string& text, bool tell) {
    // The same text again keeps caret, selection and undo steps, and a handler of onChange that
    // sets the text it was given doesn't call itself forever.
    if (text == text_) return;
    text_ = text;
    // The caret keeps its place as far as the new text allows, but must not stand inside a
    // character: at 2 in "aé", whose é takes bytes 1 and 2, it goes back to 1.
    caret_ = anchor_ = std::min(caret_, text_.size());
    while (caret_ > 0 && !IsCharacterStart(text_, caret_)) --caret_;
    anchor_ = caret_;
    // The kept moments belong to the former text, so Undo can't go back beyond a text set by code.
    past_.clear();
    Show();
    if (tell) onChange(text_);
}

void InputField::Edited(std::string text, size_t caret) {
    // Typing "a" over a selected "a" changes nothing: the selection goes, but there is no undo
    // step and no message.
    if (text == text_) return MoveCaret(caret, false);
    constexpr size_t kMostMoments = 200;
    past_.push_back({text_, caret_});
    // Each moment is a whole copy of the text, so the oldest goes when there are more than 200.
    if (past_.size() > kMostMoments) past_.erase(past_.begin());
    text_ = std::move(text);
    caret_ = anchor_ = caret;
    Show();
    onChange(text_);
}

void InputField::Undo() {
    if (past_.empty()) return;
    // A copy, since pop_back destroys the entry. Nothing is pushed in return, so an undone change
    // can't be brought back.
    const Moment moment = past_.back();
    past_.pop_back();
    text_ = moment.text;
    caret_ = anchor_ = moment.caret;
    Show();
    onChange(text_);
}

// Point and comma count as the same mark: "1.5" takes neither a second time. A minus fits only at
// the very start, and only once.
static bool FitsNumber(const std::string& text, size_t at, char32_t typed, bool whole) {
    if (typed >= '0' && typed <= '9') return true;
    if (typed == '-') return at == 0 && text.find('-') == std::string::npos;
    return !whole && (typed == '.' || typed == ',') && text.find_first_of(".,") == std::string::npos;
}

// Tries the characters on a copy of the text without the selection, and inserts each accepted one
// there, so that the next is judged by the text as it would then be. What is selected makes room:
// with a limit of 5 and "ell" selected in "hello", three characters fit.
std::string InputField::Allowed(std::string_view typed) const {
    std::string text = text_;
    const size_t start = SelectionStart();
    text.erase(start, SelectionEnd() - start);
    std::string allowed;
    // The limit counts characters, not bytes. A text that is over it already gives a negative
    // room, and the loop takes nothing.
    int room = characterLimit > 0 ? characterLimit - int(CountCharacters(text)) : INT32_MAX;
    for (size_t at = 0; at < typed.size() && room > 0;) {
        char32_t character = NextCharacter(typed, at);
        // Without the carriage return, a pasted Windows line end becomes one line break and not
        // two.
        if (character == '\r' || (character < ' ' && character != '\n' && character != '\t')) continue;
        // In a field of one line, a pasted "a", line break, "b" becomes "a b". This comes before
        // the number check, which then refuses the space.
        if (!multiLine && (character == '\n' || character == '\t')) character = ' ';
        const size_t place = start + allowed.size();
        const bool isNumber = kind == InputKind::Integer || kind == InputKind::Number;
        if (isNumber && !FitsNumber(text, place, character, kind == InputKind::Integer)) continue;
        if (validator) character = validator(text, place, character);
        if (!character) continue;
        const std::string piece = ToUtf8(character);
        text.insert(place, piece);
        allowed += piece;
        --room;
    }
    return allowed;
}

void InputField::Insert(std::string_view typed) {
    const std::string allowed = Allowed(typed);
    if (allowed.empty() && caret_ == anchor_) return;
    std::string text = text_;
    const size_t start = SelectionStart();
    text.replace(start, SelectionEnd() - start, allowed);
    Edited(std::move(text), start + allowed.size());
}

void InputField::Erase(size_t from, size_t to) {
    std::string text = text_;
    text.erase(from, to - from);
    Edited(std::move(text), from);
}

std::string InputField::Hint() const {
    const auto* text = placeholder ? placeholder->As<TextGraphic>() : nullptr;
    return text ? text->Text() : std::string();
}

void InputField::SetHint(const std::string& hint) {
    if (auto* text = placeholder ? placeholder->As<TextGraphic>() : nullptr) text->SetText(hint);
}

// ---- places in the text ----

static constexpr std::string_view kDot = "\u2022";

// The label of a password holds one dot of three bytes for each character: behind "aé", byte 3 of
// the text, two characters are shown, so the result is 6.
size_t InputField::ToShown(size_t byte) const {
    return kind == InputKind::Password ? CountCharacters(std::string_view(text_).substr(0, byte)) * kDot.size() : byte;
}

// The way back: shown byte 6 is two dots, and two steps through "aé" end at byte 3. A place beyond
// the end gives the end.
size_t InputField::FromShown(size_t byte) const {
    if (kind != InputKind::Password) return std::min(byte, text_.size());
    size_t at = 0;
    for (size_t count = byte / kDot.size(); count > 0 && at < text_.size(); --count) NextCharacter(text_, at);
    return at;
}

size_t InputField::IndexAt(Vec2 screenPoint) const {
    const auto local = label ? ScreenToLocal(label->Box(), screenPoint) : std::nullopt;
    // The layout counts from the upper left corner of the text. Without a label or a local point
    // the caret stays where it is.
    return local ? FromShown(label->Layout().IndexAt(*local - label->UpperLeft())) : caret_;
}

void InputField::MoveCaret(size_t to, bool keepAnchor) {
    caret_ = std::min(to, text_.size());
    if (!keepAnchor) anchor_ = caret_;
    FollowCaret();
    if (cursor_) cursor_->Blink(true);
}

void InputField::Select(size_t from, size_t to) {
    // The anchor has to be set first, since MoveCaret keeps it and scrolls to the other end.
    anchor_ = std::min(from, text_.size());
    MoveCaret(to, true);
}

void InputField::MoveLine(int lines, bool keepAnchor) {
    if (!label) return;
    const Rect caret = label->Layout().Caret(ToShown(caret_));
    // Aims at the middle of the neighbouring line; y grows upwards, so a line down is subtracted.
    // The x comes from the present caret, so a way through a short line loses the former column.
    const Vec2 target(caret.min.x, caret.Center().y - caret.Size().y * float(lines));
    MoveCaret(FromShown(label->Layout().IndexAt(target)), keepAnchor);
}

// ---- keys ----

void InputField::Step(bool forward, const KeyStroke& stroke) {
    // A plain arrow key only drops the selection, at the edge it points to: with "ell" selected in
    // "hello", Right goes to 4 and Left to 1.
    if (!stroke.shift && caret_ != anchor_ && !stroke.control) return MoveCaret(forward ? SelectionEnd() : SelectionStart(), false);
    const TextLayout& layout = label->Layout();
    const size_t at = ToShown(caret_);
    // Steps are measured in the shown text. In a password the layout knows only dots, so Control
    // can't tell where its words end.
    const size_t to = stroke.control ? (forward ? layout.NextWord(at) : layout.PreviousWord(at))
                                     : (forward ? layout.Next(at) : layout.Previous(at));
    MoveCaret(FromShown(to), stroke.shift);
}

void InputField::TakeCommand(const KeyStroke& stroke) {
    // A password can't be copied or cut, but pasting into it and undoing work. A field that is
    // read only can still be copied from.
    const bool canCopy = kind != InputKind::Password && caret_ != anchor_;
    switch (stroke.key) {
        case Key::A: return SelectAll();
        case Key::C:
            if (canCopy) SetClipboardText(SelectedText());
            return;
        case Key::X:
            if (!canCopy || readOnly) return;
            SetClipboardText(SelectedText());
            return Erase(SelectionStart(), SelectionEnd());
        case Key::V:
            if (!readOnly) Insert(ClipboardText());
            return;
        case Key::Z:
            if (!readOnly) Undo();
            return;
        default: return;
    }
}

void InputField::TakeStroke(const KeyStroke& stroke) {
    // A stroke that carries text is typing, whatever its key is; a field that is read only
    // swallows it.
    if (!stroke.text.empty()) {
        if (!readOnly) Insert(stroke.text);
        return;
    }
    const bool erases = stroke.key == Key::Backspace || stroke.key == Key::Delete;
    if (erases && !readOnly) {
        // Without a selection, the step with Shift held selects the character to erase, or the
        // word with Control. At the end of the text nothing gets selected, and Edited then finds
        // no change.
        if (caret_ == anchor_) Step(stroke.key == Key::Delete, {.shift = true, .control = stroke.control});
        return Erase(SelectionStart(), SelectionEnd());
    }
    const bool atAll = stroke.control || !multiLine;
    switch (stroke.key) {
        case Key::Left: return Step(false, stroke);
        case Key::Right: return Step(true, stroke);
        case Key::Up: return multiLine ? MoveLine(-1, stroke.shift) : MoveCaret(0, stroke.shift);
        case Key::Down: return multiLine ? MoveLine(1, stroke.shift) : MoveCaret(text_.size(), stroke.shift);
        case Key::Home: {
            // The search starts one before the caret, so that a break right before it counts: in
            // "ab\ncd" both 3 and 4 lead to 3.
            const size_t line = text_.rfind('\n', caret_ ? caret_ - 1 : 0);
            return MoveCaret(atAll || line == std::string::npos || !caret_ ? 0 : line + 1, stroke.shift);
        }
        // Without a further line break, find gives the largest number there is, which min turns
        // into the end of the text.
        case Key::End: return MoveCaret(atAll ? text_.size() : std::min(text_.find('\n', caret_), text_.size()), stroke.shift);
        case Key::Enter:
            // The order decides: this keeps the focus and also goes for fields of several lines.
            // Otherwise such a field takes a line break if it can be written in, and any other
            // submits and gives up the focus.
            if (enterSubmits && !stroke.shift) return onSubmit(text_);
            if (multiLine && !readOnly) return Insert("\n");
            onSubmit(text_);
            return Leave(object);
        case Key::Escape: return OnCancel();
        default:
            if (stroke.control) TakeCommand(stroke);
    }
}

// When a field got the focus last. The key that brought it there isn't meant for that field, too: Enter in a form would
// run through all of it and submit it half written.
static int focusFrame = -1;

static bool IsForField(const KeyStroke& stroke) {
    if (stroke.key == Key::Tab) return false;
    // In the frame of the focus only Enter and Escape are held back; letters typed in it still
    // arrive.
    return focusFrame != FrameNumber() || (stroke.key != Key::Enter && stroke.key != Key::Escape);
}

void InputField::OnUpdate() {
    if (!isEditing_) return;
    if (!IsUsable()) return SetFocus(nullptr);
    // A copy, so that handlers called in the loop can't change the list under it.
    const std::vector<KeyStroke> strokes = Input().keyboard.strokes;
    for (const KeyStroke& stroke : strokes) {
        // Asked again for each stroke, because one such as Enter may end the typing; the rest of
        // the frame's strokes are then dropped.
        if (isEditing_ && IsForField(stroke)) TakeStroke(stroke);
    }
    const RectTransform* window = label ? label->Box().ParentRect() : nullptr;
    // A layout can resize the window without any edit, which may push the caret out of sight.
    if (window && window->Size() != room_) FollowCaret();
    if (cursor_) cursor_->Blink(std::fmod(RealTime(), 1.0f) < 0.55f);
}

// ---- focus and pointer ----

void InputField::OnFocusGained(bool byKeyboard) {
    if (!IsUsable()) return;
    // Must be set before Show, as FollowCaret scrolls to the caret only during editing.
    isEditing_ = true;
    focusFrame = FrameNumber();
    textBefore_ = text_;
    // Reached by keyboard, the whole text is selected, so that typing replaces it.
    if (byKeyboard) SelectAll();
    PlaceCursor();
    Show();
    ShowState();
    const Rect area = static_cast<RectTransform*>(transform)->WorldRect();
    SetTextInput(true, area.min);  // a keyboard on the screen leaves it free
}

void InputField::OnFocusLost() {
    Control::OnFocusLost();
    EndEditing();
}

void InputField::EndEditing() {
    // Both the loss of the focus and OnDisable come here; the flag lets onEndEdit go out once for
    // each time of editing.
    if (!isEditing_) return;
    isEditing_ = false;
    anchor_ = caret_;
    if (cursor_) cursor_->SetEnabled(false);
    SetTextInput(false);
    ShowState();
    onEndEdit(text_);
}

void InputField::OnCancel() {
    // This happens while the field is still editing, so onChange comes before onEndEdit if the
    // text differs.
    if (escapeRestores) SetText(textBefore_);
    Leave(object);
    // The search begins at the parent, since the field is an ICancel itself.
    ICancel* around = enterSubmits && object->Parent() ? object->Parent()->GetNearest<ICancel>() : nullptr;
    if (around) around->OnCancel();
}

void InputField::OnPointerEnter(PointerEvent& event) {
    Control::OnPointerEnter(event);
    if (!event.IsTouch() && IsUsable()) SetCursor(Cursor::Text);
}

void InputField::OnPointerExit(PointerEvent& event) {
    Control::OnPointerExit(event);
    SetCursor(Cursor::Arrow);
}

void InputField::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    // A mouse sets the caret on the press, so that a drag selects from there. A finger sets it
    // only with the click.
    if (!event.IsTouch()) PlaceCaret(event);
}

void InputField::OnPointerClick(PointerEvent& event) {
    if (event.IsTouch()) PlaceCaret(event);
}

void InputField::PlaceCaret(const PointerEvent& event) {
    if (!isEditing_ || !label || event.button != PointerButton::Left) return;
    const size_t at = IndexAt(event.position);
    if (event.clicks == 2) {
        const TextLayout& layout = label->Layout();
        // Goes to the end of the word first and from there back to its start, so the caret ends up
        // behind the word.
        const size_t end = layout.NextWord(ToShown(at));
        return Select(FromShown(layout.PreviousWord(end)), FromShown(end));
    }
    if (event.clicks > 2) return SelectAll();
    MoveCaret(at, Input().keyboard.Held(Key::LeftShift) || Input().keyboard.Held(Key::RightShift));
}

void InputField::OnDrag(PointerEvent& event) {
    // The anchor stays where the press put it. After a double click the drag is ignored, which
    // keeps the word selected.
    if (isEditing_ && event.clicks < 2) MoveCaret(IndexAt(event.position), true);
}

void InputField::OnScroll(PointerEvent& event) {
    const RectTransform* window = label ? label->Box().ParentRect() : nullptr;
    const float most = window ? label->Box().Height() - window->Height() : 0;
    if (multiLine && most > 0) {
        const float before = scroll_.y;
        scroll_.y = std::clamp(scroll_.y - event.wheel.y * label->FontSize() * 3, 0.0f, most);
        label->Box().SetAnchoredPosition({0, scroll_.y});
        // Only a wheel that moved the text is used up here; at either end, or if all of it fits,
        // the event goes to what scrolls around the field.
        if (scroll_.y != before) return;
    }
    SendEvent(events::Nearest<IScroll>(object->Parent()), &IScroll::OnScroll, event);
}

// ---- how it looks ----

void InputField::OnEnable() {
    Control::OnEnable();
    Show();
    // A field that is merely shown as pressed gets its cursor without being edited, with the caret
    // at the end.
    if (shownAs != ShownAs::Pressed) return;
    PlaceCursor();
    MoveCaret(text_.size(), false);
}

void InputField::OnDisable() {
    EndEditing();
    Control::OnDisable();
}

void InputField::OnFieldsChanged() {
    Control::OnFieldsChanged();
    Show();
}

void InputField::Show() {
    if (placeholder) placeholder->SetEnabled(text_.empty());
    if (!label) return;
    // What the user writes must appear letter by letter and not be read as markup, or places in
    // label and text would differ.
    label->SetTags(false);
    label->SetWrap(multiLine);
    if (kind == InputKind::Password) {
        std::string dots;
        for (size_t i = CountCharacters(text_); i > 0; --i) dots += kDot;
        label->SetText(dots);
    } else {
        label->SetText(text_);
    }
    FollowCaret();
}

// The label is as large as its text, and slides behind the window that its parent is.
void InputField::FollowCaret() {
    const RectTransform* window = label ? label->Box().ParentRect() : nullptr;
    // An inactive field is left alone; OnEnable comes back here through Show.
    if (!window || !object->IsActive()) return;
    RectTransform& box = label->Box();
    const Vec2 room = room_ = window->Size();
    constexpr float kCaretRoom = 4;
    box.SetAnchors({0, 1}, {multiLine ? 1.0f : 0.0f, 1});  // lines break anew when a layout changes the window
    box.SetPivot({0, 1});
    // One line grows with its text: in a window of 100, a text of 150 makes the label 154 wide,
    // and it can slide by 54. Several lines wrap at the window and grow downwards.
    const float width = multiLine ? room.x : std::max(room.x, label->PreferredWidth() + kCaretRoom);
    const float height = multiLine ? std::max(room.y, label->PreferredHeight(width)) : room.y;
    box.SetSizeDelta({multiLine ? 0 : width, height});
    if (isEditing_) {
        const Vec2 start = label->UpperLeft() - Vec2(box.LocalRect().min.x, box.LocalRect().max.y);
        const Rect caret = label->Layout().Caret(ToShown(caret_));
        // From here on lengths count down from the label's upper edge, hence the changed signs.
        const float left = start.x + caret.min.x, top = -(start.y + caret.max.y), bottom = -(start.y + caret.min.y);
        // Slides no further than needed. In a window of 100, a caret at 130 moves a scroll of 0 to
        // 34; back at 20, it pulls it to 20.
        scroll_.x = std::clamp(scroll_.x, left - room.x + kCaretRoom, std::max(left, 0.0f));
        // For a caret taller than the window the limits would cross, which clamp doesn't allow.
        if (bottom - top < room.y) scroll_.y = std::clamp(scroll_.y, bottom - room.y, std::max(top, 0.0f));
    }
    // After text was erased, this takes back a scroll that would leave an empty strip at the end.
    scroll_ = glm::clamp(scroll_, Vec2(0), glm::max(Vec2(width, height) - room, Vec2(0)));
    box.SetAnchoredPosition({-scroll_.x, scroll_.y});
}

void InputField::PlaceCursor() {
    if (!label) return;
    if (!cursor_) {
        // As a child of the label the cursor slides along with it, and can paint in the
        // coordinates of the label's layout.
        auto* holder = SceneObject::Create("Cursor", label->object);
        cursor_ = holder->Add<TextCursor>();
        cursor_->field = this;
        cursor_->Box().SetPivot({0, 1});  // the label's
        cursor_->Box().Fill();
    }
    cursor_->SetEnabled(true);
    cursor_->Blink(true);
}

void TextCursor::Blink(bool visible) {
    // OnUpdate calls this in each frame, but only a real switch has to be painted anew.
    if (visible == isVisible_) return;
    isVisible_ = visible;
    MarkChanged();
}

void TextCursor::Paint(Painter& painter) {
    if (!field || !field->label) return;
    TextGraphic& label = *field->label;
    const Vec2 start = label.UpperLeft();
    const TextLayout& layout = label.Layout();
    Color selected = field->selectionColor;
    selected.a *= 0.6f;  // it lies above the letters
    for (const Rect& part : layout.Selection(field->ToShown(field->SelectionStart()), field->ToShown(field->SelectionEnd()))) {
        painter.Shape({part.min + start, part.max + start}, {.fill = selected});
    }
    // Without writing there is no caret, but the selection above stays visible for copying.
    if (!isVisible_ || field->readOnly) return;
    const Rect caret = layout.Caret(field->ToShown(field->caret_));
    painter.Shape({caret.min + start, Vec2(caret.min.x + 2, caret.max.y) + start}, {.fill = field->caretColor});
}
