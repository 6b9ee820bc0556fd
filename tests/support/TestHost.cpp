/*
 * Steers the desk host from a test and reads back its record. Script, On, SetParameter and Send
 * end in JSON for DeskLink's AddScript, while Traffic parses the record that NativeBridge returns.
 * Received and ReceivedKeys are filtered views of that record.
 */
#include "support/TestHost.h"

#include "engine/base/Strings.h"
#include "host/DeskLink.h"
#include "host/NativeBridge.h"

namespace vistrel {
namespace {

// Narrower than its name: "share" and "save", for instance, come from the game too but are left
// out.
bool IsFromGame(const HostTraffic& line) {
    return line.kind == "post" || line.kind == "call" || line.kind == "ask" || line.kind == "request";
}

void SendNow(TestHost& host, Json message) {
    host.Script(Json::Object({{"send", std::move(message)}}).Dump());
    // Without this step the message would not yet wait in the game's queue when Send returns.
    DeskLink::I().Step(0);
}

} // namespace

void TestHost::Script(std::string_view json) {
    DeskLink::I().AddScript(std::string(json), "the test's host script");
}

void TestHost::On(int key, std::string_view answersJson) {
    // Key 1003 with the answers [] gives {"on": {"1003": []}}, so the answers must already be
    // valid JSON.
    Script(Concat(R"({"on": {")", key, R"(": )", answersJson, "}}"));
}

void TestHost::SetParameter(std::string_view name, std::string_view value) {
    Script(Json::Object({{"parameters", Json::Object({{std::string(name), value}})}}).Dump());
}

void TestHost::Send(int key, int state) {
    SendNow(*this, Json::Object({{"key", key}, {"state", state}}));
}

void TestHost::Send(int key, int state, std::string_view text) {
    SendNow(*this, Json::Object({{"key", key}, {"state", state}, {"text", text}}));
}

std::vector<HostTraffic> TestHost::Traffic() const {
    const Json record = Json::ParseOrLog(NativeBridge::I().Traffic(), "the host's traffic");
    std::vector<HostTraffic> lines;
    for (const Json& line : record.Items()) {
        // The last value, hasPayload, tells an empty payload, which is an empty array, from none.
        lines.push_back({line["kind"].AsString(), line["key"].AsInt(), line["state"].AsInt(), line["text"].AsString(),
                         line["data"], line["type"].AsInt(), line["token"].AsInt64(), line["bytes"].IsArray()});
        for (const Json& byte : line["bytes"].Items())
            lines.back().bytes.push_back(static_cast<uint8_t>(byte.AsInt()));
    }
    return lines;
}

std::vector<HostTraffic> TestHost::Received(int key) const {
    std::vector<HostTraffic> lines = Traffic();
    std::erase_if(lines, [&](const HostTraffic& line) { return line.key != key || !IsFromGame(line); });
    return lines;
}

std::vector<int> TestHost::ReceivedKeys() const {
    std::vector<int> keys;
    for (const HostTraffic& line : Traffic())
        if (IsFromGame(line))
            keys.push_back(line.key);
    return keys;
}

void TestHost::ClearTraffic() {
    NativeBridge::I().ClearTraffic();
}

} // namespace vistrel
