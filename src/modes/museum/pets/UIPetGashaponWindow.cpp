#include "modes/museum/pets/UIPetGashaponWindow.h"

#include "core/audio/AudioManager.h"
#include "core/base/ABTests.h"
#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/content/SpriteManager.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectClip.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/museum/pets/UIPetWindow.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/ads/AdDefine.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr const char* adId = "pet_draw";
constexpr const char* flag_firstOpen = "flag_firstOpenGashapon";
constexpr const char* FreeGetIntervalSaveKey = "FreeGetInterval";
constexpr int freeGetIntervalSeconds = 5 * 60;
constexpr int foodsForAVideo = 10;
constexpr float factorForEachCopy = 0.3f;
constexpr float fadeSeconds = 0.3f;
constexpr float machineSeconds = 4;
constexpr float startPosY = 260;
constexpr float endPosY = 40;

void BeginWaitForFreeDraw() {
    PersistentDate::SaveDatetime(FreeGetIntervalSaveKey, TimeUtility::Now().AddSeconds(freeGetIntervalSeconds));
}

int SecondsUntilFreeDraw() {
    const int64_t seconds = PersistentDate::LoadTimestamp(FreeGetIntervalSaveKey) - TimeUtility::TickCount();
    // The clock has been set back.
    if (seconds > freeGetIntervalSeconds)
        BeginWaitForFreeDraw();
    return static_cast<int>(std::clamp<int64_t>(seconds, 0, freeGetIntervalSeconds));
}

} // namespace

// Draws

int UIPetGashaponWindow::LotteryPet() {
    const MuseumPetPoolDataConfig* pool = MuseumStore::I().GetCurrentMuseumPetPoolDataConfig();
    if (!pool)
        return -1;
    std::vector<float> factors;
    for (const int id : pool->PetIds)
        factors.push_back(std::pow(factorForEachCopy, PlayerStore::I().GetCurrentPetCountByID(id)));
    return MuseumCommon::GetRandomByWeight(pool->PetIds, pool->weights, factors);
}

std::vector<int> UIPetGashaponWindow::GetPetFoodList(int times) {
    std::vector<int> foods;
    while (std::ssize(foods) < times) {
        const int id = Pet2Helper::GetCurrentGashaponID();
        const Pet2_GashaponConfig* pool = MuseumStore::I().GetPet2_GashaponConfigByID(id);
        const int food = pool ? MuseumCommon::GetRandomByWeight(pool->foodId, pool->foodWeight) : -1;
        if (food < 0) {
            Log::Error("The food pool ", id, " has nothing to give");
            break;
        }
        foods.push_back(food);
        Pet2Helper::AddGashaponCount(id);
        Pet2Helper::ChangeGashaponPools(*pool);
    }
    return foods;
}

void UIPetGashaponWindow::AddFoodProp(const std::vector<int>& foodList) {
    for (const int food : foodList)
        PropsHelper::ChangeProp_Pet2Food(food, 1);
    PropChangeEvent::Trigger(PropChangeEvent::ChangePetFood);
}

void UIPetGashaponWindow::OnMessageReceived(UIPetGashaponWindow* window) {
    if (ABTest_022::ContainNewPet())
        return DrawFood(window, foodsForAVideo);
    DrawPet(window, window && window->targetPetID > 0 ? window->targetPetID : LotteryPet(), false);
}

void UIPetGashaponWindow::DrawPet(UIPetGashaponWindow* window, int petID, bool isFree) {
    if (petID < 1)
        return;
    PlayerStore::I().AcquirePet(petID);
    MuseumCommon::AddAcquirePetCount();
    TaskHelper::UpdateTaskProcess(TaskTarget::Pets);
    AdjustHelper::SendMuseumDepthReport("PetDraw", {}, Concat(petID));
    PlReportHelper::MuseumReport("unlockPet", Concat(petID), isFree ? "noobguide" : "ad");
    AdjustHelper::SendGalleryControlEvent({.control = 2, .control_sub = petID, .control_type = 11});
    if (window && !window->IsClosing())
        window->StartRoutine(window->ShowPet(petID));
    else
        UIPetWindow::RefreshIfOpen();
}

