#include "core/base/MMEventManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowTable.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

// Opens a level for one magnifier or for a rewarded video.
class UIUnlockLevelByPropWindow : public UIPopupWindow, public MMEventListener<PropChangeEvent> {
public:
    static WindowContext SampleContext() { return UnlockLevelByPropWContextData{}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        GameCenterController::I().CanPopWindow.Hold(this); // the back key is no answer
        offer = context.Get<UnlockLevelByPropWContextData>();
        if (!Video().ReportShown())
            StartRoutine(PollForVideo());
        RefreshText();
    }

    void Update() override { CloseIfOver(); }

    void RefreshText() override { m_PropNumText->SetText(Concat(PropsHelper::GetProp_Glass())); }

    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const PropChangeEvent&) override { RefreshText(); }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 5}; }

    void InitWindowOnAwake() override {
        m_PropNumText = Field<Label>("GlassCount");
        OnGatedClick("ADUnlock", [this] { ADUnlockBtnOnClick(); });
        OnGatedClick("PropUnlock", [this] { PropUnlockBtnOnClick(); });
        OnGatedClick("GetProp", OpenShop);
        OnGatedClick("Shop", OpenShop);
        // Here the close button waits for the click gate too.
        Child<Button>("Container/Close")->onClick.Clear();
        OnGatedClick("Container/Close", [this] { CloseWindow(); });
        EventRegister::MMEventStartListening<PropChangeEvent>(this);
    }

    Action DefaultChoice() override { return offer.closeAction; }

    // Being asked lets the host try to load one.
    static Routine PollForVideo() {
        constexpr float pollSeconds = 3;
        do
            co_await Seconds{pollSeconds};
        while (!VexelAgent::HasIncentiveVideo());
    }

    // As from a level, so that it opens at the boosters.
    static void OpenShop() { GameCenterController::I().ShowShopWindow({ShopContextData{.GameType = 1}}); }

    VideoOffer Video() const {
        return {.video = AdDefine::AD_UnlockLevel_GlassWindow,
                .adId = "unlock_level_ad_prop",
                .contexts = {Concat(offer.insteadOf), offer.subject}};
    }

    bool CloseIfOver() {
        const bool isOver = offer.isOver && offer.isOver();
        if (isOver && !IsClosing())
            CloseWith({});
        return isOver;
    }

    void ADUnlockBtnOnClick() {
        if (!AdManager::I().IsShowingAd() && !CloseIfOver())
            Video().Ask({.pay = offer.unlockAction, .show = WhileAlive(this, [this] { CloseWith({}); })});
    }

    void PropUnlockBtnOnClick() {
        // A video that is on its way pays for the same level.
        if (AdManager::I().IsShowingAd() || CloseIfOver())
            return;
        if (!PropsHelper::SpendMagnifier())
            return OpenShop();
        Invoke(offer.unlockAction);
        CloseWith({});
    }

    Label* m_PropNumText = nullptr;
    UnlockLevelByPropWContextData offer;
};

template WindowClass ClassOf<UIUnlockLevelByPropWindow>();

} // namespace vistrel
