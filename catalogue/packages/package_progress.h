#pragma once
#include <string>

// What the catalogue asks and tells of the learner's progress. The progress records answer; without them nothing was
// ever completed.
struct PackageProgress {
    virtual ~PackageProgress() = default;
    virtual float Completion(const std::string& packageID) = 0;     // 0 to 1
    virtual void MarkAddressVisited(const std::string& packageID) = 0;  // the one step of an experience on the web
};
void SetPackageProgress(PackageProgress* progress);
PackageProgress& ThePackageProgress();
