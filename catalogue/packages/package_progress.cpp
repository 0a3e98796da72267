/*
 * Holds a borrowed pointer to the progress source and hands out a fallback that reports 0 while
 * none is set.
 */
#include "catalogue/packages/package_progress.h"

static PackageProgress* known;

void SetPackageProgress(PackageProgress* progress) { known = progress; }

PackageProgress& ThePackageProgress() {
    static struct : PackageProgress {
        float Completion(const std::string&) override { return 0; }
        void MarkAddressVisited(const std::string&) override {}
    } none;
    return known ? *known : none;
}
