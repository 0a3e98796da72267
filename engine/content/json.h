#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

// A JSON value. Members keep their order. What is missing, or of another kind than asked for, reads as empty, so that
// the answers of servers need no checks:
//
//   const Json reply = Json::Parse(request.Text());
//   email = reply["user"]["email"].Text();
class Json {
public:
    using Member = std::pair<std::string, Json>;

    Json();  // null
    Json(const Json& other);
    Json(Json&& other) noexcept;
    Json& operator=(const Json& other);
    Json& operator=(Json&& other) noexcept;
    ~Json();
    Json(bool value) : value_(value) {}
    Json(std::string value) : value_(std::move(value)) {}
    Json(std::string_view value) : value_(std::string(value)) {}
    Json(const char* value) : value_(std::string(value)) {}
    template <class Number>
    requires(std::is_arithmetic_v<Number> && !std::is_same_v<Number, bool>) Json(Number value)
        : value_(Digits{WriteNumber(value)}) {}

    static Json Object(std::initializer_list<Member> members = {}) { return Json(MemberList(members)); }
    static Json Array(std::vector<Json> items = {}) { return Json(std::move(items)); }

    // Null when the text isn't JSON; `error` then says why.
    static Json Parse(std::string_view text, std::string* error = nullptr);

    bool IsNull() const { return value_.index() == 0; }
    bool IsText() const { return std::holds_alternative<std::string>(value_); }
    bool IsNumber() const { return std::holds_alternative<Digits>(value_); }
    bool IsArray() const { return std::holds_alternative<ItemList>(value_); }
    bool IsObject() const { return std::holds_alternative<MemberList>(value_); }

    const std::string& Text() const;
    double Number() const;
    int64_t Int() const;
    bool Truth() const;
    const std::vector<Json>& Items() const;
    const std::vector<Member>& Members() const;
    const Json& operator[](std::string_view name) const;
    bool Has(std::string_view name) const;

    Json& Set(std::string_view name, Json value);  // makes it an object; a member of that name keeps its place
    Json& Add(Json value);                         // makes it an array

    enum class Style { Compact, BlankAfterComma };
    std::string Write(Style style = Style::Compact) const;

private:
    struct Digits {
        std::string text;  // as it was written, so that nothing is lost on the way through
    };
    using ItemList = std::vector<Json>;
    using MemberList = std::vector<Member>;
    friend struct JsonReader;

    explicit Json(ItemList items) : value_(std::move(items)) {}
    explicit Json(MemberList members) : value_(std::move(members)) {}
    explicit Json(Digits digits) : value_(std::move(digits)) {}

    static std::string WriteNumber(double value);
    static std::string WriteNumber(float value);
    template <class Integer>
    requires std::is_integral_v<Integer>
    static std::string WriteNumber(Integer value) { return std::to_string(value); }
    void Append(std::string& to, std::string_view comma) const;

    std::variant<std::monostate, bool, Digits, std::string, ItemList, MemberList> value_;
};
