#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Settings.h"
#include "host/DeskNotice.h"
#include "host/VexelAgent.h"
#include "shell/hub/HubTest.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "support/Inbox.h"

namespace vistrel {
namespace {

constexpr int purchaseKey = 1004;

class PurchaseTest : public StartedHubTest {
public:
    void Deliver(std::string_view id) { Hear(purchaseKey, 0, id); }

    // What one delivery adds: magnifiers/timers/scanners, counted purchases, and reports of a gain.
    std::string Gain(std::string_view id) {
        for (const int prop : {PropID::Glass, PropID::Timer, PropID::Scanner})
            PropsHelper::SetProp(prop, 0);
        const int counted = PlayerDataHelper::GetPurchaseTotalCount();
        host.ClearTraffic();
        Deliver(id);
        return Concat(PropsHelper::GetProp_Glass(), '/', PropsHelper::GetProp_Timer(), '/',
                      PropsHelper::GetProp_Scanner(), " counted ", PlayerDataHelper::GetPurchaseTotalCount() - counted,
                      " reported ", Reports().size());
    }

    std::vector<std::string> Reports() const {
        std::vector<std::string> reports;
        for (const HostTraffic& line : host.Received(3011))
            if (const Json& data = line.data; data["event_name"].AsString() == "res_get")
                reports.push_back(Concat(data["res_evt_key"].AsString(), ' ', data["amount"].AsInt(), ' ',
                                         data["res_evt_id"].AsString(data["res_id"].AsString())));
        return reports;
    }

    static constexpr const char* flags[] = {"firstPurchase",
                                            "newwelfare",
                                            "takeout",
                                            "vip",
                                            "Infinite_Glass",
                                            "inapp_infinite_glass",
                                            "inapp_infinite_glass_b",
                                            "inapp_infinite_glass_only",
                                            "inapp_sale",
                                            "inapp_sale_b"};

    static std::string Flags() {
        std::vector<std::string> set;
        std::ranges::copy_if(flags, std::back_inserter(set), KeyValueUtils::HasKey);
        return Join(set, " ");
    }
};

TEST_F(PurchaseTest, EachProductBoughtOnceAndTwice) {
    const auto goods = [](const char* counts) { return Concat(counts, " counted 1 reported 1"); };
    const std::string right = goods("0/0/0");
    const std::string restored = "0/0/0 counted 0 reported 0";
    const std::string onlyCounted = "0/0/0 counted 1 reported 0";
    const struct {
        const char* id;
        std::string once, twice;
        const char* flags;
    } cases[] = {
        {"inapp_find_1", goods("10/0/0"), goods("5/0/0"), "firstPurchase"},
        {"inapp_find_3", goods("20/0/0"), goods("10/0/0"), "firstPurchase"},
        {"inapp_find_2_2", goods("40/0/0"), goods("20/0/0"), "firstPurchase"},
        {"inapp_find_4", goods("100/0/0"), goods("50/0/0"), "firstPurchase"},
        {"inapp_time_1", goods("0/10/0"), goods("0/5/0"), "firstPurchase"},
        {"inapp_time_3", goods("0/20/0"), goods("0/10/0"), "firstPurchase"},
        {"inapp_time_2_2", goods("0/40/0"), goods("0/20/0"), "firstPurchase"},
        {"inapp_time_4", goods("0/100/0"), goods("0/50/0"), "firstPurchase"},
        {"inapp_scanner_10", goods("0/0/20"), goods("0/0/10"), "firstPurchase"},
        {"inapp_scanner_20", goods("0/0/40"), goods("0/0/20"), "firstPurchase"},
        {"inapp_scanner_50", goods("0/0/100"), goods("0/0/50"), "firstPurchase"},
        {"noads", right, restored, "takeout"},
        {"noads_b", right, restored, "takeout"},
        {"inapp_infinite_glass", right, restored, "takeout Infinite_Glass inapp_infinite_glass"},
        {"inapp_infinite_glass_b", right, restored, "takeout Infinite_Glass inapp_infinite_glass"},
        {"inapp_infinite_glass_only", right, restored, "Infinite_Glass inapp_infinite_glass_only"},
        {"vip", right, restored, "vip"},
        {"inapp_sale", goods("30/10/0"), goods("30/10/0"), "takeout inapp_sale"},
        {"inapp_sale_b", goods("30/10/0"), goods("30/10/0"), "takeout inapp_sale"},
        {"inapp_gift_once", goods("5/5/0"), goods("5/5/0"), "newwelfare"},
        {"inapp_gift_time", goods("10/0/0"), goods("10/0/0"), ""},
        {"inapp_weekly_1", onlyCounted, onlyCounted, ""},
        {"no such product", onlyCounted, onlyCounted, ""},
        {"", restored, restored, ""},
    };
    for (const auto& product : cases) {
        SCOPED_TRACE(product.id);
        std::ranges::for_each(flags, KeyValueUtils::DeleteKey);
        EXPECT_EQ(Gain(product.id), product.once);
        EXPECT_EQ(Flags(), product.flags);
        EXPECT_EQ(Gain(product.id), product.twice);
    }
}

TEST_F(PurchaseTest, ListPricesAreInMillionths) {
    const std::map<std::string, float> prices = PurchaseDefine::InappPrice();
    EXPECT_EQ(prices.at("inapp_find_1"), 12'000'000);
    EXPECT_FALSE(prices.contains("noads_b"));
}

TEST_F(PurchaseTest, FlagsAndReportsFollowTheIdsInForceAndThePlaceOfSale) {
    Settings::I().Override("abTests.override", Json::Object({{std::string(ABTest_028::key), "B"}}));
    for (const char* id : {"noads", "inapp_sale", "inapp_time_3"})
        Deliver(id);
    Hub().ShowShopWindow({});
    Deliver("inapp_infinite_glass");
    EXPECT_EQ(Flags(), "firstPurchase takeout Infinite_Glass inapp_infinite_glass_b inapp_sale_b");
    EXPECT_EQ(Join(Reports(), ", "),
              "purchaseWindow 1 noads_b, store 1 inapp_sale_b, store 20 43001, store 1 inapp_infinite_glass_b");
}

TEST_F(PurchaseTest, WhatIsReportedAfterTheShopHasClosedIsGrantedAndKept) {
    host.On(purchaseKey, R"({"usual": true, "after": 2})");
    Hub().ShowShopWindow({});
    PurchaseManager::I().RegisterPurchaseAction("inapp_find_1", Window(WindowID_Shop2Window),
                                                [] { ADD_FAILURE() << "the action has outlived its window"; });
    PurchaseManager::I().Request({.order_id = "inapp_find_1"});
    Windows().CloseWindow(WindowID_Shop2Window);
    Wait(1);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
    Wait(2);
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_AcquireItem}));

    Relaunch();
    Start();
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 11);
}

