/*
 * Checks that scene state survives scene changes, snapshots and damaged input. A small component
 * registers its text with the PersistenceManager, and the fixture's Visit leaves one scene and
 * loads the next as the lessons do. Tests write into the component, move between scenes or restore
 * a snapshot, and compare the text with what the scene's XML says. Two further tests cover waiting
 * for objects by id and turning a map into a list and back.
 */
#include "scene_lessons/framework/persistence.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "engine/testing/stage.h"
#include "scene_lessons/framework/object_reference.h"

class KeptText : public Component, public ZorSerial {
public:
    std::string element, text;
    bool keep = true;

    // `element` is read here, so the fields from the scene's XML have to be set before OnCreate
    // runs.
    void OnCreate() override { PersistenceManager::Register(this, element); }
    std::string Serialize() override { return text; }
    void Restore(const std::string& serial) override { text = serial; }
    bool KeepOnSceneChange() override { return keep; }
};
REGISTER_COMPONENT(KeptText, FIELD(element), FIELD(text), FIELD(keep));

class SceneState : public testing::Test {
protected:
    SceneState() {
        // The flag is static and outlives a test; one test below turns it off, so it is set anew
        // here.
        PersistenceManager::saveSceneState = true;
        stage.AddResource("scenes/A.xml", R"(<scene><object name="Kept"><KeptText element="kept" text="new"/></object>
            <object name="Lost"><KeptText element="lost" text="new" keep="false"/></object></scene>)");
        stage.AddResource("scenes/B.xml", R"(<scene><object name="Kept"><KeptText element="kept" text="other"/></object></scene>)");
        stage.AddResource("scenes/Empty.xml", "<scene/>");
    }
    void Visit(const std::string& scene) {
        // UnloadedScene comes before the load, while the objects of the scene that is left can
        // still be asked for their state.
        PersistenceManager::Instance().UnloadedScene();
        const auto load = LoadScene(scene);
        ASSERT_TRUE(stage.RunUntil([&] { return load->IsDone(); }));
    }
    // Looked up afresh on each call, since a visit replaces the objects. The object has to exist.
    static std::string& Text(const char* name) { return FindObject(name)->Get<KeptText>()->text; }
    Stage stage;
};

TEST_F(SceneState, ComesBackWithEachVisit) {
    Visit("A");
    // The second round shows that a newer state replaces the one kept before: "second" comes back,
    // not "first".
    for (const char* text : {"first", "second"}) {
        Text("Kept") = Text("Lost") = text;
        Visit("B");
        // Both scenes use the element "kept", so "other" proves that A's state doesn't leak into
        // B.
        EXPECT_EQ(Text("Kept"), "other");
        Visit("A");
        EXPECT_EQ(Text("Kept"), text);
        // With keep="false" the text falls back to the "new" of the XML.
        EXPECT_EQ(Text("Lost"), "new");
    }
}

TEST_F(SceneState, ASnapshotBringsItsSceneBackOnce) {
    Visit("A");
    Text("Kept") = Text("Lost") = "written";
    const std::string snapshot = PersistenceManager::Serialize("class", "remark");
    EXPECT_EQ(PersistenceManager::GetData(snapshot)->fileObservations, "remark");
    Text("Kept") = Text("Lost") = "later";
    Visit("B");
    PersistenceManager::saveSceneState = false;  // the scene's name must go all the same
    PersistenceManager::Restore(snapshot);
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "A"; }));
    // A snapshot holds "Lost" as well: KeepOnSceneChange matters for a change of scene, not for
    // Serialize.
    EXPECT_EQ(Text("Kept") + Text("Lost"), "writtenwritten");
    Visit("Empty");
    PersistenceManager::Instance();
    // Ten frames give a leftover request for scene A time to show itself; there must be none.
    stage.Frame(10);
    EXPECT_FALSE(IsSceneComing());
}

TEST_F(SceneState, DamagedStatesChangeNothing) {
    Visit("A");
    Text("Kept") = "present";
    for (std::string damaged : {"", "<Persist", "<Other/>", "no xml"}) {
        PersistenceManager::Restore(damaged);
        EXPECT_TRUE(stage.Logged("the saved state can't be read")) << damaged;
    }
    // The rest of the state stays readable, so the refusal can come from the scene's name alone.
    PersistenceManager::Restore(ReplaceAll(PersistenceManager::Serialize(), "<currentScene>A<", "<currentScene>../A<"));
    EXPECT_TRUE(stage.Logged("\"../A\" is refused"));
    EXPECT_FALSE(IsSceneComing());
    EXPECT_EQ(Text("Kept"), "present");
}

TEST_F(SceneState, ObjectsAreFoundByTheirIdsAlsoLater) {
    std::string found;
    const auto listener = [&](const std::string& id, SceneObject* object) { found += id + "=" + object->Name() + " "; };
    // Nobody has the id yet, so the call returns false and the listener stays waiting for the
    // scene below.
    EXPECT_FALSE(PersistenceManager::WaitForReference("heart", {stage.Owner(), listener}));
    stage.Load(R"(<scene><object name="Heart"><PObjectReference IdU="heart"/></object>
                  <object name="Twin"><PObjectReference IdU="heart"/></object></scene>)");
    stage.Frame();
    EXPECT_TRUE(PersistenceManager::WaitForReference("heart", {stage.Owner(), listener}));
    // The first entry comes from the wait, the second from the call that found the object at once.
    // The twin with the same id is not reported.
    EXPECT_EQ(found, "heart=Heart heart=Heart ");

    EXPECT_EQ(PObjectReference::GetIdU(SceneObject::Create("Nameless"))->IdU.size(), 12u);
    EXPECT_TRUE(stage.Logged("IdU not initialized (Nameless)!!!"));
}

TEST(SerialDictionary, KeepsAMapAsAList) {
    const std::map<std::string, int> map{{"a", 1}, {"b", -2}};
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's arguments.
    EXPECT_EQ((SerialDictionary::ToDictionary<std::string, int>(SerialDictionary::ToList(map))), map);
}
