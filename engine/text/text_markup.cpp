/*
 * Turns a source string into plain text, a list of looks and the places where the look changes.
 * ReadMarkup first repairs the UTF-8, then gives texts with a '<' to MarkupReader, which keeps a
 * stack of open tags. Each entry holds the combined look of its tag and those around it, so
 * closing the innermost tag just goes back to the entry below. What a tag does to a look stands in
 * one table, which named styles use too. Styles and colour names belong to the whole process, and
 * changing them discards shaped texts, whose looks were made with the old ones.
 */
#include "engine/text/text_markup.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/text/fonts.h"
#include "engine/text/shaped_text.h"

namespace {

constexpr std::size_t kDeepestNesting = 100;  // deeper tags are ignored, so that a broken text can't make reading slow
// Bounds the search for '>' after each '<', so a tag's inside can have at most 2047 bytes;
// anything longer is shown as text.
constexpr std::size_t kLongestTag = 2048;

// A static inside a function is built at its first use, so styles may be defined even while other
// globals are still being set up. std::less<> lets find take a string_view without making a
// string.
std::map<std::string, std::string, std::less<>>& Styles() {
    static std::map<std::string, std::string, std::less<>> styles;
    return styles;
}

ColorNames& ThemeColors() {
    static ColorNames names;
    return names;
}

// A value that is absent differs from one that is empty: "<b=>" has a value, and so is not taken
// as "<b>".
struct Tag {
    std::string name;
    std::optional<std::string> value;
    bool closes = false;
};

// The inside of "<b>", "</b>", "<color=red>" or "<a href='x'>"; nothing where it is no tag, as in "1 < 2 and 3 > 2".
std::optional<Tag> SplitTag(std::string_view inside) {
    Tag tag;
    if (inside.starts_with('/')) {
        tag.closes = true;
        inside.remove_prefix(1);
    }
    // "<br/>" is read as "br". With a '=' inside, the slash may belong to the value, as in
    // "<link=path/>", and stays.
    if (inside.ends_with('/') && inside.find('=') == std::string_view::npos) inside.remove_suffix(1);
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    const auto letters = std::find_if_not(inside.begin(), inside.end(), isLetter) - inside.begin();
    // The name must follow the bracket directly. In "1 < 2 and 3 > 2" a blank comes first, so
    // there are no letters and no tag.
    if (letters == 0) return std::nullopt;

    tag.name = ToLowerAscii(inside.substr(0, letters));
    inside = Trim(inside.substr(letters));
    // Makes "<a href=x>" the same as "<a=x>". The tag's name may have capitals, but href must be
    // in small letters.
    if (tag.name == "a" && inside.starts_with("href")) inside = Trim(inside.substr(4));
    if (inside.empty()) return tag;
    // Whatever is left must be a value, and a closing tag has none, so "<b and c>" stays text.
    if (tag.closes || !inside.starts_with('=')) return std::nullopt;

    inside = Trim(inside.substr(1));
    // Two characters at least, or a single quote mark would count as both its own start and end.
    const bool quoted = inside.size() >= 2 && (inside[0] == '"' || inside[0] == '\'') && inside.back() == inside[0];
    tag.value = quoted ? inside.substr(1, inside.size() - 2) : inside;
    return tag;
}

bool ReadColor(std::string_view value, std::optional<Color>& color) {
    // Theme names come first, so a theme can give an ordinary colour name its own meaning. Where
    // neither can read the value, the colour stays as it was.
    auto read = ThemeColors() ? ThemeColors()(value) : std::nullopt;
    if (!read) read = ParseColor(value);
    if (read) color = read;
    return read.has_value();
}

// "30" and "30px" are sizes, "+4" and "-4" change the one around, "150%" and "1.5em" are shares of it.
bool ReadSize(std::string_view value, TextLook& look) {
    // A look keeps its size as a share of the base size and an amount added to it. With a base of
    // 20, "+4" gives 20 + 4 = 24; "150%" inside it multiplies both parts, so 30 + 6 = 36, which is
    // 1.5 times 24. A plain "30" sets the share to 0, which cuts the tie to the base.
    const bool percent = value.ends_with('%'), em = value.ends_with("em");
    const bool relative = value.starts_with('+') || value.starts_with('-');
    if (percent) value.remove_suffix(1);
    if (em || value.ends_with("px")) value.remove_suffix(2);
    // Only the plus is cut; the minus stays part of the number, so that "-4" is added as -4.
    if (value.starts_with('+')) value.remove_prefix(1);
    const auto number = ParseNumber(value);
    if (!number || std::abs(*number) > 10000) return false;

    if (percent || em) {
        // A negative share counts as 0. The sign makes no difference to the kind here: "+50%" is
        // simply half.
        const float share = std::max(0.f, percent ? *number / 100 : *number);
        look.sizeShare *= share;
        look.sizeAdded *= share;
    } else if (relative) {
        look.sizeAdded += *number;
    } else {
        look.sizeShare = 0;
        look.sizeAdded = *number;
    }
    return true;
}

bool ReadAlign(std::string_view value, TextLook& look) {
    const auto word = ToLowerAscii(value);
    if (word == "left")
        look.align = TextAlign::Left;
    else if (word == "center")
        look.align = TextAlign::Center;
    else if (word == "right")
        look.align = TextAlign::Right;
    else if (word == "justify" || word == "justified")
        look.align = TextAlign::Justified;
    else
        return false;
    return true;
}

bool MakeScript(TextLook& look, float rise) {
    // The rise has to be added before the script shrinks, as it is measured in the letters around.
    // From rise 0 and script 1, a "sup" inside a "sup" gets 0.36 + 0.36 * 0.65 = 0.594 and a
    // script of 0.4225.
    look.rise += rise * look.script;
    look.script *= 0.65f;
    return true;
}

// Declared ahead because the table calls it, while it looks up the tags of a style in that same
// table.
bool ReadStyle(std::string_view value, TextLook& look);

// Every tag that changes letters. `change` answers false where it can't take the value.
struct TagRule {
    enum Value { Without, With, Either } value;
    bool (*change)(TextLook&, std::string_view value);
};

const std::map<std::string, TagRule, std::less<>>& Rules() {
    using Text = std::string_view;
    static const std::map<std::string, TagRule, std::less<>> rules{
        {"b", {TagRule::Without, [](TextLook& look, Text) { return look.bold = true; }}},
        {"i", {TagRule::Without, [](TextLook& look, Text) { return look.italic = true; }}},
        {"u", {TagRule::Without, [](TextLook& look, Text) { return look.underline = true; }}},
        {"s", {TagRule::Without, [](TextLook& look, Text) { return look.strike = true; }}},
        {"sub", {TagRule::Without, [](TextLook& look, Text) { return MakeScript(look, -0.16f); }}},
        {"sup", {TagRule::Without, [](TextLook& look, Text) { return MakeScript(look, 0.36f); }}},
        {"color", {TagRule::With, [](TextLook& look, Text value) { return ReadColor(value, look.color); }}},
        {"size", {TagRule::With, [](TextLook& look, Text value) { return ReadSize(value, look); }}},
        {"align", {TagRule::With, [](TextLook& look, Text value) { return ReadAlign(value, look); }}},
        {"style", {TagRule::With, [](TextLook& look, Text value) { return ReadStyle(value, look); }}},
        {"mark",
         {TagRule::Either,
          [](TextLook& look, Text value) {
              // Set before the value is read, so that a mark whose colour can't be read still
              // shows in this one.
              look.mark = Color::FromBytes(255, 198, 77, 128);
              return value.empty() || ReadColor(value, look.mark);
          }}},
        {"link", {TagRule::With, [](TextLook&, Text) { return true; }}},  // the reader notes the target
        {"a", {TagRule::With, [](TextLook&, Text) { return true; }}},
    };
    return rules;
}

// A tag fits only with the value its rule asks for: "<color>" and "<b=1>" find nothing and are
// shown as text. A closing tag fits by name alone, as "</color>" never has a value.
const TagRule* FindRule(const Tag& tag) {
    const auto found = Rules().find(tag.name);
    if (found == Rules().end()) return nullptr;
    const auto value = found->second.value;
    const bool fits = tag.closes || value == TagRule::Either || (value == TagRule::With) == tag.value.has_value();
    return fits ? &found->second : nullptr;
}

bool ReadStyle(std::string_view value, TextLook& look) {
    const auto style = Styles().find(value);
    if (style == Styles().end()) return false;
    // Cuts "<b><color=red>" at each '<' into an empty part, "b>" and "color=red>", and reads each
    // up to its '>'. Parts that are no known tag are passed over in silence.
    for (auto part : Split(style->second, '<')) {
        const auto tag = SplitTag(part.substr(0, part.find('>')));
        // A style inside a style is ignored; otherwise one that names itself would never come to
        // an end.
        const auto rule = tag && tag->name != "style" ? FindRule(*tag) : nullptr;
        if (rule) rule->change(look, tag->value.value_or(""));
    }
    return true;
}

// Reads one source once: Read moves the result out. It keeps only a view, so the string must
// outlive the reader, and it counts on MarkedText starting with a look at index 0 for text outside
// all tags.
class MarkupReader {
public:
    explicit MarkupReader(std::string_view source) : source_(source) {}

