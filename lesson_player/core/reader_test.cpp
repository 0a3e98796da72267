/*
 * Feeds small experience files to the reader and compares the tree that comes out with a string.
 * The stage's templates hold noting components in place of the real elements, so the properties,
 * lines and blocks an element receives end up in its noted text, with a full stop for
 * DoneAppending and a box's children in angle brackets. A box takes in its children's notes when
 * its tag closes, so the root's note describes the tree below it. Most mistakes are checked
 * through the stage's log, where asking for a message with Logged also takes it away.
 */
#include "lesson_player/core/reader.h"

#include <gtest/gtest.h>

#include "engine/math/random.h"
#include "engine/testing/stage.h"
#include "lesson_player/core/content_element.h"

// Elements that write down what the reader does to them: "Text(key=value){line/line|block}".
class NotedElement : public QelModularContent {
public:
    void Initialize(const TagProperties& properties) override {
        QelModularContent::Initialize(properties);
        // Assigned and not appended, so the note starts afresh here. A Text with bold = true
        // begins as "QelMCText(bold=true;)".
        noted = object->Name() + "(";
        for (const auto& [key, value] : properties) noted += key + "=" + value + ";";
        noted += ")";
    }
    void AppendContent(const std::string& line) override { noted += line + "/"; }
    void AddLabel(const MCLabel& label) override { noted += "|" + label.Type() + ":" + label.content; }
    void DoneAppending() override { noted += "."; }
    std::string noted;
};
class NotedBox : public NotedElement, public IQelMCDisplay {
public:
    SceneObject* GetGO() override { return object; }
    void AddContentToDisplay(IQelModularContent* content) override {
        // The reader has to set the holder before it hands the child over; the other order would
        // fail here.
        EXPECT_EQ(content->GetHolder(), this);
        children.push_back(content);
    }
    // The children's notes are copied at this moment, so an inner box has to be closed before the
    // one around it, or its own children would be lacking in the text.
    void ClosedTag() override { noted += "<" + Inside() + ">"; }
    std::string Inside() const {
        std::string all;
        for (IQelModularContent* child : children) {
            auto* known = child->GetGO()->Get<NotedElement>();
            // A child whose object has no noting component, such as the one left for a tag without
            // a template, shows as a question mark.
            all += known ? known->noted : "?";
        }
        return all;
    }
    std::vector<IQelModularContent*> children;
};
REGISTER_COMPONENT(NotedElement);
REGISTER_COMPONENT(NotedBox);

class Reading : public testing::Test {
protected:
    Reading() {
        // Containers get the noting box, the elements below the plain noting component. Button has
        // no template here, and the test on mistakes relies on that.
        for (const char* box : {"QelLesson", "QelStep", "QelMCSingleScreenPanel"}) {
            stage.AddResource(std::string(box) + ".xml", "<object name='" + std::string(box) + "' rect='fill'><NotedBox/></object>");
        }
        for (const char* element : {"QelMCText", "QelMCImage", "QelMCFootnote", "QelMCSpacerLineHorizontal", "Qel3DObjectSetup"}) {
            stage.AddResource(std::string(element) + ".xml", "<object name='" + std::string(element) + "' rect='fill'><NotedElement/></object>");
        }
    }
    std::string Read(const std::string& text) {
        SceneObject* root = MCSetupReader::ReadFile(text, MCTagSpecs::GetInstance());
        return !root ? "none" : root->Get<NotedElement>() ? root->Get<NotedElement>()->noted : "?";
    }
    Stage stage;
};

TEST_F(Reading, HandsEachElementItsLinesAndBlocks) {
    const std::string file =
        "// a lesson\n[Lesson | id = moon]\n[Step | id = one]\n[Config | type = tab-count]\n3\n\n"
        "[Text | bold = true ]  \nFirst line\n  // indented, so a text\n// never seen\n\n"
        "[Label | type = title]\n one \n// left out\n two\n[Config | type = text | x = ]\n"
        "[LineBr | style = line]\n[Text | prefab-override = QelMCFootnote]\nsmall\n[End]\n[End]\n";
    // The double slash after the indented line is the empty line, which reaches the text as a line
    // of its own, while the comment before it leaves nothing. A block is trimmed at its ends but
    // not inside, so the title keeps the blank after "one". LineBr with style = line becomes the
    // horizontal spacer, and prefab-override replaces the usual template of Text.
    const std::string tree =
        "QelLesson(id=moon;).<QelStep(id=one;)|tab-count:3.<QelMCText(bold=true;)First line/  // indented, so a text//|title:one \n two|text:."
        "QelMCSpacerLineHorizontal(style=line;).QelMCFootnote(prefab-override=QelMCFootnote;)small/.>>";
    EXPECT_EQ(Read(file), tree);
    // Windows line ends have to give the same tree, with no carriage return left in a line or a
    // value.
    EXPECT_EQ(Read(ReplaceAll(file, "\n", "\r\n")), tree);
}

