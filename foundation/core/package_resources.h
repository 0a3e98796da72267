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
        auto found = Find<T>(path);
        if (!found) LogError("Path ", PlainName(path), " is returning null on ZorResources...");
        return found;
    }
    // For what not every lesson has: a missing one is no fault.
    template <class T = SceneObject>
    static typename ResourceOf<T>::Type Find(const std::string& path) {
        if (auto builtIn = ResourceOf<T>::Find(path)) return builtIn;
        return InPackages(typeid(T), PlainName(path)).template As<T>();
    }

private:
    static std::string PlainName(const std::string& path) { return path.substr(path.rfind('/') + 1); }
    static OverrideObject InPackages(const std::type_info& kind, const std::string& name);
};
