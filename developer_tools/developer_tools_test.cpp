/*
 * Runs the developers' tools on small made-up scenes: the list of views, the injected packages,
 * the step text converter and the bundle tester. The last test joins two of them, as the converter
 * reads the context that the bundle tester has left. Expected texts are written out in full, so a
 * change of the lesson format has to be made here too.
 */
#include <gtest/gtest.h>

#include "authoring/library/creator_manager.h"
#include "catalogue/packages/catalogue_stage.h"
#include "developer_tools/bundle_tester.h"
#include "developer_tools/step_text_converter.h"
#include "developer_tools/test_packages.h"
#include "developer_tools/view_tester.h"
#include "engine/core/world.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/objects/basic_object.h"

// Globe has two views, Stone none and Moon one, which covers objects with several rows and one
// that must not be listed.
TEST(DeveloperTools, EachViewOfASceneCanBeTried) {
    Stage stage;
    const auto thing = [](const char* name, const char* views) {
        return Concat("<object name='", name, "'><QelMC3DObjectBasic/><QelCameraViewSetup/>", views, "</object>");
    };
    const std::string view = "<object name='%' active='false'><OrbitRig/><FreelookCameraZoomPanAndInputMap/></object>";
    stage.Load("<scene>" + thing("Globe", (ReplaceAll(view, "%", "Whole") + ReplaceAll(view, "%", "Core")).c_str()) + thing("Stone", "") +
               thing("Moon", ReplaceAll(view, "%", "Far").c_str()) +
               R"(<object name="List" rect="fill"><Canvas/><ToggleGroup/>
                    <AssetImporterSetupTester goDividerGUIPrefab="Name" toggleViewpointGUIPrefab="View"/>
                    <object name="Name" active="false"><Label/></object><object name="View" active="false"><Toggle group=".."/></object></object></scene>)");
    stage.Frame(2);
    std::string rows;
    // Rows that are hidden are left out, and with them the two prefabs, which are children of the
    // list as well.
    for (const SceneObject* row : FindObject("List")->Children()) rows += row->IsActive() ? row->Name() + " " : "";
    // Stone has no views and so gets no divider either.
    EXPECT_EQ(rows, "Globe Whole Core Moon Far ");
    const auto isSeen = [](const char* object, const char* name) { return FindObject(object)->Child(name)->IsActive(); };
    EXPECT_TRUE(isSeen("Globe", "Whole"));
    // The choice moves to another object, so Globe must give up its view although nobody touched
    // its toggles directly.
    FindObject("List")->Child("Far")->Get<Toggle>()->SetOn(true);
    EXPECT_TRUE(isSeen("Moon", "Far"));
    EXPECT_FALSE(isSeen("Globe", "Whole"));
}

TEST(DeveloperTools, MadeUpPackagesJoinTheCatalogueOnce) {
    CatalogueStage catalogue;
    Stage& stage = catalogue.stage;
    stage.AddResource("Trial.txt", "packageName:trial\nprefabName:Trial\ntype:Experience\nversion:3\n");
    stage.AddResource("TrialTerms.xml", "<terms><term id='title'><language type='en'>A trial</language></term></terms>");
    catalogue.Open();
    // The flag is static and outlives a scene, so an earlier use in the same run would keep the
    // package from being added.
    FakeObjectsInjectorForTesting::addedAlready = false;
    // The second round finds the flag set: it still logs the warning but leaves the catalogue as
    // it is.
    for (int i = 0; i < 2; ++i) {
        stage.Load("<object><FakeObjectsInjectorForTesting objsDescriptions='Trial' objsTerms='TrialTerms'/></object>");
        stage.Frame(2);
        EXPECT_TRUE(stage.Logged("Using legacy 'fake' objects for testing"));
    }
    EXPECT_EQ(catalogue.Package("trial").GetTerm("title"), "A trial");
    EXPECT_TRUE(catalogue.Package("trial").HasLatestTerms());
}

TEST(DeveloperTools, StepTextsBecomeALesson) {
    Stage stage;
    const auto* converter = stage.Load<ZZZStepContentReaderOfLegacy>("<object><ZZZStepContentReaderOfLegacy legacyPackageObjInclude='model'/></object>");
    // What follows the text of a step, up to its id. The first line break ends the last text line,
    // or leaves an empty line where the text has already ended with one, as after a title.
    const std::string end = "\n[3DObject | src = model | id = model | remote = True | ownCamera = True | legacy = True | shared = True]\n[Config | type = stepID]\n";
    // Both "lost" lines near the start and after the bare "#" belong to no step, and the one under
    // the second "#3" is dropped because that id is taken. Step 3 has its title first; step 4 has
    // it after a text, which must be written out before it.
    EXPECT_EQ(converter->ConvertLegacyTextToNewPatters("lost\r\n#3 \r\n[Title]Magma\r\n  It is hot.\r\nIt rises.\r\n#\nlost\n#4\nFirst\n[Title]Then\n#3\nlost\n"),
              "[Lesson]\n\n[Step | id = 3]\n[Config | type = step-title]\nMagma\n[Text]\nIt is hot.\nIt rises." + end + "3\n[End]\n\n" +
                  "[Step | id = 4]\n[Text]\nFirst\n[Config | type = step-title]\nThen\n" + end + "4\n[End]\n\n\n[End]\n");
    // An image line is logged and leaves nothing in the lesson, so the step has no text block at
    // all.
    EXPECT_EQ(converter->ConvertLegacyTextToNewPatters("#1\n[Image]x\n"), "[Lesson]\n\n[Step | id = 1]\n" + end + "1\n[End]\n\n\n[End]\n");
    EXPECT_TRUE(stage.Logged("still not interpreting [image] lines"));
}

TEST(DeveloperTools, ABundledSceneOpensWithItsContextWhoseTextsCanBeConverted) {
    CatalogueStage catalogue;
    Stage& stage = catalogue.stage;
    const std::string bundles = stage.Folder() + "/server/bundles/";
    WriteText(bundles + "Texts/1/bundle.xml", "");
    WriteText(bundles + "Texts/1/content/Old_PT.txt", "#1\nOi\n");
    WriteText(bundles + "Old/1/any/Old'xml", "");
    WriteText(bundles + "Old/1/content/scenes/Old.xml", "<scene/>");
    catalogue.Open();
    const std::string address = catalogue.server->Address() + "/bundles/";
    stage.Load(Concat("<object><ZZZTesterOfLegacyClasses pathToAssetBundleContext='", address, "Texts/1/any/Texts' pathToAssetBundle='", address,
                      "Old/1/any/Old'/></object>"));
    stage.Load("<object><ZZZStepContentReaderOfLegacy/></object>");
    // The converter builds asset names from the active scene, so it must not run before Old is
    // open.
    ASSERT_TRUE(stage.RunUntil([] { return ActiveSceneName() == "Old"; }));
    // The converter's object is kept across scenes, which is why it can still be found after the
    // change.
    FindComponent<ZZZStepContentReaderOfLegacy>()->ReadStepContents();
    const auto text = ReadText(CreatorManager::GetMainTextFilePath("sample-lesson", "pt-BR"));
    ASSERT_TRUE(text);
    EXPECT_NE(text->find("[Text]\nOi\n"), std::string::npos);
    // The context has Old_PT but no Old_ES, and a language without a source gets no file.
    EXPECT_FALSE(FileExists(CreatorManager::GetMainTextFilePath("sample-lesson", "es")));
}
