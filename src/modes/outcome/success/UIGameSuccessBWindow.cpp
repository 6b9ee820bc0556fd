#include "core/audio/AudioManager.h"
#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/PlayerStore.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "modes/level/StarRule.h"
#include "modes/level/views/StarBonusBar.h"
#include "modes/outcome/success/NextLevelLock.h"
#include "modes/outcome/success/ResultStars.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/hub/WindowRoles.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/shop/Offer.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/Confetti.h"

namespace vistrel {
namespace {

constexpr float fadeSeconds = 0.2f;

bool HasTaskToClaim() {
    return TaskHelper::HasFinishAndUnacquireTask(TaskHelper::TaskType::Main);
}

} // namespace

// Closes a level of any picture mode: its stars, what they add to the player's level, and the buttons that the mode has
// handed over. It changes nothing of the level. A way into a part that the game does not have is left out.
class UIGameSuccessBWindow : public UIPopupWindow,
                             public ILevelResult,
                             public MMEventListener<PropChangeEvent>,
                             public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    static WindowContext SampleContext() {
        return GameSuccessContextData{.starCount = 2, .area_id = static_cast<int>(PlAreaID::FindObject)};
    }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;
    void ReturnToMenu(const Action& then) override;

    void OnDisable() override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const PropChangeEvent&) override { RefreshText(); }
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

    // Spares: the game shows no ads that share the screen with the panel, and so has none to hide.
    void ShowNativeAD();
    void HideNativeAD();
    void AdaptSelfAD();

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 2}; }
    void InitWindowOnAwake() override;
    void HandleWindowEvent(int eventId) override;
    void OnEntered() override;
    void OnDismissed() override;
    Node* Bind(std::string_view field, void (UIGameSuccessBWindow::*handler)());

    PlAreaID Area() const { return static_cast<PlAreaID>(result.area_id); }
    NextLevelLock NextLevel() const { return {Area(), result.callback.nextLevelID}; }
    VideoOffer UnlockVideo() const;
    // The player's level does not count the stars of find objects.
    bool CountsForPlayer() const { return Area() != PlAreaID::FindObject; }
    int AddedStars() const;

    void ShowButtons();
    void ShowMuseumButton();
    void ShowFestivalTip();
    void ChechABTest();

    Routine Celebrate();
    void HideMask();
    void ShowPackageWindow();
    void DropStars();
    void CheckTaskTutorial();

    void OnNextButtonClick();
    void OnMenuButtonClick();
    void OnMuseumButtonClick();
    void OnTaskButtonClick();
    void FestivalAllPassBtnOnClick() { CloseWith(result.callback.NextAction); }
    void TakeoutADBtnOnClick();
    void UnlockNextLevelBtnOnClick();
    void UnlockByPropBtnOnClick();
    void GetPropBtnOnClick() { OpenShop(0); }
    void UnlockAndGoOn();
    void OpenShop(int gameType);

    ResultStars* m_Stars = nullptr;
    StarBonusBar* m_BonusBar = nullptr;
    Label* m_TitleText = nullptr;
    Label* m_NextText = nullptr;
    Label* m_LockedTitle = nullptr; // of the next level, which the buttons below it open
    Label* m_GlassText = nullptr;
    Node* m_NextBtn = nullptr;
    Node* m_MuseumBtn = nullptr;
    Node* m_MuseumPrompt = nullptr;
    Node* m_TaskBtn = nullptr;
    Node* m_TaskRedDot = nullptr;
    Node* m_TaskTutorial = nullptr;
    Node* m_FestivalAllPassBtn = nullptr;
    Node* m_TakeoutADBtn = nullptr;
    Node* m_UnlockByVideoBtn = nullptr;
    Node* m_UnlockByPropBtn = nullptr;
    Node* m_GetPropBtn = nullptr;
    Node* maskImg = nullptr;
    CanvasGroup* m_Halo = nullptr;
    CanvasGroup* m_Veil = nullptr;
    CanvasGroup* m_FestivalTip = nullptr;
    Label* m_FestivalText = nullptr;
    Label* m_FestivalCount = nullptr;
    Image* m_FestivalFill = nullptr;
    Confetti* m_Confetti = nullptr;
    GameSuccessContextData result;

    // For the spares.
    bool showNativeAD = false;
};

