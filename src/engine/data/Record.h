#pragma once

// A record is described once, beside its type:
//
//     struct PassLevelCondition { int levelID = 0; int oneValue = 5; };
//     template <class F> void Describe(F& f, PassLevelCondition& r) {
//         f("levelID", r.levelID);
//         f("oneValue", r.oneValue);
//     }
//
// That gives reading, writing in this order, comparing and printing. Fields may be numbers, enums (as numbers), texts,
// records, and vectors, maps, optionals and shared pointers of those. Any other type joins by its own pair of
// `bool ReadJson(const Json&, T&)` and `Json WriteJson(const T&)`.

#include "engine/base/Math.h"
#include "engine/base/Strings.h"
#include "engine/data/Json.h"

#include <map>
#include <memory>

namespace vistrel {

// False when the value is of the wrong kind; the target then stays as it was.
bool ReadJson(const Json& json, bool& value);
bool ReadJson(const Json& json, int& value);
bool ReadJson(const Json& json, int64_t& value);
bool ReadJson(const Json& json, float& value);
bool ReadJson(const Json& json, double& value);
bool ReadJson(const Json& json, std::string& value);
bool ReadJson(const Json& json, Json& value);
bool ReadJson(const Json& json, Vec2& value);   // [x, y], or one number for both
bool ReadJson(const Json& json, Vec3& value);   // [x, y, z]
bool ReadJson(const Json& json, Insets& value); // [left, top, right, bottom], or one number for all
bool ReadJson(const Json& json, Color& value);  // as Color::Parse
Json WriteJson(const Vec2& value);
Json WriteJson(const Vec3& value);
Json WriteJson(const Insets& value);
Json WriteJson(const Color& value);

// For enums that people write by name: their ReadJson and WriteJson forward here with the names in order.
bool ReadChoice(const Json& json, std::span<const std::string_view> names, int& index);
template <class Enum> bool ReadChoice(const Json& json, std::span<const std::string_view> names, Enum& value) {
    int index = static_cast<int>(value);
    const bool known = ReadChoice(json, names, index);
    value = static_cast<Enum>(index);
    return known;
}

// Collects unknown keys and values of the wrong kind, each with its place. For our own content; saves are read without.
class ReadProblems {
public:
    void Enter(std::string_view key) { path.emplace_back(key); }
    void Leave() { path.pop_back(); }
    void AddWrongKind(const Json& value);
    void AddUnknownKeys(const Json& object, std::span<const std::string_view> knownKeys);

    std::vector<std::string> lines;

private:
    std::vector<std::string> path;
};

template <class T> void FromJson(const Json& json, T& value, ReadProblems* problems = nullptr);
template <class T> Json ToJson(const T& value);

namespace detail {

template <class T, template <class...> class Kind> constexpr bool isA = false;
template <template <class...> class Kind, class... T> constexpr bool isA<Kind<T...>, Kind> = true;

template <class T> constexpr bool isNullable = isA<T, std::optional> || isA<T, std::shared_ptr>;

// std::map, or a vector of pairs where the stored order matters.
template <class T> constexpr bool isMap = isA<T, std::map>;
template <class K, class V> constexpr bool isMap<std::vector<std::pair<K, V>>> = true;

template <class T> void ReadMember(const Json& json, std::string_view key, T& value, ReadProblems* problems) {
    if (problems)
        problems->Enter(key);
    FromJson(json, value, problems);
    if (problems)
        problems->Leave();
}

struct FieldReader {
    template <class T> void operator()(std::string_view key, T& field) {
        if (const Json* member = Find(key))
            ReadMember(*member, key, field, problems);
    }
    const Json* Find(std::string_view key);

    const Json& object;
    ReadProblems* problems;
    std::vector<std::string_view> keys;
};

struct FieldWriter {
    template <class T> void operator()(std::string_view key, const T& field) { object.Set(key, ToJson(field)); }

