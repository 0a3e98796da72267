#pragma once
#include <string>

// What the lesson viewer opens next. Menus set it and load the viewer's scene; it stays until it is changed.
struct ViewerSelection {
    static inline std::string experience = "SolarSystem";  // package id
    static inline std::string language;    // "" for the app's own
    static inline std::string returnScene = "ExperienceCreatorMenu";
};
