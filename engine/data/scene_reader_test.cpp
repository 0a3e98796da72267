/*
 * Tests how XML becomes objects: each test gives a Stage its texts, with further files through
 * AddResource, then looks at the objects and the log. Lamp and Point exist for these tests and
 * carry fields of many kinds, which the first test reads together. The others cover messages for
 * wrong input, how long templates live, changes to copies, the limits on depth and number, and
 * text that can't be used at all.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/data/problem.h"
#include "engine/data/template.h"
#include "engine/testing/stage.h"

struct Point {
    float x = 0, y = 0;
    std::string label;
};
REGISTER_RECORD(Point, FIELD(x), FIELD(y), FIELD(label));

enum class Mode { Slow, Fast };
ENUM_NAMES(Mode, Slow, Fast)

struct Lamp : Component {
    std::string text;
    float power = 1;
    Mode mode = Mode::Slow;
    Color color;
    Ref<SceneObject> target;
    Ref<Lamp> next;
    std::vector<Ref<SceneObject>> targets;
    // Not empty from the start, so a test can tell a missing field, which leaves the 7, from an
    // empty element, which clears the list.
    std::vector<float> steps{7};
    std::vector<Point> points;
    Point origin;
    Event<int> onShine;
    std::string message;
    int shone = 0;
    void Shine() { ++shone; }
    void Shine(int by) { shone += by; }
};
REGISTER_COMPONENT(Lamp, FIELD(text), FIELD(power), FIELD(mode), FIELD(color), FIELD(target), FIELD(next), FIELD(targets),
                   FIELD(steps), FIELD(points), FIELD(origin), FIELD(onShine), METHOD_NAME(message), OVERLOAD(Shine),
                   OVERLOAD(Shine, int), OPEN_TO_CONTENT);

// The paths in target, next and targets lead to objects that stand later in the text, which works
// only because fields are read after all objects are made. The decimal comma in power and the
// small letters in mode are accepted, too.
TEST(SceneReader, MakesObjectsWithFieldsOfEveryKind) {
    Stage stage;
    stage.Load(R"xml(
      <scene>
        <object name="Room" tag="Place" layer="3" position="1 2 3" rotation="0 90 0" scale="2">
          <Lamp id="left" text="a &amp; b" power="0,5" mode="fast" color="#FF0000" target="../Room/Table" next="Table:Lamp#right"
                targets="Table; /Hall" steps="1;2;3" onShine="/Hall:Lamp.Shine; :Lamp.Shine(10)">
            <points><Point x="1" y="2"/><Point label="end"/></points>
            <origin x="4"/>
          </Lamp>
          <object name="Table" active="false"><Lamp/><Lamp id="right" enabled="false"><text>Long <b>text</b></text><steps/></Lamp></object>
        </object>
        <object name="Hall"><Lamp/></object>
      </scene>)xml");
    SceneObject* room = FindObject("Room");
    ASSERT_TRUE(room);
    EXPECT_EQ(room->tag, "Place");
    EXPECT_EQ(room->layer, 3);
    EXPECT_EQ(room->transform->LocalPosition(), Vec3(1, 2, 3));
    EXPECT_TRUE(Near(room->transform->Forward(), Vec3(1, 0, 0)));
    EXPECT_EQ(room->transform->LocalScale(), Vec3(2));

    auto* lamp = room->Get<Lamp>();
    SceneObject* table = room->Child("Table");
    EXPECT_EQ(lamp->text, "a & b");
    EXPECT_EQ(lamp->power, 0.5f);
    EXPECT_EQ(lamp->mode, Mode::Fast);
    EXPECT_EQ(lamp->color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(lamp->target.Get(), table);
    // The first Lamp of Table has no id, so #right has to lead to the second.
    EXPECT_EQ(lamp->next.Get(), table->GetAll<Lamp>()[1]);
    ASSERT_EQ(lamp->targets.size(), 2u);
    EXPECT_EQ(lamp->targets[1].Get(), FindObject("Hall"));
    EXPECT_EQ(lamp->steps, (std::vector<float>{1, 2, 3}));
    ASSERT_EQ(lamp->points.size(), 2u);
    EXPECT_EQ(lamp->points[0].y, 2);
    EXPECT_EQ(lamp->points[1].label, "end");
    EXPECT_EQ(lamp->origin.x, 4);

    EXPECT_FALSE(table->IsActive());
    EXPECT_FALSE(table->GetAll<Lamp>()[1]->IsEnabled());
    EXPECT_EQ(table->GetAll<Lamp>()[1]->text, "Long <b>text</b>");
    EXPECT_TRUE(table->GetAll<Lamp>()[1]->steps.empty());
    EXPECT_EQ(table->GetAll<Lamp>()[0]->steps.size(), 1u) << "a field that is missing keeps its value";

    lamp->onShine(5);
    // Without an argument in the text the method gets the event's 5; in Shine(10) the written
    // number is used instead.
    EXPECT_EQ(FindObject("Hall")->Get<Lamp>()->shone, 5);
    EXPECT_EQ(lamp->shone, 10);
}

TEST(SceneReader, NamesLineFindingAndExpectationAndLoadsTheRest) {
    Stage stage;
    SceneObject* object = stage.Load(R"(<object name="A" layer="40" place="1">
      <Lmap/>
      <Lamp power="much" mode="Idle" colour="red"
            target="Nowhere" next="/A"
            onShine="/A:Lamp.Glow" text="kept"/>
      <object name="B"/><object name="B"/>
    </object>)");
    ASSERT_TRUE(object && object->Get<Lamp>());
    EXPECT_EQ(object->Get<Lamp>()->text, "kept");
    EXPECT_EQ(object->Get<Lamp>()->power, 1);
    for (const char* text : {"stage:1: layer is \"40\"", "stage:1: Transform has no field \"place\"; expected position",
                             "stage:2: found <Lmap>", "stage:3: power is \"much\"; expected number",
                             "stage:3: mode is \"Idle\"; expected one of Slow, Fast", "stage:3: Lamp has no field \"colour\"",
                             "stage:4: target is \"Nowhere\"; nothing is at that path", "stage:5: onShine is",
                             "stage:6: a second object named B"}) {
        EXPECT_TRUE(stage.Logged(text)) << text << "\n" << stage.Log();
    }
}

TEST(SceneReader, TemplatesStayAsLongAsSomethingRefersToThem) {
    Stage stage;
    stage.AddResource("Own.xml", R"(<object><Lamp target="Part" next="Part"/><object name="Part"><Lamp/></object></object>)");
    stage.AddResource("Inner.xml", R"(<object><object name="Part"/></object>)");
    stage.AddResource("Outer.xml", R"(<object><Lamp target="template:Inner"/></object>)");
    // FindAsset is asked only at the first call for a name, as asking again could load the
    // template anew. Later calls look at the weak pointer, which keeps nothing alive.
    const auto isThere = [](const char* name) {
        static std::map<std::string, std::weak_ptr<Template>> seen;
        if (!seen.contains(name)) seen[name] = FindAsset<Template>(name);
        return !seen[name].expired();
    };
    const auto forget = [&] {
        ForgetUnusedTemplates();
        stage.Frame();
    };
    auto* lamp = stage.Load<Lamp>(R"(<object><Lamp target="template:Outer"/><object use="Own" name="Copy"/></object>)");
    ASSERT_TRUE(isThere("Own") && isThere("Inner") && isThere("Outer"));
    forget();
    // The copy's references lead into the copy itself, so nothing holds Own any more and next
    // still works. Outer is held by lamp's target, and Inner by the target inside Outer.
    EXPECT_FALSE(isThere("Own"));
    EXPECT_TRUE(FindObject("Copy")->Get<Lamp>()->next);
    EXPECT_TRUE(isThere("Inner") && isThere("Outer"));

    // Now lamp refers to a part inside Inner: that is enough to keep Inner, while Outer loses its
    // last holder.
    lamp->target = lamp->target->Get<Lamp>()->target->Child("Part");
    forget();
    EXPECT_TRUE(isThere("Inner") && !isThere("Outer"));
    lamp->target = nullptr;
    forget();
    EXPECT_FALSE(isThere("Inner"));
}

TEST(SceneReader, UsesTemplatesAndChangesThem) {
    Stage stage;
    stage.AddResource("Lights/Small.xml", R"(<template><object name="Small">
        <Lamp id="a" text="a" next=":Lamp#b"/><Lamp id="b" text="b"/>
        <object name="Shade"><Lamp text="shade" target="/Small"/></object>
      </object></template>)");
    stage.AddResource("Lights/Big.xml", R"(<object use="Lights/Small" name="Big"><Lamp id="b" text="big"/></object>)");
    // The Lamp without an id takes the first one, a. Shade is found by its name and changed, while
    // Bulb is new, which makes two children, not three.
    SceneObject* big = stage.Load(R"(<object use="Lights/Big" position="1 0 0">
        <Lamp power="3"/>
        <object name="Shade"><Lamp text="dark"/></object>
        <object name="Bulb"/>
      </object>)");
    ASSERT_TRUE(big);
    EXPECT_EQ(big->Name(), "Big");
    const auto lamps = big->GetAll<Lamp>();
    ASSERT_EQ(lamps.size(), 2u);
    EXPECT_EQ(lamps[0]->power, 3);
    EXPECT_EQ(lamps[0]->text, "a");
    EXPECT_EQ(lamps[0]->next.Get(), lamps[1]) << "references inside a template point into its copy";
    EXPECT_EQ(lamps[1]->text, "big");
    EXPECT_EQ(big->ChildCount(), 2);
    EXPECT_EQ(big->Child("Shade")->Get<Lamp>()->text, "dark");
    // The template's path says /Small, yet the copy's reference leads to the copy's own root,
    // which is called Big here.
    EXPECT_EQ(big->Child("Shade")->Get<Lamp>()->target.Get(), big);
}

TEST(SceneReader, RefusesWhatWouldNotEnd) {
    Stage stage;
    stage.AddResource("Loop/A.xml", R"(<object><object use="Loop/B"/></object>)");
    stage.AddResource("Loop/B.xml", R"(<object><object use="Loop/A"/></object>)");
    stage.AddResource("Loop/Self.xml", R"(<object name="Item"><Lamp target="template:Loop/Self"/></object>)");
    // The circle is cut where it closes, with a message, and the outer object is still made.
    EXPECT_TRUE(stage.Load(R"(<object use="Loop/A"/>)"));
    EXPECT_TRUE(stage.Logged("Loop/B.xml:1: the template \"Loop/A\" uses itself in the end")) << stage.Log();
    EXPECT_TRUE(stage.Load<Lamp>(R"(<object use="Loop/Self"/>)")->target) << "a reference is no use";

    stage.AddResource("Many/0.xml", "<object/>");
    // Each file uses the one before it ten times: Many/1 stands for 11 objects, Many/2 for 111,
    // and Many/8 would be 111,111,111. The limit is passed by Many/5 already, with 111,111.
    for (int i = 1; i < 9; ++i) {
        std::string text = "<object>";
        for (int copy = 0; copy < 10; ++copy) text += Concat("<object use=\"Many/", i - 1, "\"/>");
        stage.AddResource(Concat("Many/", i, ".xml"), text + "</object>");
    }
    EXPECT_TRUE(stage.Load(R"(<object use="Many/8"/>)"));
    EXPECT_TRUE(stage.Logged("more than 100000 objects"));
    // Ends only because Logged takes away the message it finds.
    while (stage.Logged("more than 100000 objects")) {}

    // Each half is 150 deep and allowed alone; together they pass 200, so the template is refused
    // before it is copied.
    std::string start, end;
    for (int i = 0; i < 150; ++i) start += "<object>", end += "</object>";
    stage.AddResource("Deep/1.xml", start + end);
    EXPECT_TRUE(stage.Load(start + R"(<object use="Deep/1"/>)" + end));
    EXPECT_TRUE(stage.Logged("more than 200 deep"));
}

TEST(SceneReader, SaysWhatIsWrongWithBrokenText) {
    Stage stage;
    // Each message is only a part of what has to appear in the log. The blanks come to 70 *
    // 1,048,576 bytes, which the message counts as 70 MB.
    const struct { std::string text; const char* message; } cases[] = {
        {"", "no element"},
        {"<object>\n<Lamp>", "stage:2: this is no complete XML"},
        {"<object/>\n<object/>", "stage:2: a second outermost element"},
        {"<lamp/>", "found <lamp>; expected <scene>"},
        {std::string(size_t(70) << 20, ' '), "the file has 70 MB"},
        {R"(<object use="../../etc/passwd"/>)", "there is no template"},
    };
    for (const auto& [text, message] : cases) {
        stage.Load(text);
        EXPECT_TRUE(stage.Logged(message)) << message << "\n" << stage.Log();
    }
}
