// The lessons on floors, stands and coins.

#include "core/base/KeyValueUtils.h"
#include "core/reports/PlReportHelper.h"
#include "modes/museum/events/EventWindow.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/tutorials/Lessons.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using enum MuseumTutorials::Lesson;

constexpr std::string_view welcome = "FirstTutorial/startImage";
constexpr int framePrice = 500;
constexpr double buildingSeconds = 30;
constexpr double visitorSeconds = 30;

PaintingListWindow& Panel() {
    return *Page().paintingListWindow;
}

const TableInfo& FirstTable() {
    return FirstFloorStand(StandID::firstTable);
}

const TableInfo& FirstPictureFrame() {
    return FirstFloorStand(StandID::firstFrame);
}

// The first levels may have been passed without a curio, or without the stars for a painting.
bool HasSpareExhibit(int type) {
    return std::ranges::any_of(MuseumStore::I().webMuseumThingsInfos.infos, [=](const MuseumThingsInfo& thing) {
        return thing.type == type && thing.unlock && !thing.isPlace;
    });
}

// Gives the whole amount to a player who has less.
void TopUp(int amount) {
    if (ProfitManager::GetUserProfit() < BigNum(amount))
        ProfitManager::I().AddCoin(amount);
}

void ReportArt(int step) {
    PlReportHelper::ArtBtnClickReport(step);
}

Routine ConfirmPurchase(Overlay& overlay, WindowID id) {
    const auto confirmBtn = [id] {
        const auto* window = Shown<UIWindowBase>(id);
        return window ? window->GetNode().Child<Button>("Container/confirm") : nullptr;
    };
    co_await overlay.Click(confirmBtn, {});
}

Routine OpenTable(Overlay& overlay, float highlight, std::string_view say) {
    return overlay.Click(OnPage(&MuseumRect::GetFirstFloorTableLevelAndPutBtn), {.highlight = highlight, .say = say});
}

Routine PutExhibit(Overlay& overlay, float highlight) {
    return overlay.Click([] { return Panel().GetFirstQiwuItemPutBtn(); }, {.highlight = highlight});
}

Routine ClosePanel(Overlay& overlay, float highlight) {
    return overlay.Click([] { return Panel().GetCloseBtn(); }, {.highlight = highlight, .mirrored = true});
}

// The stages of the opening

Routine UnlockFirstFloor(Overlay& overlay) {
    TopUp(20);
    co_await overlay.Announce(welcome);
    overlay.Report(1);
    ReportArt(1);
    Page().CloseScrollRect(false);
    co_await overlay.Click(OnPage(&MuseumRect::GetFirstFloorUnlockBtn), {.say = "DecorateMuseumFirst"});
    overlay.Report(2);
    co_await ConfirmPurchase(overlay, WindowID_UnlockFloor);
    overlay.Report(3);
    ReportArt(2);
    co_await Seconds{4};
}

Routine UnlockFirstTable(Overlay& overlay) {
    TopUp(20);
    co_await overlay.Click(OnPage(&MuseumRect::GetFirstFloorTableUnlockBtn),
                           {.highlight = 200, .say = "ClickUnlockTable"});
    ReportArt(3);
    co_await ConfirmPurchase(overlay, WindowID_UnlockTable);
    co_await Seconds{3};
}

Routine PlaceFirstCurio(Overlay& overlay) {
    co_await OpenTable(overlay, spot, "PlacingToAddRevenue");
    co_await Seconds{0.7};
    ProfitManager::I().tutSecectCoin = false;
    co_await PutExhibit(overlay, 180);
    ReportArt(4);
    overlay.Report(4);
    ProfitManager::I().UserCanSelectCoin(false);
    co_await ClosePanel(overlay, spot);
}

Routine CollectFirstCoin(Overlay& overlay) {
    ProfitManager& profit = ProfitManager::I();
    const auto takeSignal = [&] { return std::exchange(profit.tutSecectCoin, false); };
    co_await overlay.Await(takeSignal, visitorSeconds);
    overlay.Report(5);
    Page().CloseScrollRect(false);
    ForbidStands(true);
    profit.UserCanSelectCoin(true);
    co_await overlay.Guide([&] { return profit.tutorialCoinTran.Get(); }, {.highlight = spot, .say = "ClickPickUpGold"},
                           takeSignal);
    ReportArt(5);
    ForbidStands(false);
}

Routine LevelFirstTable(Overlay& overlay) {
    TopUp(120);
    co_await OpenTable(overlay, 200, "IncreaseMuseumRevenueTip");
    // An empty table opens on its exhibits.
    Panel().ChangePage(PaintingListWindow::levelPage);
    co_await Seconds{0.6};
    co_await overlay.Guide(NodeOf([] { return Panel().GetUpLevelBtn(); }), {},
                           [] { return Panel().GetCurrentLevel() > 2; });
    ReportArt(6);
    overlay.Report(6);
    SystemDefine::WriteMuseumTutorial(Opening);
    co_await overlay.Remark("HoldUpgrade", Panel().GetUpLevelBtn()->GetNode());
    co_await ClosePanel(overlay, spot);
    overlay.Report(7);
}

// The stages of the first frame

Routine UnlockFirstFrame(Overlay& overlay) {
    Page().CloseScrollRect(false);
    TopUp(framePrice);
    if (Button* unlock = Page().GetFirstFloorFrameBtn(0))
        unlock->interactable = true;
    co_await overlay.Click([] { return Page().GetFirstFloorFrameBtn(0); }, {});
    overlay.Report(1);
    ProfitManager::I().UserCanSelectCoin(true);
    co_await ConfirmPurchase(overlay, WindowID_UnlockTable);
    ReportArt(8);
    overlay.Report(2);
    co_await Seconds{3};
}

