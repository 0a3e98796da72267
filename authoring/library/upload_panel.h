#pragma once
#include <string>
#include <vector>

#include "authoring/library/package_upload.h"
#include "authoring/library/publishing.h"
#include "catalogue/packages/remote_object_config.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// The popup in which an author publishes an item, follows what happens, and takes it back. It goes on out of sight when it
// is closed meanwhile, and tells when that ends badly.
class ExperienceCreatorUploadGUIHandler : public Component {
public:
    using Parts = Ref<SceneObject>;

    Ref<RemoteObjectSetupConfig> myConfig;
    Callback<> doneListener;  // when it is closed
    Ref<TextGraphic> titleText, idText, versionText, descriptionText;
    Ref<Image> iconImageHolder;
    Ref<Button> cancelUpload, editMetadata;
    std::vector<Ref<Button>> publishBtns, unpublishBtns;
    Parts notOnlineSubpanel, desyncSubpanel, updatedSubpanel;  // one of them is seen; hidden in the template
    Parts uploadingFeedback, uploadingMessage, uploadingIcon;
    Parts refreshingTokenTxt, archivingAssetsTxt, uploadingMetadataTxt, uploadingFilesTxt;  // one after the other
    Parts doneTxt, doneIcon, errorMessage, errorDescriptionTxt;
    bool isUploading = false, destroySelfAfterUpload = false;

    void Initialize(RemoteObjectSetupConfig* config, Callback<> doneCallback);
    void ActivateCorrectSubpanel();
    void UploadToWeb();
    void RemoveFromWeb();
    void CancelUpload();
    void EditMetadata();

private:
    void Follow(Publishing* publishing);
    void Begin();
    void ShowStage();
    void Fail(const std::string& error);
    Routine Withdraw();

    Ref<Publishing> publishing_;
};
