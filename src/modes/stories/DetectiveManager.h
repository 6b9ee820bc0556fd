#pragma once

#include "engine/base/Signal.h"
#include "engine/base/Single.h"
#include "engine/scene/Node.h"
#include "modes/stories/StoryProgress.h"

namespace vistrel {
class ABAsset;
class ImageAsset;
} // namespace vistrel

namespace vistrel::stories {

class DetectiveGameWindow;
class DetectiveTutorial;

enum class DelTutorialStep { Step1, Step2, Step3, Step4, Step5 };

enum class Interstitial { NextStory = 1, ReturnMenu, Replay, WithinStory };

// The hub of the detective stories: their progress, the way into a story and out of it, and their door to the rest of
// the game.
class DetectiveManager : public Single<DetectiveManager>, public Object {
public:
    static constexpr const char* ModeName = "Detective";

    StoryProgress progress{StoryProgress::LoadConfig()};
    // A story has been left, and the list is out of date.
    Signal<> onExit;

    void EnterLevel(const Story& story);
    // For the play window, which has saved by then.
    void ExitGame();
    // Null outside a story.
    DetectiveGameWindow* GameWindow() const;

    // Outside a story it does nothing.
    void BackToMain() const;

    // The file names of a story's bundle and preview.
    static std::string GetLevelAssetCompletelyName(std::string_view assetName);
    // Never null.
    std::shared_ptr<ABAsset> GetAbAsset(const std::string& assetName);

    // All buttons of the stories share one gate, which lets a click through every 0.3 seconds.
    bool CanClick();
    static void OnGatedClick(Node& button, Owner owner, Action action);

    static void ChangeGlassNum(int change, std::string_view eventKey);
    // The action runs only after a video that was watched, and after any interstitial, shown or not.
    static void ShowVideo(Owner owner, Action action, std::string_view adID, int magnifiers = 0);
    static void ShowInterstitial(Owner owner, Action action, Interstitial type);
    static void ShowShop();

    // Both do nothing while that kind is switched off, and what has been missed does not begin later.
    static void PlayBgm();
    static void PlaySound(std::string_view name, bool loop = false);
    static void StopBgm();
    static void ShowSkipWindow(const Story& story, Action pass, std::function<void(int paidBy)> show, Action onClose);

    static bool HasTutorial(DelTutorialStep step);
    static void EndTutorial(DelTutorialStep step);
    static void ResetTutorial(DelTutorialStep step);
    static void ClearTul();
    // A new overlay, in place of any other.
    DetectiveTutorial& ShowTutorialWindow();
    void HideTutorialWindow();

    // Spares: nothing in the game calls these.
    bool HasNextLevel() { return progress.FirstUnpassed() != nullptr; }
    void RealEnterOtherGame() const { BackToMain(); }
    static std::string GetLevelShowingCompletelyName(std::string_view assetName);
    std::shared_ptr<ImageAsset> GetImageAsset(const std::string& fileName);
    // Enters the first story that is not passed. The action is called, with false, only when there is none.
    void EnterNextMap(const std::function<void(bool)>& onComplete);
    // Outside a story these do nothing.
    void SkipCurLevel(bool byAd) const;
    void StartNewGame() const;

private:
    Ref<Node> window;
    Ref<Node> tutorial;
    std::map<std::string, std::shared_ptr<ABAsset>> assets;
    std::optional<double> lastClickTime;
    bool originMultiTouch = true;

    // For the spares.
    std::map<std::string, std::shared_ptr<ImageAsset>> images;
};

} // namespace vistrel::stories