Routine PlaceFirstPainting(Overlay& overlay) {
    co_await overlay.Click([] { return Page().GetFirstFloorFrameBtn(1); }, {});
    co_await PutExhibit(overlay, 0);
    ReportArt(9);
    co_await ClosePanel(overlay, 0);
    overlay.Report(3);
    co_await overlay.Click([] { return Page().museumTask->GetTaskBtn(); }, {});
    ReportArt(10);
    overlay.Report(4);
}

Button* FirstDecodeLevel() {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    const BaseMenuRect* panel = menu ? menu->FindPanel(PanelID::Decode) : nullptr;
    return panel ? panel->GetFirstPlayBtn() : nullptr;
}

} // namespace

Routine Tutorial_First(Overlay& overlay) {
    if (!HasSecondFloor()) {
        if (!FirstFloor().unlock && !FirstFloor().showTime)
            co_await UnlockFirstFloor(overlay);
        co_await overlay.Await([] { return FirstFloor().unlock; }, buildingSeconds);
        if (!FirstTable().unlock)
            co_await UnlockFirstTable(overlay);
        if (!FirstTable().isPlace && HasSpareExhibit(WebMuseumThingsConfig::curio)) {
            co_await PlaceFirstCurio(overlay);
            co_await CollectFirstCoin(overlay);
        }
        if (FirstTable().level <= 2)
            co_await LevelFirstTable(overlay);
    }
    SystemDefine::WriteMuseumTutorial(Opening);
}

Routine Tutorial_Second(Overlay& overlay) {
    ProfitManager& profit = ProfitManager::I();
    if (HasSecondFloor() || FirstPictureFrame().unlock || profit.GetUserProfit() >= BigNum(framePrice))
        co_return SystemDefine::WriteMuseumTutorial(Funds);
    Page().BrustTutorialCoin();
    const Ref<Node> coins = profit.tutorialCoinTran;
    co_await overlay.Announce("SecondTutorial/fundsImage");
    overlay.Report(1);
    SystemDefine::WriteMuseumTutorial(Funds);
    Page().CloseScrollRect(false);
    ForbidStands(true);
    profit.UserCanSelectCoin(true);
    profit.TutorialCanSelCoin = true;
    co_await overlay.Guide(NodeOf([] { return Page().GetFloorByID(1); }),
                           {.handAt = coins.Get(), .gesture = Overlay::Gesture::Sweep},
                           [&] { return profit.showerCoins == 0; });
    ReportArt(7);
    overlay.Report(2);
}

Routine Tutorial_Second2(Overlay& overlay) {
    if (!HasSecondFloor()) {
        if (!FirstPictureFrame().unlock)
            co_await UnlockFirstFrame(overlay);
        if (!FirstPictureFrame().isPlace && HasSpareExhibit(WebMuseumThingsConfig::painting))
            co_await PlaceFirstPainting(overlay);
    }
    SystemDefine::WriteMuseumTutorial(FirstFrame);
}

Routine Tutorial_Decoration(Overlay& overlay) {
    co_await overlay.Click(OnPage(&MuseumRect::decorationBtn),
                           {.highlight = spot, .say = "DecorationTutorialTip", .mirrored = true});
    overlay.Report(1);
}

// For a player who begins in the museum. This one does keep a key for each of its stages.
Routine Tutorial_StartFromMuseum(Overlay& overlay) {
    constexpr std::string_view TutorialSaveKey = "StartFromMuseumTutorial_";
    const std::string welcomeKey = Concat(TutorialSaveKey, "8-1");
    const std::string floorKey = Concat(TutorialSaveKey, "8-2");
    const std::string exhibitKey = Concat(TutorialSaveKey, "8-3");
    if (!KeyValueUtils::HasKey(welcomeKey)) {
        co_await overlay.Announce(welcome);
        KeyValueUtils::SetFlag(welcomeKey);
        Page().CloseScrollRect(false);
    }
    if (!KeyValueUtils::HasKey(floorKey)) {
        if (Button* lock = Page().GetFirstFloorUnlockBtn())
            lock->Click();
        co_await ConfirmPurchase(overlay, WindowID_UnlockFloor);
        KeyValueUtils::SetFlag(floorKey);
        co_await Seconds{5};
    }
    if (KeyValueUtils::HasKey(exhibitKey))
        co_return;

    co_await OpenTable(overlay, spot, "PlacingToAddRevenue");
    co_await Seconds{0.5};
    // Otherwise the button stands first in the list.
    if (HasSpareExhibit(WebMuseumThingsConfig::curio))
        Panel().MoveToRightPoint();
    co_await Seconds{0.5};
    overlay.mayLeaveThePage = true;
    co_await overlay.Click([] { return Panel().GetNewBtn(); }, {.highlight = 170});
    if (Shown<UIMuseumGotoDecodeWindow>(WindowID_MuseumGotoDecodeWindow))
        co_await overlay.Click(In(WindowID_MuseumGotoDecodeWindow, &UIMuseumGotoDecodeWindow::confirmBtn), {});
    co_await Seconds{1};
    co_await overlay.Click(FirstDecodeLevel, {});
    KeyValueUtils::SetFlag(exhibitKey);
    SystemDefine::WriteMuseumTutorial(StartFromMuseum);
}

} // namespace vistrel::museum
