#include "core/base/PathUtilsEx.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ContentTest.h"
#include "core/content/FindObjConfig.h"
#include "support/FakeHttp.h"

namespace vistrel {
namespace {

using Fault = CloudServer::Fault;

const std::string greenhouseFile = "findobjlevel_10_greenhouse.vexel3d";
const std::string greenhouseObject = "levels_bytes/" + greenhouseFile;

// The greenhouse is the level that is not shipped.
class LevelDownloadTest : public ContentTest {
public:
    LevelDownloadTest() {
        Publish(greenhouseObject, greenhouseBytes);
        Log::Listen(window, [this](const LogEntry& entry) {
            if (entry.type == LogType::Warning && entry.text.starts_with("The download"))
                complaints.push_back(entry.text);
        });
    }

    ABAssetPtr Begin(std::string_view level = "10_greenhouse") {
        answers = 0;
        const ABAssetPtr asset =
            TextureManager::I().GetLevelAsset_FindObj(window, level, [this](const SpriteList& loaded, auto described) {
                ++answers;
                sprites = loaded;
                config = described;
            });
        asset->StartDownload();
        return asset;
    }

    // Whether the level can be played. There must be exactly one answer.
    bool Finish() {
        EXPECT_TRUE(RunUntil([&] { return answers > 0; }, 40));
        Frames(40);
        EXPECT_EQ(answers, 1);
        return config != nullptr;
    }

    ABAssetPtr BeginAndStall() {
        cloud.SetFault(Fault::Stall);
        const ABAssetPtr asset = Begin();
        EXPECT_TRUE(RunUntil([&] { return asset->DownloadProcess() > 0.49f; }, 40));
        return asset;
    }

