#pragma once
#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// One item of the author's library, and whether the catalogue has it in its present version.
class ExperienceCreatorCardGUIHandler : public Component {
public:
    Ref<TextGraphic> idText, titleText, descriptionText;
    Ref<Image> prevImageSprite;
    Ref<RemoteObjectSetupConfig> myConfig;
    Ref<Button> editMetaBtn, openBtn, onlinePanelBtn;
    Ref<SceneObject> upToDateFeedback, needsUpdateFeedback, offlineFeedback;  // one of them is seen

    void Initialize(RemoteObjectSetupConfig* config);
    void UpdateInfo(RemoteObjectSetupConfig* config);
    void RefreshOnlinePanelBtn();
    void EditMetadataRequested();
    void EditExperienceRequested();
    void OpenOnlinePanel();
};

// What authors call an item: its title in the app's language, or a word that tells there is none yet.
std::string TitleOf(RemoteObjectSetupConfig& item);

// Two authors may have called their first lesson alike: one must not take the other's place.
bool IsTakenByOthers(const RemoteObjectSetupConfig& item);

// Whether the catalogue has an author's item, and in its present version.
enum class OnlineState { Offline, Outdated, UpToDate };
OnlineState OnlineStateOf(const RemoteObjectSetupConfig& item);
