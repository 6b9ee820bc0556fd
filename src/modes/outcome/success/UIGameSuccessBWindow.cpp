#include "core/audio/AudioManager.h"
#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/level/StarRule.h"
#include "modes/outcome/success/Confetti.h"
#include "modes/outcome/success/NextLevelLock.h"
#include "modes/outcome/success/ResultStars.h"
#include "modes/outcome/success/StarBonusBar.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/shop/Offer.h"
#include "shell/shop/Payment.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr float fadeSeconds = 0.2f;
constexpr std::string_view earlyUnlockAdId = "early_Decode";

} // namespace

// Closes a level of any picture mode: its stars, what they add to the player's level, and the ways on that the mode has
// handed over. It changes nothing of the level. A way into a part that the game does not have is left out.
class UIGameSuccessBWindow : public UIPopupWindow, public MMEventListener<PropChangeEvent> {
public:
    static WindowContext SampleContext() {
        return GameSuccessContextData{.starCount = 2,
                                      .area_id = static_cast<int>(PlAreaID::FindObject),
                                      .foundCount = 9,
                                      .targetCount = 12,
                                      .nextStarCount = 11};
    }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;

    void OnDisable() override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const PropChangeEvent&) override { RefreshText(); }

private:
    void InitWindowCoreData() override;
    void InitWindowOnAwake() override;
    void HandleWindowEvent(int eventId) override;
    void OnEntered() override;
    void OnDismissed() override { Invoke(result.callback.CloseAction); }
    void Bind(std::string_view field, void (UIGameSuccessBWindow::*handler)());

    PlAreaID Area() const { return static_cast<PlAreaID>(result.area_id); }
    NextLevelLock NextLevel() const { return {Area(), result.callback.nextLevelID}; }
    int AddedStars() const { return std::max(0, result.starCount - std::max(0, result.oldStarCount)); }

    void ShowProgress();
    void ShowButtons();
    void ShowMuseumButton();
    void ShowFestivalTip();
    void ChechABTest();

    Routine Celebrate();
    void HideMask();
    void ShowPackageWindow();
    void DropStars();

    void OnNextButtonClick();
    void OnMenuButtonClick();
    void OnMuseumButtonClick();
    void FestivalAllPassBtnOnClick() { CloseWith(result.callback.NextAction); }
    void TakeoutADBtnOnClick();
    void UnlockNextLevelBtnOnClick();
    void UnlockByPropBtnOnClick();
    void GetPropBtnOnClick() { OpenShop(0); }
    void UnlockAndGoOn();
    void OpenShop(int gameType);

    ResultStars* m_Stars = nullptr;
    StarBonusBar* m_BonusBar = nullptr;
    GameSuccessContextData result;
};

void UIGameSuccessBWindow::InitWindowCoreData() {
    sortID = 2;
    PageType = 3;
}

void UIGameSuccessBWindow::InitWindowOnAwake() {
    using Window = UIGameSuccessBWindow;
    m_Stars = Child<ResultStars>("Container/StarsFull");
    m_BonusBar = Field<StarBonusBar>("process");
    Bind("Next", &Window::OnNextButtonClick);
    Bind("Menu", &Window::OnMenuButtonClick);
    Bind("Museum", &Window::OnMuseumButtonClick);
    Bind("FestivalAllPass", &Window::FestivalAllPassBtnOnClick);
    Bind("TakeoutAD", &Window::TakeoutADBtnOnClick);
    Bind("UnlockByVideo", &Window::UnlockNextLevelBtnOnClick);
    Bind("UnlockByProp", &Window::UnlockByPropBtnOnClick);
    Bind("GetProp", &Window::GetPropBtnOnClick);

    EventRegister::MMEventStartListening<PropChangeEvent>(this);
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage& video) {
        if (video.VideoName == AdDefine::AD_UnlockDecodeLevel && IsShown())
            UnlockAndGoOn();
    });
}

void UIGameSuccessBWindow::OnDisable() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

void UIGameSuccessBWindow::Bind(std::string_view field, void (UIGameSuccessBWindow::*handler)()) {
    Field<Button>(field)->onClick.Add(this, [this, handler] {
        if (GameCenterController::I().CanClickBtn())
            (this->*handler)();
    });
}

void UIGameSuccessBWindow::HandleWindowEvent(int eventId) {
    if (eventId == UnlockModeUtils::promptDismissedEvent)
        CloseWith(result.callback.NextAction);
}

// What it shows

void UIGameSuccessBWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    result = context.Get<GameSuccessContextData>();
    result.starCount = std::clamp(result.starCount, 0, StarRule::maxStars);
    GameCenterController::I().CanPopWindow.Hold(this);
    ShowProgress();
    ShowButtons();
    RefreshText();
    AudioManager::I().PlaySound(AudioName::EndLevel);
}

