#include "host/NativeRecords.h"
#include "host/text/LanguageFormats.h"
#include "support/Damage.h"
#include "support/GameTest.h"
#include "support/Wire.h"

namespace vistrel {
namespace {

class HostFuzzTest : public GameTest {
public:
    // The reader may refuse, but only with its own errors.
    static void Fuzz(ByteSpan sound, const std::function<void(ByteSpan)>& read) {
        vistrel::Fuzz(AsText(sound), 5000, [&](std::string_view damaged) {
            try {
                read(AsBytes(damaged));
                return true;
            } catch (const std::out_of_range&) {
            } catch (const std::invalid_argument&) {
            } catch (const std::runtime_error&) {
            }
            return false;
        });
    }
};

TEST_F(HostFuzzTest, TaggedValues) {
    using Array = NativeValue::Array;
    AnyNativeData::Register<StringDictNativeData>(256);
    const NativeValueMap values = {{"flag", true},
                                   {"texts", Array{8, {"a", "bc"}}},
                                   {"mixed", Array{Array::Mixed, {1.5, Bytes{1, 2}, Array{5, {int64_t{1}}}}}},
                                   {"record", std::make_shared<StringDictNativeData>(TextMap{{"k", "v"}})}};
    Fuzz(ToPayload(NativeDictNativeData(values)), [](ByteSpan bytes) {
        const Bytes written = ToPayload(FromPayload<NativeDictNativeData>(bytes));
        EXPECT_NO_THROW(FromPayload<NativeDictNativeData>(written));
    });
}

TEST_F(HostFuzzTest, ArraysAndNestedRecords) {
    NativeDataWriter writer;
    writer.WriteIntArray(std::vector{1, 2});
    writer.WriteFloatArray(std::vector{1.f});
    StringDictNativeData(TextMap{{"a", "b"}, {"cd", ""}}).Writer(writer);
    Fuzz(writer.Data(), [](ByteSpan bytes) {
        NativeDataReader reader(bytes);
        reader.ReadIntArray();
        reader.ReadFloatArray();
        StringDictNativeData().Reader(reader);
    });
}

TEST_F(HostFuzzTest, LanguageFiles) {
    const std::string file = LanguageTextAsset::Writer({{"Next", "下一个"}, {"", ""}, {"None", std::nullopt}});
    Fuzz(AsBytes(file), [](ByteSpan bytes) {
        const auto items = LanguageTextAsset::Reader(AsText(bytes));
        EXPECT_EQ(LanguageTextAsset::Reader(LanguageTextAsset::Writer(items)), items);
    });
}

TEST_F(HostFuzzTest, FilePackages) {
    const FilePackageTextAsset::FileHandle files[] = {{"i18n", "0123456789"}, {"English", "abc"}, {"Thai", ""}};
    Fuzz(AsBytes(FilePackageTextAsset::Writer(files)), [](ByteSpan bytes) {
        FilePackageTextAsset::Reader reader{std::string(AsText(bytes))};
        reader.ReadHeader();
        for (const std::string& name : reader.FileNames())
            EXPECT_LE(std::string(reader.GetFile(name)).size(), bytes.size());
    });
}

} // namespace
} // namespace vistrel
