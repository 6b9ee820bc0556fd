// Readers of outside bytes meet damaged copies of sound data. The sanitizers judge: every copy lies in a block of
// exactly its size, so that a read past its end is caught.

#include "engine/base/Random.h"
#include "host/NativeRecords.h"
#include "host/text/LanguageFormats.h"
#include "support/GameTest.h"
#include "support/Wire.h"

namespace vistrel {
namespace {

constexpr int rounds = 5000;

class HostFuzzTest : public GameTest {
public:
    static void Mutate(Bytes& bytes) {
        constexpr int32_t edges[] = {0, -1, -2, -9, 9, 255, 256, -256, 65535, INT32_MAX, INT32_MIN};
        const int at = Random::Range(0, static_cast<int>(bytes.size()));
        const auto anyByte = static_cast<uint8_t>(Random::Range(0, 256));
        switch (bytes.empty() ? 0 : Random::Range(0, 5)) {
        case 0:
            bytes.insert(bytes.begin() + at, anyByte);
            break;
        case 1:
            bytes[at] = anyByte;
            break;
        case 2:
            bytes.erase(bytes.begin() + at);
            break;
        case 3:
            bytes.resize(at);
            break;
        default:
            const Bytes edge = ToPayload(IntNativeData(edges[Random::Range(0, std::size(edges))]));
            std::copy_n(edge.begin(), std::min(edge.size(), bytes.size() - at), bytes.begin() + at);
        }
    }

    // The reader may accept or refuse, but only with its own errors, and both must happen.
    static void Fuzz(ByteSpan sound, const std::function<void(ByteSpan)>& read) {
        int refused = 0;
        for (int round = 0; round < rounds; ++round) {
            Bytes damaged(sound.begin(), sound.end());
            for (int left = Random::Range(1, 4); left > 0; --left)
                Mutate(damaged);
            try {
                read(Bytes(damaged));
            } catch (const std::out_of_range&) {
                ++refused;
            } catch (const std::invalid_argument&) {
                ++refused;
            } catch (const std::runtime_error&) {
                ++refused;
            }
        }
        EXPECT_GT(refused, 0);
        EXPECT_LT(refused, rounds);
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
