/*
 * Fills a label from a token through the language manager and keeps trying for a while if no
 * message is found. Creation, enabling, a new token and the optional update per frame all end in
 * UpdateText, which starts the search; the search then writes to the label itself. Both go through
 * the virtual GetText, so the rich variant converts its brackets on either path.
 */
#include "foundation/text/text_token.h"

#include "foundation/text/language_manager.h"

REGISTER_COMPONENT(TextXMLToken, FIELD(targetText), FIELD(token), FIELD(tagFileName), FIELD(autoUpdate), METHOD(UpdateText),
                   METHOD(SetToken), METHOD(Clear), METHOD(SetNameAsToken));
REGISTER_COMPONENT(TextXMLTokenRich, BASE(TextXMLToken));

void TextXMLToken::OnCreate() {
    if (!targetText) targetText = Get<Label>();
    UpdateText();
}

// Hiding the object has ended the search.
void TextXMLToken::OnEnable() {
    if (targetText && targetText->Text().empty()) UpdateText();
}

void TextXMLToken::OnUpdate() {
    if (autoUpdate) UpdateText();
}

std::string TextXMLToken::GetText() const {
    if (token.empty()) return "";
    return tagFileName.empty() ? LanguageManager::GetMessage(token) : LanguageManager::GetMessage(tagFileName, token, "Translation");
}

void TextXMLToken::UpdateText() {
    const std::string text = GetText();
    // Only one search runs at a time, otherwise autoUpdate would start another in each frame
    // without a text. A running search reads the token anew at each try, so it follows SetToken.
    if (text.empty() && !lookingUp.IsRunning() && object->IsActive()) lookingUp = StartRoutine(LookupTextAgainForAWhile());
    if (targetText) targetText->SetText(text);
}

void TextXMLToken::SetToken(std::string to) {
    token = std::move(to);
    UpdateText();
}

bool TextXMLToken::ShowIfFound(const char* remark) {
    const std::string text = GetText();
    if (text.empty()) return false;
    LogInfo(remark);
    if (targetText) targetText->SetText(text);
    return true;
}

Routine TextXMLToken::LookupTextAgainForAWhile() {
    for (int i = 0; i < 5; ++i) {
        co_await NextFrame();
        if (ShowIfFound("XML FOUND AFTER A LITTLE BIT")) co_return;
    }
    co_await NextFrame();
    // Fifteen tries half a second apart: about 7.5 seconds after the first frames.
    for (int i = 0; i < 15; ++i) {
        if (ShowIfFound("XML FOUND AFTER A BIT")) co_return;
        co_await Seconds(0.5f);
    }
}

std::string TextXMLTokenRich::GetText() const {
    const std::string text = TextXMLToken::GetText();
    std::string rich;
    for (size_t i = 0; i < text.size(); ++i) {
        // "[b]" becomes "<b>" and "\[" becomes "[". A backslash before anything else stays in the
        // text.
        const bool isEscaped = text[i] == '\\' && i + 1 < text.size() && (text[i + 1] == '[' || text[i + 1] == ']');
        if (isEscaped) {
            rich += text[++i];
        } else {
            rich += text[i] == '[' ? '<' : text[i] == ']' ? '>' : text[i];
        }
    }
    return rich;
}