void UIPetGashaponWindow::DrawFood(UIPetGashaponWindow* window, int times) {
    std::vector<int> foodList = GetPetFoodList(times);
    AddFoodProp(foodList);
    if (MuseumTaskHelper::CompleteNewTask(MuseumTaskConfig::gashapon))
        MuseumTaskHelper::CheckMuseumTask();
    if (window && !window->IsClosing())
        window->StartRoutine(window->ShowFood(std::move(foodList)));
}

// The window

void UIPetGashaponWindow::OpenByButton() {
    AdjustHelper::SendMuseumBtnDepthReport("gashapon");
    UICenterMasterManager::I().ShowWindow(WindowID_PetGashaponWindow);
}

void UIPetGashaponWindow::InitWindowOnAwake() {
    m_DBComponent = Field<Skeleton>("m_DBComponent");
    m_BallImage = Field<Image>("m_BallImage");
    chuteClip = Field<RectClip>("Chute");
    m_BtnList = Field("m_BtnList");
    m_Mask = Field("m_Mask");
    m_CloseBtn = OnClick("m_CloseBtn", [this] { CloseWindow(); });
    openButton = OnClick("openButton", [this] { OnOpenButtonClick(); });
    m_FreeGetBtn = OnGatedClick("m_FreeGetBtn", [this] { FreeGetBtnOnClick(); });
    m_AdGetBtn = OnGatedClick("m_AdGetBtn", [this] { AdGetBtnOnClick(); });
    m_FreeGetText = m_FreeGetBtn->GetNode().Child<Label>("Text");
}

void UIPetGashaponWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    CheckFirstVisit();
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    fade = tween::Fade(group, 1, fadeSeconds);
    Video().ReportEvent("buttonShow");
    AdjustHelper::SendADEventNew(adId, AdjustHelper::OfferedReady);
}

void UIPetGashaponWindow::HideWindow(Action onComplete) {
    Lock();
    StopRoutines();
    fade.Kill();
    fade = tween::Fade(GetNode().GetOrAdd<CanvasGroup>(), 0, fadeSeconds).EndsWith(this).OnComplete([=, this] {
        UIWindowBase::HideWindow(onComplete);
    });
}

void UIPetGashaponWindow::BeforeDestroyWindow() {
    SetBusy(false);
    UIPetWindow::RefreshIfOpen();
}

VideoOffer UIPetGashaponWindow::Video() const {
    return MuseumVideo(AdDefine::AD_PetGashapon, adId, {.reward_num = 9, .reward_num_sub = Concat(targetPetID)});
}

void UIPetGashaponWindow::Ask(const VideoOffer& video) {
    video.Ask({.pay = [window = Ref(this)] { OnMessageReceived(window.Get()); }});
}

void UIPetGashaponWindow::CheckFirstVisit() {
    first = !KeyValueUtils::HasKey(flag_firstOpen);
    KeyValueUtils::SetFlag(flag_firstOpen);
    RefreshText();
}

void UIPetGashaponWindow::RefreshText() {
    const bool givesFood = ABTest_022::ContainNewPet();
    m_BtnList->SetActive(givesFood);
    openButton->SetNodeActive(!givesFood);
    if (givesFood)
        return RefreshFreeBtn();
    const Node& button = openButton->GetNode();
    button.Get<Image>()->SetSprite(first ? "ui/button_orange" : "ui/button_green");
    button.Child("Row/Icon")->SetActive(!first);
    const std::string open = GameUtility::GetText("Common_Open");
    button.Child<Label>("Row/Text")->SetText(first ? Concat(GameUtility::GetText("Free"), " ", open) : open);
}

// Buttons

void UIPetGashaponWindow::OnOpenButtonClick() {
    if (m_Mask->IsActive())
        return;
    targetPetID = LotteryPet();
    if (targetPetID < 1)
        return;
    if (first)
        return DrawPet(this, targetPetID, true);
    WatchAD = true;
    Ask(Video());
}

