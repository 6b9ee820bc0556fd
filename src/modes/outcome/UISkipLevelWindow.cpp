#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// Takes a video or a magnifier for a level that the player gives up on, and tells the level how it was paid.
class UISkipLevelWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return SkipLevelContextData{.remainCount = 5}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        skip = context.Get<SkipLevelContextData>();
        skip.ADEvent.type_sub = 2;
        skip.ADEvent.reward_type = 5;
        skip.ADEvent.reward_num = 1;

        m_Text->SetNodeActive(!IsArea(PlAreaID::Del2));
        RefreshText();
        if (!Video().ReportReady())
            m_AdBtn->GetNode().Get<Image>()->SetSprite("ui/button_grey");
        Video().ReportEvent("buttonShow");
    }

    void RefreshText() override {
        m_Text->SetText(
            GameUtility::GetFormattedText(IsArea(PlAreaID::FixGame) ? "FixGame_tips_1" : "M_29", skip.remainCount));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 5}; }

    void InitWindowOnAwake() override {
        m_Text = Field<Label>("Description");
        m_AdBtn = Field<Button>("adUnlock");
        m_AdBtn->onClick.Add(this, [this] { AdBtnOnClick(); });
        Field<Button>("glassUnlock")->onClick.Add(this, [this] { GlassBtnOnClick(); });
        // Else the video would be watched for nothing.
        returnPreLogic = [] { return AdManager::I().IsShowingAd(); };
    }

    void OnDismissed() override { Invoke(skip.closeCallback); }

    bool IsArea(PlAreaID area) const { return skip.area_id == static_cast<int>(area); }

    VideoOffer Video() const {
        return {.video = AdDefine::AD_NextLevel_Decode,
                .adId = IsArea(PlAreaID::Del2) ? "skip_del" : "skip_level",
                .event = skip.ADEvent};
    }

    void AdBtnOnClick() {
        if (AdManager::I().IsShowingAd())
            return;
        WatchAD = true;
        Video().Ask({.pay = skip.passCallback,
                     .show = WhileAlive(this, [this] { Complete(SkipLevelContextData::paidByVideo); })});
    }

    void GlassBtnOnClick() {
        if (AdManager::I().IsShowingAd())
            return;
        if (PropsHelper::SpendMagnifier())
            CompleteByMagnifier(std::to_string(PropsHelper::GetProp_Glass()));
        else if (PropsHelper::HasInfiniteGlass())
            CompleteByMagnifier("∞");
        else
            GameCenterController::I().ShowShopWindow(
                {ShopContextData{.GameType = 1, .ADEvent = skip.ADEvent, .area_id = skip.area_id}});
    }

    void CompleteByMagnifier(std::string_view left) {
        const AdjustHelper::ADEvent_Old& level = skip.ADEvent;
        PropsHelper::SendDepthReport(PropsHelper::Used, PropID::Glass, "-1", left, BoosterUse::inLevel,
                                     Concat(level.stage_type, "_", level.stage_sub, "_", level.stage));
        Invoke(skip.passCallback);
        Complete(SkipLevelContextData::paidByBooster);
    }

    void Complete(int paidBy) {
        CloseWith([complete = skip.completeCallback, paidBy] { Invoke(complete, paidBy); });
    }

    Label* m_Text = nullptr;
    Button* m_AdBtn = nullptr;
    SkipLevelContextData skip;
};

template WindowClass ClassOf<UISkipLevelWindow>();

} // namespace vistrel
