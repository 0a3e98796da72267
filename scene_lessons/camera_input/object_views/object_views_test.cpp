/*
 * Builds small models from text on a stage, drives their views as a lesson would and checks what
 * can be seen: the mesh's colour and shader, which parts are active and what the camera has
 * selected. The material tests start from a red heart made by the fixture and watch how highlight
 * and transparency share one mesh. The camera tests load a rig of their own beside the scene,
 * because tours and view modes act through MCam's instance.
 */
#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "foundation/widgets/color_controls.h"
#include "scene_lessons/basics/drawing_order.h"
#include "scene_lessons/camera_input/object_views/camera_tour.h"
#include "scene_lessons/camera_input/object_views/highlight.h"
#include "scene_lessons/camera_input/object_views/model_animation.h"
#include "scene_lessons/camera_input/object_views/shown_parts.h"
#include "scene_lessons/camera_input/object_views/transparency.h"
#include "scene_lessons/camera_input/object_views/view_mode.h"
#include "scene_lessons/camera_input/rig/camera_rig.h"

static const Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1};

class Model : public testing::Test {
protected:
    // A heart with a red mesh, and the view that the test asks for.
    template <class View>
    View* Heart(const std::string& views) {
        // Loaded inactive, so that the mesh has its red material before the model is switched on.
        // MOMaterialHandler copies the material it first finds as the bottom of its stack, and
        // that copy is what the mesh returns to.
        model = stage.Load("<object name='Heart' active='false'>" + views + "<object name='Heart_Mesh'><MeshRenderer/></object></object>");
        mesh = model->Child("Heart_Mesh");
        mesh->Get<MeshRenderer>()->SetMaterial(std::make_shared<Material>("Diffuse"));
        mesh->Get<MeshRenderer>()->OwnMaterial()->SetColor(kRed);
        model->SetActive(true);
        return model->Get<View>();
    }
    // The shared material is the one the renderer holds at the moment, so reading it makes no new
    // copy that could upset the stack under test.
    const Material& Shown() { return *mesh->Get<MeshRenderer>()->SharedMaterial(); }
    std::string ShownAs() { return FormatColor(Shown().GetColor()) + " " + Shown().GetShader()->name; }

    Stage stage;
    SceneObject *model = nullptr, *mesh = nullptr;
};

// Each change is taken away on its own, whichever came first.
TEST_F(Model, HighlightAndTransparencyComeAndGoInAnyOrder) {
    // Steps are run letter by letter: t asks for transparency and, asked again, ends it; o asks
    // for opaque; h highlights in green or ends that highlight; u ends it outright. In "htu" the
    // highlight goes from under the transparency, which is then redone on the red mesh:
    // "#FF000080".
    struct Case { const char* steps; const char* shown; };
    const Case cases[] = {
        {"", "#FF0000FF Diffuse"},
        {"t", "#FF000080 Custom/UnlitTransparent"},
        {"tt", "#FF0000FF Diffuse"},
        {"h", "#00FF00FF Custom/UnlitDiffuse"},
        {"hh", "#FF0000FF Diffuse"},
        {"th", "#00FF0080 Custom/UnlitTransparent"},
        {"tht", "#00FF00FF Custom/UnlitDiffuse"},  // the highlight is made anew on the opaque mesh
        {"ht", "#00FF0080 Custom/UnlitTransparent"},
        {"htu", "#FF000080 Custom/UnlitTransparent"},
        {"htut", "#FF0000FF Diffuse"},
        {"thtu", "#FF0000FF Diffuse"},
        {"uo", "#FF0000FF Diffuse"},
    };
    for (const Case& each : cases) {
        auto* highlight = Heart<MOHighlightMesh>("<MOHighlightMesh/><MOAlphaControl addAlphablesAutomatically='true'/>");
        auto* transparency = model->Get<MOAlphaControl>();
        for (char step : std::string(each.steps)) {
            if (step == 't') transparency->ShowTransparent();
            if (step == 'o') transparency->ShowOpaque();
            if (step == 'h') highlight->Highlight(kGreen);
            if (step == 'u') highlight->Unhighlight();
        }
        EXPECT_EQ(ShownAs(), each.shown) << each.steps;
        // Each case starts from a new model, so no change is carried over from the case before.
        model->DestroyNow();
    }
}

