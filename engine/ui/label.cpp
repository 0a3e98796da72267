/*
 * Lays out, measures and paints text, and finds the links in it. Setters only mark the layout as
 * outdated; the work happens in Layout() when a size, a picture or a link is asked for. One
 * TextLayout serves both for measuring at the full font size and for the final fit into the
 * rectangle, so laidOut_ records which box it is valid for. The picture made from it is kept
 * separately, for one range of lines.
 */
#include "engine/ui/label.h"

#include <algorithm>
#include <cmath>

#include "engine/data/theme.h"
#include "engine/platform/window.h"
#include "engine/ui/painter.h"

REGISTER_COMPONENT(TextGraphic, BASE(Graphic), PROPERTY(text, Text, SetText), SHORTHAND(icon, Icon, SetIcon),
                   PROPERTY(size, FontSize, SetFontSize),
                   PROPERTY(bold, IsBold, SetBold), PROPERTY(italic, IsItalic, SetItalic),
                   PROPERTY(underline, IsUnderlined, SetUnderlined), PROPERTY(align, Align, SetAlign),
                   PROPERTY(verticalAlign, GetVerticalAlign, SetVerticalAlign),
                   PROPERTY(lineSpacing, LineSpacing, SetLineSpacing), PROPERTY(font, Font, SetFont),
                   PROPERTY(tags, HasTags, SetTags), PROPERTY(wrap, Wraps, SetWrap),
                   PROPERTY(ellipsis, HasEllipsis, SetEllipsis), PROPERTY(bestFit, BestFit, SetBestFit),
                   PROPERTY(smallestSize, SmallestSize, SetSmallestSize), SHORTHAND(style, StyleName, SetStyleName),
                   METHOD(SetText), METHOD(SetNumber), METHOD(ClearText), METHOD(SetFontSize), METHOD(SetBold),
                   METHOD(SetItalic), METHOD(SetUnderlined));
REGISTER_COMPONENT(Label, BASE(TextGraphic), OPEN_TO_CONTENT);
REGISTER_COMPONENT(RichLabel, BASE(TextGraphic), FIELD(onLink), OPEN_TO_CONTENT);

// Tags know the theme: <color=primary>, <style=h2>.
static bool ConnectTheme() {
    SetTextColorNames([](std::string_view name) -> std::optional<Color> {
        const auto value = ThemeValue(name.starts_with('@') ? name.substr(1) : name);
        return value ? ParseColor(*value) : std::nullopt;
    });
    // Without a usable body size no styles are defined, since the others are given as a share of
    // it and would be divided by zero.
    const float body = ParseNumber(ThemeValue("body").value_or("")).value_or(0);
    for (const char* name : {"h1", "h2", "h3", "h4", "body", "small", "tiny"}) {
        const auto size = ParseNumber(ThemeValue(name).value_or(""));
        // With body 20 and h1 40 this defines h1 as "<b><size=200%>".
        if (size && body > 0) DefineTextStyle(name, Concat(name[0] == 'h' ? "<b>" : "", "<size=", std::lround(*size / body * 100), "%>"));
    }
    return true;
}

TextGraphic::TextGraphic() {
    // Runs once, when the first text is made.
    [[maybe_unused]] static const bool isConnected = ConnectTheme();
    const auto ink = ThemeValue("ink");
    SetColor(ink ? ParseColor(*ink).value_or(Color{0, 0, 0, 1}) : Color{0, 0, 0, 1});
}

// ---- settings ----

void TextGraphic::SetText(std::string text) {
    // Keeps the layout and the picture when the same text is set again, even in every frame.
    if (text == layout_.Text()) return;
    layout_.SetText(std::move(text));
    laidOut_ = Vec2(-1);  // another size may fit
    isPictured_ = false;
    MarkLayout();
}

static constexpr std::string_view kIconTag = "<icon=";

void TextGraphic::SetIcon(const std::string& name) { SetText(name.empty() ? name : Concat(kIconTag, name, ">")); }

