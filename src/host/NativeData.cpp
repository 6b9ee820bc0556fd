/*
 * Turns values into the flat bytes of a payload and back. The writer adds to the end of one
 * buffer, and the reader takes from the front of a shrinking span through Take, whose check keeps
 * it inside the payload. Nothing in the bytes tells a field's type, so reads must follow the order
 * and widths of the writes. Strings, byte blocks and number arrays share one form: a four-byte
 * length in bytes, then the content, with -1 for an absent value.
 */
#include "host/NativeDataStreams.h"

#include <bit>
#include <cstring>
#include <stdexcept>

namespace vistrel {
namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

template <class T> ByteSpan Memory(std::span<const T> values) {
    return {reinterpret_cast<const uint8_t*>(values.data()), values.size_bytes()};
}

template <class T> ByteSpan Memory(const T& value) {
    return Memory(std::span(&value, 1));
}

} // namespace

// Gives a view of the same memory, not a copy, so the text must outlive it. The same holds for
// AsText.
ByteSpan AsBytes(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

std::string_view AsText(ByteSpan bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void NativeDataWriter::Write(int16_t value) {
    Append(Memory(value));
}

void NativeDataWriter::Write(int32_t value) {
    Append(Memory(value));
}

void NativeDataWriter::Write(int64_t value) {
    Append(Memory(value));
}

void NativeDataWriter::Write(float value) {
    Append(Memory(value));
}

void NativeDataWriter::Write(double value) {
    Append(Memory(value));
}

void NativeDataWriter::Append(ByteSpan raw) {
    bytes.insert(bytes.end(), raw.begin(), raw.end());
}

void NativeDataWriter::WriteCount(std::optional<size_t> count) {
    // Both arms are int, which selects the four-byte Write: a count of 3 becomes 03 00 00 00, and
    // none becomes FF FF FF FF.
    Write(count ? static_cast<int32_t>(*count) : -1);
}

void NativeDataWriter::WriteString(OptionalTextView text) {
    WriteBytes(text ? std::optional(AsBytes(*text)) : std::nullopt);
}

void NativeDataWriter::WriteBytes(std::optional<ByteSpan> data) {
    if (!data)
        return WriteCount(std::nullopt);
    WriteCount(data->size());
    Append(*data);
}

void NativeDataWriter::WriteNativeData(const INativeDataWriter* record) {
    // The comparison is a bool, so this writes a single byte, and a null record ends there.
    Write(record != nullptr);
    if (record)
        record->Writer(*this);
}

ByteSpan NativeDataReader::Take(size_t size) {
    // Throws before the span moves, so a failed read leaves the position unchanged.
    if (size > data.size())
        throw std::out_of_range("The data ends too early.");
    const ByteSpan taken = data.first(size);
    data = data.subspan(size);
    return taken;
}

template <class T> T NativeDataReader::ReadScalar(std::optional<T> fallback) {
    // With three bytes left, ReadInt(-1) gives -1 and leaves those three unread. Without a
    // fallback the same case reaches Take and throws.
    if (fallback && data.size() < sizeof(T))
        return *fallback;
    T value;
    // Copied rather than cast, because a field may start at any address, such as an int right
    // after a one-byte bool.
    std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
    return value;
}

uint8_t NativeDataReader::ReadByte(std::optional<uint8_t> fallback) {
    return ReadScalar(fallback);
}

bool NativeDataReader::ReadBoolean(std::optional<bool> fallback) {
    return ReadByte(fallback) != 0;
}

int16_t NativeDataReader::ReadShort(std::optional<int16_t> fallback) {
    return ReadScalar(fallback);
}

int32_t NativeDataReader::ReadInt(std::optional<int32_t> fallback) {
    return ReadScalar(fallback);
}

int64_t NativeDataReader::ReadLong(std::optional<int64_t> fallback) {
    return ReadScalar(fallback);
}

float NativeDataReader::ReadFloat(std::optional<float> fallback) {
    return ReadScalar(fallback);
}

double NativeDataReader::ReadDouble(std::optional<double> fallback) {
    return ReadScalar(fallback);
}

std::optional<ByteSpan> NativeDataReader::ReadBlock() {
    // The fallback makes a payload that ends before the length read as an absent value.
    const int32_t length = ReadInt(-1);
    if (length < 0)
        return std::nullopt;
    // The negative case must be gone before this cast, which would turn it into a huge size. A
    // length of 10 with 4 bytes left gives an empty block, and the next read starts at those 4
    // bytes.
    return static_cast<size_t>(length) <= data.size() ? Take(length) : ByteSpan();
}

template <class T> std::optional<std::vector<T>> NativeDataReader::ReadScalars() {
    const std::optional<ByteSpan> block = ReadBlock();
    if (!block)
        return std::nullopt;
    // The length counts bytes and the division rounds down: a block of 10 bytes gives two int32_t
    // values, and its last 2 bytes are consumed but dropped.
    std::vector<T> values(block->size() / sizeof(T));
    // An empty block may have a null address, which memcpy must not be given even for zero bytes.
    if (!values.empty())
        std::memcpy(values.data(), block->data(), values.size() * sizeof(T));
    return values;
}

OptionalText NativeDataReader::ReadString() {
    const std::optional<ByteSpan> block = ReadBlock();
    return block ? OptionalText(AsText(*block)) : std::nullopt;
}

std::optional<Bytes> NativeDataReader::ReadBytes() {
    return ReadScalars<uint8_t>();
}

size_t NativeDataReader::CheckCount(int32_t count) const {
    if (count < 0 || static_cast<size_t>(count) > data.size())
        throw std::out_of_range("The data cannot hold " + std::to_string(count) + " elements.");
    return count;
}

Bytes ToPayload(const INativeDataWriter& record) {
    NativeDataWriter writer;
    record.Writer(writer);
    return writer.Data();
}

void FromPayload(ByteSpan payload, INativeDataReader& record) {
    NativeDataReader reader(payload);
    record.Reader(reader);
}

// Spares: nothing in the game calls these.
void NativeDataWriter::WriteIntArray(std::optional<std::span<const int32_t>> values) {
    // The length in front is in bytes, not elements: three values are preceded by 12.
    WriteBytes(values ? std::optional(Memory(*values)) : std::nullopt);
}

void NativeDataWriter::WriteFloatArray(std::optional<std::span<const float>> values) {
    WriteBytes(values ? std::optional(Memory(*values)) : std::nullopt);
}

std::optional<std::vector<int32_t>> NativeDataReader::ReadIntArray() {
    return ReadScalars<int32_t>();
}

std::optional<std::vector<float>> NativeDataReader::ReadFloatArray() {
    return ReadScalars<float>();
}

} // namespace vistrel
