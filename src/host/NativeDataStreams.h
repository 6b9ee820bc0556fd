#pragma once

#include "host/NativeData.h"

namespace vistrel {

// Collects the bytes of one payload.
class NativeDataWriter {
public:
    void Write(uint8_t value) { bytes.push_back(value); }
    void Write(bool value) { bytes.push_back(value ? 1 : 0); }
    void Write(int16_t value);
    void Write(int32_t value);
    void Write(int64_t value);
    void Write(float value);
    void Write(double value);
    // Without a length in front.
    void Append(ByteSpan raw);
    // A length or a number of elements; none is written as -1.
    void WriteCount(std::optional<size_t> count);

    void WriteString(OptionalTextView text);
    void WriteBytes(std::optional<ByteSpan> data);

    // A presence byte, then the fields.
    void WriteNativeData(const INativeDataWriter* record);
    template <class T> void WriteNativeData(const std::optional<T>& record) {
        WriteNativeData(record ? &*record : nullptr);
    }
    template <class T> void WriteNativeDataArray(const std::optional<std::vector<std::optional<T>>>& records) {
        if (!records)
            return WriteCount(std::nullopt);
        WriteCount(records->size());
        for (const std::optional<T>& record : *records)
            WriteNativeData(record);
    }

    const Bytes& Data() const { return bytes; }

    // Spares: nothing in the game calls these.
    void WriteIntArray(std::optional<std::span<const int32_t>> values);
    void WriteFloatArray(std::optional<std::span<const float>> values);
    template <class T> void WriteNativeDataList(const std::optional<std::vector<std::optional<T>>>& records) {
        WriteNativeDataArray(records);
    }

private:
    Bytes bytes;
};

// Reads one payload, which must outlive it, and never past its end. A read without a fallback throws std::out_of_range
// when too few bytes are left; a read with one gives the fallback and stays where it is.
class NativeDataReader {
public:
    explicit NativeDataReader(ByteSpan data) : data(data) {}

    uint8_t ReadByte(std::optional<uint8_t> fallback = {});
    bool ReadBoolean(std::optional<bool> fallback = {});
    int16_t ReadShort(std::optional<int16_t> fallback = {});
    int32_t ReadInt(std::optional<int32_t> fallback = {});
    int64_t ReadLong(std::optional<int64_t> fallback = {});
    float ReadFloat(std::optional<float> fallback = {});
    double ReadDouble(std::optional<double> fallback = {});
    ByteSpan Take(size_t size);

    // A missing or negative length gives none. One that runs past the end gives an empty value and consumes nothing
    // more.
    OptionalText ReadString();
    std::optional<Bytes> ReadBytes();

    // Every element takes at least a byte, so a count above the bytes left is malformed: throws std::out_of_range.
    size_t CheckCount(int32_t count) const;
    size_t Remaining() const { return data.size(); }

    // Spares: nothing in the game calls these.
    std::optional<std::vector<int32_t>> ReadIntArray();
    std::optional<std::vector<float>> ReadFloatArray();
    template <class T> std::optional<T> ReadNativeData() {
        std::optional<T> record;
        if (ReadBoolean(false))
            record.emplace().Reader(*this);
        return record;
    }
    template <class T> std::optional<std::vector<std::optional<T>>> ReadNativeDataArray() {
        const int32_t count = ReadInt(-1);
        if (count < 0)
            return std::nullopt;
        std::vector<std::optional<T>> records;
        for (size_t left = CheckCount(count); left > 0; --left)
            records.push_back(ReadNativeData<T>());
        return records;
    }
    template <class T> auto ReadNativeDataList() { return ReadNativeDataArray<T>(); }

private:
    template <class T> T ReadScalar(std::optional<T> fallback);
    template <class T> std::optional<std::vector<T>> ReadScalars();
    std::optional<ByteSpan> ReadBlock();

    ByteSpan data; // what is still unread
};

} // namespace vistrel
