#include "modes/stories/DetectiveManager.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/KeyValueUtils.h"
#include "core/content/Assets.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveTutorial.h"
#include "modes/stories/PlHelper.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::stories {
namespace {

using Facade = BigMapMiddlewareUtil;

constexpr double ClickInterval = 0.3;
constexpr const char* glassResource = "放大镜";
constexpr std::string_view stepEvents[] = {"guide_select", "guide_solution", "guide_slide", "guide_question", ""};

std::string TutorialKey(int step) {
    return Concat("DetectiveTutorial_Step", step + 1);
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
    if (DetectiveGameWindow* open = GameWindow())
        open->Hide();
    HideTutorialWindow();
    window = LoadPrefab("DetectiveGameWindow");
    originMultiTouch = std::exchange(Input::I().multiTouch, true);
    Facade::EnterGame(SubGameType::Detective);
    window->Add<DetectiveGameWindow>().Show(story);
}

void DetectiveManager::ExitGame() {
    Input::I().multiTouch = originMultiTouch;
    Facade::HideBanner();
    window->Destroy();
    window = {};
    Facade::ExitGame(SubGameType::Detective);
    onExit.Emit();
}

std::shared_ptr<ABAsset> DetectiveManager::GetAbAsset(const std::string& assetName) {
    const std::string name = Concat("detective_", assetName, ".vexel3d");
    std::shared_ptr<ABAsset>& asset = assets[name];
    if (!asset)
        asset = std::make_shared<ABAsset>(
            name, AssetLocations{ResourcesUtils::GetLevelStreamingPathByName(name, "Detective"),
                                 files::IsPlainName(name) ? StoryProgress::FilesDir() + "/leveldata/" + name : "",
                                 ResourcesUtils::GetLevelWebUrlByName(name)});
    return asset;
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
    if (change < 0)
        PlReportHelper::ResUseReport(glassResource, eventKey, -change);
    else
        PlReportHelper::ResGetReport(glassResource, eventKey, change);
    Facade::ChangePropNum(Facade::GetGlassPropID, change);
}

void DetectiveManager::ShowVideo(Owner owner, Action action, std::string_view adID) {
    const auto onResult = [action = std::move(action)](AdResult result) {
        if (result != AdResult::FAIL)
            action();
    };
    Facade::ShowAd(AdType::VIDEO, std::move(owner), onResult, adID);
}

void DetectiveManager::ShowInterstitial(Owner owner, Action action, std::string_view adID) {
    Facade::ShowAd(
        AdType::INTERSTITIAL, std::move(owner), [action = std::move(action)](AdResult) { action(); }, adID);
}

void DetectiveManager::ShowShop() {
    // Opening and closing the shop are each followed by a report that puts the menu's music on.
    const Action keepMusic = [] {
        tween::Delay(I().GameWindow(), 0, [] { AudioManager::I().PlayMusic(AudioName::BGM_Detective); });
    };
    Facade::ShopBtnOnClick(PlAreaID::Del2, I().GameWindow(), keepMusic);
    keepMusic();
}

void DetectiveManager::ShowSkipWindow(const Story& story, std::function<void(int)> onPaid, Action onClose) {
    const int area = static_cast<int>(PlAreaID::Del2);
    UICenterMasterManager::I().ShowWindow(WindowID_SkipLevel,
                                          SkipLevelContextData{.ADEvent = {.stage_type = area,
                                                                           .stage = story.index + 1,
                                                                           .stage_sub = story.chapterID,
                                                                           .type = 1,
                                                                           .type_sub = 2,
                                                                           .channel = 4,
                                                                           .reward_num_sub = ""},
                                                               .completeCallback = std::move(onPaid),
                                                               .closeCallback = std::move(onClose),
                                                               .area_id = area});
}

bool DetectiveManager::HasTutorial(DelTutorialStep step) {
    return KeyValueUtils::GetInt(TutorialKey(static_cast<int>(step))) != 1;
}

void DetectiveManager::EndTutorial(DelTutorialStep step) {
    if (const std::string_view event = stepEvents[static_cast<int>(step)]; !event.empty())
        PlHelper::TulReport(event);
    KeyValueUtils::SetInt(TutorialKey(static_cast<int>(step)), 1);
}

void DetectiveManager::ClearTul() {
    for (int step = 0; step < std::ssize(stepEvents); ++step)
        KeyValueUtils::SetInt(TutorialKey(step), 0);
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

} // namespace vistrel::stories
