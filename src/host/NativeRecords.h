/*
 * Holds the numbers that name the host's operations and the records that carry their data. A
 * two-way record pairs Reader with Writer over the same fields, and a record that is only sent has
 * Writer alone. An event with parameters runs the plain event's methods first, so its bytes begin
 * with the same fields. ShareRect stays outside this scheme: it is plain memory and is never
 * streamed field by field here.
 */
#pragma once

// The records and numbers that the host's own operations carry.

#include "host/AnyNativeData.h"
#include "host/NativeKinds.h"

namespace vistrel {

// The keys of the host's own operations, all in the reserved range.
struct ConnectionRetain {
    // The numbers are hexadecimal and have a gap: after 0x0F00000C comes 0x0F000010. Both sides
    // must agree on them, so an existing one cannot be renumbered here alone.
    static constexpr int Retain = 0x0F000001;
    static constexpr int HasInterstitial = 0x0F000002;
    static constexpr int ShowInterstitial = 0x0F000003;
    static constexpr int HasIncentiveVideo = 0x0F000004;
    static constexpr int ShowIncentiveVideo = 0x0F000005;
    static constexpr int GetBannerHeight = 0x0F000006;
    static constexpr int HasBanner = 0x0F000007;
    static constexpr int ShowBanner = 0x0F000008;
    static constexpr int OnEvent = 0x0F000009;
    static constexpr int OnEventWithTexts = 0x0F00000A;
    static constexpr int Feedback = 0x0F00000B;
    static constexpr int Rate = 0x0F00000C;
    static constexpr int GetOnlineParam = 0x0F000010;
    static constexpr int HideBanner = 0x0F000011;
    static constexpr int Agreement = 0x0F000012;
    static constexpr int OnEventPlus = 0x0F000013;
};

struct MessageRetain {
    // Equal to ConnectionRetain::ShowInterstitial, so a number has a meaning only within its own
    // set.
    static constexpr int AppLifeCallback = 0x0F000003;
};

// A record of one field.
template <class T> struct SingleNativeData : INativeData {
    // FromPayload and ReadNativeData make an empty record first and then fill it, so they need
    // this constructor.
    SingleNativeData() = default;
    explicit SingleNativeData(T data) : Data(std::move(data)) {}

    void Reader(NativeDataReader& reader) override;
    void Writer(NativeDataWriter& writer) const override;

    // The braces start a scalar at zero or false and an optional as absent, so even an unfilled
    // record can be written.
    T Data{};
};

using StringNativeData = SingleNativeData<OptionalText>;
using BoolNativeData = SingleNativeData<bool>;
using IntNativeData = SingleNativeData<int32_t>;
using FloatNativeData = SingleNativeData<float>;
using DoubleNativeData = SingleNativeData<double>;
using StringDictNativeData = SingleNativeData<std::optional<TextMap>>;
using NativeDictNativeData = SingleNativeData<std::optional<NativeValueMap>>;

struct StringKeyValueNativeData : INativeData {
    StringKeyValueNativeData() = default;
    StringKeyValueNativeData(OptionalText key, OptionalText value) : Key(std::move(key)), Value(std::move(value)) {}

    void Reader(NativeDataReader& reader) override;
    void Writer(NativeDataWriter& writer) const override;

    // Either may be absent in the bytes. Reading a TextMap refuses an entry without a key.
    OptionalText Key;
    OptionalText Value;
};

// An analytics event.
struct OnEventNativeData : INativeData {
    // There is no default constructor, so FromPayload must be given an existing event to fill
    // rather than asked to make one.
    OnEventNativeData(EventPlatform platform, OptionalText name) : Platform(platform), Name(std::move(name)) {}

    void Reader(NativeDataReader& reader) override;
    void Writer(NativeDataWriter& writer) const override;

    EventPlatform Platform;
    OptionalText Name;
};

// An analytics event with parameters.
template <class Dict> struct EventWithData : OnEventNativeData {
    EventWithData(EventPlatform platform, OptionalText name, std::optional<Dict> data)
        : OnEventNativeData(platform, std::move(name)), Data(std::move(data)) {}

    void Reader(NativeDataReader& reader) override {
        OnEventNativeData::Reader(reader);
        // A payload that ends after the name reads as an event without parameters, because the
        // presence byte falls back to false.
        Data = reader.ReadNativeData<Dict>();
    }
    void Writer(NativeDataWriter& writer) const override {
        OnEventNativeData::Writer(writer);
        // Absence has two levels: no record is the single byte 0, while a record without a map is
        // the byte 1 followed by a count of -1.
        writer.WriteNativeData(Data);
    }

    std::optional<Dict> Data;
};

using OnEventPlusNativeData = EventWithData<StringDictNativeData>;
using OnEventPlus2NativeData = EventWithData<NativeDictNativeData>;

// How a rewarded video ended.
struct VexelAgentAdsReturn : INativeData {
    // Sent as a number, Successful as 0 and Failed as 1, so the order of the names is part of the
    // format.
    enum class AdsStatus { Successful, Failed };

    VexelAgentAdsReturn() = default;
    VexelAgentAdsReturn(AdsStatus status, OptionalText error) : Status(status), Error(std::move(error)) {}

    void Reader(NativeDataReader& reader) override;
    void Writer(NativeDataWriter& writer) const override;

    // Starts as Failed, so a record that was never filled does not pass for a success.
    AdsStatus Status = AdsStatus::Failed;
    OptionalText Error;
};

// Implements only the writing interface, so it cannot be read back from a payload.
struct WriterOnlyAgreementData : INativeDataWriter {
    WriterOnlyAgreementData(int32_t type, OptionalText message) : Type(type), Message(std::move(message)) {}

    void Writer(NativeDataWriter& writer) const override;

    int32_t Type;
    OptionalText Message;
};

// Four insets, laid out in memory as the host fills them.
template <class T> struct ShareRect {
    explicit ShareRect(T all = 0) : ShareRect(all, all, all, all) {}
    ShareRect(T left, T right, T top, T bottom) : Left(left), Right(right), Top(top), Bottom(bottom) {}

    std::string ToString() const;

    // The order is part of the layout: Left, Right, Top, Bottom, which makes 16 bytes for int32_t.
    // A virtual method or another field in front would shift them all.
    T Left, Right, Top, Bottom;
};

using ShareRectI = ShareRect<int32_t>;
using ShareRectF = ShareRect<float>;

} // namespace vistrel
