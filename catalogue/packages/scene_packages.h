#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/component.h"

class Texture;

// Places the objects of packages in the scene as soon as the catalogue has them.
class LoadRemoteObjects : public Component {
public:
    std::vector<std::string> remoteObjectsToLoad;  // ids

    void DoneLoadingObjec(const std::string& id);
    void OnStart() override;

private:
    Routine WaitForSetupAndLoad(std::string id);
};

// Pictures from files, read once for a scene and gone with it.
class QelSceneSharableAssetManager : public Component {
public:
    static Ref<QelSceneSharableAssetManager> instance;

    std::map<std::string, std::shared_ptr<Texture>> textureCache;  // none for a file that is no picture

    static std::shared_ptr<Texture> GetTexture2DFromFile(const std::string& path);
    void OnCreate() override { instance = this; }
};
