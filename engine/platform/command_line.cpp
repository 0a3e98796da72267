#include "engine/platform/command_line.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/platform/picture.h"

static bool SetText(std::string& field, const std::string& value) {
    field = value;
    return !value.empty();
}

static bool SetCount(int& field, const std::string& value) {
    field = ParseInt(value).value_or(0);
    return field > 0;
}

static bool SetSize(Int2& field, const std::string& value) {
    const auto sides = Split(value, 'x');
    if (sides.size() != 2) return false;
    field = {ParseInt(sides[0]).value_or(0), ParseInt(sides[1]).value_or(0)};
    return std::min(field.x, field.y) > 0 && std::max(field.x, field.y) <= kMaxPictureSide;
}

struct Option {
    const char* name;
    const char* value;  // what has to follow; null for a switch
    const char* help;
    bool (*take)(CommandLine&, const std::string& value);
};

static constexpr Option kOptions[] = {
    {"--scene", "NAME", "opens this scene", [](auto& line, auto& value) { return SetText(line.scene, value); }},
    {"--template", "NAME", "shows this template alone",
     [](auto& line, auto& value) { return SetText(line.templateName, value); }},
    {"--experience", "NAME", "starts this lesson",
     [](auto& line, auto& value) { return SetText(line.experience, value); }},
    {"--step", "NUMBER", "starts the lesson at this step, counted from 1",
     [](auto& line, auto& value) { return SetCount(line.step, value); }},
    {"--shot", "FILE.png", "saves a picture of the last frame",
     [](auto& line, auto& value) { return SetText(line.shot, value); }},
    {"--frames", "NUMBER", "ends after so many frames",
     [](auto& line, auto& value) { return SetCount(line.frames, value); }},
    {"--size", "1280x720", "width and height of the window in pixels",
     [](auto& line, auto& value) { return SetSize(line.size, value); }},
    {"--language", "CODE", "uses this language, such as pt-BR",
     [](auto& line, auto& value) { return SetText(line.language, value); }},
    {"--data", "FOLDER", "keeps everything in this folder, not in the user's own",
     [](auto& line, auto& value) { return SetText(line.data, value); }},
    {"--check", nullptr, "reads all data files, reports their faults and ends",
     [](auto& line, auto&) { return line.check = true; }},
    {"--help", nullptr, "shows this list", [](auto& line, auto&) { return line.help = true; }},
};

std::optional<CommandLine> ParseCommandLine(const std::vector<std::string>& arguments, std::string& error) {
    CommandLine line;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        const auto option = std::ranges::find_if(kOptions, [&](const Option& each) { return name == each.name; });
        if (option == std::end(kOptions)) {
            error = Concat("There is no option \"", name, "\". --help lists them.");
            return {};
        }
        const bool hasValue = option->value && i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
        const std::string value = hasValue ? arguments[++i] : "";
        if (option->take(line, value)) continue;
        error =
            Concat(name, " needs a value like ", option->value, hasValue ? Concat(", not \"", value, "\"") : "", ".");
        return {};
    }
    return line;
}

std::string CommandLineHelp() {
    std::string help = "./run opens Vossara. Options:\n";
    for (const Option& option : kOptions) {
        std::string start = Concat("  ", option.name, " ", option.value ? option.value : "");
        start.resize(24, ' ');
        help += start + option.help + "\n";
    }
    return help;
}
