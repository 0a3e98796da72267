#include "engine/data/theme.h"

#include <functional>
#include <map>
#include <vector>

#include "engine/core/log.h"
#include "engine/data/problem.h"
#include "engine/data/resources.h"
#include "engine/data/xml.h"

namespace {

using Values = std::map<std::string, std::string, std::less<>>;

struct Theme {
    std::map<std::string, Values, std::less<>> variants;  // "" holds for all that say nothing else
    std::string file;
    bool isRead = false;
};

}  // namespace

static Theme theme;
static std::string current;

const std::string& CurrentThemeVariant() { return current; }
ThemeVariant::ThemeVariant(std::string_view name) : outer_(std::exchange(current, std::string(name))) {}
ThemeVariant::~ThemeVariant() { current = std::move(outer_); }

static const std::string* Find(std::string_view name) {
    for (std::string_view variant : {std::string_view(current), std::string_view()}) {
        const auto values = theme.variants.find(variant);
        if (values == theme.variants.end()) continue;
        const auto value = values->second.find(name);
        if (value != values->second.end()) return &value->second;
    }
    return nullptr;
}

std::optional<std::string> ThemeValue(std::string_view name) {
    if (!theme.isRead) {
        const auto found = FindResource("theme", ".xml");
        const auto file = found ? found->Read() : std::nullopt;
        ReadTheme(file ? file->bytes : "<theme/>", file ? file->path : "theme.xml");
    }
    constexpr int kLongestChain = 20;
    const std::string* value = Find(name);
    for (int i = 0; value && value->starts_with('@'); ++i) {
        if (i == kLongestChain) {
            ReportProblem(theme.file, 0, Concat("@", name, " leads back to itself"));
            return {};
        }
        value = Find(std::string_view(*value).substr(1));
    }
    if (!value) return {};
    return *value;
}

Color ThemeColor(std::string_view name) {
    const auto value = ThemeValue(name);
    const auto color = value ? ParseColor(*value) : std::nullopt;
    if (!color) LogError("Theme: no colour ", name);
    return color.value_or(Color{});
}

float ThemeNumber(std::string_view name) {
    const auto value = ThemeValue(name);
    const auto number = value ? ParseNumber(*value) : std::nullopt;
    if (!number) LogError("Theme: no number ", name);
    return number.value_or(0.0f);
}

void ReadTheme(std::string text, const std::string& file) {
    theme = {.file = file, .isRead = true};
    const XmlDocument document = XmlDocument::Parse(std::move(text));
    const XmlElement root = document.Root();
    if (!root) return ReportProblem(file, document.ErrorLine(), document.Error());
    if (root.Name() != "theme") ReportProblem(file, document.LineOf(root), Concat("found <", root.Name(), ">; expected <theme>"));
    for (const XmlElement group : root.Children()) {
        const std::string variant(group.Attribute("variant"));
        for (XmlAttribute value = group.FirstAttribute(); value; value = value.Next()) {
            if (value.Name() == "variant") continue;
            const bool isNew = theme.variants[variant].emplace(value.Name(), value.Value()).second;
            if (!isNew) ReportProblem(file, document.LineOf(group, value.Name()), Concat(value.Name(), " is there twice"));
        }
    }
}

void ForgetTheme() { theme = {}; }

void CheckTheme() {
    const auto variants = theme.variants;
    for (const auto& [variant, values] : variants) {
        const ThemeVariant current(variant);
        for (const auto& [name, value] : values) {
            if (!ThemeValue(name)) ReportProblem(theme.file, 0, Concat(name, " is \"", value, "\", which the theme doesn't have"));
        }
    }
}
