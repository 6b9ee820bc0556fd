#pragma once

#include "Traffic.h"

#include <map>

namespace vistrel::desk {

extern const char* const defaultScript;

// One step of what the host does when the game says something. The README describes its fields.
class Answer {
public:
    // Throws std::invalid_argument for a field that it does not know.
    explicit Answer(Json json);

    double After() const { return json["after"].AsDouble(); }
    int Times() const { return json["times"].AsInt(1); }
    bool IsUsual() const { return json["usual"].AsBool(); }
    // The immediate reply; null when the answer does not set it.
    const Json* Returned() const { return json.Find("return"); }
    // The message or later reply that it sends, if any.
    std::optional<Packet> ToPacket(const Packet& cause) const;

private:
    Json json;
};

// All scripts that the host was given, each laid over those before it.
class Script {
public:
    // Gives the messages that the new script starts by itself. A faulty one throws and changes nothing.
    std::vector<Answer> Add(std::string_view text);

    const Json& operator[](std::string_view name) const { return values[name]; }
    // Null when no script speaks of the key.
    const std::vector<Answer>* AnswersTo(int key) const;

private:
    Json values = Json::Object();
    std::map<int, std::vector<Answer>> answers;
};

// A text as it is, and any other value as its JSON.
std::string TextOf(const Json& value);
// A flag, an int32, a float32, a text, or a list of those, as the fields of a record. Null gives none.
std::optional<Bytes> RecordOf(const Json& value);

} // namespace vistrel::desk
