#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/color.h"

// Colours, sizes and times of the whole look, from data/theme.xml. Files write "@name" for such a value.
std::optional<std::string> ThemeValue(std::string_view name);  // in the current variant
Color ThemeColor(std::string_view name);                       // an unknown one is logged
float ThemeNumber(std::string_view name);

// Which of the theme's variants holds: none is the light one, "dark" stands around 3D. What is read while
// this object lives takes it; in files the attribute theme="dark" of an object holds for it and all below.
class ThemeVariant {
public:
    explicit ThemeVariant(std::string_view name);
    ~ThemeVariant();
    ThemeVariant(const ThemeVariant&) = delete;
    ThemeVariant& operator=(const ThemeVariant&) = delete;

private:
    std::string outer_;
};
const std::string& CurrentThemeVariant();

void ReadTheme(std::string text, const std::string& file);  // takes the place of the one before
void ForgetTheme();                                         // the file is read anew when next asked
void CheckTheme();                                          // reports values that name unknown ones
