#include "Script.h"

#include "host/NativeDataStreams.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace vistrel::desk {
namespace {

constexpr std::string_view valueFields[] = {"start",    "notices",    "videoSeconds", "user",
                                            "products", "parameters", "filesFolder"};
constexpr std::string_view messageFields[] = {"key", "state", "text", "echo", "bytes", "record"};
constexpr std::string_view otherAnswerFields[] = {"after", "times", "usual", "return", "reply"};

bool IsAmong(std::string_view name, std::span<const std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

// Decimal, or hexadecimal after "0x".
int ParseKey(std::string_view text) {
    const bool isHex = text.starts_with("0x");
    int key = 0;
    const auto [end, error] = std::from_chars(text.begin() + (isHex ? 2 : 0), text.end(), key, isHex ? 16 : 10);
    if (error != std::errc() || end != text.end())
        throw std::invalid_argument("\"" + std::string(text) + "\" is no message key");
    return key;
}

std::vector<Answer> ParseAnswers(const Json& json) {
    if (!json.IsArray())
        return {Answer(json)};
    return std::vector<Answer>(json.Items().begin(), json.Items().end());
}

void WriteFields(NativeDataWriter& writer, const Json& value) {
    if (value.IsBool())
        writer.Write(value.AsBool());
    else if (value.IsInteger())
        writer.Write(value.AsInt());
    else if (value.IsNumber())
        writer.Write(value.AsFloat());
    else if (value.IsNull())
        writer.WriteString(std::nullopt);
    else if (!value.IsArray())
        writer.WriteString(TextOf(value));
    for (const Json& field : value.Items())
        WriteFields(writer, field);
}

} // namespace

Answer::Answer(Json answer) : json(std::move(answer)) {
    if (!json.IsObject())
        throw std::invalid_argument("an answer must be an object, not " + json.Dump());
    for (const auto& [name, value] : json.Entries())
        if (!IsAmong(name, messageFields) && !IsAmong(name, otherAnswerFields))
            throw std::invalid_argument("an answer has no field \"" + name + "\"");
}

std::optional<Packet> Answer::ToPacket(const Packet& cause) const {
    if (const Json* reply = json.Find("reply"))
        return Packet{Packet::Kind::Reply, cause.key, 0, Message::TypeNativeData, RecordOf(*reply), cause.token};
    if (std::ranges::none_of(messageFields, [&](std::string_view field) { return json.Find(field) != nullptr; }))
        return std::nullopt;

    Packet packet{Packet::Kind::Send, json["key"].AsInt(cause.key), json["state"].AsInt()};
    if (json["echo"].AsBool())
        return Packet::WithText(packet.kind, packet.key, packet.state, cause.Text());
    if (const Json* text = json.Find("text"))
        return Packet::WithText(packet.kind, packet.key, packet.state, TextOf(*text));
    if (const Json* record = json.Find("record")) {
        packet.type = Message::TypeNativeData;
        packet.data = RecordOf(*record);
    } else if (const Json* bytes = json.Find("bytes")) {
        packet.type = Message::TypeBytes;
        packet.data.emplace();
        for (const Json& byte : bytes->Items())
            packet.data->push_back(static_cast<uint8_t>(byte.AsInt()));
    }
    return packet;
}

std::vector<Answer> Script::Add(std::string_view text) {
    std::string problem = "a script must be an object";
    const std::optional<Json> json = Json::Parse(text, &problem);
    if (!json || !json->IsObject())
        throw std::invalid_argument(problem);

    Script next = *this;
    std::vector<Answer> started;
    for (const auto& [name, value] : json->Entries()) {
        if (name == "send")
            started = ParseAnswers(value);
        else if (name == "on")
            for (const auto& [key, list] : value.Entries())
                next.answers[ParseKey(key)] = ParseAnswers(list);
        else if (IsAmong(name, valueFields))
            next.values.Overlay(Json::Object({{name, value}}));
        else
            throw std::invalid_argument("a script has no field \"" + name + "\"");
    }
    *this = std::move(next);
    return started;
}

const std::vector<Answer>* Script::AnswersTo(int key) const {
    const auto found = answers.find(key);
    return found == answers.end() ? nullptr : &found->second;
}

std::string TextOf(const Json& value) {
    return value.IsString() || value.IsNull() ? value.AsString() : value.Dump();
}

std::optional<Bytes> RecordOf(const Json& value) {
    if (value.IsNull())
        return std::nullopt;
    NativeDataWriter writer;
    WriteFields(writer, value);
    return writer.Data();
}

} // namespace vistrel::desk
