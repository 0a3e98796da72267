/*
 * Builds a popup with one button per text and tells the caller which text was taken.
 * CreateSelectionGO copies the popup's template below a holder, and Initialize fills that copy
 * through AddItem. From there a click ends in ItemWasSelected and closing ends in
 * DestroyWithoutSelecting; both call the same callback and then destroy the popup.
 */
#include "foundation/screens/list_picker.h"

#include "engine/ui/button.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"
#include "foundation/text/translator.h"

REGISTER_COMPONENT(QelListItemPickerManager, BASE(ListPopup), FIELD(itemSelectorBtnPrefab), FIELD(topLabel), METHOD(ItemWasSelected));

void QelListItemPickerManager::CreateSelectionGO(Callback<const std::string&> callback, const std::vector<std::string>& items,
                                                 const std::string& currentSelection, const std::string& windowTitle,
                                                 RectTransform* parent, const std::vector<std::string>& itemLabels) {
    LogInfo("Creating picker with ", items.size(), " options");
    SceneObject* holder = parent ? parent->object : QelMCManager::ContentObject();
    SceneObject* prefab = QelResourceManager::GetResource("ListItemPicker");
    // Without a template or a holder nothing is copied, and the caller's callback is dropped
    // uncalled.
    auto* picker = prefab && holder ? prefab->Copy(holder)->Get<QelListItemPickerManager>() : nullptr;
    if (!picker) {
        LogError("QelListItemPickerManager: can't show ListItemPicker");
        return;
    }
    picker->Initialize(std::move(callback), items, itemLabels, currentSelection,
                       windowTitle.empty() ? QelTranslator::GetTerm("listItemSelectorTopLabel") : windowTitle);
}

void QelListItemPickerManager::Initialize(Callback<const std::string&> callback, const std::vector<std::string>& listItems,
                                          const std::vector<std::string>& itemLabels, const std::string& currentSelection,
                                          const std::string& windowTitle) {
    // Labels count only as a full set, paired by position: 2 items with 1 label show both items'
    // own texts.
    const bool hasLabels = itemLabels.size() == listItems.size();
    if (!hasLabels && !itemLabels.empty()) {
        LogError("Improper setup for QelListItemPickerManager. itemLabels must be same size as items list. Will use itemList instead");
    }
    for (size_t i = 0; i < listItems.size(); ++i) {
        // The mark goes by the item, not by its label.
        AddItem(listItems[i], (hasLabels ? itemLabels : listItems)[i], listItems[i] == currentSelection);
    }
    if (topLabel) topLabel->SetText(windowTitle);
    RecalculatePanelHeight();
    selectorCallback = std::move(callback);
    currSelection = currentSelection;
}

void QelListItemPickerManager::AddItem(const std::string& item, const std::string& label, bool isCurrent) {
    if (!itemSelectorBtnPrefab) return;
    // The copy stands beside its hidden model and goes to the end, so the entries keep the order
    // of listItems.
    SceneObject* entry = itemSelectorBtnPrefab->Copy(itemSelectorBtnPrefab->Parent());
    entry->SetName("Selector_" + item);
    entry->MoveToLast();
    entry->SetActive(true);
    if (auto* button = entry->Get<Button>()) {
        // The item is captured by value, because the caller's list may be gone by the time of the
        // click.
        button->onClick.Add(this, [this, item] { ItemWasSelected(item); });
    }
    if (SceneObject* icon = entry->Child("ToggleIcon")) icon->SetActive(isCurrent);
    SceneObject* text = entry->Child("ItemText");
    if (auto* shown = text ? text->Get<RichLabel>() : nullptr) shown->SetText(label);
}

void QelListItemPickerManager::ItemWasSelected(std::string item) {
    LogInfo("Item selector: selected: ", item);
    selectorCallback(item);
    object->Destroy();
}

void QelListItemPickerManager::DestroyWithoutSelecting() {
    // The old selection is told even if it is not among the items.
    selectorCallback(currSelection);
    object->Destroy();
}
