#pragma once

#include <filesystem>
#include <string>
#include <utility>
#include <vector>

namespace vistrel::inline tools {

// A JSON value whose objects keep their order. It spares the rest of the builder the JSON library's large header.
class Json {
public:
    enum class Kind { Null, Boolean, Integer, Real, Text, Array, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(bool value) : kind(Kind::Boolean), number(value) {}
    Json(int value) : kind(Kind::Integer), number(value) {}
    Json(double value) : kind(Kind::Real), number(value) {}
    Json(std::string value) : kind(Kind::Text), text(std::move(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    Json(const Json&);
    Json& operator=(const Json&);
    ~Json();

    static Json Array(const std::vector<Json>& items = {});
    static Json Object(std::vector<Member> members = {});

    // Comments are allowed.
    static Json Read(const std::filesystem::path& file);
    std::string Write() const;

    bool Is(Kind wanted) const { return kind == wanted; }
    double Number() const { return number; }
    const std::string& Text() const { return text; }

    // An array's members have no names.
    const std::vector<Member>& Members() const { return members; }

    // Null when there is no such member.
    const Json& operator[](const std::string& name) const;

    void Add(const Json& item);
    void Set(const std::string& name, const Json& value);

private:
    Kind kind = Kind::Null;
    double number = 0;
    std::string text;
    std::vector<Member> members;
};

} // namespace vistrel::inline tools
