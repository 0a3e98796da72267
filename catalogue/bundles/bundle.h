#pragma once
#include <string>
#include <vector>

#include "engine/core/value_type.h"

// One content bundle of the older list: what the list says of it, and how far it is on this device.
struct QelMCBundle {
    enum BundleType { SCENE, ASSET, RESOURCE };
    enum AutoDownloadType { ALL, UPDATE_ONLY, NONE };

    std::string id;
    BundleType bundleType = SCENE;
    std::string assetName;            // the scene to load ("": the first one), or the asset to place
    std::string remoteURL;            // "PLATFORM" in it stands for the platform's name
    std::string localURL;             // "StreamingAssets": the file ships with the app; else a folder of its resources
    std::string titleTagID, descriptionTagID;
    int remoteVersion = 0;
    int localVersion = 0;             // shipped with the app
    AutoDownloadType autoDownload = UPDATE_ONLY;
    bool autoDownloadPreview = false;
    int downloadPriority = 0;         // lower ones first
    bool autoLoad = false;            // a core bundle: loaded from the start
    std::string remotePreviewURL, localPreviewURL;
    std::vector<std::string> dependencies;

    int installedVersion = -1;        // on this device; -1: none
    bool isUpToDate = false, isAvailableLocally = false;
    bool isLoadedInMemory = false;    // usable now
    bool isDownloading = false;
    float downloadProgress = 0;

    bool IsFileShipped() const { return localURL == "StreamingAssets"; }
    bool IsBuiltIn() const { return !IsFileShipped() && localVersion >= remoteVersion; }
    void SetInstalled(int version);   // and what follows from it
};
ENUM_NAMES(QelMCBundle::BundleType, SCENE, ASSET, RESOURCE)
ENUM_NAMES(QelMCBundle::AutoDownloadType, ALL, UPDATE_ONLY, NONE)
