/*
 * Shows a text of a lesson and keeps the letter sizes that the texts share. The Initialize without
 * arguments derives a size for each style from the screen and settles the learner's factor; the
 * one with properties then styles a single text. AppendContent gathers lines and DoneAppending
 * shows them. OnUpdate compares screen height and factor with those last used and sizes the
 * letters again when one has changed.
 */
#include "lesson_player/elements/text.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "foundation/core/configuration.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/hyphenation.h"

REGISTER_COMPONENT(QelMCText, BASE(QelModularContent), FIELD(text), METHOD(ClearSizePref));

// ---- shared sizes ----

namespace {

// Points at the shared members, so that one loop can fill them and a font-size can be found by its
// name.
struct LetterStyle {
    const char* name;
    const char* configuration;
    float* share;  // of the screen's height
    int* size;
};
const LetterStyle kStyles[] = {
    {"h1", "fontSizeH1", &QelMCText::h1SizeInScreenPerc, &QelMCText::h1FontSize},
    {"h2", "fontSizeH2", &QelMCText::h2SizeInScreenPerc, &QelMCText::h2FontSize},
    {"h3", "fontSizeH3", &QelMCText::h3SizeInScreenPerc, &QelMCText::h3FontSize},
    {"h4", "fontSizeH4", &QelMCText::h4SizeInScreenPerc, &QelMCText::h4FontSize},
    {"small", "fontSizeSmall", &QelMCText::smallSizeInScreenPerc, &QelMCText::smallFontSize},
    {"tiny", "fontSizeTiny", &QelMCText::tinySizeInScreenPerc, &QelMCText::tinyFontSize},
    {"body", "fontSizeBody", &QelMCText::bodySizeInScreenPerc, &QelMCText::bodyFontSize},
};

// The canvas of an upright phone is scaled up as a whole, and the phone is taller than its lines are long.
float HeightForLetters() {
    const Vec2 screen(Input().screenSize);
    const SceneObject* root = QelMCManager::ContentObject();
    if (!root || screen.x >= screen.y) return screen.y;
    // A screen of 1000 by 2000 with a canvas scale of 2 gives min(2000, 1500) / 2 = 750.
    return std::min(screen.y, 1.5f * screen.x) / CanvasScaleAbove(root);
}

// How large letters start on a screen: a wide one is mostly looked at from further away.
float FirstFactor() {
    const Int2 screen = Input().screenSize;
    const float aspect = float(screen.x) / float(std::max(screen.y, 1));
    if (aspect < 1) return 1;
    // Rises evenly from 0.6 at an aspect of 1.45 to 1.0 at 2.22; a 16:9 screen gets about 0.77.
    float factor = aspect < 1.45f ? 0.6f : aspect > 2.22f ? 1.0f : (aspect - 1.45f) / 0.77f * 0.39999998f + 0.6f;
    const SceneObject* root = QelMCManager::ContentObject();
    // The canvas enlarges the letters as well, so its scale is taken out here.
    if (const auto* scaler = root ? root->Get<CanvasDynamicScaler>() : nullptr) factor /= scaler->GetCanvasScaleForCurrResolution();
    return factor;
}

}  // namespace

// A share of 0.02 on a height of 1080 is 21.6 and becomes 22; 22.5 would become 22 too.
int QelMCText::SizeFor(float share) { return int(std::nearbyint(share * HeightForLetters())); }  // halves to the even neighbour

void QelMCText::Initialize() {
    // A size other than 0 marks the work as done. While the screen has no height the mark stays 0,
    // and a later call tries again.
    if (h1FontSize != 0 || Input().screenSize.y <= 0) return;
    for (const LetterStyle& style : kStyles) {
        if (ConfigurationHandler::HasConfig(style.configuration))
            *style.share = ConfigurationHandler::GetPropertyFloat(style.configuration);
        *style.size = SizeFor(*style.share);
    }
    defaultFontSize = bodyFontSize;
    if (ConfigurationHandler::HasConfig("fontColorDefault"))
        defaultFontColorHEX = ConfigurationHandler::GetPropertyRawValue("fontColorDefault");

    // A saved factor wins over one guessed from the screen. The guess is saved as well, so it is
    // made just once unless the preference is deleted.
    if (HasPreference(kSizePreference)) {
        userPreferenceFontSizeMultiplyer = GetFloatPreference(kSizePreference, 1);
        return;
    }
    const float factor = FirstFactor();
    SetPreferredSizeMultiplyer(factor);
    const Int2 screen = Input().screenSize;
    if (screen.x >= screen.y) {
        LogInfo("********** SETTING FONT MULTIPLIER DEFAULT FOR ", float(screen.x) / float(screen.y), " AT ", factor);
    }
}

