#include "core/reports/ReportSink.h"

#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/base/TryHost.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"

namespace vistrel {

namespace {

struct UserProperty : INativeDataWriter {
    UserProperty(std::string_view key, std::string_view value, std::string_view type) : texts{key, value, type} {}

    void Writer(NativeDataWriter& writer) const override {
        for (const std::string_view text : texts)
            writer.WriteString(text);
    }

    std::string_view texts[3];
};

NativeValue ToNativeValue(const Json& json) {
    if (json.IsNull())
        return {};
    if (json.IsBool())
        return json.AsBool();
    if (json.IsInteger())
        return json.AsInt() == json.AsInt64() ? NativeValue(json.AsInt()) : NativeValue(json.AsInt64());
    if (json.IsNumber())
        return json.AsDouble();
    return json.IsString() ? json.AsString() : json.Dump();
}

} // namespace

void ReportSink::PostText(int key, int state, std::string_view text) {
    TryHost("a report", [&] { VexelAgent::SendMessage(key, state, OptionalTextView(text)); });
}

void ReportSink::PostLegacy(std::string_view event, std::string_view text) {
    PostLegacy(event, "Defualt", text);
}

void ReportSink::PostLegacy(std::string_view event, std::string_view key, std::string_view value) {
    const Json report = Json::Object({{"event", event}, {"data", Json::Object({{std::string(key), value}})}});
    const std::string text = report.Dump();
    PostText(SystemDefine::UMeng_Adjsut, 0, text);
    Debuger::Log("Vexel:友盟打点:", text);
}

void ReportSink::PostRecord(int key, const Json::Members& fields) {
    NativeValueMap values;
    for (const auto& [name, value] : fields)
        values.emplace_back(name, ToNativeValue(value));
    TryHost("a report", [&] { VexelAgent::SendMessage(key, 0, NativeDictNativeData(std::move(values))); });
}

void ReportSink::PostUserProperty(int state, std::string_view key, std::string_view value, std::string_view type) {
    TryHost("a report",
            [&] { VexelAgent::SendMessage(SystemDefine::KEY_VALUE_MSG, state, UserProperty(key, value, type)); });
}

bool ReportSink::TakeFirstTime(const std::string& key) {
    if (KeyValueUtils::HasKey(key))
        return false;
    KeyValueUtils::SetInt(key, 1);
    return true;
}

} // namespace vistrel
