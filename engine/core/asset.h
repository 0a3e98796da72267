#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/core/ref.h"

// What files hold and components share: textures, materials, sounds, texts. Kept by std::shared_ptr.
class Asset : public Tracked {
public:
    std::string name;

    // False once the bundle it came from was unloaded: it then counts as absent.
    bool IsLoaded() const { return loaded_; }
    virtual void Unload() { loaded_ = false; }

private:
    bool loaded_ = true;
};

// Finds an asset by its name and kind; none where there is none. engine/data answers it.
std::shared_ptr<Asset> FindAsset(const std::type_info& kind, std::string_view name);

template <class T>
std::shared_ptr<T> FindAsset(std::string_view name) {
    return std::static_pointer_cast<T>(FindAsset(typeid(T), name));
}

using AssetFinder = std::shared_ptr<Asset> (*)(const std::type_info& kind, std::string_view name);
void SetAssetFinder(AssetFinder finder);
