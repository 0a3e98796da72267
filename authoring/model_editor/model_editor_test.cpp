/*
 * Tests the model editor page as an author uses it: the real scene is loaded on a stage, and
 * buttons, sliders, files and keys drive it. The fixture opens the page, waits for it and adds
 * files through the picker, so tests deal with results such as setup.txt, logged lines and the
 * words shown. Model files are made in memory or written as short text into the stage's Downloads
 * folder. Several tests save and then open the model again, because what comes back from disk is
 * what counts.
 */
#include "authoring/model_editor/model_editor.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "authoring/library/editor_selection.h"
#include "authoring/library/metadata_editor.h"
#include "authoring/model_editor/model_inspector.h"
#include "authoring/model_editor/model_list.h"
#include "catalogue/packages/catalogue_stage.h"
#include "engine/assets/made_model.h"
#include "engine/content/zip.h"
#include "engine/core/world.h"
#include "engine/platform/picture.h"
#include "engine/render/orbit_rig.h"
#include "engine/ui/file_picker.h"
#include "foundation/screens/dialogs.h"

using Inspector = ModelFBXPropertiesGUIHandler;

// A triangle of this size, with a clip "Swing" that turns it; or nothing but its place.
static std::string TriangleFile(float size, bool hasShape = true) {
    // Builds a glTF file by hand: one node, an optional mesh and one animation, tied together by
    // their indices in the arrays.
    MadeModel model;
    const int positions = model.Add({{0, 0, 0}, {size, 0, 0}, {0, size, 0}});
    // The clip lasts two seconds, which tests that wait for its end rely on.
    const int times = model.Add<float>({0, 2}, "SCALAR", 5126, 2);
    // Two quaternions in the order x, y, z, w: no turn, then a quarter turn around z, as 0.7071 is
    // the sine and cosine of 45 degrees.
    const int turns = model.Add<float>({0, 0, 0, 1, 0, 0, 0.70710678f, 0.70710678f}, "VEC4", 5126, 2);
    Json node = Json::Object({{"name", "Flag"}});
    if (hasShape) {
        const Json primitive = Json::Object({{"attributes", Json::Object({{"POSITION", positions}})}});
        model.json.Set("meshes", Json::Array({Json::Object({{"primitives", Json::Array({primitive})}})}));
        // Without this the file is still valid and has a node and a clip, but nothing to draw.
        node.Set("mesh", 0);
    }
    model.json.Set("nodes", Json::Array({node}));
    model.json.Set("scenes", Json::Array({Json::Object({{"nodes", Json::Array({0})}})}));
    const Json channel = Json::Object({{"sampler", 0}, {"target", Json::Object({{"node", 0}, {"path", "rotation"}})}});
    const Json sampler = Json::Object({{"input", times}, {"output", turns}});
    const Json swing = Json::Object({{"name", "Swing"}, {"channels", Json::Array({channel})}, {"samplers", Json::Array({sampler})}});
    model.json.Set("animations", Json::Array({swing}));
    return model.File();
}

class ModelEditor : public testing::Test, protected CatalogueStage {
protected:
    ModelEditor() {
        Open();
        stage.Load(R"(<object><QelTranslator preloadTranslationFiles="Terms/core"/></object>)");
        // OpenEditor loads another scene, which would take the scene manager away if it weren't
        // kept.
        stage.Load(R"(<object><QelSceneManager/></object>)")->KeepAcrossScenes();
        EXPECT_TRUE(Sync());
    }

    void OpenEditor(const std::string& id) {
        // Hands over the id as the page expects it. An empty one asks for a new model.
        EditorSelection::model = id;
        const auto load = LoadScene("ModelEditor");
        // Being loaded isn't enough: the page reads its model files afterwards, and changes made
        // while it is initializing aren't counted.
        EXPECT_TRUE(stage.RunUntil([&] { return load->IsDone() && IsOpen(); }));
        stage.Frame(3);
    }
    static bool IsOpen() { return ModelEditorManager::instance && !ModelEditorManager::instance->myFBXHandler->initializing; }
    void OpenNew() {
        OpenEditor("");
        // A new model opens with the metadata editor in front. Cancelling it leaves the model
        // without a description, so these tests also cover SaveAsset writing one.
        FindComponent<CreatorMetadataGUIHandler>()->CancelEdit();
        stage.Frame();
    }
    ModelEditorManager& Page() { return *ModelEditorManager::instance; }
    ModelEditorFBXHandler& List() { return *Page().myFBXHandler; }
    Inspector& Panel() { return *FindComponent<Inspector>(); }

