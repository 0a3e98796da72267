#pragma once
#include <string>
#include <string_view>
#include <vector>

// The file that holds the notes of one step: each begins with a line "[Note]" or "[Img]", and its text or the path of its
// picture follows.
struct StepNote {
    bool isPicture = false;
    std::string content;
    bool operator==(const StepNote&) const = default;
};

std::vector<StepNote> ReadStepNotes(std::string_view text);
std::string WriteStepNotes(const std::vector<StepNote>& notes);
