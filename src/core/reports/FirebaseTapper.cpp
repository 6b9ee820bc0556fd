#include "core/reports/FirebaseTapper.h"

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/base/TryHost.h"
#include "engine/data/Json.h"
#include "host/VexelAgent.h"

namespace vistrel {
namespace {

constexpr const char* logHead = "Vexel:Firebase打点：@event:";

// Gives the text that was sent.
std::string Send(const std::string& eventName, Json data) {
    std::string text = Json::Object({{"event", eventName}, {"data", std::move(data)}}).Dump();
    TryHost("a report", [&] { VexelAgent::SendMessage(SystemDefine::FireBaseTapper, 0, text); });
    return text;
}

} // namespace

void FirebaseTapper::FirebaseReport(const std::string& eventName) {
    Debuger::Log(logHead, eventName);
    Send(eventName, nullptr);
}

void FirebaseTapper::FirebaseReport(const std::string& eventName, const std::string& key, const std::string& value) {
    Debuger::Log(logHead, eventName, "  key:", key, "  data:", value);
    Send(eventName, Json::Object({{key, value}}));
}

void FirebaseTapper::FirebaseReport(const std::string& eventName, const std::vector<std::string>& keys,
                                    const std::vector<std::string>& values) {
    Json data = Json::Object();
    for (size_t i = 0; i < keys.size(); ++i) {
        if (i >= values.size() || data.Find(keys[i]))
            return Debuger::LogError("the report ", eventName, " needs exactly one value for ", keys[i]);
        data.Set(keys[i], values[i]);
    }
    Debuger::Log(logHead, eventName, "  msg:", Send(eventName, std::move(data)));
}

void FirebaseTapper::FireBaseReport(const std::string& eventName, const std::string& result,
                                    const std::string& button) {
    FirebaseReport(eventName, std::vector<std::string>{"result", "button"}, {result, button});
}

void FirebaseTapper::SendTakeoutADBtnTapper(TakeoutADBtnTapper tapper) {
    FireBaseReport(TakeOutADTapperID, Concat(tapper.result), Concat(tapper.button));
}

} // namespace vistrel