    std::string Write(const std::string& name, std::string_view bytes) {
        const std::string path = Concat(stage.Folder(), "/Downloads/", name);
        WriteBytes(path, AsBytes(bytes));
        return path;
    }
    // As with the button, until it is there or refused. The answer is what the author is told then.
    std::string Add(const std::string& path) {
        List().AddFBXToModel();
        stage.Frame();
        FilePicker::Shown()->Choose(path);
        stage.Frame(2);
        // Adding takes many frames. The feedback disappears both on success and on refusal, so
        // this wait ends either way.
        EXPECT_TRUE(stage.RunUntil([&] { return !List().loadingFeedback->IsActive(); }));
        stage.Frame(2);
        auto* message = FindComponent<QelUIMessageHandler>();
        const std::string text = message ? message->message->Text() : "";
        // Removed at once, or the next call would find this message and return its text again.
        if (message) message->object->DestroyNow();
        return text;
    }
    std::string SetupFile(const std::string& model, const std::string& file) {
        // A missing file reads as empty text, so comparing with "" tests whether anything was
        // saved.
        return ReadText(Concat(ModelEditorManager::GetModelFBXsFolderPath(model), "/", file, "/setup.txt")).value_or("");
    }
};

TEST_F(ModelEditor, NothingHasMovedWhenAModelIsOpenedAgain) {
    OpenNew();
    EXPECT_EQ(Page().GetCurrentModelID(), "model_1");
    EXPECT_FALSE(Page().HasUnsavedChanges());
    EXPECT_EQ(Add(Write("My Flag.glb", TriangleFile(1))), "");
    EXPECT_TRUE(Page().HasUnsavedChanges());

    // Files are kept under a tidied name: "My Flag.glb" becomes "my-flag".
    ModelFBXSetup& flag = *List().loadedFBXs.at("my-flag");
    Panel().rotationEditToggle->SetOn(true);
    // Three different angles and an uneven scale, so that mixed up axes or a wrong order of turns
    // would show in the matrix compared below.
    flag.transform->SetEuler({10, -30, 350});
    flag.transform->SetPosition({0.1f, 2, -3});
    flag.transform->SetLocalScale({2, 2, 0.5f});
    Panel().rotationEditToggle->SetOn(false);
    Panel().AddNewViewpoint();
    Panel().AddNewViewpoint();
    EXPECT_EQ(flag.viewSetupList[1]->viewName, "NewView2") << "lessons choose by name";
    Panel().viewpointNameInput->SetText("Tip");
    Panel().initAngleSliderX->SetValue(120);
    auto& turn = flag.viewSetupList[1]->viewHandler->GetGO()->Get<OrbitRig>()->horizontal;
    turn.value = 40;  // the author looks around
    Panel().angleXLimitSlider->SetValue(60);
    // The range lies around the initial angle, 120 - 60 / 2 = 90. Around the 40 the author happens
    // to look from, it would begin at 10.
    EXPECT_EQ(turn.min, 90);
    Panel().idealDistSlider->SetValue(4);
    Panel().ShowAnimationPlayer("Swing");
    Panel().wrapAnimToggle->SetOn(false);
    Panel().defaultAnimToggle->SetOn(true);
    // The colon and the bar also separate names and values in setup.txt, so this name shows
    // whether they survive being saved.
    Panel().animationTogglePrefab->Parent()->Child("Swing")->GetBelow<InputField>()->SetText("Wave: a | b");
    stage.Run(0.5f);
    flag.viewSetupList[1]->viewHandler->GetGO()->SetActive(true);
    flag.viewSetupList[1]->viewHandler->ResetViewToDefault();
    // Noted before saving, as the places to compare with once the model has been read back.
    const Vec3 camera = flag.viewSetupList[1]->viewHandler->GetGO()->Get<OrbitRig>()->RestingPosition();
    const Mat4 place = flag.transform->Matrix();
    Page().saveButton->Click();
    EXPECT_FALSE(Page().HasUnsavedChanges());
    const std::string saved = SetupFile("model_1", "my-flag");

    OpenEditor("model_1");
    EXPECT_FALSE(Page().HasUnsavedChanges());
    ModelFBXSetup& again = *List().loadedFBXs.at("my-flag");
    for (int i = 0; i < 4; ++i) EXPECT_LT(Distance(Vec3(again.transform->Matrix()[i]), Vec3(place[i])), 1e-5f);
    // Opening and writing again must give the same text, or a model would drift a little with each
    // visit.
    EXPECT_EQ(again.GetTextRepresentation(), saved);
    ASSERT_EQ(again.viewSetupList.size(), 2u);
    EXPECT_EQ(again.viewSetupList[1]->viewName, "Tip");
    EXPECT_FALSE(again.viewSetupList[1]->viewHandler->GetGO()->IsActive());
    EXPECT_EQ(again.animations.at(0).exportName, "Wave: a | b");

    // Looking at everything isn't a change, and the view is the one that was left.
    FindComponent<ModelFBXGUIHandler>()->Select();
    // Selecting a view fills the panel's sliders, and that must not be taken for the author moving
    // them.
    for (const auto& view : again.viewSetupList) Panel().viewTogglesByViewSetup.at(view.get())->SetOn(true);
    stage.Frame(2);
    EXPECT_LT(Distance(again.viewSetupList[1]->viewHandler->GetGO()->Get<OrbitRig>()->RestingPosition(), camera), 1e-4f);
    EXPECT_EQ(again.viewSetupList[1]->viewHandler->GetGO()->Get<OrbitRig>()->horizontal.min, 90);
    EXPECT_FALSE(Page().editorCamViewGO->IsActive());
    Panel().ShowAnimationPlayer("Swing");
    EXPECT_FALSE(Panel().wrapAnimToggle->IsOn());
    // Longer than the clip's two seconds, so a clip that doesn't wrap has ended and the play
    // button is back.
    stage.Run(2.5f);
    EXPECT_TRUE(Panel().animationPanelPlayBtn->object->IsActive()) << "it plays once";
    // Showing the handles without dragging them must not count as a change either.
    for (const auto& toggle : {Panel().positionEditToggle, Panel().rotationEditToggle, Panel().scaleEditToggle}) {
        toggle->SetOn(true);
        stage.Frame(2);
    }
    FindComponent<ModelFBXGUIHandler>()->UnSelect();
    EXPECT_FALSE(Page().HasUnsavedChanges());
    EXPECT_TRUE(Page().editorCamViewGO->IsActive());
}

