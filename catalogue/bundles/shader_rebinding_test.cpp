/*
 * Runs a keeper and a model through both passes of the switch, checking first the changes made in
 * place and then the replaced slot.
 */
#include "catalogue/bundles/shader_rebinding.h"

#include <gtest/gtest.h>

#include "engine/render/renderer.h"
#include "engine/testing/stage.h"

TEST(ShaderRebinding, GivesModelsTheAppsShadersAndReplacesWhatIsTransparent) {
    Stage stage;
    stage.AddResource("lit.xml", R"(<Material shader="Shared Pipeline/Lit"/>)");
    stage.AddResource("override.xml", R"(<Material shader="Shared Pipeline/Lit" _Smoothness="0.9"/>)");
    stage.AddResource("simple.xml", R"(<Material shader="Shared Pipeline/Simple Lit"/>)");
    stage.AddResource("glass.xml", R"(<Material shader="Shared Pipeline/Lit" _Surface="1" _Color="#FF0000"/>)");
    stage.Load(R"(<object><QuenarimMaterialShaderLibraryKeeper materialLibrary="lit; override" transparentLitOverride="override"/></object>)");
    // Both library materials use Lit, so the second one, override, is the duplicate.
    EXPECT_TRUE(stage.Logged("Duplicate shader in material library list, ignoring it. Shared Pipeline/Lit"));

    const auto model = stage.Load(R"(<object name="Model"><QuenarimMaterialShaderReseter/>
        <object name="Hidden" active="false"><MeshRenderer materials="simple; glass"/></object><object name="Bare"><MeshRenderer/></object></object>)");
    const auto* renderer = model->FindWithInactive("Hidden")->Get<Renderer>();
    // Held from before the second pass, to show later that the slot has another material and not a
    // changed one.
    const auto glass = renderer->SharedMaterial(1);
    EXPECT_EQ(renderer->SharedMaterial(0)->GetShader()->name, "Shared Pipeline/Lit");
    EXPECT_EQ(glass->GetNumber("_PreserveSpecular"), 0);

    // Leaves time for OnStart and the frame that its routine waits. The 0.9 can only come from the
    // override, the red only from the glass.
    stage.Frame(3);
    const auto replaced = renderer->SharedMaterial(1);
    EXPECT_NE(replaced, glass);
    EXPECT_FLOAT_EQ(replaced->GetNumber("_Smoothness"), 0.9f);
    EXPECT_EQ(replaced->GetColor(), glass->GetColor());
}
