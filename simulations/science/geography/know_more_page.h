#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

// The know-more tab of the side panel, where a map's panels stand. Upright screens have none: there the same pieces stand
// above the step's text.
struct KnowMorePage {
    static void Clear();
    static void Show();  // to the learner
    static void Add(RectTransform* piece);
    static TextGraphic* AddMarkup(const std::string& markup);  // answers the label of its last text
    static Slider* FindSlider(const std::string& name);
    static std::vector<Toggle*> Toggles();

    // Letters there are as large as the learner wants them; elsewhere as the template says.
    static RectTransform* MakeText(const std::string& name, const std::string& text, bool isOnPage = true);
    static RectTransform* MakeTitle(const std::string& name, const std::string& text);
};
