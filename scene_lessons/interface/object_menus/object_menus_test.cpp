/*
 * Checks on a test stage that info panels share one window and that object menus give way to one
 * another. The fixture supplies the texts as a translation resource, and the tests then work the
 * panels, controls and menus as a user or other code would. Menu tests let time run, because
 * panels open and close by fading.
 */
#include <gtest/gtest.h>

#include "engine/core/text.h"
#include "engine/testing/stage.h"
#include "engine/ui/button.h"
#include "scene_lessons/interface/object_menus/info_panel.h"
#include "scene_lessons/interface/object_menus/info_window.h"
#include "scene_lessons/interface/object_menus/object_menu.h"

class ObjectMenus : public testing::Test {
protected:
    ObjectMenus() {
        stage.SetScreen({1920, 1080});
        std::string texts;
        const auto add = [&](const char* id, const char* text) { texts += Concat("<message id=\"", id, "\"><language>", text, "</language></message>"); };
        add("A_TITLE", "Core");
        add("A_INFO", "{b}Hot{/b}\n\n[Slider:Gap][Init:0.5][Message:SetIconColor]\n[Text:Hat]Hat{nbsp}off\n[Button:Go][Title:Start]\n[Checkbox:Names][Init:true][Title:Names]");
        add("B_TITLE", "Crust");
        add("B_INFO", "Thin");
        stage.AddResource("Translation/MOObjectInfo.xml", Concat("<messages>", texts, "</messages>"));
    }
    // The id picks the texts: panel A gets A_TITLE and A_INFO, so its window is headed Core.
    MOInfoPanel* Panel(const char* id) { return stage.Load<MOInfoPanel>(Concat("<object name=\"", id, "\"><MOInfoPanel objectID=\"", id, "\"/></object>")); }
    static SceneObject* Window() { return FindObject("MOInfoWindow"); }

    Stage stage;
};

TEST_F(ObjectMenus, OnePanelAtATimeHasTheWindow) {
    MOInfoPanel *a = Panel("A"), *b = Panel("B");
    a->ToggleOn();
    ASSERT_TRUE(Window());
    EXPECT_EQ(MOInfoWindowManager::Instance()->titleText->Text(), "Core");
    RectTransform* hat = a->GetContentById("Hat");
    EXPECT_EQ(hat->object->GetBelow<TextGraphic>()->Text(), "Hat off");
    b->ToggleOn();
    EXPECT_EQ(MOInfoWindowManager::GetCurrWindowID(), "B");
    EXPECT_FALSE(hat->object->IsActive());
    a->ToggleOn();  // it knows that it had lost the window
    EXPECT_TRUE(hat->object->IsActive());
    Window()->Find("CloseBtn")->Get<Button>()->Click();
    EXPECT_FALSE(Window());
    a->ToggleOn();
    EXPECT_TRUE(Window());
}

TEST_F(ObjectMenus, ControlsTellListenersUntilCodeSetsThem) {
    MOInfoPanel* panel = Panel("A");
    panel->ToggleOn();
    auto* slider = panel->GetContentById("Gap")->object->GetBelow<Slider>();
    std::string heard;
    panel->AddSliderListener({stage.Owner(), [&](const std::string& id, float value) { heard += Concat(id, value, ' '); }});
    panel->AddButtonListener({stage.Owner(), [&](const std::string& id) { heard += id; }});
    slider->SetValue(0.75f);
    // This value is set by code and must be missing from what was heard: 0.75 and 1 come from the
    // slider itself, 0.25 from the panel.
    panel->SetSliderValue("Gap", 0.25f);
    slider->SetValue(1);
    panel->GetContentById("Go")->object->GetBelow<Button>()->Click();
    EXPECT_EQ(heard, "Gap0.75 Gap1 Go");
}

TEST_F(ObjectMenus, APanelWithoutTextsStaysOff) {
    // The fixture has no texts for this id.
    MOInfoPanel* panel = Panel("None");
    panel->ToggleOn();
    EXPECT_FALSE(panel->IsEnabled());
    EXPECT_FALSE(Window());
}

TEST_F(ObjectMenus, TheMenuOfTheSelectedObjectIsOpen) {
    stage.Load("<object name=\"HtmlManager\"><SideHtmlContentManager/></object>");
    const auto make = [&](const char* name) {
        auto* manager = stage.Load<MOMenuManager>(Concat("<object name=\"", name, "\"><MOMenuManager/></object>"));
        // AddMenu builds the panel at once but leaves it inactive, so nothing counts as open
        // before the first selection.
        manager->AddMenu(stage.Load<MOMenuHorizontal>("<object name=\"Entry\" rect=\"center\"><MOMenuHorizontal/></object>"));
        return manager;
    };
    MOMenuManager *earth = make("Earth"), *moon = make("Moon");
    // Closing a menu deactivates its panel and doesn't destroy it, so this relies on FindObject
    // passing over inactive objects.
    const auto isOpen = [](const char* name) { return FindObject(Concat(name, " Menus")) != nullptr; };
    EXPECT_FALSE(isOpen("Earth"));
    earth->Selected(nullptr);
    // Longer than the 0.3 seconds of the fade, after which the panel becomes interactable.
    stage.Run(0.5f);
    EXPECT_TRUE(isOpen("Earth"));
    auto* panel = FindObject("Earth Menus");
    EXPECT_TRUE(panel->Get<CanvasGroup>()->interactable);
    panel->GetBelow<Toggle>()->SetOn(true);
    stage.Run(0.5f);
    EXPECT_TRUE(panel->Find("Entry(1)"));
    // Earth is not unselected first: opening Moon's menu has to close it.
    moon->Selected(nullptr);
    stage.Run(0.5f);
    EXPECT_FALSE(isOpen("Earth"));
    EXPECT_TRUE(isOpen("Moon"));
    // No time runs after this, since OnDisable hides the panel without a fade.
    moon->object->SetActive(false);
    EXPECT_FALSE(isOpen("Moon"));
}
