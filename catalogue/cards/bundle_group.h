#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "lesson_player/core/content_element.h"

// A card in a lesson that leads to bundles of the older list. What it says and lists stands in its blocks:
//
//   [BundleGroup]
//   [Config | text = title]
//   Journeys
//   [Config | type = bundle-list]
//   EarthAndMoon
//   InsideTheEarth | style = WideBundleButton
//   [Config | target = child-card-label | child = EarthAndMoon | text = Title]
//   Earth and Moon
class QelMCBundleGroupUIHandler : public QelModularContent {
public:
    std::string lessonSelectorPrefabName = "LessonSelectionScreen", defaultLessonPrefabName = "QelMCBundleUIHandler";
    Ref<SceneObject> mySelector;  // made on the first click
    Ref<TextGraphic> title, description;
    std::vector<Ref<Image>> previewImages;
    std::string selectorTitle;
    Ref<Button> myClickArea;
    std::vector<std::pair<std::string, std::string>> prefabNameByBundleID;  // in the list's order
    std::vector<MCLabel> labelsForChildren;

    void Initialize(const TagProperties& properties) override;
    void DoneAppending() override;
    void ReadBundleList(const std::string& listTxtDescription);
    void UserClickedGroup();
    void RefreshGroupUI();

private:
    void ReadLabel(const MCLabel& label);
    void ShowPreview(const MCLabel& label);
    bool HasAllPrefabs() const;
    void FillSelector(SceneObject* holder);
};
