// What the game offers and does not use itself.

#include "core/config/LegacyRecords.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Record.h"
#include "engine/scene/Templates.h"
#include "modes/level/views/RemindItem.h"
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

} // namespace
} // namespace vistrel