TEST_F(Model, LeavesItsMeshAsItWasWhenAViewGoes) {
    auto* highlight = Heart<MOHighlightMesh>("<MOHighlightMesh/><MOAlphaControl addAlphablesAutomatically='true'/>");
    model->Get<MOAlphaControl>()->ShowTransparent();
    highlight->Highlight(kGreen);
    // Transparency was added first and lies beneath the highlight. Destroying its view takes its
    // change away, and the green is redone on the opaque red, so its alpha goes from 80 to FF. The
    // highlight then goes as the last change, and the red comes back.
    model->Get<MOAlphaControl>()->DestroyNow();
    EXPECT_EQ(ShownAs(), "#00FF00FF Custom/UnlitDiffuse");
    highlight->DestroyNow();
    EXPECT_EQ(ShownAs(), "#FF0000FF Diffuse");
}

TEST_F(Model, TransparencyMovesInTheDrawingOrderEachTime) {
    auto* transparency = Heart<MOAlphaControl>("<MOAlphaControl addAlphablesAutomatically='true' renderQueuePushback='-10'/>");
    const int first = Material("Custom/UnlitTransparent").Order();
    for (int i = 0; i < 3; ++i) transparency->ShowTransparent(), transparency->ShowOpaque();
    transparency->ShowTransparent();
    // Three rounds and the last call make four times transparent, each moving the order by -10: 4
    // x -10 = -40.
    EXPECT_EQ(Shown().Order(), first - 40);
}

TEST_F(Model, UnderstandsColoursAsTexts) {
    struct Case { const char* text; const char* color; };
    // Six digits take the opacity 1 of the default blue, eight bring their own. "0f0" is too short
    // to be parsed, while "wonder" has six letters and fails in the parsing; both leave the
    // default blue.
    for (const Case& each : {Case{"#00FF00", "#00FF00FF"}, {"00ff00", "#00FF00FF"}, {"00ff0080", "#00FF0080"}, {"0f0", "#0000FFFF"}, {"wonder", "#0000FFFF"}}) {
        auto* highlight = Heart<MOHighlight>("<MOHighlight/><object name='Highlight'><MeshRenderer/></object>");
        highlight->HighlightWithHex(each.text);
        EXPECT_EQ(FormatColor(highlight->highlightColor), each.color) << each.text;
        // Holds for the unreadable texts too, since they highlight in the last colour.
        EXPECT_TRUE(model->Child("Highlight")->IsActive());
        model->DestroyNow();
    }
    EXPECT_TRUE(stage.Logged("wonder"));
}

TEST_F(Model, TheLearnerPicksTheColour) {
    auto* highlight = Heart<MOHighlightMesh>("<MOHighlightMesh/>");
    highlight->ShowColorPicker();
    stage.Frame();
    auto* picker = FindComponent<UIColorPicker>();
    ASSERT_TRUE(picker);
    picker->ColorButtonPicked(kGreen);
    EXPECT_EQ(ShownAs(), "#00FF00FF Custom/UnlitDiffuse");
    // Switching the model off reaches OnDisable, which hides the picker although it lives under
    // another parent.
    model->SetActive(false);  // nobody would hear its buttons
    EXPECT_FALSE(picker->object->IsActive());
}

