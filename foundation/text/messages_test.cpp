/*
 * Tests how messages are chosen, merged by version and written, how tokens fill their labels when
 * a file arrives late, and how tags and tables are read. The fixture clears the static state of
 * translator and messages, while Stage supplies resources, a folder for files and the log. Lines
 * within a test can build on earlier ones, since loaded files and the chosen language persist
 * between them.
 */
#include <gtest/gtest.h>

#include "engine/data/xml.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"
#include "foundation/text/content_from_text.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/rich_text_organizer.h"
#include "foundation/text/text_token.h"
#include "foundation/text/translator.h"

class MessagesTest : public testing::Test {
protected:
    MessagesTest() {
        QelTranslator::ForgetForTests();
        QelTranslator::initialized = true;
        LanguageManager::ForgetForTests();
    }
    ~MessagesTest() override { QelTranslator::ForgetForTests(); }
    // Leaves the language set, which later direct calls of GetMessage rely on.
    static std::string In(const char* language, const char* id) {
        QelTranslator::language = language;
        return LanguageManager::GetMessage("F", id, "Translation");
    }
    static std::string File(const char* version, const char* messages) {
        return Concat("<messages", version, ">", messages, "</messages>");
    }
    Stage stage;
};

TEST_F(MessagesTest, AnswerInTheirLanguageElseWithTheirDefault) {
    stage.AddResource("Translation/F.xml", File("", R"(
        <message id="a"><language type="PT">Lua</language><language type="EN">Moon &amp; <b>stars</b></language><language type="EN">x</language></message>
        <message id="b"><language>any</language><language type="PT_PT">ecrã</language></message>
        <message id="a"><language>again</language></message><message><language>nobody's</language></message>)"));
    EXPECT_EQ(In("pt-BR", "a"), "Lua");
    EXPECT_TRUE(stage.Logged("Repeated Node Id a on file F"));
    // No type for "fr", so English is asked for: the first of the two, without its tags.
    EXPECT_EQ(In("fr", "a"), "Moon & stars");
    EXPECT_EQ(In("es", "a"), "Lua") << "the first one became the default";
    EXPECT_EQ(In("pt-PT", "b"), "ecrã");
    EXPECT_EQ(In("pt-BR", "b"), "any");
    EXPECT_EQ(In("en", "none"), "");
    // There is no such resource in this folder, so the file already loaded answers, in the "en"
    // set above.
    EXPECT_EQ(LanguageManager::GetMessage("F", "a", "Elsewhere"), "Moon & stars");
    // Now the folder has its own file, which gets an entry of its own and leaves the first
    // untouched.
    stage.AddResource("Exams/F.xml", File("", R"(<message id="a"><language>Which one?</language></message>)"));
    EXPECT_EQ(LanguageManager::GetMessage("F", "a", "Exams"), "Which one?");
    EXPECT_EQ(In("en", "a"), "Moon & stars");
    EXPECT_EQ(LanguageManager::CheckMessage("F", "none", ""), LanguageManager::noTokenFound);
}

TEST_F(MessagesTest, AnAuthorsFileOverrulesOlderMessages) {
    const char* shipped = R"(<message id="a"><language>shipped</language></message>)";
    const char* own = R"(<message id="a"><language>own</language></message><message id="new"><language>new</language></message>)";
    // Shipped against external: 2 and 1, 2 and 3, then -1 and 0 as both lack a version, and 0 and
    // 0 as "x" is no number. Only a smaller shipped version lets the external message win.
    const struct { const char *shipped, *own, *expected; } cases[] = {
        {" v=\"2\"", " v=\"1\"", "shipped"}, {" v=\"2\"", " v=\"3\"", "own"}, {"", "", "own"}, {" v=\"0\"", " v=\"x\"", "shipped"}};
    for (const auto& c : cases) {
        // Without this the messages of the previous case would answer, as a loaded file isn't read
        // again.
        LanguageManager::ForgetForTests();
        stage.AddResource("Translation/F.xml", File(c.shipped, shipped));
        WriteText(stage.Folder() + "/ext/Translation/F.xml", File(c.own, own));
        EXPECT_EQ(In("en", "a"), c.expected) << c.shipped << c.own;
        EXPECT_EQ(In("en", "new"), "new");
    }
}

TEST_F(MessagesTest, AWrittenDictionaryReadsBack) {
    LanManDictionaryCreator dictionary;
    dictionary.AddString("b\"1", "en", "a < b & c");
    dictionary.AddString("a", "pt", "um");
    dictionary.AddString("a", "PT", "dois");
    EXPECT_EQ(dictionary.ToString(), "<messages>\n<message id=\"b&quot;1\">\n\t<language type=\"EN\">a &lt; b &amp; c</language>\n"
                                     "\t<language type=\"PT\"></language>\n</message>\n<message id=\"a\">\n"
                                     "\t<language type=\"EN\"></language>\n\t<language type=\"PT\">dois</language>\n</message>\n</messages>");
    stage.AddResource("Translation/F.xml", dictionary.ToString());
    EXPECT_EQ(In("en", "b\"1"), "a < b & c");
}

// ---- labels ----

class TokenTest : public MessagesTest {
protected:
    // The old text of the label shows whether a token has touched it; the file Late doesn't exist
    // until Arrive.
    TextXMLToken* Load(const char* kind, const char* token) {
        return stage.Load<TextXMLToken>(
            Concat("<object rect=\"fill\"><Label text=\"old\"/><", kind, " token=\"", token, "\" tagFileName=\"Late\"/></object>"));
    }
    // A package with the file comes.
    void Arrive() {
        WriteText(stage.Folder() + "/package/Translation/Late.xml",
                  R"(<m><message id="a"><language>[b]Sun[/b] \[1\]</language></message></m>)");
        root_ = FolderRoot(stage.Folder() + "/package");
        AddResourceRoot(root_);
    }
    // Undoes Arrive, where it was called, so that later tests don't find the package.
    ~TokenTest() override {
        if (root_) RemoveResourceRoot(root_);
    }
    bool Missed() { return stage.Logged("Path Late is returning null"); }

private:
    std::shared_ptr<ResourceRoot> root_;
};

TEST_F(TokenTest, FillsTheLabelOnceItsMessageIsThere) {
    auto* token = Load("TextXMLToken", "a");
    EXPECT_EQ(token->targetText->Text(), "");
    EXPECT_TRUE(Missed());
    stage.Run(2);
    Arrive();
    stage.Run(0.6f);
    // The plain token shows the message as written; the rich one below turns brackets into tags
    // and drops the backslashes.
    EXPECT_EQ(token->targetText->Text(), "[b]Sun[/b] \\[1\\]");
    EXPECT_EQ(Load("TextXMLTokenRich", "a")->targetText->Text(), "<b>Sun</b> [1]");
    token->Clear();
    EXPECT_EQ(token->targetText->Text(), "");
}

TEST_F(TokenTest, GivesUpInTheEndAndStartsAnewWhenShownAgain) {
    auto* token = Load("TextXMLToken", "a");
    EXPECT_TRUE(Missed());
    stage.Run(1);
    // A search cut off by hiding must not stay dead: after the label is shown again the message
    // still arrives.
    token->object->SetActive(false);  // in the midst of the search
    stage.Run(10);
    token->object->SetActive(true);
    stage.Run(1);
    Arrive();
    stage.Run(0.6f);
    EXPECT_NE(token->targetText->Text(), "");

    auto* other = Load("TextXMLToken", "none");
    stage.Run(9);
    // Put straight into the loaded file, so a token still searching would find it; the label stays
    // empty because the search has ended.
    LanguageManager::files["Late"].messages["none"].defaultMessage = "too late";
    stage.Run(9);
    EXPECT_EQ(other->targetText->Text(), "");
}

// ---- tags ----

TEST(RichTextOrganizer, KeepsTagsNestedInTheOtherSet) {
    const RichTextOrganizer organizer{{{"[b]", "[/b]", "<b>", "</b>"}, {"[i]", "[/i]", "<i>", "</i>"}, {"", "", "", ""}}};
    // In the first case "[/b]" comes while "[i]" is open, so "</i>" goes before "</b>" and "<i>"
    // is opened again behind it. A closing tag without an opening one is dropped.
    const struct { const char *in, *out; } cases[] = {
        {"[b]x[i]y[/b]z[/i]", "<b>x<i>y</i></b><i>z</i>"}, {"x[/b]y", "xy"}, {"[b]x", "<b>x</b>"}, {"x[b]", "x<b>"}, {"", ""}, {"plain", "plain"}};
    for (const auto& c : cases) EXPECT_EQ(organizer.Process(c.in, true), c.out);
    EXPECT_EQ(organizer.Process("<i>a</i>", false), "[i]a[/i]");
    // Closing tags are negative and count from 1: "[i]" is the second.
    EXPECT_EQ(organizer.CheckTag("[/i]", false), -2);
    EXPECT_EQ(organizer.GetTag(9, true), "");
}

TEST(RichTextOrganizer, AClosingFormThatAnotherBeginsWithClosesItsOwnTag) {
    const RichTextOrganizer organizer{{{"{{", "}}", "<b>", "</b>"}, {"{", "}", "<a>", "</a>"}}};
    // Only "{" is open, so its "}" closes it although "}}" stands earlier in the list; the second
    // "}" is dropped.
    EXPECT_EQ(organizer.Process("{x}}y", true), "<a>x</a>y");
}

// ---- tables ----

TEST_F(MessagesTest, TablesAnswerByLineAndField) {
    stage.AddResource("TextFiles/T.txt", "a;b;5\nc;d;3\ne;c;9\n");
    stage.AddResource("UniqueStrings/U.txt", "other;x;y;z\nKEY;english;portugues;espanol");
    ContentFromText table;
    table.SetFile("T");
    // The line break at the end leaves a fourth, empty line, which has no number for the minimum
    // and maximum below.
    EXPECT_EQ(table.GetLineCount(), 4);
    EXPECT_EQ(table.ReadAsCSV(1, 1), "d");
    EXPECT_EQ(table.ReadAsCSV(7, 0) + table.ReadAsCSV(0, -1), "");
    EXPECT_EQ(table.GetLineInCSV("c"), 1);
    EXPECT_EQ(table.GetLineWithField("c", 1), 2);
    EXPECT_EQ(table.GetLine("nowhere"), 0);
    EXPECT_EQ(table.GetMinInCSV(2), 3);
    EXPECT_EQ(table.GetMaxInCSV(2), 9);
    // Without commas the whole line is field 0 and no number, so the answer is 0.
    EXPECT_EQ(table.GetMin(0), 0);
    EXPECT_EQ(table.GetFieldCountInCSV(0), 3);

    QelTranslator::language = "es";
    // Only "KEY" is looked up, whatever follows the next "_"; Spanish is the fourth field.
    EXPECT_EQ(MessageStrings::ReadMessage("U_KEY_more"), "espanol");
    QelTranslator::language = "en";
    EXPECT_EQ(MessageStrings::ReadMessage("U_KEY"), "english");
}
