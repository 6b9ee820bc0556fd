/*
 * Holds a JSON value as one of several alternatives, reads and changes it, and writes it as text.
 * Reading is forgiving: the As functions give a fallback for the wrong type, and lookups that find
 * nothing give a shared null, so calls can be chained without checks. Changing goes through Member
 * and List, which turn the value into an object or array when it is something else. Dump hands the
 * tree to a JsonWriter, which calls itself for nested values and collects the text.
 */
#include "engine/data/Json.h"

#include "engine/base/Strings.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>

namespace vistrel {
namespace {

// What operator[] and At refer to when there is nothing, so json["a"]["b"] works even without an
// "a".
const Json null;

class JsonWriter {
public:
    explicit JsonWriter(int indent) : indent(indent) {}

    // Integers are written from their 64 bits and not as reals, since a double cannot hold every
    // whole number above 2^53: 9007199254740993 would end in 2.
    void Write(const Json& json) {
        if (json.IsObject())
            WriteList('{', '}', json.Entries(), [&](const auto& entry) {
                WriteString(entry.first);
                text += indent > 0 ? ": " : ":";
                Write(entry.second);
            });
        else if (json.IsArray())
            WriteList('[', ']', json.Items(), [&](const Json& item) { Write(item); });
        else if (json.IsString())
            WriteString(json.AsString());
        else if (json.IsInteger())
            text += std::to_string(json.AsInt64());
        else if (json.IsNumber())
            WriteReal(json.AsDouble());
        else
            text += json.IsNull() ? "null" : json.AsBool() ? "true" : "false";
    }

    std::string text;

private:
    template <class List, class F> void WriteList(char open, char close, const List& list, F writeItem) {
        text += open;
        ++depth;
        for (const auto& item : list) {
            // The first item is known by its address, which is why the items are visited by
            // reference and not copied.
            if (&item != list.data())
                text += ',';
            BreakLine();
            writeItem(item);
        }
        --depth;
        // An empty list stays on one line, as "[]" or "{}".
        if (!list.empty())
            BreakLine();
        text += close;
    }

    void BreakLine() {
        if (indent > 0)
            text.append("\n").append(depth * indent, ' ');
    }

    void WriteReal(double real) {
        char buffer[32];
        // JSON has no form for infinity or NaN, so these are written as 0.
        const std::string_view digits(buffer,
                                      std::to_chars(buffer, std::end(buffer), std::isfinite(real) ? real : 0).ptr);
        text += digits;
        // Keeps a real recognisable as one: 5 becomes "5.0", while "1e+300" already shows it.
        if (digits.find_first_of(".e") == digits.npos)
            text += ".0";
    }

    // The length of the well-formed UTF-8 sequence that the text starts with, or 0.
    static size_t SequenceLength(std::string_view bytes) {
        // Past the end this gives 0, which is below the range of a following byte, so a sequence
        // that is cut off fails the check.
        const auto byte = [&](size_t at) { return at < bytes.size() ? static_cast<uint8_t>(bytes[at]) : 0; };
        const int lead = byte(0);
        // 0x80 to 0xBF can only follow a lead, and 0xC0 and 0xC1 could only begin needlessly long
        // forms of ASCII.
        const size_t length = lead < 0x80   ? 1
                              : lead < 0xC2 ? 0
                              : lead < 0xE0 ? 2
                              : lead < 0xF0 ? 3
                              : lead < 0xF5 ? 4
                                            : 0;
        for (size_t at = 1; at < length; ++at) {
            // The second byte has narrower bounds after some leads: E0 and F0 would otherwise
            // allow overlong forms, ED surrogates and F4 values above U+10FFFF. ED A0 80 fails, as
            // A0 is above 9F.
            const int low = at > 1 ? 0x80 : lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
            const int high = at > 1 ? 0xBF : lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
            if (byte(at) < low || byte(at) > high)
                return 0;
        }
        return length;
    }

    void WriteString(std::string_view rest) {
        constexpr std::string_view special = "\"\\\n\r\t";
        // Matches `special` place by place: the line feed is at 2 there, and 'n' is at 2 here.
        constexpr std::string_view escaped = "\"\\nrt";
        text += '"';
        while (!rest.empty()) {
            const size_t length = SequenceLength(rest);
            if (length == 0) {
                text += "\uFFFD"; // a stray byte must not make a whole save unreadable
            } else if (const size_t at = special.find(rest[0]); at != special.npos) {
                text += {'\\', escaped[at]};
            } else if (static_cast<uint8_t>(rest[0]) < ' ') {
                char code[8];
                std::snprintf(code, sizeof code, "\\u%04x", static_cast<uint8_t>(rest[0]));
                text += code;
            } else {
                text += rest.substr(0, length);
            }
            // A bad byte has length 0 but must still be passed, or the loop would not end. The
            // text behind it is kept.
            rest.remove_prefix(std::max<size_t>(length, 1));
        }
        text += '"';
    }

