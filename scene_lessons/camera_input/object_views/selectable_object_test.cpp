/*
 * Checks SelectableObject on small scenes that are loaded from markup text: how colours are read,
 * how a highlight reaches the objects below, what the lesson manager hears of a cut, and how its
 * ID and camera settings come about. Tests that need a scene put up their own Stage, so nothing
 * carries over from one to the next. LabManager stands in for the lesson manager and writes down
 * what it is told, which lets a test compare the whole sequence of messages at once.
 */
#include "scene_lessons/camera_input/object_views/selectable_object.h"

#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"
#include "scene_lessons/camera_input/rig/default_target.h"

struct LabManager : UniqueLessonManager {
    std::string heard;
    void CrossSectionHasChanged(SelectableObject* obj, bool showing) override { heard += obj->object->Name() + (showing ? "+" : "-"); }
};
REGISTER_COMPONENT(LabManager);

TEST(SelectableObject, UnderstandsColours) {
    struct Case {
        const char *text, *color;
    };
    // The last two cases both end in yellow: "ff80" has only hex digits but four of them, and
    // "wonder" has six characters that aren't all hex digits.
    for (const Case& each : {Case{"red", "#FF0000FF"}, {"lightBlue", "#8080FFFF"}, {"ff8000", "#FF8000FF"}, {"FF8000", "#FF8000FF"},
                             {"ff80", "#FFEB04FF"}, {"wonder", "#FFEB04FF"}}) {
        EXPECT_EQ(FormatColor(SelectableObject::EvalColor(each.text)), each.color) << each.text;
    }
}

TEST(SelectableObject, HighlightsWhatIsBelowIt) {
    const char* kXml = R"(<object name="Heart"><SelectableObject canHighlight="%"/>
        <object name="Highlight" active="false"><MeshRenderer/></object>
        <object name="Valve"><SelectableObject/><object name="Highlight" active="false"><MeshRenderer/></object></object></object>)";
    for (bool can : {true, false}) {
        Stage stage;
        auto* heart = stage.Load<SelectableObject>(ReplaceAll(kXml, "%", can ? "true" : "false"));
        heart->Highlight(true, "lightBlue");
        for (auto* each : heart->object->GetAllBelow<SelectableObject>()) EXPECT_EQ(each->IsHighlighted(), can);
        // The same lightBlue reads 8080FF in the colour test and 7F7FFF here, so the two ways of
        // writing a colour can't be swapped for one another. With canHighlight off no colour is
        // remembered, and the initial zeros show.
        EXPECT_EQ(heart->GetLastHighlightColor(), can ? "7F7FFF" : "000000");
        heart->Highlight(false, "red");
        EXPECT_FALSE(heart->IsHighlighted());
    }
}

TEST(SelectableObject, TellsTheLessonWhenItIsCutOpen) {
    Stage stage;
    stage.Load("<object name='UniqueLessonManager'><LabManager/></object>");
    auto* heart = stage.Load<SelectableObject>(R"(<object name="Heart"><SelectableObject canShowDetail="true">
        <detailSetup objectsToHide="Skin" objectsToActivate="Inside"/></SelectableObject>
        <object name="Skin"><MeshRenderer/></object><object name="Inside" active="false"/></object>)");
    heart->ShowDetail(true);
    // Asking again for the state it is already in must not reach the manager: the text at the end
    // holds one "+" only.
    heart->ShowDetail(true);
    EXPECT_TRUE(heart->object->Child("Inside")->IsActive());
    EXPECT_FALSE(heart->object->Child("Skin")->Get<Renderer>()->IsEnabled());
    heart->ShowDetail(false);
    EXPECT_FALSE(heart->object->Child("Inside")->IsActive());
    EXPECT_EQ(FindComponent<LabManager>()->heard, "Heart+Heart-");
}

TEST(SelectableObject, KnowsWhereItIs) {
    Stage stage;
    stage.Load("<object name='SceneObjects'><object name='Heart'><object name='Valve' position='1 2 3'><SelectableObject/></object></object></object>");
    auto* valve = FindComponent<SelectableObject>();
    EXPECT_EQ(valve->GetUniqueID(), "Valvep(1.00, 2.00, 3.00)Heart");

    valve->idealObservationDistance = 4;
    valve->ConvertToCamGroup();
    const auto* group = valve->Get<MCTGDefault>();
    EXPECT_EQ(group->maxDist, 1.5f);
    // Valve stands at z = 3 and the ideal distance is 4, so the camera goes to z = 7. The larger
    // ideal distance leaves maxDist at its default of 1.5.
    EXPECT_TRUE(Near(group->cameraPosition->Position(), Vec3(1, 2, 7)));
}
