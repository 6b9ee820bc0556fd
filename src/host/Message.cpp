#include "host/Message.h"

#include "engine/base/Strings.h"

#include <stdexcept>

namespace vistrel {
namespace {

std::string HexPairs(ByteSpan bytes) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::vector<std::string> pairs;
    for (const uint8_t byte : bytes)
        pairs.push_back({digits[byte >> 4], digits[byte & 15]});
    return Join(pairs, "-");
}

} // namespace

Message::Message(int key, int state, uint8_t type, const void* data, int byteSize) : Message(key, state, type) {
    if (const auto* bytes = static_cast<const uint8_t*>(data); bytes && byteSize >= 0)
        RawData.emplace(bytes, bytes + byteSize);
}

template <class T> std::optional<T> Message::CovertData() const {
    if (DataType == TypeNothing)
        return std::nullopt;
    if (DataType == TypeNativeData)
        throw std::invalid_argument("please call CovertNativeData");
    if (DataType != TypeString && DataType != TypeBytes)
        throw std::invalid_argument(Concat("type error.type code: ", int{DataType}));
    if (DataType != (std::same_as<T, std::string> ? TypeString : TypeBytes))
        throw std::invalid_argument(Concat("Input Type is error.type code: ", int{DataType}));
    return RawData ? std::optional(T(RawData->begin(), RawData->end())) : std::nullopt;
}

template std::optional<std::string> Message::CovertData() const;
template std::optional<Bytes> Message::CovertData() const;

// Spares: nothing in the game calls these.
void Message::RequireNativeData() const {
    if (DataType != TypeNativeData)
        throw std::invalid_argument("type is not NativeData");
}

std::string Message::ToString() const {
    std::string data = "null";
    if (RawData)
        data = Concat('"', DataType == TypeString ? std::string(AsText(*RawData)) : HexPairs(*RawData), '"');
    return Concat(R"({ "Key": )", Key, R"(, "State": )", State, R"(, "Type": )", int{DataType}, R"(, "RawData": )",
                  data, "}");
}

} // namespace vistrel