std::string TextGraphic::Icon() const {
    const std::string& text = Text();
    // The first ">" must be the last character. "<icon=star>" gives "star": 4 characters from
    // position 6. "<icon=star> Go" is ordinary text and gives an empty name.
    const bool isIcon = text.starts_with(kIconTag) && text.find('>') == text.size() - 1;
    return isIcon ? text.substr(kIconTag.size(), text.size() - kIconTag.size() - 1) : std::string();
}

void TextGraphic::SetFontSize(float size) {
    // Zero, negative and non-finite sizes are ignored and the old size stays. Wish divides by this
    // value.
    if (IsFinite(size) && size > 0) Change(style_.size, size);
}

void TextGraphic::SetStyleName(const std::string& name) {
    // Stored before the theme is asked, so StyleName() also returns a name that the theme lacks.
    // An empty name leaves the look as it is.
    styleName_ = name;
    if (name.empty()) return;
    // Every name that starts with h counts as a heading. A button takes the size of "small" with
    // the weight and line spacing of a heading.
    const bool isHeading = name.starts_with('h'), isButton = name == "button";
    const auto size = ThemeValue(isButton ? "small" : name);
    const auto spacing = ThemeValue(isHeading || isButton ? "headingLine" : "textLine");
    if (!size) return LogWarning("Label: the theme has no text style \"", name, "\"");
    // Overwrites size, line spacing and weight, so values that are to differ from the style must
    // be set after it.
    SetFontSize(ParseNumber(*size).value_or(style_.size));
    SetLineSpacing(spacing ? ParseNumber(*spacing).value_or(1.2f) : 1.2f);
    SetBold(isHeading || isButton);
}

// Takes over the name alone. Applying the style again would overwrite a size or weight that was
// set separately.
void TextGraphic::OnCopied(const Component& original) { styleName_ = static_cast<const TextGraphic&>(original).styleName_; }

void TextGraphic::StyleChanged() {
    laidOut_ = Vec2(-1);
    isPictured_ = false;
    MarkLayout();
}

// ---- sizes ----

// With the full font size, whatever fits the rectangle.
const TextLayout& TextGraphic::Measured() const {
    TextStyle style = style_;
    style.color = GetColor();
    // Best fit may have left smaller letters in the layout, which then differs from style_. In
    // that case the full size is put back, and the box is marked as outdated so that Layout() fits
    // the text again.
    if (style == layout_.Style()) return layout_;
    layout_.SetStyle(style);
    laidOut_ = Vec2(-1);
    return layout_;
}

// Rounded up, so that a text just fits the width that it asked for.
float TextGraphic::PreferredWidth() const { return std::ceil(Measured().PreferredSize().x); }

float TextGraphic::PreferredHeight(float width) const {
    return std::ceil(Measured().HeightAt(style_.wrap ? width : TextLayout::kUnlimited));
}

float TextGraphic::PreferredHeight() const { return PreferredHeight(Box().Width()); }

float TextGraphic::Wish(SizeKind kind, int axis) {
    // Rather too large for its place than over its neighbours; only what adapts to its place may shrink.
    const bool adapts = bestFit_ || style_.ellipsis || (axis == 0 && style_.wrap && Icon().empty());
    // -1 stands for no wish. A text that cannot adapt asks for its preferred size as its minimum
    // too.
    if (kind == SizeKind::Flexible || (kind == SizeKind::Min && adapts)) return -1;
    if (kind == SizeKind::Words && adapts && axis == 0) {
        // The longest word is measured at the full size and scaled down. With a font size of 20, a
        // smallest size of 10 and a word 120 wide, the wish is 60.
        const float smallest = bestFit_ ? std::min(smallestSize_ / style_.size, 1.0f) : 1;
        return style_.ellipsis || !style_.wrap ? -1 : std::ceil(Measured().LongestWord() * smallest);
    }
    // Makes the next Layout() fit the text into its box anew, even if the box has kept its size.
    laidOut_ = Vec2(-1);
    return axis == 0 ? PreferredWidth() : PreferredHeight();
}

float TextGraphic::SizeInUse() { return Layout().Style().size; }

