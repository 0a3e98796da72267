/*
 * Checks the translator and its neighbours: the choice of language, merging by version, escaping,
 * late labels, localized scene parts and hyphenation. Terms files are built as strings and handed
 * in directly, or placed on the stage as a resource for a scene to load. Since the translator's
 * state is static, the fixture clears it before and after each test.
 */
#include "foundation/text/translator.h"

#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "engine/testing/stage.h"
#include "engine/ui/label.h"
#include "foundation/text/hyphenation.h"
#include "foundation/text/localized.h"

class TranslatorTest : public testing::Test {
protected:
    TranslatorTest() { QelTranslator::ForgetForTests(); }
    ~TranslatorTest() override { QelTranslator::ForgetForTests(); }
    static std::string File(const char* version, const char* terms) {
        return std::string("<terms v=\"") + version + "\">" + terms + "</terms>";
    }
    Stage stage;
};

TEST_F(TranslatorTest, AnswersInTheLanguageElseInEnglish) {
    // Must precede the first call to the translator: AddTranslationFile initializes it, and the
    // preference is read then.
    SetPreference("UserSelectedLanguage", "pt-BR");
    QelTranslator::AddTranslationFile("core__shipped", File("1", R"(
        <term id="a"><language type="en">Moon</language><language type="pt-BR">Lua</language></term>
        <term id="b"><language type="en">Sun &amp; &lt;b&gt;stars&lt;/b&gt;\nshine</language><language type="pt-BR"></language></term>)"));
    EXPECT_EQ(QelTranslator::GetTerm("a"), "Lua");
    // The Portuguese text is there but empty, so English answers. In the raw string the line break
    // is still a backslash and an "n"; reading the term turns it into a real one.
    EXPECT_EQ(QelTranslator::GetTerm("b"), "Sun & <b>stars</b>\nshine");
    EXPECT_EQ(QelTranslator::GetTermOnSpecificLanguage("core", "b", "pt-BR"), "");
    EXPECT_EQ(QelTranslator::GetTermWithFallback("other", "a", "x"), "x");
    // No term has French, which leads to English without any change to the loaded files.
    QelTranslator::language = "fr";
    EXPECT_EQ(QelTranslator::GetTerm("a"), "Moon");
}

TEST_F(TranslatorTest, AnOlderFileOnlyFillsGaps) {
    const auto one = [](const char* text) { return std::string("<term id=\"a\"><language type=\"en\">") + text + "</language></term>"; };
    QelTranslator::AddTranslationFile("f", File("5", one("five").c_str()));
    // Version 3 is below 5: "three" is dropped while "b" is new and gets in. The element called x
    // shows that only the type attribute counts.
    QelTranslator::AddTranslationFile("f", File("3", (one("three") + "<term id=\"b\"><x type=\"en\">new</x></term>").c_str()));
    EXPECT_EQ(QelTranslator::GetTerm("f", "a"), "five");
    EXPECT_EQ(QelTranslator::GetTerm("f", "b"), "new");
    QelTranslator::AddTranslationFile("f", File("5", one("again").c_str()));
    EXPECT_EQ(QelTranslator::GetTerm("f", "a"), "again");
    QelTranslator::UnloadTranslationFile("f");
    // An empty version is read as 0. It is enough here, as nothing of the file is left after
    // unloading.
    QelTranslator::AddTranslationFile("f", File("", one("zero").c_str()));
    EXPECT_EQ(QelTranslator::GetTerm("f", "a"), "zero");
    // The unclosed tags make parsing fail, and "zero" must outlive that.
    QelTranslator::AddTranslationFile("f", "<terms><term>");
    EXPECT_TRUE(stage.Logged("can't be read"));
    EXPECT_EQ(QelTranslator::GetTerm("f", "a"), "zero");
}

TEST_F(TranslatorTest, TextsSurviveWritingAndReading) {
    // "&lt;b&gt;" is stored as "&amp;lt;b&amp;gt;" and has to come back with its signs still
    // written out. Decoding in repeated passes would turn it into "<b>".
    for (const std::string text : {"a & b < c > d\nnext", "&lt;b&gt;", "&amp;amp;", "plain"}) {
        EXPECT_EQ(QelTranslator::ParseXMLTerm(QelTranslator::EscapeTextToXML(text)), text);
    }
}

TEST_F(TranslatorTest, ALabelIsFilledWhenItsTermArrives) {
    auto* label = stage.Load<RichLabel>("<object rect=\"fill\"><RichLabel/></object>");
    auto* doomed = stage.Load<RichLabel>("<object rect=\"fill\"><RichLabel/></object>");
    EXPECT_EQ(QelTranslator::GetTerm("late", "a", label), "");
    QelTranslator::GetTerm("late", "a", doomed);
    // Gone while its look-up is still waiting; the look-up has to end without writing to it.
    doomed->object->Destroy();
    stage.Run(3);
    QelTranslator::AddTranslationFile("late", File("1", "<term id=\"a\"><language type=\"en\">there</language></term>"));
    // After 3 seconds the look-up is in its half-second phase, so 0.6 is long enough for one more
    // try.
    stage.Run(0.6f);
    EXPECT_EQ(label->Text(), "there");
}

TEST_F(TranslatorTest, PartsOfASceneTakeTheLanguage) {
    // Comes before the language is set, because a later first use would initialize the translator
    // and choose the language anew.
    QelTranslator::Initialize();
    QelTranslator::language = "es";
    // The file name gives the ID "zoo". "&#38;" takes the path for numeric signs, "&quot;" the one
    // for named signs.
    stage.AddResource("Terms/zoo__1.xml", File("1", "<term id=\"a\"><language type=\"es\">león &#38; &quot;tigre&quot;</language></term>"));
    // "Kept" has no IDs and must keep its text; "Bare" has nothing to write a text to and must log
    // that.
    stage.Load(R"(<scene><object><QelTranslationForceLoadFile filesToForceLoad="Terms/zoo__1"/></object>
        <object name="Text" rect="fill"><Label text="old"/><LocalizeText fileID="zoo" termID="a"/></object>
        <object name="Kept" rect="fill"><Label text="old"/><LocalizeText/></object>
        <object name="Bare" rect="fill"><LocalizeText termID="a"/></object></scene>)");
    stage.Frame();
    EXPECT_EQ(FindObject("Text")->Get<Label>()->Text(), "león & \"tigre\"");
    EXPECT_EQ(FindObject("Kept")->Get<Label>()->Text(), "old");
    EXPECT_TRUE(stage.Logged("LocalizeText placed on non-text element."));

    auto* image = stage.Load<LocalizeImage>("<object rect=\"fill\"><Image/><LocalizeImage targetImage=\".\"/></object>");
    const auto first = std::make_shared<Sprite>(), second = std::make_shared<Sprite>();
    // Spanish is listed twice and the first entry wins, though neither is first in the list.
    image->replacements = {{"en", second}, {"es", first}, {"es", second}};
    stage.Frame();
    EXPECT_EQ(image->targetImage->GetSprite(), first);
}

// Soft hyphens can't be seen in a failure message, so they are shown as "-".
static std::string Visible(std::string text) { return ReplaceAll(std::move(text), "\u00AD", "-"); }

TEST_F(TranslatorTest, LongWordsMayBreakAndTagsStay) {
    QelTranslator::ChangeSelectedLanguage("pt-BR");
    const auto hyphenate = [](const char* text) { return Visible(TextJustificationHyphenSupporter::GetHyphenization(text)); };
    EXPECT_EQ(hyphenate("desenvolvimento"), "de-sen-vol-vi-men-to");
    EXPECT_EQ(hyphenate("plano  lua"), "plano  lua");
    // The long word inside the tag stays whole, as a break there would change the link's target;
    // only the visible word is divided.
    EXPECT_EQ(hyphenate("<link=desenvolvimento rapido>planeta</link>"), "<link=desenvolvimento rapido>pla-ne-ta</link>");
    EXPECT_EQ(hyphenate(""), "");
    QelTranslator::ChangeSelectedLanguage("en");
    // Pins down only that no break falls within "grav" and, below, that there is one somewhere;
    // its exact place is left open.
    EXPECT_EQ(hyphenate("gravitation,").find("grav"), 0u);
    EXPECT_NE(hyphenate("gravitation,"), "gravitation,");
    EXPECT_EQ(hyphenate("x-gravitation"), "x-gravitation") << "the part after the last sign stays whole";
}
