#pragma once
#include <string>
#include <vector>

// What a scene offers at some of its steps: an exam, or the text of a pop-up.
struct StepTrigger {
    std::string id, type = "default";
    std::vector<std::string> steps;
};

// Those of the loaded scene, from "Translation/<kind><scene>". Most scenes have none.
std::vector<StepTrigger> ReadStepTriggers(const std::string& kind);
