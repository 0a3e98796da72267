/*
 * Keeps one component behind static methods that hold bundles by id, the current context bundle,
 * and version numbers. Instance makes the component on demand, so callers need no set-up.
 * GetAndCacheVersions fills the version map from stored preferences at once, and the server's
 * answer later overwrites the map and the preferences, so the last known numbers outlast a restart
 * or a failed request.
 */
#include "catalogue/bundles/asset_bundle_registry.h"

#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/web/request.h"
#include "foundation/core/app_identity.h"
#include "foundation/core/configuration.h"

REGISTER_COMPONENT(ZorAssetBundleManager);

static Ref<ZorAssetBundleManager> _instance;

ZorAssetBundleManager* ZorAssetBundleManager::Instance() {
    if (!_instance) {
        _instance = SceneObject::Create("ZorAssetBundleManager")->Add<ZorAssetBundleManager>();
        _instance->Initialize();
    }
    return _instance;
}

void ZorAssetBundleManager::Initialize() { object->KeepAcrossScenes(); }

// ---- bundles in memory ----

void ZorAssetBundleManager::RegisterLoadedAssetBundle(const std::string& id, std::shared_ptr<AssetBundle> asset) {
    Instance()->loadedAssetBundles.try_emplace(id, std::move(asset));
}

std::shared_ptr<AssetBundle> ZorAssetBundleManager::GetLoadedAssetBundle(const std::string& id) {
    const auto& all = Instance()->loadedAssetBundles;
    // Looks up with find because operator[] would add an empty entry, which IsAssetLoaded would
    // then report as loaded.
    const auto found = all.find(id);
    return found == all.end() ? nullptr : found->second;
}

bool ZorAssetBundleManager::IsAssetLoaded(const std::string& id) { return Instance()->loadedAssetBundles.contains(id); }

// ---- the context ----

const std::string& ZorAssetBundleManager::LoadedContextID() { return Instance()->loadedContextID; }

void ZorAssetBundleManager::LoadContextAsset(const std::string& id, std::shared_ptr<AssetBundle> contextAsset) {
    ZorAssetBundleManager* manager = Instance();
    // Going from A to B unloads A and resets the settings. From none to A, or from B to none,
    // there is no reset. Under an unchanged id the pointer is replaced without an Unload.
    const std::string former = std::exchange(manager->loadedContextID, id);
    if (manager->loadedContext && former != id) manager->loadedContext->Unload();
    manager->loadedContext = std::move(contextAsset);
    // Comes after the exchange, so the new context is in place when the settings are reset.
    if (!former.empty() && !id.empty() && former != id) GlobalSettings::Reset();
}

OverrideObject ZorAssetBundleManager::FindInContext(const std::type_info& kind, const std::string& name) {
    const auto context = Instance()->loadedContext;
    if (!context) return {};
    // Scene objects travel in the prefab slot, other kinds in the asset slot. LoadFromContext has
    // already cut the folders from the name: "texts/Labels" arrives as "Labels".
    if (kind == typeid(SceneObject)) return {.prefab = context->FindTemplate(name), .asset = nullptr};
    return {.prefab = {}, .asset = context->Find(kind, name)};
}

// ---- versions ----

static std::string PreferenceOf(const std::string& bundle) { return bundle + "Version"; }

static std::string PlatformForService() {
    const Platform platform = RunningPlatform();
    // Whatever is neither Android nor iPhone asks for the Windows bundles.
    return platform == Platform::Android ? "Android" : platform == Platform::IPhonePlayer ? "iOS" : "Windows";
}

void ZorAssetBundleManager::GetAndCacheVersions(const std::vector<std::string>& bundles) {
    ZorAssetBundleManager* manager = Instance();
    for (const std::string& name : bundles) {
        // try_emplace leaves a number that the server has already told; the stored one, or 1,
        // merely fills a gap.
        manager->bundleVersionOnServer.try_emplace(name, GetIntPreference(PreferenceOf(name), 1));
    }
    manager->StartRoutine(manager->GetVersionFromServer(PlatformForService()));
}

int ZorAssetBundleManager::GetBundleVersion(const std::string& bundle) {
    const auto& versions = Instance()->bundleVersionOnServer;
    const auto found = versions.find(bundle);
    return found == versions.end() ? 1 : found->second;
}

// The platform is taken by value since the routine goes on after its caller's temporary string is
// gone.
Routine ZorAssetBundleManager::GetVersionFromServer(std::string platform) {
    const std::string service = ConfigurationHandler::GetPropertyRawValue("bundleVersionsURL");
    if (service.empty()) co_return;
    const WebRequest request(WebCall::Get(service + "/zorauthenticator?action=getMiravothBundleVersion&platform=" + platform));
    co_await request;
    // After a failure the stored versions stay in force, without a message.
    if (request.Succeeded()) ReadVersions(request.Text());
}

// "Heart:3|Skeleton:5"
void ZorAssetBundleManager::ReadVersions(std::string_view answer) {
    for (const std::string_view entry : Split(Trim(answer), '|')) {
        const auto parts = Split(entry, ':');
        const auto version = parts.size() == 2 ? ParseInt(parts[1]) : std::nullopt;
        // A bad entry costs itself alone: "Heart:3|Skeleton" sets Heart to 3 and logs Skeleton.
        if (!version) {
            LogWarning("Got strange version bundle: ", entry);
            continue;
        }
        const std::string name(parts[0]);
        bundleVersionOnServer[name] = *version;
        SetPreference(PreferenceOf(name), *version);
    }
    // Written once after the loop, not for each entry.
    SavePreferences();
}

void ZorAssetBundleManager::DeleteCurrentBundles() { ClearBundleCache(); }
