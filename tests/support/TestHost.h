#pragma once

#include "engine/data/Json.h"

namespace vistrel {

// One line of the host's record of traffic.
struct HostTraffic {
    // From the game: "post", "call", "ask" (a call with an immediate reply), "request" (with a later one), "started",
    // "return", "share", "save". From the host: "send", "reply".
    std::string kind;
    int key = 0;
    int state = 0;
    // A text payload, the text argument of a call, or the name of an analytics event.
    std::string text;
    // The text parsed as JSON, where it is JSON; or the parameters of an analytics event.
    Json data;

    int type = 0;
    int64_t token = 0;
    bool hasPayload = false;
    std::vector<uint8_t> bytes; // of a payload that is no text; FromPayload<T> reads a record from them
};

// Lets a test control the desk host; every GameTest has a fresh one as `host`. Left alone, the host answers everything
// as it does for a player, a frame later, except that videos and purchases succeed without their notice.
//
//     host.Send(1004, 0, "noads");                       // a message from the host; Frames() delivers it
//     host.On(1003, R"({"text": "[]", "after": 2})");    // its answer to a key, in place of the usual one
//     host.On(1015, R"({"return": false})");             // the immediate reply of a call
//     host.Silence(1023);                                // no answer at all
//     host.SetParameter("TurnTable_OnlinePara", "1");    // an online parameter
//     EXPECT_EQ(host.Received(3004).at(0).text, "...");  // what the game sent under a key
//
// desk/README.md describes scripts and what the host answers by itself. Script and record start afresh at a Restart;
// what was bought stays.
class TestHost {
public:
    // Adds a whole script to the one in force.
    void Script(std::string_view json);
    // One answer or a list of them.
    void On(int key, std::string_view answersJson);
    void Silence(int key) { On(key, "[]"); }
    void SetParameter(std::string_view name, std::string_view value);

    // From a host thread, so it waits in the game's queue when this returns.
    void Send(int key, int state = 0);
    void Send(int key, int state, std::string_view text);

    // Both directions, oldest first.
    std::vector<HostTraffic> Traffic() const;
    // What the game has posted or called under a key.
    std::vector<HostTraffic> Received(int key) const;
    int Count(int key) const { return static_cast<int>(Received(key).size()); }
    // The keys of all the game's posts and calls, in order.
    std::vector<int> ReceivedKeys() const;
    void ClearTraffic();
};

} // namespace vistrel
