#include "app/devtools/WayHome.h"

#include "engine/input/Reach.h"
#include "engine/script/Pilot.h"
#include "modes/maps/shell/GuideManager.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "modes/stories/DetectiveManager.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {
namespace {

// The first of these that is in reach is taken, so those of prompts stand before those that open a prompt.
constexpr const char* exits[] = {"UIPauseWindow/Back",
                                 "UIGameSuccessBWindow/Menu",
                                 "over_dialog/Home",
                                 "Cancel",
                                 "Close",
                                 "Collect",
                                 "GiftWindow/Free",
                                 "Later",
                                 "UIPet2AcquireFoodWindow/Confirm",
                                 "giveupBtn",
                                 "Continue",
                                 "UIFifthLevelIntervalWindow/continueBtn",
                                 "touchzone",
                                 "btn_ads",
                                 "btn_claim",
                                 "btn_nextClose",
                                 "btn_replay",
                                 "btn_ok",
                                 "btn_miniClose",
                                 "btn_home",
                                 "btn_back",
                                 "returnBtn",
                                 "UIPVPErrorFailWindow/ReturnBtn",
                                 "GameOverWindow/List",
                                 "pauseButton",
                                 "Pause",
                                 "DetectiveGameWindow/Back"};

Node* InReach(const char* path) {
    Node* node = Pilot::Find(path);
    return node && TapReaches(Pilot::MiddlePixel(*node), *node) ? node : nullptr;
}

} // namespace

bool FindWayHome(Pilot& pilot) {
    for (int tries = 0; tries < 20; ++tries) {
        pilot.Wait(1.5);
        if (InReach("BottomContainer/findmode"))
            return true;
        // The maps' lessons lock their buttons.
        for (const maps::GuideConfig& lesson : maps::GuideManager::I().List_Guides)
            lesson.FinishGuide();
        if (const auto exit = std::ranges::find_if(exits, InReach); exit != std::end(exits))
            pilot.TapAt(Pilot::MiddlePixel(*InReach(*exit)));
        else if (UITutorialWindow* guide = GameCenterController::I().TutorialWindow())
            guide->DestoryWindow();
        else if (Pilot::Find("DetectiveTutorial"))
            stories::DetectiveManager::I().HideTutorialWindow();
        else if (museum::MuseumTutorials& lessons = museum::MuseumTutorials::I(); lessons.IsRunning())
            lessons.Abort(lessons.Current());
        else
            pilot.Back();
    }
    return false;
}

} // namespace vistrel
