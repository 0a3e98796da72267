/*
 * Reads the triggers of one kind for the loaded scene: a missing text gives an empty list, and a
 * trigger without an id is logged and left out.
 */
#include "scene_lessons/interface/popups/step_triggers.h"

#include "engine/data/xml.h"
#include "foundation/core/package_resources.h"
#include "scene_lessons/framework/scene_loading.h"

std::vector<StepTrigger> ReadStepTriggers(const std::string& kind) {
    // Nothing is put between kind and scene: "Exams/" and "Trial" give "Translation/Exams/Trial".
    const std::string path = Concat("Translation/", kind, ZorSceneManager::loadedLevelName());
    const auto file = ZorResources::Find<TextAsset>(path);
    if (!file) return {};
    const XmlDocument document = XmlDocument::Parse(file->text);
    if (!document.Root()) LogError(path, ", line ", document.ErrorLine(), ": ", document.Error());

    std::vector<StepTrigger> triggers;
    for (XmlElement element : document.Root().All("trigger")) {
        StepTrigger trigger{.id = std::string(element.Attribute("id"))};
        if (trigger.id.empty()) {
            LogError(path, ", line ", document.LineOf(element), ": a trigger without id is left out");
            continue;
        }
        // Without the attribute the type stays "default"; an empty attribute replaces it.
        if (element.Has("type")) trigger.type = element.Attribute("type");
        for (XmlElement step : element.Children("step")) trigger.steps.push_back(document.InnerMarkup(step));
        triggers.push_back(std::move(trigger));
    }
    return triggers;
}
