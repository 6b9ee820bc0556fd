#include "modes/stories/DetectiveManager.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/KeyValueUtils.h"
#include "core/content/Assets.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveTutorial.h"
#include "modes/stories/PlHelper.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::stories {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr double ClickInterval = 0.3;
constexpr std::string_view stepEvents[] = {"guide_select", "guide_solution", "guide_slide", "guide_question", ""};
constexpr std::string_view interstitialIDs[] = {"next_progre", "return_main", "replay", "within_progre"};

std::string TutorialKey(DelTutorialStep step) {
    return Concat("DetectiveTutorial_Step", static_cast<int>(step) + 1);
}

template <class Asset>
std::shared_ptr<Asset> FindOrAdd(std::map<std::string, std::shared_ptr<Asset>>& registry, const std::string& name,
                                 const std::string& shipped, const std::string& web) {
    std::shared_ptr<Asset>& asset = registry[name];
    if (!asset) {
        const std::string saved = files::IsPlainName(name) ? StoryProgress::FilesDir() + "/leveldata/" + name : "";
        asset = std::make_shared<Asset>(name, AssetLocations{shipped, saved, web});
        asset->reportsDownloads = false;
    }
    return asset;
}

// Beside the menu, so that popups open in front of it.
Node& LoadPrefab(std::string_view name) {
    const auto* menu = UICenterMasterManager::I().GetGameWindowScript<UIWindowBase>(WindowID_Menu);
    if (!menu)
        throw std::runtime_error("a story needs the menu");
    return Templates::I().Instantiate(Concat("UIPrefab/stories/", name), *menu->GetNode().Parent());
}

} // namespace

DetectiveGameWindow* DetectiveManager::GameWindow() const {
    return window ? window->Get<DetectiveGameWindow>() : nullptr;
}

void DetectiveManager::EnterLevel(const Story& story) {
    BackToMain();
    HideTutorialWindow();
    window = LoadPrefab("DetectiveGameWindow");
    originMultiTouch = std::exchange(Input::I().multiTouch, true);
    Facade::EnterGame(SubGameType::Detective);
    window->Add<DetectiveGameWindow>().Show(story);
    Log::Info("进入关卡：当前 chapterId:", story.chapterID, " levelId:", story.levelID);
}

void DetectiveManager::ExitGame() {
    Input::I().multiTouch = originMultiTouch;
    Facade::HideBanner();
    window->Destroy();
    window = {};
    Facade::ExitGame(SubGameType::Detective);
    onExit.Emit();
}

void DetectiveManager::BackToMain() const {
    if (DetectiveGameWindow* open = GameWindow())
        open->Hide();
}

std::string DetectiveManager::GetLevelAssetCompletelyName(std::string_view assetName) {
    return Concat("detective_", assetName, ".vexel3d");
}

std::shared_ptr<ABAsset> DetectiveManager::GetAbAsset(const std::string& assetName) {
    const std::string name = GetLevelAssetCompletelyName(assetName);
    return FindOrAdd(assets, name, ResourcesUtils::GetLevelStreamingPathByName(name, ModeName),
                     ResourcesUtils::GetLevelWebUrlByName(name));
}

bool DetectiveManager::CanClick() {
    if (lastClickTime && Time::Now() - *lastClickTime <= ClickInterval)
        return false;
    lastClickTime = Time::Now();
    return true;
}

void DetectiveManager::OnGatedClick(Node& button, Owner owner, Action action) {
    button.Get<Button>()->onClick.Add(std::move(owner), [action = std::move(action)] {
        if (I().CanClick())
            action();
    });
}

void DetectiveManager::ChangeGlassNum(int change, std::string_view eventKey) {
    const std::string_view glassResource = PropsHelper::ReportedName(PropID::Glass);
    if (change < 0)
        PlReportHelper::ResUseReport(glassResource, eventKey, -change);
    else
        PlReportHelper::ResGetReport(glassResource, eventKey, change);
    Facade::ChangePropNum(Facade::GetGlassPropID, change);
}

void DetectiveManager::ShowVideo(Owner owner, Action action, std::string_view adID, int magnifiers) {
    const auto onResult = [action = std::move(action)](AdResult result) {
        if (result != AdResult::FAIL)
            action();
    };
    Facade::ShowAd(AdType::VIDEO, std::move(owner), onResult, adID, magnifiers);
}

