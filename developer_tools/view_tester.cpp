/*
 * Fills a list with a divider for each object that has views and a toggle for each view, and shows
 * the view whose toggle is on. It starts by clearing the views of all root objects of the kind,
 * then builds the rows, the first of which is chosen at once.
 */
#include "developer_tools/view_tester.h"

#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "lesson_scene/objects/basic_object.h"

REGISTER_COMPONENT(AssetImporterSetupTester, FIELD(goDividerGUIPrefab), FIELD(toggleViewpointGUIPrefab));

static SceneObject* AddRow(SceneObject* prefab, const std::string& name) {
    if (!prefab) return nullptr;
    // The copy goes beside its prefab, which stays hidden; the row has to be made visible itself.
    SceneObject* row = prefab->Copy(prefab->Parent());
    row->SetName(name);
    row->SetActive(true);
    if (auto* toggle = row->Get<Toggle>()) {
        toggle->SetCaptionText(name);
    } else if (auto* label = row->GetBelowWithInactive<TextGraphic>()) {
        label->SetText(name);
    }
    return row;
}

void AssetImporterSetupTester::OnStart() {
    for (SceneObject* root : RootObjects()) {
        auto* each = root->Get<QelMC3DObjectBasic>();
        if (!each) continue;
        each->SelectViewpoint("");  // one of them has the camera
        currObjects.push_back(each);
    }
    for (const auto& each : currObjects) {
        if (each->GetViewHandlers().empty()) continue;
        AddRow(goDividerGUIPrefab, each->object->Name());
        for (const auto& view : each->GetViewHandlers()) AddToggle(each, view->GetGO()->Name());
    }
}

void AssetImporterSetupTester::AddToggle(QelMC3DObjectBasic* obj, const std::string& viewID) {
    SceneObject* row = AddRow(toggleViewpointGUIPrefab, viewID);
    auto* toggle = row ? row->Get<Toggle>() : nullptr;
    if (!toggle) return;
    // No object is current until the first toggle is made, so the first view in the list is
    // chosen.
    const bool isFirst = !currObj;
    toggle->SetOnSilently(isFirst);
    if (isFirst) SelectViewToggleChange(obj, viewID);
    toggle->onChange.Add(this, [this, chosen = Ref(obj), viewID](bool isOn) {
        // Turning off is ignored, as the toggle that goes on makes the change. The object may be
        // gone by then, hence the check.
        if (isOn && chosen) SelectViewToggleChange(chosen, viewID);
    });
}

void AssetImporterSetupTester::SelectViewToggleChange(QelMC3DObjectBasic* obj, const std::string& viewID) {
    // From Globe to Moon, Globe's view is dropped first; between two views of Globe the new one is
    // simply selected.
    if (currObj && currObj.Get() != obj) currObj->SelectViewpoint("");
    currObj = obj;
    obj->SelectViewpoint(viewID);
}
