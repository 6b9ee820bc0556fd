/*
 * Reads and writes the single values at the leaves of a record, and words the problems found on
 * the way. A reader returns whether the kind was right, and FromJson turns false into a line of
 * ReadProblems when one is given. Scalar readers pass the target's present value as the fallback,
 * which is how it survives a misfit.
 */
#include "engine/data/Record.h"

namespace vistrel {
namespace {

// One number for all, or one each.
bool ReadNumbers(const Json& json, std::initializer_list<float*> targets) {
    // Everything is checked before the first target is written. For a Vec2, [8, 16] gives 8 and
    // 16, a plain 8 gives 8 twice, and [8] or [8, "a"] changes nothing.
    const bool oneEach = json.Items().size() == targets.size() && std::ranges::all_of(json.Items(), &Json::IsNumber);
    if (!oneEach && !json.IsNumber())
        return false;
    size_t index = 0;
    for (float* target : targets)
        *target = (oneEach ? json.At(index++) : json).AsFloat();
    return true;
}

} // namespace

bool ReadJson(const Json& json, bool& value) {
    value = json.AsBool(value);
    return json.IsBool();
}

bool ReadJson(const Json& json, int& value) {
    // 2.7 is read as 2. A number out of range keeps the old value and still returns true, because
    // only the kind is judged.
    value = json.AsInt(value);
    return json.IsNumber();
}

bool ReadJson(const Json& json, int64_t& value) {
    value = json.AsInt64(value);
    return json.IsNumber();
}

bool ReadJson(const Json& json, float& value) {
    value = json.AsFloat(value);
    return json.IsNumber();
}

bool ReadJson(const Json& json, double& value) {
    value = json.AsDouble(value);
    return json.IsNumber();
}

bool ReadJson(const Json& json, std::string& value) {
    value = json.AsString(value);
    return json.IsString();
}

bool ReadJson(const Json& json, Json& value) {
    value = json;
    return true;
}

bool ReadJson(const Json& json, Vec2& value) {
    return ReadNumbers(json, {&value.x, &value.y});
}

bool ReadJson(const Json& json, Insets& value) {
    return ReadNumbers(json, {&value.left, &value.top, &value.right, &value.bottom});
}

bool ReadJson(const Json& json, Color& value) {
    const std::optional<Color> color = Color::Parse(json.AsString());
    value = color.value_or(value);
    return color.has_value();
}

bool ReadJson(const Json& json, Vec3& value) {
    value = {json.At(0).AsFloat(value.x), json.At(1).AsFloat(value.y), json.At(2).AsFloat(value.z)};
    return json.Items().size() == 3;
}

Json WriteJson(const Vec2& value) {
    // Each float goes through the float constructor of Json, so 0.1f is written as 0.1.
    return Json::Array{value.x, value.y};
}

Json WriteJson(const Vec3& value) {
    return Json::Array{value.x, value.y, value.z};
}
Json WriteJson(const Insets& value) {
    return Json::Array{value.left, value.top, value.right, value.bottom};
}
Json WriteJson(const Color& value) {
    return value.Hex();
}

// The position in names becomes the enum's value, so the names must follow the enumerators from 0
// without gaps. An unknown name leaves index alone.
bool ReadChoice(const Json& json, std::span<const std::string_view> names, int& index) {
    const auto found = std::ranges::find(names, json.AsString());
    if (found != names.end())
        index = static_cast<int>(found - names.begin());
    return found != names.end();
}

void ReadProblems::AddWrongKind(const Json& value) {
    constexpr size_t shownLength = 60;
    // The path is the chain of keys and list positions entered so far, as in units.3.speed.
    lines.push_back(Concat(Join(path, "."), ": cannot use ", value.Dump().substr(0, shownLength)));
}

void ReadProblems::AddUnknownKeys(const Json& object, std::span<const std::string_view> knownKeys) {
    for (const auto& [key, member] : object.Entries())
        if (std::ranges::find(knownKeys, key) == knownKeys.end())
            lines.push_back(Concat(Join(path, "."), ": unknown key \"", key, "\""));
}

// A key counts as known even when the object lacks it. The list holds views, so the key's text
// must outlive the reader, as a literal in Describe does.
const Json* detail::FieldReader::Find(std::string_view key) {
    if (problems)
        keys.push_back(key);
    return object.Find(key);
}

} // namespace vistrel
