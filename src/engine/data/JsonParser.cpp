// The only file of the game that sees the JSON library: its header is slow to compile.

#include "engine/base/Log.h"
#include "engine/data/Json.h"

#include <nlohmann/json.hpp>

namespace vistrel {

// Builds a Json from the parser's events, whose names are the library's.
class JsonBuilder {
public:
    bool null() { return Add(nullptr); }
    bool boolean(bool flag) { return Add(flag); }
    bool number_integer(int64_t integer) { return Add(integer); }
    // Whole numbers up to 9223372036854775807 stay integers; from 9223372036854775808 on they
    // become reals and may lose their last digits.
    bool number_unsigned(uint64_t whole) {
        return Add(std::in_range<int64_t>(whole) ? Json(whole) : Json(double(whole)));
    }
    bool number_float(double real, const std::string&) { return Add(real); }
    bool string(std::string& text) { return Add(std::move(text)); }
    bool binary(nlohmann::json::binary_t&) { return false; }
    bool start_object(size_t) { return Open(Json::Object()); }
    bool start_array(size_t) { return Open(Json::Array()); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    // The member holds null until Add puts the next finished value into it. A repeated key adds a
    // second member and does not replace the first.
    bool key(std::string& name) {
        std::get<Json::Members>(open.back().value).emplace_back(std::move(name), nullptr);
        return true;
    }

    bool parse_error(size_t, const std::string&, const std::exception& reason) {
        const std::string_view text = reason.what();
        const size_t line = text.find("line ");
        // Drops the library's prefix before the position; without a position the message is kept
        // from its start.
        error = text.substr(line == text.npos ? 0 : line, maxErrorLength);
        return false;
    }

    Json result;
    std::string error;

private:
    // Copying, writing and freeing a value recurse, so outside input must not choose the depth.
    static constexpr size_t maxDepth = 128;
    static constexpr size_t maxErrorLength = 200;

    bool Open(Json container) {
        // 128 containers may be open at once; one more ends the parse, as false from an event
        // does.
        if (open.size() == maxDepth) {
            error = "nested too deeply";
            return false;
        }
        open.push_back(std::move(container));
        return true;
    }

    // The container is popped before Add runs, so that it goes into its parent, or into result
    // when it was the outermost.
    bool Close() {
        Json closed = std::move(open.back());
        open.pop_back();
        return Add(std::move(closed));
    }

    // For {"a": [1]} the object opens, the key adds a null member, then the array opens and takes
    // 1. Closing the array replaces that null, and closing the object moves it to result.
    bool Add(Json value) {
        if (open.empty())
            result = std::move(value);
        else if (open.back().IsArray())
            open.back().Push(std::move(value));
        else
            std::get<Json::Members>(open.back().value).back().second = std::move(value);
        return true;
    }

    std::vector<Json> open;
};

std::optional<Json> Json::Parse(std::string_view text, std::string* error) {
    JsonBuilder builder;
    constexpr bool strict = true;
    constexpr bool allowComments = true;
    if (nlohmann::json::sax_parse(text, &builder, nlohmann::json::input_format_t::json, strict, allowComments))
        return std::move(builder.result);
    if (error)
        *error = builder.error;
    return std::nullopt;
}

Json Json::ParseOrLog(std::string_view text, std::string_view source) {
    std::string error;
    std::optional<Json> json = Parse(text, &error);
    if (!json)
        Log::Error(source, ": ", error);
    // The text null gives the same value, but logs nothing.
    return json ? std::move(*json) : Json();
}

} // namespace vistrel
