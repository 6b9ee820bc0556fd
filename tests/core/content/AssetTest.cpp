#include "core/base/PathUtilsEx.h"
#include "core/content/ContentTest.h"
#include "core/content/SpriteManager.h"
#include "engine/io/Resources.h"
#include "support/FakeHttp.h"

namespace vistrel {
namespace {

using AssetTest = ContentTest;

TEST_F(AssetTest, NamesFollowTheirGroup) {
    const struct {
        const char *group, *bundle, *preview, *previewBundle;
    } cases[] = {
        {"FindObj", "findobjlevel_CP1.vexel3d", "findobjshowing_CP1.png", "findobj.vexel3d"},
        {"FindHide", "findhidelevel_CP1.vexel3d", "findhideshowing_CP1.png", "findhide.vexel3d"},
        {"Different", "differentlevel_CP1.vexel3d", "differentshowing_CP1.png", "different.vexel3d"},
        {"PvpDifferent", "pvpdifferentlevel_CP1.vexel3d", "", ""},
        {"Decode", "decodelevel_CP1.vexel3d", "decodeshowing_CP1.png", "decode.vexel3d"},
        {"BigMap", "bigmap_CP1.vexel3d", "bigmap_CP1.png", "BigMap.vexel3d"},
        {"FixGame", "fixgame_CP1.vexel3d", "fixgameshowing_CP1.png", "fixgame.vexel3d"},
        {"ClassicPuzzle", "classicpuzzle_1.vexel3d", "classicpuzzleshowing_CP1.png", "classicpuzzle.vexel3d"},
        {"LimitTime", "", "", ""},
        {"findobj", "", "", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ResourcesUtils::GetLevelAssetCompletelyName("CP1", c.group), c.bundle);
        EXPECT_EQ(ResourcesUtils::GetLevelShowingCompletelyName("CP1", c.group), c.preview);
        EXPECT_EQ(ResourcesUtils::GetShowImgABNameByGroup(ResourcesUtils::GetResourcesTypeByGroup(c.group)),
                  c.previewBundle);
    }
    Settings::I().Override("cloud.storage", "https://cloud.test/o");
    EXPECT_EQ(ResourcesUtils::GetImageWebUrlByName("a b?.png"), "https://cloud.test/o/images%2Fa%20b%3F.png?alt=media");
    EXPECT_TRUE(PathUtilsEx::SavedFile(3, 4).ends_with("/VexelSaved/saved/saved_3_4"));
    EXPECT_TRUE(files::IsFolder(PathUtilsEx::MapDir()));
}

TEST_F(AssetTest, ActionsRunInOrderAndThoseAddedMeanwhileInTheSamePass) {
    const ABAssetPtr asset = ResourcesUtils::GetABAsset("findobjlevel_01_study.vexel3d", "FindObj");
    std::string ran;
    const Action repeated = [&] { ran += 'r'; };
    asset->AddCompleteAction(window, [&] {
        ran += 'a';
        asset->AddCompleteAction(window, [&] { ran += 'z'; });
    });
    asset->AddCompleteAction(window, repeated);
    asset->AddCompleteAction(window, repeated);
    asset->AddCompleteAction(Object(), [&] { ran += "gone"; });
    asset->StartDownload();
    asset->StartDownload();
    Frames(1);
    EXPECT_EQ(ran, "arrz");

    asset->AddCompleteAction(window, repeated);
    asset->StartDownload();
    EXPECT_EQ(ran, "arrzr") << "a valid asset completes inside the call";

    ImageAssetPtr nowhere = std::make_shared<ImageAsset>("nowhere", AssetLocations{});
    nowhere->AddCompleteAction(window, repeated);
    nowhere->AddCompleteAction(window, repeated);
    nowhere->StartDownload();
    EXPECT_EQ(ran, "arrzrrr");
    EXPECT_EQ(nowhere->State(), AssetState::LoadFail);
}

TEST_F(AssetTest, ALoadGoesOnWhenTheRegistryForgetsItsAsset) {
    bool completed = false;
    ResourcesUtils::GetABAsset("findobjlevel_01_study.vexel3d", "FindObj")->AddCompleteAction(window, [&] {
        completed = true;
    });
    ResourcesUtils::GetABAsset("findobjlevel_01_study.vexel3d", "FindObj")->StartDownload();
    ResourcesUtils::ClearAssetDic();
    Frames(1);
    EXPECT_TRUE(completed);
}

TEST_F(AssetTest, ANewerTableIsFetchedForTheNextRun) {
    Resources::I().Override("Configs/Items", "shipped,1\n");
    Publish("configs/Items.csv", "newer,1,2\r\n");
    const ConfigAssetPtr asset = ResourcesUtils::GetConfigAsset("Items.csv", false);
    EXPECT_EQ(asset->Context(), "shipped,1\n");
    ASSERT_TRUE(Completes(*asset));
    EXPECT_EQ(asset->Context(), "shipped,1\n");

    Restart();
    EXPECT_EQ(ResourcesUtils::GetConfigAsset("Items.csv", false)->Context(), "newer,1,2\r\n");
}

TEST_F(AssetTest, ATableOfTheServerAloneArrivesInTheSameRun) {
    Publish("configs/Rules.json", R"({"a": 1})");
    const ConfigAssetPtr asset = ResourcesUtils::GetConfigAsset("Rules.json", true);
    ASSERT_TRUE(Completes(*asset));
    EXPECT_EQ(asset->Context(), R"({"a": 1})");
    EXPECT_EQ(cloud.RequestCount("configs/Rules.json"), 2) << "the saved copy is renewed at once";
}

TEST_F(AssetTest, ALoginPortalsPageNeverReplacesATable) {
    using Fault = CloudServer::Fault;
    for (const bool isJson : {false, true}) {
        const std::string good = isJson ? R"({"a": 1})" : "owl,1,2\n";
        Save("Table.txt", good);
        const auto expectKept = [&] {
            ResourcesUtils::ClearAssetDic();
            const ConfigAssetPtr asset = ResourcesUtils::GetConfigAsset("Table.txt", isJson);
            ASSERT_TRUE(Completes(*asset));
            EXPECT_EQ(asset->State(), AssetState::LoadSuccess);
            EXPECT_EQ(files::Read(ResourcesUtils::GetSavedPathByName("Table.txt")), good);
        };
        Publish("configs/Table.txt", isJson ? R"({"b": 2})" : "cat,1\ndog,2\nfox,3\n");
        for (const Fault fault : {Fault::Portal, Fault::Nonsense, Fault::CutOff, Fault::Fail}) {
            cloud.SetFault(fault);
            expectKept();
        }
        cloud.SetFault(Fault::None);
        for (const char* page : {"", "Welcome, please sign in.", "\xEF\xBB\xBF<HTML>1,2", R"({"a": 1,2,)"}) {
            Publish("configs/Table.txt", page);
            expectKept();
        }
    }
}

TEST_F(AssetTest, ARefreshThatHangsIsAborted) {
    FakeHttp& web = FakeHttp::Install();
    Save("Items.csv", "owl,1\n");
    const ConfigAssetPtr asset = ResourcesUtils::GetConfigAsset("Items.csv", false);
    Wait(49);
    EXPECT_FALSE(web.transfers.at(0)->IsOver());
    Wait(2);
    EXPECT_TRUE(web.transfers.at(0)->IsOver());
    EXPECT_EQ(asset->State(), AssetState::LoadSuccess);
}

TEST_F(AssetTest, AGroupFileIsTakenFromTheCacheUnlessADownloadIsAskedFor) {
    Save("map", "old");
    Publish("levels_bytes/map", "new");
    const std::string saved = ResourcesUtils::GetSavedPathByName("map");
    const auto make = [&] {
        return std::make_shared<AddrAsset>("map", saved, ResourcesUtils::GetLevelWebUrlByName("map"));
    };

    const AddrAssetPtr cached = make();
    cached->LoadAsset();
    EXPECT_TRUE(cached->IsValid());
    EXPECT_FALSE(cached->UseDownLoad);

    for (const bool serverWorks : {false, true}) {
        cloud.SetFault(serverWorks ? CloudServer::Fault::None : CloudServer::Fault::CutOff);
        const AddrAssetPtr fresh = make();
        fresh->StartDownload();
        ASSERT_TRUE(Completes(*fresh));
        EXPECT_EQ(fresh->IsValid(), serverWorks);
        EXPECT_EQ(files::Read(saved), serverWorks ? "new" : "old");
    }
}

TEST_F(AssetTest, AtlasesGiveSpritesByNumberAndByName) {
    const SpriteManager& sprites = SpriteManager::I();
    ASSERT_EQ(sprites.HeadCount(), 22);
    for (int index = 0; index < sprites.HeadCount(); ++index) {
        ASSERT_TRUE(sprites.GetHead(index));
        EXPECT_EQ(sprites.GetHead(index), sprites.GetHead(Concat("ic_avatar_", index + 1)));
    }
    EXPECT_FALSE(sprites.GetHead(-1));
    EXPECT_FALSE(sprites.GetHead(22));
    EXPECT_FALSE(sprites.GetPropIcon("nothing"));
    EXPECT_TRUE(sprites.GetStar_1(true) && sprites.GetStar_1(false));
    ExpectError("LevelSliceAtlas");
    EXPECT_EQ(sprites.GetLevelSlice("06").size(), 4u);
    EXPECT_TRUE(sprites.GetLevelSlice("07").empty());
}

} // namespace
} // namespace vistrel
