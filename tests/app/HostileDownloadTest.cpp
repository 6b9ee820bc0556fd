// Small downloads that would unfold into gigabytes.

#include "base/Zip.h"
#include "cloud/CloudServer.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "modes/finding/LevelTest.h"
#include "shell/windows/GameUtility.h"

#include <ctime>
#include <fstream>

namespace vistrel {
namespace {

std::string Png(int side) {
    return Pixels{side, side, std::vector<uint8_t>(size_t{4} * side * side, 255)}.EncodePng();
}

std::string Repeated(std::string_view text, int count) {
    std::string all;
    for (int i = 0; i < count; ++i)
        all += text;
    return all;
}

// A level that can be played, but for what is put into it.
std::vector<tools::ZipEntry> LevelWith(std::string_view animations, std::string_view moreFields = {}) {
    return {{"config.json", Concat(R"({"mainName": "main", "layerWidth": 900, "layerHeight": 900, "mainWidth": 900,
                                       "mainHeight": 900, "clipInfos": [{"clipName": "cat", "canClick": true,
                                       "width": 60, "height": 60, "clipAnimations": [)",
                                   animations, "]}]", moreFields, "}")},
            {"main.png", Png(8)},
            {"cat.png", Png(8)}};
}

// The growth of the process's memory at its highest, and its processor time: other tests share the machine's clock.
class Cost {
public:
    Cost() {
        std::ofstream("/proc/self/clear_refs") << 5; // starts the peak anew
        megabytesBefore = PeakMegabytes();
    }

    double Megabytes() const { return PeakMegabytes() - megabytesBefore; }
    double Seconds() const { return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC; }

private:
    static double PeakMegabytes() {
        std::ifstream status("/proc/self/status");
        double kilobytes = 0;
        for (std::string word; status >> word && word != "VmHWM:";) {
        }
        status >> kilobytes;
        return kilobytes / 1024;
    }

    const std::clock_t start = std::clock();
    double megabytesBefore = 0;
};

class HostileDownload : public LevelTest {
protected:
    static constexpr const char* asset = "77_made";

    void Serve(const std::vector<tools::ZipEntry>& entries) {
        Settings::I().Override("cloud.storage", cloud.Address());
        files::Replace(dataFolder + "/cloud/levels_bytes/" + file, tools::PackZip(entries));
    }

    void ExpectRefusal() {
        Request(77, asset);
        ASSERT_TRUE(RunUntil([] { return usleep(1000) == 0 && !FindLevel(); }, 600));
        EXPECT_EQ(TextOf(WaitFor("UITooltipWindow")), GameUtility::GetText("LoadFail"));
        EXPECT_FALSE(files::Exists(ResourcesUtils::GetSavedPathByName(file)));
    }

    void ExpectCheapRefusal(const std::vector<tools::ZipEntry>& entries) {
        ExpectRefusal(); // of a level that is not there: the windows are made before the measuring begins
        Serve(entries);
        const Cost cost;
        ExpectRefusal();
        std::cout << "refused in " << cost.Seconds() << " s and " << cost.Megabytes() << " MB\n";
        EXPECT_LT(cost.Seconds(), 2);
        EXPECT_LT(cost.Megabytes(), 150);
        ExpectAGoodServerToWork();
    }

    void ExpectAGoodServerToWork() {
        Serve(LevelWith(""));
        Request(77, asset);
        EXPECT_TRUE(RunUntil([] { return usleep(1000) == 0 && IsInPlay(); }, 600));
    }

    const std::string file = ResourcesUtils::GetLevelAssetCompletelyName(asset, "FindObj");
    CloudServer cloud{dataFolder + "/cloud"};
};

TEST_F(HostileDownload, TwoHundredLargePictures) {
    std::vector<tools::ZipEntry> entries = LevelWith("");
    const std::string picture = Png(2048);
    for (int index = 0; index < 200; ++index)
        entries.push_back({Concat("picture", index, ".png"), picture});
    ExpectCheapRefusal(entries);
}

TEST_F(HostileDownload, PicturesThatClaimToHoldGigabytes) {
    const std::string picture = Png(8).substr(0, 33) + "\x7F\xFF\xFF\xF0tEXt";
    std::vector<tools::ZipEntry> entries = LevelWith("");
    for (int index = 0; index < 40; ++index)
        entries.push_back({Concat("spare", index, ".png"), picture});
    ExpectError("LoadImage failed");
    Serve(entries);
    const Cost cost;
    EXPECT_FALSE(Pixels::Decode(picture));
    Request(77, asset);
    EXPECT_TRUE(RunUntil([] { return usleep(1000) == 0 && IsInPlay(); }, 600));
    EXPECT_LT(cost.Megabytes(), 150);
}

TEST_F(HostileDownload, ADescriptionOfSixtyMegabytes) {
    ExpectCheapRefusal(LevelWith("", Concat(R"(, "more": [)", Repeated(Repeated("0,", 1000), 30'000), "0]")));
}

TEST_F(HostileDownload, TwoHundredThousandAnimations) {
    const std::string animation = R"({"animtionType": 1, "duration": 1, "endValue": [0, 0, 9]})";
    ExpectCheapRefusal(LevelWith(Repeated(animation + ",", 199'999) + animation));
}

TEST_F(HostileDownload, AnimationsThatFitTheBudgetAreCountedToo) {
    ExpectError("too many animations");
    Serve(LevelWith(Repeated("{},", 5000) + "{}"));
    ExpectRefusal();
    ExpectAGoodServerToWork();
}

TEST_F(HostileDownload, APreviewLargerThanAScreenIsNeitherDecodedNorKept) {
    const std::string preview = "findobjshowing_77_made.png";
    Settings::I().Override("cloud.storage", cloud.Address());
    files::Replace(dataFolder + "/cloud/images/" + preview, Png(8000));
    const Cost cost;
    const ImageAssetPtr asset = ResourcesUtils::GetImageAssetDirectly(preview, ResourcesUtils::GroupType_FindObj);
    asset->StartDownload();
    ASSERT_TRUE(RunUntil([&] { return usleep(1000) == 0 && asset->LoadCompelte(); }, 600));
    EXPECT_FALSE(asset->IsValid());
    EXPECT_FALSE(files::Exists(ResourcesUtils::GetSavedPathByName(preview)));
    EXPECT_LT(cost.Megabytes(), 100) << "its pixels would take 256";
}

TEST_F(HostileDownload, AHugeTableIsNeitherTakenNorKept) {
    const std::string table = SystemDefine::Path_SpriteTagsConfig_Infinite;
    const size_t shippedRows = ConfigurationManager::I().spawnItemCfg_infinite.size();
    const std::string saved = ResourcesUtils::GetSavedPathByName(table);
    for (const std::string& path : {saved, dataFolder + "/cloud/configs/" + table})
        files::Replace(path, Repeated("apple,1,2\n", 100'000));
    Restart();
    Settings::I().Override("cloud.storage", cloud.Address());
    StartGame(*this);
    const ConfigAssetPtr items = ResourcesUtils::GetConfigAsset(table, false);
    EXPECT_TRUE(RunUntil([&] { return items->LoadCompelte(); }, 60));
    EXPECT_EQ(ConfigurationManager::I().spawnItemCfg_infinite.size(), shippedRows);
    EXPECT_FALSE(files::Exists(saved));
}

} // namespace
} // namespace vistrel
