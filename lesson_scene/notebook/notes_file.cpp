#include "lesson_scene/notebook/notes_file.h"

#include <algorithm>

#include "engine/core/text.h"

static constexpr std::string_view kText = "[Note]", kPicture = "[Img]";

static bool IsMarker(std::string_view line) { return line.starts_with(kText) || line.starts_with(kPicture); }

// A learner may write a line that looks like a marker. It gets a "\" in front, and one that already has some gets another.
static bool LooksLikeMarker(std::string_view line) {
    const size_t start = line.find_first_not_of('\\');
    return start != line.npos && IsMarker(line.substr(start));
}

std::vector<StepNote> ReadStepNotes(std::string_view text) {
    std::vector<StepNote> notes;
    StepNote note{true, ""};  // what stands before the first marker counts as a picture
    const auto close = [&] {
        if (!note.content.empty()) notes.push_back(note);
        note.content.clear();
    };
    for (std::string_view line : Split(Trim(text), '\n')) {
        if (IsMarker(line)) {
            close();
            note.isPicture = line.starts_with(kPicture);
            continue;
        }
        if (!note.isPicture && line.starts_with('\\') && LooksLikeMarker(line)) line.remove_prefix(1);
        if (!note.content.empty()) note.content += '\n';
        note.content += line;
    }
    close();
    return notes;
}

std::string WriteStepNotes(const std::vector<StepNote>& notes) {
    std::string text;
    for (const StepNote& note : notes) {
        text += note.isPicture ? kPicture : kText;
        for (std::string_view line : Split(note.content, '\n')) {
            text += '\n';
            if (!note.isPicture && LooksLikeMarker(line)) text += '\\';
            text += line;
        }
        text += '\n';
    }
    return text;
}