    MarkedText Read() {
        // `plain` is the start of the text not yet copied, `at` the place where the search goes
        // on. In "1 < 2 <b>x" the first '<' meets another before any '>' and stays text. The
        // second, at 6, copies "1 < 2 " and moves `at` to 6 + 1 + 2 = 9, the x.
        std::size_t plain = 0, at = 0;
        while ((at = source_.find('<', at)) != std::string_view::npos) {
            const auto length = source_.substr(at + 1, kLongestTag).find_first_of("<>");
            const bool ends = length != std::string_view::npos && source_[at + 1 + length] == '>';
            const auto tag = ends ? SplitTag(source_.substr(at + 1, length)) : std::nullopt;
            const auto start = at++;
            if (!tag) continue;

            // Must come before Take, because a new look starts at the current length of the
            // result.
            result_.text += source_.substr(plain, start - plain);
            plain = start;
            at = start + length + 2;
            // If the tag is refused, `plain` still points at its '<', and it is copied later with
            // the text that follows.
            if (Take(*tag, at)) plain = at;
        }
        result_.text += source_.substr(plain);
        for (const auto& open : open_) Complain("is not closed", open.tag);
        return std::move(result_);
    }

private:
    struct Open {
        Tag tag;
        TextLook look;  // with this tag and all around it
    };

