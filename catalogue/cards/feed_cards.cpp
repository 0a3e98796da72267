/*
 * Fills cards from an edition's feed: texts at once from the terms, the picture when its file has
 * arrived. Derived cards name their terms file, prefixes and icon folder in GetSource, and
 * ShowFeed stores the id that the picture routine waits for. OnEnable starts that routine until a
 * picture from the feed has been set; a shipped picture may stand in before that.
 */
#include "catalogue/cards/feed_cards.h"

#include <cmath>

#include "catalogue/packages/remote_object_config.h"
#include "engine/data/resources.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(FeedCard, FIELD(myID), FIELD(titleLabel), FIELD(subtitleLabel), FIELD(descriptionLabel), FIELD(myButton),
                   FIELD(prevImageSprite), FIELD(prevImageLoadingFeedbackGO), FIELD(setPrevImage));
REGISTER_COMPONENT(ExperienceTagCatalogueGroupGUIHandler, BASE(FeedCard), FIELD(tagTermsFile), FIELD(tagTitleTermPrefix),
                   FIELD(tagSubTitleTermPrefix), FIELD(tagDescriptionTermPrefix), FIELD(localIconFolderName),
                   FIELD(localIconFileSuffix), FIELD(completionCircleGO), FIELD(completionLabel), FIELD(completionImageToFill));
REGISTER_COMPONENT(BlogPostCardGUIHandler, BASE(FeedCard), FIELD(blogTermsFile), FIELD(blogTitleTermPrefix),
                   FIELD(blogSubTitleTermPrefix), FIELD(blogDescriptionTermPrefix), FIELD(localIconFolderName), FIELD(localIconFileSuffix));

// A term's name is the prefix followed by the id: "tagName" and "moon" give "tagNamemoon". Labels
// that the template lacks are skipped.
void FeedCard::ShowFeed(const std::string& id, Callback<> onClickListener) {
    myID = id;
    const Source source = GetSource();
    const auto fill = [&](const Ref<RichLabel>& label, const std::string& prefix) {
        if (label) label->SetText(QelTranslator::GetTerm(source.termsFile, prefix + id, label));
    };
    fill(titleLabel, source.title);
    fill(subtitleLabel, source.subtitle);
    fill(descriptionLabel, source.description);
    if (myButton && onClickListener) myButton->onClick.Add(std::move(onClickListener));
}

void FeedCard::OnEnable() {
    if (!setPrevImage) StartRoutine(WaitForPreviewImage());
}

void FeedCard::ShowPicture(std::shared_ptr<Sprite> picture) {
    prevImageSprite->SetSprite(std::move(picture));
    prevImageSprite->object->SetActive(true);
    if (prevImageLoadingFeedbackGO) prevImageLoadingFeedbackGO->SetActive(false);
}

Routine FeedCard::WaitForPreviewImage() {
    while (myID.empty()) co_await NextFrame();
    // An id comes from the server; it may name a file of the folder and nothing else.
    if (!prevImageSprite || !IsUsablePackageName(myID)) co_return;
    // Source refers to the card's own strings. The name and path are built from them before the
    // waits.
    const Source source = GetSource();
    const std::string name = Concat(source.folder, "/", myID), path = Concat(PersistentFolder(), "/", name, source.suffix);
    // A shipped picture is looked up without the suffix, as "TagIcons/moon", the fetched file with
    // it, as "TagIcons/moon.png" in the persistent folder. Showing the shipped one leaves
    // setPrevImage false, so the wait for the file goes on.
    if (!FileExists(path)) {
        if (const auto shipped = FindAsset<Sprite>(name)) ShowPicture(shipped);
    }
    while (!FileExists(path)) co_await Seconds(2);
    const auto picture = RemoteObjectSetupConfig::LoadSpriteFromFile(ReadBytes(path).value_or(Bytes()));
    // A file that gives no picture ends the routine with setPrevImage still false, so the next
    // OnEnable tries again.
    if (!prevImageSprite || !picture) co_return;
    ShowPicture(picture);
    setPrevImage = true;
}

void ExperienceTagCatalogueGroupGUIHandler::Initialize(const std::string& tagID, Callback<> onClickListener, float completion) {
    // ShowPicture switches the image on again, be it for a shipped or a fetched icon.
    if (prevImageSprite && !setPrevImage) prevImageSprite->object->SetActive(false);  // no gap until the icon has come
    ShowFeed(tagID, std::move(onClickListener));
    // Completion runs from 0 to 1: 0.375 is shown as 38%, and the same value fills the image.
    if (completionLabel) completionLabel->SetText(Concat(std::lround(completion * 100), "%"));
    if (completionImageToFill) completionImageToFill->SetFillAmount(completion);
    if (completionCircleGO && completion == 0) completionCircleGO->SetActive(false);
}
