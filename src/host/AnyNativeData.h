#pragma once

#include "host/NativeDataStreams.h"

#include <memory>
#include <stdexcept>
#include <typeinfo>
#include <variant>

namespace vistrel {

class AnyNativeDataTypeException : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

// A value whose kind is known only at run time, such as a parameter of an analytics event. Up to Bytes, the place of
// a kind in the variant is its tag on the wire.
struct NativeValue {
    struct Array {
        static constexpr int32_t Mixed = 9;

        int32_t elementTag = Mixed; // the kind of all items, or Mixed where each carries its own tag
        std::vector<NativeValue> items;

        bool operator==(const Array&) const = default;
    };
    using Record = std::shared_ptr<const INativeData>;
    using Variant = std::variant<std::monostate, uint8_t, bool, int16_t, int32_t, int64_t, float, double, std::string,
                                 Bytes, Array, Record>;

    NativeValue() = default;
    NativeValue(std::string_view text) : value(std::string(text)) {}
    // A uint32_t throws AnyNativeDataTypeException: it would travel as a wider number than the host expects.
    template <class T>
        requires(!std::same_as<T, NativeValue> && std::convertible_to<T, Variant>)
    NativeValue(T value) : value(std::move(value)) {
        if constexpr (std::same_as<T, uint32_t>)
            throw AnyNativeDataTypeException("Unknown type: uint32_t");
    }

    bool IsNull() const { return value.index() == 0; }
    bool operator==(const NativeValue&) const = default;

    Variant value;
};

// Writes and reads tagged values. Errors of kind are AnyNativeDataTypeException.
class AnyNativeData {
public:
    static void Write(NativeDataWriter& writer, const NativeValue& value);
    static NativeValue Read(NativeDataReader& reader);
    // None for null; another kind throws std::bad_variant_access.
    template <class T> static std::optional<T> Read(NativeDataReader& reader) {
        NativeValue read = Read(reader);
        return read.IsNull() ? std::nullopt : std::optional(std::get<T>(std::move(read.value)));
    }

    // Spares: nothing in the game calls these.

    // Lets records of type T travel under the tag `id`; false when the id or the type is taken. Call it on the main
    // thread, before any value of that kind travels.
    template <class T> static bool Register(int32_t id) {
        return Register(id, typeid(T), []() -> std::shared_ptr<INativeData> { return std::make_shared<T>(); });
    }

private:
    static bool Register(int32_t id, const std::type_info& type, std::shared_ptr<INativeData> (*make)());
};

} // namespace vistrel
