/*
 * Gives tests a small catalogue of their own, served from a folder of the stage. The constructor
 * writes the configuration, Publish and PublishTerms write packages as the server offers them,
 * Open starts the services, and Sync waits until the catalogue has told its listeners of an
 * update. Open has to come before Sync, and what a test publishes is seen with the next Sync.
 */
#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/packages/remote_objects_manager.h"
#include "engine/testing/content_server.h"
#include "engine/testing/stage.h"
#include "foundation/core/configuration.h"

// For tests: a stage with a content server of its own, and the catalogue that follows it.
struct CatalogueStage {
    // Declared before the server, which needs its folder and is destroyed before it.
    Stage stage;
    std::unique_ptr<ContentServer> server = std::make_unique<ContentServer>(stage.Folder() + "/server");

    CatalogueStage() {
        // The address is known once the server exists, so the configuration is put together here.
        // With 60 minutes between checks, later looks at the server come from Sync.
        const std::string address = server->Address();
        stage.AddResource("Config.txt", Concat("version:1\nTargetFPS:60\nminutesBetweenServerChecks:60\nconfigRemoteURL:", address,
                                               "/configuration.txt\nremoteObjectListURL:", address,
                                               "/catalogue\nremoteFileBucketURL:", address, "/packages/\n"));
        WriteText(stage.Folder() + "/server/configuration.txt", "version:1\n");
    }
    // The translator's state is static and would otherwise reach the next test.
    ~CatalogueStage() { QelTranslator::ForgetForTests(); }

    // "ball" in version 2 lies in "/server/packages/ball/2/" below the stage's folder, so versions
    // stand side by side.
    std::string PackageFolder(const std::string& id, int version = 1) {
        return Concat(stage.Folder(), "/server/packages/", id, "/", version, "/");
    }
    void Publish(const std::string& id, int version, const std::string& description) {
        WriteText(PackageFolder(id, version) + "description.txt", description);
    }
    // The words go into the XML as they are, so they may hold no ampersand or angle bracket.
    void PublishTerms(const std::string& id, int version, const std::vector<std::pair<std::string, std::string>>& terms) {
        std::string text = "<terms>";
        for (const auto& [term, english] : terms) {
            text += Concat("<term id=\"", term, "\"><language type=\"en\">", english, "</language></term>");
        }
        WriteText(PackageFolder(id, version) + "Terms.xml", text + "</terms>");
    }

    void Open() {  // as at the start of the app
        // These statics outlast a test, so they are set back before the services start.
        ConfigurationHandler::appName = "";
        ConfigurationHandler::currConfigVersion = -1;
        stage.Load(R"(<scene><object name="Services"><ConfigurationHandler configFile="Config"/></object>
                        <object name="Catalogue"><RemoteObjectsManager/></object></scene>)");
    }
    // The catalogue's first look at the server comes by itself. False when none comes to an end.
    bool Sync() {
        // The callback refers to a local flag, so it is bound to a listener that ends with this
        // call.
        Tracked listener;
        bool told = false;
        RemoteObjectsManager::AddUpdateListener({&listener, [&] { told = true; }});
        // The first call asks for nothing and waits for the look that comes by itself. Later calls
        // ask for one, after the listener is in place, so that its answer can't be missed.
        if (std::exchange(hasSynced_, true)) RemoteObjectsManager::RefreshVersionsImmediatly();
        return stage.RunUntil([&] { return told; });
    }
    // The id must be one that the catalogue knows, since the result is used without a check.
    RemoteObjectSetupConfig& Package(const std::string& id) { return *RemoteObjectsManager::GetRemoteObjectConfig(id); }

private:
    bool hasSynced_ = false;
};