    void Complain(const char* what, const Tag& tag) {
        // One warning for each text is enough; a single mistake often brings more after it.
        if (complained_) return;
        complained_ = true;
        LogOnce(LogLevel::Warning,
                Concat("RichText: <", tag.name.substr(0, 40), "> ", what, " in \"", source_.substr(0, 60), "\""));
    }

    // `after` is where the text goes on. False where the tag means nothing and is shown as it stands.
    bool Take(const Tag& tag, std::size_t& after) {
        if (tag.name == "br") {
            result_.text += '\n';
        } else if (tag.name == "noparse") {
            if (!tag.closes) CopyUnread(after);
        } else if (tag.name == "icon" && (tag.value || tag.closes)) {
            // An icon without a name doesn't get here; it finds no rule below and is shown as
            // text.
            if (tag.value) AddIcon(*tag.value);
        } else if (const auto rule = FindRule(tag); !rule) {
            Complain("is no tag", tag);
            return false;
        } else if (tag.closes) {
            Close(tag);
        } else if (open_.size() < kDeepestNesting) {
            open_.push_back({tag, LookWith(tag, open_.empty() ? result_.looks[0] : open_.back().look)});
            UseLook(open_.back().look);
        }
        // Opening tags beyond the nesting limit end here too: they vanish from the text and change
        // nothing.
        return true;
    }

    void CopyUnread(std::size_t& after) {
        // Stops before the closing tag, which the main loop then reads and drops. Without one,
        // find gives npos and min turns that into the end, so the rest is copied unread.
        const auto end = std::min(source_.find("</noparse>", after), source_.size());
        result_.text += source_.substr(after, end - after);
        after = end;
    }

    void AddIcon(const std::string& name) {
        TextLook look = open_.empty() ? result_.looks[0] : open_.back().look;
        const auto around = look;
        look.icon = true;
        look.bold = look.italic = false;
        look.script *= kIconSize;
        look.rise += kIconRise;
        // The look is switched just before the icon's text and back just after it, so only those
        // bytes carry the icon flag.
        UseLook(look);
        result_.text += IconText(name);
        UseLook(around);
    }

    TextLook LookWith(const Tag& tag, TextLook look) {
        // The rule can't be null: Take has found one for each tag that comes here or lies on the
        // stack. After a bad value the tag still counts as open, so that its closing tag finds its
        // partner.
        if (!FindRule(tag)->change(look, tag.value.value_or(""))) Complain("has a value that can't be read", tag);
        if (tag.name == "link" || tag.name == "a") {
            // A target equal to the last one shares its entry, so a link keeps its number when
            // Close builds its look again.
            if (result_.links.empty() || result_.links.back() != *tag.value) result_.links.push_back(*tag.value);
            look.link = static_cast<int>(result_.links.size()) - 1;
        }
        return look;
    }

