#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/data/resources.h"
#include "lesson_player/core/tag_specs.h"

// Turns an experience file into the live tree of its elements, in one pass. Each mistake in the file is logged with
// its line, and reading goes on.
//
// As a component it shows a file that its scene names.
class MCSetupReader : public Component {
public:
    struct FileOverrideByLanguageSetup {
        std::string language;
        std::shared_ptr<TextAsset> overrideFile;
    };

    std::shared_ptr<TextAsset> descriptionFile;
    std::vector<FileOverrideByLanguageSetup> overridesByLanguage;

    // The root element's object, without a parent yet; none after a mistake that leaves no tree.
    static SceneObject* ReadFile(const std::string& fileContent, ITagSpecification& tagSpecs);

    void OnStart() override;
};

std::optional<TagLine> ParseTagLine(std::string_view line);  // nothing where it isn't closed
