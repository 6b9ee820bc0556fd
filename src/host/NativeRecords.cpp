/*
 * Fixes the order in which the fields of the host's records are written and, where a record can
 * also be read, taken back; the two sides must change together. One-field records pick an overload
 * of ReadField or WriteField by the type of their field, so one template serves scalars, texts and
 * maps. Both kinds of map travel as a count and then their entries, but only the text map puts a
 * presence byte before each entry.
 */
#include "host/NativeRecords.h"

#include "engine/base/Strings.h"

#include <algorithm>

namespace vistrel {
namespace {

// A key that comes again replaces the value and keeps the place.
template <class Map, class Value> void Store(Map& map, const OptionalText& key, Value value) {
    // Searches from the front, as the map is a plain vector: storing a=1, b=2, a=3 leaves a=3,
    // b=2.
    if (!key)
        throw std::invalid_argument("A map entry has no key.");
    const auto entry = std::ranges::find(map, *key, &Map::value_type::first);
    if (entry == map.end())
        map.emplace_back(*key, std::move(value));
    else
        entry->second = std::move(value);
}

void ReadField(NativeDataReader& reader, bool& value) {
    value = reader.ReadBoolean();
}

void ReadField(NativeDataReader& reader, int32_t& value) {
    value = reader.ReadInt();
}

void ReadField(NativeDataReader& reader, float& value) {
    value = reader.ReadFloat();
}

void ReadField(NativeDataReader& reader, double& value) {
    value = reader.ReadDouble();
}

void ReadField(NativeDataReader& reader, OptionalText& text) {
    text = reader.ReadString();
}

void ReadField(NativeDataReader& reader, std::optional<TextMap>& map) {
    // Cleared first, so that a record read a second time does not keep its old map when the new
    // one is absent.
    map.reset();
    const auto entries = reader.ReadNativeDataArray<StringKeyValueNativeData>();
    if (!entries)
        return;
    map.emplace();
    for (const auto& entry : *entries) {
        if (!entry)
            throw std::invalid_argument("A map entry is missing.");
        // The map cannot hold an absent value, so it becomes an empty text and is written back as
        // one.
        Store(*map, entry->Key, entry->Value.value_or(""));
    }
}

void ReadField(NativeDataReader& reader, std::optional<NativeValueMap>& map) {
    map.reset();
    // Has no fallback, unlike the count of the text map: a payload that ends here throws, while a
    // count of -1 still means no map.
    const int32_t count = reader.ReadInt();
    if (count < 0)
        return;
    map.emplace();
    for (size_t left = reader.CheckCount(count); left > 0; --left) {
        // Read in its own statement, because C++ does not fix the order in which the arguments of
        // a call are evaluated, and the key lies before the value.
        const OptionalText key = reader.ReadString();
        Store(*map, key, AnyNativeData::Read(reader));
    }
}

// Keeps the exact type of the field, which selects the width: one byte for a bool, four for an
// int32_t. Texts and maps go to the plain overloads, which win over a template when both match
// equally well.
void WriteField(NativeDataWriter& writer, auto scalar) {
    writer.Write(scalar);
}

void WriteField(NativeDataWriter& writer, const OptionalText& text) {
    writer.WriteString(text);
}

void WriteField(NativeDataWriter& writer, const std::optional<TextMap>& map) {
    if (!map)
        return writer.WriteCount(std::nullopt);
    writer.WriteCount(map->size());
    for (const auto& [key, value] : *map) {
        // Wrapped in a record to get the presence byte. A map with the one entry a=b takes 15
        // bytes: 4 for the count, 1 for presence, and 5 each for key and value.
        const StringKeyValueNativeData entry(key, value);
        writer.WriteNativeData(&entry);
    }
}

void WriteField(NativeDataWriter& writer, const std::optional<NativeValueMap>& map) {
    if (!map)
        return writer.WriteCount(std::nullopt);
    writer.WriteCount(map->size());
    for (const auto& [key, value] : *map) {
        writer.WriteString(key);
        AnyNativeData::Write(writer, value);
    }
}

} // namespace

template <class T> void SingleNativeData<T>::Reader(NativeDataReader& reader) {
    ReadField(reader, Data);
}

template <class T> void SingleNativeData<T>::Writer(NativeDataWriter& writer) const {
    WriteField(writer, Data);
}

// The method bodies are visible only in this file, so another field type needs its line here,
// besides its ReadField and WriteField, or it will not link.
template struct SingleNativeData<OptionalText>;
template struct SingleNativeData<bool>;
template struct SingleNativeData<int32_t>;
template struct SingleNativeData<float>;
template struct SingleNativeData<double>;
template struct SingleNativeData<std::optional<TextMap>>;
template struct SingleNativeData<std::optional<NativeValueMap>>;

void StringKeyValueNativeData::Reader(NativeDataReader& reader) {
    Key = reader.ReadString();
    Value = reader.ReadString();
}

void StringKeyValueNativeData::Writer(NativeDataWriter& writer) const {
    writer.WriteString(Key);
    writer.WriteString(Value);
}

void OnEventNativeData::Reader(NativeDataReader& reader) {
    // Any number is accepted, which combined flags need: Adjust with UMeng arrives as 5, a value
    // without a name of its own.
    Platform = static_cast<EventPlatform>(reader.ReadInt());
    Name = reader.ReadString();
}

void OnEventNativeData::Writer(NativeDataWriter& writer) const {
    writer.Write(static_cast<int32_t>(Platform));
    writer.WriteString(Name);
}

void VexelAgentAdsReturn::Reader(NativeDataReader& reader) {
    Status = static_cast<AdsStatus>(reader.ReadInt());
    Error = reader.ReadString();
}

void VexelAgentAdsReturn::Writer(NativeDataWriter& writer) const {
    writer.Write(static_cast<int32_t>(Status));
    writer.WriteString(Error);
}

void WriterOnlyAgreementData::Writer(NativeDataWriter& writer) const {
    writer.Write(Type);
    writer.WriteString(Message);
}

template <class T> std::string ShareRect<T>::ToString() const {
    return Concat("{Left: ", Left, ", Right: ", Right, ", Top: ", Top, ", Bottom: ", Bottom, "}");
}

template struct ShareRect<int32_t>;
template struct ShareRect<float>;

} // namespace vistrel