TEST_F(Model, SortsItsPartsByTheirNames) {
    const std::string parts = "<object name='Heart_cutted' active='false'/><object name='Heart_whole'/><object name='Cutted whole'/><object name='Vein'/>";
    auto* cut = Heart<MOShowCutted>("<MOShowCutted/>" + parts);
    // "Heart_cutted" and "Cutted whole" are the cut parts. A name with both words counts as cut
    // only, so the whole ones are "Heart_whole" and the mesh; "Vein" is in neither list.
    EXPECT_EQ(cut->cutted.size(), 2u);
    EXPECT_EQ(cut->whole.size(), 2u);
    cut->ToggleShowingCutted();
    EXPECT_TRUE(model->Child("Heart_cutted")->IsActive());
    EXPECT_FALSE(mesh->IsActive());
    cut->ToggleShowingCutted();
    EXPECT_FALSE(model->Child("Heart_cutted")->IsActive());
    EXPECT_TRUE(mesh->IsActive());

    // Without the mesh only "Heart_whole" is left.
    EXPECT_EQ(Heart<MOShowCutted>("<MOShowCutted addMeshAsWhole='false'/>" + parts)->whole.size(), 1u);
    auto* group = Heart<MOToggleActive>("<MOToggleActive getMeshes='false' startsOn='false'/>" + parts);
    EXPECT_EQ(group->togglingObjects.size(), 2u);
    EXPECT_FALSE(model->Child("Cutted whole")->IsActive());
    group->Show();
    EXPECT_TRUE(model->Child("Cutted whole")->IsActive());
}

TEST_F(Model, ViewModesBringTheirPartsAndTurnTheCamera) {
    stage.Load("<object name='Rig' tag='MainCamera'><Camera/><MCam/></object>");
    stage.Load(R"(<scene><object name="Inside" active="false"/><object name="Outside"/><object name="All" active="false"/>
        <object name="Views"><MOViewMode fatherObject="/All">
            <views><item ToSelect="/Outside" otherActives="/Outside"/><item ToSelect="/Inside" otherActives="/Inside"/></views>
        </MOViewMode></object></scene>)");
    auto* modes = FindComponent<MOViewMode>();
    ASSERT_TRUE(modes);
    // "All" was loaded inactive and is found now, while "Outside" is not found once its mode has
    // gone: FindObject serves here as a check for being active.
    EXPECT_TRUE(FindObject("All"));
    // The first mode is shown without any call to ShowMode.
    EXPECT_EQ(MCam::GetInstance()->GetSelectedTargetObject(), FindObject("Outside"));
    modes->ShowMode(1);
    EXPECT_FALSE(FindObject("Outside"));
    EXPECT_EQ(MCam::GetInstance()->GetSelectedTargetObject(), FindObject("Inside"));
    // Two views have the indexes 0 and 1, so 2 is refused with a log entry and mode 1 stays as it
    // was.
    modes->ShowMode(2);
    EXPECT_TRUE(stage.Logged("no view mode 2"));
    EXPECT_TRUE(FindObject("Inside"));
}

TEST_F(Model, ATourLeadsFromPointToPoint) {
    stage.Load("<object name='Rig' tag='MainCamera'><Camera/><MCam/></object>");
    stage.Load("<scene><object name='A'/><object name='B'/><object name='C'/></scene>");
    auto* tour = SceneObject::Create("Tour")->Add<MOCameraMovimentSequence>();
    tour->rails = {{FindObject("A"), 2}, {FindObject("B"), 3}, {FindObject("C"), 5}};
    tour->startingDelay = 1;
    const auto selected = [] {
        const SceneObject* object = MCam::GetInstance()->GetSelectedTargetObject();
        return object ? object->Name() : "";
    };
    tour->PlayCameraTrail();
    std::string way;
    // The first run lasts half a second, so that each look falls between two switches. With a
    // delay of 1 the points are selected at 1, 3 and 6 seconds; looking at 0.5, 1.5 and so on to
    // 6.5 gives nothing, A twice, B three times, then C.
    for (int second = 0; second < 7; ++second) stage.Run(second ? 1 : 0.5f), way += selected() + ".";
    EXPECT_EQ(way, ".A.A.B.B.B.C.");

    tour->StartCameraRail();
    stage.Run(1);
    // One second in, A is selected and B would follow at 2. Four more seconds would have reached
    // B, so A shows that the waiting routines were stopped.
    tour->CancelRails();
    stage.Run(4);
    EXPECT_EQ(selected(), "A");
}
