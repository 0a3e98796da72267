#pragma once
#include <string>
#include <vector>

#include "engine/ui/label.h"
#include "foundation/screens/list_popup.h"

// A popup that lets the user choose one of some texts. Whoever asked hears the choice, or what was chosen before where
// the popup is only closed.
class QelListItemPickerManager : public ListPopup {
public:
    Ref<SceneObject> itemSelectorBtnPrefab;  // hidden; its children "ToggleIcon" and "ItemText" show the current item and its label
    Ref<RichLabel> topLabel;

    // No labels: the items themselves. No title: the usual one. No parent: the screen's content.
    static void CreateSelectionGO(Callback<const std::string&> callback, const std::vector<std::string>& items,
                                  const std::string& currentSelection, const std::string& windowTitle = "",
                                  RectTransform* parent = nullptr, const std::vector<std::string>& itemLabels = {});
    void Initialize(Callback<const std::string&> callback, const std::vector<std::string>& listItems,
                    const std::vector<std::string>& itemLabels, const std::string& currentSelection, const std::string& windowTitle);
    void ItemWasSelected(std::string item);
    void DestroyWithoutSelecting() override;

private:
    void AddItem(const std::string& item, const std::string& label, bool isCurrent);

    Callback<const std::string&> selectorCallback;
    std::string currSelection;
};
