#include "support/GameTest.h"

#include "engine/data/Files.h"
#include "engine/io/AddressLoader.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"
#include "modes/maps/data/MapPackage.h"

namespace vistrel::maps {
namespace {

class MapDataTest : public GameTest {
public:
    MapPackagePtr Open(const std::string& name) {
        std::optional<MapPackagePtr> opened;
        MapPackage::Load(listener, name, [&](MapPackagePtr package) { opened = package; });
        EXPECT_TRUE(RunUntil([&] { return opened.has_value(); }));
        return opened.value_or(nullptr);
    }

    // As if every map that is only in the cloud had been downloaded.
    static void OpenCloudMapsInPlace() {
        AddressLoader::I().idTransform = [](const ResourceLocation& location) {
            return location.internalId.starts_with("http") ? "cloud/addressables/Android/" + location.primaryKey
                                                           : location.internalId;
        };
    }

    Object listener;
};

void ExpectSprites(const MapPackage& package, const std::vector<TargetDataPtr>& records) {
    for (const TargetDataPtr& record : records)
        EXPECT_TRUE(package.FindSprite(record->ResName)) << record->ResName;
}

void ExpectSkeletons(const MapPackage& package, const std::vector<SpineData>& characters) {
    Skeleton& skeleton = Scene::Root().AddChild("figure").Add<Skeleton>();
    for (const SpineData& character : characters) {
        const SpineData::AnimationConfig& config = character.AnimationConfigs.at(0);
        ASSERT_TRUE(package.Dress(skeleton, config.SpinePath)) << config.SpinePath;
        for (const std::string& animation : *config.AnimationNames)
            EXPECT_TRUE(skeleton.Play(animation)) << config.SpinePath << " " << animation;
        if (character.TargetData)
            ExpectSprites(package, {character.TargetData});
    }
    skeleton.GetNode().DestroyNow();
}

TEST(MapRecordsTest, CopiesDropTheMarksOfPlay) {
    const TargetData target{.LocalID = 101,
                            .ObtainType = TargetObtainType::TargetGetType_Trigger,
                            .UI_ICON = "apple",
                            .IsShow = false,
                            .IsIns = true,
                            .Index = 4};
    const TargetData copy = target.Copy();
    EXPECT_TRUE(copy.IsShow && !copy.IsIns && copy.UI_ICON.empty());
    EXPECT_EQ(copy.LocalKey(), "101_1_4");

    const MiniMapData mini{.MiniDatas = {{.TriggerEvents = {{}}, .EventStepIndex = 1, .EventTag = "key"}},
                           .Children = {std::make_shared<TargetData>()},
                           .SpineObjList = {{.IsShowHint = true, .TargetData = std::make_shared<TargetData>()}}};
    const MiniMapData other = mini.Copy();
    EXPECT_NE(other.Children[0], mini.Children[0]);
    EXPECT_EQ(other.SpineObjList[0].TargetData, mini.SpineObjList[0].TargetData);
    EXPECT_FALSE(other.SpineObjList[0].IsShowHint);
    EXPECT_EQ(other.MiniDatas[0].EventTag, "");
    EXPECT_EQ(other.MiniDatas[0].CurEvent(), nullptr);
}

TEST(MapRecordsTest, AnAnimationThatTheSkeletonLacksGivesWayToTheUsualOne) {
    SpineData::AnimationConfig config{.AnimationNames = {"idle", "walk"}, .WalkAnimName = "run"};
    EXPECT_EQ(config.WalkName(), "walk");
    const SpineData::AnimationConfig copy = config;
    *config.AnimationNames = {"run"};
    EXPECT_EQ(copy.WalkName(), "run") << "copies share the names";
    EXPECT_EQ(config.WalkName() + "," + config.IdleName(), "run,");
}

TEST_F(MapDataTest, MapsAreListedByNumberAndABrokenOneIsLeftOut) {
    Resources::I().Override("Test/10", R"({"ID": "10"})");
    Resources::I().Override("Test/2", R"({"ID": "2"})");
    Resources::I().Override("Test/3", "{");
    ExpectError("Test/3");
    const AllMapConfig all = AllMapConfig::Load("Test/");
    ASSERT_EQ(all.AllMaps.size(), 2u);
    EXPECT_EQ(all.AllMaps[0].MapName(), I18n::I().GetText("Bmname_map4"));
    EXPECT_EQ(all.AllMaps[1].MapName(), "10");
}

TEST_F(MapDataTest, EveryPackageHoldsWhatItsRecordsName) {
    OpenCloudMapsInPlace();
    for (const std::string_view root : {MapConst::ConfigRoot, MapConst::BWConfigRoot})
        for (const MapConfig& map : AllMapConfig::Load(root).AllMaps) {
            const MapPackagePtr package = Open(map.ID);
            ASSERT_TRUE(package) << map.ID;
            ExpectSprites(*package, map.PSD_Config.NormalItems);
            for (const MapConfig::MapLevel& level : map.MapLevels) {
                ExpectSprites(*package, level.TargetObjList);
                ExpectSkeletons(*package, level.SpineObjList);
                if (const MiniMapData* mini = level.MiniMapData()) {
                    ExpectSprites(*package, mini->Children);
                    ExpectSkeletons(*package, mini->SpineObjList);
                }
            }
        }
    for (const AI_MapConfig& map : AI_AllMapConfig::Load().AllMaps) {
        const MapPackagePtr package = Open(map.AddressGroupName);
        ASSERT_TRUE(package) << map.name;
        ExpectSprites(*package, map.TargetObjList);
    }
}

TEST_F(MapDataTest, APackageGoesWithItsScene) {
    const MapConfig map = AllMapConfig::Load(MapConst::BWConfigRoot).AllMaps.at(0);
    Node& scene = Open(map.ID)->Instantiate(map, Scene::Root());
    const std::weak_ptr page = scene.Child<SpriteRenderer>("target_10")->sprite->texture;
    Frames(2);
    EXPECT_FALSE(page.expired());
    scene.Destroy();
    Frames(2);
    EXPECT_TRUE(page.expired());
}

TEST_F(MapDataTest, ADownloadWhoseIndexDoesNotFitItsPagesIsRefusedAndReported) {
    files::Replace(dataFolder + "/map/index.json",
                   R"({"pages": [], "pictures": [[0, 0, 0, 9, 9]], "stamps": [[0, 1, 0, 0, 1, 0, 0, 0, 0, 0]]})");
    std::string unusable;
    AddressLoader::I().idTransform = [&](const ResourceLocation&) { return dataFolder + "/map"; };
    AddressLoader::I().onUnusable = [&](const std::string& path) { unusable = path; };
    ExpectError("it is damaged");
    EXPECT_EQ(Open("bw1"), nullptr);
    EXPECT_EQ(unusable, dataFolder + "/map");
    ExpectError("no such address");
    EXPECT_EQ(Open("99"), nullptr);
}

} // namespace
} // namespace vistrel::maps
