#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "scene_lessons/camera_input/object_views/model_view.h"

// What there is to read and to set about a model. The text comes from a translation file: `objectID` + "_TITLE" and
// "_INFO", where each line is a text or a control, such as "[Slider:Gap][Init:0.5][Message:SetGap]".
class MOInfoPanel : public MOMenuBehaviour {
public:
    using ClickListener = Callback<const std::string&>;                // the button's value
    using SliderListener = Callback<const std::string&, float>;        // its id and value
    using CheckboxListener = Callback<const std::string&, bool>;

    std::string objectID, translationFile = "MOObjectInfo";
    Ref<SceneObject> messageTarget;  // none: its own object

    void Initialize();
    void InitializeContent();

    void ToggleInfoPanel(bool show);
    void ToggleOn();
    void ToggleOff();
    void WindowWasHidden() { showing = false; }

    // Further pieces, after those of the text. Without a title the shown one stays.
    void AddContentToList(RectTransform* content, const std::string& title = "");
    void RemoveContentFromList(RectTransform* content);
    RectTransform* GetContentById(const std::string& id) const;

    void AddButtonListener(ClickListener listener) { clickListeners.push_back(std::move(listener)); }
    void AddSliderListener(SliderListener listener) { sliderListeners.push_back(std::move(listener)); }
    void AddCheckboxListener(CheckboxListener listener) { checkboxListeners.push_back(std::move(listener)); }
    void ButtonClickListener(const std::string& param, const std::string& message);
    void SliderChangeListener(const std::string& param, float value, const std::string& message);
    void CheckboxChangeListener(const std::string& param, bool value, const std::string& message);

    // Nobody is told. From then on the control no longer sends the message of its line.
    void SetSliderValue(const std::string& sliderID, float value);
    void SetCheckboxValue(const std::string& checkboxID, bool value);

    void OnCreate() override { Initialize(); }

private:
    template <class T>
    struct Listened {
        Ref<T> control;
        ListenerId listener = 0;
    };

    void ReadLine(const std::string& line);
    SceneObject* AddItem(const std::string& prefab, const char* nameEnd, const std::string& id);
    void AddButton(const std::string& line);
    void AddImage(const std::string& line);
    void AddSlider(const std::string& line);
    void AddCheckbox(const std::string& line);
    void AddText(std::string line);
    ListenerId Listen(Slider* slider, const std::string& id, const std::string& message);
    ListenerId Listen(Toggle* toggle, const std::string& id, const std::string& message);
    void ShowAgain(const std::string& title);
    void Send(const std::string& message, const Argument& value);

    std::string title, info;
    std::string readFor;   // the id whose texts these are
    std::string builtFor;  // and whose pieces
    std::vector<Ref<RectTransform>> contents;
    std::vector<Ref<SceneObject>> ownItems;  // those made from the text
    std::unordered_map<std::string, Ref<RectTransform>> contentById;
    std::unordered_map<std::string, Listened<Slider>> slidersById;
    std::unordered_map<std::string, Listened<Toggle>> checkboxById;
    std::vector<ClickListener> clickListeners;
    std::vector<SliderListener> sliderListeners;
    std::vector<CheckboxListener> checkboxListeners;
    bool showing = false;
};
