/*
 * Builds a small tree for each set of fields, switches it on and compares how far the order of
 * every material has moved. Materials that nothing moves stand at 1000 here, so the differences
 * from it are the shifts.
 */
#include "scene_lessons/basics/drawing_order.h"

#include <gtest/gtest.h>

#include "engine/render/mesh_renderer.h"
#include "engine/testing/stage.h"

TEST(DrawingOrder, MovesWhatItGoverns) {
    struct Case {
        const char* fields;
        const char* shifts;  // of both materials of the object, of a child, of a child that decides itself, of what is below that
    };
    // In the third row the child with its own component stays at 0, as that one has no shift,
    // while the object below it moves by -10. A positive shift counts as 0, and a hardSet of 1500
    // gives 500 whatever the shift.
    const Case cases[] = {
        {"pushBackInQueueBy='-10'", "-10 0 0 0 0"},
        {"pushBackInQueueBy='-10' alterAllMaterial='true'", "-10 -10 0 0 0"},
        {"pushBackInQueueBy='-10' applyToHierarchy='true'", "-10 0 -10 0 -10"},
        {"pushBackInQueueBy='10'", "0 0 0 0 0"},
        {"hardSet='1500' pushBackInQueueBy='-10'", "500 0 0 0 0"},
    };
    for (const Case& each : cases) {
        Stage stage;
        // Loaded inactive, so that the materials exist before OnStart applies the order.
        SceneObject* object = stage.Load(Concat("<object active='false'><MeshRenderer/><AlterMaterialRenderQueue ", each.fields,
                                                "/><object name='Part'><MeshRenderer/></object>"
                                                "<object name='Own'><MeshRenderer/><AlterMaterialRenderQueue/>"
                                                "<object name='Deep'><MeshRenderer/></object></object></object>"));
        std::vector<Material*> materials;
        for (auto* renderer : object->GetAllBelowWithInactive<MeshRenderer>()) {
            // The object itself gets two materials and each of the three below it one, which makes
            // the five numbers of a row.
            for (int slot = 0; slot < (renderer->object == object ? 2 : 1); ++slot) {
                renderer->SetMaterial(std::make_shared<Material>("Diffuse"), slot);
                materials.push_back(renderer->OwnMaterial(slot));
            }
        }
        object->SetActive(true);
        stage.Frame();
        std::string shifts;
        for (const Material* material : materials) shifts += Concat(shifts.empty() ? "" : " ", material->Order() - 1000);
        EXPECT_EQ(shifts, each.shifts) << each.fields;
        stage.Logged("PushBack must be negative");
    }
}
