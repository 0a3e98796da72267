/*
 * Offers the pop-ups of the selected step and opens their windows. On creation the manager turns
 * the trigger file into a map from step to triggers; selecting a step hides both buttons and arms
 * them again for the triggers found there, or hands a text to the know-more tab. A click on an
 * armed button looks up the trigger's text, takes title and picture out of it and fills a new
 * window. The list of open windows keeps a trigger from opening twice and tells which window is
 * the newest.
 */
#include "scene_lessons/interface/popups/popup_triggers.h"

#include <algorithm>

#include "foundation/core/style_manager.h"
#include "foundation/screens/canvas_manager.h"
#include "foundation/text/language_manager.h"
#include "foundation/text/title_order.h"
#include "scene_lessons/framework/scene_loading.h"
#include "scene_lessons/interface/chrome/interface_parts.h"
#include "scene_lessons/interface/markup/brackets.h"
#include "scene_lessons/interface/object_menus/object_menu.h"
#include "scene_lessons/interface/popups/step_triggers.h"
#include "scene_lessons/interface/side_panel/content_menu.h"

REGISTER_COMPONENT(PopUpTriggerManager, METHOD(StartUp), METHOD(StepWasSelected), METHOD(SimulatePedagogicalClick), METHOD(SimulateTipClick),
                   METHOD(HidePopUp));

Ref<PopUpTriggerManager> PopUpTriggerManager::_instance;

PopUpTriggerManager* PopUpTriggerManager::Instance() { return PartOfInterface(_instance, "PopupTriggerManager"); }

static std::shared_ptr<Sprite> StyleSprite(const char* name) { return StyleManager::GetResource<Sprite>(name); }

// Gives null if the side panel has no holder or the template is missing, so users of the two
// buttons check for null. The button stays hidden until a step arms it.
static SceneObject* MakeButton(const char* name, const char* icon) {
    const RectTransform* holder = ContentMenu::GetSecondaryButtonHolder();
    SceneObject* button = holder ? CopyOfStyleTemplate("PopUpBtn", holder->object) : nullptr;
    if (!button) return nullptr;
    button->SetName(name);
    button->SetActive(false);
    if (auto* look = button->Get<MOMenuButton>()) look->SetIconSprite(StyleSprite(icon));
    return button;
}

// Turns the file round, from the steps of each trigger to the triggers of each step. Triggers keep
// their order in the file, and Offer relies on it to let the later one win.
void PopUpTriggerManager::Initialize() {
    for (const StepTrigger& trigger : ReadStepTriggers("PopUpTriggers")) {
        for (const std::string& step : trigger.steps) triggersByStep[step].push_back({trigger.id, trigger.type});
    }
    // Leaves before MakeButton, which would turn to the side panel for a holder that this scene
    // does not need.
    if (triggersByStep.empty()) return;
    btnTip = MakeButton("PopUpTipBtn", "PopUpTip");
    btnPedagogical = MakeButton("PopUpPedagogicalBtn", "PopUpPedagogical");
}

// ---- what a step offers ----

static bool IsPedagogical(const std::string& type) { return type.find("pedagogical") != type.npos; }

// The anchor is looked for first, so "pedagogical:peek:anchor" gets AnchorBtn; a type with neither
// word gets DiveBtn.
static const char* PedagogicalIcon(const std::string& type) {
    if (type.find(":anchor") != type.npos) return "AnchorBtn";
    return type.find(":peek") != type.npos ? "PeekBtn" : "DiveBtn";
}

// A later trigger of a kind takes the place of an earlier one.
static void Arm(SceneObject* button, const std::string& triggerID, std::shared_ptr<Sprite> icon) {
    // The button is still hidden at this point, so the search has to include inactive objects.
    auto* press = button ? button->GetBelowWithInactive<Button>() : nullptr;
    if (!press) return;
    // Without this the clicks of earlier steps would pile up and one press would open their
    // windows as well.
    press->onClick.RemoveAll();
    press->onClick.Add(button, [triggerID, icon] { PopUpTriggerManager::ShowTriggerPopUp(triggerID, icon); });
    button->SetActive(true);
}

// Whatever is neither pedagogical nor exactly "knowMore" goes to the tip button, the type
// "default" included.
void PopUpTriggerManager::Offer(const std::vector<PopUpTrigger>& triggers) {
    for (const PopUpTrigger& trigger : triggers) {
        if (IsPedagogical(trigger.type)) {
            const auto icon = StyleSprite(PedagogicalIcon(trigger.type));
            auto* look = btnPedagogical ? btnPedagogical->Get<MOMenuButton>() : nullptr;
            if (look) look->SetIconSprite(icon);
            Arm(btnPedagogical, trigger.id, icon);
        } else if (trigger.type == "knowMore") {
            ContentMenu::SetKnowMoreContent(TextOf(trigger.id));
        } else {
            Arm(btnTip, trigger.id, nullptr);
        }
    }
}

