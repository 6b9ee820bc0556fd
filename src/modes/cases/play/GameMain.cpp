#include "modes/cases/play/GameMain.h"

#include "core/reports/AdjustHelper.h"
#include "core/time/TimeUtility.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "modes/cases/dialogs/Dialogs.h"
#include "modes/cases/module/AudioManager.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/module/Widgets.h"
#include "modes/cases/play/DetectiveGame.h"
#include "modes/level/views/OpenAnimation.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel::cases {
namespace {

constexpr const char* pageName = "del_game_main";
constexpr int pageType = 1;

Node& ShowPoint() {
    return UICenterMasterManager::I().UINormalWindowRoot();
}

} // namespace

void GameMain::OpenGame(int listIndex) {
    GameMain& screen = *Templates::I().Instantiate("UIPrefab/Del/game_main", ShowPoint()).Get<GameMain>();
    Bridge::ChangeGameState(Bridge::GameState::LoadGame);
    AdjustHelper::SendPageOpenEvent(pageName, pageType);
    screen.LoadListIndexGame(listIndex);
}

GameMain* GameMain::Find() {
    const Node* node = ShowPoint().Find("game_main");
    return node ? node->Get<GameMain>() : nullptr;
}

void GameMain::Wake() {
    openAnimation = Field<OpenAnimation>("openAnimation");
    detectiveGame = Field<DetectiveGame>("playViewObj");
    gameRoot = Field("gameRoot");
    aboveBanner = Field("aboveBanner");
    gameMask = Field("gameMask");
    column = Field("column");
    topLayerObj = Field("topLayerObj");
    loveObj = Field("loveObj");
    timeObj = Field<CanvasGroup>("timeObj");
    storeObj = Field("storeObj");
    handObj = Field("handObj");
    searchAnimObj = Field("searchAnimObj");
    doneObj = Field("doneObj");
    rightObj = Field("rightObj");
    overObj = Field("overObj");
    circleImg = Field<Image>("circleImg");
    titleText = Field<Label>("titleText");
    questionPanel = Field("questionPanel");
    numberText = Field<Label>("numberText");
    contentText = Field<Label>("contentText");
    timeText = timeObj->GetNode().Child<Label>("Text");
    hitsText = Field("hintButton")->Child<Label>("Count/Text");
    btmHitsText = Field("scannerButton")->Child<Label>("Count/Text");

    detectiveGame->onTap.Add(this, [this](Vec2 point) { OnClickTarget(point); });
    Field<Button>("pauseBtn")->onClick.Add(this, [this] { ShowExitDialog(); });
    Field<Button>("hintButton")->onClick.Add(this, [this] { ShowTipDialog(); });
    Field<Button>("scannerButton")->onClick.Add(this, [this] { OnClickBottomLight(); });
    storeObj->Get<Button>()->onClick.Add(this, [this] { ShowStoryDialog({}); });
    GlobalManager& hub = GlobalManager::I();
    hub.AddTipsCallback(this);
    hub.AddScannerCallback(this);
    hub.AddReturnLogic(this);
    OnTipsChange();
    OnScannerChange();
}

void GameMain::Update() {
    // The host has to be asked for the banner's height, so not in every frame.
    const std::pair now{gameMask->Parent()->Size(), PurchaseManager::HasTakeOutAd()};
    if (std::exchange(fitted, now) != now)
        InitPlaySize();
    RefreshHearts();
}

void GameMain::BeginRun() {
    run = std::make_unique<Object>();
    isAsking = canClickTarget = isSolved = false;
    topLayerObj->DestroyChildren();
    HideEffects();
    AudioManager::StopSound();
}

void GameMain::Run(Routine step) {
    Routines::I().Start(*run, std::move(step));
}

// From loading to the first doubt

void GameMain::LoadListIndexGame(int index) {
    if (index >= BuildConfig::GetResListCount())
        return BackGame();
    BeginRun();
    listIndex = index;
    resIndex = BuildConfig::GetResList().at(listIndex);
    Bridge::I().SetCurrentLevelID(listIndex, resIndex);
    Bridge::ChangeGameState(Bridge::GameState::InGame);

    CaseFiles files;
    try {
        files = CaseFiles::Read(resIndex);
    } catch (const std::runtime_error& error) {
        return Refuse(error.what());
    }
    storeObj->SetActive(false); // the case that is still in view has another story
    gameBean = files.bean;
    gameConfig = files.config;
    picture = nullptr;
    const auto show = [this](SpritePtr loaded) {
        picture = std::move(loaded);
        Run(StartAnimation());
    };
    LoadUtil::I().LoadRes(*run, PathConstant::GetPicturePath(resIndex), show,
                          [this](const std::exception& error) { Refuse(error.what()); });
}

