/*
 * Turns JSON text into a tree of values and back. Parse lets the nlohmann parser send its events
 * to a JsonReader, which builds the tree directly, without a document of the library in between.
 * Getters look at the kind held and fall back to a shared empty value, so lookups can be chained
 * without checks. Numbers stay as digits from reading to writing and are converted only when asked
 * for. Write walks the tree recursively, which the depth limit of the reader keeps short for
 * parsed values.
 */
#include "engine/content/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/core/text.h"

Json::Json() = default;
Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json& Json::operator=(const Json& other) = default;
Json& Json::operator=(Json&& other) noexcept = default;
Json::~Json() = default;

// ---- reading ----

// Takes the parser's events and puts the values together.
struct JsonReader : nlohmann::json_sax<nlohmann::json> {
    // Copying, writing and destroying a value recurse once per level, so the depth must have a
    // bound. 200 containers inside each other pass, the 201st ends the reading.
    static constexpr size_t kDeepest = 200;  // deeper ones only try to break us

    Json result;
    std::string problem;
    // These point into the vectors of their parents. They stay valid because only the innermost
    // container grows: a parent gets its next value after the child was taken off, and `result`
    // stays where it is.
    std::vector<Json*> open;  // the containers around the next value
    std::string name;

    // Stores a value where the parser stands: as the whole result, as the next item of an array,
    // or as a member under the last name read. Members are appended without a search, so a name
    // that comes twice is kept twice.
    bool Put(Json value, bool isContainer = false) {
        Json* place = &result;
        if (!open.empty() && open.back()->IsArray()) {
            place = &std::get<Json::ItemList>(open.back()->value_).emplace_back();
        } else if (!open.empty()) {
            auto& members = std::get<Json::MemberList>(open.back()->value_);
            place = &members.emplace_back(name, Json()).second;
        }
        *place = std::move(value);
        // Must be the address inside the parent, not that of `value`, as later items are added
        // through it.
        if (isContainer) open.push_back(place);
        if (open.size() > kDeepest) problem = "is nested too deeply";
        // False makes the parser stop at once, with the reason left in `problem`.
        return problem.empty();
    }

    bool null() override { return Put({}); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(number_integer_t value) override { return Put(value); }
    bool number_unsigned(number_unsigned_t value) override { return Put(value); }
    // Keeps the text of the number and not the double, so that 1.10 isn't written back as 1.1.
    bool number_float(number_float_t, const string_t& text) override { return Put(Json(Json::Digits{text})); }
    bool string(string_t& value) override { return Put(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Put(Json::Object(), true); }
    bool start_array(size_t) override { return Put(Json::Array(), true); }
    bool key(string_t& value) override {
        name = std::move(value);
        return true;
    }
    bool end_object() override {
        open.pop_back();
        return true;
    }
    bool end_array() override { return end_object(); }
    bool parse_error(size_t position, const std::string&, const nlohmann::detail::exception&) override {
        problem = Concat("is no JSON at character ", position);
        return false;
    }
};

Json Json::Parse(std::string_view text, std::string* error) {
    JsonReader reader;
    if (nlohmann::json::sax_parse(text, &reader) && reader.problem.empty()) return std::move(reader.result);
    if (error) *error = reader.problem;
    return {};
}

// One constant for each type, living as long as the program, so that getters can return a
// reference even when there is nothing to refer to.
template <class Wanted>
static const Wanted& Empty() {
    static const Wanted empty{};
    return empty;
}

const std::string& Json::Text() const {
    const auto* text = std::get_if<std::string>(&value_);
    return text ? *text : Empty<std::string>();
}

double Json::Number() const {
    const auto* digits = std::get_if<Digits>(&value_);
    return digits ? ParseDouble(digits->text).value_or(0) : 0;
}

int64_t Json::Int() const {
    const auto* digits = std::get_if<Digits>(&value_);
    if (!digits) return 0;
    int64_t whole = 0;
    const char* end = digits->text.data() + digits->text.size();
    // Whole numbers are read straight from the digits, since a double is exact only up to 2^53.
    // With a fraction or an exponent the reading stops before the end: 2.5e3 stops at the point
    // and goes through Number() to 2500.
    if (std::from_chars(digits->text.data(), end, whole).ptr == end) return whole;
    constexpr double kExact = 9e15;
    // Casting a double that int64_t can't hold is undefined, so the value is limited first; the
    // cast then cuts off the fraction, and 2.9 gives 2.
    return int64_t(std::clamp(Number(), -kExact, kExact));
}

bool Json::Truth() const {
    const auto* truth = std::get_if<bool>(&value_);
    return truth && *truth;
}

const std::vector<Json>& Json::Items() const {
    const auto* items = std::get_if<ItemList>(&value_);
    return items ? *items : Empty<ItemList>();
}

const std::vector<Json::Member>& Json::Members() const {
    const auto* members = std::get_if<MemberList>(&value_);
    return members ? *members : Empty<MemberList>();
}

const Json& Json::operator[](std::string_view name) const {
    // Goes through the members in order, so the first wins when a name comes twice. The cost grows
    // with their number.
    for (const Member& member : Members()) {
        if (member.first == name) return member.second;
    }
    return Empty<Json>();
}

bool Json::Has(std::string_view name) const {
    return std::ranges::any_of(Members(), [&](const Member& member) { return member.first == name; });
}

// ---- writing ----

Json& Json::Set(std::string_view name, Json value) {
    // A value of another kind is dropped here, not kept as a member.
    if (!IsObject()) value_ = MemberList();
    auto& members = std::get<MemberList>(value_);
    const auto found = std::ranges::find(members, name, &Member::first);
    if (found == members.end()) {
        members.emplace_back(name, std::move(value));
    } else {
        found->second = std::move(value);
    }
    return *this;
}

Json& Json::Add(Json value) {
    if (!IsArray()) value_ = ItemList();
    std::get<ItemList>(value_).push_back(std::move(value));
    return *this;
}

std::string Json::WriteNumber(double value) {
    // JSON has no way to write infinity or NaN.
    return std::isfinite(value) ? FormatNumber(value) : "0";
}
// A float needs its own way: widened to double, 0.1f would be written with the digits of
// 0.10000000149.
std::string Json::WriteNumber(float value) {
    return std::isfinite(value) ? FormatNumber(value) : "0";
}

static std::string Quoted(const std::string& text) {
    // Bytes that aren't UTF-8 become U+FFFD; by default the library would throw. Other characters
    // beyond ASCII stay as they are.
    return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void Json::Append(std::string& to, std::string_view comma) const {
    std::string_view between;
    if (IsArray()) {
        to += '[';
        for (const Json& item : Items()) {
            // `between` is empty before the first item and the comma from then on, so none is left
            // at the end.
            to += std::exchange(between, comma);
            item.Append(to, comma);
        }
        to += ']';
    } else if (IsObject()) {
        to += '{';
        for (const auto& [name, value] : Members()) {
            to += Concat(std::exchange(between, comma), Quoted(name), ":");
            value.Append(to, comma);
        }
        to += '}';
    } else if (const auto* digits = std::get_if<Digits>(&value_)) {
        to += digits->text;
    } else {
        to += IsText() ? Quoted(Text()) : IsNull() ? "null" : Truth() ? "true" : "false";
    }
}

std::string Json::Write(Style style) const {
    std::string text;
    Append(text, style == Style::Compact ? "," : ", ");
    return text;
}
