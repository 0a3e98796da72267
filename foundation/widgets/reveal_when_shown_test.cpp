/*
 * Shows an inactive entry in the middle of a list and checks that the list scrolls just far enough
 * for it.
 */
#include "foundation/widgets/reveal_when_shown.h"

#include <gtest/gtest.h>

#include "engine/testing/stage.h"

TEST(RevealWhenShown, ScrollsAsFarAsTheNewThingNeeds) {
    Stage stage;
    SceneObject* page = stage.Load(R"(<object name="Page" rect="fill"><Canvas/>
        <object name="List" use="Controls/ScrollList" size="400 400"><object name="Viewport"><object name="Content">
          <object name="Long" size="0 390"><LayoutElement minHeight="390"/></object>
          <object name="New" size="0 100" active="false"><LayoutElement minHeight="100"/><RevealWhenShown/></object>
          <object name="Rest" size="0 390"><LayoutElement minHeight="390"/></object>
        </object></object></object></object>)");
    stage.Frame(3);
    const auto* content = page->FindWithInactive("Content")->Get<RectTransform>();
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.1f);
    page->FindWithInactive("New")->SetActive(true);
    stage.Run(1);
    // New lies from 390 to 490 in a view that is 400 high, so 90 are cut off; the other 12 are the
    // room that the list leaves.
    EXPECT_NEAR(content->AnchoredPosition().y, 90 + 12, 0.1f);  // with some room below
}