    int indent;
    int depth = 0;
};

} // namespace

Json::Json() = default;
Json::Json(std::nullptr_t) {}
Json::Json(bool flag) : value(flag) {}
Json::Json(int64_t integer) : value(integer) {}
Json::Json(double real) : value(real) {}
// Goes through the shortest decimal text, so that 0.1f is stored as 0.1 and not as
// 0.10000000149011612. Infinity and NaN do not parse and become 0.
Json::Json(float real) : value(ParseDouble(Concat(real)).value_or(0)) {}
Json::Json(std::string text) : value(std::move(text)) {}
Json::Json(std::string_view text) : value(std::string(text)) {}
Json::Json(const char* text) : value(std::string(text)) {}
Json::Json(Array items) : value(std::move(items)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json::~Json() = default;

// Taken by value, so that a value can be assigned one of its own members: the copy is complete
// before the old content goes.
Json& Json::operator=(Json other) noexcept {
    value = std::move(other.value);
    return *this;
}

Json Json::Object(Members members) {
    Json object;
    object.value = std::move(members);
    return object;
}

std::string Json::Dump(int indent) const {
    JsonWriter writer(indent);
    writer.Write(*this);
    // A member of a local object is not moved on return by itself, so without std::move the whole
    // text would be copied.
    return std::move(writer.text);
}

bool Json::AsBool(bool fallback) const {
    return IsBool() ? std::get<bool>(value) : fallback;
}

int Json::AsInt(int fallback) const {
    const int64_t wide = AsInt64(fallback);
    // A number outside int gives the fallback and does not wrap: 3000000000 is refused.
    return std::in_range<int>(wide) ? static_cast<int>(wide) : fallback;
}

int64_t Json::AsInt64(int64_t fallback) const {
    // Converting a real outside the range of int64_t is undefined, hence the bound. NaN fails the
    // comparison too and gives the fallback; 2.9 becomes 2.
    if (const auto* real = std::get_if<double>(&value))
        return std::abs(*real) < 0x1p63 ? static_cast<int64_t>(*real) : fallback;
    return IsInteger() ? std::get<int64_t>(value) : fallback;
}

float Json::AsFloat(float fallback) const {
    const double wide = AsDouble(fallback);
    return std::abs(wide) <= std::numeric_limits<float>::max() ? static_cast<float>(wide) : fallback;
}

double Json::AsDouble(double fallback) const {
    if (const auto* real = std::get_if<double>(&value))
        return *real;
    return IsInteger() ? static_cast<double>(std::get<int64_t>(value)) : fallback;
}

std::string Json::AsString(std::string_view fallback) const {
    return IsString() ? std::get<std::string>(value) : std::string(fallback);
}

const Json::Array& Json::Items() const {
    // Lets callers loop over any value without asking for its type first.
    static const Array none;
    return IsArray() ? std::get<Array>(value) : none;
}

const Json::Members& Json::Entries() const {
    static const Members none;
    return IsObject() ? std::get<Members>(value) : none;
}

const Json* Json::Find(std::string_view key) const {
    // From the back: of two equal keys the later one holds.
    const Members& members = Entries();
    for (size_t i = members.size(); i-- > 0;)
        if (members[i].first == key)
            return &members[i].second;
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
    const Json* member = Find(key);
    return member ? *member : null;
}

const Json& Json::At(size_t index) const {
    return index < Items().size() ? Items()[index] : null;
}

Json& Json::Set(std::string_view key, Json member) {
    Member(key) = std::move(member);
    return *this;
}

Json& Json::Push(Json item) {
    List().push_back(std::move(item));
    return *this;
}

// Finds the member or adds a null one at the end. Anything that was not an object is lost. The
// reference holds until the next member is added, which may move the entries.
Json& Json::Member(std::string_view key) {
    if (!IsObject())
        value = Members();
    if (const Json* member = Find(key))
        return const_cast<Json&>(*member);
    return std::get<Members>(value).emplace_back(key, Json()).second;
}

Json::Array& Json::List() {
    if (!IsArray())
        value = Array();
    return std::get<Array>(value);
}

void Json::Overlay(const Json& other) {
    // Only two objects are merged; arrays and plain values are replaced whole.
    if (!IsObject() || !other.IsObject()) {
        *this = other;
        return;
    }
    // {"a":{"x":1,"y":2}} overlaid with {"a":{"y":3}} gives {"a":{"x":1,"y":3}}. A new key starts
    // as null, which the inner call then replaces.
    for (const auto& [key, member] : other.Entries())
        Member(key).Overlay(member);
}

bool Json::operator==(const Json& other) const {
    // The kind of number counts as well: the integer 1 and the real 1.0 are not equal.
    return value == other.value;
}

} // namespace vistrel