TEST_F(Reading, SaysWhereEachMistakeIsAndGoesOn) {
    const std::string file = R"([Lesson | id = moon]
[Step | id = one
[Step | id = two]
[Text | fit | color = red | color = blue]
fine
[Image | height-em = 3]
[Ghost]
lost text
[Button]
[ Label | type = title]
without an element
[End]
[End])";
    EXPECT_EQ(Read(file), "QelLesson(id=moon;).<QelStep(id=two;).<QelMCText(color=blue;)fine/.QelMCImage(height-em=3;).?>>");
    const char* messages[] = {
        "Unclosed tag at line 2: [Step | id = one",
        "Improper property description at line 4: [Text | fit | color = red | color = blue] (property:  fit )",
        "Property color given twice at line 4",
        "Unrecognized property height-em in tag Image at line 6: [Image | height-em = 3]",
        "Could not recognize the tag at line 7: [Ghost]",
        "Unrecognized content, maybe we're missing a [Text] tag? In line 8: lost text",
        "Could not tag find prefab for Button",
        "No usable template for the tag Button at line 9",
        "Dropping a block without an element before line 12",
    };
    for (const char* message : messages) {
        EXPECT_NE(stage.Log().find(message), std::string::npos) << message;
        stage.Logged(message);
    }
}

// There is no tree where the file has no tags, where the first tag can't hold others, or where
// something follows the closed root. In the last two cases a complete Lesson was read before the
// mistake, and the result is none all the same.
TEST_F(Reading, GivesNoTreeWhereThereIsNone) {
    const struct { const char* file; const char* message; } cases[] = {
        {"", ""},
        {"// only\n\n// comments", ""},
        {"[Text]\nHello", "The initial tag must be a display/content holder. Might we suggest a 'Panel'?"},
        {"[Lesson]\n[End]\n[Text]", "No holder for content tag. Do you have an extra 'End' tag? At line 3: [Text]"},
        {"[Lesson]\n[End]\n[End]", "Could not find parent object. Maybe there is an extra [End] tag?"},
    };
    for (const auto& [file, message] : cases) {
        EXPECT_EQ(Read(file), "none") << file;
        EXPECT_EQ(stage.Logged(*message ? message : "not there"), *message != 0) << file;
    }
}

// An "[End]" has to close what its author meant, also where the table or the templates lack the tag.
TEST_F(Reading, KeepsTheTreeWholeAroundUnknownContainers) {
    // The [Gallery] still opens a level, so the first [End] closes it and "after it" lands in the
    // step. If the tag were skipped, that [End] would close the step instead. The text inside the
    // gallery doesn't show up in the tree.
    EXPECT_EQ(Read("[Lesson]\n[Step]\n[Gallery]\n[Text]\nin it\n[End]\n[Text]\nafter it\n[End]\n[End]"),
              "QelLesson().<QelStep().<?QelMCText()after it/.>>");
    EXPECT_EQ(Read("[Lesson]\n[Step]\n[Panel | style = none]\n[Text]\nin it\n[End]\n[Text]\nafter it\n[End]\n[End]"),
              "QelLesson().<QelStep().<?QelMCText()after it/.>>");
    EXPECT_TRUE(stage.Logged("Unrecognized property style in tag Panel"));
    EXPECT_TRUE(stage.Logged("Could not tag find prefab for none"));
    EXPECT_TRUE(stage.Logged("No usable template for the tag Panel at line 3"));
}

