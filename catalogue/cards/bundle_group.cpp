/*
 * Turns the blocks of a lesson card into a title, a description, pictures and a list of bundles,
 * and builds a selection screen from them. DoneAppending reads the blocks once they are all there;
 * texts meant for the bundles' buttons are kept until those buttons exist. The first click copies
 * the screen and fills it with one button per bundle, and later clicks show the same screen again.
 * List and labels must therefore be read before that first click.
 */
#include "catalogue/cards/bundle_group.h"

#include <algorithm>

#include "catalogue/bundles/bundle_manager.h"
#include "catalogue/cards/bundle_button.h"
#include "foundation/core/resource_manager.h"
#include "foundation/screens/content_root.h"

using Group = QelMCBundleGroupUIHandler;

REGISTER_COMPONENT(QelMCBundleGroupUIHandler, BASE(QelModularContent), FIELD(lessonSelectorPrefabName), FIELD(defaultLessonPrefabName),
                   FIELD(title), FIELD(description), FIELD(previewImages), FIELD(myClickArea));

void Group::Initialize(const TagProperties& properties) {
    QelModularContent::Initialize(properties);
    prefabNameByBundleID.clear();
    if (myClickArea) myClickArea->onClick.Add(this, &Group::UserClickedGroup);
}

// ---- what the lesson says ----

void Group::DoneAppending() {
    QelModularContent::DoneAppending();
    // Emptied before reading, so that a second run doesn't give the buttons their labels twice.
    labelsForChildren.clear();
    for (const MCLabel& label : labels) ReadLabel(label);
}

void Group::ReadLabel(const MCLabel& label) {
    const std::string& text = label.properties.Get("text");
    // Tested first, because a button's label may carry the same text property as the card's own,
    // such as title, and must not end up on the card.
    if (label.properties.Get("target") == "child-card-label") {
        if (label.properties.Has("text")) return labelsForChildren.push_back(label);
        return LogError("Found a child-card-label without a text property, must specify the text label for the text (only the child property is optional).");
    }
    if (text == "title" && title) {
        title->SetText(label.content);
    } else if (text == "description" && description) {
        description->SetText(label.content);
    } else if (text == "selector-title") {
        selectorTitle = label.content;
    } else if (label.Type() == "bundle-list") {
        ReadBundleList(label.content);
    } else if (label.Type() == "preview-image") {
        ShowPreview(label);
    }
}

void Group::ShowPreview(const MCLabel& label) {
    if (!label.properties.Has("src")) return LogError("Preview imagem requested for bundle group but no 'src' property is specified, ignoring it");
    const std::string& source = label.properties.Get("src");
    const auto picture = QelResourceManager::GetResource<Sprite>(source);
    if (!picture) return LogError("Could not find preview image for bundle group selector at ", source);
    for (const auto& image : previewImages) {
        if (image) image->SetSprite(picture);
    }
}

// A line names a bundle, and perhaps the template of its button.
void Group::ReadBundleList(const std::string& listTxtDescription) {
    for (const std::string_view line : Split(listTxtDescription, '\n')) {
        const auto parts = Split(line, '|');
        const std::string id(Trim(parts[0]));
        const auto style = parts.size() > 1 ? Split(parts[1], '=') : decltype(parts)();
        const bool hasStyle = style.size() == 2 && style[0].find("style") != style[0].npos && !Trim(style[1]).empty();
        // Blank lines are skipped without a message. Of a bundle listed twice the first line
        // counts, along with its template.
        if (id.empty() || std::ranges::count(prefabNameByBundleID, id, &std::pair<std::string, std::string>::first)) continue;
        // Unknown bundles are left out here, since their buttons would only disable themselves.
        if (QelMCBundleManager::HasAssetBundleDescription(id)) {
            prefabNameByBundleID.emplace_back(id, hasStyle ? std::string(Trim(style[1])) : defaultLessonPrefabName);
        } else {
            LogError("Trying to add bundle ", id, " to a bundle group. Cannot find the bundle description for that in the XML...");
        }
    }
}

// ---- the page of bundles ----

bool Group::HasAllPrefabs() const {
    std::vector<std::string> names{lessonSelectorPrefabName};
    for (const auto& [id, name] : prefabNameByBundleID) names.push_back(name);
    const auto missing = std::ranges::find_if(names, [](const std::string& name) { return !QelResourceManager::GetResource(name); });
    if (missing == names.end()) return true;
    LogError("Could not find the necessary prefabs to create the lesson selector, please check ", *missing, ".");
    return false;
}

void Group::UserClickedGroup() {
    if (mySelector) return mySelector->SetActive(true);
    SceneObject* root = QelMCManager::ContentObject();
    // Returns before mySelector is set, so the next click tries again from the start.
    if (!root || !HasAllPrefabs()) return;
    mySelector = QelResourceManager::GetResource(lessonSelectorPrefabName)->Copy(root);
    SceneObject* holder = nullptr;
    // Inactive objects are searched too, since the copied screen is switched on only further down.
    for (auto* place : mySelector->GetAllBelowWithInactive<RectTransform>()) {
        if (place->object->Name() == "ContentHolder") holder = place->object;
        auto* label = place->object->Name() == "TopTitle" ? place->Get<TextGraphic>() : nullptr;
        if (label) label->SetText(selectorTitle);
    }
    if (!holder) {
        return LogError("Could not find the necessary content holder on ", lessonSelectorPrefabName,
                        ", please ensure prefab has a holder named 'ContentHolder'");
    }
    mySelector->SetActive(true);
    FillSelector(holder);
    // Comes after filling, as the layout depends on the buttons that are now in the holder.
    QelMCManager::RebuildLayoutForElement(holder->Get<RectTransform>(), 0);
}

void Group::FillSelector(SceneObject* holder) {
    std::vector<std::pair<std::string, QelMCBundleUIHandler*>> buttons;
    for (const auto& [id, prefab] : prefabNameByBundleID) {
        auto* button = QelResourceManager::GetResource(prefab)->Copy(holder)->Get<QelMCBundleUIHandler>();
        if (!button) {
            LogError("The template ", prefab, " is no bundle button");
            continue;
        }
        // The ID has to be there before Initialize, which looks the bundle up by it. Calling
        // Initialize here also hands over the group, which OnStart could not do.
        button->bundleID = id;
        button->Initialize(this);
        buttons.emplace_back(id, button);
    }
    // Labels wait until all buttons are made, because one without a child property goes to each of
    // them. They are applied in the lesson's order, so a later label replaces an earlier one with
    // the same text name.
    for (const MCLabel& label : labelsForChildren) {
        const std::string& child = label.properties.Get("child");
        bool found = false;
        for (const auto& [id, button] : buttons) {
            if (label.properties.Has("child") && id != child) continue;
            button->AddTextLabel(label.properties.Get("text"), label.content);
            found = true;
        }
        if (!found) LogError("Could not find child card for label ", child);
    }
}

void Group::RefreshGroupUI() { LogInfo("**************** Ought to refresh group UI for ", title ? title->Text() : ""); }
