#include "core/base/SystemDefine.h"
#include "engine/ui/Image.h"
#include "host/NativeRecords.h"
#include "modes/finding/LevelTest.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/Offer.h"
#include "shell/shop/RewardsTest.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

class ShopTest : public RewardsTest {
protected:
    void Open(ShopContextData context = {}) {
        GameCenterController::I().ShowShopWindow({context});
        Wait(1);
    }

    void OpenFromLevel() { Open({.GameType = 3}); }

    void Press(std::string_view path) {
        Node& node = WaitFor(Concat("UIShop2Window/", path));
        ScrollTo(node);
        Tap(node);
        Frames(3);
    }
};

TEST_F(ShopTest, OnlyTheFirstPackIsDoubledAndACancelledOneGivesNothing) {
    host.Script(R"({"notices": "show"})");
    const int before = PropsHelper::GetProp_Glass();
    Open({.GameType = 3, .ADEvent = {.stage_type = 3, .stage = 7, .stage_sub = 2}});
    EXPECT_TRUE(Shows("inapp_find_3", "$2.99"));
    Press("inapp_find_3/purchase");
    Tap("DeskNotice/Cancel");
    Wait(0.5);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before);
    EXPECT_TRUE(Find("inapp_find_3/firstpurchase"));
    EXPECT_EQ(host.Received(SystemDefine::PurchaseCode).at(0).data.Dump(),
              Concat(R"({"order_id":"inapp_find_3","stage_type":3,"stage":7,"stage_sub":2,"channel":1,)",
                     R"("currency_ype":null,"pay_amount":null,"price":null,"product_id":"43002","product_num":"10",)",
                     R"("num_before":")", before, "\"}"));

    for (const char* shown : {"Magnifierx20", "Magnifierx10"}) {
        Press("inapp_find_3");
        Tap("DeskNotice/Buy");
        WaitFor("UIAcquireItemWindow");
        EXPECT_EQ(Collect(), Names{shown});
        EXPECT_FALSE(Find("firstpurchase") || Find("Doubled"));
    }
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before + 30);
}

TEST_F(ShopTest, APackageGivesWhatItsCardShowsAndCannotBeBoughtTwice) {
    Open();
    for (const std::string row : {"SalePackage_Shop", "NewWelfarePackage", "InfiniteGlassLuxuryPackage",
                                  "TakeoutADLuxuryPackage", "VIPPackage"}) {
        SCOPED_TRACE(row);
        const std::string card = TextOf(WaitFor(row));
        Press(row + "/purchase");
        Collect();
        const Json request = host.Received(SystemDefine::PurchaseCode).back().data;
        const auto list = [&](const char* key) { return Split(request[key].AsString(), ','); };
        for (size_t i = 0; i < list("product_id").size(); ++i) {
            const int id = *ParseInt(list("product_id")[i]);
            const int amount = *ParseInt(list("product_num")[i]);
            const bool isRight = id >= Offer::Vip;
            EXPECT_EQ(Offer::Owned(id), isRight ? 1 : *ParseInt(list("num_before")[i]) + amount);
            EXPECT_TRUE(isRight || card.find(Concat("x", amount)) != std::string::npos) << card;
        }
        EXPECT_TRUE(!Find(row) || Shows(row, "Owned"));
    }
    EXPECT_FALSE(Find("InfiniteGlassPackage"));
    host.ClearTraffic();
    Press("TakeoutADPackage/purchase");
    EXPECT_EQ(host.Count(SystemDefine::PurchaseCode), 0);
}

TEST_F(ShopTest, TheSaleCountsDownAndComesBackTheNextDay) {
    const auto reopenAfter = [&](int hours) {
        Back();
        WaitUntilGone("UIShop2Window");
        clock->Skip(hours * 3600);
        Wait(1.5);
        Tap("UIMenuWindow/Shop");
        Wait(1);
    };
    Open();
    EXPECT_TRUE(Shows("SalePackage_Shop", "(29:5") || Shows("SalePackage_Shop", "(30:00)"));
    clock->Skip(SalePackageHelper::saleSeconds - 9);
    EXPECT_TRUE(RunUntil([] { return Shows("SalePackage_Shop", "(0:03)"); }));
    WaitUntilGone("SalePackage_Shop");
    reopenAfter(23);
    EXPECT_FALSE(Find("SalePackage_Shop"));
    reopenAfter(1);
    EXPECT_TRUE(Find("SalePackage_Shop"));
    reopenAfter(25); // that one ran out unseen
    EXPECT_TRUE(Find("SalePackage_Shop"));
}

