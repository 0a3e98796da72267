/*
 * Keeps the one function through which packages answer; until it is set, they hold nothing.
 */
#include "foundation/core/package_resources.h"

static ZorResources::PackageLookup packageLookup;

void ZorResources::SetPackageLookup(PackageLookup lookup) { packageLookup = lookup; }

OverrideObject ZorResources::InPackages(const std::type_info& kind, const std::string& name) {
    return packageLookup ? packageLookup(kind, name) : OverrideObject();
}
