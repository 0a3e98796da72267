#pragma once
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

class CreatorManager;
class RemoteObjectSetupConfig;

// The screen of a library: cards of the author's items and of what is published.
class CreatorMenuGUIHandler : public Component {
public:
    Ref<CreatorManager> myManager;
    Ref<SceneObject> experienceCardPrefab;  // both hidden; the first child of its list
    Ref<Button> createNewExpBtn;
    Ref<SceneObject> catalogueCardPrefab;
    Ref<SceneObject> cataloguePopup;  // hidden; the published cards open copies of it
    Ref<SceneObject> emptyNote;  // seen while there is no item

    void Initialize(CreatorManager* manager);
    void TryToCreateNew();
    void ShowMetadataEditor(RemoteObjectSetupConfig* config);
    void ShowUploadPanel(RemoteObjectSetupConfig* config);
    void RefreshLocal();
    void RequestImmediateCatalogueRefresh();
    void RefreshLayout();
    void GoHome();

private:
    Routine RebuildTwice();
};

// Lets letters and digits of any script, full stops, blanks and hyphens into the field beside it.
class AlphaNumericAndSpaceInputValidator : public Component {
public:
    // The character, with `pos` one further; 0 for one that may not stand there.
    char32_t Validate(std::string& text, int& pos, char32_t ch) const;
    void OnCreate() override;
};
