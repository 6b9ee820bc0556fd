#include "host/AnyNativeData.h"

#include "engine/base/Single.h"
#include "engine/base/Strings.h"

#include <algorithm>
#include <map>

namespace vistrel {
namespace {

enum Tag : int32_t { Null, Byte, Bool, Int16, Int32, Int64, Float32, Float64, Text, ByteArray, FirstRecord = 256 };

// Arrays of tagged values nest, and a payload must not be able to use up the stack.
constexpr int maxDepth = 64;

struct RecordKinds : Single<RecordKinds> {
    struct Kind {
        const std::type_info* type;
        std::shared_ptr<INativeData> (*make)();
    };

    // Looking up makes no register, because it happens on the host's threads too.
    static const Kind* Find(int64_t tag) { return Exists() && I().byTag.contains(tag) ? &I().byTag.at(tag) : nullptr; }

    static std::optional<int32_t> TagOf(const std::type_info& type) {
        if (Exists())
            for (const auto& [tag, kind] : I().byTag)
                if (*kind.type == type)
                    return tag;
        return std::nullopt;
    }

    std::map<int64_t, Kind> byTag;
};

bool IsElementKind(int64_t tag) {
    return (tag >= Byte && tag <= Text) || RecordKinds::Find(tag);
}

int32_t TagOf(const NativeValue& value) {
    if (const auto* array = std::get_if<NativeValue::Array>(&value.value))
        return -array->elementTag;
    const auto* record = std::get_if<NativeValue::Record>(&value.value);
    if (!record)
        return static_cast<int32_t>(value.value.index());
    if (!*record)
        return Null;
    if (const auto tag = RecordKinds::TagOf(typeid(**record)))
        return *tag;
    throw AnyNativeDataTypeException(Concat("Unknown type: ", typeid(**record).name()));
}

// Writes what follows the tag.
struct BodyWriter {
    void operator()(std::monostate) const {}
    void operator()(auto scalar) const { writer.Write(scalar); }
    void operator()(const std::string& text) const { writer.WriteString(text); }
    void operator()(const Bytes& bytes) const { writer.WriteBytes(bytes); }
    void operator()(const NativeValue::Record& record) const {
        if (record)
            writer.WriteNativeData(record.get());
    }
    void operator()(const NativeValue::Array& array) const {
        if (array.elementTag != NativeValue::Array::Mixed && !IsElementKind(array.elementTag))
            throw AnyNativeDataTypeException(Concat("Unknown type: ", array.elementTag));
        writer.WriteCount(array.items.size());
        for (const NativeValue& item : array.items)
            WriteElement(array.elementTag, item);
    }

    void WriteElement(int32_t elementTag, const NativeValue& item) const {
        const int32_t tag = TagOf(item);
        if (elementTag == NativeValue::Array::Mixed)
            AnyNativeData::Write(writer, item);
        else if (tag == elementTag)
            std::visit(*this, item.value);
        else if (tag == Null && elementTag == Text)
            writer.WriteString(std::nullopt);
        else if (tag == Null && elementTag >= FirstRecord)
            writer.WriteNativeData(nullptr);
        else
            throw AnyNativeDataTypeException(Concat("A value of type ", tag, " in an array of type ", elementTag));
    }

    NativeDataWriter& writer;
};

template <class T> NativeValue OrNull(std::optional<T> value) {
    return value ? NativeValue(std::move(*value)) : NativeValue();
}

NativeValue ReadBody(NativeDataReader& reader, int32_t tag) {
    switch (tag) {
    case Null:
        return {};
    case Byte:
        return reader.ReadByte();
    case Bool:
        return reader.ReadBoolean();
    case Int16:
        return reader.ReadShort();
    case Int32:
        return reader.ReadInt();
    case Int64:
        return reader.ReadLong();
    case Float32:
        return reader.ReadFloat();
    case Float64:
        return reader.ReadDouble();
    case Text:
        return OrNull(reader.ReadString());
    case ByteArray:
        return OrNull(reader.ReadBytes());
    }
    if (!reader.ReadBoolean(false))
        return {};
    const std::shared_ptr<INativeData> record = RecordKinds::Find(tag)->make();
    record->Reader(reader);
    return record;
}

NativeValue ReadTagged(NativeDataReader& reader, int depth) {
    if (depth > maxDepth)
        throw std::out_of_range("The values are nested too deeply.");
    const int32_t tag = reader.ReadInt();
    const int64_t kind = std::abs(int64_t{tag});
    if (kind > ByteArray && !RecordKinds::Find(kind))
        throw AnyNativeDataTypeException(Concat("Unknown type id: ", tag));
    if (tag >= 0)
        return ReadBody(reader, tag);

    NativeValue::Array array{-tag};
    const bool mixed = array.elementTag == NativeValue::Array::Mixed;
    const int32_t count = reader.ReadInt();
    if (count == -1 && !mixed)
        return {};
    for (size_t left = reader.CheckCount(count); left > 0; --left)
        array.items.push_back(mixed ? ReadTagged(reader, depth + 1) : ReadBody(reader, array.elementTag));
    return array;
}

} // namespace

void AnyNativeData::Write(NativeDataWriter& writer, const NativeValue& value) {
    writer.Write(TagOf(value));
    std::visit(BodyWriter{writer}, value.value);
}

NativeValue AnyNativeData::Read(NativeDataReader& reader) {
    return ReadTagged(reader, 0);
}

// Spares: nothing in the game calls these.
bool AnyNativeData::Register(int32_t id, const std::type_info& type, std::shared_ptr<INativeData> (*make)()) {
    if (id < FirstRecord)
        throw std::invalid_argument("Id range [256, 2147483647)");
    return !RecordKinds::TagOf(type) && RecordKinds::I().byTag.try_emplace(id, &type, make).second;
}

} // namespace vistrel
