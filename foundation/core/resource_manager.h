#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/component.h"
#include "engine/data/resources.h"

// What a resource name leads to: a template (a SceneObject outside the world) or an asset such as a picture or a text.
template <class T>
struct ResourceOf {
    using Type = std::shared_ptr<T>;
    static Type Find(std::string_view name) { return FindAsset<T>(name); }
};
template <>
struct ResourceOf<SceneObject> {
    using Type = SceneObject*;
    static Type Find(std::string_view name);
};

// An object that takes a resource's place: a template, an asset, or nothing at all.
struct OverrideObject {
    Ref<SceneObject> prefab;
    std::shared_ptr<Asset> asset;

    bool IsEmpty() const { return !prefab && !asset; }
    template <class T>
    typename ResourceOf<T>::Type As() const {
        if constexpr (std::is_same_v<T, SceneObject>) {
            return prefab;
        } else {
            return std::dynamic_pointer_cast<T>(asset);
        }
    }
};

// Fetches templates and assets of the newer screens by name. Builds and editions put others in their place through
// two tables, which last as long as the app.
class QelResourceManager {
public:
    static void RegisterOverrideAsset(const std::string& origAsset, const std::string& overrideAsset);
    static void RegisterOverrideObject(const std::string& origAsset, OverrideObject overrideObj);

    // None, silently, where there is none: whoever asks knows what to say.
    template <class T = SceneObject>
    static typename ResourceOf<T>::Type GetResource(const std::string& path) {
        if (const OverrideObject* object = FindObject(path)) {
            auto found = object->As<T>();
            if (found || object->IsEmpty()) return found;
        }
        return ResourceOf<T>::Find(Replacement(path));
    }
    template <class T = SceneObject>
    static typename ResourceOf<T>::Type GetOverrideResource(const std::string& path) {
        const OverrideObject* object = FindObject(path);
        return object ? object->As<T>() : nullptr;
    }

private:
    static const OverrideObject* FindObject(const std::string& path);
    static const std::string& Replacement(const std::string& path);
};

// Fills the tables when its scene is made.
class QelResourceOverrideSetter : public Component {
public:
    struct QelResourceOverrideObjDefinition {
        std::string overrideID;
        Ref<SceneObject> overrideObj;
        std::string overrideAsset;  // a picture, text or material by name
    };

    std::shared_ptr<TextAsset> overrideList;  // lines of "requested:replacement"
    std::unordered_map<std::string, std::string> overrides;
    std::vector<QelResourceOverrideObjDefinition> objectOverrides;

    void ReadContentsFromFile(const std::string& fileContents);
    void OnCreate() override;
};