void UIGameSuccessBWindow::HideWindow(Action onComplete) {
    StopRoutines();
    tween::KillAll(*Field("Halo"));
    tween::Fade(*Field<CanvasGroup>("Halo"), 0, fadeSeconds);
    Field("GetProp")->SetActive(false);
    Field("FestivalTip")->SetActive(false);
    UIPopupWindow::HideWindow(std::move(onComplete));
}

void UIGameSuccessBWindow::RefreshText() {
    const auto set = [this](std::string_view field, std::string text) { Field<Label>(field)->SetText(text); };
    set("Title", GameUtility::GetText(result.starCount == StarRule::maxStars ? "Perfert" : "Clearance"));
    set("NextText", result.topButtonStr.empty() ? GameUtility::GetText("M_33") : result.topButtonStr);
    set("GlassCount", std::to_string(PropsHelper::GetProp_Glass()));

    const int missing = result.nextStarCount - result.foundCount;
    set("FindsText", GameUtility::GetFormattedText(missing > 0 ? "Success_FoundSome" : "Success_Found",
                                                   result.foundCount, result.targetCount, missing));
}

void UIGameSuccessBWindow::ShowProgress() {
    Field("Finds")->SetActive(result.targetCount > 0);
    Field<Image>("FindsFill")->fillAmount = Clamp01(1.f * result.foundCount / std::max(1, result.targetCount));

    // The stars of find objects are not among those that make the player's level.
    m_BonusBar->SetNodeActive(Area() != PlAreaID::FindObject);
    if (m_BonusBar->IsRunning())
        m_BonusBar->Show(std::max(0, GameCenterController::I().GetStarCount() - AddedStars()));
}

void UIGameSuccessBWindow::ShowButtons() {
    Debuger::Log("Vexel:游戏胜利窗口：starCount:", result.starCount,
                 "  GameType:", static_cast<int>(SystemDefine::I().CurrentGameType));
    const bool needUnlockNextLevel = NextLevel().IsLocked();
    const bool endsFestival = NextLevel().EndsFestival();
    Field("Next")->SetActive(!needUnlockNextLevel && !endsFestival);
    Field("FestivalAllPass")->SetActive(endsFestival);
    Field("UnlockByVideo")->SetActive(needUnlockNextLevel);
    Field("UnlockByProp")->SetActive(needUnlockNextLevel);
    if (needUnlockNextLevel)
        Payment::OfferVideo(earlyUnlockAdId);

    Field("GetProp")->SetActive(ABTest_012::ContainDecodeThirdChUnlcok_3());
    ShowMuseumButton();
    ChechABTest();
}

void UIGameSuccessBWindow::ShowMuseumButton() {
    Node& button = *Field("Museum");
    button.SetActive(MenuPanels::IsBuilt(PanelID::Museum));
    if (!button.IsActiveSelf())
        return Field("Menu")->SetWidth(button.Parent()->Size().x);

    const bool unlockedMuseum = ConfigurationManager::I().props.unlockMuseum;
    for (Image* image : button.GetAll<Image>())
        image->grey = !unlockedMuseum;
    button.Child("Prompt")->SetActive(unlockedMuseum && Area() == PlAreaID::Decode &&
                                      ABTest_019::ContainMuseumPrompt() && result.currentLevelID % 3 == 0);
}

void UIGameSuccessBWindow::ChechABTest() {
    const bool offered = AdRemovalOffer::IsPresented();
    Field("TakeoutAD")->SetActive(offered);
    if (offered)
        AdRemovalOffer::ReportShown(AdRemovalOffer::InResult);
}

void UIGameSuccessBWindow::ShowFestivalTip() {
    const int passed = ConfigurationManager::I().GetMaxLevel_Decode(false);
    const int needed = ABTest_021::GetUnlockFestivalContidion();
    if (passed < 2 || passed >= needed)
        return;
    CanvasGroup& tip = *Field<CanvasGroup>("FestivalTip");
    tip.SetNodeActive(true);
    tip.GetNode().Child<Label>("Text")->SetText(GameUtility::GetFormattedText("Unlock_tips_14", needed - passed));
    tip.GetNode().Child<Label>("Count")->SetText(Format("{0}/{1}", passed, needed));
    tip.GetNode().Child<Image>("Bar/Fill")->fillAmount = 1.f * passed / needed;
    tween::Fade(tip, 1, 0.5f);
}

// The stars, then a new mode or an offer, then the player's level

void UIGameSuccessBWindow::OnEntered() {
    tween::Fade(*Field<CanvasGroup>("Halo"), 1, enterSeconds);
    StartRoutine(Celebrate());
    if (ABTest_021::ContainNewFestivalUnlock() && Area() == PlAreaID::Decode)
        ShowFestivalTip();
}

