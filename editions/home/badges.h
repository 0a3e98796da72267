#pragma once
#include <string>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"

// The science club's badges: for each tag a header with how much of it was seen, the badge of each lesson, and a closing
// card. It shows how things stand when it opens. The templates lie hidden in the list that receives the cards.
class QuenarimBadgesManager : public Component {
public:
    using Place = RectTransform;

    Ref<SceneObject> badgeTagHeaderPrefab, badgePrefab, badgeTagEndPrefab;

    void CreateTagHeaderCardCard(const std::string& tagID, float completion);
    void CreateBadgeCard(RemoteObjectSetupConfig* config);
    void CreateTagFooterCardCard(const std::string& tagID);

    void OnStart() override { StartRoutine(Build()); }

private:
    Routine Build();
    SceneObject* CreateCard(const Ref<SceneObject>& prefab) const;
};

// A lesson with how much of it the learner has seen.
class QuenarimBadgeCardHandler : public Component {
public:
    using Place = RectTransform;

    Ref<RemoteObjectSetupConfig> myConfig;
    Ref<RichLabel> titleText;
    Ref<Image> prevImageSprite;
    Ref<SceneObject> prevImageLoadingFeedbackGO;
    Ref<Slider> progressSlider;
    Ref<Image> completionImageToFill;
    Ref<RichLabel> completionLabel;
    Ref<Button> myButton;

    void InitializeWithConfig(RemoteObjectSetupConfig* config);

private:
    void ShowPreview();
    void ShowTitle();
    void ShowCompletion();
};
