// The windows in which a floor or a stand is bought, and a floor's building is hurried.

#include "core/audio/AudioManager.h"
#include "core/base/PlAreaID.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/PersistentDate.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "shell/ads/AdDefine.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::museum {

// Offers something for coins or for a video. It changes nothing itself, and calls back for each payment.
class UnlockOfferWindow : public UIPopupWindow {
protected:
    void Offer(const std::string& cost, VideoOffer offered, FlagAction callback) {
        price = BigNum(cost);
        num = ProfitManager::GetUserProfit();
        video = std::move(offered);
        unlockCallback = std::move(callback);
        Field<Label>("goldNumber")->SetText(price.ToString());
        RefreshButton();
        video.ReportShown();
    }

    void RefreshButton() {
        const bool canPay = price <= num;
        confirmBtn->interactable = canPay;
        confirmBtn->GetNode().Get<Image>()->SetSprite(canPay ? "ui/button_green" : "ui/button_grey");
    }

    BigNum num; // the player's coins when they were last counted

private:
    void InitWindowOnAwake() override {
        confirmBtn = OnClick("Container/confirm", [this] { Confirm(); });
        OnClick("Container/getFree", [this] {
            WatchAD = true;
            video.Ask({.pay = [unlock = unlockCallback] { Invoke(unlock, true); },
                       .show = WhileAlive(this, [this] { Leave(); })});
        });
    }

    void Confirm() {
        const FlagAction unlock = unlockCallback;
        Leave();
        Invoke(unlock, false);
    }

    void Leave() {
        unlockCallback = {}; // it is paid for only once
        if (!IsClosing())
            CloseWindow();
    }

    Button* confirmBtn = nullptr;
    BigNum price;
    VideoOffer video;
    FlagAction unlockCallback;
};

class UIUnlockFloorWindow : public UnlockOfferWindow {
public:
    static WindowContext SampleContext() {
        return UnlockFloorContextData{.config = {.id = 2, .cost = "40000", .time = 7384}};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto& data = context.Get<UnlockFloorContextData>();
        time = data.config.time;
        RefreshText();
        Offer(data.config.cost,
              MuseumVideo(AdDefine::AD_MuseumUnlockFloor, "free_floor",
                          {.channel = 2, .reward_num = 4, .reward_num_sub = Concat(data.config.id)}, data.config.id),
              data.unlockCallback);
    }

    void RefreshText() override {
        Child<Label>("Container/timeText")
            ->SetText(GameUtility::GetFormattedText("UnlockFloorTime", MuseumCommon::SetTimeText(time)));
    }

private:
    int time = 0;
};

class UIUnlockTableWindow : public UnlockOfferWindow {
public:
    static WindowContext SampleContext() { return UnlockTableContextData{.config = {.id = 1102, .cost = "0"}}; }

    void ShowWindow(const WindowContext& context) override {
        constexpr float secondLookSeconds = 3;
        UIPopupWindow::ShowWindow(context);
        const auto& data = context.Get<UnlockTableContextData>();
        isTable = data.type == WebMuseumThingsConfig::curio;
        Child("Container/tableImage")->SetActive(isTable);
        Child("Container/frameImage")->SetActive(!isTable);
        RefreshText();
        Offer(data.config.cost,
              MuseumVideo(AdDefine::AD_MuseumUnlockTable, "free_table",
                          {.reward_num = 5, .reward_num_sub = Concat(data.config.id)},
                          StandID::FloorOf(data.config.id)),
              data.unlockCallback);
        tween::Delay(this, secondLookSeconds, [this] { CountAgain(); });
    }

    void RefreshText() override {
        Child<Label>("Container/Ribbon/Title")
            ->SetText(GameUtility::GetText(isTable ? "TitleUnlockNewTable" : "TitleUnlockNewFrame"));
    }

private:
    void OnEntered() override { CountAgain(); }

    void CountAgain() {
        num = ProfitManager::GetUserProfit();
        RefreshButton();
    }

    bool isTable = true;
};

// The floor's row notices by itself that the time is over, and closes this.
class UIMuseumReduceTimeWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return MuseumReduceTimeContextData{}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        floorItem = context.Get<MuseumReduceTimeContextData>().item;
        RefreshCount();
        Video().ReportShown();
    }

    void Update() override { time->SetText(MuseumCommon::SetTimeText(floorItem ? floorItem->remainItem : 0)); }

private:
    static constexpr int64_t propTime = -1800;

    WindowTraits InitWindowCoreData() const override { return {.sortID = 5}; } // behind the shop, to which it leads

    void InitWindowOnAwake() override {
        time = Child<Label>("Container/bg/time");
        propCount = Field<Label>("propCount");
        OnClick("Container/propBtn", [this] { UseTimer(); });
        OnClick("Container/adBtn", [this] {
            if (FloorUnlockHelper::GetFloorRemainTime() <= 0)
                return;
            WatchAD = true;
            Video().Ask({.pay = [item = floorItem] { Shorten(item, -PersistentDate::GetCurrentTimestamp()); }});
        });
    }

    int FloorID() const { return floorItem ? floorItem->ID() : 0; }

    VideoOffer Video() const {
        return MuseumVideo(AdDefine::AD_MuseumReduceTime, "speed_floor",
                           {.reward_type = 7, .reward_num_sub = Concat(FloorID())}, FloorID());
    }

    void RefreshCount() { propCount->SetText(Concat(PropsHelper::GetProp_Timer())); }

    static void Shorten(Ref<FloorItem> item, int64_t change) {
        FloorUnlockHelper::ChangeTargetTime(change);
        if (item)
            item->RefreshRemainTime();
    }

    void UseTimer() {
        if (FloorUnlockHelper::GetFloorRemainTime() <= 0)
            return;
        if (PropsHelper::GetProp_Timer() < 1)
            return GameCenterController::I().ShowShopWindow(
                {ShopContextData{.CloseCallback = WhileAlive(this, [this] { RefreshCount(); }),
                                 .GameType = 1,
                                 .ADEvent = {.stage_type = 8, .type = 1, .type_sub = 2, .channel = 2},
                                 .area_id = static_cast<int>(PlAreaID::Art)}});
        PropsHelper::Spend(PropID::Timer, {.depthKey = "floor_unlock", .subject = Concat(FloorID())});
        Shorten(floorItem, propTime);
        RefreshCount();
        AudioManager::I().PlaySound("timertool");
    }

    Ref<FloorItem> floorItem;
    Label* time = nullptr;
    Label* propCount = nullptr;
};

} // namespace vistrel::museum

namespace vistrel {

template WindowClass ClassOf<museum::UIUnlockFloorWindow>();
template WindowClass ClassOf<museum::UIUnlockTableWindow>();
template WindowClass ClassOf<museum::UIMuseumReduceTimeWindow>();

} // namespace vistrel
