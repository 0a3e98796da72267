/*
 * Derives both flags from one number: 3 installed against 4 remote is available but outdated.
 */
#include "catalogue/bundles/bundle.h"

void QelMCBundle::SetInstalled(int version) {
    installedVersion = version;
    isUpToDate = version >= localVersion && version >= remoteVersion;
    isAvailableLocally = version >= 0;
}