void DetectiveManager::ShowInterstitial(Owner owner, Action action, Interstitial type) {
    const std::string_view adID = interstitialIDs[static_cast<int>(type) - 1];
    Facade::ShowAd(AdType::INTERSTITIAL, std::move(owner), [action = std::move(action)](AdResult) { action(); }, adID);
}

void DetectiveManager::ShowShop() {
    // Opening and closing the shop are each followed by a report that puts the menu's music on.
    const Action keepMusic = [] { tween::Delay(I().GameWindow(), 0, PlayBgm); };
    Facade::ShopBtnOnClick(PlAreaID::Del2, I().GameWindow(), keepMusic);
    keepMusic();
}

void DetectiveManager::PlayBgm() {
    AudioManager::I().PlayMusic(AudioName::BGM_Detective);
    if (AudioManager::I().GetMusicMuteState())
        StopBgm();
}

void DetectiveManager::PlaySound(std::string_view name, bool loop) {
    if (!AudioManager::I().GetSoundMuteState())
        AudioManager::I().PlaySound(name, loop);
}

void DetectiveManager::StopBgm() {
    AudioManager::I().StopMusic();
}

void DetectiveManager::ShowSkipWindow(const Story& story, Action pass, std::function<void(int)> show, Action onClose) {
    const int area = static_cast<int>(PlAreaID::Del2);
    UICenterMasterManager::I().ShowWindow(WindowID_SkipLevel,
                                          SkipLevelContextData{.ADEvent = {.stage_type = area,
                                                                           .stage = story.index + 1,
                                                                           .stage_sub = story.chapterID,
                                                                           .type = 1,
                                                                           .type_sub = 2,
                                                                           .channel = 4,
                                                                           .reward_num_sub = ""},
                                                               .passCallback = std::move(pass),
                                                               .completeCallback = std::move(show),
                                                               .closeCallback = std::move(onClose),
                                                               .area_id = area});
}

bool DetectiveManager::HasTutorial(DelTutorialStep step) {
    return KeyValueUtils::GetInt(TutorialKey(step)) != 1;
}

void DetectiveManager::EndTutorial(DelTutorialStep step) {
    if (const std::string_view event = stepEvents[static_cast<int>(step)]; !event.empty())
        PlHelper::TulReport(event);
    KeyValueUtils::SetInt(TutorialKey(step), 1);
}

void DetectiveManager::ResetTutorial(DelTutorialStep step) {
    KeyValueUtils::SetInt(TutorialKey(step), 0);
}

void DetectiveManager::ClearTul() {
    for (int step = 0; step < std::ssize(stepEvents); ++step)
        ResetTutorial(static_cast<DelTutorialStep>(step));
}

DetectiveTutorial& DetectiveManager::ShowTutorialWindow() {
    HideTutorialWindow();
    tutorial = LoadPrefab("DetectiveTutorial");
    return tutorial->Add<DetectiveTutorial>();
}

void DetectiveManager::HideTutorialWindow() {
    if (Node* overlay = std::exchange(tutorial, {}).Get())
        overlay->Get<DetectiveTutorial>()->Hide();
}

// Spares: nothing in the game calls these.
void DetectiveManager::EnterNextMap(const std::function<void(bool)>& onComplete) {
    if (const Story* next = progress.FirstUnpassed())
        EnterLevel(*next);
    else
        Invoke(onComplete, false);
}

void DetectiveManager::SkipCurLevel(bool byAd) const {
    if (DetectiveGameWindow* open = GameWindow())
        open->SkipCurLevel(byAd ? SkipLevelContextData::paidByVideo : SkipLevelContextData::paidByBooster);
}

void DetectiveManager::StartNewGame() const {
    if (DetectiveGameWindow* open = GameWindow())
        open->RestartGame();
}

std::string DetectiveManager::GetLevelShowingCompletelyName(std::string_view assetName) {
    return Concat("detectiveshowing_", assetName, ".png");
}

std::shared_ptr<ImageAsset> DetectiveManager::GetImageAsset(const std::string& fileName) {
    return FindOrAdd(images, fileName, ResourcesUtils::GetImageStreamingPathByName(fileName, ModeName),
                     ResourcesUtils::GetImageWebUrlByName(fileName));
}

} // namespace vistrel::stories
