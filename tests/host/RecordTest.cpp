#include "host/NativeRecords.h"
#include "support/GameTest.h"
#include "support/Wire.h"

namespace vistrel {
namespace {

using HostRecordTest = GameTest;
using Array = NativeValue::Array;

Bytes Tagged(const NativeValue& value) {
    NativeDataWriter writer;
    AnyNativeData::Write(writer, value);
    return writer.Data();
}

NativeValue Untagged(const Bytes& bytes) {
    NativeDataReader reader(bytes);
    return AnyNativeData::Read(reader);
}

// Written as these bytes, and read from them into a blank record that writes them again.
template <class T> void ExpectWire(const T& record, std::string_view hex, T blank = {}) {
    const Bytes bytes = Hex(hex);
    EXPECT_EQ(ToPayload(record), bytes) << hex;
    NativeDataReader reader(bytes);
    blank.Reader(reader);
    EXPECT_EQ(reader.Remaining(), 0u) << hex;
    EXPECT_EQ(ToPayload(blank), bytes) << hex;
}

TEST_F(HostRecordTest, RecordsHaveTheirWireForm) {
    ExpectWire(StringNativeData(""), "00 00 00 00");
    ExpectWire(StringNativeData(), "FF FF FF FF");
    ExpectWire(BoolNativeData(true), "01");
    ExpectWire(IntNativeData(-2), "FE FF FF FF");
    ExpectWire(FloatNativeData(1), "00 00 80 3F");
    ExpectWire(DoubleNativeData(1), "00 00 00 00 00 00 F0 3F");
    ExpectWire(VexelAgentAdsReturn(), "01 00 00 00 FF FF FF FF", {VexelAgentAdsReturn::AdsStatus::Successful, ""});
    ExpectWire(StringDictNativeData(), "FF FF FF FF");
    ExpectWire(StringDictNativeData(TextMap()), "00 00 00 00");
    ExpectWire(NativeDictNativeData(), "FF FF FF FF");
    ExpectWire(NativeDictNativeData(NativeValueMap()), "00 00 00 00");
    ExpectWire(OnEventNativeData(EventPlatform::Firebase, "abc"), "02 00 00 00 03 00 00 00 61 62 63", {{}, {}});
    ExpectWire(OnEventPlusNativeData(EventPlatform::UMeng, "", StringDictNativeData(TextMap{{"a", "b"}})),
               "04 00 00 00 00 00 00 00  01 01 00 00 00 01 01 00 00 00 61 01 00 00 00 62", {{}, {}, {}});
    ExpectWire(OnEventPlus2NativeData(EventPlatform::Vexel, "", NativeDictNativeData(NativeValueMap{{"n", 5}})),
               "08 00 00 00 00 00 00 00  01 01 00 00 00 01 00 00 00 6E 04 00 00 00 05 00 00 00", {{}, {}, {}});
    EXPECT_EQ(ToPayload(WriterOnlyAgreementData(2, "a")), Hex("02 00 00 00 01 00 00 00 61"));
    EXPECT_EQ(ShareRectI(7).ToString(), "{Left: 7, Right: 7, Top: 7, Bottom: 7}");
}

TEST_F(HostRecordTest, TaggedValuesHaveTheirWireForm) {
    const std::pair<NativeValue, std::string_view> cases[] = {
        {{}, "00 00 00 00"},
        {uint8_t{7}, "01 00 00 00 07"},
        {true, "02 00 00 00 01"},
        {int16_t{-1}, "03 00 00 00 FF FF"},
        {int64_t{5}, "05 00 00 00 05 00 00 00 00 00 00 00"},
        {1.f, "06 00 00 00 00 00 80 3F"},
        {1.0, "07 00 00 00 00 00 00 00 00 00 F0 3F"},
        {"x", "08 00 00 00 01 00 00 00 78"},
        {Bytes{9}, "09 00 00 00 01 00 00 00 09"},
        {Array{4, {5}}, "FC FF FF FF 01 00 00 00 05 00 00 00"},
        {Array{8, {NativeValue()}}, "F8 FF FF FF 01 00 00 00 FF FF FF FF"},
        {Array{Array::Mixed, {1, "x"}}, "F7 FF FF FF 02 00 00 00 04 00 00 00 01 00 00 00 08 00 00 00 01 00 00 00 78"},
    };
    for (const auto& [value, hex] : cases) {
        EXPECT_EQ(Tagged(value), Hex(hex)) << hex;
        EXPECT_TRUE(Untagged(Hex(hex)) == value) << hex;
    }
    EXPECT_TRUE(Untagged(Hex("FC FF FF FF FF FF FF FF")).IsNull());
    EXPECT_EQ(ErrorOf([] { Untagged(Hex("0A 00 00 00")); }), "Unknown type id: 10");
    EXPECT_EQ(ErrorOf([] { Untagged(Hex("F6 FF FF FF")); }), "Unknown type id: -10");
    EXPECT_EQ(ErrorOf([] { Tagged(uint32_t{5}); }), "Unknown type: uint32_t");
    EXPECT_THROW(Tagged(Array{4, {"x"}}), AnyNativeDataTypeException);
}

TEST_F(HostRecordTest, RegisteredRecordsTravelAsTaggedValues) {
    const NativeValue record = std::make_shared<IntNativeData>(3);
    EXPECT_TRUE(ErrorOf([&] { Tagged(record); }).starts_with("Unknown type: "));
    EXPECT_EQ(ErrorOf([] { AnyNativeData::Register<IntNativeData>(255); }), "Id range [256, 2147483647)");
    EXPECT_TRUE(AnyNativeData::Register<IntNativeData>(256));
    EXPECT_FALSE(AnyNativeData::Register<BoolNativeData>(256));
    EXPECT_FALSE(AnyNativeData::Register<IntNativeData>(257));

    const Bytes array = Hex("00 FF FF FF 02 00 00 00 01 03 00 00 00 00");
    EXPECT_EQ(Tagged(record), Hex("00 01 00 00 01 03 00 00 00"));
    EXPECT_EQ(Tagged(Array{256, {record, {}}}), array);
    EXPECT_EQ(Tagged(Untagged(array)), array);
}

TEST_F(HostRecordTest, NumberArraysCountBytes) {
    NativeDataWriter writer;
    writer.WriteIntArray(std::vector{1, -2, 3});
    writer.WriteFloatArray(std::vector{0.5f});
    writer.WriteIntArray(std::nullopt);
    EXPECT_EQ(writer.Data()[0], 12);
    NativeDataReader reader(writer.Data());
    EXPECT_EQ(reader.ReadIntArray(), (std::vector{1, -2, 3}));
    EXPECT_EQ(reader.ReadFloatArray(), std::vector{0.5f});
    EXPECT_EQ(reader.ReadIntArray(), std::nullopt);

    const Bytes odd = Hex("0A 00 00 00 01 00 00 00 02 00 00 00 EE EE 07");
    NativeDataReader oddReader(odd);
    EXPECT_EQ(oddReader.ReadIntArray(), (std::vector{1, 2}));
    EXPECT_EQ(oddReader.ReadByte(), 7);
}

TEST_F(HostRecordTest, ShortDataFailsStrictReadsAndSparesLenientOnes) {
    const Bytes bytes = Hex("09 00 00 00 61 62");
    NativeDataReader reader(bytes);
    EXPECT_EQ(reader.ReadBytes(), Bytes());
    EXPECT_THROW(reader.ReadInt(), std::out_of_range);
    EXPECT_EQ(reader.ReadLong(-5), -5);
    EXPECT_EQ(reader.ReadShort(), 0x6261);
    EXPECT_EQ(reader.ReadString(), std::nullopt);
    EXPECT_FALSE(reader.ReadNativeData<IntNativeData>());
    EXPECT_FALSE(reader.ReadNativeDataList<IntNativeData>());
}

TEST_F(HostRecordTest, CountsAndNestingThatTheDataCannotHoldAreRefused) {
    EXPECT_THROW(FromPayload<StringDictNativeData>(Hex("FF FF FF 7F 01")), std::out_of_range);
    EXPECT_THROW(FromPayload<NativeDictNativeData>(Hex("FF FF FF 7F 01")), std::out_of_range);
    for (const char* hex : {"F8 FF FF FF FF FF FF 7F", "F7 FF FF FF FF FF FF FF", "FC FF FF FF FE FF FF FF"})
        EXPECT_THROW(Untagged(Hex(hex)), std::out_of_range) << hex;

    const Bytes level = Hex("F7 FF FF FF 01 00 00 00");
    Bytes deep;
    for (int i = 0; i < 100'000; ++i)
        deep.insert(deep.end(), level.begin(), level.end());
    EXPECT_THROW(Untagged(deep), std::out_of_range);
}

TEST_F(HostRecordTest, MapsKeepTheLaterValueAndRefuseHoles) {
    const Bytes twice = ToPayload(StringDictNativeData(TextMap{{"a", "1"}, {"b", "2"}, {"a", "3"}}));
    EXPECT_EQ(FromPayload<StringDictNativeData>(twice).Data, (TextMap{{"a", "3"}, {"b", "2"}}));
    EXPECT_THROW(FromPayload<StringDictNativeData>(Hex("01 00 00 00 00")), std::invalid_argument);
    EXPECT_THROW(FromPayload<NativeDictNativeData>(Hex("01 00 00 00 FF FF FF FF 00 00 00 00")), std::invalid_argument);
}

} // namespace
} // namespace vistrel
