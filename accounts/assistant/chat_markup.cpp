/*
 * Turns Markdown into the tags of the labels, and also cuts file links out of a text or shortens
 * it. TagsFromMarkdown walks the lines and remembers whether it is inside a code block; AppendLine
 * picks a form by how a line begins and hands the words to AppendInline, which looks for marks,
 * code and links from left to right. The Take functions share one contract: they append what they
 * read and return its length, or return 0 with nothing appended, so that the caller can write the
 * character as it stands.
 */
#include "accounts/assistant/chat_markup.h"

#include <algorithm>
#include <utility>

#include "engine/core/text.h"
#include "engine/platform/address.h"

using Text = std::string_view;

// In UTF-8 each byte of a letter beyond ASCII has its top bit set, so the first test counts such
// letters as part of a word.
static bool IsWordLetter(char c) { return (c & 0x80) || (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

// ---- inside a line ----

static void AppendPlain(std::string& to, Text text) {
    // Each '<' is wrapped by itself and '>' stays bare, which is enough to show a tag in the text
    // letter for letter.
    for (const char c : text) c == '<' ? to += "<noparse><</noparse>" : to += c;
}

// What can stand in a tag.
static bool IsLink(Text address) { return address.size() < 1000 && IsWebAddress(address); }

// The address enters the tag as it is, so both callers ask IsLink first. The words go through
// AppendPlain, so marks inside them stay visible.
static void AppendLink(std::string& to, Text address, Text words) {
    to += Concat("<link=", address, "><color=@primary><u>");
    AppendPlain(to, words);
    to += "</u></color></link>";
}

// "[words](address)": its length, 0 where it is none. Only the web can be reached; the words of other links stay.
static size_t TakeLink(std::string& to, Text text) {
    // The text begins with '['. The address ends at the first ')' after "](", and another ']'
    // among the words, as in "[a] b](c)", means that this '[' doesn't open the link.
    const size_t words = text.find("](");
    const size_t end = words == text.npos ? words : text.find(')', words);
    if (end == text.npos || text.substr(1, words - 1).find(']') != text.npos) return 0;
    const Text address = Trim(text.substr(words + 2, end - words - 2)), shown = text.substr(1, words - 1);
    if (IsLink(address)) {
        AppendLink(to, address, shown);
    } else {
        // "[x](javascript:alert)" leaves just "x", but its whole length still counts as taken.
        AppendPlain(to, shown);
    }
    return end + 1;
}

static size_t TakeAddress(std::string& to, Text text) {
    if (!text.starts_with("http")) return 0;
    Text address = text.substr(0, text.find_first_of(" \t<>\"'`*|"));
    while (!address.empty() && std::string_view(".,;:!?)").find(address.back()) != Text::npos) address.remove_suffix(1);
    if (!IsLink(address)) return 0;
    AppendLink(to, address, address);
    return address.size();
}

// Declared early because it and TakeMarked call each other for marks within marks.
static void AppendInline(std::string& to, Text text);

struct Mark {
    Text sign, tag, end;
};

// "**words**" and the like: its length, 0 where the sign means nothing.
static size_t TakeMarked(std::string& to, Text text, char before) {
    // The first sign that fits wins, so longer ones must stand before their own beginnings: with
    // "*" in front, "**a**" would never be bold.
    static constexpr Mark kMarks[] = {{"***", "<b><i>", "</i></b>"}, {"**", "<b>", "</b>"}, {"__", "<b>", "</b>"},
                                      {"~~", "<s>", "</s>"},         {"*", "<i>", "</i>"},  {"_", "<i>", "</i>"}};
    const auto mark = std::ranges::find_if(kMarks, [&](const Mark& each) { return text.starts_with(each.sign); });
    if (mark == std::end(kMarks)) return 0;
    // The same sign must come again. In "**a *b* c**" it is found at 9, so "a *b* c" goes back
    // through AppendInline and 11 characters are taken.
    const size_t size = mark->sign.size(), end = text.find(mark->sign, size);
    if (end == text.npos || end == size || text[size] == ' ' || text[end - 1] == ' ') return 0;  // "2 * 3 * 4"
    // Only underscores are refused inside a word; "a*b*c" still gets an italic b.
    const bool isInWord = IsWordLetter(before) || (end + size < text.size() && IsWordLetter(text[end + size]));
    if (text[0] == '_' && isInWord) return 0;  // "snake_case_name"
    to += mark->tag;
    AppendInline(to, text.substr(size, end - size));
    to += mark->end;
    return end + size;
}

// What stands between the backticks is written plain, so marks in it mean nothing. An empty pair
// isn't code.
static size_t TakeCode(std::string& to, Text text) {
    const size_t end = text.find('`', 1);
    if (end == text.npos || end == 1) return 0;
    to += "<color=@onTint><mark=@tint>";
    AppendPlain(to, text.substr(1, end - 1));
    to += "</mark></color>";
    return end + 1;
}

static void AppendInline(std::string& to, Text text) {
    constexpr Text kCanBeEscaped = "\\`*_{}[]()#+-.!|~>";
    for (size_t at = 0; at < text.size();) {
        // A nested call sees just its own part of the text, so its first character counts as
        // following a space.
        const char c = text[at], before = at > 0 ? text[at - 1] : ' ';
        const Text rest = text.substr(at);
        size_t taken = 0;
        if (c == '\\' && rest.size() > 1 && kCanBeEscaped.find(rest[1]) != Text::npos) {
            // Written without AppendPlain, which works because '<' isn't among the characters that
            // can be escaped.
            to += rest[1];
            taken = 2;
        } else if (c == '`') {
            taken = TakeCode(to, rest);
        } else if (c == '*' || c == '_' || c == '~') {
            taken = TakeMarked(to, rest, before);
        } else if (c == '[') {
            taken = TakeLink(to, rest);
        } else if (c == 'h' && !IsWordLetter(before)) {
            taken = TakeAddress(to, rest);
        }
        if (taken == 0) AppendPlain(to, text.substr(at, 1));
        // At least one byte is passed each time, so the loop ends even where no reader takes
        // anything.
        at += std::max<size_t>(taken, 1);
    }
}

// ---- lines ----

static void AppendTableRow(std::string& to, Text line) {
    bool isFirst = true;
    // Drops the outer bars, of which the last may be absent: "| a | b |" and "| a | b" both give
    // two cells.
    for (const Text cell : Split(line.substr(1, line.size() - (line.ends_with('|') ? 2 : 1)), '|')) {
        if (!std::exchange(isFirst, false)) to += "   <color=@outline>|</color>   ";
        AppendInline(to, Trim(cell));
    }
}

static void AppendLine(std::string& to, Text line) {
    // A blank line has no first letter; the minimum turns npos into the line's size and leaves the
    // words empty.
    const size_t indent = std::min(line.find_first_not_of(' '), line.size());
    const Text words = line.substr(indent);
    const size_t level = std::min(words.find_first_not_of('#'), words.size());
    // One to six signs and then a space make a heading, so "#hash" stays text. The two highest
    // levels are also larger.
    if (level > 0 && level <= 6 && words.substr(level).starts_with(' ')) {
        to += level < 3 ? "<size=115%><b>" : "<b>";
        AppendInline(to, Trim(words.substr(level)));
        to += level < 3 ? "</b></size>" : "</b>";
    } else if (words.starts_with("- ") || words.starts_with("* ") || words.starts_with("+ ")) {
        // Deeper items keep their indent plus one space: "  - two" gets three spaces before its
        // dot.
        to += std::string(indent + 1, ' ') + "•  ";
        AppendInline(to, words.substr(2));
    } else if (words.starts_with("> ")) {
        to += "<i>";
        AppendInline(to, words.substr(2));
        to += "</i>";
    } else if (words.size() > 1 && words.starts_with('|')) {
        AppendTableRow(to, words);
    } else {
        to.append(indent, ' ');
        AppendInline(to, words);
    }
}

// Lines that only draw: between the head and the body of a table, or across the page.
static bool IsRuler(Text line) {
    // Needs at least three dashes and nothing else but filling: "|---|---|" is a ruler, while "| -
    // | - |" has two dashes and stays a row.
    const bool isTable = line.starts_with('|');
    return std::ranges::count(line, '-') > 2 && line.find_first_not_of(isTable ? "|-: " : "- ") == Text::npos;
}

std::string TagsFromMarkdown(Text markdown) {
    std::string tags;
    tags.reserve(markdown.size() + 256);
    const auto lines = Split(markdown, '\n');
    const auto isFence = [](Text line) { return Trim(line).starts_with("```"); };
    bool isCode = false;
    for (auto line = lines.begin(); line != lines.end(); ++line) {
        const Text words = line->ends_with('\r') ? line->substr(0, line->size() - 1) : *line;
        // A fence opens a block only if another one follows; otherwise the line is shown as text.
        // Inside a block the next fence closes it. The fence lines themselves, with whatever
        // follows the backticks, are left out.
        if (isFence(words) && (isCode || std::any_of(line + 1, lines.end(), isFence))) {
            isCode = !isCode;
            continue;
        }
        // Comes after the fence test and spares code, where a line of dashes is content.
        if (!isCode && IsRuler(Trim(words))) continue;
        if (isCode) {
            tags += "<color=@onTint>";
            AppendPlain(tags, words);
            tags += "</color>";
        } else {
            AppendLine(tags, words);
        }
        tags += '\n';
    }
    while (tags.ends_with('\n')) tags.pop_back();
    return tags;
}

// ---- links to files ----

// Where the link around the path begins, if there is one: "[words](" without another "]" or a new line in the words.
static size_t LinkBefore(Text text, size_t path) {
    // Steps back over blanks from the path to its bracket. In "word [File]( /f/a.txt )" the path
    // is at 13, the bracket at 11 and the result is 5.
    const size_t open = path == 0 ? text.npos : text.find_last_not_of(" \t\r\n", path - 1);
    if (open == text.npos || open == 0 || text[open] != '(' || text[open - 1] != ']') return text.npos;
    const size_t border = open == 1 ? text.npos : text.find_last_of("]\n", open - 2);
    const size_t start = text.find('[', border == text.npos ? 0 : border + 1);
    // npos is larger than any position, so this also covers a search that found nothing.
    return start < open ? start : text.npos;
}

static std::string RemoveLinks(Text text, Text path) {
    std::string rest;
    size_t done = 0;
    // An empty path would be found at every position without moving on, and the loop would not
    // end.
    for (size_t at = 0; !path.empty() && (at = text.find(path, at)) != text.npos; at += path.size()) {
        const size_t start = LinkBefore(text, at), end = text.find_first_not_of(" \t\r\n", at + path.size());
        // The path must be all that stands in the brackets, so "/f/a.txt.old" keeps its link. A
        // start before done would make the length below wrap around.
        if (start == text.npos || start < done || end == text.npos || text[end] != ')') continue;
        rest += text.substr(done, start - done);
        done = end + 1;
    }
    return rest += text.substr(done);
}

std::string WithoutFileLink(Text text, Text filePath) {
    const std::string rest = ReplaceAll(RemoveLinks(text, filePath), "\r", "");
    std::string lines;
    bool wasBlank = false;
    for (const Text line : Split(rest, '\n')) {
        const bool isBlank = Trim(line).empty();
        // Each line that stays gets a line end, so the result has one even if the text had none.
        // Of blank lines in a row the first is kept.
        if (!isBlank || !wasBlank) lines += Concat(line, "\n");
        wasBlank = isBlank;
    }
    return lines;
}

// The result is a view into the given text, which must outlive it. A line end is preferred to a
// space, but only in the second half: with size 10 a line end at 7 gives 8 bytes, one at 4 is
// passed over.
Text StartOf(Text text, size_t size) {
    if (text.size() <= size) return text;
    for (const char end : {'\n', ' '}) {
        const size_t at = text.rfind(end, size - 1);
        if (at != text.npos && at > size / 2) return text.substr(0, at + 1);
    }
    while (size > 0 && (text[size] & 0xC0) == 0x80) --size;
    // By now the size has moved back past UTF-8 continuation bytes, so a letter of several bytes
    // is left out whole instead of being split.
    return text.substr(0, size);
}
