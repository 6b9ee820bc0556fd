#include "modes/finding/hidden/FindHideItem.h"

#include "core/base/SystemDefine.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/player/NotifyHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr TimedLevelCard::Queue findHideQueue{.remainTime = AcquirePicHelper::GetRemainTime_FindHide,
                                              .calculate = AcquirePicHelper::CalculateFindHideAcquiredPicture,
                                              .earlyVideo = AdDefine::AD_AcquireFreeLevel_FindHide,
                                              .earlyAdId = "early_FindHide",
                                              .stageType = static_cast<int>(GameType::FindHide)};

} // namespace

FindHideItem::FindHideItem() : TimedLevelCard(findHideQueue) {}

void FindHideItem::RefreshDisplay() {
    TimedLevelCard::RefreshDisplay();
    levelnameText->SetText(Concat(GameUtility::GetText("Level"), " ", Data().m_LevelID));
    hintText->SetText(GameUtility::GetText("Locked"));
    hintText->SetNodeActive(!Data().m_Unlock);
}

// The reminder is switched off first, since the next picture's timer sets it anew.
void FindHideItem::Acquire(const std::string& assetName) {
    constexpr int freePictureOccasion = 2;
    NotifyHelper::SetNotifyData(SystemDefine::NotifyEventID_3, false);
    AcquirePicHelper::AcquireFindHideLevel(assetName);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::FindItemRect);
    NotifyHelper::ShowOpenNotifyWindow(freePictureOccasion);
}

void FindHideItem::AcquireEarly() {
    if (VexelAgent::HasIncentiveVideo())
        return AskForEarlyVideo(Data().m_ChapterID);
    const auto realEarlyAcquire = [changed = onChanged] {
        AcquirePicHelper::EarlyAcquireFindHideLevel();
        Invoke(changed);
    };
    UICenterMasterManager::I().ShowWindow(
        WindowID_UnlockLevelByPropWindow,
        UnlockLevelByPropWContextData{.unlockAction = realEarlyAcquire,
                                      .insteadOf = AdDefine::AD_AcquireFreeLevel_FindHide,
                                      .isOver = EndOfWait()});
}

} // namespace vistrel
