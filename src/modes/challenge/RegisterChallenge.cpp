#include "modes/challenge/RegisterChallenge.h"

#include "core/base/StartUp.h"
#include "core/config/LevelStore.h"
#include "engine/scene/Templates.h"
#include "modes/challenge/ChallengeCommands.h"
#include "modes/challenge/ChallengeModes.h"
#include "modes/challenge/ChallengeRect.h"
#include "modes/challenge/endless/SpawnItem.h"
#include "modes/challenge/endless/StartTipsWindow.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/race/RaceWidgets.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "modes/challenge/timed/AdditionLevelItem.h"
#include "modes/challenge/timed/TimedLevels.h"
#include "modes/challenge/timed/TimedViews.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/VideoPayouts.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel::challenge {

constexpr WindowRow windows[] = {
    {WindowID_LimitTimeMode, "LimitTimeMode", ClassOf<class UILimitTimeModeWindow>},
    {WindowID_LimitShellTimeMode, "LimitShellTimeMode", ClassOf<class UILimitTimeShellModeWindow>},
    {WindowID_LimitTimePipelining, "LimitTimePipelining", ClassOf<class UILimitTimePipeliningWindow>},
    {WindowID_LimitTimeFailWindow, "LimitTimeFailWindow", ClassOf<class UILimitTimeFailWindow>},
    {WindowID_FifthMode, "FifthMode", ClassOf<class InfiniteGameWindow>},
    {WindowID_FifthLevelInterval, "FifthLevelInterval", ClassOf<class UIFifthLevelIntervalWindow>},
    {WindowID_FifthGameOver, "FifthGameOver", ClassOf<class UIFifthGameOverWindow>},
    {WindowID_PVPDifferentMode, "PVPDifferentMode", ClassOf<class UIPVPDifferentModeWindow>},
    {WindowID_PVPLoad, "PVPLoad", ClassOf<class UIPVPLoadWindow>},
    {WindowID_PVPError, "PVPError", ClassOf<class UIPVPErrorWindow>},
    {WindowID_PVPErrorFail, "PVPErrorFail", ClassOf<class UIPVPErrorFailWindow>},
    {WindowID_PVPFail, "PVPFail", ClassOf<class UIPVPFailWindow>},
    {WindowID_PVPWait, "PVPWait", ClassOf<class UIPVPWaitWindow>},
    {WindowID_Promotion, "Promotion", ClassOf<class UIPromotionWindow>},
    {WindowID_PVPSuccess, "PVPSuccess", ClassOf<class UIPVPSuccessWindow>},
    {WindowID_Rank, "Rank", ClassOf<class UIRankWindow>},
    {WindowID_RankGift, "RankGift", ClassOf<class UIRankGiftWindow>},
};

namespace {

void AddVideoPayouts() {
    VideoPayouts& videos = VideoPayouts::I();
    for (const TimedLevel& level : timedLevels)
        videos.Add(level.unlockVideo, [name = level.assetName](const IncentiveVideoMessage&) {
            LevelStore::I().UnlockLevel_LimitTime(name);
        });
    for (const int raceLock : {AdDefine::AD_PvpFail_Different, AdDefine::AD_PvpSkipWait})
        videos.Add(raceLock, [](const IncentiveVideoMessage&) { PVPFailHelper::ClearFailTime(); });
}

// The level's window does so, too, but a restart closes that.
void MarkPackage(const IncentiveVideoMessage& video) {
    for (const TimedLevel& level : timedLevels)
        if (video.VideoName == AdDefine::AD_Package && video.Subject() == level.Label())
            LevelStore::I().WritePacakgeAcquired("LimitTime", level.assetName);
}

} // namespace

void RegisterChallenge() {
    WindowTable::I().Add(windows);
    for (const LevelMode* mode : {&limitTimeMode, &infiniteMode, &raceMode})
        LevelModes::I().Add(*mode);
    AddVideoPayouts();
    RegisterChallengeCommands();
    StartUp::I().Add([] {
        GameCenterController::I().onStartStep.Add(RankHelper::I(), [](StartStep step) {
            if (step == StartStep::Rank)
                RankHelper::I().Check_OpenGame();
        });
        AdManager::I().onVideoGranted.Add(AdManager::I(), MarkPackage);
    });

    Templates& templates = Templates::I();
    templates.Register<AdditionLevelItem>("AdditionLevelItem");
    templates.Register<ChallengeRect>("ChallengeRect");
    templates.Register<PersonItems>("PersonItems");
    templates.Register<PipeliningClip>("PipeliningClip");
    templates.Register<PVPDifferentFoundItemsBar>("PVPDifferentFoundItemsBar");
    templates.Register<SliderGroup>("SliderGroup");
    templates.Register<SpawnItem>("SpawnItem");
    templates.Register<SpriteClipAnmaiton>("SpriteClipAnmaiton");
    templates.Register<StartTipsWindow>("StartTipsWindow");
    templates.Register<TimedBar>("TimedBar");
}

} // namespace vistrel::challenge