TEST_F(ModelEditor, HandlesMoveTheModelAndNotTheCamera) {
    // A known screen size, since the drag below is given in points on the screen.
    stage.SetScreen({1920, 1080});
    OpenNew();
    // Its height of 190 matters below: the middle is at 95.
    Add(Write("flag.glb", TriangleFile(190)));
    stage.Run(1);
    Panel().positionEditToggle->SetOn(true);
    stage.Frame(2);
    const ModelFBXSetup& flag = *List().loadedFBXs.at("flag");
    const Camera& camera = *Camera::Main();
    const Vec3 before = camera.transform->Position();
    const float size = Distance(before, Vec3(0)) * 0.06f;  // within the handle that points up
    const auto onScreen = [&](float height) { return Vec2(camera.WorldToScreen({0, height, 0})); };
    // Drags along the upward handle by two sizes, so the model must rise by more than one and
    // hardly move sideways.
    stage.Drag(onScreen(size), onScreen(size * 3));
    stage.Frame(2);
    EXPECT_GT(flag.position.y, size);
    EXPECT_LT(std::abs(flag.position.x), size * 0.01f);
    // The same drag could also have turned the camera. Exact equality shows that the handle kept
    // it to itself.
    EXPECT_EQ(camera.transform->Position(), before);

    Panel().AddNewViewpoint();
    stage.Run(1);
    Panel().focusPointEditToggle->SetOn(true);
    flag.viewSetupList[0]->GetFocusPointGO()->transform->Move({0, 7, 0});
    Page().selectEditorCameraBtn->Click();
    // Read after the button has left the view, so the moved point has to outlast it. It starts at
    // the middle of the triangle, 190 / 2 = 95, and goes up by 7 from there, counted within the
    // model and not from where the drag took it.
    EXPECT_NEAR(flag.viewSetupList[0]->focusPoint.y, 95 + 7, 0.01f);
    EXPECT_FALSE(flag.viewSetupList[0]->viewHandler->GetGO()->IsActive());
    EXPECT_TRUE(Page().editorCamViewGO->IsActive());
}

