/*
 * Takes a package from its card to the device and into the scene. Initialize shows the texts and
 * preview that are here, asks for newer terms, and wires the two buttons. Either button hides both
 * and shows the slider while the package loads; the callbacks for success and failure lead back to
 * ShowButton, which chooses the button by what is on the device.
 */
#include "catalogue/cards/plain_card.h"

#include "catalogue/cards/experience_card.h"
#include "catalogue/cards/package_picture.h"
#include "engine/ui/button.h"
#include "foundation/screens/template_parts.h"

using Card = ExperienceCardGUIHandler;

REGISTER_COMPONENT(ExperienceCardGUIHandler, FIELD(titleText), FIELD(descriptionText), FIELD(prevImageSprite), FIELD(downloadBtn),
                   FIELD(openBtn), FIELD(progressSlider));

void Card::Initialize(RemoteObjectSetupConfig* config) {
    myConfig = config;
    if (!config) return;
    ShowTexts();
    // ShowTexts runs a second time when the latest terms have come; until then the card shows
    // those it has, if there are any.
    config->DownloadLatestTerms({this, &Card::ShowTexts});
    if (config->HasPreviewImage()) {
        ShowPreview();
    } else {
        config->DownloadLatestPreviewImage({this, &Card::ShowPreview});
    }
    const auto wire = [this](const Ref<SceneObject>& part, void (Card::*action)()) {
        // A template may leave out a part, or give it no button, and the card then works without
        // it.
        if (auto* button = part ? part->Get<Button>() : nullptr) button->onClick.Add(this, action);
    };
    wire(downloadBtn, &Card::DownloadRequestedByUser);
    wire(openBtn, &Card::OpenRequestedByUser);
    ShowButton();
}

void Card::ShowTexts() {
    if (!myConfig || !myConfig->HasTerms()) return;
    if (titleText) titleText->SetText(myConfig->GetTerm("title", "", titleText).value_or(""));
    if (descriptionText) descriptionText->SetText(myConfig->GetTerm("description", "", descriptionText).value_or(""));
}

void Card::ShowPreview() { ShowPreviewOf(myConfig, prevImageSprite, nullptr); }

void Card::ShowButton() {
    // The same choice serves after success and failure: a failed download shows Download again,
    // while a package that is on the device keeps Open.
    const bool isHere = myConfig && myConfig->HasLocalBundle();
    Show(downloadBtn, !isHere);
    Show(openBtn, isHere);
    if (progressSlider) progressSlider->object->SetActive(false);
}

void Card::ShowProgress() {
    Show(downloadBtn, false);
    Show(openBtn, false);
    if (!progressSlider) return;
    progressSlider->SetValue(0);
    progressSlider->object->SetActive(true);
}

void Card::LoadingProgress(float progress) {
    if (progressSlider) progressSlider->SetValue(progress);
}

void Card::DownloadRequestedByUser() {
    if (!myConfig) return;
    ShowProgress();
    myConfig->LoadObject({this, &Card::DoneLoading}, {this, &Card::FailedLoading}, {this, &Card::LoadingProgress});
}

void Card::OpenRequestedByUser() {
    // The override comes before the check for a package, so it takes the click even on a card
    // without one, and nothing is loaded.
    if (openActionOverride) return openActionOverride();
    if (!myConfig) return;
    ShowProgress();
    // A package in memory goes straight on, which adds no further requester to the count that
    // LoadObject keeps.
    if (myConfig->loadedInMemory) return DoneLoadingObjToOpen();
    myConfig->LoadObject({this, &Card::DoneLoadingObjToOpen}, {this, &Card::FailedLoading}, {this, &Card::LoadingProgress});
}

void Card::DoneLoadingObjToOpen() {
    // A lesson has no object of its own to place.
    if (myConfig->type == RemoteObjectSetupConfig::Experience && ExperienceCatalogueCardGUIHandler::viewExperience) {
        // The viewer takes over from here and reports nothing back, so the card is put in order
        // first.
        ShowButton();
        return ExperienceCatalogueCardGUIHandler::viewExperience(myConfig);
    }
    // The slider stays until the object has come; DoneGettingObj brings the buttons back, even
    // when it gets null.
    myConfig->GetPrefab({this, &Card::DoneGettingObj}, {this, &Card::LoadingProgress});
}

void Card::DoneGettingObj(SceneObject* prefab) {
    ShowButton();
    if (prefab) prefab->Copy();
}