void GameMain::Refuse(std::string_view reason) {
    Log::Error("case ", resIndex, " cannot be played: ", reason);
    BackGame();
    GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
}

Routine GameMain::StartAnimation() {
    openAnimation->Close();
    openAnimation->ShowTitle(gameBean.title);
    co_await Seconds{1.1}; // it is shut, and has swayed once
    ResetGameState();
    co_await Seconds{1};
    co_await openAnimation->Open();
    StartGame();
}

void GameMain::ResetGameState() {
    curDoubts = 0;
    isSearchTip = false;
    gameRoot->Get<CanvasGroup>()->alpha = 1;
    detectiveGame->InitResView(gameConfig, picture);
    storeObj->SetActive(false);
    titleText->SetText(gameBean.title);
    questionPanel->SetActive(false); // until the story has been read
}

void GameMain::StartGame() {
    Bridge::ReportStart();
    Bridge::I().ShowBanner();
    ShowStoryDialog(InRun([this] {
        storeObj->SetActive(true);
        Run(ShowDoubtsInfo());
    }));
}

void GameMain::ShowStoryDialog(Action then) {
    StoryDialog::Open(*topLayerObj, *storeObj, resIndex, gameBean, picture, std::move(then));
}

Routine GameMain::ShowDoubtsInfo() {
    isAsking = true;
    questionPanel->SetActive(true);
    numberText->SetText(Concat(curDoubts + 1));
    typing.Stop();
    typing = Routines::I().Start(*run, ShowDoubtsContentAnimation(gameBean.doubts[curDoubts]));
    if (curDoubts == 0) {
        co_await typing;
        if (PrefsData::IsShowClickGuide())
            ShowHand(detectiveGame->GetTargetPos(0));
    }
    canClickTarget = true;
}

// A tap and its verdict

void GameMain::OnClickTarget(Vec2 point) {
    if (!canClickTarget)
        return;
    const bool isGuided = PrefsData::IsShowClickGuide();
    if ((isGuided || isSearchTip) && !detectiveGame->IsClickTarget(point, curDoubts))
        return;
    if (isGuided) {
        PrefsData::UpShowClickGuideState(false);
        HideEffects();
    }
    if (!isSearchTip && PrefsData::GetGlobalHeart() == 0)
        return ShowGetLoveDialog();
    canClickTarget = false;
    Run(ShowClickResult(point));
}

Routine GameMain::ShowClickResult(Vec2 point) {
    // Judged where it was made: the picture may be laid out anew during the animation.
    const bool isRight = detectiveGame->IsClickTarget(point, curDoubts);
    sweep.Stop();
    if (!isSearchTip)
        co_await DrawCircle(point);
    HideEffects();
    co_await ShowFindAnimation();

    const bool isAided = isSearchTip || PrefsData::IsTipLevel(resIndex, curDoubts);
    Bridge::I().SendChoiceState(isRight, curDoubts + 1, isAided);
    if (!isRight) {
        OnWrongAnswer();
        co_return;
    }
    isAsking = false;
    if (curDoubts == gameBean.count() - 1) {
        UpCurLevelData();
        isSolved = true;
        Bridge::I().ReportEnd(Bridge::Finish::Passed);
    }
    TurlyDialog::Open(*topLayerObj, gameBean.turly[curDoubts], InRun([this] { Run(AfterTruth()); }));
}

void GameMain::OnWrongAnswer() {
    canClickTarget = true;
    Hearts::Spend(TimeUtility::TickCountms());
    const auto offerHearts = [this] {
        if (PrefsData::GetGlobalHeart() == 0)
            ShowGetLoveDialog();
    };
    const bool tipCosts = !PrefsData::IsTipLevel(resIndex, curDoubts) && !Bridge::IsInfiniteGlass();
    FailDialog::Open(*topLayerObj, PrefsData::GetGlobalHeart(), tipCosts, InRun(offerHearts),
                     InRun([this] { ShowTipDialog(); }));
}

