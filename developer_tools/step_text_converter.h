#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/core/component.h"

// Makes lessons for the lesson player of the step texts that an older scene lesson has in its context bundle, one file for
// each language. They go into the author's library.
class ZZZStepContentReaderOfLegacy : public Component {
public:
    using StepTexts = std::vector<std::pair<std::string, std::string>>;  // id and text, as the file has them

    std::string legacyPackageObjInclude = "sample-legacy-lesson";  // the 3D package that each step shows
    std::string experienceToCreateID = "sample-lesson";

    void ReadStepContents();
    std::string ConvertLegacyTextToNewPatters(const std::string& file) const;
    static StepTexts ReadStepContentsForFile(const std::string& txtAsset);
    static void AddCurrentTextBlock(std::string& builder, std::string& currentBlock);
    void OnStart() override { object->KeepAcrossScenes(); }

private:
    static void AddStepText(std::string& builder, const std::string& text);
};
