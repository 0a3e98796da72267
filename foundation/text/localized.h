#pragma once
#include <string>
#include <vector>

#include "engine/data/resources.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

// Hands terms files to the translator when its scene is made.
class QelTranslationForceLoadFile : public Component {
public:
    std::vector<std::shared_ptr<TextAsset>> filesToForceLoad;

    void ReadLegacyFile();  // logs the first file, an older one, as terms: an aid for authors
    void OnCreate() override;
};

// Shows a term on the label beside it.
class LocalizeText : public Component {
public:
    std::string fileID, termID;

    void OnStart() override;
};

// For a text that takes the place of the term, also before the label has shown it.
void ShowInsteadOfTerm(TextGraphic* label, const std::string& text);

// Shows another picture in some languages.
class LocalizeImage : public Component {
public:
    struct LocalizableImageSetup {
        std::string language;
        std::shared_ptr<Sprite> replacementImage;
    };
    Ref<Image> targetImage;
    std::vector<LocalizableImageSetup> replacements;

    void OnStart() override;
};
