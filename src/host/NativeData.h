#pragma once

// The binary records that cross the host channel: a record is its fields in a fixed order, little-endian, with no names
// and no padding. The host reads and writes the same bytes. What writes and reads the fields is in NativeDataStreams.h.

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

using Bytes = std::vector<uint8_t>;
using ByteSpan = std::span<const uint8_t>;
// The channel tells an absent text from an empty one.
using OptionalText = std::optional<std::string>;
using OptionalTextView = std::optional<std::string_view>;

ByteSpan AsBytes(std::string_view text);
std::string_view AsText(ByteSpan bytes);

class NativeDataReader;
class NativeDataWriter;

struct INativeDataReader {
    virtual ~INativeDataReader() = default;
    virtual void Reader(NativeDataReader& reader) = 0;
};

struct INativeDataWriter {
    virtual ~INativeDataWriter() = default;
    virtual void Writer(NativeDataWriter& writer) const = 0;
};

// A record that travels both ways. Reader consumes exactly what Writer produces.
struct INativeData : INativeDataReader, INativeDataWriter {};

// A whole payload is the record's fields alone, with no presence byte.
Bytes ToPayload(const INativeDataWriter& record);
void FromPayload(ByteSpan payload, INativeDataReader& record);
template <class T> T FromPayload(ByteSpan payload) {
    T record;
    FromPayload(payload, record);
    return record;
}

} // namespace vistrel
