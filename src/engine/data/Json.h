#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace vistrel {

// A JSON value. Objects keep their order and integers stay apart from reals. Reading never fails: what is missing is
// null, and what is of the wrong kind gives the fallback.
class Json {
public:
    using Array = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;

    Json();
    Json(std::nullptr_t);
    Json(bool flag);
    Json(int64_t integer);
    template <std::integral T> Json(T integer) : Json(static_cast<int64_t>(integer)) {}
    Json(double real);
    // Takes the float's shortest decimals, so that 0.1f is written as 0.1.
    Json(float real);
    Json(std::string text);
    Json(std::string_view text);
    Json(const char* text);
    Json(Array items);
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(Json other) noexcept;
    ~Json();

    static Json Object(Members members = {});

    // Comments are allowed. On failure `error` gets the line, the column and the reason.
    static std::optional<Json> Parse(std::string_view text, std::string* error = nullptr);
    // Null when the text is broken, which is logged as an error of `source`.
    static Json ParseOrLog(std::string_view text, std::string_view source);

    // Compact, or indented by that many spaces. Reals always have a fraction.
    std::string Dump(int indent = 0) const;

    bool IsNull() const { return value.index() == 0; }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsInteger() const { return std::holds_alternative<int64_t>(value); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(value); }
    bool IsString() const { return std::holds_alternative<std::string>(value); }
    bool IsArray() const { return std::holds_alternative<Array>(value); }
    bool IsObject() const { return std::holds_alternative<Members>(value); }

    bool AsBool(bool fallback = false) const;
    // A real is cut to its whole part; a number out of range gives the fallback.
    int AsInt(int fallback = 0) const;
    int64_t AsInt64(int64_t fallback = 0) const;
    float AsFloat(float fallback = 0) const;
    double AsDouble(double fallback = 0) const;
    std::string AsString(std::string_view fallback = {}) const;
    // Empty for every other kind.
    const Array& Items() const;
    const Members& Entries() const;

    const Json* Find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;
    const Json& At(size_t index) const;

    // These turn a value of another kind into an object or an array first.
    Json& Set(std::string_view key, Json member);
    Json& Push(Json item);
    // The same for changing what is in there. A new member is null at first.
    Json& Member(std::string_view key);
    Array& List();
    // Two objects are merged key by key, all the way down; anything else is replaced.
    void Overlay(const Json& other);

    bool operator==(const Json& other) const;

private:
    friend class JsonBuilder;

    std::variant<std::monostate, bool, int64_t, double, std::string, Array, Members> value;
};

} // namespace vistrel
