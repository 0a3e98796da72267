#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"

// What authors write between brackets: "[Button:Start][Title:Go on]", "[td]three[/td]". A value has at least one letter,
// ends at the next closing text and lies on one line.
std::vector<std::string> AllBetween(std::string_view text, std::string_view open, std::string_view close);

// The value of the first "[Name:value]"; "" where there is none.
std::string BracketField(std::string_view line, std::string_view name);

std::string Without(std::string text, std::string_view part);  // wherever it stands

// Tags of labels are written with braces: {b}bold{/b}.
std::string BracesToTags(std::string text);

// A copy of the style's template of that name. Names may come from texts: none leads out of the style's folder.
SceneObject* CopyOfStyleTemplate(const std::string& name, SceneObject* parent = nullptr);