const TextLayout& TextGraphic::Layout() {
    const Vec2 size = Box().Size();
    // The colour is compared as well because it is part of the layout's style; a new colour needs
    // a new picture.
    if (size == laidOut_ && GetColor() == layout_.Style().color) return layout_;
    // Goes back to the full font size first, so that best fit can also grow again when the box
    // does.
    Measured();
    if (bestFit_) {
        TextStyle style = layout_.Style();
        // The lower bound never exceeds the font size: with a smallest size of 10 and a font size
        // of 8, both bounds are 8.
        style.size = layout_.BestSize(size, std::min(smallestSize_, style.size), style.size);
        layout_.SetStyle(style);
    }
    // Height is a limit just for the ellipsis. Other texts may run out of the box.
    layout_.SetBox(size.x, style_.ellipsis ? size.y : TextLayout::kUnlimited);
    laidOut_ = size;
    isPictured_ = false;
    return layout_;
}

// What is too long for its rectangle starts at the top all the same.
Vec2 TextGraphic::UpperLeft() {
    const ::Rect area = Box().LocalRect();
    // With a box 100 high and a text of 60, the spare 40 moves a centred text down by 20. A text
    // of 130 gives -30, which counts as 0.
    const float spare = area.Size().y - Layout().Size().y;
    const float share = vertical_ == VerticalAlign::Top ? 0 : vertical_ == VerticalAlign::Middle ? 0.5f : 1;
    return {area.min.x, area.max.y - std::max(0.0f, spare) * share};
}

// ---- drawing ----

void TextGraphic::Paint(Painter& painter) {
    if (layout_.Text().empty() || GetColor().a <= 0) return;
    // Calls Layout(), so the layout_ used below is up to date. This must stay ahead of
    // LinesBetween.
    const Vec2 start = UpperLeft();
    const ::Rect seen = painter.SeenArea();
    const LineRange lines = layout_.LinesBetween(seen.max.y - start.y, seen.min.y - start.y);
    // The layout's style already carries the colour, so the painter gets plain white.
    painter.Text(PictureOf(lines), start, Color{1, 1, 1, 1});
}

// Kept as long as the same lines are in sight.
const TextPicture& TextGraphic::PictureOf(LineRange lines) {
    // There is room for one range. LinkAt asks for the line under the pointer and may replace the
    // picture that Paint made, which is then built again.
    if (!isPictured_ || lines.first != pictured_.first || lines.end != pictured_.end) {
        picture_ = layout_.Picture(lines);
        pictured_ = lines;
        isPictured_ = true;
    }
    return picture_;
}

// ---- links ----

std::string RichLabel::LinkAt(Vec2 local) {
    // Without a tag there can be no link, which spares most plain texts the layout.
    if (Text().find('<') == std::string::npos || !Box().LocalRect().Contains(local)) return {};
    // Relative to the upper left corner of the text, with y negative further down.
    const Vec2 place = local - UpperLeft();
    for (const TextLink& link : PictureOf(Layout().LinesBetween(place.y, place.y)).links) {
        if (link.area.Contains(place)) return link.target;
    }
    return {};
}

// The link is looked up only if the plain hit test fails and somebody listens to onLink.
bool RichLabel::IsHit(Vec2 local) { return Graphic::IsHit(local) || (Takes(EventKind::Click) && !LinkAt(local).empty()); }

void RichLabel::OnPointerEnter(PointerEvent& event) {
    if (!event.IsTouch() && !catchesPointer) SetCursor(Cursor::Hand);
}

void RichLabel::OnPointerExit(PointerEvent&) { SetCursor(Cursor::Arrow); }

void RichLabel::OnPointerClick(PointerEvent& event) {
    // Press and release must both lie on a link with the same target, so sliding off a link before
    // letting go does nothing. Either point may have no place in the label's plane, and then
    // nothing happens.
    const auto pressed = ScreenToLocal(Box(), event.pressPosition), released = ScreenToLocal(Box(), event.position);
    const std::string target = pressed && released ? LinkAt(*released) : std::string();
    if (!target.empty() && LinkAt(*pressed) == target) onLink(target);
}
