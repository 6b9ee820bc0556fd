#include "shell/shop/RegisterShop.h"

#include "engine/scene/Templates.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/SalePackage.h"
#include "shell/shop/ShopRows.h"
#include "shell/shop/daily/CheckIn.h"
#include "shell/shop/daily/TurnTable.h"
#include "shell/shop/offers/Widgets.h"
#include "shell/shop/tasks/FragmentQuantity.h"
#include "shell/shop/tasks/MuseumTaskVideo.h"
#include "shell/shop/tasks/TaskListView.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_AcquireItem, "AcquireItem", ClassOf<class UIAcquireItemWindow>},
    {WindowID_Shop2Window, "Shop2Window", ClassOf<class UIShop2Window>},
    {WindowID_DailyBonus, "DailyBonus", ClassOf<class UIDailyBonusWindow>},
    {WindowID_AcquireTable, "AcquireTable", ClassOf<class UIAcquireTableWindow>},
    {WindowID_AcquireHead, "AcquireHead", ClassOf<class UIAcquireHeadWindow>},
    {WindowID_AcquireTaskFragment, "AcquireTaskFragment", ClassOf<class UIAcquireTaskFragmentWindow>},
    {WindowID_AcquireLevelPiece, "AcquireLevelPiece", ClassOf<class UIAcquireLevelPieceWindow>},
    {WindowID_Package, "Package", ClassOf<class UIPackageWindow>},
    {WindowID_SalePackage, "SalePackage", ClassOf<class UISalePackageWindow>},
    {WindowID_Task, "Task", ClassOf<class UITaskWindow>},
    {WindowID_TaskTip, "TaskTip", ClassOf<class UITaskTipWindow>},
    {WindowID_GiftWindow, "GiftWindow", ClassOf<class UIGiftWindow>},
    {WindowID_PurchaseWindow, "PurchaseWindow", ClassOf<class UIPurchaseWindow>},
    {WindowID_WeekCardWindow, "WeekCardWindow", ClassOf<class UIWeekCardWindow>},
    {WindowID_ADShortTermGoalWindow, "ADShortTermGoalWindow", ClassOf<class UIADShortTermGoalWindow>},
    {WindowID_TakeoutADWindow, "TakeoutADWindow", ClassOf<class UITakeoutADWindow>},
    {WindowID_TurnTableWindow, "TurnTableWindow", ClassOf<class UITurnTableWindow>},
    {WindowID_MuseumTaskWindow, "MuseumTaskWindow", ClassOf<class UIMuseumTaskWindow>},
    {WindowID_MuseumTaskRewardWindow, "MuseumTaskRewardWindow", ClassOf<class UIMuseumTaskRewardWindow>},

    // Spares: nothing in the game opens these.
    {WindowID_FragmentLevelHint, "FragmentLevelHint", ClassOf<class UIFragmentLevelHintWindow>},
    {WindowID_PackageB, "PackageB", ClassOf<class UIPackageBWindow>},
    {WindowID_Shop_headline, "Shop_headline", ClassOf<class UIShopWindow_headline>},
};

namespace {

void AddVideoPayouts() {
    VideoPayouts& videos = VideoPayouts::I();
    videos.Add(AdDefine::AD_CheckIn, [](const IncentiveVideoMessage&) { CheckInByVideo(); });
    videos.Add(AdDefine::AD_WeekCard, [](const IncentiveVideoMessage&) { WeekCard::free.Start(); });
    videos.Add(AdDefine::AD_MuseumTaskDouble, [](const IncentiveVideoMessage&) { DoubleMuseumTaskByVideo(); });
    videos.Add(AdDefine::AD_Package, [](const IncentiveVideoMessage&) {
        PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}, {.id = PropID::Timer, .num = 1}});
    });
    videos.Add(AdDefine::AD_TurnTable, [](const IncentiveVideoMessage&) {
        if (const auto slots = TurnTable::CurrentSlots(); slots && TurnTable::Fits(*slots))
            PropsHelper::ShowAcquirePropWindow(TurnTable::GetReward(*slots).infos);
    });
}

} // namespace

void RegisterShop() {
    WindowTable::I().Add(windows);
    AddVideoPayouts();

    Templates& templates = Templates::I();
    templates.Register<DailyBonus>("DailyBonus");
    templates.Register<InfiniteGlassLuxuryPackage>("InfiniteGlassLuxuryPackage");
    templates.Register<InfiniteGlassPackage>("InfiniteGlassPackage");
    templates.Register<IPAItem>("IPAItem");
    templates.Register<ItemTip>("ItemTip");
    templates.Register<NewWelfarePackage>("NewWelfarePackage");
    templates.Register<SalePackage>("SalePackage");
    templates.Register<SalePackage_Shop>("SalePackage_Shop");
    templates.Register<TakeoutADLuxuryPackage>("TakeoutADLuxuryPackage");
    templates.Register<TakeoutADPackage>("TakeoutADPackage");
    templates.Register<VIPPackage>("VIPPackage");

    templates.Register<FragmentQuantity>("FragmentQuantity");
    templates.Register<RewardItem>("RewardItem");
    templates.Register<ShopGuideBtn>("ShopGuideBtn");
    templates.Register<TakeoutADTip>("TakeoutADTip");
    templates.Register<TaskItem>("TaskItem");
    templates.Register<TaskListView>("TaskListView");
}

} // namespace vistrel
