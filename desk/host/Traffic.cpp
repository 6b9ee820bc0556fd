#include "Traffic.h"

#include "host/Codes.h"
#include "host/NativeRecords.h"

namespace vistrel::desk {
namespace {

constexpr size_t capacity = 20'000;
constexpr const char* kindNames[] = {"post",   "call",  "ask",  "request", "started",
                                     "return", "share", "save", "send",    "reply"};

struct ValueToJson {
    Json operator()(std::monostate) const { return {}; }
    Json operator()(const NativeValue::Record&) const { return {}; }
    Json operator()(const auto& plain) const { return plain; }
    Json operator()(const Bytes& bytes) const { return Json::Array(bytes.begin(), bytes.end()); }
    Json operator()(const NativeValue& value) const { return std::visit(*this, value.value); }
    Json operator()(const NativeValue::Array& array) const {
        Json::Array items;
        for (const NativeValue& item : array.items)
            items.push_back((*this)(item));
        return items;
    }
};

template <class Dict> Json EntriesOf(const Dict& dict) {
    Json entries;
    if (dict.Data)
        for (const auto& [name, value] : *dict.Data)
            entries.Set(name, ValueToJson()(value));
    return entries;
}

template <class Dict> Json EventParameters(ByteSpan payload) {
    EventWithData<Dict> event({}, {}, {});
    NativeDataReader reader(payload);
    event.Reader(reader);
    return event.Data ? EntriesOf(*event.Data) : Json();
}

Json UserPropertyOf(ByteSpan payload) {
    NativeDataReader reader(payload);
    Json property;
    for (const char* name : {"key", "value", "type"})
        property.Set(name, reader.ReadString().value_or(""));
    return property;
}

Json DataOf(const Packet& packet) {
    if (!packet.data)
        return {};
    try {
        switch (packet.key) {
        case ConnectionRetain::OnEventWithTexts:
            return EventParameters<StringDictNativeData>(*packet.data);
        case ConnectionRetain::OnEventPlus:
            return EventParameters<NativeDictNativeData>(*packet.data);
        case HostCodes::PL_PUBLIC_PROPERTY:
        case HostCodes::PL_COMMON_KEY:
            return EntriesOf(FromPayload<NativeDictNativeData>(*packet.data));
        case HostCodes::KEY_VALUE_MSG:
            return UserPropertyOf(*packet.data);
        default:
            return Json::Parse(packet.Text()).value_or(Json());
        }
    } catch (const std::exception&) {
        return {}; // the bytes are still on record
    }
}

} // namespace

Packet Packet::WithText(Kind kind, int key, int state, std::string_view text) {
    return {kind, key, state, Message::TypeString, Bytes(text.begin(), text.end())};
}

std::string Packet::Text() const {
    if (!data || type == Message::TypeBytes)
        return {};
    if (type == Message::TypeString)
        return std::string(AsText(*data));

    NativeDataReader reader(*data);
    const bool isEvent = key == ConnectionRetain::OnEvent || key == ConnectionRetain::OnEventWithTexts ||
                         key == ConnectionRetain::OnEventPlus;
    if (isEvent)
        reader.ReadInt(0);
    const OptionalText text = reader.ReadString();
    return isEvent || reader.Remaining() == 0 ? text.value_or("") : "";
}

void Traffic::Add(Packet packet) {
    if (packets.size() == capacity)
        packets.pop_front();
    packets.push_back(std::move(packet));
}

Json Traffic::ToJson() const {
    Json::Array lines;
    for (const Packet& packet : packets) {
        Json line = Json::Object({{"kind", kindNames[static_cast<int>(packet.kind)]},
                                  {"key", packet.key},
                                  {"state", packet.state},
                                  {"type", packet.type},
                                  {"token", packet.token},
                                  {"text", packet.Text()},
                                  {"data", DataOf(packet)}});
        // Null for no payload; a text is not repeated as numbers.
        if (packet.data)
            line.Set("bytes", ValueToJson()(packet.type == Message::TypeString ? Bytes() : *packet.data));
        lines.push_back(std::move(line));
    }
    return lines;
}

} // namespace vistrel::desk
