#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/HostRecords.h"
#include "core/reports/AdjustHelper.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoOffer.h"
#include "shell/shop/Offer.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

// Offers a locked level for a rewarded video. The level's list hears of the grant, and unlocks and enters the level.
// This plain form closes as soon as the video runs.
class UIUnlockLevelWindow_headline : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        const SpritePtr picture = Sprite::Load("load/find/picture");
        return UnlockLevelContextData{
            .id = AdDefine::AD_UnlockHideLevel, .levelid = 1, .showingTextrue = picture ? picture->texture : nullptr};
    }

    void ShowWindow(const WindowContext& context) override {
        level = context.Get<UnlockLevelContextData>();
        showingImg->sprite = level.showingTextrue ? Sprite::Whole(level.showingTextrue) : nullptr;
        showingImg->SetNodeActive(level.showingTextrue != nullptr);
        adBtnImg->SetSprite(IsVideoButtonLit() ? "ui/button_green" : "ui/button_grey");
        UIPopupWindow::ShowWindow(context);
        Video().ReportEvent("buttonShow");
    }

protected:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }

    void InitWindowOnAwake() override {
        showingImg = Field<Image>("showingImg");
        adBtnImg = Field<Image>("adUnlock");
        OnClick("adUnlock", [this] { ADBtnOnClick(); });
    }

    virtual bool IsVideoButtonLit() const { return Video().ReportReady(); }

    virtual void ADBtnOnClick() {
        if (AskForVideo())
            CloseWindow();
    }

    bool AskForVideo() {
        if (AdManager::I().IsShowingAd())
            return false;
        WatchAD = true;
        return Video().Ask();
    }

    UnlockLevelContextData level;

private:
    const char* ADID() const {
        if (level.id == AdDefine::AD_UnlockHideLevel)
            return "unlock_FindHide";
        return level.id == AdDefine::AD_UnlockObjLevel ? "unlock_FindObject" : "";
    }

    VideoOffer Video() const {
        const AdjustHelper::ADEvent_Old event{.stage_type = level.id == AdDefine::AD_UnlockHideLevel ? 2 : 1,
                                              .stage = level.levelid,
                                              .type = 1,
                                              .type_sub = 1,
                                              .channel = 2,
                                              .reward_type = 8};
        return {.video = level.id, .adId = ADID(), .event = event, .contexts = {level.levelName}};
    }

    Image* showingImg = nullptr;
    Image* adBtnImg = nullptr;
};

// The form that the lists open. It also sells all such levels at once, and takes a magnifier when no video is ready.
class UIUnlockLevelWindow : public UIUnlockLevelWindow_headline {
public:
    void RefreshText() override {
        const auto& prices = ConfigurationManager::I().priceConfigs;
        const auto row = std::ranges::find(prices, SystemDefine::sku_vip, &PriceConfig::sku);
        vipText->SetText((row == prices.end() ? "" : row->price) + GameUtility::GetText("UnlockAll"));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1}; }

    void InitWindowOnAwake() override {
        UIUnlockLevelWindow_headline::InitWindowOnAwake();
        vipText = Field<Label>("vipText");
        OnClick("vipUnlock", [this] {
            Offer{SystemDefine::sku_vip, {{Offer::Vip}}}.Request({});
            CloseWindow();
        });
        RefreshText();
        AdjustHelper::SendPurchaseMsg(SystemDefine::sku_vip);
    }

    bool IsVideoButtonLit() const override { return true; }

    void ADBtnOnClick() override {
        if (!VexelAgent::HasIncentiveVideo() && level.unlockAction)
            QuitAnimation([this] { OfferMagnifier(); });
        else
            AskForVideo();
    }

    // This window waits out of sight meanwhile.
    void OfferMagnifier() {
        const auto unlock = [unlockAction = level.unlockAction] {
            unlockAction();
            UICenterMasterManager::I().HideWindowDirectly(WindowID_UnlockLevel);
        };
        UICenterMasterManager::I().ShowWindow(
            WindowID_UnlockLevelByPropWindow,
            UnlockLevelByPropWContextData{.unlockAction = unlock,
                                          .closeAction = WhileAlive(this, [this] { EnterAnimation({}); }),
                                          .insteadOf = level.id,
                                          .subject = level.levelName});
    }

    Label* vipText = nullptr;
};

template WindowClass ClassOf<UIUnlockLevelWindow_headline>();
template WindowClass ClassOf<UIUnlockLevelWindow>();

} // namespace vistrel