TEST_F(PurchaseTest, TheGrantComesBeforeItsActionAndBeforeTheWindowsHearOfIt) {
    std::string seen;
    Inbox shop({purchaseKey});
    shop.onMessage = [&] { seen += Concat("shop ", Hub().CanSendAD()); };
    PurchaseManager::I().RegisterPurchaseAction("noads", listener,
                                                [&] { seen += Concat("action ", Hub().CanSendAD(), ", "); });
    Deliver("noads");
    EXPECT_EQ(seen, "action false, shop false");
    EXPECT_EQ(host.Count(1012), 1) << "the banner is hidden";
}

TEST_F(PurchaseTest, OffersCloseWhenBoughtAndVipOpensTheListInFront) {
    KeyValueUtils::SetFlag(PurchaseManager::SaleStateKey);
    for (const WindowID id : {WindowID_Chapter, WindowID_UnlockLevel, WindowID_SalePackage})
        Windows().ShowWindow(id);
    Deliver("vip");
    Deliver("inapp_gift_time");
    Wait(1);
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_Chapter, WindowID_AcquireItem}));
    EXPECT_EQ(Window(WindowID_Chapter)->asked, "unlock ");
    EXPECT_EQ(Window(WindowID_Menu)->asked, "");
    EXPECT_FALSE(KeyValueUtils::HasKey(PurchaseManager::SaleStateKey));

    const ConfigurationManager& config = ConfigurationManager::I();
    const auto chapter = std::ranges::find(config.findHideConfig, true, &ChapterConfig::adUnlock);
    ASSERT_NE(chapter, config.findHideConfig.end());
    const auto level = config.GetWebLevelInfo_FindHideForName(chapter->levels.back().assetName);
    EXPECT_TRUE(std::exchange(level->unlockLevel, false)); // a later version brings new ones
    Deliver("vip");
    EXPECT_TRUE(level->unlockLevel) << "each restore opens those, too";
}

TEST_F(PurchaseTest, TheBackKeyCancelsTheHostsQuestionAndLeavesTheShopOpen) {
    host.Script(R"({"notices": "show"})");
    Hub().ShowShopWindow({});
    VexelAgent::SendMessage(purchaseKey, 0, R"({"order_id": "noads"})");
    ASSERT_TRUE(RunUntil(DeskNotice::IsShown));
    Back();
    Wait(1);
    EXPECT_FALSE(DeskNotice::IsShown());
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_Shop2Window}));
    EXPECT_EQ(Flags(), "");
}

TEST_F(PurchaseTest, AGiftListIsGrantedWholeOrNotAtAll) {
    ExpectError("未转换为对应数据体");
    for (const char* text : {"", "[]", "null", "{", R"([{"id": "43002", "num": "5"}, {"id": "43001", "num": "many"}])"})
        Hear(1200, 0, text);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
    EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});

    Hear(1200, 0, R"([{"id": "43025", "num": "2"}, {"id": "43001", "num": "-9"}, {"id": "43002", "num": "5"}])");
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 6);
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 1);
    ASSERT_TRUE(RunUntil([] { return Window(WindowID_GiftWindow); }));
    EXPECT_EQ(Window(WindowID_GiftWindow)->context.Get<GiftWindowContextData>().Items,
              (std::deque<std::pair<int, int>>{{43025, 2}, {43002, 5}}));
}

TEST_F(PurchaseTest, OnlyAnAcceptedGiftCodePays) {
    const char* reward = R"([{"id": "43001", "num": "3"}, {"id": "100001", "num": "1"}, {"id": "43001", "num": "4"}])";
    Hear(1014, 0, reward);
    EXPECT_EQ(Flags(), "");
    Hear(1014, 1, reward);
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 8);
    EXPECT_EQ(Flags(), "takeout");
}

} // namespace
} // namespace vistrel
