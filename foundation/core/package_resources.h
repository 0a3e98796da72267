#pragma once
#include <string>

#include "engine/core/log.h"
#include "foundation/core/resource_manager.h"

// Resources of the older lessons: what ships with the app first, then what the packages in memory hold.
class ZorResources {
public:
    // The catalogue answers for its packages: an asset of a kind by its plain name.
    using PackageLookup = OverrideObject (*)(const std::type_info& kind, const std::string& name);
    static void SetPackageLookup(PackageLookup lookup);

    template <class T = SceneObject>
    static typename ResourceOf<T>::Type Load(const std::string& path) {
        if (auto builtIn = ResourceOf<T>::Find(path)) return builtIn;
        const std::string name = path.substr(path.rfind('/') + 1);
        if (auto found = InPackages(typeid(T), name).template As<T>()) return found;
        LogError("Path ", name, " is returning null on ZorResources...");
        return nullptr;
    }

private:
    static OverrideObject InPackages(const std::type_info& kind, const std::string& name);
};