void UIGameSuccessBWindow::InitWindowOnAwake() {
    using Window = UIGameSuccessBWindow;
    m_Stars = Child<ResultStars>("Container/StarsFull");
    m_BonusBar = Field<StarBonusBar>("process");
    m_TitleText = Field<Label>("Title");
    m_NextText = Field<Label>("NextText");
    m_LockedTitle = Field<Label>("LockedTitle");
    m_GlassText = Field<Label>("GlassCount");
    m_NextBtn = Bind("Next", &Window::OnNextButtonClick);
    Bind("Menu", &Window::OnMenuButtonClick);
    m_MuseumBtn = Bind("Museum", &Window::OnMuseumButtonClick);
    m_TaskBtn = Bind("Task", &Window::OnTaskButtonClick);
    m_FestivalAllPassBtn = Bind("FestivalAllPass", &Window::FestivalAllPassBtnOnClick);
    m_TakeoutADBtn = Bind("TakeoutAD", &Window::TakeoutADBtnOnClick);
    m_UnlockByVideoBtn = Bind("UnlockByVideo", &Window::UnlockNextLevelBtnOnClick);
    m_UnlockByPropBtn = Bind("UnlockByProp", &Window::UnlockByPropBtnOnClick);
    m_GetPropBtn = Bind("GetProp", &Window::GetPropBtnOnClick);
    m_MuseumPrompt = m_MuseumBtn->Child("Prompt");
    m_TaskRedDot = m_TaskBtn->Child("RedDot");
    m_TaskTutorial = Field("TaskTutorial");
    maskImg = Child("maskImg");
    m_Halo = Field<CanvasGroup>("Halo");
    m_Veil = Field<CanvasGroup>("Veil");
    m_FestivalTip = Field<CanvasGroup>("FestivalTip");
    m_FestivalText = m_FestivalTip->GetNode().Child<Label>("Text");
    m_FestivalCount = m_FestivalTip->GetNode().Child<Label>("Count");
    m_FestivalFill = m_FestivalTip->GetNode().Child<Image>("Bar/Fill");
    m_Confetti = Field<Confetti>("Confetti");
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);

    EventRegister::MMEventStartListening<PropChangeEvent>(this);
}

void UIGameSuccessBWindow::OnDisable() {
    if (GameCenterController* hub = GameCenterController::Find())
        hub->CanPopWindow.Release(this);
}

Node* UIGameSuccessBWindow::Bind(std::string_view field, void (UIGameSuccessBWindow::*handler)()) {
    const auto onClick = [this, handler] {
        HideNativeAD();
        (this->*handler)();
    };
    return &OnGatedClick(field, onClick)->GetNode();
}

void UIGameSuccessBWindow::OnDismissed() {
    HideNativeAD();
    Invoke(result.callback.CloseAction);
}

void UIGameSuccessBWindow::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::Task)
        m_TaskRedDot->SetActive(HasTaskToClaim());
}

void UIGameSuccessBWindow::HideNativeAD() {
    if (std::exchange(showNativeAD, false))
        GameCenterController::I().HideNativeAd(GameCenterController::NativeADID_2());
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
    UnaskedQueue::I().OnResult(GetNode());
    m_Stars->SetNodeActive(result.givesStars);
    Child("Container/Cup")->SetActive(!result.givesStars);
    m_BonusBar->SetNodeActive(CountsForPlayer());
    m_BonusBar->Show(std::max(0, GameCenterController::I().GetStarCount() - AddedStars()));
    ShowButtons();
    RefreshText();
    AudioManager::I().PlaySound(AudioName::EndLevel);
}

void UIGameSuccessBWindow::HideWindow(Action onComplete) {
    StopRoutines();
    tween::KillAll(m_Halo->GetNode());
    tween::Fade(*m_Halo, 0, fadeSeconds);
    m_GetPropBtn->SetActive(false);
    m_FestivalTip->SetNodeActive(false);
    UIPopupWindow::HideWindow(std::move(onComplete));
}

void UIGameSuccessBWindow::RefreshText() {
    m_TitleText->SetText(GameUtility::GetText(result.starCount == StarRule::maxStars ? "Perfert" : "Clearance"));
    m_NextText->SetText(result.topButtonStr.empty() ? GameUtility::GetText("M_33") : result.topButtonStr);
    m_LockedTitle->SetText(NextLevel().Title());
    m_GlassText->SetText(Concat(PropsHelper::GetProp_Glass()));
}

int UIGameSuccessBWindow::AddedStars() const {
    return CountsForPlayer() ? std::max(0, result.starCount - std::max(0, result.oldStarCount)) : 0;
}

