#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/math/vector.h"

// What the app was asked for at its start. Empty texts and zeros: not asked for.
struct CommandLine {
    std::string scene;         // opens this scene
    std::string templateName;  // or shows this template alone
    std::string experience;    // or opens the lesson in this file,
    int step = 0;              // at this step, counted from 1
    std::string shot;          // file for a picture of the last frame
    int frames = 0;            // ends after so many
    Int2 size{0};
    std::string language;
    std::string data;    // folder in place of the user's own
    bool check = false;  // reads all data files, reports their faults and ends
    bool help = false;
};

// `arguments` without the program's name. Gives nothing, and what is wrong, for those that can't be followed.
std::optional<CommandLine> ParseCommandLine(const std::vector<std::string>& arguments, std::string& error);
std::string CommandLineHelp();