TEST_F(ModelEditor, FilesThatCantBeUsedAreRefusedInWords) {
    OpenNew();
    const std::string folder = stage.Folder() + "/Parts";
    WriteText(folder + "/a.glb", "none");
    WriteText(folder + "/b.obj", "none");
    WriteZip(folder, stage.Folder() + "/Downloads/two.zip");
    std::string trap = AsText(*ReadBytes(stage.Folder() + "/Downloads/two.zip"));
    // The new name is as long as the old one, five characters, so the sizes and offsets in the
    // archive still fit. The loop is needed because a zip holds each name twice, beside the data
    // and in its directory.
    for (size_t at; (at = trap.find("b.obj")) != trap.npos;) trap.replace(at, 5, "../bo");
    DeleteFile(folder + "/a.glb");
    DeleteFile(folder + "/b.obj");
    // With both models deleted, the second archive holds only this text.
    WriteText(folder + "/readme.txt", "none");
    WriteZip(folder, stage.Folder() + "/Downloads/none.zip");

    const std::string downloads = stage.Folder() + "/Downloads/", huge = Write("huge.fbx", "");
    // Twice the limit for imports. The size is judged before the content, so the file needs none.
    std::filesystem::resize_file(huge, 200 << 20);
    // Each path comes with a part of the message it must lead to, so a refusal for another reason
    // fails as well.
    const std::vector<std::pair<std::string, std::string>> cases{
        {huge, "This model is too large"},
        {Write("empty.glb", TriangleFile(1, false)), "it holds no shapes"},
        {Write("broken.fbx", "a cat sat on the keyboard"), "This file is damaged"},
        {Write("song.mp3", "la"), "Models can be"},
        {Write("trap.zip", trap), "outside their folder"},
        {downloads + "two.zip", "several models"},
        {downloads + "none.zip", "holds no model"},
    };
    for (const auto& [path, words] : cases) {
        const std::string told = Add(path);
        EXPECT_NE(told.find(words), told.npos) << path << ": " << told;
        EXPECT_TRUE(stage.Logged("is refused"));
    }
    // After all refusals the page has to be as it was: no entry, no unsaved change, and a button
    // that can be used again.
    EXPECT_TRUE(List().loadedFBXs.empty());
    EXPECT_FALSE(Page().HasUnsavedChanges());
    EXPECT_EQ(List().fileName->Text(), "0 FBX files");
    EXPECT_TRUE(List().addFBXFileBtn->Interactable());
}

