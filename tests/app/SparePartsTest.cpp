// What the game offers and does not use itself.

#include "base/Zip.h"
#include "core/config/LegacyRecords.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "engine/scene/Templates.h"
#include "modes/level/views/RemindItem.h"
#include "modes/maps/ai/AITags.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/LuaHelper.h"
#include "shell/ads/FakeAD.h"
#include "support/GameTest.h"
#include "support/Inbox.h"

namespace vistrel {
namespace {

using SpareParts = GameTest;

TEST_F(SpareParts, AFakeInterstitialClosesAtOnce) {
    Inbox inbox({SystemDefine::TableADCallback});
    Scene::Root().AddChild("Ads").Add<FakeAD>().OnShowInterstitial({0, 0});
    Frames();
    EXPECT_EQ(inbox.Take(), "1013:1");
}

TEST_F(SpareParts, AnotherFormatKeepsTheChannelsThatItHas) {
    using enum ResourcesUtils::TextureFormat;
    const Texture texture(Pixels{1, 1, {1, 2, 3, 4}});
    const std::pair<ResourcesUtils::TextureFormat, std::vector<uint8_t>> cases[] = {
        {RGBA32, {1, 2, 3, 4}}, {RGB24, {1, 2, 3, 255}}, {Alpha8, {255, 255, 255, 4}}};
    for (const auto& [format, rgba] : cases)
        EXPECT_EQ(ResourcesUtils::ChangeFormat(texture, format)->Source().rgba, rgba);
}

TEST_F(SpareParts, APreviewBundleGivesSpritesUntilItIsUnloaded) {
    using Previews = ResourcesUtils::ResourcesType;
    Folders::I().content = dataFolder + "/content";
    files::Replace(ResourcesUtils::GetShowImgStreamingPathByName("decode.vexel3d"),
                   tools::PackZip({{"sprites/01.png", Pixels{2, 1, {1, 2, 3, 4, 5, 6, 7, 8}}.EncodePng()}}));
    const Object window;
    int completions = 0;
    for (const Previews type : {Previews::ShowImgDecode, Previews::ShowImgBigMap})
        ResourcesUtils::LoadShowImgABAsset(type, window, [&] { ++completions; });
    Frames(1);
    EXPECT_EQ(completions, 2);
    ASSERT_TRUE(ResourcesUtils::GetShowImg(Previews::ShowImgDecode, "01"));
    EXPECT_EQ(ResourcesUtils::GetShowImg(Previews::ShowImgDecode, "01")->Size().x, 2);
    EXPECT_FALSE(ResourcesUtils::GetShowImg(Previews::ShowImgBigMap, "01"));

    ResourcesUtils::UnloadShowImgABAsset(Previews::ShowImgDecode);
    EXPECT_FALSE(ResourcesUtils::GetShowImg(Previews::ShowImgDecode, "01"));
    ResourcesUtils::LoadShowImgABAsset(Previews::ShowImgDecode);
    Frames(1);
    EXPECT_TRUE(ResourcesUtils::GetShowImg(Previews::ShowImgDecode, "01"));
}

TEST_F(SpareParts, AReminderSitsOnItsTargetUntilTheFirstDelayIsOver) {
    ItemBase& target = Scene::Root().AddChild("Target").Add<ItemBase>();
    target.GetNode().SetWorldPosition({2, 3});
    RemindItem& reminder = *Templates::I().Instantiate("UIPrefab/RemindItem", Scene::Root()).Get<RemindItem>();
    reminder.StartRemind(nullptr);
    EXPECT_FALSE(reminder.OnUsed());

    reminder.StartRemind(&target);
    EXPECT_NEAR(reminder.GetNode().WorldPosition().y, 3, 0.001);
    reminder.FadeOutRemind(1);
    Wait(0.6);
    reminder.FadeOutRemind(1);
    EXPECT_TRUE(reminder.OnUsed());
    Wait(0.6);
    EXPECT_FALSE(reminder.OnUsed() || reminder.GetNode().IsActiveSelf());
}

TEST_F(SpareParts, AnOldMenuHasAnEntryForEachOfItsLevels) {
    const auto config =
        ParseRecord<StoryMenuConfig>(R"({"menuID": 4, "levelConfigs": [{"levelID": 1}, {"levelID": 2}]})");
    EXPECT_EQ(MenuInfo(config.value()).levelInfos.size(), 2u);
    EXPECT_TRUE(SameRecord(MenuInfo(config.value()), MenuInfo(4, 2)));
}

TEST_F(SpareParts, EachSubTagOfTheAIMapsHasAFileInsideTheTagFolder) {
    using namespace maps;
    EXPECT_TRUE(AI_TagSave::GetJsonData("food", "fruit")->ResList.empty());
    AI_TagSave::SaveTagResData({{"apple"}}, "food", "fruit");
    AI_TagSave::AddTag("food", "fruit");
    EXPECT_EQ(ToJsonText(*AI_TagSave::GetJsonData("food", "fruit")),
              R"({"ResList":["apple"],"Tag":"food","sTag":"fruit"})");
    EXPECT_FALSE(AI_TagSave::GetJsonData(AI_Const::TagAllStr, "fruit"));
    EXPECT_THROW(AI_TagSave::AddTag("..", "fruit"), std::invalid_argument);
}

TEST_F(SpareParts, PathsOfMapsAreRewrittenAndTheirConfigurationsCopied) {
    using namespace maps;
    EXPECT_EQ(CommonUtils::ResetPath("Assets/Art/Map/map1", "BigMap2/Map/", "Map/"), "BigMap2/Map/map1");
    EXPECT_EQ(CommonUtils::ResetPath("Assets/BigMap/Map/x", "BigMap2/Map/", "Map/"), "BigMap2/Map/");
    EXPECT_EQ(CommonUtils::ResetPath("plain", "BigMap2/Map/", "Map/"), "plain");

    LuaHelper::SavedConfig({.ID = "9", .MapLevels = {{.Level = 4}}, .BGResName = "old"});
    const MapConfig copy = LuaHelper::GetConfig({.ID = "9", .BGResName = "new"});
    EXPECT_EQ(copy.MapLevels.at(0).Level, 4);
    EXPECT_EQ(copy.BGResName, "new");
    EXPECT_THROW(LuaHelper::SavedConfig({.ID = "../9"}), std::invalid_argument);
}

} // namespace
} // namespace vistrel
