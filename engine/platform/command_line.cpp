/*
 * Turns the program's arguments into a CommandLine, and builds the help text from the same table
 * of options. Each row points to a member of CommandLine, and the type of that member picks the
 * Set overload that reads and judges the value. Parsing stops at the first argument that can't be
 * followed, so a caller gets either a whole CommandLine or an error text.
 */
#include "engine/platform/command_line.h"

#include <algorithm>
#include <variant>

#include "engine/core/text.h"
#include "engine/platform/picture.h"

static bool Set(bool& field, const std::string&) {
    return field = true;
}

static bool Set(std::string& field, const std::string& value) {
    field = value;
    return !value.empty();
}

// Zero is refused along with text that isn't a number, since a zero in CommandLine means not asked
// for.
static bool Set(int& field, const std::string& value) {
    field = ParseInt(value).value_or(0);
    return field > 0;
}

static bool Set(Int2& field, const std::string& value) {
    const auto sides = Split(value, 'x');
    if (sides.size() != 2) return false;
    // "1080x2160" gives 1080 and 2160. A side that isn't a number becomes 0 and fails the check
    // below, as the 0 of "0x5" does.
    field = {ParseInt(sides[0]).value_or(0), ParseInt(sides[1]).value_or(0)};
    return std::min(field.x, field.y) > 0 && std::max(field.x, field.y) <= kMaxPictureSide;
}

struct Option {
    const char* name;
    const char* value;  // what has to follow; null for a switch
    std::variant<bool CommandLine::*, std::string CommandLine::*, int CommandLine::*, Int2 CommandLine::*> field;
    const char* help;
};

static constexpr Option kOptions[] = {
    {"--scene", "NAME", &CommandLine::scene, "opens this scene"},
    {"--template", "NAME", &CommandLine::templateName, "shows this template alone"},
    {"--experience", "FILE", &CommandLine::experience, "opens this lesson, and shows each change of it"},
    {"--step", "NUMBER", &CommandLine::step, "starts the lesson at this step, counted from 1"},
    {"--shot", "FILE.png", &CommandLine::shot, "saves a picture of the last frame"},
    {"--frames", "NUMBER", &CommandLine::frames, "ends after so many frames"},
    {"--size", "1280x720", &CommandLine::size, "width and height of the window in pixels"},
    {"--language", "CODE", &CommandLine::language, "uses this language, such as pt-BR"},
    {"--data", "FOLDER", &CommandLine::data, "keeps everything in this folder, not in the user's own"},
    {"--check", nullptr, &CommandLine::check, "reads all data files, reports their faults and ends"},
    {"--help", nullptr, &CommandLine::help, "shows this list"},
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
        // An argument with two dashes in front is left for the next turn, so --scene --check
        // complains about --scene and doesn't look for a scene called --check.
        const bool hasValue = option->value && i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
        const std::string value = hasValue ? arguments[++i] : "";
        // Set gives true for a switch, so the error below is reached only by options whose value
        // text isn't null.
        if (std::visit([&](auto field) { return Set(line.*field, value); }, option->field)) continue;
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
        // Pads to 24 characters so that the help texts line up; a longer start would be cut.
        start.resize(24, ' ');
        help += start + option.help + "\n";
    }
    return help;
}