    Json object = Json::Object();
};

template <class T> void ReadMap(const Json& json, T& map, ReadProblems* problems) {
    using Key = std::remove_const_t<typename T::value_type::first_type>;
    std::vector<std::pair<Key, typename T::value_type::second_type>> entries;
    for (const auto& [key, member] : json.Entries()) {
        typename T::value_type::second_type item{};
        ReadMember(member, key, item, problems);
        if constexpr (std::same_as<Key, std::string>)
            entries.emplace_back(key, std::move(item));
        else if (const auto number = ParseInt(key))
            entries.emplace_back(static_cast<Key>(*number), std::move(item));
    }
    map = T(std::make_move_iterator(entries.begin()), std::make_move_iterator(entries.end()));
}

template <class T> void ReadList(const Json& json, std::vector<T>& list, ReadProblems* problems) {
    list.clear();
    for (const Json& element : json.Items()) {
        T item{};
        ReadMember(element, problems ? std::to_string(list.size()) : "", item, problems);
        // A hole in a list of shared records would be a null pointer for every reader to trip over.
        if constexpr (isA<T, std::shared_ptr>)
            if (!item)
                continue;
        list.push_back(std::move(item));
    }
}

template <class T> bool Read(const Json& json, T& value, ReadProblems* problems) {
    if constexpr (requires { ReadJson(json, value); }) {
        return ReadJson(json, value);
    } else if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(json.AsInt(static_cast<int>(value)));
        return json.IsNumber();
    } else if constexpr (isNullable<T>) {
        auto item = value ? *value : std::remove_cvref_t<decltype(*value)>{};
        if (!Read(json, item, problems))
            return false;
        if constexpr (isA<T, std::optional>)
            value = std::move(item);
        else
            value = std::make_shared<decltype(item)>(std::move(item));
        return true;
    } else if constexpr (isMap<T>) {
        if (json.IsObject())
            ReadMap(json, value, problems);
        return json.IsObject();
    } else if constexpr (isA<T, std::vector>) {
        if (json.IsArray())
            ReadList(json, value, problems);
        return json.IsArray();
    } else {
        FieldReader reader{json, problems};
        Describe(reader, value);
        if (problems)
            problems->AddUnknownKeys(json, reader.keys);
        return json.IsObject();
    }
}

} // namespace detail

// What is absent, null or of the wrong kind keeps the value that it has; only an optional is emptied by null.
template <class T> void FromJson(const Json& json, T& value, ReadProblems* problems) {
    if (json.IsNull()) {
        if constexpr (detail::isA<T, std::optional>)
            value.reset();
    } else if (!detail::Read(json, value, problems) && problems) {
        problems->AddWrongKind(json);
    }
}

template <class T> T FromJson(const Json& json) {
    T value{};
    FromJson(json, value);
    return value;
}

// None when the text is not JSON, or not of the record's kind.
template <class T> std::optional<T> ParseRecord(std::string_view text) {
    const std::optional<Json> json = Json::Parse(text);
    T value{};
    if (!json || !detail::Read(*json, value, nullptr))
        return std::nullopt;
    return value;
}

template <class T> Json ToJson(const T& value) {
    if constexpr (std::is_arithmetic_v<T> || std::same_as<T, std::string> || std::same_as<T, Json>) {
        return value;
    } else if constexpr (requires { WriteJson(value); }) {
        return WriteJson(value);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<int64_t>(value);
    } else if constexpr (detail::isNullable<T>) {
        return value ? ToJson(*value) : Json();
    } else if constexpr (detail::isMap<T>) {
        Json::Members members;
        for (const auto& [key, item] : value)
            members.emplace_back(Concat(key), ToJson(item));
        return Json::Object(std::move(members));
    } else if constexpr (detail::isA<T, std::vector>) {
        Json::Array items;
        for (const typename T::value_type& item : value)
            items.push_back(ToJson(item));
        return items;
    } else {
        detail::FieldWriter writer;
        Describe(writer, const_cast<T&>(value)); // one description serves both ways; the writer only reads
        return std::move(writer.object);
    }
}

template <class T> std::string ToJsonText(const T& value) {
    return ToJson(value).Dump();
}
template <class T> bool SameRecord(const T& a, const T& b) {
    return ToJson(a) == ToJson(b);
}

} // namespace vistrel
