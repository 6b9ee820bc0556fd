#include "modes/finding/decode/DecodeItem.h"

#include "core/base/ABTests.h"
#include "core/config/LevelStore.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/ads/AdDefine.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

constexpr TimedLevelCard::Queue decodeQueue{.remainTime = AcquirePicHelper::GetRemainTime_Decode,
                                            .calculate = AcquirePicHelper::CalculateDecodeAcquiredPicture,
                                            .earlyVideo = AdDefine::AD_AcquireFreeLevel_Decode,
                                            .earlyAdId = "early_Decode",
                                            .stageType = static_cast<int>(GameType::Decode)};

} // namespace

DecodeItem::DecodeItem() : TimedLevelCard(decodeQueue) {}

void DecodeItem::Wake() {
    TimedLevelCard::Wake();
    m_MuseumMask = Child("museum");
    m_MuseumText = Field<Label>("museumText");
    Child<Button>("museum/museumADBtn")->onClick.Add(this, [this] { AcquireEarly(); });
}

void DecodeItem::RefreshDisplay() {
    TimedLevelCard::RefreshDisplay();
    const LevelItemData& data = Data();
    levelnameText->SetText(Concat(data.m_LevelID, ".", data.m_TitleName));
    adImg->SetActive(false);
    lockImg->SetActive(!data.m_Unlock && !data.m_Free);
    if constexpr (ShowsWaitingLevels())
        if (data.m_Free && data.GetAcquireState() == AcquireState::NotStart) {
            lockImg->SetActive(!data.m_Unlock);
            playButton->interactable = true;
            acquireRoot->SetActive(false);
        }
    RefreshMuseumDisplay();
}

void DecodeItem::RefreshMuseumDisplay() {
    const LevelItemData& data = Data();
    m_MuseumMask->SetActive(data.m_AdUnlock && !data.m_Unlock);
    if (!m_MuseumMask->IsActiveSelf())
        return;
    acquireRoot->SetActive(false);
    lockImg->SetActive(false);
    playButton->interactable = false;

    const std::string floor = GameUtility::GetFormattedText("FloorNum", ABTest_019::GetUnlockFloorID(data.m_LevelID));
    m_MuseumText->SetText(GameUtility::GetFormattedText("UnlockByFloor", "<color=yellow>" + floor + "</color>"));
    if constexpr (ABTest_019::ContainDecodeLevelUnlockByMuseumTask()) {
        const int task = ABTest_019::GetMissionIndexByLevelID(data.m_LevelID);
        Field<Image>("museumImg")->SetSprite("ui/tasks");
        m_MuseumText->SetText(GameUtility::GetFormattedText("UnlockByMuseumTask", task));
    }
}

void DecodeItem::PlayButtonOnClick() {
    if (Data().m_Unlock || Data().m_AdUnlock || !Data().m_Free)
        TimedLevelCard::PlayButtonOnClick();
}

void DecodeItem::Acquire(const std::string& assetName) {
    AcquirePicHelper::AcquireDecodeLevel(assetName);
}

void DecodeItem::RealEarlyAcquire(int levelID) {
    LevelStore& store = LevelStore::I();
    const NormalLevelConfig* level = store.GetWebAssetConfig_Decode(levelID);
    if (level && level->adUnlock)
        store.UnlockLevel_Decode(level->assetName, true);
    else if (level)
        AcquirePicHelper::EarlyAcquireDecodeLevel();
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::DecodeRect);
}

// Each request names its own level, so a refused one cannot take the reward of a later one.
void DecodeItem::AcquireEarly() {
    if (VexelAgent::HasIncentiveVideo())
        return AskForEarlyVideo(0);
    const Action paid = [levelID = Data().m_LevelID, changed = onChanged] {
        RealEarlyAcquire(levelID);
        Invoke(changed);
    };
    constexpr bool isLenient = ABTest_012::ContainOptimizedNoAds2();
    if constexpr (isLenient)
        if (PropsHelper::GetProp_Glass() < 1)
            return paid();
    UICenterMasterManager::I().ShowWindow(
        WindowID_UnlockLevelByPropWindow,
        UnlockLevelByPropWContextData{.type = isLenient,
                                      .unlockAction = paid,
                                      .insteadOf = AdDefine::AD_AcquireFreeLevel_Decode,
                                      .subject = Concat(Data().m_LevelID),
                                      .isOver = EndOfWait()});
}

} // namespace vistrel