TEST_F(ShopTest, AVideoPaysOnceAndOnlyWhenItWasWatched) {
    host.Script(R"({"notices": "show"})");
    const int before = PropsHelper::GetProp_Glass();
    OpenFromLevel();
    Press("FreeGlass");
    Tap("DeskNotice/Cancel");
    Wait(1);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before);

    Press("FreeGlass");
    WaitFor("UIAcquireItemWindow");
    host.Send(SystemDefine::IncentiveVideo, 1, host.Received(SystemDefine::IncentiveVideo).back().text);
    EXPECT_EQ(Collect(), Names{"Magnifierx1"});
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before + 1);
}

TEST_F(ShopTest, AScannerTakesTwoVideosOnceOneIsReady) {
    host.On(ConnectionRetain::HasIncentiveVideo, R"({"return": false})");
    OpenFromLevel();
    const Image& button = *Find("FreeScanner/free")->Get<Image>();
    EXPECT_TRUE(button.grey);
    host.On(ConnectionRetain::HasIncentiveVideo, R"({"return": true})");
    EXPECT_TRUE(RunUntil([&] { return !button.grey; }, 1.2));

    Press("FreeScanner");
    EXPECT_TRUE(RunUntil([] { return Shows("FreeScanner", "1/2"); }));
    Press("FreeScanner");
    EXPECT_TRUE(Shows("UIAcquireItemWindow/Tip", "hide"));
    EXPECT_EQ(Collect(), Names{"Scannerx1"});
    EXPECT_TRUE(Shows("FreeScanner", "0/2"));
}

TEST_F(ShopTest, NothingIsLostByClosingBeforeTheAnswerOrTheReward) {
    host.On(SystemDefine::PurchaseCode, R"({"usual": true, "after": 3})");
    const int before = PropsHelper::GetProp_Timer();
    int closed = 0;
    Open({.CloseCallback = [&] { ++closed; }, .GameType = 3});
    Press("inapp_time_1");
    Tap("UIShop2Window/Close");
    EXPECT_EQ(closed, 1);
    WaitUntilGone("UIShop2Window");
    WaitFor("UIAcquireItemWindow");
    StartAgain();
    EXPECT_EQ(PropsHelper::GetProp_Timer(), before + 10);
}

TEST_F(ShopTest, TheOpenerMayTakeOverTheBackKey) {
    int presses = 0;
    Open({.returnLogic = [&] { return ++presses < 0; }});
    Back();
    Wait(1);
    EXPECT_EQ(presses, 1);
    EXPECT_TRUE(Find("UIShop2Window/Packages"));
}

TEST_F(ShopTest, RewardsThatComeTogetherAreAllShownAndAllCalledBack) {
    std::string calls;
    const PopupGate& gate = GameCenterController::I().CanPopWindow;
    PropsHelper::AcquireProp(
        {{.id = PropID::Glass, .num = 5}, {.id = PropID::MuseumCoin, .isBigNum = true, .bigNum = BigNum("12500")}},
        [&] { calls += "a"; });
    PropsHelper::AcquireProp({{.id = PropID::Timer, .num = 2}}, [&] {
        PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}}, [&] { calls += "b"; });
    });
    AcquireContextData more;
    more.AddItems(43012, 1);
    more.AddItems(1, 1);
    UICenterMasterManager::I().ShowWindow(WindowID_AcquireItem, more);
    EXPECT_FALSE(gate.IsOpen());
    EXPECT_EQ(Collect(), (Names{"Magnifierx5", "Timerx2", "Front Runner", "Coinsx12.5K", "Magnifierx1"}));
    EXPECT_EQ(calls, "ab");
    EXPECT_TRUE(gate.IsOpen());

    AcquireContextData nothing;
    nothing.CloseCallback = [&] { calls += "c"; };
    UICenterMasterManager::I().ShowWindow(WindowID_AcquireItem, nothing);
    EXPECT_EQ(calls, "abc");
    EXPECT_TRUE(gate.IsOpen() && !Find("UIAcquireItemWindow"));
}

using ShopInLevelTest = LevelTest;

TEST_F(ShopInLevelTest, APlayerWithoutMagnifiersEarnsOneAndPlaysOn) {
    PropsHelper::SetProp(PropID::Glass, 0);
    Open(1);
    AskForHint(*this);
    Tap("UIShop2Window/FreeGlass");
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_FALSE(IsInPlay());
    Back();
    WaitUntilGone("UIShop2Window");
    EXPECT_TRUE(IsInPlay());
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
    AskForHint(*this);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 0);
}

} // namespace
} // namespace vistrel