TEST_F(Reading, ClosesWhatTheFileLeavesOpen) {
    EXPECT_EQ(Read("[Lesson]\n[Step | id = a]\n[Panel]\n[Text]\none\n[Step | id = b]\n[Text]\ntwo\n[End]\n[End]"),
              "QelLesson().<QelStep(id=a;).<QelMCSingleScreenPanel().<QelMCText()one/.>>QelStep(id=b;).<QelMCText()two/.>>");
    EXPECT_TRUE(stage.Logged("The tag Panel of line 3 has no [End]. It is closed before line 6"));
    EXPECT_TRUE(stage.Logged("The tag Step of line 2 has no [End]. It is closed before line 6"));
    EXPECT_EQ(Read("[Lesson]\n[Step]\n[Text]\nHel"), "QelLesson().<QelStep().<QelMCText()Hel/.>>");
    EXPECT_TRUE(stage.Logged("The tag Step of line 2 has no [End]"));
    EXPECT_TRUE(stage.Logged("The tag Lesson of line 1 has no [End]. It is closed before line 5"));
}

// The authoring tools keep what they don't know, so that it is still there when they write the file.
TEST_F(Reading, LetsATableMakeEachElement) {
    // Looks tags up in the usual table but makes the objects itself, named after the whole tag
    // line, so no template is needed. That is why the expected text shows complete lines, even for
    // an override that names no template and for the x in [Ghost|x], which doesn't arrive as a
    // property.
    struct Keeper : ITagSpecification {
        const MCTag* GetTag(std::string_view id) override { return MCTagSpecs::GetInstance().GetTag(id); }
        SceneObject* GetTagPrefab(const std::string&) override { return nullptr; }
        SceneObject* MakeElement(const TagLine& line, bool isContainer) override {
            SceneObject* object = SceneObject::Create(line.text);
            object->Add<RectTransform>();
            if (isContainer) object->Add<NotedBox>(); else object->Add<NotedElement>();
            return object;
        }
    } table;
    SceneObject* root = MCSetupReader::ReadFile("[Lesson]\n[Step | prefab-override = none]\n[Gallery | a = b]\n[Text | style = gone]\nin it\n[End]\n"
                                                "[Ghost|x]\nlost\n[End]\n[End]", table);
    EXPECT_EQ(root->Get<NotedElement>()->noted,
              "[Lesson]().<[Step | prefab-override = none](prefab-override=none;).<[Gallery | a = b](a=b;).<[Text | style = gone](style=gone;)in it/.>"
              "[Ghost|x]()lost/.>>");
    while (stage.Logged("")) {}
}

TEST_F(Reading, SurvivesWhateverAFileHolds) {
    // A fixed seed gives the same 300 files in each run, so a failure can be repeated.
    SeedRandom(7);
    const std::string good = "[Lesson | id = a]\n[Step | id = b]\n[Config | type = t]\nx\n[Text | bold = true]\ny\n[Panel]\n[End]\n[End]\n[End]\n";
    // Each round damages a fresh copy of the good file, and one in three also repeats its tail,
    // which brings surplus tags. No tree is expected: a round is passed when reading, a frame with
    // the resulting objects and clearing the world go through.
    for (int round = 0; round < 300; ++round) {
        std::string text = good;
        for (int i = RandomInt(1, 12); i > 0; --i) text[size_t(RandomInt(0, int(text.size())))] = "[]|=\n /E\0\xFFnd"[RandomInt(0, 13)];
        if (round % 3 == 0) text += text.substr(size_t(RandomInt(0, int(text.size()))));
        Read(text);
        stage.Frame();
        ResetWorld();
    }
    // The empty text matches whatever message is left, and the loop ends when the log has none.
    while (stage.Logged("")) {}
}

TEST(TagLines, WriteABlockBackAsItIsRead) {
    const MCLabel label{{{"type", "view"}, {"time", "0.5"}}, "overview"};
    EXPECT_EQ(label.GetTextRepresentation(), "[Config | type = view | time = 0.5]\noverview\n");
    EXPECT_EQ(ParseTagLine("[Config | type = view | time = 0.5]")->properties, label.properties);
    // The first equals sign divides name and value, so the later ones stay in the URL, and the
    // blank before the bracket is cut.
    EXPECT_EQ(ParseTagLine("[Link | url = https://a.example/x?id=5&b== ]")->properties.Get("url"), "https://a.example/x?id=5&b==");
}
