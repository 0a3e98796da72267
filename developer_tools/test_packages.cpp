/*
 * Builds packages from texts and hands them to the catalogue in one go, as trial entries beside
 * the real ones. Pictures and terms are optional and replace the package's own before it is handed
 * over.
 */
#include "developer_tools/test_packages.h"

#include "catalogue/packages/remote_objects_manager.h"

REGISTER_COMPONENT(FakeObjectsInjectorForTesting, FIELD(objsDescriptions), FIELD(objsTerms), FIELD(objsPreviews));

void FakeObjectsInjectorForTesting::OnStart() {
    LogWarning("Using legacy 'fake' objects for testing, should reconsider");
    // Sets the flag and tells its former value in one step, so later scenes stop here.
    if (std::exchange(addedAlready, true)) return;
    std::vector<std::unique_ptr<RemoteObjectSetupConfig>> packages;
    for (size_t i = 0; i < objsDescriptions.size(); ++i) {
        // A gap is skipped without shifting the index, so the terms and pictures of later packages
        // still match.
        if (!objsDescriptions[i]) continue;
        auto package = std::make_unique<RemoteObjectSetupConfig>(objsDescriptions[i]->text);
        if (i < objsPreviews.size() && objsPreviews[i]) package->OverridePreviewImage(objsPreviews[i]);
        if (i < objsTerms.size() && objsTerms[i]) package->OverrideTermsFiles(*objsTerms[i]);
        packages.push_back(std::move(package));
    }
    RemoteObjectsManager::ForceAddListOfObjects(std::move(packages));
}
