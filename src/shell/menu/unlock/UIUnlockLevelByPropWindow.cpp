#include "core/base/MMEventManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/Payment.h"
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
        offer = context.Get<UnlockLevelByPropWContextData>();
        GameCenterController::I().CanPopWindow.Hold(this);
        if (!Payment::OfferVideo(adId))
            StartRoutine(PollForVideo());
        RefreshText();
    }

    void RefreshText() override { m_PropNumText->SetText(Concat(PropsHelper::GetProp_Glass())); }

    void OnDisable() override {
        if (GameCenterController* hub = GameCenterController::Find())
            hub->CanPopWindow.Release(this);
    }

    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const PropChangeEvent&) override { RefreshText(); }

private:
    static constexpr std::string_view adId = "unlock_level_ad_prop";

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

    static void OpenShop() { GameCenterController::I().ShowShopWindow({ShopContextData{}}); }

    // The level opens as soon as it is paid for, also when this window has gone by then.
    Action Unlock() {
        return [unlockAction = offer.unlockAction, window = Ref(this)] {
            Invoke(unlockAction);
            if (window)
                window->CloseWith({});
        };
    }

    void ADUnlockBtnOnClick() {
        if (AdManager::I().IsShowingAd())
            return;
        AdManager::I().RegistVideoAction(AdDefine::AD_UnlockLevel_GlassWindow, Owner::None(), Unlock(), true);
        std::vector<std::string> contexts = offer.contexts;
        contexts.insert(contexts.begin(), Concat(offer.insteadOf));
        Payment::AskForVideo(AdDefine::AD_UnlockLevel_GlassWindow, adId, std::move(contexts));
    }

    void PropUnlockBtnOnClick() {
        // A video that is on its way pays for the same level.
        if (AdManager::I().IsShowingAd())
            return;
        if (Payment::SpendMagnifier())
            Unlock()();
        else
            OpenShop();
    }

    Label* m_PropNumText = nullptr;
    UnlockLevelByPropWContextData offer;
};

template WindowClass ClassOf<UIUnlockLevelByPropWindow>();

} // namespace vistrel