void UIGameSuccessBWindow::ShowButtons() {
    Debuger::Log("Vexel:游戏胜利窗口：starCount:", result.starCount,
                 "  GameType:", static_cast<int>(SystemDefine::I().CurrentGameType));
    const bool needUnlockNextLevel = NextLevel().IsLocked();
    const bool endsFestival = NextLevel().EndsFestival();
    m_NextBtn->SetActive(!needUnlockNextLevel && !endsFestival);
    m_FestivalAllPassBtn->SetActive(endsFestival);
    m_LockedTitle->SetNodeActive(needUnlockNextLevel);
    m_UnlockByVideoBtn->SetActive(needUnlockNextLevel);
    m_UnlockByPropBtn->SetActive(needUnlockNextLevel);
    if (needUnlockNextLevel)
        UnlockVideo().ReportShown();
    m_GetPropBtn->SetActive(true);
    m_TaskBtn->SetActive(result.callback.TaskAciton && Settings::I()["modes.openDoors"].AsBool());
    m_TaskRedDot->SetActive(HasTaskToClaim());
    ShowMuseumButton();
    ChechABTest();
}

void UIGameSuccessBWindow::ShowMuseumButton() {
    const bool unlockedMuseum = PlayerStore::I().props.unlockMuseum;
    for (Image* image : m_MuseumBtn->GetAll<Image>())
        image->grey = !unlockedMuseum;
    m_MuseumPrompt->SetActive(unlockedMuseum && Area() == PlAreaID::Decode && result.currentLevelID % 3 == 0);
}

void UIGameSuccessBWindow::ChechABTest() {
    const bool offered = AdRemovalOffer::IsPresented();
    m_TakeoutADBtn->SetActive(offered);
    if (offered)
        AdRemovalOffer::ReportShown(AdRemovalOffer::InResult);
}

void UIGameSuccessBWindow::ShowFestivalTip() {
    const int passed = LevelStore::I().GetMaxLevel_Decode(false);
    const int needed = ABTest_021::GetUnlockFestivalContidion();
    if (passed < 2 || passed >= needed)
        return;
    m_FestivalTip->SetNodeActive(true);
    m_FestivalText->SetText(GameUtility::GetFormattedText("Unlock_tips_14", needed - passed));
    m_FestivalCount->SetText(Format("{0}/{1}", passed, needed));
    m_FestivalFill->fillAmount = 1.f * passed / needed;
    tween::Fade(*m_FestivalTip, 1, 0.5f);
}

// The stars, then a new mode or an offer, then the player's level

void UIGameSuccessBWindow::OnEntered() {
    tween::Fade(*m_Halo, 1, enterSeconds);
    StartRoutine(Celebrate());
    if (Area() == PlAreaID::Decode)
        ShowFestivalTip();
}

Routine UIGameSuccessBWindow::Celebrate() {
    co_await m_Stars->Play(result.starCount, *m_ContainerRect);
    if (result.starCount == StarRule::maxStars)
        m_Confetti->Burst();
    HideMask();
    if (UnlockModeUtils::CheckAllGameModeUnlockState({}, true, result.callback))
        ShowMuseumButton();
    else
        ShowPackageWindow();
}

void UIGameSuccessBWindow::HideMask() {
    maskImg->SetActive(false);
    tween::Fade(*m_Veil, 0, fadeSeconds);
}

void UIGameSuccessBWindow::ShowPackageWindow() {
    const auto hasPassed = [](std::string_view offer) {
        return LevelStore::I().GetPassedLevelCount() > ABTestCell_DecodeLeave2::GetShowLevelID(offer);
    };
    if (result.starCount < StarRule::maxStars || result.packageStr.empty() || !hasPassed("ThreeStar") ||
        !GameUtility::MayInterrupt() || !VexelAgent::HasIncentiveVideo())
        return DropStars();

    UICenterMasterManager& manager = UICenterMasterManager::I();
    // Its video may also pay after it has been closed without it.
    const auto onClosed = WhileAlive(this, [this, isDue = std::make_shared<bool>(true)](bool) {
        if (std::exchange(*isDue, false))
            DropStars();
    });
    // A sale that opens too early for its window is still announced by the menu's button.
    if (SalePackageHelper::OpenSalePackage() && hasPassed("SalePackage")) {
        SalePackageContextData sale = SalePackageHelper::ContextFor(Offer::ResultChannel);
        sale.closeCallback = onClosed;
        manager.ShowWindow(WindowID_SalePackage, sale);
    } else {
        manager.ShowWindow(WindowID_Package, PackageContextData{.levelStr = result.levelStr,
                                                                .AdjustStr = result.packageStr,
                                                                .closeCallback = onClosed,
                                                                .area_id = result.area_id});
    }
}