    const std::string greenhouseBytes = files::Read(Folders::I().content + "/cloud/" + greenhouseObject).value();
    int answers = 0;
    SpriteList sprites;
    std::shared_ptr<const FindObjConfig> config;
    std::vector<std::string> complaints;
};

TEST_F(LevelDownloadTest, ALevelOfTheServerDownloadsOnceAndThenOpensFromDisk) {
    const ABAssetPtr first = Begin();
    ASSERT_TRUE(Finish());
    EXPECT_TRUE(first->UseDownLoad);
    EXPECT_EQ(first->DownloadProcess(), 1);
    EXPECT_EQ(files::Read(PathUtilsEx::SavedDir() + "/leveldata/" + greenhouseFile), greenhouseBytes);
    EXPECT_TRUE(TempFiles().empty());
    for (const FindObjClipInfo& clip : config->clipInfos)
        EXPECT_EQ(std::ranges::count(sprites, clip.clipName, &Sprite::name), 1) << clip.clipName;
    EXPECT_GE(std::ranges::count_if(config->clipInfos, &FindObjClipInfo::IsTarget), 8);

    Restart();
    UseCloud();
    const ABAssetPtr second = Begin();
    EXPECT_TRUE(Finish());
    EXPECT_FALSE(second->UseDownLoad);
    EXPECT_EQ(cloud.RequestCount(greenhouseObject), 1);
}

TEST_F(LevelDownloadTest, EveryFaultOfTheServerFailsOnceWithAMessageAndBlocksNothing) {
    int tries = 0;
    for (const Fault fault : {Fault::Fail, Fault::CutOff, Fault::Nonsense, Fault::Portal}) {
        SCOPED_TRACE(static_cast<int>(fault));
        cloud.SetFault(fault);
        const ABAssetPtr asset = Begin();
        EXPECT_FALSE(Finish());
        EXPECT_EQ(asset->State(), AssetState::LoadFail);
        EXPECT_EQ(cloud.RequestCount(greenhouseObject), ++tries);
        EXPECT_EQ(std::ssize(complaints), tries);
        EXPECT_TRUE(files::List(PathUtilsEx::SavedDir(), true).empty());
    }
    Begin("01_study");
    EXPECT_TRUE(Finish());
    cloud.SetFault(Fault::None);
    Begin();
    EXPECT_TRUE(Finish());
}

TEST_F(LevelDownloadTest, OneFlippedByteOnTheServerFailsOnceAndInTheCacheIsFetchedAgain) {
    std::string corrupt = greenhouseBytes;
    corrupt[corrupt.size() / 2] ^= 1;
    Publish(greenhouseObject, corrupt);
    Begin();
    EXPECT_FALSE(Finish());
    EXPECT_EQ(cloud.RequestCount(greenhouseObject), 1);

    Publish(greenhouseObject, greenhouseBytes);
    Save(greenhouseFile, corrupt);
    const ABAssetPtr asset = Begin();
    EXPECT_TRUE(Finish());
    EXPECT_TRUE(asset->UseDownLoad);
}

TEST_F(LevelDownloadTest, APuzzleThatHidesNothingNeedsNoDescriptionToBeKept) {
    const char* group = ResourcesUtils::GroupType_ClassicPuzzle;
    const std::string object = "levels_bytes/" + ResourcesUtils::GetLevelAssetCompletelyName("CP99_plain", group);
    Publish(object, tools::PackZip({{"sprites/picture.png", Png(8)}}));
    for (int opening = 0; opening < 2; ++opening) {
        size_t pictures = 0;
        const auto take = [&](const SpriteMap& loaded, auto) { pictures = loaded.size(); };
        const ABAssetPtr asset = TextureManager::I().GetLevelAsset_ClassicPuzzle(window, "CP99_plain", take);
        asset->StartDownload();
        EXPECT_TRUE(RunUntil([&] { return pictures == 1; }, 40));
        asset->UnloadAsset();
    }
    EXPECT_EQ(cloud.RequestCount(object), 1);
}

TEST_F(LevelDownloadTest, ALeftOverTemporaryFileDoesNotBlockItsLevel) {
    files::Replace(ResourcesUtils::GetTempSavePath() + "/" + greenhouseFile + "temp", std::string(2 << 20, 'x'));
    Begin();
    EXPECT_TRUE(Finish());
    EXPECT_TRUE(TempFiles().empty());
}

TEST_F(LevelDownloadTest, AStoppedDownloadLeavesNoFileAndItsActionsWaitForTheNextLoad) {
    const ABAssetPtr asset = BeginAndStall();
    EXPECT_EQ(TempFiles(), std::vector{greenhouseFile + "temp"});
    asset->StopDownload();
    EXPECT_EQ(asset->State(), AssetState::NotStarted);
    EXPECT_TRUE(TempFiles().empty());
    Frames(5);
    EXPECT_EQ(answers, 0);

    cloud.SetFault(Fault::None);
    asset->StartDownload();
    EXPECT_TRUE(Finish());
}

TEST_F(LevelDownloadTest, AWindowThatAsksAgainAfterAStopIsAnsweredOnce) {
    BeginAndStall()->StopDownload();
    cloud.SetFault(Fault::None);
    Begin();
    EXPECT_TRUE(Finish());
}

TEST_F(LevelDownloadTest, ADownloadOutlivesTheMenusTidyingAndServesASecondAssetOfItsName) {
    const ABAssetPtr first = BeginAndStall();
    files::Replace(ResourcesUtils::GetTempSavePath() + "/oldtemp", "x");
    ResourcesUtils::ClearAssetDic();
    ResourcesUtils::DeleteAllTempFile();
    EXPECT_EQ(TempFiles(), std::vector{greenhouseFile + "temp"});

    const ABAssetPtr second = Begin();
    ASSERT_NE(second, first);
    Frames(5);
    first->StopDownload();
    cloud.SetFault(Fault::None);
    EXPECT_TRUE(Finish());
    EXPECT_EQ(cloud.RequestCount(greenhouseObject), 1);

    ResourcesUtils::DeleteAllTempFile();
    EXPECT_FALSE(files::IsFolder(ResourcesUtils::GetTempSavePath()));
}

TEST_F(LevelDownloadTest, TheNextLevelOfTheTableIsFetchedAheadIfOnlyTheServerHasIt) {
    ConfigurationManager::I().ReadConfig();
    TextureManager& textures = TextureManager::I();
    textures.PerLoadNextLevelAsset("09_camp", "FindObj");
    ResourcesUtils::ClearAssetDic(); // as a level's window does when it is left
    EXPECT_TRUE(RunUntil([] { return files::Exists(ResourcesUtils::GetSavedPathByName(greenhouseFile)); }, 40));
    textures.PerLoadNextLevelAsset("09_camp", "FindObj");
    for (const auto& [last, group] :
         {std::pair{"01_study", "FindObj"}, {"12_burrow", "FindObj"}, {"CP07_reef", "Decode"}})
        textures.PerLoadNextLevelAsset(last, group);

    const ABAssetPtr asset = Begin();
    EXPECT_TRUE(Finish());
    EXPECT_FALSE(asset->UseDownLoad);
    EXPECT_EQ(cloud.RequestCount(greenhouseObject), 1);
    EXPECT_EQ(cloud.RequestCount("levels_bytes/findobjlevel_02_garden.vexel3d"), 0);
}

TEST_F(LevelDownloadTest, TheGameCanEndInTheMiddleOfADownload) {
    BeginAndStall();
    Restart();
    EXPECT_TRUE(TempFiles().empty());
}

TEST_F(LevelDownloadTest, WithoutACloudNothingTouchesTheNetwork) {
    Settings::I().Override("cloud.storage", "");
    Begin();
    EXPECT_FALSE(Finish());
    Begin("01_study");
    EXPECT_TRUE(Finish());
    EXPECT_FALSE(Http::Exists());
}

TEST_F(LevelDownloadTest, NamesFromOutsideCannotLeaveTheirFolder) {
    FakeHttp& web = FakeHttp::Install();
    web.serve = [](const HttpRequest&) { return HttpReply{200, Png(2)}; };
    const std::string victim = PathUtilsEx::SavedDir() + "/victim";
    files::Replace(victim, "precious");

    for (const std::string& name :
         std::vector<std::string>{"../victim", "a/../../victim", victim, "..", "", "..\\victim"}) {
        const std::shared_ptr<AssetBase> assets[] = {ResourcesUtils::GetADImageAsset(name, "https://ads.test/a.png"),
                                                     ResourcesUtils::GetABAsset(name, "FindObj"),
                                                     ResourcesUtils::GetImageAsset(name, "FindObj"),
                                                     ResourcesUtils::GetConfigAsset(name, false),
                                                     std::make_shared<AddrAsset>(name, victim, "https://maps.test/a")};
        for (const auto& asset : assets) {
            asset->StartDownload();
            EXPECT_EQ(asset->State(), AssetState::LoadFail) << name;
        }
    }
    EXPECT_TRUE(web.transfers.empty());
    EXPECT_EQ(files::Read(victim), "precious");
    EXPECT_EQ(ResourcesUtils::GetLevelStreamingPathByName("a", ".."), "");

    const ImageAssetPtr ad = ResourcesUtils::GetADImageAsset("ad", "https://ads.test/a.png");
    ad->StartDownload();
    ASSERT_TRUE(Completes(*ad));
    EXPECT_TRUE(ad->IsValid());
    EXPECT_TRUE(files::Exists(PathUtilsEx::SavedDir() + "/leveldata/ad.png"));
}

// What the window of any mode needs of its level.
struct OpenedLevel {
    bool downloaded = false;
    SpriteList sprites;
    std::vector<std::string> pictures; // that the description names
    int targets = 0;
    std::vector<int> goalIDs;
};

class EveryModeDownloadTest : public ContentTest {
public:
    OpenedLevel Open(const std::string& group, const std::string& name) {
        opened = {};
        const ABAssetPtr asset = Request(group, name);
        asset->StartDownload();
        EXPECT_TRUE(RunUntil([&] { return !opened.pictures.empty(); }, 40)) << name;
        std::erase(opened.pictures, ""); // a scene's helpers have none
        for (const std::string& picture : opened.pictures)
            EXPECT_EQ(std::ranges::count(opened.sprites, picture, &Sprite::name), 1) << name << ": " << picture;
        opened.downloaded = asset->UseDownLoad;
        opened.sprites.clear();
        return opened;
    }

private:
    ABAssetPtr Request(const std::string& group, const std::string& name) {
        const auto take = [this](const SpriteList& sprites, auto description, auto&&...) {
            opened.sprites = sprites;
            if (description)
                Read(*description);
        };
        if (group == ResourcesUtils::GroupType_FindObj)
            return TextureManager::I().GetLevelAsset_FindObj(window, name, take);
        if (group == ResourcesUtils::GroupType_Decode)
            return TextureManager::I().GetLevelAsset_Decode(window, name, take);
        return TextureManager::I().GetLevelAsset(window, name, group, take);
    }