Routine UIGameSuccessBWindow::Celebrate() {
    co_await m_Stars->Play(result.starCount, *m_ContainerRect);
    if (result.starCount == StarRule::maxStars) {
        Field<Confetti>("Confetti")->Burst();
        AudioManager::I().PlayVibrate();
    }
    HideMask();
    if (UnlockModeUtils::CheckAllGameModeUnlockState({}, true, result.callback))
        ShowMuseumButton();
    else
        ShowPackageWindow();
}

void UIGameSuccessBWindow::HideMask() {
    Child("maskImg")->SetActive(false);
    tween::Fade(*Field<CanvasGroup>("Veil"), 0, fadeSeconds);
}

void UIGameSuccessBWindow::ShowPackageWindow() {
    const auto hasPassed = [](std::string_view offer) {
        return ConfigurationManager::I().GetPassedLevelCount() > ABTestCell_DecodeLeave2::GetShowLevelID(offer);
    };
    if (result.starCount < StarRule::maxStars || result.packageStr.empty() || !hasPassed("ThreeStar") ||
        !VexelAgent::HasIncentiveVideo())
        return DropStars();

    UICenterMasterManager& manager = UICenterMasterManager::I();
    const auto onClosed = WhileAlive(this, [this](bool) { DropStars(); });
    // A sale that opens too early for its window is still announced by the menu's button.
    if (manager.HasWindowClass(WindowID_SalePackage) && SalePackageHelper::OpenSalePackage() &&
        hasPassed("SalePackage")) {
        SalePackageContextData sale = SalePackageHelper::ContextFor(Offer::ResultChannel);
        sale.closeCallback = onClosed;
        manager.ShowWindow(WindowID_SalePackage, sale);
    } else if (manager.HasWindowClass(WindowID_Package)) {
        manager.ShowWindow(WindowID_Package, PackageContextData{.levelStr = result.levelStr,
                                                                .AdjustStr = result.packageStr,
                                                                .closeCallback = onClosed,
                                                                .area_id = result.area_id});
    } else {
        DropStars();
    }
}

void UIGameSuccessBWindow::DropStars() {
    if (!m_BonusBar->IsRunning())
        return;
    std::vector<Vec2> places;
    for (int i = 1; i <= AddedStars(); ++i)
        places.push_back(m_Stars->PlaceOf(result.starCount - i));
    m_BonusBar->Collect(places, GameCenterController::I().GetStarCount());
}

// The ways on

void UIGameSuccessBWindow::OnNextButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("checkout_nextlevel");
    CloseWith(result.callback.NextAction);
}

void UIGameSuccessBWindow::OnMenuButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("checkout_main");
    CloseWith(result.callback.MenuAction);
}

void UIGameSuccessBWindow::OnMuseumButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("account");
    if (ConfigurationManager::I().props.unlockMuseum)
        CloseWith(result.callback.MuseumAction);
    else if (ABTest_019::ContainUnlockMuseumCondition())
        GameUtility::ShowTip(GameUtility::GetFormattedText("UnlockMuseumTip", ABTest_019::GetUnlockMuseumConditoin()));
    else
        GameUtility::ShowTip(GameUtility::GetText("MenuUnlock"));
}

void UIGameSuccessBWindow::TakeoutADBtnOnClick() {
    AdRemovalOffer::OpenWindow(AdRemovalOffer::InResult, WhileAlive(this, [this] { ChechABTest(); }));
}

void UIGameSuccessBWindow::UnlockNextLevelBtnOnClick() {
    if (!AdManager::I().IsShowingAd())
        Payment::AskForVideo(AdDefine::AD_UnlockDecodeLevel, earlyUnlockAdId);
}

void UIGameSuccessBWindow::UnlockByPropBtnOnClick() {
    // A video that is on its way pays for the same level.
    if (AdManager::I().IsShowingAd())
        return;
    if (Payment::SpendMagnifier())
        UnlockAndGoOn();
    else
        OpenShop(result.gameType);
}

void UIGameSuccessBWindow::UnlockAndGoOn() {
    NextLevel().UnlockNextLevel();
    OnNextButtonClick();
}

// The back key works while the shop is up.
void UIGameSuccessBWindow::OpenShop(int gameType) {
    GameCenterController& hub = GameCenterController::I();
    hub.CanPopWindow.Release(this);
    hub.ShowShopWindow(
        {ShopContextData{.CloseCallback = WhileAlive(this, [this, &hub] { hub.CanPopWindow.Hold(this); }),
                         .GameType = gameType,
                         .area_id = result.area_id}});
}

template WindowClass ClassOf<UIGameSuccessBWindow>();

} // namespace vistrel