    // Tags that were opened inside the closed one go on without it.
    void Close(const Tag& tag) {
        const auto found =
            std::find_if(open_.rbegin(), open_.rend(), [&](const Open& o) { return o.tag.name == tag.name; });
        // A closing tag without an open partner leaves no trace.
        if (found == open_.rend()) return;
        // In "<b><i></b>x</i>", closing b removes it from under i, whose look is then built again
        // from the base, so x is only italic. The order matters, since each look starts from the
        // one before it.
        for (auto rest = open_.erase(std::next(found).base()); rest != open_.end(); ++rest)
            rest->look = LookWith(rest->tag, rest == open_.begin() ? result_.looks[0] : std::prev(rest)->look);
        UseLook(open_.empty() ? result_.looks[0] : open_.back().look);
    }

    void UseLook(const TextLook& look) {
        const auto start = static_cast<std::uint32_t>(result_.text.size());
        auto& changes = result_.changes;
        // There is at most one change for each position, and the last one wins. For "<b></b>" the
        // change to bold is taken out again, and the look then equals the one before, so nothing
        // is added.
        if (!changes.empty() && changes.back().start == start) changes.pop_back();
        const auto current = changes.empty() ? 0 : changes.back().look;
        if (result_.looks[current] == look) return;
        // Texts alternate between few looks; those further back are simply added again.
        const auto& looks = result_.looks;
        // Looking through the first and the last eight keeps the cost of a change constant however
        // many looks there are. A look may thus be in the list twice, so equal looks need not have
        // equal indexes.
        const std::size_t oldest = looks.size() > 8 ? looks.size() - 8 : 0;
        std::size_t index = look == looks[0] ? 0 : oldest;
        while (index < looks.size() && !(looks[index] == look)) ++index;
        if (index == looks.size()) result_.looks.push_back(look);
        changes.push_back({start, static_cast<std::uint32_t>(index)});
    }

    std::string_view source_;
    MarkedText result_;
    std::vector<Open> open_;
    bool complained_ = false;
};

// The length of the character that starts here, 0 where it is broken.
std::size_t CharacterLength(std::string_view text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned first = byte(0);
    const std::size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    if (length == 0 || length > text.size()) return 0;
    // Keeps the data bits of the first byte, five, four or three of them. For "é", C3 A9, that is
    // 3, and then 3 << 6 | 0x29 = 0xE9.
    unsigned code = length == 1 ? first : first & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (byte(i) >> 6 != 2) return 0;
        code = code << 6 | (byte(i) & 0x3F);
    }
    // The smallest code that needs each length. C0 AF would give 0x2F, which fits in one byte, and
    // is refused. The range from D800 to DFFF holds UTF-16 surrogates, which are no characters.
    static constexpr unsigned kSmallest[] = {0, 1, 0x80, 0x800, 0x10000};
    const bool good = code >= kSmallest[length] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
    return good ? length : 0;
}

}  // namespace

void DefineTextStyle(const std::string& name, const std::string& tags) {
    auto& style = Styles()[name];
    // Defining a style again with the same tags costs nothing; otherwise every shaped text would
    // have to be made anew.
    if (style == tags) return;
    style = tags;
    ForgetShapedTexts();
}

void SetTextColorNames(ColorNames names) {
    ThemeColors() = std::move(names);
    // Functions can't be compared, so shaped texts are dropped even if the same names are set
    // again.
    ForgetShapedTexts();
}

std::string RepairUtf8(std::string_view text) {
    std::string good(text);
    for (std::size_t i = 0; i < good.size();) {
        const auto length = CharacterLength(std::string_view(good).substr(i));
        if (length == 0) good[i] = '?';
        i += std::max<std::size_t>(length, 1);
    }
    return good;
}

MarkedText ReadMarkup(std::string_view source, bool tags) {
    auto good = RepairUtf8(source);
    if (good != source)
        LogOnce(LogLevel::Warning,
                Concat("RichText: this is not UTF-8: \"", std::string_view(good).substr(0, 60), "\""));
    // The reader looks into `good`, which lives until the result has been returned. Without a '<'
    // there is nothing to read, and the string is moved on as it is.
    if (tags && good.find('<') != std::string::npos) return MarkupReader(good).Read();
    MarkedText plain;
    plain.text = std::move(good);
    return plain;
}
