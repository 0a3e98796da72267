#pragma once
#include <string>

// What the editors open next. Menus set it and load the scene "ExperienceEditor" or "ModelEditor". Texts that authors read
// come with the scene: it hands "Terms/core__authoring" to a QelTranslationForceLoadFile, as the menus do.
struct EditorSelection {
    static inline std::string experience;          // id of an item of the library in use
    static inline std::string experienceLanguage;  // of the text to write
    static inline int step = 0;                    // where the lesson editor begins, from 0; once
    static inline std::string model;               // id; "" for a new one
};
