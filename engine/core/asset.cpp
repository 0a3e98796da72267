/*
 * Passes asset lookups to one installed function, and answers null until it is set.
 */
#include "engine/core/asset.h"

static AssetFinder assetFinder;

void SetAssetFinder(AssetFinder finder) { assetFinder = finder; }

std::shared_ptr<Asset> FindAsset(const std::type_info& kind, std::string_view name) {
    return assetFinder ? assetFinder(kind, name) : nullptr;
}
