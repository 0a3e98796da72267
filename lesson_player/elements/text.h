#pragma once
#include "lesson_player/core/content_element.h"

// A block of lesson text: texts, titles, footnotes, table cells.
//
// The class also keeps what all lettering of lessons shares: a size for each style, taken from the screen's height, and
// the learner's own factor for them.
class QelMCText : public QelModularContent {
public:
    // ---- shared ----
    inline static float h1SizeInScreenPerc = 0.04f, h2SizeInScreenPerc = 0.035f, h3SizeInScreenPerc = 0.03f, h4SizeInScreenPerc = 0.026f;
    inline static float smallSizeInScreenPerc = 0.018f, tinySizeInScreenPerc = 0.015f, bodySizeInScreenPerc = 0.02f;
    inline static int h1FontSize = 0, h2FontSize = 0, h3FontSize = 0, h4FontSize = 0;  // 0: not worked out yet
    inline static int smallFontSize = 0, tinyFontSize = 0, bodyFontSize = 0;
    inline static int defaultFontSize = 22;
    inline static float userPreferenceFontSizeMultiplyer = 1;
    inline static std::string defaultFontColorHEX = "#FAFAFAFF";
    inline static const std::string defaultHAlign = "justify";
    static constexpr float minFontSize = 0.005f, maxFontSize = 0.25f, fontSizeIncrements = 0.005f;  // shares of the height
    static constexpr const char* kSizePreference = "UserPreferredSizeMultiplyer";

    static void Initialize();  // works the sizes out, once
    static float GetPreferredSizeMultiplyer();
    static void SetPreferredSizeMultiplyer(float value);
    static int SizeFor(float share);  // of the screen's height; before the learner's factor
    static float BodySize();  // for all lettering that follows the learner's factor

    // ---- one text ----
    Ref<RichLabel> text;
    int fontSize = 22;  // before the learner's factor
    int lastHeightSeen = 0;
    float lastUsedPreference = 0;
    Color myColor;
    std::string hAlign;
    bool isBold = false, isItalic = false, isUnderscore = false;

    void ClearSizePref();
    void SetFontSize();
    void FontStyleChanged();

    void Initialize(const TagProperties& properties) override;
    void AppendContent(const std::string& line) override;
    void DoneAppending() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    void SetAlignment();
    void SetColor();

    std::string lines_;  // until all have come
};
