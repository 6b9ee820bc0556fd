#include "engine/ui/Label.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/ads/AdDefine.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::museum {

// Shows what was earned while the player was away, and offers three times as much for a video. The amount is in the
// balance already; the page's counter holds it back until its coins have flown there.
class UIMuseumOfflineProfitWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return OfflineProfitContextData{.value = 48200, .timeSpan = 18125}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        data = context.Get<OfflineProfitContextData>();
        ProfitManager::I().HoldBack(this, data.value);
        RefreshText();
        video.ReportShown();
    }

    void RefreshText() override {
        const int64_t seconds = std::max<int64_t>(data.timeSpan, 0);
        guide_1->SetText(GameUtility::GetFormattedText("Offline_guide1", seconds / DateTime::secondsPerHour,
                                                       seconds / 60 % 60, seconds % 60));
        guide_2->SetText(GameUtility::GetFormattedText("Offline_guide2", MuseumCommon::OFFLINE_HOUR));
        moneyText->SetText(data.value.ToString());
        threeGetText->SetText(Format(MuseumCommon::TEXT_COL_RED, GameUtility::GetText("TripleIncome"),
                                     (data.value * MuseumCommon::OFFLINE_MULTI).ToString()));
    }

private:
    void InitWindowOnAwake() override {
        guide_1 = Field<Label>("guide_1");
        guide_2 = Field<Label>("guide_2");
        moneyText = Field<Label>("moneyText");
        threeGetText = Field<Label>("threeGetText");
        OnClick("GetBtn", [this] { CloseWindow(); });
        OnClick("adBtn", [this] { AskToTriple(); });
    }

    void AskToTriple() {
        const BigNum more = data.value * (MuseumCommon::OFFLINE_MULTI - 1);
        const auto showMore = [this, more] {
            ProfitManager::I().HoldBack(this, data.value += more);
            if (!IsClosing())
                CloseWindow();
        };
        WatchAD = true;
        video.Ask({.pay = [more] { ProfitManager::I().AddCoin(more); }, .show = WhileAlive(this, showMore)});
    }

    void BeforeDestroyWindow() override { ProfitManager::I().HoldBack(this, 0); }

    Action DefaultChoice() override {
        return [value = data.value] { FlyCoins(value); };
    }

    static void FlyCoins(BigNum value) {
        constexpr int offlinePrompt = 1;
        // What comes next must not cover the coins on their way.
        const auto flight = std::make_shared<Object>();
        UnaskedQueue::I().gate.Hold(*flight);
        ProfitManager::I().ShowerCoins(value, {}, [value, flight] {
            UnaskedQueue::I().gate.Release(*flight);
            if (MuseumRect* page = MuseumRect::I())
                page->CheckShowUIMuseumGroupTipWindow();
            NotifyHelper::ShowOpenNotifyWindow(offlinePrompt);
            ReportCoins(PropsHelper::Gained, value, "obtain_gold", 3);
        });
    }

    const VideoOffer video = MuseumVideo(AdDefine::MuseumOfflineIncentiveVideo, "offline_profit", {.reward_num = 1});
    OfflineProfitContextData data;
    Label* guide_1 = nullptr;
    Label* guide_2 = nullptr;
    Label* moneyText = nullptr;
    Label* threeGetText = nullptr;
};

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIMuseumOfflineProfitWindow>();
