/*
 * Translates a text between two notations of the same tags, for instance "[b]" and "<b>". The text
 * is taken from the front in steps: each copies plain text up to the next tag and writes that tag
 * in the other notation, while one stack of open tag numbers carries the nesting from step to
 * step. The components apply this to an input field or a log, or switch a label's reading of tags.
 */
#include "foundation/text/rich_text_organizer.h"

#include <algorithm>

REGISTER_RECORD(RichTextOrganizer::TagHolder, FIELD(openIn), FIELD(closeIn), FIELD(openOut), FIELD(closeOut));
REGISTER_COMPONENT(InputConverter, FIELD(targetInput), FIELD(tags), METHOD(SetState), METHOD(UnSetState), METHOD(SetEdit),
                   METHOD(SetShow));
REGISTER_COMPONENT(SwapRichText, FIELD(targetText), METHOD(Set), METHOD(UnSet), METHOD(SetOn), METHOD(SetOff));
REGISTER_COMPONENT(RichTextOrganizerTest, FIELD(mensagem), FIELD(tags));

std::string RichTextOrganizer::Process(std::string_view targetText, bool pIn) const {
    std::string result, piece;
    std::vector<int> open;
    while (!targetText.empty()) {
        targetText.remove_prefix(ProcessOne(targetText, open, !pIn, piece));
        result += piece;
    }
    return result;
}

size_t RichTextOrganizer::ProcessOne(std::string_view text, std::vector<int>& open, bool reverse, std::string& outText) const {
    for (size_t at = 0; at < text.size(); ++at) {
        // Where several forms match at one place, the tag listed first wins.
        const int tag = CheckTag(text.substr(at), reverse);
        if (tag == 0) continue;
        outText = text.substr(0, at);
        if (tag > 0) {
            open.push_back(tag);
            outText += GetTag(tag, !reverse);
        } else {
            outText += Close(-tag, open, reverse);
        }
        return at + GetTag(tag, reverse).size();
    }
    outText = text;
    // A rest without tags is followed by the closings still due, innermost first.
    for (; !open.empty(); open.pop_back()) outText += GetTag(-open.back(), !reverse);
    return text.size();
}

// One that closes nothing disappears.
std::string RichTextOrganizer::Close(int tag, std::vector<int>& open, bool reverse) const {
    // Tags may share a closing form, say "[/c]" for two colours, so all that fit are gathered and
    // the innermost open one is closed.
    const auto closing = CheckAllTags(GetTag(-tag, reverse), reverse);
    const auto closes = [&](int id) { return std::ranges::find(closing, -id) != closing.end(); };
    const auto last = std::find_if(open.rbegin(), open.rend(), closes);
    if (last == open.rend()) return "";

    std::string text;
    const size_t at = size_t(open.rend() - last) - 1;
    // With 1, 2 and 3 open, closing 2 gives at = 1: this writes the closings of 3 and 2, then 2
    // leaves the stack and 3 is opened again.
    for (size_t i = open.size(); i-- > at;) text += GetTag(-open[i], !reverse);
    open.erase(open.begin() + ptrdiff_t(at));
    for (size_t i = at; i < open.size(); ++i) text += GetTag(open[i], !reverse);
    return text;
}

std::vector<int> RichTextOrganizer::CheckAllTags(std::string_view targetText, bool outTag) const {
    std::vector<int> found;
    // Every text starts with an empty form. Matching one would take nothing from the text, and
    // Process would never end.
    const auto begins = [&](const std::string& form) { return !form.empty() && targetText.starts_with(form); };
    for (int i = 0; i < int(tags.size()); ++i) {
        if (begins(tags[i].OpenTag(outTag))) found.push_back(i + 1);
        if (begins(tags[i].CloseTag(outTag))) found.push_back(-i - 1);
    }
    return found;
}

int RichTextOrganizer::CheckTag(std::string_view targetText, bool outTag) const {
    const auto found = CheckAllTags(targetText, outTag);
    return found.empty() ? 0 : found.front();
}

std::string RichTextOrganizer::GetTag(int index, bool outTag) const {
    if (index == 0 || std::abs(index) > int(tags.size())) return "";
    const TagHolder& tag = tags[size_t(std::abs(index)) - 1];
    return index > 0 ? tag.OpenTag(outTag) : tag.CloseTag(outTag);
}

// ---- components ----

void InputConverter::OnStart() {
    if (!targetInput) targetInput = Get<InputField>();
    if (!targetInput) Destroy();
}

void InputConverter::SetState(bool state) {
    // The direction comes from the caller alone; the field keeps no note of the notation it holds.
    if (targetInput) targetInput->SetText(RichTextOrganizer{tags}.Process(targetInput->Text(), state));
}

void SwapRichText::OnStart() {
    if (!targetText) targetText = Get<Label>();
}

void SwapRichText::Set(bool state) {
    if (targetText) targetText->SetTags(state);
}

void RichTextOrganizerTest::OnUpdate() {
    const RichTextOrganizer organizer{tags};
    const std::string converted = organizer.Process(mensagem, true);
    for (const std::string& text : {mensagem, converted, organizer.Process(converted, false)}) LogInfo(text);
}