void UIGameSuccessBWindow::CheckTaskTutorial() {
    constexpr const char* seenKey = "TaskTutorialGameSuccessFlag";
    const bool isPastFirstLevel = Area() == PlAreaID::Decode && result.currentLevelID >= 2;
    if (KeyValueUtils::HasKey(seenKey) || !isPastFirstLevel)
        return;
    KeyValueUtils::SetFlag(seenKey);
    m_TaskTutorial->SetActive(HasTaskToClaim());
    m_TaskTutorial->SetScale(0);
    tween::Scale(*m_TaskTutorial, 1, 0.6f).SetEase(Curves::I().ElasticityCurve);
}

void UIGameSuccessBWindow::DropStars() {
    if constexpr (ABTestCell_NewTask1::HasTask())
        CheckTaskTutorial();
    std::vector<Vec2> places;
    for (int i = 1; i <= AddedStars(); ++i)
        places.push_back(m_Stars->PlaceOf(result.starCount - i));
    m_BonusBar->Collect(places, GameCenterController::I().GetStarCount());
}

// The buttons that lead on

void UIGameSuccessBWindow::OnNextButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("checkout_nextlevel");
    CloseWith(result.callback.NextAction);
}

void UIGameSuccessBWindow::OnMenuButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("checkout_main");
    CloseWith(result.callback.MenuAction);
}

void UIGameSuccessBWindow::ReturnToMenu(const Action& then) {
    for (const Ref<UIWindowBase>& window : UICenterMasterManager::I().ShownWindows())
        if (auto* level = dynamic_cast<ILevelWindow*>(window.Get()))
            level->returnAddAction = then;
    CloseWith(result.callback.MenuAction);
}

void UIGameSuccessBWindow::OnMuseumButtonClick() {
    AdjustHelper::SendMuseumBtnDepthReport("account");
    if (PlayerStore::I().props.unlockMuseum)
        CloseWith(result.callback.MuseumAction);
    else
        GameUtility::ShowTip(GameUtility::GetFormattedText("UnlockMuseumTip", ABTest_019::GetUnlockMuseumConditoin()));
}

void UIGameSuccessBWindow::OnTaskButtonClick() {
    m_TaskTutorial->SetActive(false);
    Invoke(result.callback.TaskAciton);
}

void UIGameSuccessBWindow::TakeoutADBtnOnClick() {
    AdRemovalOffer::OpenWindow(AdRemovalOffer::InResult, WhileAlive(this, [this] { ChechABTest(); }));
}

VideoOffer UIGameSuccessBWindow::UnlockVideo() const {
    return {.video = AdDefine::AD_UnlockDecodeLevel, .adId = "early_Decode", .contexts = {NextLevel().AssetName()}};
}

void UIGameSuccessBWindow::UnlockNextLevelBtnOnClick() {
    const auto goOn = [this] {
        if (IsShown())
            OnNextButtonClick();
    };
    if (!AdManager::I().IsShowingAd())
        UnlockVideo().Ask({.show = WhileAlive(this, goOn)});
}

void UIGameSuccessBWindow::UnlockByPropBtnOnClick() {
    // A video that is on its way pays for the same level.
    if (AdManager::I().IsShowingAd())
        return;
    if (PropsHelper::SpendMagnifier())
        UnlockAndGoOn();
    else
        OpenShop(result.gameType);
}

void UIGameSuccessBWindow::UnlockAndGoOn() {
    NextLevel().UnlockNextLevel();
    OnNextButtonClick();
}

void UIGameSuccessBWindow::OpenShop(int gameType) {
    GameCenterController::I().ShowShopWindow({ShopContextData{.GameType = gameType, .area_id = result.area_id}});
}

// Spares: nothing in the game calls these.
void UIGameSuccessBWindow::ShowNativeAD() {
    const float bottom = Screen::I().pixelSize.y / 2 - m_ContainerRect->Size().y / 2 - m_ContainerRect->Position().y;
    showNativeAD = GameCenterController::I().ShowTypeNativeAd(NativeADType::SucessWindow, std::ceil(bottom));
}

void UIGameSuccessBWindow::AdaptSelfAD() {
    if (const float adHeight = MessageManager::GetSelfADHeight(); adHeight > 0)
        m_ContainerRect->SetY(m_ContainerRect->Position().y + adHeight +
                              (m_ContainerRect->Size().y - Screen::I().CanvasSize().y) / 2);
}

template WindowClass ClassOf<UIGameSuccessBWindow>();

} // namespace vistrel
