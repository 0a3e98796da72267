#pragma once
#include <unordered_map>

#include "scene_lessons/interface/popups/popup_window.h"

struct PopUpTrigger {
    std::string id;  // of its text
    std::string type = "default";
};

// Offers the pop-ups of a step on buttons beside the side panel, and fills the know-more tab. What a step offers is said
// by data/Translation/PopUpTriggers<scene>.xml, the texts stand in PopUpTriggersText<scene>.xml.
class PopUpTriggerManager : public Component {
public:
    std::unordered_map<std::string, std::vector<PopUpTrigger>> triggersByStep;
    Ref<SceneObject> btnTip, btnPedagogical;  // made where the scene has pop-ups

    static PopUpTriggerManager* Instance();  // one for each scene, made on first use
    static void StartUp() { Instance(); }
    void Initialize();

    static void StepWasSelected(const std::string& stepId);  // none of that id: the buttons go
    static void SimulatePedagogicalClick();                  // only while the step has that button
    static void SimulateTipClick();

    static void ShowTriggerPopUp(const std::string& triggerID, std::shared_ptr<Sprite> iconSprite);
    PopUpHandler* InitializePopUp(const std::string& text, std::shared_ptr<Sprite> iconSprite);
    static void HidePopUp();  // the one that was opened last

private:
    struct OpenWindow {
        std::string triggerID;
        Ref<PopUpHandler> window;
    };

    void Offer(const std::vector<PopUpTrigger>& triggers);
    static std::string TextOf(const std::string& triggerID);

    std::vector<OpenWindow> popUps;  // the newest last
    static Ref<PopUpTriggerManager> _instance;
};
