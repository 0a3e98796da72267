#pragma once
#include <string>

#include "engine/core/component.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// A card whose texts and picture come from an edition's feed. The picture is a file that the feed may still be fetching:
// the card looks for it as long as it is seen. The app ships with first ones, in data/TagIcons and data/BlogImages.
class FeedCard : public Component {
public:
    using Place = RectTransform;

    std::string myID;
    Ref<RichLabel> titleLabel, subtitleLabel, descriptionLabel;
    Ref<Button> myButton;
    Ref<Image> prevImageSprite;
    Ref<SceneObject> prevImageLoadingFeedbackGO;
    bool setPrevImage = false;

    Routine WaitForPreviewImage();
    void OnEnable() override;

protected:
    struct Source {
        const std::string &termsFile, &title, &subtitle, &description, &folder, &suffix;
    };
    virtual Source GetSource() const = 0;
    void ShowFeed(const std::string& id, Callback<> onClickListener);

private:
    void ShowPicture(std::shared_ptr<Sprite> picture);
};

// One tag of the catalogue, with how much of it the learner has seen.
class ExperienceTagCatalogueGroupGUIHandler : public FeedCard {
public:
    std::string tagTermsFile = "core";
    std::string tagTitleTermPrefix = "tagName", tagSubTitleTermPrefix = "tagSubtitle", tagDescriptionTermPrefix = "tagDescription";
    std::string localIconFolderName = "TagIcons", localIconFileSuffix = ".png";
    Ref<SceneObject> completionCircleGO;
    Ref<TextGraphic> completionLabel;
    Ref<Image> completionImageToFill;

    void Initialize(const std::string& tagID, Callback<> onClickListener, float completion);

protected:
    Source GetSource() const override {
        return {tagTermsFile, tagTitleTermPrefix, tagSubTitleTermPrefix, tagDescriptionTermPrefix, localIconFolderName, localIconFileSuffix};
    }
};

// One article or piece of news.
class BlogPostCardGUIHandler : public FeedCard {
public:
    std::string blogTermsFile = "core";
    std::string blogTitleTermPrefix = "title", blogSubTitleTermPrefix = "subtitle", blogDescriptionTermPrefix = "description";
    std::string localIconFolderName = "BlogImages", localIconFileSuffix = ".png";

    void Initialize(const std::string& id, Callback<> onClickListener) { ShowFeed(id, std::move(onClickListener)); }

protected:
    Source GetSource() const override {
        return {blogTermsFile, blogTitleTermPrefix, blogSubTitleTermPrefix, blogDescriptionTermPrefix, localIconFolderName, localIconFileSuffix};
    }
};
