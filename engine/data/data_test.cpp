/*
 * Tests the data layer from the bottom up: XML, records, resources, scenes, the theme and the
 * check of whole files. Where files or a world are needed, a Stage provides a folder, resources,
 * frames to run and a log to ask. The small records, assets and components registered in between
 * are samples for the tests, and Reader serves both the resource and the theme tests. Tests that
 * set build scenes or a theme clear them at their end.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/data/check.h"
#include "engine/data/record_asset.h"
#include "engine/data/record_xml.h"
#include "engine/data/resources.h"
#include "engine/data/scene_library.h"
#include "engine/data/theme.h"
#include "engine/platform/files.h"
#include "engine/testing/stage.h"

// ---- XML ----

TEST(Xml, GivesTextDecodedAndMarkupAsItStands) {
    const auto document = XmlDocument::Parse("\xEF\xBB\xBF<a>\n<t v='1 &lt; 2>'> x &amp; <b>y</b> <i/>&#65;<!-- </t> --><t>in</t></t><t/></a>");
    const XmlElement root = document.Root();
    const XmlElement first = root.Child("t");
    EXPECT_EQ(first.Attribute("v"), "1 < 2>");
    // Joined from " x & ", "y", " ", the decoded "A" and the nested "in"; the comment adds
    // nothing.
    EXPECT_EQ(first.Text(), " x & y Ain");
    EXPECT_EQ(document.InnerMarkup(first), " x &amp; <b>y</b> <i/>&#65;<!-- </t> --><t>in</t>");
    EXPECT_EQ(document.InnerMarkup(root.Children("t")[1]), "");
    // All counts the nested t as well, which makes three, while Children sees only the two
    // directly below the root.
    EXPECT_EQ(root.All("t").size(), 3u);
    EXPECT_EQ(document.LineOf(first, "v"), 2);
}

TEST(Xml, RefusesWhatIsBroken) {
    std::string deep;
    // These 1000 levels are well formed, so it is their depth alone that gets them refused.
    for (int i = 0; i < 1000; ++i) deep += "<a>";
    for (int i = 0; i < 1000; ++i) deep += "</a>";
    for (const std::string& text : {std::string("<a><b></a>"), std::string("<a"), std::string("no"), std::string("<a/>text"), deep}) {
        const auto document = XmlDocument::Parse(text);
        EXPECT_FALSE(document.Root()) << text.substr(0, 20);
        EXPECT_NE(document.Error(), "");
    }
}

// ---- records ----

struct Outer {
    struct Stroke {
        std::string text;
        std::optional<std::string> id;
        std::vector<Vec3> points;
        Color color;
        Quat turn = kNoRotation;
        bool operator==(const Stroke&) const = default;
    };
    bool shown = false;
    float size = 0;
    std::vector<Stroke> strokes;
    std::vector<std::string> names;
    bool operator==(const Outer&) const = default;
};
REGISTER_RECORD(Outer::Stroke, FIELD(text), FIELD(id), FIELD(points), FIELD(color), FIELD(turn));
REGISTER_RECORD(Outer, FIELD(shown), FIELD(size), FIELD(strokes), FIELD(names));

TEST(RecordXml, WritesFieldsInOrderAndReadsThemBackExactly) {
    // The first stroke has no id and the second has an empty text: a missing optional leaves no
    // element at all, an empty string leaves an empty one. The floats must come back equal to the
    // last bit, since the records are compared with ==.
    Outer record{true, 0.1f, {{"a < b & c", {}, {{1, 2, 1e-5f}}, {0.1f, 0.2f, 0.3f, 1}, {1, 0, 0, 0}}, {"", "id"}}, {"x", ""}};
    const std::string xml = RecordToXml(record);
    EXPECT_TRUE(xml.starts_with("\xEF\xBB\xBF<?xml version=\"1.0\" encoding=\"utf-8\"?><Outer xmlns:")) << xml;
    EXPECT_NE(xml.find("<shown>true</shown><size>0.1</size><strokes><Stroke><text>a &lt; b &amp; c</text><points>"), xml.npos) << xml;
    EXPECT_NE(xml.find("<Stroke><text /><id>id</id><points />"), xml.npos) << xml;
    EXPECT_EQ(RecordFromXml<Outer>(xml), record);

    record = {.size = -std::numeric_limits<float>::infinity()};
    EXPECT_EQ(RecordFromXml<Outer>(RecordToXml(record)), record);
    EXPECT_FALSE(RecordFromXml<Outer::Stroke>(xml)) << "another record";
    EXPECT_FALSE(RecordFromXml<Outer>("<Outer><size>much</size></Outer>"));
    // Half a document is refused as a whole, not read as far as it goes.
    EXPECT_FALSE(RecordFromXml<Outer>(std::string_view(xml).substr(0, xml.size() / 2)));
}

// ---- resources ----

class Recipe : public Asset {
public:
    int spoons = 0;
    void Prepare(const std::function<void(const std::string&)>& complain) {
        if (spoons < 0) complain("spoons is below 0");
    }
};
REGISTER_RECORD(Recipe, FIELD(spoons));
REGISTER_RECORD_ASSET(Recipe);

TEST(Resources, AreFoundByNameAndKindInsideTheirRoots) {
    Stage stage;
    // The folder's name has a dot in it, which must not be taken for the start of a file ending.
    // Soup exists as XML and as text, so the asked kind decides between them.
    stage.AddResource("Food/v1.2/Soup.xml", R"(<Recipe spoons="3"/>)");
    stage.AddResource("Food/v1.2/Soup.txt", "\xEF\xBB\xBFhot");
    stage.AddResource("Food/Bad.xml", R"(<Recipe spoons="-1"/>)");
    WriteText(stage.Folder() + "/secret.txt", "secret");

    EXPECT_EQ(FindAsset<Recipe>("Food/v1.2/Soup")->spoons, 3);
    const auto text = FindAsset<TextAsset>("Food//v1.2/./Soup");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->text, "hot");
    EXPECT_EQ(text->name, "Food/v1.2/Soup");
    EXPECT_EQ(FindAsset<TextAsset>("Food/v1.2/Soup.txt")->text, "hot");
    EXPECT_EQ(FindAsset<TextAsset>("Food/v1.2/Soup"), text) << "as long as somebody holds it, it is the same";
    // The secret file does exist above the resources, so a name that could climb out would find
    // it. The other names are an absolute path, an empty one, a folder and one that isn't there.
    for (const char* name : {"../secret", "Food/../../secret", "/etc/passwd", "Food\\..\\..\\secret", "", "Food", "Nothing"}) {
        EXPECT_FALSE(FindAsset<TextAsset>(name)) << name;
    }
    // An XML file counts as text too, which is why Bad is listed, and Soup appears once although
    // two files bear that name.
    EXPECT_EQ(ListResources<TextAsset>("Food"), (std::vector<std::string>{"Food/Bad", "Food/v1.2/Soup"}));
    // A complaint from Prepare is logged, but the asset is still handed out.
    EXPECT_TRUE(FindAsset<Recipe>("Food/Bad"));
    EXPECT_TRUE(stage.Logged("Food/Bad.xml:1: spoons is below 0"));
}

TEST(Resources, GoWithTheirRoot) {
    Stage stage;
    WriteText(stage.Folder() + "/bundle/Note.txt", "bundle");
    stage.AddResource("Note.txt", "own");
    const auto bundle = FolderRoot(stage.Folder() + "/bundle");
    // High enough to come before the stage's own root, so the bundle's note hides the one of the
    // same name.
    bundle->priority = 2000;
    AddResourceRoot(bundle);
    const auto note = FindAsset<TextAsset>("Note");
    EXPECT_EQ(note->text, "bundle");
    RemoveResourceRoot(bundle);
    // Whoever still holds the asset keeps a valid pointer, but it no longer counts as loaded, and
    // the next search falls through to the own note.
    EXPECT_FALSE(note->IsLoaded());
    EXPECT_EQ(FindAsset<TextAsset>("Note")->text, "own");
}

struct Reader : Component {
    std::string text;
    void OnStart() override { StartRoutine(Read()); }
    // The text becomes "long!" only if both waits come back, the first with an asset and the
    // second with none.
    Routine Read() {
        const auto asset = co_await FindAssetLater<TextAsset>("Long");
        text = asset ? asset->text : "none";
        const auto missing = co_await FindAssetLater<TextAsset>("Missing");
        if (!missing) text += "!";
    }
};
REGISTER_COMPONENT(Reader, FIELD(text));

TEST(Resources, CanBeReadBesideTheFrames) {
    Stage stage;
    stage.AddResource("Long.txt", "long");
    auto* reader = stage.Load<Reader>("<object><Reader/></object>");
    EXPECT_TRUE(stage.RunUntil([&] { return reader->text == "long!"; }));
}

// ---- scenes ----

TEST(Scenes, LoadByNameAndNumberAndStayWhenTheNextIsBroken) {
    Stage stage;
    stage.AddResource("scenes/First.xml", R"(<scene><object name="One"/></scene>)");
    // An unknown component is only logged and the scene goes live without it, whereas Broken can't
    // be parsed and leaves Second in place.
    stage.AddResource("scenes/Second.xml", R"(<scene><object name="Two"><Nothing/></object></scene>)");
    stage.AddResource("scenes/Broken.xml", "<scene>\n<object>");
    stage.AddResource("scenes.xml", R"(<scenes><scene name="First"/><scene name="Second"/></scenes>)");
    ReadBuildScenes();
    LoadScene("First");
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "First"; }));
    // Build numbers count from 0, so this is Second.
    LoadScene(1);
    EXPECT_TRUE(stage.RunUntil([] { return ActiveSceneIndex() == 1; }));
    EXPECT_TRUE(FindObject("Two") && !FindObject("One"));
    EXPECT_TRUE(stage.Logged("scenes/Second.xml:1: found <Nothing>"));
    const auto load = LoadScene("Broken");
    EXPECT_TRUE(stage.RunUntil([&] { return load->HasFailed(); }));
    EXPECT_TRUE(stage.Logged("scenes/Broken.xml:2: this is no complete XML"));
    EXPECT_TRUE(FindObject("Two"));
    SetBuildScenes({});
}

// ---- theme ----

TEST(Theme, ValuesNameEachOtherAndDifferByVariant) {
    Stage stage;
    // Text leads to ink, so it turns white under the dark variant without being named there. The
    // variant has no gap, which therefore comes from the base, and loop names itself.
    ReadTheme(R"(<theme><a ink="#000000" text="@ink" gap="4" loop="@loop"/><a variant="dark" ink="#FFFFFF"/></theme>)", "theme.xml");
    EXPECT_EQ(ThemeColor("text"), (Color{0, 0, 0, 1}));
    {
        const ThemeVariant dark("dark");
        EXPECT_EQ(ThemeColor("text"), (Color{1, 1, 1, 1}));
        EXPECT_EQ(ThemeNumber("gap"), 4);
    }
    EXPECT_FALSE(ThemeValue("loop"));
    EXPECT_TRUE(stage.Logged("@loop leads back to itself"));

    stage.AddResource("Sign.xml", R"(<object><Reader text="@ink"/></object>)");
    // The same Sign is used twice, and only the second stands below an object with the dark theme,
    // so one file gives two different texts.
    SceneObject* both = stage.Load(R"(<object><object use="Sign"/><object theme="dark"><object use="Sign"/></object></object>)");
    EXPECT_EQ(both->GetAllBelow<Reader>()[0]->text, "#000000");
    EXPECT_EQ(both->GetAllBelow<Reader>()[1]->text, "#FFFFFF");
    EXPECT_EQ(stage.Load<Reader>(R"(<object><Reader text="write to @ink"/></object>)")->text, "write to @ink");
    ForgetTheme();
}

// ---- the check ----

struct Caller : Component {
    std::string call;
    std::shared_ptr<TextAsset> note;
};
REGISTER_COMPONENT(Caller, METHOD_NAME(call), FIELD(note));

TEST(Data, CheckFindsUnknownNames) {
    Stage stage;
    stage.AddResource("Wrong.xml", R"(<object>
        <Caller call="SetActive"/>
        <Caller call="SetActiv"/>
        <Caller note="Nowhere"/>
      </object>)");
    const auto problems = CheckFile("Wrong.xml");
    ASSERT_EQ(problems.size(), 2u);
    EXPECT_EQ(problems[0].ToText(), "Wrong.xml:3: call is \"SetActiv\"; no class has such a method");
    EXPECT_EQ(problems[1].line, 4);
}