Routine GameMain::AfterTruth() {
    co_await ShowRightAnimation();
    isSearchTip = false;
    if (curDoubts < gameBean.count() - 1) {
        ++curDoubts;
        co_await ShowDoubtsInfo();
    } else {
        co_await ShowOverTextAnimation();
        ShowOverDialog();
    }
}

// The end of a case

void GameMain::UpCurLevelData() const {
    if (PrefsData::GetCurLevel() == listIndex)
        PrefsData::UpCurLevel(listIndex + 1);
    PrefsData::UpLevelPass(listIndex, true);
    GlobalManager::I().OnLevelComplete(PrefsData::GetCurLevel());
}

void GameMain::ShowOverDialog() {
    AudioManager::StopSound();
    const auto leaveFor = [this](void (*show)()) {
        return InRun([this, show] {
            BackGame();
            show();
        });
    };
    OverDialog::Open(*topLayerObj, listIndex, leaveFor(Bridge::ReturnToMuseum),
                     InRun([this] { LoadListIndexGame(listIndex + 1); }), leaveFor(Bridge::ReturnToMenu));
}

void GameMain::ShowExitDialog() {
    const auto leave = [this] {
        if (!isSolved)
            Bridge::I().ReportEnd(Bridge::Finish::Left);
        BackGame();
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_Pause, PauseContextData{.restartCallback = WhileAlive(this, [this] { OnClickReset(); }),
                                         .backCallback = WhileAlive(this, leave)});
}

void GameMain::OnReturnLogic() {
    if (!HasDialog())
        ShowExitDialog();
}

void GameMain::OnClickReset() {
    if (!picture)
        return;
    if (!isSolved)
        Bridge::I().ReportEnd(Bridge::Finish::Restarted);
    BeginRun();
    Run(StartAnimation());
}

void GameMain::BackGame() {
    if (GetNode().IsDoomed())
        return;
    BeginRun();
    GetNode().Destroy();
    AdjustHelper::SendPageClosedEvent(pageName, pageType);
    Bridge::ChangeGameState(Bridge::GameState::Exit);
    Bridge::HideBanner();
}

// Hearts and aids

void GameMain::RefreshHearts() {
    constexpr float fadeSeconds = 0.3f;
    const int64_t millisLeft = Hearts::CheckHeartTimeDown(TimeUtility::TickCountms());
    const int count = PrefsData::GetGlobalHeart();
    const bool isRefilling = count < BuildConfig::LOVE_COUNT;
    ShowHearts(*loveObj, count);
    if (isRefilling)
        timeText->SetText(Hearts::Countdown(millisLeft));
    timeObj->alpha = Clamp01(timeObj->alpha + (isRefilling ? 1 : -1) * Time::Delta() / fadeSeconds);
    timeObj->SetNodeActive(timeObj->alpha > 0);
}

void GameMain::OnTipsChange() {
    hitsText->SetText(Concat(PropsHelper::GetProp_Glass()));
    hitsText->GetNode().Parent()->SetActive(!Bridge::IsInfiniteGlass());
}

void GameMain::OnScannerChange() {
    btmHitsText->SetText(Concat(PropsHelper::GetProp_Scanner()));
}

void GameMain::ShowGetLoveDialog() {
    GetLoveDialog::Open(*topLayerObj);
}

void GameMain::ShowTipDialog() {
    if (!isAsking)
        return;
    const bool isFree = PrefsData::IsTipLevel(resIndex, curDoubts) || Bridge::IsInfiniteGlass();
    if (!isFree && !Bridge::UseProp(PropID::Glass, -1))
        return Bridge::ShowShopWindow();
    PrefsData::UpTipLevelState(resIndex, curDoubts, true);
    TipDialog::Open(*topLayerObj, gameBean.tips[curDoubts], resIndex, curDoubts);
}

void GameMain::OnClickBottomLight() {
    if (!canClickTarget || isSearchTip || PrefsData::IsShowClickGuide())
        return;
    if (!Bridge::UseProp(PropID::Scanner, -1))
        return Bridge::ShowShopWindow();
    isSearchTip = true;
    sweep = Routines::I().Start(*run, ShowSearchTarget());
}

} // namespace vistrel::cases
