#pragma once
#include "engine/text/text_layout.h"
#include "engine/ui/events.h"
#include "engine/ui/graphic.h"

ENUM_NAMES(TextAlign, Left, Center, Right, Justified)

enum class VerticalAlign { Top, Middle, Bottom };
ENUM_NAMES(VerticalAlign, Top, Middle, Bottom)

// Letters in the interface. Nothing is measured before somebody asks for its size or it comes into sight.
class TextGraphic : public Graphic {
public:
    TextGraphic();

    const std::string& Text() const { return layout_.Text(); }
    void SetText(std::string text);
    void SetNumber(float value) { SetText(FormatNumber(value)); }
    void ClearText() { SetText({}); }

    std::string Icon() const;  // the name, where the text is one icon
    void SetIcon(const std::string& name);

    // A style of the theme: h1 to h4, body, small, tiny, or button. It sets size, weight and line spacing.
    const std::string& StyleName() const { return styleName_; }
    void SetStyleName(const std::string& name);

    float FontSize() const { return style_.size; }
    bool IsBold() const { return style_.bold; }
    bool IsItalic() const { return style_.italic; }
    bool IsUnderlined() const { return style_.underline; }
    TextAlign Align() const { return style_.align; }
    VerticalAlign GetVerticalAlign() const { return vertical_; }
    float LineSpacing() const { return style_.lineSpacing; }
    const std::string& Font() const { return style_.font; }
    bool HasTags() const { return style_.tags; }
    bool Wraps() const { return style_.wrap; }
    bool HasEllipsis() const { return style_.ellipsis; }
    void SetFontSize(float size);
    void SetBold(bool bold) { Change(style_.bold, bold); }
    void SetItalic(bool italic) { Change(style_.italic, italic); }
    void SetUnderlined(bool underlined) { Change(style_.underline, underlined); }
    void SetAlign(TextAlign align) { Change(style_.align, align); }
    void SetVerticalAlign(VerticalAlign align) { Change(vertical_, align); }
    void SetLineSpacing(float spacing) { Change(style_.lineSpacing, spacing); }
    void SetFont(const std::string& font) { Change(style_.font, font); }
    void SetTags(bool tags) { Change(style_.tags, tags); }
    void SetWrap(bool wrap) { Change(style_.wrap, wrap); }
    void SetEllipsis(bool ellipsis) { Change(style_.ellipsis, ellipsis); }

    // The largest letters that fit the rectangle, between the smallest size and the font size.
    bool BestFit() const { return bestFit_; }
    float SmallestSize() const { return smallestSize_; }
    void SetBestFit(bool on) { Change(bestFit_, on); }
    void SetSmallestSize(float size) { Change(smallestSize_, size); }
    float SizeInUse();

    // Without a canvas or a layout, too.
    float PreferredWidth() const;
    float PreferredHeight() const;                // at its present width
    float PreferredHeight(float width) const;

    const TextLayout& Layout();  // in the rectangle as it is now
    Vec2 UpperLeft();            // where the layout starts, in own coordinates

    void Paint(Painter& painter) override;
    float Wish(SizeKind kind, int axis) override;
    void OnCopied(const Component& original) override;

private:
    template <class T>
    void Change(T& value, const T& to) {
        if (value == to) return;
        value = to;
        StyleChanged();
    }
    void StyleChanged();
    const TextLayout& Measured() const;

protected:
    const TextPicture& PictureOf(LineRange lines);

private:
    TextStyle style_;
    std::string styleName_;
    VerticalAlign vertical_ = VerticalAlign::Middle;
    bool bestFit_ = false;
    float smallestSize_ = 10;

    mutable TextLayout layout_;
    TextPicture picture_;
    LineRange pictured_;
    mutable Vec2 laidOut_{-1};  // the size that the layout is for, with the present look
    bool isPictured_ = false;
};

// Captions of controls and other plain texts.
class Label : public TextGraphic {};

// Everything that authors write. Its links can be clicked, also where the label itself lets the pointer through.
class RichLabel : public TextGraphic, public IPointerEnter, public IPointerExit, public IPointerClick, public IChoosesEvents {
public:
    Event<const std::string&> onLink;

    std::string LinkAt(Vec2 local);  // its target; empty where there is none

    bool IsHit(Vec2 local) override;
    bool Takes(EventKind) const override { return onLink.HasListeners() || !onLink.Bound().empty(); }
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
};