void UIPetGashaponWindow::FreeGetBtnOnClick() {
    BeginWaitForFreeDraw();
    Pet2Helper::MinusGashaponFreeCount(1);
    RefreshFreeBtn();
    DrawFood(this, 1);
}

void UIPetGashaponWindow::AdGetBtnOnClick() {
    WatchAD = true;
    if (std::exchange(tutorial, nullptr))
        return DrawFood(this, foodsForAVideo);
    VideoOffer video = Video();
    video.tellsEvent = false; // which is about a pet
    Ask(video);
}

void UIPetGashaponWindow::RefreshFreeBtn() {
    countDown.Stop();
    countDown = StartRoutine(CountDownToFreeDraw());
}

Routine UIPetGashaponWindow::CountDownToFreeDraw() {
    const auto show = [this](bool isUsable, std::string text) {
        m_FreeGetBtn->interactable = isUsable;
        m_FreeGetBtn->GetNode().Get<Image>()->SetSprite(isUsable ? "ui/button_orange" : "ui/button_grey");
        m_FreeGetText->SetText(std::move(text));
    };
    while (const int lastSeconds = SecondsUntilFreeDraw()) {
        show(false, MuseumCommon::SetTimeTextNoHour(lastSeconds));
        co_await Seconds{0.25};
    }
    const int draws = Pet2Helper::GetGashaponFreeCount();
    show(draws > 0, Format("{0}({1})", GameUtility::GetText("Free"), draws));
}

// The show

Routine UIPetGashaponWindow::ShowPet(int petID) {
    targetPetID = 0;
    const MuseumPetDataConfig* pet = MuseumStore::I().GetPetDataConfigByPetID(petID);
    co_await RunMachine(pet ? pet->quality : 1);
    UICenterMasterManager::I().ShowWindow(WindowID_AcquirePetWindow,
                                          PetContextData{.petIndex = petID, .onCloseWindow = EndOfDraw()});
    MuseumTutorials::I().StartOnce(MuseumTutorials::FirstPet);
    CheckFirstVisit();
}

Routine UIPetGashaponWindow::ShowFood(std::vector<int> foodList) {
    co_await RunMachine(1);
    UICenterMasterManager::I().ShowWindow(
        WindowID_Pet2AcquireFoodWindow, Pet2AcquireFoodContextData{.foodList = foodList, .onCloseWindow = EndOfDraw()});
    Invoke(std::exchange(animOverAction, {}));
}

Routine UIPetGashaponWindow::RunMachine(int quality) {
    SetBusy(true);
    m_DBComponent->Play("niudanji", 1);
    AudioManager::I().PlaySound("museum_capsule");
    co_await Seconds{machineSeconds};

    Node& ball = m_BallImage->GetNode();
    m_BallImage->sprite = SpriteManager::I().GetAcquirePetBall(quality);
    m_BallImage->SetAlpha(1);
    chuteClip->SetEnabled(true);
    ball.SetPosition({0, startPosY});
    ball.SetScale(1);
    ball.SetActive(true);
    co_await tween::Sequence(this)
        .Append(tween::MoveY(ball, endPosY, 0.3f))
        .Wait(0.5f)
        .Append(tween::ShakeRotation(ball, 0.5f, {.strength = 5, .vibrato = 20, .fadeOut = false}))
        .Join(tween::Shake(ball, 0.5f, {.strength = 5, .vibrato = 20}))
        .Call([this] { chuteClip->SetEnabled(false); })
        .Append(tween::Fade(*m_BallImage, 0, 0.3f))
        .Join(tween::Scale(ball, 2, 0.3f));
    ball.SetActive(false);
    m_DBComponent->Play("idle", {.blendSeconds = 0.2f});
}

void UIPetGashaponWindow::SetBusy(bool isBusy) {
    m_Mask->SetActive(isBusy);
    if (isBusy)
        GameCenterController::I().CanPopWindow.Hold(this);
    else
        GameCenterController::I().CanPopWindow.Release(this);
}

Action UIPetGashaponWindow::EndOfDraw() {
    return WhileAlive(this, [this] { SetBusy(false); });
}

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIPetGashaponWindow>();