TEST_F(ModelEditor, AModelTakesTheFilesBesideItAlongAndStaysOutUntilItIsSaved) {
    OpenNew();
    Write("paint.mtl", "newmtl Red\nKd 1 0 0\n");
    const std::string path = Write("Sail.obj", "mtllib paint.mtl\nv 0 0 0\nv 100 0 0\nv 0 100 0\nusemtl Red\nf 1 2 3\n");
    EXPECT_EQ(Add(path), "");
    // Adding the same file again is allowed. The second copy gets a folder of its own, sail-2.
    EXPECT_EQ(Add(path), "");
    const std::string files = ModelEditorManager::GetModelFBXsFolderPath("model_1");
    EXPECT_FALSE(FolderExists(files)) << "the author may still leave without saving";
    EXPECT_GT(Distance(Camera::Main()->transform->Position(), Vec3(0)), 100) << "all of it is seen";

    EXPECT_TRUE(Page().SaveAsset());
    EXPECT_EQ(ListFolders(files), (std::vector<std::string>{"sail", "sail-2"}));
    // With the sources gone, shape and colour can only come from what was saved with the model.
    DeleteFolder(stage.Folder() + "/Downloads");
    // A folder with a model but no setup is logged and passed over, and the two complete ones
    // still open.
    WriteText(files + "/half/model.fbx", "no setup");
    OpenEditor("model_1");
    EXPECT_TRUE(stage.Logged("Could not find necessary files for half"));
    ASSERT_EQ(List().loadedFBXs.size(), 2u);
    const auto* renderer = List().loadedFBXs.at("sail-2")->object->GetBelow<Renderer>();
    // The red is given only in paint.mtl, so it proves that the material file was packed with the
    // second copy.
    EXPECT_EQ(renderer->SharedMaterial()->GetColor(), Color(1, 0, 0, 1));
}

TEST_F(ModelEditor, AuthorsHearOfPicturesThatAModelLacks) {
    OpenNew();
    // An absolute path from somebody's own computer. The message has to name the picture by its
    // file name.
    Write("cloth.mtl", "newmtl Cloth\nmap_Kd C:\\art\\cloth.png\n");
    const std::string model = "mtllib cloth.mtl\nv 0 0 0\nv 1 0 0\nv 0 1 0\nvt 0 0\nusemtl Cloth\nf 1/1 2/1 3/1\n";
    EXPECT_NE(Add(Write("sail.obj", model)).find("cloth.png"), std::string::npos);
    EXPECT_TRUE(stage.Logged("is missing"));
    // A missing picture is only told: the model is added all the same.
    EXPECT_TRUE(List().loadedFBXs.contains("sail"));

    const std::string folder = stage.Folder() + "/Boat";  // as many offer them for download
    WriteText(folder + "/source/sail.obj", model);
    WriteText(folder + "/source/cloth.mtl", "newmtl Cloth\nmap_Kd C:\\art\\cloth.png\n");
    // The picture lies in a folder beside that of the model and not where the material says. It
    // must still be found, so no message is expected.
    WriteBytes(folder + "/textures/cloth.png", EncodePng(Picture(1, 1)));
    WriteZip(folder, stage.Folder() + "/Downloads/boat.zip");
    EXPECT_EQ(Add(stage.Folder() + "/Downloads/boat.zip"), "");
}

TEST_F(ModelEditor, ASetupThatDoesntFitKeepsWhatDoes) {
    OpenNew();
    Add(Write("flag.glb", TriangleFile(1)));
    ModelFBXSetup& flag = *List().loadedFBXs.at("flag");
    // Mixes good and bad lines. A position with one unreadable part is dropped whole, while the
    // decimal commas in scale are read as 0.5. Clip 7 doesn't exist, and TRUE in capitals counts
    // as true.
    flag.InitializeWithFileContent("flag", "position:1,5|2|x\r\nscale:0,5|2|1\r\neulerRotation:1|2\r\nanim7_exportName:Gone\r\n"
                                           "view0_scale:2\r\nanim0_wrapAnim:TRUE\r\nanim0_isExportable:no\r\n"
                                           "view0_viewName:Front: left\r\nview0_scale:0.05\r\nview0_idealDist:far\r\nview0_maxZoom:3\r\n");
    EXPECT_TRUE(stage.Logged("can't be"));
    EXPECT_EQ(flag.position, Vec3(0));
    EXPECT_EQ(flag.transform->LocalScale(), Vec3(0.5f, 2, 1));
    EXPECT_TRUE(flag.animations[0].wrapAnim);
    EXPECT_FALSE(flag.animations[0].isExportable);
    ASSERT_EQ(flag.viewSetupList.size(), 1u);
    // Only the first colon of a line separates; the name keeps the second.
    EXPECT_EQ(flag.viewSetupList[0]->viewName, "Front: left");
    // The later of the two scale lines holds, and its 0.05 is raised to 0.1.
    EXPECT_EQ(flag.viewSetupList[0]->scale, 0.1f);
    // "far" is no number, and the distance ends up at 3, the maxZoom of the same view.
    EXPECT_EQ(flag.viewSetupList[0]->idealDist, 3);
    EXPECT_EQ(flag.viewSetupList[0]->maxZoom, 3);
}

