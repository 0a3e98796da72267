#pragma once
#include <string>
#include <vector>

#include "editions/home/edition_home.h"

class NuveltaMenuManager;

// The edition that shows lessons as books of a library.
class NuveltaVossaraManager : public EditionHome {
public:
    static Ref<NuveltaVossaraManager> instance;

    Ref<NuveltaMenuManager> myMenuManager;  // of the last visit

    // Ids of packages.
    std::vector<std::string> nextAvailableBooks;  // announced
    std::string newestBookAvailable;
    std::vector<std::string> currAvailableBooksForFrontPage;

    static std::vector<std::string> GetAllIncomingTitles();
    static std::string GetNewestAvailableTitle();
    static std::vector<std::string> GetCurrentlyAvailableBooksForFrontPage();

    const Edition& GetEdition() const override;
    std::vector<std::string> GetTags() const override;
    void ShowExperience(const std::string& id) override;

protected:
    void OnChosen() override;
    void OnHomeMade(SceneObject* home) override;
};
