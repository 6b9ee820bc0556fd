#include "engine/data/Settings.h"
#include "engine/io/Resources.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Image.h"
#include "modes/maps/cats/MapModule.h"
#include "modes/maps/findlarge/FindLargeCommands.h"
#include "modes/maps/findlarge/MapManager.h"
#include "support/ProgramTest.h"
#include "support/StartedGameTest.h"

#include <thread>

namespace vistrel::maps {
namespace {

class CloudMapTest : public StartedGameTest {
public:
    // A test's frames would outrun the server.
    bool RunSlowlyUntil(const std::function<bool()>& condition) {
        return RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(15));
            return condition();
        });
    }
};

// Every find-large map is shipped, so one of them is taken for one of the cloud's.
class FindLargeCloudTest : public CloudMapTest {
public:
    void SetUp() override {
        const std::string shipped = "DefaultRes/AssetBundles/Maps/" + bundle;
        Resources::I().Override("Addresses",
                                ReplaceAll(Resources::I().Read("Addresses").value(), shipped, "https:" + bundle));
        Resources::I().Override("Configs/OnlineMaps", Json::Object({{"3", bundle}}).Dump());
        files::Replace(root + "/addressables/Android/" + bundle,
                       files::Read(Folders::I().content + "/" + shipped).value());
        CloudMapTest::SetUp();
    }

    const std::string bundle = "map_3.vexel3d";
    const std::string root = dataFolder + "/cloud";
};

TEST_F(FindLargeCloudTest, ItIsDownloadedWithProgressOnceAndPlayedFromTheDiskAfterwards) {
    CloudServer cloud(root);
    Settings::I().Override("cloud.storage", cloud.Address());
    const auto open = [] { ScriptVocabulary::I().modes["maps"].open("3"); };

    cloud.SetFault(CloudServer::Fault::Stall);
    open();
    const Image& bar = *WaitFor("Yun/Download/Fill").Get<Image>();
    ASSERT_TRUE(RunSlowlyUntil([&] { return bar.fillAmount > 0.4f; }));
    EXPECT_LT(bar.fillAmount, 0.6f);
    cloud.SetFault(CloudServer::Fault::None);
    ASSERT_TRUE(RunSlowlyUntil([] { return !Find("Yun/Download"); }));
    FindOnMap(*this, 1);
    EXPECT_TRUE(files::Exists(BigMapMiddlewareUtil::GetSavedPathName(bundle)));

    cloud.SetFault(CloudServer::Fault::Fail);
    open();
    WaitForMap(*this);
    EXPECT_EQ(MapManager::I().CurLevelData->GetProgress().found, 1);
    EXPECT_EQ(cloud.RequestCount("addressables/Android/" + bundle), 1);
}

TEST_F(CloudMapTest, TheLastCatMapComesFromTheCloud) {
    CloudServer cloud(Folders::I().content + "/cloud");
    Settings::I().Override("cloud.storage", cloud.Address());
    ScriptVocabulary::I().modes["cats"].open("bw3");
    EXPECT_TRUE(RunSlowlyUntil([] { return MapModule::I().IsReady(); }));
    EXPECT_EQ(cloud.RequestCount("addressables/Android/map_bw3.vexel3d"), 1);
}

// In the real program.
class EveryMapTest : public ProgramTest, public testing::WithParamInterface<std::string> {};

TEST_P(EveryMapTest, IsSolvedLevelByLevel) {
    const MapConfig map =
        ParseRecord<MapConfig>(Resources::I().Read(Concat(MapConst::ConfigRoot, GetParam())).value()).value();
    std::string script = Concat("level maps ", map.ID, "\n");
    for (const MapConfig::MapLevel& level : map.MapLevels)
        script += Concat("solve\ncheck maps.keys ", level.Level, "\ntap btn_continue\n");
    EXPECT_EQ(Start(Written(script + "wait MapList")).Wait(), 0);
}

std::vector<std::string> EveryMap() {
    std::vector<std::string> ids;
    for (const std::string& source : ProgramTest::LevelsOf("maps"))
        if (const std::string id = Split(source, '_')[0]; ParseInt(id))
            ids.push_back(id);
    return ids;
}

INSTANTIATE_TEST_SUITE_P(, EveryMapTest, testing::ValuesIn(EveryMap()), [](const auto& info) { return info.param; });

} // namespace
} // namespace vistrel::maps
