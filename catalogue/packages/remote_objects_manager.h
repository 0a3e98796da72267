#pragma once
#include <memory>
#include <string>
#include <vector>

#include "catalogue/packages/remote_object_config.h"
#include "engine/core/component.h"

// The catalogue: every package that the content server offers or the device holds. It is kept across scenes, and lends
// itself to routines that must outlive theirs.
class RemoteObjectsManager : public Component {
public:
    static Ref<RemoteObjectsManager> instance;

    static RemoteObjectSetupConfig* GetRemoteObjectConfig(const std::string& packageID);
    static bool HasRemoteObjectConfig(const std::string& packageID);

    std::vector<std::unique_ptr<RemoteObjectSetupConfig>> objects;

    void OnCreate() override;

private:
    RemoteObjectSetupConfig* Find(const std::string& packageID) const;
};