TEST_F(ModelEditor, TheRangeOfTheSlidersCarriesTheirValuesAlong) {
    OpenNew();
    Add(Write("flag.glb", TriangleFile(1)));
    Panel().AddNewViewpoint();
    EXPECT_EQ(Panel().idealDistSlider->Max(), 5);
    EXPECT_EQ(Panel().verticalSpreadSlider->Max(), 2);
    Panel().idealDistSlider->SetValue(3);
    Panel().ViewpointScaleChanged("2");
    EXPECT_EQ(Panel().idealDistSlider->Max(), 10);
    // At scale 2 the range doubles from 5 to 10 and the value goes along from 3 to 6, so the
    // slider's handle stays at the same share.
    EXPECT_NEAR(List().loadedFBXs.at("flag")->viewSetupList[0]->idealDist, 6, 1e-5f);
    Panel().ViewpointScaleChanged("wide");
    EXPECT_TRUE(stage.Logged("Could not parse wide as a float"));
    // Text that isn't a number is logged and the field shows 1.
    EXPECT_EQ(Panel().viewpointScaleInput->Text(), "1");
}

TEST_F(ModelEditor, ANewModelFindsAFreeNameAndIsListedOnceItIsSaved) {
    // Three names are taken in three ways: model_1 in the catalogue, model_2 by its folder, and
    // model_3 by the folder of its other spelling.
    Publish("model_1", 1, "packageName:model_1\ntype:Model\nversion:1\n");
    EXPECT_TRUE(Sync());
    MakeFolder(stage.Folder() + "/CustomModels/model_2");
    MakeFolder(stage.Folder() + "/CustomModels/model-3");
    // No model has this id, so the page falls back to a new one and must still empty the
    // selection.
    OpenEditor("gone");
    EXPECT_TRUE(EditorSelection::model.empty());
    auto* editor = FindComponent<CreatorMetadataGUIHandler>();
    ASSERT_TRUE(editor);
    EXPECT_FALSE(editor->deleteExperience->object->IsActive());
    EXPECT_EQ(Page().GetCurrentModelID(), "model_4") << "the metadata editor would turn model_3 into model-3";
    // The id is tidied on saving, so the page has to follow to "sail-boat" and store its files
    // there.
    editor->idInput->SetText("Sail Boat");
    editor->SaveEdit();
    stage.Frame();
    EXPECT_EQ(Page().idLabel->Text(), "sail-boat");
    Add(Write("flag.glb", TriangleFile(1)));

    Page().mainMenuButton->Click();
    stage.Frame();
    // Escape answers neither yes nor no: the author stays and the changes remain unsaved.
    stage.PressKey(Key::Escape);
    EXPECT_FALSE(FindComponent<QelUIMessageHandler>()) << "only the question is gone";
    EXPECT_TRUE(Page().HasUnsavedChanges());
    Page().mainMenuButton->Click();
    stage.Frame();
    // Enter means yes, so the model is saved before the menu opens. The setup file checked below
    // exists only if that came first.
    stage.PressKey(Key::Enter);
    EXPECT_TRUE(stage.RunUntil([&] { return CreatorManager::instance != nullptr; })) << stage.Log();
    EXPECT_NE(SetupFile("sail-boat", "flag"), "");

    CreatorManager::EditExperience(CreatorManager::instance->descriptionByID.at("sail-boat").get());
    // Waits until the library is gone as well, so that the page looked at is the one just opened.
    EXPECT_TRUE(stage.RunUntil([&] { return !CreatorManager::instance && IsOpen(); }));
    EXPECT_EQ(Page().idLabel->Text(), "sail-boat");
    EXPECT_TRUE(List().loadedFBXs.contains("flag"));
}
