#pragma once

#include "engine/data/Json.h"
#include "host/Message.h"

#include <deque>

namespace vistrel::desk {

// One thing that crosses the channel, either way.
struct Packet {
    enum class Kind { Post, Call, Ask, Request, Started, Return, Share, Save, Send, Reply };

    static Packet WithText(Kind kind, int key, int state, std::string_view text);

    // A text payload, the text that is a call's whole argument, or the name of an event; else empty.
    std::string Text() const;

    Kind kind = Kind::Send;
    int key = 0;
    int state = 0;
    uint8_t type = Message::TypeNothing;
    std::optional<Bytes> data;
    int64_t token = 0;
};

// The record of all traffic. The oldest lines go when it is full, so that a long game does not fill the memory.
class Traffic {
public:
    void Add(Packet packet);
    void Clear() { packets.clear(); }
    Json ToJson() const;

private:
    std::deque<Packet> packets;
};

} // namespace vistrel::desk