    void Read(const FindObjConfig& config) {
        opened.pictures = {config.mainName};
        for (const FindObjClipInfo& clip : config.clipInfos) {
            opened.pictures.push_back(clip.clipName);
            opened.targets += clip.IsTarget();
        }
    }

    void Read(const LevelTextureConfig& config) {
        opened.pictures = {"maintexture"};
        for (const ClipSiteInfo& part : config.part) {
            opened.pictures.push_back(part.name);
            opened.targets += !part.name.starts_with("2-");
        }
    }

    void Read(const Json& scene) {
        opened.pictures = {scene["mainName"].AsString()};
        for (const Json& clip : scene["clipInfos"].Items()) {
            opened.pictures.push_back(clip["clipName"].AsString());
            if (clip["triggerInfo"]["goalItem"].AsBool())
                opened.goalIDs.push_back(clip["triggerInfo"]["id"].AsInt());
        }
        opened.targets = std::ssize(opened.goalIDs);
    }

    OpenedLevel opened;
};

TEST_F(EveryModeDownloadTest, TheShippedLevelOpensFromDiskAndTheServersDownloadsOnce) {
    const struct {
        ModeNumber number;
        std::string group, shipped, served;
        std::vector<int> goalsInOldSaves;
    } modes[] = {
        {ModeNumber::FindObj, ResourcesUtils::GroupType_FindObj, "01_study", "10_greenhouse", {}},
        {ModeNumber::FindHide, ResourcesUtils::GroupType_FindHide, "01_attic", "06_pond", {}},
        {ModeNumber::Different, ResourcesUtils::GroupType_Different, "01_picnic", "01_served", {}},
        {ModeNumber::Decode, ResourcesUtils::GroupType_Decode, "01_treehouse", "01_served", {1, 20, 38}},
    };
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.group);
        const auto publish = [&](const std::string& name) {
            const std::string object = "levels_bytes/" + ResourcesUtils::GetLevelAssetCompletelyName(name, mode.group);
            // Some modes leave no level to the cloud alone. There a shipped one is served under another name.
            const std::string built = ReplaceAll(object, "01_served", mode.shipped);
            Publish(object, files::Read(Folders::I().content + "/cloud/" + built).value());
            return object;
        };
        const std::string shippedObject = publish(mode.shipped), servedObject = publish(mode.served);

        const OpenedLevel shipped = Open(mode.group, mode.shipped);
        EXPECT_FALSE(shipped.downloaded);
        EXPECT_EQ(cloud.RequestCount(shippedObject), 0);
        for (const int goal : mode.goalsInOldSaves)
            EXPECT_EQ(std::ranges::count(shipped.goalIDs, goal), 1) << goal;

        const OpenedLevel fetched = Open(mode.group, mode.served);
        EXPECT_TRUE(fetched.downloaded);
        Restart();
        UseCloud();
        const OpenedLevel saved = Open(mode.group, mode.served);
        EXPECT_FALSE(saved.downloaded);
        EXPECT_EQ(saved.pictures, fetched.pictures);
        EXPECT_EQ(cloud.RequestCount(servedObject), 1);

        // No star may come before the first find.
        ConfigurationManager& tables = ConfigurationManager::I();
        tables.ReadConfig();
        EXPECT_GT(shipped.targets, tables.GetPasscfgForID(mode.number, mode.shipped)->oneValue);
        EXPECT_GT(saved.targets, tables.GetPasscfgForID(mode.number, mode.served)->oneValue);
    }
}

} // namespace
} // namespace vistrel