float QelMCText::GetPreferredSizeMultiplyer() {
    // Makes sure that the saved factor has been read, even if no text exists yet.
    Initialize();
    return userPreferenceFontSizeMultiplyer;
}

void QelMCText::SetPreferredSizeMultiplyer(float value) {
    LogInfo("Setting text size pref multiplier: ", value);
    // A value of 3 is kept and saved as 2.
    userPreferenceFontSizeMultiplyer = Clamp(value, 0.15f, 2.0f);
    SetPreference(kSizePreference, userPreferenceFontSizeMultiplyer);
    SavePreferences();
}

float QelMCText::BodySize() { return GetPreferredSizeMultiplyer() * float(bodyFontSize); }

void QelMCText::ClearSizePref() {
    SetPreferredSizeMultiplyer(1);
    if (!HasPreference(kSizePreference)) return;
    // The call above has just saved the 1, so it is deleted again. The factor stays 1 until
    // Initialize runs anew and chooses by the screen.
    DeletePreference(kSizePreference);
    SavePreferences();
}

// ---- one text ----

void QelMCText::Initialize(const TagProperties& properties) {
    // The shared sizes and colour must be there before this text picks its own.
    Initialize();
    QelModularContent::Initialize(properties);
    if (!text) {
        LogError("No Text or layout component in QELMCText.");
        SetEnabled(false);
        return;
    }
    SetFontSize();
    SetAlignment();
    SetColor();
    isBold = properties.Truth("bold").value_or(false);
    isItalic = properties.Truth("italic").value_or(false);
    isUnderscore = properties.Truth("underscore").value_or(false);
    FontStyleChanged();
    text->ClearText();
    lines_.clear();
}

void QelMCText::SetFontSize() {
    // Height and factor are noted for OnUpdate, which would otherwise size the letters again at
    // once.
    lastHeightSeen = Input().screenSize.y;
    lastUsedPreference = GetPreferredSizeMultiplyer();
    fontSize = defaultFontSize;
    const std::string wanted = ToLowerAscii(objProperties.Get("font-size"));
    if (!wanted.empty()) {
        const auto* style = std::ranges::find(kStyles, wanted, &LetterStyle::name);
        // "h2" takes the shared size, while "0.03" is a share of the height, held between the two
        // limits. A word that is neither counts as 0.02.
        fontSize =
            style != std::end(kStyles) ? *style->size : SizeFor(Clamp(ParseNumber(wanted).value_or(0.02f), minFontSize, maxFontSize));
    }
    if (text) text->SetFontSize(lastUsedPreference * float(fontSize));
}

void QelMCText::SetAlignment() {
    // A value that matches none of the four leaves the label's alignment as it was.
    hAlign = objProperties.Get("h-align").empty() ? defaultHAlign : objProperties.Get("h-align");
    if (hAlign == "left") text->SetAlign(TextAlign::Left);
    if (hAlign == "center") text->SetAlign(TextAlign::Center);
    if (hAlign == "right") text->SetAlign(TextAlign::Right);
    if (hAlign == "justify") text->SetAlign(TextAlign::Justified);
}

void QelMCText::SetColor() {
    // The colour property comes first, then the configured default, then the label's own colour;
    // one that cannot be parsed gives way to the next.
    myColor = ParseColor(defaultFontColorHEX).value_or(text->GetColor());
    myColor = ParseColor(objProperties.Get("color")).value_or(myColor);
    text->SetColor(myColor);
}

void QelMCText::FontStyleChanged() {
    text->SetBold(isBold);
    text->SetItalic(isItalic);
    text->SetUnderlined(isUnderscore);
}

void QelMCText::AppendContent(const std::string& line) {
    lines_ += line;
    lines_ += '\n';
}

void QelMCText::DoneAppending() {
    if (!text) return;
    std::string shown = FromContentLines(Trim(lines_));
    lines_ = {};
    // Hyphens are added just for justified text, so the alignment has to be set before this call.
    if (text->Align() == TextAlign::Justified) shown = TextJustificationHyphenSupporter::GetHyphenization(shown);
    text->SetText(std::move(shown));
    MyRect()->MarkLayout();
}

void QelMCText::OnEnable() {
    // The height is 0 until SetFontSize has run, so enabling a text that is not yet initialized
    // does nothing.
    if (lastHeightSeen) OnUpdate();  // while it was hidden, sizes may have changed
}

void QelMCText::OnUpdate() {
    if (Input().screenSize.y != lastHeightSeen) {
        // Clears the mark that keeps Initialize from working out the shared sizes again.
        // SetFontSize then takes up a changed factor too, so the other branch is not needed.
        h1FontSize = 0;
        Initialize();
        SetFontSize();
    } else if (GetPreferredSizeMultiplyer() != lastUsedPreference) {
        SetFontSize();
    }
}
