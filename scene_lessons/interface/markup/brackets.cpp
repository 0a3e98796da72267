/*
 * Cuts values out of bracketed author text by plain searching, without nesting, and copies style
 * templates by name. BracketField builds on AllBetween and keeps its first find.
 */
#include "scene_lessons/interface/markup/brackets.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/files.h"
#include "foundation/core/style_manager.h"

std::vector<std::string> AllBetween(std::string_view text, std::string_view open, std::string_view close) {
    std::vector<std::string> values;
    for (size_t at = text.find(open); at != text.npos; at = text.find(open, at)) {
        // Searching from start + 1 keeps values from being empty: with "[a:" and "]", the text
        // "[a:]x]" gives "]x".
        const size_t start = at + open.size(), end = text.find(close, start + 1);
        if (end == text.npos) break;
        const std::string_view value = text.substr(start, end - start);
        if (value.find('\n') != value.npos) {
            // Goes on right behind this opening text, so that in "[a:x\n[a:y]" the second one is
            // still found and gives y.
            at = start;
            continue;
        }
        values.emplace_back(value);
        at = end + close.size();
    }
    return values;
}

std::string BracketField(std::string_view line, std::string_view name) {
    const auto values = AllBetween(line, Concat('[', name, ':'), "]");
    return values.empty() ? "" : values.front();
}

std::string Without(std::string text, std::string_view part) { return ReplaceAll(std::move(text), part, ""); }

std::string BracesToTags(std::string text) {
    std::ranges::replace(text, '{', '<');
    std::ranges::replace(text, '}', '>');
    return text;
}

SceneObject* CopyOfStyleTemplate(const std::string& name, SceneObject* parent) {
    // Checked before the style is asked, since the name may come from a lesson's text.
    if (!PathInside("style", name)) {
        LogWarning("No name of a template: ", name);
        return nullptr;
    }
    const SceneObject* original = StyleManager::GetResource(name);
    return original ? original->Copy(parent) : nullptr;
}