void PopUpTriggerManager::StepWasSelected(const std::string& stepId) {
    PopUpTriggerManager& manager = *Instance();
    // Both buttons go first, so a step without triggers, or with only one kind, keeps nothing from
    // the step before.
    for (const auto& button : {manager.btnTip, manager.btnPedagogical}) {
        if (button) button->SetActive(false);
    }
    const auto offered = manager.triggersByStep.find(stepId);
    if (offered != manager.triggersByStep.end()) manager.Offer(offered->second);
}

// Runs the same handlers as a real click, but only while the step offers the button.
static void PressIfActive(const SceneObject* button) {
    auto* press = button && button->IsActive() ? button->GetBelow<Button>() : nullptr;
    if (press) press->Click();
}

void PopUpTriggerManager::SimulatePedagogicalClick() { PressIfActive(Instance()->btnPedagogical); }
void PopUpTriggerManager::SimulateTipClick() { PressIfActive(Instance()->btnTip); }

// ---- windows ----

std::string PopUpTriggerManager::TextOf(const std::string& triggerID) {
    return LanguageManager::GetMessage("PopUpTriggersText" + ZorSceneManager::loadedLevelName(), triggerID, "Translation");
}

// The second click of a double one finds its window open.
void PopUpTriggerManager::ShowTriggerPopUp(const std::string& triggerID, std::shared_ptr<Sprite> iconSprite) {
    PopUpTriggerManager& manager = *Instance();
    // Windows are closed by their own buttons without word to this list. Dead entries must go
    // before the search, or a closed window would be found and its trigger could not open again.
    std::erase_if(manager.popUps, [](const OpenWindow& open) { return !open.window || open.window->IsDoomed(); });
    const auto open = std::ranges::find(manager.popUps, triggerID, &OpenWindow::triggerID);
    if (open != manager.popUps.end()) return open->window->object->MoveToLast();
    // InitializePopUp has just put its entry at the end of the list, with an empty id. If it
    // failed it added nothing, and the last entry would belong to another window.
    if (manager.InitializePopUp(TextOf(triggerID), std::move(iconSprite))) manager.popUps.back().triggerID = triggerID;
}

// Takes "[Title]Heat[/Title]" out of the text, wherever it stands; the first one counts.
static std::string TakeSpan(std::string& text, const std::string& name) {
    const std::string open = "[" + name + "]", close = "[/" + name + "]";
    const auto spans = AllBetween(text, open, close);
    // Later spans of the same name are removed too, so that none of them shows up in the text.
    for (const std::string& span : spans) text = Without(std::move(text), open + span + close);
    return spans.empty() ? "" : spans.front();
}

PopUpHandler* PopUpTriggerManager::InitializePopUp(const std::string& text, std::shared_ptr<Sprite> iconSprite) {
    SceneObject* made = CopyOfStyleTemplate("PopUp", CanvasManager::GetOverlayCanvasGO());
    auto* window = made ? made->Get<PopUpHandler>() : nullptr;
    if (!window) return nullptr;
    made->SetName("PopUpHandler");
    popUps.push_back({"", window});
    // Either button destroys the whole copy, not just the component.
    window->RegisterReturn({window, [made] { made->Destroy(); }});

    std::string words = BracesToTags(text);
    // Both spans must be out before the rest is loaded, since TakeSpan shortens the words it is
    // given.
    const std::string title = InCapitals(TakeSpan(words, "Title")), picture = TakeSpan(words, "SideImage");
    // Taking out a title at the start leaves the blanks behind it. If nothing but blanks is left,
    // the search gives npos and the erase empties the string.
    words.erase(0, words.find_first_not_of(" \t\r\n"));
    window->LoadText("", words, title, std::move(iconSprite), picture.empty() ? nullptr : ZorResources::Load<Sprite>(picture));
    return window;
}

// Goes back from the newest entry, dropping those already closed, and destroys the first window
// still alive. One call closes at most one window, and with none open it only clears the list.
void PopUpTriggerManager::HidePopUp() {
    auto& popUps = Instance()->popUps;
    while (!popUps.empty()) {
        const Ref<PopUpHandler> newest = popUps.back().window;
        popUps.pop_back();
        if (newest && !newest->IsDoomed()) return newest->object->Destroy();
    }
}
