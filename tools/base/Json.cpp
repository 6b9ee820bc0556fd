#include "base/Json.h"

#include "base/ContentError.h"
#include "base/Files.h"

#include <nlohmann/json.hpp>

namespace vistrel::inline tools {
namespace {

using Library = nlohmann::ordered_json;

Json FromLibrary(const Library& value) {
    if (value.is_boolean())
        return value.get<bool>();
    if (value.is_number_integer())
        return value.get<int>();
    if (value.is_number())
        return value.get<double>();
    if (value.is_string())
        return value.get<std::string>();
    if (value.is_null())
        return {};
    Json all = value.is_array() ? Json::Array() : Json::Object();
    for (const auto& member : value.items())
        all.Set(value.is_array() ? "" : member.key(), FromLibrary(member.value()));
    return all;
}

Library ToLibrary(const Json& value) {
    using enum Json::Kind;
    constexpr double Precision = 10000;
    if (value.Is(Boolean))
        return value.Number() != 0;
    if (value.Is(Integer))
        return static_cast<int>(value.Number());
    if (value.Is(Real))
        return std::round(value.Number() * Precision) / Precision + 0.0; // the sum turns -0 into 0
    if (value.Is(Text))
        return value.Text();
    if (value.Is(Null))
        return nullptr;
    Library all = value.Is(Array) ? Library::array() : Library::object();
    for (const auto& [name, member] : value.Members())
        (value.Is(Array) ? all.emplace_back() : all[name]) = ToLibrary(member);
    return all;
}

} // namespace

Json::Json(const Json&) = default;
Json& Json::operator=(const Json&) = default;
Json::~Json() = default;

Json Json::Array(const std::vector<Json>& items) {
    Json array;
    array.kind = Kind::Array;
    for (const Json& item : items)
        array.Add(item);
    return array;
}

Json Json::Object(std::vector<Member> members) {
    Json object;
    object.kind = Kind::Object;
    object.members = std::move(members);
    return object;
}

Json Json::Read(const fs::path& file) {
    const std::string text = ReadFile(file);
    try {
        return FromLibrary(Library::parse(text, nullptr, true, true));
    } catch (const Library::parse_error& error) {
        const auto line = 1 + std::count(text.begin(), text.begin() + std::min(error.byte - 1, text.size()), '\n');
        const std::string message = error.what();
        throw ContentError(file, static_cast<int>(line), "not JSON" + message.substr(message.find(": ")));
    }
}

std::string Json::Write() const {
    return ToLibrary(*this).dump() + "\n";
}

const Json& Json::operator[](const std::string& name) const {
    static const Json Absent;
    const auto found = std::ranges::find(members, name, &Member::first);
    return found == members.end() ? Absent : found->second;
}

void Json::Add(const Json& item) {
    Set("", item);
}

void Json::Set(const std::string& name, const Json& value) {
    members.emplace_back(name, value);
}

} // namespace vistrel::inline tools
